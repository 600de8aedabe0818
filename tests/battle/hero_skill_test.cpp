/*
 * Checks what relics do to the heroes of a party, in a fight, from room to room and in the saved
 * run. A test gives a relic with party->AddHeroSkill, publishes the events that a fight would
 * raise, and reads the outcome from StatusHero. Going through a door is played as
 * HeroSkillManager->Reset followed by Initialize, which builds the handlers anew from the skills
 * that the party holds. The tests on KeptPartyTest open a recorder first, let a frame pass after
 * each change, and then load what was saved.
 */
#include "battle/driver/battle_break.h"
#include "data/run/data_world.h"
#include "engine/core/random.h"
#include "engine/io/preferences.h"
#include "party_test.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

TEST_F(PartyTest, AllKindsOfSkillsButTwoDoSomething) {
  for (auto type : EnumValues<E_HeroSkillType>()) {
    // The check works both ways: a new kind without a handler fails, and so does one of these two
    // once it gets a handler.
    bool isIdle = type == E_HeroSkillType::AttackCountTimeEffect || type == E_HeroSkillType::DotDamageUp;
    EXPECT_EQ(HeroSkillApplyHandler::Generate(Relic({.SkillType = EnumName(type)})) == nullptr, isIdle)
        << EnumName(type);
  }
}

// What a hero holds decides his stats: not the order in which it came, nor a door.
TEST_F(PartyTest, RelicsMakeTheSameHeroInWhateverOrderTheyCome) {
  int id = 0;
  // One word serves as both the id and the type of the row, so the relics below can name it by the
  // same key.
  for (auto* type : {"MaxHp", "AttackStatus", "AttackTag", "AttackRelicCount"})
    rows.Add<StatusSkillMaster>({.id = ++id,
                                 .SkillId = type,
                                 .SkillType = type,
                                 .Apply = "Percent",
                                 .SkillValue = 200,
                                 .SkillValue2 = 900});
  auto& hero = AddHero();
  auto& status = *hero.StatusHero;
  PlayerManager::HeroSkills relics{Relic({.SkillType = "HealObtainCountMaxHpUp", .Param1 = 8, .Param2 = 100}),
                                   Relic({.SkillType = "RelicCountAttackUp", .Param1 = 9, .Param2 = 100})};
  for (auto* key : {"MaxHp", "AttackStatus", "AttackTag", "AttackRelicCount"})
    relics.push_back(Relic({.HeroSkillId = key, .SkillType = "Status", .SkillId = key}));
  // This must come before the sort, while front() is still the relic that counts heals.
  relics.front()->CustomCount = 2;
  auto stats = [&] { return std::array{status.Hp(), status.MaxHp(), status.Atk(), status.AtkTag()}; };
  // Holds the stats of the round before. It is empty in the first round, where value_or compares
  // the stats with themselves; from then on each order must match the last, so all of them match.
  std::optional<decltype(stats())> first;
  // next_permutation stops after the last order, so only a sorted start takes it through all of
  // them: 720 for six relics.
  std::ranges::sort(relics);
  do {
    for (auto& relic : relics) party->AddHeroSkill(relic, true);
    status.SetHp(status.MaxHp());
    auto taken = stats();
    EXPECT_EQ(first.value_or(taken), taken);
    first = taken;
    // Reset takes the skills away and Initialize brings them back, and the maximum health moves
    // with them. The hold goes around both, since stats() compares the current health too.
    status.HoldHp();
    hero.HeroSkillManager->Reset();
    hero.HeroSkillManager->Initialize(party->SelectSkills());
    status.SettleHp();
    EXPECT_EQ(stats(), taken);
    // Each round has to end with a bare hero, or the next order would start from what this one
    // left. He was at full health with the relics and must be so without them.
    for (auto& relic : relics) party->RemoveHeroSkill(relic);
    EXPECT_EQ(status.Hp(), status.MaxHp());
  } while (std::ranges::next_permutation(relics).found);
}

