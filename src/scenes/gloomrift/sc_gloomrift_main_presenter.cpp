#include "scenes/gloomrift/sc_gloomrift_main_presenter.h"

#include "api/world/world_use_cases.h"
#include "common/navigation/game_popups.h"
#include "core/state/tutorials.h"
#include "framework/presentation/input/input_block_controller.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {

REGISTER_COMPONENT(ScGloomriftMainPresenter);

Task<> ScGloomriftMainPresenter::InitializeAsync(int selectWorldId) {
  InitializeSceneMenu();
  int last = UserGameSaveData::Instance().gloomriftSelectWorldId;
  _selectWorldId = last > 0 ? last : selectWorldId;
  _view->Initialize(WorldToShow());

  _view->OnFinishOpenStageEffect.Subscribe([this] { ShowPopupEvent().Forget(); }).AddTo(*this);
  _view->OnClickGloomriftPass.Subscribe([] { App::Popup->ShowToastMessage("TOASTMSG_COMING_SOON"); })
      .AddTo(*this);
  _view->OnClickStage
      .Subscribe([](int world) {
        if (world != 0)
          SceneMove::ToGloomriftReady(world);
        else
          App::Popup->ShowToastMessage("UI_STAGE_NO_ENTER");
      })
      .AddTo(*this);
  _view->OnClickStarReward.Subscribe([this](auto& reward) { ClaimStarReward(reward).Forget(); }).AddTo(*this);
  _view->OnDifficultyChanged.Subscribe([this](auto difficulty) { ChangeDifficulty(difficulty); })
      .AddTo(*this);
  OnBack().Subscribe([] { SceneMove::ToLobby(); }).AddTo(*this);
  return Task<>::FromResult();
}

// It can come in at once, so this listens before.
Task<> ScGloomriftMainPresenter::FinishOpenAsync() {
  if (_commonRootView)
    _commonRootView->OnFinishSceneInAnimation()
        .Subscribe([this] { _view->CheckOpenWorldEffect().Forget(); })
        .AddTo(*this);
  return ScenePresenterBase::FinishOpenAsync();
}

std::shared_ptr<UserWorldInfoModel> ScGloomriftMainPresenter::WorldToShow() const {
  UserWorldInfoUseCase worlds;
  if (WorldMaster::GetOrDefault(_selectWorldId)) return worlds.GetModel(_selectWorldId);
  auto open = worlds.LatestOpenWorld();
  return open ? open : worlds.GetAll(E_WorldType::Gloomrift).at(0);
}

void ScGloomriftMainPresenter::ChangeDifficulty(E_WorldDifficulty difficulty) {
  UserGameSaveData::Instance().SetDifficulty(E_WorldType::Gloomrift, difficulty);
  _view->RefreshUi(WorldToShow());
}

Task<> ScGloomriftMainPresenter::ClaimStarReward(ScGloomriftMainView::StarReward reward) {
  auto block = InputBlockController::BlockWithUsing();
  auto rewards = co_await Api::World::ClaimGloomriftGainStarReward::UseCase::ConnectAsync(
      reward.GroupId, static_cast<uint8_t>(reward.Step + 1), App::MainMenu->GetHeaderUserModel());
  if (!rewards) co_return;
  OpenPopupAsync<IPopupItemGet>(*rewards, std::vector<std::shared_ptr<UserEquipModel>>(), false,
                                std::string())
      .Forget();
  _view->UpdateStageInfo();
}

Task<> ScGloomriftMainPresenter::ShowPopupEvent() {
  if (Tutorials::IsTutorial(EnumName(_scene()))) co_return;
  co_await ShowEventShopPopupAsync(ShopMenuType::PopUpStandard, App::MainMenu->GetHeaderUserModel());
}

}  // namespace Korvane
