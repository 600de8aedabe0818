/*
 * Checks what the camera shows of a world of blocks, figures, sprites, particles and trails. Tests
 * place things on the ground, run frames where time matters, and read colours from
 * Screen::Capture, mostly through Seen, which turns a place in the world into a pixel. The order
 * of drawing is checked by Listed, which records itself instead of painting.
 */
#include "engine/core/random.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/camera.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/figures/block.h"
#include "engine/figures/figure.h"
#include "engine_test.h"

namespace engine {
namespace {

// Notes when it is drawn.
class Listed final : public WorldVisual {
  COMPONENT(Listed, WorldVisual)
 public:
  void Draw(Painter&) override { drawn.push_back(sortingOrder); }
  // Shared by all instances, so it has to be emptied before each capture that is checked.
  static inline std::vector<int> drawn;
};
REGISTER_COMPONENT(Listed);

// A camera that looks down steeply on grey ground, twenty pixels to a unit.
class WorldTest : public EngineTest {
 protected:
  WorldTest() {
    Screen::SetSize({200, 400});
    auto& camera = Object::Create("Camera").Add<Camera>();
    // Half the height seen: 20 units on 400 pixels.
    camera.size = 10;
    camera.background = Color::gray;
    camera.Host().SetAngles({70, 0, 0});
    // Stepping back along its own line of sight keeps the world's origin in the middle of the
    // screen.
    camera.Host().SetPosition(camera.Host().Forward() * -50.0f);
  }
  // The size is shared by all tests and has to be put back.
  ~WorldTest() override { Screen::SetSize({1080, 1920}); }

