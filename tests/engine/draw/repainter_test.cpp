#include "engine/draw/repainter.h"

#include <gmock/gmock.h>

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"

namespace engine {
namespace {

class RepainterTest : public testing::Test {
 protected:
  void Paint(Texture& target, Renderer& renderer) {
    glm::vec2 size(200, 300);
    {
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
    for (auto part : _repainter.Update(_picture, [this] { Paint(_picture, _repainter); }))
      pixels += part.Width() * part.Height();
    Texture whole(200, 300);
    SoftRenderer plain;
    Paint(whole, plain);
    EXPECT_TRUE(_picture.Pixels() == whole.Pixels());
    return pixels;
  }

  Repainter _repainter;
  Texture _picture{200, 300}, _inset{8, 8}, _photo{1, 1, {{0, 255, 0, 255}}};
  Color _insetColor = Color::white;
  std::vector<glm::vec2> _spots{{50, 40}, {120, 250}};
};

TEST_F(RepainterTest, PaintsOnlyWhatChangesAndMissesNothing) {
  constexpr int all = 200 * 300;
  auto aLittle = testing::AllOf(testing::Gt(0), testing::Lt(all / 4));
  EXPECT_EQ(UpdateAndCompare(), all);
  EXPECT_EQ(UpdateAndCompare(), 0);

  for (auto& spot : _spots) spot.x += 25;
  EXPECT_THAT(UpdateAndCompare(), aLittle);
  _spots.pop_back();
  EXPECT_THAT(UpdateAndCompare(), aLittle);
  _insetColor = Color::black;
  EXPECT_THAT(UpdateAndCompare(), aLittle);

  _photo.Row(0)[0] = {255, 255, 0, 255};
  _photo.MarkChanged(_photo.Bounds());
  EXPECT_GT(UpdateAndCompare(), 0);
  EXPECT_EQ(UpdateAndCompare(), 0);
}

}  // namespace
}  // namespace engine
