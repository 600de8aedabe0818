/*
 * Compares the seconds since the server's stamp with the entity's remaining time to decide when
 * the tickets are full again, and publishes their number after each change.
 */
#include "userdata/account/user_daily_ticket_model.h"

#include "framework/data/config/server_time.h"

namespace Korvane {
namespace {

int64_t SecondsSince(int64_t ticks) { return (ServerTime::Now() - ticks) / TicksPerSecond; }

}  // namespace

void UserDailyTicketModel::Update(const UserDailyTicketEntity& entity) {
  static_cast<UserDailyTicketEntity&>(*this) = entity;
  Process();
  OnUpdateTicket.Publish(Current);
}

void UserDailyTicketModel::Process() {
  if (SecondsSince(StampTime) <= RemainSec) return;
  Current = MaxCount;
  // The stamp stays and the deadline moves: with 3600 at first, the next fill comes after 90000
  // seconds from the stamp.
  RemainSec += 86400;
  OnUpdateTicket.Publish(Current);
}

void UserDailyTicketModel::Use() { OnUpdateTicket.Publish(--Current); }

int UserDailyTicketModel::SecondsLeft() const {
  return static_cast<int>(std::max<int64_t>(RemainSec - SecondsSince(StampTime), 0));
}

}  // namespace Korvane