// Handfuls of all kinds of status skills, with some more than once. The numbers leave much to round.
TEST_F(PartyTest, ADoorLeavesAHeroAsHisRelicsMadeHim) {
  PlayerManager::HeroSkills relics;
  int id = 0;
  for (auto type : EnumValues<E_StatusSkillType>())
    for (auto* apply : {"Percent", "Default"}) {
      // Each type comes in two rows, one for each way to apply it, so the key needs both words to
      // stay unique.
      auto key = fmt::format("{} {}", EnumName(type), apply);
      rows.Add<StatusSkillMaster>({.id = ++id,
                                   .SkillId = key,
                                   .SkillType = EnumName(type),
                                   .Apply = apply,
                                   .SkillValue = 115,
                                   .SkillValue2 = 47});
      // Every third relic brings its status skill by way of MaxHpUpWithHeal instead of Status.
      // Types take two ids each, so ids 3 and 6 fall on the Percent row of the second type and the
      // Default row of the third.
      relics.push_back(
          Relic({.HeroSkillId = key, .SkillType = id % 3 ? "Status" : "MaxHpUpWithHeal", .SkillId = key}));
    }
  auto& hero = AddHero();
  auto& status = *hero.StatusHero;
  auto stats = [&] {
    return fmt::format("{}charge {} {} {} tag {}", status.ToString(), status.AtkCharge(),
                       status.ChargeAtkSpeed(), status.ChargeTime(), status.TagCooltime());
  };
  // Taken before the first relic. Every handful must lead back here, so that an error in rounding
  // cannot hide in the next one.
  auto bare = stats();
  // A fixed seed draws the same handfuls in each run, so a failure can be repeated.
  Random::Seed(3);
  for (int handful = 0; handful < 300; ++handful) {
    PlayerManager::HeroSkills taken;
    // The picks at 2 and 5 repeat the first one, so at least three of the eight are the same
    // relic. The other picks are drawn freely and may repeat as well.
    for (int i = 0; i < 8; ++i)
      taken.push_back(i % 3 == 2
                          ? taken[0]
                          : relics[static_cast<size_t>(Random::Range(0, static_cast<int>(relics.size())))]);
    std::string names;
    for (auto& relic : taken) {
      party->AddHeroSkill(relic, true);
      names += std::string(relic->Master->HeroSkillId) + ", ";
    }
    auto made = stats();
    hero.HeroSkillManager->Reset();
    hero.HeroSkillManager->Initialize(party->SelectSkills());
    EXPECT_EQ(stats(), made) << names;
    // The doubles are in the list too, so a relic is taken away as many times as it was given.
    for (auto& relic : taken) party->RemoveHeroSkill(relic);
    EXPECT_EQ(stats(), bare) << names;
  }
}

TEST_F(PartyTest, KillsRaiseTheAttackUpToALimit) {
  auto& hero = AddHero();
  auto& enemy = AddEnemy();
  int attack = hero.StatusHero->Atk();
  // The numbers below rest on this. Param1 and Param2 count in thousandths of the base: 50 gives 5
  // for each kill, and 120 sets the limit at 12.
  ASSERT_EQ(hero.StatusHero->BaseAtk(), 100);
  party->AddHeroSkill(Relic({.SkillType = "EnemyKillAttackUp", .Param1 = 50, .Param2 = 120}), true);
  // These are totals, not steps: the third kill would make 15 and is held at 12, and the fourth
  // adds nothing.
  for (int up : {5, 10, 12, 12}) {
    battle->EnemyManager->OnEnemyDieBefore.Publish(&enemy);
    EXPECT_EQ(hero.StatusHero->Atk(), attack + up);
  }
  // One removal takes back the whole raise that the kills have built up.
  party->RemoveHeroSkill(party->SelectSkills().front());
  EXPECT_EQ(hero.StatusHero->Atk(), attack);
  EXPECT_TRUE(party->SelectSkills().empty());
}

TEST_F(PartyTest, EveryThirdAttackIsMoreCritical) {
  auto& hero = AddHero();
  party->AddHeroSkill(Relic({.SkillType = "AttackCountCriticalUp", .Param1 = 3, .Param2 = 40}), true);
  int critical = hero.StatusHero->Critical();
  for (int attack = 1; attack <= 6; ++attack) {
    // The raise lasts from the start of an attack to its end. Attacks 3 and 6 get the 40, which is
    // added as it stands and not as a share, and the end of each attack brings the old value back.
    hero.OnNormalAttackStart.Publish({});
    EXPECT_EQ(hero.StatusHero->Critical(), critical + (attack % 3 == 0 ? 40 : 0)) << attack;
    hero.OnNormalAttackEnd.Publish({});
    EXPECT_EQ(hero.StatusHero->Critical(), critical);
  }
}

