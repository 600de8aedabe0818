/*
 * Checks that painting only the changed parts of a picture gives exactly what painting all of it
 * would. The fixture runs the same Paint through a Repainter, which keeps its picture between
 * updates, and through a fresh SoftRenderer, and compares every pixel. Two further tests secure
 * what this rests on: results must depend neither on how the area is divided nor on where a sprite
 * lies in its texture.
 */
#include "engine/draw/repainter.h"

#include <gmock/gmock.h>

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"

namespace engine {
namespace {

class RepainterTest : public testing::Test {
 protected:
  // Draws one of each kind of thing, the same way for either renderer; any difference between the
  // results is thus the renderer's doing.
  void Paint(Texture& target, Renderer& renderer) {
    glm::vec2 size(200, 300);
    {
      // The inset is a target first and a source further down, so its painter is closed before the
      // main one starts. Its change reaches the picture only through that later draw.
      Painter painter(&_inset, {8, 8}, Painter::ScreenView({8, 8}), &renderer);
      painter.Fill({{0, 0}, {8, 8}}, _insetColor);
    }
    Painter painter(&target, size, Painter::ScreenView(size), &renderer);
    renderer.Clear(Color::gray, target.Bounds());
    painter.Fill({{0, 0}, size}, {0, 0, 1, 0.3f});
    for (auto place : _spots) painter.Fill({place, place + 20.0f}, {1, 0, 0, 0.5f});
    painter.DrawTexture(_inset, {{0, 0}, {1, 1}}, {{170, 10}, {190, 30}}, Color::white);
    painter.DrawTexture(_photo, {{0, 0}, {1, 1}}, {{10, 140}, {30, 160}}, Color::white);
    painter.BeginMasked();
    painter.Fill({{60, 100}, {100, 290}}, {0, 1, 0, 0.5f});
    painter.BeginMask();
    painter.Draw(*FindBuiltinSprite("Ball"), {{50, 120}, {110, 280}}, Color::white);
    painter.EndMasked();
    painter.DrawLimb({150, 60}, 20, {190, 200}, 5, {1, 0, 1, 0.5f});
  }

  // How many pixels that took.
  int UpdateAndCompare() {
    int pixels = 0;
    // Update returns the boxes that it painted anew; their areas add up to the work done.
    for (auto part : _repainter.Update(_picture, [this] { Paint(_picture, _repainter); }))
      pixels += part.Width() * part.Height();
    Texture whole(200, 300);
    SoftRenderer plain;
    Paint(whole, plain);
    // Compared inside EXPECT_TRUE, so a failure doesn't print 60,000 pixels twice.
    EXPECT_TRUE(_picture.Pixels() == whole.Pixels());
    return pixels;
  }

