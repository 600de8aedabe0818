/*
 * Follows asset bundles from a server's folder to the device and on to the loader that reads texts
 * out of them. The fixture packs a small offer, serves it over HTTP and records the path of each
 * request, which tells a fetched file from one read locally. A typical test changes offered or
 * local files, calls Restart to build manager, cache and loader anew over the same local folder,
 * and compares what is needed, what is requested and what text comes out. The tests at the end of
 * the file cover the cache by itself, without a server.
 */
#include <gmock/gmock.h>

#include <mutex>

#include "engine/core/text.h"
#include "engine/io/full_disk.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/asset_bundle_batch_downloader.h"
#include "framework/data/assets/asset_bundle_loader.h"
#include "framework/data/assets/asset_bundle_local_loader.h"
#include "framework/data/assets/bundle_packer.h"
#include "framework/data/assets/list_forms.h"
#include "framework/data/config/config.h"
#include "support/http_server.h"
#include "support/temp_folder.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;
using testing::Pair;
using testing::UnorderedElementsAre;

constexpr auto List = "ResourceList.msgpack";
constexpr auto Info = "assetbundle_info.msgpack";

class AssetBundleTest : public testing::Test {
 protected:
  AssetBundleTest() {
    Config::SetInstance(std::make_shared<Config>());
    Pack("1");
    _server.set_mount_point("/", _offered);
    // Runs before the mounted folder is asked. Unhandled lets the folder answer, while the file
    // named in _broken gets status 500. The path loses its first slash, so "/chara" is recorded as
    // "chara".
    _server.set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& reply) {
      std::lock_guard lock(_mutex);
      _requests.push_back(request.path.substr(1));
      if (_requests.back() != _broken) return httplib::Server::HandlerResponse::Unhandled;
      reply.status = 500;
      return httplib::Server::HandlerResponse::Handled;
    });
    _server.Start();
    Restart();
  }
  ~AssetBundleTest() override {
    _cache->ClearAll();
    Config::SetInstance(nullptr);
  }

  void Pack(const std::string& hero) {
    BundlePacker packer(_offered);
    packer.Add("common", {{"Icons/Coin.txt", "coin"}});
    packer.Add("chara", {{"Chara/Hero01.txt", "hero " + hero}, {"Chara/Hero02.txt", "other"}}, {"common"});
    packer.Add("voice_OnDemand", {{"OnDemand/Voice/Hello.txt", "hello"}});
    packer.Finish();
  }
  // As at the next start of the program.
  void Restart() {
    // The first call comes from the constructor, when there is no cache yet.
    if (_cache) _cache->ClearAll();
    _manager = std::make_shared<AssetBundleManager>(_server.Address(), _local);
    _cache = std::make_shared<AssetBundleCache>();
    _loader = std::make_shared<AssetBundleAssetLoader>(_manager, _cache);
    Await(_manager->UpdateResourceListAsync());
    // Drops the requests made by the update itself, so that a test sees only those it causes.
    Requests();
  }
  bool DownloadAll() {
    auto batch = std::make_shared<AssetBundleBatchDownloader>(_manager, 2);
    return Await(batch->BatchDownloadAsync(_manager->NeedUpdateFiles()));
  }
  // "none" stands for no value, so no packed text may read like that.
  std::string TextAt(std::string path) { return Await(_loader->LoadBytesAsync(path)).value_or("none"); }
  std::vector<std::string> Requests() {
    std::lock_guard lock(_mutex);
    // Hands the list over and leaves an empty one, so the next call tells only of later requests.
    // The lock is needed because the server's handler adds to the same list.
    return std::exchange(_requests, {});
  }
  std::vector<std::string> Needed() {
    std::vector<std::string> names;
    for (auto& file : _manager->NeedUpdateFiles()) names.push_back(file.first);
    return names;
  }

  TempFolder _folder;
  // Built from _folder, which therefore has to be declared before the two paths.
  std::string _offered = _folder / "offered/";
  std::string _local = _folder / "own/Assets/AssetBundles/Android/";
  std::mutex _mutex;
  std::vector<std::string> _requests;
  std::string _broken;
  // Declared after the mutex, the request list and _broken, so it is destroyed before them: its
  // handler uses all three.
  TestServer _server;
  std::shared_ptr<AssetBundleManager> _manager;
  std::shared_ptr<AssetBundleCache> _cache;
  std::shared_ptr<AssetBundleAssetLoader> _loader;
};

