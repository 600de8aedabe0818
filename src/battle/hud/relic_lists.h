#pragma once

#include "battle/views/relic_cards.h"
#include "ui/icons/equip_icon_view.h"
#include "ui/icons/item_icon_view.h"

namespace Korvane {

class PopupBattleResultSkill;

// The relics of a run. A tap on one tells about it.
class RelicListView : public Component {
  COMPONENT(RelicListView, Component)
  SETTINGS((Ptr<Object>, _root), (Ptr<RelicIconViewItem>, _prefab))
 public:
  // Replaces the icons of an earlier call.
  Task<> InitializeAsync(std::vector<Shared<DataHeroSkill>> skills);

 private:
  std::vector<Ptr<RelicIconViewItem>> _cacheItems;
};

// The relics of a run as rows, each with its name, level and texts.
class BattleResultRelicListView : public Component {
  COMPONENT(BattleResultRelicListView, Component)
  SETTINGS((Ptr<Object>, _root), (Ptr<PopupBattleResultSkill>, _relicPrefab), (Ptr<Object>, _emptySkill))
 public:
  Task<> InitializeAsync(std::vector<Shared<DataHeroSkill>> skills);
  Task<> InitializeAsync(std::vector<InvasionSkillData> skills);

 private:
  template <class Skill>
  Task<> FillAsync(std::vector<Skill> skills);
};

// A relic in the frame of its grade.
class RelicListViewItem : public Component {
  COMPONENT(RelicListViewItem, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Image>, _frame), (Ptr<Button>, _button),
           (std::vector<AssetLink<Sprite>>, _frameSprites))  // by grade
 public:
  Stream<Unit> OnClick() const;
  Task<> InitializeAsync(Shared<DataHeroSkill> data);
};

// An item or a piece of equipment.
class BattleResultViewRewardItem : public Component {
  COMPONENT(BattleResultViewRewardItem, Component)
  SETTINGS((Ptr<ItemIconView>, _itemIcon), (Ptr<EquipIconView>, _equipIcon))
 public:
  Stream<Shared<DataEquip>> OnClickEquip() const { return _equipIcon->OnClickEquip(); }
  Stream<Unit> OnClickItem() const { return _itemIcon->OnClick(); }
  Task<> InitializeAsync(Shared<DataEquip> dataEquip);
  Task<> InitializeAsync(Shared<UserEquipModel> model);
  void Initialize(const DataItem& dataItem);
  void Initialize(const UserItemModel& model);

 private:
  void ShowItem(bool isItem);
};

}  // namespace Korvane
