#include "core/device/internet_watch.h"

#include "engine/io/device.h"
#include "engine/io/http_lockstep.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "framework/data/network/lost_replies.h"
#include "support/http_server.h"

namespace Korvane {
namespace {

class InternetWatchTest : public EngineTest {
 protected:
  InternetWatchTest() {
    Open();
    auto config = std::make_shared<Config>();
    config->Network.BaseURL = server->Address();
    Config::SetInstance(config);
    // In the background it hears what other tests were answered, which would save the first probe.
    InternetWatch::Start();
    Device::Pauses().Publish(true);
    Loop::Run(6, 0.5);
    Device::Pauses().Publish(false);
    InternetWatch::Start();
    Loop::Frame(0.1);  // so that a probe never falls on the border of two rests
  }
  ~InternetWatchTest() override {
    InternetWatch::Stop();
    Device::Reachable().Set(Reachability::Verified);
    Config::SetInstance(nullptr);
  }

  void Open(int port = 0) {
    server = std::make_unique<TestServer>();
    server->Get(".*", [this](auto&, auto& reply) {
      ++probes;
      reply.status = 404;  // any answer is a sign of life
    });
    server->Start(port);
  }
  // Until the next probe has ended.
  Reachability AfterAProbe() {
    Loop::Frame(0.01);  // the trust in a reply ends with a rest, too
    Loop::Run(5, 0.5);
    FramesUntil([] { return !IsHttpBusy(); });
    return Device::Reachable().Value();
  }

  std::unique_ptr<TestServer> server;
  std::atomic<int> probes = 0;
};

TEST_F(InternetWatchTest, TellsOfALossAtTheSecondLostProbeAndOfTheReturnAtOnce) {
  EXPECT_EQ(AfterAProbe(), Reachability::Verified);
  int port = server->Port();
  server.reset();
  Loop::Run(20, 0.5);  // a good line is left alone
  EXPECT_EQ(AfterAProbe(), Reachability::Pending);
  EXPECT_EQ(AfterAProbe(), Reachability::Offline);
  EXPECT_EQ(AfterAProbe(), Reachability::Offline);
  Open(port);
  EXPECT_EQ(AfterAProbe(), Reachability::Verified);
}

TEST_F(InternetWatchTest, AsksOnlyWhereNothingElseHasBeenAnsweredForHalfAMinute) {
  AfterAProbe();
  Loop::Run(20, 0.5);
  LostReplies::Remove("a call that is answered");
  Loop::Run(20, 0.5);
  EXPECT_TRUE(probes == 1 && !IsHttpBusy());
  Loop::Run(5, 0.5);
  AfterAProbe();
  EXPECT_EQ(probes, 2);
}

TEST_F(InternetWatchTest, ALostCallEndsTheTrustInTheLine) {
  AfterAProbe();
  LostReplies::LoseLine();
  AfterAProbe();
  EXPECT_EQ(probes, 2);
  for (int i = 0; i < 4; ++i) AfterAProbe();
  EXPECT_EQ(probes, 2) << "which an answered probe restores";
}

TEST_F(InternetWatchTest, RestsInTheBackground) {
  Device::Pauses().Publish(true);
  Loop::Run(60, 0.5);
  EXPECT_FALSE(IsHttpBusy());
  EXPECT_EQ(probes, 0);
  Device::Pauses().Publish(false);
  AfterAProbe();
  EXPECT_EQ(probes, 1);
}

TEST_F(InternetWatchTest, WhatWasLostDuringASleepDoesntCount) {
  SetHttpLockstep(3);
  server.reset();
  for (int i = 0; i < 100 && !IsHttpBusy(); ++i) Loop::Frame(0.1);
  ASSERT_TRUE(IsHttpBusy());
  Device::Pauses().Publish(true);
  Device::Pauses().Publish(false);
  ASSERT_TRUE(FramesUntil([] { return !IsHttpBusy(); }));
  SetHttpLockstep(0);
  EXPECT_EQ(Device::Reachable().Value(), Reachability::Verified);
  EXPECT_EQ(AfterAProbe(), Reachability::Pending);
}

}  // namespace
}  // namespace Korvane
