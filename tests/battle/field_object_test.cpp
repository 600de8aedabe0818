/*
 * Checks how battle objects move, turn, find their way and report collisions as simulated frames
 * pass. FieldObjectTest gives each test a fresh walker with a body and a model; the test sets
 * velocities or asks a path helper for a direction, and then looks where the walker stands. The
 * path helper only steers, so its Direction has to be handed to Move between updates.
 * CollisionTest listens to a relay and notes who struck and how often a trigger was entered.
 */
#include "battle/rules/a_star_path_move_helper.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "engine/physics/rigid_body.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

struct Walker : BattleFieldObject {
  COMPONENT(Walker, BattleFieldObject)
 public:
  Walker() { _moveSpeed = 2; }
};
REGISTER_COMPONENT(Walker);

struct FieldObjectTest : BattleTest {
  Walker& AddWalker() {
    auto& object = Object::Create("Walker");
    Object::Create("Model", &object);
    object.Add<RigidBody>();
    auto& walker = object.Add<Walker>();
    walker.InitializeFieldObject(&object, &object.Child(0), 30);
    return walker;
  }
  Walker& walker = AddWalker();
  RigidBody& body = *walker.Rigidbody();
};

TEST_F(FieldObjectTest, MovesInTheTimeOfItsSideAndIsPushed) {
  walker.Move({1, 0, 0}, 1, false);
  walker.SetExternalVelocity("Fan", {0, 0, 4});
  // Velocities are kept by name, and a zero one drops out of the sum. At half time the second
  // brings 2 * 0.5 = 1 in x and 4 * 0.5 = 2 in z; with the hole's 2 left in, z would be 3.
  walker.SetExternalVelocity("Hole", {0, 0, 2});
  walker.SetExternalVelocity("Hole", {});
  SetTimeScale(E_Team::Enemy, 0.5f);
  Loop::Run(1);
  EXPECT_NEAR(walker.Position().x, 1, 0.05f);
  EXPECT_NEAR(walker.Position().z, 2, 0.1f);
  walker.Move({0, 0, 0});
  EXPECT_FALSE(walker.IsMoving());
}

TEST_F(FieldObjectTest, TurnsAsFastAsItCan) {
  SetTimeScale(E_Team::Enemy, 0.5f);
  Loop::Frame(0.02);
  // The turn is speed times scaled time: 20 * 0.02 * 0.5 = 0.2 radians. The call with 1000 could
  // turn much further but stops at its goal, which the last argument puts on the side away from
  // the point.
  walker.LookAtUpdate({5, 0, 0}, 20);
  EXPECT_NEAR(std::asin(walker.Host().Forward().x), 0.2f, 0.001f);
  walker.LookAtUpdate({5, 0, 0}, 1000, true);
  EXPECT_NEAR(walker.Host().Forward().x, -1, 0.001f);
  // What is seen leans to the camera, wherever it looks.
  auto up = walker.Host().Child(0).Up();
  EXPECT_NEAR(up.z, 0.5f, 0.001f);
}

TEST_F(FieldObjectTest, FindsItsWayToATargetThatMoves) {
  AddBox(Layer::Obstacle, {0, 0, 3}, {4, 1, 1});
  AddGrids();
  auto& target = Object::Create("Target");
  target.SetPosition({0, 0, 6});
  AStarPathMoveHelper path(walker, 0.2f, true, E_PathGraphType::Default);
  path.SetTarget(&target);
  EXPECT_FALSE(path.Update(1));
  auto walk = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      Loop::Frame();
      if (path.Update(1)) return true;
      walker.Move(path.Direction());
    }
    return false;
  };
  EXPECT_FALSE(walk(120));
  // The target moves without a new SetTarget, so the helper has to follow the object and not the
  // place it had at first.
  target.SetPosition({3, 0, 6});
  EXPECT_TRUE(walk(400));
  EXPECT_FALSE(path.IsError());
  EXPECT_LT(glm::distance(walker.Position(), target.Position()), 0.5f);
}

TEST_F(FieldObjectTest, TakesANarrowWayWhereThereIsNoWideOne) {
  // Boxes 30 wide, centred 15.6 to either side, leave a gap from -0.6 to 0.6. The Large grid's
  // clearance of 1.5 closes it, so the walker gets through only by way of another grid.
  for (float side : {-1.0f, 1.0f}) AddBox(Layer::Obstacle, {side * 15.6f, 0, 3}, {30, 1, 1});
  AddGrids();
  NavigationGrid::Find("Default")->clearance = 0.05f;
  NavigationGrid::Find("Large")->clearance = 1.5f;
  NavigationGrid::ScanAll();
  AStarPathMoveHelper path(walker, 0.2f, true, E_PathGraphType::Large);
  path.SetTargetPosition({0, 0, 7});
  for (int i = 0; i < 400 && !path.Update(1); ++i) {
    walker.Move(path.Direction());
    Loop::Frame();
  }
  EXPECT_GT(walker.Position().z, 6);
}

