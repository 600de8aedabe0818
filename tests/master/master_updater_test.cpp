#include "master/master_updater.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "engine/io/files.h"
#include "framework/data/config/config.h"
#include "master/text_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

class MasterUpdaterTest : public testing::Test {
 protected:
  MasterUpdaterTest() {
    std::filesystem::remove_all(_folder);
    Files::SetFolders(_folder, _folder + "/shipped");
    auto config = std::make_shared<Config>();
    config->SaveDataCryptoKey = "AAECAwQFBgcICQoLDA0ODw==";
    Config::SetInstance(config);
    MasterLoader::ClearCacheAll();
  }
  ~MasterUpdaterTest() override {
    Config::SetInstance(nullptr);
    std::filesystem::remove_all(_folder);
  }

  MasterUpdater MakeUpdater() {
    return MasterUpdater([] { return "http://content/master/"; },
                         [this](std::string url) { return Answer(url); });
  }

  Task<std::optional<std::string>> Answer(std::string url) {
    auto name = url.substr(std::string("http://content/master/").size());
    requests.push_back(name);
    if (!held.contains(name)) co_return Content(name);
    co_await held[name].GetTask();
    co_return Content(name);
  }

  std::optional<std::string> Content(const std::string& name) {
    if (unreachable.contains(name)) return std::nullopt;
    if (damaged.contains(name) && damaged[name]-- > 0) return files[name].substr(0, files[name].size() / 2);
    return files[name];
  }

  // The content server's list, with a table of one row for each file.
  void Publish(std::map<std::string, int> versions) {
    MessagePackWriter list;
    list.WriteMapSize(versions.size());
    for (auto& [name, version] : versions) {
      MasterWriter table(TypeOf<BgmMaster>(), false);
      BgmMaster row{.id = version, .File = "a text long enough to fill several blocks of the cipher"};
      table.Add(&row);
      if (name != MasterUpdater::MasterListName) files[name] = MasterLoader::Wrap(table.Bytes());
      list.WriteString(name);
      list.Write(Value(Value::List{version, 524288}));
    }
    files[MasterUpdater::MasterListName] = list.bytes;
  }

  static std::vector<std::string> Names(const MasterUpdater& updater) {
    std::vector<std::string> names;
    for (auto& [name, file] : updater.NeedUpdateFiles()) names.push_back(name);
    return names;
  }
  std::vector<std::string> Outdated() {
    auto updater = MakeUpdater();
    updater.UpdateMasterListAsync().Get();
    return Names(updater);
  }

  std::string _folder = testing::TempDir() + "master_updater";
  std::map<std::string, std::string> files;
  std::map<std::string, int> damaged;  // how often a file arrives cut off
  std::set<std::string> unreachable;
  std::map<std::string, Completion<>> held;
  std::vector<std::string> requests;
};

TEST_F(MasterUpdaterTest, FetchesWhatIsNewerAndDropsTheLoadedTables) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 5}, {"GuideTipMaster.msgpack", 2}});
  auto updater = MakeUpdater();
  EXPECT_EQ(updater.GetVersion(), 0u);
  EXPECT_TRUE(updater.UpdateMasterListAsync().Get());
  EXPECT_THAT(Names(updater),
              ElementsAre("BgmMaster.msgpack", "GuideTipMaster.msgpack", "MasterList.msgpack"));
  EXPECT_EQ(updater.GetDownloadSize(), 1.5);
  EXPECT_EQ(BgmMaster::Get(5), nullptr);
  updater.DownloadAsync().Get();
  EXPECT_EQ(BgmMaster::Get(5)->id, 5);
  EXPECT_EQ(updater.GetVersion(), 1u);
  EXPECT_TRUE(Outdated().empty());

  Publish({{"MasterList.msgpack", 2}, {"BgmMaster.msgpack", 6}, {"GuideTipMaster.msgpack", 1}});
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack", "MasterList.msgpack"));
  MakeUpdater().DownloadAsync().Get();
  EXPECT_EQ(BgmMaster::Get(5), nullptr);
  EXPECT_EQ(BgmMaster::Get(6)->id, 6);
}

TEST_F(MasterUpdaterTest, AFileThatDoesNotArriveKeepsItsContentAndIsFoundAgain) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 1}, {"GuideTipMaster.msgpack", 1}});
  MakeUpdater().DownloadAsync().Get();
  Publish({{"MasterList.msgpack", 2}, {"BgmMaster.msgpack", 2}, {"GuideTipMaster.msgpack", 2}});
  unreachable = {"BgmMaster.msgpack"};
  MakeUpdater().DownloadAsync().Get();
  EXPECT_EQ(BgmMaster::Get(1)->id, 1);
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack", "MasterList.msgpack"));
  EXPECT_EQ(MakeUpdater().GetVersion(), 1u);

  unreachable = {"MasterList.msgpack"};
  auto updater = MakeUpdater();
  EXPECT_FALSE(updater.UpdateMasterListAsync().Get());
  updater.DownloadAsync().Get();
  EXPECT_EQ(updater.GetVersion(), 1u);
}

TEST_F(MasterUpdaterTest, ADamagedFileIsFetchedAgain) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 1}});
  damaged["BgmMaster.msgpack"] = 2;
  auto updater = MakeUpdater();
  updater.DownloadAsync().Get();
  EXPECT_EQ(BgmMaster::Get(1)->id, 1);

  Files::Write(MasterLoader::PathOf("BgmMaster"), files["BgmMaster.msgpack"].substr(0, 64));
  MasterLoader::ClearCacheAll();
  EXPECT_EQ(BgmMaster::Get(1), nullptr);
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack"));

  Files::Write(_folder + "/Master/MasterList.msgpack", "\x85");
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack", "MasterList.msgpack"));
}

TEST_F(MasterUpdaterTest, ThreeFilesComeAtATime) {
  Publish({{"A.msgpack", 1}, {"B.msgpack", 1}, {"C.msgpack", 1}, {"D.msgpack", 1}});
  held = {{"A.msgpack", {}}, {"B.msgpack", {}}, {"C.msgpack", {}}, {"D.msgpack", {}}};
  auto updater = MakeUpdater();
  std::vector<float> progress;
  auto watching = updater.OnProgress().Subscribe([&](float part) { progress.push_back(part); });
  auto download = updater.DownloadAsync();
  EXPECT_THAT(requests, ElementsAre("MasterList.msgpack", "A.msgpack", "B.msgpack", "C.msgpack"));
  held["B.msgpack"].Set();
  EXPECT_EQ(requests.back(), "D.msgpack");
  for (auto name : {"A.msgpack", "C.msgpack", "D.msgpack"}) held[name].Set();
  download.Get();
  EXPECT_THAT(progress, ElementsAre(0.25f, 0.5f, 0.75f, 1.0f));
}

TEST_F(MasterUpdaterTest, NamesThatLeaveTheFolderAreRefused) {
  Publish({{"..", 1}, {"a/BgmMaster.msgpack", 1}});
  MakeUpdater().DownloadAsync().Get();
  EXPECT_EQ(BgmMaster::Get(1)->id, 1);
  EXPECT_THAT(Outdated(), ElementsAre(".."));
}

}  // namespace
}  // namespace Korvane
