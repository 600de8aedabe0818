/*
 * Plays short battles with one or two heroes and checks how they move, strike, swap, glow and
 * gather skills. Most tests add heroes and enemies, publish stick input on the battle's Controller
 * or call the hero directly, and let the Loop pass some time before they look. Assets and table
 * rows that a hero or pet needs are registered before it is made. Counters are set back to 0 just
 * before the stretch of time that counts, so that earlier strikes don't blur the result. The tag
 * skill tests at the end run once for each kind of skill.
 */
#include "party_test.h"

#include "battle/characters/go_character_pet.h"
#include "battle/party/tag_skill_player_base.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/stage/stage_initializer_invasion.h"
#include "battle/views/relic_offer.h"
#include "core/effects/outline_color_changer.h"
#include "data/skills/data_hero_tag_skill.h"
#include "engine/reflect/json.h"
#include "support/slow_loader.h"

namespace Korvane {
namespace {

TEST_F(PartyTest, TheHeroesChangePlaces) {
  auto& first = AddHero();
  EXPECT_EQ(party->SubHero(), nullptr);
  // With nobody to swap with, the swap still completes and gives back the hero who is already
  // there.
  EXPECT_EQ(party->SwapCharacterAsync().Get(), &first);

  auto& second = AddHero(PartnerId);
  // The first hero is moved away from where heroes are created, so the second can only stand at
  // (3, 0, 4) by taking over his place.
  first.Host().SetPosition({3, 0, 4});
  EXPECT_EQ(party->SubHero(), &second);
  EXPECT_EQ(party->SwapCharacterAsync().Get(), &second);
  EXPECT_EQ(second.Position(), glm::vec3(3, 0, 4));
  EXPECT_EQ(party->SubHero(), &first);

  first.StatusHero->SetHp(0);
  EXPECT_EQ(party->SwapCharacterAsync().Get(), &second) << "the dead can't be tagged in";
  EXPECT_TRUE(party->IsAnyDie());
  EXPECT_FALSE(party->IsAllDie());
}

TEST_F(PartyTest, AHeroWhoStoodAloneStrikesWhoeverComesIntoHisReach) {
  auto& hero = AddHero();
  // The row is const to the game, so the test casts that away to set the reach: 5 units off is
  // outside 1.6, and 1.2 is inside.
  const_cast<EquipWeaponMaster&>(*hero.DataHero->DataEquipWeapon->WeaponMaster).RangeCheck = 1.6f;
  int strikes = 0;
  hero.OnNormalAttackEnd.Subscribe([&] { ++strikes; });
  party->ControlOn(false);
  for (int wave = 0; wave < 3; ++wave) {
    auto& enemy = AddEnemy("Slime", {0, 0, 5});
    Loop::Run(0.5);
    enemy.Host().SetPosition({0, 0, 1.2f});
    strikes = 0;
    Loop::Run(2);
    EXPECT_GE(strikes, 2) << wave;
    // Two seconds without an enemy leave him standing alone again before the next wave.
    enemy.Status()->InstantKill();
    Loop::Run(2);
  }
}

TEST_F(PartyTest, AHeroWhoDashesIntoReachFightsThere) {
  auto& hero = AddHero();
  auto& weapon = const_cast<EquipWeaponMaster&>(*hero.DataHero->DataEquipWeapon->WeaponMaster);
  weapon.RangeCheck = 1.6f;
  hero.SetInvincibilityMode(true);
  int strikes = 0;
  hero.OnNormalAttackEnd.Subscribe([&] { ++strikes; });
  party->ControlOn(false);
  auto& enemy = AddEnemy();
  // Once with no pause between attacks and once with half a second, since both must lead to
  // strikes after a dash.
  for (float coolTime : {0.0f, 0.5f}) {
    weapon.AttackCooltime = coolTime;
    hero.Host().SetPosition({0, 0, 0});
    enemy.Host().SetPosition({0, 0, 3.6f});
    Loop::Run(1);
    // The stick is pushed for a single frame and let go, and the dash follows at once without a
    // frame in between.
    battle->Controller->OnInput.Publish({.Power = 1, .Direction = {0, 1}});
    Loop::Frame();
    battle->Controller->OnRelease.Publish();
    battle->Controller->OnDash.Publish({.Power = 1, .Direction = {0, 1}});
    Loop::Run(0.5);
    // The enemy is put 1.2 behind the hero, who has dashed towards +z. To strike he must turn
    // round, which the check of Forward below demands.
    enemy.Host().SetPosition(hero.Position() - glm::vec3(0, 0, 1.2f));
    strikes = 0;
    Loop::Run(2);
    EXPECT_GE(strikes, 2) << coolTime;
    EXPECT_LT(hero.Host().Forward().z, -0.9f) << "he turns to whom he strikes";
  }
}

TEST_F(PartyTest, NeitherABlowNorAutoBattleSwallowsADash) {
  auto tree = std::make_shared<BehaviourTree>();
  // Auto battle runs this tree, which makes him run wherever he faces. It has to be among the
  // assets before the hero is made.
  tree->Root = ParseJson(R"({"class": "NcRunForward"})");
  assets.Add("BehaviourTree/Player/HeroBattleAI", tree);
  auto& hero = AddHero();
  party->ControlOn(false);
  // Gives the distance covered along x in 0.3 seconds, negative if he was carried the other way.
  auto dash = [&] {
    float start = hero.Position().x;
    battle->Controller->OnDash.Publish({.Power = 1, .Direction = {1, 0}});
    Loop::Run(0.3);
    return hero.Position().x - start;
  };
  // The blow pushes along z only, so whatever he covers along x comes from the dash. It lasts 0.1
  // of the 0.3 seconds that are measured.
  hero.KnockBackProcess({0, 0, 1}, 0.1f, 0.1f);
  EXPECT_GT(dash(), 1);
  // He faces away from the dash, so auto battle pulls him towards -x and only a dash that wins
  // over it can bring him more than 1 unit towards +x.
  hero.LookAtDirect(hero.Position() - glm::vec3(1, 0, 0));
  hero.SetAutoBattle(true);
  Loop::Run(0.1);
  EXPECT_GT(dash(), 1);
}

TEST_F(PartyTest, AutoBattleWaitsForADashAlsoAfterATap) {
  auto tree = std::make_shared<BehaviourTree>();
  tree->Root = ParseJson(R"({"class": "NcMoveDirection", "Direction": [-1, 0, 0], "TargetDistance": 99})");
  assets.Add("BehaviourTree/Player/HeroBattleAI", tree);
  auto& hero = AddHero();
  party->ControlOn(false);
  hero.SetAutoBattle(true);
  Loop::Run(0.1);
  float start = hero.Position().x;
  battle->Controller->OnDash.Publish({.Power = 1, .Direction = {1, 0}});
  Loop::Run(0.05);
  // The tap comes 0.05 seconds into the dash. If it made auto battle think the dash was over, the
  // tree would drag him towards -x and he would not be 2 units ahead at 0.23 seconds.
  battle->Controller->OnInput.Publish({.Power = 1, .Direction = {1, 0}});
  battle->Controller->OnRelease.Publish();
  Loop::Run(0.18);
  EXPECT_GT(hero.Position().x, start + 2);
  Loop::Run(1);
  EXPECT_LT(hero.Position().x, start) << "and then he goes on";
}

TEST_F(PartyTest, WhoIsTakenOutOfThePlayersHandDashesNoMore) {
  auto& hero = AddHero();
  party->ControlOn(false);
  hero.KnockBackProcess({0, 0, 1}, 0.1f, 0.1f);
  battle->Controller->OnDash.Publish({.Power = 1, .Direction = {1, 0}});
  // Control is taken away before a single frame has passed, while the knockback still holds him.
  // The dash that was asked for must be forgotten, so x stays exactly 0.
  hero.ControlOff();
  Loop::Run(0.5);
  EXPECT_EQ(hero.Position().x, 0);
}

TEST_F(PartyTest, AHeroTurnsToWhomHeShootsAtFromAfar) {
  auto& hero = AddHero();
  const_cast<EquipWeaponMaster&>(*hero.DataHero->DataEquipWeapon->WeaponMaster).RangeCheck = 1.6f;
  // Both enemies are beyond his reach of 1.6, one ahead along z and one to the side along x, so
  // his facing tells which of them he has chosen.
  auto& near = AddEnemy("Slime", {0, 0, 5});
  AddEnemy("Slime", {7, 0, 0});
  party->ControlOn(false);
  // He first walks away from the near enemy, so looking towards +z afterwards takes a real turn.
  battle->Controller->OnInput.Publish({.Power = 1, .Direction = {0, -1}});
  Loop::Run(0.2);
  battle->Controller->OnRelease.Publish();
  Loop::Run(1);
  EXPECT_GT(hero.Host().Forward().z, 0.9f);
  near.Status()->InstantKill();
  Loop::Run(1);
  EXPECT_GT(hero.Host().Forward().x, 0.9f);
}

TEST_F(PartyTest, AStandingHeroKeepsHisTargetUntilABlockHidesIt) {
  auto& hero = AddHero();
  hero.SetInvincibilityMode(true);
  auto& nearer = AddEnemy("Slime", {0, 0, 4});
  auto& other = AddEnemy("Slime", {5, 0, 0});
  party->ControlOn(false);
  hero.AttackMode();
  Loop::Run(1);
  EXPECT_EQ(hero.Target(), &nearer);
  // Now the other enemy is the closer one, at 5 against 7, yet a target once chosen is kept as
  // long as it can be seen.
  nearer.Host().SetPosition({0, 0, 7});
  Loop::Run(2);
  EXPECT_EQ(hero.Target(), &nearer);
  // The box stands at 5 on the line to the target at 7, but not on the line to the other enemy
  // along x.
  AddBox(Layer::Obstacle, {0, 0, 5}, {1, 2, 1});
  Loop::Run(2);
  EXPECT_EQ(hero.Target(), &other);
  EXPECT_GT(hero.Host().Forward().x, 0.9f);
  // At 8 this one is behind the same box. With both hidden, the choice falls back to the closer
  // one, at 7.
  other.Host().SetPosition({0, 0, 8});
  Loop::Run(2);
  EXPECT_EQ(hero.Target(), &nearer) << "nobody else is in sight either";
}

TEST_F(PartyTest, AStandingHeroFightsOnAfterWhateverInterruptsHim) {
  auto tree = std::make_shared<BehaviourTree>();
  tree->Root = ParseJson(R"({"class": "NcHeroAttackClosestTarget"})");
  assets.Add("BehaviourTree/Player/HeroBattleAI", tree);
  battle->AutoBattleMgr = std::make_shared<AutoBattleManager>();
  auto& hero = AddHero();
  auto& partner = AddHero(PartnerId);
  const_cast<EquipWeaponMaster&>(*hero.DataHero->DataEquipWeapon->WeaponMaster).RangeCheck = 1.6f;
  int strikes = 0;
  hero.OnNormalAttackEnd.Subscribe([&] { ++strikes; });
  // The first 1.5 seconds are for getting over the interruption and don't count; the result is the
  // number of strikes in the next 1.5.
  auto strikesLater = [&] {
    Loop::Run(1.5);
    strikes = 0;
    Loop::Run(1.5);
    return strikes;
  };
  auto& enemy = AddEnemy("Slime", {0, 0, 1.4f});
  hero.SetInvincibilityMode(true);
  // The partner is off the field, which matters when auto battle is switched on: it may only start
  // whoever is there.
  partner.SetInvisible();
  party->ControlOn(false);
  hero.AttackMode();
  EXPECT_GE(strikesLater(), 2);
  hero.JumpAsync(hero.Position(), 0.5f, false, -20, true).Forget();
  EXPECT_GE(strikesLater(), 2) << "tossed into the air";
  // Adds a row whose id and kind are the same word and applies it for 0.6 seconds.
  auto afflict = [&](const char* kind) {
    rows.Add<TimeEffectMaster>({.SkillId = kind, .SkillType = kind, .Prob = 1000, .Time = 0.6f});
    hero.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(kind), 1));
  };
  hero.PauseLogic();  // as by a hit
  // The stun would last until 0.6. At 0.3 the pause ends and the toss begins, lasting until 0.9,
  // so the three overlap and end at different times. The uncounted time in strikesLater outlasts
  // them all.
  afflict("Stun");
  Loop::Run(0.3);
  hero.ResumeLogic();
  afflict("Airborne");
  EXPECT_GE(strikesLater(), 2) << "halted, stunned and tossed at once";
  battle->AutoBattleMgr->isOn.SetAndPublish(true);
  Loop::Run(0.5);
  EXPECT_TRUE(hero.IsAiRunning());
  EXPECT_FALSE(partner.IsAiRunning()) << "he isn't there";
  battle->AutoBattleMgr->isOn.SetAndPublish(false);
  EXPECT_GE(strikesLater(), 2) << "after auto battle";
  enemy.Status()->InstantKill();
  EXPECT_EQ(strikesLater(), 0) << "at nobody";
}

