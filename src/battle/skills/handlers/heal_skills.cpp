/*
 * Heals the hero, or drops a heal, in answer to a cleared battle, an accepted stage event or
 * damage from a trap. Each handler subscribes in Apply and does its work in the callback, reading
 * the rate or chance from Param1 at that moment. The sanctuary and trap handlers ask CanActive
 * first and count the use afterwards, while the clear heal does neither.
 */
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/stage/stage_manager.h"

namespace Korvane {
namespace {

// The hero, or both, with every cleared room.
class HeroSkillApplyBattleClearHeal final : public HeroSkillApplyHandler {
 public:
  explicit HeroSkillApplyBattleClearHeal(bool isAll) : _isAll(isAll) {}
  // The same number sets the heal, so a greater value also means a greater heal.
  int CompareValue() const override { return Row().Param1; }
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(Battle().OnBattleClear, [this] {
      Heal(_hero.Get());
      // A partner with the same skill heals itself.
      auto* partner = _isAll ? Partner() : nullptr;
      // Without this check a partner that has the same skill type would be healed twice, once by
      // its own handler and once by this one.
      if (partner && !partner->HeroSkillManager->GetHeroSkillApplyHandlerByType(Data->SkillType))
        Heal(partner);
    });
  }

 private:
  void Heal(GoCharacterHero* hero) const {
    if (!hero) return;
    // Measured on the one who is healed, not on the owner of the skill. A rate of 0.1 gives 50 to
    // a partner with 500 at most, whatever the hero has.
    auto maxHp = static_cast<float>(hero->StatusHero->MaxHp());
    hero->Heal(MathfExt::RoundUpToInt(Rate(Row().Param1) * maxHp), true);
  }

  bool _isAll;
};

class HeroSkillApplySanctuaryHeal final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto& events = Battle().Stage->EventManager;
    // A stage may have no event manager. The skill then stays applied but never heals.
    if (!events) return;
    Listen(events->OnEventAccept, [this] {
      if (!CanActive()) return;
      _hero->HealByRate(Rate(Row().Param1), true);
      AddActiveCount();
    });
  }
};

class HeroSkillApplyDropHealByTrapDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.OnDamage, [this](const std::shared_ptr<DamageInfo>& damage) {
      bool isTrap = damage->Is(E_DamageType::Trap) || damage->Is(E_DamageType::GroundTrap);
      // The roll comes last, so only trap damage that has an executor and finds the skill ready
      // uses a random draw.
      if (!isTrap || !damage->Executor || !CanActive() || !Roll(Row().Param1)) return;
      Battle().FieldDrop->DropHeal(_hero->Position());
      AddActiveCount();
    });
  }
};

}  // namespace

HeroSkillKinds HealSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  // Both clear heals are one class, and the bool decides whether the partner is healed too.
  static const HeroSkillKind kinds[] = {
      {BattleClearHealSelf, OtherTypes, Make<HeroSkillApplyBattleClearHeal, false>},
      {BattleClearHealAll, OtherTypes, Make<HeroSkillApplyBattleClearHeal, true>},
      {SanctuaryHeal, OtherTypes, Make<HeroSkillApplySanctuaryHeal>},
      {DropHealByTrapDamage, OtherSkills, Make<HeroSkillApplyDropHealByTrapDamage>},
  };
  return kinds;
}

}  // namespace Korvane
