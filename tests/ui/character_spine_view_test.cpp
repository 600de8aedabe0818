/*
 * Drives the view of a speaking hero figure on a test canvas, with dialogue rows from memory and
 * plain templates for the figures. The fixture wires the view's parts by hand; a test adds its
 * lines, calls Enter to show a hero, moves time on with the loop and reads back the bubble's text
 * and the animation. Rows have to be there before Enter, which brings the greeting. The asset
 * loader and the server's clock are shared by the whole program, so the constructor sets both
 * anew.
 */
#include "ui/figures/character_spine_view.h"

#include "engine/io/files.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/server_time.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/slow_loader.h"
#include "support/temp_folder.h"
#include "ui/figures/spine_animation_event_bridge.h"
#include "ui/figures/spine_material_controller.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

class CharacterSpineViewTest : public InterfaceTest {
 protected:
  CharacterSpineViewTest() {
    AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(PlainTemplates());
    view._spineParent = Element("Figure", canvas);
    view._touch = Element("Touch", canvas).Add<Button>();
    // The bubble spans 350 to 450 units to the right and the touch area -50 to 50, so a tap on the
    // latter's centre doesn't land on the bubble.
    auto& bubble = Element("Bubble", canvas, {400, 0});
    view._typewriteTextRoot = bubble;
    view._typewriteText = bubble.Add<Label>().Host().Add<TypewriteText>();
    SetHour(10);
  }
  ~CharacterSpineViewTest() override {
    AssetServices::Loader = nullptr;
    GameDataManager::Instance() = {};
  }
  static void SetHour(int hour) { ServerTime::SetNow(DateTime::Of(2024, 5, 1, hour).Ticks); }
  void Line(std::string group, E_InterfaceDialogueType type, E_InterfaceDialogueRepeatType repeat, int from,
            int to) {
    rows.Add<InterfaceDialogueMaster>({.id = ++_lines,
                                       .GroupKey = group,
                                       .Type = static_cast<int>(type),
                                       .RepeatType = static_cast<int>(repeat),
                                       .TextDeleteDelay = 2,
                                       .DialogueKey = fmt::format("Line {}", _lines),
                                       .SpineAnimation = "Change",
                                       .Rate = 1,
                                       .SetTimeFrom = from,
                                       .SetTimeTo = to});
  }
  void Enter() {
    view.InitializeAsync("Spine_Aster", true, true, {"Home"}, "Aster").Get();
    Loop::Run(0.1);
  }
  // What it says now; empty while it is silent.
  std::string Said() const {
    return view._typewriteTextRoot->ActiveSelf() ? view._typewriteText->Get<Label>()->text : "";
  }
  std::string Animation() const { return view.SpineView()->Spine()->Current(0)->Animation; }

  MasterRows rows;
  UICharacterSpineDialogueView& view = canvas->Add<UICharacterSpineDialogueView>();

 private:
  int _lines = 0;
};

TEST_F(CharacterSpineViewTest, GreetsByTheHourAndAnswersATouch) {
  using enum E_InterfaceDialogueType;
  using enum E_InterfaceDialogueRepeatType;
  Line("Home", Greeting, OnceInRunGame, 0, 0);
  Line("Home", Greeting, Forever, 6, 12);
  Line("Home", Greeting, Forever, 22, 0);
  Line("Home", Touch, Forever, 0, 0);
  Line("Elsewhere", Touch, Forever, 0, 0);

  Enter();
  EXPECT_EQ(Said(), "Line 1");
  Enter();
  EXPECT_EQ(Said(), "Line 2") << "the first greeting comes once";
  SetHour(23);
  Enter();
  EXPECT_EQ(Said(), "Line 3");
  SetHour(13);
  Enter();
  EXPECT_EQ(Said(), "");

  Tap(view._touch->Host());
  Loop::Run(0.1);
  EXPECT_EQ(Said(), "Line 4");
  EXPECT_EQ(Animation(), "Change");
  Loop::Run(4);
  EXPECT_EQ(Said(), "") << "it goes by itself";
}