TEST_F(PartyTest, WhoWalksOffInTheMiddleOfHisStrikesMovesHisLegs) {
  auto& hero = AddHero();
  AddEnemy("Slime", {0, 0, 1.2f});
  hero.SetInvincibilityMode(true);
  party->ControlOn(false);
  hero.AttackMode();
  Loop::Run(1);
  for (int i = 0; i < 15; ++i) {
    // The push is repeated every frame, as from a held stick. If each push started the clip anew,
    // its time would stay near 0 and never pass 0.2.
    battle->Controller->OnInput.Publish({.Power = 1, .Direction = {1, 0}});
    Loop::Frame();
  }
  EXPECT_EQ(hero.CharacterAnimator->CurrentClip()->Name(), "Run");
  EXPECT_GT(hero.CharacterAnimator->CurrentState().NormalizedTime, 0.2f);
}

TEST_F(PartyTest, TheEndOfATagLeavesOtherProtectionAlone) {
  auto& hero = AddHero();
  hero.ProtectByTag();
  EndTagInvincibility();
  Loop::Run(1);
  // The end of the tag takes effect only some time later. This second protection begins in
  // between, and when the late end arrives it must not take it away.
  hero.SetInvincibilityMode(true);  // while a relic is chosen
  Loop::Run(1);
  EXPECT_TRUE(hero.IsInvincibility());
  hero.SetInvincibilityMode(false);
  EXPECT_FALSE(hero.IsInvincibility());

  hero.ProtectByTag();
  EndTagInvincibility();
  Loop::Run(1);
  // The same with another tag: the end of the first one, still pending, must not cut the second
  // short. Once that has ended too, 1.6 seconds are enough for the protection to go.
  hero.ProtectByTag();  // the next tag
  Loop::Run(1);
  EXPECT_TRUE(hero.IsInvincibility());
  EndTagInvincibility();
  Loop::Run(1.6);
  EXPECT_FALSE(hero.IsInvincibility());
}

