/*
 * Checks that the configuration is read from its JSON file at the first successful use and then
 * shared, while Load reads a separate copy.
 */
#include "framework/data/config/config.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "support/temp_folder.h"

namespace Tarsel {
namespace {

TEST(Config, IsReadOnceAndShared) {
  TempFolder folder;
  // The instance is static, so one left by an earlier test could otherwise answer here.
  Config::SetInstance(nullptr);
  std::vector<std::string> errors;
  {
    LogListener listener([&](LogLevel, std::string_view line) { errors.emplace_back(line); });
    EXPECT_EQ(Config::Instance(), nullptr);
    EXPECT_EQ(Config::Instance(), nullptr);
  }
  // Two calls, two errors: a failed read isn't remembered, which lets the next call find the file
  // written below.
  EXPECT_EQ(errors, std::vector<std::string>(2, "ConfigData is not found."));

  auto file = Files::ShippedFolder() + "/Resources/ConfigData.json";
  Files::Write(file, R"({"Network": {"Timeout": 5}, "AssetBundlesPathType": "StreamingAsset"})");
  auto config = Config::Instance();
  ASSERT_NE(config, nullptr);
  // Marks the shared object; Instance shows the mark again, while Load below comes back with an
  // empty URL.
  config->Network.BaseURL = "http://server/";
  EXPECT_EQ(Config::Instance()->Network.BaseURL, "http://server/");
  EXPECT_EQ(config->Network.Timeout, 5);
  EXPECT_EQ(config->ToSceneNameRemoveWords, std::vector<std::string>{"Presenter"});
  EXPECT_EQ(config->AssetBundlesFullPath(), Files::ShippedFolder() + "/Assets/AssetBundles/Android/");
  EXPECT_EQ(config->AssetBundlesLocalStorePath(),
            Files::PersistentFolder() + "/Assets/AssetBundles/Android/");
  EXPECT_EQ(Config::Load()->Network.BaseURL, "");
  Config::SetInstance(nullptr);
}

}  // namespace
}  // namespace Tarsel