TEST_F(FieldObjectTest, GetsOutFromBetweenPillarsInABlackHole) {
  // The body reaches out to 0.4 and the pillars' faces stand at -0.45 and 0.45, which leaves
  // hardly any play. The trap covers z from -0.5 to 5, so the walker starts on ground that
  // PlayerAuto holds to be blocked.
  walker.Host().Add<SphereCollider>().radius = 0.4f;
  AddBox(Layer::Obstacle, {-0.95f, 0, 0}, {1, 1, 1});
  AddBox(Layer::Obstacle, {0.05f, 0, 0.95f}, {1, 1, 1});
  AddBox(Layer::Trap, {0, 0, 2.25f}, {7, 1, 5.5f}).Get<BoxCollider>()->isTrigger = true;
  AddGrids();
  NavigationGrid::Find("PlayerAuto")->obstacles.push_back(Layer::Trap);
  NavigationGrid::ScanAll();
  walker.SetExternalVelocity("Hole", {0, 0, 1});
  AStarPathMoveHelper path(walker, 0.2f, false, E_PathGraphType::PlayerAuto);
  path.SetTargetPosition({-6, 0, -1});
  for (int i = 0; i < 600 && !path.Update(1); ++i) {
    walker.Move(path.Direction());
    Loop::Frame();
  }
  EXPECT_LT(walker.Position().x, -3);
}

TEST_F(FieldObjectTest, ChasesEverFaster) {
  auto& soul = Object::Create("Soul");
  ChaseMoveHelper chase(soul, {0, 0, -1}, 5, 1);
  int frames = 0;
  while (chase.Update(1 / 60.0f, {8, 0, 0}) && frames < 600) {
    Loop::Frame();
    ++frames;
  }
  EXPECT_LT(frames, 300);
  EXPECT_GT(chase.Speed(), 5);
  EXPECT_LT(glm::distance(soul.Position(), {8, 0, 0}), 0.5f);
}

struct Thorn final : Component, ICollisionAttacker {
  COMPONENT(Thorn, Component)
 public:
  bool IsTargetTag(engine::Tag tag) const override { return tag == engine::Tag::Player; }
  std::shared_ptr<DamageParameter> DamageParam() const override { return nullptr; }
};
REGISTER_COMPONENT(Thorn);

struct CollisionTest : BattleTest {
  CollisionTest() {
    auto& object = Object::Create("Hero");
    object.SetLayer(Layer::Player);
    object.SetTag(Tag::Player);
    object.Add<SphereCollider>();
    object.Add<RigidBody>();
    relay = &object.Add<CollisionEventHandler>();
    relay->OnCollisionDamageEvent.Subscribe([this](auto* attacker) { hitBy = &attacker->AttackerObject(); });
    relay->OnEnterTrigger.Subscribe([this] { ++entered; });
  }
  Object& AddThorn() {
    auto& object = Object::Create("Thorn");
    object.SetLayer(Layer::Trap);
    object.Add<SphereCollider>().isTrigger = true;
    object.Add<Thorn>();
    return object;
  }
  CollisionEventHandler* relay;
  Object* hitBy = nullptr;
  int entered = 0;
};

TEST_F(CollisionTest, HearsOfAttackersThatAreAfterIt) {
  auto& thorn = AddThorn();
  Loop::Run(0.1);
  EXPECT_EQ(hitBy, &thorn);
  EXPECT_EQ(entered, 1);
  hitBy = nullptr;
  relay->Host().SetTag(Tag::Pet);
  // Switching the thorn off and on makes it enter anew. The trigger event comes whatever the tag,
  // while the damage event depends on IsTargetTag, which turns a Pet down.
  thorn.SetActive(false);
  thorn.SetActive(true);
  Loop::Run(0.1);
  EXPECT_EQ(hitBy, nullptr);
  EXPECT_EQ(entered, 2);
  relay->SetIgnoreLayer(Layer::Trap);
  AddThorn();
  Loop::Run(0.1);
  EXPECT_EQ(entered, 2);
}

TEST_F(CollisionTest, IsOffForAWhile) {
  relay->ColliderOnOffTimer(1);
  Loop::Run(0.5);
  // The second call starts the wait over, so the collider is back at 1.5 and not at 1. The thorn
  // overlaps it by then and still counts as entering.
  relay->ColliderOnOffTimer(1);
  AddThorn();
  Loop::Run(0.9);
  EXPECT_EQ(entered, 0);
  Loop::Run(0.2);
  EXPECT_EQ(entered, 1);
}

TEST_F(CollisionTest, StaysOffForWhoDiesMeanwhile) {
  relay->ColliderOnOffTimer(0.2f);
  Loop::Run(0.1);
  // The timer still has 0.1 seconds to go here, and its end must not switch the collider on again.
  relay->Deactivate();
  AddThorn();
  Loop::Run(0.5);
  EXPECT_EQ(entered, 0);
}

}  // namespace
}  // namespace Korvane
