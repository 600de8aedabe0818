/*
 * Sorts a flat list of products into menus and sub-tabs and shows one list view for the chosen
 * sub-tab. Menu taps, shortcuts and changed offers all end in SetMenu, which regroups the products
 * into _subTabs, rebuilds the sub-tab toggles and lets ShowSubTab pick the list view. Initialize
 * has to come first, as it fills the products and the user that the other steps read.
 * _currentListView is null while no layout fits.
 */
#include "scenes/shop/sc_shop_view.h"

#include "core/badges/game_red_dot_manager.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(ScShopView);

namespace {

// The map orders the sub-tabs by Sequence and never makes an empty one, which is why front() is
// used on them elsewhere. Sequences 20, 10, 20 give two sub-tabs: one product, then two.
std::vector<ShopModels> SubTabsOf(ShopMenuType menu, const ShopModels& shopModels) {
  std::map<int, ShopModels> bySequence;
  for (auto& model : shopModels)
    if (model->TabMenuType == menu) bySequence[model->Sequence].push_back(model);
  std::vector<ShopModels> subTabs;
  for (auto& [sequence, products] : bySequence) {
    // Products of equal Sequence keep the order of the given list.
    std::ranges::stable_sort(products, {}, [](auto& model) { return model->Product->Sequence; });
    subTabs.push_back(std::move(products));
  }
  return subTabs;
}

bool HasShopDot(const std::string& key) { return GameRedDotManager::Instance().Has(E_AlertType::Shop, key); }

}  // namespace

void ScShopView::Initialize(ShopModels shopModels, std::shared_ptr<UserDataModel> userDataModel) {
  _shopModels = std::move(shopModels);
  _user = std::move(userDataModel);
  auto openMenu = [this](int menu) {
    if (menu < std::ssize(_menuTypes)) SetMenu(menu, 0);  // a tab may have none yet
  };
  _toggleController->ChangeToggle.Subscribe(openMenu).AddTo(*this);
  _subToggleController->ChangeToggle.Subscribe([this](int subTab) { ShowSubTab(subTab); }).AddTo(*this);
  for (auto& list : _listViews)
    list->OnClick.Subscribe([this](const ShopModelPtr& model) { OnClickShop.Publish(model); }).AddTo(*this);
  Shortcut();
}

void ScShopView::UpdateData(ShopModels shopModels) {
  _shopModels = std::move(shopModels);
  auto subTabs = SubTabsOf(_menuTypes.at(static_cast<size_t>(_currentMenuIndex)), _shopModels);
  // Read before SetMenu, which destroys the toggles that hold this index.
  int subTab = _subToggleController->ToggleIndex();
  auto idOf = [](auto& products) { return products.front()->ShopId; };
  // Offers may have ended, and others begun in their place.
  if (!std::ranges::equal(subTabs, _subTabs, {}, idOf, idOf) || !_currentListView) {
    // The sub-tab is found again by the ShopId of its first product. If the player is at 2 and the
    // sub-tab at 0 has ended, he goes to 1. If his own has ended, the index stays, and SetMenu
    // takes 0 where it is past the end.
    if (subTab < std::ssize(_subTabs)) {
      auto same = std::ranges::find(subTabs, idOf(_subTabs[static_cast<size_t>(subTab)]), idOf);
      if (same != subTabs.end()) subTab = static_cast<int>(same - subTabs.begin());
    }
    return SetMenu(_currentMenuIndex, subTab);
  }
  _subTabs = std::move(subTabs);
  _currentListView->UpdateData(_subTabs.at(static_cast<size_t>(subTab)), _user);
  ShowRedDots();
}

void ScShopView::UpdateView() {
  if (_currentListView) _currentListView->UpdateView();
}

void ScShopView::Shortcut() {
  auto& state = GameDataManager::Instance();
  int menu = std::exchange(state.SceneTabClickIndex, 0);
  SetMenu(menu >= 0 && menu < std::ssize(_menuTypes) ? menu : 0,
          std::exchange(state.SceneSubTabClickIndex, 0));
}

void ScShopView::SetMenu(int menu, int subTab) {
  _currentMenuIndex = menu;
  // A notification here would come back into SetMenu through the subscription made in Initialize.
  _toggleController->ToggleWithoutNotify(menu);
  _subTabs = SubTabsOf(_menuTypes.at(static_cast<size_t>(menu)), _shopModels);
  MakeSubTabs();
  ShowSubTab(subTab < std::ssize(_subTabs) ? subTab : 0);
  ShowRedDots();
  OnClickTab.Publish(menu);
}

void ScShopView::MakeSubTabs() {
  _subToggleController->DestroyToggles();
  for (auto& products : _subTabs) {
    auto* tab = _subToggleController->AddToggle();
    if (!tab) return;  // a layout without them shows each menu's first
    tab->Initialize(Localize::Get(products.front()->NameKey), false, "", false);
    tab->Host().SetName(std::to_string(products.front()->ShopId));
  }
}

// The first product whose layout is known says which one shows them all.
void ScShopView::ShowSubTab(int subTab) {
  // Hiding all of them first leaves nothing stale on screen when no layout fits.
  for (auto& list : _listViews) Ui::Hide(list);
  _currentListView = nullptr;
  if (subTab >= std::ssize(_subTabs)) return;
  _subToggleController->ToggleWithoutNotify(subTab);
  auto& products = _subTabs[static_cast<size_t>(subTab)];
  // Products are tried in order, and the first match is kept by the test for null.
  for (auto& model : products)
    for (auto& list : _listViews)
      if (!_currentListView && list->Host().Name().find(model->Product->BannerType) != std::string::npos)
        _currentListView = list;
  if (!_currentListView) return;
  Ui::Show(_currentListView);
  _currentListView->Initialize(products, _user);
}

void ScShopView::ShowRedDots() {
  // Menus look up their dot by enum name, sub-tabs by the ShopId of their first product.
  for (int i = 0; auto menu : _menuTypes) _toggleController->SetRedDot(i++, HasShopDot(EnumName(menu)));
  for (int i = 0; auto& products : _subTabs)
    _subToggleController->SetRedDot(i++, HasShopDot(std::to_string(products.front()->ShopId)));
}

}  // namespace Korvane
