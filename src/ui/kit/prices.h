#pragma once

#include "ui/buttons/ui_button.h"

namespace Korvane {

struct ShopProductPacket;

namespace Ui {

// How much the player has of a currency, of stamina (Elixir) or of a kind of ticket.
int64_t Held(E_ItemType type);

// Shows what something costs, in red while the player has less. The colour follows what the header shows.
void Price(const Ptr<UIBuyButton>& button, E_ItemType type, int price);
void Price(const Ptr<UIBuyButton>& button, GoodsType type, int price);
// The lowered price where there is one; in the store's money or in goods.
void Price(const Ptr<UIBuyButton>& button, const ShopProductPacket& product);

// Offers more stamina where the player has less than that. False when he has got none.
Task<bool> EnsureStaminaAsync(int needed);

}  // namespace Ui
}  // namespace Korvane
