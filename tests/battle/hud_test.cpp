#include "battle/characters/go_character_hero.h"
#include "battle/driver/auto_battle_manager.h"
#include "battle/hud/battle_level_up_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/gauge_bar_enemy.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/hud/stage_info_views.h"
#include "battle/party/player_manager.h"
#include "battle/popups/popup_relic_shop.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_world.h"
#include "data/skills/data_time_effect.h"
#include "engine/draw/camera.h"
#include "engine/io/files.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/input/input_block_controller.h"
#include "master/config_masters.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// The interface of a battle as players see it, in a world of seven rooms.
class HudTest : public BattleTest {
 protected:
  HudTest() {
    Files::SetFolders("unused", "sandbox/content");
    AssetServices::Loader = std::make_shared<MultiAssetLoader>(std::vector<std::shared_ptr<IAssetLoader>>{
        std::make_shared<ResourcesAssetLoader>(), std::make_shared<ResourcesAssetLoader>(assets)});
    rows.Add<WorldMaster>({.World = 1, .WorldType = "Gloomrift", .BackgroundKey = "Forest", .identifier = 7});
    rows.Add<StageBattleBackgroundMaster>({.Key = "Forest", .AssetName = "Forest"});
    for (int room = 1; room <= 7; ++room) {
      auto type = room == 7 ? "Boss" : "Battle";
      rows.Add<StageMaster>({.Id = room,
                             .StageId = 1,
                             .WorldId = 1,
                             .WorldType = "Gloomrift",
                             .RoomId = 100 + room,
                             .Sequence = room,
                             .RoomType = type});
      rows.Add<GloomriftRoomMaster>(
          {.Id = 100 + room, .RoomId = 100 + room, .RoomType = type, .ClearCondition = "Default"});
    }
    rows.Add<SoulLevelMaster>({.Level = 1, .GainExp = 10});
    rows.Add<SoulLevelMaster>({.Level = 2, .GainExp = 20});
    rows.Add<SoulLevelMaster>({.Level = 3, .GainExp = 30});
    battle->DataWorld = std::make_shared<DataWorld>(1);
    battle->DataWorld->InitializeAsync().Get();
    battle->DataMap = battle->DataWorld->CurrentMap;
    SetRun(std::make_shared<SceneParam>());
    battle->AutoBattleMgr = std::make_shared<AutoBattleManager>();
    battle->PlayerManager = std::make_shared<Korvane::PlayerManager>(
        nullptr, std::vector<std::shared_ptr<DataHeroSkill>>(), nullptr);
    battle->Util = std::make_shared<BattleUtil>(&Object::Create("View").Add<Camera>(), nullptr);
    ui = Instantiate(*LoadTemplate("Prefabs/UI/BattleUI")).Get<BattleUI>();
    battle->UI = ui;
  }
  ~HudTest() override {
    battle->PlayerManager = nullptr;
    Scenes::Clear();
  }
  void Open() {
    auto opened = ui->InitializeAsync(*battle);
    Loop::Run(0.1);
    opened.Get();
  }

  std::vector<std::string> ShownRooms() {
    std::vector<std::string> shown;
    for (auto* item : ui->Host().GetAllInChildren<StageProcessViewItem>())
      shown.push_back(item->_index->text + (item->_current->ActiveSelf() ? "*" : ""));
    return shown;
  }

  Ptr<BattleUI> ui;
};

TEST_F(HudTest, TheStripShowsTheRoomsAroundThePlayers) {
  auto& strip = *ui->_stageProcessView;
  auto shown = [&](int current) {
    battle->DataMap->CurrentRoom = battle->DataMap->Rooms()[static_cast<size_t>(current)];
    strip.Initialize(*battle->DataWorld, RoomWay(*battle->DataMap));
    return ShownRooms();
  };
  EXPECT_THAT(shown(0), ElementsAre("1*", "2", "3", "4", "5"));
  EXPECT_THAT(shown(2), ElementsAre("2", "3*", "4", "5", "6"));
  EXPECT_THAT(shown(5), ElementsAre("3", "4", "5", "6*", "7"));
  EXPECT_EQ(strip._room->text, "6/7");
  // The server's rooms count where it has laid them out.
  strip.Initialize(*battle->DataWorld,
                   RoomWay(*battle->DataMap, {{1, 5, RoomType::Battle}, {1, 6, RoomType::Boss}}));
  EXPECT_THAT(ShownRooms(), ElementsAre("1", "2*"));
}

