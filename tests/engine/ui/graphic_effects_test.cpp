/*
 * Draws an orange square with an effect on it and reads single pixels of the captured screen. Each
 * look captures anew, so a changed field of the effect shows in the next check without further
 * calls.
 */
#include "engine/ui/graphic_effects.h"

#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine_test.h"

namespace engine {
namespace {

// An orange square in the middle of a small black screen.
class GraphicEffectsTest : public EngineTest {
 protected:
  GraphicEffectsTest() {
    // A tenth of the design's 1080 by 1920, so the square of 400 units ends 20 pixels from the
    // middle.
    Screen::SetSize({108, 192});
    auto& canvas = Object::Create("Canvas").Add<Canvas>();
    image = &Object::Create("Square", &canvas.Host()).Add<Image>();
    image->Host().Rectangle()->SetSize({400, 400});
    image->sprite =
        Sprite::Of(std::make_shared<Texture>(40, 40, std::vector<Texture::Pixel>(1600, {255, 128, 0, 255})));
  }
  // The size outlives the test, so it is put back for those that follow.
  ~GraphicEffectsTest() override { Screen::SetSize({1080, 1920}); }
  // A tenth of the design's units from the middle.
  static Color Seen(int x, int y) { return Screen::Capture()->At(54 + x, 96 - y); }

  Image* image;
};

TEST_F(GraphicEffectsTest, Tones) {
  auto& effect = image->Host().Add<ImageEffect>();
  auto grey = Seen(0, 0);
  EXPECT_NEAR(grey.r, 0.299f + 0.587f / 2, 0.01f);
  EXPECT_EQ(grey.r, grey.b);
  effect.tone = ImageTone::Nega;
  EXPECT_NEAR(Seen(0, 0).b, 1, 0.01f);
  effect.strength = 0.5f;
  EXPECT_NEAR(Seen(0, 0).b, 0.5f, 0.01f);
  effect.SetEnabled(false);
  EXPECT_EQ(Seen(0, 0).b, 0);
}

TEST_F(GraphicEffectsTest, ShapesStandOutAroundTheGraphic) {
  auto& outline = image->Host().Add<OutlineEffect>();
  outline.color = Color::blue;
  outline.size = 40;
  EXPECT_EQ(Seen(0, 0).b, 0);
  // A size of 40 units adds 4 pixels: blue from 20 to 24, nothing at 26.
  EXPECT_GT(Seen(22, 0).b, 0.9f);
  EXPECT_EQ(Seen(26, 0).b, 0);
  outline.offset = {60, 0};
  EXPECT_GT(Seen(27, 0).b, 0.9f);
  // Shifted 6 pixels right, the shape starts at -18, hidden behind the square.
  EXPECT_EQ(Seen(-22, 0).b, 0);
}

TEST_F(GraphicEffectsTest, GradientRunsFromCornerToCorner) {
  auto& gradient = image->Host().Add<GradientEffect>();
  gradient.lowerLeft = gradient.lowerRight = Color::black;
  // Red climbs from 0 at -20 to 1 at 20, so about 0.05 here.
  EXPECT_LT(Seen(0, -18).r, 0.1f);
  EXPECT_NEAR(Seen(0, 0).r, 0.5f, 0.05f);
  EXPECT_GT(Seen(0, 18).r, 0.9f);
}

}  // namespace
}  // namespace engine
