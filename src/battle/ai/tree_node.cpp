/*
 * Runs the nodes of a behaviour tree. Execute clears what an earlier run left, unless the node is
 * still running, and stores what OnExecute returns. An action starts, then ticks until End is
 * called, and its OnStopped runs once for each run, whether by End or by a reset. Composites go
 * through their children and remember the one at which they stopped.
 */
#include "battle/ai/tree_node.h"

#include <charconv>

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/team_manager.h"
#include "engine/core/random.h"

namespace Korvane {

REGISTER_MIXED_RECORD(Sequence);
REGISTER_MIXED_RECORD(Selector);
REGISTER_MIXED_RECORD(Wait);

TreeStatus TreeNode::Execute(BehaviourTreeOwner& owner) {
  _owner = owner;
  if (_status != TreeStatus::Running) {
    Reset();
    _startTime = Time::Now();
  }
  // The status changes only after OnExecute returns, so during a first call it isn't Running yet;
  // ActionTask knows by this that it has to start.
  return _status = OnExecute();
}

void TreeNode::Reset() {
  if (std::exchange(_status, TreeStatus::Resting) != TreeStatus::Resting) OnReset();
}

Ptr<GoCharacterEnemy> TreeNode::Enemy() const { return dynamic_cast<GoCharacterEnemy*>(Character().Get()); }
Ptr<GoCharacterHero> TreeNode::Hero() const { return dynamic_cast<GoCharacterHero*>(Character().Get()); }

Lifetime TreeNode::Life() const {
  return Character() ? Character()->Life() : BattleManager::Instance().Life();
}

GoCharacterBase* TreeNode::ClosestOpponent() const {
  auto* side = BattleUtil::GetTargetTeamManager(Team());
  return side ? side->GetClosestCharacter(Agent()->Position()) : nullptr;
}
E_Team TreeNode::Team() const { return Agent() ? Agent()->MyTeam() : E_Team::Neutral; }
float TreeNode::TeamDelta() const { return BattleTime::GetDeltaTime(Team()); }

// ── Parameters ──

bool BoardNumber::Parse(std::string_view text, BoardNumber& number) {
  number = {};
  auto* end = text.data() + text.size();
  // The text is a number only if it is read to its end: "1.5" is a value, while "2x" stops at the
  // x and is taken whole as the name of a variable.
  auto [last, error] = std::from_chars(text.data(), end, number.Value);
  if (error != std::errc() || last != end) number.Variable = text;
  return true;
}

std::string BoardNumber::Format() const { return Variable.empty() ? fmt::format("{}", Value) : Variable; }

float BoardNumber::Get(const Blackboard& board) const {
  if (Variable.empty()) return Value;
  // A whole number of 0 can't be told from one that isn't set, so the float of that name is asked
  // then.
  int whole = board.Get<int>(Variable);
  return whole != 0 ? static_cast<float>(whole) : board.Get<float>(Variable);
}

// ── Tasks ──

TreeStatus ActionTask::OnExecute() {
  if (Status() != TreeStatus::Running) {
    // Set before OnStarted, which may call End itself; the tick is then skipped and the result
    // returned at once.
    _isRunning = true;
    _run.Renew();
    _pauseCount = Owner().PauseCount();
    OnStarted();
  } else if (_isRunning && std::exchange(_pauseCount, Owner().PauseCount()) != Owner().PauseCount()) {
    OnResumed();
  }
  // While time stands still the action stays Running but isn't ticked.
  if (_isRunning && engine::Time::Scale() != 0) OnTick();
  if (_isRunning) return TreeStatus::Running;
  return _succeeded ? TreeStatus::Success : TreeStatus::Failure;
}

void ActionTask::End(bool success) {
  // Only the first End of a run counts. The flag falls before OnStopped, so an End called from
  // there does nothing.
  if (!std::exchange(_isRunning, false)) return;
  _succeeded = success;
  _run.End();
  OnStopped();
}

void ActionTask::EndAfter(const Task<>& task) {
  // Keeps the run in which it was asked for, so a task that finishes late can't end a later run.
  task.Then([this, run = ThisRun()] {
    if (!run.IsOver()) End();
  });
}

void ActionTask::EndAfterTeamTime(float seconds) {
  EveryStep()
      .Subscribe([this, left = seconds]() mutable {
        if ((left -= TeamDelta()) < 0) End();
      })
      .AddTo(Owner())
      .AddTo(ThisRun());
}

void ActionTask::OnReset() {
  if (!std::exchange(_isRunning, false)) return;
  _run.End();
  OnStopped();
}

void Wait::OnStarted() { _left = Time + Random::Range(0.0f, Spread); }

void Wait::OnTick() {
  _left -= TeamDelta();
  if (_left <= 0) End();
}

// ── Composites ──

TreeStatus CompositeNode::RunWhile(TreeStatus status) {
  for (size_t i = dynamic ? 0 : _current; i < children.size(); ++i) {
    auto result = children[i]->Execute(Owner());
    if (result == status || result == TreeStatus::Optional) continue;
    // A dynamic node begins at its first child each time, so an earlier one may take over: if
    // child 2 was running and child 0 now holds, 1 and 2 are reset. Otherwise the loop starts at
    // _current and there is nothing to reset.
    for (size_t later = i + 1; later <= _current && later < children.size(); ++later)
      children[later]->Reset();
    _current = i;
    return result;
  }
  return status;
}

void CompositeNode::OnReset() {
  _current = 0;
  for (auto& child : children) child->Reset();
}

}  // namespace Korvane
