/*
 * Checks a pool that lends out objects made after one pattern and takes them back, by the identity
 * and state of what returns, the idle count and a token that tells one rental from the next. Each
 * test has a fixture pool of its own, with nothing idle until something is returned or preloaded.
 */
#include "engine/templates/object_pool.h"

#include "engine_test.h"

namespace engine {
namespace {

class ObjectPoolTest : public EngineTest {
 protected:
  Shared<ObjectPool> _pool = ObjectPool::Create(Object::Create("Missile"));
};

TEST_F(ObjectPoolTest, ReturnedOnesComeBackHiddenAndFullSize) {
  auto& first = _pool->Rent();
  first.SetActive(true);
  first.SetLocalScale(3);
  auto& second = _pool->Rent();
  EXPECT_NE(&first, &second);
  EXPECT_TRUE(_pool->Return(first));
  EXPECT_FALSE(_pool->Return(first)) << "twice";
  EXPECT_FALSE(_pool->Return(Object::Create("Stranger")));
  EXPECT_EQ(&_pool->Rent(), &first);
  EXPECT_FALSE(first.ActiveSelf());
  EXPECT_EQ(first.LocalScale(), glm::vec3(1));
}

TEST_F(ObjectPoolTest, TellsOneUseFromTheNext) {
  auto& missile = _pool->Rent();
  SameUse sameUse(missile);
  EXPECT_TRUE(sameUse);
  _pool->Return(missile);
  EXPECT_FALSE(sameUse);
  // The same missile is the one idle object, so it goes out again, and the old token must stay
  // false although the object is in use once more.
  _pool->Rent();
  EXPECT_FALSE(sameUse);
}

TEST_F(ObjectPoolTest, FillsAFewAFrameAndShrinks) {
  // The first 2 are made within the call itself, and the frames then bring the count to 4 and 5.
  auto filling = _pool->PreloadAsync(5, 2);
  EXPECT_EQ(_pool->IdleCount(), 2);
  Loop::Frame();
  EXPECT_EQ(_pool->IdleCount(), 4);
  Loop::Frame();
  EXPECT_TRUE(filling.Done());
  EXPECT_EQ(_pool->IdleCount(), 5);
  _pool->Shrink(0.3f, 2);
  EXPECT_EQ(_pool->IdleCount(), 2);
}

TEST_F(ObjectPoolTest, ForgetsWhatWentWithItsScene) {
  auto& missile = _pool->Rent();
  int id = missile.Id();
  _pool->Return(missile);
  missile.DestroyNow();
  EXPECT_FALSE(_pool->Owns(missile));
  EXPECT_NE(_pool->Rent().Id(), id);
}

}  // namespace
}  // namespace engine
