#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A file that can't be written, or a name that would leave its folder.
struct FileError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Files by their whole content.
class Files {
 public:
  // Where the application keeps its own files, and the read-only files shipped with it. Without a closing
  // slash.
  static const std::string& PersistentFolder();
  static const std::string& ShippedFolder();
  static void SetFolders(std::string persistent, std::string shipped);

  // Nothing where there is no readable file.
  static std::optional<std::string> Read(const std::string& path);
  // Makes missing folders. The bytes go to a file beside the target, which replaces it once they are safely
  // on the disk: the target is old or new, never half.
  static void Write(const std::string& path, std::string_view bytes);
  static void Copy(const std::string& from, const std::string& to);
  static bool Exists(const std::string& path);
  // -1 where there is no file.
  static int64_t Size(const std::string& path);
  // A file, or a folder with everything in it. Returns whether there was one.
  static bool Delete(const std::string& path);
  // Names of the files in a folder, sorted; those in its folders too, as "folder/name", when `deep`.
  static std::vector<std::string> List(const std::string& folder, bool deep = false);

  // For names that come from a server or another file: Join throws FileError unless the name stays in the
  // folder.
  static bool IsPlainName(std::string_view name);  // no separators, no ".."
  static std::string Join(const std::string& folder, std::string_view name);
  // "a/b.png", but nothing that leads out of a folder.
  static bool IsInnerPath(std::string_view path);
};

// Reads a file in pieces.
class FileReader {
 public:
  explicit FileReader(const std::string& path);
  ~FileReader();
  FileReader(const FileReader&) = delete;

  int64_t Size() const { return _size; }  // -1 where there is no readable file
  // Nothing where the file doesn't hold so much.
  std::optional<std::string> Read(int64_t offset, int64_t length) const;
  // Whether the path still leads to this file: another may have taken its place since.
  bool IsAt(const std::string& path) const;

 private:
  int _file;
  int64_t _size = -1;
};

// Writes a file in pieces, under the same promise as Files::Write. Without Commit, nothing is left of it.
class FileWriter {
 public:
  explicit FileWriter(std::string path);
  ~FileWriter();
  FileWriter(const FileWriter&) = delete;

  void Append(std::string_view bytes);
  void Commit();
  // Removes what writers left in a folder, and below it, when the program was killed. Only while none is at
  // work there.
  static void RemoveLeftovers(const std::string& folder);

 private:
  [[noreturn]] void Fail(std::string_view what);
  std::string _path, _aside;
  int _file = -1;
  int64_t _size = 0;
};

}  // namespace engine
