/*
 * Holds discarded pictures in one list, which a station added at start-up empties at the end of
 * each frame, letting go of them together.
 */
#include "engine/draw/discarded.h"

#include "engine/core/loop.h"

namespace engine {
namespace {

std::vector<std::shared_ptr<const void>>& Discarded() {
  static auto& pictures = *new std::vector<std::shared_ptr<const void>>();
  return pictures;
}
[[maybe_unused]] const bool discardedGo = Loop::AddStation(Phase::FrameEnd, [] { Discarded().clear(); });

}  // namespace

void Discard(std::shared_ptr<const void> picture) { Discarded().push_back(std::move(picture)); }

}  // namespace engine
