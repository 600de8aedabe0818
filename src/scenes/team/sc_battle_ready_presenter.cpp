#include "scenes/team/sc_battle_ready_presenter.h"

#include "api/durirude/durirude_use_cases.h"
#include "api/team/team_endpoints.h"
#include "battle/popups/popup_battle_result_world_clear_mission.h"
#include "core/app.h"
#include "core/sound/character_voice_manager.h"
#include "framework/presentation/input/input_block_controller.h"
#include "scenes/battle/battle_departure.h"

namespace Korvane {

REGISTER_COMPONENT(ScBattleReadyPresenter);

Task<> ScBattleReadyPresenter::InitializeAsync(E_Scene sceneType, Row<WorldMaster> world, HeroPtr,
                                               E_EquipSlot) {
  auto block = InputBlockController::BlockWithUsing();
  _user = InitializeSceneMenu().User;
  _sceneType = sceneType;
  _sceneMaster = world;
  _model.emplace(*world);
  co_await _view_->InitializeAsync(_model->CurrentTeam(), sceneType, world, UserCharacterUseCase().GetAll());
  ListenToView();
}

void ScBattleReadyPresenter::ListenToView() {
  auto& view = *_view_;
  auto on = [this](const Stream<Unit>& clicks, auto action) { clicks.Subscribe(action).AddTo(*this); };
  on(OnBack(), [this] { BackAsync().Forget(); });
  on(view._btn_TeamEdit->OnClickEvent(), [this] { _view_->PressTeamEdit(); });
  on(view._btn_TeamAuto->OnClickEvent(), [this] { AutoTeam(); });
  on(view._btn_Start->OnClickEvent(), [this] { StartAsync().Forget(); });
  on(view._btn_PresetSave->OnClickEvent(), [this] { SavePresetAsync().Forget(); });
  on(view._btn_Detail->OnClickEvent(), [this] {
    if (_currentSelect) SceneMove::ToCharacter(_currentSelect->Uid, false);
  });
  on(view._btn_Swap->OnClickEvent(), [this] {
    _model->SwapCharacter();
    StoreTeamAsync().Forget();
  });
  for (bool isMain : {true, false}) {
    auto& card = isMain ? view._mainCardView : view._subCardView;
    card->OnClickCharacter()
        .Subscribe([this, isMain] {
          if (_currentSelect) _view_->CharacterSelect(isMain, _currentSelect);
        })
        .AddTo(*this);
  }
  view._characterListView->OnClickCharacter()
      .Subscribe([this](auto& hero) { SelectHero(hero); })
      .AddTo(*this);
}

void ScBattleReadyPresenter::SelectHero(HeroPtr hero) {
  _currentSelect = hero;
  _view_->_characterListView->MarkSelected(hero ? hero->Uid : 0);
  if (hero) _view_->CharacterSelected(hero);
}

// ── Changes ──

Task<> ScBattleReadyPresenter::StoreTeamAsync() {
  _isChangeTeam = true;
  UserTeamUseCase().Update(_model->CurrentTeam());
  return _view_->InitializeAsync(_model->CurrentTeam(), _sceneType, _sceneMaster,
                                 UserCharacterUseCase().GetAll());
}

void ScBattleReadyPresenter::AutoTeam() {
  auto [main, sub] = BattleReadyCharacterListView::SortAutoCharacter(UserCharacterUseCase().GetAll());
  if (!main || !sub) return;
  _model->ChangeCharacter(main, true);
  _model->ChangeCharacter(sub, false);
  StoreTeamAsync().Forget();
}

Task<> ScBattleReadyPresenter::SavePresetAsync() {
  auto main = _view_->MainChoice(), sub = _view_->SubChoice();
  auto isNew = [](const HeroPtr& choice, const HeroPtr& member) {
    return choice && (!member || member->Uid != choice->Uid);
  };
  bool isNewMain = isNew(main, _model->Main()), isNewSub = isNew(sub, _model->Sub());
  if (main && sub && !isNewMain && !isNewSub) {
    App::Popup->ShowToastMessage("TOASTMSG_PARTY_ALREADY_ORGANIZED");
    co_return;
  }
  auto block = InputBlockController::BlockWithUsing();
  if (isNewMain) _model->ChangeCharacter(main, true);
  if (isNewSub) _model->ChangeCharacter(sub, false);
  co_await StoreTeamAsync();
  co_await ClosePanelAsync();
  if (auto joined = isNewSub ? sub : isNewMain ? main : nullptr)
    CharacterVoiceManager::Instance()
        .PlaySingleAsync("JoinTeam_Revenant", joined->DataCharacter->Master->Name)
        .Forget();
}

Task<> ScBattleReadyPresenter::ClosePanelAsync() {
  auto closed = _newViewEventBridge->OnEvent().Filter([](auto& event) { return event == "PresetClose"; });
  _view_->PressTeamEdit();
  co_await closed.Next();
  SelectHero(nullptr);
}

// ── Ways out ──

Task<> ScBattleReadyPresenter::BackAsync() {
  if (_view_->IsTeamEdit()) {
    auto block = InputBlockController::BlockWithUsing();
    co_await ClosePanelAsync();
    _view_->ResetTeamSet(_model->CurrentTeam());
    co_return;
  }
  if (_sceneType == E_Scene::ScTowerSelect) Api::Durirude::Info::UseCase::ConnectAsync().Forget();
  if (!co_await SendTeamAsync()) co_return;
  // From a battle's result the player comes here and goes back to it.
  auto* result = dynamic_cast<PopupBattleResultWorldClearMission*>(SceneManager::PopupResult());
  if (SceneManager::IsBattleResult() && result)
    co_await result->ReShowAsync();
  else
    co_await SceneManager::BackNoRepeatAsync();
}

Task<> ScBattleReadyPresenter::StartAsync() {
  auto choice = co_await BattleDeparture::AskAsync(_sceneMaster, _model->Main(), _model->Sub(), _user);
  if (choice == BattleDeparture::Choice::Stay) co_return;
  if (!co_await SendTeamAsync()) co_return;
  co_await BattleDeparture::GoAsync(_sceneMaster, choice, _goChallenge,
                                    {"ScGloomriftReadyPresenter", "ScBattleReadyPresenter"});
}

Task<> ScBattleReadyPresenter::StartSceneOutLoadAsync() {
  co_await ScenePresenterBase::StartSceneOutLoadAsync();
  co_await SendTeamAsync();
}

Task<bool> ScBattleReadyPresenter::SendTeamAsync() {
  if (!_isChangeTeam || !_model->IsComplete()) co_return true;
  auto& team = _model->CurrentTeam();
  Api::Team::Edit::Request request{.TeamIdx = team.Id, .Members = team.MemberUids()};
  _isChangeTeam = !co_await request.ConnectAsync();
  co_return !_isChangeTeam;
}

}  // namespace Korvane
