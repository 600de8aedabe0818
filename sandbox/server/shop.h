#pragma once

#include "player.h"

namespace Sandbox {

// The rewards of an attendance, day by day.
std::vector<AttendanceRewardPacket> DaysOf(int attendanceId);

// The set of the other product in its package; without one, its own.
int DailyRewardsOf(const MembershipPacket& membership);
// Products that can be bought so many times a day, a week or a month can be bought again.
void RenewPurchases(Player& player, PurchaseLimitType period);

}  // namespace Sandbox
