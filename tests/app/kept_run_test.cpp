/*
 * Saves a run that was broken off to the device's preferences and expects the same run back. The
 * fixture supplies master rows and signs in with two debug heroes, whose team the tests share. The
 * long test fills a run, saves it, loads it and saves it again, comparing fields and then the JSON
 * of both records. After that it reuses the stored record for entries without a master row,
 * another account and text that can't be read, so its steps depend on their order.
 */
#include "app/workbench/debug_login.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/scene_param.h"
#include "data/run/data_world.h"
#include "engine/io/preferences.h"
#include "framework/data/network/base_request.h"
#include "master/room_masters.h"
#include "master/run_masters.h"
#include "scenes/battle/broken_run.h"
#include "support/battle_test.h"
#include "support/temp_folder.h"
#include "userdata/heroes/user_team_model.h"

namespace Korvane {
namespace {

// An account of two heroes, and a device that keeps records.
class KeptRunTest : public BattleTest {
 protected:
  KeptRunTest() {
    Preferences::Reload();
    SaveDataManager::SetCrypto("AAECAwQFBgcICQoLDA0ODw==", {});
    SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
    rows.Add<WorldMaster>({.World = World, .WorldType = "Gloomrift"});
    rows.Add<StageMaster>({.Id = 1,
                           .StageId = 1,
                           .WorldId = World,
                           .WorldType = "Gloomrift",
                           .RoomId = 7,
                           .Sequence = 1,
                           .RoomType = "Battle"});
    rows.Add<GloomriftRoomMaster>({.Id = 7, .RoomId = 7, .RoomType = "Battle", .ClearCondition = "Default"});
    rows.Add<StageBattleBackgroundMaster>({.Key = "Forest"});
    rows.Add<HeroSkillMaster>({.HeroSkillId = "Purse", .SkillType = "GoldRewardUp", .MaxLevel = 3});
    rows.Add<StagePenaltyMaster>(
        {.id = 1, .Key = "Slow", .PenaltyType = "MoveSpeed", .ParamMin = 100, .ParamMax = 300});
    rows.Add<StageBonusMaster>({.id = 1, .Key = "Lucky", .BonusType = "HeroSkill", .ParamString = "Purse"});
    rows.Add<EquipMaster>({.id = Ring, .Rarity = "SR", .EquipType = "Ring"});
    DebugHero main, partner;
    // Both heroes share one id, so their levels tell them apart: 2 for the main one, while the
    // partner keeps the default, which reads as 1.
    main.HeroId = partner.HeroId = HeroId;
    main.Level = 2;
    main.Equips.resize(3);
    for (size_t i = 0; i < 3; ++i) main.Equips[i].EquipId = i == 0 ? Sword : Ring;
    DummyLoginUseCase::LoginWithDebugDataAsync(main, partner).Get();
    team = UserTeamUseCase().GetModel(WorldType::Gloomrift);
  }
  // The repository is reached through a static instance that outlives the fixture, so this account
  // is cleared for the next test.
  ~KeptRunTest() override { RepositoryMain::Reset(); }