TEST_F(PartyTest, AHeroComesThroughADoorWithHisOwnLooks) {
  assets.Add("Configuration/Glow", std::make_shared<OutlineChangeMeta>());
  auto& hero = AddHero();
  auto& body = *hero.MeshRenderers().front();
  // Passes the hero to a new PlayerManager as a door does. The same object comes back, so
  // references to the hero and his body stay good.
  auto goOn = [&] {
    party->CleanUpForSceneMove();
    party = std::make_shared<PlayerManager>(battle->MissileManager, PlayerManager::HeroSkills{},
                                            battle->Controller);
    battle->PlayerManager = party;
    return &AddHero();
  };
  ASSERT_EQ(goOn(), &hero);
  hero.EnableOutlineEffect("Glow");
  hero.SetLevitationMode(true);
  // Makes sure that the glow and the lift of 1 unit are really there, or finding them gone after
  // the door would prove nothing.
  Loop::Run(1);
  ASSERT_TRUE(body.overrides.Has("_Outline_Color"));
  ASSERT_EQ(hero.CharacterRoot->LocalPosition().y, 1);
  ASSERT_EQ(goOn(), &hero);
  Loop::Run(1);
  EXPECT_FALSE(body.overrides.Has("_Outline_Color"));
  EXPECT_EQ(hero.CharacterRoot->LocalPosition().y, 0);
}

