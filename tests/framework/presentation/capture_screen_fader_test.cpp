/*
 * Freezes a picture over a cover object, lets it dissolve, and checks when the texture and the
 * cover go away, also when a second freeze follows a fade that was cut short.
 */
#include "framework/presentation/fader/capture_screen_fader.h"

#include "support/interface_test.h"

namespace Tarsel {
namespace {

using CaptureScreenFaderTest = InterfaceTest;

TEST_F(CaptureScreenFaderTest, HoldsThePictureUntilItHasDissolved) {
  auto& cover = Object::Create("Cover");
  auto& fader = Object::Create("Fader").Add<CaptureScreenFader>();
  fader._transitionEffect = cover.Add<CanvasGroup>();
  fader._rawImage = cover.Add<RawImage>();
  fader._loadingIcon = Object::Create("Icon");
  auto freeze = [&] {
    auto frozen = fader.FadeIn();
    Loop::Frame();
    EXPECT_TRUE(frozen.Done() && fader._rawImage->texture && cover.ActiveSelf());
    EXPECT_EQ(fader._transitionEffect->alpha, 1);
  };

  freeze();
  auto dissolved = fader.FadeOut(1);
  EXPECT_FALSE(fader._loadingIcon->ActiveSelf());
  // Half of the one-second fade is over, so the picture must still be there; the 0.6 below brings
  // the total to 1.1, past its end.
  Loop::Run(0.5);
  EXPECT_TRUE(fader._rawImage->texture && cover.ActiveSelf());
  Loop::Run(0.6);
  EXPECT_TRUE(dissolved.Done());
  EXPECT_FALSE(fader._rawImage->texture || cover.ActiveSelf());

  // The end of an earlier fade must not take the next picture away.
  freeze();
  fader.FadeOutImmediate();
  freeze();
  Loop::Run(0.5);
  EXPECT_TRUE(fader._rawImage->texture && cover.ActiveSelf());
  EXPECT_EQ(fader._transitionEffect->alpha, 1);
}

}  // namespace
}  // namespace Tarsel
