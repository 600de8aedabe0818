/*
 * Places colliders and bodies in a scene, advances physics one step at a time and compares what
 * listeners were told with exact lists. Feeler writes each contact into the shared `heard` log,
 * which Step empties before it runs a frame as long as one physics step. The tests cover who meets
 * whom, how bodies are moved and pushed apart, and what changes in the middle of a contact do. The
 * last ones query the world with rays and spheres and measure distances between bare shapes.
 */
#include "engine/physics/physics.h"

#include "engine/physics/physics_world.h"
#include "engine_test.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> heard;

// Writes down what it hears, and may react.
class Feeler : public Component, public ContactHandler {
  COMPONENT(Feeler, Component)
 public:
  // Called after the line is written, so the log has the entry even when the reaction destroys or
  // hides the host.
  std::function<void()> onEnter;
  void OnTriggerEnter(Collider& other) override {
    Note("enters", other);
    if (onEnter) onEnter();
  }
  void OnTriggerStay(Collider& other) override { Note("is in", other); }
  void OnTriggerExit(Collider& other) override { Note("leaves", other); }
  void OnContactEnter(const Contact& contact) override {
    Note("hits", contact.other);
    normal = contact.normal;
  }
  void OnContactExit(Collider& other) override { Note("parts from", other); }
  // Holds the normal of the latest contact only; a further hit overwrites it.
  glm::vec3 normal{0};

 private:
  void Note(const char* what, Collider& other) {
    heard.push_back(fmt::format("{} {} {}", Host().Name(), what, other.Host().Name()));
  }
};
REGISTER_COMPONENT(Feeler);

// Listens to contacts that last only when it is woken.
class Dozer : public Component, public ContactHandler {
  COMPONENT(Dozer, Component)
 public:
  int stays = 0;
  // The flag is set before the call, so HearsStay already answers true if NoteNewHearer leads to
  // its being asked.
  void Wake() {
    _isAwake = true;
    NoteNewHearer();
  }

 private:
  void OnTriggerStay(Collider& other) override { ++stays; }
  bool HearsStay() const override { return _isAwake; }
  bool _isAwake = false;
};
REGISTER_COMPONENT(Dozer);

class PhysicsTest : public EngineTest {
 protected:
  PhysicsTest() { heard.clear(); }

  template <class Shape>
  Shape& Make(std::string name, glm::vec3 position, Layer layer = Layer::Default, Object* parent = nullptr) {
    // Layer and place are set before the shape is added, so the collider never exists at the
    // origin or on the default layer by accident. The Feeler comes first too and can hear the
    // shape's first contact.
    auto& object = Object::Create(std::move(name), parent);
    object.SetLayer(layer);
    object.SetPosition(position);
    object.Add<Feeler>();
    return object.Add<Shape>();
  }
  SphereCollider& Ball(std::string name, glm::vec3 position, Layer layer = Layer::Default,
                       Object* parent = nullptr) {
    return Make<SphereCollider>(std::move(name), position, layer, parent);
  }
  // A capsule of radius 0.4, the number behind the distances expected from walls and other bodies.
  // Each walker bears the same name, so the log can't tell two of them apart.
  RigidBody& Walker(glm::vec3 position, Layer layer = Layer::Player) {
    auto& capsule = Make<CapsuleCollider>("walker", position, layer);
    capsule.radius = 0.4f;
    return capsule.Host().Add<RigidBody>();
  }
  // Returns a copy and leaves `heard` filled, so a test can check the same step again through it.
  static std::vector<std::string> Step() {
    heard.clear();
    Loop::Frame(Time::StepLength());
    return heard;
  }
};

TEST_F(PhysicsTest, CollidersOfOneSideDontMeet) {
  auto shot = [&](std::string name, float x, int side) {
    auto& ball = Ball(std::move(name), {x, 0, 0}, Layer::Missile);
    ball.isTrigger = true;
    PhysicsWorld::SetSide(ball, side);
  };
  // The balls have radius 0.5, so neighbours 0.8 apart overlap while arrow and spit, 1.6 apart,
  // don't. Arrow and bolt share side 1, which leaves bolt and spit as the only pair.
  shot("arrow", 0, 1);
  shot("bolt", 0.8f, 1);
  shot("spit", 1.6f, 2);
  EXPECT_THAT(Step(), ElementsAre("bolt enters spit", "spit enters bolt"));
}