TEST_F(PartyTest, AGlowThatBeginsInAFlashDoesNotBringItBack) {
  assets.Add("Configuration/Glow", std::make_shared<OutlineChangeMeta>());
  auto& hero = AddHero();
  auto& body = *hero.MeshRenderers().front();
  // The glow begins while the rim light is on and ends after it went off. Ending the glow must not
  // write back the state it found when it began.
  hero.SetRimLight(true);
  hero.EnableOutlineEffect("Glow");
  Loop::Run(0.1);
  ASSERT_TRUE(body.overrides.Has("_Outline_Color"));
  hero.SetRimLight(false);
  hero.DisableOutlineEffect();
  EXPECT_EQ(body.overrides.Get<int>("_RimLight"), 0);
}

TEST_F(PartyTest, WhoeverIsSlowedOrHeldKeepsASpeedOfHisOwn) {
  auto& hero = *AddHero().Animation();
  auto& enemy = *AddEnemy().Animation();
  for (auto* animation : {&hero, &enemy}) animation->SetAnimationSpeed(1.5f);
  auto speeds = [&] { return std::pair(hero.Animator()->speed, enemy.Animator()->speed); };
  // Enemies follow the Neutral scale: 1.5 times 0.5 makes 0.75, while the hero keeps his 1.5.
  int slowness = battle->TimeScale->SetTimeScale(E_Team::Neutral, 0.5f);
  EXPECT_EQ(speeds(), std::pair(1.5f, 0.75f));
  int hold = battle->TimeScale->SetTimeScale(E_Team::Player, 0);
  EXPECT_EQ(speeds(), std::pair(0.0f, 0.75f));
  // The pause is the enemy's own and outlives the time scales. Once both keys are removed the hero
  // is back at 1.5, but the enemy stays at 0 until he is resumed.
  enemy.PauseAnimation();  // as by a blow
  for (int key : {slowness, hold}) battle->TimeScale->RemoveTimeScale(key);
  EXPECT_EQ(speeds(), std::pair(1.5f, 0.0f));
  enemy.ResumeAnimation();
  EXPECT_EQ(speeds(), std::pair(1.5f, 1.5f));
  enemy.OnPauseEvent();  // a clip holds him until he has a new speed
  enemy.SetAnimationSpeed(2);
  EXPECT_EQ(speeds(), std::pair(1.5f, 2.0f));
  hero.OnPauseEvent();  // or has left the field
  party->ControlHero()->SetInvisible();
  EXPECT_EQ(speeds(), std::pair(1.5f, 2.0f));
}

