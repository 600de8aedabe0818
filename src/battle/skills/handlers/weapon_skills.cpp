#include <charconv>

#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/field_drop_manager.h"

namespace Korvane {
namespace {

// The missile skills themselves are the manager's business.
class HeroSkillApplyMissile final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    if (!CheckWeaponLimit(hero) || !CanActive()) return;
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    AttachEffectAsync(_hero, true).Forget();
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
    std::string_view text = Row().SkillId;
    int id = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
    if (error != std::errc() || end != text.data() + text.size())
      return LogError("Weapon ID invalid{}", text);
    auto weapon = std::dynamic_pointer_cast<DataEquipWeapon>(DataEquip::Create(id, 0));
    if (!weapon) return LogError("Weapon not found : {}", text);
    auto& current = hero.DataHero->DataEquipWeapon;
    if (Row().Param1 == 0 && current) weapon->SetAttack(current->Atk());
    hero.ChangeWeapon(weapon);
  }
};

class HeroSkillApplyShootDown final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    if (CheckWeaponLimit(hero)) HeroSkillApplyHandler::Apply(hero, isFirstApply);
  }
};

class HeroSkillApplyHealItemDropRateUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (Row().Param1 >= 1) Battle().FieldDrop->SetHealItemDropRateBonus(Row().Param1 * Data->Level);
  }
};

class HeroSkillApplyHealItemDropCountUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.StatusHero->ApplyHealRateUp(Rate(Row().Param2));
    if (!IsControlHero()) return;
    Listen(Battle().FieldDrop->OnDropHeal, [this](glm::vec3 position) {
      for (int i = 0; i < Row().Param1; ++i) Battle().FieldDrop->DropHeal(position, false, false);
    });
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
      {HealItemDropRateUp, Any, Make<HeroSkillApplyHealItemDropRateUp>},
      {HealItemDropCountUp, Any, Make<HeroSkillApplyHealItemDropCountUp>},
      // Others look for these among the hero's skills.
      {EnhanceChargeMissile, OtherSkills, Make<HeroSkillApplyHandler>},
      {RedirectNormalAttackStart, OtherSkills, Make<HeroSkillApplyHandler>},
      {ExtraSoul, OtherSkills, Make<HeroSkillApplyHandler>},
      {SoulLevelMaxUp, OtherSkills, Make<HeroSkillApplyHandler>},
      {GoldRewardUp, OtherSkills, Make<HeroSkillApplyHandler>},
      {VIPTicket, OtherSkills, Make<HeroSkillApplyHandler>},
      {ChangeRelicProbMainTable, OtherSkills, Make<HeroSkillApplyHandler>},
      {PetMissileBlocker, OtherSkills, Make<HeroSkillApplyHandler>},
      {PetEnchantElement, OtherSkills, Make<HeroSkillApplyHandler>},
  };
  return kinds;
}

}  // namespace Korvane
