// Bosses that fall apart for a while.
#include "battle/characters/enemy_special_skills.h"
#include "battle/gimmicks/go_bronze_gear_parts.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "engine/core/random.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/util/parabola_sampler.h"

namespace Korvane {

namespace {

constexpr float nearestSpot = 3, farthestSpot = 7;

// Somewhere around the enemy where one can stand; nothing when that is too near.
std::optional<glm::vec3> SpotAround(const GoCharacterEnemy& enemy, float angle) {
  // The enemy's forward direction, 3 to 7 long, is turned by the given angle and a few random
  // degrees, so that spots don't form an even ring.
  auto way = enemy.Host().Forward() * Random::Range(nearestSpot, farthestSpot);
  auto turn = FromAngles({0, angle + static_cast<float>(Random::Range(0, 10)), 0});
  auto spot = BattleUtil::GetNearestPosition(enemy.Position() + turn * way);
  // Measured again, because the corrected position may lie closer to the enemy than the one asked
  // for.
  return glm::distance(spot, enemy.Position()) >= nearestSpot ? std::optional(spot) : std::nullopt;
}

}  // namespace

// Halts the enemy and keeps damage off it until EndPhase. The flag also stops damage events from
// starting a second phase meanwhile.
void EnemySpecialSkillPhase::BeginPhase() {
  _isPhaseMode = true;
  _enemy->Animation()->SetAnimationSpeed(0);
  _enemy->Animation()->Freeze(true);  // a clip that ends meanwhile gives the speed back
  _enemy->IgnoreDotDamage = _enemy->IgnoreHitDamage = true;
  _enemy->SetEventControlLock(true);
  _enemy->ShakeModel(Master().TimeValue, 0.2f, 30);
  _enemy->PauseLogic();
}

void EnemySpecialSkillPhase::EndPhase() {
  _isPhaseMode = false;
  _enemy->SetEventControlLock(false);
  // Who is still stunned goes on after that.
  if (!_enemy->IsDie() && !_enemy->TimeEffect()->IsCantControlState) _enemy->ResumeLogic();
  // BeginPhase doesn't set this; the Balrog phase does so itself.
  _enemy->SetIgnoreTargeting(false);
  _enemy->Animation()->SetAnimationSpeed(1);
  // Lifts the phase's own freeze, but keeps one that the enemy is under for another reason.
  if (!_enemy->IsDie()) _enemy->Animation()->Freeze(_enemy->IsFreeze());
  _enemy->IgnoreDotDamage = _enemy->IgnoreHitDamage = false;
}

bool EnemySpecialSkillPhase::IsAtHp(float rate) const {
  auto* status = _enemy->Status();
  // Rounded up, so at a rate of 0.5 and 999 health the phase is due at 500.
  return status->Hp() <= MathfExt::RoundUpToInt(rate * static_cast<float>(status->MaxHp()));
}

// ── Gears ──

void EnemySpecialSkillBronzeGear::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  _step = 1;
  Tie(enemy.OnDamageAfter.Subscribe([this](const GoCharacterBase::DamageAfter&) {
    // With a rate of 0.25 the phases are due at 75, 50 and 25 percent. A hit that passes two marks
    // raises the step by one only; the second phase then waits for the next damage after the first
    // has ended.
    if (_isPhaseMode || _enemy->IsDie() ||
        !IsAtHp(1 - ConvertIntToRate(Master().Param1) * static_cast<float>(_step)))
      return;
    ++_step;
    PhaseAsync().Forget();
  }));
}

