/*
 * Opens the detail popup for a piece of equipment and turns the player's answer into requests or a
 * move to another scene. The form that takes the hero first puts the piece on by itself through
 * PutOnAsync, while the other publishes that wish and leaves the rest to its listeners. Both send
 * the request that takes a piece off, and both end by following the two workroom answers.
 */
#include "popups/inventory/equip_detail_popup_use_case.h"

#include "api/equip/equip_use_cases.h"
#include "common/errors/network_error_handler.h"
#include "data/enums/conversions.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {
namespace {

void FollowToWorkroom(const PopupEquipDetail::Answer& answer) {
  if (answer.Input == PopupEquipDetail::ResultInput::MoveSceneConversion)
    SceneMove::ToConversion(answer.Equip);
  if (answer.Input == PopupEquipDetail::ResultInput::MoveSceneFusion) SceneMove::ToFusion(answer.Equip);
}

}  // namespace

Task<bool> PutOnAsync(Shared<UserCharacterModel> hero, HeldEquip piece, E_EquipSlot slot) {
  // RevenantIdx holds the uid of the wearer, so equal uids mean that nothing would change.
  if (piece->RevenantIdx == hero->Uid) co_return false;
  if (!CanWield(hero->WeaponType(), *piece)) {
    co_await Ui::TellAsync("SYSTEM_ERROR_EQUIP_CHANGE_CASE_3");
    co_return false;
  }
  // A no ends it before anything is sent. After a yes the piece comes off its wearer first, and
  // only then goes onto this hero.
  if (UserCharacterUseCase().Has(piece->RevenantIdx)) {
    auto question = Localize::Get("UI_EQUIPLIST_TXT_CHANGE_EQIUP_OTHER_CHARACTER");
    if (!co_await PopupExtension::ShowWarningYesNo(*App::Popup, question)) co_return false;
    co_await Api::Equip::Unequip::UseCase::ConnectAsync(piece);
  }
  std::vector wishes{std::pair(ToEquipSlot(slot), piece)};
  co_await Api::Equip::Change::UseCase::ConnectAsync(hero, wishes);
  SoundExtension::Play(E_Se::Equip);
  co_return true;
}

Task<std::pair<EquipDetailPopupUseCase::ResultInput, HeldEquip>> EquipDetailPopupUseCase::ShowPopupAsync(
    HeroPtr characterModel, HeldEquip equipModel, ResultInput activeButton, E_EquipSlot slot) const {
  if (!equipModel) {
    // Not awaited, so the caller gets its answer while the message is still up.
    Ui::TellAsync("SYSTEM_ERROR_EQUIP_CHANGE_CASE_2").Forget();
    co_return std::pair(ResultInput::Close, equipModel);
  }
  // Must come before the check below, which asks about a real slot.
  if (slot == E_EquipSlot::Invalid) slot = ConvertEquipSlot(equipModel->DataEquip->EquipType);
  // With a piece in that slot already, the button offers Change in place of Equip. PutOnAsync
  // serves both.
  if (activeButton == ResultInput::Equip && characterModel->IsSlotEquiped(slot))
    activeButton = ResultInput::Change;
  auto answer =
      co_await OpenPopupAsync<PopupEquipDetail>(_userModel, equipModel, characterModel, true, activeButton);
  // The popup hands back the piece that it ended with. Opened with A and closed with B, it gives
  // ChangeOption; closed with A, it stays Close.
  if (answer.Input == ResultInput::Close && answer.Equip != equipModel)
    answer.Input = ResultInput::ChangeOption;
  if (answer.Input == ResultInput::Change || answer.Input == ResultInput::Equip)
    co_await PutOnAsync(characterModel, answer.Equip, slot);
  if (answer.Input == ResultInput::UnEquip)
    co_await Api::Equip::Unequip::UseCase::ConnectAsync(answer.Equip, characterModel);
  FollowToWorkroom(answer);
  co_return std::pair(answer.Input, answer.Equip);
}

Task<EquipDetailPopupUseCase::ResultInput> EquipDetailPopupUseCase::ShowPopupAsync(
    HeldEquip equipModel, HeroPtr characterModel) const {
  auto changes = _changeSubject, removals = _unEquipSubject;  // they outlive the use case
  auto answer = co_await OpenPopupAsync<PopupEquipDetail>(_userModel, equipModel, characterModel, true,
                                                          ResultInput::Close);
  if (answer.Input == ResultInput::Change) changes.Publish(answer.Equip);
  if (answer.Input == ResultInput::UnEquip) {
    // Awaited before the news is published, so listeners hear of it after the request, and not at
    // all if that throws.
    co_await Api::Equip::Unequip::UseCase::ConnectAsync(answer.Equip);
    removals.Publish(answer.Equip);
  }
  FollowToWorkroom(answer);
  co_return answer.Input;
}

}  // namespace Korvane
