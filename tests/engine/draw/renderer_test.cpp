/*
 * Checks the software renderer's coverage and blending, the PNG round trip of textures, and the
 * Painter's sliced sprites and shadows built on them. Colours are multiplied by their alpha
 * throughout, which the expected numbers rely on. Renderer tests set a target and pass triangles
 * directly, while Painter tests draw in a block of their own, so that the painter is gone before
 * the pixels are read.
 */
#include "engine/draw/soft_renderer.h"

#include <gmock/gmock.h>

#include "engine/draw/painter.h"

namespace engine {
namespace {

// Black at half alpha: its colour stays zero when multiplied, so alpha alone records the coverage.
Texture::Pixel Half() { return {0, 0, 0, 128}; }

TEST(SoftRenderer, TrianglesShareEachPixelOnce) {
  Texture target(64, 64);
  Texture white(1, 1, {{255, 255, 255, 255}});
  SoftRenderer renderer;
  renderer.SetTarget(&target);
  // A turned square in four triangles around a middle point.
  std::vector<Vertex> corners;
  for (glm::vec2 at : {glm::vec2(31.3f, 4.1f), {59.2f, 30.7f}, {33.9f, 60.4f}, {5.6f, 33.2f}, {32.5f, 31.5f}})
    corners.push_back({at, Half(), {0.5f, 0.5f}});
  // All four triangles meet at corner 4, so the inner edges are shared by two triangles and the
  // middle by four.
  renderer.Draw(white, corners, std::vector{0, 1, 4, 1, 2, 4, 2, 3, 4, 3, 0, 4}, target.Bounds(),
                Blend::Over);
  int covered = 0;
  for (auto& pixel : target.Pixels()) {
    // A pixel painted twice would come to 128 + 128 × 127 / 255, about 192. A gap leaves 0, which
    // passes here and is caught by the count below.
    EXPECT_TRUE(pixel[3] == 0 || pixel[3] == 128) << int{pixel[3]};
    covered += pixel[3] == 128;
  }
  // 1512 is the square's area by its corner coordinates; the tolerance allows for pixels that the
  // outline cuts.
  EXPECT_NEAR(covered, 1512, 8);
}

TEST(SoftRenderer, BlendsMultipliedColors) {
  Texture white(1, 1, {{255, 255, 255, 255}});
  Texture target(3, 1, std::vector<Texture::Pixel>(3, {100, 100, 100, 255}));
  SoftRenderer renderer;
  renderer.SetTarget(&target);
  // Covers just the pixel at x with two triangles, so each blend can be read off its own pixel.
  auto draw = [&](float x, Texture::Pixel color, Blend blend) {
    std::vector<Vertex> corners{
        {{x, 0}, color, {}}, {{x + 1, 0}, color, {}}, {{x + 1, 1}, color, {}}, {{x, 1}, color, {}}};
    renderer.Draw(white, corners, std::vector{0, 1, 2, 0, 2, 3}, target.Bounds(), blend);
  };
  draw(0, {128, 0, 0, 128}, Blend::Over);
  draw(1, {200, 200, 0, 0}, Blend::Over);  // only adds light
  draw(2, {0, 0, 0, 51}, Blend::Mask);
  // Over keeps 127/255 of what was there: 100 becomes 50, and red gains 128.
  EXPECT_EQ(target.Pixels()[0], (Texture::Pixel{178, 50, 50, 255}));
  // With alpha 0 nothing is taken away: 200 + 100 is capped at 255, and blue stays 100.
  EXPECT_EQ(target.Pixels()[1], (Texture::Pixel{255, 255, 100, 255}));
  // Mask scales everything by 51/255, a fifth, alpha included: 100 becomes 20 and 255 becomes 51.
  EXPECT_EQ(target.Pixels()[2], (Texture::Pixel{20, 20, 20, 51}));
}

TEST(Texture, SurvivesItsFile) {
  Texture texture(2, 1, {{255, 0, 0, 255}, {64, 32, 0, 128}});
  auto read = Texture::Decode(texture.EncodePng());
  EXPECT_EQ(read->Pixels(), texture.Pixels());
  // Another program's file, with one pixel, a half transparent orange.
  using namespace std::string_literals;
  auto orange =
      "\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\0\1\0\0\0\1\x08\6\0\0\0\x1F\x15\xC4\x89\0\0\0\rIDAT"
      "x\332c\xF8\xDF\xC0\xD0\0\0\6\1\2\0\322b\2359\0\0\0\0IEND\256B`\x82"s;
  // Decoding multiplies by alpha, so a red of 128 at alpha 128 is full red.
  EXPECT_EQ(Texture::Decode(orange)->Pixels(), (std::vector<Texture::Pixel>{{128, 64, 0, 128}}));
  EXPECT_ANY_THROW(Texture::Decode("no picture"));
}

TEST(Painter, KeepsTheCornersOfSlicedSprites) {
  // Red corners of 2 × 2 around green.
  auto texture = std::make_shared<Texture>(6, 6, std::vector<Texture::Pixel>(36, {0, 255, 0, 255}));
  for (int x : {0, 1, 4, 5})
    for (int y : {0, 1, 4, 5}) texture->Row(y)[x] = {255, 0, 0, 255};
  // The border of 2 on each side marks the corners that must not be stretched.
  auto sprite = Sprite::Of(texture, {0, 0}, {6, 6}, glm::vec4(2));
  Texture target(40, 20);
  {
    Painter painter(&target, {40, 20}, Painter::ScreenView({40, 20}));
    painter.Draw(*sprite, {{0, 0}, {40, 20}}, Color::white, true);
  }
  int red = 0;
  for (auto& pixel : target.Pixels()) red += pixel == Texture::Pixel{255, 0, 0, 255};
  // Four corners of 2 × 2, as many as in the sprite, although the target is far larger.
  EXPECT_EQ(red, 16);
  EXPECT_EQ(target.At(1, 1), Color::red);
  EXPECT_EQ(target.At(38, 18), Color::red);
  EXPECT_EQ(target.At(20, 10), (Color{0, 1, 0}));
}

// A shadow's picture is painted while others are drawn.
TEST(Painter, KeepsWhatWasDrawnBeforeANewShadow) {
  auto panel = Sprite::Of(std::make_shared<Texture>(6, 6, std::vector<Texture::Pixel>(36, {0, 0, 0, 255})),
                          {0, 0}, {6, 6}, glm::vec4(2));
  Texture target(40, 20);
  {
    Painter painter(&target, {40, 20}, Painter::ScreenView({40, 20}));
    painter.Fill({{0, 0}, {10, 20}}, Color::red);
    Painter::Shape shadow{.color = Color::blue, .grown = 2};
    painter.SetShape(&shadow);
    painter.Draw(*panel, {{25, 5}, {35, 15}}, Color::white, true);
  }
  EXPECT_EQ(target.At(5, 10), Color::red);
  // The panel's own pixels are black, so blue here comes from the shape's colour.
  EXPECT_EQ(target.At(30, 10), Color::blue);
}

}  // namespace
}  // namespace engine
