/*
 * Turns the penalties of a run into effects on the heroes, the controls and the room, and takes
 * them back when a penalty ends. Generate picks a handler for the penalty's type, and the manager
 * keeps the pair in _penalties. Initialize lays the run's existing penalties on the party, while
 * Apply also adds a new one to the run's list and Release removes it again. Handlers that flip a
 * shared switch ask that same list whether another penalty of their type still needs it.
 */
#include "battle/stage/stage_penalty_manager.h"

#include "battle/characters/go_character_hero.h"
#include "battle/driver/scene_param.h"
#include "battle/hud/gauge_bar_base.h"
#include "battle/input/hero_controller.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/random.h"

namespace Korvane {

// How one kind of penalty works.
class StagePenaltyApplyHandler {
 public:
  virtual ~StagePenaltyApplyHandler() = default;
  virtual void Apply(PlayerManager&) {}
  virtual void Release(PlayerManager&) {}
  Shared<DataStagePenalty> Data;

 protected:
  // The run may have several of one type, which end at different times.
  bool IsLastOfType() const {
    // The manager's Release takes the penalty off this list only after _penalties.Release, so the
    // ending one may still be in it. Comparing the pointers leaves it out of the count.
    return std::ranges::none_of(BattleManager::Instance()->DataWorld->StagePenalties(), [this](auto& other) {
      return other != Data && other->PenaltyType == Data->PenaltyType;
    });
  }
};

namespace {

// The hero's values.
class StagePenaltyStatus final : public StagePenaltyApplyHandler {
  void Apply(PlayerManager& players) override {
    for (auto* hero : Targets(players)) {
      hero->StatusHero->ApplyPenalty(*Data);
      Data->StampHero(*hero->DataHero);
    }
  }
  void Release(PlayerManager& players) override {
    for (auto* hero : Targets(players)) hero->StatusHero->RemovePenalty(*Data);
  }

  // All, the one who has it already, or anyone.
  std::vector<GoCharacterHero*> Targets(PlayerManager& players) const {
    std::vector<GoCharacterHero*> heroes;
    for (auto& hero : players.Heroes())
      if (hero) heroes.push_back(hero.Get());
    // Any ApplyCount above 1 means the whole party: with three heroes, a count of 2 still gives
    // all three.
    if (Data->Master->ApplyCount > 1 || heroes.empty()) return heroes;
    // An id of 0 means that no hero has been picked yet, so one is drawn at random. The empty
    // party has already been returned above, which keeps the index valid.
    if (Data->TargetRevenantId() == 0)
      return {heroes[static_cast<size_t>(Random::Range(0, static_cast<int>(heroes.size())))]};
    // If the hero with that id isn't in the party, the list ends up empty and the callers' loops
    // do nothing.
    std::erase_if(heroes,
                  [this](auto* hero) { return hero->DataHero->Master->id != Data->TargetRevenantId(); });
    return heroes;
  }
};

class StagePenaltyTagLock final : public StagePenaltyApplyHandler {
  void Apply(PlayerManager& players) override { players.TagSkillLock(); }
  void Release(PlayerManager& players) override { players.TagSkillUnlock(); }
};

class StagePenaltyControlDirection4 final : public StagePenaltyApplyHandler {
  void Apply(PlayerManager&) override { BattleManager::Instance()->Controller->Direction4Only(true); }
  void Release(PlayerManager&) override {
    if (IsLastOfType()) BattleManager::Instance()->Controller->Direction4Only(false);
  }
};

class StagePenaltyObscureSight final : public StagePenaltyApplyHandler {
  void Apply(PlayerManager&) override {
    // EnableFog hangs the fog under the world root. If there is no root once its template has
    // loaded, no fog is laid, so the room's background has to exist by then.
    BattleManager::Instance()->Stage->EnableFog(1);
    BattleManager::Instance()->AttachFogToPlayers();
  }
};

class StagePenaltyBlockHpBar final : public StagePenaltyApplyHandler {
  void Apply(PlayerManager& players) override { ForEachBar(players, &HpGaugeBar::BlockGauge); }
  void Release(PlayerManager& players) override {
    if (IsLastOfType()) ForEachBar(players, &HpGaugeBar::UnblockGauge);
  }
  // The action is a pointer to a member function, so blocking and unblocking share one loop.
  // Heroes without a gauge bar are passed over.
  static void ForEachBar(PlayerManager& players, void (HpGaugeBar::*action)()) {
    for (auto& hero : players.Heroes())
      if (hero && hero->GaugeBar()) (*hero->GaugeBar()->HpGaugeBar().*action)();
  }
};

// Each room begins with damage.
class StagePenaltyRoomEnterDamage final : public StagePenaltyApplyHandler {
  void Apply(PlayerManager& players) override {
    // The callback copies the rate and holds the party only weakly. It therefore neither depends
    // on this handler's Data nor keeps the party alive.
    _start = BattleManager::Instance()->OnGameStart.Subscribe([rate = Data->Value,
                                                               party = players.weak_from_this()] {
      auto alive = party.lock();
      // A room that was already entered doesn't deal its damage a second time.
      if (!alive || BattleManager::Instance()->SceneParam()->IsRoomEntered) return;
      for (auto& hero : alive->Heroes()) {
        if (!hero) continue;
        // The rate is per mille: 1234 max HP at 50 gives 61700, plus 999 is 62699, divided by 1000
        // is 62. Any positive product costs at least 1. The 64-bit product keeps large HP values
        // from overflowing before the division.
        auto damage = (int64_t{hero->Status()->MaxHp()} * rate + 999) / 1000;  // rounded up
        hero->ForceDamage(static_cast<int>(damage), {E_DamageType::Unknown}, false, E_ElementType::Neutral);
      }
    });
  }
  void Release(PlayerManager&) override { _start.Dispose(); }

