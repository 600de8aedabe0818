/*
 * Answers the calls about missions, achievements, stories and tutorials from the progress kept in
 * the player's account. Missions there carry a state, and a claim moves one from Complete to
 * ReceivedReward. That state in turn decides which link of an achievement chain IsHidden lets
 * through and how many missions count towards the milestones of ClaimMilestone. Stories keep just
 * the number of the last one completed, one for the main story and one for event stories, and
 * share CompleteStory.
 */
#include "answers.h"
#include "api/mission/mission_endpoints.h"
#include "data/enums/game_enums.h"
#include "master/event_masters.h"
#include "master/mission_masters.h"
#include "master/story_masters.h"

namespace Sandbox {
namespace {

using Korvane::MissionType;

int RewardOf(const MissionPacket& mission) {
  // Generic because each kind of mission has a table with a row type of its own; what they share
  // is RewardGroupKey.
  auto rewardOf = [](const auto& row) {
    return Existing(row, ErrorCode::ERROR_NOT_FOUND_MISSION_PROTOTYPE).RewardGroupKey;
  };
  switch (mission.MissionType) {
    case MissionType::Mission:
      return rewardOf(MissionMaster::Get(mission.MissionId));
    case MissionType::Achievement:
      return rewardOf(AchievementMaster::Get(mission.MissionId));
    case MissionType::Event:
      return rewardOf(EventMissionMaster::Get(mission.MissionId));
    case MissionType::Guide:
      return rewardOf(GuideMissionMaster::Get(mission.MissionId));
  }
  return 0;
}

// The table holds the repeat type as text, so it is compared with the enum's name. A mission
// without a row counts as not repeated and so appears in neither list.
bool IsRepeated(const MissionPacket& mission, E_MissionRepeatType type) {
  if (mission.MissionType != MissionType::Mission) return false;
  auto row = MissionMaster::GetOrDefault(mission.MissionId);
  return row && row->RepeatType == EnumName(type);
}

// A chain of achievements shows the first one that isn't done with, or its last.
bool IsHidden(const Player& player, const MissionPacket& mission) {
  auto row = mission.MissionType == MissionType::Achievement
                 ? AchievementMaster::GetOrDefault(mission.MissionId)
                 : nullptr;
  if (!row) return false;
  int shown = 0;
  // Walks the chain in table order up to the first link whose reward is still to be taken. With 11
  // claimed and 12 complete, 12 is shown while 11 and 13 are hidden; once all three are claimed,
  // 13 stays. Links that the account has no state for are passed over.
  for (auto& link : AchievementMaster::Where<&AchievementMaster::GroupNo>(row->GroupNo)) {
    shown = link->id;
    auto state = std::ranges::find_if(player.account.Missions, [&](auto& other) {
      return other.MissionType == MissionType::Achievement && other.MissionId == link->id;
    });
    if (state != player.account.Missions.end() && state->StateType != MissionStateType::ReceivedReward) break;
  }
  return mission.MissionId != shown;
}

void GetMissions(Player& player, const Api::Mission::Info::Request&, Api::Mission::Info::Response& response) {
  for (auto& mission : player.account.Missions) {
    if (IsRepeated(mission, E_MissionRepeatType::Daily)) response.DailyMissions.push_back(mission);
    if (IsRepeated(mission, E_MissionRepeatType::Weekly)) response.WeeklyMissions.push_back(mission);
  }
  auto stepOf = [&](E_MissionRepeatType type) {
    // The enum's value is the index into MissionSteps, so daily and weekly steps are counted
    // apart.
    return static_cast<uint8_t>(player.account.MissionSteps[static_cast<int>(type)]);
  };
  response.GotDailyCumulativeMissionStep = stepOf(E_MissionRepeatType::Daily);
  response.GotWeeklyCumulativeMissionStep = stepOf(E_MissionRepeatType::Weekly);
}

void GetMissionsOfType(Player& player, const Api::MissionType::Info::Request& request,
                       Api::MissionType::Info::Response& response) {
  for (auto& mission : player.account.Missions)
    if (mission.MissionType == request.Type && !IsHidden(player, mission)) response.Data.push_back(mission);
}

void ClaimMissions(Player& player, const Api::Mission::Reward::Request& request,
                   Api::Mission::Reward::Response& response) {
  std::vector<int> rewards;
  for (int id : request.MissionIds) {
    // Hidden links aren't found, so a chain must be claimed in order. One request can still claim
    // several links, as taking 11 brings 12 into view for the next round.
    auto isMeant = [&](auto& mission) { return mission.MissionId == id && !IsHidden(player, mission); };
    auto mission = std::ranges::find_if(player.account.Missions, isMeant);
    Demand(mission != player.account.Missions.end(), ErrorCode::ERROR_NOT_FOUND_MISSION);
    // Also refuses a mission named twice, as its state has moved on to ReceivedReward by then.
    Demand(mission->StateType == MissionStateType::Complete, ErrorCode::ERROR_MISSION_NOT_COMPLETE);
    mission->StateType = MissionStateType::ReceivedReward;
    rewards.push_back(RewardOf(*mission));
    std::ranges::move(player.Offer(PurchaseLimitType::ClearMission, id),
                      std::back_inserter(response.NewPopupProducts));
  }
  // Handed out together after the loop, so no reward is given before every id has passed its
  // checks.
  response.RewardData = player.GiveSets(CauseType::Mission, rewards);
}

void ClaimMilestone(Player& player, const Api::Mission::StackReward::Request& request,
                    Api::Mission::StackReward::Response& response) {
  auto type = static_cast<E_MissionRepeatType>(request.RepeatType);
  // A reference into the account, so the increment further down is what records the claim.
  auto& taken = player.account.MissionSteps[static_cast<int>(type)];
  auto milestones =
      MissionClearStackRewardMaster::Where<&MissionClearStackRewardMaster::Type>(EnumName(type));
  // Milestones go one at a time: after 2 taken, only step 3 is accepted, and it reads index 2. The
  // comparison with the size keeps that index within the table.
  Demand(request.Step == taken + 1 && request.Step <= milestones.size(),
         ErrorCode::ERROR_NOT_YET_TAKE_MISSION_CLEAR_CUMULATIVE_REWARD);
  auto& milestone = *milestones[static_cast<size_t>(taken)];
  // Counts missions whose reward has been taken; one that is merely complete doesn't help yet.
  auto done = std::ranges::count_if(player.account.Missions, [&](auto& mission) {
    return IsRepeated(mission, type) && mission.StateType == MissionStateType::ReceivedReward;
  });
  Demand(done >= milestone.ClearStackCount, ErrorCode::ERROR_NOT_YET_TAKE_MISSION_CLEAR_CUMULATIVE_REWARD);
  ++taken;
  response.RewardData = player.GiveSet(CauseType::CumulativeClearMission, milestone.RewardGroupKey);
}

// Episodes are told in order, each once.
template <class Master>
Rewards CompleteStory(Player& player, int& completed, int storyId) {
  // `completed` refers to the account's own number, so each kind of story moves its own. Story
  // numbers must rise along the tale: with 5 completed, story 6 that needs 5 is accepted, while
  // story 7 that needs 6 is refused.
  auto& story = Existing(Master::Get(storyId), ErrorCode::ERROR_UNABLE_STORY);
  Demand(storyId > completed, ErrorCode::ERROR_ALREADY_COMPLETED_STORY);
  Demand(story.OpenStoryId <= completed, ErrorCode::ERROR_UNABLE_STORY);
  // Both conditions apply only to their own OpenType; a story of another type needs nothing beyond
  // the order.
  if (story.OpenType == EnumName(MainStoryOpenType::WorldClear))
    Demand(player.HasCleared(story.OpenValue), ErrorCode::ERROR_UNABLE_STORY);
  if (story.OpenType == EnumName(MainStoryOpenType::AccountLevel))
    Demand(player.account.Info.Level >= story.OpenValue, ErrorCode::ERROR_UNABLE_STORY);
  // Set after the last check, so a refused story leaves the progress as it was.
  completed = storyId;
  return player.GiveSet(CauseType::CompleteStory, story.Reward);
}

void ClaimMainStory(Player& player, const Api::Mission::ClaimStoryReward::Request& request,
                    Api::Mission::ClaimStoryReward::Response& response) {
  response.RewardData =
      CompleteStory<MainStoryMaster>(player, player.account.Info.CompletedMainStoryId, request.StoryId);
}

void ClaimEventStory(Player& player, const Api::Mission::ClaimEventStoryReward::Request& request,
                     Api::Mission::ClaimEventStoryReward::Response& response) {
  response.RewardData =
      CompleteStory<EventStoryMaster>(player, player.account.Info.CompletedEventStoryId, request.StoryId);
}

void GetTutorials(Player& player, const Api::Mission::GetClearTutorials::Request&,
                  Api::Mission::GetClearTutorials::Response& response) {
  response.TutorialIds = player.account.Tutorials;
}

void NoteTutorials(Player& player, const Api::Mission::UpdateTutorialStatus::Request& request,
                   Api::Mission::UpdateTutorialStatus::Response&) {
  auto& done = player.account.Tutorials;
  // The game may report a tutorial again; each number is kept once, in the order of its first
  // report.
  for (int id : request.TutorialIds)
    if (std::ranges::count(done, id) == 0) done.push_back(id);
}

}  // namespace

void AddMissionAnswers(Answers& answers) {
  answers.Add(&GetMissions);
  answers.Add(&GetMissionsOfType);
  answers.Add(&ClaimMissions);
  answers.Add(&ClaimMilestone);
  answers.Add(&ClaimMainStory);
  answers.Add(&ClaimEventStory);
  answers.Add(&GetTutorials);
  answers.Add(&NoteTutorials);
}

}  // namespace Sandbox
