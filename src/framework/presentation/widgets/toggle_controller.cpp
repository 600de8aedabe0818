/*
 * Runs a bar of toggles and remembers which one is selected. A toggle that turns on, by touch or
 * through Toggle, reaches the handler made in ListenToNew, and that handler alone plays the sound,
 * stores the index and publishes ChangeToggle. ToggleWithoutNotify goes round it and stores the
 * index itself. Toggles, red dots and type switchers are matched by their place in their lists.
 */
#include "framework/presentation/widgets/toggle_controller.h"

#include "engine/templates/template.h"
#include "framework/upward.h"

namespace Tarsel {

REGISTER_COMPONENT(ToggleView);
REGISTER_COMPONENT(ToggleController);

void ToggleView::Initialize(const std::string& text, bool isShowRedDot, const std::string& count,
                            bool changeName) {
  if (changeName) Host().SetName(text);
  if (_text) _text->text = text;
  if (_redDot) _redDot->SetActive(isShowRedDot);
  UpdateCount(count);
}

void ToggleView::UpdateCount(const std::string& count) {
  if (_count) _count->text = count;
}

namespace {

template <class T>
T* At(const std::vector<Ptr<T>>& list, int index) {
  // Gives null both for an index out of range and for an empty entry, so callers need a single
  // check.
  return index >= 0 && index < static_cast<int>(list.size()) ? list[static_cast<size_t>(index)].Get()
                                                             : nullptr;
}

}  // namespace

engine::Toggle* ToggleController::ToggleAt(int index) const { return At(_toggles, index); }

void ToggleController::OnCreated() { ListenToNew(); }

void ToggleController::ListenToNew() {
  // OnCreated and AddToggle both come here, and _heard makes sure that a tab already passed isn't
  // subscribed again. An empty entry counts as passed too.
  for (; _heard < Count(); ++_heard) {
    auto* toggle = ToggleAt(_heard);
    if (!toggle) continue;
    toggle->Changes()
        .Subscribe([this, index = _heard](bool isOn) {
          // Selecting a tab also turns another off, which is no news. Since the index starts at 0,
          // tab 0 turning on first tells nobody.
          if (!isOn || index == _toggleIndex) return;
          PlaySoundEffect("Touch");
          // Stored before publishing, so a listener that asks for ToggleIndex gets the new one.
          _toggleIndex = index;
          ChangeToggle.Publish(index);
        })
        .AddTo(*this);
  }
}

std::string ToggleController::CurrentToggleName() const {
  auto* toggle = ToggleAt(_toggleIndex);
  return toggle ? toggle->Host().Name() : "";
}

ToggleView* ToggleController::AddToggle() {
  if (!_toggleTemplate) return nullptr;
  // The template only serves for copying and stays hidden, so each copy has to be made active.
  _toggleTemplate->Host().SetActive(false);
  auto& view = Instantiate(*_toggleTemplate, _toggleTemplate->Host().Parent());
  view.Host().SetActive(true);
  if (view.Toggle()) AddToggle(*view.Toggle());
  // A view without a red dot adds an empty entry, which keeps the places of later ones.
  _redDots.emplace_back(view.RedDot());
  return &view;
}

void ToggleController::AddToggle(engine::Toggle& toggle) {
  _toggles.push_back(&toggle);
  ListenToNew();
}

void ToggleController::DestroyToggles() {
  for (auto& toggle : _toggles)
    if (toggle) toggle->Host().Destroy();
  _toggles.clear();
  _redDots.clear();
  // If this stayed at 3, the next three tabs would count as heard and their changes would go
  // unnoticed.
  _heard = 0;
}

void ToggleController::Toggle(int index) {
  if (auto* toggle = ToggleAt(index)) toggle->Set(true);
}

void ToggleController::ToggleWithoutNotify(int index) {
  auto* toggle = ToggleAt(index);
  // Leaves before any tab is changed, so a wrong index doesn't clear the selection.
  if (!toggle) return;
  // The tabs of a screen that hasn't been shown yet don't know their group.
  for (auto& tab : _toggles)
    if (tab) tab->SetSilently(tab.Get() == toggle);
  _toggleIndex = index;
}

void ToggleController::ShowToggle(int index) {
  if (auto* toggle = ToggleAt(index)) toggle->Host().SetActive(true);
}

void ToggleController::HideToggle(int index) {
  // Hiding the selected tab doesn't change the selection.
  if (auto* toggle = ToggleAt(index)) toggle->Host().SetActive(false);
}

void ToggleController::SetRedDot(int index, bool isShow) {
  if (auto* redDot = At(_redDots, index)) redDot->SetActive(isShow);
}

void ToggleController::SetToggleTypeSetting(int index, int type, bool bProcess) {
  if (auto* look = At(_toggleTabType, index)) look->Active(type);
  // Here 0 stands for bProcess and 1 for its opposite, while the list above gets the type as it
  // is.
  if (auto* look = At(_tabCompleteType, index)) look->Active(bProcess ? 0 : 1);
}

}  // namespace Tarsel
