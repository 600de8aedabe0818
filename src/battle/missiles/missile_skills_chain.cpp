// Skills that spread a hit to those nearby.

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/missiles/missile_skill_cooltime_manager.h"
#include "battle/missiles/missile_skill_kinds.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/directions.h"
#include "battle/stage/enemy_manager.h"
#include "data/characters/units.h"
#include "engine/core/random.h"

namespace Korvane {

namespace {

using Enemies = std::vector<Ptr<GoCharacterEnemy>>;

// Helpers for passing a hit on; the subclasses decide when to ask them and do the shooting.
class SpreadingSkill : public MissileSkillBase {
 protected:
  // By its chance, where 0 stands for always, and after the cool-down of the whole side.
  bool Happens() const {
    // The draw comes first because a successful Pass resets the clock of the whole side; a hit
    // that loses the draw must not use up the cool-down. Param2 counts in thousandths, so 250 is
    // about one in four.
    if (_data->Param2 != 0 && Random::Range(0, 1001) > _data->Param2) return false;
    auto& cooltimes = BattleManager::Instance()->MissileSkillCooltimeManager;
    return !cooltimes || cooltimes->Pass(_missile->MyTeam, _data->SkillType, ConvertIntToTime(_data->Param1));
  }
  // Among equals, in whole units, the first one of the room.
  Ptr<GoCharacterEnemy> Nearest(const GoCharacterEnemy& origin, const Enemies& struck) const {
    Ptr<GoCharacterEnemy> nearest;
    int least = std::numeric_limits<int>::max();
    for (auto& enemy : BattleManager::Instance()->EnemyManager->FieldEnemies()) {
      if (!enemy || enemy == &origin || std::ranges::find(struck, enemy) != struck.end()) continue;
      float distance = glm::distance(enemy->Position(), origin.Position());
      int rounded = MathfExt::RoundToEvenInt(distance);
      // The range is tested on the exact distance, the order on the rounded one: 1.6 and 2.4 both
      // count as 2, so whichever comes first in the list stays.
      if (distance > ConvertIntToRate(_data->Param4) || rounded >= least) continue;
      nearest = enemy;
      least = rounded;
    }
    // Death is looked at only now: when the nearest one is dead, the answer is null and not the
    // next nearest.
    return nearest && !nearest->IsDie() ? nearest : nullptr;
  }
  // The first forward skill weakens what it brings.
  std::shared_ptr<DamageParameter> WeakenByForward(std::shared_ptr<DamageParameter> damage) const {
    // A rate of 0.8 at forward level 2 gives 0.64. Without such a skill the caller gets its own
    // object back, not a copy.
    for (auto& skill : _missile->GetMissileSkills())
      if (skill->SkillType == E_MissileSkillType::MissileAddForward)
        return damage->Copy(&_missile->Host(),
                            std::pow(ConvertIntToRate(skill->SkillValue), static_cast<float>(skill->Level)));
    return damage;
  }
};

Shared<DataMissile> WithColliderDelay(const DataMissile& data, float delay) {
  return WithOwnRow(data, [delay](MissileMaster& row) { row.ColliderStartDelay = delay; });
}

// Jumps from enemy to enemy, ever weaker.
class MissileSkillEnemyHitChain final : public SpreadingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    bool isSword = missile.Data()->IsCloseRangeSwordAttack();
    // Close-range attacks chain in any generation the limit allows; other missiles only in the
    // first, and only if their row allows children.
    if (!IsSkillable() || (!isSword && (_inheritCount > 0 || missile.Master().IgnoreChildSpawn == 1))) return;
    _hopFactor = isSword ? 1 : ConvertIntToRate(Master().SkillValue);
    // A copy of its own, because each hop multiplies its rate and the missile's own damage must
    // stay as it is.
    _damage = _damageParameter->Copy();
    HandDownInheritLimit();
    _damage = WeakenByForward(_damage);
    _missiles = FindMissiles(isSword);
    _shooter = missile.MissileShooter();
    // Only the first contact counts: if it is no enemy, or the chance fails, later hits of this
    // missile start no chain.
    missile.OnAttackEvent.AsStream()
        .First()
        .Subscribe([this](const Contact& contact) { Begin(contact); })
        .AddTo(disposables);
  }

