#pragma once

#include "core/main_menu/main_menu_manager.h"
#include "engine/anim/animator.h"
#include "framework/data/util/date_time.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// A button of the common menu, which leads to one scene. It may be locked until the player has come far
// enough.
class CommonMenuButtonViewItem : public Component {
  COMPONENT(CommonMenuButtonViewItem, Component)
  SETTINGS((E_Scene, _scene), (std::vector<E_Scene>, _activeScenes),  // those that belong to it too
           (Ptr<Button>, _deactiveBtn), (Ptr<Button>, _activeBtn),  // the second while it is the current one
           (Ptr<UITypeSetting>, _activeUIType),                     // another one's, its own, locked
           (Ptr<Animator>, _animator), (int, _animatorCtrl))        // its number in the menu's animator
 public:
  E_Scene MoveScene() const { return _scene; }
  bool IsLocked() const { return _isLocked; }
  void Initialize(E_Scene currentScene);
  void UpdateLock();
  Stream<Unit> OnClick() const;
  // Of its face as the current one.
  Stream<Unit> OnClickActive() const;

 private:
  bool _isCurrent = false;
  bool _isLocked = false;
};

// The bar at the bottom of the main screens.
class CommonMenuView : public Component, public ICommonMenuView {
  COMPONENT(CommonMenuView, Component)
  SETTINGS((std::vector<Ptr<CommonMenuButtonViewItem>>, _buttons), (Ptr<Animator>, _animator),
           (Ptr<Object>, _shopNewMarker), (Ptr<Object>, _summonNewMarker), (Ptr<Object>, _revenantNewMarker),
           (Ptr<Object>, _inventoryNewMarker), (Ptr<Object>, _battleContentsNewMarker),
           (Ptr<Button>, _backButton), (std::vector<E_Scene>, _ignoreScenes))
 public:
  Button* BackButton() const override { return _backButton.Get(); }
  Task<> InitializeAsync(E_Scene scene) override;
  void ShowNewMaker();
  bool PlayCommonSimpleMenu(E_Scene scene) override;
  void PlayAnimation(std::string triggerName) override;
  // Both end when the bar's animator has played that state.
  Task<> PlayAnimation(std::string triggerName, std::string stateName);
  Task<> WaitAnimation(std::string stateName, int layerIndex);
  void RestartAnimation() override;

 protected:
  void OnFrame() override;

 private:
  bool Ignores(E_Scene scene) const { return std::ranges::find(_ignoreScenes, scene) != _ignoreScenes.end(); }
  void MoveTo(E_Scene scene);

  Subscriptions _clicks;
  int _seenReplies = 0;
  std::optional<DateTime> _nextFreeSummon;
};

}  // namespace Korvane
