#pragma once

#include <stdlib.h>

#include "engine/io/files.h"

namespace engine {

// An empty folder with the application's own and its shipped files, for one test.
class TempFolder {
 public:
  // With the files of `shipped` in place of none.
  explicit TempFolder(const std::string& shipped) : TempFolder() {
    Files::SetFolders(_path + "/own", shipped);
  }
  TempFolder() {
    std::string name = "/tmp/game-test-XXXXXX";
    _path = mkdtemp(name.data());
    Files::SetFolders(_path + "/own", _path + "/shipped");
  }
  ~TempFolder() {
    Files::SetFolders(_ownBefore, _shippedBefore);
    Files::Delete(_path);
  }
  TempFolder(const TempFolder&) = delete;

  const std::string& Path() const { return _path; }
  std::string operator/(std::string_view name) const { return _path + "/" + std::string(name); }

 private:
  std::string _path;
  std::string _ownBefore = Files::PersistentFolder(), _shippedBefore = Files::ShippedFolder();
};

}  // namespace engine
