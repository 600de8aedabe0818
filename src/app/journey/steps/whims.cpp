/*
 * Plays the game by lot, one action at a time. ActAsync notes the screen in front, lets IsBoredOf
 * decide whether to go back at once, and otherwise runs the method of the whim that AnyWhim draws.
 * Many of these send input, often at a place from AnyControl or AnyPlace; others move the clock,
 * pause the game or set what ads and payments answer. AnyControl and IsBoredOf share the counts
 * that steer both choices. CourtTroubleAsync leaves a task running behind the actions, so
 * RestAsync has to be awaited after the last one.
 */
#include "app/journey/steps/whims.h"

#include "app/journey/hands.h"
#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/bad_moments.h"
#include "app/journey/steps/battle_player.h"
#include "app/journey/steps/lessons.h"
#include "app/journey/steps/night_steps.h"
#include "core/ads/ad_manager.h"
#include "core/store/iap_manager.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/draw/screen.h"
#include "engine/input/input.h"
#include "engine/io/device.h"
#include "framework/data/config/server_time.h"

namespace Korvane {
namespace {

glm::vec2 AnyPlace() { return Screen::Size() * glm::vec2{Random::Value(), Random::Value()}; }
glm::vec2 AnyWay(float most) { return {Random::Range(-most, most), Random::Range(-most, most)}; }

// The list must not be empty. A choice written twice is drawn twice as often. All are worked out
// before the draw, so an AnyControl() among them counts as a try even if another wins.
template <class T>
T AnyOf(std::initializer_list<T> choices) {
  return choices.begin()[Random::Range(0, static_cast<int>(choices.size()))];
}

std::string NameOfScreen() {
  auto* screen = ScreenInFront();
  return screen ? screen->Name() : "none";
}

// Its whole path. The rows of a list have the same, and so has a button of the main menu in every scene.
std::string NameOfControl(const Object& control) {
  std::string name = control.Name();
  // The popup or header that ends the walk still heads the path; what is above it stays out.
  for (auto* above = control.Parent(); above; above = above->Parent()) {
    name = above->Name() + "/" + name;
    if (above->Get<PopupBase>() || above->Name() == "SceneHeaderView") break;
  }
  // Row12/Button and Row7/Button both become Row/Button and so share one count of tries.
  std::erase_if(name, [](char letter) { return letter >= '0' && letter <= '9'; });
  return name;
}

}  // namespace

const Whims::Whim& Whims::AnyWhim() {
  static constexpr Whim whims[] = {
      {"tap", 540, 130, &Whims::TapAsync},
      {"double tap", 80, 40, &Whims::DoubleTapAsync},
      {"two taps in turn", 50, 20, &Whims::TapTwoInTurnAsync},
      {"two taps at once", 30, 20, &Whims::TapTwoAtOnceAsync},
      {"tap and back", 25, 10, &Whims::TapAndGoBackAsync},
      {"hold", 10, 10, &Whims::HoldAsync},
      {"hold and back", 10, 5, &Whims::HoldAndGoBackAsync},
      {"tap anywhere", 50, 60, &Whims::TapAnywhereAsync},
      {"drag", 50, 60, &Whims::DragAsync},
      {"wheel", 15, 5, &Whims::TurnWheelAsync},
      {"back", 45, 20, &Whims::GoBackAsync},
      {"key", 5, 100, &Whims::PressKeyAsync},
      {"type", 5, 0, &Whims::TypeAsync},
      {"steer", 0, 150, &Whims::SteerAsync},
      {"get on", 40, 150, &Whims::GetOnAsync},
      {"finish the battle", 0, 14, &Whims::FinishBattleAsync},
      {"leave and return", 10, 15, &Whims::LeaveAndReturnAsync},
      {"sleep", 2, 2, &Whims::SleepAsync},
      {"stay away", 2, 4, &Whims::StayAwayAsync},
      {"midnight", 2, 2, &Whims::PlayPastMidnightAsync},
      {"outside services", 3, 3, &Whims::ChangeOutsideServicesAsync},
      {"court trouble", 25, 30, &Whims::CourtTroubleAsync},
  };
  auto weight = IsScene("ScBattle") && !WaitingPopup() ? &Whim::weightInBattle : &Whim::weight;
  int total = 0;
  for (auto& whim : whims) total += whim.*weight;
  // Each weight is taken off the lot until it falls below zero. Of 999 outside a battle, 600 less
  // 540 leaves 60, and less 80 gives -20: a double tap. A weight of 0 is never drawn.
  int lot = Random::Range(0, total);
  return *std::ranges::find_if(whims, [&](auto& whim) { return (lot -= whim.*weight) < 0; });
}

Task<> Whims::ActAsync() {
  static constexpr Whim boredom{"back, bored", 0, 0, &Whims::GoBackAsync};
  auto screen = NameOfScreen();
  auto& whim = IsBoredOf(screen) ? boredom : AnyWhim();
  fmt::print("action in {}: {}\n", screen, whim.name);
  return (this->*whim.act)();
}

// The longer he has been on a screen with nothing new to try, the sooner he leaves it.
bool Whims::IsBoredOf(const std::string& screen) {
  constexpr int patience = 3, longest = 12;  // actions
  // Counts this action too, so it is to be called once for each. The third gives idle 0 and no
  // chance to leave, the sixth 3 in 12, and from the twelfth on it stays at 9 in 12.
  int idle = std::min(++_actionsSinceNews[screen], longest) - patience;
  bool isWayOut = WaitingPopup() && !IsAtStart() && !IsScene("ScBattle") && !IsLessonRunning();
  return isWayOut && Random::Range(0, longest) < idle;
}

glm::vec2 Whims::AnyControl() {
  constexpr float chance = 1.5f;  // by how many tries the dice may misjudge a control
  auto screen = NameOfScreen();
  std::map<std::string, std::vector<Object*>> namesakes;
  for (auto* control : ControlsInTree()) namesakes[NameOfControl(*control)].push_back(control);
  // The lowest rank comes first. An untried control gets 0 to 1.5; one tried twice gets 0.6 to 3.5
  // and may still win; one tried six times gets at least 1.8 and stays behind. Equal ranks are
  // kept side by side.
  std::multimap<float, std::string> ranking;
  for (auto& [name, controls] : namesakes)
    ranking.emplace(static_cast<float>(_tries[name]) * Random::Range(0.3f, 1.0f) + chance * Random::Value(),
                    name);
  for (auto& [rank, name] : ranking) {
    auto& controls = namesakes[name];
    std::ranges::rotate(controls, controls.begin() + Random::Range(0, static_cast<int>(controls.size())));
    for (auto* control : controls) {
      auto place = TouchPlaceOf(*control);
      if (!place) continue;
      // Only a control with a place to touch counts as tried. The first try of a name is news and
      // starts the screen's count for IsBoredOf afresh.
      if (_tries[name]++ == 0) _actionsSinceNews[screen] = 0;
      fmt::print("  {}\n", name);
      return *place;
    }
  }
  return AnyPlace();
}

Task<> Whims::TapAsync() { return Hands::TapAsync(AnyControl()); }
Task<> Whims::DoubleTapAsync() { return Hands::DoubleTapAsync(AnyControl(), AnyOf({0.0, 0.0, 0.05, 0.2})); }
Task<> Whims::HoldAsync() { return Hands::HoldAsync(AnyControl(), 0.8); }
Task<> Whims::TapAnywhereAsync() { return Hands::TapAsync(AnyPlace()); }
Task<> Whims::DragAsync() { return Hands::DragAsync(AnyOf({AnyPlace(), AnyControl()}), AnyWay(700)); }
Task<> Whims::GoBackAsync() { return Hands::PressBackAsync(); }
Task<> Whims::SteerAsync() { return Hands::SteerAsync(AnyWay(250), Random::Range(0.1f, 0.6f)); }

// The second is aimed at the screen as it was before the first.
Task<> Whims::TapTwoInTurnAsync() {
  auto first = AnyControl(), second = AnyControl();
  co_await Hands::TapAsync(first);
  co_await Hands::TapAsync(second);
}

Task<> Whims::TapTwoAtOnceAsync() {
  glm::vec2 places[] = {AnyControl(), AnyControl()};
  // Both fingers go down before a frame passes; finger 1 comes up none to two frames after finger
  // 0.
  for (int finger : {0, 1}) Input::PostPointer(InputEvent::Kind::PointerDown, places[finger], finger);
  co_await Frames(2);
  for (int finger : {0, 1}) {
    Input::PostPointer(InputEvent::Kind::PointerUp, places[finger], finger);
    co_await Frames(Random::Range(0, 3));
  }
}

Task<> Whims::TapAndGoBackAsync() {
  // Awaited last, so that the back press can fall into the tap and the action still doesn't end
  // before the tap does.
  auto tap = TapAsync();
  co_await Frames(Random::Range(1, 8));
  co_await Hands::PressBackAsync();
  co_await tap;
}

Task<> Whims::HoldAndGoBackAsync() {
  auto hold = HoldAsync();
  co_await Frames(Random::Range(1, 40));
  co_await Hands::PressBackAsync();
  co_await hold;
}

Task<> Whims::TurnWheelAsync() {
  Input::Post(
      {.kind = InputEvent::Kind::Wheel, .position = AnyPlace(), .amount = {0, Random::Range(-9, 10)}});
  co_await NextFrame();
}

Task<> Whims::PressKeyAsync() {
  auto keys = EnumValues<Key>();
  // The first value of Key, at index 0, is never pressed.
  auto key = keys[static_cast<size_t>(Random::Range(1, static_cast<int>(keys.size())))];
  Input::PostKey(key, true);
  co_await Frames(Random::Range(1, 15));
  Input::PostKey(key, false);
}

Task<> Whims::TypeAsync() {
  Input::Post(
      {.kind = InputEvent::Kind::Text,
       .text = AnyOf({"Luna", "루나", "ルナ", " ", "<b>", "\"\\%s{", "-1", "Much too long for any name"})});
  co_await NextFrame();
}

// For a moment he does what the game wants of him.
Task<> Whims::GetOnAsync() {
  if (IsScene("ScBattle")) {
    double end = Time::Now(Clock::Unscaled) + Random::Range(0.5f, 6.0f);
    BattlePlayer player(_step);
    co_await player.PlayUntilAsync(
        [end] { return Time::Now(Clock::Unscaled) > end || !IsScene("ScBattle"); });
  } else if (Input::TextWanted()) {
    co_await TypeAsync();
  } else if (!co_await FollowLessonAsync()) {
    co_await HurryThroughFirstHourAsync();
  }
}

Task<> Whims::FinishBattleAsync() {
  BattlePlayer player(_step);
  // A battle that is left may never have an outcome, so leaving the scene ends the wait too.
  co_await player.PlayUntilAsync([&] { return !player.Outcome().empty() || !IsScene("ScBattle"); });
}

Task<> Whims::LeaveAndReturnAsync() {
  Device::Pauses().Publish(true);
  co_await NextFrame();
  Device::Pauses().Publish(false);
}

Task<> Whims::SleepAsync() { return BeAwayAsync(AnyOf({0.1, 0.9, 9.0, 24.0, 24.0, 144.0})); }

// Long enough for the game to drop whatever it is doing, which may be anything within the next seconds.
Task<> Whims::StayAwayAsync() {
  // Begun 1 to 119 frames before the absence, and awaited after it so that it doesn't run on into
  // the next action.
  auto action = GetOnAsync();
  co_await Frames(Random::Range(1, 120));
  co_await BeAwayAsync(1.1);
  co_await action;
}

// The day ends within the next few actions.
Task<> Whims::PlayPastMidnightAsync() {
  auto now = ServerTime::NowDateTime();
  // Moves the clock to at most 3 seconds before the reset: with 600 seconds left, 597 to 600 are
  // added. If the dice take off more than is left, max adds nothing rather than turn the clock
  // back.
  if (!IsAtStart() && ServerTime::EnterLobbyTime > DateTime())
    Journey::SleptSeconds +=
        std::max(0.0, (ServerTime::ResetAfter(now) - now).TotalSeconds() - Random::Range(0, 4));
  co_await NextFrame();
}

Task<> Whims::ChangeOutsideServicesAsync() {
  using enum E_AdMobRewardType;
  // Nothing is put back here, so later actions meet the same answers. One draw in three closes the
  // ad unrewarded.
  AdManager::LocalResult = AnyOf({Rewarded, Rewarded, Closed});
  IAPManager::IsPaymentRefused = AnyOf({false, false, true});
  co_await NextFrame();
}

// It comes while he goes on.
Task<> Whims::CourtTroubleAsync() {
  // One trouble at a time: while the last still runs, this action only lets a frame pass. The
  // first draw finds a task already done.
  if (_trouble.Done()) _trouble = IntrudeAtBadMomentAsync(_step);
  co_await NextFrame();
}

Task<> Whims::RestAsync() { co_await _trouble; }

}  // namespace Korvane
