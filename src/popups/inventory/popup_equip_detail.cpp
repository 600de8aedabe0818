/*
 * Shows one piece of equipment and answers with the way the player leaves it. The detail view
 * makes the changes to a held piece and reports them through streams, which ShowAsync gathers in
 * _answer. Ways out are tied to Close with a ResultInput as the number, and WaitForChoiceAsync
 * turns the number back. Once the popup has closed, a changed piece is handed to the hero who
 * wears it. The overloads for looking only share the wait but track no changes.
 */
#include "popups/inventory/popup_equip_detail.h"

#include "ui/kit/popup_kit.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupEquipDetail);

namespace {

// The hero's stats follow what has become of a piece that it wears.
void UpdateWornPiece(UserCharacterModel& hero, const HeldEquip& piece) {
  // Looked up by uid, so the slot is found even when the piece has become another model. A piece
  // that the hero doesn't wear changes nothing.
  if (!hero.HasEquip(piece->Uid)) return;
  hero.SetEquip(hero.GetEquipSlot(piece->Uid), piece);
  hero.UpdateEquips();
}

}  // namespace

Task<PopupEquipDetail::Answer> PopupEquipDetail::ShowAsync(std::shared_ptr<UserDataModel> userModel,
                                                           HeldEquip equipModel,
                                                           Shared<UserCharacterModel> characterModel,
                                                           bool showChangeButton, ResultInput activeButton) {
  auto block = HoldInput();
  // Set at once, so that a piece left untouched is still in the answer.
  _answer.Equip = equipModel;
  auto& view = *_detailInfoView;
  co_await view.InitializeForLevelUp(userModel, equipModel);
  // These change the held model in place, so the flag is enough; a new model comes through the
  // stream below.
  view.OnSuccessLevelUp()
      .Merge(view.OnChangeLock())
      .Subscribe([this] { _answer.IsDirty = true; })
      .AddTo(*this);
  view.OnChangeEquipModel()
      .Subscribe([this](const HeldEquip& piece) {
        _answer.Equip = piece;
        _answer.IsDirty = true;
      })
      .AddTo(*this);
  EndOn(view.OnClickFusion(), ResultInput::MoveSceneFusion);
  Ui::Show(_buttonRoot, showChangeButton);
  ShowAction(*equipModel, activeButton);
  UpdateEquippedCharacterIcon(equipModel->Uid);
  block.Release();

  _answer.Input = co_await WaitForChoiceAsync();
  // Done once after closing, however many changes there were, and with the latest model.
  if (characterModel && _answer.IsDirty) UpdateWornPiece(*characterModel, _answer.Equip);
  co_return _answer;
}

Task<PopupEquipDetail::ResultInput> PopupEquipDetail::ShowAsync(Shared<DataEquip> dataEquip,
                                                                int64_t equipUid) {
  // Checked before input is held, so the failure blocks nothing.
  if (!dataEquip) throw MissingObject("The piece of equipment to be shown");
  auto block = HoldInput();
  co_await _detailInfoView->InitializeForInfo(dataEquip);
  Ui::Hide(_buttonRoot);
  UpdateEquippedCharacterIcon(equipUid);
  block.Release();
  co_return co_await WaitForChoiceAsync();
}

Task<PopupEquipDetail::ResultInput> PopupEquipDetail::ShowAsync(Reward reward, int64_t equipUid) {
  return ShowAsync(RewardExtension::GetDataEquip(reward), equipUid);
}

// Uid 0 stands for no wearer, and the choice is dropped because this overload answers nothing.
Task<> PopupEquipDetail::ShowAsync(Shared<DataEquip> equip) { co_await ShowAsync(equip, 0); }

void PopupEquipDetail::ShowAction(const UserEquipModel& piece, ResultInput activeButton) {
  // All three are bound, but only the one that matches is shown: Equip shows _equip alone, and
  // Close matches none of them.
  auto offer = [&](const auto& button, ResultInput input) {
    Ui::Show(button, input == activeButton);
    CloseOn(button, static_cast<int>(input));
  };
  offer(_change, ResultInput::Change);
  offer(_equip, ResultInput::Equip);
  offer(_unequip, ResultInput::UnEquip);
  CloseOn(_close_Equip);
  // The search for a better piece is made only where its red dot can be seen.
  if (activeButton == ResultInput::Change)
    _change->SetRedDot(UserEquipUseCase().GetBetterThanPerformance(piece) != nullptr);
}

void PopupEquipDetail::UpdateEquippedCharacterIcon(int64_t equipUid) {
  EndOn(_detailInfoView->OnClickEquippedCharacterIcon(), ResultInput::ShowEquipCharacter);
  _detailInfoView->UpdateEquippedCharacterIcon(equipUid);
}

void PopupEquipDetail::EndOn(const Stream<Unit>& taps, ResultInput input) {
  taps.Subscribe([this, input] { Close(static_cast<int>(input)); }).AddTo(*this);
}

Task<PopupEquipDetail::ResultInput> PopupEquipDetail::WaitForChoiceAsync() {
  // Bound here because the held and the view-only paths both end in this wait.
  EndOn(_detailInfoView->OnClickAbility(), ResultInput::MoveSceneConversion);
  int id = co_await ShowAndWaitAsync();
  // A dismissal isn't a ResultInput, so it must be sorted out before the cast.
  co_return id == Dismissed ? ResultInput::Close : static_cast<ResultInput>(id);
}

}  // namespace Korvane
