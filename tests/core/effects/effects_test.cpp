/*
 * Builds small scenes, advances the loop by fixed stretches of time and checks what the effect
 * components did to cameras, materials, transforms, animators and spawned copies. The fixtures
 * build on one another: the base supplies one scene object, and the outline and animator fixtures
 * attach the parts they need to it. Most checks sit shortly before or after the moment something
 * is due, so the run lengths belong to the expectations. The time scale test needs no scene, but
 * it works on static state and must put that back itself.
 */
#include "core/effects/effect_adjusters.h"
#include "core/effects/look_at_target_for_character.h"
#include "core/effects/outline_color_changer.h"
#include "core/effects/post_exposure_driver.h"
#include "core/effects/random_animations.h"
#include "core/effects/time_scale_controller.h"
#include "core/effects/vfx_rotation.h"
#include "core/effects/vfx_spawner.h"
#include "core/effects/wait_for_animator_transition.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/reflect/json.h"
#include "engine_test.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {
namespace {

class EffectsTest : public EngineTest {
 protected:
  // Created before the members of derived fixtures are initialised, which is why those can add
  // their components to it.
  Object& object = Object::Create("Effect");
};

TEST_F(EffectsTest, ExposureDarkensAndBrightensThePicture) {
  object.Add<Camera>().background = Color(0.5f, 0.5f, 0.5f, 1);
  auto& driver = object.Add<PostExposureDriver>();
  // On a grey of 0.5, exposure -1 halves the value to 0.25. Exposure +1 does not double it but
  // covers half the way to white: 0.5 + 0.5 * 0.5 = 0.75. Zero comes last to show that the earlier
  // change is withdrawn.
  for (auto [exposure, grey] : {std::pair(-1.0f, 0.25f), {1.0f, 0.75f}, {0.0f, 0.5f}}) {
    driver.exposure = exposure;
    Loop::Run(0.1);
    EXPECT_NEAR(Screen::Capture()->At(10, 10).r, grey, 0.01f) << exposure;
  }
}

// ── Outlines ──

struct Outlines : IAssetLoader {
  Task<AssetRef> LoadAsync(std::string path, AssetKind) override {
    // The delay leaves a gap between request and answer in which a test can switch the outline off
    // again. Any path but the glow one then yields null, which stands for a file that is not
    // there.
    co_await Delay(0.1);
    co_return path == "Configuration/Glow" ? meta : nullptr;
  }
  std::shared_ptr<OutlineChangeMeta> meta = std::make_shared<OutlineChangeMeta>();
};

class OutlineTest : public EffectsTest {
 protected:
  // The members below are initialised before this body runs, so the loader, renderer and changer
  // already exist here. The skin has no rim light properties, which matters for the check that
  // they are removed again.
  OutlineTest() {
    AssetServices::Loader = outlines;
    auto skin = std::make_shared<Material>();
    skin->Set("_Outline_Width", 3);
    skin->Set("_Outline_Color", Color::black);
    body.materials = {skin};
    changer._renderers = {body};
    outlines->meta->OutlineChange.WidthMultiplier = 1.5f;
  }
  // The loader is static and would otherwise outlive the test that installed it.
  ~OutlineTest() override { AssetServices::Loader = nullptr; }
  Material& Skin() { return *body.OwnMaterials()[0]; }
  int Width() { return Skin().Get<int>("_Outline_Width"); }

