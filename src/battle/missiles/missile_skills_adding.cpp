// Skills that bring further missiles.

#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_manager.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/missiles/missile_skill_kinds.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "data/characters/units.h"
#include "engine/core/random.h"

namespace Korvane {

namespace {

// Common ground for skills that shoot further missiles from this one, with the missile's own team,
// attack and target.
class MissileAddingSkill : public MissileSkillBase {
 protected:
  // The missile's attack at another rate.
  std::shared_ptr<DamageParameter> DamageAt(float rate) const {
    return _damageParameter->Copy(&_missile->Host(), rate);
  }
  float OwnRate() const { return ConvertIntToRate(Master().SkillValue); }
  glm::vec3 TargetPosition() const {
    return _missile->Target() ? _missile->Target()->Position() : glm::vec3(0);
  }
  // Counts one generation more than this flight. With a LimitInheritCount of 0 the first flight
  // (count 0) may still add missiles, but those it shoots have count 1 and may not.
  MissileShooter::OneShot OneShot(glm::vec3 position, std::shared_ptr<DamageParameter> damage) const {
    return {.ShootPos = position,
            .Direction = _missile->Host().Forward(),
            .Data = _missile->Data(),
            .DamageParameter = std::move(damage),
            .InheritCount = _inheritCount + 1,
            .Target = _missile->Target(),
            .Team = _missile->MyTeam};
  }
  void Shoot(MissileShooter::Shot shot) const {
    shot.Team = _missile->MyTeam;
    _missile->MissileShooter()->ShootAsync(std::move(shot)).Forget();
  }
};

// Copies side by side.
class MissileSkillAddForward final : public MissileAddingSkill {
  // Level copies plus the missile itself make one row across the flight direction, centred on the
  // place where the missile stood. All of them hit at the same rate.
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (!CanAddMissiles()) return;
    auto modified = GetModifiedDamageParameter();
    auto damage = modified->Copy(&missile.Host(), modified->AttackRate);
    _damageParameter->AttackRate = modified->AttackRate;
    HandDownInheritLimit();
    float spacing = Level() == 4 ? 0.4f : Level() == 3 ? 0.5f : 0.6f;
    // Read before the loop, because its first pass moves the missile and later offsets would
    // otherwise count from the shifted place.
    auto position = missile.Host().Position(), right = missile.Host().Right();
    // Level 2 has spacing 0.6 and gives offsets of -0.6, 0 and 0.6; level 3 has 0.5 and gives
    // -0.75, -0.25, 0.25 and 0.75. The first offset goes to the missile that is already flying,
    // the others are shot.
    for (int i = 0; i <= Level(); ++i) {
      auto offset = right * (spacing * (static_cast<float>(i) - static_cast<float>(Level()) * 0.5f));
      if (i == 0) {
        missile.Host().SetPosition(position + offset);
        missile.SetShootPointRoot(HeroShootPoint(), offset);
        continue;
      }
      auto shot = OneShot(position + offset, damage);
      shot.ShootPoint = HeroShootPoint();
      shot.ShootPointOffset = offset;
      missile.MissileShooter()->ShootOneAsync(shot).Forget();
    }
  }
};

// A volley to the other side.
class MissileSkillAddBack final : public MissileAddingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (!CanAddMissiles()) return;
    // By level: 0 for one missile, 75 for two, 50 for three, 30 for four. Any other level falls
    // back to 100, which also keeps the index inside the table.
    constexpr int widths[] = {0, 75, 50, 30};
    auto data = WithOwnRow(*missile.Data(), [](MissileMaster& row) { row.LinkParentDirection = 0; });
    Shoot({.ShootPos = missile.StartPositionByShoot,
           .Direction = missile.Host().Forward(),
           .MissileScript = DataMissileScript::CreateCustom(
               data, {.CustomAngle = 180,
                      .MissilePerShot = Level(),
                      .MissilePerWidth = Level() >= 1 && Level() <= 4 ? widths[Level() - 1] : 100}),
           .DamageParameter = DamageAt(OwnRate()),
           .InheritCount = _inheritCount + 1,
           .TargetPos = TargetPosition(),
           .Target = missile.Target()});
  }
};

