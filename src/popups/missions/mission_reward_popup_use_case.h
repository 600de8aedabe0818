#pragma once

#include "ui/kit/popup_kit.h"

namespace Korvane {

// Claims what missions pay and shows it. Both end when the player has seen all.
struct MissionRewardPopupUseCase {
  // Missions of one type, which are read anew. `fill` shows them in their list: before the rewards cover it, and at
  // the end, also where a call has failed after the rewards were paid.
  static Task<> ShowPopupAsync(MissionType type, std::vector<int> missionIdList, std::function<void()> fill);
  // A box of a reward track, counted from 0.
  static Task<> ShowPopupAsync(E_MissionRepeatType repeatType, uint8_t step,
                               std::shared_ptr<UserDataModel> userDataModel);
};

}  // namespace Korvane
