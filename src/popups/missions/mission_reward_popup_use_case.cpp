/*
 * Claims mission rewards from the server, brings the local missions and badges up to date and
 * shows the player what was paid. The overload for missions redraws the caller's list through
 * `fill` before the rewards appear, then reads the season pass and may offer the event shop. The
 * overload for reward tracks just claims and shows; its caller redraws.
 */
#include "popups/missions/mission_reward_popup_use_case.h"

#include "api/mission/mission_use_cases.h"
#include "api/user/user_use_cases.h"
#include "common/navigation/game_popups.h"
#include "common/presenter/scopes.h"
#include "core/badges/game_red_dot_manager.h"
#include "ui/popups/item_toast_message.h"
#include "userdata/missions/mission_model.h"

namespace Korvane {
namespace {

// A chain of achievements shows one link: a claimed one makes way, unless it is the last.
void DropClaimedLinks(const std::vector<int>& achievementIds) {
  // If a group holds 1, 2 and 3, claiming 2 removes it, while 3 stays as the last.
  for (int id : achievementIds) {
    auto row = AchievementMaster::GetOrDefault(id);
    if (row && AchievementMaster::Where<&AchievementMaster::GroupNo>(row->GroupNo).back()->id != id)
      MissionUseCase().Remove(id);
  }
}

Task<> PresentMissionRewardsAsync(std::vector<Reward> rewards) {
  co_await Ui::ShowRewardsAsync(rewards);
  for (auto& reward : rewards) {
    auto exp = RewardExtension::Get<RewardExp>(reward);
    if (!exp || !exp->Data || exp->Data->ExpType != ExpType::SeasonPassExp) continue;
    ShowToastMessage(std::make_shared<DataItem>(*exp->Data), "TOASTMSG_GET_ZUVIVAVO_EXP", {exp->Data->Value});
    // One toast at most: the first season pass experience found ends the search.
    break;
  }
}

}  // namespace

Task<> MissionRewardPopupUseCase::ShowPopupAsync(MissionType type, std::vector<int> missionIdList,
                                                 std::function<void()> fill) {
  auto refill = Finally(fill);
  auto rewards = co_await Api::Mission::Reward::UseCase::ConnectAsync(missionIdList);
  if (!rewards) co_return;
  // Guards run in reverse order, so this one runs before `refill` and while `rewards` still
  // exists. It can't wait for the popup, hence Forget().
  auto showUntold = Finally([&] { Ui::ShowRewardsAsync(*rewards).Forget(); });  // if the list can't be read
  if (type == MissionType::Achievement) DropClaimedLinks(missionIdList);
  if (type == MissionType::Mission)
    co_await Api::Mission::Info::UseCase::ConnectAsync();
  else
    co_await Api::MissionType::Info::UseCase::ConnectAsync(type);
  GameRedDotManager::Instance().UpdateMission();
  fill();
  // The exchange empties the list, so `showUntold` has nothing left to show a second time.
  co_await PresentMissionRewardsAsync(std::exchange(*rewards, {}));
  co_await Api::User::SeasonPass::UseCase::ConnectAsync();
  co_await ShowEventShopPopupAsync(ShopMenuType::PopUpStandard, GetHeaderUserModel());
}

Task<> MissionRewardPopupUseCase::ShowPopupAsync(E_MissionRepeatType repeatType, uint8_t step,
                                                 std::shared_ptr<UserDataModel> userDataModel) {
  // Boxes count from 0 here but from 1 in the call: box 0 is sent as 1.
  auto rewards = co_await Api::Mission::StackReward::UseCase::ConnectAsync(
      repeatType, static_cast<uint8_t>(step + 1), userDataModel);
  if (rewards) co_await PresentMissionRewardsAsync(*rewards);
}

}  // namespace Korvane
