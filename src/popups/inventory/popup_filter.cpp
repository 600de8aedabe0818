/*
 * Edits flags through toggles in two popups, one for a tab of the bag and one for a list of
 * heroes. Both store the given flags in `_filterDic` first and then bind the toggles to the
 * vectors in it, so a tap changes the member directly. At closing they differ: one gives its input
 * back unless confirmed, the other gives `_filterDic` in any case.
 */
#include "popups/inventory/popup_filter.h"

#include "common/presenter/scene_presenter_base.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupSelectFilter);
REGISTER_COMPONENT(PopupFilter);

namespace {

using FlagToggles = std::vector<Ptr<Toggle>>;

// The toggles show the flags, which belong to their owner, and write to them from now on.
void BindFlags(const FlagToggles& toggles, std::vector<bool>& flags, Living& owner) {
  // The subscriptions hold a reference to `flags`, so the vector must not be replaced or removed
  // while they last. `at` throws where there are more toggles than flags.
  for (size_t i = 0; i < toggles.size(); ++i) {
    toggles[i]->SetSilently(flags.at(i));
    toggles[i]->Changes().Subscribe([&flags, i](bool isOn) { flags[i] = isOn; }).AddTo(owner);
  }
}

void SwitchOff(const FlagToggles& toggles) {
  for (auto& toggle : toggles) toggle->Set(false);
}

}  // namespace

Task<InventoryFilter> PopupSelectFilter::ShowAsync(E_InventoryTabType tabType, InventoryFilter backValues) {
  using enum InventorySortFilterType;
  // Copied, not moved: `backValues` is still needed as the answer when the player doesn't confirm.
  _filterDic = backValues;
  Ui::Look(_gradeNames, tabType == E_InventoryTabType::Select ? 1 : 0);
  BindFlags(_gradeToggles, _filterDic.at(Grade), *this);
  Ui::Show(_itemTypeObj, _filterDic.contains(Weapon));
  if (_filterDic.contains(Weapon)) BindFlags(_itemTypeToggles, _filterDic.at(Weapon), *this);
  OnTap(_cancelBtn, this, &PopupSelectFilter::ResetAllFilter);
  CloseOn(_confirmBtn, Confirmed);
  bool isConfirmed = co_await ShowAndWaitAsync() == Confirmed;
  co_return isConfirmed ? _filterDic : backValues;
}

void PopupSelectFilter::ResetAllFilter() {
  SwitchOff(_gradeToggles);
  SwitchOff(_itemTypeToggles);
}

Task<HeroFilter> PopupFilter::ShowAsync(HeroFilter backValues) {
  auto* presenter = dynamic_cast<ScenePresenterBase*>(SceneManager::CurrentScene());
  // Invalid equals none of the scenes below, so without such a presenter all three groups are
  // shown.
  auto scene = presenter ? presenter->Scene() : E_Scene::Invalid;
  Ui::Show(_invenObj, scene != E_Scene::ScRevenentList);
  Ui::Show(_rarityObj, scene != E_Scene::ScRevenentCollection);
  Ui::Show(_elementObj, scene != E_Scene::ScRevenentList && scene != E_Scene::ScRevenentCollection);
  SetDic(std::move(backValues));
  OnTap(_cancelBtn, this, &PopupFilter::ResetAllFilter);
  CloseOn(_confirmBtn, Confirmed);
  co_await ShowAndWaitAsync();
  co_return _filterDic;
}

void PopupFilter::SetDic(HeroFilter backValues) {
  _filterDic = std::move(backValues);
  BindFlags(_invenToggles, _filterDic.at(FilterType::Inven), *this);
  BindFlags(_gradeToggles, _filterDic.at(FilterType::Grade), *this);
  BindFlags(_weaponToggles, _filterDic.at(FilterType::Weapon), *this);
  BindFlags(_attributeToggles, _filterDic.at(FilterType::Attribute), *this);
  // For i = 0 `other` is toggle 1, for i = 1 it is toggle 0. Only switching on has an effect on
  // the other, so the two don't chase each other.
  for (size_t i : {0u, 1u}) {
    _invenToggles.at(i)
        ->Values()
        .Subscribe([other = _invenToggles.at(1 - i)](bool isOn) {
          if (isOn) other->Set(false);
        })
        .AddTo(*this);
  }
}

void PopupFilter::ResetAllFilter() {
  for (auto* toggles : {&_invenToggles, &_gradeToggles, &_weaponToggles, &_attributeToggles})
    SwitchOff(*toggles);
}

}  // namespace Korvane
