/*
 * Builds a small battle with its interface and checks what a player reads from it: labels,
 * sliders, icons and whether a panel is shown. The fixture lays out the master rows, the world,
 * the party and the interface by hand; Open then runs the interface's own set-up, which tests of a
 * single view can do without. A test changes the battle or a hero, lets the loop run for a
 * measured time and reads the widgets. Rows have to be in the tables before the data that looks
 * them up is created. RelicOfferTest adds popups, a stage and a relic room whose shop is already
 * prepared.
 */
#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/run_calls.h"
#include "battle/hud/battle_level_up_view.h"
#include "battle/hud/battle_select_room_view.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/floating_element.h"
#include "battle/hud/gauge_bar_enemy.h"
#include "battle/hud/hero_gauge_bars.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/hud/ingame_value.h"
#include "battle/hud/instant_dialogue_view.h"
#include "battle/hud/relic_lists.h"
#include "battle/hud/stage_event_info_view.h"
#include "battle/hud/stage_info_views.h"
#include "battle/hud/start_banners.h"
#include "battle/input/keyboard_controller.h"
#include "battle/party/player_manager.h"
#include "battle/popups/popup_battle_continue.h"
#include "battle/popups/popup_battle_result.h"
#include "battle/popups/popup_pause.h"
#include "battle/popups/popup_relic_shop.h"
#include "battle/popups/room_popups.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/stage/stage_initializer_relic.h"
#include "battle/stage/stage_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/localization/localize.h"
#include "common/presenter/scopes.h"
#include "core/app.h"
#include "data/run/data_stage_room_event.h"
#include "data/run/data_world.h"
#include "data/skills/data_time_effect.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/figures/skeleton_graphic.h"
#include "engine/input/input.h"
#include "engine/io/files.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/server_time.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_system.h"
#include "master/config_masters.h"
#include "stick.h"
#include "support/battle_test.h"
#include "support/game_server_stub.h"
#include "support/sound_library.h"
#include "support/temp_folder.h"
#include "ui/text/typewrite_text.h"
#include "userdata/account/user_data_model.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/seasons/user_durirude_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// The interface of a battle as players see it, in a world of seven rooms.
class HudTest : public BattleTest {
 protected:
  TempFolder _files{"sandbox/content"};

  // Order matters here: the loader comes before the templates, the rows before the world that is
  // built from them, and the world is initialized before its current map is taken. The interface
  // is instantiated at the end but not initialized, which is left to Open.
  HudTest() {
    // The second loader looks into the test's own assets, so a test can add templates beside the
    // ones that are loaded by default.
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
    // The experience each level takes. Level 2 is reached at 10 points and level 3, the highest,
    // at 10 + 20 = 30.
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
    battle->PlayerManager =
        std::make_shared<Korvane::PlayerManager>(nullptr, std::vector<Shared<DataHeroSkill>>(), nullptr);
    battle->Util = std::make_shared<BattleUtil>(&Object::Create("View").Add<Camera>(), nullptr);
    ui = Instantiate(*LoadTemplate("Prefabs/UI/BattleUI")).Get<BattleUI>();
    battle->UI = ui;
  }
  // The account repository is shared by the whole process, and tests write into it, so it is
  // reset. The party is let go before the scenes with its objects are cleared.
  ~HudTest() override {
    RepositoryMain::Reset();
    battle->PlayerManager = nullptr;
    Scenes::Clear();
  }
  // The controlled hero.
  void AddHero() {
    // Creating a hero takes frames, so the loop runs until it is done. Called a second time, it
    // adds the partner that PlayerManager hands out as SubHero.
    auto created = battle->PlayerManager->CreateHeroAsync(HeroData(), {0, 0, 0});
    while (!created.Done()) Loop::Frame();
    created.Get();
  }
  // The template is found by the name of the class, so the two must agree. It is placed under the
  // canvas of the interface, as a popup in play would be.
  template <class T>
  T& MakePopup() {
    return *Instantiate(*LoadTemplate("Prefabs/UI/Popup/" + std::string(T::Class().name)), ui->CanvasRoot())
                .template Get<T>();
  }
  // With the plain layout of its class.
  template <class T>
  T& MakeView() {
    return *Instantiate(*LoadTemplate(std::string(T::Class().name)), ui->CanvasRoot()).template Get<T>();
  }
  // The row is added before the data is made, because DataHeroSkill is given just the key. The id
  // is what the boards list in SelectableSkillIds; grade 1 costs 100 by the price table above.
  Shared<DataHeroSkill> MakeRelic(int id, int grade) {
    auto key = fmt::format("Relic{}", id);
    rows.Add<HeroSkillMaster>(
        {.id = id, .HeroSkillId = key, .Grade = grade, .SkillType = "Missile", .MaxLevel = 3});
    return std::make_shared<DataHeroSkill>(key);
  }
  // The set-up has to be finished within 0.1 s, since its result is taken right after.
  void Open() {
    auto opened = ui->InitializeAsync(*battle);
    Loop::Run(0.1);
    opened.Get();
  }

  // Lists each item by its number, with a star on the room the players are in. Items that the
  // strip has put away are missing, so a way of two rooms gives two entries.
  std::vector<std::string> ShownRooms() {
    std::vector<std::string> shown;
    for (auto* item : ui->Host().GetAllInChildren<StageProcessViewItem>())
      shown.push_back(item->_index->text + (item->_current->ActiveSelf() ? "*" : ""));
    return shown;
  }

  Ptr<BattleUI> ui;
};

// Five items cover seven rooms. The strip begins one room before the current one but stays within
// the way: in room 3 it begins at 2, while in room 6 it would begin at 5 and is held at 3, so that
// it still ends with room 7.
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
  // Room 6 is still the current one from the call before. On the server's way of two rooms it is
  // the second, hence the star on 2.
  EXPECT_THAT(ShownRooms(), ElementsAre("1", "2*"));
  strip._viewItems[0] = nullptr;  // which the layout has left out
  // The other items keep their places and numbers; nothing moves up, and the star is gone with the
  // item that would have carried it.
  EXPECT_THAT(shown(0), ElementsAre("2", "3", "4", "5"));
}

// A returned bar is handed to the next enemy, which is why it is compared by address. The icon's
// object bears its type in small letters, so DeBuff is looked up as debuff.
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

// The fall to a new value takes time and its task ends with it, whereas SetHp takes effect at
// once. The second half checks that a bar on which the animation of its death was played can be
// used again.
TEST_F(HudTest, ABarFallsDiesAndIsRewound) {
  Open();
  auto& bar = *ui->SpawnEnemyHp(AddEnemy())->HpGaugeBar();
  bar.SetHp(0.8f);
  EXPECT_FLOAT_EQ(bar._hitGauge->Value(), 0.8f);
  auto fallen = bar.UpdateGaugeAsync(0.25f);
  EXPECT_FALSE(fallen.Done());
  Loop::Run(2);
  EXPECT_TRUE(fallen.Done());
  EXPECT_FLOAT_EQ(bar._gauge->Value(), 0.25f);

  auto clip = std::make_shared<Clip>();
  clip->Tracks["position.y"] = Curve::Linear(0, 0, 1, 30);
  clip->Finish();
  auto& shard = Object::Create("Shard", &bar.Host());
  bar._animation = shard.Add<AnimationClipPlayer>();
  // The clip moves a part of the bar, so that Reset can be seen to put back what the animation has
  // moved: y goes to 30 and must be 0 again.
  bar._animation->_animationClip = clip;
  bar.Reset();
  bar.DieAsync().Forget();
  Loop::Run(0.3);
  EXPECT_EQ(shard.LocalPosition().y, 30);
  bar.Reset();
  Loop::Run(0.1);
  EXPECT_EQ(shard.LocalPosition().y, 0);
}

TEST_F(HudTest, ABossesBarBeginsWithItsHitPoints) {
  Open();
  auto row = EnemyRow("Ogre");
  row.Grade = "Boss";
  rows.Add<EnemyMaster>(row);
  AddEnemy("Ogre");
  // The bar is looked for among sleeping objects too. Nobody asked for it here: adding an enemy of
  // grade Boss brings it, and its text must be the enemy's hit points and not what the layout
  // holds.
  auto* bar = ui->_enemyBossGaugeRoot->GetInChildren<GaugeBarBoss>(true);
  ASSERT_NE(bar, nullptr);
  EXPECT_EQ(bar->HpGaugeBar()->_text->text, "1000");
}