TEST_F(CharacterSpineViewTest, ALineThatIsStillToComeGoesWithItsHero) {
  rows.Add<InterfaceDialogueMaster>({.id = 1,
                                     .GroupKey = "Home",
                                     .Type = static_cast<int>(E_InterfaceDialogueType::Greeting),
                                     .RepeatType = static_cast<int>(E_InterfaceDialogueRepeatType::Forever),
                                     .TextStartDelay = 1,
                                     .TextDeleteDelay = 2,
                                     .DialogueKey = "Late",
                                     .SpineAnimation = "Change",
                                     .Rate = 1});
  Enter();
  Loop::Run(1);
  EXPECT_EQ(Said(), "Late");
  using Groups = std::vector<std::string>;
  for (auto& silent : {Groups{"Silent"}, Groups()}) {
    // Aster's line is due 1 s after the figure enters. Enter and the run below make 1.3 s, so it
    // would show by then if the change of hero left it pending, be the new hero's group without
    // lines or the list of groups empty.
    Enter();
    view.InitializeAsync("Spine_Doran", true, true, silent, "Doran").Get();
    Loop::Run(1.2);
    EXPECT_EQ(Said(), "") << silent.size();
  }
}

TEST_F(CharacterSpineViewTest, ShowsTheHeroWhoWasAskedForLast) {
  // Aster takes a second to load and so arrives after Doran, who was asked for later. After 2 s
  // both loads are over, and the late figure must neither stand beside the current one nor replace
  // it.
  AssetServices::Loader = std::make_shared<SlowLoader>("Spine/Character/Prefab/Spine_Aster");
  view.InitializeAsync("Spine_Aster", true, true, {}, "Aster").Forget();
  view.InitializeAsync("Spine_Doran", true, true, {}, "Doran").Forget();
  Loop::Run(2);
  EXPECT_EQ(view._spineParent->Children().size(), 1u);
  EXPECT_EQ(view.SpineView()->SpineName, "Spine_Doran");
}

TEST_F(CharacterSpineViewTest, IdlesUnlessItIsToldToDoSomething) {
  Enter();
  auto& figure = *view.SpineView();
  float turn = SkeletonGraphic::DurationOf("Idle_1");
  for (auto idle : {"Idle_1", "Idle_1", "Idle_2", "Idle_1"}) {
    EXPECT_EQ(Animation(), idle);
    Loop::Run(turn);
  }

  int done = 0;
  figure.SetAnimation("Cheer", false, [&] { ++done; });
  // The same animation is already playing, so this callback runs at once and adds 10. The first
  // one stays pending and adds its 1 at the end, which makes 11.
  figure.SetAnimation("Cheer", false, [&] { done += 10; });
  EXPECT_EQ(done, 10) << "it cheers already";
  Loop::Run(SkeletonGraphic::DurationOf("Cheer") + 0.1);
  EXPECT_EQ(done, 11);
  EXPECT_EQ(Animation(), "Idle_1");
}

TEST_F(CharacterSpineViewTest, AClipsEventNamesItsAnimation) {
  Enter();
  auto stage = Object::CreateAsleep("Stage");
  // Asleep, so that both fields are set before the components awaken.
  auto& bridge = stage->Add<UISpineAnimationEventBridge>();
  bridge._spineView = view.SpineView();
  bridge._aniEventBridge = stage->Add<UIAnimationEventBridge>();
  Object::Awaken(std::move(stage), nullptr);
  bridge._aniEventBridge->OnEventTrigger("Change");
  Loop::Run(5);
  EXPECT_EQ(Animation(), "Change");
}

TEST_F(CharacterSpineViewTest, AColourLaidOverAFigureFades) {
  Enter();
  auto& flash = canvas->Add<SpineMaterialController>();
  flash.targetSpine = view._spineParent;
  flash.StartPhase();
  // The fallback of -1 keeps a missing value from passing for a phase that has faded to 0.
  auto shown = [&] { return view.SpineView()->Spine()->material->Get("_FillPhase", -1.0f); };
  Loop::Run(0.5);
  EXPECT_NEAR(shown(), 0.5f, 0.05f);
  Loop::Run(0.6);
  EXPECT_EQ(shown(), 0);
}

TEST_F(CharacterSpineViewTest, AFigureIsPlacedForItsSceneAndGreyWhereItIsNotHeld) {
  TempFolder folder;
  // The folder's destructor puts back the paths that it found at the start, so this second change
  // is undone as well.
  Files::SetFolders(folder / "data", "sandbox/content");
  auto figure = SpineExtension::LoadSpineAsync(canvas, "Spine_Finch").Get();
  AssetServices::Loader = std::make_shared<ResourcesAssetLoader>();
  figure->InitializeAsync("Spine_Finch", false, true, nullptr, E_Scene::ScCharacterInfo).Get();
  EXPECT_LT(figure->Host().LocalScale().x, 1);
  EXPECT_LT(figure->Host().Rectangle()->anchoredPosition.y, 0);
  EXPECT_EQ(figure->Spine()->material->Tone, ImageTone::Grayscale);
}

}  // namespace
}  // namespace Korvane
