/*
 * Exercises four helpers of the data layer: singleton components that create themselves, camera
 * captures, sprite tables read from a JSON resource, and in-memory repositories whose entities
 * supply their own keys. The component tests run on the EngineTest fixture, since they need
 * scenes, objects and a loop whose frames complete the capture tasks. The repository test works on
 * plain values and needs no fixture.
 */
#include "engine/io/files.h"
#include "engine_test.h"
#include "framework/data/util/camera_capture.h"
#include "framework/data/util/key_value_repository.h"
#include "framework/data/util/singleton_component.h"
#include "framework/data/util/sprite_table_base.h"
#include "support/temp_folder.h"

namespace Tarsel {

class TestWatcher : public SingletonComponent<TestWatcher> {
  COMPONENT(TestWatcher, SingletonComponent<TestWatcher>)
};
REGISTER_COMPONENT(TestWatcher);

namespace {

using ComponentHelpersTest = EngineTest;

TEST_F(ComponentHelpersTest, ASingletonOutlivesScenesAndComesBackWhenDestroyed) {
  Ptr<TestWatcher> first = &TestWatcher::Instance();
  Scenes::Unload(Scenes::Active());
  EXPECT_EQ(&TestWatcher::Instance(), first.Get());
  first->Host().DestroyNow();
  EXPECT_EQ(TestWatcher::Instance().Host().Name(), "TestWatcher");
}

Ptr<Camera> AddCamera(bool overlay, Color background) {
  auto& camera = Object::Create("Camera").Add<Camera>();
  camera.overlay = overlay;
  camera.background = background;
  // The host starts inactive, so that the test can see the capture leave it inactive.
  camera.Host().SetActive(false);
  return &camera;
}

TEST_F(ComponentHelpersTest, ACaptureShowsTheSceneWithoutItsInterface) {
  auto& capture = Object::Create("Capture").Add<CameraCapture>();
  capture._uiCanvas = &Object::Create("Canvas").Add<Canvas>();
  // The backgrounds differ so that one pixel tells which camera filled the picture: white belongs
  // to the one that isn't an overlay.
  capture._renderCameras = {AddCamera(true, Color::black), AddCamera(false, Color::white)};
  auto task = capture.CaptureAsync(0.1f, 7);
  EXPECT_FALSE(capture._uiCanvas->Enabled());
  Loop::Frame();
  auto picture = task.Get();
  EXPECT_EQ(picture->Width(), 108);
  EXPECT_EQ(picture->At(50, 100), Color::white);
  EXPECT_TRUE(capture._uiCanvas->Enabled());
  for (auto& camera : capture._renderCameras) {
    EXPECT_EQ(camera->size, 7);
    EXPECT_FALSE(camera->IsActive());
  }
  // Drops the white camera, leaving just the overlay. The capture then fails through its task, not
  // at the call, and must still switch the canvas on again.
  capture._renderCameras.pop_back();
  auto failing = capture.CaptureAsync(0.1f, 7);
  Loop::Frame();
  EXPECT_THROW(failing.Get(), std::logic_error);
  EXPECT_TRUE(capture._uiCanvas->Enabled());
}

struct TestIconTable : SpriteTableBase<TestIconTable, int> {};

TEST_F(ComponentHelpersTest, ASpriteTableIsLookedForUntilItIsThere) {
  TempFolder folder;
  // This miss must not be remembered, or the Find after the file is written would still return
  // null.
  EXPECT_EQ(TestIconTable::Find(3), nullptr);
  auto file = Files::ShippedFolder() + "/Resources/SpriteTable/TestIconTable.json";
  Files::Write(file, R"({"_dic":{"3":"Icons/Sword"}})");
  auto sprite = TestIconTable::Find(3);
  // Deleted before the assertion, because a failing ASSERT leaves the test at once and the file
  // would stay behind.
  Files::Delete(file);
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->Path(), "Icons/Sword");
  EXPECT_EQ(TestIconTable::Find(4), nullptr);
}

struct Words : KeyValueRepositoryOnMemory<char, std::string> {
  char ToKey(const std::string& word) const override { return word.at(0); }
};

TEST(KeyValueRepository, ALaterEntityReplacesOneWithItsKey) {
  Words words;
  words.Add("old");
  // "ape" and "ant" share the key 'a', so the later one stays; "old" goes, since SetAll replaces
  // the former content.
  words.SetAll({"ape", "bee", "ant"});
  EXPECT_THAT(words.GetList(), testing::ElementsAre("ant", "bee"));
  EXPECT_EQ(words.GetOrDefault('o', "none"), "none");
}

}  // namespace
}  // namespace Tarsel
