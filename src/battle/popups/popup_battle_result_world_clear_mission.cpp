#include "battle/popups/popup_battle_result_world_clear_mission.h"

#include "battle/driver/battle_manager.h"
#include "battle/driver/scene_param.h"
#include "battle/popups/next_run.h"
#include "common/navigation/scene_move.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/sound/sound_manager.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/scene/scene_manager.h"
#include "framework/upward.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/heroes/user_character_model.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(PopupBattleResultWorldClearMission);

// ── With the battle ──

Task<> PopupBattleResultWorldClearMission::ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill,
                                                     Reward reward, bool isPractice, bool, bool isTutorial) {
  _handlers = std::make_unique<Subscriptions>();
  ButtonClickEventHelper::OnClickEvent(*_lvUpButton, E_Se::Touch)
      .Subscribe([this] {
        auto hero = FrontHero();
        if (!hero) return;
        _handlers->Close();
        _currentCharacterUid = hero->Uid;
        SceneMoveToCharacter.Publish(hero->Uid);
      })
      .AddTo(*_handlers);
  auto shown = Super::ShowAsync(isClear, playBattleTimeSec, enemyKill, std::move(reward), isPractice, false,
                                isTutorial);
  SetCharacterCardView();
  if (!isClear) Tutorial_Start();
  return shown;
}

Task<> PopupBattleResultWorldClearMission::SetAnimationAsync(bool isClear) {
  if (auto battle = BattleManager::Instance())
    if (auto& missions = battle->SceneParam()->DataWorldClearMission)
      _worldClearMissions = missions->Missions;
  ShowStars(_worldClearMissions, {_starObjects, _missionDescTexts, _missionTypeSettings});
  return Super::SetAnimationAsync(isClear);
}

void PopupBattleResultWorldClearMission::SetSpineAnimationAndDialog(bool isLeft, bool isInitialSet) {
  if (BattleManager::Instance()) return Super::SetSpineAnimationAndDialog(isLeft, isInitialSet);
  auto hero = !_model ? nullptr : isLeft ? _model->Main() : _model->Sub();
  if (_isClearGame && hero) SpeakLine(*hero->DataCharacter->Master, isLeft, isInitialSet);
}

// ── The team ──

void PopupBattleResultWorldClearMission::SetCharacterCardView() {
  _model = UserTeamUseCase().GetModel(NextRun::TypeOf(*_dataWorld->Master));
  for (size_t i = 0; i < _characterCardViews.size(); ++i) {
    auto hero = !_model ? nullptr : i == 0 ? _model->Main() : _model->Sub();
    _characterCardViews[i]->Host().SetActive(hero != nullptr);
    if (hero) _characterCardViews[i]->Initialize(hero);
  }
  if (_model) _teamBattlePower->text = std::to_string(_model->GetTotalBattlePower());
  SetCharacterCardSelect();
}

void PopupBattleResultWorldClearMission::SetCharacterCardSelect() {
  for (size_t i = 0; i < _characterCardViews.size(); ++i)
    _characterCardViews[i]->SetSelect_PopupResult((i == 0) == _isLeftUp);
}

std::shared_ptr<UserCharacterModel> PopupBattleResultWorldClearMission::FrontHero() const {
  if (!_model) return nullptr;
  return _isLeftUp ? _model->Main() : _model->Sub();
}

void PopupBattleResultWorldClearMission::ChangeBackground(bool isLeftUp) {
  if (isLeftUp == _isLeftUp) return;
  PlaySoundEffect("SE_UI_Result_CharacterTouch");
  _isLeftUp = isLeftUp;
  _animator->SetTrigger(isLeftUp ? "Left" : "Right");
  SetCharacterCardSelect();
}

// ── Without the battle ──

