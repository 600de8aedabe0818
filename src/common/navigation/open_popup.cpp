/*
 * Makes popups for the templates of the header: a missing one becomes an exception, and removal is
 * tied to the life of the returned subscription.
 */
#include "common/navigation/open_popup.h"

namespace Korvane::popup_opening {

Task<Ptr<PopupBase>> CreateAsync(std::string_view name, bool isShowLoading, Ptr<PopupRoot> customRoot) {
  auto* popup = co_await App::Popup->CreateAsync(std::string(name), isShowLoading, customRoot.Get());
  if (!popup) throw MissingObject(fmt::format("Prefab not found : Prefabs/UI/Popup/{}", name));
  co_return popup;
}

ScopedSubscription RemoveAtEnd(Ptr<PopupBase> popup) {
  return Subscription::FromAction([popup] {
    // By then the popup or the manager may already be gone.
    if (popup && App::Popup) App::Popup->RemovePopup(*popup);
  });
}

}  // namespace Korvane::popup_opening
