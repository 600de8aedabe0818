/*
 * Sends requests to a small server in the same process and checks how replies, files and
 * connections are handled. SendHttp starts an exchange, and Await or the frame loop brings it to
 * its end. A reply tells three things apart: whether the server answered at all, whether the
 * result is good, and whether the request had left. Handlers share the ports, the end flag and
 * some locals with the test. Stalled handlers wait for that flag, and connections kept for long
 * are dropped, so that the server can stop soon.
 */
#include "engine/io/http.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/http_lockstep.h"
#include "support/http_server.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

constexpr size_t Large = 3'000'000;

class HttpTest : public testing::Test {
 protected:
  HttpTest() {
    _server.Get("/large", [](const httplib::Request&, httplib::Response& reply) {
      reply.set_content(std::string(Large, 'x'), "text/plain");
    });
    // Promises more than it sends.
    _server.Get("/dies", [](const httplib::Request&, httplib::Response& reply) {
      // Gives 1000 bytes a call up to 1,500,000 of the 3,000,000 promised, then returns false,
      // which breaks the connection off.
      reply.set_content_provider(Large, "text/plain", [](size_t offset, size_t, httplib::DataSink& sink) {
        std::string part(1000, 'x');
        return offset < Large / 2 && sink.write(part.data(), part.size());
      });
    });
    _server.Get("/slow", [](const httplib::Request&, httplib::Response&) {
      std::this_thread::sleep_for(std::chrono::milliseconds(600));
    });
    _server.Post("/echo", [](const httplib::Request& request, httplib::Response& reply) {
      reply.set_content(request.get_header_value("Key") + "|" + request.get_header_value("Content-Type") +
                            "|" + request.body,
                        "application/octet-stream");
      reply.set_header("Content-Encoding", "gzip");  // isn't so, and is nobody's business here
    });
    auto moved = [this](const httplib::Request&, httplib::Response& reply) {
      // A 307 keeps the method and the body, so a client that followed it would post the same body
      // to "counted".
      reply.set_redirect(Url("counted"), 307);
    };
    auto counted = [this](const httplib::Request& request, httplib::Response&) {
      // A connection is known by its client port: the same port twice means it was kept.
      _ports.push_back(request.remote_port);
    };
    _server.Get("/moved", moved).Post("/moved", moved).Get("/counted", counted).Post("/counted", counted);
    _server.Get("/stalls", [this](const httplib::Request&, httplib::Response&) {
      // Ends after 900 waits of 10 ms, 9 s, unless the test raises the flag before.
      for (int i = 0; i < 900 && !_isOver; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    });
    _server.Start();
  }

  std::string Url(std::string_view name) { return _server.Address() + std::string(name); }
  // The server would wait for the kept connections at its end.
  void DropConnections() {
    // The end of a pause retires the connections kept so far; the call after it closes its own by
    // its header.
    Device::Pauses().Publish(false);
    Await(SendHttp({.url = Url("counted"), .headers = {{"Connection", "close"}}}));
  }

  std::vector<int> _ports;  // of the connections that reached "counted"
  std::atomic<bool> _isOver = false;
  TempFolder _folder;
  // Declared last and so destroyed first, while the members its handlers use are still there.
  TestServer _server;
};

TEST_F(HttpTest, PostsBytesAsTheyAre) {
  HttpRequest request{.url = Url("echo"), .post = std::string("\0\x1f\xff", 3), .timeout = 30};
  request.headers = {{"Key", "k"}, {"Content-Type", "application/json"}};
  auto reply = Await(SendHttp(request));
  EXPECT_EQ(reply.status, 200);
  // The zero byte would end a plain literal, so the length is given: "k|" is 2, the type 16, the
  // bar 1 and the body 3, in all 22.
  EXPECT_EQ(reply.body, std::string("k|application/json|\0\x1f\xff", 22));
}

TEST_F(HttpTest, InLockstepRepliesComeInTheirOrderAndFrameHoweverSlowTheServerIs) {
  SetHttpLockstep(2);
  std::string order;
  // Less than the 0.6 s the server takes, and still no time-out: in lockstep the frames count, not
  // the clock.
  auto slow = SendHttp({.url = Url("slow"), .timeout = 0.1});
  slow.Then([&] { order += "slow "; });
  SendHttp({.url = Url("echo"), .post = ""}).Then([&] { order += "quick"; });
  // The two calls keep the lockstep they were sent with.
  SetHttpLockstep(0);
  Loop::Frame();
  EXPECT_TRUE(IsHttpBusy());
  EXPECT_EQ(order, "");
  Loop::Frame();
  ASSERT_EQ(order, "slow quick");
  EXPECT_TRUE(slow.Get().Good());
}

TEST_F(HttpTest, InLockstepADelayedReplyComesLaterOrAfterItsTimeOutNotAtAll) {
  SetHttpLockstep(2);
  SetHttpDelay(1);
  auto patient = SendHttp({.url = Url("echo"), .post = ""});
  // Delayed by 1 s but patient for 0.5: at 0.6 it has given up, while the other is still waiting
  // and is done by 1.2.
  auto hasty = SendHttp({.url = Url("echo"), .post = "", .timeout = 0.5});
  SetHttpDelay(0);
  SetHttpLockstep(0);
  Loop::Run(0.6);
  ASSERT_TRUE(hasty.Done());
  EXPECT_FALSE(hasty.Get().Answered());
  EXPECT_FALSE(patient.Done());
  Loop::Run(0.6);
  ASSERT_TRUE(patient.Done());
  EXPECT_TRUE(patient.Get().Good());
}

TEST_F(HttpTest, StoresAWholeFileOnly) {
  auto file = _folder / "new/file";
  std::vector<float> progress;
  // Its throwing doesn't break the download off, and the later shares are still told.
  auto hear = [&](float share) {
    progress.push_back(share);
    throw Cancelled();  // as where the screen with its bar is gone
  };
  auto reply = Await(SendHttp({.url = Url("large"), .file = file, .onProgress = hear}));
  EXPECT_TRUE(reply.Good()) << reply.error;
  EXPECT_EQ(reply.body, "");
  EXPECT_EQ(Files::Size(file), Large);
  ASSERT_FALSE(progress.empty());
  EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
  EXPECT_EQ(progress.back(), 1);

  reply = Await(SendHttp({.url = Url("dies"), .file = file}));
  EXPECT_FALSE(reply.Answered());
  EXPECT_FALSE(reply.Good());
  reply = Await(SendHttp({.url = Url("missing"), .file = file}));
  EXPECT_EQ(reply.status, 404);
  EXPECT_FALSE(reply.Good());
  EXPECT_EQ(Files::Size(file), Large);
  // Neither the broken download nor the missing one has left a part behind.
  EXPECT_EQ(Files::List(_folder.Path(), true), std::vector<std::string>{"new/file"});

  // A file where a folder is needed: the server answers, but the reply can't be stored.
  Files::Write(_folder / "blocked", "");
  reply = Await(SendHttp({.url = Url("large"), .file = _folder / "blocked/file"}));
  EXPECT_TRUE(reply.Answered());
  EXPECT_FALSE(reply.Good());
}

TEST_F(HttpTest, NoReplyIsNoStatus) {
  // Within a second it leaves on a busy machine, too.
  auto reply = Await(SendHttp({.url = Url("stalls"), .timeout = 1}));
  EXPECT_FALSE(reply.Answered());
  EXPECT_FALSE(reply.Good());
  // The request had reached the server, which may have acted on it. After Stop no connection comes
  // about, so nothing leaves.
  EXPECT_TRUE(reply.hasLeft);
  // Frees the stalled handler, for which Stop would otherwise wait.
  _isOver = true;
  _server.Stop();
  reply = Await(SendHttp({.url = Url("large")}));
  EXPECT_FALSE(reply.Answered());
  EXPECT_FALSE(reply.hasLeft);
  for (auto* address : {"", "file:///etc/passwd", "http://", "ftp://127.0.0.1/x"})
    EXPECT_THROW(SendHttp({.url = address}).Forget(), BadAddress) << address;
}

TEST_F(HttpTest, CancellingEndsEveryExchange) {
  auto one = SendHttp({.url = Url("slow")}), other = SendHttp({.url = Url("large")});
  Loop::Frame();
  CancelHttp();
  EXPECT_TRUE(one.WasCancelled());
  EXPECT_TRUE(other.WasCancelled());
}

TEST_F(HttpTest, OnlyADownloadFollowsARedirect) {
  auto reply = Await(SendHttp({.url = Url("moved"), .post = "secret"}));
  EXPECT_EQ(reply.status, 307);
  EXPECT_FALSE(reply.Good());
  EXPECT_EQ(_ports.size(), 0u);
  EXPECT_TRUE(Await(SendHttp({.url = Url("moved")})).Good());
  EXPECT_EQ(_ports.size(), 1u);
}

// Only on a kept connection does libcurl repeat a request by itself. One from before the device slept may be dead.
TEST_F(HttpTest, APostTakesAKeptConnectionOnlyIfItMayRepeat) {
  _server.set_keep_alive_max_count(10).set_keep_alive_timeout(9);
  auto post = [this](bool mayRepeat) {
    Await(SendHttp({.url = Url("counted"), .post = "", .mayRepeat = mayRepeat}));
    return _ports.back();
  };
  Await(SendHttp({.url = Url("counted")}));
  EXPECT_EQ(post(true), _ports[0]);
  // A post that may not be repeated opens a connection of its own each time, so with the first one
  // three ports are seen.
  int paid = post(false), paidAgain = post(false);
  EXPECT_EQ((std::set{_ports[0], paid, paidAgain}.size()), 3u);
  // After a pause the kept ones are given up even for a post that may repeat; the new one is then
  // kept as before.
  Device::Pauses().Publish(true);
  Device::Pauses().Publish(false);
  int awake = post(true);
  EXPECT_FALSE((std::set{_ports[0], paid, paidAgain}.contains(awake)));
  EXPECT_EQ(post(true), awake);
  DropConnections();
}

// As after a change of the network. The kept connections no longer take what is sent.
TEST_F(HttpTest, ACallOnADeadConnectionIsSentAgainOnANewOne) {
  _server.set_keep_alive_max_count(10).set_keep_alive_timeout(9);
  std::mutex mutex;
  std::set<int> known;
  auto isKnown = [&](int port) {
    std::lock_guard lock(mutex);
    // False on a port's first request, true from the second on, as insert then adds nothing.
    return !known.insert(port).second;
  };
  // None of the first calls is answered before all are there, so that each has a connection of its own.
  auto isWaiting = [&] {
    std::lock_guard lock(mutex);
    return known.size() < 3;
  };
  _server.Post("/dumb", [&](const httplib::Request& request, httplib::Response&,
                            const httplib::ContentReader& reader) {
    // isKnown runs once, at the start, and also counts the port in. On a known port the body stays
    // unread until the test is over.
    for (bool isDead = isKnown(request.remote_port); (isDead || isWaiting()) && !_isOver;)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    reader([](const char*, size_t) { return true; });
  });
  auto post = [this](size_t size) {
    return SendHttp({.url = Url("dumb"), .post = std::string(size, 'x'), .timeout = 8, .mayRepeat = true});
  };
  std::vector<Task<HttpReply>> together;
  // All three are sent before the first is awaited, since no handler goes on until three ports are
  // known.
  for (int i = 0; i < 3; ++i) together.push_back(post(1));
  for (auto& task : together) EXPECT_TRUE(Await(std::move(task)).Good());
  // The kept connections are known ports by now, so the post gets stuck there and is repeated on a
  // fourth.
  EXPECT_TRUE(Await(post(Large)).Good());
  EXPECT_EQ(known.size(), 4u);
  _isOver = true;
  DropConnections();
}

TEST_F(HttpTest, WhatAServerSaysUnaskedAnswersNoCall) {
  _server.set_keep_alive_max_count(10).set_keep_alive_timeout(1);
  std::atomic<bool> isSaid = false;
  _server.Post("/closing", [&](const httplib::Request&, httplib::Response& reply) {
    reply.set_content_provider(2, "text/plain", [&](size_t, size_t, httplib::DataSink& sink) {
      std::string_view notice = "HTTP/1.1 408 Request Timeout\r\nContent-Length: 0\r\n\r\n";
      // These two bytes complete the reply; the notice behind them belongs to no request.
      sink.write("ok", 2);
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      sink.write(notice.data(), notice.size());
      return isSaid = true;
    });
  });
  ASSERT_EQ(Await(SendHttp({.url = Url("closing"), .post = "", .mayRepeat = true})).body, "ok");
  while (!isSaid) std::this_thread::yield();
  // Taking the leftover bytes for the reply would give 408 here.
  EXPECT_EQ(Await(SendHttp({.url = Url("echo"), .post = "", .mayRepeat = true})).status, 200);
}

TEST_F(HttpTest, AReplyThatIsTooLargeOrStallsIsBrokenOff) {
  float progress = 0;
  // Once into memory, once into a file, with 1,500,000 bytes allowed of 3,000,000.
  for (auto file : {std::string(), _folder / "file"})
    EXPECT_FALSE(Await(SendHttp({.url = Url("large"),
                                 .file = file,
                                 .onProgress = [&](float p) { progress = p; },
                                 .maxSize = Large / 2}))
                     .Answered());
  EXPECT_LT(progress, 1);
  EXPECT_TRUE(Files::List(_folder.Path(), true).empty());
  EXPECT_TRUE(Await(SendHttp({.url = Url("large"), .maxSize = Large})).Good());
  // Nothing arrives for 1 s, which ends the call although no time-out is given.
  EXPECT_FALSE(Await(SendHttp({.url = Url("stalls"), .stallSeconds = 1})).Answered());
  _isOver = true;
}

TEST_F(HttpTest, WhatAKilledDownloadLeftIsRemoved) {
  for (auto* name : {"Master/a.msgpack", "Master/a.msgpack.17-3.part"}) Files::Write(_folder / name, "bytes");
  FileWriter::RemoveLeftovers(_folder.Path());
  EXPECT_EQ(Files::List(_folder.Path(), true), std::vector<std::string>{"Master/a.msgpack"});
}

}  // namespace
}  // namespace engine