  std::shared_ptr<Outlines> outlines = std::make_shared<Outlines>();
  SpriteRenderer& body = object.Add<SpriteRenderer>();
  OutlineColorChanger& changer = object.Add<OutlineColorChanger>();
};

TEST_F(OutlineTest, GlowsBackAndForthAndGivesTheOldLookBack) {
  auto& rim = outlines->meta->RimLightChange;
  rim.IsRimLightOn = true;
  rim.FirstPower = 0;
  rim.SecondPower = 4;
  // The second turn enables the glow while it is still running. The width must come from the
  // original again: 3 * 1.5 = 4.5, kept as the whole number 4. Starting from the widened 4 would
  // give 6.
  for (int turn = 0; turn < 2; ++turn) {
    changer.EnableOutlineColorChange("Glow");
    // Loading takes 0.1 of this, so the glow has run for about 0.8 seconds and is near its second
    // colour and power. The following 0.75 seconds bring it back near the first.
    Loop::Run(0.9);
    EXPECT_EQ(Width(), 4);
    EXPECT_GT(Skin().Get<Color>("_Outline_Color").g, 0.8f);
    EXPECT_GT(Skin().Get<float>("_RimLight_Power"), 3.5f);
    Loop::Run(0.75);
    EXPECT_LT(Skin().Get<Color>("_Outline_Color").g, 0.2f);
  }
  changer.DisableOutlineColorChange();
  Loop::Run(0.5);
  EXPECT_EQ(Width(), 3);
  EXPECT_EQ(Skin().Get<Color>("_Outline_Color"), Color::black);
  // The property was not on the material before, so restoring means taking it away, not setting it
  // to zero.
  EXPECT_FALSE(Skin().Has("_RimLight"));
}

TEST_F(OutlineTest, StaysOffWhenSwitchedOffWhileItLoads) {
  changer.EnableOutlineColorChange("Glow");
  // Comes while the file is still loading. The answer arrives 0.1 seconds later and must not be
  // applied, so the width stays 3.
  changer.DisableOutlineColorChange();
  changer.EnableOutlineColorChange("Missing");
  Loop::Run(0.3);
  EXPECT_EQ(Width(), 3);
  EXPECT_TRUE(Logged("OutlineColorChanger outline meta file unavailable : Missing"));
}

// ── Turning ──

TEST_F(EffectsTest, APartFollowsTheTargetInItsTeamsTime) {
  auto& head = Object::Create("Head", &object);
  auto& target = Object::Create("Target");
  // The height of 3 must not count: the direction ends at x = 1, whereas aiming at the point
  // itself would give 5 / sqrt(34), about 0.86.
  target.SetPosition({5, 3, 0});
  auto& look = object.Add<LookAtTargetForCharacter>();
  look._targetTrm = head;
  look._rotationSpeed = 1;
  float pace = 0;
  // The second function supplies the time that passes for the part. With pace 0 the loop runs but
  // the head stands still, as it would for a halted team.
  look.Initialize([&] { return Ptr(target); }, [&] { return Time::Delta() * pace; });
  Loop::Run(0.5);
  EXPECT_NEAR(look.GetDirection().x, 0, 1e-4f);
  pace = 1;
  Loop::Run(0.5);
  // A speed of 1 is one radian per second, so half a second gives sin(0.5). The next two seconds
  // are more than the rest of the quarter turn, and the head stops at the target without
  // overshooting.
  EXPECT_NEAR(look.GetDirection().x, std::sin(0.5f), 0.05f);
  Loop::Run(2);
  EXPECT_NEAR(look.GetDirection().x, 1, 1e-3f);
  look.Off();
  target.SetPosition({-5, 0, 0});
  Loop::Run(1);
  EXPECT_NEAR(look.GetDirection().x, 1, 1e-3f);
}

TEST_F(EffectsTest, TurnsOnceOrOverAndOver) {
  auto& rotation = object.Add<VfxRotation>();
  rotation._targetRotation = {0, 90, 0};
  Loop::Run(1);
  EXPECT_EQ(object.LocalAngles().y, 0);
  // A duration of zero applies the whole rotation at once when the object becomes active, so no
  // frame is run before the check.
  rotation._duration = 0;
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_NEAR(object.LocalAngles().y, 90, 0.01f);
  rotation._duration = 1;
  // One target rotation per second, repeated: 90 degrees from before plus 1.5 * 90 = 135 makes
  // 225. The new duration works without activating the object again.
  Loop::Run(1.5);
  EXPECT_NEAR(object.Forward().x, std::sin(glm::radians(225.0f)), 0.1f);
}

// ── Waiting ──

class TransitionTest : public EffectsTest {
 protected:
  // Hit can be entered from any state by its trigger, with a blend of 0.1 seconds, and returns to
  // Idle without a condition. The one frame at the end puts the animator into its first state
  // before a test sets a trigger.
  TransitionTest() {
    auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(R"({
      "clips": {"Idle": {"length": 1, "loop": true}, "Hit": {"length": 0.5}},
      "layers": [{"name": "Base", "states": [{"name": "Idle", "clip": "Idle"},
                                             {"name": "Hit", "clip": "Hit", "next": [{"to": "Idle"}]}],
                  "any": [{"to": "Hit", "when": "Hit", "duration": 0.1}]}]})"));
    graph->Finish();
    animator.SetGraph(graph);
    Loop::Frame();
  }
  Animator& animator = object.Add<Animator>();
};