TEST_F(PartyTest, WhoFloatsShootsNoHigher) {
  auto& hero = AddHero();
  float height = 0;
  ScopedSubscription shots = hero.OnNormalAttackStart.Subscribe(
      [&](const GoCharacterHero::AttackStart& shot) { height = shot.ShootPosition.y; });
  hero.SetLevitationMode(true);
  Loop::Run(1);
  // The event of the clip is sent by hand and the shot is reported at once. Levitation lifts the
  // model by 1, and the height of the shot must stay 1 rather than become 2.
  hero.Animation()->OnAnimationEvent({.Text = "ShootPoint"});
  EXPECT_EQ(height, 1);
}

TEST_F(PartyTest, BothHeroesHaveTheSameCharges) {
  auto& first = AddHero();
  auto& second = AddHero(PartnerId);
  party->SetReviveCount(2);
  // The party keeps the count, and each hero's data must show the same: 2 less 1 leaves 1 for
  // both.
  party->DecrementReviveCount();
  EXPECT_EQ(first.DataHero->ReviveCount, 1);
  EXPECT_EQ(second.DataHero->ReviveCount, 1);
}

TEST_F(PartyTest, TheTagStaysLockedUntilAllHaveUnlockedIt) {
  std::string told;
  party->OnTagSkillLock.Subscribe([&](bool locked) { told += locked ? "locked " : "free "; });
  party->TagSkillLock();
  party->TagSkillLock();
  party->TagSkillUnlock();
  party->TagSkillUnlock();
  // Every call is announced, even if nothing changes. The first unlock still says locked, as one
  // of the two locks remains.
  EXPECT_EQ(told, "locked locked locked free ");
}

TEST_F(PartyTest, InvasionSkillsGrowWithinTheirGroup) {
  auto row = std::make_shared<InvasionSkillMaster>();
  using Type = E_InvasionSkillType;
  party->AddInvasionSkill(
      {.Group = 1, .Level = 1, .HeroSkillId = "A1", .Master = row, .Type = Type::LevelUp});
  // Same group and same type: A2 takes the place of A1 and the level rises to 2. The Axe shares
  // the group but is of another type, so it gets an entry of its own.
  party->AddInvasionSkill(
      {.Group = 1, .Level = 1, .HeroSkillId = "A2", .Master = row, .Type = Type::LevelUp});
  party->AddInvasionSkill(
      {.Group = 1, .Level = 1, .HeroSkillId = "Axe", .Master = row, .Type = Type::Weapon});
  ASSERT_EQ(party->InvasionSkills().size(), 2u);
  EXPECT_EQ(party->InvasionSkills()[0].Level, 2);
  EXPECT_EQ(party->InvasionSkills()[0].HeroSkillId, "A2");
  party->RemoveInvasionSkill({.HeroSkillId = "A2"});
  ASSERT_EQ(party->InvasionSkills().size(), 1u);
  EXPECT_EQ(party->InvasionSkills()[0].HeroSkillId, "Axe");
}

