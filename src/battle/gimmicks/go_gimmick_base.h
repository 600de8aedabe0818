#pragma once

#include "battle/rules/battle_field_object.h"
#include "data/enums/game_enums.h"

namespace engine {
class WorldVisual;
}

namespace Korvane {

class BehaviourTreeOwner;
class GaugeBarBase;
class GimmickCreatorBase;
struct GimmickDamageTableMaster;
struct GimmickStateRawData;

// Something in the room that does something: a trap, a box, a fan. Its creator says what it is like; it is
// switched on when the room begins, or by a behaviour tree of its own.
class GoGimmickBase : public BattleFieldObject {
  COMPONENT(GoGimmickBase, BattleFieldObject)
 public:
  GoGimmickBase();
  ~GoGimmickBase() override;

  // After the set-up of its kind. The cell is that of its creator.
  virtual void Initialize(const GimmickCreatorBase& creator, glm::ivec3 cell);
  void SetBehaviourTree(std::string path) { _behaviourTree = std::move(path); }
  // By groups they are switched together.
  int GroupId = 0;
  void SetGroup(int group) { GroupId = group; }

  virtual void Activate() {}
  virtual void DeActivate();

  E_Team MyTeam() const override { return E_Team::Neutral; }
  // The player's side may aim at it.
  bool CanBeTargeted() const { return _canBeTargeted; }
  void SetCanBeTargeted(bool can) { _canBeTargeted = can; }

  // Whether it still stands; the room keeps it.
  const std::shared_ptr<GimmickStateRawData>& GetRawData() const { return StateRawData; }

  Object* HeadTransformForUI();
  glm::vec3 GetPosition(E_CharacterPosition position);
  void SetRimLight(bool on);
  // Null without an interface.
  GaugeBarBase* CreateHpBar(bool isShield);

  // Whether somebody is of the side that it acts on; the neutral one stands for both.
  static bool IsApply(E_Team applyTeam, const Object& object);

 protected:
  void OnCreated() override;
  bool HasTree() const { return !_behaviourTree.empty(); }
  // What the traps of this map do.
  static const GimmickDamageTableMaster& DamageTable();

  std::shared_ptr<GimmickStateRawData> StateRawData;
  std::vector<Ptr<WorldVisual>> _meshRenderers;

 private:
  void OnGameStart(bool startActivate, bool deactivateStageComplete);
  Task<> StartTree();

  std::string _behaviourTree;
  Ptr<BehaviourTreeOwner> _treeOwner;
  Ptr<Object> _headTransformForUI;
  bool _canBeTargeted = false;
};

}  // namespace Korvane
