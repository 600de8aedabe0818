/*
 * Asks for a purchase with the back key disabled, and turns the pressed button into true or false.
 */
#include "framework/presentation/popup/popup_system_oneday.h"

#include "framework/data/config/server_time.h"

namespace Tarsel {

REGISTER_COMPONENT(PopupSystemOneday);

Task<bool> PopupSystemOneday::ShowAsync(std::string msg) {
  constexpr int confirmed = 1, declined = 2;
  SetDisableBackKey(true);
  _showToday->SetSilently(false);
  _askBuyText->text = msg;
  AddCloseTask(OnClickWithSoundAsync(_confirmBtn), confirmed);
  AddCloseTask(OnClickWithSoundAsync(_exitBtn), declined);
  Show(true);
  int id = co_await WaitInputAsync();
  // Saved for either button, so declining with the toggle on also keeps the day.
  if (_showToday->isOn) SaveAskedDay(ServerTime::Today());
  co_await HideAsync();
  co_return id == confirmed;
}

}  // namespace Tarsel