// Each level counts as so many of its relic, and takes the place of the last one.
TEST_F(PartyTest, ASoulSkillIsWorthItsLevel) {
  rows.Add<StatusSkillMaster>(
      {.id = 1, .SkillId = "Attack10", .SkillType = "AttackStatus", .Apply = "Percent", .SkillValue = 100});
  AddHero();
  AddHero(PartnerId);
  for (int level = 1; level <= 4; ++level) {
    auto row = std::make_shared<InvasionSkillMaster>(InvasionSkillMaster{.Group = 201,
                                                                         .Lv = level,
                                                                         .HeroSkillId = "Whetstone",
                                                                         .GroupOverlapType = "Overwrite",
                                                                         .Count = level});
    StageInitializerInvasion::Take(
        {.HeroSkill = Relic({.HeroSkillId = "Whetstone", .SkillType = "Status", .SkillId = "Attack10"}),
         .InvasionSkill = {.Group = 201,
                           .Level = level,
                           .HeroSkillId = "Whetstone",
                           .Master = row,
                           .Type = E_InvasionSkillType::LevelUp}});
    // At level 3 this makes 100 + 10 * 3 = 130. If the earlier levels stayed, 1 + 2 + 3 relics
    // would make it 160.
    for (auto& hero : party->Heroes()) EXPECT_EQ(hero->Status()->Atk(), 100 + 10 * level);
  }
}

TEST_F(PartyTest, RelicsAreCountedTogetherUpToTheirHighestLevel) {
  auto purse = Relic({.SkillType = "GoldRewardUp", .MaxLevel = 2}),
       ticket = Relic({.SkillType = "VIPTicket"});
  // The purse comes three times but stops at its highest level, 2. The order is that of first
  // appearance, and the relics passed in keep their own level.
  auto merged = HeroSkillManager::MergeSkills({purse, ticket, purse, purse});
  ASSERT_EQ(merged.size(), 2u);
  EXPECT_EQ(merged[0]->Level, 2);
  EXPECT_EQ(merged[1]->Level, 1);
  EXPECT_EQ(purse->Level, 1);
}

// 500 ‰ of what both heroes have on average, and 150 ‰ of that again for all pets.
TEST_F(PartyTest, ARelicBringsAPet) {
  rows.Add<PetMaster>({.id = 7, .Prefab = "Bat", .AttackMin = 1, .AttackMax = 1});
  auto& hero = AddHero();
  AddHero(PartnerId);
  auto pet = Relic({.SkillType = "SummonPet", .SkillId = "7", .Param1 = 500});
  party->AddHeroSkill(pet, true);
  party->AddHeroSkill(Relic({.SkillType = "PetAttackUp", .Param1 = 150}), true);
  // The pet is made in the background, so some frames must pass before it is in the list.
  for (int i = 0; i < 60; ++i) Loop::Frame();
  auto& pets = battle->PetManager->Pets();
  ASSERT_FALSE(pets.empty());
  // Both heroes have an attack of 100, so the pet gets 500 ‰ of 100, which is 50. With 150 ‰ more
  // that is 57.5, rounded to 58.
  EXPECT_EQ(pets[0]->Status()->BaseAtk(), 50);
  EXPECT_EQ(pets[0]->Status()->Atk(), 58);
  auto count = pets.size();
  hero.HeroSkillManager->RemoveSkillByRelic(pet);
  EXPECT_EQ(pets.size(), count - 1);
}

TEST_F(PartyTest, APetThatComesLateStaysAwayFromWhoHasLeft) {
  rows.Add<PetMaster>({.id = 7, .Prefab = "Bat"});
  // Holds back the pet's prefab, so that the battle is abandoned while the pet is still loading.
  AssetServices::Loader = std::make_shared<SlowLoader>("SingleAssets/Pet/Bat");
  auto made =
      battle->PetManager->CreatePetAsync(std::make_shared<DataCharacterPet>(PetMaster::Get(7), 1), {0, 0, 0});
  battle->Abandon();
  Loop::Run(1.5);
  EXPECT_TRUE(made.WasCancelled());
  EXPECT_TRUE(Object::FindAll<GoCharacterPet>().empty());
}

// Every kind of tag skill ends by itself and gives the hero back to the player.
class TagSkillTest : public PartyTest, public testing::WithParamInterface<E_HeroTagSkillType> {};

