/*
 * Runs queued tasks on a few threads, which start with the first Add and are joined at the
 * program's end. One mutex guards the queue and is released while a task runs.
 */
#include "engine/core/background.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {
namespace {

class Threads {
 public:
  // Half the cores, within 1 to 4: six cores give 3 threads, twelve give 4, and an unknown number,
  // reported as 0, gives 1.
  Threads() {
    // The frames need some as well.
    int count = std::clamp(static_cast<int>(std::thread::hardware_concurrency()) / 2, 1, 4);
    for (int i = 0; i < count; ++i)
      _threads.emplace_back([this](const std::stop_token& stop) { Serve(stop); });
  }
  void Add(std::packaged_task<void()> task) {
    std::lock_guard lock(_mutex);
    _tasks.push_back(std::move(task));
    _begins.notify_one();
  }

 private:
  void Serve(const std::stop_token& stop) {
    std::unique_lock lock(_mutex);
    // The wait also returns true when stopped with tasks left, so the second test is what drops
    // them.
    while (_begins.wait(lock, stop, [this] { return !_tasks.empty(); }) && !stop.stop_requested()) {
      auto task = std::move(_tasks.front());
      _tasks.pop_front();
      lock.unlock();
      task();
      task = {};  // with all that it holds
      lock.lock();
    }
  }

  std::mutex _mutex;
  std::condition_variable_any _begins;
  std::deque<std::packaged_task<void()>> _tasks;
  std::vector<std::jthread> _threads;  // last, so that they end first
};

}  // namespace

void Background::Add(std::packaged_task<void()> task) {
  static Threads threads;
  threads.Add(std::move(task));
}

}  // namespace engine
