#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "popups/inventory/sc_conversion_sub_skill_list_view.h"
#include "ui/icons/equip_icon_view.h"

namespace Korvane {

// Rolls those options of a piece anew that the player has not locked.
class PopupEquipConversion final : public PopupBase {
  COMPONENT(PopupEquipConversion, PopupBase)
  SETTINGS((Ptr<UIBuyButton>, _conversionBtn), (Ptr<Button>, _rateBtn), (Ptr<EquipIconView>, _detailInfoView),
           (Ptr<Label>, _gradeName), (Ptr<Label>, _name),
           (Ptr<ScConversionSubSkillListView>, _subSkillListView), (Ptr<Label>, _countText),
           (Ptr<Label>, _needCount),  // what is held, and what a roll takes; in one parent
           (Ptr<Object>, _changeEffect))
 public:
  static constexpr int LessonEquipId = 600455;  // the piece that the lesson pretends the player has

  // Gives the piece as it is at the end, which is stored: another model after a re-roll. A lesson only
  // pretends, with fixed options: it sends and stores nothing, and its pieces aren't held.
  Task<HeldEquip> ShowAsync(std::shared_ptr<UserDataModel> userModel, HeldEquip equipModel, bool isTutorial);
  // Only to be looked at.
  Task<> ShowAsync(Shared<DataEquip> dataEquip);
  Task<> ShowAsync(Reward reward);

  void ShowSkillView();
  void HideSkillView();

 private:
  void ShowPiece(Shared<DataEquip> equip);
  void UpdateSubSkill();
  void SetOptionPay();
  Task<> LockOptionAsync(uint8_t slot);
  Task<> ConvertAsync();
  HeldEquip RollForLesson();

  std::shared_ptr<UserDataModel> _userModel;
  HeldEquip _equipModel;
  bool _canConvert = false;
  bool _isTutorial = false;
  bool _tutorialConversionFlag = false;  // the lesson's first roll is over
  int _tutorialTickets = 100;
};

}  // namespace Korvane
