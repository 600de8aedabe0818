/*
 * Makes the completion of the tween the task that closes the toast.
 */
#include "framework/presentation/popup/toast_message.h"

namespace Tarsel {

REGISTER_COMPONENT(ToastMessage);

Task<> ToastMessage::ShowAsync(std::string message) {
  _content->text = message;
  AddCloseTask(NextOf(_tween->Completed()), 1);
  co_await ShowAndWaitAsync();
}

}  // namespace Tarsel
