/*
 * Plays tag skills in a small fight and checks what follows from them. A case joins a skill row to
 * a function; the parameterized test begins the fight with that row, starts the skill and lets the
 * function run the loop and look at damage, effects, objects or the partner. The same rows are
 * played twice more, once cut short at a door and once with a hero who is tagged out early. Single
 * tests then cover timing, auto battle, super armor, death and the change of scene.
 */
#include "battle/characters/go_character_pet.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/party/tagskills/go_hermit_pet.h"
#include "battle/party/tagskills/go_maid_illusion.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "skill_fight.h"

// For each kind of tag skill: its row, and what must follow once the hero has begun it.
namespace Korvane::TagSkillCases {

using Fight = SkillFight;

// Follows is called right after the skill has been started, so the seconds it runs count from
// there.
struct Case {
  HeroTagSkillMaster Row;
  void (*Follows)(Fight&);
};
void PrintTo(const Case& each, std::ostream* out) { *out << each.Row.SkillType; }

// Parameters left out at the call become 0, since a shorter brace list fills the rest of the array
// with zeros.
HeroTagSkillMaster Skill(const char* type, const char* script, std::array<int, 5> params,
                         const char* text = "", const char* effect = "") {
  return {.SkillType = type,
          .MissileScript = script,
          .TimeEffect = effect,
          .ParamString = text,
          .Param1 = params[0],
          .Param2 = params[1],
          .Param3 = params[2],
          .Param4 = params[3],
          .Param5 = params[4]};
}

// Counts tag skill damage only, so other hits in the fight don't disturb the sums.
int TagDamage(Fight& f) { return f.Dealt(E_DamageType::TagSkill); }
template <int damage>
void Deals(Fight& f) {
  // Runs on after the expected hits and compares exactly, so a hit too many fails as well as one
  // too few.
  Loop::Run(5);
  EXPECT_EQ(TagDamage(f), damage);
}
// The room's time runs out meanwhile, and the player goes on after a while.
template <int damage>
void DealsAfterATimeOut(Fight& f) {
  Loop::Run(1.2);
  // The player's time stands still for seven seconds in the middle of the skill. The sum
  // afterwards must be the same as without the stop, with no hit lost or repeated.
  int stop = f.battle->TimeScale->SetTimeScale(E_Team::Player, 0);
  Loop::Run(7);
  f.battle->TimeScale->RemoveTimeScale(stop);
  Deals<damage>(f);
}
// The number is `during` after so many seconds, and `afterwards` when everything is over.
void ExpectForAWhile(const std::function<double()>& number, double seconds, double during,
                     double afterwards) {
  Loop::Run(seconds);
  EXPECT_NEAR(number(), during, 0.01);
  Loop::Run(6);
  EXPECT_NEAR(number(), afterwards, 0.01);
}
template <class T>
double CountOf() {
  return static_cast<double>(Object::FindAll<T>().size());
}

void StrikesAndStrengthens(Fight& f) {
  Loop::Run(3);
  // 1500 per mille of the plain attack of 100. The strike comes before the strengthening; with an
  // attack of 130 it would deal 195.
  EXPECT_EQ(TagDamage(f), 150);
  EXPECT_EQ(f.hero->StatusHero->Atk(), 130);
}

void HopsToTheNextEnemy(Fight& f) {
  // This enemy appears only after the skill has begun, and still has to take one hit of 2000 per
  // mille, which is 200.
  auto& next = f.AddEnemy("Ox", {4, 0, 3});
  Loop::Run(3);
  EXPECT_EQ(next.CurrentHp(), Fight::OxHp - 200);
}

void AnswersACaughtShot(Fight& f) {
  int answers = 0;
  // The subscription is scoped because the lambda refers to a local, while the shooter goes on
  // working after this function has returned.
  ScopedSubscription hits = f.hero->MissileShooter()->OnHitCharacter.Subscribe(
      [&](const MissileShooter::Contact& hit) { answers += hit.Missile->Master().MissileId == "Strike"; });
  Loop::Run(1);
  f.ShootAtHero();
  EXPECT_EQ(f.hero->CurrentHp(), 1000);
  EXPECT_EQ(answers, 1);
}

void LeavesSweets(Fight& f) {
  Loop::Run(3.6);
  // The first part deals 2000 per mille of 100, the second 500 per mille.
  EXPECT_EQ(TagDamage(f), 200 + 50);
  EXPECT_EQ(CountOf<GoDropItem>(), 2);
  Loop::Run(1);
  // Puts him on one of the two sweets; picking it up raises his attack by 30.
  f.hero->Host().SetPosition(Object::FindAll<GoDropItem>().at(0)->Host().Position());
  Loop::Run(1);
  EXPECT_EQ(f.hero->StatusHero->Atk(), 130);
}

template <bool isLate = false>
void ThawsThePartnersWait(Fight& f) {
  Loop::Run(2.5);
  // With isLate the freezing falls on an enemy who came after the strike, so the effect can't
  // depend on who was there at that time.
  if (isLate) f.enemy = &f.AddEnemy("Ox", {5, 0, 5});
  // Set by hand, so that the freezing happens after the skill has ended for the hero.
  f.hero->IsTagSkillEnd = true;
  auto& waiting = *f.partner->StatusHero;
  float before = waiting.CurrentTagCooltime();
  for (int i = 0; i < 3; ++i)
    f.enemy->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Ice"), 1));
  Loop::Run(0.1);
  // The wait counts up, and each of the three freezes adds 2 seconds. The tolerance covers the 0.1
  // seconds that pass by themselves.
  EXPECT_NEAR(waiting.CurrentTagCooltime() - before, 2 * 3, 0.2);
}

void BurstsTheFrozenDead(Fight& f) {
  Loop::Run(1);
  auto bursts = [&] {
    return std::ranges::count_if(f.Flying(),
                                 [](auto& missile) { return missile->Master().MissileId == "Heavy"; });
  };
  // The slime that isn't frozen comes first as the counter-check: its death must send out no
  // "Heavy", that of the frozen one exactly one.
  for (bool isFrozen : {false, true}) {
    auto& slime = f.AddEnemy("Slime", {9, 0, 9});
    if (isFrozen) slime.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Ice"), 1));
    slime.DamageByManual(std::make_shared<DamageParameter>(E_DamageType::Missile, 99999, &f.hero->Host()));
    Loop::Run(0.1);
    EXPECT_EQ(bursts(), isFrozen ? 1 : 0);
  }
}

void FollowsTheStick(Fight& f) {
  Loop::Run(1.1);
  // Thirty frames are half a second; at a move speed of 4 that is the 2 units expected below. He
  // must not glide on after the release, though half a second more goes by.
  for (int i = 0; i < 30; ++i) {
    f.battle->Controller->OnInput.Publish({.Power = 1, .Direction = {1, 0}});
    Loop::Frame();
  }
  f.battle->Controller->OnRelease.Publish();
  Loop::Run(0.5);
  EXPECT_NEAR(f.hero->Position().x, 2, 0.3);
}

void TeachesASong(Fight& f) {
  while (!f.hero->IsTagSkillEnd) Loop::Frame();
  Loop::Run(0.1);
  EXPECT_NEAR(f.partner->StatusHero->CurrentTagCooltime(), 4, 0.2);
  // The song answers the partner's next tag skill once. The second call must add nothing: 100 +
  // 300, not 100 + 600.
  f.partner->OnTagSkill.Publish();
  f.partner->OnTagSkill.Publish();
  Loop::Run(1);
  EXPECT_EQ(TagDamage(f), 100 + 300);
}

// Numbers follow from an attack of 100 and per mille values: Maid deals 1000 per mille, then three
// times 400, so 100 + 3 * 40. Where a skill changes several things, one sum watches them together.
// Courier expects 110 attack + 0.3 damage reduction + 5 move speed = 115.3, and 100 + 0 + 4 = 104
// when it is over. Hermit adds the number of pets to the attack speed. A kind may have several
// rows, one for each thing to look at.
const std::vector<Case>& Cases() {
  // clang-format off
  static const std::vector<Case> cases = {
      {Skill("Default", "Bolt", {1500}), Deals<150>},
      {Skill("Army2", "Bolt", {0}), Deals<100>},
      {Skill("Enchanter", "Bolt", {1500}), Deals<150>},
      {Skill("Muzzle", "Bolt", {1500}), Deals<150>},
      {Skill("Binder", "Bolt", {1500}), Deals<150>},
      {Skill("Looter", "Bolt", {1500}), Deals<150>},
      {Skill("Nurse", "Bolt", {1500}, "", "Plus30"), StrikesAndStrengthens},
      {Skill("Tuner", "Strike", {1500}), Deals<150>},
      {Skill("Tuner", "Field", {1500}), [](Fight& f) { ExpectForAWhile([&] { return f.hero->IsPlayingTagSkill(); }, 2.8, 1, 0); }},
      {Skill("SummonPet", "", {Fight::Moth, 500, 2000}), [](Fight&) { ExpectForAWhile(CountOf<GoCharacterPet>, 1, 1, 0); }},
      {Skill("MovingShot", "Strike", {500, 500, 1800}), Deals<4 * 50>},
      {Skill("MovingShot", "Strike", {500, 500, 1800}), DealsAfterATimeOut<4 * 50>},
      {Skill("MovingShot", "Strike", {500, 500, 1800}), FollowsTheStick},
      {Skill("Maid", "Strike", {1000, 150, 3, 400, 150}), [](Fight& f) { Deals<100 + 3 * 40>(f); EXPECT_NEAR(f.hero->Position().z, 1.5, 0.1); }},
      {Skill("Army", "Strike", {3000, 400, 500}, "Flag"), Deals<100 + 50>},
      {Skill("Army", "Strike", {3000, 400}, "Flag"), [](Fight& f) { ExpectForAWhile([&] { return f.hero->StatusHero->Atk(); }, 1.5, 120, 100); }},
      {Skill("Army", "Strike", {3000, 400}, "Flag"), [](Fight& f) { std::array missile{E_DamageType::Missile}; ExpectForAWhile([&] { return 10 * f.hero->GetDamageReduce(missile); }, 1.5, 7, 0); }},
      {Skill("Rogue", "Strike", {1, 2000, 500, 2, 9000}, "", "Plus30"), LeavesSweets},
      {Skill("Guard", "Bolt", {1000, 3000, 200}), [](Fight& f) { ExpectForAWhile([&] { return f.enemy->Status()->Atk(); }, 1.5, 80, 100); }},
      {Skill("Guard", "Bolt", {1000, 0, 0, 2000, 150}), [](Fight& f) { Loop::Run(3); f.partner->OnTagSkillEnd.Publish(); ExpectForAWhile([&] { return f.partner->StatusHero->EvasionMissile(); }, 1, 150, 0); }},
      {Skill("Hermit", "Strike", {3000, 400, 3, 150}, "Wisp"), Deals<3 * 40>},
      {Skill("Hermit", "Strike", {3000, 400, 3, 150}, "Wisp"), [](Fight& f) { ExpectForAWhile([&] { return f.hero->StatusHero->AtkSpeed() + CountOf<GoHermitPet>(); }, 1, 115 + 3, 100); }},
      {Skill("Courier", "Strike", {3000, 250, 300, 100, 2000}), [](Fight& f) { ExpectForAWhile([&] { auto& status = *f.hero->StatusHero; return status.Atk() + status.DamageReduceRate() + status.MoveSpeed(); }, 1, 115.3, 104); }},
      {Skill("Tinker", "Bolt", {2000, 200, 10}), [](Fight& f) { ExpectForAWhile([&] { return f.hero->StatusHero->Critical(); }, 1, 200, 0); EXPECT_EQ(TagDamage(f), 100); }},
      {Skill("Bard", "Bolt", {1000, 4000}, "Heavy"), TeachesASong},
      {Skill("Pioneer", "Field", {1000}, "", "Plus30"), [](Fight& f) { ExpectForAWhile([&] { return f.hero->StatusHero->Atk(); }, 1, 130, 100); }},
      {Skill("Writer", "Bolt;Dart", {500, 1500, 200}, "Mark_hit"), Deals<100 + 100 + 150>},
      {Skill("Weaver", "Field", {1000, 0, 3000}, "Strike"), AnswersACaughtShot},
      {Skill("Hornet", "Bolt", {2000, 3, 6000, 200, 100}, "Field"), HopsToTheNextEnemy},
      {Skill("Outsider", "Bolt;Heavy", {500, 10}, "1;1.5"), Deals<2 * (50 + 150)>},
      {Skill("Outsider", "Bolt;Heavy", {500, 10}, "1;1.5"), DealsAfterATimeOut<2 * (50 + 150)>},
      {Skill("Demonia", "Bolt", {1000, 1, 100, 50}, "Plus30"), [](Fight& f) { f.partner->StatusHero->SetHp(100); Loop::Run(3); EXPECT_EQ(f.partner->CurrentHp(), 150); EXPECT_EQ(f.hero->StatusHero->Atk(), 130); }},
      {Skill("Merry", "Bolt", {1000, 2, 3}), ThawsThePartnersWait<>},
      {Skill("Merry", "Bolt", {1000, 2, 3}), ThawsThePartnersWait<true>},
      {Skill("Merry", "Field", {1000, 2, 3}, "Heavy"), BurstsTheFrozenDead},
  };
  // clang-format on
  return cases;
}

class EachTagSkillTest : public SkillFight, public testing::WithParamInterface<Case> {};

TEST_P(EachTagSkillTest, DoesWhatItSays) {
  // The Army rows need this skill: it lifts the attack to 120, and its 300 per mille against
  // missiles join the 400 of the tag skill to 0.7, which that case reads as 7.
  rows.Add<HeroSkillMaster>({.HeroSkillId = "Flag", .SkillId = "Ward40", .StatusSkill = "Attack20"});
  rows.Add<DamageReduceMaster>({.id = 2, .Key = "Ward40", .SkillType = "Missile", .SkillValue = 300});
  // A probability of 1000 per mille makes the freeze certain, so the cases built on it don't
  // depend on luck.
  rows.Add<TimeEffectMaster>(
      {.SkillId = "Ice", .SkillType = "Freeze", .OverlapType = "IdOverwrite", .Prob = 1000, .Time = 1});
  Begin(GetParam().Row);
  auto played = hero->TagSkillAsync(partner);
  GetParam().Follows(*this);
  Loop::Run(3);
  EXPECT_FALSE(hero->IsPlayingTagSkill());
  // The log is searched too, because an error that is only written there would leave the numbers
  // above untouched.
  EXPECT_FALSE(Logged("exception") || Logged("MissingObject")) << testing::PrintToString(LogLines());
}

TEST_P(EachTagSkillTest, EndsAtTheDoor) {
  Begin(GetParam().Row);
  auto played = hero->TagSkillAsync(partner);
  Loop::Run(0.7);
  // Adds levitation and a collision with the enemy in the middle of the skill, so that the door
  // has more to clean up than the skill itself.
  hero->SetLevitationMode(true);
  hero->OnCollisionDamageEvent(*enemy);
  Loop::Run(0.1);
  ExpectCleanBodyBehindADoor();
}

TEST_P(EachTagSkillTest, LeavesWhoHasGoneHidden) {
  Begin(GetParam().Row);
  auto played = hero->TagSkillAsync(partner);
  // So early that the skill still has steps ahead of it. None of them may switch the collision or
  // the body of the hidden hero on again during the next five seconds.
  Loop::Run(0.15);
  hero->ControlOff();
  party->SwapCharacterAsync().Get();
  hero->SetInvisible();
  Loop::Run(5);
  EXPECT_FALSE(hero->IsPlayingTagSkill());
  EXPECT_FALSE(hero->IsCollisionActive());
  EXPECT_FALSE(hero->CharacterRoot->ActiveInTree());
}

// GoogleTest refuses two cases of the same name, so NameOfKind has to tell rows of one kind apart;
// MovingShot has three.
INSTANTIATE_TEST_SUITE_P(All, EachTagSkillTest, testing::ValuesIn(Cases()), NameOfKind);

using TagSkillPartsTest = SkillFight;

TEST_F(TagSkillPartsTest, TheAttackComesAfterFiveSecondsOfAStuckAnimation) {
  Begin(Skill("Maid", "Strike", {1000, 150}));
  auto played = hero->TagSkillAsync(partner);
  // At speed 0 the animation never reaches the moment of the attack. Only the time limit can
  // release it: nothing after 4.8 seconds, 100 damage after 5.4.
  hero->CharacterAnimator->speed = 0;
  Loop::Run(4.8);
  EXPECT_EQ(TagDamage(*this), 0);
  Loop::Run(0.6);
  EXPECT_EQ(TagDamage(*this), 100);
  EXPECT_TRUE(Logged(">>> tag animation exception : time over"));
}

TEST_F(TagSkillPartsTest, ASkillThatOutlastsItsHerosStayLeavesTheNextOneToAutoBattle) {
  Begin(Skill("Tuner", "Field", {1500}));
  auto played = hero->TagSkillAsync(partner);
  Loop::Run(0.5);
  party->SwapCharacterAsync().Get();
  partner->ChangeNormalAsync().Get();
  partner->SetAutoBattle(true);
  // Both have to be running at this point. Otherwise the skill would not end during the partner's
  // turn, and the last check would prove nothing.
  ASSERT_TRUE(partner->IsAiRunning());
  ASSERT_TRUE(hero->IsPlayingTagSkill());
  Loop::Run(5);
  EXPECT_FALSE(hero->IsPlayingTagSkill());
  EXPECT_TRUE(partner->IsAiRunning());
}

TEST_F(TagSkillPartsTest, AutoBattleThatIsSwitchedOnWaitsForItsEnd) {
  auto tree = std::make_shared<BehaviourTree>();
  // Gives auto battle a tree to run; it has to be among the assets before the fight begins.
  tree->Root = ParseJson(R"({"class": "NcRunForward"})");
  assets.Add("BehaviourTree/Player/HeroBattleAI", tree);
  Begin(Skill("Default", "Bolt", {1500}));
  hero->SetAutoBattle(true);  // as he comes in
  auto played = hero->TagSkillAsync(partner);
  Loop::Run(0.1);
  EXPECT_FALSE(hero->IsAiRunning());
  // Switching off and on again during the skill must not start the AI early. It starts when the
  // skill is over, and the full 150 damage shows that the skill was not cut short.
  hero->SetAutoBattle(false);
  hero->SetAutoBattle(true);
  Loop::Run(0.1);
  EXPECT_FALSE(hero->IsAiRunning());
  while (hero->IsPlayingTagSkill()) Loop::Frame();
  EXPECT_TRUE(hero->IsAiRunning());
  Loop::Run(1);
  EXPECT_EQ(TagDamage(*this), 150);
}

TEST_F(TagSkillPartsTest, ItAndAnEffectDontTakeEachOthersSuperArmor) {
  auto effect = [this](const char* key, float seconds) {
    rows.Add<TimeEffectMaster>({.SkillId = key,
                                .SkillType = "SuperArmor",
                                .OverlapType = "IdOverwrite",
                                .Prob = 1000,
                                .Time = seconds});
    return std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(key), 1);
  };
  // The brief effect ends during the skill, the lasting one outlives it. If both simply set and
  // cleared one flag, the end of the first would strip the skill, and the end of the skill would
  // strip the second.
  auto brief = effect("Brief", 0.2f), lasting = effect("Lasting", 10);
  Begin(Skill("Tuner", "Field", {1500}));
  auto played = hero->TagSkillAsync(partner);
  hero->ApplyTimeEffect(brief);
  Loop::Run(0.5);
  ASSERT_TRUE(hero->IsPlayingTagSkill());
  EXPECT_TRUE(hero->IgnoreStun);
  hero->ApplyTimeEffect(lasting);
  Loop::Run(5);
  ASSERT_FALSE(hero->IsPlayingTagSkill());
  EXPECT_TRUE(hero->IgnoreStun);
  Loop::Run(5);
  EXPECT_FALSE(hero->IgnoreStun);
}