  ScopedSubscription _start;
};

// Those that others take care of get one that does nothing.
std::unique_ptr<StagePenaltyApplyHandler> Generate(E_StagePenaltyType type) {
  switch (type) {
    case E_StagePenaltyType::MoveSpeed:
    case E_StagePenaltyType::Hp:
    case E_StagePenaltyType::TagCooltime:
    case E_StagePenaltyType::DamageUp:
    case E_StagePenaltyType::Attack:
    case E_StagePenaltyType::AttackSpeed:
    case E_StagePenaltyType::AttackRelicCount:
    case E_StagePenaltyType::HpRelicCount:
    case E_StagePenaltyType::CriticalRelicCount:
      return std::make_unique<StagePenaltyStatus>();
    case E_StagePenaltyType::TagLock:
      return std::make_unique<StagePenaltyTagLock>();
    case E_StagePenaltyType::ControlDirection4Only:
      return std::make_unique<StagePenaltyControlDirection4>();
    case E_StagePenaltyType::ObscureSight:
      return std::make_unique<StagePenaltyObscureSight>();
    case E_StagePenaltyType::BlockHpBar:
      return std::make_unique<StagePenaltyBlockHpBar>();
    case E_StagePenaltyType::RoomEnterDamage:
      return std::make_unique<StagePenaltyRoomEnterDamage>();
    // SoulReduce ends up here. Its handler does nothing itself but must still be kept, because
    // SoulRate finds the penalty through it.
    default:
      return std::make_unique<StagePenaltyApplyHandler>();
  }
}

}  // namespace

StagePenaltyManager::StagePenaltyManager(std::shared_ptr<PlayerManager> player) : Player(std::move(player)) {}
// The header only forward-declares the handler type. The destructor is defined here, where that
// type is complete and its objects can be destroyed.
StagePenaltyManager::~StagePenaltyManager() = default;

void StagePenaltyManager::Initialize(const DataWorld::Penalties& penalties) {
  for (auto& penalty : penalties) {
    LogTrace("penalty => {}", EnumName(penalty->PenaltyType));
    // Apply would add the penalty to the run's list, where these already are.
    ApplyOnly(penalty);
  }
}

void StagePenaltyManager::ApplyOnly(Shared<DataStagePenalty> penalty) {
  // The type is read in a statement of its own. Inside the call below, the order of the arguments
  // is unspecified, and the pointer might be moved from before it is read.
  auto handler = Generate(penalty->PenaltyType);
  _penalties.Apply(std::move(handler), std::move(penalty), *Player);
}

void StagePenaltyManager::Apply(Shared<DataStagePenalty> penalty) {
  if (!penalty) return;
  ApplyOnly(penalty);
  BattleManager::Instance()->DataWorld->AddStagePenalty(penalty);
}

void StagePenaltyManager::Release(const Shared<DataStagePenalty>& penalty) {
  LogTrace(">> release penalty : {}", penalty->Master->Key);
  // The run forgets the penalty only if a handler for it was found; otherwise its list stays as it
  // is.
  if (_penalties.Release(penalty, *Player))
    BattleManager::Instance()->DataWorld->RemoveStagePenalty(penalty);
  else
    LogError("Penalty not found : {}", penalty->Master->Key);
}

float StagePenaltyManager::SoulRate() const {
  float rate = 1;
  for (auto& handler : _penalties)
    if (handler->Data->PenaltyType == E_StagePenaltyType::SoulReduce)
      rate -= static_cast<float>(handler->Data->Value) * 0.001f;
  return rate;
}

void StagePenaltyManager::ReleaseByName(std::string_view penaltyName) {
  // Release changes the container this loop walks through, so the function returns straight after
  // it. The copied shared pointer keeps the penalty alive when the handler that held it is gone.
  for (auto& handler : _penalties)
    if (handler->Data->Master->Key == penaltyName) return Release(std::shared_ptr(handler->Data));
  LogInfo("Penalty by name not found : {}", penaltyName);  // a revival asks whether or not tags were locked
}

}  // namespace Korvane
