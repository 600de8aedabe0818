#pragma once

#include "userdata/repositories/use_case.h"

namespace Korvane {

// An episode of a hero's story.
struct UserStoryModel : UserStoryEntity {
  explicit UserStoryModel(const UserStoryEntity& entity) : UserStoryEntity(entity) {}

  void UpdateIsRewarded(bool isRewarded, bool isAddRewarded) {
    IsRewarded = isRewarded;
    IsAddRewarded = isAddRewarded;
  }
  void UpdateIsOpenedWorld(bool isOpened) { IsOpenedWorld = isOpened; }
  // One of its two rewards waits.
  bool IsGetReward() const { return IsOpenedWorld && !(IsRewarded && IsAddRewarded); }
};
using UserStoryUseCase = UseCase<UserStoryModel, &RepositoryMain::UserStory>;

}  // namespace Korvane