TEST_F(HudTest, TheBossesBarNamesOneWhoIsLeftOrHasJustCome) {
  Open();
  // The name serves as the row's id and as its name key, so each boss can be told from the others
  // by the text on the bar.
  auto add = [&](const char* name) -> GoCharacterEnemy& {
    auto row = EnemyRow(name);
    row.Grade = "Boss";
    row.NameKey = name;
    rows.Add<EnemyMaster>(row);
    return AddEnemy(name);
  };
  auto &first = add("Ogre"), &second = add("Troll");
  auto& bar = *ui->_enemyBossGaugeRoot->GetInChildren<GaugeBarBoss>(true);
  auto before = bar._name->text;
  first.Status()->InstantKill();
  Loop::Run(0.5);
  EXPECT_NE(bar._name->text, before);
  EXPECT_EQ(bar._name->text, second.Data->Name());
  // The place is kept for comparison, because a bar that is faded out and used again must not end
  // up elsewhere.
  auto place = bar.Host().Position();
  auto* last = &second;
  // In each round the one boss that is left dies and another comes: Giant 0.1 s later, while the
  // bar still fades, and Witch a full second later, when it has gone. Both must find the bar awake
  // and under their own name.
  for (double seconds : {0.1, 1.0}) {  // while the bar fades, and when it is used again
    last->Status()->InstantKill();
    Loop::Run(seconds);
    last = &add(seconds < 1 ? "Giant" : "Witch");
    Loop::Run(0.5);
    EXPECT_EQ(bar._name->text, last->Data->Name());
    EXPECT_TRUE(bar.Host().ActiveInTree());
    EXPECT_EQ(bar.Host().Position(), place);
  }
}

// Bosses share one bar, so the state of one shield must not hide that the other broke. The row
// Stun1s has to be there, as the broken shield is to leave its owner without control.
TEST_F(HudTest, AShieldBreaksWhileThatOfAnotherBossIsWhole) {
  rows.Add<TimeEffectMaster>(
      {.SkillId = "Stun1s", .SkillType = "Stun", .Prob = 1000, .ProbForBoss = 1000, .Time = 1});
  Open();
  auto row = EnemyRow("Ogre");
  row.Grade = "Boss";
  rows.Add<EnemyMaster>(row);
  auto &first = AddEnemy("Ogre"), &second = AddEnemy("Ogre");
  for (auto* boss : {&first, &second}) boss->CreateShieldAsync(100, 0, 10).Forget();
  Loop::Run(0.5);
  // The damage equals the whole shield of 100, so it breaks in one blow while the second boss's is
  // untouched.
  first.ShieldHp->Damaged(100);
  Loop::Run(0.5);
  EXPECT_TRUE(first.IsCantControlState());
}

TEST_F(HudTest, ACutInOfAHeroWithoutAnEffectShowsThatOfItsElement) {
  Open();
  auto cutIn = Object::CreateAsleep("CutIn");
  auto clip = std::make_shared<Clip>();
  // Both events fall at 0.2 s, and the test looks at 0.3 s, after they have fired. The sound is
  // given 9 s so that it is still playing then.
  clip->Events = {{.Function = "OnAnimationEffectEvent", .Time = 0.2f},
                  {.Function = "OnAnimationPlaySEEvent", .Time = 0.2f, .Text = "CutInSwish"}};
  clip->Finish();
  cutIn->Add<AnimationClipPlayer>()._animationClip = clip;
  Object::Create("Figure", &*cutIn).Add<SkeletonGraphic>();
  assets.Add("Effect/Common/Cutin/Spine_Main_", std::make_shared<Template>(cutIn));
  // Each effect gets a child named after its kind, by which the test can tell which of the two was
  // put into the cut-in.
  for (std::string kind : {"Fire", "Default"}) {
    auto effect = Object::CreateAsleep("Effect");
    Object::Create("Of" + kind, &*effect);
    assets.Add("Effect/Common/Cutin/Cutin_" + kind + "_effect", std::make_shared<Template>(effect));
  }
  // From here on nothing but the templates added above can be found, so there is no effect made
  // for this very hero and the choice falls to the ones by element.
  AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(assets);
  auto sounds = std::make_shared<SoundLibrary>();
  sounds->lengths["Sound/Se/CutInSwish"] = 9;
  SoundManager::Instance().Initialize(sounds);

  ui->ShowCutIn(HeroData()).Forget();
  Loop::Run(0.3);
  EXPECT_TRUE(ui->_cutinSpineEffectRoot->Find("OfFire"));
  EXPECT_FALSE(ui->_cutinSpineEffectRoot->Find("OfDefault"));
  EXPECT_TRUE(SoundManager::Instance().IsSePlaying("CutInSwish"));
}

TEST_F(HudTest, ACutInIsShownAlsoWithoutACaption) {
  Open();
  // Stands for a layout without a caption. The figure must still come, and it must be cleared away
  // after 2.5 s, so the missing part may not break off the sequence at either end.
  ui->_captionRoot = nullptr;
  ui->ShowCutIn(HeroData()).Forget();
  Loop::Run(0.5);
  EXPECT_TRUE(ui->_cutinSpineEffectRoot->GetInChildren<SkeletonGraphic>());
  Loop::Run(2);
  EXPECT_FALSE(ui->_cutinSpineEffectRoot->GetInChildren<SkeletonGraphic>());
}

// At 5 the slider still shows some of the wait; at 100 the wait is over and the slider is empty.
// The first 100 arrives while the button is locked.
TEST_F(HudTest, AnUnlockedTagButtonForgetsTheWaitFromBeforeTheLock) {
  Open();
  AddHero();
  Ptr<GoCharacterHero> hero = battle->PlayerManager->ControlHero();
  auto& tags = *ui->TagButtonView();
  tags.InitializeAsync(hero, nullptr).Forget();
  auto& button = *tags.CurrentButton();
  hero->StatusHero->SetTagCooltime(5);
  EXPECT_GT(button._cooltimeSlider->value, 0);
  tags.Lock();
  hero->StatusHero->SetTagCooltime(100);
  tags.Unlock();
  hero->StatusHero->SetTagCooltime(100);
  EXPECT_EQ(button._cooltimeSlider->value, 0);
  // The effect stays off too: the wait that stood at 5 was forgotten with the lock, so this 100
  // doesn't count as its end.
  EXPECT_FALSE(button._cooltimeEffect->ActiveSelf());
}

// With two steps, 90 frames make one and a half: the first bar is full after 60 and the second is
// half full after the other 30. UpdateCharge is called in each frame by the test itself, since
// there is no stick here.
TEST_F(HudTest, EveryStepOfAChargeFillsWhileTheHeroWalks) {
  Open();
  AddHero();
  auto& hero = *battle->PlayerManager->ControlHero();
  hero.StatusHero->MaxChargeCount = 2;
  auto& bar = *ui->_ememyGaugeRoot->GetInChildren<ChargeSkillBar>(true);
  for (int frame = 0; frame < 90; ++frame) {
    Loop::Frame();
    hero.UpdateCharge(true);  // as the stick does in each frame
  }
  EXPECT_EQ(bar._barStep1->fillAmount, 1);
  EXPECT_NEAR(bar._barStep2->fillAmount, 0.5f, 0.1f);
}

// The progress that arrives after the dash stands at full and belongs to the charges that are
// left. It must not fill the bar again: two of three give 2/3.
TEST_F(HudTest, ADashEmptiesItsBarByOneCharge) {
  Open();
  AddHero();
  auto& hero = *battle->PlayerManager->ControlHero();
  auto& bar = *ui->_ememyGaugeRoot->GetInChildren<GaugeBarDash>(true);
  EXPECT_EQ(bar._slider->value, 1);
  hero.OnDashReady.Publish(2);
  hero.OnDashProgress.Publish({1, 3});
  EXPECT_FLOAT_EQ(bar._slider->value, 2 / 3.0f);
}

