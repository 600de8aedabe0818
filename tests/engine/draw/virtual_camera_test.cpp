/*
 * Checks that the real camera takes its place and size from virtual ones, blends when another
 * takes over, and follows an object within a limit. The CameraBlender on the camera does the work
 * during frames, so each change shows only after Loop has run.
 */
#include "engine/draw/virtual_camera.h"

#include "engine_test.h"

namespace engine {
namespace {

class VirtualCameraTest : public EngineTest {
 protected:
  VirtualCameraTest() : camera(Object::Create("Camera").Add<Camera>()) { camera.Host().Add<CameraBlender>(); }
  VirtualCamera& Add(float x, float size) {
    auto& added = Object::Create("View").Add<VirtualCamera>();
    added.Host().SetPosition({x, 0, 0});
    added.size = size;
    return added;
  }
  float X() const { return camera.Host().Position().x; }

  Camera& camera;
};

TEST_F(VirtualCameraTest, BlendsToTheOneActivatedLast) {
  Add(0, 10);
  Loop::Frame();
  // The first view is taken at once, as there is nothing to blend from.
  EXPECT_EQ(camera.size, 10);
  auto& close = Add(8, 4);
  Loop::Run(0.25);
  // About halfway: 4 lies between 0 and 8, and 7 between 10 and 4.
  EXPECT_NEAR(X(), 4, 0.5f);
  EXPECT_NEAR(camera.size, 7, 0.5f);
  Loop::Run(0.3);
  EXPECT_EQ(X(), 8);
  // Switching off the latest view hands over to the earlier one, again by a blend.
  close.Host().SetActive(false);
  Loop::Run(0.6);
  EXPECT_EQ(X(), 0);
}

TEST_F(VirtualCameraTest, FollowsWithinItsLimit) {
  auto& hero = Object::Create("Hero");
  auto& view = Add(0, 10);
  view.follow = &hero;
  view.followOffset = {0, 5, 0};
  view.limit = [](glm::vec3 position) { return glm::min(position, glm::vec3(3, 100, 100)); };
  hero.SetPosition({2, 0, 0});
  Loop::Frame();
  // Place plus offset; the limit of 3 doesn't touch an x of 2.
  EXPECT_EQ(camera.Host().Position(), glm::vec3(2, 5, 0));
  hero.SetPosition({20, 0, 0});
  Loop::Frame();
  EXPECT_EQ(X(), 3);
}

}  // namespace
}  // namespace engine
