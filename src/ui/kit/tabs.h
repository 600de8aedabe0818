#pragma once

#include <functional>

#include "framework/presentation/widgets/toggle_controller.h"

namespace Korvane::Ui {

// Selects the first tab, and calls `show` for it and for each that is selected later. Once for a bar; `show`
// may use the screen that the bar is a part of.
//
//   Ui::Tabs(_tabs, 0, [this](int tab) { Ui::ShowOnly(_pages, tab); });
void Tabs(const Ptr<ToggleController>& tabs, int first, std::function<void(int tab)> show);

}  // namespace Korvane::Ui
