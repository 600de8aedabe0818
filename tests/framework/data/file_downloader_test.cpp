/*
 * Runs the downloaders against a local HTTP server whose handler can delay a reply, fail a set
 * number of times or report a missing file. The fixture's atomics are shared by the server's
 * threads and the test: the test sets the failures left and the overlap it expects, and the
 * handler records the largest number of requests open together. RetryConfirm, a static callback,
 * decides whether a failed request is repeated, so a test steers the outcome through the answers
 * it gives.
 */
#include "framework/data/assets/file_downloader.h"

#include <gmock/gmock.h>

#include "support/http_server.h"
#include "support/temp_folder.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

class DownloadTest : public testing::Test {
 protected:
  DownloadTest() {
    _server.Get("/(.*)", [this](const httplib::Request& request, httplib::Response& reply) {
      int now = ++_open;
      _mostOpen = std::max<int>(_mostOpen, now);
      // On a busy machine the requests that belong together come slowly.
      for (int left = 250; left > 0 && (left > 248 || _mostOpen < _expectedOpen); --left) {
        // Two rounds, about 20 milliseconds, are waited in any case. Further ones follow while
        // fewer than _expectedOpen requests have overlapped, up to 250 rounds or about 2.5
        // seconds.
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
      }
      --_open;
      if (request.matches[1] == "missing") return void(reply.status = 404);
      if (_failuresLeft > 0 && _failuresLeft--) return void(reply.status = 500);
      reply.set_content("content of " + request.matches[1].str(), "text/plain");
    });
    _server.Start();
  }
  // The callback is static and captures locals of a test by reference, so it must not outlive that
  // test.
  ~DownloadTest() override { FileDownloader::RetryConfirm = nullptr; }

  std::string Url(std::string_view name) { return _server.Address() + std::string(name); }

  TempFolder _folder;
  TestServer _server;
  std::atomic<int> _open = 0, _mostOpen = 0, _expectedOpen = 1, _failuresLeft = 0;
};

TEST_F(DownloadTest, AsksWhetherToTryAgain) {
  auto file = _folder / "a.bin";
  _failuresLeft = 2;
  // Without a callback the first failure is final. It uses up one of the two, which leaves one for
  // the download below to ask about.
  EXPECT_FALSE(Await(FileDownloader::DownloadAsync(Url("a"), file, nullptr, true)));
  std::vector<uint32_t> asked;
  int yes = 1;
  FileDownloader::RetryConfirm = [&](const Error& error) {
    asked.push_back(error.Code);
    return Task<bool>::FromResult(yes-- > 0);
  };
  EXPECT_TRUE(Await(FileDownloader::DownloadAsync(Url("a"), file, nullptr, true)));
  EXPECT_EQ(Files::Read(file), "content of a");
  // The single yes is spent by now, so this question gets a no. The next call passes false and
  // doesn't ask at all, which is why 404 is heard once.
  EXPECT_EQ(Await(FileDownloader::DownloadBytesAsync(Url("missing"), nullptr, true)), std::nullopt);
  EXPECT_EQ(Await(FileDownloader::DownloadBytesAsync(Url("missing"), nullptr, false)), std::nullopt);
  EXPECT_EQ(Await(FileDownloader::DownloadBytesAsync(Url("b"), nullptr, false)), "content of b");
  EXPECT_THAT(asked, ElementsAre(500, 404));
}

TEST_F(DownloadTest, GoesOnWhenTheServerComesBack) {
  // Kept so that the restarted server answers at the address the waiting task already has.
  int port = _server.Port();
  _server.Stop();
  Completion<bool> answer;
  FileDownloader::RetryConfirm = [&](const Error&) { return answer.GetTask(); };
  auto task = FileDownloader::DownloadAsync(Url("a"), _folder / "a", nullptr, true);
  Loop::Run(60);
  EXPECT_FALSE(task.Done());
  _server.Start(port);
  answer.Set(true);
  EXPECT_TRUE(Await(task));
  EXPECT_EQ(Files::Read(_folder / "a"), "content of a");
}

TEST_F(DownloadTest, ManyFilesAFewAtATime) {
  MultiFileDownloader downloader(3);
  _expectedOpen = 3;
  std::vector<float> progress;
  downloader.OnProgress().Subscribe([&](float value) { progress.push_back(value); });
  std::vector<std::string> urls;
  // The last part of a URL names the file, so x/a is stored as a. The missing one and the two
  // without a usable name make the result false but don't stop the others.
  for (auto* name : {"x/a", "b", "c", "missing", "..", "d", "x/"}) urls.push_back(Url(name));
  EXPECT_FALSE(Await(downloader.DownloadAsync(urls, _folder / "Master/")));
  EXPECT_THAT(Files::List(_folder.Path(), true), ElementsAre("Master/a", "Master/b", "Master/c", "Master/d"));
  EXPECT_EQ(_mostOpen, 3);
  EXPECT_EQ(progress.back(), 1);
  progress.clear();
  EXPECT_TRUE(Await(downloader.DownloadAsync({}, "/")));
  EXPECT_THAT(progress, ElementsAre());
}

TEST_F(DownloadTest, AQueueAsksOnceForAllAndStopsAtTheFirstNo) {
  std::deque<Completion<bool>> questions;
  FileDownloader::RetryConfirm = [&](const Error&) { return questions.emplace_back().GetTask(); };
  std::vector<std::string> urls;
  for (int i = 0; i < 20; ++i) urls.push_back(Url(std::to_string(i)));
  // More failures than the test can use up, so no request succeeds.
  _failuresLeft = 100;
  auto all = MultiFileDownloader(3).DownloadAsync(urls, _folder.Path());
  for (bool answer : {true, false}) {
    ASSERT_TRUE(FramesUntil([&] { return questions.size() == (answer ? 1u : 2u); }));
    questions.back().Set(answer);
  }
  EXPECT_FALSE(Await(all));
  EXPECT_EQ(questions.size(), 2u);
  // Three requests at a time, repeated once after the yes, make at most six; after the no the
  // other 17 files must not be started.
  EXPECT_GE(_failuresLeft, 100 - 6) << "three files, twice";
}

}  // namespace
}  // namespace Tarsel
