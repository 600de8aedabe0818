#include "scenes/story/sc_dialogue_presenter.h"

#include "api/hero/hero_use_cases.h"
#include "api/mission/mission_use_cases.h"
#include "common/errors/network_error_handler.h"
#include "data/missions/event_badge_state.h"
#include "scenes/start/first_scene.h"

namespace Korvane {

REGISTER_SCENE(ScDialoguePresenter);

namespace {

// What comes only after the player has been called away is told with the stories, as he next enters the lobby.
Task<std::optional<SceneMove::Rewards>> PaidAsync(Task<std::optional<SceneMove::Rewards>> claim) {
  auto stay = SceneManager::Stay();
  auto rewards = co_await claim;
  if (rewards && stay.IsOver()) GameDataManager::Instance().StoryReward = rewards;
  stay.Check();
  co_return rewards;
}

// A chapter that runs again may have its old scripts: the episode that can be paid now, or else the first.
Row<EventStoryMaster> EventStoryOf(const NullableString& script, int lastCompleted) {
  auto rows = EventStoryMaster::Where<&EventStoryMaster::Dialogue>(script);
  for (auto& row : rows)
    if (IsNextEpisode(*row, lastCompleted)) return row;
  return rows.empty() ? nullptr : rows.front();
}

}  // namespace

Task<> ScDialoguePresenter::InitializeAsync(std::string dialogueName) {
  _dialogueName = std::move(dialogueName);
  _view->SetDimmed(true);
  Ui::Hide(_view);
  return Task<>::FromResult();
}

Task<> ScDialoguePresenter::FinishOpenAsync() {
  _isStartPrologue = !UserDataUseCase().GetModel();
  if (_dialogueName) SetView(*_dialogueName).Forget();
  return ScenePresenterBase::FinishOpenAsync();
}

Task<> ScDialoguePresenter::SetView(std::string name) {
  if (_stage) _stage->Host().Destroy();
  _stage = Instantiate(*_view, _view->Host().Parent());
  Ui::Show(_stage);
  OnTap(_stage->OnClickSkip(), this, &ScDialoguePresenter::EndAsync);
  try {
    co_return co_await _stage->InitializeAsync(name);
  } catch (const std::runtime_error& error) {
    LogError("{}", error.what());
  }
  if (!_isStartPrologue) co_return Leave();
  // The title would only lead a new player here again. Skipping nothing would ask for his name twice.
  Ui::Hide(_stage->_skipPlay);
  co_await ContinuePrologueAsync(name);
}

// After a lost reply the player logs in anew. A call that never left the device can be tried again by the skip button.
// What the server refuses it would refuse again.
Task<> ScDialoguePresenter::EndAsync(std::string name) {
  if (IsLeaving()) co_return;
  if (_isStartPrologue) co_return co_await ContinuePrologueAsync(name);
  try {
    co_return co_await ClaimAndLeaveAsync(name);
  } catch (const CompletedException& refusal) {
    LogWarning("A story isn't paid: {}", refusal.what());
  }
  co_await PopupExtension::DialogsClosedAsync();
  if (Alive() && !IsLeaving()) Leave();
}

Task<> ScDialoguePresenter::ClaimAndLeaveAsync(std::string name) {
  NullableString script(name);
  if (auto main = MainStoryMaster::First<&MainStoryMaster::Dialogue>(script))
    co_await EndMainStoryAsync(main);
  else if (auto event = EventStoryOf(script, GetHeaderUserModel()->LastCompleteEventStoryId))
    co_await EndEventStoryAsync(event);
  else if (auto hero = RevenantStoryMaster::First<&RevenantStoryMaster::DialogueIntro>(script))
    co_await EndHeroStoryAsync(hero);
  else
    Leave();
}

Task<> ScDialoguePresenter::ContinuePrologueAsync(std::string ended) {
  auto names = PrologueNames();
  auto next = std::ranges::find(names, ended);
  if (next != names.end() && ++next != names.end()) co_return co_await SetView(*next);
  co_await _stage->NameAndLogInAsync();  // the question may have been skipped
  co_await FirstScene::EnterGameAsync();
}

Task<> ScDialoguePresenter::EndMainStoryAsync(Row<MainStoryMaster> story) {
  std::optional rewards = SceneMove::Rewards();
  if (auto user = GetHeaderUserModel(); user->LastCompleteMainStoryId < story->Id)
    rewards = co_await PaidAsync(Api::Mission::ClaimStoryReward::UseCase::ConnectAsync(story->Id, user));
  if (rewards) SceneMove::ToLobby(*rewards);
}

Task<> ScDialoguePresenter::EndEventStoryAsync(Row<EventStoryMaster> story) {
  std::optional rewards = SceneMove::Rewards();
  if (auto user = GetHeaderUserModel(); user->LastCompleteEventStoryId < story->Id)
    rewards = co_await PaidAsync(Api::Mission::ClaimEventStoryReward::UseCase::ConnectAsync(story->Id, user));
  if (!rewards) co_return;
  SceneManager::DiscardCurrentScene();
  SceneMove::ToEvent(*rewards);
}

Task<> ScDialoguePresenter::EndHeroStoryAsync(Row<RevenantStoryMaster> story) {
  auto known = GetHeaderUserModel()->RevenantCollection;
  auto hero = std::ranges::find(known, story->CharKey, &RevenantStoryPacket::RevenantGroupId);
  if (hero == known.end()) co_return Leave();
  std::optional rewards = SceneMove::Rewards();
  if (hero->StoryId < story->Id)
    rewards = co_await PaidAsync(
        Api::Hero::ClaimRevenantStoryReward::UseCase::ConnectAsync(story->CharKey, story->Id));
  if (!rewards) co_return;
  SceneManager::DiscardCurrentScene();
  SceneMove::ToCharacterInfo(story->CharKey, *rewards);
}

void ScDialoguePresenter::Leave() { SceneManager::BackAsync().Forget(); }

}  // namespace Korvane