  std::vector<Shared<DataMissile>> FindMissiles(bool isSword) const {
    std::vector<Shared<DataMissile>> found;
    if (isSword && !Master().TargetId.empty()) {
      // One script for swords, one for all other weapons.
      std::string_view ids = Master().TargetId;
      auto end = ids.find(';');
      bool isFirst = _missile->Data()->WeaponType == E_WeaponType::Sword;
      if (!isFirst && end == ids.npos) return found;
      // With a TargetId of A;B a sword takes A and other weapons B; anything after a second
      // semicolon is ignored.
      auto id = isFirst ? ids.substr(0, end) : ids.substr(end + 1, ids.find(';', end + 1) - end - 1);
      for (auto& entry : DataMissileScript(id).Scripts)
        if (entry.DataMissile) found.push_back(entry.DataMissile);
      return found;
    }
    auto* hero = BattleManager::Instance()->PlayerManager->ControlHero();
    for (auto& script : hero->DataHero->WeaponBaseMissileScripts()) {
      for (auto& entry : script->Scripts) {
        if (!entry.DataMissile || entry.DataMissile->Master->IgnoreChildSpawn == 1) continue;
        // Made from the row alone and given only damage skills, so the chain and the adding skills
        // of the first missile don't travel with the hop.
        auto missile = std::make_shared<DataMissile>(entry.DataMissile->Master);
        missile->DataMissileSkillsFromExternal = DamageSkills();
        return {missile};
      }
    }
    return found;
  }

  // Chosen by name: DamageUpByProb and MonsterTypeCriticalDamageUp match, TargetHpUnderCriticalUp
  // doesn't. The list may be empty but is never null.
  std::shared_ptr<MissileSkills> DamageSkills() const {
    auto skills = std::make_shared<MissileSkills>();
    if (auto& external = _missile->Data()->DataMissileSkillsFromExternal)
      for (auto& skill : *external)
        if (skill && skill->Master->SkillType.find("DamageUp") != std::string::npos) skills->push_back(skill);
    return skills;
  }

  void Begin(const Contact& contact) {
    auto* enemy = dynamic_cast<GoCharacterEnemy*>(contact.Character.Get());
    if (!enemy || !Happens()) return;
    _struck = {enemy};
    Hop(contact.Collider, enemy->DataEnemy()->Scale).Forget();
  }

  // From the enemy that was struck last.
  Task<> Hop(Ptr<engine::Collider> hitCollider, float characterScale) {
    auto origin = _struck.back();
    auto target = origin ? Nearest(*origin, _struck) : nullptr;
    if (!target) co_return;
    // Weakened before the shot, so the first hop is already weaker: a factor of 0.7 gives 0.7,
    // then 0.49. Close-range attacks have a factor of 1 and stay as strong.
    _damage->AttackRate *= _hopFactor;
    float delay = 0.03f;
    auto* capsule = dynamic_cast<CapsuleCollider*>(hitCollider.Get());
    // Wider bodies get a longer delay: radius 0.7 at scale 1 gives 0.03 * 0.7 / 0.35 = 0.06. A
    // radius of exactly 0.35 keeps 0.03 whatever the scale.
    if (capsule && capsule->radius != 0.35f) delay *= capsule->radius * characterScale / 0.35f;

    Ptr<GoMissileBase> last;
    for (auto& missile : std::vector(_missiles)) {
      auto fired =
          co_await _shooter->ShootOneAsync({.ShootPos = origin->Position(),
                                            .Direction = UnitOf(target->Position() - origin->Position()),
                                            .Data = WithColliderDelay(*missile, delay),
                                            .DamageParameter = _damage,
                                            .Target = target->Host()});
      if (fired) last = fired;
      // Either may have vanished while the shot was awaited, and the next round reads both
      // positions.
      if (!origin || !target) co_return;
    }
    _struck.push_back(target);
    // Only the last missile is followed, so a hop of several missiles leads to one next hop and
    // not to several.
    if (last) Follow(*last);
  }

