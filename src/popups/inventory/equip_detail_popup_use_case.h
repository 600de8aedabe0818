#pragma once

#include "popups/inventory/popup_equip_detail.h"

namespace Korvane {

// Puts a piece on a hero, after a question where another hero wears it. False where nothing was sent: the
// hero wears it already or can't wield it, or the player said no.
Task<bool> PutOnAsync(Shared<UserCharacterModel> hero, HeldEquip piece, E_EquipSlot slot);

// Shows a piece of equipment for a hero, and does what the player chose there. A failed request throws.
class EquipDetailPopupUseCase {
 public:
  using ResultInput = PopupEquipDetail::ResultInput;
  using HeroPtr = Shared<UserCharacterModel>;

  explicit EquipDetailPopupUseCase(std::shared_ptr<UserDataModel> userModel)
      : _userModel(std::move(userModel)) {}

  // Puts it on, takes it off or moves to the workroom. Closing it after a re-roll is answered by
  // ChangeOption. Without a slot a ring goes on the left hand.
  Task<std::pair<ResultInput, HeldEquip>> ShowPopupAsync(HeroPtr characterModel, HeldEquip equipModel,
                                                         ResultInput activeButton,
                                                         E_EquipSlot slot = E_EquipSlot::Invalid) const;

  // For the list of equipment, which puts pieces on by itself. The use case need not outlive the call.
  Task<ResultInput> ShowPopupAsync(HeldEquip equipModel, HeroPtr characterModel) const;
  // What that form tells: the wish to put the piece on, and that it was taken off.
  Stream<HeldEquip> ChangeButton() const { return _changeSubject; }
  Stream<HeldEquip> UnEquipButton() const { return _unEquipSubject; }

 private:
  std::shared_ptr<UserDataModel> _userModel;
  Subject<HeldEquip> _changeSubject, _unEquipSubject;
};

}  // namespace Korvane
