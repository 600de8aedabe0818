/*
 * Computes the points of a ticket at each call from a stored count, a stamp in server seconds and
 * the charging time in the master row. The model hands its own fields to the helper functions.
 * CurrentPoint and StampTime belong together: replacing one without the other would credit elapsed
 * time twice or lose it.
 */
#include "userdata/account/user_recovery_model.h"

#include "framework/data/config/server_time.h"

namespace Korvane {
namespace {

Row<AdmissionTicketMaster> RowOf(AdmissionTicketType type) {
  return AdmissionTicketMaster::First<&AdmissionTicketMaster::TicketType>(EnumName(type));
}

}  // namespace

namespace RecoveryTypeHelper {

int GetRecoveryTime(AdmissionTicketType type) {
  auto row = RowOf(type);
  return row ? row->ChargingTime : 60;
}

int CalcCurrentPoint(AdmissionTicketType type, int currentPoint, int maxPoint, int64_t stampTime) {
  if (currentPoint >= maxPoint) return currentPoint;
  int interval = GetRecoveryTime(type);
  // Only whole intervals count: with an interval of 300, a stamp of 1000 and the clock at 1700,
  // 700 / 300 gives 2 points. An interval of zero or less gives none, which also avoids dividing
  // by zero.
  int64_t gained = interval > 0 ? (ServerTime::NowSec() - stampTime) / interval : 0;
  return static_cast<int>(std::clamp<int64_t>(currentPoint + gained, 0, maxPoint));
}

int CalcSecondsUntilFillPoint(AdmissionTicketType type, int currentPoint, int maxPoint, int64_t stampTime) {
  if (currentPoint >= maxPoint) return 0;
  int64_t full = stampTime + int64_t{GetRecoveryTime(type)} * (maxPoint - currentPoint);
  return static_cast<int>(std::max<int64_t>(full - ServerTime::NowSec(), 0));
}

int64_t ToStampTime(int64_t nextTime, AdmissionTicketType type) {
  if (nextTime != 0) return nextTime / TicksPerSecond - GetRecoveryTime(type);
  return type == AdmissionTicketType::Elixir ? ServerTime::NowSec()
                                             : ServerTime::Today().Ticks / TicksPerSecond;
}

}  // namespace RecoveryTypeHelper

UserRecoveryModel::UserRecoveryModel(const UserRecoveryEntity& entity)
    : UserRecoveryEntity(entity), Master(RowOf(RecoveryType)), MaxPoint(IncreaseMaxPoint) {
  // Without a row, MaxPoint stays at IncreaseMaxPoint alone and both daily limits stay 0.
  if (!Master) return;
  MaxPoint += Master->MaxCount;
  BuyCountDayMax = Master->DailyBuyLimitCount;
  AdBuyCountDayMax = Master->DailyBuyLimitCountAD;
}

int UserRecoveryModel::GetPointByTimeElapsed() const {
  return RecoveryTypeHelper::CalcCurrentPoint(RecoveryType, CurrentPoint, MaxPoint, StampTime);
}

int UserRecoveryModel::CalcSecondsUntilFillPoint() const {
  return RecoveryTypeHelper::CalcSecondsUntilFillPoint(RecoveryType, CurrentPoint, MaxPoint, StampTime);
}

UserRecoveryEntity UserRecoveryModel::ToEntity() const {
  UserRecoveryEntity entity = *this;
  if (RecoveryType != AdmissionTicketType::Elixir) return entity;
  entity.CurrentPoint = GetPointByTimeElapsed();
  // The stamp moves only by the intervals paid out, so the begun one isn't lost: 2 points at 300
  // seconds move 1000 to 1600, and at 1700 the 100 seconds still count.
  entity.StampTime += int64_t{GetRecoveryTargetTime()} * (entity.CurrentPoint - CurrentPoint);
  return entity;
}

void UserRecoveryModel::UpdateRecoveryPoint(const UserRecoveryEntity& entity) {
  CurrentPoint = entity.CurrentPoint;
  StampTime = entity.StampTime;
  BuyRemainCountDayCur = entity.BuyRemainCountDayCur;
  AdBuyRemainCountDayCur = entity.AdBuyRemainCountDayCur;
  // Comes last, so that subscribers read the new values.
  OnUpdateRecovery.Publish();
}

}  // namespace Korvane
