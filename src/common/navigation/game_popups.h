#pragma once

#include "common/navigation/open_popup.h"
#include "data/packets/account_packets.h"
#include "data/packets/lobby_packets.h"

namespace Korvane {

struct ShopModel;
class UserEquipModel;

// Popups that are opened from below their layer. Each task ends when its popup has been closed.

class IPopupItemGet {
 public:
  static constexpr std::string_view Name = "PopupItemGet";
  virtual ~IPopupItemGet() = default;
  // What the player has got. The models are those of its equipment; without a title it has the usual one.
  virtual Task<> ShowAsync(std::vector<Reward> rewards, std::vector<Shared<UserEquipModel>> equipModels,
                           bool isStory, std::string titleKey) = 0;
  virtual Task<> ShowAsync(std::vector<DataItem> itemDatas) = 0;
};

// They give the dialogue to play, or an empty text. Rewards are shown first.
class IPopupStory {
 public:
  static constexpr std::string_view Name = "PopupStory";
  virtual ~IPopupStory() = default;
  virtual Task<std::string> ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                                      std::vector<Reward> rewards) = 0;
};
class IPopupEventStory {
 public:
  static constexpr std::string_view Name = "PopupEventStory";
  virtual ~IPopupEventStory() = default;
  virtual Task<std::string> ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                                      std::vector<Reward> rewards) = 0;
};

class IPopupMissionCommon {
 public:
  static constexpr std::string_view Name = "PopupMissionCommon";
  virtual ~IPopupMissionCommon() = default;
  // Where the player wants to go; Invalid for nowhere.
  virtual Task<E_Scene> ShowAsync(std::shared_ptr<UserDataModel> userDataModel) = 0;
};

class IPopupAdventure {
 public:
  static constexpr std::string_view Name = "PopupAdventure";
  virtual ~IPopupAdventure() = default;
  // True when something was collected.
  virtual Task<bool> ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                               std::shared_ptr<UserRecoveryModel> recoveryModel) = 0;
};

class IPopupEventShop {
 public:
  static constexpr std::string_view Name = "PopupEventShop";
  NESTED_ENUM(Result, CLOSE, BUY, MOVE_SHOP);
  virtual ~IPopupEventShop() = default;
  virtual Task<Result> ShowAsync(ShopMenuType menuType, std::shared_ptr<UserDataModel> userDataModel,
                                 std::vector<Shared<ShopModel>> shopModels, bool isNewGain) = 0;
};

// What can be opened from anywhere by its name, as links of missions and banners do; nothing for other names.
Task<> ShowPopupAsync(std::string popupName);

// Reads the missions anew and shows them.
Task<E_Scene> ShowMissionsAsync(std::shared_ptr<UserDataModel> userDataModel);
// False, and a toast, while the adventure is locked.
Task<bool> ShowAdventureAsync(std::shared_ptr<UserDataModel> userDataModel,
                              std::shared_ptr<UserRecoveryModel> recoveryModel);

// Shows each new offer of that kind until the player has closed it himself. The answer is BUY where any was bought;
// the way to the shop is already taken.
Task<IPopupEventShop::Result> ShowEventShopPopupAsync(ShopMenuType menuType,
                                                      std::shared_ptr<UserDataModel> userDataModel);

// The lobby, where it is the present scene, shows how far the starter guide has come.
class IGuideMissionView {
 public:
  virtual ~IGuideMissionView() = default;
  virtual void CheckGuideMission() = 0;
};

}  // namespace Korvane