TEST_F(TransitionTest, WaitsOutWhatATriggerStarts) {
  animator.SetTrigger("Hit");
  auto wait = WaitForAnimatorTransition(animator, 0, true, "Hit");
  // Hit lasts 0.5 seconds, so the wait is still open at 0.4 and over by 0.6.
  Loop::Run(0.4);
  EXPECT_FALSE(wait.Done());
  Loop::Run(0.2);
  EXPECT_TRUE(wait.Done());
}

TEST_F(TransitionTest, EndsWhenItsTriggerIsTakenBack) {
  Loop::Run(0.1);
  animator.SetTrigger("Hit");
  auto wait = WaitForAnimatorTransition(animator, 0, true, "Hit");
  // No frame has passed since the trigger was set, so Hit never begins. The wait has to notice
  // this, as no transition will come to end it.
  animator.ResetTrigger("Hit");
  Loop::Run(0.1);
  EXPECT_TRUE(wait.Done());
}

TEST_F(TransitionTest, EndsWhenItsChangeIsBrokenOff) {
  animator.SetTrigger("Hit");
  auto wait = WaitForAnimatorTransition(animator, 0, true, "Hit");
  // Half of the 0.1 second blend into Hit; Play then cuts it off before Hit has taken over.
  Loop::Run(0.05);
  animator.Play("Idle");
  Loop::Run(0.1);
  EXPECT_TRUE(wait.Done());
}

TEST_F(TransitionTest, GivesUpInTheEnd) {
  // The graph has no "Jump", so only the time limit can end this wait. The limit follows the
  // animator's speed: ten seconds at speed 0 do not use it up, while 3.6 seconds at speed 2, worth
  // 7.2, do.
  auto wait = WaitForAnimatorTransition(animator, 0, true, "Jump");
  animator.speed = 0;
  Loop::Run(10);
  EXPECT_FALSE(wait.Done());
  animator.speed = 2;
  Loop::Run(3.6);
  EXPECT_TRUE(wait.Done());
  EXPECT_TRUE(Logged("exception wait animator => Jump"));
  wait = WaitForAnimatorTransition(animator, 0, true);
  // An inactive object's animator makes no further progress, so the wait ends by the next frame
  // instead of running to its limit.
  object.SetActive(false);
  Loop::Frame();
  EXPECT_TRUE(wait.Done());
}

// ── Copies, particles, clips ──

TEST_F(EffectsTest, ATrailShownAgainStartsEmpty) {
  auto& trail = object.Add<TrailRenderer>();
  object.Add<TrailClearForDeactivate>();
  // A frame after each move lets the trail record points, so there is something to clear.
  for (float x : {1.0f, 2.0f, 3.0f}) {
    object.SetPosition({x, 0, 0});
    Loop::Frame();
  }
  EXPECT_GT(trail.PointCount(), 0);
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_EQ(trail.PointCount(), 0);
}

