/*
 * Fires missile scripts, and single missiles, for one owner. A script starts one run per entry,
 * and the runs go on side by side; each checks its conditions, waits for its start, then shoots
 * volley after volley, and each volley places, aims and launches its missiles one at a time. What
 * a run changes about direction and target stays in its own record, while the stop flag and the
 * cooldowns are shared by all runs of the shooter. As nearly each step can wait, the room, the
 * owner and the missile are looked at again afterwards.
 */
#include "battle/missiles/missile_shooter.h"

#include "battle/characters/go_character_base.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/missiles/missile_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/directions.h"
#include "common/pools/simple_pool.h"
#include "core/sound/sound_manager.h"
#include "data/characters/units.h"
#include "engine/core/random.h"
#include "engine/draw/particle_system.h"

namespace Korvane {

// One entry of a script while it fires. Its direction and target go on from missile to missile.
struct MissileShooter::Run {
  // A copy for each run, so that entries that fire at the same time don't turn each other's
  // direction or swap each other's target.
  MissileShooter::Shot Shot;
  DataMissileScript::DataEntity Entry;
  int PerAngle = 0;  // degrees from missile to missile
  // The direction along which the missiles of a volley stand next to each other. TurnForVolley
  // sets it before the first one is placed.
  glm::vec3 Side{0};