TEST_F(HudTest, BarsAreUsedAgainWithoutTracesOfTheirLastOwner) {
  Open();
  auto &first = AddEnemy(), &second = AddEnemy();
  auto* bar = static_cast<GaugeBarEnemy*>(ui->SpawnEnemyHp(first));
  TimeEffectMaster burn{
      .SkillId = "Burn", .SkillType = "Dot", .Time = 5, .Icon = "Burn", .IconType = "DeBuff"};
  rows.Add<TimeEffectMaster>(burn);
  bar->SetBuff(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Burn"), 1));
  EXPECT_NE(bar->Host().Find("debuff"), nullptr);
  ui->ReturnHpBar(*bar);
  EXPECT_EQ(ui->SpawnEnemyHp(second), bar);
  EXPECT_EQ(bar->Host().Find("debuff"), nullptr);
  // Bosses share theirs.
  EXPECT_EQ(ui->SpawnBossHp(first), ui->SpawnBossHp(second));
}

TEST_F(HudTest, NumbersComeAndGo) {
  Open();
  auto& number = ui->DamageTextManager->Spawn(E_DamageTextType::Critical, {0, 0, 0}, "120");
  number.SetElement(E_ElementType::Fire, true);
  EXPECT_EQ(number._text->style, "DmgCriticalFire");
  EXPECT_NE(&ui->DamageTextManager->Spawn(E_DamageTextType::Critical, {0, 0, 0}, "7"), &number);
  Loop::Run(1.5);
  EXPECT_FALSE(number.Host().ActiveSelf());
  auto& next = ui->DamageTextManager->Spawn(E_DamageTextType::Critical, {0, 0, 0}, "8");
  EXPECT_TRUE(next.Host().ActiveInTree());
  EXPECT_EQ(ui->_damageRoot->ChildCount(), 2);
}

TEST_F(HudTest, OnlySoManyIconsAreShown) {
  rows.Add<GlobalConfigMaster>({.Key = "DisplayCharacterBuff", .ValueInt = 2});
  Open();
  auto& row = *ui->BuffIconView();
  auto add = [&](const char* effect, const char* kind, float seconds) {
    row.SetIconAsync("Icon", kind, effect, seconds, true).Forget();
    Loop::Frame();
  };
  add("Slow", "debuff", 3);
  add("Fast", "Buff", 1);
  EXPECT_LT(row.Host().Find("buff")->SiblingIndex(), row.Host().Find("debuff")->SiblingIndex());
  EXPECT_FALSE(row._plus->ActiveSelf());
  add("Strong", "buff", 9);
  EXPECT_TRUE(row._plus->ActiveSelf());
  Loop::Run(1.2);
  EXPECT_FALSE(row._plus->ActiveSelf());
}

TEST_F(HudTest, SoulLevelsAreShownOneAfterTheOther) {
  Open();
  ui->InitializeLevelUpView(*battle);
  auto& view = *ui->_levelUpView;
  EXPECT_EQ(view._levelNumber->text, "1");
  ui->ShowExpProgress(0.5f, 1);
  ui->ShowExpProgress(0.8f, 0);
  ui->ShowLevelUpViewAsync().Forget();
  auto hidden = ui->HideLevelUpViewAsync();
  Loop::Run(1.6);  // up, a pause, and half up again
  EXPECT_EQ(view._levelNumber->text, "2");
  EXPECT_FALSE(hidden.Done());
  Loop::Run(0.6);
  EXPECT_TRUE(hidden.Done());
  EXPECT_FLOAT_EQ(view._expSlider->Value(), 0.8f);
  EXPECT_FALSE(view.Host().ActiveSelf());
}

TEST_F(HudTest, KnowsTheSoulLevels) {
  EXPECT_EQ(battle->GetSoulLevel(9), 1);
  EXPECT_EQ(battle->GetSoulLevel(10), 2);
  EXPECT_EQ(battle->GetSoulLevel(500), 3);
  EXPECT_FLOAT_EQ(battle->GetCurrentExpRate(15), 0.25f);
  EXPECT_FLOAT_EQ(battle->GetCurrentExpRate(30), 0);
}

TEST_F(HudTest, StartSequencesFreeTheInput) {
  Open();
  auto block = InputBlockController::BlockWithUsing();
  auto started = ui->ProcessStartSequenceAsync(5);
  Loop::Run(4.2);
  EXPECT_TRUE(InputBlockController::IsBlocking());
  Loop::Run(0.2);
  EXPECT_TRUE(started.Done());
  EXPECT_FALSE(InputBlockController::IsBlocking());
}

}  // namespace
}  // namespace Korvane
