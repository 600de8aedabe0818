/*
 * Pays for a sweep by the two heroes chosen in the view, then shows the rewards and any new level.
 * The view holds the choice and knows whether an entry is left; it is asked before the server is
 * called and reset after the payment. Entries count only when the screen was opened from the boss
 * dungeons.
 */
#include "scenes/modes/sc_sweep_clear_presenter.h"

#include "api/upward.h"
#include "api/world/world_use_cases.h"
#include "scenes/ready/daily_entries.h"
#include "ui/popups/popup_battle_rank_up.h"

namespace Korvane {

REGISTER_SCENE(ScSweepClearPresenter);

namespace {

Task<> ShowNewLevelAsync(Api::Battle::ClearRoom::Reward paid) {
  int highest = 1;
  for (auto& row : UserLevelTableMaster::GetList()) highest = std::max(highest, row->Level);
  // Both levels stay within the table. If it ends at 50 and the reply says level 52 after 3
  // level-ups, 50 is celebrated, coming from 47; neither falls below 1.
  int level = std::min(paid.Level, highest), before = std::max(level - paid.LevelUpCount, 1);
  co_await PopupBattleRankUp::CelebrateAsync(before, level, paid.RankUpItems);
}

}  // namespace

Task<> ScSweepClearPresenter::InitializeAsync(E_Scene sceneType, Row<WorldMaster> master) {
  ShowBackButton();
  InitializeSceneMenu();
  // Must be set before CountsEntries is asked below.
  _sceneType = sceneType;
  _worldMaster = master;
  auto rules = SweepMaster::Get(master->World);
  if (!rules) throw std::runtime_error(fmt::format("world {} has no sweep", master->World));
  _view->Initialize(master, rules, CountsEntries());
  OnTap(_view->_startButton, this, &ScSweepClearPresenter::SweepAsync);
  OnTap(_view->_startAdButton, this, &ScSweepClearPresenter::ChargeEntryAsync);
  co_return;
}

// Only the material dungeons offer more stamina here.
Task<bool> ScSweepClearPresenter::CanPayAsync() {
  int price = _worldMaster->NeedTicketCount;
  if (Ui::Held(E_ItemType::Elixir) >= price) co_return true;
  if (_sceneType == E_Scene::ScMaterialReady && co_await Ui::EnsureStaminaAsync(price)) co_return true;
  Ui::Toast("SYSTEM_ERROR_NETWORK_CODE_23");
  co_return false;
}

Task<> ScSweepClearPresenter::SweepAsync() {
  if (!_view->Roster().IsComplete()) co_return;
  if (!_view->HasEntry()) co_return Ui::ToastUsedUp("SYSTEM_ERROR_NETWORK_CODE_6019");
  auto [first, second] = _view->Roster().Chosen();
  // Copied before CanPayAsync, which may wait for the player, so a later tap can't change who is
  // sent.
  std::vector heroes{first, second};
  if (!co_await CanPayAsync()) co_return;
  auto paid = co_await Api::World::WorldSweep::UseCase::ConnectAsync(
      _worldMaster->World, heroes, GetHeaderUserModel(), Api::GetHeaderRecoveryModel());
  if (!paid) co_return;
  // The entry is booked before Reset, which redraws the number left.
  if (CountsEntries()) DailyEntries(_worldMaster->GroupId).UseOne();
  if (_view) _view->Reset();
  co_await Ui::ShowRewardsAsync(paid->Rewards, "SWEEP_RESULT_TITLE");
  if (paid->LevelUpCount > 0) co_await ShowNewLevelAsync(*paid);
}

Task<> ScSweepClearPresenter::ChargeEntryAsync() {
  co_await DailyEntries::ChargeByAdvertAsync(_worldMaster->GroupId, this);
  // If the advert brought no entry, the view is left alone and the player's choice with it.
  if (_view && _view->HasEntry()) _view->Reset();
}

}  // namespace Korvane
