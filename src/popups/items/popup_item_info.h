#pragma once

#include "common/navigation/open_popup.h"
#include "data/rewards/data_reward.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// Of a hero, a piece of equipment or an item; empty for any other reward.
std::string NameOfReward(const Reward& reward);

// Tells about anything that the player can hold or be given: what it is, where it is found, how many he has.
class PopupItemInfo final : public PopupBase, public IPopupItemInfo {
  COMPONENT(PopupItemInfo, PopupBase)
  SETTINGS((Ptr<Label>, _name), (Ptr<Label>, _desc),
           (Ptr<Label>, _location),  // its parent is hidden where there is none
           (Ptr<ItemIconView>, _icon),
           (Ptr<Button>, _selectBtn),  // lists what a box lets the player choose from
           (Ptr<Button>, _randomBtn), (Ptr<Button>, _rateInfoBtn))  // lead to the chances of a random box
 public:
  Task<> ShowAsync(DataItem item) override;
  Task<> ShowAsync(DataCosmetic cosmetic) override;
  // Equipment has a popup of its own: for that it shows nothing.
  Task<> ShowAsync(Reward reward) override;
  Task<> ShowAsync(Shared<UserItemModel> model);
  Task<> ShowAsync(DataReward data);
  Task<> ShowAsync(Shared<DataCharacterHero> hero);
  Task<> ShowAsync(DataHeroSkin skin);

 private:
  void SetTexts(std::string name, std::string desc, std::string location);
  void SetButton(int itemID);
  void SetHeldCount(std::optional<int64_t> count);
  Task<> InitializeCommonParts() { co_await ShowAndWaitAsync(); }
};

}  // namespace Korvane
