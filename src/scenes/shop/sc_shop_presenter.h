#pragma once

#include "scenes/scene_kit.h"
#include "scenes/shop/sc_shop_view.h"

namespace Korvane {

class ScShopPresenter final : public ScenePresenter<E_Scene::ScShop> {
  COMPONENT(ScShopPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScShopView>, _view))
 public:
  Task<> InitializeAsync() override;

 private:
  Task<> BuyAsync(ShopModelPtr shopModel);
  // Opens nothing: it notes that the player has seen what this membership gives, so the lobby needn't tell him.
  void ShowResultPopup(int productId);
  Task<> UpdateShopView(ShopMenuType menu);

  SceneHeaderViewModel _header;
};

}  // namespace Korvane
