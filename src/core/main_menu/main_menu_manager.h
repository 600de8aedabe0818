#pragma once

#include <memory>
#include <vector>

#include "data/enums/common_enums.h"
#include "engine/ui/button.h"
#include "framework/data/assets/asset_loader.h"

namespace Korvane {

class UserDataModel;
class UserRecoveryModel;

// What a scene's header shows, and the models it shows it from. Everybody who changes the player's money or
// stamina changes these very models.
struct SceneHeaderViewModel {
  std::shared_ptr<UserDataModel> User;
  std::shared_ptr<UserRecoveryModel> Recovery;
  std::vector<E_HeaderItemType> ItemTypes;  // from the first slot on
};

// The bar at the top of a screen.
class ISceneHeaderView {
 public:
  virtual ~ISceneHeaderView() = default;
  virtual void Initialize(SceneHeaderViewModel model) = 0;
  virtual const SceneHeaderViewModel& HeaderModel() const = 0;
  virtual void PlayAnimation(bool isShow) = 0;
  virtual void Stop() = 0;
};

// The bar at its bottom.
class ICommonMenuView {
 public:
  virtual ~ICommonMenuView() = default;
  virtual Button* BackButton() const = 0;
  virtual Task<> InitializeAsync(E_Scene scene) = 0;
  // Just shows it; false for a scene without it.
  virtual bool PlayCommonSimpleMenu(E_Scene scene) = 0;
  virtual void PlayAnimation(std::string triggerName) = 0;
  virtual void RestartAnimation() = 0;
};

// The menus around the scenes. They stay while scenes come and go.
class MainMenuManager {
 public:
  Task<> InitializeAsync(std::shared_ptr<IAssetLoader> assetLoader);
  ~MainMenuManager();

  E_Scene Scene = E_Scene::ScEntry;  // the current one

  void InitializeHeaderMenu(SceneHeaderViewModel model);
  // Null until a scene has set up its header.
  std::shared_ptr<UserDataModel> GetHeaderUserModel() const;
  std::shared_ptr<UserRecoveryModel> GetHeaderRecoveryModel() const;

  void ShowHeaderMenu(bool isShow);
  void ShowHeaderView(bool isShowHeader);
  void ShowCommonMenu(bool isShow);
  // The common menu alone; the header has its own switches.
  void ShowMenu(bool isShowHeader, bool isShowCommonMenu);
  void RestartMenu(bool isShowHeader, bool isShowCommonMenu);
  Button* GetBackButton() const;

 private:
  Task<Object*> LoadAsync(std::shared_ptr<IAssetLoader> assetLoader, std::string path, Ptr<Object> parent);
  static Task<> ShowCommonMenuAsync(std::shared_ptr<int> request, Ptr<Object> menu, E_Scene scene);

  Ptr<Object> _root, _headerView, _commonMenuView;
  std::shared_ptr<int> _menuRequest = std::make_shared<int>(0);  // the last wish counts
};

}  // namespace Korvane
