/*
 * Checks how pictures are decoded off the frame, kept for reuse and refused when damaged. Pictures
 * come from Chequered, either handed straight to Texture or written below the shipped folder by
 * Put and fetched with LoadAsset. The fixture turns on static switches of Texture, so it has to
 * put them back for the tests that follow. Where decoding runs in the background, a test must wait
 * for it before it looks at pixels that it only draws.
 */
#include <gmock/gmock.h>

#include "engine/core/background.h"
#include "engine/core/recently_used.h"
#include "engine/draw/painter.h"
#include "engine/draw/repainter.h"
#include "engine_test.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

using namespace std::string_literals;
using testing::HasSubstr;
using testing::ThrowsMessage;

// Black and white by turns, from pixel to pixel.
std::string Chequered(int side) {
  Texture texture(side, side);
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      // The remainder is taken before the multiplication: at (2, 1) the sum 3 leaves 1, which
      // gives 255, and at (2, 2) it leaves 0.
      auto light = static_cast<uint8_t>((x + y) % 2 * 255);
      texture.Row(y)[x] = {light, light, light, 255};
    }
  return texture.EncodePng();
}

class DecodingTest : public EngineTest {
 protected:
  DecodingTest() { Texture::comeBesideFrames = true; }
  ~DecodingTest() override {
    // Flag, kept pictures and limit are all static and outlive the fixture, so each is reset here;
    // a limit of 30,000 bytes would otherwise stay in force for later tests.
    Texture::comeBesideFrames = false;
    Texture::Kept().Clear();
    Texture::Kept().SetLimit(256 << 20);
  }
  void Put(const std::string& name, const std::string& bytes) const {
    Files::Write(Files::ShippedFolder() + "/Resources/" + name, bytes);
  }

  TempFolder _folder;
};

TEST_F(DecodingTest, APictureIsDrawnOnceItHasComeBesideTheFrames) {
  std::promise<void> gate;
  auto open = gate.get_future().share();
  // These tasks hold up the background threads until the gate opens, so the picture can't be ready
  // by the first draw.
  for (int thread = 0; thread < 4; ++thread) Background::Do([=] { open.wait(); });
  auto texture = Texture::DecodeLater(Chequered(1024));
  // The size is known while the gate is still shut, so layout needn't wait for the pixels.
  EXPECT_EQ(texture->Width(), 1024);
  Repainter renderer;
  Texture screen(8, 8);
  auto draw = [&] {
    renderer.Update(screen, [&] {
      Painter painter(&screen, {8, 8}, Painter::ScreenView({8, 8}), &renderer);
      painter.DrawTexture(*texture, {{0, 0}, {1, 1}}, {{0, 0}, {1024, 1024}}, Color::white);
    });
    // Black squares are opaque too, so alpha alone tells whether the picture was drawn.
    return screen.At(1, 0).a > 0;
  };
  bool wasThere = draw();
  // Has to come before the loop below, which would otherwise spin forever.
  gate.set_value();
  while (!Texture::AreAllThere()) std::this_thread::yield();
  EXPECT_FALSE(wasThere);
  EXPECT_TRUE(draw()) << "its place is painted anew";
  // Whoever needs its pixels waits for them.
  EXPECT_EQ(Texture::DecodeLater(Chequered(512))->Row(511)[510], (Texture::Pixel{255, 255, 255, 255}));
}

TEST_F(DecodingTest, WhatWasDrawnLastIsNotDecodedAgain) {
  Put("A.png", Chequered(64));
  Put("B.png", Chequered(64));
  // Hands back only a weak pointer: once this returns, nothing but the kept pictures can hold the
  // texture alive.
  auto use = [](const std::string& path) {
    auto texture = LoadAsset<Texture>(path);
    while (!texture->IsThere()) std::this_thread::yield();
    return std::weak_ptr<Texture>(texture);
  };
  auto a = use("A");
  EXPECT_EQ(LoadAsset<Sprite>("A")->Texture, a.lock()) << "nor for a sprite";
  // One picture takes 64 × 64 × 4 = 16,384 bytes, two would take 32,768.
  Texture::Kept().SetLimit(30'000);  // room for one
  auto b = use("B");
  EXPECT_TRUE(a.expired());
  EXPECT_FALSE(b.expired());
}

TEST_F(DecodingTest, ABrokenPictureIsNamedAndStaysClear) {
  auto bytes = Chequered(64);
  // A single flipped bit amid the data leaves the head readable, so the damage shows only on
  // unpacking.
  bytes[bytes.size() / 2] ^= 1;
  Put("Scratched.png", bytes);
  auto texture = LoadAsset<Texture>("Scratched");
  // An intact picture is opaque everywhere, so a clear pixel means that nothing of it was used.
  EXPECT_EQ(texture->At(1, 0), Color::clear);
  EXPECT_TRUE(Logged("can't read Scratched"));
}

// The head of a WebP picture stands before an SVG drawing, here one of the same size.
TEST_F(DecodingTest, APictureIsOfTheKindThatItsHeadSays) {
  auto disguised = "RIFF\1\1\1\1WEBPVP8L\1\1\1\1\x2F\1\1\1\1<svg width=\"258\" height=\"1029\"></svg>"s;
  disguised.resize(0x01010101 + 8, ' ');  // as long as it says
  EXPECT_ANY_THROW(Texture::Decode(disguised));
}

TEST_F(DecodingTest, ASpriteOutsideItsAtlasIsNamed) {
  Put("Icons.png", Chequered(64));
  // The picture is 64 wide: "In" ends exactly at 32 + 32 = 64, while "Out" would reach 40 + 32 =
  // 72.
  Put("Icons.atlas.json", R"({"Texture": "Icons", "Sprites": {
      "In": {"Corner": [32, 32], "Size": [32, 32]}, "Out": {"Corner": [40, 0], "Size": [32, 32]}}})");
  auto atlas = LoadAsset<Atlas>("Icons");
  ASSERT_NE(atlas, nullptr);
  EXPECT_NE(atlas->Find("In"), nullptr);
  EXPECT_EQ(atlas->Find("Out"), nullptr);
  EXPECT_TRUE(Logged("Icons/Out lies outside Icons"));
}

TEST_F(DecodingTest, AShrunkPictureShowsAllOfItsPixels) {
  auto texture = Texture::Decode(Chequered(128));
  Texture screen(20, 20);
  SoftRenderer renderer;
  Painter(&screen, {20, 20}, Painter::ScreenView({20, 20}), &renderer)
      .DrawTexture(*texture, {{0, 0}, {1, 1}}, {{0, 0}, {20, 20}}, Color::white);
  // Each pixel stands for 6.4 × 6.4 of the picture's, whose mean is about 127.5. Picking single
  // ones would give 0 or 255.
  for (auto& pixel : screen.Pixels()) EXPECT_NEAR(pixel[0], 128, 2);
}

}  // namespace
}  // namespace engine
