/*
 * Fires extra missiles when the enemy manager reports that an enemy was hit, damaged or is about
 * to die. Each handler prepares a shooter, a script and mostly its damage in Apply, then listens
 * to one event. The event passes through MayFire, then ShootAt sends either the script or the
 * missiles of the hero's weapon, and the use is counted. The handlers differ in where the missile
 * starts and in which direction it is sent.
 */
#include "battle/skills/handlers/hero_skill_family.h"

namespace Korvane {
namespace {

// Missiles because an enemy was hit or killed.
class EnemyMissileSkill : public HeroSkillApplyHandler {
 public:
  // It gives no status skills and no penalty.
  void Apply(GoCharacterHero& hero, bool) override {
    // Must be set before ScriptId is called, because an override of it asks the hero for its
    // element.
    _hero = hero;
    _missileShooter = MakeShooter();
    _script = DataMissileScript::Create(ScriptId());
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    // Stops the shooter as well as the listening. It is null if Apply never ran.
    if (_missileShooter) _missileShooter->Stop();
  }

 protected:
  virtual std::string ScriptId() const { return Row().SkillId; }
  bool MayFire() {
    // The order matters: the cooldown is asked last, so an event that fails the roll or finds the
    // hero inactive never reaches it.
    return CanActive() && _hero->IsActive() && RollOrAlways(Row().Param2) && PassCooltime(Rate(Row().Param1));
  }

  // Without a script of its own, it shoots what the hero's weapon does.
  void TakeWeaponMissiles() {
    if (_script) return;
    for (auto& script : _hero->DataHero->WeaponBaseMissileScripts())
      for (auto& entry : script->Scripts)
        if (entry.DataMissile && entry.DataMissile->Master->IgnoreChildSpawn != 1)
          _heroMissiles.push_back(entry.DataMissile);
  }
  // The missile starts at from, while origin serves only to find the direction. With origin
  // (0,0,0) and the enemy at (3,0,4), it flies along (0.6,0,0.8) wherever it starts.
  void ShootAt(GoCharacterEnemy& enemy, MissileShooter& shooter,
               const std::shared_ptr<DamageParameter>& damage, glm::vec3 from, glm::vec3 origin) {
    auto direction = UnitOf(enemy.Position() - origin);
    if (_script) return Shoot(shooter, _script, damage, from, &enemy.Host(), direction);
    for (auto& missile : _heroMissiles)
      shooter
          .ShootOneAsync({.ShootPos = from,
                          .Direction = direction,
                          .Data = missile,
                          .DamageParameter = damage,
                          .Target = enemy.Host()})
          .Forget();
  }

  std::shared_ptr<MissileShooter> _missileShooter;
  Shared<DataMissileScript> _script;
  std::vector<Shared<DataMissile>> _heroMissiles;
  std::shared_ptr<DamageParameter> _damage;
};

// From the hero, at whoever was hit.
class HeroSkillApplyEnemyHitMissile final : public EnemyMissileSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    EnemyMissileSkill::Apply(hero, isFirstApply);
    // Made once and shared by all later shots.
    _damage = RelicDamage(E_HeroAttackType::Normal);
    Listen(Battle().EnemyManager->OnEnemyCollisionDamage, [this](const Ptr<GoCharacterEnemy>& enemy) {
      if (!enemy || !MayFire()) return;
      // Only the start is raised. The direction is measured from the unraised position, so the
      // missile doesn't dip towards the enemy's feet.
      ShootAt(*enemy, *_missileShooter, _damage, _hero->Position() + BattleManager::DefaultShootPosUp,
              _hero->Position());
      AddActiveCount();
    });
  }
};

// Out of whoever was hurt.
class HeroSkillApplyEnemyHitMissileFromTarget final : public EnemyMissileSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    EnemyMissileSkill::Apply(hero, isFirstApply);
    TakeWeaponMissiles();
    _damage = RelicDamage(E_HeroAttackType::Normal);
    ReadEnum(Row().SkillId2, _damageType);
    Listen(Battle().EnemyManager->OnDamage, [this](const EnemyManager::EnemyDamage& hit) {
      auto& types = hit.Damage->DamageTypes;
      // While _damageType is Unknown, damage of every type counts. Otherwise the type must be
      // among those of the hit, and a mismatch leaves the roll and cooldown untouched.
      if (_damageType != E_DamageType::Unknown && std::ranges::find(types, _damageType) == types.end())
        return;
      if (!hit.Enemy || !MayFire()) return;
      // Starts at the enemy but takes its direction from the hero, so it flies on through the
      // enemy and away from the hero.
      ShootAt(*hit.Enemy, *_missileShooter, _damage, hit.Enemy->Position(), _hero->Position());
      AddActiveCount();
    });
  }

 private:
  E_DamageType _damageType = E_DamageType::Unknown;
};

