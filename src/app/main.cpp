#include <unistd.h>

#include <atomic>
#include <condition_variable>
#include <cstdio>
#include <fstream>
#include <map>
#include <mutex>
#include <thread>

#include "app/journey/journey.h"
#include "app/journey/samples/samples.h"
#include "app/journey/screen_reader.h"
#include "app/journey/window_shape.h"
#include "common/presenter/scopes.h"
#include "core/device/internet_watch.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/spare_memory.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/http.h"
#include "engine/io/http_lockstep.h"
#include "engine/object/scenes.h"
#include "engine/sound/speakers.h"
#include "engine/templates/scene_file.h"
#include "engine/video/video_player.h"
#include "framework/data/util/device_calendar.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/scene/scene_base.h"

namespace Korvane {
namespace {

constexpr const char* usage = R"(game [OPTION…]
  --headless      without a window
  --journey FILE  plays the steps in the file and ends; headless, on a clock of its own. Pictures go to the
                  folder pictures of the game's files
  --seed N        of the dice; in a journey 1
  --date TIME     at which a headless journey begins (2026-01-05T12:00:00)
  --window SHAPE  of the screen (9:16)
  --data DIR      where the game keeps its files (userdata)
  --content DIR   the files it was shipped with (content)
  --from LINE     at which the journey begins; the settings before it hold
  --verbose       shows the log's traces
  --screens       lists the scenes and popups that it has and their samples, and ends
)";

struct Options {
  std::vector<char*> words;
  bool headless = false, listsScreens = false, isVerbose = false;
  std::string journey, from = "1", seed, date = "2026-01-05T12:00:00", window, data = "userdata",
                       content = "content";

  static Options Read(int count, char** words) {
    Options options;
    options.words = {words, words + count};
    std::map<std::string_view, bool*> switches{{"--headless", &options.headless},
                                               {"--screens", &options.listsScreens},
                                               {"--verbose", &options.isVerbose}};
    std::map<std::string_view, std::string*> values{
        {"--journey", &options.journey}, {"--from", &options.from},     {"--seed", &options.seed},
        {"--date", &options.date},       {"--window", &options.window}, {"--data", &options.data},
        {"--content", &options.content}};
    for (int i = 1; i < count; ++i) {
      std::string_view word = words[i];
      if (switches.contains(word))
        *switches[word] = true;
      else if (values.contains(word) && i + 1 < count)
        *values[word] = words[++i];
      else
        throw std::invalid_argument(fmt::format("what is {}?", word));
    }
    if (options.seed.empty() && !options.journey.empty()) options.seed = "1";
    return options;
  }
};

// Frame after frame, at the rate the game asks for.
class Pace {
 public:
  ~Pace() {
    Time::SetRealClock(nullptr);
    DeviceCalendar = nullptr;
  }

  // Without a window a journey needs no clock on the wall: all time is counted in frames, from that date.
  void CountFramesFrom(const std::string& date) {
    DateTime start;
    if (!DateTime::Parse(date, start)) throw std::invalid_argument(date + " is no date");
    _isCounted = true;
    Time::SetRealClock([this] { return Now(); });
    DeviceCalendar = [this, start] { return start + TimeSpan::FromSeconds(Now()); };
    SetHttpLockstep(replyFrames);
    SetVideoLockstep(true);
  }

  void Frame() {
    double length = 1.0 / Time::FrameRate();
    if (_isCounted) {
      _now += length;
      Loop::Frame(length);
    } else {
      auto now = std::chrono::steady_clock::now();
      double passed = std::chrono::duration<double>(now - std::exchange(_last, now)).count();
      Loop::Frame(std::min(passed, longestFrame));
      RestUntil(now, length);
    }
  }

 private:
  // Requests go on meanwhile: connecting, sending and receiving would each take a frame otherwise.
  static void RestUntil(std::chrono::steady_clock::time_point start, double seconds) {
    auto end = start + std::chrono::duration<double>(seconds);
    auto left = [end] {
      return std::chrono::duration<double>(end - std::chrono::steady_clock::now()).count();
    };
    for (double rest = left(); rest > 0 && IsHttpBusy(); rest = left()) WaitForHttp(rest);
    std::this_thread::sleep_until(end);
  }

  // Seconds. Who plays on after hours in which the system has stopped the game must not wait until every timer has
  // made up for them.
  static constexpr double longestFrame = 1;

  // A reply takes some frames, as on a good line, so that a second tap can come before it.
  static constexpr int replyFrames = 3;

  double Now() const { return _now + Journey::SleptSeconds; }

  bool _isCounted = false;
  double _now = 0;  // seconds
  std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
  // Time in the background doesn't count: sounds rest there, and a film would be ahead of its own from then on.
  ScopedSubscription _returning = Device::Pauses().Subscribe([this](bool isPaused) {
    if (!isPaused) _last = std::chrono::steady_clock::now();
  });
};

bool IsInDebugger() {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (word == "TracerPid:") return status >> word && word != "0";
  return false;
}

// Ends a program whose frames don't end, unless it rests in the background or in a debugger.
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
      if (std::exchange(frame, _frame) != frame || _isResting || IsInDebugger()) continue;
      std::fprintf(stderr, "line %d: a frame hangs\n", journey.Line());
      std::_Exit(3);
    }
  }

  std::atomic<int> _frame = 0;
  std::atomic<bool> _isResting = false;
  ScopedSubscription _pauses = Device::Pauses().Subscribe([this](bool isPaused) { _isResting = isPaused; });
  std::jthread _thread;
};

