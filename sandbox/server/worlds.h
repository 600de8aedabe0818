#pragma once

#include "data/enums/common_enums.h"
#include "player.h"

namespace Sandbox {

E_WorldType TypeOf(const WorldMaster& world);

// Throws Refusal unless the player may enter; then takes what the entry costs. Null where that is nothing.
std::shared_ptr<AdmissionTicketPacket> PayEntry(Player& player, const WorldMaster& world);

// What clearing the world once gives: all that it shows, and experience for the tickets spent.
Rewards GiveClearRewards(Player& player, const WorldMaster& world, CauseType cause);

// Notes the clear and the stars of its missions; false if it is not the first one.
bool NoteClear(Player& player, const WorldMaster& world);
void NoteStars(Player& player, const WorldMaster& world, const std::deque<bool>& gained);

// Of the tower, which changes every week.
int TowerSeason(DateTime now);

}  // namespace Sandbox
