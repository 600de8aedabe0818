/*
 * Checks small services that many scenes use: texts for the time left, object pools, the daily
 * reset, the screen resolution and downloaded pictures. The reset test passes its own dates, and
 * the pool tests run the loop for set spans, so what happens over time falls at known moments.
 * Pictures come from a local server that counts the requests. What outlasts a test, such as the
 * default resolution or the Config, is put back at its end.
 */
#include "common/image/cloud_storage_downloader.h"
#include "common/localization/remaining_time.h"
#include "common/missions/mission_manager.h"
#include "common/pools/simple_pool.h"
#include "common/settings/performance_controller.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "framework/upward.h"
#include "support/http_server.h"
#include "support/interface_test.h"
#include "support/temp_folder.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

TEST(RemainingTime, NamesTheLargestUnitsThatAreLeft) {
  struct {
    double seconds;
    // A unit that is not shown passes its amount down. 93784 seconds are 1 day, 2 hours, 3 minutes
    // and 4 seconds, so without days they start at 26 hours.
    TimeUnits shown;
    // Counts the units from the largest one present. A zero in between takes a place too, as in 3
    // days, 0 hours and 5 minutes.
    int count;
    std::string text;
  } cases[] = {
      {93784, {}, 2, "1DAY 2HOUR"},
      {93784, {}, 4, "1DAY 2HOUR 3MINUTE 4SECONDS"},
      {93784, {.Day = false}, 2, "26HOUR 3MINUTE"},
      {3 * 86400 + 300, {}, 3, "3DAY 0HOUR 5MINUTE"},
      {45, {}, 2, "45SECONDS"},
      {0, {}, 2, "0SECONDS"},
      {45, {.Second = false}, 2, "LESSTHANMIN"},
      {45, {.Minute = false, .Second = false}, 2, "LESSTHANHOUR"},
  };
  for (auto& c : cases) {
    auto text = ToRemainingTimeString(TimeSpan::FromSeconds(c.seconds), c.shown, c.count);
    // Without text rows the keys themselves come back, and their common beginning is cut off for
    // comparison.
    EXPECT_EQ(c.text, ReplaceAll(text, "SYSTEM_COMMON_TIMEREMAINING_TXT_", ""));
  }
}

class SimplePoolTest : public EngineTest {
 protected:
  Object& spark = Object::Create("Spark");
  Object& smoke = Object::Create("Smoke");
  SimplePool pool{"Effects"};
};

TEST_F(SimplePoolTest, ObjectsComeBackHiddenAndUnderThePool) {
  auto* first = pool.Rent(spark);
  first->SetActive(true);
  // A new scale, another parent and being active are what a user may leave behind. Returning and
  // renting again must undo all three.
  first->SetLocalScale(3);
  first->SetParent(&smoke);
  pool.Return(*first);
  EXPECT_EQ(first->Parent(), pool.Root());
  auto* again = pool.Rent(spark);
  EXPECT_EQ(again, first);
  EXPECT_FALSE(again->ActiveSelf());
  EXPECT_EQ(again->LocalScale(), glm::vec3(1));
  EXPECT_NE(pool.Rent(spark), first);
  // Smoke itself was never rented from this pool, so the return is refused with a log entry.
  pool.Return(smoke);
  EXPECT_TRUE(Logged("invalid return Smoke"));
}

TEST_F(SimplePoolTest, ADelayedReturnMindsNoLaterUse) {
  auto* used = pool.Rent(spark);
  pool.ReturnDelay(*used, 0.5f);
  // The object is returned by hand before its delay is up and is then rented again. The delayed
  // return belongs to the first use and must not take it from the second.
  pool.Return(*used);
  ASSERT_EQ(pool.Rent(spark), used);
  Loop::Run(1);
  EXPECT_NE(pool.Rent(spark), used) << "still in its second use";
  // A delay set during the present use does count. The other instance is still out, so this one is
  // the next to be rented.
  pool.ReturnDelay(*used, 0.5f);
  Loop::Run(1);
  EXPECT_EQ(pool.Rent(spark), used);
}

