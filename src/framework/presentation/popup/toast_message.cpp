#include "framework/presentation/popup/toast_message.h"

namespace Tarsel {

REGISTER_COMPONENT(ToastMessage);

Task<> ToastMessage::ShowAsync(std::string message) {
  _content->text = message;
  AddCloseTask(NextOf(_tween->Completed()), 1);
  Show(true);
  co_await WaitInputAsync();
  co_await HideAsync();
}

}  // namespace Tarsel
