/*
 * Checks how the first scene brings the master tables onto the disk, from asset bundles or from a
 * listed download. Each test writes files to both ends, points the shared loader at a temporary
 * bundle folder, runs the update and reads the tables back. Loader, retry question and config are
 * static, so the fixture clears them afterwards.
 */
#include "core/app.h"
#include "engine/io/full_disk.h"
#include "engine/reflect/msgpack.h"
#include "engine_test.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/assets/master_loader.h"
#include "framework/data/config/config.h"
#include "master/master_updater.h"
#include "scenes/start/first_scene.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

class StartTest : public EngineTest {
 protected:
  StartTest() {
    auto config = std::make_shared<Config>();
    config->SaveDataCryptoKey = "AAECAwQFBgcICQoLDA0ODw==";
    Config::SetInstance(config);
  }
  ~StartTest() override {
    AssetServices::Loader = nullptr;
    FileDownloader::RetryConfirm = nullptr;
    Config::SetInstance(nullptr);
  }
  TempFolder folder;
};

TEST_F(StartTest, TablesOfNewerBundlesComeAlsoAfterADownloadThatWasCutOff) {
  auto held = MasterLoader::PathOf("MissileMaster");
  auto older = MasterLoader::Wrap("older"), newer = MasterLoader::Wrap("newer");
  for (std::string name : {"MissileMaster", "MissileScriptMaster"}) {
    Files::Write(MasterLoader::PathOf(name), older);
    Files::Write(folder / ("bundle/Master/" + name), newer);
  }
  AssetServices::Loader = std::make_shared<FileAssetLoader>(folder / "bundle/");
  // The bundle's tables differ, but until ForgetAssetbundleMaster is called the update leaves the
  // held ones alone.
  FirstScene::UpdateAssetbundleMaster().Get();
  EXPECT_EQ(Files::Read(held), older) << "there are no newer bundles";

  FirstScene::ForgetAssetbundleMaster();
  SetDiskFull(true);
  // Nobody is there to ask yet, so a full disk makes the update fail. With RetryConfirm set, the
  // answer frees the disk and the same update succeeds.
  EXPECT_FALSE(FirstScene::UpdateAssetbundleMaster().Get());
  FileDownloader::RetryConfirm = [](Error) {
    SetDiskFull(false);
    return Task<bool>::FromResult(true);
  };
  EXPECT_TRUE(FirstScene::UpdateAssetbundleMaster().Get());
  EXPECT_EQ(Files::Read(held), newer) << "the player was asked, and has made room";

  // Twenty bytes are no whole table. The update notices this without being told to forget and
  // copies the table again.
  Files::Write(held, newer.substr(0, 20));
  FirstScene::UpdateAssetbundleMaster().Get();
  EXPECT_EQ(Files::Read(held), newer) << "it was cut off since";
}

TEST_F(StartTest, AListedTableServesWhereTheBundlesHaveNoSoundOne) {
  auto web = Files::ShippedFolder() + "/web/";
  auto table = MasterLoader::Wrap("\x80");
  FileList list;
  for (std::string name : {"MissileMaster.msgpack", "MissileScriptMaster.msgpack"}) {
    Files::Write(web + name, table);
    list[name] = {.Version = 1, .Size = static_cast<int>(table.size())};
  }
  Files::Write(web + MasterUpdater::MasterListName, ToMessagePack(list));
  // One table is cut short in the bundle and the other isn't there at all, so both have to come
  // from the list.
  Files::Write(folder / "bundle/Master/MissileScriptMaster", table.substr(0, 20));
  AssetServices::Loader = std::make_shared<FileAssetLoader>(folder / "bundle/");
  App::MasterUpdater = std::make_shared<MasterUpdater>([=] { return web; });
  EXPECT_TRUE(FirstScene::UpdateAssetbundleMaster().Get());
  App::MasterUpdater = nullptr;
  // Goes through the updater's own names, so a table added to them needs a file and a list entry
  // above.
  for (auto name : MasterUpdater::BundledTables) EXPECT_EQ(Files::Read(MasterLoader::PathOf(name)), table);
}

}  // namespace
}  // namespace Korvane
