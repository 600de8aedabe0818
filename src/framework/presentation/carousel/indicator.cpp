/*
 * Shows which item is selected by a row of marks, which are gathered from the children, copied
 * from a template when there are too few, and switched between an active and an inactive view.
 */
#include "framework/presentation/carousel/indicator.h"

#include "engine/templates/template.h"

namespace Tarsel {

REGISTER_COMPONENT(IndicatorBase);
REGISTER_COMPONENT(ToggleIndicatorItem);
REGISTER_COMPONENT(ToggleIndicator);

void ToggleIndicatorItem::UpdateView(bool active) {
  if (_activeView) _activeView->SetActive(active);
  if (_inactiveView) _inactiveView->SetActive(!active);
}

void ToggleIndicator::OnCreated() {
  if (_onlyAddInitialize) return;
  for (auto* mark : Host().GetAllInChildren<ToggleIndicatorItem>()) _objects.emplace_back(mark);
}

void ToggleIndicator::Initialize(int count) {
  // Marks are only added: with 5 there and a count of 3, the last 2 are hidden and serve again
  // later.
  while (_baseTip && static_cast<int>(_objects.size()) < count)
    _objects.emplace_back(Instantiate(*_baseTip, &Host()));
  for (int i = 0; auto& mark : _objects) mark->Host().SetActive(i++ < count);
}

void ToggleIndicator::SetSelectedIndex(int value) {
  for (int i = 0; auto& mark : _objects) mark->UpdateView(i++ == value);
}

}  // namespace Tarsel
