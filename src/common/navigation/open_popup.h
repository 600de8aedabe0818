#pragma once

#include "core/app.h"
#include "data/equipment/data_cosmetic.h"
#include "data/equipment/data_item.h"
#include "data/rewards/reward_base.h"

namespace Korvane {

class DataEquip;
class UserCharacterModel;
class UserDataModel;
class UserRecoveryModel;

// Popups lie above the code that opens them. Such a popup has an interface here, or beside those who open it,
// which it derives; it is found by its class's name:
//
//   auto popup = co_await CreatePopupAsync<IPopupItemInfo>();
//   co_await popup->ShowAsync(item);
template <class T>
Task<Ptr<T>> CreatePopupAsync(bool isShowLoading = true, PopupRoot* customRoot = nullptr) {
  auto* popup = co_await App::Popup->CreateAsync(std::string(T::Name), isShowLoading, customRoot);
  co_return dynamic_cast<T*>(popup);
}

// These end when the popup has been closed.

class IPopupItemInfo {
 public:
  static constexpr std::string_view Name = "PopupItemInfo";
  virtual ~IPopupItemInfo() = default;
  virtual Task<> ShowAsync(DataItem item) = 0;
  virtual Task<> ShowAsync(DataCosmetic cosmetic) = 0;
  virtual Task<> ShowAsync(Reward reward) = 0;
};

class IPopupRevenantInfo {
 public:
  static constexpr std::string_view Name = "PopupRevenantInfo";
  virtual ~IPopupRevenantInfo() = default;
  virtual Task<> ShowAsync(std::shared_ptr<UserCharacterModel> characterModel) = 0;
};

class IPopupEquipDetail {
 public:
  static constexpr std::string_view Name = "PopupEquipDetail";
  virtual ~IPopupEquipDetail() = default;
  // A piece that nobody holds, with the way to its options.
  virtual Task<> ShowAsync(std::shared_ptr<DataEquip> equip) = 0;
};

class IPopupShopTrade {
 public:
  static constexpr std::string_view Name = "PopupShopTrade";
  struct Answer {
    bool IsConfirmed = false;
    int Count = 0;  // of the target
  };
  virtual ~IPopupShopTrade() = default;
  // Turns so many of the source into one of the target. The counts are what is held.
  virtual Task<Answer> ShowAsync(DataItem sourceData, DataItem destData, int exChangeRate) = 0;
};

class IPopupStaminaLack {
 public:
  static constexpr std::string_view Name = "PopupStaminaLack";
  virtual ~IPopupStaminaLack() = default;
  // True when there is more stamina now.
  virtual Task<bool> ShowAsync(std::shared_ptr<UserRecoveryModel> recoveryModel,
                               std::shared_ptr<UserDataModel> userModel) = 0;
};

}  // namespace Korvane