Task<> PopupBattleResultWorldClearMission::ReShowAsync() {
  _handlers = std::make_unique<Subscriptions>();
  auto bind = [this](Stream<Unit> clicks, auto action) {
    clicks.Subscribe([this, action] { (this->*action)().Forget(); }).AddTo(*_handlers);
  };
  using Page = PopupBattleResultWorldClearMission;
  bind(OnClickRestart(), &Page::RestartAsync);
  bind(OnClickNext(), &Page::NextAsync);
  if (_closeButton) bind(ButtonClickEventHelper::OnClickEvent(*_closeButton, E_Se::Touch), &Page::CloseAsync);
  Host().SetActive(true);
  SoundManager::Instance().StopSe();
  SetDisableBackKey(true);
  SetCharacterCardView();
  if (_isClearGame) {
    co_await ShowPortraitsAsync(_model);
    SetSpineAnimationAndDialog(_isLeftUp, true);
  }
  bind(ButtonClickEventHelper::OnClickEvent(*_lvUpButton, E_Se::Touch), &Page::LevelUpAsync);
  OnClickTeamEdit().Subscribe([this] { EditTeam(); }).AddTo(*_handlers);
}

Task<> PopupBattleResultWorldClearMission::RunAsync(Row<WorldMaster> world) {
  auto answer = co_await NextRun::AskAsync(world, [this] { UpdateRestartInfo(); });
  if (answer == NextRun::Answer::No) co_return;
  _handlers->Close();
  isBlockClose = false;  // it goes with the coming move
  auto stamina = App::MainMenu ? App::MainMenu->GetHeaderRecoveryModel() : nullptr;
  StartBattleAsync(_returnScene, world->World, NextRun::TypeOf(*world), stamina,
                   answer == NextRun::Answer::Practice)
      .Forget();
}

Task<> PopupBattleResultWorldClearMission::RestartAsync() { return RunAsync(_dataWorld->Master); }

Task<> PopupBattleResultWorldClearMission::NextAsync() {
  if (IsNextButtonDisabled()) {
    App::Popup->ShowToastMessage("UI_NEXT_STAGE_BUTTON_ON_NOTICE");
    co_return;
  }
  auto world = _dataWorld->Master;
  auto next = NextRun::NextLevel(*world);
  if (!next && GameDataManager::Instance().FirstClearWorldId == world->World) {
    if (_dataWorld->WorldType == E_WorldType::Gloomrift) co_await OpenNextFloorAsync(world);
    co_return;
  }
  if (!next) next = NextRun::NextGroup(*world);
  if (!next) co_return;
  NextRun::Remember(*next, *world);
  co_await RunAsync(next);
}

// The first clear of a floor's last world opens the floor above.
Task<> PopupBattleResultWorldClearMission::OpenNextFloorAsync(Row<WorldMaster> world) {
  auto block = InputBlockController::BlockWithUsing();
  co_await App::Popup->ShowToastMessageAsync("UI_ALRAM_OPEN_GLOOMRIFT_FLOOR");
  ResultTask().Forget();
  _handlers->Close();
  if (auto next = NextRun::NextGroup(*world))
    UserGameSaveData::Instance().gloomriftSelectWorldId = next->World;
  EndBattleAsync(_returnScene, 0).Forget();
}

Task<> PopupBattleResultWorldClearMission::CloseAsync() {
  _handlers->Close();
  co_await SceneMove::ToGloomriftMain_Async(_dataWorld->WorldId);
  SceneManager::BattleExit();
}

Task<> PopupBattleResultWorldClearMission::LevelUpAsync() {
  auto hero = FrontHero();
  if (!hero) co_return;
  _handlers->Close();
  int64_t uid = hero->Uid;
  bool isSame = std::exchange(_currentCharacterUid, uid) == uid;
  if (!App::MainMenu || App::MainMenu->Scene != E_Scene::ScCharacter) {
    SceneMove::ToCharacter(uid, true);
    co_return;
  }
  auto* screen = dynamic_cast<OpenedWith<int64_t>*>(SceneManager::CurrentScene());
  if (!isSame && screen) co_await screen->InitializeAsync(uid);
  if (Alive()) Host().SetActive(false);
}

void PopupBattleResultWorldClearMission::EditTeam() {
  constexpr int firstWorld = 10011;
  _handlers->Close();
  if (App::MainMenu && App::MainMenu->Scene == E_Scene::ScBattleReady)
    Host().SetActive(false);
  else
    SceneMove::ToBattleReady(E_Scene::ScGloomriftReady, WorldMaster::Get(firstWorld), nullptr,
                             E_EquipSlot::Invalid, true);
}

}  // namespace Korvane