TEST_F(SimplePoolTest, ClearingByNameLeavesWhatIsRented) {
  // A Ptr turns false when its object is destroyed, so it can be asked about afterwards.
  Ptr<Object> rented = pool.Rent(spark), idle = pool.Rent(spark), other = pool.Rent(smoke);
  pool.Return(*idle);
  pool.Return(*other);
  // The name is that of the instances, with (Clone), not that of the template. What is rented at
  // the time survives and can still be returned.
  pool.ClearByTargetName("Spark(Clone)");
  Loop::Frame();
  EXPECT_FALSE(idle);
  ASSERT_TRUE(rented && other);
  pool.Return(*rented);
  EXPECT_EQ(pool.Rent(spark), rented.Get());
  pool.Clear();
  Loop::Frame();
  EXPECT_FALSE(rented);
  pool.Root()->DestroyNow();
  // A pool whose root is gone hands out null.
  EXPECT_EQ(pool.Rent(spark), nullptr);
}

TEST_F(SimplePoolTest, AShrinkingPoolLetsIdleInstancesGoDownToOne) {
  SimplePool shrinking(2.0f);
  shrinking.PreloadAsync(spark, 10, 10).Forget();
  Loop::Run(1);
  // One second is less than the pool's 2, so all ten are still there. After three seconds in all 3
  // are left, and after nine the last one stays.
  EXPECT_EQ(shrinking.GetPool(spark)->IdleCount(), 10);
  Loop::Run(2);
  EXPECT_EQ(shrinking.GetPool(spark)->IdleCount(), 3);
  Loop::Run(6);
  EXPECT_EQ(shrinking.GetPool(spark)->IdleCount(), 1);
}

class DeviceSettingsTest : public InterfaceTest {
  TempFolder _files;
};

TEST_F(DeviceSettingsTest, EachDailyResetIsToldOnce) {
  // Whatever is asked for, the answer is 05:00, which makes that the hour of the reset.
  GlobalConfigText = [](auto&&...) { return std::string("05:00"); };
  auto hasPassed = [](int day, int hour) {
    return MissionManager::UpdateTimestamp(DateTime::Of(2024, 5, day, hour));
  };
  // A call at 6 on day 1 notes 5 on day 2 as the next reset. The hour itself counts as passed, and
  // a second call at that hour does not. By day 9 several resets have gone by, but they are told
  // as one.
  EXPECT_FALSE(hasPassed(1, 6)) << "the first call only notes the next reset";
  EXPECT_FALSE(hasPassed(2, 4));
  EXPECT_TRUE(hasPassed(2, 5));
  EXPECT_FALSE(hasPassed(2, 5));
  EXPECT_TRUE(hasPassed(9, 0));
  GlobalConfigText = [](const std::string&, const std::string& fallback) { return fallback; };
}

TEST_F(DeviceSettingsTest, AnElementKeepsItsPlaceOnTheDeviceInALowerResolution) {
  ASSERT_EQ(ScreenResolutionController::GetDefaultResolution(), glm::ivec2(1080, 1920));
  auto& element = Element("Box", canvas, {0, 100}, {200, 100});
  OptionSaveData::Instance().ResolutionTypeIndex = static_cast<int>(ResolutionType::Middle);
  ScreenResolutionController::Initialize();
  Loop::Frame();
  EXPECT_EQ(Screen::Size(), glm::vec2(810, 1440));
  auto place = ScreenResolutionController::ToScreenRect(*element.Rectangle());
  // The place is given in pixels of the default resolution although the screen is now smaller: 540
  // - 100 = 440 across and 960 - 100 - 50 = 810 from the top.
  EXPECT_EQ(glm::round(place.Position), glm::vec2(440, 810));
  EXPECT_EQ(glm::round(place.Size), glm::vec2(200, 100));
  ScreenResolutionController::SetDefaultResolution();
}

TEST(CloudStorage, FetchesEachPictureOnce) {
  TempFolder folder;
  TestServer server;
  int requests = 0;
  // The server has a png while the test asks for a jpg, so the ending in the given name is not
  // what is fetched.
  server.Get("/events/spring/banner.png", [&](const httplib::Request&, httplib::Response& response) {
    ++requests;
    response.set_content(Texture(3, 2).EncodePng(), "image/png");
  });
  server.Start();
  auto config = std::make_shared<Config>();
  config->PictureUrl = server.Address() + "events/";
  Config::SetInstance(config);
  for (int i = 0; i < 2; ++i) {
    auto sprite = Await(CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("spring", "banner.jpg"));
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->Size, glm::vec2(3, 2));
  }
  // The second round was served from what the first had stored.
  EXPECT_EQ(requests, 1);
  EXPECT_FALSE(Await(CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("spring", "missing")));
  EXPECT_FALSE(Await(CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("../..", "banner")));
  Config::SetInstance(nullptr);
}

}  // namespace
}  // namespace Korvane