TEST_F(AssetBundleTest, AllBundlesButThoseOnDemandAreFetchedBeforePlay) {
  EXPECT_THAT(Needed(), ElementsAre("common", "chara", Info, List));
  EXPECT_EQ(_manager->GetVersion(), 0u);
  EXPECT_TRUE(DownloadAll());
  EXPECT_GT(_manager->GetVersion(), 0u);
  // The list was needed but isn't requested here, because Restart has already fetched it. The
  // batch still has to record it, which is what lifts the version above 0.
  EXPECT_THAT(Requests(), testing::UnorderedElementsAre("common", "chara", Info));
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");
  EXPECT_EQ(TextAt("Icons/Coin"), "coin");
  EXPECT_EQ(TextAt("Chara/Hero03"), "none");
  EXPECT_THAT(Requests(), ElementsAre());
  // Packed under "OnDemand/Voice/Hello.txt" but asked for without that folder. The first reading
  // fetches the bundle, the second makes no further request.
  EXPECT_EQ(TextAt("Voice/Hello"), "hello");
  EXPECT_EQ(TextAt("Voice/Hello"), "hello");
  EXPECT_THAT(Requests(), ElementsAre("voice_OnDemand"));
  Restart();
  EXPECT_THAT(Needed(), ElementsAre());
  EXPECT_EQ(TextAt("Voice/Hello"), "hello");
}

TEST_F(AssetBundleTest, OnlyWhatHasChangedIsFetchedAgain) {
  DownloadAll();
  Pack("2");
  Restart();
  // Only the hero's text differs between the two packings, so "common" is left alone. The list
  // itself counts with size 0.
  EXPECT_THAT(_manager->NeedUpdateFiles(),
              ElementsAre(Pair("chara", Files::Size(_offered + "chara")), Pair(List, 0)));
  // A size of -1 means that there is no file: the outdated bundle is gone before the new one is
  // fetched.
  EXPECT_EQ(Files::Size(_local + "chara"), -1);
  auto version = _manager->GetVersion();
  DownloadAll();
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 2");
  EXPECT_GT(_manager->GetVersion(), version);
  Pack("2");
  Restart();
  EXPECT_THAT(Needed(), ElementsAre());
}

TEST_F(AssetBundleTest, ANewVersionDuringPlayTakesThePlaceOfOpenBundles) {
  DownloadAll();
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");
  Pack("2");
  // No Restart here: the loader and its cache still hold version 1, and the new download has to
  // replace it.
  Await(_manager->UpdateResourceListAsync());
  DownloadAll();
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 2");
}

// Half an upload, or a cache on the way. The packer sees to it that the two differ in size.
TEST_F(AssetBundleTest, AnOlderFileBesideANewListIsFetchedAgain) {
  DownloadAll();
  Files::Write(_local + "Film.mp4", "made of what was in a bundle");
  auto older = *Files::Read(_offered + "chara");
  Pack("2");
  auto newer = *Files::Read(_offered + "chara");
  Pack("2");
  // Packing the same content again must give the same bytes, or devices would fetch what they
  // already have.
  EXPECT_EQ(Files::Read(_offered + "chara"), newer);
  Files::Write(_offered + "chara", older);
  Restart();
  EXPECT_FALSE(Files::Exists(_local + "Film.mp4"));
  EXPECT_TRUE(DownloadAll());
  // The older bundle is intact, so it is accepted and can be played with. It doesn't pass for the
  // one in the list, though: the next start needs "chara" again.
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");
  EXPECT_THAT(Requests(), ElementsAre("chara"));
  Files::Write(_offered + "chara", newer);
  Restart();
  EXPECT_THAT(Needed(), ElementsAre("chara"));
  EXPECT_TRUE(DownloadAll());
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 2");
}

TEST_F(AssetBundleTest, ADownloadOutlivesTheChangeToAnotherAddress) {
  auto running = _manager->DownloadAsync("chara"), waiting = _manager->DownloadAsync("chara");
  _manager->SetUrl(_server.Address() + "newer/");
  EXPECT_TRUE(Await(running));
  // The first call still ends well after the change of address, while the second, which waited for
  // the same file, is given up. The list has to be updated again before the download below.
  EXPECT_FALSE(Await(waiting));
  _manager->SetUrl(_server.Address());
  Await(_manager->UpdateResourceListAsync());
  EXPECT_TRUE(DownloadAll());
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");
}

