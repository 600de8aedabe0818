#include "ui/kit/tabs.h"

namespace Korvane {

void Ui::Tabs(const Ptr<ToggleController>& tabs, int first, std::function<void(int)> show) {
  tabs->ToggleWithoutNotify(first);
  tabs->ChangeToggle.Subscribe(show).AddTo(*tabs);
  show(first);
}

void Ui::Tabs(const Ptr<TabButtonController>& tabs, int first, std::function<void(int)> show) {
  tabs->Toggle(first);
  tabs->TabIndex().Changes().Subscribe(show).AddTo(*tabs);
  show(first);
}

}  // namespace Korvane
