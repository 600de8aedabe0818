#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <mutex>
#include <thread>

#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/http.h"
#include "engine/object/scenes.h"
#include "engine/sound/speakers.h"
#include "engine/templates/scene_file.h"

namespace Korvane {
namespace {

constexpr const char* usage =
    "game [--headless] [--journey FILE] [--data DIR] [--content DIR]\n"
    "  --headless      without a window\n"
    "  --journey FILE  plays the steps in the file and ends; headless, on a clock of its own. Pictures go "
    "to\n"
    "                  the folder pictures of the game's files\n"
    "  --data DIR      where the game keeps its files (userdata)\n"
    "  --content DIR   the files it was shipped with (content)\n";

struct Options {
  bool headless = false;
  std::string journey, data = "userdata", content = "content";

  static Options Read(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
      std::string_view word = words[i];
      if (word == "--headless") {
        options.headless = true;
        continue;
      }
      auto* value = word == "--journey"   ? &options.journey
                    : word == "--data"    ? &options.data
                    : word == "--content" ? &options.content
                                          : nullptr;
      if (!value || i + 1 == count) throw std::invalid_argument(fmt::format("what is {}?", word));
      *value = words[++i];
    }
    return options;
  }
};

// Frame after frame, at the rate the game asks for.
class Pace {
 public:
  // Without a window a journey needn't wait for the clock on the wall, only for what comes over the network.
  explicit Pace(bool isFree) : _isFree(isFree) {
    if (_isFree) Time::SetRealClock([this] { return _now; });
  }
  ~Pace() { Time::SetRealClock(nullptr); }

  void Frame() {
    double length = 1.0 / Time::FrameRate();
    if (_isFree) {
      WaitForHttp(length);
      _now += length;
      Loop::Frame(length);
    } else {
      auto now = std::chrono::steady_clock::now();
      Loop::Frame(std::chrono::duration<double>(now - std::exchange(_last, now)).count());
      std::this_thread::sleep_until(now + std::chrono::duration<double>(length));
    }
  }

 private:
  bool _isFree;
  double _now = Time::Steady();
  std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
};

// Ends a program whose frames don't end.
class Watchdog {
 public:
  explicit Watchdog(const Journey& journey)
      : _thread([this, &journey](std::stop_token stop) { Watch(journey, stop); }) {}
  void CountFrame() { ++_frame; }

 private:
  void Watch(const Journey& journey, const std::stop_token& stop) {
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any end;
    int frame = _frame;
    while (!end.wait_for(lock, stop, std::chrono::minutes(1), [&] { return stop.stop_requested(); })) {
      if (std::exchange(frame, _frame) != frame) continue;
      std::fprintf(stderr, "line %d: a frame hangs\n", journey.Line());
      std::_Exit(3);
    }
  }

  std::atomic<int> _frame = 0;
  std::jthread _thread;
};

// Says which scenes and popups open.
void Announce() {
  static int lastScene = 0;
  static std::set<int> popups;
  auto say = [](const char* kind, const Object& what) {
    std::printf("%s %s\n", kind, what.Name().c_str());
    std::fflush(stdout);
  };
  if (auto* scene = SceneOnScreen(); scene && std::exchange(lastScene, scene->Id()) != scene->Id())
    say("scene", *scene);
  for (auto* popup : PopupsOnScreen())
    if (popups.insert(popup->Id()).second) say("popup", *popup);
}

int Play(const Options& options) {
  std::optional<Journey> journey;
  std::optional<Watchdog> watchdog;
  if (!options.journey.empty()) {
    auto text = Files::Read(options.journey);
    if (!text) throw std::invalid_argument("can't read " + options.journey);
    journey.emplace(*text, options.data + "/pictures");
    watchdog.emplace(*journey);
  }
  if (!options.headless) {
    Screen::OpenWindow("Korvane");
    Speakers::Open();
  }

  bool quits = false;
  ScopedSubscription quitting = Device::Quits().Subscribe([&] { quits = true; });
  ScopedSubscription announcing = EveryLateFrame().Subscribe(&Announce);
  Pace pace(options.headless && journey);
  auto start = LoadScene("ScEntry");
  auto frame = [&] {
    pace.Frame();
    if (watchdog) watchdog->CountFrame();
  };
  while (!start.Done()) frame();
  start.Get();

  auto steps = journey ? journey->PlayAsync() : Task<>();
  while (!quits && !(journey && steps.Done())) frame();
  if (!journey) return 0;
  if (!steps.Done()) throw std::runtime_error(fmt::format("line {}: the game has ended", journey->Line()));
  steps.Get();
  std::printf("journey done\n");
  std::fflush(stdout);
  return 0;
}

void CleanUp() {
  Scenes::Quit();
  Loop::CancelWaits();
  Scenes::Clear();
  Speakers::Close();
  Screen::CloseWindow();
}

}  // namespace
}  // namespace Korvane

int main(int count, char** words) {
  using namespace Korvane;
  int result = 1;
  try {
    auto options = Options::Read(count, words);
    Files::SetFolders(options.data, options.content);
    result = Play(options);
  } catch (const std::invalid_argument& error) {
    std::fprintf(stderr, "%s\n%s", error.what(), usage);
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  CleanUp();
  return result;
}
