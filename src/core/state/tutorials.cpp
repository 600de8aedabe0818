/*
 * Works out which lesson a scene offers next and records the lessons that the player has finished.
 * The queries for a scene go through FindOpen, which holds the lesson table against the player's
 * level, the last cleared world and the cleared ids in GameDataManager. SetClearedTutorialIdAsync
 * adds ids to that state first and then to a second list, UnsentTutorialIds, from which
 * SendClearedAsync takes them once the request has succeeded. When it fails they stay there, and
 * the next call sends them again.
 */
#include "core/state/tutorials.h"

#include <algorithm>

#include "api/mission/mission_endpoints.h"
#include "core/analytics/analytics.h"
#include "core/analytics/service_settings.h"
#include "engine/core/loop.h"
#include "framework/data/network/base_request.h"
#include "userdata/account/user_data_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

bool Has(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }
bool IsCleared(int tutorialId) { return Has(GameDataManager::Instance().TutorialIds, tutorialId); }

// A mandatory lesson is over with any later one, also where the table has gained it since.
bool IsOver(const TutorialMaster& lesson) {
  if (lesson.IsOptional != 0) return IsCleared(lesson.Id);
  // With mandatory lessons 10, 20 and 30 and only 20 cleared, 10 and 20 are over and 30 is open.
  return std::ranges::any_of(TutorialMaster::Where<&TutorialMaster::IsOptional>(0),
                             [&](auto& row) { return row->Id >= lesson.Id && IsCleared(row->Id); });
}

// The first open row wins, in the order that the table gives. Without a user model the level
// counts as 0, so only lessons that ask for no level remain.
Row<TutorialMaster> FindOpen(const std::string& sceneName, bool worldsCount) {
  auto user = UserDataUseCase().GetModel();
  int level = user ? user->Level : 0;
  for (auto& row : TutorialMaster::Where<&TutorialMaster::SceneName>(NullableString(sceneName))) {
    bool isWorldClear = !worldsCount || row->WorldClearCheck == 0 ||
                        GameDataManager::Instance().LastClearGloomriftWorldId >= row->WorldClearCheck;
    if (!IsOver(*row) && isWorldClear && level >= row->Level) return row;
  }
  return nullptr;
}

// A lesson that the player may skip goes alone; any other takes with it what was skipped before.
std::vector<int> ClearedWith(int tutorialId) {
  // With 10 cleared, 20 optional and 30 mandatory, finishing 30 gives 20 and 30, as skipped
  // optional lessons are swept along too.
  auto step = TutorialMaster::GetOrDefault(tutorialId);
  if (step && step->IsOptional == 1) return {tutorialId};
  std::vector<int> ids;
  for (auto& row : TutorialMaster::GetList())
    if (row->Id <= tutorialId && !IsCleared(row->Id)) ids.push_back(row->Id);
  return ids;
}

int LastMandatoryId() {
  int last = 0;
  for (auto& row : TutorialMaster::Where<&TutorialMaster::IsOptional>(0)) last = std::max(last, row->Id);
  return last;
}

}  // namespace

Row<TutorialMaster> Tutorials::GetTutorialMaster(const std::string& sceneName) {
  return FindOpen(sceneName, true);
}

std::string Tutorials::GetCurrentTutorialScriptName(const std::string& sceneName) {
  auto row = GetTutorialMaster(sceneName);
  return row ? std::string(row->Dialogue) : "";
}

int Tutorials::GetCurrentTutorialId(const std::string& sceneName) {
  auto row = GetTutorialMaster(sceneName);
  return row ? row->Id : 0;
}

bool Tutorials::IsLevelTutorial(const std::string& sceneName) {
  return FindOpen(sceneName, false) != nullptr;
}

bool Tutorials::IsMandatoryTutorialComplete() {
  // Mandatory lessons from this id on don't hold up completion.
  constexpr int firstOfLaterOnes = 2081;
  return std::ranges::all_of(TutorialMaster::Where<&TutorialMaster::IsOptional>(0),
                             [](auto& row) { return row->Id >= firstOfLaterOnes || IsOver(*row); });
}

// With what an earlier call failed to tell.
Task<bool> Tutorials::SendClearedAsync() {
  co_await Until([] { return !BaseRequest::IsConnecting(); });
  co_await Delay(0.4);
  auto& unsent = GameDataManager::Instance().UnsentTutorialIds;
  if (unsent.empty()) co_return true;  // another call has told it meanwhile
  Api::Mission::UpdateTutorialStatus::Request request;
  request.TutorialIds = unsent;
  if (!co_await request.ConnectAsync()) co_return false;
  // Only what this request carried goes, since ids may have been added while it was on its way.
  std::erase_if(unsent, [&](int id) { return Has(request.TutorialIds, id); });
  co_return true;
}

Task<> Tutorials::SetClearedTutorialIdAsync(int tutorialId) {
  auto& state = GameDataManager::Instance();
  if (IsCleared(tutorialId) && !Has(state.UnsentTutorialIds, tutorialId)) co_return;
  // Must be worked out before the copy below, because ClearedWith leaves out ids that are cleared
  // already. It stays empty for a lesson that is only waiting to be sent.
  auto ids = IsCleared(tutorialId) ? std::vector<int>() : ClearedWith(tutorialId);
  std::ranges::copy(ids, std::back_inserter(state.TutorialIds));
  if (GameDataManager::DebugTutorialId() == 0) {
    std::ranges::copy(ids, std::back_inserter(state.UnsentTutorialIds));
    if (!state.UnsentTutorialIds.empty() && !co_await SendClearedAsync()) co_return;
  }
  if (tutorialId != LastMandatoryId()) co_return;
  Analytics::FirebaseEventLogger.LogCustomEvent("tutorial_clear", "tutorial", "clear");
  Analytics::AdjustEventLogger.LogCustomEvent(ServiceSettings::Instance().TutorialClearToken, "tutorial",
                                              "clear");
}

}  // namespace Korvane
