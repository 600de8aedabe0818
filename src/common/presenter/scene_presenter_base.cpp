/*
 * Takes a scene's interface from hidden to open and out again. OnCreated hides it, InitializeAsync
 * readies the main menu, OpenAsync reveals the canvas, and FinishOpenAsync starts the menus,
 * music, entry animation and tutorial. StartSceneOutLoadAsync marks the scene as leaving and plays
 * the exit; FinishSceneInLoadAsync undoes that if the scene stays after all. Work that needs a
 * finished entry passes through AfterSceneIn, which depends on the leaving flag. The back key is
 * polled each frame and ends in a click of the back button.
 */
#include "common/presenter/scene_presenter_base.h"

#include "common/presenter/scopes.h"
#include "common/presenter/taps.h"
#include "common/settings/performance_controller.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "core/state/tutorials.h"
#include "engine/anim/tween_animation.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/scene/scene_manager.h"
#include "master/config_masters.h"
#include "userdata/account/user_data_model.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/option/option_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

void ScenePresenterBase::OnCreated() {
  if (_backButton) _backButton->Host().SetActive(false);
  if (_mainCanvas && _mainCanvas->camera) _mainCanvas->camera->SetEnabled(false);
  GetOrAdd<CanvasGroup>().alpha = 0;  // its layout goes on, but nobody sees it half filled
}

// A scene without a back button of its own borrows the main menu's here. This has to come before
// OnBack, which gives an empty stream while there is no button.
Task<> ScenePresenterBase::InitializeAsync() {
  if (App::MainMenu) {
    App::MainMenu->Scene = _scene();
    // The scene before may have shown it.
    if (!_backButton && (_backButton = App::MainMenu->GetBackButton())) _backButton->Host().SetActive(false);
  }
  // Those of the scene before; this one's hero may greet before it is open.
  return CharacterVoiceManager::Instance().StopAllAsync();
}

Task<> ScenePresenterBase::OpenAsync() {
  LogTrace("OpenAsync");
  if (_mainCanvas && _mainCanvas->camera) _mainCanvas->camera->SetEnabled(true);
  GetOrAdd<CanvasGroup>().alpha = 1;
  for (auto* tween : Host().GetAllInChildren<TweenAnimation>())
    if (tween->autoPlay) tween->Restart();  // as with everything that is shown
  // Applied at each opening, because a battle sets its own render scale and step length, and the
  // next ordinary scene has to put them back.
  auto type = static_cast<PerformanceType>(OptionSaveData::Instance().PerformanceTypeIndex);
  if (_scene() == E_Scene::ScBattle)
    PerformanceController::UpdatePerformanceForBattle(type);
  else
    PerformanceController::UpdatePerformance(type);
  return Task<>::FromResult();
}

Task<> ScenePresenterBase::FinishOpenAsync() {
  LogTrace("FinishOpenAsync");
  GameDataManager::Instance().EnableTouchEffect = true;  // a fight may have hidden touches
  ShowMenus();
  // The key is built from the scene's name, as in "ScLobbyBgmGroupKey". Without an entry no new
  // music is asked for.
  auto music = GlobalConfigMaster::GetString(SceneName() + "BgmGroupKey", "");
  if (enableBgm && !music.empty()) SoundManager::Instance().ProcessBgmGroupKey(music, false);
  // Not awaited: what needs the end of the entry waits for it through AfterSceneIn.
  if (_commonRootView) _commonRootView->EnterAsync(E_UIViewAnimation::EnterScene).Forget();
  AfterSceneIn([this] { OnCameIn(); });
  // These two start their lessons when they see fit.
  if (_scene() != E_Scene::ScLobby && _scene() != E_Scene::ScGacha) co_await ProcessTutorialAsync(false);
}

void ScenePresenterBase::ShowMenus() {
  if (!App::MainMenu) return;
  App::MainMenu->ShowMenu(true, _enableCommonMenu);
  App::MainMenu->ShowHeaderView(EnableHeaderView());
}

// Runs the action at once if the interface is in or there is no root view, else once at the end of
// the entry. If the player leaves during the entry, that end is passed over; should the move fail,
// the end of the replayed entry runs the action. The subscription ends with this presenter.
void ScenePresenterBase::AfterSceneIn(std::function<void()> action) {
  if (!_commonRootView || _commonRootView->HasComeIn())
    action();
  else
    _commonRootView->OnFinishSceneInAnimation()
        .Filter([this](Unit) { return !_isLeaving; })  // a failed move brings the scene in again
        .First()
        .Subscribe(std::move(action))
        .AddTo(*this);
}

