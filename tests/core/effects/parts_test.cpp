/*
 * Checks movement against a turned parent, the averaging of normals at shared positions, and the
 * callback a component makes when its object is destroyed.
 */
#include "core/effects/movement.h"
#include "core/effects/normal_smoother.h"
#include "core/effects/plain_component.h"
#include "engine_test.h"

namespace Korvane {
namespace {

using PartsTest = EngineTest;

TEST_F(PartsTest, AChildMovesAlongButKeepsItsDirection) {
  auto& parent = Object::Create("Parent");
  parent.Add<Movement>().movementVector = {2, 0, 0};
  auto& child = Object::Create("Child", &parent);
  child.Add<IgnoreParentRotation>().SetDirection({1, 0, 0});
  // The parent turns after the child's direction was set, so the child must be corrected while the
  // loop runs. Its x of 2 also shows that the movement ignores the 200 degree turn.
  parent.SetAngles({0, 200, 0});
  Loop::Run(1);
  EXPECT_NEAR(child.Position().x, 2, 0.1);
  EXPECT_NEAR(child.Forward().x, 1, 1e-3);
}

TEST_F(PartsTest, CornersInOnePlaceShareTheirNormal) {
  MeshCorners mesh{.vertices = {{1, 1, 1}, {5, 0, 0}, {1, 1, 1}},
                   .normals = {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}}};
  // The smoothed normal has unit length (0.707) and goes to the uv channels. The normals stay as
  // they were, and the averaging below replaces them with the plain mean, 0.5 and 0.5.
  NormalSmoother::SmoothNormals(mesh);
  EXPECT_NEAR(mesh.uv3[2].x, 0.707, 0.001);
  EXPECT_EQ(mesh.uv4[1], glm::vec2(1, 1));
  NormalSmoother::MeshNormalAverage(mesh);
  EXPECT_THAT(mesh.normals,
              testing::ElementsAre(glm::vec3(0.5, 0.5, 0), glm::vec3(0, 0, 1), glm::vec3(0.5, 0.5, 0)));
}

TEST_F(PartsTest, APlainComponentTellsOfItsEnd) {
  int ends = 0;
  auto& marked = Object::Create("Marked");
  // Has no action set, so destruction must also cope with an empty one.
  marked.Add<PlainComponent>();
  marked.Add<PlainComponent>().OnDestroyAction = [&] { ++ends; };
  marked.DestroyNow();
  EXPECT_EQ(ends, 1);
}

}  // namespace
}  // namespace Korvane
