#pragma once

#include "common/navigation/open_popup.h"
#include "popups/inventory/equip_detail_info_view.h"

namespace Korvane {

// One piece of equipment. It levels, locks, resets and re-rolls a held one by itself; putting it on or off
// and the ways to other screens are up to whoever opened it, or to EquipDetailPopupUseCase.
class PopupEquipDetail final : public PopupBase, public IPopupEquipDetail {
 public:
  NESTED_ENUM(ResultInput, Close, Change, Equip, UnEquip, ChangeCharacter, MoveSceneConversion,
              MoveSceneFusion, ChangeOption, ShowEquipCharacter);
  COMPONENT(PopupEquipDetail, PopupBase)
  SETTINGS((Ptr<Object>, _buttonRoot), (Ptr<UIButton>, _change), (Ptr<Button>, _unequip),
           (Ptr<Button>, _equip), (Ptr<Button>, _close_Equip), (Ptr<EquipDetailInfoView>, _detailInfoView))
 public:
  struct Answer {
    ResultInput Input = ResultInput::Close;
    HeldEquip Equip;       // as it is now: another model after a re-roll
    bool IsDirty = false;  // its level, lock or options have changed
  };

  // A held piece, for a hero or for nobody. `activeButton` is Equip, UnEquip, Change, or Close for none.
  Task<Answer> ShowAsync(std::shared_ptr<UserDataModel> userModel, HeldEquip equipModel,
                         Shared<UserCharacterModel> characterModel, bool showChangeButton,
                         ResultInput activeButton);
  // Only to be looked at. The uid, or 0, tells who wears it.
  Task<ResultInput> ShowAsync(Shared<DataEquip> dataEquip, int64_t equipUid);
  Task<ResultInput> ShowAsync(Reward reward, int64_t equipUid);
  Task<> ShowAsync(Shared<DataEquip> equip) override;

 private:
  void ShowAction(const UserEquipModel& piece, ResultInput activeButton);
  void UpdateEquippedCharacterIcon(int64_t equipUid);
  void EndOn(const Stream<Unit>& taps, ResultInput input);
  Task<ResultInput> WaitForChoiceAsync();

  Answer _answer;
};

}  // namespace Korvane