// Says which scenes and popups open.
void Announce() {
  static int lastScene = 0;
  static std::set<int> popups;
  auto say = [](const char* kind, const Object& what) { fmt::print("{} {}\n", kind, what.Name()); };
  if (auto* scene = SceneOnScreen(); scene && std::exchange(lastScene, scene->Id()) != scene->Id())
    say("scene", *scene);
  if (!PopupManager::Current() || PopupManager::Current()->OpenPopups().empty()) popups.clear();
  for (auto* popup : PopupsOnScreen())
    if (popups.insert(popup->Id()).second) say("popup", *popup);
}

// As Announce would name them. The cover between two rooms is no popup that opens.
int ListScreens() {
  for (auto* type : ComponentClass::All()) {
    if (!type->create || type == &SceneBase::Class()) continue;
    if (type->Is(SceneBase::Class()))
      fmt::print("scene {}\n", ReplaceAll(std::string(type->name), "Presenter", ""));
    bool isGround =
        type == &PopupBase::Class() || type == &PopupPlain::Class() || type->name == "LoadingRoom";
    if (type->Is(PopupBase::Class()) && !isGround) fmt::print("popup {}\n", type->name);
  }
  for (auto& name : SampleNames()) fmt::print("sample {}\n", name);
  return 0;
}

void SeedDice(const std::string& seed) {
  auto number = NumberIn(seed);
  if (!number || *number < 0) throw std::invalid_argument(seed + " is no seed");
  Random::Seed(static_cast<unsigned>(*number));
}

// Closing the game saves what leaving it saves. Nothing that is open is answered by that.
void CleanUp() {
  InternetWatch::Stop();
  Device::Pauses().Publish(true);
  Loop::CancelWaits();
  Scenes::Clear();
  Speakers::Close();
  Screen::CloseWindow();
}

void OpenScreen(const Options& options) {
  if (!options.headless) {
    constexpr int shapedHeight = 960;  // pixels, which most displays have
    Screen::OpenWindow("Korvane",
                       options.window.empty() ? glm::ivec2(0) : SizeOfShape(options.window, shapedHeight));
    Speakers::Open();
  } else if (!options.window.empty()) {
    Screen::SetSize(SizeOfShape(options.window));
  }
}

// In place of this process. Unless it was closed before, that ends as if it were killed: nothing is saved.
[[noreturn]] void StartAgain(std::vector<char*> words, std::vector<std::string> more) {
  std::printf("restart\n");
  std::fflush(nullptr);
  close_range(STDERR_FILENO + 1, ~0U, CLOSE_RANGE_CLOEXEC);
  for (auto& word : more) words.push_back(word.data());
  words.push_back(nullptr);
  execv(words[0], words.data());
  std::perror(words[0]);
  std::_Exit(1);
}

void Play(const Options& options) {
  KeepSpareMemory();
  if (options.isVerbose) SetLogLevel(LogLevel::Trace);
  int firstLine = std::stoi(options.from);
  if (!options.seed.empty()) SeedDice(options.seed);
  std::optional<Journey> journey;
  std::optional<Watchdog> watchdog;
  if (!options.journey.empty()) {
    auto text = Files::Read(options.journey);
    if (!text) throw std::invalid_argument("can't read " + options.journey);
    journey.emplace(*text, options.data + "/pictures");
    watchdog.emplace(*journey);
  }
  Pace pace;
  ScopedSubscription cleaning = Finally(&CleanUp);  // while the journey is there, whose steps may still wait
  OpenScreen(options);

  bool quits = false;
  ScopedSubscription quitting =
      Device::Quits().Subscribe([&] { quits = !journey || !journey->isQuitIgnored; });
  ScopedSubscription announcing = EveryLateFrame().Subscribe(&Announce);
  if (options.headless && journey) pace.CountFramesFrom(options.date);
  if (journey)
    journey->Prepare(firstLine);
  else
    InternetWatch::Start();
  auto start = LoadScene("ScEntry");
  auto frame = [&] {
    pace.Frame();
    if (watchdog) watchdog->CountFrame();
  };
  while (!start.Done()) frame();
  start.Get();

  auto steps = journey ? journey->PlayAsync(firstLine) : Task<>();
  while (!quits && !(journey && steps.Done())) frame();
  if (!journey) return;
  if (!steps.Done()) throw std::runtime_error(fmt::format("line {}: the game has ended", journey->Line()));
  steps.Get();
  if (journey->isClosed) {
    cleaning.Dispose();
    journey->CheckFaults();
  }
  if (journey->restartLine)
    StartAgain(options.words,
               {"--from", std::to_string(journey->restartLine), "--date", DateTime::LocalNow().Format()});
  std::printf("journey done\n");
}

}  // namespace
}  // namespace Korvane

int main(int count, char** words) {
  using namespace Korvane;
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // its lines stay in order with the log's
  try {
    auto options = Options::Read(count, words);
    Files::SetFolders(options.data, options.content);
    if (options.listsScreens) return ListScreens();
    Play(options);
    return 0;
  } catch (const std::invalid_argument& error) {
    std::fprintf(stderr, "%s\n%s", error.what(), usage);
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  return 1;
}
