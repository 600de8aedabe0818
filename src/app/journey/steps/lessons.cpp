/*
 * Finds the way through lessons, stories and a new player's first hour by looking at what is on
 * screen and doing the next fitting thing. The functions open to other files do one small action
 * per call, and those that return a bool say whether they found something to do, so a caller can
 * try one after another. FollowUntil repeats such actions until its goal appears, and
 * ReadEveryStory opens story after story and reads each to its end.
 */
#include "app/journey/steps/lessons.h"

#include "app/journey/screen_reader.h"
#include "app/journey/steps/battle_player.h"
#include "app/journey/steps/eye_steps.h"
#include "battle/hud/battle_ui.h"
#include "battle/room/battle_manager.h"
#include "engine/draw/screen.h"
#include "popups/nickname/popup_nickname.h"
#include "scenes/story/sc_dialogue_view.h"
#include "scenes/tutorial/tutorial_manager.h"

namespace Korvane {
namespace {

TutorialManager* LessonsOnScreen() {
  return SceneOnScreen() ? SceneOnScreen()->GetInChildren<TutorialManager>() : nullptr;
}

ScDialogueView* StoryOnScreen() {
  return SceneOnScreen() ? SceneOnScreen()->GetInChildren<ScDialogueView>() : nullptr;
}

// A lesson in battle that waits for a drag or a flick.
bool IsStickAwaited() {
  auto battle = BattleManager::Instance();
  // IsLessonRunning has to stay first: it also proves that LessonsOnScreen isn't null for the call
  // after it.
  return IsLessonRunning() && !LessonsOnScreen()->IsWaitingForPlayer() && battle && battle->UI &&
         !battle->IsGameStarted && !battle->UI->_tutorialBlocker->ActiveSelf();
}

Task<> FollowUntil(Step step) {
  constexpr double glance = 0.2;  // seconds
  // For "follow until scene ScLobby" word 2 is "scene" and the last word "ScLobby".
  auto isDone = [&] { return IsThere(step.Word(2), step.words.back()); };
  // Unscaled time goes on even where the game slows or stops its own, so the limit is still
  // reached.
  double end = Time::Now(Clock::Unscaled) + step.within;
  Answers answers(Answers::Aim::Victory);
  while (!isDone()) {
    if (Time::Now(Clock::Unscaled) > end) step.Fail("nothing leads there");
    if (IsScene("ScBattle")) {
      BattlePlayer player(step, Fighting::AutoWithTags);
      co_await player.PlayUntilAsync([&] { return isDone() || !IsScene("ScBattle"); });
    } else if (IsInputFree() && !co_await FollowLessonAsync()) {
      // Comes into play only when input is free and the lesson asked for nothing. A popup goes
      // first, as it would keep taps from what lies behind it.
      if (auto* popup = WaitingPopup())
        co_await answers.AnswerAsync(popup);
      else if (IsScene("ScTitle"))
        co_await Hands::TapAsync(Screen::Size() * 0.5f);
      else
        co_await ReadStoryAsync();
    }
    co_await Delay(glance, Clock::Unscaled);
  }
}

Task<> ReadEveryStory(Step step) {
  std::vector<std::string> scripts;
  for (auto& row : MainStoryMaster::GetList()) scripts.push_back(row->Dialogue);
  for (auto& row : EventStoryMaster::GetList()) scripts.push_back(row->Dialogue);
  for (auto& row : RevenantStoryMaster::GetList()) scripts.push_back(row->DialogueIntro);
  for (auto& script : scripts) {
    SceneMove::ToDialogue(script);
    co_await step.WaitFor([] { return IsScene("ScDialogue") && IsAtRest(); });
    // The limit starts anew for each story, once its scene is at rest.
    for (double end = Time::Now() + step.within; IsScene("ScDialogue");) {
      if (Time::Now() > end) step.Fail(script + " has no end");
      co_await ReadStoryAsync();
    }
    co_await step.WaitFor(&IsAtRest);
  }
}

[[maybe_unused]] const bool lessonSteps = AddSteps({
    {"follow until scene|popup|text|element|event WHAT", &FollowUntil, 600},
    {"read every story", &ReadEveryStory, 60},
});

}  // namespace

bool IsLessonRunning() { return LessonsOnScreen() && LessonsOnScreen()->IsRunning(); }

Task<bool> FollowLessonAsync() {
  auto* lessons = LessonsOnScreen();
  auto* popup = WaitingPopup();
  if (IsStickAwaited() && !popup) {
    co_await Hands::SteerAsync({0, 250}, 0.1);  // both
    co_return true;
  }
  // A popup of the System layer doesn't belong to the lesson. False leaves it to the caller, as
  // FollowUntil then answers it.
  if (!lessons || !lessons->IsWaitingForPlayer() || (popup && popup->LayerRoot() == PopupLayer::System))
    co_return false;
  auto* spotlight = lessons->Host().GetInChildren<TutorialFocus>();
  // Without a spotlight the lesson takes a tap in the middle of the screen.
  co_await Hands::TapAsync(spotlight ? glm::vec2(spotlight->Host().Position()) : Screen::Size() * 0.5f);
  co_return true;
}

Task<> ReadStoryAsync() {
  Ptr story = StoryOnScreen();
  // Only when the first option can't be tapped does a plain tap move the text on.
  if (story && !co_await Hands::TryTapAsync(story->_dialogueChoices.front().Get()))
    co_await Hands::TapAsync(Screen::Size() * glm::vec2(0.5f, 0.1f));
}

Task<bool> HurryThroughFirstHourAsync() {
  if (auto* popup = WaitingPopup()) {
    auto* naming = popup->Get<PopupCreateNickName>();
    if (!naming) co_return false;
    auto answer = naming->NickChange("Luna");
    while (!answer.Done() && WaitingPopup() == popup) co_await NextFrame();  // a lost reply brings a question
    answer.Forget();
    co_return true;
  }
  if (auto* story = StoryOnScreen()) {
    if (!co_await Hands::TryTapAsync(story->_skipPlay.Get())) co_await ReadStoryAsync();
    co_return true;
  }
  auto battle = BattleManager::Instance();
  if (!battle || !battle->IsTutorial() || !battle->UI) co_return false;
  // The result of the tap is ignored: true tells the caller that the first battle is on screen,
  // even while its skip button can't be pressed yet.
  co_await Hands::TryTapAsync(battle->UI->_tutorialSkipButton.Get());
  co_return true;
}

}  // namespace Korvane
