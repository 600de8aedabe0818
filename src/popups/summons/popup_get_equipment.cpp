/*
 * Runs the reveal of summoned equipment as a small state machine shared with the animator.
 * RevealNext starts a piece and clears _isIdle, OnIdle sets it again when the animation reports
 * rest, and _index walks through _equips in between. A single piece ends in OnIdle with the result
 * buttons, several end in ShowOverview, and the result button tapped then becomes the Answer that
 * ShowAsync returns.
 */
#include "popups/summons/popup_get_equipment.h"

#include "engine/core/random.h"
#include "popups/inventory/popup_equip_detail.h"
#include "ui/kit/popup_kit.h"
#include "userdata/equipment/user_equip_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupGetEquipment);

namespace {

bool IsUniquePiece(const DataEquip& equip) { return equip.Grade() >= 4; }

// The configuration has the chance in per mille.
bool HappensByChance(const std::string& key) {
  // A missing key counts as 0, and no draw falls below that. With 300, draws from 0 to 299
  // succeed.
  return Random::Range(0, 1000) < GlobalConfigMaster::GetInt(key, 0);
}

}  // namespace

Task<PopupGetEquipment::Answer> PopupGetEquipment::ShowAsync(
    bool isSelectGacha, std::vector<Shared<UserEquipModel>> equipModels) {
  _heldEquips = std::move(equipModels);
  std::vector<Shared<DataEquip>> equips;
  for (auto& model : _heldEquips) equips.push_back(model->DataEquip);
  return ShowAsync(isSelectGacha, std::move(equips));
}

Task<PopupGetEquipment::Answer> PopupGetEquipment::ShowAsync(bool isSelectGacha,
                                                             std::vector<Shared<DataEquip>> equips) {
  SetDisableBackKey(true);
  _isSelectGacha = isSelectGacha;
  _equips = std::move(equips);
  Ui::Hide(_allSkip);
  SetResultButtons(false);
  FillOverview();
  bool hasUnique = std::ranges::any_of(_equips, [](auto& equip) { return IsUniquePiece(*equip); });
  // The hint at a unique piece is itself left to chance, so a plain bag may still hold one.
  Ui::Look(_bagGradeEffect, hasUnique && HappensByChance("UniqueEquipDecideDirection") ? 1 : 0);

  OnTap(_skip, this, &PopupGetEquipment::RevealNext);
  OnTap(_allSkip, this, &PopupGetEquipment::ShowOverview);
  CloseOn(_buyOne, static_cast<int>(Answer::BuyOne));
  CloseOn(_buyTen, static_cast<int>(Answer::BuyTen));
  CloseOn(_retry, static_cast<int>(Answer::Retry));
  CloseOn(_confirm, static_cast<int>(Answer::Confirm));
  co_return static_cast<Answer>(co_await ShowAndWaitAsync());
}

void PopupGetEquipment::FillOverview() {
  Ui::Show(_resultEquip, IsSingle());
  OnTap(_resultEquip, this, [this] { return ShowDetailAsync(0); });
  Ui::FillSlots(_resultEquips, _equips, [this](EquipIconView& icon, const auto& equip, int index) {
    icon.Initialize(equip);
    OnTap(icon.OnClick(), this, [this, index] { return ShowDetailAsync(static_cast<size_t>(index)); });
  });
}

// A tap either hastens a running reveal or, at rest, starts the next step. With two pieces, the
// taps at rest show piece 0, then piece 1, and the third finds _index at 2 and goes to the
// overview.
void PopupGetEquipment::RevealNext() {
  // During a reveal, the trigger hastens it.
  if (!std::exchange(_isIdle, false)) return _animator->SetTrigger("Next");
  if (_index >= _equips.size()) return ShowOverview();
  auto& equip = *_equips[_index++];
  Ui::Show(_allSkip, !IsSingle());
  SetEquip(equip);
  _animator->SetBool("Fake", IsUniquePiece(equip) && HappensByChance("UniqueEquipChangeDirection"));
  _animator->SetTrigger("Next");
}

void PopupGetEquipment::SetEquip(const DataEquip& equip) {
  Ui::Picture(_icon, Icon::Of(equip));
  Ui::Picture(_type, Icon::EquipType(equip.GetEquipTypeString()));
  Ui::Text(_grade,
           fmt::format("<style=TBD_{}> {}</style>", equip.Grade(), Localize::Get(equip.Master->Rarity)));
  Ui::Text(_name, equip.Name());
  Ui::Look(_equipGradeEffect, equip.Grade() - 1);
}

void PopupGetEquipment::OnIdle() {
  _animator->ResetTrigger("Next");  // a tap that came too late to hasten anything
  _isIdle = true;
  if (!IsSingle()) return;
  Ui::Hide(_skip);
  SetResultButtons(true);
}

void PopupGetEquipment::ShowOverview() {
  Ui::Hide(_allSkip);
  Ui::Hide(_skip);
  SetResultButtons(true);
  _animator->SetTrigger("Result");
}

// A selectable summon gets confirm and retry, any other gets the purchase and close buttons; false
// hides both sets.
void PopupGetEquipment::SetResultButtons(bool isShow) {
  Ui::Show(_buyOne, isShow && !_isSelectGacha);
  Ui::Show(_buyTen, isShow && !_isSelectGacha);
  Ui::Show(_closeButton, isShow && !_isSelectGacha);
  Ui::Show(_confirm, isShow && _isSelectGacha);
  Ui::Show(_retry, isShow && _isSelectGacha);
}

Task<> PopupGetEquipment::ShowDetailAsync(size_t index) {
  using enum PopupEquipDetail::ResultInput;
  auto input = co_await OpenPopupAsync<PopupEquipDetail>(_equips[index], int64_t{0});
  if (input == Close) co_return;
  // The base is named because the enumerator Close, brought in by using enum, hides the method
  // here.
  PopupBase::Close();
  // _heldEquips is empty when the popup was opened with plain DataEquip, so the index is checked
  // against it.
  if (input == MoveSceneConversion && index < _heldEquips.size()) SceneMove::ToConversion(_heldEquips[index]);
}

}  // namespace Korvane
