/*
 * Changes the hero's own stats, by status skills, by heals, by the number of relics or by how few
 * hit points are left. Once the base Apply has set the hero, a handler adds its own part. Status
 * skills and stat raises are taken back at Release, through the lists of the base or an override.
 * Heals belong to the first apply, so later ones don't heal again.
 */
#include "battle/skills/handlers/hero_skill_family.h"

namespace Korvane {
namespace {

class HeroSkillApplyStatus final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    // Leaves before the base Apply, so a hero who fails the check gets neither status skills nor
    // the penalty.
    if (!CheckWeaponLimit(hero)) return;
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    GiveStatusSkills(Row().SkillId, isFirstApply);
  }
};

class HeroSkillApplyMaxHpUpWithHeal final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    for (auto& status : StatusSkills(Row().SkillId)) {
      hero.StatusHero->ApplyHeroSkill(status, isFirstApply);
      UndoAtRelease([this, status] { _hero->StatusHero->RemoveHeroSkill(status); });
      // Comes after the status skill, so the heal already meets the changed stats. It runs once
      // for each status row.
      if (isFirstApply) hero.HealByRate(Rate(Row().Param1), true);
    }
  }
};

class HeroSkillApplyInstantHeal final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (isFirstApply) hero.HealByRate(Rate(Row().Param1), true);
  }
};

class HeroSkillApplyMultipleCharge final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // Set, not added: level 1 gives 2 and level 3 gives 4, however often it is applied.
    hero.StatusHero->MaxChargeCount = Data->Level + 1;
  }
};

// The more relics the player has, the stronger.
class HeroSkillApplyRelicCountUp final : public HeroSkillApplyHandler {
 public:
  explicit HeroSkillApplyRelicCountUp(Stat stat) : _stat(stat) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Recount();
    // Recount may change _up later, so the undo reads it when it runs instead of keeping an
    // amount.
    UndoAtRelease([this] { Raise(*_hero->StatusHero, _stat, -std::exchange(_up, 0.0f)); });
  }
  void Recount() override {
    auto& status = *_hero->StatusHero;
    int base = _stat == Stat::Attack ? status.LastingAtk() : status.BaseAtkSpeed();
    int count = std::min(static_cast<int>(Players().SelectSkills().size()), Row().Param1);
    float up = Rounded(Rate(Row().Param2) * static_cast<float>(base * count));
    // With a base of 200, a rate of 0.01 and 9 relics under a Param1 of 5, up is 200 * 0.01 * 5 =
    // 10. If 6 was given before, only 4 more is raised, so a recount with nothing changed adds
    // nothing.
    Raise(status, _stat, up - std::exchange(_up, up));
  }

 private:
  Stat _stat;
  float _up = 0;
};

// The fewer hit points are left, the stronger.
class HeroSkillApplyHpUnderUp final : public HeroSkillApplyHandler {
 public:
  using Add = void (CharacterStatusHero::*)(float rate);
  explicit HeroSkillApplyHpUnderUp(Add add) : _add(add) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _rate = Rate(Row().Param1);
    (hero.StatusHero.get()->*_add)(_rate);
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    // The rate was kept in a field so that this call matches the one in Apply. Without an Apply
    // there is no hero and nothing to take off.
    if (_hero) (_hero->StatusHero.get()->*_add)(-_rate);
  }

 private:
  Add _add;
  float _rate = 0;
};

class HeroSkillApplyLevitation final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.SetLevitationMode(true);
  }
};

}  // namespace

HeroSkillKinds StatSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {Status, Any, Make<HeroSkillApplyStatus>},
      {MaxHpUpWithHeal, Any, Make<HeroSkillApplyMaxHpUpWithHeal>},
      {InstantHeal, Any, Make<HeroSkillApplyInstantHeal>},
      {MultipleCharge, OtherSkills, Make<HeroSkillApplyMultipleCharge>},
      {RelicCountAttackUp, OtherSkills, Make<HeroSkillApplyRelicCountUp, Stat::Attack>},
      {RelicCountAttackSpeedUp, OtherSkills, Make<HeroSkillApplyRelicCountUp, Stat::AttackSpeed>},
      {HpUnderAttackUp, Any, Make<HeroSkillApplyHpUnderUp, &CharacterStatusHero::ApplyHpUnderAttackUp>},
      {HpUnderAttackSpeedUp, Any,
       Make<HeroSkillApplyHpUnderUp, &CharacterStatusHero::ApplyHpUnderAttackSpeedUp>},
      {HpUnderEvasionUp, Any, Make<HeroSkillApplyHpUnderUp, &CharacterStatusHero::ApplyHpUnderEvasionUp>},
      {Levitation, OtherTypes, Make<HeroSkillApplyLevitation>},
  };
  return kinds;
}

}  // namespace Korvane
