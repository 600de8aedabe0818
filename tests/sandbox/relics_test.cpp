#include "battle/rules/character_status_hero.h"
#include "data/characters/data_character_hero.h"
#include "data/skills/data_status_skill.h"
#include "master/hero_masters.h"
#include "master/skill_masters.h"
#include "sample_content.h"

// Whether the sample content's relics do what their texts promise.
namespace Korvane {
namespace {

using SampleRelicsTest = SampleContentTest;

// A hero's speed is a whole number, so that many a share would give him more or less than it says.
TEST_F(SampleRelicsTest, EveryHeroGetsTheSpeedThatIsPromised) {
  int relics = 0;
  for (auto& relic : HeroSkillMaster::GetList()) {
    auto skill = StatusSkillMaster::First<&StatusSkillMaster::SkillId>(relic->SkillId);
    if (!skill || skill->SkillType != "MoveSpeed") continue;
    ++relics;
    for (auto& hero : RevenantMaster::GetList()) {
      CharacterStatusHero status;
      status.Init(std::make_shared<DataCharacterHero>(hero), Object::Create("Hero"));
      float before = status.MoveSpeed();
      status.ApplyHeroSkill(std::make_shared<DataStatusSkill>(skill, 1), false);
      EXPECT_NEAR(status.MoveSpeed() / before, 1 + static_cast<float>(skill->SkillValue) * 0.001f, 0.03f)
          << hero->Name << " with " << relic->Name;
    }
  }
  EXPECT_GT(relics, 0);
  Scenes::Clear();
}

}  // namespace
}  // namespace Korvane
