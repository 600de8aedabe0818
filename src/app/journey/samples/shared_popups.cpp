/*
 * Opens the popups that many screens share: item and hero details, shop, stamina and help. They
 * are fed with fixed item ids or the player's first hero. The two shop products are different:
 * BuySampleProduct goes through a purchase with the server and shows what it brought.
 */
#include "api/shop/shop_use_cases.h"
#include "app/journey/samples/samples.h"
#include "popups/help/popup_help.h"
#include "popups/heroes/popup_revenant_info.h"
#include "popups/heroes/popup_skill_info.h"
#include "popups/items/popup_info_item_contents.h"
#include "popups/items/popup_item_info.h"
#include "popups/shop/popup_shop_lack.h"
#include "popups/shop/popup_shop_trade.h"
#include "popups/shop/popup_stamina_lack.h"
#include "ui/kit/rewards.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {
namespace {

constexpr int choiceBox = 202, randomBox = 203, millCat = 3, pouchOfCoins = 11001;

// The whole way of a purchase, for the first product of that kind and limit.
Task<> BuySampleProduct(std::string bannerType, PurchaseLimitType limit) {
  // The shop's offers are fetched first, so that the list read below is the current one.
  co_await Api::Shop::Info::UseCase::ConnectAsync(ShopMenuType::All);
  auto offers = ShopUseCase().GetAll();
  // Sorted by product id, so that the first match doesn't depend on the order in which the offers
  // were held.
  std::ranges::sort(offers, {}, [](auto& offer) { return offer->Product->ProductId; });
  for (auto& offer : offers) {
    // Both the banner type and the limit must fit: a product of the "Small" banner without a daily
    // limit is passed over.
    if (offer->Product->BannerType != bannerType || offer->Product->PurchaseLimitType != limit) continue;
    auto gains = co_await Api::Shop::Buy::UseCase::BuyAsync(SampleUser(), offer, nullptr, true);
    // An empty result shows no rewards, but still ends the search: only the first match is tried,
    // and the error below is for a shop without one.
    if (gains) co_await Ui::ShowRewardsAsync(*gains);
    co_return;
  }
  throw std::runtime_error("the shop has no such product");
}

Task<> ShowSampleTrade() {
  // Trades 100 of the first moonstone item for one choice box.
  return ShowSample<PopupShopTrade>(DataItem(ItemMaster::OfType("Moonstone"), 100), DataItem(choiceBox, 1),
                                    30);
}

// The same popup is registered several times under a second word, because it takes items, heroes,
// skins, cosmetics and rewards, and each can look different. Help popups without arguments need no
// lambda.
[[maybe_unused]] const bool sharedPopupSamples = AddSamples({
    {"PopupItemInfo", [] { return ShowSample<PopupItemInfo>(DataItem(choiceBox, 1)); }},
    {"PopupItemInfo random", [] { return ShowSample<PopupItemInfo>(DataItem(randomBox, 1)); }},
    {"PopupItemInfo hero", [] { return ShowSample<PopupItemInfo>(SampleHero()->DataCharacter); }},
    {"PopupItemInfo skin", [] { return ShowSample<PopupItemInfo>(SampleHero()->Skin); }},
    {"PopupItemInfo cosmetic", [] { return ShowSample<PopupItemInfo>(DataCosmetic(millCat)); }},
    {"PopupItemInfo reward",
     [] {
       // The reward is the first row of its group, so the group must exist in the table.
       return ShowSample<PopupItemInfo>(
           DataReward(RewardMaster::First<&RewardMaster::GroupKey>(pouchOfCoins)));
     }},
    {"PopupInfoItemContents", [] { return ShowSample<PopupInfoItemContents>(choiceBox); }},
    {"PopupRevenantInfo", [] { return ShowSample<PopupRevenantInfo>(SampleHero()); }},
    {"PopupStatusDetail", [] { return ShowSample<PopupStatusDetail>(SampleHero()); }},
    {"PopupSkillInfo", [] { return ShowSample<PopupSkillInfo>(SampleHero()->DataCharacter, false); }},
    {"PopupStaminaLack", [] { return ShowSample<PopupStaminaLack>(SampleStamina(), SampleUser()); }},
    {"PopupShopLack", [] { return ShowSample<PopupShopLack>("You need 30 more. Trade 30 Onyx?", 20, 100); }},
    {"PopupShopTrade", &ShowSampleTrade},
    {"PopupShopMulty", [] { return BuySampleProduct("Small", PurchaseLimitType::Daily); }},
    {"PopupShopMulty membership",
     [] { return BuySampleProduct("Membership", PurchaseLimitType::Membership); }},
    {"PopupHelpCommon", [] { return ShowSample<PopupHelpCommon>(E_GuideType::Mission); }},
    {"PopupHelp", &ShowSample<PopupHelp>},
    {"PopupHelpDurirude", &ShowSample<PopupHelpDurirude>},
    {"PopupHelpSeasonPass", &ShowSample<PopupHelpSeasonPass>},
    {"PopupHelpSubworld", &ShowSample<PopupHelpSubworld>},
});

}  // namespace
}  // namespace Korvane
