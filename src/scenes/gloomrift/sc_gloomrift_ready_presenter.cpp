#include "scenes/gloomrift/sc_gloomrift_ready_presenter.h"

#include "core/app.h"
#include "popups/gloomrift/popup_debuff_info.h"
#include "scenes/battle/battle_departure.h"

namespace Korvane {

REGISTER_COMPONENT(ScGloomriftReadyPresenter);

namespace {

Task<> ShowPenalties(Row<WorldMaster> world) {
  if (auto* popup = co_await App::Popup->CreateAsync<PopupDebuffInfo>()) co_await popup->ShowAsync(world);
}

}  // namespace

Task<> ScGloomriftReadyPresenter::InitializeAsync(int selectWorldId) {
  _user = InitializeSceneMenu().User;
  _team = UserTeamUseCase().GetModel(WorldType::Gloomrift);
  int group = WorldMaster::Get(selectWorldId)->GroupId;
  _view->Initialize(_team, UserWorldInfoUseCase().GetModels(E_WorldType::Gloomrift, group), selectWorldId);

  _view->OnClickStart.Subscribe([this](auto& world) { StartAsync(world->Master()).Forget(); }).AddTo(*this);
  _view->OnClickDebuff.Subscribe([](auto& world) { ShowPenalties(world->Master()).Forget(); }).AddTo(*this);
  _view->OnClickTeamEdit
      .Subscribe([](auto& world) {
        SceneMove::ToBattleReady(E_Scene::ScGloomriftReady, world->Master(), nullptr, E_EquipSlot::Invalid,
                                 false);
      })
      .AddTo(*this);
  OnBack().Subscribe([] { SceneMove::ToGloomriftMain(0); }).AddTo(*this);
  return Task<>::FromResult();
}

Task<> ScGloomriftReadyPresenter::StartAsync(Row<WorldMaster> world) {
  auto team = _team ? *_team : UserTeamModel();
  auto choice = co_await BattleDeparture::AskAsync(world, team.Main(), team.Sub(), _user);
  if (choice != BattleDeparture::Choice::Stay)
    co_await BattleDeparture::GoAsync(world, choice, _goChallenge, {"ScGloomriftReadyPresenter"});
}

}  // namespace Korvane
