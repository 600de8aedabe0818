#pragma once

#include "userdata/repositories/repository_main.h"

namespace Korvane {

// Entry tickets that are filled up once a day.
class UserDailyTicketModel : public UserDailyTicketEntity {
 public:
  explicit UserDailyTicketModel(const UserDailyTicketEntity& entity) { Update(entity); }

  void Update(const UserDailyTicketEntity& entity);
  // Fills them up when it is time.
  void Process();
  void Use();
  // Seconds until they are filled up.
  int SecondsLeft() const;
  bool CanRecovery() const { return RecoveryCurCount > 0; }

  Subject<int> OnUpdateTicket;  // their number
};

}  // namespace Korvane
