/*
 * Sets two pieces of equipment side by side and answers with the player's choice and the piece it
 * concerns. Each side is a view that pages through its own list; a page change publishes the piece
 * first and then fills the texts, icons and status. The popup follows the candidate side for the
 * piece on show, and both sides for a tap on the ability, which closes it with Conversion. It
 * subscribes before the sides are filled, because the first fill already publishes the candidate.
 */
#include "popups/inventory/popup_equip_compare.h"

#include "popups/inventory/equip_detail_info_view.h"
#include "ui/kit/popup_kit.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(PopupEquipCompareDetailView);
REGISTER_COMPONENT(PopupEquipCompare);

namespace {

// Pieces without data match nothing, not even each other. Weapon types are compared only where
// both are weapons.
bool IsSameKind(const UserEquipModel& a, const UserEquipModel& b) {
  if (!a.DataEquip || !b.DataEquip || a.DataEquip->EquipType != b.DataEquip->EquipType) return false;
  return !a.IsWeapon() || !b.IsWeapon() || a.GetDataWeapon()->WeaponType == b.GetDataWeapon()->WeaponType;
}

}  // namespace

Stream<HeldEquip> PopupEquipCompareDetailView::OnClickAbility() const {
  // The tapped ability's own value is dropped. The index is read at the tap, not at the
  // subscription, so the answer is the piece then on show.
  return _skillAbilityView->OnClickAbility().Map(
      [this](const AbilityView::EquipPtr&) { return _equipModels[static_cast<size_t>(_index)]; });
}

Task<> PopupEquipCompareDetailView::InitializeAsync(HeldEquip userEquipModel, HeldEquips items) {
  _equipModels = std::move(items);
  std::erase_if(_equipModels, [&](auto& piece) { return !IsSameKind(*piece, *userEquipModel); });
  auto given = std::ranges::find(_equipModels, userEquipModel->Uid, &UserEquipModel::Uid);
  // A piece missing from the list goes in front. This keeps the list filled, which the remainder
  // in ChangeEquipItem needs.
  if (given == _equipModels.end()) given = _equipModels.insert(_equipModels.begin(), userEquipModel);
  Ui::Show(_prevButton, _equipModels.size() > 1);
  Ui::Show(_nextButton, _equipModels.size() > 1);
  OnTap(_prevButton, this, [this] { return ChangeEquipItem(_index - 1); });
  OnTap(_nextButton, this, [this] { return ChangeEquipItem(_index + 1); });
  return ChangeEquipItem(static_cast<int>(given - _equipModels.begin()));
}

Task<> PopupEquipCompareDetailView::ChangeEquipItem(int index) {
  int count = static_cast<int>(_equipModels.size());
  // Steps past either end wrap round: of 3 pieces, index -1 gives 2 and index 3 gives 0.
  _index = (index + count) % count;
  auto piece = _equipModels[static_cast<size_t>(_index)];
  _subjectSelectItem.Publish(piece);
  return UpdateData(piece);
}

Task<> PopupEquipCompareDetailView::UpdateData(HeldEquip piece) {
  auto equip = piece->DataEquip;
  Ui::Text(_itemGrade, EquipGradeLine(*equip));
  Ui::Text(_itemName, equip->Name());
  Ui::Text(_itemLevel, fmt::format("<style=noneMax>{}</style>/{}", equip->Level(), equip->MaxLevel()));
  _equipStatusView->Initialize(*equip, false);
  InitializePrivateWeaponSkill(*piece);
  auto wearer = UserCharacterUseCase().GetEquippedCharacter(piece->Uid);
  Ui::ShowBlockOf(_equippedCharacter, wearer != nullptr);
  if (wearer) Ui::Picture(_equippedCharacter, Icon::Of(*wearer->DataCharacter->Master));
  co_await _skillAbilityView->InitializeAsync(equip);
  co_await _equipIconView->InitializeAsync(piece);
}

void PopupEquipCompareDetailView::InitializePrivateWeaponSkill(const UserEquipModel& piece) {
  auto weapon = piece.GetDataWeapon();
  bool hasText = weapon && !weapon->WeaponMaster->PrivateDescKey.empty();
  Ui::Show(_privateWeaponSkill, hasText);
  if (hasText) Ui::Localized(_privateWeaponSkillText, weapon->WeaponMaster->PrivateDescKey);
}

Task<PopupEquipCompare::Answer> PopupEquipCompare::ShowAsync(HeldEquip equipItemModel,
                                                             HeldEquip selectItemModel, HeldEquips items) {
  auto block = HoldInput();
  _selectItemDetailView->OnSelectItem()
      .Subscribe([this](const HeldEquip& piece) { _selectItem = piece; })
      .AddTo(*this);
  _equipItemDetailView->OnClickAbility()
      .Merge(_selectItemDetailView->OnClickAbility())
      .Subscribe([this](const HeldEquip& piece) {
        _selectItem = piece;
        Close(static_cast<int>(Choice::Conversion));
      })
      .AddTo(*this);
  // With no list this side holds just the given piece, so its arrows stay hidden.
  co_await _equipItemDetailView->InitializeAsync(equipItemModel, HeldEquips());
  co_await _selectItemDetailView->InitializeAsync(selectItemModel, items);
  CloseOn(_equipButton, static_cast<int>(Choice::Equip));
  block.Release();
  int id = co_await ShowAndWaitAsync();
  // A dismissal has no Choice of its own and is turned into Close; the candidate last shown still
  // goes along.
  co_return Answer{id == Dismissed ? Choice::Close : static_cast<Choice>(id), _selectItem};
}

}  // namespace Korvane
