/*
 * Pages through summon products with a row of banners around the current index. Both Initialize
 * methods first set up their panels, then give the products to InitBanners, and last call
 * SetSavedBanner, which opens the remembered page. From then on each turn goes through SetBanner:
 * it checks the index, saves it, redraws the banners and calls ShowCurrent, where the derived
 * class brings its panel up to date.
 */
#include "scenes/summons/gacha_carousels.h"

#include "scenes/scene_kit.h"

namespace Korvane {

REGISTER_COMPONENT(GachaMainInfo);
REGISTER_COMPONENT(GachaSubInfo);

void GachaCarousel::InitBanners(std::vector<ProductPtr> products, InventoryType type,
                                std::shared_ptr<UserDataModel> account) {
  _gachaModels = std::move(products);
  _inventoryType = type;
  _userDataModel = std::move(account);
  OnTap(_leftBtn, this, [this] { SetBanner(_curBannerIndex - 1, Turn::Left); });
  OnTap(_rightBtn, this, [this] { SetBanner(_curBannerIndex + 1, Turn::Right); });
  ShowBanners();
}

int& GachaCarousel::SavedPage() const {
  auto& game = GameDataManager::Instance();
  // The type picks the saved page, so InitBanners must have set it before. The reference lets
  // SetBanner write straight into the game's data.
  return _inventoryType == InventoryType::Revenant ? game.GachaCharacterTabIndex : game.GachaEquipTabIndex;
}

void GachaCarousel::SetBanner(int index, Turn turn) {
  if (!HasPage(index)) return;
  SavedPage() = _curBannerIndex = index;
  ShowBanners();
  ShowCurrent(turn);
}

void GachaCarousel::ShowBanners() {
  // The first banner stands for the page before the current one: at index 0 of three products the
  // pages are -1, 0 and 1, so the first banner is hidden.
  for (int page = _curBannerIndex - 1; auto& banner : _gachaBanners) {
    Ui::Show(banner, HasPage(page));
    if (HasPage(page)) banner->SetBannerData(*_gachaModels[page], *_userDataModel);
    ++page;
  }
  Ui::Show(_leftBtn, HasPage(_curBannerIndex - 1));
  Ui::Show(_rightBtn, HasPage(_curBannerIndex + 1));
}

void GachaMainInfo::Initialize(std::vector<ProductPtr> products, std::shared_ptr<UserDataModel> account) {
  _limitGachaInfo->Initialize(Taps, account);
  if (_selectGachaInfo) _selectGachaInfo->Initialize(Taps, account);
  // Must come before InitBanners, which takes the products away by move.
  if (_indicator) _indicator->Initialize(static_cast<int>(products.size()));
  InitBanners(std::move(products), InventoryType::Revenant, account);
  SetSavedBanner();
}

void GachaMainInfo::TurnTo(InventoryType type) {
  if (!Current() || Current()->InventoryType == type) return;
  auto first =
      std::ranges::find_if(_gachaModels, [&](auto& product) { return product->InventoryType == type; });
  // If no product is of that type, the index equals the number of products, and SetBanner ignores
  // it.
  SetBanner(static_cast<int>(first - _gachaModels.begin()), Turn::Right);
}

GachaPanel& GachaMainInfo::CurrentPanel() const {
  if (_selectGachaInfo && Current() && Current()->IsSelectable()) return *_selectGachaInfo;
  return *_limitGachaInfo;
}

void GachaMainInfo::ShowCurrent(Turn) {
  auto& panel = CurrentPanel();
  Ui::Show(_selectGachaInfo, &panel == _selectGachaInfo.Get());
  Ui::Show(_limitGachaInfo, &panel == _limitGachaInfo.Get());
  panel.Update(Current());
  if (_indicator) _indicator->SetSelectedIndex(_curBannerIndex);
  // Published last, so that listeners find the panel and indicator already on the new summon.
  OnBannerChanged.Publish(Current());
}

void GachaSubInfo::Initialize(std::vector<ProductPtr> products, InventoryType type,
                              std::shared_ptr<UserDataModel> account) {
  _limitGachaInfoStandard->Initialize(Taps, account);
  _limitGachaInfoRare->Initialize(RareTaps, account);
  InitBanners(std::move(products), type, account);
  SetSavedBanner();
}

void GachaSubInfo::ShowCurrent(Turn turn) {
  Ui::Show(_limitGachaInfoRare, turn == Turn::Left);
  Ui::Show(_limitGachaInfoStandard, turn == Turn::Right);
  (turn == Turn::Left ? _limitGachaInfoRare : _limitGachaInfoStandard)->Update(Current());
}

}  // namespace Korvane
