#pragma once

#include "scenes/modes/level_groups.h"
#include "scenes/ready/ready_view_base.h"
#include "ui/utility/multiple_buy_view.h"

namespace Korvane {

// Calls back, for as long as the owner lives, whenever the header's stamina changes.
void WatchStamina(Component& owner, const std::function<void()>& changed);
// Gives a button its usable or its grey look. It takes taps in both.
void ShowUsable(UIButton& button, bool isUsable);

// A group of levels in its mode's list, by its boss.
class BossGroupView : public Component {
  COMPONENT_BASE(BossGroupView, Component)
  SETTINGS((Ptr<UITypeSetting>, _openType),  // open, locked
           (Ptr<Image>, _monsterIcon), (Ptr<Label>, _monsterNameText), (Ptr<Label>, _monsterDescText),
           (Ptr<Label>, _lockText), (Ptr<Button>, _itemButton))
 protected:
  void ShowGroup(const LevelGroup& group);
};

// The ready screen of a dungeon: one of its open levels is picked, to be fought or swept.
class LevelReadyView : public ReadyViewBase {
  COMPONENT_BASE(LevelReadyView, ReadyViewBase)
  SETTINGS((Ptr<Label>, _desc), (Ptr<Label>, _levelText), (Ptr<MultipleBuyView>, _multipleBuyView),
           (Ptr<Label>, _entriesText), (Ptr<UIButton>, _sweepButton))
 public:
  // Once. The team may be null.
  void Initialize(E_Scene scene, const Shared<UserTeamModel>& team, std::shared_ptr<LevelGroup> group);
  // After the level, the stamina or today's entries have changed.
  virtual void UpdateInfo() = 0;
  // True where the level can't be swept, when the player is told why.
  bool RefuseSweep() const;

 protected:
  bool HasStamina() const { return Ui::Held(E_ItemType::Elixir) >= World()->NeedTicketCount; }
  bool CanSweep() const { return HasStamina() && UserWorldInfoUseCase().IsClear(World()->World); }

 private:
  void PickLevel(int number);
  void ShowLevel(int level);

  std::shared_ptr<LevelGroup> _group;
  bool _isPickedAgain = false;  // the arrows led no further
};

}  // namespace Korvane
