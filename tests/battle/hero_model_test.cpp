#include "battle/characters/character_attachers.h"
#include "engine/anim/animator.h"
#include "skill_fight.h"

namespace Korvane {
namespace {

// The sample heroes whose models have parts of their own.
struct HeroModelTest : SkillFight {
  void BeginAs(const char* model) {
    Changed(RevenantMaster::Get(First)).Prefab = model;
    Changed(EquipMaster::Get(Staff)).Prefab = "Staff";
    Begin();
  }
  Object& Part(const char* name) const { return *hero->Host().Find(name); }
};

TEST_F(HeroModelTest, AClipSwitchesItsParts) {
  BeginAs("Linnet");
  auto shown = [&] {
    return std::vector{Part("Soap").ActiveSelf(), Part("Duster").ActiveSelf(), Part("Glint").ActiveSelf()};
  };
  EXPECT_THAT(shown(), testing::ElementsAre(true, false, false));
  Part("Model").Get<Animator>()->SetTrigger("TagSkill");
  Loop::Run(0.3);
  EXPECT_THAT(shown(), testing::ElementsAre(false, true, true));
  Loop::Run(0.5);
  EXPECT_THAT(shown(), testing::ElementsAre(true, false, false));
}

TEST_F(HeroModelTest, HerOwnWeaponTakesThePlaceOfTheOneSheCarries) {
  BeginAs("Calla");
  for (bool isOwn : {true, false}) {
    isOwn ? hero->EnableUniqueWeapon() : hero->DisableUniqueWeapon();
    EXPECT_EQ(Part("Staff_Calla").ActiveSelf(), isOwn);
    EXPECT_EQ(Part("staff").Child(0).ActiveSelf(), !isOwn);
  }
}

TEST_F(HeroModelTest, TheOtherHandHoldsASecondWeaponWhenAskedTo) {
  BeginAs("Sorrel");
  auto& hand = Part("fc_sub_weapon_root");
  EXPECT_EQ(hand.ChildCount(), 1);
  EXPECT_EQ(hand.LocalScale().x, 0);
  hero->SetSubWeaponActive(true);
  EXPECT_EQ(hand.LocalScale().x, 1);
}

TEST_F(HeroModelTest, TheBonesOfAWeaponJoinARigThatHasAPlaceForThem) {
  auto flail = Object::CreateAsleep("Flail");
  Object::Create("Wp_Root", &*flail);
  assets.Add("SingleAssets/EquipWeapon/Flail", std::make_shared<Template>(flail));
  BeginAs("Calla");
  Object::Create("Wp_Root_", &Part("Model"));
  Changed(EquipMaster::Get(Staff)).Prefab = "Flail";
  hero->Host()
      .GetInChildren<CharacterWeaponAttacher>()
      ->ChangeAsync(hero->DataHero->DataEquipWeapon)
      .Forget();
  Loop::Run(0.1);
  ASSERT_TRUE(hero->Host().Find("Wp_Root"));
  EXPECT_EQ(Part("Wp_Root").Parent(), &Part("Model"));
}

}  // namespace
}  // namespace Korvane