TEST_F(PartyTest, TheFirstDamageEndsTheRaise) {
  auto& hero = AddHero();
  int attack = hero.StatusHero->Atk();
  auto relic = Relic({.SkillType = "AttackUpUntilDamage", .Param1 = 150});
  party->AddHeroSkill(relic, true);
  EXPECT_EQ(hero.StatusHero->Atk(), attack + 15);
  auto damage = std::make_shared<DamageInfo>();
  // The event alone does not end the raise: the damage in it is still zero. The same event with a
  // damage of 1 does.
  hero.OnDamage.Publish(damage);
  EXPECT_EQ(hero.StatusHero->Atk(), attack + 15) << "he was immune";
  damage->Damage = 1;
  hero.OnDamage.Publish(damage);
  EXPECT_EQ(hero.StatusHero->Atk(), attack);
  // The raise is already gone, so removing the relic must not subtract the 15 a second time.
  party->RemoveHeroSkill(relic);
  EXPECT_EQ(hero.StatusHero->Atk(), attack);
}

// Neither the way into a room nor one who is dead already uses up what saves a hero once in a room.
TEST_F(PartyTest, OnlyAHeroWhoIsHurtInTheFightIsSaved) {
  rows.Add<TimeEffectMaster>({.SkillId = "Saved", .SkillType = "Invincibility", .Prob = 1000, .Time = 3});
  auto& hero = AddHero();
  auto& partner = AddHero(PartnerId);
  auto& status = *hero.StatusHero;
  // A third of his health is already below the limit of 500 thousandths when the relic comes, so
  // any change of health could set it off.
  status.SetHp(status.MaxHp() / 3);
  party->AddHeroSkill(Relic({.SkillType = "HpUnderInvincible", .SkillId = "Saved", .Param1 = 500}), true);
  // Health that settles before the game has started must not spend the one rescue of the room.
  battle->IsGameStarted = false;
  status.SettleHp();
  EXPECT_FALSE(hero.IsInvincibility());
  battle->IsGameStarted = true;
  // The partner has to die before the hero is hurt. If his death spent the rescue, the hit on the
  // hero would find none left.
  partner.StatusHero->SetHp(0);
  status.Damaged(1);
  EXPECT_TRUE(hero.IsInvincibility());
}

TEST_F(PartyTest, AWaitingHeroLeavesWhatSavesOnceInARoomToTheOneInPlay) {
  rows.Add<TimeEffectMaster>({.SkillId = "Saved", .SkillType = "Invincibility", .Prob = 1000, .Time = 3});
  auto& hero = AddHero();
  auto& partner = AddHero(PartnerId);
  partner.SetInvisible();
  partner.StatusHero->SetHp(1);
  party->AddHeroSkill(Relic({.SkillType = "HpUnderInvincible", .SkillId = "Saved", .Param1 = 500}), true);
  // His health changes far below the limit, yet he is out of play, so the rescue must stay for the
  // other hero.
  partner.Heal(1, false);
  EXPECT_FALSE(partner.IsInvincibility());
  hero.StatusHero->Damaged(hero.StatusHero->MaxHp() - 1);
  EXPECT_TRUE(hero.IsInvincibility());
  // Runs past the effect's time of 3. The heal then changes the hero's health while he is still
  // below the limit, which would save him again if the rescue were not spent.
  Loop::Run(4);
  hero.Heal(1, false);
  EXPECT_FALSE(hero.IsInvincibility()) << "once only";
}

