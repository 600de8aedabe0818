#pragma once

#include <string>

namespace engine {

// Texts and numbers that outlast the run, by key. Kept in memory until Flush writes them; that also happens
// when the application pauses or quits.
class Preferences {
 public:
  static bool Has(const std::string& key);
  static std::string GetString(const std::string& key, const std::string& fallback = {});
  static int GetInt(const std::string& key, int fallback = 0);
  static void SetString(const std::string& key, std::string value);
  static void SetInt(const std::string& key, int value);
  static void Delete(const std::string& key);
  static void DeleteAll();
  // False where they can't be written now; the next time has them too.
  static bool Flush();
  // Forgets what is in memory: the file is read again at the next use.
  static void Reload();
};

}  // namespace engine
