#pragma once

#include "data/enums/common_enums.h"
#include "player.h"

namespace Sandbox {

E_WorldType TypeOf(const WorldMaster& world);
AdmissionTicketType TicketOf(const WorldMaster& world);

// Throws Refusal unless the player may enter; then takes what the entry costs. Null where that is nothing.
std::shared_ptr<AdmissionTicketPacket> PayEntry(Player& player, const WorldMaster& world);
// Takes one of today's entries of its group. A boss dungeon does so only when it is cleared.
void CountEntry(Player& player, const WorldMaster& world);

// The reward set that its screens show, and that a clear gives.
int ShownRewards(const WorldMaster& world);

// Notes the clear, also for the missions that wait for it; false if it is not the first one.
bool NoteClear(Player& player, const WorldMaster& world);
// The clear of some worlds opens a mode, which gets a team of its own. Null for others.
std::shared_ptr<TeamInfoPacket> OpenMode(Player& player, int worldId);
void NoteStars(Player& player, const WorldMaster& world, const std::deque<bool>& gained);

// Of the tower, which changes every week.
int TowerSeason(const Player& player);
// Keeps the places that the player has reached, and empties his tower.
void EndTowerSeason(Player& player);

}  // namespace Sandbox