Task<> ScenePresenterBase::FinishSceneInLoadAsync() {
  // Without a departure before it, this does nothing. The flag is cleared before the entry is
  // replayed, or AfterSceneIn would filter out its end.
  if (!std::exchange(_isLeaving, false)) co_return;
  if (App::MainMenu) {
    App::MainMenu->Scene = _scene();
    // Only a header that InitializeSceneMenu has filled has a user; otherwise there is nothing to
    // put back.
    if (_shownHeader.User) App::MainMenu->InitializeHeaderMenu(_shownHeader);
  }
  ShowMenus();
  if (_backButton && _wantsBackButton) _backButton->Host().SetActive(true);
  // The entry is replayed only where the exit was played. A scene that passes over its exit
  // animation is still in view.
  if (std::exchange(_isPlayedOutAnimation, false) && _commonRootView)
    _commonRootView->EnterAsync(E_UIViewAnimation::EnterScene).Forget();
}

Task<> ScenePresenterBase::StartSceneOutLoadAsync() {
  // Set before the first wait, so that an entry ending from now on no longer triggers the actions
  // held by AfterSceneIn.
  _isLeaving = true;
  SceneManager::EndStay();
  if (App::Popup) App::Popup->CloseAllPopup();
  if (auto* tutorial = TutorialManager()) tutorial->CleanUp();
  // A second call during the same departure doesn't play the exit again.
  if (_isPlayedOutAnimation || _passSceneOutAnimation) co_return;
  _isPlayedOutAnimation = true;
  if (_commonRootView) co_await _commonRootView->LeaveAsync(E_UIViewAnimation::LeaveScene);
}

SceneHeaderViewModel ScenePresenterBase::InitializeSceneMenu(std::shared_ptr<UserDataModel> userDataModel,
                                                             std::shared_ptr<UserRecoveryModel> recoveryModel,
                                                             size_t headerIndex) {
  // Index 1 needs two entries in the list, and the message then asks for at least 2.
  if (headerIndex >= _headerMenuItems.size()) {
    LogError("헤더 메뉴(_headerMenuItems)를 {}개 이상 설정 하세요.", headerIndex + 1);
    return {};
  }
  if (!App::MainMenu) return {};
  if (!userDataModel) userDataModel = UserDataUseCase().GetModel();
  if (!recoveryModel) recoveryModel = UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir);
  SceneHeaderViewModel model{userDataModel, recoveryModel, _headerMenuItems[headerIndex].ItemTypes};
  App::MainMenu->InitializeHeaderMenu(model);
  // Kept for FinishSceneInLoadAsync, since the next scene may fill the shared header with its own
  // model.
  _shownHeader = model;
  return model;
}

Task<> ScenePresenterBase::ProcessTutorialAsync(bool forceShow) {
  auto script = TutorialManager() ? Tutorials::GetCurrentTutorialScriptName(SceneName()) : "";
  if (script.empty()) co_return;
  // Covers the gap until the lesson begins, when a press could still leave the scene. The lock
  // goes when this coroutine ends; from then on IsBackKeyTaken asks the running tutorial.
  auto backKey = HoldBackKey(*this);
  Completion<> beginning;
  // Taken before the completion moves into the lambda below.
  auto hasBegun = beginning.GetTask();
  auto begin = [this, script, beginning = std::move(beginning)] {
    TutorialManager()->InitializeAsync(script).Forget();
    beginning.Set();
  };
  if (forceShow)
    begin();
  else
    AfterSceneIn(std::move(begin));
  co_await hasBegun;  // the lesson may be over by then
}

Stream<Unit> ScenePresenterBase::OnBack() {
  if (!_backButton) return {};
  // Remembered, so that a failed move shows the button again only in scenes that asked for it.
  _wantsBackButton = true;
  _backButton->Host().SetActive(true);
  // A double tap goes back once, also where the same button leads on from what lies behind.
  return ButtonClickEventHelper::OnClickEvent(*_backButton, E_Se::Back).Map([button = _backButton](Unit) {
    EventSystem::Renew(button->Host());
    return Unit();
  });
}

void ScenePresenterBase::ShowBackButton() {
  OnTap(OnBack(), this, [] { return SceneManager::BackNoRepeatAsync(); });
}

void ScenePresenterBase::OnFrame() {
  if (Input::Pressed(Key::Escape) && !IsBackKeyTaken()) CloseSceneBackKey().Forget();
}

// While something must not be interrupted, or somebody else answers the key.
bool ScenePresenterBase::IsBackKeyTaken() {
  if (InputBlockController::IsBlocking()) return true;
  auto* tutorial = TutorialManager();
  return (tutorial && tutorial->IsRunning()) || Tutorials::IsTutorial(SceneName()) ||
         (App::Popup && App::Popup->IsEnableClose()) || _isDisableBackKey || _isBackKeyLock;
}

Task<> ScenePresenterBase::CloseSceneBackKey() {
  // Going through the button gives the key the same sound and the same subscribers as a tap.
  if (_backButton) _backButton->Click();
  return Task<>::FromResult();
}

}  // namespace Korvane
