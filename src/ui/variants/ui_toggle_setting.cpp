/*
 * Ties the toggle on its own object to the two looks.
 */
#include "ui/variants/ui_toggle_setting.h"

namespace Korvane {

REGISTER_COMPONENT(UIToggleSetting);

void UIToggleSetting::Initialize() {
  // A second call must not subscribe again.
  if (_toggle) return;
  _toggle = Get<Toggle>();
  _toggle->Values().Subscribe([this](bool isOn) { Change(isOn); }).AddTo(*this);
}

}  // namespace Korvane
