#pragma once

namespace Tarsel {

class PopupBase;

// The newest popup on the screen that waits for the player; null for none. Toasts and notices go by themselves,
// and leave what is beneath them to him.
PopupBase* WaitingPopup();

}  // namespace Tarsel