TEST_F(PhysicsTest, WhoMeetsOnlySomeLayersIsMetByThoseAlone) {
  for (bool rests : {false, true}) {
    auto& coin = Ball("coin", {0, 0, 0});
    coin.isTrigger = true;
    // The mask binds the pair, not just the coin: the arrow sets no limit of its own and still
    // hears nothing. The second round shows that the rule also holds for a coin at rest.
    PhysicsWorld::MeetOnly(coin, MaskOf(Layer::Player));
    if (rests) PhysicsWorld::LetRest(coin);
    Step();
    auto& arrow = Ball("arrow", {0.5f, 0, 0}, Layer::Missile);
    arrow.isTrigger = true;
    EXPECT_THAT(Step(), IsEmpty());
    arrow.Host().DestroyNow();
    auto& hand = Ball("hand", {0.5f, 0, 0}, Layer::Player);
    hand.Host().Add<RigidBody>();
    EXPECT_THAT(Step(), ElementsAre("coin enters hand", "hand enters coin"));
    coin.Host().DestroyNow();
    hand.Host().DestroyNow();
  }
}

TEST_F(PhysicsTest, WhatRestsIsMetUntilItMoves) {
  std::vector<SphereCollider*> coins;
  for (int i = 0; i < 5; ++i) {
    // The coins lie at z = 0, 3, 6, 9 and 12, too far apart to touch each other. The hand at 6.4
    // therefore reaches only coin 2.
    coins.push_back(&Ball(fmt::format("coin {}", i), {0, 0, 3 * static_cast<float>(i)}));
    coins.back()->isTrigger = true;
    PhysicsWorld::LetRest(*coins.back());
  }
  Step();
  auto& hand = Ball("hand", {0, 0, 6.4f}, Layer::Player);
  hand.Host().Add<RigidBody>();
  EXPECT_THAT(Step(), ElementsAre("coin 2 enters hand", "hand enters coin 2"));
  EXPECT_THAT(Step(), ElementsAre("coin 2 is in hand", "hand is in coin 2"));
  // Queries must find resting colliders too: coin 3 by overlap, coin 4 by a ray that meets it 4.5
  // away.
  EXPECT_THAT(Physics::OverlapSphere({0, 0, 9}, 1, allLayers, Physics::Triggers::Met), ElementsAre(coins[3]));
  EXPECT_EQ(Physics::RayCast({5, 0, 12}, {-1, 0, 0}, 9, allLayers, Physics::Triggers::Met).collider,
            coins[4]);

  // Moving a coin ends its rest: coin 2 leaves from its old place and coin 0 is met at its new one
  // in the same step, with entries told before exits.
  coins[2]->Host().SetPosition({9, 0, 0});
  coins[0]->Host().SetPosition({0, 0, 6});
  EXPECT_THAT(Step(), ElementsAre("coin 0 enters hand", "hand enters coin 0", "coin 2 leaves hand",
                                  "hand leaves coin 2"));
  // The hand now stands exactly where coin 1 is, but a disabled collider isn't met until it is
  // enabled again.
  coins[1]->SetEnabled(false);
  hand.Host().SetPosition({0, 0, 3});
  EXPECT_THAT(Step(), ElementsAre("coin 0 leaves hand", "hand leaves coin 0"));
  coins[1]->SetEnabled(true);
  EXPECT_THAT(Step(), ElementsAre("coin 1 enters hand", "hand enters coin 1"));
}

TEST_F(PhysicsTest, WhoBeginsToListenDuringAContactHearsIt) {
  auto& area = Object::Create("area");
  area.Add<SphereCollider>().isTrigger = true;
  auto& dozer = area.Add<Dozer>();
  auto& guest = Object::Create("guest");
  guest.Add<SphereCollider>();
  // The contact lasts through these steps, but HearsStay answers false, so the dozer isn't called.
  for (int i = 0; i < 3; ++i) Step();
  EXPECT_EQ(dozer.stays, 0);
  // A listener added in the middle of a contact is told that it lasts, not that it begins. The
  // area stays silent because its own dozer still sleeps.
  guest.Add<Feeler>();
  EXPECT_THAT(Step(), ElementsAre("guest is in area"));
  dozer.Wake();
  dozer.stays = 0;
  for (int i = 0; i < 3; ++i) Step();
  EXPECT_EQ(dozer.stays, 3);
}

