#pragma once

#include "data/rewards/reward_extension.h"
#include "ui/icons/character_card_view.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// What a tap on a reward's icon does.
enum class RewardTap { Detail, Nothing };  // with Nothing its owner may bind the icon himself

// One reward, in the icon of its kind.
class RewardIconView : public Component {
  COMPONENT(RewardIconView, Component)
  SETTINGS((Ptr<ItemIconView>, _itemIconView), (Ptr<EquipIconView>, _equipIconView),
           (Ptr<CharacterCardView>, _characterCardView))
 public:
  // Gives the icon that shows it, for its marks; null, with nothing shown, for no reward.
  IconViewBase* Initialize(const Reward& reward, RewardTap tap = RewardTap::Detail);
  IconViewBase* Shown() const { return _shown.Get(); }

 private:
  Ptr<IconViewBase> _shown;
};

namespace Ui {

// The same for a view that holds the three icons itself. Where one is missing, the item's stands in.
IconViewBase* ShowReward(const Reward& reward, const Ptr<ItemIconView>& item, const Ptr<EquipIconView>& equip,
                         const Ptr<CharacterCardView>& hero, RewardTap tap = RewardTap::Detail);
// In so many slots, or in a copy of the original for each.
void Rewards(const std::vector<Ptr<RewardIconView>>& slots, const std::vector<Reward>& rewards);
void Rewards(const Ptr<RewardIconView>& original, const std::vector<Reward>& rewards);

// The popup that tells about a hero, a piece of equipment or an item.
Task<> ShowDetailAsync(Reward reward);
Task<> ShowDetailAsync(DataItem item);

// What the player has just got; no popup for nothing. Without a key it has the usual title.
Task<> ShowRewardsAsync(std::vector<Reward> rewards, std::string titleKey = {});

}  // namespace Ui
}  // namespace Korvane
