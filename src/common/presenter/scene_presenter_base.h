#pragma once

#include "common/presenter/common_ui_root_view.h"
#include "core/main_menu/main_menu_manager.h"
#include "engine/ui/canvas.h"
#include "framework/presentation/scene/scene_base.h"

namespace Korvane {

struct HeaderMenuList {
  FIELDS((std::vector<E_HeaderItemType>, ItemTypes))
};

// Plays the tutorial dialogue of a scene.
class ITutorialManager {
 public:
  virtual ~ITutorialManager() = default;
  virtual Task<> InitializeAsync(std::string script) = 0;
  virtual bool IsRunning() const = 0;
  virtual void CleanUp() = 0;
};

// Base of all scene presenters: the back key and button, the menus around the scene, its music, its tutorial,
// and how its interface comes and goes. Presenters derive it through ScenePresenter.
class ScenePresenterBase : public SceneBase {
  COMPONENT_BASE(ScenePresenterBase, SceneBase)
  SETTINGS((Ptr<Canvas>, _mainCanvas), (bool, _dontAddStack), (bool, enableBgm, true),
           (std::vector<HeaderMenuList>, _headerMenuItems),  // one for each look of the header
           (bool, _enableCommonMenu, true), (Ptr<CommonUIRootView>, _commonRootView),
           (Ptr<Button>, _backButton), (Ptr<Component>, _tutorialManager), (bool, _passSceneOutAnimation))
 public:
  E_Scene Scene() const { return _scene(); }
  bool DontAddStack() const override { return _dontAddStack || SceneBase::DontAddStack(); }

  Task<> InitializeAsync() override;
  Task<> StartSceneOutLoadAsync() override;
  Task<> OpenAsync() override;
  Task<> FinishOpenAsync() override;
  // After a move that has failed, the scene comes back as it was.
  Task<> FinishSceneInLoadAsync() override;
  // The player is on his way to another scene, which has closed all popups: no more should be opened.
  bool IsLeaving() const { return _isLeaving; }

  // Clicks of the back button, which is hidden until somebody asks. The back key clicks it too.
  Stream<Unit> OnBack();
  // The usual back button: to the scene before.
  void ShowBackButton();
  Button* BackButton() const { return _backButton.Get(); }
  // What the back key does in this scene.
  virtual Task<> CloseSceneBackKey();

  bool EnableCommonMenu() const { return _enableCommonMenu; }
  bool EnableHeaderView() const { return !_headerMenuItems.empty(); }
  bool DisableBackKey() const { return _isDisableBackKey; }
  void SetDisableBackKey(bool disable) { _isDisableBackKey = disable; }
  bool BackKeyLock() const { return _isBackKeyLock; }
  void SetBackKeyLock(bool lock) { _isBackKeyLock = lock; }
  ITutorialManager* TutorialManager() const {
    return dynamic_cast<ITutorialManager*>(_tutorialManager.Get());
  }

  // Fills the header with these models, or with the account's, in one of the scene's looks.
  virtual SceneHeaderViewModel InitializeSceneMenu(std::shared_ptr<UserDataModel> userDataModel = nullptr,
                                                   std::shared_ptr<UserRecoveryModel> recoveryModel = nullptr,
                                                   size_t headerIndex = 0);
  // Starts the tutorial that the player has reached in this scene, as soon as the scene has come in.
  Task<> ProcessTutorialAsync(bool forceShow);

 protected:
  virtual E_Scene _scene() const = 0;
  // Once, when the scene is open and its interface has come in.
  virtual void OnCameIn() {}
  void OnCreated() override;
  void OnFrame() override;

 private:
  std::string SceneName() const { return EnumName(_scene()); }
  bool IsBackKeyTaken();
  void ShowMenus();
  void AfterSceneIn(std::function<void()> action);

  SceneHeaderViewModel _shownHeader;
  bool _isLeaving = false;
  bool _wantsBackButton = false;
  bool _isPlayedOutAnimation = false;
  bool _isDisableBackKey = false;
  bool _isBackKeyLock = false;
};

}  // namespace Korvane