// One to each side.
class MissileSkillAddSide final : public MissileAddingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (!CanAddMissiles()) return;
    // Only the target's position is handed over, not the target itself, unlike in the volley to
    // the back.
    Shoot({.ShootPos = missile.Host().Position(),
           .Direction = missile.Host().Forward(),
           .MissileScript =
               DataMissileScript::CreateCustom(missile.Data(), {.AngleRange = 180, .MissilePerShot = 2}),
           .DamageParameter = DamageAt(OwnRate()),
           .InheritCount = _inheritCount + 1,
           .TargetPos = TargetPosition()});  // shells go as far as the first one
  }
};

// Pairs that spread from the attacker.
class MissileSkillAddDiagonal final : public MissileAddingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    auto* executor = _damageParameter->Executor.Get();
    if (!CanAddMissiles() || !executor) return;
    auto damage = GetModifiedDamageParameter();
    HandDownInheritLimit();
    auto* hero = executor->Get<GoCharacterHero>();
    int angles[] = {_data->Param1, _data->Param2, _data->Param3};
    // One pair per level, each with its own angle, and three at most as there are only three
    // angles: level 2 fires four missiles with Param1 and Param2, level 5 stops at six. All pairs
    // share one damage object.
    for (int i = 0; i < std::min(Level(), 3); ++i)
      Shoot({.ShootPos = executor->Position(),
             .Direction = executor->Forward(),
             .MissileScript = DataMissileScript::CreateCustom(missile.Data(),
                                                              {.AngleRange = angles[i], .MissilePerShot = 2}),
             .DamageParameter = damage,
             .InheritCount = _inheritCount + 1,
             .TargetPos = TargetPosition(),
             .Target = missile.Target(),
             .ShootPoint = hero && hero->ShootPoint ? hero->ShootPoint->ShootPoint() : nullptr});
  }
};

// The same again, a little later.
class MissileSkillAddStrafe final : public MissileAddingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    // Param2 is a chance in thousandths: 250 lets about one shot in four repeat.
    if (!CanAddMissiles() || Random::Range(0, 1001) > _data->Param2) return;
    // The shot is put together once, now. Repeats keep the place, direction and damage of this
    // moment, however far the missile has flown by then.
    missile.Start(Repeat(OneShot(missile.Host().Position(), DamageAt(OwnRate())))).Forget();
  }
  Routine Repeat(MissileShooter::OneShot shot) {
    for (int i = 0; i < _data->Param1; ++i) {
      // Waiting comes first, so with a Param1 of 2 the copies leave one and two delays after the
      // original.
      co_await Delay(ConvertIntToTime(_data->Param3));
      _missile->MissileShooter()->ShootOneAsync(shot).Forget();
    }
  }
};

// The same again, from where the attacker stood at the first shot.
class MissileSkillAddDouble final : public MissileAddingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    auto battle = BattleManager::Instance();
    auto* hero = battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
    auto* executor = _damageParameter->Executor.Get();
    if (!CanAddMissiles() || !hero || !executor) return;
    // Taking the skill off the missile below may drop the last owner of this object, and the rest
    // of the method still reads its members.
    auto self = shared_from_this();
    auto damage = _damageParameter->Copy(OwnRate());
    // Set after the copy was made, so that the original hits at the same rate as its doubles.
    _damageParameter->AttackRate = OwnRate();
    missile.RemoveSkillByType(E_MissileSkillType::MissileAddDouble);  // they aren't doubled again
    auto shot = OneShot(executor->Position(), damage);
    // They count as first generation again, so other skills may add to them in full. This is why
    // the doubling had to come off first.
    shot.InheritCount = 0;
    shot.ShootPoint = HeroShootPoint();
    // Delays grow by Param1 each time: with 100 and level 3 the doubles come at 100, 200 and 300,
    // all from the one place noted above.
    for (int i = 1; i <= Level(); ++i)
      hero->MissileShooter()->ShootOneAsyncWithDelay(Master().Param1 * i, shot).Forget();
  }
};

// Shoots while it flies.
class MissileSkillAddMoveMissile final : public MissileSkillBase {
  // Shoots nothing itself, but fills in the fields of the missile's data for shooting in flight.
  // It asks IsSkillable and not CanAddMissiles, so a row that forbids children doesn't stop it.
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (!IsSkillable() || !missile.ScriptMaster || Master().TargetId.empty()) return;
    // A script key S and a TargetId 2 give S_2. Where no such script exists, the data stays as it
    // was.
    auto script = missile.ScriptMaster->Key + "_" + Master().TargetId;
    if (MissileScriptMaster::Where<&MissileScriptMaster::Key>(script).empty()) return;
    auto& data = *missile.Data();
    data.MoveMissileScript = script;
    data.MoveMissileRepeatTime = ConvertIntToRate(_data->Param1);
    data.MoveMissileStartDelay = ConvertIntToRate(_data->Param2);
    data.MoveMissileLimitCount = _data->Param3;
  }
};

