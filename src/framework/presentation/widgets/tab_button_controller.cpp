/*
 * Runs a bar of tabs and the contents that belong to them. A click leads through the subscription
 * made in ListenTo to Toggle, which updates the look of all tabs, stores the index and then
 * switches the contents. Tabs are known by their place in _buttons, and _contents uses the same
 * numbers.
 */
#include "framework/presentation/widgets/tab_button_controller.h"

#include "framework/upward.h"

namespace Tarsel {

REGISTER_COMPONENT(TabButtonView);
REGISTER_COMPONENT(TabButtonController);

void TabButtonView::UpdateView(bool isSelect) {
  // The selected tab takes no clicks, so a second touch neither sounds nor toggles again.
  if (_button) _button->interactable = !isSelect;
  for (auto& part : _actives)
    if (part) part->SetActive(isSelect);
  for (auto& part : _inactives)
    if (part) part->SetActive(!isSelect);
}

void TabButtonController::OnCreated() {
  for (int i = 0; i < TabCount(); ++i) ListenTo(i);
}

void TabButtonController::ListenTo(int index) {
  auto& tab = _buttons[static_cast<size_t>(index)];
  if (!tab || !tab->_button) return;
  tab->OnClick()
      .Subscribe([this, index] {
        // The sound belongs to the click; a Toggle called by code is silent.
        PlaySoundEffect("Touch");
        Toggle(index);
      })
      .AddTo(*this);
}

void TabButtonController::AddTabButton(TabButtonView& tabButton) {
  _buttons.push_back(&tabButton);
  ListenTo(TabCount() - 1);
}

void TabButtonController::AddContent(int tabIndex, Object& content) {
  _isAutoUpdateContent = true;
  auto index = static_cast<size_t>(tabIndex);
  // Content for tab 3 in an empty list makes four entries, the first three without objects. The
  // index must not be negative.
  if (_contents.size() <= index) _contents.resize(index + 1);
  _contents[index]._contents.push_back(&content);
}

void TabButtonController::Toggle(int index) {
  for (int i = 0; i < TabCount(); ++i)
    if (auto& tab = _buttons[static_cast<size_t>(i)]) tab->UpdateView(i == index);
  // Has to be set before UpdateContent, which reads it. An index without a tab, such as -1, leaves
  // no tab selected and hides all contents.
  _tabIndex = index;
  if (_isAutoUpdateContent) UpdateContent();
}

void TabButtonController::UpdateContent() {
  auto show = [](const ContentList& list, bool shown) {
    for (auto& content : list._contents)
      if (content) content->SetActive(shown);
  };
  // The same object may belong to several tabs.
  for (auto& list : _contents) show(list, false);
  auto index = static_cast<size_t>(_tabIndex.Value());
  if (index < _contents.size()) show(_contents[index], true);
}

}  // namespace Tarsel