TEST_F(AssetBundleTest, MissingAndCutOffFilesAreFetchedAgain) {
  DownloadAll();
  Files::Delete(_local + "common");
  // Keeps the first 30 bytes, so the file exists but is too short. Both this and the deleted file
  // have to be noticed at the next start.
  Files::Write(_local + "chara", Files::Read(_local + "chara")->substr(0, 30));
  Restart();
  EXPECT_THAT(Needed(), ElementsAre("common", "chara"));
  EXPECT_TRUE(DownloadAll());
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");
}

TEST_F(AssetBundleTest, AFailedFileIsNeverRecorded) {
  _broken = "chara";
  EXPECT_FALSE(DownloadAll());
  EXPECT_EQ(_manager->GetVersion(), 0u);
  _broken = "";
  Restart();
  // "common" and the info file arrived and stay. The list is still needed because it isn't
  // recorded while a file is missing.
  EXPECT_THAT(Needed(), ElementsAre("chara", List));
  // A file shorter than its list says is none either.
  auto whole = *Files::Read(_offered + "chara");
  Files::Write(_offered + "chara", whole.substr(0, 50));
  EXPECT_FALSE(DownloadAll());
  Files::Write(_offered + "chara", whole);
  EXPECT_TRUE(DownloadAll());
  EXPECT_GT(_manager->GetVersion(), 0u);
}

TEST_F(AssetBundleTest, AFileIsFetchedOnceForAllWhoWait) {
  std::vector<bool> downloading;
  _manager->IsDownloading().Subscribe([&](bool value) { downloading.push_back(value); });
  auto first = _manager->DownloadAsync("chara"), second = _manager->DownloadAsync("chara");
  EXPECT_TRUE(Await(first));
  EXPECT_TRUE(Await(second));
  EXPECT_FALSE(Await(_manager->DownloadAsync("unknown")));
  EXPECT_THAT(Requests(), ElementsAre("chara"));
  // Subscribing tells the current value, false, at once. The two calls overlap and so give a
  // single true, and the unknown name changes nothing.
  EXPECT_THAT(downloading, ElementsAre(false, true, false));
}

TEST_F(AssetBundleTest, WhoeverWaitsForAFileThatIsGivenUpIsntAskedAgain) {
  _broken = "chara";
  int questions = 0;
  // Answers no, so the download is given up. The function is shared by all downloads and refers to
  // a local variable, so it is reset before the test ends.
  FileDownloader::RetryConfirm = [&](Error) { return ++questions, Task<bool>::FromResult(false); };
  auto first = _manager->DownloadAsync("chara"), second = _manager->DownloadAsync("chara");
  EXPECT_FALSE(Await(first));
  EXPECT_FALSE(Await(second));
  FileDownloader::RetryConfirm = nullptr;
  EXPECT_EQ(questions, 1);
}

TEST_F(AssetBundleTest, AnUnreadableLocalListCountsAsEmpty) {
  DownloadAll();
  Files::Write(_local + List, "\x93 no list");
  Restart();
  // The bundles are still on the device, but without a readable list they count as unknown, as on
  // the first start.
  EXPECT_EQ(Needed().size(), 4u);
  EXPECT_TRUE(DownloadAll());
}

TEST_F(AssetBundleTest, NamesOfTheServersListStayInTheirFolder) {
  FileList list;
  list["../outside"] = {.Version = 1};
  list["/tmp/outside"] = {.Version = 1};
  list["common"] = {.Version = 9};
  Files::Write(_offered + List, ToMessagePack(list));
  Restart();
  // Neither the path upward nor the absolute one gets into the needed files, and asking for one by
  // name fails as well.
  EXPECT_THAT(Needed(), ElementsAre("common"));
  EXPECT_FALSE(Await(_manager->DownloadAsync("../outside")));
}

TEST_F(AssetBundleTest, ABundleThatIsDamagedOnTheDeviceIsFetchedAgain) {
  DownloadAll();
  auto bytes = *Files::Read(_local + "chara");
  // The size stays right, so a comparison of sizes can't notice the damage. The first load finds
  // it and gives nothing, and the second gets a fresh file.
  Files::Write(_local + "chara", std::string(bytes.size(), 'x'));
  EXPECT_EQ(TextAt("Chara/Hero01"), "none");
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");

  Restart();
  // Changes five letters to five others, which keeps the length. Written after Restart has emptied
  // the cache, so the load has to open this file; it fetches the bundle again and gives the right
  // text at once.
  Files::Write(_local + "chara", ReplaceAll(bytes, "other", "OTHER"));
  EXPECT_EQ(TextAt("Chara/Hero02"), "other");
  EXPECT_THAT(Requests(), ElementsAre("chara"));
}

