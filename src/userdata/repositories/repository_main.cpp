#include "userdata/repositories/repository_main.h"

namespace Korvane {

RepositoryMain& RepositoryMain::Instance() {
  static RepositoryMain instance;
  return instance;
}

void RepositoryMain::Reset() { Instance() = RepositoryMain(); }

}  // namespace Korvane