  void Follow(GoMissileBase& missile) {
    // The chain lives on in its hops, when the missile that carried it is gone.
    auto hit = missile.OnAttackEvent.AsStream().First().Subscribe(
        [this, self = shared_from_this()](const Contact& contact) {
          // With a Param3 of 3 the chain goes on at two and three struck and stops at four: three
          // hops after the first enemy.
          if (!contact.Character || _data->Param3 < static_cast<int>(_struck.size())) return;
          Hop(contact.Collider, contact.Character->Data->Scale).Forget();
        });
    // Tied to the hop's missile and not to disposables, which Release clears and which would cut
    // the chain.
    hit.AddTo(missile.Life());
  }

  float _hopFactor = 1;
  std::shared_ptr<DamageParameter> _damage;
  std::vector<Shared<DataMissile>> _missiles;
  Enemies _struck;
  std::shared_ptr<MissileShooter> _shooter;
};

// Strikes the nearest neighbours of the first one hit, and him again.
class MissileSkillElementLightning final : public SpreadingSkill {
  void OnShootEvent(GoMissileBase& missile) override {
    MissileSkillBase::OnShootEvent(missile);
    if (_inheritCount >= 1 || !CanAddMissiles()) return;
    auto damage = _damageParameter->Copy(ConvertIntToRate(Master().SkillValue));
    damage->ElementType = E_ElementType::Lightning;
    _damage = WeakenByForward(damage);
    _script = DataMissileScript::Create(Master().TargetId);
    // The script's missiles are swapped for copies with a delay of their own, leaving the shared
    // rows alone.
    if (_script)
      for (auto& entry : _script->Scripts)
        if (entry.DataMissile) entry.DataMissile = WithColliderDelay(*entry.DataMissile, 0.04f);
    missile.OnAttackEvent.AsStream()
        .First()
        .Subscribe([this](const Contact& contact) {
          if (auto* enemy = dynamic_cast<GoCharacterEnemy*>(contact.Character.Get()); enemy && Happens())
            Strike(*enemy);
        })
        .AddTo(disposables);
  }

  // Each search starts from the first one hit, so the strikes fan out from him instead of
  // wandering on: with a Param3 of 5 and three enemies in range there are three.
  void Strike(GoCharacterEnemy& origin) {
    Enemies struck;
    for (int i = 0; i < _data->Param3; ++i) {
      auto target = Nearest(origin, struck);
      if (!target) break;
      struck.push_back(target);
      if (!_script) continue;
      _missile->MissileShooter()
          ->ShootAsync({.ShootPos = origin.Position(),
                        .Direction = UnitOf(target->Position() - origin.Position()),
                        .MissileScript = _script,
                        .DamageParameter = _damage,
                        .TargetPos = target->Position(),
                        .Target = target->Host()})
          .Forget();
    }
    StrikeAgain(origin).Forget();
  }

  Task<> StrikeAgain(LifePtr<GoCharacterEnemy> enemy) {
    co_await Delay(0.03);
    // He may have vanished during the wait.
    if (enemy) enemy->DamageByManual(_damage);
  }

  std::shared_ptr<DamageParameter> _damage;
  Shared<DataMissileScript> _script;
};

}  // namespace

Shared<MissileSkillBase> MakeChainSkill(E_MissileSkillType type) {
  if (type == E_MissileSkillType::EnemyHitChain) return std::make_shared<MissileSkillEnemyHitChain>();
  if (type == E_MissileSkillType::ElementLightning) return std::make_shared<MissileSkillElementLightning>();
  return nullptr;
}

}  // namespace Korvane