// The light is raised twice, since the first fade must not leave it in a state from which it can't
// shine again. It is bright after 0.5 s and fully gone 2 s later.
TEST_F(HudTest, EachRaisedOfferShines) {
  Open();
  auto& light = *ui->_vfx_First;
  for (int offer = 0; offer < 2; ++offer) {
    ui->SetGradeUpRelic(2);
    Loop::Run(0.5);
    EXPECT_GT(light.Get<CanvasGroup>()->alpha, 0.9f) << "offer " << offer;
    Loop::Run(2);
    EXPECT_EQ(light.Get<CanvasGroup>()->alpha, 0);
  }
}

TEST_F(HudTest, NumbersComeAndGo) {
  Open();
  auto& number = ui->DamageTextManager->Spawn(E_DamageTextType::Critical, {0, 0, 0}, "120");
  number.SetElement(E_ElementType::Fire, true);
  EXPECT_EQ(number._text->style, "DmgCriticalFire");
  auto& second = ui->DamageTextManager->Spawn(E_DamageTextType::Critical, {0, 0, 0}, "7");
  // Both numbers were asked for at the same spot; the second is moved aside by more than 50 so
  // that they can be read side by side.
  EXPECT_GT(glm::distance(second.Host().LocalPosition(), number.Host().LocalPosition()), 50);
  Loop::Run(1.5);
  EXPECT_FALSE(number.Host().ActiveSelf());
  // The first two have gone to sleep by now, so this one takes over an old object. That is why the
  // root still has two children, and why the object must be moved to the last place to lie on top.
  auto& next = ui->DamageTextManager->Spawn(E_DamageTextType::Critical, {0, 0, 0}, "8");
  EXPECT_TRUE(next.Host().ActiveInTree());
  EXPECT_EQ(next.Host().SiblingIndex(), 1) << "the newest lies on top";
  EXPECT_EQ(ui->_damageRoot->ChildCount(), 2);
}

// The limit is two icons. Buffs stand before debuffs whichever came first, and the kind is read
// without regard to capitals, so Buff and buff are one. A third effect waits behind the plus sign
// until one of the shown ones ends.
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
  // Fast lasted 1 s and is over, which frees a place for Strong.
  Loop::Run(1.2);
  EXPECT_FALSE(row._plus->ActiveSelf());
  EXPECT_TRUE(row.Host().Find("buff")->ActiveSelf()) << "the one that waited takes the free place";
}

// The effect lasts 5 s, of which 4 went by in the room before, so 1 s is left: the icon is there
// after 0.5 s and gone after 1.2 s. An icon that started from the full 5 s would outlive its
// effect.
TEST_F(HudTest, TheIconOfAnEffectFromTheRoomBeforeGoesWithIt) {
  rows.Add<TimeEffectMaster>(
      {.SkillId = "Might", .SkillType = "AttackStatus", .Time = 5, .Icon = "Might", .IconType = "Buff"});
  Open();
  AddHero();
  TimeEffectTransferData brought;
  brought.TransferDataTimeEffects = {std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Might"), 1)};
  brought.TransferTimeEffectsLifeTime = {4};
  auto& effects = *battle->PlayerManager->ControlHero()->TimeEffect();
  effects.ApplyTransferData(brought, false);
  Loop::Run(0.5);
  EXPECT_TRUE(ui->BuffIconView()->Host().Find("buff"));
  Loop::Run(0.7);
  EXPECT_TRUE(effects.CurrentEffects().empty());
  EXPECT_FALSE(ui->BuffIconView()->Host().Find("buff"));
}

// The two shields have different ids, so IdOverwrite lets them stand side by side, but they share
// one icon. Releasing the first must leave the icon to the second, and releasing the second must
// remove it.
TEST_F(HudTest, TheIconOfABrokenShieldGoesUnlessAnotherHolds) {
  for (const char* shield : {"Barrier", "Bubble"})
    rows.Add<TimeEffectMaster>({.SkillId = shield,
                                .SkillType = "ShieldByHpRate",
                                .OverlapType = "IdOverwrite",
                                .Prob = 1000,
                                .SkillValue = 100,
                                .Time = 9,
                                .Icon = "Barrier",
                                .IconType = "Buff"});
  Open();
  AddHero();
  auto& hero = *battle->PlayerManager->ControlHero();
  for (const char* shield : {"Barrier", "Bubble"})
    hero.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(shield), 1));
  auto& effects = *hero.TimeEffect();
  ASSERT_EQ(effects.CurrentEffects().size(), 2u);
  for (bool isShown : {true, false}) {
    effects.CurrentEffects().front()->ForceRelease();
    Loop::Run(0.1);
    EXPECT_EQ(ui->BuffIconView()->Host().Find("buff") != nullptr, isShown);
  }
}

// Two stacks are the maximum. The first Drops shows an icon; the second reaches the maximum and
// turns the stack into Flood, which has none, so the icon must go. The hero's row of icons and the
// enemy's bar are checked alike.
TEST_F(HudTest, TheIconOfAStackGoesAsItTurnsIntoAnother) {
  rows.Add<TimeEffectMaster>({.SkillId = "Drops",
                              .SkillType = "AttackStatus",
                              .OverlapType = "IdStackable",
                              .StatckableMaxStack = 2,
                              .ChainSkillCondition = "StackableMax",
                              .ChainSkillId = "Flood",
                              .Prob = 1000,
                              .Time = 9,
                              .Icon = "Drops",
                              .IconType = "Buff"});
  rows.Add<TimeEffectMaster>({.SkillId = "Flood", .SkillType = "CriticalStatus", .Prob = 1000, .Time = 9});
  Open();
  AddHero();
  auto& hero = *battle->PlayerManager->ControlHero();
  auto& enemy = AddEnemy();
  for (bool isShown : {true, false}) {
    for (GoCharacterBase* bearer :
         {static_cast<GoCharacterBase*>(&hero), static_cast<GoCharacterBase*>(&enemy)})
      bearer->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Drops"), 1));
    Loop::Run(0.1);
    EXPECT_EQ(ui->BuffIconView()->Host().Find("buff") != nullptr, isShown);
    EXPECT_EQ(enemy.GaugeBar()->Host().Find("buff") != nullptr, isShown);
  }
}

// While input is held a hero can't be hurt, and effects brought along are applied in just that
// state. Both protections must still take hold and be in force after the block has ended.
TEST_F(HudTest, WhatProtectedAHeroInTheRoomBeforeStillDoes) {
  TimeEffectTransferData brought;
  for (const char* type : {"Invincibility", "ShieldByHpRate"}) {
    rows.Add<TimeEffectMaster>({.SkillId = type, .SkillType = type, .SkillValue = 100, .Time = 5});
    brought.TransferDataTimeEffects.push_back(
        std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(type), 1));
    brought.TransferTimeEffectsLifeTime.push_back(0);
  }
  AddHero();
  auto& hero = *battle->PlayerManager->ControlHero();
  {
    auto block = HoldInput();  // as while the room is built
    hero.TimeEffect()->ApplyTransferData(brought, false);
  }
  EXPECT_EQ(hero.TimeEffect()->CurrentEffects().size(), 2u);
  EXPECT_TRUE(hero.IsInvincibility());
}