TEST_F(PartyTest, AHeroHasTheSkillsThatHeStartsWith) {
  rows.Add<HeroSkillMaster>({.id = 1, .HeroSkillId = "Inborn", .SkillType = "MultipleCharge", .MaxLevel = 2});
  rows.Add<RevenantMaster>({.id = 9,
                            .GroupKey = 9,
                            .WeaponType = "Sword",
                            .MaxLevel = 1,
                            .Prefab = "Bea",
                            .TagSkill = "Dash",
                            .HpMin = 100,
                            .AttackSpeedMin = 100,
                            .StartHeroSkill2 = "Inborn"});
  auto& hero = AddHero(9);
  // The party's list is empty, so the skill can only come from the hero's own row. The second
  // round shows that it comes back once and does not pile up: one charge, plus one for level 1, is
  // 2.
  for (int room = 1; room <= 2; ++room) {
    hero.HeroSkillManager->Reset();
    hero.HeroSkillManager->Initialize({});
    EXPECT_EQ(hero.HeroSkillManager->Skills().size(), 1u) << "room " << room;
    EXPECT_EQ(hero.StatusHero->MaxChargeCount, 2);
  }
}

// The same relic again makes the hero's own copy greater; its handler follows in the next room.
TEST_F(PartyTest, TheSameRelicTwiceIsOneOfAHigherLevel) {
  auto& hero = AddHero();
  auto relic = Relic({.SkillType = "MultipleCharge", .MaxLevel = 2});
  // The first call gives the relic, the second raises it to level 2, and the third meets MaxLevel
  // and only leaves a line in the log.
  for (int i = 0; i < 3; ++i) party->AddHeroSkill(relic, true);
  auto& manager = *hero.HeroSkillManager;
  ASSERT_EQ(manager.Skills().size(), 1u);
  EXPECT_EQ(manager.Skills()[0]->Level, 2);
  // The caller's relic must not rise along with the hero's.
  EXPECT_EQ(relic->Level, 1);
  EXPECT_TRUE(Logged("Already max level"));
  // The handler still works from level 1, which gives 2 charges. Built again at level 2, it gives
  // 3.
  EXPECT_EQ(hero.StatusHero->MaxChargeCount, 2);
  manager.Reset();
  manager.Initialize(party->SelectSkills());
  EXPECT_EQ(hero.StatusHero->MaxChargeCount, 3);
}

TEST_F(PartyTest, ARelicBringsItsChainedSkillOnceAndTakesItAlong) {
  // MaxLevel leaves room above 1, so a skill brought twice would show as level 2 and not be
  // stopped by the limit.
  rows.Add<HeroSkillMaster>({.id = 1, .HeroSkillId = "Chained", .SkillType = "ExtraSoul", .MaxLevel = 5});
  auto& hero = AddHero();
  auto& partner = AddHero(PartnerId);
  // Gives 0 for a hero who does not hold the skill.
  auto levelOf = [](GoCharacterHero& holder) {
    for (auto& skill : holder.HeroSkillManager->Skills())
      if (skill->SkillType == E_HeroSkillType::ExtraSoul) return skill->Level;
    return 0;
  };
  auto relic = Relic({.SkillType = "GoldRewardUp", .SkillId2 = "Chained"});
  auto other = Relic({.SkillType = "VIPTicket"});
  party->AddHeroSkill(relic, true);
  party->AddHeroSkill(other, true);
  // Another relic that comes and goes must neither bring the chained skill again nor take it away.
  party->RemoveHeroSkill(other);
  EXPECT_EQ(levelOf(hero), 1);
  EXPECT_EQ(levelOf(partner), 1);
  party->RemoveHeroSkill(relic);
  EXPECT_EQ(levelOf(hero), 0);
}

TEST_F(PartyTest, ARelicForAnotherWeaponLeavesThatOfItsTypeAtWork) {
  auto& hero = AddHero();
  auto used = Relic({.HeroSkillId = "Used", .SkillType = "EnemyKillHeal"});
  auto foreign = Relic({.HeroSkillId = "Foreign", .SkillType = "EnemyKillHeal", .LimitWeaponTypes = "Book"});
  // The higher level would put this relic to work if level alone decided between two of a type.
  foreign->Level = 2;
  party->AddHeroSkill(used, true);
  party->AddHeroSkill(foreign, true);
  auto handler = hero.HeroSkillManager->GetHeroSkillApplyHandlerByType(E_HeroSkillType::EnemyKillHeal);
  ASSERT_TRUE(handler);
  // Compares the object itself, since both relics have the same type and would look alike by that.
  EXPECT_EQ(handler->Data, used);
}

