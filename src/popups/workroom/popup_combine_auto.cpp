/*
 * Shows the proposed fusion sets as rows with a toggle each and gives back those that are ticked
 * when the player confirms. ChooseAsync fills the rows, and AddTick subscribes to their toggles.
 * The ticks live in _isTicked, from which ShowChoice sets the toggles, the toggle for all and the
 * look of the button.
 */
#include "popups/workroom/popup_combine_auto.h"

#include "userdata/equipment/user_equip_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupCombineAutoViewItem);
REGISTER_COMPONENT(PopupCombineAutoViewItem_Equip);
REGISTER_COMPONENT(PopupCombineAuto);
REGISTER_COMPONENT(PopupCombineAuto_Equip);

void PopupCombineAutoViewItem::Initialize(const FusionHero& main, const FusionHeroes& recipes) {
  _mainCardView->Initialize(main);
  Ui::FillSlots(_recipeCardView, recipes, [](CharacterCardView& card, auto& hero) { card.Initialize(hero); });
  _resultCardView->Initialize(HeroFusion::Preview(*main));
}

void PopupCombineAutoViewItem_Equip::Initialize(const HeldEquip& main, const HeldEquips& recipes) {
  _mainCardView->Initialize(main->DataEquip);
  // The index stops at the number of materials, so the icons left over are emptied and marked as
  // not in use.
  for (size_t i = 0; auto& icon : _recipeCardView) {
    icon->SetNotUse(i >= recipes.size());
    if (i < recipes.size())
      icon->Initialize(recipes[i++]->DataEquip);
    else
      icon->SetEmpty();
  }
  if (auto result = EquipFusion::Preview(*main)) _resultCardView->Initialize(result->DataEquip);
}

// The body can stay in this file because both ShowAsync below, which instantiate it, are here too.
template <class RowView, class Batch>
Task<Batch> PopupCombineAutoBase::ChooseAsync(Ptr<RowView> original, Batch proposal) {
  Ui::FillCopies(original, proposal, [this](RowView& row, auto& set) {
    row.Initialize(set.Base, set.Materials);
    AddTick(row._selectToggle,
            std::ranges::all_of(set.Materials, [](auto& material) { return material->Level <= 1; }));
  });
  ShowChoice();
  _allSelectToggle->Changes().Subscribe([this](bool isOn) { TickAll(isOn); }).AddTo(*this);
  OnTap(_autoCombineBtn, this, [this] {
    if (IsAnyTicked()) Close(Confirmed);
  });

  Batch chosen;
  // AddTick ran once for each set, so the ticks have the order of the proposal.
  if (co_await ShowAndWaitAsync() == Confirmed)
    for (size_t i = 0; i < proposal.size(); ++i)
      if (_isTicked[i]) chosen.push_back(proposal[i]);
  co_return chosen;
}

void PopupCombineAutoBase::AddTick(Ptr<Toggle> toggle, bool isTicked) {
  toggle->Changes()
      .Subscribe([this, index = _toggles.size()](bool isOn) {
        PlaySoundEffect("touch");
        _isTicked[index] = isOn;
        ShowChoice();
      })
      .AddTo(*this);
  _toggles.push_back(toggle);
  _isTicked.push_back(isTicked);
}

void PopupCombineAutoBase::TickAll(bool isTicked) {
  PlaySoundEffect("touch");
  _isTicked.assign(_isTicked.size(), isTicked);
  ShowChoice();
}

void PopupCombineAutoBase::ShowChoice() {
  // Set silently, since a change that was reported would come back here through AddTick or
  // TickAll.
  for (size_t i = 0; i < _toggles.size(); ++i) _toggles[i]->SetSilently(_isTicked[i]);
  _allSelectToggle->SetSilently(std::ranges::count(_isTicked, false) == 0);
  _autoCombineBtn->SetButtonType(ButtonTypeOf(IsAnyTicked()));
}

Task<HeroFusionBatch> PopupCombineAuto::ShowAsync(HeroFusionBatch proposal) {
  return ChooseAsync(_cardViewTemplete, std::move(proposal));
}

Task<EquipFusionBatch> PopupCombineAuto_Equip::ShowAsync(EquipFusionBatch proposal) {
  return ChooseAsync(_cardViewTemplete, std::move(proposal));
}

}  // namespace Korvane