// Right after the last enemy has fallen, the partner may be tagged in again before the strike.
void GoesBeforeTheStrike(Fight& f, const HeroTagSkillMaster& skill, double seconds) {
  f.Begin(skill);
  auto played = f.hero->TagSkillAsync(f.partner);
  Loop::Run(seconds);
  f.party->SwapCharacterAsync().Get();
  f.hero->SetInvisible();
  // Seven seconds are longer than the five after which a stuck animation lets the attack through,
  // so a strike that comes late by that way would be noticed too.
  Loop::Run(7);
  EXPECT_FALSE(f.hero->IsPlayingTagSkill());
  EXPECT_EQ(TagDamage(f), 0);
}
TEST_F(TagSkillPartsTest, AMaidWhoHasGoneStrikesNobodyLater) {
  GoesBeforeTheStrike(*this, Skill("Maid", "Strike", {1000, 150}), 0.15);
  // This message would mean that the wait for the animation went on to its time limit after she
  // had left, though nobody was hit.
  EXPECT_FALSE(Logged("time over"));
}
TEST_F(TagSkillPartsTest, AHornetWhoHasGoneStrikesNobodyLater) {
  GoesBeforeTheStrike(*this, Skill("Hornet", "Bolt", {2000, 3, 6000, 200, 100}, "Field"), 0.6);
  EXPECT_FALSE(Logged("time over"));
}

