/*
 * Runs the developers' previews and trials for a while and checks what they leave behind: objects,
 * active parts, positions, colours and log lines. The previews are wired by hand and then get one
 * frame, after which their selectors hold the options; only then is Play clicked. They share a
 * short clip, so a look before its end and one after it tell playing from finished.
 */
#include "app/workbench/previews.h"

#include "app/workbench/developer_parts.h"
#include "app/workbench/format_trial.h"
#include "app/workbench/motion_trials.h"
#include "engine/core/loop.h"
#include "engine/draw/camera.h"
#include "engine_test.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using PreviewsTest = EngineTest;

Shared<Clip> SlideOfOneSecond() {
  // Each key is a time and a value: x goes from 0 to 10 in one second.
  auto clip = std::make_shared<Clip>(FromJson<Clip>(R"({"tracks": {"position.x": "0 0, 1 10"}})"));
  clip->Finish();
  return clip;
}

TEST_F(PreviewsTest, OneCutinAtATime) {
  auto cutin = Object::CreateAsleep("Cutin");
  cutin->Add<AnimationClipPlayer>()._animationClip = SlideOfOneSecond();
  auto original = std::make_shared<Template>(cutin);
  // The selector shows only the last part of this path, "Fire".
  original->SetPath("Cutins/Fire");

  auto& preview = Object::Create("Preview").Add<CutinPreview>();
  preview.selector = Object::Create("Selector").Add<Dropdown>();
  preview.Play = Object::Create("Play").Add<Button>();
  preview.cutinList = {{.mainTemplate = original}};
  Loop::Frame();
  EXPECT_THAT(preview.selector->options, testing::ElementsAre("Fire"));
  preview.Play->Click();
  EXPECT_TRUE(Object::FindAnywhere("Cutin"));
  // This second click comes while the first cutin is still there. If it left that one behind, or
  // if its own were not removed at its end, the search below would find it.
  preview.Play->Click();
  Loop::Run(1.2);
  EXPECT_FALSE(Object::FindAnywhere("Cutin"));
}

TEST_F(PreviewsTest, ACaptionShowsWhatBelongsToItsElement) {
  auto& preview = Object::Create("Preview").Add<CutinPreview_Caption>();
  preview.selector = Object::Create("Selector").Add<Dropdown>();
  preview.Play = Object::Create("Play").Add<Button>();
  preview.cutinList = {{.mainTemplate = std::make_shared<Template>(Object::CreateAsleep("Cutin")),
                        .Attribute = fxAttribute::Fire}};
  auto &caption = Object::Create("Caption"), &fire = Object::Create("Fire"), &water = Object::Create("Water");
  // All parts start switched off, so those that are on later were switched on by the preview.
  for (auto* part : {&caption, &fire, &water}) part->SetActive(false);
  caption.Add<AnimationClipPlayer>()._animationClip = SlideOfOneSecond();
  preview.CaptionRoot = caption;
  preview.AttributeFire = {fire};
  preview.AttributeWater = {water};
  Loop::Frame();
  preview.Play->Click();
  Loop::Run(0.5);
  EXPECT_TRUE(caption.ActiveSelf() && fire.ActiveSelf() && !water.ActiveSelf());
  // Together with the half second before, this makes 1.2 seconds, past the end of the clip.
  Loop::Run(0.7);
  EXPECT_FALSE(caption.ActiveSelf() || fire.ActiveSelf());
}

TEST_F(PreviewsTest, TheChosenSummonPlays) {
  auto& stage = Object::Create("Preview");
  stage.Add<Animator>();
  auto& preview = stage.Add<SummonPreview>();
  preview.selector = Object::Create("Selector").Add<Dropdown>();
  preview.Play = Object::Create("Play").Add<Button>();
  preview.summonList = {{.rank = SummonRank::Ready_N},
                        {.rank = SummonRank::Result_UR, .clip = SlideOfOneSecond()}};
  Loop::Frame();
  EXPECT_THAT(preview.selector->options, testing::ElementsAre("Ready_N", "Result_UR"));
  // The second entry is the one with a clip.
  preview.selector->value = 1;
  preview.Play->Click();
  Loop::Run(0.5);
  // Half of the way from 0 to 10 is 5; the tolerance of 1 equals a tenth of a second of movement.
  EXPECT_NEAR(stage.Position().x, 5, 1);
}

TEST_F(PreviewsTest, TheTrialOfFormatsLogsWhatItReads) {
  TempFolder folder;
  // The record has a field that the type doesn't take and lacks one that it does. The expected log
  // line leaves out "Other" and shows "MyClass" as null.
  auto record = WriteMessagePack(ParseJson(R"({"MyString": "a", "Other": [1], "MyInt": 4})"));
  Files::Write(folder / "shipped/Resources/testquill.bytes", record);
  Files::Write(folder / "shipped/Resources/ResourceList.bytes", "\x81\xA1x\x92\x02\x03");
  std::vector<std::string> lines;
  // The listener must be there before the component gets its frame, or the lines logged in it
  // would be missed.
  LogListener listener([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
  Object::Create("Trial").Add<testquill>();
  Loop::Frame();
  testquill::LogResourceList();
  testquill::LogTestRecord();
  EXPECT_THAT(lines,
              testing::IsSupersetOf({"cXVpbGw=", "x 2 3", R"({"MyInt":4,"MyClass":null,"MyString":"a"})"}));
  EXPECT_EQ(ToMessagePackMap(testmsg()), "\x81\xA9test_list\x90");
  // The literal is split because a hex escape takes in every hex digit that follows, and the
  // letter a is one.
  EXPECT_EQ(ToMessagePack(TestQuill2{"a", 1}),
            "\x92\xA1"
            "a\x01");
}

TEST_F(PreviewsTest, TheTrialsOfMotionActOnTheirTargets) {
  auto& smooth = Object::Create("Follower").Add<SmoothTest>();
  smooth.target = Object::Create("Target");
  // 350 degrees is a turn of only 10 the other way round. The follower has to end up facing almost
  // as its target does: a distance of 0.05 between the two directions is about 3 degrees.
  smooth.target->SetAngles({0, 350, 0});
  smooth.rotateSpeed = 10;
  smooth.backColor = Color::red;
  auto& camera = Object::Create("Camera").Add<Camera>();
  auto& trial = Object::Create("Trial").Add<TestTimeLine>();
  trial.bindAnimator = trial.Host().Add<Animator>();
  trial.timeline = trial.Host().Add<TimelinePlayer>();
  trial.timeline->timeline = std::make_shared<Timeline>(
      FromJson<Timeline>(R"({"tracks": [{"class": "AnimationTrack", "name": "Hero"}]})"));
  Loop::Run(2);
  EXPECT_NEAR(smooth.target->Position().x, 2, 0.01);
  EXPECT_LT(glm::distance(smooth.Host().Forward(), smooth.target->Forward()), 0.05f);
  EXPECT_NEAR(camera.background.r, 1, 0.01);
  EXPECT_EQ(trial.timeline->Bound("Hero"), &trial.Host());
  EXPECT_TRUE(Logged("True"));
}

}  // namespace
}  // namespace Korvane