// The effect itself matters more than its display: without a view for icons, applying it must
// still succeed.
TEST_F(HudTest, AnEffectNeedsNoPlaceForItsIcon) {
  rows.Add<TimeEffectMaster>(
      {.SkillId = "Might", .SkillType = "AttackStatus", .Prob = 1000, .Time = 5, .Icon = "Might"});
  Open();
  AddHero();
  ui->_buffIconView = nullptr;
  auto& hero = *battle->PlayerManager->ControlHero();
  EXPECT_TRUE(hero.ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Might"), 1)));
}

// The icon runs on the players' time. It uses 0.5 s of its 1 s, stands still for the 2 s at scale
// 0, is still there after another 0.3 s, and is gone 0.4 s later, when 1.2 s have counted.
TEST_F(HudTest, AnIconRestsWithItsEffect) {
  Open();
  auto& row = *ui->BuffIconView();
  row.SetIconAsync("Icon", "buff", "Fast", 1, true).Forget();
  Loop::Run(0.5);
  int stop = battle->TimeScale->SetTimeScale(E_Team::Player, 0);
  Loop::Run(2);
  battle->TimeScale->RemoveTimeScale(stop);
  Loop::Run(0.3);
  EXPECT_TRUE(row.Host().Find("buff"));
  Loop::Run(0.4);
  EXPECT_FALSE(row.Host().Find("buff"));
}

// The second argument is the number of levels gained. Both steps are reported before the view
// opens, so they are played in turn, and hiding has to wait until the gauge has reached the last
// value, 0.8.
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

// The view starts at level 1 of 3. One level makes 2; two more would make 4, so it stops at the
// highest, writes the word for the maximum instead of a number and keeps the gauge at 1 whatever
// rate it is given.
TEST_F(HudTest, TheHighestSoulLevelKeepsItsGaugeFull) {
  auto& view = *ui->_levelUpView;
  view.Initialize(1, 3, 0);
  auto shown = view.ShowInstantLevelAsync(0.25f, 1);
  Loop::Run(1.5);
  EXPECT_TRUE(shown.Done());
  EXPECT_EQ(view._levelNumber->text, "2");
  view.ShowAsync().Forget();
  view.ShowExpProgress(0.1f, 2);
  Loop::Run(2);
  EXPECT_EQ(view._levelNumber->text, Localize::Get("SYSTEM_COMMON_TXT_ABILITY_MAX_EN"));
  EXPECT_FLOAT_EQ(view._expSlider->Value(), 1);
  // So does what comes later, here and in the next room.
  view.ShowExpProgress(0.4f, 0);
  Loop::Run(1);
  EXPECT_FLOAT_EQ(view._expSlider->Value(), 1);
  // As in the next room, where the view begins at the highest level with a rate that must not be
  // shown either.
  view.Initialize(3, 3, 0.4f);
  view.ShowExpProgress(0.6f, 0);
  Loop::Run(1);
  EXPECT_FLOAT_EQ(view._expSlider->Value(), 1);
}

// A level begins exactly at its threshold. The rate is counted within the level: 15 points are 5
// of the 20 that level 2 takes, or 0.25. At 30 the highest level has just begun, so it is 0.
TEST_F(HudTest, KnowsTheSoulLevels) {
  EXPECT_EQ(battle->GetSoulLevel(9), 1);
  EXPECT_EQ(battle->GetSoulLevel(10), 2);
  EXPECT_EQ(battle->GetSoulLevel(500), 3);
  EXPECT_FLOAT_EQ(battle->GetCurrentExpRate(15), 0.25f);
  EXPECT_FLOAT_EQ(battle->GetCurrentExpRate(30), 0);
}

// The test still holds its block when the sequence ends between 4.2 and 4.4 s, so the sequence has
// to free the input itself and not wait for the holder.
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

TEST_F(HudTest, MarkersStayClearOfTheRowsAtTheEdges) {
  Screen::SetSize({1080, 1920});
  Open();
  auto &target = Object::Create("Enemy"), &marker = Object::Create("Marker", ui->CanvasRoot());
  marker.Add<Rectangle>().SetSize({100, 100});
  FloatingElementByUICamera follow(battle->Util->WorldCamera(), nullptr, &target, &marker, true);
  follow.KeepWithin(ui->FreeField().Get());
  follow.Floating();
  // Position is the middle of a marker 100 high, so its upper edge lies 50 above. The frames
  // before it give the marker time to follow.
  auto topOfMarker = [&] {
    Loop::Run(0.1);
    return marker.Position().y + 50;
  };
  // The target is far above the visible field, which pushes the marker against its upper limit.
  // That is first the row with the pause button, and then the boss's bar, which lowers the limit
  // as soon as it appears.
  target.SetPosition({0, 500, 5});
  float withoutBoss = topOfMarker();
  EXPECT_LT(withoutBoss, ui->Pause()->Host().Position().y - 50);
  auto* bar = ui->SpawnBossHp(AddEnemy());
  float withBoss = topOfMarker();
  EXPECT_LT(withBoss, bar->Host().Position().y - 50);
  EXPECT_LT(withBoss, withoutBoss);
}

// ── Panels ──

TEST_F(HudTest, AtAForkTheFirstTappedRoomCounts) {
  rows.Add<PomeranianMaster>({.Id = 4, .NameKey = "Dog"});
  rows.Add<SpecialRoomConfigMaster>({.Id = 1, .SpecialType = "Pome", .EventId = 4});
  auto event = std::make_shared<DataStageRoomEvent>(SpecialRoomConfigMaster::Get(1), StageMaster::Get(1));
  event->RoomType = E_RoomType::Special;
  auto& view = *Instantiate(*LoadTemplate("Prefabs/UI/BattleSelectRoomView"), ui->CanvasRoot())
                    .Get<BattleSelectRoomView>();
  auto chosen = view.InitializeAsync({battle->DataMap->Rooms().back(), event});
  auto cards = view.Host().GetAllInChildren<BattleSelectRoomViewItem>();
  ASSERT_EQ(cards.size(), 2u);
  // A boss's room bears the title of an ordinary battle, so the icon has to make the difference
  // between the cards.
  EXPECT_EQ(cards[0]->_title->text, Localize::Get("UI_ROOM_SELECT_BATTLE_NAME"));  // a boss's room
  EXPECT_EQ(cards[1]->_title->text, "Dog");
  EXPECT_NE(cards[0]->_icon->sprite, cards[1]->_icon->sprite);
  // Both cards are tapped within one frame. The first tap, on the second card, decides; the later
  // one must not replace the answer.
  cards[1]->_button->Click();
  cards[0]->_button->Click();
  Loop::Run(0.5);
  EXPECT_EQ(chosen.Get(), event);
  EXPECT_EQ(view._root->alpha, 0);
}

// Opening the panel takes the stick from the player and hides the hero from harm; closing it gives
// both back. Both states are checked, as a panel that forgot either would leave the hero stuck or
// unhurtable.
TEST_F(HudTest, AnEventPanelKeepsTheHeroSafeWhileItWaitsForAnAnswer) {
  auto stick = std::make_shared<Stick>();
  battle->Controller = stick;
  AddHero();
  auto& hero = *battle->PlayerManager->ControlHero();
  rows.Add<StageEventScriptMaster>({.id = 1, .NpcNameKey = "Pedlar", .YesKey = "Pay {0}"});
  auto& panel = MakeView<StageEventInfoView>();
  EXPECT_FALSE(panel.Host().ActiveSelf());
  std::vector<bool> answers;
  panel.OnClick.Subscribe([&](bool answer) { answers.push_back(answer); });
  auto filled = panel.InitializeAsync(HeroData(), StageEventScriptMaster::Get(1),
                                      {MakeRelic(1, 1), MakeRelic(2, 2)}, true, 30);
  Loop::Run(0.1);
  filled.Get();
  panel.Show();
  Loop::Run(2);
  EXPECT_FALSE(stick->isOn);
  EXPECT_TRUE(hero.IsSystemInvisibilityOn());
  panel.SetPenalty("Fog");
  // The cost of 30 is put in place of {0} in the text for yes.
  EXPECT_EQ(panel._textYes->text, "Pay 30");
  EXPECT_EQ(panel._relicListIconRoot->GetAllInChildren<RelicIconViewItem>().size(), 2u);
  EXPECT_FALSE(panel._randomRewardRoot->ActiveSelf());
  EXPECT_FALSE(panel._bonusRoot->ActiveSelf());
  EXPECT_TRUE(panel._penaltyRoot->ActiveSelf());
  // The panel reports each click and doesn't close by itself, so both answers arrive in order;
  // hiding it is up to the caller.
  panel._no->Click();
  panel._yes->Click();
  EXPECT_THAT(answers, ElementsAre(false, true));
  panel.HideAsync().Forget();
  Loop::Run(2);
  EXPECT_TRUE(stick->isOn);
  EXPECT_FALSE(hero.IsSystemInvisibilityOn());
  EXPECT_FALSE(panel.Host().ActiveSelf());
}

// An empty description puts its label away, and the slider stays hidden until it is given numbers:
// 3 of 4 is 0.75.
TEST_F(HudTest, ALessonPanelShowsOnlyWhatItWasGiven) {
  auto& panel = MakeView<StageTutorialView>();
  panel.Initialize("Dash", "");
  EXPECT_TRUE(panel._title->Host().ActiveSelf());
  EXPECT_FALSE(panel._description->Host().ActiveSelf());
  EXPECT_FALSE(panel._slider->Host().ActiveSelf());
  panel.SetSlider(3, 4);
  EXPECT_TRUE(panel._slider->Host().ActiveSelf());
  EXPECT_FLOAT_EQ(panel._slider->value, 0.75f);
  EXPECT_EQ(panel._sliderText->text, "3/4");
}

// A line that arrives while another is up is dropped and not kept for later. Once the manager has
// hidden the bubbles, the same bubble takes a new line.
TEST_F(HudTest, ABubbleDropsASecondLineUntilItIsHidden) {
  InstantDialogueViewManager bubbles(LoadTemplate("Prefabs/UI/InstantDialogueView"), ui->CanvasRoot());
  auto& bubble = bubbles.Create(&Object::Create("Speaker"));
  auto& text = *bubble._desc->Host().GetInChildren<Label>();
  EXPECT_EQ(bubble._textRoot->alpha, 0);
  bubble.Show("Halt!", 1);
  bubble.Show("Who goes there?", 1);
  Loop::Run(1);
  EXPECT_EQ(text.text, "Halt!");
  EXPECT_EQ(bubble._textRoot->alpha, 1);
  bubbles.Hide();
  Loop::Run(0.3);
  EXPECT_EQ(bubble._textRoot->alpha, 0);
  bubble.Show("Pass.", 1);
  Loop::Run(1);
  EXPECT_EQ(text.text, "Pass.");
}

TEST_F(HudTest, ARelicsFrameFollowsItsGradeAsFarAsThereAreFrames) {
  std::vector<AssetLink<Sprite>> frames{FindBuiltinSprite("Tile"), FindBuiltinSprite("Frame")};
  auto& row = MakeView<RelicListViewItem>();
  auto& panel = MakeView<RelicShopSelectInfoView>();
  row._frameSprites = panel._frameSprites = frames;
  panel.Initialize();
  auto show = [&](int grade) {
    auto relic = MakeRelic(grade, grade);
    auto shown = WhenAll(std::vector{row.InitializeAsync(relic), panel.ShowInfoAsync(relic)});
    Loop::Run(0.3);
    shown.Get();
  };
  show(1);
  EXPECT_EQ(panel.Get<CanvasGroup>()->alpha, 1);
  EXPECT_EQ(panel._gradeFrame->sprite, frames[0]);
  // Grade 4 lies beyond the two frames. The row then shows the first frame and the panel the last;
  // neither may read past the end of the list.
  show(4);
  EXPECT_EQ(row._frame->sprite, frames[0]);
  EXPECT_EQ(panel._gradeFrame->sprite, frames[1]);
}

// The size is copied in the next frame, while the position stays at the origin because
// UpdatePosition is off.
TEST_F(HudTest, ACameraCopiesOnlyWhatItIsToldTo) {
  auto &leader = Object::Create("Leader").Add<Camera>(), &follower = Object::Create("Follower").Add<Camera>();
  auto& copier = follower.Host().Add<AutoCameraByTargetCamera>();
  copier._myCamera = follower;
  copier._targetCamera = leader;
  copier.UpdatePosition = false;
  leader.size = 17;
  leader.Host().SetPosition({1, 2, 3});
  Loop::Frame();
  EXPECT_EQ(follower.size, 17);
  EXPECT_EQ(follower.Host().Position(), glm::vec3(0));
}

// A held button acts at once, again after 0.3 s and then every 0.1 s. Released at 0.47 s it has
// made three steps of 0.05, and the second that follows shows that it makes no more.
TEST_F(HudTest, AHeldSizeButtonOfTheDevelopersRepeats) {
  AddHero();
  AddHero();
  auto& panel = MakeView<IngameValue>();
  auto& larger = Object::Create("Larger", ui->CanvasRoot());
  larger.Add<TouchArea>();
  panel.TestButton_Character = {{larger.Add<Button>(), true}};
  panel.TestButton_Camera.clear();
  panel.Setting();
  auto& partner = *battle->PlayerManager->SubHero();
  float before = partner.Scale;
  Object::Create("Touches").Add<EventSystem>();
  Loop::Frame();
  Input::PostPointer(InputEvent::Kind::PointerDown, glm::vec2(larger.Position()));
  Loop::Run(0.47);  // steps at 0, 0.3 and 0.4 s
  Input::PostPointer(InputEvent::Kind::PointerUp, glm::vec2(larger.Position()));
  Loop::Run(1);
  EXPECT_FLOAT_EQ(partner.Scale, before + 0.15f);
}

// ── Popups ──

#ifndef NDEBUG
TEST_F(HudTest, DevelopersTryTheStarsOfAResultByKeys) {
  auto& page = MakePopup<PopupBattleResult>();
  Object::Create("Star", &Object::Create("Star2", page.Host().Find("Body")));  // only other pages have stars
  page.Host().SetActive(true);
  // Presses the keys as a hand would: modifier down, key down, key up, modifier up, with some
  // frames for each. Returns the two animator flags of the second star.
  auto press = [&](Key modifier, Key key) {
    for (auto [each, isDown] : {std::pair(modifier, true), {key, true}, {key, false}, {modifier, false}}) {
      Input::PostKey(each, isDown);
      Loop::Run(0.05);
    }
    return std::pair(page._animator->GetBool("Star2"), page._animator->GetBool("StarOn2"));
  };
  // Shift sets StarOn2 and Control sets Star2, and each takes the other flag back. A digit for
  // another star clears both.
  EXPECT_EQ(press(Key::Shift, Key::Digit2), std::pair(false, true));
  EXPECT_EQ(press(Key::Control, Key::Digit2), std::pair(true, false));
  EXPECT_EQ(press(Key::Control, Key::Digit4), std::pair(false, false));
  press(Key::Shift, Key::Return);
  EXPECT_TRUE(page._animator->GetBool("Clear"));
}
#endif

// Level 12 opens once world 1 has been cleared, and at first the account hasn't done so. The
// button to it must be hidden even though the level follows 11 in the same group.
TEST_F(HudTest, AResultLeadsToNoLevelThatIsLocked) {
  AddHero();
  auto& account = RepositoryMain::Instance();
  account.Recovery.Set(UserRecoveryEntity{.RecoveryType = AdmissionTicketType::Elixir});
  rows.Add<WorldMaster>({.World = 11, .GroupId = 9, .Index = 1, .WorldType = "Storehouse"});
  rows.Add<WorldMaster>({.World = 12, .GroupId = 9, .Index = 2, .WorldType = "Storehouse", .OpenWorldId = 1});
  battle->DataWorld = std::make_shared<DataWorld>(11);
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  auto& page = MakePopup<PopupBattleResult>();
  page.ShowAsync(true, 0, 0, {}, false, false, false).Forget();
  Loop::Run(0.5);
  EXPECT_FALSE(page.NextButton()->Host().ActiveInTree());
  account.WorldInfo.Set(UserWorldInfoEntity{.WorldId = 1, .IsClear = true});
  // The first pass hid the button. It is woken by hand so that the update can be seen to leave it
  // alone now that the level is open.
  page._nextButton->Host().SetActive(true);
  page.UpdateRestartInfo();
  EXPECT_TRUE(page.NextButton()->Host().ActiveInTree());
}

TEST_F(HudTest, AResultTellsThePriceOfTheLevelThatItLeadsTo) {
  AddHero();
  auto& account = RepositoryMain::Instance();
  account.Recovery.Set(UserRecoveryEntity{.RecoveryType = AdmissionTicketType::Elixir});
  account.WorldInfo.Set(UserWorldInfoEntity{.WorldId = 11, .IsClear = true});
  // Shared by the whole process, so it is put back as soon as the page has been shown.
  UserGameSaveData::Instance().PrevMaterialsOpenCount = 1;
  rows.Add<WorldMaster>({.World = 11, .GroupId = 9, .Index = 1, .WorldType = "Storehouse"});
  rows.Add<WorldMaster>(
      {.World = 12, .GroupId = 9, .Index = 2, .WorldType = "Storehouse", .NeedTicketCount = 5});
  battle->DataWorld = std::make_shared<DataWorld>(11);
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  auto& page = MakePopup<PopupBattleResult>();
  page.ShowAsync(true, 0, 0, {}, false, false, false).Forget();
  Loop::Run(0.5);
  UserGameSaveData::Instance() = {};
  // The level just played costs nothing, while the next one costs 5 and the account has nothing to
  // pay with. Each button must go by the price of its own level.
  EXPECT_FALSE(page._restartButton->IsLack(0));
  EXPECT_TRUE(page._nextButton->IsLack(0));
}

TEST_F(HudTest, AResultShowsAllThatItsLayoutHas) {
  AddHero();
  for (int level : {5, 6}) rows.Add<UserLevelTableMaster>({.Level = level, .GainExp = 100});
  rows.Add<WorldMaster>({.World = 11, .GroupId = 9, .Index = 1, .WorldType = "Storehouse"});
  battle->DataWorld = std::make_shared<DataWorld>(11);
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  auto& page = MakePopup<PopupBattleResult>();
  // Stands for layouts that lack these parts. The page has to skip them and still run to its end,
  // counting the rank and the experience up to 5 and 39.
  page._textPlayTime = nullptr;
  page._expGauge = nullptr;
  page._nextButton = nullptr;
  PopupBattleResult::Reward reward;
  reward.Level = 5;
  reward.Exp = 39;
  auto shown = page.ShowAsync(true, 0, 0, reward, false, true, false);
  Loop::Run(3);
  ASSERT_TRUE(shown.Done());
  shown.Get();
  EXPECT_EQ(page._rankText->text, "5");
  EXPECT_EQ(page._expText->Value(), 39);
}

// The recovery is stamped with the present and holds no points, so the price of 5 can't be paid at
// first. The server's clock is fixed, so stamina comes back just when the test moves it on.
TEST_F(HudTest, AResultsPriceFollowsStaminaThatComesBack) {
  ServerTime::SetNow(DateTime::Of(2024, 5, 1).Ticks);
  AddHero();
  RepositoryMain::Instance().Recovery.Set(UserRecoveryEntity{.RecoveryType = AdmissionTicketType::Elixir,
                                                             .IncreaseMaxPoint = 60,
                                                             .StampTime = ServerTime::NowSec()});
  rows.Add<WorldMaster>(
      {.World = 11, .GroupId = 9, .Index = 1, .WorldType = "Gloomrift", .NeedTicketCount = 5});
  battle->DataWorld = std::make_shared<DataWorld>(11);
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  auto& page = MakePopup<PopupBattleResult>();
  page.ShowAsync(true, 0, 0, {}, false, false, false).Forget();
  Loop::Run(0.5);
  EXPECT_TRUE(page._restartButton->IsLack(0));
  // An hour brings back at least the 5 that are needed. The page isn't told; it has to look again
  // by itself within 1.1 s.
  ServerTime::SetNow(ServerTime::NowDateTime().AddSeconds(3600).Ticks);
  Loop::Run(1.1);
  EXPECT_FALSE(page._restartButton->IsLack(0));
}

// Two may be chosen, and a further choice pushes out the oldest. The cards hold relics 3, 1 and 2.
// Tapping them as listed gives 3; then 3 and 1; 3 alone; 3 and 1 again; and at last 1 and 2.
TEST_F(HudTest, TheRelicShopKeepsTheNewestChoices) {
  AddHero();
  for (int id = 1; id <= 3; ++id) MakeRelic(id, 1);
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

TEST_F(HudTest, TheRelicShopSpeaksOfTheCardThatWasTappedLast) {
  AddHero();
  for (int id : {1, 2}) {
    // The text serves as the key of the group and of the line itself, and the label shows it as it
    // is, so the test can tell the two lines apart.
    auto line = fmt::format("A line about relic {}", id);
    rows.Add<HeroSkillMaster>({.id = id,
                               .HeroSkillId = fmt::format("Relic{}", id),
                               .Grade = 1,
                               .SkillType = "Missile",
                               .MaxLevel = 3,
                               .InterfaceDialogueGroupKey = line});
    rows.Add<InterfaceDialogueMaster>(
        {.id = id, .GroupKey = line, .TextSpeed = 1, .TextDeleteDelay = 4, .DialogueKey = line});
  }
  auto& shop = MakePopup<PopupRelicShop>();
  auto filled = shop.InitializeAsync(std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 0),
                                     std::make_shared<SelectSkillBoardPacket>(SelectSkillBoardPacket{
                                         .PickCount = 1, .SelectableSkillIds = {1, 2}}));
  Loop::Run(0.1);
  filled.Get();
  auto answer = shop.ShowAsync();
  Loop::Run(3);
  // The second card is tapped 0.3 s after the first, long before the first line's 4 s are over.
  // Whatever is still due for that line must neither write over the second nor close its bubble
  // early.
  for (int card : {0, 1}) {  // the second while the first line is still being written
    shop.SelectShopViewItemAtIndex(card);
    Loop::Run(0.3);
  }
  auto& text = shop._typewriteText->Host();
  EXPECT_TRUE(text.Parent()->ActiveSelf());
  EXPECT_EQ(text.Get<Label>()->text, "A line about relic 2");
  Loop::Run(4);
  EXPECT_TRUE(text.Parent()->ActiveSelf()) << "the first one's end is not the second one's";
  Loop::Run(2);
  EXPECT_FALSE(text.Parent()->ActiveSelf());
  shop._obtainButton->Button()->Click();
  Loop::Run(0.1);
  EXPECT_TRUE(answer.Done());
}

// The notice is added before the call, which has no relic to give. It must be shown nevertheless,
// since no later relic would bring it up.
TEST_F(HudTest, RelicsFromBeforeADeathCallAreToldThoughItBringsNone) {
  AddHero();
  battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
  auto& notices = *ui->GetSkillInfoView();
  notices.Add(MakeRelic(1, 1));
  Await(battle->Stage->ProcessDeathCallAsync());
  Loop::Frame();
  EXPECT_TRUE(notices.Host().ActiveSelf());
  battle->Stage = nullptr;
}

TEST_F(HudTest, ARoomWithoutAFightReportsNoHits) {
  AddHero();
  battle->Controller = std::make_shared<Stick>();
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
  // The damage is dealt before the relic room begins and does show in the report of the battle.
  // The request that ends the room must still say 0, as nobody fought in it.
  battle->PlayerManager->ControlHero()->ForceDamage(10, {E_DamageType::Unknown}, false,
                                                    E_ElementType::Neutral);  // by a penalty at the door
  ASSERT_EQ(battle->GetReport().DamageCount, 1);

  GameServerStub server;
  server.Answer<Api::Battle::End::Request>({});
  StageInitializerRelic shop;
  shop.Initialize(*battle->Stage, battle->EnemyManager,
                  std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 0), battle->DataMap);
  Await(shop.LastProcessAsync());
  EXPECT_EQ(server.Last<Api::Battle::End::Request>().BattleInfo.HitCount, 0);
  battle->Stage = nullptr;
}