Task<> EnemySpecialSkillBronzeGear::PhaseAsync() {
  int count = Master().Param2;
  if (count < 1) co_return;
  auto life = _enemy.Life();
  auto lives = [this] { return !_enemy->IsDie(); };
  BeginPhase();
  auto spots = FindPositions(count);
  // With a time of 12 and 4 gears one appears every 3. The extra wait after the last makes it 15
  // before they move to heal.
  float perTime = Master().TimeValue / static_cast<float>(count);
  auto original = co_await AssetServices::Loader->LoadAsync<Template>("Prefabs/GoBronzeGearParts");
  std::vector<Ptr<GoBronzeGearParts>> gears;
  // Declared after the list it refers to, so it runs before the list is gone, whichever way the
  // task ends.
  ScopedSubscription removal = Subscription::FromAction([&gears] {
    for (auto& gear : gears)
      if (gear) gear->Host().Destroy();
  });
  while (original && lives() && !spots.empty()) {
    // Picked at random and then erased, so no two gears share an entry.
    auto spot = spots.begin() + Random::Range(0, static_cast<int>(spots.size()));
    Ptr gear = Instantiate(*original).Get<GoBronzeGearParts>();
    gear->Initialize(*spot, *_enemy, Master().Param3);
    gears.emplace_back(gear);
    spots.erase(spot);
    co_await life.Delay(perTime);
  }
  if (lives()) co_await life.Delay(perTime);
  if (lives()) {
    for (auto& gear : gears)
      if (gear && !gear->IsMove) gear->MoveHeal(ConvertIntToRate(Master().Param4)).Forget();
    // A gear destroyed on its way counts as done; otherwise the phase would never end.
    co_await life.Until(
        [&] { return std::ranges::all_of(gears, [](auto& gear) { return !gear || gear->IsComplete; }); });
  }
  EndPhase();
}

// Tries a ring first: for 4 spots at about 0, 90, 180 and 270 degrees. Random points then fill the
// gaps; the first 11 tries must keep more than 1 from the other spots, later ones only more than 2
// from the enemy. After 100 tries the list may still be short or empty, and the caller makes only
// as many gears as there are spots.
std::vector<glm::vec3> EnemySpecialSkillBronzeGear::FindPositions(int count) const {
  std::vector<glm::vec3> spots;
  for (int i = 0; i < count; ++i)
    if (auto spot = SpotAround(*_enemy, 360.0f / static_cast<float>(count) * static_cast<float>(i)))
      spots.push_back(*spot);
  // In a small room anywhere, if need be close together.
  for (int tries = 0; static_cast<int>(spots.size()) < count && tries < 100; ++tries) {
    auto spot = BattleUtil::NormalizePositionToWorldPosition({Random::Value(), Random::Value()}, true);
    bool isFree =
        tries > 10 || std::ranges::all_of(spots, [&](auto& other) { return glm::distance(other, spot) > 1; });
    if (isFree && glm::distance(spot, _enemy->Position()) > 2) spots.push_back(spot);
  }
  return spots;
}

// ── A core ──

void EnemySpecialSkillBalrog::Apply(GoCharacterEnemy& enemy) {
  _enemy = enemy;
  auto row = EnemyMaster::GetOrDefault(Master().TargetId);
  if (!row) {
    LogError("Enemy master not found :{}", Master().TargetId);
    return;
  }
  // Built once, at the boss's level, and used again for each phase. Without a row the code returns
  // above, so damage starts no phase, and ForceActivate finds no data either.
  _coreEnemyData = std::make_shared<DataCharacterEnemy>(row, enemy.DataEnemy()->Level);
  _coreEnemyData->SetEventMonster();
  _targetHpRate = ConvertIntToRate(Master().Param1);
  Tie(enemy.OnDamageAfter.Subscribe([this](const GoCharacterBase::DamageAfter&) {
    if (!_isPhaseMode && !_enemy->IsDie() && IsAtHp(_targetHpRate)) PhaseAsync().Forget();
  }));
}

// Skips the check of health, but not those for a running phase, missing data or a dead boss.
void EnemySpecialSkillBalrog::ForceActivate(GoCharacterEnemy& enemy, bool) {
  _enemy = enemy;
  if (!_isPhaseMode && _coreEnemyData && !enemy.IsDie()) PhaseAsync().Forget();
}

