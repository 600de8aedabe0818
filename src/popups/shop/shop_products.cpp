/*
 * Derives what a screen shows about a product from its packet, without keeping any state.
 * IsLimitedByPeriod links the limit and the deadline: it decides whether the limit text names a
 * period and which of two end times the countdown uses.
 */
#include "popups/shop/shop_products.h"

#include "ui/kit/popup_kit.h"

namespace Korvane {

Icon ShopProducts::PictureAt(const std::string& path) {
  // Splits at the last slash, so "A/B/C" becomes "A/B" and "C".
  auto slash = path.rfind('/');
  return slash == path.npos ? Icon::ShopCharge(path) : Icon{path.substr(0, slash), path.substr(slash + 1)};
}

bool ShopProducts::IsLimitedByPeriod(const ShopProductPacket& product) {
  using enum PurchaseLimitType;
  auto type = product.PurchaseLimitType;
  return type == Daily || type == Weekly || type == Monthly;
}

int ShopProducts::PurchasesLeft(const ShopProductPacket& product) {
  // Clamped, so 5 bought of 3 leaves 0 and not -2.
  return std::max(product.MaxBuyCount - product.BoughtCount, 0);
}

std::string ShopProducts::LimitText(const ShopProductPacket& product) {
  if (product.PurchaseLimitType == PurchaseLimitType::None || product.MaxBuyCount == 0) return "";
  auto left = fmt::format("{}/{}", PurchasesLeft(product), int{product.MaxBuyCount});
  if (!IsLimitedByPeriod(product)) return left;
  return Localize::Get("UI_SHOP_TXT_" + ToUpper(EnumName(product.PurchaseLimitType))) + " " + left;
}

// BonusIcon is "TYPE;SPRITE".
void ShopProducts::ShowBonus(UIBuyButton& button, const ShopProductPacket& product, int amount) {
  auto typeAndIcon = Split(product.BonusIcon, ';');
  // Padding to two parts keeps both indexes valid for an empty or one-part string; atoi turns an
  // empty type into 0.
  typeAndIcon.resize(2);
  button.SetBonus(std::atoi(typeAndIcon[0].c_str()), typeAndIcon[1],
                  product.DescKey.empty() ? "" : Localize::Get(product.DescKey), amount);
}

void ShopProducts::ShowDeadline(const Ptr<Label>& label, const ShopProductPacket& product) {
  // A periodic limit counts down to its renewal even where the sale has an end of its own. An end
  // of 0 means there is none.
  int64_t end = IsLimitedByPeriod(product) ? product.LimitTime : product.SaleEndTime;
  bool hasEnd = end > 0 && ToDateTime(end) > DateTime();
  Ui::ShowBlockOf(label, hasEnd);
  if (hasEnd) Ui::Countdown(label, ToDateTime(end), {.EndedKey = "UI_SHOP_TIME_IS_UP"});
}

}  // namespace Korvane