TEST_F(PartyTest, ARelicThatGoesLeavesTheOthersOfItsTypeAsTheyWere) {
  auto& hero = AddHero();
  auto& status = *hero.StatusHero;
  for (auto* type : {"HealItemDropCountUp", "RelicCountAttackSpeedUp"}) {
    auto stays = Relic({.HeroSkillId = type, .SkillType = type, .Param1 = 1, .Param2 = 200});
    // The two relics differ in Param2, so taking back the wrong one's share would show.
    auto goes = Relic({.SkillType = type, .Param1 = 1, .Param2 = 300});
    party->AddHeroSkill(stays, true);
    // The rate is rounded to whole thousandths so that it can be compared exactly. It is read anew
    // for each type, as the relic that stays from the first round is still at work in the second.
    auto before = std::pair(status.AtkSpeed(), std::lround(status.AddHealRate() * 1000));
    party->AddHeroSkill(goes, true);
    party->RemoveHeroSkill(goes);
    EXPECT_EQ(std::pair(status.AtkSpeed(), std::lround(status.AddHealRate() * 1000)), before) << type;
  }
}

TEST_F(PartyTest, WithTwoHeroesAHealOrAPickupCountsOnce) {
  auto& hero = AddHero();
  // The partner hears the same events. Counted for each hero, the first pickup would already make
  // 2.
  AddHero(PartnerId);
  auto counted = Relic({.SkillType = "HealObtainCountAttackSpeedUp", .Param1 = 2, .Param2 = 100});
  party->AddHeroSkill(counted, true);
  party->AddHeroSkill(Relic({.SkillType = "BattleClearHealAll", .Param1 = 100}), true);
  int speed = hero.StatusHero->AtkSpeed();
  // Param1 stops the count at 2, so the third pickup changes neither the count nor the speed. Each
  // count is worth 10.
  for (int count : {1, 2, 2}) {
    battle->FieldDrop->OnGetHeal.Publish(nullptr);
    EXPECT_EQ(counted->CustomCount, count);
    EXPECT_EQ(hero.StatusHero->AtkSpeed(), speed + count * 10);
  }
  hero.StatusHero->SetHp(100);
  battle->OnBattleClear.Publish();
  // 100 thousandths is a tenth of the maximum, given once; a heal from each hero's handler would
  // give two tenths.
  EXPECT_EQ(hero.CurrentHp(), 100 + hero.StatusHero->MaxHp() / 10);
}

// The game may be closed at any time.
class KeptPartyTest : public PartyTest {
 protected:
  // The folder is a member, so it is there before this body runs and the preferences are read
  // again. The row for World 1 goes in before the DataWorld made for it.
  KeptPartyTest() {
    Preferences::Reload();
    SaveDataManager::SetCrypto("AAECAwQFBgcICQoLDA0ODw==", {});
    SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
    rows.Add<WorldMaster>({.World = 1, .WorldType = "Gloomrift"});
    AddHero();
    battle->SceneParam()->DataWorld = std::make_shared<DataWorld>(1);
  }
  // Must be called before the events that a test publishes, so that the recorder is there to hear
  // them.
  void OpenRoom() { Object::Create("Record").Add<BattleBreakEventHandler>().Initialize({}, *battle); }

 private:
  // Each test gets a fixture of its own, and so a folder of its own: no test finds what another
  // has saved.
  TempFolder _folder;
};

