#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/subscription.h"

namespace Korvane {

// What holds all through every journey. Each law adds itself:
//
//   const bool openingLaw = AddLaw<OpeningLaw>();
class Law {
 public:
  using Listener = std::function<void(std::string_view breach)>;

  virtual ~Law() = default;
  void Begin(Listener onBreach);

 protected:
  // After every frame.
  virtual void Watch() = 0;
  void Report(std::string_view breach) const { _onBreach(breach); }

 private:
  Listener _onBreach;
  ScopedSubscription _watching;
};

bool AddLaw(std::unique_ptr<Law> (*make)());
template <class T>
bool AddLaw() {
  return AddLaw([]() -> std::unique_ptr<Law> { return std::make_unique<T>(); });
}

// All of them, which watch until they go.
std::vector<std::unique_ptr<Law>> WatchLaws(const Law::Listener& onBreach);

}  // namespace Korvane