TEST_F(PhysicsTest, BodiesMoveExactlyAndKnockBacksDieDown) {
  auto& walker = Walker({0, 0, 0});
  walker.frozen.z = true;
  for (int i = 0; i < 10; ++i) {
    walker.velocity = {3, 0, 5};
    Step();
  }
  // Ten steps at speed 3 make 0.6, so a step lasts 0.02 seconds. The frozen axis takes nothing
  // from the speed of 5.
  EXPECT_NEAR(walker.Host().Position().x, 0.6f, 1e-5);
  EXPECT_EQ(walker.Host().Position().z, 0);

  walker.velocity = glm::vec3(0);
  // At full speed, 30 over five steps of 0.02 seconds would carry the body 3 units. It is expected
  // to go about 2, since added velocity dies down from step to step.
  walker.AddVelocity({-15 * 2, 0, 0});
  for (int i = 0; i < 5; ++i) Step();
  EXPECT_NEAR(walker.Host().Position().x, 0.6f - 2, 0.05);
  // Turning kinematic drops the velocity that is left instead of keeping it for later.
  walker.SetKinematic(true);
  Step();
  EXPECT_EQ(walker.velocity, glm::vec3(0));
}

TEST_F(PhysicsTest, WallsStopBodiesHoweverFast) {
  auto& wall = Make<BoxCollider>("wall", {0, 0, 5}, Layer::Wall);
  wall.size = {20, 4, 0.5f};
  // At 300 a single step covers 6 units, from z = 3 to beyond the wall at 5, so testing only the
  // end of the step would miss it.
  for (float speed : {2.0f, 12.0f, 300.0f}) {
    auto& walker = Walker({0, 0, 3});
    for (int i = 0; i < 60; ++i) {
      walker.velocity = {1, 0, speed};
      Step();
    }
    auto place = walker.Host().Position();
    // The wall's near face is at 5 - 0.25 = 4.75, and the capsule's centre stops its radius of 0.4
    // before that, at 4.35. Sixty steps at sideways speed 1 would give 1.2, so above 0.9 means
    // that the wall took little of it.
    EXPECT_NEAR(place.z, 5 - 0.25f - 0.4f, 0.02) << speed;
    EXPECT_GT(place.x, 0.9f) << speed;  // it slides along
    EXPECT_EQ(place.y, 0);
    EXPECT_NEAR(walker.Get<Feeler>()->normal.z, -1, 1e-3);
    walker.Host().DestroyNow();
  }
}

TEST_F(PhysicsTest, WhoDoesntFitBetweenWallsStandsStill) {
  // The inner faces are at -0.3 and 0.3, a gap of 0.6 for a body 0.8 wide. No place is free of
  // overlap, so the solver has to settle instead of throwing the body from one wall to the other.
  for (float x : {-0.8f, 0.8f}) Make<BoxCollider>("wall", {x, 0, 0}, Layer::Wall).size = {1, 4, 4};
  auto& body = Walker({0.1f, 0, 0}).Host();
  for (int i = 0; i < 3; ++i) Step();
  float before = body.Position().x;
  Step();
  EXPECT_NEAR(body.Position().x, before, 1e-3);
  EXPECT_LT(std::abs(before), 0.3f);
}

TEST_F(PhysicsTest, BodiesMakeRoomForEachOtherByTheirMass) {
  auto &heavy = Walker({0, 0, 0}), &light = Walker({0.2f, 0, 0}, Layer::Enemy);
  heavy.mass = 3;
  Step();
  // The capsules overlap by 0.8 - 0.2 = 0.6. The body of mass 3 yields a quarter of that, 0.15,
  // and the lighter one the other 0.45, from 0.2 to 0.65.
  EXPECT_NEAR(heavy.Host().Position().x, -0.15f, 1e-3);
  EXPECT_NEAR(light.Host().Position().x, 0.65f, 1e-3);
  EXPECT_THAT(heard, ElementsAre("walker hits walker", "walker hits walker"));
}

TEST_F(PhysicsTest, BothSidesHearOfATrigger) {
  auto& area = Ball("area", {0, 0, 0});
  area.isTrigger = true;
  auto& guest = Ball("guest", {3, 0, 0}, Layer::Enemy);
  EXPECT_THAT(Step(), IsEmpty());
  guest.Host().SetPosition({0.5f, 0, 0});
  EXPECT_THAT(Step(), ElementsAre("area enters guest", "guest enters area"));
  EXPECT_THAT(Step(), ElementsAre("area is in guest", "guest is in area"));
  // Off and on again: a new visit.
  area.SetEnabled(false);
  area.SetEnabled(true);
  EXPECT_THAT(Step(), ElementsAre("area leaves guest", "guest leaves area", "area enters guest",
                                  "guest enters area"));
  // Disabling between steps is reported by the next step, to both sides.
  area.SetEnabled(false);
  EXPECT_THAT(Step(), ElementsAre("area leaves guest", "guest leaves area"));
  area.SetEnabled(true);
  Step();
  // A change of layer can end a contact that is under way, just as moving apart does.
  guest.Host().SetLayer(Layer::UICharacter);
  EXPECT_THAT(Step(), ElementsAre("area leaves guest", "guest leaves area"));
  guest.Host().SetLayer(Layer::Enemy);
  Step();
  // Unlike disabling, destroying one side tells the other nothing: the area gets no exit.
  guest.Host().Destroy();
  EXPECT_THAT(Step(), IsEmpty());
}