TEST_F(TagSkillPartsTest, WhoIsTaggedOutNoLongerWhirlsOrFollowsTheStick) {
  Begin(Skill("MovingShot", "Strike", {500, 300, 4000}));
  auto played = hero->TagSkillAsync(partner);
  Loop::Run(1.5);
  // Makes sure that he was whirling at all; without damage so far, the comparisons below would
  // hold for nothing.
  ASSERT_GT(TagDamage(*this), 0);
  party->SwapCharacterAsync().Get();
  hero->SetInvisible();
  Loop::Run(0.2);
  // Damage and place are noted only after he has gone, and the stick is pushed for half a second
  // from then on. Neither may change.
  int dealt = TagDamage(*this);
  auto place = hero->Position();
  for (int i = 0; i < 30; ++i) {
    battle->Controller->OnInput.Publish({.Power = 1, .Direction = {1, 0}});
    Loop::Frame();
  }
  EXPECT_NEAR(glm::distance(hero->Position(), place), 0, 0.01);
  EXPECT_EQ(TagDamage(*this), dealt);
  EXPECT_FALSE(hero->IsPlayingTagSkill());
}

TEST_F(TagSkillPartsTest, WhoFallsWhirlingHasNoControl) {
  Begin(Skill("MovingShot", "Strike", {500, 300, 4000}));
  auto played = hero->TagSkillAsync(partner);
  Loop::Run(1.5);
  bool hasControl = false;
  // Subscribed during the skill, so only control given from now on counts. The end of a skill must
  // not hand it to a hero who is dead.
  hero->OnControlOn.Subscribe([&] { hasControl = true; }).AddTo(*hero);
  hero->Status()->InstantKill();
  Loop::Run(0.1);
  EXPECT_FALSE(hero->IsPlayingTagSkill());
  Loop::Run(7);
  EXPECT_FALSE(hasControl);
  EXPECT_FALSE(Logged("exception wait"));
}

