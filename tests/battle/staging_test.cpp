/*
 * Checks what a battle shows around the fight: the camera, entrances and start events, the
 * overlays between rooms, the dog that offers a relic, masks and copied pictures, and the counts
 * kept of a run. The fixture opens a world but builds no floor, sets the room's bounds by hand and
 * gives the battle a camera assembled from bare objects. A test then starts something, lets the
 * loop run for a chosen time and looks at the state, so the lengths of the runs matter as much as
 * their order.
 */
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/opening_timelines.h"
#include "battle/gimmicks/go_pomeranian.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/scene_move_animations.h"
#include "battle/popups/relic_choice.h"
#include "battle/room/battle_bg_mask.h"
#include "battle/room/battle_camera.h"
#include "battle/room/blit_to_global_texture.h"
#include "battle/room/virtual_camera_screen_limit.h"
#include "battle/stage/stage_event_pomeranian.h"
#include "core/app.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "stage_test.h"
#include "stick.h"
#include "support/slow_loader.h"

namespace Korvane {
namespace {

// A room with a hero and the battle's camera.
class StagingTest : public StageTest {
 protected:
  StagingTest() {
    AddRoom({});
    Open();
    Ground().WorldMin = {-20, 0, -30};
    Ground().WorldMax = {20, 0, 30};
    auto created = battle->PlayerManager->CreateHeroAsync(HeroData(), {3, 0, 2});
    while (!created.Done()) Loop::Frame();
    hero = created.Get();
    battle->Camera = view = MakeCamera();
    view->Initialize(11, BattleCamera::Distance, 8, false);
    view->Follow(hero->Host(), true);
    Loop::Frame();
  }

  static BattleCamera& MakeCamera() {
    auto& rig = Object::Create("View").Add<BattleCamera>();
    rig._mainCameraRoot = Object::Create("Follow");
    rig._camera = Object::Create("Camera").Add<Camera>();
    // With no blending a switch between cameras shows at once, so a short run is enough before a
    // view is measured. Only the main camera starts awake.
    rig._camera->Host().Add<CameraBlender>().blendTime = 0;
    for (auto* other : {&rig._focus, &rig._event, &rig._bossAppear, &rig._boundOff}) {
      *other = Object::Create("Other").Add<VirtualCamera>();
      (*other)->Host().SetActive(false);
    }
    rig._main = Object::Create("Main", rig._mainCameraRoot.Get()).Add<VirtualCamera>();
    return rig;
  }
  Task<> MeetDog() {
    // App::Popup belongs to no fixture, so a test that calls this sets it back to nullptr at its
    // end.
    App::Popup = std::make_unique<PopupManager>(AssetServices::Loader);
    App::Popup->InitializeAsync().Forget();
    Loop::Run(0.1);
    rows.Add<PomeranianMaster>({.Id = 4});
    rows.Add<HeroSkillMaster>({.id = 7, .HeroSkillId = "Bone", .SkillType = "Status", .MaxLevel = 1});
    battle->SelectableSkillBoards = {
        {.CauseType = BattleSkillGetCauseType::EnterSpecialRoom, .SelectableSkillIds = {7}}};
    auto met = std::make_shared<StageEventPomeranian>(4, 1)->ExecuteAsync({0, 0, 10});
    Loop::Run(0.1);
    return met;
  }
  template <class T>
  static T& MakeOverlay() {
    return *Instantiate(*LoadTemplate("Prefabs/UI/Battle/" + std::string(T::Class().name))).template Get<T>();
  }
  static TimelinePlayer& AddDirector(Object& host) {
    auto timeline = std::make_shared<Timeline>();
    // The timeline is empty and lasts one second: a run of 0.9 ends within it, and runs that add
    // up to 1.2 or more end after it.
    timeline->Duration = 1;
    auto& director = host.Add<TimelinePlayer>();
    director.timeline = timeline;
    return director;
  }

