/*
 * Builds the menu root, keeps it across scene loads, and shows, hides and animates the header and
 * the common menu below it. InitializeAsync has to finish first; while a view is missing, the
 * calls on it do nothing and the getters give null. Requests for the common menu raise a shared
 * counter, by which a show that is still waiting learns that a later request has overtaken it.
 */
#include "core/main_menu/main_menu_manager.h"

#include "engine/core/log.h"
#include "engine/object/scenes.h"
#include "engine/templates/template.h"

namespace Korvane {

// The root is kept across scene loads, so no change of scene removes it and it must be destroyed
// here.
MainMenuManager::~MainMenuManager() {
  if (_root) _root->Destroy();
}

Task<Object*> MainMenuManager::LoadAsync(std::shared_ptr<IAssetLoader> assetLoader, std::string path,
                                         Ptr<Object> parent) {
  auto original = co_await assetLoader->LoadAsync<Template>(path);
  if (!original) LogError("Prefab not found : {}", path);
  co_return original ? &Instantiate(*original, parent.Get()) : nullptr;
}

Task<> MainMenuManager::InitializeAsync(std::shared_ptr<IAssetLoader> assetLoader) {
  _root = co_await LoadAsync(assetLoader, "Prefabs/UI/MainMenuRoot", nullptr);
  // Without a root there is nothing to hold the views. A missing header or common menu is merely
  // logged by LoadAsync and leaves its pointer null.
  if (!_root) throw std::runtime_error("the main menu can't be made");
  Scenes::KeepAcrossLoads(*_root);
  auto* safeArea = _root->Find("SafeArea");
  // A root without a "SafeArea" child holds the views itself.
  Ptr<Object> parent = safeArea ? safeArea : _root.Get();
  _headerView = co_await LoadAsync(assetLoader, "Prefabs/UI/SceneHeaderView", parent);
  _commonMenuView = co_await LoadAsync(assetLoader, "Prefabs/UI/CommonMenuView", parent);
}

namespace {

// Null both where there is no object and where the object lacks this view, so callers need a
// single check.
template <class View>
View* ViewOf(const Ptr<Object>& object) {
  return object ? object->Get<View>() : nullptr;
}

}  // namespace

void MainMenuManager::InitializeHeaderMenu(SceneHeaderViewModel model) {
  if (auto* header = ViewOf<ISceneHeaderView>(_headerView)) header->Initialize(std::move(model));
}

std::shared_ptr<UserDataModel> MainMenuManager::GetHeaderUserModel() const {
  auto* header = ViewOf<ISceneHeaderView>(_headerView);
  return header ? header->HeaderModel().User : nullptr;
}

std::shared_ptr<UserRecoveryModel> MainMenuManager::GetHeaderRecoveryModel() const {
  auto* header = ViewOf<ISceneHeaderView>(_headerView);
  return header ? header->HeaderModel().Recovery : nullptr;
}

void MainMenuManager::ShowHeaderMenu(bool isShow) {
  auto* header = ViewOf<ISceneHeaderView>(_headerView);
  if (!header) return;
  header->PlayAnimation(isShow);
  if (!isShow) header->Stop();
}

void MainMenuManager::ShowHeaderView(bool isShowHeader) {
  if (_headerView) _headerView->SetActive(isShowHeader);
  // Whole, even if the scene before has hidden it.
  if (auto* header = isShowHeader ? ViewOf<ISceneHeaderView>(_headerView) : nullptr)
    header->PlayAnimation(true);
}

void MainMenuManager::ShowCommonMenu(bool isShow) {
  // Raised for hiding too: a show that still waits in InitializeAsync must not play "Appear" after
  // this "Disappear".
  ++*_menuRequest;
  if (isShow) {
    ShowCommonMenuAsync(_menuRequest, _commonMenuView, Scene).Forget();
  } else if (auto* menu = ViewOf<ICommonMenuView>(_commonMenuView)) {
    menu->PlayAnimation("Disappear");
  }
}

// Static, with all it needs passed in, so that it touches no member of the manager after the wait.
// If it starts at request 4 and a hide makes that 5, then 4 no longer equals 5 and nothing
// appears.
Task<> MainMenuManager::ShowCommonMenuAsync(std::shared_ptr<int> request, Ptr<Object> menu, E_Scene scene) {
  int own = *request;
  if (!ViewOf<ICommonMenuView>(menu)) co_return;
  co_await ViewOf<ICommonMenuView>(menu)->InitializeAsync(scene);
  // The object is checked again because it may have been destroyed during the wait.
  if (own == *request && menu) ViewOf<ICommonMenuView>(menu)->PlayAnimation("Appear");
}

void MainMenuManager::ShowMenu(bool, bool isShowCommonMenu) {
  auto* menu = ViewOf<ICommonMenuView>(_commonMenuView);
  if (!menu) return;
  ++*_menuRequest;
  _commonMenuView->SetActive(isShowCommonMenu);
  // The full set-up runs just where the simple show reports false, and nobody waits for it.
  if (isShowCommonMenu && !menu->PlayCommonSimpleMenu(Scene)) menu->InitializeAsync(Scene).Forget();
}

void MainMenuManager::RestartMenu(bool, bool isShowCommonMenu) {
  ShowMenu(false, isShowCommonMenu);
  if (!isShowCommonMenu) return;
  // Comes after ShowMenu, which has made the menu's object active by now.
  if (auto* menu = ViewOf<ICommonMenuView>(_commonMenuView)) menu->RestartAnimation();
}

Button* MainMenuManager::GetBackButton() const {
  auto* menu = ViewOf<ICommonMenuView>(_commonMenuView);
  return menu ? menu->BackButton() : nullptr;
}

}  // namespace Korvane
