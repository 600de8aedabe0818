#pragma once

#include "data/rewards/reward_base.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

// A small picture of one reward, item, hero or piece of equipment. ItemIconView, EquipIconView and
// CharacterCardView are the kinds; a screen with a mixed list keeps a template of each. None opens a popup
// for its clicks: their owner says what they do.
class IconViewBase : public Component {
  COMPONENT(IconViewBase, Component)
  SETTINGS((Ptr<UIButton>, _button))
 public:
  Ptr<UIButton> Button() const { return _button; }

  // For a reward of its own kind.
  virtual void Initialize(Reward rewardBase) {}

  // True puts it under its cover, as something that isn't held or was received.
  void SetEnable(bool isEnable) { _button->SetButtonType(isEnable); }
  void SetEnable(E_ButtonType type) { _button->SetButtonType(type); }
  void SetEtc(int etc) { _button->SetEtc(etc); }
  void SetRedDot(bool isShow) { _button->SetRedDot(isShow); }
  void SetFirstReward(int index) { _button->SetFirstReward(index); }
  void SetComplete(bool isComplete) { _button->SetComplete(isComplete); }
  void SetComplete(int index) { _button->SetComplete(index); }
  bool IsDisable() const { return _button->GetButtonType() == E_ButtonType::Disable; }
  Stream<Unit> OnClick() const { return _button->OnClickEvent(); }
};

}  // namespace Korvane
