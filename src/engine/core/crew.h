#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

// Threads that share out a piece of work while whoever gives it waits. Without any he does it himself.
class Crew {
 public:
  explicit Crew(int size);

  // Ends when every part from 0 on is done, in whatever order. No part may throw.
  void Do(int parts, const std::function<void(int)>& work);

 private:
  void Serve(const std::stop_token& stop);

  std::mutex _mutex;
  std::condition_variable_any _begins;
  std::condition_variable _ends;
  const std::function<void(int)>* _work = nullptr;
  int _parts = 0, _taken = 0, _done = 0;
  std::vector<std::jthread> _threads;  // last, so that they end first
};

}  // namespace engine
