/*
 * Runs the master updater against a local HTTP server and checks which files it fetches, keeps and
 * reports as outdated. Publish() builds the list and its tables, the server's handler answers
 * through Content(), and the tests then look up rows or ask a new updater what is still outdated.
 * The maps of the fixture steer the answers and record the requests. The tests change them without
 * the lock, so only while no download is running.
 */
#include "master/master_updater.h"

#include <gmock/gmock.h>

#include <mutex>

#include "engine/io/files.h"
#include "engine/io/full_disk.h"
#include "framework/data/config/config.h"
#include "master/export_attribute.h"
#include "master/text_masters.h"
#include "support/http_server.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

class MasterUpdaterTest : public testing::Test {
 protected:
  MasterUpdaterTest() {
    // Each request is noted before it is answered, even one that ends in 503, so the tests can
    // count repeated attempts. The lock is needed because several files are fetched at once.
    _server.Get("/master/(.*)", [this](const httplib::Request& request, httplib::Response& reply) {
      std::lock_guard lock(_mutex);
      auto bytes = Content(requests.emplace_back(request.matches[1]));
      reply.status = bytes ? 200 : 503;
      reply.body = bytes.value_or("");
    });
    _server.Start();
    auto config = std::make_shared<Config>();
    config->SaveDataCryptoKey = "AAECAwQFBgcICQoLDA0ODw==";
    Config::SetInstance(config);
    // Loaded tables outlive a test, so those of the one before have to go.
    MasterLoader::ClearCacheAll();
  }
  ~MasterUpdaterTest() override {
    Config::SetInstance(nullptr);
    // The question is static and may hold references to a test's local variables, so it must not
    // survive the test.
    FileDownloader::RetryConfirm = nullptr;
  }

  MasterUpdater MakeUpdater() {
    return MasterUpdater([this] { return _server.Address() + "master/"; });
  }

  // Called with _mutex held. No value becomes a 503, while a name that was never published is
  // answered with 200 and an empty body.
  std::optional<std::string> Content(const std::string& name) {
    if (unreachable.contains(name)) return std::nullopt;
    // Counts down with each request: a value of 2 gives two halves and then the whole file.
    if (damaged.contains(name) && damaged[name]-- > 0) return files[name].substr(0, files[name].size() / 2);
    return files[name];
  }

  // The content server's list, with a table of one row for each file.
  void Publish(std::map<std::string, int> versions) {
    MessagePackWriter list;
    list.WriteMapSize(versions.size());
    for (auto& [name, version] : versions) {
      MasterWriter table(TypeOf<BgmMaster>(), false);
      // The number decides the length of the text, 80 characters for version 1 and 96 for version
      // 2, so that versions differ in more than their id.
      BgmMaster row{.id = version, .File = std::string(static_cast<size_t>(64 + 16 * version), 'x')};
      table.Add(&row);
      if (name != MasterUpdater::MasterListName) files[name] = MasterLoader::Wrap(table.Bytes());
      list.WriteString(name);
      // The list's own entry gets the size of the list published before, or 0 at first, since the
      // new one is still being written.
      list.Write(Value(Value::List{version, files[name].size()}));
    }
    files[MasterUpdater::MasterListName] = list.bytes;
  }

  static std::vector<std::string> Names(const MasterUpdater& updater) {
    std::vector<std::string> names;
    for (auto& [name, file] : updater.NeedUpdateFiles()) names.push_back(name);
    return names;
  }
  // Asks a new updater, which knows only what lies on disk. This adds a request for the list, so
  // tests that compare requests do so first.
  std::vector<std::string> Outdated() {
    auto updater = MakeUpdater();
    Await(updater.UpdateMasterListAsync());
    return Names(updater);
  }

  TempFolder _folder;
  std::map<std::string, std::string> files;
  std::map<std::string, int> damaged;  // how often a file arrives cut off
  std::set<std::string> unreachable;
  std::vector<std::string> requests;
  std::mutex _mutex;
  // Stands last so that it is destroyed first, before the maps and the mutex its handler uses.
  TestServer _server;
};