// A soul level is gained, and its relic about to be offered.
class RelicOfferTest : public HudTest {
 protected:
  // Brings the battle to the moment before the offer. The popups are ready before the shop is
  // asked for, and the board has the same cause, SoulLevelUp, as the shop. The 5 in the room's
  // data is the SkillGroupID of the condition row. When the constructor ends, the shop is prepared
  // but not shown and the stick is off.
  RelicOfferTest() {
    battle->Controller = stick;
    battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
    App::Popup = std::make_unique<PopupManager>(AssetServices::Loader);
    App::Popup->InitializeAsync().Forget();
    Loop::Run(0.1);
    AddHero();
    MakeRelic(1, 1);
    rows.Add<SelectSkillConditionMaster>({.SkillGroupID = 5, .Count = 1, .SelectLimit = 1});
    battle->SelectableSkillBoards = {
        {.CauseType = BattleSkillGetCauseType::SoulLevelUp, .PickCount = 1, .SelectableSkillIds = {1}}};
    room->Initialize(*battle->Stage, battle->EnemyManager,
                     std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 5), battle->DataMap);
    auto prepared = room->InitializeRelicShop(false, BattleSkillGetCauseType::SoulLevelUp, 1);
    Loop::Run(0.5);
    prepared.Get();
  }
  // Popups and stage go first, while the party and the scenes that the base class takes down still
  // exist.
  ~RelicOfferTest() override {
    App::Popup = nullptr;
    battle->Stage = nullptr;
  }

  // The same object as the battle's controller, so isOn tells whether the player is in control at
  // the moment.
  std::shared_ptr<Stick> stick = std::make_shared<Stick>();
  std::shared_ptr<StageInitializerRelic> room = std::make_shared<StageInitializerRelic>();
};