TEST_F(EffectsTest, OneStepOfExposureHalvesTheLight) {
  auto& camera = object.Add<Camera>();
  object.Add<PostExposureDriver>().exposure = -1;
  Loop::Frame();
  // The filter is black with an opacity of one half, which leaves 0.5 of the light for exposure
  // -1.
  EXPECT_EQ(camera.filter, (Color{0, 0, 0, 0.5f}));
}

TEST_F(EffectsTest, SpawnsItsCopiesAndTakesThemAway) {
  auto spark = Object::CreateAsleep("Spark");
  auto& spawner = object.Add<VfxSpawner>();
  spawner._templates = {std::make_shared<Template>(spark)};
  spawner._spawnCount = 3;
  // Copies are looked for among the scene's roots, not below the spawner, and count only while
  // active.
  auto count = [] {
    int sparks = 0;
    for (auto& root : Scenes::Active().Roots()) sparks += root->Name() == "Spark" && root->ActiveSelf();
    return sparks;
  };
  object.SetActive(false);
  object.SetActive(true);
  // Switching off after one second cancels the spawn that was still pending. The later run shows
  // that copies appear between 1.9 and 2.3 seconds after activation.
  Loop::Run(1);
  object.SetActive(false);
  Loop::Run(2);
  EXPECT_EQ(count(), 0);
  object.SetActive(true);
  Loop::Run(1.9);
  EXPECT_EQ(count(), 0);
  Loop::Run(0.4);
  EXPECT_EQ(count(), 3);
  Loop::Run(2.2);
  EXPECT_EQ(count(), 0);
  // One activation spawns one batch: after the three are gone, no more follow.
  Loop::Run(5);
  EXPECT_EQ(count(), 0);
}

TEST_F(EffectsTest, ClipsStartAnywhereAndGoOn) {
  auto clip = std::make_shared<Clip>(FromJson<Clip>(R"({"tracks": {"position.x": "0 0, 1 10"}})"));
  clip->Finish();
  // Created asleep so that the clip and start range are in place before the components wake.
  auto row = Object::CreateAsleep("Row");
  auto& player = row->Add<AnimationClipPlayer>();
  player._animationClip = clip;
  auto& starter = row->Add<AnimationRandomStarter>();
  // Equal limits take the chance out of the random start: 0.5 plus 0.2 seconds of play is 0.7 of
  // the clip, so x is 7.
  starter._startRangeMin = starter._startRangeMax = 0.5f;
  Object::Awaken(row, nullptr);
  Loop::Run(0.2);
  EXPECT_NEAR(row->LocalPosition().x, 7, 0.3f);
  Loop::Run(10.3);
  EXPECT_TRUE(player.IsPlaying());
  // After more than ten rounds of a one-second clip the time must have wrapped instead of adding
  // up.
  EXPECT_LT(player.NormalizedTime(), 1.1f);
}

// Requests below 1 are passed over, and the result is the lower of the base and what remains. With
// requests 0.5 and 2, base 1 gives 1 and base 3 gives 2; once "fast" is withdrawn, base 3 stands
// alone. The last lines reset the static state for later tests.
TEST(TimeScaleTest, TheLowestRequestCountsButNeverSlowsTheGame) {
  TimeScaleController::AddTimeScale("slow", 0.5f);
  TimeScaleController::AddTimeScale("fast", 2);
  EXPECT_EQ(TimeScaleController::GetTimeScale(), 1);
  TimeScaleController::SetBaseScale(3);
  TimeScaleController::SetTimeScale();
  EXPECT_EQ(TimeScaleController::GetTimeScale(), 2);
  TimeScaleController::RestoreTimeScale("fast");
  EXPECT_EQ(TimeScaleController::GetTimeScale(), 3);
  TimeScaleController::SetBaseScale(1);
  TimeScaleController::RestoreAll();
  EXPECT_EQ(TimeScaleController::GetTimeScale(), 1);
}

}  // namespace
}  // namespace Korvane
