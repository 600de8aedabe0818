/*
 * Finds the item that stands for a ticket by looking up the name of the ticket's enum value as an
 * item type.
 */
#include "data/packets/reward_packets.h"

#include "master/reward_masters.h"

namespace Korvane {
namespace {

int ItemIdOf(AdmissionTicketType type) {
  // The enumerator must be spelled like the type in the item table, or nothing is found.
  auto item = ItemMaster::OfType(EnumName(type));
  return item ? item->id : 0;
}

}  // namespace

int AdmissionTicketRewardPacket::GetItemId() const { return ItemIdOf(TicketType); }
int AdmissionTicketPacket::GetItemId() const { return ItemIdOf(Type); }

}  // namespace Korvane
