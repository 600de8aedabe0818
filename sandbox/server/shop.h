#pragma once

#include "player.h"

namespace Sandbox {

// The rewards of an attendance, day by day.
std::vector<AttendanceRewardPacket> DaysOf(int attendanceId);

// Products that can be bought so many times a day, a week or a month can be bought again.
void RenewPurchases(Player& player, PurchaseLimitType period);

// All products of these kinds have been bought as often as they can be.
void BuyOut(Player& player);

}  // namespace Sandbox
