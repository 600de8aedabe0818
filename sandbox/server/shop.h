#pragma once

#include "player.h"

namespace Sandbox {

// The rewards of an attendance, day by day.
std::vector<AttendanceRewardPacket> DaysOf(int attendanceId);

// Products that can be bought so many times a day, a week or a month can be bought again.
void RenewPurchases(Player& player, PurchaseLimitType period);

}  // namespace Sandbox
