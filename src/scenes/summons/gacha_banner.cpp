/*
 * Fills a summon's banner in the carousel and the card of a hero chosen to be featured; both can
 * be filled again with other data.
 */
#include "scenes/summons/gacha_banner.h"

#include "scenes/scene_kit.h"
#include "scenes/summons/gacha_payment.h"

namespace Korvane {

REGISTER_COMPONENT(GachaBanner);
REGISTER_COMPONENT(GachaSelectItem);

void GachaBanner::SetBannerData(const SummonProduct& product, const UserDataModel& account) {
  Ui::Picture(_bannerImage, {"Atlas_Shop_Summon", product.BannerImage});
  Ui::Localized(_nameText, product.BannerNameKey);
  Ui::Show(_remainTimeText, ShowSaleEnd(_remainTimeText, product));
  Ui::Show(_redDot,
           product.GachaType == GachaType::Standard && account.IsAvailableFreeGacha({product.InventoryType}));
  Ui::Text(_descText, product.Description());
  auto& pickups = product.PickupInfos;
  // With 30 plays and a first pickup at 100 this reads 30/100; without pickups the text is
  // emptied, so no count stays from the product before.
  Ui::Text(_countText,
           pickups.empty() ? "" : fmt::format("{}/{}", product.PlayGachaCount, pickups[0].PickupCount));
}

void GachaSelectItem::Initialize(int characterID) {
  auto hero = RevenantMaster::GetOrDefault(characterID);
  Ui::Look(_characterTypeSetting, hero ? 1 : 0);
  // For an ID without a hero the look alone changes; the icon and name keep their old content.
  if (!hero) return;
  Ui::Picture(_characterIcon, Icon::PortraitOf(*hero));
  Ui::Localized(_characterName, hero->NameKey);
  _characterRarity->InitializeAsync(*hero).Forget();
  _characterWeapon->InitializeAsync(*hero).Forget();
}

}  // namespace Korvane
