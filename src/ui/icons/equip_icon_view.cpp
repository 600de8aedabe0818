/*
 * Shows a piece of equipment or an empty slot. The ways to fill it meet in `InitializeCommon`,
 * which stores `Data` and resets the parts that an earlier use may have changed; the sign of the
 * type is loaded after that. Marks such as the worn-by hero or the selection are hidden by this
 * reset, so callers set them afterwards. Clicks publish whatever `Data` holds at that moment, null
 * for an empty slot.
 */
#include "ui/icons/equip_icon_view.h"

#include "common/localization/localize.h"
#include "data/enums/conversions.h"
#include "data/rewards/reward_extension.h"
#include "ui/kit/parts.h"
#include "userdata/equipment/user_equip_model.h"

namespace Korvane {

REGISTER_COMPONENT(EquipIconView);

namespace {

// Together with the frame around it.
void ShowWithFrame(const Component& part, bool isShown) {
  part.Host().SetActive(isShown);
  if (auto* frame = part.Host().Parent()) frame->SetActive(isShown);
}

}  // namespace

void EquipIconView::OnCreated() {
  if (_button) _button->OnClickEvent().Subscribe([this] { _subjectClick.Publish(Data); }).AddTo(*this);
}

// Id, level and grade decide; a change in anything else needs a forced fill to show.
bool EquipIconView::IsDifferent(const DataEquip& data) const {
  return !Data || Data->Master->id != data.Master->id || Data->Level() != data.Level() ||
         Data->Grade() != data.Grade();
}

// Needs a piece, as `Data` is read without a check. The lock and the red dot are left as they
// were.
void EquipIconView::InitializeCommon(EquipPtr data) {
  Data = std::move(data);
  // Level 0 shows no number.
  if (_level) _level->text = Data->Level() > 0 ? std::to_string(Data->Level()) : "";
  Ui::Show(_level, Data->Level() > 0);
  Ui::Show(_selected, false);
  Ui::Show(_frameRoot, true);
  Ui::Show(_equippedHeroIcon, false);
  if (tierFrameTypeSetting) tierFrameTypeSetting->Active(static_cast<int>(Data->Rarity) - 1);
  Ui::Show(_tierStar, true);
  if (_tierStar) _tierStar->Initialize(Data->Grade());
  Ui::Show(_name, false);
  Ui::Show(_gradeName, false);
  if (_button) _button->SetIcon(Icon::Of(*Data));
}

Task<> EquipIconView::LoadTypeIconAsync() {
  return UIExtension::LoadIconAsync(_equipTypeIcon, Icon::EquipType(Data->GetEquipTypeString()));
}

Task<> EquipIconView::InitializeAsync(Reward data) {
  // A reward is always drawn anew, even if it looks like the last one.
  return InitializeAsync(RewardExtension::GetDataEquip(data), true);
}

Task<> EquipIconView::InitializeAsync(EquipPtr data, bool forceInitialize) {
  // Null changes nothing here; `SetEmpty` is what clears the slot.
  if (!data || (!forceInitialize && !IsDifferent(*data))) co_return;
  InitializeCommon(data);
  co_await LoadTypeIconAsync();
}

Task<> EquipIconView::InitializeAsync(Shared<UserEquipModel> data, bool forceInitialize) {
  if (!data || !data->DataEquip) co_return;
  // Comes before the fill, which may return early: a piece that looks the same can still have been
  // locked or unlocked.
  ShowLockMarker(data->IsLock);
  co_await InitializeAsync(data->DataEquip, forceInitialize);
}

Task<> EquipIconView::InitializeForSummonAsync(EquipPtr data, bool isResult) {
  InitializeCommon(data);
  // Before the result, grade 4 and up and exclusive weapons stay secret; grade 3 is shown unless
  // it is such a weapon.
  bool isSecret = !isResult && (data->Grade() > 3 || data->IsExclusiveWeapon());
  ShowNames(!isSecret);
  if (_equipTypeIcon) ShowWithFrame(*_equipTypeIcon, !isSecret);
  if (!isSecret) {
    co_await LoadTypeIconAsync();
    co_return;
  }
  // Replaces the real picture, stars and rarity frame that the common part has just set.
  _button->SetIcon("Acquisition", "Ico_Question");
  Ui::Show(_tierStar, false);
  if (tierFrameTypeSetting) tierFrameTypeSetting->Active(0);
}

void EquipIconView::ShowNames(bool isShown) {
  if (_name) {
    _name->text = Data->Name();
    ShowWithFrame(*_name, isShown);
  }
  if (_gradeName) {
    _gradeName->text =
        Localize::Get(fmt::format("TBD_{}", Data->Grade())) + " " + Localize::Get("UI_EQUIP_TXT_GRADE");
    ShowWithFrame(*_gradeName, isShown);
  }
}

void EquipIconView::LoadEquippedCharacterIcon(const Row<RevenantMaster>& revenantMaster) {
  Ui::Show(_equippedHeroIcon, revenantMaster != nullptr);
  if (revenantMaster) UIExtension::LoadIcon(_equippedHeroIcon.Get(), Icon::Of(*revenantMaster));
}

void EquipIconView::SetEmpty() {
  // Without `Data` the next piece counts as different, so even the same one is filled in again and
  // its frame comes back.
  Data = nullptr;
  Ui::Show(_frameRoot, false);
  Ui::Show(_equippedHeroIcon, false);
  Ui::Show(_selected, false);
  if (_level) _level->text = "";
}

void EquipIconView::SetEmpty(E_EquipSlot equipSlot, E_WeaponType weaponType) {
  SetEmpty();
  // A weapon slot shows the kind of weapon, other slots the type of equipment that fits them.
  auto type = equipSlot == E_EquipSlot::Weapon ? EnumName(weaponType) : EnumName(ConvertEquipType(equipSlot));
  UIExtension::LoadIconAsync(_equipTypeIcon, Icon::EquipType(std::string(type))).Forget();
}

void EquipIconView::ShowMarker(bool show) { Ui::Show(_marker, show); }
void EquipIconView::ShowRedDot(bool isShow) { Ui::Show(_redDot, isShow); }
void EquipIconView::Select(bool select) { Ui::Show(_selected, select); }
void EquipIconView::ShowEmpty(bool isShow) { Ui::Show(_empty, isShow); }
void EquipIconView::HideLevelText() { Ui::Show(_level, false); }

void EquipIconView::ShowLockMarker(bool isLock) {
  if (_button) _button->SetLock(isLock);
}

void EquipIconView::SetEtcType(int etc) {
  if (_etcType) _etcType->Active(etc);
}

void EquipIconView::SetSelect(bool isSelect, bool isMain) {
  if (!_select) return;
  _select->SetActive(isSelect);
  if (isSelect && _selectTypeSetting) _selectTypeSetting->Active(isMain ? 0 : 1);
}

}  // namespace Korvane