  static constexpr int World = 10011, Ring = 400000;
  TempFolder folder;
  Shared<UserTeamModel> team;
};

TEST_F(KeptRunTest, PresetsBecomeATeamThatWearsItsEquipment) {
  EXPECT_EQ(team->Main()->Level, 2);
  EXPECT_EQ(team->Sub()->Level, 1);
  std::vector<int> worn;
  // A uid of zero is an empty slot and is not looked up. The sword lands in the first slot and the
  // two rings in the fifth and sixth, though the preset listed them one after another.
  for (auto uid : team->Main()->ToEntity().Equips)
    worn.push_back(uid ? RepositoryMain::Instance().Equip.Get(uid)->EquipId : 0);
  EXPECT_THAT(worn, testing::ElementsAre(Sword, 0, 0, 0, Ring, Ring, 0));
}

TEST_F(KeptRunTest, ComesBackAsItWasBrokenOff) {
  // Nothing has been saved yet, and that gives null and not an error.
  EXPECT_EQ(BattleBreakUseCase::LoadSceneParamAsync().Get(), nullptr);
  SceneParam run;
  run.EnterWorldAsync(World).Get();
  run.DataWorld->CurrentMap->CurrentRoom->Complete();
  run.DataHero = team->Main()->DataCharacter;
  run.DataHeroSub = team->Sub()->DataCharacter;
  // The two heroes get different values, so a mix-up between main and partner would show.
  run.DataHero->SetRemainHpForNextStage(123);
  run.DataHeroSub->SetRemainHpForNextStage(456);
  run.SelectedHeroSkills = {std::make_shared<DataHeroSkill>("Purse")};
  run.SelectedHeroSkills[0]->Level = 2;
  run.RoomStartPosition = E_RoomStartPosition::Left;
  run.PickItems = {{.ItemId = 9}};
  run.Soul = 135;
  run.Point = 70;
  run.SubTagCooltime = 4.5f;
  // These counters have no check of their own below; what the record holds of them is compared
  // through the JSON of the two saves.
  run.ContinueCount = run.RelicShopRefreshCount = run.RelicShopCount = 1;
  run.IsClearUncounted = true;
  for (auto& hero : {run.DataHero, run.DataHeroSub}) hero->ReviveCount = hero->AutoTagCount = 1;
  run.SelectedHeroSkills[0]->CustomCount = run.SelectedHeroSkills[0]->CustomCount2 = 3;
  auto penalty = std::make_shared<DataStagePenalty>(StagePenaltyMaster::Get(1));
  penalty->SetReleaseRoomCount(2, E_StageEventType::DeathCall);
  run.DataWorld->AddStagePenalty(penalty);
  run.DataWorld->AddStageBonus(std::make_shared<DataStageBonus>(StageBonusMaster::Get(1)));
  run.BattleEventCollector->HitPenaltyPoint = 40;
  run.BattleLog->Log(BattleLogManager::BattleLogType::RandomBox, "Heal", 10, 0);
  BattleBreakSaveData record;
  BattleBreakUseCase::Save(record, run, false);
  // Taken before the record is changed below, since the second save is compared with it.
  auto kept = ToJson(record);

  // The stored text is copied while the hero still has 123 HP, then overwritten by a record with
  // 0. SaveForRevive puts the copy back, which is why the load below finds 123.
  auto beforeTheFall = Preferences::GetString(BattleBreakSaveData::SaveKey());
  record.HeroMain.RemainHp = 0;
  record.Save();
  BattleBreakUseCase::SaveForRevive(beforeTheFall);

  auto again = BattleBreakUseCase::LoadSceneParamAsync().Get();
  ASSERT_TRUE(again);
  EXPECT_EQ(again->DataWorld->WorldId, World);
  EXPECT_TRUE(again->DataWorld->CurrentMap->CurrentRoom->IsComplete);
  EXPECT_EQ(std::pair(again->DataHero->RemainHp, again->DataHeroSub->RemainHp), std::pair(123, 456));
  EXPECT_EQ(std::pair(again->Soul, again->Point), std::pair(135, 70));
  EXPECT_EQ(again->SubTagCooltime, 4.5f);
  EXPECT_EQ(again->SelectedHeroSkills.at(0)->Level, 2);
  EXPECT_EQ(again->RoomStartPosition, E_RoomStartPosition::Left);
  EXPECT_EQ(again->PickItems.at(0).ItemId, 9);
  EXPECT_EQ(again->BattleEventCollector->HitPenaltyPoint, 40);
  EXPECT_EQ(again->BattleLog->ToCsv(), run.BattleLog->ToCsv());

  // Saving the loaded run again shows up whatever loading dropped or changed. A field that Save
  // itself leaves out would be missing from both sides, so a new one also needs its own check
  // above.
  BattleBreakSaveData recordAgain;
  BattleBreakUseCase::Save(recordAgain, *again, false);
  EXPECT_EQ(ToJson(recordAgain), kept);

  // The unknown skill goes in front of the good one, so loading must skip it and read on: two
  // entries go in and one comes out. The unknown ids in the pick lists leave those lists empty.
  recordAgain.SelectSkills.insert(recordAgain.SelectSkills.begin(), {.Key = "Withdrawn"});
  recordAgain.Pick.SkillIds = {999};
  recordAgain.Pick.Penalties = {{.MasterId = 999}};
  recordAgain.WorldData.Penalties.push_back({.MasterId = 999});
  recordAgain.WorldData.Bonuses.push_back({.MasterId = 999});
  recordAgain.Save();
  again = BattleBreakUseCase::LoadSceneParamAsync().Get();
  ASSERT_TRUE(again) << "what an update has taken out costs no more than itself";
  EXPECT_EQ(again->SelectedHeroSkills.size(), 1u);
  EXPECT_TRUE(again->Pick.SkillIds.empty() && again->Pick.Penalties.empty());

  // Another Uuid stands for another account on the same device: it can't load the run, isn't
  // offered it, and its Delete leaves the record in place. The Uuid must be put back afterwards,
  // or the steps below would act for the wrong account.
  ++BaseRequest::GetCommonRequest().Uuid;
  EXPECT_EQ(BattleBreakUseCase::LoadSceneParamAsync().Get(), nullptr) << "another account's";
  EXPECT_FALSE(BrokenRun::OfferAsync().Get());
  BattleBreakUseCase::Delete();  // as any battle does
  EXPECT_TRUE(BattleBreakUseCase::IsExistSaveData()) << "who signs in on the same device leaves it alone";
  --BaseRequest::GetCommonRequest().Uuid;

  // Text that can't be read gives null and a line in the log without throwing, and the owner can
  // still delete it.
  BattleBreakUseCase::SaveForRevive("torn");
  EXPECT_EQ(BattleBreakUseCase::LoadSceneParamAsync().Get(), nullptr);
  EXPECT_TRUE(Logged("can't be had"));
  BattleBreakUseCase::Delete();
  EXPECT_FALSE(BattleBreakUseCase::IsExistSaveData());
}

}  // namespace
}  // namespace Korvane
