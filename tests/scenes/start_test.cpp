#include "engine/io/full_disk.h"
#include "engine_test.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/assets/master_loader.h"
#include "scenes/start/first_scene.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

class StartTest : public EngineTest {
 protected:
  ~StartTest() override { AssetServices::Loader = nullptr; }
  TempFolder folder;
};

TEST_F(StartTest, TablesOfNewerBundlesComeAlsoAfterADownloadThatWasCutOff) {
  auto held = MasterLoader::PathOf("MissileMaster");
  for (std::string name : {"MissileMaster", "MissileScriptMaster"}) {
    Files::Write(MasterLoader::PathOf(name), "old");
    Files::Write(folder / ("bundle/Master/" + name), "new");
  }
  AssetServices::Loader = std::make_shared<FileAssetLoader>(folder / "bundle/");
  FirstScene::UpdateAssetbundleMaster().Get();
  EXPECT_EQ(Files::Read(held), "old") << "there are no newer bundles";

  FirstScene::ForgetAssetbundleMaster();
  SetDiskFull(true);
  EXPECT_THROW(FirstScene::UpdateAssetbundleMaster().Get(), FileError);
  SetDiskFull(false);
  FirstScene::UpdateAssetbundleMaster().Get();
  EXPECT_EQ(Files::Read(held), "new");
}

}  // namespace
}  // namespace Korvane
