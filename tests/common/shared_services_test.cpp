#include "common/image/cloud_storage_downloader.h"
#include "common/localization/remaining_time.h"
#include "common/pools/simple_pool.h"
#include "engine/core/text.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "support/http_server.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

TEST(RemainingTime, NamesTheLargestUnitsThatAreLeft) {
  struct {
    double seconds;
    TimeUnits shown;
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
  first->SetLocalScale(3);
  first->SetParent(&smoke);
  pool.Return(*first);
  EXPECT_EQ(first->Parent(), pool.Root());
  auto* again = pool.Rent(spark);
  EXPECT_EQ(again, first);
  EXPECT_FALSE(again->ActiveSelf());
  EXPECT_EQ(again->LocalScale(), glm::vec3(1));
  EXPECT_NE(pool.Rent(spark), first);
  pool.Return(smoke);
  EXPECT_TRUE(Logged("invalid return Smoke"));
}

TEST_F(SimplePoolTest, ADelayedReturnMindsNoLaterUse) {
  auto* used = pool.Rent(spark);
  pool.ReturnDelay(*used, 0.5f);
  pool.Return(*used);
  ASSERT_EQ(pool.Rent(spark), used);
  Loop::Run(1);
  EXPECT_NE(pool.Rent(spark), used) << "still in its second use";
  pool.ReturnDelay(*used, 0.5f);
  Loop::Run(1);
  EXPECT_EQ(pool.Rent(spark), used);
}

TEST_F(SimplePoolTest, ClearingByNameLeavesWhatIsRented) {
  Ptr<Object> rented = pool.Rent(spark), idle = pool.Rent(spark), other = pool.Rent(smoke);
  pool.Return(*idle);
  pool.Return(*other);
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
  EXPECT_EQ(pool.Rent(spark), nullptr);
}

TEST(CloudStorage, FetchesEachPictureOnce) {
  TempFolder folder;
  TestServer server;
  int requests = 0;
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
  EXPECT_EQ(requests, 1);
  EXPECT_FALSE(Await(CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("spring", "missing")));
  EXPECT_FALSE(Await(CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync("../..", "banner")));
  Config::SetInstance(nullptr);
}

}  // namespace
}  // namespace Korvane
