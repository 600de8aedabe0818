#pragma once

#include "battle/views/character_3d_view.h"
#include "core/effects/object_gesture_event.h"
#include "engine/ui/toggle.h"
#include "scenes/heroes/hero_portrait.h"
#include "ui/animation/ui_animation_event_bridge.h"
#include "ui/utility/ui_raycast.h"

namespace Korvane {

class ScCharacterInfoUIOffView;

// Hides the interface after a while without a touch, and shows it at the next one.
class UIOffTimer final : public Component {
  COMPONENT(UIOffTimer, Component)
 public:
  void Initialize(ScCharacterInfoUIOffView& sceneView);
  // Counts anew while the interface is shown.
  void Proccess(bool bActive);

 protected:
  void OnFrame() override;

 private:
  Ptr<ScCharacterInfoUIOffView> _view;
  ScopedSubscription _uiOffTime;
};

class ScCharacterInfoUIOffView final : public HeroPortraitView {
  COMPONENT(ScCharacterInfoUIOffView, HeroPortraitView)
  SETTINGS((Ptr<Character3DView>, _character), (Ptr<UIRaycast>, _characterRaycast),
           (Ptr<ObjectGestureEvent>, _3dCharacterGestureEvent), (Ptr<Button>, _uiOffButton),
           (Ptr<ObjectGestureEvent>, _uiGesture),  // of the portrait
           (Ptr<Toggle>, _ToggleViewButton),       // on for the model
           (Ptr<UIOffTimer>, _uiOffTimer))
  OPERATIONS(StartChangeAnimation)
 public:
  Task<> InitializeAsync(HeroScreens::HeroPtr characterModel);
  Task<> UpdateCharacterView(HeroScreens::HeroPtr characterModel);
  void SetUI(bool bVisible);
  void StartChangeAnimation(bool bNext) { _uiOffAnimator->SetBool(bNext ? "PageNext" : "PagePrev", true); }
};

// A hero's portrait or model, with as little interface as possible.
class ScCharacterInfoUIOffPresenter final : public ScenePresenter<E_Scene::ScCharacterInfoUIOff> {
  COMPONENT(ScCharacterInfoUIOffPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScCharacterInfoUIOffView>, _view), (Ptr<UIAnimationEventBridge>, _eventBridge))
 public:
  // With the hero's group.
  Task<> InitializeAsync(int heroId) override;
};

}  // namespace Korvane