TEST_P(TagSkillTest, Ends) {
  auto& hero = AddHero();
  AddHero(PartnerId);
  AddEnemy("Slime", {0, 0, 3});
  HeroTagSkillMaster row{.Key = "T",
                         .SkillType = EnumName(GetParam()),
                         .MissileScript = "Slash",
                         .Param1 = 1000,
                         .Param2 = 500,
                         .Param3 = 1000,
                         .Param4 = 2,
                         .Param5 = 500};
  // This kind is given two scripts and two numbers, each list separated by semicolons.
  if (GetParam() == E_HeroTagSkillType::Outsider) {
    row.MissileScript = "Slash;Slash";
    row.ParamString = "1;1.5";
  }
  hero.DataHero->TagSkill = std::make_shared<DataHeroTagSkill>(std::make_shared<HeroTagSkillMaster>(row));
  auto created = TagSkillPlayerBase::GenerateAsync(&hero);
  for (int i = 0; i < 60 && !created.Done(); ++i) Loop::Frame();
  auto player = created.Get();
  Loop::Run(0.5);  // the animator is ready
  auto play = player->PlayAsync();
  EXPECT_TRUE(player->IsPlaying());
  Loop::Run(4.9);  // before the watchdog would help
  EXPECT_TRUE(play.Done());
  EXPECT_FALSE(play.Failed());
  EXPECT_FALSE(player->IsPlaying());
  // Some of the state a skill may change on the hero must be as before: his size, and that he can
  // be controlled.
  EXPECT_EQ(hero.Host().LocalScale(), glm::vec3(1));
  EXPECT_FALSE(hero.IsCantControlState());
}

TEST_P(TagSkillTest, EndsWithTheRoom) {
  auto& hero = AddHero();
  AddHero(PartnerId);
  AddEnemy("Slime", {0, 0, 3});
  hero.DataHero->TagSkill = std::make_shared<DataHeroTagSkill>(std::make_shared<HeroTagSkillMaster>(
      HeroTagSkillMaster{.SkillType = EnumName(GetParam()), .MissileScript = "Slash", .Param1 = 1000}));
  auto player = TagSkillPlayerBase::GenerateAsync(&hero).Get();
  auto play = player->PlayAsync();
  Loop::Run(0.1);
  battle->Clear();
  EXPECT_TRUE(play.WasCancelled());
  // Time goes on after the room is cleared, so that anything the skill left behind would reach for
  // the missing battle and show in the log.
  Loop::Run(6);
  EXPECT_FALSE(Logged("no BattleManager")) << testing::PrintToString(LogLines());
}

// Takes the values from the enum itself, so a kind added later is tested too. Its name becomes
// part of the test's name.
INSTANTIATE_TEST_SUITE_P(All, TagSkillTest, testing::ValuesIn(EnumValues<E_HeroTagSkillType>()),
                         [](auto& info) { return EnumName(info.param); });

TEST_F(PartyTest, ATagSkillThatFailsLetsTheNextTagCome) {
  auto &hero = AddHero(), &partner = AddHero(PartnerId);
  AddEnemy("Slime", {0, 0, 3});
  hero.DataHero->TagSkill->Master = nullptr;  // as for a row that the tables have lost
  auto skill = hero.TagSkillAsync(&partner);
  Loop::Run(3);
  EXPECT_TRUE(skill.Failed());
  // Failure has to mark the skill as ended just as success does, or the next tag would wait for
  // it.
  EXPECT_TRUE(hero.IsTagSkillEnd);
}

TEST_F(PartyTest, TagSkillsHaveOneScriptOrSeveral) {
  auto& hero = AddHero();
  // The second script needs its row in the tables before a skill can name it.
  rows.Add<MissileScriptMaster>({.id = 2, .Key = "Stab", .MissileId = "Blade"});
  for (auto& [scripts, count] : std::map<std::string, size_t>{{"", 0}, {"Slash", 1}, {"Slash;Stab", 2}}) {
    hero.DataHero->TagSkill = std::make_shared<DataHeroTagSkill>(std::make_shared<HeroTagSkillMaster>(
        HeroTagSkillMaster{.SkillType = "Default", .MissileScript = scripts}));
    auto player = TagSkillPlayerBase::GenerateAsync(&hero).Get();
    EXPECT_EQ(player->GetMissileScriptEntities().size(), count) << scripts;
  }
}

}  // namespace
}  // namespace Korvane
