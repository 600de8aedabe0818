#pragma once

#include <future>
#include <type_traits>

namespace engine {

// Work beside the frames: a few threads take it in turn. It must not touch what the main thread uses. What is
// left at the program's end is dropped.
//
//   auto sum = Background::Do([numbers] { return Add(numbers); });
class Background {
 public:
  // Unlike those of std::async, its future can go before the work is done.
  template <class Work>
  static auto Do(Work work) {
    std::packaged_task<std::invoke_result_t<Work&>()> task([work = std::move(work)]() mutable {
      auto own = std::move(work);  // what it holds goes with its end, not with the future
      return own();
    });
    auto result = task.get_future();
    Add(std::packaged_task<void()>(std::move(task)));
    return result;
  }

 private:
  static void Add(std::packaged_task<void()> task);
};

}  // namespace engine
