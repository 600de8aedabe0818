/*
 * Switches its object with the network's connecting state. Switching off always goes through;
 * switching on is skipped while the popup manager shows its loading picture.
 */
#include "framework/presentation/popup/connecting_view.h"

#include "framework/data/network/base_request.h"
#include "framework/presentation/popup/popup_manager.h"

namespace Tarsel {

REGISTER_COMPONENT(ConnectingView);

void ConnectingView::OnCreated() {
  BaseRequest::Connecting()
      .Subscribe([this](bool connecting) {
        auto* popups = PopupManager::Current();
        if (!connecting || !popups || !popups->IsShowLoading()) Host().SetActive(connecting);
      })
      .AddTo(*this);
}

}  // namespace Tarsel