TEST_F(MasterUpdaterTest, FetchesWhatIsNewerAndDropsTheLoadedTables) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 5}, {"OtherMaster.msgpack", 2}});
  auto updater = MakeUpdater();
  EXPECT_EQ(updater.GetVersion(), 0u);
  EXPECT_TRUE(Await(updater.UpdateMasterListAsync()));
  EXPECT_THAT(Names(updater), ElementsAre("BgmMaster.msgpack", "MasterList.msgpack", "OtherMaster.msgpack"));
  // The size to download leaves out the list itself and is given in units of 1024 * 1024 bytes.
  auto size = files["BgmMaster.msgpack"].size() + files["OtherMaster.msgpack"].size();
  EXPECT_EQ(updater.GetDownloadSize(), static_cast<double>(size) / 1024 / 1024);
  EXPECT_EQ(BgmMaster::Get(5), nullptr);
  Await(updater.DownloadAsync());
  EXPECT_EQ(BgmMaster::Get(5)->id, 5);
  EXPECT_EQ(updater.GetVersion(), 1u);
  EXPECT_TRUE(Outdated().empty());

  // Only a higher number counts: OtherMaster goes from 2 back to 1 and is not fetched.
  Publish({{"MasterList.msgpack", 2}, {"BgmMaster.msgpack", 6}, {"OtherMaster.msgpack", 1}});
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack", "MasterList.msgpack"));
  Await(MakeUpdater().DownloadAsync());
  // Row 5 was loaded above, so it is gone only if the download drops the loaded tables.
  EXPECT_EQ(BgmMaster::Get(5), nullptr);
  EXPECT_EQ(BgmMaster::Get(6)->id, 6);
}

TEST_F(MasterUpdaterTest, AFileThatDoesNotArriveKeepsItsContentAndIsFoundAgain) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 1}, {"OtherMaster.msgpack", 1}});
  Await(MakeUpdater().DownloadAsync());
  Publish({{"MasterList.msgpack", 2}, {"BgmMaster.msgpack", 2}, {"OtherMaster.msgpack", 2}});
  unreachable = {"BgmMaster.msgpack"};
  EXPECT_FALSE(Await(MakeUpdater().DownloadAsync()));
  EXPECT_EQ(BgmMaster::Get(1)->id, 1);
  // OtherMaster has arrived and is current. The list stays outdated as long as one of its files is
  // missing, which also keeps the version at 1.
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack", "MasterList.msgpack"));
  EXPECT_EQ(MakeUpdater().GetVersion(), 1u);

  unreachable = {"MasterList.msgpack"};
  auto updater = MakeUpdater();
  EXPECT_FALSE(Await(updater.UpdateMasterListAsync()));
  EXPECT_FALSE(Await(updater.DownloadAsync()));
  EXPECT_EQ(updater.GetVersion(), 1u);
}

// Half an upload, or a cache on the way: the older file will do for now, whoever gets it.
TEST_F(MasterUpdaterTest, AnOlderFileBesideANewListIsFetchedAgain) {
  // The list has no entry for itself here, so Outdated() can name only the table.
  Publish({{"BgmMaster.msgpack", 1}});
  auto older = files["BgmMaster.msgpack"];
  Await(MakeUpdater().DownloadAsync());
  Publish({{"BgmMaster.msgpack", 2}});
  auto newer = files["BgmMaster.msgpack"];
  for (auto* player : {"who has the older one", "who is new"}) {
    SCOPED_TRACE(player);
    files["BgmMaster.msgpack"] = older;
    // The download counts as a success with the older file, yet the table stays outdated until the
    // newer one is there.
    EXPECT_TRUE(Await(MakeUpdater().DownloadAsync()));
    EXPECT_EQ(BgmMaster::Get(1)->id, 1);
    EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack"));
    files["BgmMaster.msgpack"] = newer;
    EXPECT_TRUE(Await(MakeUpdater().DownloadAsync()));
    EXPECT_EQ(BgmMaster::Get(2)->id, 2);
    EXPECT_THAT(Outdated(), ElementsAre());
    // Empties the player's folder, so the second round starts without a file.
    Files::Delete(_folder / "own");
  }
}

TEST_F(MasterUpdaterTest, AFullDiskDoesNotEndADownloadThatHasArrived) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 1}});
  Await(MakeUpdater().DownloadAsync());
  Publish({{"MasterList.msgpack", 2}, {"BgmMaster.msgpack", 1}});
  SetDiskFull(true);
  EXPECT_TRUE(Await(MakeUpdater().DownloadAsync()));
  // Has to be reset before Outdated() and the next test. The check above is an EXPECT, so this
  // line is reached even if it fails.
  SetDiskFull(false);
  EXPECT_THAT(Outdated(), ElementsAre("MasterList.msgpack"));
}

TEST_F(MasterUpdaterTest, ADamagedFileIsFetchedAgain) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 1}});
  // Two bad answers are the most a download bears, as it asks three times for a file.
  damaged["BgmMaster.msgpack"] = 2;
  auto updater = MakeUpdater();
  Await(updater.DownloadAsync());
  EXPECT_EQ(BgmMaster::Get(1)->id, 1);

  Files::Write(MasterLoader::PathOf("BgmMaster"), files["BgmMaster.msgpack"].substr(0, 64));
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack")) << "before the game has played without it";
  // Without this the row loaded above would still be found.
  MasterLoader::ClearCacheAll();
  EXPECT_EQ(BgmMaster::Get(1), nullptr);
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack"));

  Files::Write(_folder / "own/Master/MasterList.msgpack", "\x85");
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack", "MasterList.msgpack"));
}

