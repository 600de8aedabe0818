#pragma once

#include "master/reward_masters.h"
#include "master/world_masters.h"
#include "userdata/repositories/use_case.h"

namespace Korvane {

// Points that come back with time. Times are whole seconds of the server's clock; `stampTime` is when the
// current interval began.
namespace RecoveryTypeHelper {

// Seconds for one point.
int GetRecoveryTime(AdmissionTicketType type);
// The points held now. More than the maximum stays as it is.
int CalcCurrentPoint(AdmissionTicketType type, int currentPoint, int maxPoint, int64_t stampTime);
int CalcSecondsUntilFillPoint(AdmissionTicketType type, int currentPoint, int maxPoint, int64_t stampTime);
// The stamp for a ticket whose next point comes at that moment, in ticks; 0 for one that is full.
int64_t ToStampTime(int64_t nextTime, AdmissionTicketType type);

}  // namespace RecoveryTypeHelper

// Tickets of one type, such as stamina, that battles cost.
class UserRecoveryModel : public UserRecoveryEntity {
 public:
  explicit UserRecoveryModel(const UserRecoveryEntity& entity);

  // With the elixir that came back since the stamp.
  UserRecoveryEntity ToEntity() const;
  int GetPointByTimeElapsed() const;
  int CalcSecondsUntilFillPoint() const;
  int GetRecoveryTargetTime() const { return RecoveryTypeHelper::GetRecoveryTime(RecoveryType); }
  // The second of the server's clock at which the point after the stamp arrives.
  int64_t GetRemainTime() const { return StampTime + GetRecoveryTargetTime(); }
  // The item that stands for the ticket; null for none.
  Row<ItemMaster> GetItem() const { return ItemMaster::OfType(EnumName(RecoveryType)); }

  // Takes over points, stamp and what can still be bought today. The maximum stays.
  void UpdateRecoveryPoint(const UserRecoveryEntity& entity);
  // Published after that.
  Subject<> OnUpdateRecovery;

  Row<AdmissionTicketMaster> Master;  // null where the tables lack it
  int MaxPoint;
  int BuyCountDayMax = 0;
  int AdBuyCountDayMax = 0;
};

using UserRecoveryUseCase = UseCase<UserRecoveryModel, &RepositoryMain::Recovery>;

}  // namespace Korvane
