/*
 * Runs three gimmicks that attack by themselves: towers, missile sources without a body and fields
 * of ground traps. A creator makes the object and hands over its settings, Activate starts the
 * routines that wait and then shoot or arm, and DeActivate stops them. Missiles leave through
 * ShootScript and share one damage parameter per gimmick. A trap field is made in two steps, first
 * the object and then its cells, and may start with the battle instead of with Activate.
 */
#include "battle/gimmicks/go_gimmick_shooters.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"

namespace Korvane {

REGISTER_COMPONENT(GimmickCreatorMissileTower);
REGISTER_COMPONENT(GimmickCreatorMissileTowerTrigger);
REGISTER_COMPONENT(GoGimmickMissileTower);
REGISTER_COMPONENT(GimmickCreatorSpawnMissileByTime);
REGISTER_COMPONENT(GoGimmickSpawnMissileByTime);
REGISTER_COMPONENT(GimmickCreatorSpawnTrapByTime);
REGISTER_COMPONENT(GoGimmickSpawnTrapByTime);

namespace {

// The missile flies along the forward axis of `from`, so that object must have been turned before
// the call.
void ShootScript(const std::string& id, E_Team team, const Object& from, glm::vec3 position,
                 std::shared_ptr<DamageParameter> damage) {
  auto script = std::make_shared<DataMissileScript>(id);
  script->SetAttackType(DataMissile::E_AttackType::ChargeSkill);
  BattleUtil::CreateMissileShooter(team, nullptr)
      ->ShootAsync({.ShootPos = position,
                    .Direction = from.Forward(),
                    .MissileScript = script,
                    .DamageParameter = std::move(damage)})
      .Forget();
}

// Lets a routine go on once the timer runs again, and also when the battle is gone, so that it
// doesn't wait for one that has ended.
auto WhilePaused() {
  return While([] { return BattleManager::IsExist() && BattleManager::Instance()->PauseTimer(); });
}

}  // namespace

// ── Missile towers ──

namespace {

bool AreValid(const std::vector<MissileTowerMissileInfo>& infos) {
  for (auto& info : infos) {
    auto& id = info.MissileScriptId;
    if (!id.empty() && !MissileScriptMaster::Where<&MissileScriptMaster::Key>(id).empty()) continue;
    LogError("GimmickCreatorMissileTower missileScript Id Invalid : {}", id);
    return false;
  }
  return true;
}

}  // namespace

Task<Ptr<GoGimmickBase>> GimmickCreatorMissileTower::CreateGimmick(Ptr<Tilemap>) {
  if (!AreValid(MissileInfos)) co_return nullptr;
  auto tower = co_await Make<GoGimmickMissileTower>("MissileTower/" + Prefab);
  tower->Initialize(MissileInfos, Direction, 0);
  co_return tower;
}

Task<Ptr<GoGimmickBase>> GimmickCreatorMissileTowerTrigger::CreateGimmick(Ptr<Tilemap>) {
  if (!AreValid(MissileInfos)) co_return nullptr;
  auto tower = co_await Make<GoGimmickMissileTower>("MissileTower/" + std::string(EnumName(Prefab)));
  tower->Initialize(MissileInfos, Direction, Cooltime);
  // WatchZones looks below the tower, so the colliders have to move there before Activate. A tower
  // that finds none fires without waiting for the player.
  for (auto& zone : Host().Children()) zone->SetParent(&tower->Host());
  co_return tower;
}

void GoGimmickMissileTower::Initialize(std::vector<MissileTowerMissileInfo> missileTowerInfos,
                                       E_Direction4 direction, float cooltime) {
  _missileTowerMissileInfos = std::move(missileTowerInfos);
  _cooltime = cooltime;
  _damageParameter =
      std::make_shared<DamageParameter>(E_DamageType::Trap, DamageTable().NormalDamage, &Host());
  auto way = ConvertWorldVector(direction);
  // With a shoot point only the head, its parent, turns to the given direction while the body
  // faces Down; otherwise the whole tower turns. Shoot takes its direction from this.
  if (_shootPoint) {
    Host().LookAt(Position() + ConvertWorldVector(E_Direction4::Down));
    auto& head = *_shootPoint->Parent();
    head.LookAt(head.Position() + way);
  } else {
    Host().LookAt(Position() + way);
  }
  if (!_characterAnimation) return;
  _characterAnimation->Initialize(&Host(), nullptr);
  _characterAnimation->OnShootEvent
      .Subscribe([this] {
        // The event doesn't tell whose delay has run out, so with two active missiles both leave
        // at each attack.
        for (auto& info : _missileTowerMissileInfos)
          if (info.StartActivate) Shoot(info);
      })
      .AddTo(*this);
}

// Indexes out of range have no effect, and an empty list switches all off. A running routine sees
// the change at its next check; one that has ended waits for the next FireAll.
void GoGimmickMissileTower::ActivateMissiles(const std::vector<int>& indexes) {
  for (size_t i = 0; i < _missileTowerMissileInfos.size(); ++i)
    _missileTowerMissileInfos[i].StartActivate =
        std::ranges::find(indexes, static_cast<int>(i)) != indexes.end();
}

void GoGimmickMissileTower::Activate() {
  _zones.Clear();
  // Only WatchZones sets _isTrigger, so a tower that has never found a zone fires at once.
  if (!HasTree()) WatchZones();
  if (!_isTrigger) FireAll();
}

void GoGimmickMissileTower::WatchZones() {
  for (auto* zone : Host().GetAllInChildren<Korvane::CollisionEventHandler>()) {
    _isTrigger = true;
    zone->OnEnterTrigger
        .Subscribe([this](const Ptr<engine::Collider>& other) {
          if (!BattleManager::Instance()->IsGameStarted || other->Host().Tag() != Tag::Player) return;
          if (_isEnter || _isCool) return;
          _isEnter = true;
          FireAll();
        })
        .AddTo(_zones);
    zone->OnExit
        .Subscribe([this](const Ptr<engine::Collider>& other) {
          if (other->Host().Tag() == Tag::Player) _isEnter = false;
        })
        .AddTo(_zones);
  }
}

void GoGimmickMissileTower::FireAll() {
  StopRoutines();  // what it began before goes on as this
  for (size_t i = 0; i < _missileTowerMissileInfos.size(); ++i) Start(Fire(i)).Forget();
}

// One missile's whole cycle. With StartDelay 1 and ShotDelay 2 it shoots after 1, 3 and 5 seconds,
// and so on, if nothing pauses it; with ShotDelay 0 it shoots once and goes on to the cooltime.
Routine GoGimmickMissileTower::Fire(size_t index) {
  auto& info = _missileTowerMissileInfos[index];
  if (!info.StartActivate) co_return;
  co_await Delay(info.StartDelay);
  ShootOnce(index);
  _isCool = true;
  // Checked only between shots: if the player leaves 0.5 seconds into a ShotDelay of 2, one more
  // shot still follows 1.5 seconds later.
  while ((!_isTrigger || _isEnter) && info.ShotDelay > 0 && info.StartActivate) {
    co_await WhilePaused();
    co_await Delay(info.ShotDelay);
    co_await WhilePaused();
    ShootOnce(index);
  }
  co_await WhilePaused();
  co_await Delay(_cooltime);
  co_await WhilePaused();
  _isCool = false;
}

void GoGimmickMissileTower::ShootOnce(size_t index) {
  // With an animation this only starts the attack; the missiles leave at its shoot event.
  if (_characterAnimation)
    _characterAnimation->Attack(_AttackTrigger);
  else
    Shoot(_missileTowerMissileInfos[index]);
}

void GoGimmickMissileTower::Shoot(const MissileTowerMissileInfo& info) {
  auto& from = _shootPoint ? *_shootPoint : Host();
  auto position = _shootPoint ? from.Position() + BattleManager::DefaultShootPosUp : from.Position();
  ShootScript(info.MissileScriptId, info.Team, from, position, _damageParameter);
}

void GoGimmickMissileTower::DeActivate() {
  GoGimmickBase::DeActivate();
  _zones.Clear();
  // StopRoutines cuts Fire off before it can clear this itself, and a flag left set would refuse
  // the next entry.
  _isCool = false;
  StopRoutines();
}

// ── Missiles from nowhere ──

Task<Ptr<GoGimmickBase>> GimmickCreatorSpawnMissileByTime::CreateGimmick(Ptr<Tilemap>) {
  auto& gimmick = MakeEmpty<GoGimmickSpawnMissileByTime>("SpawnMissileByTime");
  gimmick.Initialize(*this);
  co_return gimmick;
}

void GoGimmickSpawnMissileByTime::Initialize(const GimmickCreatorSpawnMissileByTime& creator) {
  _damageParameter =
      std::make_shared<DamageParameter>(E_DamageType::Missile, DamageTable().NormalDamage, &Host());
  _targetPlayer = creator.TargetPlayer;
  _spawnMissiles = creator.SpawnMissiles;
  Host().LookAt(Position() + creator.DirectionVector());
}

void GoGimmickSpawnMissileByTime::Activate() {
  _aiming.Dispose();
  if (_targetPlayer) {
    // Asks for the hero at each step, as the one in control may change. The source aims at its own
    // height, so it turns only sideways.
    _aiming = EveryStep().Subscribe([this] {
      auto battle = BattleManager::Instance();
      auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
      if (hero) Host().LookAt({hero->Position().x, Position().y, hero->Position().z});
    });
    _aiming.AddTo(*this);
  }
  for (auto& missile : _spawnMissiles) Start(Fire(missile)).Forget();
}

Routine GoGimmickSpawnMissileByTime::Fire(SpawnMissileInformation missile) {
  // Without a delay a looping missile would shoot with no pause between.
  if (missile.MissileScriptName.empty() || missile.SpawnDelay <= 0) co_return;
  auto stage = BattleManager::Instance()->Stage;
  co_await Delay(missile.StartDelay);
  do {
    // A RepeatCount of 0 counts as 1. With StartDelay 1, SpawnDelay 2 and RepeatCount 3 the shots
    // come after 3, 5 and 7 seconds.
    for (int i = 0; i < std::max(missile.RepeatCount, 1) && !stage->IsComplete(); ++i) {
      co_await WhilePaused();
      co_await Delay(missile.SpawnDelay);
      ShootScript(missile.MissileScriptName, missile.Team, Host(),
                  Position() + BattleManager::DefaultShootPosUp, _damageParameter);
    }
  } while (missile.Loop && !stage->IsComplete());
}

void GoGimmickSpawnMissileByTime::DeActivate() {
  GoGimmickBase::DeActivate();
  _aiming.Dispose();
  StopRoutines();
}

// ── Traps, row by row ──

Task<Ptr<GoGimmickBase>> GimmickCreatorSpawnTrapByTime::CreateGimmick(Ptr<Tilemap>) {
  // Kept for CreateGimmickAfter, which must run second.
  _targetGimmick = MakeEmpty<GoGimmickSpawnTrapByTime>("SpawnTrapByTime");
  _targetGimmick->Host().LookAt(_targetGimmick->Position() + DirectionVector());
  return Task<Ptr<GoGimmickBase>>::FromResult(_targetGimmick);
}

Task<> GimmickCreatorSpawnTrapByTime::CreateGimmickAfter() { return _targetGimmick->InitializeAsync(*this); }

Task<> GoGimmickSpawnTrapByTime::InitializeAsync(Ptr<GimmickCreatorSpawnTrapByTime> creator) {
  auto& data = *creator;
  _startActivate = data.StartActivate;
  _startDelay = data.StartDelayTime;
  _spawnDelay = data.SpawnDelay;
  auto battle = BattleManager::Instance();
  auto room = battle->Stage->BackgroundManager;
  auto& walkable = room->WalkableTilePositions;
  auto original = co_await battle->PrefabCache->NeedAsync("Prefabs/" + data.SpawnPrefab);
  auto mark = co_await battle->PrefabCache->GetOrLoadAsync("Effect/" + data.WarningPrefab);

  auto ahead = ConvertWorld2DVectorInt(data.Direction);
  // Ahead turned a quarter to the right: (0, 1) gives (1, 0).
  glm::ivec3 aside{ahead.y, -ahead.x, 0};
  auto origin = room->GetTilePosition(Position());
  for (int length = 0; length < data.Length; ++length) {
    auto& row = _cacheTraps.emplace_back();
    for (int width = 0; width < data.Width; ++width) {
      // Width 3 gives the offsets -1, 0 and 1; width 4 gives -2 to 1.
      auto cell = origin + ahead * length + aside * (width - data.Width / 2);
      // Cells left out make the row shorter, even empty; its warning time passes all the same.
      if (std::ranges::find(walkable, cell) == walkable.end()) continue;
      auto& object = Instantiate(*original, &Host());
      object.SetPosition(room->GetWorldPosition(cell) + glm::vec3(0.5f, 0, 0.5f));
      if (data.IgnoreParentDirection) object.SetRotation({1, 0, 0, 0});
      auto& trap = object.GetOrAdd<GoTrapGround>();
      // Must precede SetEnemyKill, which changes the damage parameter made here.
      trap.Initialize(DamageTable(), 1.0f);
      if (data.IsEnemyKill) trap.SetEnemyKill();
      trap.Deactivate();
      row.emplace_back(trap);
    }
  }
  // One mark per column serves all rows in turn. Without a warning prefab the rows still come,
  // unannounced.
  for (int i = 0; i < data.Width && mark; ++i) _warningMarks.emplace_back(InstantiateHidden(*mark, &Host()));
  battle->OnBattleStart
      .Subscribe([this] {
        if (_startActivate) Start(SwitchOnRows()).Forget();
      })
      .AddTo(*this);
}

// A field with _startActivate is started by the battle's beginning, so this leaves it alone.
void GoGimmickSpawnTrapByTime::Activate() {
  if (!_startActivate) Start(SwitchOnRows()).Forget();
}

// With a start delay of 2, a spawn delay of 1 and three rows, they arm after 3, 4 and 5 seconds
// and stay armed until DeActivate.
Routine GoGimmickSpawnTrapByTime::SwitchOnRows() {
  co_await Delay(_startDelay);
  for (auto& row : _cacheTraps) {
    for (size_t i = 0; i < row.size() && i < _warningMarks.size(); ++i) {
      _warningMarks[i]->SetActive(true);
      _warningMarks[i]->SetPosition(row[i]->Host().Position());
    }
    co_await BattleTime::Delay(E_Team::Neutral, _spawnDelay);
    for (auto& mark : _warningMarks) mark->SetActive(false);
    for (auto& trap : row) trap->Activate();
  }
}

void GoGimmickSpawnTrapByTime::DeActivate() {
  GoGimmickBase::DeActivate();
  // Stopped first, so that no row is armed after the traps below are switched off.
  StopRoutines();
  for (auto& mark : _warningMarks) mark->SetActive(false);
  for (auto& row : _cacheTraps)
    for (auto& trap : row) trap->Deactivate();
}

}  // namespace Korvane
