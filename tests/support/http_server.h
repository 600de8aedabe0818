#pragma once

#include <httplib.h>

#include <chrono>
#include <thread>

#include "engine/core/loop.h"
#include "engine/core/task.h"

namespace engine {

// A web server on this machine. Set its answers before Start.
class TestServer : public httplib::Server {
 public:
  TestServer() { set_keep_alive_max_count(1); }  // idle connections would hold up Stop
  ~TestServer() override { Stop(); }

  // Port 0 takes any free one.
  void Start(int port = 0) {
    _port = port ? (bind_to_port("127.0.0.1", port) ? port : -1) : bind_to_any_port("127.0.0.1");
    _thread = std::thread([this] { listen_after_bind(); });
    while (!is_running()) std::this_thread::yield();
  }
  void Stop() {
    stop();
    if (_thread.joinable()) _thread.join();
  }
  int Port() const { return _port; }
  std::string Address() const { return "http://127.0.0.1:" + std::to_string(_port) + "/"; }

 private:
  int _port = 0;
  std::thread _thread;
};

// Frames until the condition holds, in real time, for some ten seconds.
template <class F>
bool FramesUntil(F condition) {
  for (int i = 0; i < 10000; ++i) {
    if (condition()) return true;
    Loop::Frame(0.001);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return false;
}

// The result of a task that needs the network.
template <class T>
T Await(Task<T> task) {
  if (!FramesUntil([&] { return task.Done(); })) throw std::runtime_error("the task doesn't end");
  return task.Get();
}

}  // namespace engine