  const MissileScriptMaster& Row() const { return *Entry.ScriptMaster; }
};

namespace {

float Spread(int range) {
  // A range of 30 gives -15 to 15 degrees; below 1 there is no spread.
  auto half = static_cast<float>(range) * 0.5f;
  return range >= 1 ? Random::Range(-half, half) : 0;
}

}  // namespace

MissileShooter::MissileShooter(std::shared_ptr<MissileManager> manager, E_Team myTeam, Object* parent)
    : _manager(std::move(manager)),
      _myTeam(myTeam),
      _parent(parent),
      _room(BattleManager::Instance().Life()) {}

std::shared_ptr<MissileShooter> MissileShooter::Create(std::shared_ptr<MissileManager> manager, E_Team myTeam,
                                                       Object* parent) {
  // The constructor is private, so make_shared can't reach it. A shared owner is needed
  // nonetheless, because the shooter hands out shared and weak references to itself.
  std::shared_ptr<MissileShooter> shooter(new MissileShooter(std::move(manager), myTeam, parent));
  if (parent)
    parent->Destroyed()
        .Subscribe([weak = std::weak_ptr(shooter)] {
          // Held weakly, so that the parent's event doesn't keep the shooter alive.
          if (auto alive = weak.lock()) alive->Stop();
        })
        .AddTo(shooter->_watching);
  return shooter;
}

void MissileShooter::Stop() { _isStopped = true; }

bool MissileShooter::IsCoolingDown(int rowId) const {
  // A row that has never started a cooldown has no entry and is ready.
  auto found = _missileCooltimes.find(rowId);
  return found != _missileCooltimes.end() && Time::Now() < found->second;
}

void MissileShooter::SetParentCharacter(GoCharacterBase* character) {
  // Null leaves the former character in place; ClearParentCharacter is what removes it.
  if (!character) return;
  _parentCharacter = character;
  character->OnDieBefore
      .Subscribe([weak = weak_from_this()] {
        auto self = weak.lock();
        if (!self) return;
        // The list is emptied before the loop, because each destroyed missile erases itself from
        // it through the handler of LinkToDeath, which would upset the iteration.
        for (auto& missile : std::exchange(self->_linkDestroyMissiles, {}))
          if (missile) missile->ForceDestroy(false);
      })
      .AddTo(character->Life())
      .AddTo(_watching);
  Subscription::FromAction([this] { Stop(); }).AddTo(character->Life()).AddTo(_watching);
}

// ── Scripts ──

Task<> MissileShooter::ShootAsync(Shot shot) {
  auto script = shot.MissileScript;
  if (!script) {
    LogError("MissileScript is null");
    return Task<>::FromResult();
  }
  _isStopped = false;
  // They run side by side.
  for (auto& entry : std::vector(script->Scripts)) {
    if (_isStopped) break;
    RunEntry(std::make_shared<Run>(Run{shot, entry})).Forget();
  }
  return Task<>::FromResult();
}

Task<> MissileShooter::RunEntry(std::shared_ptr<Run> run) {
  auto& row = run->Row();
  if (!run->Entry.DataMissile) {
    LogError("DataMissile is null => {}", row.MissileId);
    co_return;
  }
  // Decided once for the whole entry, before the start delay; later volleys don't ask again. The
  // probability is out of a thousand: 250 lets about one run in four through, 0 none.
  if (IsCoolingDown(row.id) || Random::Range(1, 1001) > row.MissileProbability || !IsInRange(*run)) co_return;
  // A range of 90 with four missiles gives 30 degrees between them, with one at either end. On a
  // full circle both ends are the same direction, so 360 is divided by four and gives 90. The
  // division drops fractions.
  if (row.AngleRange > 0 && row.MissilePerShot > 1)
    run->PerAngle = row.AngleRange / (row.AngleRange < 360 ? row.MissilePerShot - 1 : row.MissilePerShot);
  if (row.ShotCount == 0) LogError("Shot Count 0. id :{}", row.Key);

  if (row.StartDelay > 0) co_await BattleTime::Delay(_myTeam, row.StartDelay);
  // The battle can be over after the delay, so the room is asked before anything of it is touched.
  _room.Check();
  auto battle = BattleManager::Instance();
  if (row.CameraShakeTime > 0 && battle && battle->Camera) battle->Camera->Shake(row.CameraShakeTime, 0.5f);
  if (row.MissileCooltime > 0) {
    if (IsCoolingDown(row.id)) co_return;  // another run of the row was faster
    // Counted from here, after the start delay, and in seconds: 1500 becomes 1.5. A run refused
    // earlier starts no cooldown.
    _missileCooltimes[row.id] = Time::Now() + row.MissileCooltime * 0.001;
  }
  for (int i = 0; i < row.ShotCount && !_isStopped; ++i) {
    if (_parentCharacter && _parentCharacter->IsDie()) co_return;
    co_await ShootVolley(run);
    if (row.ShotDelay > 0) co_await BattleTime::Delay(_myTeam, row.ShotDelay);
  }
}

bool MissileShooter::IsInRange(const Run& run) const {
  auto& row = run.Row();
  // Without a target or a limit there is nothing to measure. With limits of 5 within and 2
  // outside, distances from 2 up to but not including 5 pass.
  if (!run.Shot.Target || (row.EnemyWithinRangeCheck <= 0 && row.EnemyOutsideRangeCheck <= 0)) return true;
  // A limit needs a character to measure from; without one the entry doesn't fire.
  if (!_parentCharacter) return false;
  float distance = glm::distance(_parentCharacter->Position(), run.Shot.Target->Position());
  if (row.EnemyWithinRangeCheck > 0 && distance >= static_cast<float>(row.EnemyWithinRangeCheck))
    return false;
  return row.EnemyOutsideRangeCheck <= 0 || distance >= static_cast<float>(row.EnemyOutsideRangeCheck);
}

Task<> MissileShooter::ShootVolley(std::shared_ptr<Run> run) {
  _room.Check();
  auto& row = run->Row();
  auto& shot = run->Shot;
  if (!row.CreateSE.empty())
    SoundManager::Instance().PlaySe(row.CreateSE,
                                    {.volumeScale = _shootSeVolume, .delay = row.CreateSEDelay});
  // Shown before the volley is turned, so it has the direction that the shot had until now.
  BattleUtil::CreateEffectWithDirectionAsync(
      row.CreateEffect, shot.ShootPoint ? shot.ShootPoint->Position() : shot.ShootPos, shot.Direction, 2)
      .Forget();
  TurnForVolley(*run);
  int count = row.MissilePerShot;
  if (count == 0) LogError("MissilePerShot Count 0. id :{}", row.Key);
  float width = ConvertIntToDistance(row.MissilePerWidth);
  // Centres the row: three missiles at width 1 get the offsets -1, 0 and 1.
  float halfWidth = width * static_cast<float>(count - 1) * 0.5f;
  for (int i = 0; i < count; ++i) {
    auto position = PositionFor(*run);
    // Aims from the place before the sideways shift, so that missiles next to each other fly
    // parallel instead of converging on the target.
    AimForMissile(*run, position);
    if (count > 1) {
      int place = row.MissilePerShotInverseOrder == 1 ? count - 1 - i : i;
      position += run->Side * (width * static_cast<float>(place) - halfWidth);
    }
    // Added to this missile only. The direction kept in the run isn't changed by it, so these
    // spreads don't add up.
    float angle = Spread(row.MissilePerRandomAngle);
    if (row.AngleRange >= 1 && count >= 2) {
      int place = row.MissilePerShotInverseAngle == 1 ? count - 1 - i : i;
      // With a range of 90 and steps of 30, four missiles get -45, -15, 15 and 45 degrees. The
      // inverse order starts at the other end.
      angle += static_cast<float>(run->PerAngle * place) - static_cast<float>(row.AngleRange) * 0.5f;
    }
    // A missile that can't be made ends this volley, but not the volleys after it.
    if (_isStopped || !co_await ShootMissile(run, i, position, Turned(shot.Direction, angle))) co_return;
    if (row.MissilePerDelay > 0) co_await BattleTime::Delay(_myTeam, row.MissilePerDelay);
  }
}

void MissileShooter::TurnForVolley(Run& run) const {
  auto& row = run.Row();
  auto& direction = run.Shot.Direction;
  // Turns the kept direction itself, so the next volley goes on from here unless the aiming sets
  // it anew.
  if (row.RandomAngle >= 1) direction = Turned(direction, Spread(row.RandomAngle));
  if (row.CustomAngle != 0) {
    // Starting from the character's forward discards the random turn above; without a character
    // the angle is added to it.
    auto forward = _parentCharacter ? _parentCharacter->Host().Forward() : direction;
    direction = Turned(forward, static_cast<float>(row.CustomAngle));
  }
  // Forward (0, 0, 1) gives (-1, 0, 0), so the first missile of a row, whose offset is negative,
  // stands at positive x. Absolute angles use a fixed axis instead.
  run.Side = row.UseAbsAngle == 1 ? glm::vec3(1, 0, 0) : UnitOf({-direction.z, 0, direction.x});
}

glm::vec3 MissileShooter::PositionFor(const Run& run) const {
  auto position = run.Shot.ShootPos;
  // Remembered before the position is replaced: a bone or parent gives only x and z, never the
  // height.
  float height = position.y;
  if (run.Row().UpdatePosition == 1) {
    if (run.Shot.ShootBone) {
      LogTrace("ShootBone : {}", run.Shot.ShootBone->Name());
      position = run.Shot.ShootBone->Position();
    } else if (_parent) {
      position = _parent->Position();
    }
  }
  auto spawn = run.Entry.DataMissile->SpawnPositionType;
  position.y = spawn == E_MissileSpawnPosition::Bottom ? 0
               : spawn == E_MissileSpawnPosition::Top  ? 1
                                                       : height;
  return position;
}

void MissileShooter::AimForMissile(Run& run, glm::vec3 position) const {
  auto& row = run.Row();
  auto& shot = run.Shot;
  // The first rule that applies wins: the absolute angle, then the target, then the character's
  // own direction.
  if (row.UseAbsAngle == 1) {
    shot.Direction = Turned({0, 0, 1}, static_cast<float>(row.AbsAngle));
    return;
  }
  if (row.UpdateShootDirection == 1) {
    // The new target stays in the run, so ShootMissile hands it to the missile as well.
    if (auto* target = _parentCharacter ? _parentCharacter->Target() : nullptr) shot.Target = target->Host();
    // Keeps the last direction, and doesn't fall back on the character's.
    if (!shot.Target) return;
    shot.Direction = Level(shot.Target->Position() - position);
  }
  if (_parentCharacter && (row.UseCharacterDirection == 1 || UseLookDirectionAdjustment))
    shot.Direction = Level(_parentCharacter->Host().Forward());
}

Task<bool> MissileShooter::ShootMissile(std::shared_ptr<Run> run, int index, glm::vec3 position,
                                        glm::vec3 direction) {
  auto& row = run->Row();
  auto& shot = run->Shot;
  _room.Check();
  auto data = run->Entry.DataMissile;
  // Each missile has its own copy, since the attack rate set next belongs to this missile's data
  // alone.
  auto damage = shot.DamageParameter->Copy();
  damage->SetMissileAttackRate(data->SkillRate());
  // Neutral goes before the team named by the shot, and that before the shooter's own.
  auto team = row.IsTeamNeutral == 1 ? E_Team::Neutral : shot.Team.value_or(_myTeam);
  auto aim = shot.TargetPos ? *shot.TargetPos : shot.Target ? shot.Target->Position() : position;
  auto missile = co_await _manager->GetAsync(team, data, damage, shared_from_this(), aim, shot.InheritCount);
  if (!missile) co_return false;
  int count = row.MissilePerShot;
  missile->SetTarget(shot.Target.Get());
  missile->SetShootBone(shot.ShootBone.Get());
  missile->ScriptMaster = run->Entry.ScriptMaster;
  // Of five missiles the third gets 0.5; a single one gets 1. A parabola with evenly divided
  // distances uses this to choose how far it flies.
  missile->SetShotIndexProgress(count > 1 ? static_cast<float>(index) / static_cast<float>(count - 1) : 1);
  if (!row.CreateCameraEffect.empty()) {
    // Taken before the wait, because the missile can end while the effect loads. The volley then
    // goes on with the next one, hence true.
    auto life = missile->Life();
    co_await ShowCameraEffect(missile, row.CreateCameraEffect, row.DestroyCameraEffect >= 1);
    if (life.IsOver()) co_return true;
  }
  if (row.CheckCharacterDie == 1) LinkToDeath(*missile);

  auto& object = missile->Host();
  object.SetPosition(position);
  object.LookAt(position + Level(direction));
  auto& master = *data->Master;
  // Comes after the turn, so that the offset follows the missile's own axes and not those of the
  // world.
  if (master.UseCustomPosition == 1)
    object.SetPosition(position + object.Rotation() * glm::vec3(master.CustomPositionX,
                                                                master.CustomPositionY,
                                                                master.CustomPositionZ));
  missile->SetShootPointRoot(shot.ShootPoint.Get(), {0, 0, 0});
  missile->SetShootSeVolume(_shootSeVolume);
  // Published when the missile is fully set up but not yet flying. A listener may destroy it, so
  // it is checked again before the shot.
  OnCreate.Publish(missile);
  if (missile) missile->ShootAsync().Forget();
  co_return true;
}

Task<> MissileShooter::ShowCameraEffect(Ptr<GoMissileBase> missile, std::string name, bool endsWithMissile) {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->Camera) co_return;
  auto pool = battle->EffectPool;
  // The missile can end during this wait. Its destroy event would then come too late to subscribe
  // to, so an effect that depends on it goes straight back to the pool.
  auto effect = co_await battle->Camera->CameraEffectAsync(name, true);
  if (!effect) co_return;
  if (!endsWithMissile)
    pool->ReturnDelay(*effect, ParticleSystem::LongestDuration(*effect));
  else if (missile && !missile->IsDestroyed())
    missile->OnDestroyEvent.Subscribe([pool, effect] {
      if (effect) pool->Return(*effect);
    });
  else
    pool->Return(*effect);
}

