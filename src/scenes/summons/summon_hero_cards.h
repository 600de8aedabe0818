#pragma once

#include "engine/anim/animator.h"
#include "popups/summons/portrait_stand.h"
#include "ui/icons/character_card_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

// One result in the list of all: a hero, or memory pieces.
class ScSummonsCharacterItemInfo final : public Component {
  COMPONENT(ScSummonsCharacterItemInfo, Component)
  SETTINGS((Ptr<CharacterCardView>, _characterCardView), (Ptr<ItemIconView>, _characterIconView))
 public:
  void Initialize(const Reward& reward, bool isNew);
};

// One result at large: a hero who greets the player, and who may then turn into memory pieces.
class ScSummonsCharacterOnceInfo final : public Component {
  COMPONENT(ScSummonsCharacterOnceInfo, Component)
  SETTINGS((Ptr<PortraitStand>, _spineParent), (Ptr<Label>, _characterName), (Ptr<Label>, _characterGetText),
           (Ptr<WeaponIconView>, _weaponIconView), (Ptr<RarityIconView>, _rarityView),
           (Ptr<Animator>, _itemAnimator),  // of the pieces
           (Ptr<ItemIconView>, _itemIconView), (Ptr<Label>, _itemName))
 public:
  // The hero that a result is, or whose pieces it is; null for none.
  static Shared<UserCharacterModel> HeroOf(const Reward& reward);

  Task<> InitializeAsync(Reward reward);
  // Pieces without their hero, which ChangeShard shows.
  void Initialize_Shard(const Reward& reward);
  // Nothing happens to a hero who stays.
  void ChangeShard();

 private:
  Task<> GreetAsync(Row<RevenantMaster> hero);

  Shared<DataItem> _itemData;  // the pieces that are still to be shown
};

}  // namespace Korvane