// From enemy to enemy.
class HeroSkillApplyEnemyHitChainMissileFromTarget final : public EnemyMissileSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    EnemyMissileSkill::Apply(hero, isFirstApply);
    TakeWeaponMissiles();
    Listen(Battle().EnemyManager->OnEnemyCollisionDamage, [this](const Ptr<GoCharacterEnemy>& enemy) {
      if (!enemy || !MayFire()) return;
      ShootChain(*enemy);
      AddActiveCount();
    });
  }
  void Release() override {
    EnemyMissileSkill::Release();
    // These shooters are made on enemies, so stopping the hero's own in the base doesn't reach
    // them.
    for (auto& shooter : _chainShooters)
      if (auto alive = shooter.lock()) alive->Stop();
  }

 private:
  // Sends up to Param3 missiles, each from the last enemy reached to the nearest one not yet
  // reached. They all leave in this one call, without waiting for the one before to land. With
  // enemies A, B, C and a Param3 of 3, A shoots at B, B at C, and the third link finds nobody.
  void ShootChain(GoCharacterEnemy& first) {
    // Forgets shooters that are gone, so the list doesn't grow with every chain.
    std::erase_if(_chainShooters, [](auto& shooter) { return shooter.expired(); });
    std::vector<GoCharacterEnemy*> hit{&first};
    for (int link = 0; link < Row().Param3; ++link) {
      auto* from = hit.back();
      auto* next = NearestEnemy(from->Position(), [&](GoCharacterEnemy& enemy) {
        return std::ranges::find(hit, &enemy) == hit.end();
      });
      if (!next || next->IsDie()) return;
      // The enemy carries the shooter, but it shoots for the player's team.
      auto shooter = from->CreateMissileShooterWithTeam(E_Team::Player);
      shooter->SetShootSeVolume(_hero->MissileShooter()->GetShootSeVolume());
      _chainShooters.push_back(shooter);
      // A new one for each link, as its attack and executor are changed below. It starts from the
      // hero's damage each time, so at a rate of 0.5 and an attack of 100 every link has 50, not
      // 50 and then 25.
      auto damage = Marked(_hero->GetDamageParam(E_HeroAttackType::Normal));
      damage->UpdateAttack(
          MathfExt::RoundUpToInt(Rate(Row().Param4) * static_cast<float>(damage->AttackForTimeEffect())));
      damage->Executor = from->Host();
      ShootAt(*next, *shooter, damage, from->Position(), from->Position());
      hit.push_back(next);
    }
  }

  // Weak, so that this list doesn't keep a shooter alive.
  std::vector<std::weak_ptr<MissileShooter>> _chainShooters;
};

// Out of the dying.
class HeroSkillApplyEnemyKillMissileFromTarget final : public EnemyMissileSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    EnemyMissileSkill::Apply(hero, isFirstApply);
    _damage = RelicDamage(E_HeroAttackType::Normal, Rate(Row().Param3));
    if (Row().Param4 == 1) _damage->ElementType = hero.GetElementType();
    Listen(Battle().EnemyManager->OnEnemyDieBefore, [this](const Ptr<GoCharacterEnemy>& enemy) {
      // The script is checked before MayFire, so without one neither roll nor cooldown is asked.
      if (!enemy || !_script || !MayFire()) return;
      ShootAt(*enemy, *_missileShooter, _damage, enemy->Position(), _hero->Position());
      AddActiveCount();
    });
  }

 protected:
  // Called from the base's Apply. Param4 chooses: 2 takes the id for element and level, 1 puts the
  // hero's element into the id, and anything else uses the id as it is.
  std::string ScriptId() const override {
    auto element = _hero->GetElementType();
    if (Row().Param4 == 2) return GetSkillIdWithLevel(element);
    return Row().Param4 == 1 ? WithElement(Row().SkillId, EnumName(element)) : std::string(Row().SkillId);
  }

 private:
  // The same for another element.
  static std::string WithElement(std::string id, const std::string& element) {
    // Only the first of these words found is replaced, but everywhere in the id: for Water,
    // "Fire_FireBall" becomes "Water_WaterBall". An id with none of them comes back unchanged.
    for (std::string_view word : {"Fire", "Water", "Lightning"}) {
      if (id.find(word) == id.npos) continue;
      // Steps past the inserted word. Otherwise replacing Fire with Fire would find the same place
      // forever.
      for (size_t at = 0; (at = id.find(word, at)) != id.npos; at += element.size())
        id.replace(at, word.size(), element);
      break;
    }
    return id;
  }
};

}  // namespace

HeroSkillKinds EnemyMissileSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {EnemyHitMissile, OtherSkills, Make<HeroSkillApplyEnemyHitMissile>},
      {EnemyHitMissileFromTarget, OtherSkills, Make<HeroSkillApplyEnemyHitMissileFromTarget>},
      {EnemyHitChainMissileFromTarget, OtherSkills, Make<HeroSkillApplyEnemyHitChainMissileFromTarget>},
      {EnemyKillMissileFromTarget, OtherSkills, Make<HeroSkillApplyEnemyKillMissileFromTarget>},
  };
  return kinds;
}

}  // namespace Korvane
