/*
 * Runs the equipment tab: the hero's slots with their marks and red dots, and the list of pieces
 * to fill them from. Taps on either side leave as one stream of EquipClick, where a listed piece
 * is given the slot it would go to. The marked slot steers that choice and the compare button. The
 * list is always filtered and sorted anew from the stored pieces, for the slot and hero that were
 * set last.
 */
#include "scenes/heroes/sc_character_equipment_view.h"

#include "data/enums/conversions.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_COMPONENT(ScCharacterEquipsViewItem);
REGISTER_COMPONENT(ScCharacterEquipsView);
REGISTER_COMPONENT(ScCharacterEquipmentView);

namespace {

bool HasSpareFor(E_EquipSlot slot, E_WeaponType weaponType) {
  // Pieces worn by any hero don't count, nor do those this weapon type can't wield.
  return std::ranges::any_of(UserEquipUseCase().GetAll(ConvertEquipType(slot)), [&](auto& piece) {
    return piece->RevenantIdx == 0 && CanWield(weaponType, *piece);
  });
}

bool CanBeImproved(const UserEquipModel& worn) {
  UserEquipUseCase bag;
  return worn.IsLevelUpAvailable() || worn.IsEmptySubSkillSlot() || bag.GetBetterThanPerformance(worn) ||
         bag.CanFusion(worn);
}

}  // namespace

// ── Slots ──

Stream<EquipClick> ScCharacterEquipsViewItem::OnClick() const {
  return _iconView->OnClickEquip().Map(
      [this](const auto&) { return EquipClick{.Slot = _equipSlot, .Equip = Data, .IsWorn = !IsEmpty()}; });
}

Stream<EquipClick> ScCharacterEquipsView::OnClick() const {
  Stream<EquipClick> clicks;
  for (auto& slot : _equipViews) clicks = clicks.Merge(slot->OnClick());
  return clicks;
}

Stream<E_EquipSlot> ScCharacterEquipsView::OnClickCompare() const {
  // The mark is read when the button is pressed, not when this is called.
  return _compareButton->OnClickEvent().Map([this](Unit) { return _marked; });
}

void ScCharacterEquipsView::OnCreated() {
  OnClick().Subscribe([this](const EquipClick& click) { Mark(click.Slot); }).AddTo(*this);
  // Shows the starting mark before anything has been tapped.
  Mark(_marked);
}

E_EquipSlot ScCharacterEquipsView::SlotFor(const UserEquipModel& piece) const {
  auto type = piece.DataEquip->EquipType;
  // With the right ring slot marked, a ring goes there; with the weapon marked, it goes to the
  // slot ConvertEquipSlot names for rings.
  return ConvertEquipType(_marked) == type ? _marked : ConvertEquipSlot(type);
}

void ScCharacterEquipsView::Mark(E_EquipSlot slot) {
  _marked = slot;
  for (auto& view : _equipViews) Ui::Show(view->_chosen, view->_equipSlot == slot);
}

Task<> ScCharacterEquipsView::InitializeAsync(HeroPtr hero) {
  // The fills are collected and awaited only after the loop, so no red dot waits for another
  // slot's icon.
  std::vector<Task<>> fills;
  for (auto& view : _equipViews) {
    auto& worn = hero->GetEquip(view->_equipSlot);
    fills.push_back(view->InitializeAsync(worn, view->_equipSlot, hero->WeaponType()));
    // A worn piece is judged by what can be done with it, an empty slot by whether something could
    // fill it.
    view->ShowRedDot(worn ? CanBeImproved(*worn) : HasSpareFor(view->_equipSlot, hero->WeaponType()));
  }
  for (auto& fill : fills) co_await fill;
}

// ── The tab ──

void ScCharacterEquipmentView::OnCreated() {
  _filterEquipment->Initialize();
  OnTap(_filterEquipment->OnClickSortDropdown(), this, [this](int sortType) {
    SoundExtension::Play(E_Se::Touch);
    // The dropdown's number is taken as the enum value, so its options must follow the order of
    // E_InventorySort.
    Sort(static_cast<E_InventorySort>(sortType));
  });
}

Stream<EquipClick> ScCharacterEquipmentView::OnClickEquip() const {
  return _characterEquipsView->OnClick().Merge(_equipListView->OnClick().Map([this](const PiecePtr& piece) {
    // A piece that another hero wears is not IsWorn here, and nothing is before a hero has been
    // set.
    return EquipClick{.Slot = _characterEquipsView->SlotFor(*piece),
                      .Equip = piece,
                      .IsWorn = _userCharacterModel && piece->RevenantIdx == _userCharacterModel->Uid};
  }));
}

Task<> ScCharacterEquipmentView::InitializeAsync(HeroPtr characterModel) {
  _userCharacterModel = characterModel;
  return _characterEquipsView->InitializeAsync(characterModel);
}

Task<> ScCharacterEquipmentView::InitializeAsync_EquipmentList(Pieces equipModels) {
  _equipModels = std::move(equipModels);
  // Uses the hero set last, so InitializeAsync should come first when he changes.
  return Initialize_EquipmentListAsync(_userCharacterModel, E_EquipSlot::Invalid);
}

Task<> ScCharacterEquipmentView::Initialize_EquipmentListAsync(HeroPtr userCharacterModel, E_EquipSlot slot) {
  _userCharacterModel = std::move(userCharacterModel);
  _listedSlot = slot;
  // Set silently, since the next line sorts anyway.
  _filterEquipment->SortDropdown()->SetSilently(0);
  Sort(E_InventorySort::Rarity);
  return Task<>::FromResult();
}

void ScCharacterEquipmentView::Sort(E_InventorySort sortType) {
  // Filters the full stock each time, so pieces hidden for one slot return for the next.
  auto fitting =
      ObjFilterEquipment::Filter(_equipModels, ConvertEquipType(_listedSlot), E_EquipGrade::Default);
  // Whatever doesn't fit is already gone, so Invalid keeps the list from dimming anything.
  _equipListView->Show(ObjFilterEquipment::Sort(fitting, sortType, true, _userCharacterModel.get()),
                       E_EquipSlot::Invalid);
}

}  // namespace Korvane
