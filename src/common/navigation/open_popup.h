#pragma once

#include "core/app.h"
#include "data/equipment/data_cosmetic.h"
#include "data/equipment/data_item.h"
#include "data/rewards/reward_base.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {

class DataEquip;
class UserCharacterModel;
class UserDataModel;
class UserRecoveryModel;

namespace popup_opening {

// Throws where there is no such popup.
Task<Ptr<PopupBase>> CreateAsync(std::string_view name, bool isShowLoading, Ptr<PopupRoot> customRoot);
// Removes the popup, if it is still there, when the result goes.
ScopedSubscription RemoveAtEnd(Ptr<PopupBase> popup);

template <class T>
std::string_view PopupNameOf() {
  if constexpr (std::derived_from<T, PopupBase>)
    return T::Class().name;
  else
    return T::Name;
}

}  // namespace popup_opening

// A hidden popup for an owner who keeps it and shows it later; all others use OpenPopupAsync. Never null.
template <class T>
Task<Ptr<T>> CreatePopupAsync(bool isShowLoading = true, PopupRoot* customRoot = nullptr) {
  auto popup =
      co_await popup_opening::CreateAsync(popup_opening::PopupNameOf<T>(), isShowLoading, customRoot);
  co_return &dynamic_cast<T&>(*popup);
}

// Makes a popup, runs its ShowAsync and gives its answer. However that ends, the popup and its loading sign
// go. A popup that doesn't exist is an error. Where it closes because the player leaves the scene, nobody hears the
// answer: who waits for it goes no further. On the way to the next scene none opens.
//
//   bool hasGained = co_await OpenPopupAsync<PopupStarterPackage>(offers);
//
// Code below the popup's layer names an interface instead, which the popup derives.
template <class T, class... Args>
auto OpenPopupAsync(Args... args) -> decltype(std::declval<T&>().ShowAsync(std::move(args)...)) {
  auto stay = SceneManager::Stay();
  stay.Check();
  auto popup = co_await popup_opening::CreateAsync(popup_opening::PopupNameOf<T>(), true, nullptr);
  auto removal = popup_opening::RemoveAtEnd(popup);
  stay.Check();  // its layout may have taken a while
  co_return co_await stay.WaitOut(dynamic_cast<T&>(*popup).ShowAsync(std::move(args)...));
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
  virtual Task<> ShowAsync(Shared<UserCharacterModel> characterModel) = 0;
};

class IPopupEquipDetail {
 public:
  static constexpr std::string_view Name = "PopupEquipDetail";
  virtual ~IPopupEquipDetail() = default;
  // A piece that nobody holds, with the way to its options.
  virtual Task<> ShowAsync(Shared<DataEquip> equip) = 0;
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
