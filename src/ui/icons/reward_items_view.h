#pragma once

#include "ui/icons/character_card_view.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// A strip of rewards, each with an icon of its kind that tells about it.
class RewardItemsView : public Component {
  COMPONENT(RewardItemsView, Component)
  SETTINGS((Ptr<Object>, _rewardRoot),  // holds the icons, and the templates they are made of
           (Ptr<CharacterCardView>, _characterCardView), (Ptr<ItemIconView>, _itemIconView),
           (Ptr<EquipIconView>, _equipIconView), (Ptr<Object>, _emptyText),
           (Ptr<Object>, _resultFreePlay))  // says that practice is its own reward
 public:
  // Replaces all. The reward of a first clear, which may be null, stands in front; `allowClick` is for that
  // one alone.
  void Initialize(const std::vector<Reward>& rewardItems, const Reward& firstClearReward, bool allowClick,
                  bool isPractice);
  // One more icon; ends when that is shown.
  Task<IconViewBase*> InitializeAsync(Reward reward, bool allowClick);
  void Clear();
  // Puts them under their covers.
  void SetGainReward(bool isGain);

 private:
  bool IsTemplate(const Object& object) const;
  // One that is no item: a hero, a piece or a cosmetic.
  Task<> AddFirstClearAsync(Reward reward, bool allowClick);
  Task<IconViewBase*> AddHeroAsync(Reward reward, bool allowClick);
  Task<IconViewBase*> AddEquipAsync(Reward reward, bool allowClick);
  Task<IconViewBase*> AddItemAsync(Reward reward, bool allowClick);
  template <class Shown>
  static void TellOnClick(ItemIconView& icon, const Shown& shown);
};

}  // namespace Korvane
