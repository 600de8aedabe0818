/*
 * Puts hero models with extra parts into a running fight and checks how clips, weapons, blinks,
 * the range ring and timelines change them. A test edits the master rows before it begins the
 * fight, because hero and weapon are built from those rows. Then it triggers something, lets
 * Loop::Run pass some game time and looks up parts by name under the hero's host. The times are
 * chosen to fall inside or after an animation, so a changed length can break a check.
 */
#include "battle/characters/character_attachers.h"
#include "battle/characters/control_marker_range.h"
#include "battle/driver/timeline_controller.h"
#include "engine/anim/animator.h"
#include "skill_fight.h"
#include "support/slow_loader.h"

namespace Korvane {
namespace {

// The sample heroes whose models have parts of their own.
struct HeroModelTest : SkillFight {
  void BeginAs(const char* model) {
    Changed(RevenantMaster::Get(First)).Prefab = model;
    Changed(EquipMaster::Get(Staff)).Prefab = "Staff";
    Begin();
  }
  // Dereferences what Find returns, so the part must exist under the hero. Where absence is itself
  // the expected result, tests call Find and check the pointer.
  Object& Part(const char* name) const { return *hero->Host().Find(name); }
};

TEST_F(HeroModelTest, AClipSwitchesItsParts) {
  BeginAs("Linnet");
  auto shown = [&] {
    return std::vector{Part("Soap").ActiveSelf(), Part("Duster").ActiveSelf(), Part("Glint").ActiveSelf()};
  };
  EXPECT_THAT(shown(), testing::ElementsAre(true, false, false));
  Part("Model").Get<Animator>()->SetTrigger("TagSkill");
  // Looks once during the skill clip and once 0.8 seconds after the trigger, when the parts must
  // have gone back by themselves.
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

TEST_F(HeroModelTest, HerOwnWeaponStaysWhereItIsTheOneSheCarries) {
  Changed(EquipWeaponMaster::Get(Staff)).AnimationType = "Unique";
  BeginAs("Calla");
  hero->EnableUniqueWeapon();
  hero->DisableUniqueWeapon();
  EXPECT_TRUE(Part("Staff_Calla").ActiveSelf());
}

TEST_F(HeroModelTest, TheOtherHandHoldsASecondWeaponWhenAskedTo) {
  BeginAs("Sorrel");
  auto& hand = Part("fc_sub_weapon_root");
  EXPECT_EQ(hand.ChildCount(), 1);
  // The second weapon hangs in the hand from the start and is hidden by a scale of 0, so the child
  // count says nothing about whether it shows.
  EXPECT_EQ(hand.LocalScale().x, 0);
  hero->SetSubWeaponActive(true);
  EXPECT_EQ(hand.LocalScale().x, 1);
}

TEST_F(HeroModelTest, TheBonesOfAWeaponJoinARigThatHasAPlaceForThem) {
  auto flail = Object::CreateAsleep("Flail");
  Object::Create("Wp_Root", &*flail);
  assets.Add("SingleAssets/EquipWeapon/Flail", std::make_shared<Template>(flail));
  BeginAs("Calla");
  // The rig's place bears the bone's name with an underscore after it. The bone must end up beside
  // that place, under Model, and not stay under the weapon.
  Object::Create("Wp_Root_", &Part("Model"));
  Changed(EquipMaster::Get(Staff)).Prefab = "Flail";
  hero->Host()
      .GetInChildren<CharacterWeaponAttacher>()
      ->ChangeAsync(hero->DataHero->DataEquipWeapon)
      .Forget();
  Loop::Run(0.1);
  ASSERT_TRUE(hero->Host().Find("Wp_Root"));
  EXPECT_EQ(Part("Wp_Root").Parent(), &Part("Model"));
  // Taking the weapon off has to remove its bones within the call, for no Loop::Run follows before
  // the check.
  hero->Host().GetInChildren<CharacterWeaponAttacher>()->ChangeAsync(nullptr).Forget();
  EXPECT_FALSE(hero->Host().Find("Wp_Root"));
}

TEST_F(HeroModelTest, ABlinkIsAsLongDarkAsBright) {
  BeginAs("Calla");
  auto& look = hero->MeshRenderers().at(0)->overrides;
  auto blink = hero->BlinkEffectAsync(0.5f);
  // With 0.5 seconds a side, the looks at 0.4 and 0.8 find bright and then dark, and at 1.1 the
  // blink is over.
  for (int isBright : {1, 0}) {
    Loop::Run(0.4);
    EXPECT_EQ(look.Get<int>("_RimLight"), isBright);
    EXPECT_FALSE(blink.Done());
  }
  Loop::Run(0.3);
  EXPECT_TRUE(blink.Done());
}

TEST_F(HeroModelTest, TheRingKnowsWhetherAnEnemyIsNear) {
  Begin();
  auto& ring = Object::Create("Range", &hero->Host());
  auto& reach = ring.Add<SphereCollider>();
  reach.isTrigger = true;
  reach.radius = 1.5f;
  auto& range = ring.Add<ControlMarkerRange>();
  range._particle_Ring = ring.Add<ParticleSystem>();
  range.GradientRing_Melee.Keys = {{0, Color(1, 0, 0, 1)}};
  range.GradientRing_Range.Keys = {{0, Color(0, 0, 1, 1)}};
  auto seen = [&] {
    // The loop has to run after a move so that the trigger notices who entered or left its radius
    // of 1.5.
    Loop::Run(0.1);
    return std::pair(range.CanAttack(), range._particle_Ring->colorOverLife.At(0).Format());
  };
  using testing::Pair;
  enemy->Host().SetPosition({0, 0, 1.4f});
  EXPECT_THAT(seen(), Pair(true, "#FF0000FF"));
  enemy->Host().SetPosition({0, 0, 5});
  EXPECT_THAT(seen(), Pair(false, "#FFFFFFFF"));
  // From here on the ring uses the second gradient, and a near enemy forbids the attack instead of
  // allowing it. With no enemy left it is allowed again.
  range.Initialize(true);
  enemy->Host().SetPosition({0, 0, 1.4f});
  EXPECT_THAT(seen(), Pair(false, "#0000FFFF"));
  battle->EnemyManager->ForceRemoveAll();
  EXPECT_THAT(seen(), Pair(true, "#FFFFFFFF"));
}

TEST_F(HeroModelTest, ATimelinePlaysEachHerosOwnClipAndEffect) {
  Changed(RevenantMaster::Get(First)).Name = "Ada";
  Changed(RevenantMaster::Get(Second)).Name = "Bo";
  Begin();
  auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(R"({
    "Clips": {"Rest": {"Length": 1}, "Ada_Base_Leap": {"Tracks": {"position.y": "0 0, 1 2"}}},
    "Layers": [{"States": [{"Name": "Idle", "Clip": "Rest"}, {"Name": "Leap", "Clip": "Ada_Base_Leap"}]}]})"));
  graph->Finish();
  hero->CharacterAnimator->SetGraph(graph);
  auto effect = [this](const std::string& name) {
    auto object = Object::CreateAsleep(name);
    // Names the child after what follows the last underscore, so FX_Player_Ada holds OfAda, and
    // finding that child tells whose effect was made.
    Object::Create("Of" + name.substr(name.rfind('_') + 1), &*object);
    auto made = std::make_shared<Template>(object);
    assets.Add("Effect/" + name, made);
    return made;
  };
  effect("FX_Player_Ada");
  effect("FX_Player_Bo");
  auto timeline = std::make_shared<Timeline>();
  timeline->Duration = 1;
  auto leap = std::make_shared<AnimationTrack>();
  leap->Name = "Hero";
  leap->Clips.emplace_back().Animation = Clip::StandIn("Any_Base_Leap");
  timeline->Tracks.push_back(leap);
  for (auto* name : {"Particle", "PartnerParticle"}) {
    auto sparks = std::make_shared<ControlTrack>();
    sparks->Name = name;
    sparks->Clips.emplace_back().Prefab = effect("FX_Player_Any");
    timeline->Tracks.push_back(sparks);
  }
  auto& controller = Object::Create("Timelines").Add<TimelineController>();
  controller._director = controller.Host().Add<TimelinePlayer>();
  controller._timelines = {Object::Create("Swap").Add<TimelinePlayer>()};
  controller._timelines[0]->timeline = timeline;

  auto played = controller.PlayTimelineAsync("Swap");
  Loop::Run(0.5);
  EXPECT_NEAR(hero->CharacterAnimator->Host().LocalPosition().y, 1, 0.15);
  EXPECT_TRUE(hero->Host().Find("OfAda"));
  EXPECT_TRUE(partner->Host().Find("OfBo"));
  Loop::Run(0.7);
  EXPECT_TRUE(played.Done());
  EXPECT_FALSE(hero->Host().Find("OfAda"));
  EXPECT_EQ(leap->Clips[0].Animation->Name(), "Any_Base_Leap") << "for the next hero";
}

TEST_F(HeroModelTest, ATimelineEndsWithTheBattleThoughItsEffectsAreStillComing) {
  Changed(RevenantMaster::Get(First)).Name = "Ada";
  Begin();
  // The loader holds the hero's effect back, so the timeline is still waiting at 0.5 seconds when
  // the battle is abandoned.
  AssetServices::Loader = std::make_shared<SlowLoader>("Effect/FX_Player_Ada");
  auto timeline = std::make_shared<Timeline>();
  auto sparks = std::make_shared<ControlTrack>();
  sparks->Name = "Particle";
  sparks->Clips.emplace_back().Prefab = std::make_shared<Template>(Object::CreateAsleep("Sparks"));
  sparks->Clips[0].Prefab->SetPath("FX_Player_Any");
  timeline->Tracks = {sparks, std::make_shared<AnimationTrack>()};
  auto& controller = Object::Create("Timelines").Add<TimelineController>();
  controller._director = controller.Host().Add<TimelinePlayer>();
  controller._timelines = {controller._director};
  controller._director->timeline = timeline;

  auto played = controller.PlayTimelineAsync(0);
  Loop::Run(0.5);
  EXPECT_FALSE(played.Done());
  battle->Abandon();
  Loop::Run(1);
  EXPECT_TRUE(played.WasCancelled());
}

}  // namespace
}  // namespace Korvane
