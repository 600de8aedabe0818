/*
 * Describes the requests and replies of bingo, marble, spin and collection games and of the event
 * shop. Calls that just read are declared with REQUEST, those that play, reset or collect with
 * PAYING_REQUEST. Some replies bring a whole board that can replace the held one, others just the
 * fields that a move has changed.
 */
#pragma once

#include "api/common/endpoint.h"
#include "data/packets/lobby_packets.h"
#include "data/packets/reward_packets.h"
#include "data/packets/shop_packets.h"

// The games of the events, and the events' shops. Tiles are counted from 1.
namespace Api::MiniGame {

ENDPOINT(GetBingoGame, "MiniGame/GetBingoGame", REQUEST((int, EventId)),
         RESPONSE((std::shared_ptr<BingoGamePacket>, Data)));

// No board packet comes back, so a held board has to be brought up to date from these fields.
ENDPOINT(SelectBingoNumber, "MiniGame/SelectBingoNumber", PAYING_REQUEST((int, SelectIdx)),
         RESPONSE((int, SelectIdx), (int, AdditionalIdx), (std::string, TileOpened),
                  (std::shared_ptr<ItemPacket>, UsedItem), (std::vector<RewardPacket>, Rewards)));

// Answers with the same packet type as GetBingoGame, so the new board can take the old one's place
// whole.
ENDPOINT(ResetBingoGame, "MiniGame/ResetBingoGame", PAYING_REQUEST((int, EventId)),
         RESPONSE((std::shared_ptr<BingoGamePacket>, Data)));

ENDPOINT(GetBingoReward, "MiniGame/GetBingoReward", PAYING_REQUEST((int, LineRewardCount)),
         RESPONSE((int, LineRewardCount), (std::vector<RewardPacket>, Rewards),
                  (std::string, LineRewardsReceived)));

ENDPOINT(GetMarbleGame, "MiniGame/GetMarbleGame", REQUEST((int, EventId)),
         RESPONSE((std::shared_ptr<MarbleGamePacket>, Data)));

// Takes no event id, unlike the call that reads the board. Apart from DiceNum, the plain fields
// are the board's new state.
ENDPOINT(RollDiceMarble, "MiniGame/RollDiceMarble", PAYING_REQUEST(),
         RESPONSE((int, DiceNum), (int, RewardGroupId), (int, MarkerIdx), (std::string, TilesOpened),
                  (std::string, TilesReward), (std::shared_ptr<ItemPacket>, UsedItem),
                  (std::vector<RewardPacket>, Rewards)));

ENDPOINT(GetSpinGame, "MiniGame/GetSpinGame", REQUEST(), RESPONSE((std::shared_ptr<SpinGamePacket>, Data)));

// SpinData returns the game's state after the spin, so it needn't be read again.
ENDPOINT(PlaySpinGame, "MiniGame/PlaySpinGame", PAYING_REQUEST((bool, IsFree)),
         RESPONSE((std::vector<std::string>, SpinResult), (std::vector<RewardPacket>, RewardData),
                  (std::shared_ptr<ItemPacket>, UsedItem), (std::shared_ptr<SpinGamePacket>, SpinData)));

ENDPOINT(GetCollect, "MiniGame/GetCollectGame", REQUEST((int, EventId)),
         RESPONSE((std::shared_ptr<CollectGameDataPacket>, Data)));

ENDPOINT(GetCollectReward, "MiniGame/GetCollectGameReward",
         PAYING_REQUEST((int, CollectId),
                        (int, SlotIdx)),  // the number of slots asks for the whole collection's
         RESPONSE((std::shared_ptr<CollectGameDataPacket>, Data), (std::vector<ItemPacket>, UsedItems),
                  (std::vector<RewardPacket>, Rewards)));

// The type is written with its namespace because the field has the same name.
ENDPOINT(GetEventShop, "MiniGame/GetEventShop", REQUEST((Korvane::StoreType, StoreType), (int, EventId)),
         RESPONSE((std::vector<ShopProductPacket>, ShopProducts)));

}  // namespace Api::MiniGame
