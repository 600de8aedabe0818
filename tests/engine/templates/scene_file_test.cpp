/*
 * Checks that a scene file loads beside the running scene, and that a missing one fails the load
 * and adds no scene. Herald notes when its hooks run and what its reference shows at that moment.
 * Its list is static and shared by all instances, so the test empties it with std::exchange after
 * each step.
 */
#include "engine/templates/scene_file.h"

#include "engine_test.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

class Herald : public Component {
  COMPONENT(Herald, Component)
  SETTINGS((Ptr<Object>, other))
 public:
  static inline std::vector<std::string> news;

 protected:
  void OnCreated() override {
    news.push_back(Host().Name() + (other && other->Scene() ? " sees " + other->Name() : " sees nothing"));
  }
  void OnDestroyed() override { news.push_back(Host().Name() + " gone"); }
};
REGISTER_COMPONENT(Herald);

TEST_F(EngineTest, AFileSceneLoadsBesideTheOthers) {
  TempFolder folder;
  // First refers to an object under an inactive one, which must be found all the same. Hidden's
  // own hook waits until the object is switched on.
  Files::Write(folder / "shipped/Resources/Scenes/ScHall.scene.json", R"({"objects": [
    {"name": "First", "Herald": {"other": "Door"}},
    {"name": "Hidden", "active": false, "Herald": {}, "children": [{"name": "Door"}]}]})");
  auto loading = LoadScene("ScHall");
  EXPECT_FALSE(loading.Done());
  Loop::Frame();

  auto& scene = *loading.Get();
  EXPECT_EQ(scene.Name(), "ScHall");
  EXPECT_EQ(&Scenes::At(Scenes::Count() - 1), &scene);
  // Loading adds the scene at the end but leaves the active one as it was.
  EXPECT_EQ(Scenes::Active().Name(), "Test");
  EXPECT_THAT(std::exchange(Herald::news, {}), testing::ElementsAre("First sees Door"));
  scene.Roots()[1]->SetActive(true);
  EXPECT_THAT(std::exchange(Herald::news, {}), testing::ElementsAre("Hidden sees nothing"));
  Scenes::Unload(scene);
  EXPECT_THAT(std::exchange(Herald::news, {}), testing::ElementsAre("First gone", "Hidden gone"));
}

TEST_F(EngineTest, AMissingSceneFailsTheLoad) {
  auto loading = LoadScene("ScNowhere");
  Loop::Frame();
  EXPECT_TRUE(loading.Failed());
  EXPECT_EQ(Scenes::Count(), 1);
}

}  // namespace
}  // namespace engine
