#pragma once

#include "engine/ui/toggle.h"
#include "framework/data/util/date_time.h"
#include "framework/hook.h"
#include "framework/presentation/popup/popup_base.h"

namespace Tarsel {

// Asks before something is bought, with the choice not to be asked again on the same day.
class PopupSystemOneday : public PopupBase {
  COMPONENT(PopupSystemOneday, PopupBase)
  SETTINGS((Ptr<Toggle>, _showToday), (Ptr<Button>, _confirmBtn), (Ptr<Button>, _exitBtn),
           (Ptr<Label>, _askBuyText))
 public:
  // Whether it was confirmed.
  Task<bool> ShowAsync(std::string msg);

  // Keeps the day on which the player wants no more questions.
  inline static Hook<void(DateTime today)> SaveAskedDay{"SaveAskedDay", [](DateTime) {}};
};

}  // namespace Tarsel
