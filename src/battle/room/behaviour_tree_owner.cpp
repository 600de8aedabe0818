/*
 * Decodes behaviour trees from JSON and runs them on an object. The asset keeps the parsed value,
 * and an owner builds its nodes from it when it is given another tree. Once started, OnFrame adds
 * up time and executes the root whenever UpdateInterval has passed, until a pause or a stop.
 */
#include "battle/room/behaviour_tree_owner.h"

#include "battle/ai/tree_node.h"
#include "battle/characters/go_character_base.h"
#include "battle/room/battle_time.h"
#include "engine/reflect/json.h"

namespace Korvane {

REGISTER_COMPONENT(Blackboard);
REGISTER_COMPONENT(BehaviourTreeOwner);

namespace {
[[maybe_unused]] const bool registered =
    RegisterAssetDecoder(AssetKind::Tree, ".tree.json", [](std::string_view bytes, auto&) {
      auto tree = std::make_shared<BehaviourTree>();
      tree->Root = ParseJson(bytes);
      FromValue<Shared<TreeNode>>(tree->Root);  // a faulty one counts as missing
      return tree;
    });
}  // namespace

BehaviourTreeOwner::BehaviourTreeOwner() = default;
BehaviourTreeOwner::~BehaviourTreeOwner() = default;

void BehaviourTreeOwner::StartBehaviour(Shared<BehaviourTree> tree) {
  StopBehaviour();
  if (tree != _tree) {
    _tree = std::move(tree);
    _root = _tree && !_tree->Root.IsNull() ? FromValue<Shared<TreeNode>>(_tree->Root) : nullptr;
  }
  StartBehaviour();
}

void BehaviourTreeOwner::StartBehaviour() {
  // A paused tree still counts as running, so this ends the pause and the check below returns
  // without looking up the agent again.
  if (_isPaused) ++_pauseCount;
  _isPaused = false;
  if (_isRunning || !_tree) return;
  _agent = Get<BattleFieldObject>();
  _character = Get<GoCharacterBase>();
  _isRunning = true;
}

void BehaviourTreeOwner::RestartBehaviour() {
  StopBehaviour();
  StartBehaviour();
}

void BehaviourTreeOwner::StopBehaviour(bool) {
  _isRunning = _isPaused = false;
  StopRoutines();
  // The copy keeps the nodes alive should Reset lead to another tree being started here, which
  // replaces _root.
  if (auto root = _root) root->Reset();
}

Korvane::Blackboard& BehaviourTreeOwner::Board() {
  if (!Blackboard) Blackboard = GetOrAdd<Korvane::Blackboard>();
  return *Blackboard;
}

void BehaviourTreeOwner::OnFrame() {
  if (!_isRunning || _isPaused || !_root) return;
  auto team = _agent ? _agent->MyTeam() : E_Team::Neutral;
  _sinceUpdate += Time::Delta();
  // The interval is measured in game time, but the tasks act for the team's time: with an interval
  // of 0.2 and a team scale of 0.5, each run covers about 0.1 seconds.
  _teamTimeSinceUpdate += BattleTime::GetDeltaTime(team);
  if (_sinceUpdate < UpdateInterval) return;
  _sinceUpdate = 0;
  ++_updateCount;
  BattleTime::Acting acting(team, std::exchange(_teamTimeSinceUpdate, 0.0f));
  auto root = _root;
  root->Execute(*this);
  // StopBehaviour then reset the nodes in the middle of Execute, and they may have changed their
  // state again on the way out.
  if (!_isRunning) root->Reset();  // a task has ended it
}

}  // namespace Korvane