TEST_F(MasterUpdaterTest, ATableOutOfItsBundleStays) {
  Publish({{"tables/MissileMaster.msgpack", 1}});
  EXPECT_THAT(Outdated(), ElementsAre("tables/MissileMaster.msgpack"));
  // The list is stored as if a download had finished, but the table isn't there.
  Files::Write(_folder / "own/Master/MasterList.msgpack", files[MasterUpdater::MasterListName]);
  EXPECT_THAT(Outdated(), ElementsAre()) << "it is still to be copied";
  Files::Write(MasterLoader::PathOf("MissileMaster"), "of another size");
  EXPECT_THAT(Outdated(), ElementsAre());
  {
    // This updater only has to be alive when the damaged table is announced. What comes of it must
    // outlast it, since Outdated() makes another.
    auto updater = MakeUpdater();
    MasterLoader::Damaged().Publish("MissileMaster");
  }
  EXPECT_THAT(Outdated(), ElementsAre("tables/MissileMaster.msgpack")) << "its bundle has no sound one";
  Files::Write(_folder / "own/Master/MasterList.msgpack", files[MasterUpdater::MasterListName]);
  Publish({{"tables/MissileMaster.msgpack", 2}});
  EXPECT_THAT(Outdated(), ElementsAre("tables/MissileMaster.msgpack"));
}

TEST_F(MasterUpdaterTest, ATableWhoseRowsDoNotFitNeverStaysCurrent) {
  Publish({{"MasterList.msgpack", 1}, {"BgmMaster.msgpack", 1}});
  auto wrong = MasterLoader::Wrap("\x81\x01\x91\xA1x");  // a text for its id
  auto sound = std::exchange(files["BgmMaster.msgpack"], wrong);
  auto updater = MakeUpdater();
  EXPECT_FALSE(Await(updater.DownloadAsync()));
  // The first request and two more, after which the download fails. The same updater can try again
  // later.
  EXPECT_EQ(std::ranges::count(requests, "BgmMaster.msgpack"), 3);
  files["BgmMaster.msgpack"] = sound;
  EXPECT_TRUE(Await(updater.DownloadAsync()));

  Files::Write(MasterLoader::PathOf("BgmMaster"), wrong);
  EXPECT_EQ(BgmMaster::Get(1), nullptr);
  EXPECT_THAT(Outdated(), ElementsAre("BgmMaster.msgpack"));
}

TEST_F(MasterUpdaterTest, ThreeFilesComeAtATimeUntilThePlayerGivesUp) {
  Publish({{"A.msgpack", 1}, {"B.msgpack", 1}, {"C.msgpack", 1}, {"D.msgpack", 1}});
  unreachable = {"A.msgpack", "B.msgpack", "C.msgpack"};
  int questions = 0;
  // Answers at once with no, and counts how often it is asked.
  FileDownloader::RetryConfirm = [&](const Error&) { return ++questions, Task<bool>::FromResult(false); };
  auto updater = MakeUpdater();
  EXPECT_FALSE(Await(updater.DownloadAsync()));
  EXPECT_EQ(questions, 1);
  // Each file was asked for once and D not at all. The order is open because three are fetched
  // together.
  EXPECT_THAT(requests,
              testing::UnorderedElementsAre("MasterList.msgpack", "A.msgpack", "B.msgpack", "C.msgpack"));

  unreachable.clear();
  std::vector<float> progress;
  // Declared after the vector, so it unsubscribes before the vector is destroyed. Four files make
  // steps of a quarter.
  ScopedSubscription watching = updater.OnProgress().Subscribe([&](float part) { progress.push_back(part); });
  EXPECT_TRUE(Await(updater.DownloadAsync()));
  EXPECT_THAT(progress, ElementsAre(0.25f, 0.5f, 0.75f, 1.0f));
}

TEST_F(MasterUpdaterTest, NamesThatLeaveTheFolderAreNotAskedFor) {
  Publish({{"../../evil", 1}, {"a/BgmMaster.msgpack", 1}});
  Await(MakeUpdater().DownloadAsync());
  EXPECT_EQ(BgmMaster::Get(1)->id, 1);
  EXPECT_THAT(requests, ElementsAre("MasterList.msgpack", "a/BgmMaster.msgpack"));
  // The refused name isn't reported either, or the player would be told of an update forever.
  EXPECT_THAT(Outdated(), ElementsAre());
}

static_assert(ExportAttribute{"Client"}.ContractName == "Client");

}  // namespace
}  // namespace Korvane