TEST_F(PhysicsTest, AListenerThatTakesAnothersPlaceIsHeard) {
  auto& ball = Ball("a", {0, 0, 0});
  ball.isTrigger = true;
  Ball("b", {0.5f, 0, 0});
  Step();
  // The colliders never part, so the replacement hears the contact go on rather than begin. With
  // no listener left on `a`, only `b` is told.
  ball.Get<Feeler>()->DestroyNow();
  ball.Host().Add<Feeler>();
  EXPECT_THAT(Step(), ElementsAre("a is in b", "b is in a"));
  ball.Get<Feeler>()->DestroyNow();
  EXPECT_THAT(Step(), ElementsAre("b is in a"));
}

TEST_F(PhysicsTest, AMissileHitsFirstAndOnlyOnce) {
  // Both targets overlap the missile from its first step, so only its reaction to the first can
  // keep it from the second.
  auto &first = Ball("first", {0.1f, 0, 0}, Layer::Enemy),
       &second = Ball("second", {0.2f, 0, 0}, Layer::Enemy);
  first.isTrigger = second.isTrigger = true;
  for (bool destroys : {true, false}) {
    auto& missile = Ball("missile", {0, 0, 0}, Layer::Missile);
    missile.isTrigger = true;
    missile.Get<Feeler>()->onEnter = [&, destroys] {
      destroys ? missile.Host().Destroy() : missile.Host().SetActive(false);
    };
    // Not an exact list, as the two targets overlap each other as well and may add lines of their
    // own. What counts is that the missile hears of its hit before its target does, and that the
    // second never does.
    EXPECT_THAT(Step(), testing::IsSupersetOf({"missile enters first", "first enters missile"}));
    EXPECT_THAT(heard, testing::Not(testing::Contains("second enters missile")));
    EXPECT_LT(std::ranges::find(heard, "missile enters first"),
              std::ranges::find(heard, "first enters missile"));
    // Hiding leaves the object in the scene, so this round has to remove it itself.
    if (!destroys) missile.Host().DestroyNow();
  }
}

TEST_F(PhysicsTest, PartsOfOneBodyAndThingsWithoutSizeDontMeet) {
  auto& walker = Walker({0, 0, 0});
  // The hit box overlaps the capsule but hangs below the same body, so the two are not a pair.
  Ball("hit box", {0, 1, 0}, Layer::Default, &walker.Host()).isTrigger = true;
  EXPECT_THAT(Step(), IsEmpty());
  auto& flat = Ball("flat", {0, 0.5f, 0});
  flat.isTrigger = true;
  flat.Host().SetLocalScale(0);
  EXPECT_THAT(Step(), IsEmpty());
  flat.Host().SetLocalScale(1);
  // Each hears of its own colliders only.
  EXPECT_THAT(Step(), testing::UnorderedElementsAre("walker enters flat", "flat enters walker",
                                                    "hit box enters flat", "flat enters hit box"));
}

