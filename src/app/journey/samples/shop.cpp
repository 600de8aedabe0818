/*
 * Registers popups of the shop under names, with functions that open them on sample data. Products
 * come by id through SampleProduct, offers by menu from ShopUseCase, and a few entries build their
 * data by hand. The karma shop and the season pass first wait for a server request. The
 * registration hands over only names and functions, so the lookups happen when a sample is run.
 */
#include "api/karma/karma_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "app/journey/samples/samples.h"
#include "data/characters/data_character_hero.h"
#include "master/reward_masters.h"
#include "popups/shop/popup_daily_packages.h"
#include "popups/shop/popup_event_shop.h"
#include "popups/shop/popup_karma_shop.h"
#include "popups/shop/popup_season_pass.h"
#include "popups/shop/popup_shop_details.h"
#include "popups/shop/popup_shop_notices.h"
#include "popups/shop/popup_shop_single.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {
namespace {

// Ids for SampleProduct, which throws for one that the shop lacks; lamplighter also goes to
// NewMembership.
constexpr int coinPurse = 1, onyxHeap = 12, lamplighter = 13, growthCrate = 201, heroCrate = 202;

// Throws rather than return null, so that callers such as ShowSamplePackageReward can dereference
// the product at once.
ShopModelPtr SampleProduct(int productId) {
  auto product = ShopUseCase().GetModel(productId);
  if (!product) throw std::runtime_error(fmt::format("the shop has no product {}", productId));
  return product;
}

Task<> ShowSampleOffers(ShopMenuType menu) {
  auto result =
      co_await OpenPopupAsync<PopupEventShop>(menu, SampleUser(), ShopUseCase().GetAll(menu), false);
  // The popup only reports the wish to go to the shop; the scene changes here, after the popup has
  // given its result.
  if (result == PopupEventShop::Result::MOVE_SHOP) SceneMove::ToShop();
}

Task<> ShowSampleKarmaShop() {
  // Awaited first, as the answer holds the PaidRefreshCount and NextChange that the popup is
  // given.
  auto state = (co_await Api::Karma::Info::UseCase::ConnectAsync()).value();
  co_await OpenPopupAsync<PopupKarmaShop>(KarmaUseCase().GetAll(), state.PaidRefreshCount, state.NextChange,
                                          SampleUser());
}

Task<> ShowSamplePassSheet() {
  // The answer itself isn't used, but the request has to be over before the pass info is
  // dereferenced below.
  co_await Api::Shop::Info::UseCase::ConnectAsync(ShopMenuType::SeasonPass);
  co_await OpenPopupAsync<PopupShopSeasonPassDetail>(*UserSeasonPassUseCase().GetInfo(),
                                                     ShopUseCase().GetModel(ShopMenuType::SeasonPass), true);
}

Task<> ShowSampleEquipOffer() {
  // The terms are written by hand, so this offer needs no product of the shop.
  return ShowSample<PopupShopEquipDetail>(
      SampleEquip(),
      PopupShopEquipDetail::Terms{.PayType = E_ShopPayType::Coin, .Price = 30000, .LimitCount = "1/1"});
}

Task<> ShowSamplePackageReward() {
  // The popup wants a reward and no product, so the way goes from the product to its reward group,
  // and on to a row of the reward table with that GroupKey.
  int group = SampleProduct(growthCrate)->Product->RewardGroupId;
  return ShowSample<PackageDetailPopup>(DataReward(RewardMaster::First<&RewardMaster::GroupKey>(group)));
}

// AddSamples runs while this constant is initialized, and nothing reads the value. The lambdas put
// the lookups off, which would otherwise run during static initialization. A word after the
// popup's name, as in "PopupEventShop hero", tells apart several cases of one popup.
[[maybe_unused]] const bool shopSamples = AddSamples({
    {"PopupEventShop", [] { return ShowSampleOffers(ShopMenuType::PopUpStandard); }},
    {"PopupEventShop hero", [] { return ShowSampleOffers(ShopMenuType::PopUpRevenantLevelup); }},
    {"PopupKarmaShop", &ShowSampleKarmaShop},
    {"PopupStarterPackage",
     [] { return ShowSample<PopupStarterPackage>(ShopUseCase().GetOffers(ShopMenuType::Beginner)); }},
    {"Popup100dayPackage",
     [] {
       return ShowSample<Popup100dayPackage>(ShopUseCase().GetOffers(ShopMenuType::CelebrationPackage));
     }},
    {"PopupShopSingle", [] { return ShowSample<PopupShopSingle>(SampleProduct(coinPurse), SampleUser()); }},
    {"PopupShopMultyDetail",
     [] { return ShowSample<PopupShopMultyDetail>(DataItem(101, 1), 500, DataItem(1, 0), 120, 10, 10); }},
    {"PopupShopChargeDetail", [] { return ShowSample<PopupShopChargeDetail>(SampleProduct(onyxHeap)); }},
    {"PopupShopPackageDetail", [] { return ShowSample<PopupShopPackageDetail>(SampleProduct(growthCrate)); }},
    {"PopupShopPackageInfo", [] { return ShowSample<PopupShopPackageInfo>(SampleProduct(heroCrate)); }},
    {"PopupShopMembershipDetail",
     [] { return ShowSample<PopupShopMembershipDetail>(SampleProduct(lamplighter)); }},
    {"PopupShopMembershipDetail running",
     [] {
       // 36 * 3600 = 129600, a day and a half in seconds. As the info is made by hand, the sample
       // doesn't depend on a membership of the account.
       return ShowSample<PopupShopMembershipDetail>(Api::Model::Shop::ShopInfo{.RemainTime = 36 * 3600});
     }},
    {"PopupShopMembershipDetail ended",
     [] { return ShowSample<PopupShopMembershipDetail>(Api::Model::Shop::ShopInfo()); }},
    {"PopupShopCharacterRevenant",
     [] { return ShowSample<PopupShopCharacterRevenant>(SampleProduct(heroCrate), SampleUser()); }},
    {"PopupShopCharacterGrowthPackage",
     [] { return ShowSample<PopupShopCharacterGrowthPackage>(SampleProduct(growthCrate), SampleUser()); }},
    {"PopupShopEquipDetail", &ShowSampleEquipOffer},
    {"PopupStoreDetail", [] { return ShowSample<PopupStoreDetail>("SHOP_NOTICE"); }},
    {"PopupSubscribe",
     [] { return ShowSample<PopupSubscribe>(*Existing(Api::Shop::NewMembership(lamplighter))); }},
    {"PackageDetailPopup", &ShowSamplePackageReward},
    {"MagazinePurchaseSuccessPopup",
     [] {
       // front() needs at least one row in the skin table.
       return ShowSample<MagazinePurchaseSuccessPopup>(HeroSkinMaster::GetList().front(),
                                                       SampleHero()->DataCharacter);
     }},
    {"PopupShopSeasonPassDetail", &ShowSamplePassSheet},
    {"SeasonPassOpenLevelPurchasePopup", [] { return ShowSample<SeasonPassOpenLevelPurchasePopup>("100"); }},
    {"SeasonPassPurchaseSuccessPopup", &ShowSample<SeasonPassPurchaseSuccessPopup>},
});

}  // namespace
}  // namespace Korvane
