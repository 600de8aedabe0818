#pragma once

#include "api/common/endpoint.h"
#include "data/packets/account_packets.h"
#include "data/packets/battle_packets.h"
#include "data/packets/shop_packets.h"

// One run: Ready once, then for every room Start, End once its enemies are dead, and ClearRoom at the way
// out.
namespace Api::Battle {

ENDPOINT_ACROSS_DAYS(Ready, "World/ReadyToBattle", REQUEST((int, WorldId), (bool, IsPractice)),
                     RESPONSE((std::vector<RoomLayoutPacket>, RoomLayout),
                              (std::shared_ptr<AdmissionTicketPacket>, UseTicket)));  // as the entry left it

ENDPOINT_ACROSS_DAYS(Start, "World/StartToBattle",
                     REQUEST((std::vector<BattleRevenantPacket>, BattleRevenants)),  // the main hero first
                     RESPONSE((int, RoomID), (uint8_t, StageSequence),
                              (uint8_t, RoomSequence),  // in the current map, counted from 1
                              (int, GainSoul), (int, FieldDropCount), (int, ContinueCount),
                              (int, RecallCount),  // of the relic shop
                              (std::vector<SelectSkillBoardPacket>, SelectableSkills)));

ENDPOINT_ACROSS_DAYS(End, "World/EndOfBattle", REQUEST((BattleInfoPacket, BattleInfo)),
                     RESPONSE((std::vector<SelectSkillBoardPacket>, SelectableSkills), (int, DurirudePoint)));

ENDPOINT_ACROSS_DAYS(ClearRoom, "World/ClearRoom",
                     REQUEST((BattleInfoPacket, BattleInfo),
                             (std::deque<bool>, GainStars)),  // one for each star mission
                     RESPONSE((RoomClearType, ClearType), (std::vector<RewardPacket>, WorldClearRewards),
                              (std::vector<RewardPacket>, FieldDropRewards),
                              (std::vector<RewardPacket>, WorldFirstClearRewards),
                              (std::shared_ptr<TeamInfoPacket>, NewTeam),
                              (std::vector<ShopProductPacket>, NewPopupProducts), (int, DurirudeBonusPoint),
                              (std::shared_ptr<AdmissionTicketPacket>, UseTicket)));

ENDPOINT_ACROSS_DAYS(DefeatToBattle, "World/DefeatToBattle",
                     REQUEST((BattleInfoPacket, BattleInfo), (std::deque<bool>, GainStars)),
                     RESPONSE((std::vector<RewardPacket>, WorldClearRewards),
                              (std::vector<RewardPacket>, FieldDropRewards),
                              (std::vector<ShopProductPacket>, NewPopupProducts)));

ENDPOINT_ACROSS_DAYS(Continue, "World/Revival", REQUEST((SpecificActionType, ActionType)),  // Moonstone or Ad
                     RESPONSE((int, RemainCount), (int64_t, MoonStone)));

ENDPOINT_ACROSS_DAYS(GiveUp, "World/GiveupToBattle", REQUEST((std::shared_ptr<BattleInfoPacket>, BattleInfo)),
                     RESPONSE());

// A hero's trial has no rooms that the server knows of, only its end.
ENDPOINT_ACROSS_DAYS(BattleExperienceClearWorld, "World/EventRevenantClear", REQUEST((int, EventId)),
                     RESPONSE((int, EventId), (int, WorldId), (std::vector<RewardPacket>, Rewards)));

ENDPOINT_ACROSS_DAYS(PickSkill, "World/PickupBattleSkill",
                     REQUEST((int, BoardKey), (std::vector<int>, PickupSkillIds)),
                     RESPONSE((std::vector<BattleSkillPacket>, PossessedSkills), (int, DurirudePoint)));

ENDPOINT_ACROSS_DAYS(RerollSkill, "World/RerollBattleSkill", REQUEST((int, BoardKey)),
                     RESPONSE((std::shared_ptr<SelectSkillBoardPacket>, SelectableSkill),
                              (int, RemainCount)));

}  // namespace Api::Battle
