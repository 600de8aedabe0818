/*
 * Splits a job into numbered parts, which the threads claim one by one under a shared mutex. Do
 * sleeps until the last is done.
 */
#include "engine/core/crew.h"

namespace engine {

Crew::Crew(int size) {
  for (int i = 0; i < size; ++i) _threads.emplace_back([this](const std::stop_token& stop) { Serve(stop); });
}

void Crew::Do(int parts, const std::function<void(int)>& work) {
  if (_threads.empty() || parts == 1) {
    for (int part = 0; part < parts; ++part) work(part);
    return;
  }
  std::unique_lock lock(_mutex);
  // Only a pointer, valid because Do doesn't return before the work ends. There is one slot, so
  // one Do at a time.
  _work = &work;
  _parts = parts;
  _taken = _done = 0;
  _begins.notify_all();
  _ends.wait(lock, [this] { return _done == _parts; });
}

void Crew::Serve(const std::stop_token& stop) {
  std::unique_lock lock(_mutex);
  while (_begins.wait(lock, stop, [this] { return _taken < _parts; })) {
    int part = _taken++;
    lock.unlock();
    (*_work)(part);
    lock.lock();
    if (++_done == _parts) _ends.notify_one();
  }
}

}  // namespace engine