TEST_F(AssetBundleTest, ABundleThatArrivesDamagedIsNeverCurrent) {
  auto bytes = *Files::Read(_offered + "chara");
  Files::Write(_offered + "chara", ReplaceAll(bytes, "other", "OTHER"));
  EXPECT_FALSE(Await(_manager->DownloadAsync("chara")));
  // A damaged arrival is tried three times in all before the download fails, and nothing of it
  // stays in the local folder.
  EXPECT_THAT(Requests(), ElementsAre("chara", "chara", "chara"));
  EXPECT_FALSE(Files::Exists(_local + "chara"));
  Files::Write(_offered + "chara", bytes);
  EXPECT_TRUE(Await(_manager->TestDownloadAsync()));
  EXPECT_FALSE(Await(_manager->TestDownloadAsync()));
  EXPECT_EQ(TextAt("Chara/Hero02"), "other");
}

TEST_F(AssetBundleTest, OnlyADeviceThatKnowsNothingNeedsTheServersList) {
  Files::Write(_offered + List, "");
  // This manager read the good list during Restart and can go on with it. The one made by the next
  // Restart has neither a list from the server nor one on the device.
  EXPECT_TRUE(Await(_manager->UpdateResourceListAsync()));
  EXPECT_EQ(Needed().size(), 4u);
  Restart();
  EXPECT_FALSE(Await(_manager->UpdateResourceListAsync()));
}

TEST_F(AssetBundleTest, AnUpdateThatWasBrokenOffNeedsTheServersListAgain) {
  DownloadAll();
  Pack("2");
  Restart();
  Files::Write(_offered + List, "");
  Restart();
  // The device does have a recorded list, but the update to version 2 was begun and not finished,
  // so that list isn't enough to go on with.
  EXPECT_FALSE(Await(_manager->UpdateResourceListAsync()));
}

TEST_F(AssetBundleTest, AFullDiskDoesNotEndADownloadThatHasArrived) {
  DownloadAll();
  auto batch = std::make_shared<AssetBundleBatchDownloader>(_manager, 2);
  SetDiskFull(true);
  // The bundles are in place and only the list remains to be written. That this fails must not
  // fail the batch, nor spoil the list already recorded: nothing is needed after the restart.
  EXPECT_TRUE(Await(batch->BatchDownloadAsync({{List, 0}})));
  SetDiskFull(false);
  Restart();
  EXPECT_THAT(Needed(), ElementsAre());
}

TEST(BundleNames, AreKeysWithoutTheirDecoration) {
  // Backslashes become slashes, the "OnDemand" folder is dropped, and only the last extension
  // goes, so "Hero.01.png" keeps its ".01".
  EXPECT_EQ(AssetBundleLocalLoader::ToFileKey("A\\OnDemand\\Chara/Hero.01.png"), "A/Chara/Hero.01");
  EXPECT_EQ(std::make_shared<AssetBundleLocalLoader>()->LoadBytesAsync("Chara/Hero01").Get(), std::nullopt);
  auto lists =
      FromJson<DummyForFormatter>(R"({"local": {"a": 1}, "global": {"a": {"Version": 2, "Size": 3}}})");
  // In MessagePack the fields of a type are written as an array without names, so Version 2 and
  // Size 3 become [2,3]. Maps keep their keys.
  EXPECT_EQ(WriteJson(ParseMessagePack(ToMessagePack(lists))), R"([{"a":1},{"a":[2,3]}])");
  EXPECT_EQ(ToMessagePack(AssetBundleDataDummyForFormatter()), "\x91\x80");
}

TEST_F(AssetBundleTest, AssetsAreFoundByPathOrByItsEnd) {
  DownloadAll();
  for (auto* path : {"Chara/Hero01", "Chara\\Hero01", "hero01"}) {
    auto found = _manager->GetIncludedAssetBundle(path);
    EXPECT_EQ(found.BundleName, "chara");
    EXPECT_EQ(found.AssetName, "Assets/AssetBundles/Chara/Hero01.txt");
    EXPECT_THAT(found.Dependencies, ElementsAre("common"));
  }
  // A path may be shortened at its front but not at its end: "hero01" is found, in lower case too,
  // "Hero" isn't.
  EXPECT_EQ(_manager->GetIncludedAssetBundle("Hero").BundleName, "");
}

