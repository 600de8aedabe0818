#include "battle/characters/go_character_hero.h"
#include "battle/driver/auto_battle_manager.h"
#include "battle/hud/battle_level_up_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/gauge_bar_enemy.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/hud/stage_info_views.h"
#include "battle/party/player_manager.h"
#include "battle/popups/popup_battle_continue.h"
#include "battle/popups/popup_relic_shop.h"
#include "battle/popups/room_popups.h"
#include "battle/stage/stage_manager.h"
#include "data/run/data_world.h"
#include "data/skills/data_time_effect.h"
#include "engine/draw/camera.h"
#include "engine/io/files.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/input/input_block_controller.h"
#include "master/config_masters.h"
#include "support/battle_test.h"
#include "support/temp_folder.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// The interface of a battle as players see it, in a world of seven rooms.
class HudTest : public BattleTest {
 protected:
  TempFolder _files{"sandbox/content"};

  HudTest() {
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
    rows.Add<GlobalConfigMaster>(
        {.Key = "SkillPriceByGrade", .ValueString = R"([{"Grade":"1","Price":100}])"});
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
  // The controlled hero.
  void AddHero() {
    auto created = battle->PlayerManager->CreateHeroAsync(HeroData(), {0, 0, 0});
    while (!created.Done()) Loop::Frame();
    created.Get();
  }
  template <class T>
  T& MakePopup() {
    return *Instantiate(*LoadTemplate("Prefabs/UI/Popup/" + std::string(T::Class().name)), ui->CanvasRoot())
                .template Get<T>();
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
  EXPECT_TRUE(row.Host().Find("buff")->ActiveSelf()) << "the one that waited takes the free place";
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

// ── Popups ──

TEST_F(HudTest, TheRelicShopKeepsTheNewestChoices) {
  AddHero();
  for (int i = 1; i <= 3; ++i)
    rows.Add<HeroSkillMaster>({.id = i,
                               .HeroSkillId = fmt::format("Relic{}", i),
                               .Grade = 1,
                               .SkillType = "Missile",
                               .MaxLevel = 3});
  auto room = std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 0);
  auto board = std::make_shared<SelectSkillBoardPacket>(
      SelectSkillBoardPacket{.UniqueKey = 5, .PickCount = 2, .SelectableSkillIds = {3, 1, 2}});
  auto& shop = MakePopup<PopupRelicShop>();
  auto filled = shop.InitializeAsync(room, board);
  Loop::Run(0.1);
  filled.Get();
  auto answer = shop.ShowAsync();
  Loop::Run(3);
  for (int card : {0, 1, 1, 1, 2}) shop.SelectShopViewItemAtIndex(card);  // the second is taken back once
  EXPECT_FALSE(shop.GetRelicShopViewItem(0)->IsSelected());
  shop._obtainButton->Button()->Click();
  Loop::Run(0.1);
  ASSERT_TRUE(answer.Done());
  auto choice = answer.Get();
  EXPECT_EQ(choice.BoardKey, 5);
  ASSERT_EQ(choice.Items.size(), 2u);
  EXPECT_EQ(choice.Items[0].HeroSkill->Master->id, 1);
  EXPECT_EQ(choice.Items[1].HeroSkill->Master->id, 2);
}

TEST_F(HudTest, TheOfferToGoOnRunsOut) {
  rows.Add<GlobalConfigMaster>({.Key = "ContinueTime", .ValueInt = 3});
  auto& popup = MakePopup<PopupBattleContinue>();
  std::vector<E_PayType> chosen;
  popup.OnContinue.Subscribe([&](E_PayType type) { chosen.push_back(type); });
  auto shown = popup.ShowAsync(std::make_shared<UserDataModel>(UserDataEntity{}), true, 1);
  Loop::Run(1.1);
  EXPECT_EQ(popup._countdown->text, "2");
  popup._gemButton->Button()->Click();
  Loop::Run(5);
  EXPECT_EQ(popup._countdown->text, "2");
  EXPECT_THAT(chosen, ElementsAre(E_PayType::Gem));
  popup.UpdateCountDown();  // the payment has failed
  Loop::Run(0.9);
  EXPECT_EQ(popup._countdown->text, "1");
  EXPECT_FALSE(shown.Done());
  Loop::Run(0.3);
  EXPECT_TRUE(shown.Done());
}

TEST_F(HudTest, ClosingTheRetryOfferStartsNothing) {
  auto ask = [&](auto answer) {
    auto& popup = MakePopup<PopupGloomriftRetry>();
    auto shown = popup.ShowAsync(WorldMaster::Get(1));
    answer(popup);
    Loop::Run(0.1);
    return shown.Get();
  };
  EXPECT_EQ(ask([](auto& popup) { popup._yes->Click(); }), NextRun::Answer::Practice);
  EXPECT_EQ(ask([](auto& popup) { popup._no->Button()->Click(); }), NextRun::Answer::Run);
  EXPECT_EQ(ask([](auto& popup) { popup.ForceClose(); }), NextRun::Answer::No);
}

}  // namespace
}  // namespace Korvane