void MissileShooter::LinkToDeath(GoMissileBase& missile) {
  _linkDestroyMissiles.emplace_back(missile);
  missile.OnDestroyEvent.Subscribe([weak = weak_from_this()](const Ptr<GoMissileBase>& gone) {
    // A missile that ends by itself leaves the list, so the owner's death can't strike the same
    // object in a later flight. The weak reference allows the missile to outlive the shooter.
    if (auto self = weak.lock()) std::erase(self->_linkDestroyMissiles, gone);
  });
}

// ── Single missiles ──

Task<Ptr<GoMissileBase>> MissileShooter::ShootOneAsync(OneShot shot) {
  // Goes past everything that governs scripts: the stop flag, cooldown, chance and range play no
  // part here.
  auto damage = shot.DamageParameter->Copy();
  damage->SetMissileAttackRate(shot.Data->SkillRate());
  auto targetPos = shot.Target ? shot.Target->Position() : shot.ShootPos;
  auto missile = co_await _manager->GetAsync(shot.Team.value_or(_myTeam), shot.Data, damage,
                                             shared_from_this(), targetPos, shot.InheritCount);
  if (!missile) co_return nullptr;
  missile->Host().SetPosition(shot.ShootPos);
  // A direction without length gives no point to look at, so the rotation is left alone.
  if (UnitOf(shot.Direction) != glm::vec3(0)) missile->Host().LookAt(shot.ShootPos + shot.Direction);
  missile->SetTarget(shot.Target.Get());
  missile->SetShootPointRoot(shot.ShootPoint.Get(), shot.ShootPointOffset);
  missile->SetShootSeVolume(_shootSeVolume);
  missile->ShootAsync().Forget();
  co_return missile;
}

Task<Ptr<GoMissileBase>> MissileShooter::ShootOneAsyncWithDelay(int millisecondDelay, OneShot shot) {
  // Waits on the room in seconds, so 250 becomes 0.25, and not on the team's battle time as the
  // script delays do.
  co_await _room.Delay(millisecondDelay * 0.001);
  co_return co_await ShootOneAsync(std::move(shot));
}

}  // namespace Korvane
