/*
 * Calls `show` directly for the first tab, and through a subscription for later ones.
 */
#include "ui/kit/tabs.h"

namespace Korvane {

void Ui::Tabs(const Ptr<ToggleController>& tabs, int first, std::function<void(int)> show) {
  tabs->ToggleWithoutNotify(first);
  tabs->ChangeToggle.Subscribe(show).AddTo(*tabs);
  show(first);
}

}  // namespace Korvane
