#include <charconv>
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/field_drop_manager.h"

namespace Korvane {

namespace {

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
