#include "app/journey/journey.h"

#include <charconv>

#include "app/journey/screen_reader.h"
#include "battle/popups/next_run.h"
#include "core/ads/ad_manager.h"
#include "core/analytics/outside_services.h"
#include "core/store/iap_manager.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/input/input.h"
#include "engine/io/http.h"
#include "framework/data/config/config.h"

namespace Korvane {
namespace {

// Words between blanks, or in quotes.
std::vector<std::string> WordsOf(std::string_view line) {
  std::vector<std::string> words;
  for (size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != line.npos;) {
    if (line[at] == '#') break;
    bool quoted = line[at] == '"';
    auto end = quoted ? line.find('"', ++at) : line.find_first_of(" \t\r", at);
    if (quoted && end == line.npos) throw std::invalid_argument("a quote is missing");
    words.emplace_back(line.substr(at, end - at));
    at = std::min(end, line.size()) + (quoted ? 1 : 0);
  }
  return words;
}

double NumberOf(const std::string& word) {
  double number = 0;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  if (error != std::errc() || end != word.data() + word.size())
    throw std::invalid_argument(word + " is no number");
  return number;
}

struct Verb {
  std::string_view name;
  size_t least, most;  // words with the verb itself
};
constexpr Verb verbs[] = {{"expect", 3, 4},   {"tap", 2, 2},    {"drag", 4, 4},    {"type", 2, 2},
                          {"key", 2, 2},      {"wait", 2, 2},   {"picture", 2, 2}, {"adverts", 2, 2},
                          {"payments", 2, 2}, {"server", 2, 3}, {"battle", 2, 2},  {"steer", 4, 4}};

bool Holds(std::string_view kind, const std::string& what) {
  if (kind == "scene") return SceneOnScreen() && SceneOnScreen()->Name() == what;
  if (kind == "popup")
    return std::ranges::any_of(PopupsOnScreen(), [&](auto* popup) { return popup->Name() == what; });
  if (kind == "event") {
    auto& sent = OutsideServices::Sent();
    return std::ranges::find(sent, what, &TrackedEvent::name) != sent.end();
  }
  return std::ranges::any_of(TextsOnScreen(), [&](auto& text) { return text.find(what) != text.npos; });
}

}  // namespace

Journey::Journey(std::string_view text, std::string pictureFolder)
    : _pictureFolder(std::move(pictureFolder)) {
  int number = 0;
  for (auto& line : Split(text, '\n')) {
    ++number;
    try {
      auto step = Read(number, line);
      if (step.words.empty()) continue;
      Check(step);
      _steps.push_back(std::move(step));
    } catch (const std::invalid_argument& error) {
      throw std::invalid_argument(fmt::format("line {}: {}: {}", number, line, error.what()));
    }
  }
}

Journey::Step Journey::Read(int line, std::string_view text) {
  Step step{.line = line, .text = std::string(text), .words = WordsOf(text)};
  auto& words = step.words;
  if (words.size() > 2 && words[words.size() - 2] == "within") {
    step.within = NumberOf(words.back());
    words.resize(words.size() - 2);
  }
  return step;
}

void Journey::Check(const Step& step) {
  auto& words = step.words;
  auto* verb = std::ranges::find(verbs, words[0], &Verb::name);
  if (verb == std::end(verbs)) throw std::invalid_argument("unknown step");
  if (words.size() < verb->least || words.size() > verb->most)
    throw std::invalid_argument("too many or too few words");
  if (verb->name == "wait") NumberOf(words[1]);
  if (verb->name == "drag") NumberOf(words[2]), NumberOf(words[3]);
  if (verb->name == "battle") NumberOf(words[1]);
  if (verb->name == "steer") NumberOf(words[1]), NumberOf(words[2]), NumberOf(words[3]);
  if (verb->name == "key" && words[1] != "back") throw std::invalid_argument("the only key is back");
  if (verb->name == "adverts" && !TryParseEnum<E_AdMobRewardType>(words[1]))
    throw std::invalid_argument("adverts end Rewarded, Closed or Failed");
  if (verb->name == "payments" && words[1] != "succeed" && words[1] != "fail")
    throw std::invalid_argument("payments succeed or fail");
  if (verb->name == "expect") {
    auto& kind = words[words.size() - 2];
    bool isKnown = kind == "scene" || kind == "popup" || kind == "text" || kind == "event";
    if (!isKnown || (words.size() == 4 && words[1] != "no")) throw std::invalid_argument("expect what?");
  }
}

Task<> Journey::PlayAsync() {
  for (auto& step : _steps) {
    _line = step.line;
    co_await PlayStep(&step);
  }
}

Task<> Journey::PlayStep(const Step* step) {
  auto& verb = step->Word(0);
  if (verb == "expect") {
    co_await Expect(step);
  } else if (verb == "tap") {
    co_await TouchAsync(step, {0, 0});
  } else if (verb == "drag") {
    co_await TouchAsync(step, {NumberOf(step->Word(2)), NumberOf(step->Word(3))});
  } else if (verb == "steer") {
    co_await Steer(step);
  } else if (verb == "battle") {
    auto world = WorldMaster::Get(static_cast<int>(NumberOf(step->Word(1))));
    co_await StartBattleAsync(E_Scene::ScLobby, world->World, NextRun::TypeOf(*world), nullptr, false);
  } else if (verb == "type") {
    Input::Post({.kind = InputEvent::Kind::Text, .text = step->Word(1)});
  } else if (verb == "key") {
    Input::PostKey(Key::Escape, true);
    Input::PostKey(Key::Escape, false);
  } else if (verb == "server") {
    co_await TroubleServer(step);
  } else if (verb == "adverts") {
    AdManager::LocalResult = *TryParseEnum<E_AdMobRewardType>(step->Word(1));
  } else if (verb == "payments") {
    IAPManager::IsPaymentRefused = step->Word(1) == "fail";
  } else if (verb == "wait") {
    co_await Delay(NumberOf(step->Word(1)), Clock::Unscaled);
  } else {
    Screen::SavePng(_pictureFolder + "/" + step->Word(1));
  }
  co_await Until([] { return Input::Settled(); });
  co_await Frames(2);
}

// The sandbox's server takes its troubles from anybody.
Task<> Journey::TroubleServer(const Step* step) {
  auto& what = step->Word(1);
  auto address = Config::Instance()->ConnectionInfoUrl;
  address.resize(address.rfind('/') + 1);
  auto trouble = what == "well" ? "{}" : fmt::format("{{\"{}\": \"{}\"}}", what, step->Word(2));
  auto reply = co_await SendHttp({.url = address + "trouble", .post = trouble});
  if (!reply.Good()) throw std::runtime_error(fmt::format("line {}: {}", step->line, reply.error));
}

Task<> Journey::Expect(const Step* step) {
  bool wanted = step->words.size() == 3;
  auto &kind = step->words[step->words.size() - 2], &what = step->words.back();
  return WaitFor(step, [=] { return Holds(kind, what) == wanted; });
}

Task<> Journey::TouchAsync(const Step* step, glm::vec2 way) {
  constexpr int moves = 12;
  auto& element = step->Word(1);
  glm::vec2 place = Screen::Size() * 0.5f;
  int still = 0;  // frames for which it has stood there: what moves is hard to hit
  if (element != "screen")
    co_await WaitFor(step, [&] {
      auto found = FindOnScreen(element);
      still = found && glm::distance(*found, place) < 1 ? still + 1 : 0;
      place = found.value_or(place);
      return still >= 3;
    });
  Input::PostPointer(InputEvent::Kind::PointerDown, place);
  co_await Frames(3);
  for (int i = 1; i <= moves && way != glm::vec2(0); ++i) {
    Input::PostPointer(InputEvent::Kind::PointerMove, place + way * (static_cast<float>(i) / moves));
    co_await NextFrame();
  }
  Input::PostPointer(InputEvent::Kind::PointerUp, place + way);
}

Task<> Journey::Steer(const Step* step) {
  auto place = Screen::Size() * glm::vec2(0.5f, 0.3f);
  Input::PostPointer(InputEvent::Kind::PointerDown, place);
  co_await Frames(2);
  place += glm::vec2(NumberOf(step->Word(1)), NumberOf(step->Word(2)));
  Input::PostPointer(InputEvent::Kind::PointerMove, place);
  co_await Delay(NumberOf(step->Word(3)), Clock::Unscaled);
  Input::PostPointer(InputEvent::Kind::PointerUp, place);
}

Task<> Journey::WaitFor(const Step* step, std::function<bool()> condition) {
  double end = Time::Now(Clock::Unscaled) + step->within;
  bool holds = false;
  co_await Until([&] { return (holds = condition()) || Time::Now(Clock::Unscaled) >= end; });
  if (!holds)
    throw std::runtime_error(fmt::format("line {}: {}: waited for {} seconds; on the screen:\n{}", step->line,
                                         step->text, step->within, DescribeScreen()));
}

}  // namespace Korvane
