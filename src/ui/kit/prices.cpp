/*
 * Shows prices on buy buttons and keeps their sign of lack in step with what the player holds.
 * Held() reads the amount from the stamina, the tickets, the user's currencies or the items,
 * depending on the type. OnHeldChange() picks the event that tells of a change, and a component on
 * the button holds that subscription, so a new price replaces the last one's.
 */
#include "ui/kit/prices.h"

#include "api/upward.h"
#include "common/navigation/open_popup.h"
#include "data/packets/shop_packets.h"
#include "engine/core/loop.h"
#include "master/config_masters.h"
#include "ui/kit/messages.h"
#include "userdata/account/user_data_model.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {
namespace {

class PriceWatch : public Component {
  COMPONENT(PriceWatch, Component)
 public:
  ScopedSubscription Changes;
};
REGISTER_COMPONENT(PriceWatch);

// Null where the account has none.
std::shared_ptr<UserRecoveryModel> HeldStamina() {
  auto shown = Api::GetHeaderRecoveryModel();
  return shown ? shown : UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir);
}

Subscription OnHeldChange(E_ItemType type, const std::function<void()>& action) {
  // Nobody tells when a ticket comes back, and of stamina only the header does, where there is one.
  auto seconds = Interval(1, Clock::Unscaled).AsUnit();
  // Without a stamina model this falls through to the switch, which has no case for it and returns
  // an empty subscription.
  if (auto stamina = type == E_ItemType::Elixir ? HeldStamina() : nullptr)
    return seconds.Merge(stamina->OnUpdateRecovery).Subscribe(action);
  if (type == E_ItemType::Invasion) return seconds.Subscribe(action);
  auto user = GetHeaderUserModel();
  if (!user) return {};
  switch (type) {
    case E_ItemType::Coin:
      return user->OnUpdateGold.Subscribe(action);
    case E_ItemType::Moonstone:
      return user->OnUpdateFreeGem.Subscribe(action);
    case E_ItemType::Onyx:
      return user->OnUpdatePayGem.Subscribe(action);
    case E_ItemType::MemoryShard:
      return user->OnUpdateMemoryShard.Subscribe(action);
    case E_ItemType::OblivionShard:
      return user->OnUpdateOblivionShard.Subscribe(action);
    default:
      // Plain items end here: their lack is worked out when the price is set, and not again until
      // the next call.
      return {};
  }
}

}  // namespace

int64_t Ui::Held(E_ItemType type) {
  if (type == E_ItemType::Elixir) {
    auto stamina = HeldStamina();
    // The points are worked out from the time that has passed, which is why a tick each second is
    // enough to follow them.
    return stamina ? stamina->GetPointByTimeElapsed() : 0;
  }
  if (type == E_ItemType::Invasion) {
    auto tickets = UserRecoveryUseCase().GetModel(AdmissionTicketType::Invasion);
    return tickets ? tickets->GetPointByTimeElapsed() : 0;
  }
  if (UserDataModel::IsCurrency(type)) {
    auto user = GetHeaderUserModel();
    return user ? user->GetCurrencyAmount(type) : 0;
  }
  auto item = UserItemUseCase().GetModel(type);
  return item ? item->Count : 0;
}

void Ui::Price(const Ptr<UIBuyButton>& button, E_ItemType type, int price) {
  if (!button) return;
  button->Initialize(type, price);
  // Holding exactly the price is no lack: 50 held for a price of 50 passes.
  auto showLack = [button, type, price] { button->SetLack(Held(type) < price); };
  showLack();
  button->GetOrAdd<PriceWatch>().Changes = OnHeldChange(type, showLack).AddTo(*button);
}

void Ui::Price(const Ptr<UIBuyButton>& button, GoodsType type, int price) {
  // The two enums are matched by the names of their values, so a type without a namesake becomes
  // None.
  Price(button, TryParseEnum<E_ItemType>(EnumName(type)).value_or(E_ItemType::None), price);
}

void Ui::Price(const Ptr<UIBuyButton>& button, const ShopProductPacket& product) {
  int price = product.PriceToPay();
  bool isInGoods = price > 0 && product.PaymentType != GoodsType::IAP;
  // A null button goes this way too, as the other overload returns at once for it. What remains
  // below is a real button with a price of 0 or one paid by IAP.
  if (isInGoods || !button) return Price(button, product.PaymentType, price);
  // The button may have shown a price in goods before, and that watch would go on setting the
  // lack.
  button->GetOrAdd<PriceWatch>().Changes.Dispose();
  button->InitializeCurrency();
  button->ShowCurrencyIcon(0, false);
  button->SetNeed(price, GlobalConfigMaster::GetString("ProductPrice" + product.Currency, ""));
  button->SetLack(false);
}

Task<bool> Ui::EnsureStaminaAsync(int needed) {
  // An account without stamina holds 0, so a need of 0 still passes, while a higher one ends in
  // the message and false.
  if (Held(E_ItemType::Elixir) >= needed) co_return true;
  if (auto stamina = HeldStamina())
    co_return co_await OpenPopupAsync<IPopupStaminaLack>(stamina, GetHeaderUserModel());
  co_await TellAsync("SYSTEM_POPUP_NOT_ENOUGH_STAMINA");
  co_return false;
}

}  // namespace Korvane
