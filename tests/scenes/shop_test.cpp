/*
 * Loads the shop scene and gives its view two products, one of them with a banner type that has no
 * list of its own. Both must end up as items of the medium list.
 */
#include "engine/templates/scene_file.h"
#include "scenes/shop/sc_shop_list_view_sub_item.h"
#include "scenes/shop/sc_shop_view.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

class ShopTest : public InterfaceTest {
 protected:
  TempFolder _files{"sandbox/content"};
  MasterRows rows;
};

TEST_F(ShopTest, AProductWithALayoutOfALaterVersionHidesNoOther) {
  auto loading = LoadScene("ScShop");
  Loop::Run(0.1);
  loading.Get();
  auto& view = *Object::FindAll<ScShopView>(true).front();
  ShopModels products;
  // The unknown type comes first, so a view that gave up on it would never reach the second
  // product.
  for (auto* layout : {"Hologram", "Medium"})
    products.push_back(std::make_shared<ShopModel>(
        ShopEntity{.TabMenuType = ShopMenuType::Recommend,
                   .Product = std::make_shared<ShopProductPacket>(ShopProductPacket{
                       .ProductId = static_cast<int>(products.size()) + 1, .BannerType = layout})}));
  view.Initialize(products, std::make_shared<UserDataModel>(UserDataEntity()));
  auto* list = view.Host().Find("Lists/Medium");
  EXPECT_TRUE(list->ActiveSelf());
  EXPECT_EQ(list->GetAllInChildren<ScShopListViewItemMediumItem>().size(), 2u);
}

}  // namespace
}  // namespace Korvane
