/*
 * Times the drawing of a full interface page and of a battle, once into memory and once, for the
 * page, with a renderer that paints nothing. Each scene benchmark makes a Stage first, which
 * creates the scene, sets the picture's size and seeds the dice; only then is it filled. The
 * benchmarks in memory time Screen::Capture alone, while the one for the chip times Loop::Frame
 * with it.
 */
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/camera.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/figures/block.h"
#include "engine/figures/figure.h"
#include "engine/figures/prop.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "idle_renderer.h"

// A picture of 540 × 960 drawn in memory, which is to take less than 10 ms, beside a plain copy of its
// pixels; and what the game does for each picture when a graphics chip fills the triangles.

namespace engine {
namespace {

constexpr glm::ivec2 kSize{540, 960};

// Has to exist before a scene is filled, since FillBattle draws its places from the dice seeded
// here. Its end clears the scenes, so that one benchmark's objects aren't drawn in the next.
struct Stage {
  Stage() {
    Scenes::Create("Bench");
    Screen::SetSize(kSize);
    Random::Seed(1);
  }
  ~Stage() { Scenes::Clear(); }
};

Object& AddElement(Object& parent, glm::vec2 place, glm::vec2 size) {
  auto& object = Object::Create("Element", &parent);
  auto& rectangle = object.Add<Rectangle>();
  rectangle.anchoredPosition = place;
  rectangle.SetSize(size);
  return object;
}

// A full page: a background, a panel, and 30 rows of icon, text and button.
void FillPage() {
  auto& canvas = Object::Create("Canvas").Add<Canvas>().Host();
  AddElement(canvas, {0, 0}, {1080, 1920}).Add<Image>().sprite = Sprite::StandIn("Img_Lobby_Bg");
  AddElement(canvas, {0, 0}, {1000, 1800}).Add<Image>().sprite = FindBuiltinSprite("Panel");
  for (int i = 0; i < 30; ++i) {
    // Two columns of 15: i % 2 gives x = -245 or 245, and the integer division i / 2 gives y from
    // -805 to 805 in steps of 115. Number 7 is at (245, -460).
    glm::vec2 place{i % 2 * 490 - 245, i / 2 * 115 - 805};
    // Around its place, the icon covers x from -230 to -130, the text -120 to 80 and the button 90
    // to 230, so they don't overlap and stay within the column's 490.
    AddElement(canvas, place + glm::vec2(-180, 0), {100, 100}).Add<Image>().sprite =
        Sprite::StandIn("SpriteAtlas/Atlas_CharacterPortrait/Icon_" + std::to_string(i));
    auto& label = AddElement(canvas, place + glm::vec2(-20, 0), {200, 100}).Add<Label>();
    label.text = "장비 " + std::to_string(i) + "\n<color=#FF8000>Level 35</color>";
    label.color = Color::black;
    auto& button = AddElement(canvas, place + glm::vec2(160, 0), {140, 80}).Add<Image>();
    button.sprite = FindBuiltinSprite("Button");
    button.color = {0.4f, 0.7f, 1};
  }
}

// 50 monsters and 300 missiles that move.
std::vector<Object*> FillBattle() {
  auto& camera = Object::Create("Camera").Add<Camera>();
  camera.size = 11;
  camera.Host().SetAngles({70, 0, 0});
  // Needs the angles set before, as Forward follows from them. Stepping back 50 along the view
  // keeps the origin in the middle of the picture.
  camera.Host().SetPosition(camera.Host().Forward() * -50.0f);
  for (int i = 0; i < 260; ++i) {
    auto& tile = Object::Create("Tile").Add<SpriteRenderer>();
    tile.sprite = Sprite::StandIn("Tile/Grass" + std::to_string(i % 4));
    tile.sortingOrder = -1000;
    // 13 columns by 20 rows: x runs from -6 to 6 and z from -10 to 9. Tile 30 is at x = 30 % 13 -
    // 6 = -2 and z = 30 / 13 - 10 = -8.
    tile.Host().SetPosition({i % 13 - 6, 0, i / 13 - 10});
    tile.Host().SetAngles({90, 0, 0});
  }
  auto anywhere = [] { return glm::vec3(Random::Range(-6.0f, 6.0f), 0, Random::Range(-10.0f, 10.0f)); };
  std::vector<Object*> moving;
  for (int i = 0; i < 50; ++i) {
    auto& monster = Object::Create("Monster");
    monster.SetPosition(anywhere());
    monster.Add<BlobShadow>();
    // The figure hangs on a child, and only the monster itself goes into the list, so moving the
    // parent takes figure and shadow along.
    Object::Create("Model", &monster).Add<Figure>().look = "Monster/" + std::to_string(i);
    moving.push_back(&monster);
  }
  for (int i = 0; i < 300; ++i) {
    auto& missile = Object::Create("Missile");
    missile.SetPosition(anywhere() + glm::vec3(0, 0.7f, 0));
    missile.Add<Prop>().kind = PropKind::Orb;
    missile.Add<TrailRenderer>();
    moving.push_back(&missile);
  }
  return moving;
}

// Odd ones go to one side and even ones to the other, all of them forward. The frame comes after
// the new positions, so that the components see them.
void Move(const std::vector<Object*>& moving) {
  for (size_t i = 0; i < moving.size(); ++i)
    moving[i]->SetPosition(moving[i]->Position() + glm::vec3(i % 2 ? 0.02f : -0.02f, 0, 0.01f));
  Loop::Frame();
}

void CopyOfThePixels(benchmark::State& state) {
  std::vector<Texture::Pixel> from(static_cast<size_t>(kSize.x * kSize.y)), to(from.size());
  for (auto _ : state) {
    std::memcpy(to.data(), from.data(), from.size() * sizeof(Texture::Pixel));
    // Nobody reads the copy, so without these two calls the compiler could drop the memcpy.
    benchmark::DoNotOptimize(to.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(CopyOfThePixels)->Unit(benchmark::kMillisecond);

void PageInMemory(benchmark::State& state) {
  Stage stage;
  FillPage();
  Loop::Frame();
  // Keeps whatever only the first capture has to do out of the measurement.
  Screen::Capture();
  for (auto _ : state) benchmark::DoNotOptimize(Screen::Capture());
}
BENCHMARK(PageInMemory)->Unit(benchmark::kMillisecond);

void BattleInMemory(benchmark::State& state) {
  Stage stage;
  auto moving = FillBattle();
  // Thirty steps of 0.02 sideways and 0.01 forward give the trails 0.6 by 0.3 to stretch over. The
  // timed loop runs no frames, so it captures the same moment again and again.
  for (int i = 0; i < 30; ++i) Move(moving);
  for (auto _ : state) benchmark::DoNotOptimize(Screen::Capture());
}
BENCHMARK(BattleInMemory)->Unit(benchmark::kMillisecond);

void PageForTheChip(benchmark::State& state) {
  Renderer::Use(std::make_unique<IdleRenderer>());
  Stage stage;
  FillPage();
  for (auto _ : state) {
    Loop::Frame();
    Screen::Capture();
  }
  // The renderer is shared by the whole process, so the idle one must not stay in use after this
  // benchmark.
  Renderer::Use(nullptr);
}
BENCHMARK(PageForTheChip)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