TEST_F(RelicOfferTest, ARelicThatCantBeTakenLetsTheHeroGoOn) {
  EXPECT_FALSE(stick->isOn);
  auto shops = Object::FindAll<PopupRelicShop>(true);
  ASSERT_EQ(shops.size(), 1u);
  // Takes a part from the prepared shop so that showing it fails. The failure must be logged and
  // swallowed: the offer ends as done, control comes back and the broken popup is removed.
  shops[0]->_battleWorldClearMissionView->Host().Destroy();  // it can't be shown without
  Loop::Frame();
  auto offered = room->ShowRelicShop(false);
  Loop::Run(0.5);
  EXPECT_TRUE(Logged("relic shop"));
  ASSERT_TRUE(offered.Done() && !offered.Failed()) << "the way on must open";
  EXPECT_TRUE(stick->isOn);
  EXPECT_FALSE(battle->PlayerManager->ControlHero()->IsInvincibility());
  EXPECT_TRUE(Object::FindAll<PopupRelicShop>(true).empty()) << "nothing covers it";

  // A room whose shop can't be had is entered and left like any other.
  App::Popup = std::make_unique<PopupManager>(AssetServices::Loader);
  // The board now belongs to entering a relic room, which is what the next room asks for. The
  // popup manager made for it is not initialized, unlike the one in the fixture.
  battle->SelectableSkillBoards[0].CauseType = BattleSkillGetCauseType::EnterRelicRoom;
  StageInitializerRelic bare;
  bare.Initialize(*battle->Stage, battle->EnemyManager,
                  std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 5), battle->DataMap);
  // Entering takes the stick away although there is no shop to come. ShowRelicShop must give it
  // back, or the players would stand in the room for good.
  Await(bare.PostProcessAsync());
  EXPECT_FALSE(stick->isOn);
  Await(bare.ShowRelicShop(false));
  EXPECT_TRUE(stick->isOn);
  App::Popup = nullptr;
  battle->Stage = nullptr;
}

