#include <benchmark/benchmark.h>

#include <cstdlib>
#include <ctime>
#include <numeric>

#include "app/journey/journey.h"
#include "app/journey/samples/samples.h"
#include "app/journey/screen_reader.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_manager.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/party/player_manager.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/damage_parameter.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "data/characters/data_character_enemy.h"
#include "engine/core/random.h"
#include "engine/core/spare_memory.h"
#include "engine/draw/frame.h"
#include "engine/draw/screen.h"
#include "engine/io/files.h"
#include "engine/io/http_lockstep.h"
#include "engine/navigation/navigation_grid.h"
#include "engine/templates/scene_file.h"
#include "framework/data/util/device_calendar.h"
#include "idle_renderer.h"

// The real game with the sandbox's server and content, drawn up to the renderer:
//
//   PRESET=release ./play --bench [--benchmark_filter=Crowd]
//
// Its counters are of single frames: the main thread's CPU time in milliseconds, and its allocations. A
// crowd's label sums up how the fight stands at its end; a change that only makes the game faster leaves it
// as it is. CrowdInWindow also paints, as in a window on a machine without a graphics chip.

namespace {
thread_local int64_t allocationCount = 0;
}

void* operator new(size_t size) {
  ++allocationCount;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace Korvane {
namespace {

double ThreadMilliseconds() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

struct FrameCost {
  double milliseconds = 0;
  int64_t allocations = 0;
};

FrameCost CostSoFar() { return {ThreadMilliseconds(), allocationCount}; }

class FrameCosts {
 public:
  // Takes room for so many, so that its own memory isn't counted.
  explicit FrameCosts(size_t frames = 0) { _times.reserve(frames); }
  void Add(FrameCost cost) {
    _times.push_back(cost.milliseconds);
    _allocations += cost.allocations;
  }
  double Worst() const { return _times.empty() ? 0 : std::ranges::max(_times); }
  double Sum() const { return std::accumulate(_times.begin(), _times.end(), 0.0); }
  int64_t Allocations() const { return _allocations; }
  double Median() {
    std::ranges::sort(_times);
    return _times[_times.size() / 2];
  }
  void Report(benchmark::State& state) {
    state.counters["median"] = Median();
    state.counters["worst"] = Worst();
    state.counters["allocations"] = static_cast<double>(_allocations) / static_cast<double>(_times.size());
  }

 private:
  std::vector<double> _times;
  int64_t _allocations = 0;
};

// Runs on a clock of its own and with fixed dice, so that every run is the same.
class Game {
 public:
  static Game& Running() {
    static auto& game = *new Game();
    return game;
  }

  // Its cost counts from `before` on.
  FrameCost Frame(FrameCost before = CostSoFar()) {
    _now += frameLength;
    Loop::Frame(frameLength);
    return {ThreadMilliseconds() - before.milliseconds, allocationCount - before.allocations};
  }

  // One line of a journey. What it does at once counts to its first frame.
  void Play(const std::string& line, const std::function<void(FrameCost)>& afterFrame = nullptr) {
    auto words = WordsOf(line);
    auto& form = FormOf(words);
    Finish([&] { return form.play({&_journey, 0, line, words, form.within}); }, afterFrame);
  }

  // One that nobody sees, without a graphics chip.
  void OpenWindow() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    Screen::OpenWindow("Bench", {547, 972});
    _isInWindow = true;
  }
  void CloseWindow() {
    Screen::CloseWindow();
    Renderer::Use(std::make_unique<IdleRenderer>());
    _isInWindow = false;
  }

 private:
  static constexpr double frameLength = 1.0 / 60;

  Game() {
    KeepSpareMemory();
    DateTime start;
    DateTime::Parse("2026-01-05T12:00:00", start);
    Time::SetRealClock([this] { return _now; });
    DeviceCalendar = [this, start] { return start + TimeSpan::FromSeconds(_now); };
    SetHttpLockstep(3);
    Random::Seed(1);
    Renderer::Use(std::make_unique<IdleRenderer>());
    Loop::AddStation(Phase::Draw, [this] {
      if (!_isInWindow) DrawFrame(nullptr, Screen::Size(), Screen::RenderScale());
    });
    Finish([] { return LoadScene("ScEntry"); }, nullptr);
  }

  template <class Start>
  void Finish(Start start, const std::function<void(FrameCost)>& afterFrame) {
    auto before = CostSoFar();
    auto task = start();
    for (; !task.Done(); before = CostSoFar()) {
      auto cost = Frame(before);
      if (afterFrame) afterFrame(cost);
    }
    task.Get();
  }

  Journey _journey{""};
  double _now = 0;  // seconds
  bool _isInWindow = false;
};

// Fills the room with enemies, who stand however often they are hit, and keeps up the missiles of both sides.
// Mortal ones come anew every ten seconds, without missiles but their own; two are always there, or the room
// would be cleared.
class CrowdKeeper {
 public:
  explicit CrowdKeeper(int enemies, bool areMortal = false)
      : _enemyCount(static_cast<size_t>(enemies)),
        _missileCount(areMortal ? 0 : _enemyCount * 6),
        _areMortal(areMortal) {
    _hero.SetInvincibilityMode(true);
    auto locals = _battle->EnemyManager->FieldEnemies();
    for (auto& local : locals) _kinds.push_back(local->DataEnemy()->Master);
    FillRoom();
    _sides = {SideOf(E_Team::Player, "StaffOrb", _hero), SideOf(E_Team::Enemy, "EnemySpit", *locals.front())};
    _frames = EveryFrame().Subscribe([this] { KeepUp(); });
  }

  std::string Summary() const {
    glm::vec3 places = _hero.Position();
    for (auto& enemy : _battle->EnemyManager->FieldEnemies()) places += enemy->Position();
    return fmt::format("{} enemies, {} shots, {} hits, at {} {}", _battle->EnemyManager->FieldEnemyCount(),
                       _shots, _battle->EnemyManager->AttackHitCount(), places.x, places.z);
  }

 private:
  struct Side {
    std::shared_ptr<MissileShooter> shooter;
    MissileShooter::OneShot shot;
  };

  static Task<> SpawnAsync(Row<EnemyMaster> kind, glm::vec3 place, int level) {
    auto data = std::make_shared<DataCharacterEnemy>(kind, level);
    if (auto enemy = co_await BattleManager::Instance()->EnemyManager->CreateEnemy(data, place))
      enemy->StartAI();
  }

  static Side SideOf(E_Team team, std::string_view missile, GoCharacterBase& owner) {
    return {MissileShooter::Create(BattleManager::Instance()->MissileManager, team, &owner.Host()),
            {.Data = DataMissileScript::TryGetMissile(missile),
             .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::Missile, 1, &owner.Host())}};
  }

  glm::vec3 Anywhere() const {
    glm::vec3 offset(Random::Range(-5.0f, 5.0f), 0, Random::Range(-8.0f, 8.0f));
    return _grid.NearestWalkable(_grid.Host().Position() + offset)->position;
  }

  // Some weapons kill whatever the hit points.
  void FillRoom() {
    std::erase_if(_spawns, [](auto& spawn) { return spawn.Done(); });
    auto there = static_cast<size_t>(_battle->EnemyManager->FieldEnemyCount()) + _spawns.size();
    bool isWaveDue = !_areMortal || _frameCount++ % 600 == 0;
    for (; there < (isWaveDue ? _enemyCount : 2); ++there)
      _spawns.push_back(SpawnAsync(_kinds[there % _kinds.size()], Anywhere(), _areMortal ? 1 : 100));
  }

  void KeepUp() {
    FillRoom();
    if (_areMortal) return;
    for (auto& enemy : _battle->EnemyManager->FieldEnemies())
      if (auto* status = &*enemy->Status(); status->Hp() < status->MaxHp()) status->SetHp(status->MaxHp());
    for (size_t i = _battle->MissileManager->FieldMissiles().size(); i < _missileCount; ++i) {
      auto& [shooter, shot] = _sides[_shots++ % _sides.size()];
      shot.ShootPos = Anywhere() + glm::vec3(0, 0.7f, 0);
      shot.Direction = FromAngles({0, Random::Range(0.0f, 360.0f), 0}) * glm::vec3(0, 0, 1);
      shooter->ShootOneAsync(shot).Forget();
    }
  }

  LifePtr<BattleManager> _battle = BattleManager::Instance();
  GoCharacterHero& _hero = *_battle->PlayerManager->ControlHero();
  NavigationGrid& _grid = *NavigationGrid::Find("Default");
  std::array<Side, 2> _sides;
  std::vector<Row<EnemyMaster>> _kinds;
  std::vector<Task<>> _spawns;
  size_t _enemyCount, _missileCount, _shots = 0, _frameCount = 0;
  bool _areMortal;
  ScopedSubscription _frames;
};

void MeasureFrames(benchmark::State& state) {
  FrameCosts costs(static_cast<size_t>(state.max_iterations));
  for (auto _ : state) costs.Add(Game::Running().Frame());
  costs.Report(state);
}

void IdleLobby(benchmark::State& state) {
  Game::Running().Play("home");
  Game::Running().Play("wait 60");  // until every banner has been shown once
  MeasureFrames(state);
}

using CostsByPopup = std::map<std::string, FrameCosts>;

void ReportHeaviest(CostsByPopup& popups, benchmark::State& state) {
  if (popups.empty()) return state.SkipWithError("no popup has opened");
  auto& [name, costs] =
      *std::ranges::max_element(popups, {}, [](auto& popup) { return popup.second.Worst(); });
  costs.Report(state);
  state.SetLabel(fmt::format("{}, the heaviest of {}", name, popups.size()));
}

// Those that greet the day's first login, when nothing of them has been read or drawn yet.
void FirstPopups(benchmark::State& state) {
  CostsByPopup popups;
  for (auto _ : state)
    Game::Running().Play("home", [&](FrameCost cost) {
      if (auto manager = PopupManager::Current(); manager && !manager->OpenPopups().empty())
        popups[manager->OpenPopups().back()->Host().Name()].Add(cost);
    });
  ReportHeaviest(popups, state);
}

// The samples of the battle's popups start a battle first, which is no part of their opening.
bool IsSceneStarting() {
  auto battle = BattleManager::Instance();
  return SceneManager::IsLoading() || (battle && !battle->IsGameStarted);
}

// Every popup that has a sample, once.
void SamplePopups(benchmark::State& state) {
  auto& game = Game::Running();
  CostsByPopup popups;
  for (auto _ : state)
    for (auto& name : SampleNames()) {
      bool canBeLeft = name != "PopupCreateNickName";
      if (!name.starts_with("Popup") || name.find(' ') != name.npos || !canBeLeft) continue;
      game.Play("home");
      for (auto& line : {"open " + name, std::string("wait 1")})
        game.Play(line, [&](FrameCost cost) {
          if (IsPopupShown(name) || !IsSceneStarting()) popups[name].Add(cost);
        });
    }
  ReportHeaviest(popups, state);
}

// Ten rooms by auto battle. The frames of a change of room count apart: the heaviest, and what a door costs
// altogether.
void Floor(benchmark::State& state) {
  auto& game = Game::Running();
  game.Play("home");
  game.Play("battle 10012");
  FrameCosts inRooms, betweenRooms;
  constexpr int doors = 9;
  for (auto _ : state)
    game.Play("fight until popup PopupBattleResult_01", [&](FrameCost cost) {
      auto battle = BattleManager::Instance();
      (battle && battle->IsGameStarted && !battle->IsInTransition ? inRooms : betweenRooms).Add(cost);
    });
  inRooms.Report(state);
  state.counters["change of room"] = betweenRooms.Worst();
  state.counters["door"] = betweenRooms.Sum() / doors;
  state.counters["door allocations"] = static_cast<double>(betweenRooms.Allocations()) / doors;
  game.Play("finish battle");
}

// A whole one. It begins with a choice, which somebody must make before the first enemy comes.
void Invasion(benchmark::State& state) {
  auto& game = Game::Running();
  game.Play("home");
  game.Play("battle 400101");
  FrameCosts costs;
  for (auto _ : state)
    game.Play("fight until popup PopupBattleResult_01", [&](FrameCost cost) { costs.Add(cost); });
  costs.Report(state);
  game.Play("finish battle");
}

void StartBattle(bool heroFights, int64_t world = 10011) {
  auto& game = Game::Running();
  game.Play("home");
  game.Play(fmt::format("battle {}", world));
  auto battle = BattleManager::Instance();
  while (!battle->IsGameStarted || battle->EnemyManager->FieldEnemies().empty()) game.Frame();
  if (battle->AutoBattleMgr->isOn.Value() != heroFights) battle->AutoBattleMgr->Toggle();
}

// So many enemies, and six missiles for each.
void MeasureCrowd(benchmark::State& state, int enemies, bool heroFights) {
  StartBattle(heroFights);
  CrowdKeeper crowd(enemies);
  Game::Running().Play("wait 3");
  MeasureFrames(state);
  state.SetLabel(crowd.Summary());
}

void Crowd(benchmark::State& state) { MeasureCrowd(state, static_cast<int>(state.range(0)), true); }

void CrowdInWindow(benchmark::State& state) {
  Game::Running().OpenWindow();
  MeasureCrowd(state, 50, state.range(0) == 1);
  Game::Running().CloseWindow();
}

// A hero with a dozen relics fights for five minutes in one room, among all that the fallen leave behind: gold in
// a storehouse, the only place of the sample content whose waves don't end, and three souls each on a floor.
// The last minute should cost no more than the second.
void EndlessWaves(benchmark::State& state) {
  constexpr int minutes = 5, framesInMinute = 3600;
  auto& game = Game::Running();
  StartBattle(true, state.range(0));
  CrowdKeeper crowd(20, true);
  for (auto relic : {"Stutter", "Popcorn", "Confetti", "Saucer", "Puffball", "Splinter", "Dominoes",
                     "SoulMill", "Cocoon", "Fuse", "Hailstone", "Aftershock"})
    game.Play(fmt::format("relic {}", relic));
  for (auto _ : state)
    for (int minute = 1; minute <= minutes; ++minute) {
      FrameCosts costs(framesInMinute);
      for (int i = 0; i < framesInMinute; ++i) costs.Add(game.Frame());
      state.counters[fmt::format("minute {}", minute)] = costs.Median();
    }
  state.SetLabel(
      fmt::format("{}, {} drops", crowd.Summary(), BattleManager::Instance()->FieldDrop->FieldDropCount()));
}

BENCHMARK(FirstPopups)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(IdleLobby)->Iterations(600)->Unit(benchmark::kMillisecond);
BENCHMARK(Floor)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(Invasion)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(Crowd)->Arg(50)->Arg(200)->Iterations(600)->Unit(benchmark::kMillisecond);
BENCHMARK(EndlessWaves)
    ->ArgName("world")
    ->Arg(100101)
    ->Arg(10011)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK(CrowdInWindow)
    ->ArgName("hero fights")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(600)
    ->Unit(benchmark::kMillisecond);
// Last, or the others would find every sign drawn already.
BENCHMARK(SamplePopups)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Korvane

// Started as the game is: battle_bench --content DIR --data DIR
int main(int count, char** words) {
  benchmark::Initialize(&count, words);
  if (count < 5) {
    fmt::print(stderr, "start it by ./play --bench\n");
    return 2;
  }
  engine::Files::SetFolders(words[4], words[2]);
  benchmark::RunSpecifiedBenchmarks();
  std::fflush(stdout);
  std::_Exit(0);  // the game is still running
}