// What the door has paid is there, or it would pay again. What enemies and boxes give comes again.
TEST_F(KeptPartyTest, AFightCountsOnceItIsWon) {
  auto& run = *battle->SceneParam();
  party->AddHeroSkill(Relic({.SkillType = "RoomEnterGetCoin", .Param1 = 5}), true);
  OpenRoom();
  battle->OnGameStart.Publish();
  // Setting the revive count makes the recorder save, and the save is there to load after a frame.
  // The array holds revives, soul, kills and the first relic's count, in that order.
  auto whatIsKept = [&] {
    party->SetReviveCount(1);
    Loop::Frame();
    auto kept = BattleBreakUseCase::Load();
    return std::array{kept.ReviveCount, kept.Soul, kept.BattleEventData.EnemyKillCount,
                      kept.SelectSkills.at(0).CustomCount};
  };
  EXPECT_EQ(whatIsKept(), (std::array{1, 5, 0, 0}));
  // Changes the relic in play. The saved one still has 0, so what is kept must be a state of its
  // own and not follow the live relic.
  party->SelectSkills()[0]->CustomCount = 2;
  run.BattleEventCollector->EnemyKillCount = 3;
  battle->AddSoul(70);
  EXPECT_EQ(whatIsKept(), (std::array{1, 5, 0, 0}));
  // Winning is not enough while the reward is unpaid: the kept state is still that of the door.
  battle->IsRoomClear = run.IsClearUnpaid = true;
  EXPECT_EQ(whatIsKept(), (std::array{1, 5, 0, 0}));
  run.IsClearUnpaid = false;
  // Once paid, all the gains of the fight count together: 5 from the door and 70 from the fight
  // make 75.
  EXPECT_EQ(whatIsKept(), (std::array{1, 75, 3, 2}));

  run.IsRoomEntered = true;
  // Its own HeroSkillId makes this a second relic and not a higher level of the first. With the
  // room already entered, starting the game again pays for neither.
  party->AddHeroSkill(Relic({.HeroSkillId = "Again", .SkillType = "RoomEnterGetCoin", .Param1 = 5}), true);
  battle->OnGameStart.Publish();
  EXPECT_EQ(battle->Soul(), 75);
}

TEST_F(KeptPartyTest, AWonRoomCounts) {
  OpenRoom();
  battle->IsRoomClear = true;
  // Takes the subject by reference, so that the step reaches those who have subscribed to it. The
  // frame in between lets the save happen.
  auto keptAfter = [](Subject<>& step) {
    step.Publish();
    Loop::Frame();
    return BattleBreakUseCase::Load();
  };
  // Subscribed after the recorder, yet the 30 must be in the save: the state has to be gathered
  // after all listeners have had their turn.
  battle->OnBattleClear.Subscribe([this] { battle->SceneParam()->BattleEventCollector->BattleTimeSec = 30; });
  EXPECT_EQ(keptAfter(battle->OnBattleClear).BattleEventData.BattleTimeSec, 30);
  party->AddHeroSkill(Relic({.SkillType = "NoDamageRoomEnterTimeEffectHero"}), true);
  EXPECT_EQ(keptAfter(battle->OnNoDamageClear).SelectSkills.at(0).CustomCount2, 1);
  // A clear with damage sets the count back to 0, and that is saved too.
  EXPECT_EQ(keptAfter(battle->OnDamageClear).SelectSkills.at(0).CustomCount2, 0);
  party->SetReviveCount(2);
  // Two changes fall in one frame, and the save must hold the later one: 2 less 1 is 1.
  party->DecrementReviveCount();
  Loop::Frame();
  EXPECT_EQ(BattleBreakUseCase::Load().ReviveCount, 1);
}

TEST_F(PartyTest, ScriptsAreFoundByElementThenByLevel) {
  int id = 10;
  for (auto* key : {"X_Fire", "X_2", "Y_2", "Y_Enhanced"})
    rows.Add<MissileScriptMaster>({.id = ++id, .Key = key});
  struct Case {
    const char* Skill;
    E_ElementType Element;
    int Level;
    bool IsEnhanced;
    const char* Found;
  };
  // Fire finds X_Fire although X_2 fits the level too. Neutral has no row of its own and falls to
  // X_2. Water at level 1 finds neither and keeps the plain id. For Y there is no Fire row, and
  // the enhanced relic takes Y_Enhanced before Y_2.
  for (auto& c :
       {Case{"X", E_ElementType::Fire, 2, false, "X_Fire"},
        Case{"X", E_ElementType::Neutral, 2, false, "X_2"}, Case{"X", E_ElementType::Water, 1, false, "X"},
        Case{"Y", E_ElementType::Fire, 2, true, "Y_Enhanced"}}) {
    auto relic = Relic({.SkillType = "ChargeMissile", .SkillId = c.Skill});
    relic->Level = c.Level;
    relic->IsEnhanced = c.IsEnhanced;
    // The element comes from the caller, while the level and the enhanced mark come from the
    // relic; no hero is needed.
    EXPECT_EQ(HeroSkillApplyHandler::Generate(relic)->GetSkillIdWithLevel(c.Element), c.Found);
  }
}

}  // namespace
}  // namespace Korvane