  Repainter _repainter;
  // Nothing paints _photo through a renderer; a test that alters it has to report the change
  // itself.
  Texture _picture{200, 300}, _inset{8, 8}, _photo{1, 1, {{0, 255, 0, 255}}};
  Color _insetColor = Color::white;
  std::vector<glm::vec2> _spots{{50, 40}, {120, 250}};
};

// Else it would depend on what changed when, by a shade.
TEST_F(RepainterTest, APictureIsTheSameInWhateverPartsItIsPainted) {
  Texture photo(97, 41);
  for (int y = 0; y < photo.Height(); ++y)
    for (int x = 0; x < photo.Width(); ++x)
      photo.Row(y)[x] = {static_cast<uint8_t>(x * 37), static_cast<uint8_t>(y * 53), 0, 255};
  SoftRenderer renderer;
  auto paint = [&](Texture& target, PixelBox part) {
    renderer.SetTarget(&target);
    auto draw = [&](std::array<glm::vec2, 4> corners) {
      std::vector<Vertex> vertices;
      // Runs around the photo: corners 0 to 3 get (0, 0), (1, 0), (1, 1) and (0, 1).
      for (int i = 0; i < 4; ++i)
        vertices.push_back(
            {corners[static_cast<size_t>(i)], {200, 200, 200, 200}, {i == 1 || i == 2, i > 1}});
      renderer.Draw(photo, vertices, std::array{0, 1, 2, 0, 2, 3}, part, Blend::Over);
    };
    // One upright and one slanted shape, both off the pixel grid, where rounding would show.
    draw({{{3.3f, 5.1f}, {170.7f, 5.1f}, {170.7f, 29.9f}, {3.3f, 29.9f}}});
    draw({{{20.3f, 60.1f}, {190.7f, 95.2f}, {150.4f, 280.6f}, {5.9f, 230.3f}}});
  };
  Texture whole(200, 300), inParts(200, 300);
  paint(whole, whole.Bounds());
  for (int left = 0, width = 25; left < 200; left += width) {
    // Four strips of 25 up to here, then a hundred of a single pixel, so a seam falls at every
    // column of the right half.
    if (left == 100) width = 1;
    paint(inParts, {left, 0, left + width, 300});
  }
  EXPECT_TRUE(whole.Pixels() == inParts.Pixels());
}

// Many share one, and find their places in the order in which they are first drawn.
TEST_F(RepainterTest, APictureIsTheSameWhereverItLiesInItsTexture) {
  auto paint = [](int left, int top) {
    constexpr int width = 90, height = 60;
    auto page = std::make_shared<Texture>(2032, 1016);
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        page->Row(top + y)[left + x] = {static_cast<uint8_t>(x * 37), static_cast<uint8_t>(y * 53), 0, 255};
    // Sprites count from the bottom and rows from the top: with top = 2 the corner is at 1016 - 2
    // - 60 = 954.
    auto sprite = Sprite::Of(page, {left, page->Height() - top - height}, {width, height});
    Texture target(200, 300);
    {
      SoftRenderer renderer;
      Painter painter(&target, {200, 300}, Painter::ScreenView({200, 300}), &renderer);
      // The sprite is shrunk, then enlarged, then turned, then bent into a band, to cover each way
      // of reading the page.
      painter.Draw(*sprite, {{3.3f, 5.1f}, {58.6f, 43.7f}}, Color::white);
      painter.Draw(*sprite, {{3.3f, 60.1f}, {190.7f, 290.3f}}, Color::white);
      painter.DrawTurned(*sprite, {120.4f, 40.2f}, {41.3f, 23.9f}, {-17.2f, 29.6f}, Color::white);
      painter.DrawBand(
          *sprite, std::array<Painter::BandPoint, 2>{{{{70.1f, 60.3f}, {66.2f, 100.8f}, Color::white},
                                                      {{180.7f, 70.9f}, {190.4f, 110.6f}, Color::white, 1}}});
    }
    return target.Pixels();
  };
  // The far place has large coordinates, whose rounding differs from that of the near one.
  EXPECT_TRUE(paint(2, 2) == paint(1901, 907));
}

TEST_F(RepainterTest, PaintsOnlyWhatChangesAndMissesNothing) {
  constexpr int all = 200 * 300;
  // Less than 15,000 pixels, yet not none.
  auto aLittle = testing::AllOf(testing::Gt(0), testing::Lt(all / 4));
  EXPECT_EQ(UpdateAndCompare(), all);
  EXPECT_EQ(UpdateAndCompare(), 0);

  // The spots are 20 wide and move by 25, so old and new places are apart and both need painting.
  for (auto& spot : _spots) spot.x += 25;
  EXPECT_THAT(UpdateAndCompare(), aLittle);
  // A spot that is no longer drawn still has to be wiped from the picture.
  _spots.pop_back();
  EXPECT_THAT(UpdateAndCompare(), aLittle);
  _insetColor = Color::black;
  EXPECT_THAT(UpdateAndCompare(), aLittle);

  _photo.Row(0)[0] = {255, 255, 0, 255};
  // Writing to a row tells nobody, so the repainter learns of the new colour only from this call.
  _photo.MarkChanged(_photo.Bounds());
  EXPECT_GT(UpdateAndCompare(), 0);
  EXPECT_EQ(UpdateAndCompare(), 0);
}

}  // namespace
}  // namespace engine
