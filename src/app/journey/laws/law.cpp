/*
 * Collects the makers of laws and builds a fresh, watching set from them for each caller.
 */
#include "app/journey/laws/law.h"

#include "engine/core/loop.h"

namespace Korvane {
namespace {

// A local static exists from its first use, so laws can add themselves during static
// initialization in whatever order.
auto& LawMakers() {
  static std::vector<std::unique_ptr<Law> (*)()> makers;
  return makers;
}

}  // namespace

void Law::Begin(Listener onBreach) {
  _onBreach = std::move(onBreach);
  _watching = EveryLateFrame().Subscribe([this] { Watch(); });
}

bool AddLaw(std::unique_ptr<Law> (*make)()) {
  LawMakers().push_back(make);
  return true;
}

std::vector<std::unique_ptr<Law>> WatchLaws(const Law::Listener& onBreach) {
  std::vector<std::unique_ptr<Law>> laws;
  for (auto make : LawMakers()) laws.emplace_back(make())->Begin(onBreach);
  return laws;
}

}  // namespace Korvane
