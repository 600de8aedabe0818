#pragma once

#include "data/config/global_config.h"
#include "framework/presentation/popup/popup_base.h"
#include "ui/buttons/ui_button.h"
#include "ui/utility/multiple_buy_view.h"
#include "userdata/account/user_data_model.h"

namespace Korvane {

// The rules of the bag of equipment. Throws where the configuration lacks them.
InventoryConfig EquipmentBagConfig();

// Sells slots of the bag for the currency of its rules.
class PopupExpandSlotBase : public PopupBase {
  COMPONENT_BASE(PopupExpandSlotBase, PopupBase)
  SETTINGS((Ptr<Label>, _maxCountText), (Ptr<Label>, _currentCountText), (Ptr<Label>, _nextCountText),
           (Ptr<MultipleBuyView>, _multipleBuyView), (Ptr<Label>, _paidCountText),
           (Ptr<Label>, _gemCountText),
           (Ptr<UIButton>, _confirmBtn))  // shows the price where it is a UIBuyButton
 public:
  // Gives how many were bought.
  Task<int> ShowAsync(int curCount, InventoryConfig data, std::shared_ptr<UserDataModel> userModel);

 protected:
  virtual void TakeSlotCount(UserDataModel& user, int slotCount) {}

 private:
  int Room() const { return std::max(0, _config.MaxSlotCount - _currentCount); }
  int Price() const { return _paidCount * _config.IncreaseCost; }
  GoodsType Currency() const {
    return TryParseEnum<GoodsType>(_config.GoodsType).value_or(GoodsType::Moonstone);
  }
  // As many as fit and can be paid.
  int MaxBuyCount() const;
  bool IsEnableExpandSlot() const { return _paidCount > 0 && _paidCount <= MaxBuyCount(); }
  void ChooseCount(int count);
  Task<> BuyAsync();

  InventoryConfig _config;
  std::shared_ptr<UserDataModel> _userModel;
  int _currentCount = 0;
  int _paidCount = 0;  // slots
};

class PopupExpandBag final : public PopupExpandSlotBase {
  COMPONENT(PopupExpandBag, PopupExpandSlotBase)
 protected:
  void TakeSlotCount(UserDataModel& user, int slotCount) override {
    user.UpdateEquipInventorySlotCount(slotCount);
  }
};

// The same purchase, after which whoever opened it counts the slots.
class PopupCharacterExpandSlot final : public PopupExpandSlotBase {
  COMPONENT(PopupCharacterExpandSlot, PopupExpandSlotBase)
};

}  // namespace Korvane
