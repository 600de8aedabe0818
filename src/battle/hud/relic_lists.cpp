/*
 * Fills relic lists, and single slots for a relic or a reward. The lists clone a switched-off
 * prefab under a root and wait for one clone to load before making the next, which keeps the order
 * of the input. After a wait they stop if the clone is gone. A reward slot holds an item icon and
 * an equipment icon, and ShowItem leaves one of them visible.
 */
#include "battle/hud/relic_lists.h"

#include "battle/popups/popup_battle_data.h"
#include "battle/popups/relic_choice.h"
#include "engine/templates/template.h"
#include "ui/kit/parts.h"
#include "userdata/equipment/user_equip_model.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(RelicListView);
REGISTER_COMPONENT(BattleResultRelicListView);
REGISTER_COMPONENT(RelicListViewItem);
REGISTER_COMPONENT(BattleResultViewRewardItem);

Task<> RelicListView::InitializeAsync(std::vector<Shared<DataHeroSkill>> skills) {
  for (auto& old : _cacheItems)
    if (old) old->Host().Destroy();
  _cacheItems.clear();
  _prefab->Host().SetActive(false);
  for (auto& skill : skills) {
    Ptr<RelicIconViewItem> icon = Instantiate(*_prefab, _root.Get());
    _cacheItems.push_back(icon);
    co_await icon->InitializeAsync(skill);
    // A later call may have destroyed this icon during the wait; the older fill then ends here
    // instead of adding to the new list.
    if (!icon) co_return;
    // The skill is captured by value, so a tap still has it after this call has ended.
    icon->OnClick().Subscribe([skill] { PopupRelicDetail::OpenAsync(skill).Forget(); }).AddTo(*this);
  }
}

Task<> BattleResultRelicListView::InitializeAsync(std::vector<Shared<DataHeroSkill>> skills) {
  return FillAsync(std::move(skills));
}

Task<> BattleResultRelicListView::InitializeAsync(std::vector<InvasionSkillData> skills) {
  return FillAsync(std::move(skills));
}

template <class Skill>
Task<> BattleResultRelicListView::FillAsync(std::vector<Skill> skills) {
  _relicPrefab->Host().SetActive(false);
  Ui::Show(_emptySkill, skills.empty());
  for (auto& skill : skills) {
    Ptr<PopupBattleResultSkill> row = Instantiate(*_relicPrefab, _root.Get());
    co_await row->InitializeAsync(skill);
    if (!row) co_return;
    // The row is switched on after its content has loaded, so it never shows half filled.
    row->Host().SetActive(true);
  }
}

Stream<Unit> RelicListViewItem::OnClick() const { return ClicksOf(_button); }

Task<> RelicListViewItem::InitializeAsync(Shared<DataHeroSkill> data) {
  co_await UIExtension::LoadIconAsync(_icon, Icon::Of(*data));
  // Grades count from 1: grade 3 takes sprite 2, and grade 0 falls back to sprite 0. A grade past
  // the end of the list leaves the frame as it was.
  auto index = static_cast<size_t>(std::max(0, data->Master->Grade - 1));
  if (_frame && index < _frameSprites.size()) _frame->sprite = _frameSprites[index];
}

void BattleResultViewRewardItem::ShowItem(bool isItem) {
  Ui::Show(_itemIcon, isItem);
  Ui::Show(_equipIcon, !isItem);
}

Task<> BattleResultViewRewardItem::InitializeAsync(Shared<UserEquipModel> model) {
  return InitializeAsync(model->DataEquip);
}

Task<> BattleResultViewRewardItem::InitializeAsync(Shared<DataEquip> dataEquip) {
  ShowItem(false);
  co_await _equipIcon->InitializeAsync(std::move(dataEquip), false);
}

void BattleResultViewRewardItem::Initialize(const UserItemModel& model) {
  ShowItem(true);
  _itemIcon->Initialize(model);
}

void BattleResultViewRewardItem::Initialize(const DataItem& dataItem) {
  ShowItem(true);
  _itemIcon->Initialize(dataItem);
}

}  // namespace Korvane
