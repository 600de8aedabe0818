/*
 * Declares the server calls for equipment, one ENDPOINT with its path, request fields and reply
 * fields for each. The use cases fill a Request, await its ConnectAsync and write the reply into
 * the held models. Replies differ in how much they tell: some carry the whole piece, others
 * nothing, and then the caller must work out the new state from what it sent.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/hero_packets.h"
#include "data/packets/reward_packets.h"

namespace Api::Equip {

ENDPOINT(GetEquipmentInventory, "Item/GetEquipmentInventory", REQUEST((int, PageNum), (int, PageCount)),
         RESPONSE((std::vector<EquipmentPacket>, Data)));

// One request may hold several combines; EvoTargets is matched to them by id, not by position.
ENDPOINT(EquipmentEvolution, "Item/EquipmentEvolution",
         PAYING_REQUEST((std::vector<EquipmentEvolutionPacket>, Data)),
         RESPONSE((std::vector<EquipmentPacket>, EvoTargets),  // under the ids of their base pieces
                  (std::vector<RewardPacket>, RefoundData)));

// MoonStone is read only where UseItem is null.
ENDPOINT(ChangeOption, "Item/EquipmentChangeOption",
         PAYING_REQUEST((int64_t, TargetIdx), (uint8_t, OptionSlot)),
         RESPONSE((EquipmentPacket, Equipment),
                  (std::shared_ptr<ItemPacket>, UseItem),  // where an item paid, otherwise gems did
                  (int64_t, MoonStone)));

// The reply doesn't repeat the pieces put on; their new wearer comes from the request.
ENDPOINT(Change, "Item/EquipmentEquip",
         SETTING_REQUEST((int64_t, RevenantIdx), (std::vector<EquipToEquipmentPacket>, EquipInfo)),
         RESPONSE((std::vector<int64_t>, UnEquipItemIdxes)));  // pieces that made room

ENDPOINT(Unequip, "Item/EquipmentUnEquip", SETTING_REQUEST((std::vector<int64_t>, TargetIdxes)), RESPONSE());

ENDPOINT(SellEquipment, "Item/SellEquipment", PAYING_REQUEST((std::vector<int64_t>, TargetItemIdxes)),
         RESPONSE((int64_t, Coin)));

ENDPOINT(Reset, "Item/InitEquipmentLevel", PAYING_REQUEST((int64_t, TargetIdx)),
         RESPONSE((EquipmentPacket, Equipment), (std::vector<RewardPacket>, RefoundResources),
                  (int64_t, MoonStone)));

// Both locks flip whatever they are.
ENDPOINT(OptionLock, "Item/EquipmentOptionChangeLock",
         PAYING_REQUEST((int64_t, TargetIdx), (uint8_t, OptionSlot)), RESPONSE());
// No wanted state is sent, so a second call undoes the first.
ENDPOINT(Lock, "Item/EquipmentChangeLock", PAYING_REQUEST((int64_t, TargetIdx)), RESPONSE());

ENDPOINT(LevelUp, "Item/EquipmentLevelup", PAYING_REQUEST((int64_t, TargetIdx), (int16_t, Count)),
         RESPONSE((EquipmentPacket, Equipment), (std::vector<ItemPacket>, UsedItems),
                  (std::shared_ptr<GoodsBagPacket>, GoodsBag)));

ENDPOINT(IncEquipmentInventorySlot, "Item/IncEquipmentInventorySlot", PAYING_REQUEST((int16_t, IncCount)),
         RESPONSE((int16_t, InventorySlotCount), (GoodsType, UseGoodsType), (int64_t, UseGoodsValue)));

}  // namespace Api::Equip
