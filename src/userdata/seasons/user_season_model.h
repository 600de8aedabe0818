/*
 * Reads and writes the stored seasons through models that add nothing to the entity.
 */
#pragma once

#include "userdata/repositories/use_case.h"

namespace Korvane {

struct UserSeasonModel : UserSeasonEntity {
  explicit UserSeasonModel(const UserSeasonEntity& entity) : UserSeasonEntity(entity) {}
};
using UserSeasonUseCase = UseCase<UserSeasonModel, &RepositoryMain::Season>;

}  // namespace Korvane
