#pragma once

#include "engine/anim/animator.h"
#include "framework/presentation/popup/popup_base.h"
#include "ui/icons/equip_icon_view.h"

namespace Korvane {

// Takes summoned equipment out of a bag, a piece at each tap, and then shows all of it.
class PopupGetEquipment final : public PopupBase {
  COMPONENT(PopupGetEquipment, PopupBase)
  SETTINGS((Ptr<Animator>, _animator), (Ptr<Button>, _skip),                // anywhere: for the next piece
           (Ptr<Button>, _allSkip), (Ptr<UITypeSetting>, _bagGradeEffect),  // plain, or with a unique piece
           (Ptr<UITypeSetting>, _equipGradeEffect), (Ptr<Button>, _resultEquip),  // the only piece
           (Ptr<Image>, _icon), (Ptr<Image>, _type), (Ptr<Label>, _grade), (Ptr<Label>, _name),
           (std::vector<Ptr<EquipIconView>>, _resultEquips), (Ptr<UIBuyButton>, _buyOne),
           (Ptr<UIBuyButton>, _buyTen), (Ptr<Button>, _confirm), (Ptr<Button>, _retry))
  OPERATIONS(OnIdle)
 public:
  enum class Answer { Closed = Dismissed, BuyOne = 1, BuyTen, Retry, Confirm };

  // A selectable summon is accepted or made anew; after any other the player may summon more. Held pieces
  // can be taken to the conversion from here.
  Task<Answer> ShowAsync(bool isSelectGacha, std::vector<Shared<UserEquipModel>> equipModels);
  Task<Answer> ShowAsync(bool isSelectGacha, std::vector<Shared<DataEquip>> equips);
  // From the animation, when a piece has come to rest.
  void OnIdle();

 private:
  bool IsSingle() const { return _equips.size() == 1; }
  void FillOverview();
  void RevealNext();
  void SetEquip(const DataEquip& equip);
  void ShowOverview();
  void SetResultButtons(bool isShow);
  Task<> ShowDetailAsync(size_t index);

  std::vector<Shared<DataEquip>> _equips;
  std::vector<Shared<UserEquipModel>> _heldEquips;  // the same, where they are held
  size_t _index = 0;                                // of the next piece
  bool _isIdle = true;
  bool _isSelectGacha = false;
};

}  // namespace Korvane