TEST_F(PhysicsTest, CastsMeetWhatStandsThereNow) {
  auto& box = Make<BoxCollider>("box", {0, 0, 9}, Layer::Obstacle);
  auto& ball = Ball("ball", {0, 0, 20}, Layer::Enemy);
  Ball("area", {0, 0, 2}).isTrigger = true;
  Ball("around", {0, 0, 0});  // the casts start in it
  // No step runs between this move and the casts, so they must see the box at z = 5 and not where
  // it was made.
  box.Host().SetPosition({0, 0, 5});

  // The direction has length 2, yet the distance comes back as 4.5 in world units, up to the box's
  // near face. The area is passed over as a trigger, and the ball around the start isn't hit.
  auto hit = Physics::RayCast({0, 0, 0}, {0, 0, 2}, 100);
  EXPECT_EQ(hit.collider, &box);
  EXPECT_NEAR(hit.distance, 4.5f, 1e-3);
  EXPECT_NEAR(hit.point.z, 4.5f, 1e-3);
  EXPECT_NEAR(hit.normal.z, -1, 1e-3);
  EXPECT_FALSE(Physics::RayCast({0, 0, 0}, {0, 0, 1}, 4.4f));
  EXPECT_EQ(Physics::RayCast({0, 0, 0}, {0, 0, 1}, 100, MaskOf(Layer::Enemy)).collider, &ball);

  // With triggers met the area is listed too, and the hits come in order of distance, not of
  // creation.
  auto all = Physics::RayCastAll({0, 0, 0}, {0, 0, 1}, 100, allLayers, Physics::Triggers::Met);
  std::vector<std::string> names;
  for (auto& each : all) names.push_back(each.collider->Host().Name());
  EXPECT_THAT(names, ElementsAre("area", "box", "ball"));

  // The sphere's centre passes 0.4 beside the box's edge. With radius 0.5 it touches the corner
  // sqrt(0.25 - 0.16) = 0.3 before it is level with the face. At x = 1.1 the gap is 0.6, and it
  // misses.
  auto swept = Physics::SphereCast({0.9f, 0, 0}, 0.5f, {0, 0, 1}, 100, MaskOf(Layer::Obstacle));
  EXPECT_EQ(swept.collider, &box);
  EXPECT_NEAR(swept.distance, 4.5f - 0.3f, 0.01);  // its corner
  EXPECT_FALSE(Physics::SphereCast({1.1f, 0, 0}, 0.5f, {0, 0, 1}, 100, MaskOf(Layer::Obstacle)));

  // The box's far face is at 5.5, 7.1 away and out of reach for radius 7 but not for 7.2. The
  // ball's near side is 7.4 - 0.5 = 6.9 away.
  EXPECT_THAT(Physics::OverlapSphere({0, 0, 12.6f}, 7, allLayers), ElementsAre(&ball));
  EXPECT_TRUE(Physics::CheckSphere({0, 0, 12.6f}, 7.2f, MaskOf(Layer::Obstacle)));
  EXPECT_EQ(box.ClosestPoint({3, 0, 5}), glm::vec3(0.5f, 0, 5));
  EXPECT_NEAR(ball.WorldBounds().min.z, 19.5f, 1e-5);
}

TEST_F(PhysicsTest, ShapesOfAllKindsMeasureTheirDistance) {
  RoundShape ball{{0, 0, 0}, {0, 0, 0}, 1}, pole{{3, -5, 0}, {3, 5, 0}, 0.5f},
      beam{{-5, 3, 0}, {5, 3, 0}, 0.5f};
  BoxShape box{{0, 0, 4}, {1, 1, 1}, FromAngles({0, 45, 0})};
  // A negative distance is the depth of overlap, and the normal points from `b` to `a`. Pole and
  // beam cross at (3, 3, 0), so their distance is minus both radii, -1. The box turned by 45
  // degrees shows the ball an edge at 4 - sqrt(2), less the ball's radius of 1.
  struct {
    Shape a, b;
    float distance;
    glm::vec3 normal;
  } cases[] = {
      {ball, pole, 1.5f, {-1, 0, 0}},
      {pole, beam, -1, {0, 0, 0}},
      {ball, box, 3 - std::sqrt(2.0f), {0, 0, -1}},
      {box, ball, 3 - std::sqrt(2.0f), {0, 0, 1}},
      {beam, BoxShape{{0, 0, 0}, {1, 1, 1}}, 1.5f, {0, 1, 0}},
      {BoxShape{{1.5f, 0, 0}, {1, 1, 1}}, BoxShape{{0, 0, 0}, {1, 1, 1}}, -0.5f, {1, 0, 0}},
      {RoundShape{{0.7f, 0, 0}, {0.7f, 0, 0}, 0.5f}, BoxShape{{0, 0, 0}, {1, 1, 1}}, -0.8f, {1, 0, 0}}};
  for (auto& [a, b, distance, normal] : cases) {
    auto touch = MeasureTouch(a, b);
    EXPECT_NEAR(touch.distance, distance, 0.05);
    // A zero normal marks the case in which the axes cross and no single direction is right, so
    // only the distance is checked there.
    if (normal != glm::vec3(0)) EXPECT_GT(glm::dot(touch.normal, normal), 0.99f) << distance;
  }
}

}  // namespace
}  // namespace engine