Task<> EnemySpecialSkillBalrog::PhaseAsync() {
  auto enemies = BattleManager::Instance()->EnemyManager;
  BeginPhase();
  _enemy->SetIgnoreTargeting(true);
  LifePtr<GoCharacterEnemy> core = co_await enemies->CreateEnemy(_coreEnemyData, _enemy->Position());
  ScopedSubscription removal = Subscription::FromAction([core, enemies, battle = BattleManager::Instance()] {
    if (core && battle && !battle->HasLeft()) enemies->ForceRemove(*core, false);
  });
  // If no core could be made, the phase still runs for its full time.
  if (core) {
    core->HideHpBar(true);
    core->DataEnemy()->IgnoreInstantKill = true;  // it is there for the boss to be hurt
    HandOverDamage(*core);
    // Starts from the boss's own position, where the core lands if none of the six directions
    // gives a spot.
    auto farthest = _enemy->Position();
    for (int i = 0; i < 6; ++i) {
      auto spot = SpotAround(*_enemy, 60.0f * static_cast<float>(i));
      if (spot && glm::distance(*spot, _enemy->Position()) > glm::distance(farthest, _enemy->Position()))
        farthest = *spot;
    }
    FlyAsync(core, farthest).Forget();
    core->StartAI();
  }
  // Counted in the enemy side's battle time, so the phase lasts longer while that is slowed.
  for (float time = 0; time < Master().TimeValue && !_enemy->IsDie();
       time += BattleTime::GetDeltaTime(E_Team::Enemy))
    co_await _enemy.Life().NextFrame();
  // The threshold is lowered while the phase flag is still set. The other way round, a hit could
  // start a phase at the old threshold again.
  removal.Dispose();
  LowerThreshold();
  EndPhase();
}

// Whatever the core suffers is the boss's.
void EnemySpecialSkillBalrog::HandOverDamage(GoCharacterEnemy& core) const {
  core.Status()->SetDamageInjection(
      [boss = _enemy, core = Ptr(core), rate = ConvertIntToRate(Master().Param3)](int damage) {
        if (!boss || boss->IsDie()) return;
        // The damage is passed on as it is, with the rate from Param3 beside it.
        boss->DamageByOwnPart(std::make_shared<DamageParameter>(E_DamageType::Missile, damage,
                                                                core ? &core->Host() : nullptr, rate));
      });
}

Task<> EnemySpecialSkillBalrog::FlyAsync(LifePtr<GoCharacterEnemy> core, glm::vec3 spot) {
  ParabolaSampler flight(core->Position(), spot, -50, 0.7f);
  // Collisions stay off during the flight and come back on landing, unless the core is dying by
  // then.
  core->CollisionDeactivate();
  for (bool hasLanded = false; !hasLanded;) {
    co_await core.Life().NextStep();
    float passed = BattleTime::GetDeltaTime(E_Team::Enemy);
    if (passed <= 0) continue;  // it would count as landed where it was thrown
    auto point = flight.Sample(passed);
    hasLanded = point.y <= 0;
    // The last sample may lie below the ground, so the height is held at 0.
    core->Host().SetPosition({point.x, std::max(point.y, 0.0f), point.z});
  }
  if (!core->IsInDieProcess()) core->CollisionActivate();
}

// Moves the threshold below the health that is left. With a step of 0.2, a threshold of 0.8 and
// half the health left, it goes over 0.6 to 0.4 and stops. A negative one is out of reach for the
// living, so no further phase comes from damage.
void EnemySpecialSkillBalrog::LowerThreshold() {
  float step = ConvertIntToRate(Master().Param2);
  // Without a step of health between phases there is no further one.
  if (step <= 0) _targetHpRate = -1;
  while (_targetHpRate > 0 && IsAtHp(_targetHpRate)) _targetHpRate -= step;
}

}  // namespace Korvane