// Shoots from whomever it hits.
class MissileSkillEnemyHitMissile final : public MissileAddingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (!IsSkillable()) return;
    auto script = std::make_shared<DataMissileScript>(Master().TargetId);
    missile.OnAttackEvent
        .Subscribe([this, script](const Contact& contact) {
          if (!contact.Character) return;
          auto& character = contact.Character->Host();
          // The one who was hit is both starting point and target, and his own facing gives the
          // direction, not the missile's.
          Shoot({.ShootPos = character.Position(),
                 .Direction = character.Forward(),
                 .MissileScript = script,
                 .DamageParameter = _damageParameter,
                 .TargetPos = character.Position(),
                 .Target = character});
        })
        .AddTo(disposables);
  }
};

// Fires a script where the missile struck. Param1 picks the occasion: 0 only obstacles, 1 only
// attack hits, anything else both.
class MissileSkillExplosion final : public MissileSkillBase {
 public:
  void Initialize(GoMissileBase& missile, Shared<DataMissileSkill> data) override {
    MissileSkillBase::Initialize(missile, std::move(data));
    _shooter =
        MissileShooter::Create(BattleManager::Instance()->MissileManager, missile.MyTeam, &missile.Host());
    _script = std::make_shared<DataMissileScript>(Master().TargetId);
  }

 private:
  void OnCollisionObstacleEvent(engine::Collider& collider) override {
    if (_data->Param1 != 1)
      Activate({{collider, nullptr}, _missile->Host().Position(), _missile->Host().Forward()});
  }
  void OnAttackEvent(const Hit& hit) override {
    MissileSkillBase::OnAttackEvent(hit);
    if (_data->Param1 != 0) Activate(hit);
  }
  // Works from the position and direction kept in the hit, since an attack is answered a frame
  // later, when the missile may have moved on.
  void Activate(const Hit& hit) {
    // Built anew instead of copied, so only the values named here carry over; the element rate has
    // no place in the constructor call and is set afterwards.
    auto damage = std::make_shared<DamageParameter>(
        E_DamageType::Missile, _damageParameter->Attack(), &_missile->Host(), 0, _damageParameter->Critical,
        _damageParameter->CriticalDamageRate, _damageParameter->AttackRate);
    damage->ElementDamageRate = _damageParameter->ElementDamageRate;
    // When the collider is gone by then, the explosion has no target and aims at its own starting
    // point.
    Ptr<Object> target = hit.Collider ? &hit.Collider->Host() : nullptr;
    _shooter
        ->ShootAsync({.ShootPos = hit.MissilePosition,
                      .Direction = hit.MissileForward,
                      .MissileScript = _script,
                      .DamageParameter = damage,
                      .InheritCount = _inheritCount + 1,
                      .TargetPos = target ? target->Position() : hit.MissilePosition,
                      .Target = target})
        .Forget();
  }

  Shared<DataMissileScript> _script;
  std::shared_ptr<MissileShooter> _shooter;
};

}  // namespace

Shared<MissileSkillBase> MakeMissileAddingSkill(E_MissileSkillType type) {
  switch (type) {
    case E_MissileSkillType::MissileAddForward:
      return std::make_shared<MissileSkillAddForward>();
    case E_MissileSkillType::MissileAddBack:
      return std::make_shared<MissileSkillAddBack>();
    case E_MissileSkillType::MissileAddSide:
      return std::make_shared<MissileSkillAddSide>();
    case E_MissileSkillType::MissileAddDiagonal:
      return std::make_shared<MissileSkillAddDiagonal>();
    case E_MissileSkillType::MissileAddStrafe:
      return std::make_shared<MissileSkillAddStrafe>();
    case E_MissileSkillType::MissileAddDouble:
      return std::make_shared<MissileSkillAddDouble>();
    case E_MissileSkillType::AddMoveMissile:
      return std::make_shared<MissileSkillAddMoveMissile>();
    case E_MissileSkillType::EnemyHitMissile:
      return std::make_shared<MissileSkillEnemyHitMissile>();
    case E_MissileSkillType::Explosion:
      return std::make_shared<MissileSkillExplosion>();
    default:
      return nullptr;
  }
}

}  // namespace Korvane
