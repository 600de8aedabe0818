/*
 * Holds a tree and the flags for running and paused. Stopping keeps the tree, so that it can be
 * started again; starting without one leaves the owner stopped.
 */
#include "battle/ai/behaviour_tree_owner.h"

namespace Korvane {

REGISTER_COMPONENT(Blackboard);
REGISTER_COMPONENT(BehaviourTreeOwner);

void BehaviourTreeOwner::StartBehaviour(std::shared_ptr<BehaviourTree> tree) {
  StopBehaviour();
  _tree = std::move(tree);
  StartBehaviour();
}

void BehaviourTreeOwner::StartBehaviour() {
  _isRunning = _tree != nullptr;
  _isPaused = false;
}

void BehaviourTreeOwner::RestartBehaviour() {
  StopBehaviour();
  StartBehaviour();
}

void BehaviourTreeOwner::StopBehaviour(bool) { _isRunning = _isPaused = false; }

}  // namespace Korvane
