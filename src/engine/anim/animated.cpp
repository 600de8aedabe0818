/*
 * Gives each joined object its turn in two phases of the loop, and keeps a turn that throws from
 * stopping the others.
 */
#include "engine/anim/animated.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace engine {
namespace {

LinkedList<Animated>& Members() {
  static auto* members = new LinkedList<Animated>();
  return *members;
}

void Run(void (Animated::*turn)()) {
  LinkedList<Animated> now;
  now.TakeAll(Members());
  while (auto* member = now.First()) {
    // Back in the shared list before its turn, so the loop moves on even if the turn throws.
    Members().Append(*member);
    try {
      (member->*turn)();
    } catch (...) {
      ReportError(std::current_exception(), "animation");
    }
  }
}

const bool hasStations = Loop::AddStation(Phase::Animators, [] { Run(&Animated::Animate); }) &&
                         Loop::AddStation(Phase::Step, [] { Run(&Animated::AnimateStep); });

}  // namespace

void Animated::JoinAnimation() { Members().Append(*this); }

}  // namespace engine
