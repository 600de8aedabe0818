#pragma once

#include "battle/room/battle_enums.h"
#include "battle/room/behaviour_tree_owner.h"
#include "engine/core/lifetime.h"
#include "engine/core/loop.h"
#include "engine/reflect/mixed.h"

namespace Korvane {

class GoCharacterEnemy;
class GoCharacterHero;

ENUM(TreeStatus, Failure, Success, Running, Resting,
     Optional);  // nothing to do here: the parent goes on to the next

// A node of a behaviour tree. A tree's file (NAME.tree.json) is its root, written as
//
//   {"class": "Selector", "children": [
//     {"class": "Sequence", "children": [
//       {"class": "NcCheckDistanceTarget", "distance": 2},
//       {"class": "NcShootTarget", "MotionName": "Attack1", "LookAtTime": 0.3}
//     ]},
//     {"class": "NcRunToTargetByPath", "StopByDistance": 1.5}
//   ]}
//
// Each kind of node has a class, found by its name, with its parameters as fields. Every owner has nodes of
// its own.
struct TreeNode : MixedRecord, std::enable_shared_from_this<TreeNode> {
  template <class List>
  void DescribeFields(List&) {}

  // Begins, or goes on if it is running.
  TreeStatus Execute(BehaviourTreeOwner& owner);
  // Stops what it does.
  void Reset();
  TreeStatus Status() const { return _status; }

 protected:
  virtual TreeStatus OnExecute() = 0;
  virtual void OnReset() {}

  BehaviourTreeOwner& Owner() const { return *_owner; }
  Blackboard& Board() const { return _owner->Board(); }
  // Who does it. These are null for others: a task in the wrong tree fails with an error, or does nothing.
  const Ptr<BattleFieldObject>& Agent() const { return _owner->Agent(); }
  const Ptr<GoCharacterBase>& Character() const { return _owner->Character(); }
  Ptr<GoCharacterEnemy> Enemy() const;
  Ptr<GoCharacterHero> Hero() const;
  // That of its character's body, or else the room's.
  Lifetime Life() const;
  // The character that the other side has nearest, or null.
  GoCharacterBase* ClosestOpponent() const;
  E_Team Team() const;
  // The time of its side since the tree's last update; in a stream, that of the frame or step.
  float TeamDelta() const;
  float Elapsed() const { return static_cast<float>(Time::Now() - _startTime); }  // since it began

 private:
  Ptr<BehaviourTreeOwner> _owner;
  TreeStatus _status = TreeStatus::Resting;
  double _startTime = 0;
};

using TreeNodes = std::vector<Shared<TreeNode>>;

// A number, or the name of a variable of the blackboard that holds one.
struct BoardNumber {
  BoardNumber() = default;
  BoardNumber(float value) : Value(value) {}
  static bool Parse(std::string_view text, BoardNumber& number);
  std::string Format() const;
  float Get(const Blackboard& board) const;

  float Value = 0;
  std::string Variable;  // empty for a fixed one
};

// A variable of the blackboard that holds an object.
struct BoardObject {
  static bool Parse(std::string_view text, BoardObject& object) {
    object.Variable = text;
    return true;
  }
  std::string Format() const { return Variable; }

  Object* Get(const Blackboard& board) const { return board.Get<Ptr<Object>>(Variable).Get(); }
  // Its component of that class, or null.
  template <class T>
  T* Get(const Blackboard& board) const {
    auto* object = Get(board);
    return object ? object->Get<T>() : nullptr;
  }
  void Set(Blackboard& board, Object* object) const { board.Set(Variable, Ptr(object)); }
  void Set(Blackboard& board, const Component* component) const {
    Set(board, component ? &component->Host() : nullptr);
  }

  std::string Variable;
};

// Something that is done, which may take a while. It ends when it says so.
struct ActionTask : TreeNode {
 protected:
  virtual void OnStarted() {}
  // In every update of the tree, also right after its start, but not while the game stands still.
  virtual void OnTick() {}
  // It has ended, or was stopped.
  virtual void OnStopped() {}
  // The tree goes on after a pause.
  virtual void OnResumed() {}

  // Does nothing when it isn't running.
  void End(bool success = true);
  bool IsRunning() const { return _isRunning; }
  // From its start to its end or stop. What an earlier run left behind can't touch a later one.
  Lifetime ThisRun() { return _run.Current(); }
  // Each of these ends this run, if it still lasts then.
  void EndAfter(const Task<>& task);
  void EndAfterTeamTime(float seconds);  // whether the tree thinks meanwhile or not
  // One that stops at the latest with the tree.
  Routine Run(Routine routine) const { return Owner().Start(std::move(routine)); }

 private:
  TreeStatus OnExecute() final;
  void OnReset() final;

  bool _isRunning = false, _succeeded = false;
  int _pauseCount = 0;
  LifetimeSource _run;
};

// Done at once.
struct InstantTask : ActionTask {
 protected:
  virtual void Do() = 0;
  void OnStarted() final {
    Do();
    End();
  }
};

// Something that holds or not.
struct ConditionTask : TreeNode {
  FIELDS((bool, invert))

 protected:
  virtual bool Check() = 0;

 private:
  TreeStatus OnExecute() final { return Check() != invert ? TreeStatus::Success : TreeStatus::Failure; }
};

// ── What every tree is made of ──

// Runs its children one after the other. A dynamic one looks again at the earlier ones each time, and stops a
// later one when the outcome is another.
struct CompositeNode : TreeNode {
  FIELDS((TreeNodes, children), (bool, dynamic))

 protected:
  TreeStatus RunWhile(TreeStatus status);
  void OnReset() override;

 private:
  size_t _current = 0;
};

// All, as long as they succeed.
struct Sequence : CompositeNode {
  MIXED_RECORD(Sequence)
 protected:
  TreeStatus OnExecute() override { return RunWhile(TreeStatus::Success); }
};

// The first that succeeds.
struct Selector : CompositeNode {
  MIXED_RECORD(Selector)
 protected:
  TreeStatus OnExecute() override { return RunWhile(TreeStatus::Failure); }
};

// Lets time pass, in that of its side.
struct Wait : ActionTask {
  MIXED_RECORD(Wait)
  FIELDS((float, Time, 1.0f), (float, Spread))  // seconds, and up to so many more
 protected:
  void OnStarted() override;
  void OnTick() override;

 private:
  float _left = 0;
};

}  // namespace Korvane