// Goes through the reasons for which heroes are kept safe: a coming shop, held input, a popup and
// a request under way. A toast is none, as it takes nothing from the player.
TEST_F(RelicOfferTest, NothingHurtsAHeroWhomThePlayerCantHelp) {
  AddHero();
  auto& players = *battle->PlayerManager;
  // Asks all heroes at once and also checks that the battle's timers stand exactly while somebody
  // is safe, so the two can't drift apart at any of the calls below.
  auto canBeHurt = [&] {
    bool isAnySafe =
        std::ranges::any_of(players.Heroes(), [](auto& hero) { return hero->IsInvincibility(); });
    EXPECT_EQ(isAnySafe, battle->PauseTimer()) << "the clocks";
    return !isAnySafe;
  };
  EXPECT_FALSE(canBeHurt()) << "a shop is about to open";
  // The other hero comes into play while the first is still protected. When control returns,
  // neither may keep the protection.
  players.SwapCharacterAsync().Get();
  stick->Start();
  EXPECT_TRUE(canBeHurt()) << "whoever is in play by now";
  {
    auto block = HoldInput();
    EXPECT_FALSE(canBeHurt());
  }
  App::Popup->ShowToastMessage("Hello");
  Loop::Run(0.1);
  EXPECT_TRUE(canBeHurt());
  KeyboardController keys;
  int steps = 0, halts = 0;
  keys.OnInput.Subscribe([&] { ++steps; });
  keys.OnRelease.Subscribe([&] { ++halts; });
  keys.Start();
  // The key stays down until the end of the keyboard part. The popup must halt the hero once and
  // stop the steps, and after it closes they go on without a new press.
  Input::PostKey(Key::W, true);
  Loop::Run(0.1);
  auto told = App::Popup->ShowOkAsync("Hello");
  Loop::Run(0.3);
  EXPECT_FALSE(canBeHurt());
  EXPECT_EQ(halts, 1);
  // Keeps the count from before the popup and starts again at zero, so steps made behind the popup
  // show up.
  int before = std::exchange(steps, 0);
  Loop::Run(0.3);
  EXPECT_TRUE(before > 0 && steps == 0) << "he walks about behind it";
  App::Popup->CloseAllPopup();
  Loop::Run(0.3);
  EXPECT_TRUE(canBeHurt());
  EXPECT_GT(steps, 0);
  // W is still held, so the input is cleared for whatever comes next.
  Input::Reset();

  GameServerStub server;
  server.Answer<Api::Battle::End::Request>({});
  auto call = Api::Battle::End::Request().ConnectAsync();
  // Frees all input while the request is still on its way, so that the protection has to rest on
  // the request alone.
  InputBlockController::ForceRelease();
  EXPECT_FALSE(canBeHurt()) << "a room is being confirmed";
  Await(std::move(call));
  EXPECT_TRUE(canBeHurt());
}

// It holds the input until the battle's time goes on, which nobody could bring about.
TEST_F(RelicOfferTest, ItWaitsForTheEndOfAPause) {
  Pause();
  Loop::Run(0.5);
  auto pauses = Object::FindAll<PopupPause>();
  ASSERT_EQ(pauses.size(), 1u);
  // The offer is made under an open pause. It must neither block the input, which closing the
  // pause needs, nor show the shop; it goes on by itself once the pause has closed.
  auto offered = room->ShowRelicShop(false);
  Loop::Run(0.5);
  EXPECT_FALSE(InputBlockController::IsBlocking());
  EXPECT_TRUE(Object::FindAll<PopupRelicShop>().empty());
  pauses[0]->ForceClose();
  Loop::Run(0.5);
  EXPECT_EQ(Object::FindAll<PopupRelicShop>().size(), 1u);
  EXPECT_FALSE(stick->isOn);
}

// Nor could anybody close the notice any more.
TEST_F(RelicOfferTest, ItWaitsUntilTheLostConnectionHasBeenTold) {
  auto told = App::Popup->ShowOkAsync("No connection");
  Loop::Run(0.3);
  RunCalls::HoldWhileToldAsync().Forget();
  auto offered = room->ShowRelicShop(false);
  Loop::Run(0.5);
  // The notice has to be still open here, otherwise the free input and the missing shop would
  // prove nothing.
  ASSERT_FALSE(told.Done());
  EXPECT_FALSE(InputBlockController::IsBlocking());
  EXPECT_TRUE(Object::FindAll<PopupRelicShop>().empty());
  App::Popup->CloseAllPopup();
  Loop::Run(0.5);
  EXPECT_EQ(Object::FindAll<PopupRelicShop>().size(), 1u);
}

// The reverse order of the test before: the shop already blocks the input when the notice comes.
// The block has to be lifted while the notice is open and be back once it is closed, because the
// cards are still being dealt.
TEST_F(RelicOfferTest, TheLostConnectionIsToldWhileTheCardsAreDealt) {
  auto offered = room->ShowRelicShop(false);
  Loop::Run(0.5);
  ASSERT_TRUE(InputBlockController::IsBlocking());
  auto told = App::Popup->ShowOkAsync("No connection");
  RunCalls::HoldWhileToldAsync().Forget();
  Loop::Run(0.5);
  EXPECT_FALSE(InputBlockController::IsBlocking()) << "nobody could close the notice";
  Object::FindAll<PopupSystem>().at(0)->ForceClose();
  Loop::Run(0.2);
  EXPECT_TRUE(told.Done());
  EXPECT_TRUE(InputBlockController::IsBlocking());
}

// Two heroes bring 65 thousandths each, together 13 %, and 13 % of 900 is 117. In floating point
// the product can come out a hair below that, and cutting off the fraction would then give 116.
TEST_F(HudTest, TheTowersBonusIsNoPointShort) {
  rows.Add<DurirudeMaster>({.Id = 1, .World = 1, .Season = 1, .RecommandWeapon = "Sword", .WeaponBonus = 65});
  UserDurirudeUseCase().Set({.AreaInfos = {{.WorldId = 1}}});
  AddHero();
  AddHero();
  battle->SetPoint(900);
  battle->ProcessBonusBattlePoint();
  EXPECT_EQ(battle->Point(), 900 + 117) << "13 %";
}

