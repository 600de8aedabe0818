/*
 * Raises the chance and the number of healing items that drop. The chance is counted anew from the
 * skills of the heroes and set as a whole, while the number grows through a listener that adds
 * drops. The other skill types in the table use the base handler as it is.
 */
#include <charconv>
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/field_drop_manager.h"

namespace Korvane {

namespace {

class HeroSkillApplyHealItemDropRateUp final : public HeroSkillApplyHandler {
 public:
  // All such skills of the hero who has more of them.
  void Recount() override {
    // Sums within a hero but not across heroes: 20 at level 2 and 10 at level 1 make 50, and 50
    // against 30 sets 50. The bonus is overwritten, so counting again can't add to it.
    int most = 0;
    for (auto& hero : Players().Heroes()) {
      int sum = 0;
      for (auto& skill : hero->HeroSkillManager->Skills())
        if (skill->SkillType == Data->SkillType && skill->CheckWeaponLimit(*hero->DataHero))
          sum += skill->Master->Param1 * skill->Level;
      most = std::max(most, sum);
    }
    Battle().FieldDrop->SetHealItemDropRateBonus(most);
  }
};

class HeroSkillApplyHealItemDropCountUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.StatusHero->ApplyHealRateUp(Rate(Row().Param2));
    // Registered before the test below, so that a hero not in control gets its heal rate undone
    // too.
    UndoAtRelease([this] { _hero->StatusHero->ApplyHealRateUp(-Rate(Row().Param2)); });
    if (!IsControlHero()) return;
    Listen(Battle().FieldDrop->OnDropHeal, [this](glm::vec3 position) {
      for (int i = 0; i < Row().Param1; ++i) Battle().FieldDrop->DropHeal(position, false, false);
    });
  }
};

}  // namespace

HeroSkillKinds RewardSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {HealItemDropRateUp, Any, Make<HeroSkillApplyHealItemDropRateUp>},
      {HealItemDropCountUp, Any, Make<HeroSkillApplyHealItemDropCountUp>},
      {ExtraSoul, OtherSkills, Make<HeroSkillApplyHandler>},
      {SoulLevelMaxUp, OtherSkills, Make<HeroSkillApplyHandler>},
      {GoldRewardUp, OtherSkills, Make<HeroSkillApplyHandler>},
      {VIPTicket, OtherSkills, Make<HeroSkillApplyHandler>},
      {ChangeRelicProbMainTable, OtherSkills, Make<HeroSkillApplyHandler>},
  };
  return kinds;
}

}  // namespace Korvane
