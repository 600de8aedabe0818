/*
 * Fills the part that ready screens share: the team, the world's boss, its debuffs, the price and
 * the rewards. InitializePanel wires the buttons and shows the team; ShowWorld can then be called
 * for one world after another. _world links the two, since the handlers and ShowRewards read it.
 * Boss figures are kept by id in _bossViews.
 */
#include "scenes/ready/ready_view_base.h"

#include "battle/popups/next_run.h"
#include "data/characters/data_character_enemy.h"
#include "engine/ui/event_system.h"
#include "popups/gloomrift/popup_debuff_info.h"

namespace Korvane {

Row<EnemyMaster> MainBossOf(const WorldMaster& world) {
  auto bosses = Split(world.DisplayBoss, ';');
  // The first boss named is the main one.
  return bosses.empty() ? nullptr : EnemyMaster::Get(bosses.front());
}

void ReadyViewBase::InitializePanel(E_Scene scene, const Shared<UserTeamModel>& team) {
  // A null team gives two empty places, so both cards are hidden.
  std::array heroes{team ? team->Main() : nullptr, team ? team->Sub() : nullptr};
  Ui::FillSlots(_characterCardViews, heroes, [](CharacterCardView& card, const UserTeamModel::Member& hero) {
    Ui::Show(card, hero != nullptr);
    card.Initialize(hero);
  });
  Ui::Text(_teamBattlePower, team ? team->GetTotalBattlePower() : 0);
  // This one is the pattern that ShowFigureAsync copies, so it stays hidden itself.
  Ui::Hide(_characterView);
  // _world is read when the button is tapped, so the handler needs no renewal when another world
  // is shown.
  OnTap(_bossDebuffButton, this, [this] { return OpenPopupAsync<PopupDebuffInfo>(_world); });
  OnTap(_teamEditButton, this,
        [this, scene] { SceneMove::ToBattleReady(scene, _world, nullptr, E_EquipSlot::Invalid, false); });
}

void ReadyViewBase::ShowWorld(Row<WorldMaster> world) {
  _world = world;
  auto debuffs = Split(world->WarningDebuffIcon, ';');
  // An empty piece is no debuff, and it would keep the button visible with nothing to tell.
  std::erase(debuffs, "");
  Ui::Show(_bossDebuffButton, !debuffs.empty());
  Ui::FillSlots(_bossDebuffs, debuffs, [](Image& slot, auto& icon) { Ui::Picture(slot, Icon::Buff(icon)); });
  Ui::Text(_bossBattlePower, world->WorldBattlePower);
  if (_startButton) EventSystem::Renew(_startButton->Host());  // a finger may be on it, for the world before
  Ui::Price(_startButton, NextRun::TicketOf(*world), world->NeedTicketCount);
  ShowRewards();
  ShowBoss(MainBossOf(*world));
}

void ReadyViewBase::ShowBoss(const Row<EnemyMaster>& boss) {
  Ui::Show(_bossType, boss != nullptr);
  Ui::Show(_bossName, boss != nullptr);
  // Each is loaded once and hidden while another is looked at.
  for (auto& [id, other] : _bossViews) Ui::Show(other, boss && id == boss->id);
  if (!boss) return;
  Ui::Picture(_bossType, Icon::Common("Ico_Chinfo_Type_" + boss->ElementType));
  Ui::Localized(_bossName, boss->NameKey);
  ShowFigureAsync(boss).Forget();
}

void ReadyViewBase::ShowRewards() {
  auto world = UserWorldInfoUseCase().GetModel(_world->World);
  std::vector<Shared<DataItem>> items(world->DisplayItems.begin(), world->DisplayItems.end());
  bool hasFirstClear = world->DisplayFirstRewardItem != nullptr;
  // Has to go to the front, because the callback below knows the first-clear reward by its index
  // 0.
  if (hasFirstClear) items.insert(items.begin(), world->DisplayFirstRewardItem);
  Ui::FillCopies(_rewardItemBase, items, [&](ItemIconView& icon, auto& item, int index) {
    if (hasFirstClear && index == 0) {
      bool isFloor = NextRun::TypeOf(*_world) == WorldType::Gloomrift;
      icon.Initialize(*item, isFloor ? 0 : item->Count);  // only floors keep the amount to themselves
      icon.SetFirstReward(1);
      icon.SetComplete(world->IsClear);
    } else {
      icon.Initialize(*item);
    }
    // The handler holds its own shared pointer, as `items` is gone when the icon is tapped.
    OnTap(icon, this, [item] { return Ui::ShowDetailAsync(*item); });
  });
}

Task<> ReadyViewBase::ShowFigureAsync(Row<EnemyMaster> boss) {
  // A boss that has been looked at before has its figure already, and ShowBoss has just shown it
  // again.
  if (!_characterView || _bossViews.contains(boss->id)) co_return;
  auto& view = Instantiate(*_characterView, _characterView->Host().Parent());
  // Entered before the wait. A second call during loading then finds it and makes no double, and
  // ShowBoss can hide it if another boss is picked meanwhile.
  _bossViews[boss->id] = &view;
  Ui::Show(view);
  co_await view.InitializeAsync(std::make_shared<DataCharacterEnemy>(boss, 1));
}

}  // namespace Korvane
