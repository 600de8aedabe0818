/*
 * Shows one piece of equipment, either as plain information or with the buttons for a held one.
 * The second form keeps the models, connects the buttons and draws everything from _equipModel. An
 * action that waits for a popup or a request then refreshes the view and publishes to a subject,
 * so that the owner can follow the change.
 */
#include "popups/inventory/equip_detail_info_view.h"

#include "api/equip/equip_use_cases.h"
#include "popups/inventory/popup_equip_conversion.h"
#include "popups/inventory/popup_equip_reset.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(EquipDetailInfoView);

std::string EquipGradeLine(const DataEquip& equip) {
  return Localize::Get("SYSTEM_COMMON_TXT_EQUIPCATEGORY",
                       {Localize::Get(equip.Master->Rarity), Localize::Get(equip.Master->EquipTypeKey)});
}

Stream<Unit> EquipDetailInfoView::OnClickAbility() const {
  return _abilityView->OnClickAbility().Map([](const AbilityView::EquipPtr&) { return Unit(); });
}

// _equipModel is not set in this form, so nothing on this path may call UpdateViewAsync or
// UpdateButtons, which read it.
Task<> EquipDetailInfoView::InitializeForInfo(Shared<DataEquip> dataEquip) {
  Ui::Hide(_buttonRoot);
  Ui::Hide(_lock);
  Ui::Hide(_equippedCharacter);
  return ShowPieceAsync(std::move(dataEquip));
}

Task<> EquipDetailInfoView::InitializeForLevelUp(std::shared_ptr<UserDataModel> userModel,
                                                 HeldEquip equipModel) {
  _userModel = std::move(userModel);
  _equipModel = std::move(equipModel);
  // Stays hidden until UpdateEquippedCharacterIcon finds a wearer.
  Ui::Hide(_equippedCharacter);
  OnTap(_levelUpButton, this, &EquipDetailInfoView::LevelUpAsync);
  OnTap(_conversionButton, this, &EquipDetailInfoView::ConvertAsync);
  OnTap(_fusionButton, this, [this] { _subjectClickFusion.Publish(); });
  OnTap(_resetButton, this, &EquipDetailInfoView::ResetAsync);
  OnTap(_lock->Changes(), this, &EquipDetailInfoView::LockAsync);
  // A second call would subscribe again, and one change would then be taken twice.
  _abilityView->OnOptionChanged()
      .Subscribe([this](const HeldEquip& piece) { TakeNewOptions(piece); })
      .AddTo(*this);
  _popupEquipLevelup->OnSuccessLevelUp().Subscribe([this] { TakeNewLevel(); }).AddTo(*this);
  return UpdateViewAsync();
}

void EquipDetailInfoView::UpdateEquippedCharacterIcon(int64_t equipUid) {
  auto hero = UserCharacterUseCase().GetEquippedCharacter(equipUid);
  Ui::Show(_equippedCharacter, hero != nullptr);
  if (!hero) return;
  OnTap(_equippedCharacter, this, [this] {
    // Published first, since closing all popups may take this view with it.
    _subjectClickWearer.Publish();
    App::Popup->CloseAllPopup();
  });
  _equippedCharacter->InitializeAsync(hero).Forget();
}

void EquipDetailInfoView::SetEquipBaseText(const DataEquip& equip) {
  Ui::Text(_gradeName, EquipGradeLine(equip));
  Ui::Text(_name, equip.Name());
  Ui::Text(_desc, equip.Desc());
  Ui::Text(_battlePower, static_cast<int64_t>(equip.GetBattlePower()));
  Ui::Text(_levelText, equip.Level());
}

Task<> EquipDetailInfoView::ShowPieceAsync(Shared<DataEquip> equip) {
  SetEquipBaseText(*equip);
  _currentStatus->Initialize(*equip, false);
  co_await _abilityView->InitializeAsync(equip);
  // Moved once the abilities are filled in. The last place is the number of children less one:
  // index 3 among four.
  if (_abilityDesc)
    _abilityDesc->SetSiblingIndex(static_cast<int>(_abilityDesc->Parent()->Children().size()) - 1);
  co_await _equipIconView->InitializeAsync(equip, true);
}

Task<> EquipDetailInfoView::UpdateViewAsync() {
  UpdateButtons();
  _popupEquipLevelup->ShowEmbedded(_userModel, _equipModel);
  return ShowPieceAsync(_equipModel->DataEquip);
}

void EquipDetailInfoView::UpdateButtons() {
  auto& piece = *_equipModel;
  // Silent, so that drawing the state isn't taken for a tap on the lock.
  _lock->SetSilently(piece.IsLock);
  // At level 1 there are no levels to take back, so the button is hidden. A locked piece keeps it
  // in its disabled look, and ResetAsync checks the lock again.
  Ui::Show(_resetButton, piece.Level > 1);
  _resetButton->SetButtonType(ButtonTypeOf(!piece.IsLock));
  _levelUpButton->SetButtonType(ButtonTypeOf(!piece.IsMaxLevel()));
  _levelUpButton->SetRedDot(piece.IsLevelUpAvailable());
  _conversionButton->SetRedDot(piece.IsEmptySubSkillSlot());
  _fusionButton->SetRedDot(UserEquipUseCase().CanFusion(piece));
}

void EquipDetailInfoView::TakeNewLevel() {
  UpdateViewAsync().Forget();
  _subjectLevelChanged.Publish();
}

// The piece may come as another model, so it replaces _equipModel before the redraw, and listeners
// are handed it. TakeNewLevel redraws from the model that is already here.
void EquipDetailInfoView::TakeNewOptions(HeldEquip equip) {
  _equipModel = std::move(equip);
  UpdateViewAsync().Forget();
  _subjectEquipChanged.Publish(_equipModel);
}

Task<> EquipDetailInfoView::LevelUpAsync() {
  if (_equipModel->IsMaxLevel()) co_return Ui::Toast("TOASTMSG_NOMORE_EQUIPMENT_UPGRADE");
  // The view may be destroyed while the popup is open, so Alive is asked after the wait and before
  // any member is used. A popup that answers false changes nothing here.
  if (co_await OpenPopupAsync<PopupEquipLevelup>(_userModel, _equipModel) && Alive()) TakeNewLevel();
}

Task<> EquipDetailInfoView::ConvertAsync() {
  auto piece = co_await OpenPopupAsync<PopupEquipConversion>(_userModel, _equipModel, false);
  if (Alive()) TakeNewOptions(piece);
}

Task<> EquipDetailInfoView::ResetAsync() {
  if (_equipModel->IsLock) co_return Ui::Toast("TOASTMSG_LOCK_EQUIP");
  if (co_await OpenPopupAsync<PopupEquipReset>(_userModel, _equipModel) && Alive()) TakeNewLevel();
}

Task<> EquipDetailInfoView::LockAsync(bool isLock) {
  // isLock is the state that the toggle has just taken. Where the model has it already, there is
  // nothing to send.
  if (isLock == _equipModel->IsLock) co_return;
  SoundExtension::Play(E_Se::Touch);
  _lock->SetSilently(_equipModel->IsLock);  // until the server agrees
  co_await Api::Equip::Lock::UseCase::ConnectAsync(_equipModel);
  if (!Alive()) co_return;
  // Reads the lock from the model again, so the toggle and the reset button both follow what the
  // request left there.
  UpdateButtons();
  _subjectLockChanged.Publish();
}

}  // namespace Korvane
