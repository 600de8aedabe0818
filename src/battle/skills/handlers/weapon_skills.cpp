/*
 * Changes what the hero shoots with: another missile, another weapon, or skills bound to a weapon.
 * Handlers with a weapon limit check it before the base Apply, so a hero who fails it gets no
 * status skills and no penalty either. The last two kinds need nothing beyond the base handler.
 */
#include <charconv>

#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/field_drop_manager.h"

namespace Korvane {
namespace {

// The missile skills themselves are the manager's business.
class HeroSkillApplyMissile final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    if (!CheckWeaponLimit(hero)) return;
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // CanActive also asks whether the battle has begun, so an Apply before that shows no effect.
    if (CanActive()) AttachEffectAsync(_hero, true).Forget();
  }
};

class HeroSkillApplyChangeMissile final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.ChangeWeaponMissile(std::make_shared<DataMissileScript>(Row().SkillId));
  }
};

class HeroSkillApplyChangeWeapon final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto id = ReadId(Row().SkillId, "Weapon ID invalid");
    if (!id) return;
    // The cast gives null for equipment that isn't a weapon, and the hero then keeps the old one.
    auto weapon = std::dynamic_pointer_cast<DataEquipWeapon>(DataEquip::Create(*id, 0));
    if (!weapon) return LogError("Weapon not found : {}", *id);
    auto& current = hero.DataHero->DataEquipWeapon;
    // Must come before ChangeWeapon, as current refers to the hero's own slot. With a Param1 other
    // than 0 the old weapon's strength isn't taken over.
    if (Row().Param1 == 0 && current) weapon->TakeStrength(*current);
    hero.ChangeWeapon(weapon);
  }
};

class HeroSkillApplyShootDown final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    if (CheckWeaponLimit(hero)) HeroSkillApplyHandler::Apply(hero, isFirstApply);
  }
};

}  // namespace

HeroSkillKinds WeaponSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {Missile, Any, Make<HeroSkillApplyMissile>},
      {ChangeMissile, OtherSkills, Make<HeroSkillApplyChangeMissile>},
      {ChangeWeapon, OtherSkills, Make<HeroSkillApplyChangeWeapon>},
      {ShootDown, OtherSkills, Make<HeroSkillApplyShootDown>},
      // Others look for these among the hero's skills.
      {EnhanceChargeMissile, OtherSkills, Make<HeroSkillApplyHandler>},
      {RedirectNormalAttackStart, OtherSkills, Make<HeroSkillApplyHandler>},
  };
  return kinds;
}

}  // namespace Korvane
