/*
 * Fills the ready view with the stored team and the chosen world's whole group, and departs for
 * battle with whichever world the view then shows.
 */
#include "scenes/gloomrift/sc_gloomrift_ready_presenter.h"

namespace Korvane {

REGISTER_SCENE(ScGloomriftReadyPresenter);

Task<> ScGloomriftReadyPresenter::InitializeAsync(int selectWorldId) {
  if (selectWorldId == 0) selectWorldId = _lastWorldId;
  InitializeSceneMenu();
  _team = UserTeamUseCase().GetModel(WorldType::Gloomrift);
  int group = WorldMaster::Get(selectWorldId)->GroupId;
  _view->Initialize(_team, UserWorldInfoUseCase().GetModels(E_WorldType::Gloomrift, group), selectWorldId);
  OnTap(_view->_startButton, this, &ScGloomriftReadyPresenter::StartAsync);
  OnTap(OnBack(), this, [] { SceneMove::ToGloomriftMain(0); });
  co_return;
}

Task<> ScGloomriftReadyPresenter::StartSceneOutLoadAsync() {
  // Asked of the view on leaving, as the player may have changed tabs since opening. The static
  // outlives this presenter, so the next one can start from it.
  if (_view->World()) _lastWorldId = _view->World()->World;
  return ScenePresenterBase::StartSceneOutLoadAsync();
}

Task<> ScGloomriftReadyPresenter::StartAsync() {
  return BattleDeparture{.World = _view->World(), .Team = _team, .Animation = _goChallenge}.StartAsync();
}

}  // namespace Korvane
