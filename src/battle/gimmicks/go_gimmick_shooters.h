#pragma once

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_gimmick_base.h"

namespace Korvane {

class CharacterAnimation;
class DamageParameter;
class GoTrapGround;

// ── Missile towers ──

// One of the things that a tower fires. In seconds.
struct MissileTowerMissileInfo {
  FIELDS((bool, StartActivate, true), (std::string, MissileScriptId), (float, StartDelay),
         (float, ShotDelay),  // 0 for a single shot
         (E_Team, Team, E_Team::Enemy))
};

// Fires from the room's beginning.
class GimmickCreatorMissileTower : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorMissileTower, GimmickCreatorBase)
  SETTINGS((std::string, Prefab, "gimmick_missileTower_normal"),
           (std::vector<MissileTowerMissileInfo>, MissileInfos))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Fires while the player is in one of the colliders below it.
class GimmickCreatorMissileTowerTrigger final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorMissileTowerTrigger, GimmickCreatorBase)
 public:
  NESTED_ENUM(E_TrapPrefab, MissileTower_A, MissileTower_B, MissileTower_C);

  SETTINGS((E_TrapPrefab, Prefab), (std::vector<MissileTowerMissileInfo>, MissileInfos),
           (float, Cooltime, 5.0f))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

class GoGimmickMissileTower final : public GoGimmickBase {
  COMPONENT(GoGimmickMissileTower, GoGimmickBase)
  SETTINGS((Ptr<CharacterAnimation>, _characterAnimation),  // if any, its attack says when it shoots
           (std::string, _AttackTrigger, "Attack1"), (Ptr<Object>, _shootPoint))
 public:
  void Initialize(std::vector<MissileTowerMissileInfo> missileTowerInfos, E_Direction4 direction,
                  float cooltime);
  using GoGimmickBase::Initialize;
  void Activate() override;
  void DeActivate() override;
  // Only these of its missiles are fired from now on.
  void ActivateMissiles(const std::vector<int>& indexes);

 private:
  void WatchZones();
  void FireAll();
  Routine Fire(size_t index);
  void ShootOnce(size_t index);
  void Shoot(const MissileTowerMissileInfo& info);

  std::vector<MissileTowerMissileInfo> _missileTowerMissileInfos;
  std::shared_ptr<DamageParameter> _damageParameter;
  float _cooltime = 0;
  bool _isTrigger = false;
  bool _isEnter = false;  // the player is in one of its colliders
  bool _isCool = false;   // fires, or waits afterwards
  Subscriptions _zones;
};

// ── Missiles from nowhere ──

struct SpawnMissileInformation {
  FIELDS((std::string, MissileScriptName), (float, StartDelay), (float, SpawnDelay),  // s; before each shot
         (int, RepeatCount), (bool, Loop), (E_Team, Team))
};

class GimmickCreatorSpawnMissileByTime final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorSpawnMissileByTime, GimmickCreatorBase)
  SETTINGS((std::vector<SpawnMissileInformation>, SpawnMissiles), (bool, TargetPlayer),
           (bool, RandomMissileSelection))  // of stored rooms; all are fired
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

class GoGimmickSpawnMissileByTime final : public GoGimmickBase {
  COMPONENT(GoGimmickSpawnMissileByTime, GoGimmickBase)
 public:
  void Initialize(const GimmickCreatorSpawnMissileByTime& creator);
  using GoGimmickBase::Initialize;
  void Activate() override;
  void DeActivate() override;

 private:
  Routine Fire(SpawnMissileInformation missile);

  std::vector<SpawnMissileInformation> _spawnMissiles;
  std::shared_ptr<DamageParameter> _damageParameter;
  bool _targetPlayer = false;
  Subscription _aiming;
};

// ── Traps, row by row ──

class GoGimmickSpawnTrapByTime;

class GimmickCreatorSpawnTrapByTime final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorSpawnTrapByTime, GimmickCreatorBase)
  SETTINGS((int, Length, 3), (int, Width, 3),                          // cells
           (float, SpawnDelay, 1.0f),                                  // s; for which each row warns
           (float, StartDelayTime, 2.0f),                              // s; before the first
           (std::string, SpawnPrefab, "GoGroundTrapFire"),             // below "Prefabs/"
           (std::string, WarningPrefab, "Common/Ingame/TrapWarning"),  // below "Effect/"
           (bool, IsEnemyKill, true), (bool, IgnoreParentDirection, true),
           (std::vector<E_Direction4>, ActiveEnterPosition))  // for those who come in there; for all if empty
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
  Task<> CreateGimmickAfter() override;
  bool IsCreate(E_Direction4 enterDirection) const override {
    return ActiveEnterPosition.empty() ||
           std::ranges::find(ActiveEnterPosition, enterDirection) != ActiveEnterPosition.end();
  }

 private:
  Ptr<GoGimmickSpawnTrapByTime> _targetGimmick;
};

class GoGimmickSpawnTrapByTime final : public GoGimmickBase {
  COMPONENT(GoGimmickSpawnTrapByTime, GoGimmickBase)
 public:
  Task<> InitializeAsync(Ptr<GimmickCreatorSpawnTrapByTime> creator);
  void Activate() override;
  void DeActivate() override;

 private:
  using Row = std::vector<Ptr<GoTrapGround>>;
  Routine SwitchOnRows();

  std::vector<Row> _cacheTraps;
  std::vector<Ptr<Object>> _warningMarks;
  bool _startActivate = false;
  float _startDelay = 0, _spawnDelay = 0;
};

}  // namespace Korvane
