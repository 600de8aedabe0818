/*
 * Keeps the held missions and the reward steps in line with the server, and claims rewards for
 * missions and stories. The Info calls replace the missions of a type through StoreMissions and
 * then set the steps taken. The claims first record what has been claimed, then credit the rewards
 * and return them for display. Where the badge is updated, it comes after the missions and steps
 * have been set.
 */
#include "api/mission/mission_use_cases.h"

#include "api/common/reply_steps.h"
#include "api/upward.h"
#include "userdata/missions/mission_model.h"

namespace Api {
namespace {

// All that there are of a type. What isn't listed is over, or the link of a chain that the player has passed.
void StoreMissions(Korvane::MissionType type, const std::vector<MissionPacket>& missions) {
  // The reply must hold the type's full list: with 11 and 12 held and 12 and 13 listed, 11 is
  // removed, 12 overwritten and 13 added. An empty list removes all missions of the type, while
  // other types stay untouched.
  auto held = RepositoryMain::Instance().Mission.GetAll();
  for (auto& mission : held)
    if (mission->MissionType == type &&
        !std::ranges::count(missions, mission->MissionId, &MissionPacket::MissionId))
      MissionUseCase().Remove(mission->MissionId);
  for (auto& mission : missions) {
    MissionUseCase().Set(MissionEntity{.MissionIdx = mission.MissionIdx,
                                       .MissionId = mission.MissionId,
                                       .MissionType = mission.MissionType,
                                       .Count = mission.Value,
                                       .State = mission.StateType});
  }
}

// The lists are read anew after a claim, but that call may be lost.
void MarkAsClaimed(const std::vector<int>& missionIds) {
  for (auto& held : RepositoryMain::Instance().Mission.GetAll()) {
    if (!std::ranges::count(missionIds, held->MissionId)) continue;
    // A copy with its count and index unchanged; just the state differs when it is set again.
    MissionEntity mission = *held;
    mission.State = MissionStateType::ReceivedReward;
    MissionUseCase().Set(mission);
  }
}

// The rewards for several missions of a type together; plain missions count by day and by week.
E_MissionRepeatType TrackOf(Korvane::MissionType type) {
  // Plain missions have two tracks, so no single one can be named and they end at None, as does a
  // value without a case. Mission::Info sets both tracks itself.
  switch (type) {
    case Korvane::MissionType::Guide:
      return E_MissionRepeatType::Guide;
    case Korvane::MissionType::Event:
      return E_MissionRepeatType::Event;
    case Korvane::MissionType::Achievement:
      return E_MissionRepeatType::Achievement;
    case Korvane::MissionType::Mission:
      break;
  }
  return E_MissionRepeatType::None;
}

}  // namespace

Task<> Mission::Info::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return;
  // Daily and weekly missions share one type and must be stored in one go. Stored one after the
  // other, the second list would remove the missions of the first.
  auto missions = response->DailyMissions;
  missions.insert(missions.end(), response->WeeklyMissions.begin(), response->WeeklyMissions.end());
  StoreMissions(Korvane::MissionType::Mission, missions);
  MissionUseCase().Set(E_MissionRepeatType::Daily, response->GotDailyCumulativeMissionStep);
  MissionUseCase().Set(E_MissionRepeatType::Weekly, response->GotWeeklyCumulativeMissionStep);
}

Task<> MissionType::Info::UseCase::ConnectAsync(Korvane::MissionType type) {
  auto response = co_await Request{.Type = type}.ConnectAsync();
  if (!response) co_return;
  StoreMissions(type, response->Data);
  // For plain missions the reply's step is passed over, since it can't be told whether it is the
  // daily or the weekly one.
  if (auto track = TrackOf(type); track != E_MissionRepeatType::None)
    MissionUseCase().Set(track, response->GotMissionTypeCumulativeMissionStep);
  UpdateMissionBadge();
}

Task<std::optional<RewardList>> Mission::Reward::UseCase::ConnectAsync(std::vector<int> missionIds) {
  auto response = co_await Request{.MissionIds = missionIds}.ConnectAsync();
  if (!response) co_return std::nullopt;
  // Ids that aren't held are skipped. The badge comes next, so that it is worked out from the
  // claimed state.
  MarkAsClaimed(missionIds);
  UpdateMissionBadge();
  auto rewards = Common::UseCase::ProcessIncomingItems(response->RewardData);
  StoreProducts(response->NewPopupProducts, ShopMenuType::PopUpStandard);
  co_return rewards;
}

Task<std::optional<RewardList>> Mission::StackReward::UseCase::ConnectAsync(E_MissionRepeatType track,
                                                                            uint8_t step,
                                                                            AccountPtr account) {
  auto response =
      co_await Request{.RepeatType = static_cast<MissionRepeatType>(track), .Step = step}.ConnectAsync();
  if (!response) co_return std::nullopt;
  // The reply names no step, so the one that was asked for is recorded once the claim has
  // succeeded.
  MissionUseCase().Set(track, step);
  auto rewards = Common::UseCase::ProcessIncomingItems(response->RewardData, account);
  UpdateMissionBadge();
  co_return rewards;
}

Task<std::optional<RewardList>> Mission::ClaimStoryReward::UseCase::ConnectAsync(int storyId,
                                                                                 AccountPtr account) {
  // This function is no coroutine itself: it hands on the helper's task and can return before the
  // lambda runs. The id is therefore captured by value; a reference would dangle.
  return ClaimStoryRewardAsync(Request{.StoryId = storyId}, account,
                               [=](auto& it) { it.UpdateLastCompleteMainStoryId(storyId); });
}

Task<std::optional<RewardList>> Mission::ClaimEventStoryReward::UseCase::ConnectAsync(int storyId,
                                                                                      AccountPtr account) {
  // Differs from the main story in the marker it moves, so progress in one leaves the other's
  // alone.
  return ClaimStoryRewardAsync(Request{.StoryId = storyId}, account,
                               [=](auto& it) { it.UpdateLastCompleteEventStoryId(storyId); });
}

}  // namespace Api
