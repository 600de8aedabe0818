#pragma once

#include <variant>

#include "engine/assets/asset.h"
#include "engine/object/object.h"
#include "engine/reflect/value.h"
#include "framework/framework.h"

namespace Korvane {

class BattleFieldObject;
class GoCharacterBase;
struct TreeNode;

// What somebody does by himself, as a tree of tasks; tree_node.h tells how its file reads. An empty one does
// nothing.
struct BehaviourTree : Asset {
  static constexpr AssetKind Kind = AssetKind::Tree;
  Value Root;  // each owner makes its nodes from it
};

// What a behaviour tree and whoever runs it tell each other, by name.
class Blackboard final : public Component {
  COMPONENT(Blackboard, Component)
 public:
  using Value = std::variant<std::monostate, bool, int, float, std::string, glm::vec3, Ptr<Object>>;

  void Set(const std::string& name, Value value) { _values.insert_or_assign(name, std::move(value)); }
  // T() where there is none of that type.
  template <class T>
  T Get(const std::string& name) const {
    auto found = _values.find(name);
    auto* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : T();
  }
  bool Has(const std::string& name) const { return _values.contains(name); }

 private:
  std::map<std::string, Value> _values;
};

// Runs a behaviour tree on its object, again and again. It never starts by itself.
class BehaviourTreeOwner final : public Component {
  COMPONENT(BehaviourTreeOwner, Component)
 public:
  BehaviourTreeOwner();
  ~BehaviourTreeOwner() override;

  // From its root. The nodes of a tree that ran here before know what they knew.
  void StartBehaviour(Shared<BehaviourTree> tree);
  // Goes on where it was paused, or begins.
  void StartBehaviour();
  void RestartBehaviour();
  void PauseBehaviour() { _isPaused = _isRunning; }
  void StopBehaviour(bool success = true);
  bool IsRunning() const { return _isRunning; }  // also while it is paused
  bool IsPaused() const { return _isPaused; }

  float UpdateInterval = 0;  // seconds; 0 for every frame
  Ptr<Korvane::Blackboard> Blackboard;

  // ── For the nodes ──
  Korvane::Blackboard& Board();  // made when first needed
  const Ptr<BattleFieldObject>& Agent() const { return _agent; }
  const Ptr<GoCharacterBase>& Character() const { return _character; }
  int UpdateCount() const { return _updateCount; }
  int PauseCount() const { return _pauseCount; }  // pauses that are over

 protected:
  void OnFrame() override;

 private:
  Shared<BehaviourTree> _tree;
  Shared<TreeNode> _root;
  Ptr<BattleFieldObject> _agent;
  Ptr<GoCharacterBase> _character;
  bool _isRunning = false, _isPaused = false;
  int _pauseCount = 0, _updateCount = 0;
  float _sinceUpdate = 0, _teamTimeSinceUpdate = 0;
};

}  // namespace Korvane
