/*
 * Lets the player arrange the two heroes of a mode's team, saves them and leads into battle or
 * back. Choices made in the edit panel live in the view until SavePresetAsync takes them into
 * _model. StoreTeamAsync then writes the model to the local data, redraws the view and sends a
 * complete team to the server. _sentTeam holds the team to fall back on, and _isChangeTeam tells
 * that the model has moved away from it. SettleTeamAsync brings both sides together again, by
 * sending or by going back.
 */
#include "scenes/team/sc_battle_ready_presenter.h"

#include "api/durirude/durirude_use_cases.h"
#include "api/team/team_endpoints.h"
#include "core/sound/character_voice_manager.h"
#include "scenes/battle/battle_start_use_case.h"
#include "scenes/ready/battle_departure.h"

namespace Korvane {

REGISTER_SCENE(ScBattleReadyPresenter);

Task<> ScBattleReadyPresenter::InitializeAsync(E_Scene sceneType, Row<WorldMaster> world, HeroPtr,
                                               E_EquipSlot) {
  auto block = HoldInput();
  InitializeSceneMenu();
  _sceneType = sceneType;
  _sceneMaster = world;
  _model.emplace(*world);
  // Until a request succeeds, the team found on entering is the one to return to.
  _sentTeam = _model->CurrentTeam();
  co_await _view_->InitializeAsync(_model->CurrentTeam(), sceneType, world, UserCharacterUseCase().GetAll());
  // Comes after the view is ready, so no tap can reach it half filled.
  ListenToView();
}

void ScBattleReadyPresenter::ListenToView() {
  auto& view = *_view_;
  OnTap(OnBack(), this, &ScBattleReadyPresenter::BackAsync);
  OnTap(view._btn_TeamEdit, this, &ScBattleReadyPresenter::EditAsync);
  OnTap(view._btn_TeamAuto, this, &ScBattleReadyPresenter::AutoTeam);
  OnTap(view._btn_Start, this, &ScBattleReadyPresenter::StartAsync);
  OnTap(view._btn_PresetSave, this, &ScBattleReadyPresenter::SavePresetAsync);
  OnTap(view._btn_Detail, this, [this] {
    if (_currentSelect) SceneMove::ToCharacter(_currentSelect->Uid, false);
  });
  OnTap(view._btn_Swap, this, [this] {
    if (_view_->IsTeamEdit()) {  // only the choice, which still has to be saved
      UserTeamModel swapped;
      swapped.Members = {_view_->SubChoice(), _view_->MainChoice()};
      _view_->ResetTeamSet(swapped);
      return Task<>::FromResult();
    }
    // Outside the panel there is nothing to confirm, so the swap is stored at once.
    _model->SwapCharacter();
    return StoreTeamAsync();
  });
  for (bool isMain : {true, false}) {
    OnTap(isMain ? view._mainCardView : view._subCardView, this, [this, isMain] {
      if (_currentSelect) _view_->CharacterSelect(isMain, _currentSelect);
    });
  }
  OnTap(view._characterListView->OnClickCharacter(), this, &ScBattleReadyPresenter::SelectHero);
}

// The panel's animator counts two triggers in one frame as one, so nothing may close it before it has heard.
Task<> ScBattleReadyPresenter::EditAsync() {
  auto block = HoldInput();
  _view_->PressTeamEdit();
  co_await NextFrame();
  co_await EndOfFrame();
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
  co_await _view_->InitializeAsync(_model->CurrentTeam(), _sceneType, _sceneMaster,
                                   UserCharacterUseCase().GetAll());
  if (_model->IsComplete()) co_await SettleTeamAsync();  // the game may end before he leaves
}

Task<> ScBattleReadyPresenter::AutoTeam() {
  auto team = UserTeamUseCase().Strongest();
  // With fewer than two heroes to offer, the present team stays.
  if (!team.Sub()) co_return;
  // Two steps are enough even if the same heroes only trade places: A and B become B and nobody,
  // then B and A.
  _model->ChangeCharacter(team.Main(), true);
  _model->ChangeCharacter(team.Sub(), false);
  co_await StoreTeamAsync();
}

Task<> ScBattleReadyPresenter::SavePresetAsync() {
  // Copied out first, because StoreTeamAsync fills the view anew.
  auto main = _view_->MainChoice(), sub = _view_->SubChoice();
  auto isNew = [](const HeroPtr& choice, const HeroPtr& member) {
    return choice && (!member || member->Uid != choice->Uid);
  };
  // An empty place would be filled with its old hero again, unless he has gone to the other one.
  auto comesBack = [](const HeroPtr& choice, const HeroPtr& member, const HeroPtr& other) {
    return !choice && member && (!other || other->Uid != member->Uid);
  };
  bool isNewMain = isNew(main, _model->Main()), isNewSub = isNew(sub, _model->Sub());
  // With A and B in the team, an empty main place and B as sub is turned down, but an empty main
  // place and A as sub is a move and goes through.
  if (comesBack(main, _model->Main(), sub) || comesBack(sub, _model->Sub(), main))
    co_return Ui::Toast("TOASTMSG_COMMON_HAVE_NO_CHARACTER");
  if (!isNewMain && !isNewSub)
    co_return Ui::Toast(main && sub ? "TOASTMSG_PARTY_ALREADY_ORGANIZED"
                                    : "TOASTMSG_COMMON_HAVE_NO_CHARACTER");
  auto block = HoldInput();
  if (isNewMain) _model->ChangeCharacter(main, true);
  if (isNewSub) _model->ChangeCharacter(sub, false);
  co_await StoreTeamAsync();
  co_await ClosePanelAsync();
  // At least one of the two is new here, and a new choice is never null, so there is always a hero
  // to speak.
  auto joined = isNewSub ? sub : main;
  if (std::ranges::count(_model->CurrentTeam().MemberUids(), joined->Uid) > 0)  // the server may refuse him
    CharacterVoiceManager::Instance()
        .PlaySingleAsync("JoinTeam_Revenant", joined->DataCharacter->Master->Name)
        .Forget();
}

// The same press opens and closes the panel, so this may only be called while it is open. It
// returns after the closing animation has reported, and drops the selection.
Task<> ScBattleReadyPresenter::ClosePanelAsync() {
  auto closed = _newViewEventBridge->OnEvent().Filter([](auto& event) { return event == "PresetClose"; });
  _view_->PressTeamEdit();
  co_await closed.Next();
  SelectHero(nullptr);
}

// ── Ways out ──

Task<> ScBattleReadyPresenter::BackAsync() {
  if (_view_->IsTeamEdit()) {
    auto block = HoldInput();
    co_await ClosePanelAsync();
    // Throws away the unsaved choice; the model was not touched by it.
    _view_->ResetTeamSet(_model->CurrentTeam());
    co_return;
  }
  // Runs alongside, and leaving doesn't wait for it.
  if (_sceneType == E_Scene::ScTowerSelect) Api::Durirude::Info::UseCase::ConnectAsync().Forget();
  // SettleTeamAsync answers false when a complete team could not be saved. The player then stays
  // and sees the team he had before.
  if (co_await SceneManager::Stay().Wait(SettleTeamAsync())) co_await BattleStartUseCase::BackToResultAsync();
}

Task<> ScBattleReadyPresenter::StartAsync() {
  return BattleDeparture{.World = _sceneMaster,
                         .Team = std::make_shared<UserTeamModel>(_model->CurrentTeam()),
                         .Animation = _goChallenge,
                         .BeforeLeaving = [this] { return SendTeamAsync(); }}
      .StartAsync();
}

Task<> ScBattleReadyPresenter::StartSceneOutLoadAsync() {
  co_await ScenePresenterBase::StartSceneOutLoadAsync();
  // Covers the ways out that don't pass through BackAsync. If the team is settled already, nothing
  // is sent.
  co_await SettleTeamAsync();
}

Task<> ScBattleReadyPresenter::SendTeamAsync() {
  // Nothing to send, a request already under way, or a team the server isn't to get yet.
  if (!_isChangeTeam || _isSendingTeam || !_model->IsComplete()) co_return;
  auto sending = HoldFlag(_isSendingTeam);
  auto& team = _model->CurrentTeam();
  co_await Api::Team::Edit::Request{.TeamIdx = team.Id, .Members = team.MemberUids()}.ConnectAsync();
  _sentTeam = team;
  // Reached only after success. A failed request leaves the flag set and _sentTeam as it was,
  // which is what the rollback needs.
  _isChangeTeam = false;
}

Task<bool> ScBattleReadyPresenter::SettleTeamAsync() {
  if (!_model) co_return true;  // a developers' starter has opened it, without a team
  // Noted now, because the model is replaced before the last line asks for it.
  bool isWhole = _model->IsComplete();
  try {
    co_await SendTeamAsync();
    // Goes on to the rollback only for an incomplete team with changes. A complete one gets there
    // through the exception.
    if (isWhole || !_isChangeTeam) co_return true;
  } catch (const std::exception&) {
    ReportError(std::current_exception(), "saving the team");
  }
  // The rollback stands after the handler because C++ allows no co_await inside one.
  _isChangeTeam = false;
  // Has to come before the model is made anew, since its constructor reads the stored team.
  UserTeamUseCase().Update(_sentTeam);
  _model.emplace(*_sceneMaster);
  // Also where the player leaves: from a battle's result he comes back to this same screen.
  co_await _view_->InitializeAsync(_sentTeam, _sceneType, _sceneMaster, UserCharacterUseCase().GetAll());
  // Giving up an incomplete team doesn't hold the player back; a failed save does.
  co_return !isWhole;
}

}  // namespace Korvane