  Ptr<GoCharacterHero> hero;
  Ptr<BattleCamera> view;
};

// Each hero has the relic for himself, and they may have changed places between two hits.
TEST_F(StagingTest, TheWorldLooksStrangeAsLongAsARelicSlowsTheEnemies) {
  battle->PlayerManager->CreateHeroAsync(HeroData(), {3, 0, 2}).Forget();
  Loop::Run(0.5);
  ASSERT_EQ(battle->PlayerManager->Heroes().size(), 2u);
  auto relic = std::make_shared<HeroSkillMaster>(HeroSkillMaster{
      .HeroSkillId = "Glass", .SkillType = "TimeStopByDamage", .Param1 = 1000, .Param2 = 100, .MaxLevel = 1});
  battle->PlayerManager->AddHeroSkill(std::make_shared<DataHeroSkill>(relic), true);
  // The hits are 0.7 seconds apart. The enemies are still slow at the first check, 0.7 seconds
  // after the second hit, and no longer 1.2 seconds after it. The first hero's effect, 1.4 seconds
  // old at that first check, is over by then, and its end must not have taken away the second's.
  for (auto& each : battle->PlayerManager->Heroes()) {
    each->ForceDamage(10, {E_DamageType::Missile}, false, E_ElementType::Neutral);
    Loop::Run(0.7);
  }
  EXPECT_LT(BattleTime::GetTimeScale(E_Team::Enemy), 1);
  EXPECT_GT(view->Camera()->filter.a, 0);
  Loop::Run(0.5);
  EXPECT_EQ(BattleTime::GetTimeScale(E_Team::Enemy), 1);
  EXPECT_EQ(view->Camera()->filter.a, 0);
}

TEST_F(StagingTest, ALimitedViewLeadsItsTargetAndStaysInTheRoom) {
  auto& target = Object::Create("Target");
  target.SetAngles({0, 90, 0});
  auto& limited = Object::Create("Limited").Add<VirtualCamera>();
  limited.follow = target;
  limited.size = 8;
  limited.Host().Add<VirtualCameraScreenLimit>();
  // A target turned by 90 degrees faces along x, and the view goes 2 ahead of it. The flag that
  // stops this is the battle camera's, not one of the limited view.
  EXPECT_NEAR(limited.CurrentView().position.x, 2, 0.01);
  view->SideAdjustForTarget = false;
  EXPECT_NEAR(limited.CurrentView().position.x, 0, 0.01);
  target.SetPosition({100, 0, 100});
  // The view's edge may pass the border at 20 by 1.5, and half its width is the size times the
  // aspect. In a window of 1080 by 1920 that is 8 * 0.5625 = 4.5, so x would stop at 17.
  EXPECT_NEAR(limited.CurrentView().position.x, 21.5 - 8 * view->Camera()->Aspect(), 0.01);
  EXPECT_NEAR(limited.CurrentView().position.z, 37, 0.01);
}

TEST_F(StagingTest, AWindowThatChangesItsShapeShowsTheRoomAsANewOneDoes) {
  auto shown = [this] {
    Loop::Run(0.1);
    auto place = view->_mainCameraRoot->Position();
    return std::array{view->_main->size, view->_focus->size, view->_event->size, place.x, place.z};
  };
  view->FocusOnWithOrthoSize(6);
  for (glm::ivec2 shape : {glm::ivec2(600, 1920), glm::ivec2(1920, 1080), glm::ivec2(1080, 1920)}) {
    view->SetMainOrthoSize(9, 5);  // is under way
    Loop::Frame();
    Screen::SetSize(shape);
    auto reshaped = shown();
    // The same settings are made afresh for comparison, with the zoom to 9 done at once. The
    // values must match exactly, so a new shape takes the zoom under way to its end rather than
    // leave it halfway.
    view->Initialize(11, BattleCamera::Distance, 8, false);
    view->SetMainOrthoSize(9, 0);
    view->FocusOnWithOrthoSize(6);
    view->Follow(hero->Host(), true);
    EXPECT_EQ(reshaped, shown()) << shape.x;
  }
}

TEST_F(StagingTest, TheCameraLooksAtABossAndComesBack) {
  auto seenAt = [&](glm::vec3 point) { return glm::vec2(view->Camera()->WorldToViewport(point)); };
  auto& boss = AddEnemy("Slime", {0, 0, 15});
  view->BossAppearCameraOn(boss.Host());
  Loop::Run(0.1);
  EXPECT_NEAR(seenAt(boss.Position()).y, 0.5, 0.01);
  view->BossAppearCameraOff();
  Loop::Run(0.1);
  EXPECT_NEAR(seenAt(hero->Position()).y, 0.5, 0.01);
  glm::vec3 inTheAir(1, 4, 2);
  EXPECT_NEAR(seenAt(BattleCamera::GetFakePositionByHeight(inTheAir, 0)).y, seenAt(inTheAir).y, 0.001);
}

TEST_F(StagingTest, AZoomEndsWithWhoeverDiesInIt) {
  auto& boss = AddEnemy("Slime", {0, 0, 15});
  float usual = view->_main->size;
  // An event with Int 1 starts the zoom. The empty event that would end it never comes here, so
  // the boss's death has to do it.
  boss.Animation()->OnAnimationCameraSizeEvent({.Int = 1, .Float = 5});
  Loop::Run(0.1);
  EXPECT_LT(view->_main->size, usual);
  boss.Status()->InstantKill();
  Loop::Run(0.1);
  EXPECT_EQ(view->_main->size, usual);
}

TEST_F(StagingTest, AZoomEndsAtTheSizeWithWhichTheRoomOpened) {
  auto& boss = AddEnemy("Slime", {0, 0, 15});
  float usual = view->_main->size;
  for (float size : {0.0f, 22.0f}) {  // 0: the room has none of its own
    battle->CameraSize = size;
    boss.Animation()->OnAnimationCameraSizeEvent({.Int = 1, .Float = 5});
    boss.Animation()->OnAnimationCameraSizeEvent({});
    Loop::Run(0.1);
    // The fixture's camera was set up with 11, so a room with 22 ends at twice the usual size and
    // not at the size before the zoom.
    EXPECT_EQ(view->_main->size, size == 0 ? usual : usual * 2);
  }
}

TEST_F(StagingTest, ABossIsHeldForItsEntranceAndHandedBack) {
  auto& boss = AddEnemy("Slime", {0, 0, 15});
  auto& entrance = Object::Create("Entrance").Add<BossAppearTimeLine>();
  entrance._director = AddDirector(entrance.Host());
  entrance._characterRoot = Object::Create("Root", &entrance.Host());
  entrance.InitializeAsync(boss).Get();
  EXPECT_FALSE(boss.Host().ActiveInTree());
  auto played = entrance.PlayAsync();
  Loop::Run(0.9);
  // While the timeline runs, the boss hangs on the entrance's root. Afterwards he has to be awake
  // and back at his own z 15, with the entrance asleep.
  EXPECT_EQ(boss.Host().Parent(), entrance._characterRoot.Get());
  Loop::Run(0.8);
  played.Get();
  EXPECT_TRUE(boss.Host().ActiveInTree());
  EXPECT_NEAR(boss.Position().z, 15, 0.01);
  EXPECT_FALSE(entrance.Host().ActiveSelf());
}

TEST_F(StagingTest, AStartEventPlaysOnlyOnceItIsPrepared) {
  auto& event = Object::Create("Event").Add<StartEventTimeLine>();
  event._director = AddDirector(event.Host());
  // Unprepared, it counts as done at once, so whoever waits for it is not held up.
  EXPECT_TRUE(event.PlayAsync().Done());
  event.InitializeAsync().Get();
  auto played = event.PlayAsync();
  Loop::Run(0.9);
  EXPECT_TRUE(event.Host().ActiveSelf());
  Loop::Run(0.3);
  EXPECT_TRUE(played.Done());
  EXPECT_FALSE(event.Host().ActiveSelf());
}

TEST_F(StagingTest, TheHerosFigureRunsOnBetweenTwoRooms) {
  auto& overlay = MakeOverlay<BattleSceneMoveAnimation>();
  auto seenAt = [&] { return overlay._camera->WorldToViewport(overlay._characterRoot->Position()); };
  hero->Host().SetPosition({6, 0, 5});
  auto before = view->Camera()->WorldToViewport(hero->Position());
  overlay.Initialize(E_Direction4::Right, *hero, *view, *battle->DataWorld);
  EXPECT_NEAR(seenAt().x, before.x, 0.01);
  Loop::Run(1.1);
  EXPECT_NEAR(seenAt().x, 0.5, 0.01);
  EXPECT_NEAR(seenAt().y, before.y, 0.01);
  auto picture = Screen::Capture();
  // The viewport counts y from below and the picture from above, hence 1 - y. In a picture of 1080
  // by 1920, (0.5, 0.4) becomes (540, 1152). The figure is looked for 60 pixels above its feet.
  glm::ivec2 feet(glm::vec2(seenAt().x, 1 - seenAt().y) * Screen::Size());
  EXPECT_EQ(picture->At(10, 10).Format(), "#171B26FF") << "the veil";
  EXPECT_NE(picture->At(feet.x, feet.y - 60), picture->At(10, 10)) << "the figure";

  auto hidden = overlay.HideAsync({0, 0, 0}, view->Camera(), Object::Create("UI").Add<BattleUI>());
  Loop::Run(0.3);
  hidden.Get();
  EXPECT_NEAR(seenAt().x, view->Camera()->WorldToViewport({0, 0, 0}).x, 0.01);
  EXPECT_FALSE(overlay.Overlay().ActiveSelf());
}

TEST_F(StagingTest, TheListOfMapsLightsTheComingOneAndWaitsForATap) {
  auto& overlay = MakeOverlay<BattleSceneMoveAnimationMapClear>();
  overlay.Initialize(E_Direction4::Up, *hero, *view, *battle->DataWorld);
  auto hidden = overlay.HideAsync({}, nullptr, nullptr);
  Loop::Run(2);
  auto items = overlay._root->Host().GetAllInChildren<BattleSceneMoveAnimationMapClearItem>();
  ASSERT_EQ(items.size(), 1u);
  EXPECT_TRUE(items[0]->_active->ActiveSelf());
  EXPECT_FALSE(hidden.Done());
  auto disc = items[0]->Host().Position() + glm::vec3(70, 0, 0);
  EXPECT_EQ(
      Screen::Capture()->At(static_cast<int>(disc.x), static_cast<int>(Screen::Size().y - disc.y)).Format(),
      "#B8403AFF")
      << "the boss's map";
  overlay._touch->Click();
  Loop::Run(0.3);
  EXPECT_TRUE(hidden.Done());
}

// The popup that should offer it has been closed before.
TEST_F(StagingTest, AStrayDogWaitsForATagAndLetsTheHeroGoOnIfItsRelicCantBeTaken) {
  auto stick = std::make_shared<Stick>();
  battle->Controller = stick;
  auto met = MeetDog();
  App::Popup->CloseAllPopup();
  auto dogs = Object::FindAll<GoPomeranian>();
  ASSERT_EQ(dogs.size(), 1u);
  battle->IsPlayingTagSkillAnimation = true;
  dogs[0]->OnEnter.Publish({});
  Loop::Run(0.1);
  auto& body = *dogs[0]->_targetObject;
  // The product of two unit vectors is the cosine of the angle between them; above 0.99 they are
  // about eight degrees apart at most.
  EXPECT_GT(glm::dot(body.Forward(), glm::normalize(hero->Position() - body.Position())), 0.99f)
      << "it looks at him";
  EXPECT_TRUE(stick->isOn);
  EXPECT_FALSE(met.Done());
  // Only now does the event go on. It fails, and the hero must not be left without his stick,
  // hidden, or with the event's camera still on.
  battle->IsPlayingTagSkillAnimation = false;
  Loop::Run(0.1);
  EXPECT_TRUE(met.Failed());
  EXPECT_TRUE(stick->isOn);
  EXPECT_FALSE(hero->IsSystemInvisibilityOn());
  EXPECT_FALSE(view->_event->Host().ActiveSelf());
  App::Popup = nullptr;
}

TEST_F(StagingTest, ADogLetsTheHeroGoOnIfItsPopupLacksAButton) {
  auto stick = std::make_shared<Stick>();
  battle->Controller = stick;
  auto bare = Object::CreateAsleep("Bare");
  bare->Add<PopupRelicSelect>();
  assets.Add("Prefabs/UI/Popup/PopupRelicSelect", std::make_shared<Template>(bare));
  auto met = MeetDog();
  battle->OnCreateHeros.Publish();
  Object::FindAll<GoPomeranian>().at(0)->OnEnter.Publish({});
  Loop::Run(0.1);
  EXPECT_TRUE(met.Failed());
  EXPECT_TRUE(stick->isOn);
  App::Popup = nullptr;
}

TEST_F(StagingTest, ADogThatComesLateStaysAwayFromWhoHasLeft) {
  // The slow loader has to be in place before the dog is met. The battle is left while the dog is
  // still loading, and the event has to end as cancelled, even though the loop runs on.
  AssetServices::Loader = std::make_shared<SlowLoader>("NPC/Pomeranian/NPC_Pomeranian");
  auto met = MeetDog();
  battle->Abandon();
  Loop::Run(1.5);
  EXPECT_TRUE(met.WasCancelled());
  App::Popup = nullptr;
}

TEST_F(StagingTest, AMaskReachesItsEffect) {
  auto picture = std::make_shared<Texture>(2, 2);
  assets.Add("StageAssets/Grove/Mask/Pond_Mask", picture);
  auto& mask = Object::Create("Water").Add<BattleBGMask>();
  mask._targetMaskingParticleSystem = mask.Host().Add<SpriteRenderer>();
  mask.InitializeAsync("Grove", "Pond_Mask").Forget();
  Loop::Run(0.1);
  auto& look = mask._targetMaskingParticleSystem->overrides;
  EXPECT_EQ(look.Get<std::shared_ptr<Texture>>("_Mask_Tex"), picture);
  EXPECT_EQ(look.Get<int>("_Mask_On"), 1);
}

TEST_F(StagingTest, ACameraIsCopiedSmallerAndTinted) {
  auto& camera = Object::Create("Small").Add<Camera>();
  camera.target = std::make_shared<Texture>(30, 64);
  camera.background = Color::white;
  camera.layers = 0;
  auto& blit = camera.Host().Add<BlitToGlobalTexture>();
  auto red = std::make_shared<Material>();
  red->Set("_BaseColor", Color(1, 0, 0, 1));
  blit.material = red;
  blit.downsample = 3;
  Loop::Run(0.1);
  auto copy = BlitToGlobalTexture::Find("_BlitToGlobalTexture");
  ASSERT_TRUE(copy);
  // 30 / 3 is 10 and 64 / 3 is 21, the rest being dropped. No layer is drawn, so the picture is
  // plain white, and white times red is red.
  EXPECT_EQ(copy->Bounds(), (PixelBox{0, 0, 10, 21}));
  EXPECT_EQ(copy->Pixels()[0], (Texture::Pixel{255, 0, 0, 255}));
}

TEST_F(StagingTest, TheFightsClockGoesOnAfterAContinue) {
  BattleEventCollector counts;
  counts.Start(*battle);
  battle->OnBattleStart.Publish();
  Loop::Run(5.2);
  battle->OnGameOver.Publish();
  EXPECT_EQ(counts.BattleTimeSec, 5);
  battle->OnContinue.Publish();
  Loop::Run(3);
  battle->OnBattleClear.Publish();
  // The clock is not set back by the continue but adds to what it had: 5.2 + 3 is 8.2, of which
  // the whole seconds count.
  EXPECT_EQ(counts.BattleTimeSec, 8);
  counts.Stop();
  battle->OnGameEnd.Publish();
  EXPECT_EQ(counts.RemainingHpPercentage, 100);
}

// Whoever goes on has no star for a run without a revival, also where he fell in a room that was won.
TEST_F(StagingTest, EveryContinueCounts) {
  BattleEventCollector counts;
  counts.Start(*battle);
  battle->OnContinue.Publish();
  counts.Stop();
  // Stop does not end the counting of continues: this one comes after it and still makes two.
  battle->OnContinue.Publish();
  EXPECT_EQ(counts.ReviveCount, 2);
}

}  // namespace
}  // namespace Korvane