TEST_F(AssetBundleTest, DependenciesAreOpenedOnceAndStayUsable) {
  Await(_loader->LoadDependencyData({"common", "chara"}));
  EXPECT_THAT(Requests(), UnorderedElementsAre(Info, "common", "chara"));
  EXPECT_EQ(_cache->Datas().size(), 2u);
  auto text = Await(_loader->LoadAsync<TextAsset>("Chara/Hero02"));
  _loader->ClearCache();
  // The text is held by the caller and outlives the cleared cache. The next load opens the bundle
  // anew.
  EXPECT_EQ(text->Bytes, "other");
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");
}

TEST_F(AssetBundleTest, BundlesMayBeShippedWithTheApplication) {
  Config::Instance()->AssetBundlesPathType = AssetBundlePath::StreamingAsset;
  auto shipped = Config::Instance()->AssetBundlesStreamingAssetPathForUrl();
  for (auto& name : Files::List(_offered)) Files::Copy(_offered + name, shipped + name);
  _manager = std::make_shared<AssetBundleManager>(shipped, _local);
  _loader = std::make_shared<AssetBundleAssetLoader>(_manager, _cache);
  Await(_manager->UpdateResourceListAsync());
  EXPECT_THAT(_manager->NeedUpdateFiles(),
              ElementsAre(Pair("common", 100), Pair("chara", 100), Pair(Info, 100)));
  // Three files of 100 bytes, told in units of 1024 × 1024 bytes.
  EXPECT_DOUBLE_EQ(_manager->GetDownloadSize(), 300.0 / 1048576);
  EXPECT_TRUE(DownloadAll());
  EXPECT_EQ(TextAt("Chara/Hero01"), "hero 1");
  EXPECT_THAT(Requests(), ElementsAre());
}

TEST_F(AssetBundleTest, TheBatchTellsItsProgress) {
  auto batch = std::make_shared<AssetBundleBatchDownloader>(_manager, 2);
  std::vector<std::pair<int, int>> counts;
  std::pair<float, float> size;
  batch->OnCompleteCount().Subscribe([&](auto& count) { counts.push_back(count); });
  batch->OnCompleteSize().Subscribe([&](auto& value) { size = value; });
  auto task = batch->BatchDownloadAsync(_manager->NeedUpdateFiles());
  // Two of the four counts have come before anything is awaited, so a count doesn't mean that a
  // file has arrived.
  EXPECT_THAT(counts, ElementsAre(Pair(1, 4), Pair(2, 4)));
  EXPECT_TRUE(Await(task));
  EXPECT_THAT(counts, ElementsAre(Pair(1, 4), Pair(2, 4), Pair(3, 4), Pair(4, 4)));
  EXPECT_EQ(size.first, size.second);
  EXPECT_FLOAT_EQ(size.second / 1024 / 1024, static_cast<float>(_manager->GetDownloadSize()));
}

struct TestCache : Cache<int> {
  Task<Shared<int>> LoadAsync(std::string name) override {
    ++loads;
    // Lets a frame pass, so a second request for a name can come while the first is still loading.
    co_await NextFrame();
    if (name == "bad") throw std::runtime_error(name);
    co_return name == "none" ? nullptr : std::make_shared<int>(loads);
  }
  void OnClear(int& item) override { ++cleared; }
  int loads = 0, cleared = 0;
};

TEST(Cache, LoadsEachNameOnce) {
  auto cache = std::make_shared<TestCache>();
  auto first = cache->GetOrLoadAsync("a"), second = cache->GetOrLoadAsync("a");
  EXPECT_EQ(Await(first), Await(second));
  EXPECT_TRUE(cache->GetOrLoadAsync("a").Done());
  EXPECT_EQ(Await(cache->GetOrLoadAsync("none")), nullptr);
  EXPECT_EQ(Await(cache->GetOrLoadAsync("none")), nullptr);
  // One load for "a" and one for "none": a null result is kept like any other.
  EXPECT_EQ(cache->loads, 2);
  EXPECT_THROW(Await(cache->GetOrLoadAsync("bad")), std::runtime_error);
  EXPECT_THROW(Await(cache->GetOrLoadAsync("bad")), std::runtime_error);
  // A failure isn't kept, so both requests for "bad" load again: 2 + 2 = 4.
  EXPECT_EQ(cache->loads, 4);
  cache->ClearAll();
  // Only "a" is handed to OnClear; the null kept for "none" is passed over.
  EXPECT_EQ(cache->cleared, 1);
  Await(cache->GetOrLoadAsync("a"));
  EXPECT_EQ(cache->loads, 5);
}

}  // namespace
}  // namespace Tarsel
