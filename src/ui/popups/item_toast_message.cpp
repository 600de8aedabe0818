/*
 * Shows an item's picture with a text in a toast that closes once its tween has completed.
 */
#include "ui/popups/item_toast_message.h"

#include "core/app.h"
#include "framework/upward.h"
#include "ui/extension/ui_extension.h"

namespace Korvane {

REGISTER_COMPONENT(ItemToastMessage);

Task<> ItemToastMessage::ShowAsync(Shared<DataItem> item, std::string message) {
  _content->text = message;
  co_await UIExtension::LoadIconAsync(_icon, Icon::Of(*item));
  AddCloseTask(NextOf(_tween->Completed()), 1);
  co_await ShowAndWaitAsync();
}

Task<> ItemToastMessage::ShowAsync(Shared<DataItem> item) {
  // Read before the call, because the item is moved there and the order in which arguments are
  // evaluated isn't fixed.
  auto count = std::to_string(item->Count);
  return ShowAsync(std::move(item), count);
}

void ShowToastMessage(Shared<DataItem> item, std::string key, TextArguments param) {
  // Item and text are parameters, not captures: the coroutine keeps its parameters, while captures
  // would go with the temporary lambda.
  Launch(
      [](Shared<DataItem> shown, std::string text) -> Task<> {
        auto* toast = co_await App::Popup->CreateAsync<ItemToastMessage>(false);
        if (toast) co_await toast->ShowAsync(shown, text);
      },
      std::move(item), FormatText(LocalizeText(key), param))
      .Forget();
}

}  // namespace Korvane