TEST_F(HudTest, HealingAfterTheEndEarnsNoStar) {
  AddHero();
  battle->Stage = std::make_shared<StageManager>(battle->PlayerManager, battle->EnemyManager);
  battle->EventCollector = std::make_shared<BattleEventCollector>();
  battle->EventCollector->Start(*battle);
  auto& hero = *battle->PlayerManager->ControlHero();
  hero.ForceDamage(10, {E_DamageType::Unknown}, false, E_ElementType::Neutral);
  // This is a copy, so it keeps the rates as they were when the collector stopped and can be
  // compared with what is reported after the healing.
  auto atTheEnd = CurrentBattleProgress()->HpRates;
  // Without a loss that can be seen here, the comparison at the end would hold even if the healing
  // were counted.
  ASSERT_LT(atTheEnd.at(0), 1);
  battle->EventCollector->Stop();
  hero.HealByRate(1, false, 0);
  ASSERT_EQ(hero.Status()->GetHpInfo().Rate, 1);
  EXPECT_EQ(CurrentBattleProgress()->HpRates, atTheEnd);
  battle->Stage = nullptr;
}

TEST_F(HudTest, OtherRelicsAreReadEitherWay) {
  AddHero();
  rows.Add<HeroSkillMaster>(
      {.id = 1, .HeroSkillId = "Kindle", .SkillType = "Missile", .MaxLevel = 3, .DescKey2 = "Up close"});
  auto room = std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 0);
  auto board = std::make_shared<SelectSkillBoardPacket>(
      SelectSkillBoardPacket{.PickCount = 1, .SelectableSkillIds = {1}});
  auto& shop = MakePopup<PopupRelicShop>();
  auto filled = shop.InitializeAsync(room, board);
  Loop::Run(0.1);
  filled.Get();
  EXPECT_FALSE(shop._rangeSwitchRoot->ActiveSelf()) << "a single hero reads one text";
  // Exchanges the cards, taps the switch after the given time and waits until the exchange is
  // over, so the tap falls into the middle of it.
  auto refresh = [&](double tapAfter) {
    auto refreshed = shop.RefreshRelicItems(room, {}, board);
    Loop::Run(tapAfter);
    shop._rangeSwitch->OnPointerClick({});
    Loop::Run(3);
    refreshed.Get();
  };
  refresh(0);
  EXPECT_TRUE(shop._rangeSwitchRoot->ActiveSelf());
  for (double seconds : {0.2, 0.3}) {  // while the old card goes, and while the new one comes
    refresh(seconds);
    // The comparison holds for either position: the card must show its second text exactly when
    // the switch is on, whichever way the taps have left it.
    EXPECT_EQ(shop.GetRelicShopViewItem(0)->_desc->text == "Up close", shop._rangeSwitch->isOn);
  }
}

// The shop begins with one card and is refreshed to two. The added card has to be usable like the
// first, so both can be chosen and both are in the answer.
TEST_F(HudTest, OtherRelicsMayBeMore) {
  AddHero();
  for (int id = 1; id <= 3; ++id) MakeRelic(id, 1);
  auto room = std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 0);
  auto board = [](std::vector<int> relics) {
    return std::make_shared<SelectSkillBoardPacket>(
        SelectSkillBoardPacket{.PickCount = 2, .SelectableSkillIds = std::move(relics)});
  };
  auto& shop = MakePopup<PopupRelicShop>();
  auto filled = shop.InitializeAsync(room, board({1}));
  Loop::Run(0.1);
  filled.Get();
  auto answer = shop.ShowAsync();
  Loop::Run(3);
  auto refreshed = shop.RefreshRelicItems(room, {}, board({2, 3}));
  Loop::Run(3);
  refreshed.Get();
  for (int card : {0, 1}) shop.GetRelicShopViewItem(card)->_button->Click();
  shop._obtainButton->Button()->Click();
  Loop::Run(0.1);
  ASSERT_TRUE(answer.Done());
  EXPECT_EQ(answer.Get().Items.size(), 2u);
}

// 100 points, a price of 30 and 70 already spent fit exactly; at 71 the sum is 101 and the card
// greys out.
TEST_F(HudTest, ACardGreysOutWhenThePointsNoLongerCoverIt) {
  battle->SetPoint(100);
  auto total = std::make_shared<Property<int>>(70);
  auto& card =
      *Instantiate(*LoadTemplate("Plain/RelicShopViewItem"), ui->CanvasRoot()).Get<RelicShopViewItem>();
  auto filled = card.InitializeAsync(
      {.HeroSkill = MakeRelic(1, 2), .Point = 30, .IsDurirude = true, .TotalPoint = total}, true);
  Loop::Run(0.1);
  filled.Get();
  EXPECT_FALSE(card.IsDisable());
  total->Set(71);
  EXPECT_TRUE(card.IsDisable());
  // Once the card is chosen, its 30 are part of the total, so a total of 100 is covered and the
  // price must not be added a second time.
  total->Set(0);
  card.Select();
  total->Set(100);
  EXPECT_FALSE(card.IsDisable()) << "its own price is in the total";
}

// Either costs 100.
TEST_F(HudTest, AFurtherRelicIsPaidForByTheOneThatItReplaces) {
  AddHero();
  rows.Add<WorldMaster>({.World = 8, .WorldType = "Durirude", .BackgroundKey = "Forest"});
  rows.Add<StageMaster>(
      {.Id = 80, .StageId = 1, .WorldId = 8, .WorldType = "Gloomrift", .RoomId = 101, .RoomType = "Battle"});
  battle->DataWorld = std::make_shared<DataWorld>(8);
  battle->DataWorld->InitializeAsync().Get();
  battle->SetPoint(150);
  for (int id : {1, 2}) MakeRelic(id, 1);
  // With 150 points and one relic at 100, a second brings the sum to 200. If two may be taken it
  // can't be paid, so its card is greyed out; if just one may, it replaces the first, costs 100 in
  // all and stays open.
  for (int limit : {1, 2}) {
    auto& shop = MakePopup<PopupRelicShop>();
    auto filled = shop.InitializeAsync(std::make_shared<DataStageRoomRelic>(StageMaster::Get(1), 0),
                                       std::make_shared<SelectSkillBoardPacket>(SelectSkillBoardPacket{
                                           .PickCount = limit, .SelectableSkillIds = {1, 2}}));
    Loop::Run(0.1);
    filled.Get();
    auto answer = shop.ShowAsync();
    Loop::Run(3);
    shop.GetRelicShopViewItem(0)->_button->Click();
    EXPECT_EQ(shop.GetRelicShopViewItem(1)->IsDisable(), limit == 2);
    shop.ForceClose();
    Loop::Run(1);
  }
}

// The countdown starts at 3 and shows 2 after 1.1 s. Choosing to pay stops it for as long as the
// payment takes, here 5 s, so the offer can't run out meanwhile.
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
  // The count goes on from the 2 at which it stopped and not from 3: 1 is up within 0.9 s, and the
  // offer is over 0.3 s later.
  popup.UpdateCountDown();  // the payment has failed
  Loop::Run(0.9);
  EXPECT_EQ(popup._countdown->text, "1");
  EXPECT_FALSE(shown.Done());
  Loop::Run(0.3);
  EXPECT_TRUE(shown.Done());
}

TEST_F(HudTest, AnOfferToGoOnWithoutItsButtonsRunsOut) {
  auto& popup = MakePopup<PopupBattleContinue>();
  // Neither button exists in this layout and the table has no ContinueTime. The offer must still
  // end by itself, here within 1.1 s, instead of waiting for a click that can't come.
  popup._gemButton = popup._adsButton = nullptr;
  auto shown = popup.ShowAsync(std::make_shared<UserDataModel>(UserDataEntity{}), true, 1);
  Loop::Run(1.1);
  ASSERT_TRUE(shown.Done());
  shown.Get();
}

// The popup has two buttons but three outcomes. Yes leads to practice and no to the run itself, so
// closing it needs an answer of its own; taken for no, it would start a run that wasn't asked for.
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
