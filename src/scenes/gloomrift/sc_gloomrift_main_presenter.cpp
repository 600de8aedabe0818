/*
 * Decides which world the floor select opens with and acts on what its view publishes. The saved
 * difficulty and _selectWorldId are settled first, as WorldToShow and the view depend on them; the
 * view's events are wired after it has been filled. A change of difficulty is saved and then
 * redrawn, and a star reward is claimed step by step on the server.
 */
#include "scenes/gloomrift/sc_gloomrift_main_presenter.h"

#include "api/world/world_use_cases.h"
#include "common/navigation/game_popups.h"
#include "core/state/tutorials.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {

REGISTER_SCENE(ScGloomriftMainPresenter);

// A difficulty counts as present once a single Gloomrift row has it.
static bool HasFloors(E_WorldDifficulty difficulty) {
  return WorldMaster::First<&WorldMaster::WorldType, &WorldMaster::Difficulty>(
             EnumName(E_WorldType::Gloomrift), static_cast<int>(difficulty)) != nullptr;
}

Task<> ScGloomriftMainPresenter::InitializeAsync(int selectWorldId) {
  InitializeSceneMenu();
  auto& choices = UserGameSaveData::Instance();
  _selectWorldId = choices.gloomriftSelectWorldId > 0 ? choices.gloomriftSelectWorldId : selectWorldId;
  // The lesson speaks of the newest stage, wherever the player has looked.
  bool isLesson = Tutorials::IsTutorial(EnumName(_scene()));
  // Zero drops the saved choice, so that WorldToShow turns to the latest open world.
  if (isLesson) _selectWorldId = 0;
  if (isLesson || !HasFloors(choices.GetDifficulty(E_WorldType::Gloomrift)))
    choices.SetDifficulty(E_WorldType::Gloomrift, E_WorldDifficulty::Normal);
  _view->Initialize(WorldToShow());

  _view->OnFinishOpenStageEffect.Subscribe([this] { ShowPopupEvent().Forget(); }).AddTo(*this);
  OnTap(_view->OnClickGloomriftPass, this, [] { Ui::Toast("TOASTMSG_COMING_SOON"); });
  OnTap(_view->OnClickStage, this, &ScGloomriftMainPresenter::EnterStage);
  OnTap(_view->OnClickStarReward, this, &ScGloomriftMainPresenter::ClaimStarReward);
  OnTap(_view->OnDifficultyChanged, this, &ScGloomriftMainPresenter::ChangeDifficulty);
  OnTap(OnBack(), this, [] { SceneMove::ToLobby(); });
  co_return;
}

void ScGloomriftMainPresenter::EnterStage(int worldId) {
  // The view sends 0 for a world whose predecessor is not cleared.
  if (worldId == 0) return Ui::Toast("UI_STAGE_NO_ENTER");
  SceneMove::ToGloomriftReady(worldId);
}

Shared<UserWorldInfoModel> ScGloomriftMainPresenter::WorldToShow() const {
  UserWorldInfoUseCase worlds;
  if (WorldMaster::GetOrDefault(_selectWorldId)) return worlds.GetModel(_selectWorldId);
  auto open = worlds.LatestOpenWorld();
  // Needs at least one Gloomrift world, since at(0) throws on an empty list.
  return open ? open : worlds.GetAll(E_WorldType::Gloomrift).at(0);
}

void ScGloomriftMainPresenter::ChangeDifficulty(E_WorldDifficulty difficulty) {
  if (!HasFloors(difficulty)) return Ui::Toast("TOASTMSG_COMING_SOON");
  // Saved before the redraw, because the view reads the difficulty from the save data.
  UserGameSaveData::Instance().SetDifficulty(E_WorldType::Gloomrift, difficulty);
  _view->RefreshUi(WorldToShow());
}

Task<> ScGloomriftMainPresenter::ClaimStarReward(ScGloomriftMainView::StarReward reward) {
  // Also runs when a call throws, so the slots show the steps that were claimed until then.
  auto refresh = Finally([this] {
    if (_view) _view->UpdateStageInfo();
  });
  auto claimed = [&] {
    auto floors = UserWorldInfoUseCase().GetModels(E_WorldType::Gloomrift, reward.GroupId);
    return floors.at(0)->GainStarRewardStep();
  };
  // The account only counts the claimed steps, so one that was passed over would be lost.
  std::vector<Reward> gained;
  auto showRest = Finally([&] {  // what was claimed before a call that failed
    if (!gained.empty() && Alive()) Ui::ShowRewardsAsync(gained).Forget();
  });
  // Step counts from 0, the server's steps from 1. With one step claimed and a tap on index 3, the
  // calls ask for 2, 3 and 4. The count is read anew each round, so the loop relies on each
  // successful call raising it.
  while (claimed() <= reward.Step) {
    auto rewards = co_await Api::World::ClaimGloomriftGainStarReward::UseCase::ConnectAsync(
        reward.GroupId, static_cast<uint8_t>(claimed() + 1), GetHeaderUserModel());
    if (!rewards) break;
    std::ranges::move(*rewards, std::back_inserter(gained));
  }
  // Redraws the slots now, so that they are up to date behind the reward popup.
  refresh.Dispose();
  // The exchange leaves gained empty, so showRest does not show the same rewards again.
  if (!gained.empty()) co_await Ui::ShowRewardsAsync(std::exchange(gained, {}));
}

Task<> ScGloomriftMainPresenter::ShowPopupEvent() {
  if (Tutorials::IsTutorial(EnumName(_scene()))) co_return;
  co_await ShowEventShopPopupAsync(ShopMenuType::PopUpStandard, GetHeaderUserModel());
}

}  // namespace Korvane
