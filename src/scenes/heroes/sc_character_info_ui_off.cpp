/*
 * Shows a hero's portrait or model and hides the interface after a pause. SetUI of the view is the
 * one switch: it sets the animator and passes the same state to the timer, which starts a new
 * count or stops. When the count runs out the timer calls SetUI(false), and the start of a touch
 * calls SetUI(true), which begins the count again.
 */
#include "scenes/heroes/sc_character_info_ui_off.h"

#include "engine/input/input.h"

namespace Korvane {

REGISTER_COMPONENT(UIOffTimer);
REGISTER_COMPONENT(ScCharacterInfoUIOffView);
REGISTER_SCENE(ScCharacterInfoUIOffPresenter);

// ── The timer ──

void UIOffTimer::Initialize(ScCharacterInfoUIOffView& sceneView) { _view = &sceneView; }

void UIOffTimer::Proccess(bool bActive) {
  constexpr float usualSeconds = 5;
  // The running count is dropped first, so that an older one can't hide the interface in the
  // middle of a new one.
  _uiOffTime.Dispose();
  if (!bActive) return;
  // A configured 0 counts as no setting and gives the usual 5 seconds.
  float seconds = GlobalConfigMaster::GetFloat("UIIconDisappearTime", 0);
  _uiOffTime =
      Timer(seconds == 0 ? usualSeconds : seconds).Subscribe([this] { _view->SetUI(false); }).AddTo(*this);
}

void UIOffTimer::OnFrame() {
  auto& touches = Input::Touches();
  // _view is null until Initialize, and frames may pass before that. Only the moment a touch
  // begins counts, so a finger that rests on the screen doesn't restart the count on each frame.
  if (_view && !touches.empty() && touches.front().phase == Touch::Phase::Began) _view->SetUI(true);
}

// ── The view ──

Task<> ScCharacterInfoUIOffView::InitializeAsync(HeroScreens::HeroPtr characterModel) {
  co_await UpdateCharacterView(characterModel);
  // The timer needs its view before SetUI(true), which starts the count whose end calls back into
  // that view.
  _uiOffTimer->Initialize(*this);
  SetUI(true);
  OnTap(_uiOffButton, this, [this] { SetUI(false); });
  // While zoomed, the model can't be dragged.
  _3dCharacterGestureEvent->OnZoomMode()
      .Subscribe([this](bool isZoomed) { _character->IsDraggable = !isZoomed; })
      .AddTo(*this);
  // Only switching to the model starts its idle motion; switching away is filtered out.
  _ToggleViewButton->Changes()
      .Filter([](bool isOn) { return isOn; })
      .Subscribe([this] { _character->LobbyIdle(); })
      .AddTo(*this);
}

Task<> ScCharacterInfoUIOffView::UpdateCharacterView(HeroScreens::HeroPtr characterModel) {
  characterModel->DataCharacter->ForceRemoveWeapon();
  co_await _character->InitializeAsync(characterModel->DataCharacter, _characterRaycast);
  co_await ShowPortraitAsync(characterModel, E_Scene::ScCharacterInfoUIOff);
  _uiGesture->SetEnabled(true);
  EndChangeAnimation();
}

void ScCharacterInfoUIOffView::SetUI(bool bVisible) {
  _uiOffAnimator->SetBool("UIOff", !bVisible);
  _uiOffTimer->Proccess(bVisible);
}

// ── The scene ──

Task<> ScCharacterInfoUIOffPresenter::InitializeAsync(int heroId) {
  co_await _view->InitializeAsync(UserCharacterUseCase().GetModelWithGroupKey(heroId));
  // The event bridge is optional; without one, page events aren't followed. Each such event loads
  // the same hero again, since this scene keeps to the group it was opened with.
  if (_eventBridge)
    OnTap(_eventBridge->OnEvent().Filter([](auto& event) { return event == HeroPortraitView::PageTurned; }),
          this, [this, heroId] {
            return _view->UpdateCharacterView(UserCharacterUseCase().GetModelWithGroupKey(heroId));
          });
  OnTap(OnBack(), this, [heroId] {
    SceneManager::DiscardCurrentScene();
    SceneMove::ToCharacterInfo(heroId);
  });
}

}  // namespace Korvane
