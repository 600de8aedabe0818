/*
 * Clicks the play button of a cut-in preview twice in a row and checks that no cut-in is left once
 * the clip's time is over.
 */
#include "core/parts/previews.h"

#include "engine/core/loop.h"
#include "engine_test.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {
namespace {

using PreviewsTest = EngineTest;

TEST_F(PreviewsTest, OneCutinAtATime) {
  // Moves x from 0 to 10 within one second, which sets how long the cut-in lasts.
  auto clip = std::make_shared<Clip>(FromJson<Clip>(R"({"tracks": {"position.x": "0 0, 1 10"}})"));
  clip->Finish();
  auto cutin = Object::CreateAsleep("Cutin");
  cutin->Add<AnimationClipPlayer>()._animationClip = clip;
  auto original = std::make_shared<Template>(cutin);
  original->SetPath("Cutins/Fire");

  auto& preview = Object::Create("Preview").Add<CutinPreview>();
  preview.selector = Object::Create("Selector").Add<Dropdown>();
  preview.Play = Object::Create("Play").Add<Button>();
  preview.cutinList = {{.mainTemplate = original}};
  Loop::Frame();
  // The label is the last part of the path "Cutins/Fire".
  EXPECT_THAT(preview.selector->options, testing::ElementsAre("Fire"));
  preview.Play->Click();
  EXPECT_TRUE(Object::FindAnywhere("Cutin"));
  preview.Play->Click();
  // 1.2 s outlast the clip of one second, so a copy forgotten at the second click would still be
  // found.
  Loop::Run(1.2);
  EXPECT_FALSE(Object::FindAnywhere("Cutin"));
}

}  // namespace
}  // namespace Korvane
