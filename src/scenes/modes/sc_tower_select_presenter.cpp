/*
 * Runs the tower screen: it gets the season's tower, credits what the last season paid, fills the
 * view and answers its buttons. The rewards pass through GameDataManager, where InitializeAsync
 * puts the ranking rewards and ShowNewsAsync later shows and clears them. InitializeAsync has to
 * end first, because OnCameIn and the ranking handlers dereference _tower.
 */
#include "scenes/modes/sc_tower_select_presenter.h"

#include "api/common/reward_intake.h"
#include "api/durirude/durirude_use_cases.h"
#include "popups/help/popup_help.h"
#include "popups/rankings/popup_durirude_ranking.h"
#include "popups/rankings/popup_durirude_results.h"
#include "userdata/seasons/user_season_model.h"

namespace Korvane {

REGISTER_SCENE(ScTowerSelectPresenter);

namespace {

constexpr int rankedPlayersShown = 60;

// Credits them and takes them out of the stored result, so that the next visit finds none. What the server tells
// again takes the place of what wasn't shown.
void KeepSeasonRewards(DurirudeRankingType board, std::vector<Reward>& rewards) {
  // The early returns leave `rewards` as it was, so a list that still waits to be shown survives a
  // visit that finds nothing new.
  auto stored = RepositoryMain::Instance().Durirude.Get();
  if (!stored) return;
  auto tower = *stored;
  auto result = std::ranges::find(tower.PrevRankMyInfos, board, &MyPrevDurirudeRankingPacket::RankingType);
  if (result == tower.PrevRankMyInfos.end() || result->RewardData.empty()) return;
  // The entry is emptied in a copy, and Set stores that copy before the rewards are credited. A
  // second call then stops at the RewardData check above.
  auto told = std::exchange(result->RewardData, {});
  UserDurirudeUseCase().Set(tower);
  rewards = Api::Common::UseCase::ProcessIncomingItems(told);
}

void ChallengeFloor(const TowerListViewData& floor) {
  auto world = WorldMaster::Get(floor.AreaInfo.WorldId);
  if (!floor.IsPrevClear || !world) return Ui::Toast("TOASTMSG_DURIRUDE_STAGELOCK");
  SceneMove::ToBattleReady(E_Scene::ScTowerSelect, world, nullptr, E_EquipSlot::Invalid, false);
}

}  // namespace

Task<> ScTowerSelectPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
  // With no running season the model of number 1 is asked for. The server is asked only when that
  // lookup gives nothing.
  _tower = UserDurirudeUseCase().GetModel(season ? season->Num : 1);
  if (!_tower) _tower = co_await Api::Durirude::Info::UseCase::ConnectAsync();
  // Leaves before the view is filled or a handler is bound, as these need a tower.
  if (!_tower) throw Cancelled();
  auto& state = GameDataManager::Instance();
  KeepSeasonRewards(DurirudeRankingType::PointStack, state.TowerPointReward);
  KeepSeasonRewards(DurirudeRankingType::Record, state.TowerRecordReward);
  InitializeSceneMenu();
  _view->Initialize(*_tower, season ? season->SeasonEndTime : DateTime());
  OnTap(_view->OnClickBattle, this, [](const TowerListViewData& floor) { ChallengeFloor(floor); });
  OnTap(_view->_rankingButton, this, &ScTowerSelectPresenter::ShowRankingAsync);
  OnTap(_view->_rewardListButton, this,
        [this] { return OpenPopupAsync<PopupDurirudeRankingRewardList>(_tower->RankMyInfos); });
  OnTap(_view->_helpButton, this, [] { return OpenPopupAsync<PopupHelpDurirude>(); });
}

void ScTowerSelectPresenter::OnCameIn() {
  _view->ScrollToNextFloor(*_tower);
  ShowNewsAsync().Forget();
}

Task<> ScTowerSelectPresenter::ShowNewsAsync() {
  auto& state = GameDataManager::Instance();
  co_await Ui::ShowRewardsAsync(RewardExtension::SummedUp(state.TowerFloorReward));
  // Cleared after the wait, so the rewards stay in the shared state until they have been shown.
  state.TowerFloorReward.clear();
  // A joined copy for the summed-up display. The popup takes the two lists apart, so they are kept
  // until both steps are over.
  auto all = state.TowerPointReward;
  all.insert(all.end(), state.TowerRecordReward.begin(), state.TowerRecordReward.end());
  if (all.empty()) co_return;
  co_await OpenPopupAsync<PopupDurirudeReward>(_tower, state.TowerPointReward, state.TowerRecordReward);
  co_await Ui::ShowRewardsAsync(RewardExtension::SummedUp(all));
  Api::Durirude::Info::UseCase::NoteRewardsSeen();
  state.TowerPointReward.clear();
  state.TowerRecordReward.clear();
}

Task<> ScTowerSelectPresenter::ShowRankingAsync() {
  auto board =
      co_await Api::Durirude::RankList::Request{.OffSet = 1, .Limit = rankedPlayersShown}.ConnectAsync();
  // Without a reply no popup opens, and the screen stays as it is.
  if (!board) co_return;
  co_await OpenPopupAsync<PopupDurirudeRanking>(board->RankingData, _tower->RankMyInfos,
                                                _tower->PrevRankMyInfos);
}

}  // namespace Korvane