  static Color Seen(glm::vec3 world) {
    auto at = Camera::Main()->WorldToScreen(world);
    // Screen places count from the bottom and rows from the top. Each call captures anew, so
    // changes made since the last one are seen; the place must lie within the picture.
    return Screen::Capture()->At(static_cast<int>(at.x), 400 - static_cast<int>(at.y));
  }
  template <class T>
  T& Place(glm::vec3 position) {
    auto& object = Object::Create("Thing");
    object.SetPosition(position);
    return object.Add<T>();
  }
};

TEST_F(WorldTest, FiguresTurnTheirFacesToTheViewer) {
  auto& turned = Object::Create("Turned");
  auto& figure = Object::Create("Model", &turned).Add<Figure>();
  figure.look = "Mon_Ghost";  // pale, with dark eyes
  auto darkest = [&](float yaw) {
    // Turns the parent, not the figure, so the figure must heed the angles it inherits.
    turned.SetAngles({0, yaw, 0});
    Loop::Frame();
    auto picture = Screen::Capture();
    float light = 1;
    // A small patch around the head, just above the middle of the screen. Its darkest green is low
    // only where the eyes show.
    for (int y = 178; y < 188; ++y)
      for (int x = 96; x < 104; ++x) light = std::min(light, picture->At(x, y).g);
    return light;
  };
  // The camera looks along z, so a half turn brings the face towards it, and without a turn the
  // back is seen.
  EXPECT_LT(darkest(180), 0.35f);
  EXPECT_GT(darkest(0), 0.55f);
}

TEST_F(WorldTest, NearThingsCoverFarOnes) {
  auto& wall = Place<Block>({0, 0, 2});
  wall.size = {4, 0.5f, 1};
  wall.color = Color::red;
  // Lies flat on the ground and stretches far beyond the wall, but its own position is farther
  // from the camera.
  auto& flat = Place<SpriteRenderer>({0, 0, 2.6f});
  flat.Host().SetAngles({90, 0, 0});
  flat.Host().SetLocalScale(50);
  flat.sprite = FindBuiltinSprite("White");
  flat.color = Color::blue;
  EXPECT_GT(Seen({0, 0, 3.2f}).b, 0.9f);
  // This point is on top of the wall, where both would be drawn.
  EXPECT_GT(Seen({0, 0.5f, 2.3f}).r, 0.6f);
  EXPECT_EQ(Seen({0, 0.5f, 2.3f}).b, 0);
  // A higher sorting order outweighs the distance.
  flat.sortingOrder = 1;
  EXPECT_GT(Seen({0, 0.5f, 2.3f}).b, 0.9f);
}

TEST_F(WorldTest, FiguresDontHideWhomTheCameraIsAbout) {
  // The return type is spelt out because a plain lambda would drop the reference and return an
  // Object by value.
  auto place = [this](Layer layer, glm::vec3 position, glm::vec3 size, Color color) -> Object& {
    auto& block = Place<Block>(position);
    block.size = size;
    block.color = color;
    block.Host().SetLayer(layer);
    return block.Host();
  };
  auto& hero = place(Layer::Player, {0, 0, 1}, {0.5f, 1, 0.5f}, Color::blue);
  // Taller than the hero and nearer to the camera, so it hides him.
  place(Layer::Enemy, {0, 0, 0}, {1, 4, 1}, Color::red);
  place(Layer::Enemy, {0.2f, 0, -0.5f}, {0.5f, 6, 0.5f}, Color::green);
  EXPECT_EQ(Seen({0, 1, 1}).b, 0);
  auto& camera = *Camera::Main();
  camera.subject = hero;
  // Only things on these layers give way to the subject.
  camera.behindSubject = MaskOf(Layer::Enemy);
  EXPECT_GT(Seen({0, 1, 1}).b, 0.5f);
  // The green enemy stands before the red one, and both now lie behind the hero; their own order
  // must survive that.
  EXPECT_GT(Seen({0.2f, 3, -0.5f}).g, 0.5f) << "they cover each other as before";
  // An obstacle isn't in the mask, so it hides the hero as the enemies did before.
  place(Layer::Obstacle, {0, 0, 0.2f}, {1, 4, 1}, Color::white);
  EXPECT_GT(Seen({0, 1, 1}).r, 0.5f) << "a pillar still does";
}

TEST_F(WorldTest, TheOrderHoldsWhateverChangesBetweenFrames) {
  std::vector<Listed*> things;
  for (int frame = 0; frame < 60; ++frame) {
    // Some come, some go, some are hidden, and few or all of them change their order.
    for (int i = 0; i < 5; ++i) things.push_back(&Place<Listed>({0, 0, 0}));
    // Five come and three go, so the list grows by two a frame and is never empty when its first
    // entry is used below.
    for (int i = 0; i < 3; ++i) {
      auto at = things.begin() + Random::Range(0, static_cast<int>(things.size()));
      (*at)->Host().DestroyNow();
      things.erase(at);
    }
    // In every tenth frame all get a new order, in the others about one in twenty, so that both
    // large and small changes are met.
    for (auto* thing : things)
      if (frame % 10 == 0 || Random::Range(0, 20) == 0) thing->sortingOrder = Random::Range(-500, 500);
    // Hidden in odd frames; its order may change meanwhile and has to be right when it comes back.
    things[0]->Host().SetActive(frame % 2 == 0);

    std::vector<int> expected;
    for (auto* thing : things)
      if (thing->IsActive()) expected.push_back(thing->sortingOrder);
    // Only the numbers are compared, so the order among equal ones is left open.
    std::ranges::sort(expected);
    Listed::drawn.clear();
    Screen::Capture();
    ASSERT_EQ(Listed::drawn, expected) << "in frame " << frame;
  }
}

TEST_F(WorldTest, WhatStandsStillLooksTheSame) {
  std::vector<WorldVisual*> things;
  // The ranges stay within the view, which reaches 5 units to each side and 10 up and down.
  auto anywhere = [] { return glm::vec3(Random::Range(-4.0f, 4.0f), 0, Random::Range(-8.0f, 8.0f)); };
  for (int i = 0; i < 20; ++i) {
    auto& gem = Place<Diamond>(anywhere());
    gem.color = i % 2 ? Color::red : Color::blue;
    auto& glow = Place<SpriteRenderer>(anywhere());
    glow.sprite = FindBuiltinSprite("Glow");
    things.insert(things.end(), {&gem, &glow, &Place<BlobShadow>(anywhere()), &Place<Block>(anywhere())});
    gem.sortingOrder = i % 3;
  }
  auto& camera = *Camera::Main();
  for (int round = 0; round < 8; ++round) {
    // Four in five are declared still, and the rest are mixed in between them, so the two kinds
    // overlap.
    for (size_t i = 0; i < things.size(); ++i) things[i]->SetStill(i % 5 != 0);
    // This capture comes first, so that whatever is kept for still things dates from before the
    // changes below.
    Screen::Capture();
    // The camera wanders, and at last it turns and zooms. Some things go, and others come back.
    if (round > 0) camera.Host().SetPosition(camera.Host().Position() + anywhere() * 0.2f);
    if (round == 6) camera.Host().SetAngles({60, 10, 0});
    if (round == 7) camera.size = 7;
    // Twenty rounds of four made 80 things. Three of the five picked are switched on and two off.
    for (int i = 0; i < 5; ++i) things[Random::Range(0, 80)]->SetEnabled(i % 2 == 0);
    auto seen = Screen::Capture();
    // With nothing still, the next capture of the same scene serves as the measure for the one
    // just taken.
    for (auto* thing : things) thing->SetStill(false);
    auto expected = Screen::Capture();
    int different = 0;
    for (size_t i = 0; i < seen->Pixels().size(); ++i)
      for (size_t part = 0; part < 3; ++part)
        different += std::abs(seen->Pixels()[i][part] - expected->Pixels()[i][part]) > 2;
    // Few of the 240,000 colour values may differ by more than 2, which leaves room for rounding
    // at edges.
    EXPECT_LT(different, 20) << "in round " << round;
  }
}

TEST_F(WorldTest, AFilterLiesOverTheWorld) {
  Camera::Main()->filter = {0, 0, 1, 0.5f};
  // Half of the grey's 0.5 remains, and the filter adds no red.
  EXPECT_NEAR(Seen({0, 0, 0}).r, 0.25f, 0.01f);
  // Near a corner of the view, to show that the filter covers it all: 0.25 of grey plus 0.5 of the
  // filter's blue.
  EXPECT_NEAR(Seen({4, 0, 9}).b, 0.75f, 0.01f);
}

TEST_F(WorldTest, MaterialsTintAndFade) {
  auto shared = std::make_shared<Material>();
  shared->SetPath("Stone");
  shared->Set("_BaseColor", Color::red);
  auto &one = Place<Block>({-2, 0, 0}), &other = Place<Block>({2, 0, 0});
  for (auto* block : {&one, &other}) {
    // White leaves the material's colour as it is, so the pixel shows the material alone.
    block->color = Color::white;
    block->materials = {shared};
  }
  // Overrides belong to one block; the other still shows the shared material's red.
  one.overrides.Set("_BaseColor", Color::green);
  auto seen = [](Block& block) { return Seen(block.Host().Position() + glm::vec3(0, 1, 0)); };
  EXPECT_EQ(seen(one).r, 0);
  EXPECT_EQ(seen(other).g, 0);
  EXPECT_GT(seen(other).r, 0.8f);

  auto* own = other.OwnMaterials()[0];
  // The first call makes the block's own copy and later ones return it, so changes to it aren't
  // lost.
  EXPECT_EQ(other.OwnMaterials()[0], own);
  EXPECT_EQ(own->Name(), "Stone (Instance)");
  own->Set("_Tweak_transparency", -1.0f);
  // The block has faded altogether, and the 0.5 is the grey ground's.
  EXPECT_NEAR(seen(other).r, 0.5f, 0.01f);
  EXPECT_FALSE(shared->Has("_Tweak_transparency"));
  // The value is there but is a colour, so asking for a number gives the fallback.
  EXPECT_EQ(shared->Get<int>("_BaseColor", 7), 7);
}

TEST_F(WorldTest, ParticlesPlayForTheirTime) {
  auto& sparks = Place<ParticleSystem>({0, 0, 0});
  auto& below = Object::Create("Smoke", &sparks.Host()).Add<ParticleSystem>();
  below.duration = 3;
  // The child's 3 seconds count, although the parent is asked.
  EXPECT_EQ(ParticleSystem::LongestDuration(sparks.Host()), 3);
  for (auto* system : {&sparks, &below}) {
    system->startLifetime = {0.5f, 0.5f};
    system->rate = 10;
    system->burst = 5;
  }
  sparks.Play();
  EXPECT_EQ(sparks.ParticleCount(), 5);
  Loop::Run(0.45);
  // The burst of 5 and about 4 more at 10 a second; none has yet reached its lifetime of 0.5.
  EXPECT_NEAR(sparks.ParticleCount(), 9, 1);
  Loop::Run(0.8);
  // At 1.25 seconds only those born after 0.75 are still alive, and the burst is long gone.
  EXPECT_NEAR(sparks.ParticleCount(), 2, 1);  // it has just ended
  Loop::Run(0.5);
  EXPECT_FALSE(sparks.IsAlive());
  EXPECT_TRUE(below.IsPlaying());
  // Stopping reaches the child too, but only ends the supply; living particles remain until Clear.
  sparks.Stop();
  EXPECT_FALSE(below.IsPlaying());
  EXPECT_TRUE(below.IsAlive());
  sparks.Clear();
  EXPECT_FALSE(below.IsAlive());

  sparks.Simulate(0.3f);
  // 5 from the burst and 3 from 0.3 seconds. The system then stands still, so another second
  // changes nothing.
  EXPECT_NEAR(sparks.ParticleCount(), 8, 1);
  Loop::Run(1);
  EXPECT_NEAR(sparks.ParticleCount(), 8, 1);
  // Shown again it restarts.
  sparks.Host().SetActive(false);
  sparks.Host().SetActive(true);
  EXPECT_TRUE(sparks.IsPlaying());
  EXPECT_EQ(sparks.ParticleCount(), 5);
}

TEST_F(WorldTest, AMaskHidesTheParticlesOnItsClearPart) {
  auto& glints = Place<ParticleSystem>({3, 0, 2});
  glints.shape = ParticleShape::Ground;
  glints.radius = 0.4f;
  glints.burst = 100;
  // Without speed the particles stay within the radius, so the points checked below remain
  // covered.
  glints.startSpeed = {0, 0};
  glints.startSize = {0.3f, 0.3f};
  glints.startColor = Color::red;
  glints.sprite = FindBuiltinSprite("White");
  glints.Play();
  glints.overrides.Set(
      "_Mask_Tex", std::make_shared<Texture>(1, 2, std::vector<Texture::Pixel>{{}, {255, 255, 255, 255}}));
  EXPECT_EQ(Seen({3, 0, 2.4f}), Color::red);
  // The texture has no effect until this switch is set.
  glints.overrides.Set("_Mask_On", 1);
  EXPECT_NE(Seen({3, 0, 2.4f}), Color::red);
  EXPECT_EQ(Seen({3, 0, 1.6f}), Color::red);
}

TEST_F(WorldTest, TrailsFadeAndCanBeCleared) {
  auto& trail = Place<TrailRenderer>({-3, 0, 0});
  trail.width = trail.endWidth = 1;
  trail.color = trail.endColor = Color::blue;
  auto moveTo = [&](float x) {
    trail.Host().SetPosition({x, 0, 0});
    Loop::Frame();
  };
  // One frame for each step, so the trail gets a point at every unit.
  for (float x = -3; x <= 3; ++x) moveTo(x);
  EXPECT_EQ(Seen({0, 0, 0}), Color::blue);
  trail.Clear();
  moveTo(4);
  // The trail now starts afresh at 4 and mustn't reach back across the middle, which has to look
  // like untouched ground.
  EXPECT_EQ(Seen({0, 0, 0}).r, Seen({0, 0, 5}).r);
  moveTo(5);
  Loop::Run(0.5);
  // At most the point at its present place is left, as the older ones have run out.
  EXPECT_LE(trail.PointCount(), 1);
}

}  // namespace
}  // namespace engine