TEST_F(TagSkillPartsTest, BehindADoorNobodyWhirlsOn) {
  Begin(Skill("MovingShot", "Strike", {500, 300, 4000}));
  auto played = hero->TagSkillAsync(partner);
  Loop::Run(1.5);
  ASSERT_TRUE(hero->CharacterAnimator->GetBool("TagSpecialPhase"));
  party->CleanUpForSceneMove();
  PlayerManager next(battle->MissileManager, {}, battle->Controller);
  // The next scene builds its party from the same hero data. The wait is limited to 60 frames, so
  // a creation that never finishes can't hang the test.
  for (auto& data : {hero->DataHero, partner->DataHero}) {
    auto created = next.CreateHeroAsync(data, {0, 0, 0});
    for (int i = 0; i < 60 && !created.Done(); ++i) Loop::Frame();
  }
  // The old body has to be in use again, or its animator would tell nothing about the new scene.
  // The whirling phase must not have come along with it.
  ASSERT_TRUE(hero->Host().ActiveInTree());
  EXPECT_FALSE(hero->CharacterAnimator->GetBool("TagSpecialPhase"));
}

TEST_F(TagSkillPartsTest, TheMaidsIllusionRunsForItsTimeOrToAWall) {
  AddPost(Tag::Wall, Layer::Wall, 6.75f);
  auto& runner = Object::Create("Illusion");
  runner.SetLayer(Layer::Player);
  runner.SetPosition({0, 1, 0});
  runner.Add<SphereCollider>().radius = 0.5f;
  runner.Add<RigidBody>();
  runner.Add<CollisionEventHandler>();
  auto& animator = runner.Add<Animator>();
  auto& illusion = runner.Add<GoMaidIllusion>();
  // The second run starts where the first has ended, at 4. Nine seconds at speed 4 would carry it
  // far beyond the post, so it has to stop at about 6.
  for (auto [seconds, reached] : {std::pair(1.0f, 4.0), {9.0f, 6.0}}) {
    auto run = illusion.RunAsync(4, seconds);
    Loop::Run(0.4);
    EXPECT_FALSE(run.Done());
    // The first run is over after 1.1 seconds in all, by its time. The second is looked at after
    // 0.6 of its 9 seconds, so only the wall can have ended it.
    Loop::Run(seconds == 1 ? 0.7 : 0.2);
    EXPECT_TRUE(run.Done());
    EXPECT_EQ(animator.CurrentState().NameHash, Animator::Hash("End"));
    Loop::Run(1);
    EXPECT_NEAR(runner.Position().z, reached, 0.15);
  }
}

TEST(TagSkillKinds, HaveTheirCases) {
  // A kind added to the enum fails here until it has a row in the table.
  EXPECT_THAT(KindsWithoutCase<E_HeroTagSkillType>(Cases()), testing::IsEmpty());
}

}  // namespace Korvane::TagSkillCases
