/*
 * Takes a piece from the grid to PopupEquipConversion and shows what comes back in the panel. A
 * tap in the grid is published to ConvertAsync, whose result becomes the target that the panel,
 * the summary and the way back use. A piece that the scene was opened with goes the same way, once
 * the scene has come in. A lesson runs on its own copy of the user and a single default piece.
 */
#include "scenes/workroom/sc_conversion_presenter.h"

#include "core/state/tutorials.h"
#include "popups/help/popup_help.h"
#include "popups/inventory/popup_equip_conversion.h"
#include "popups/inventory/popup_equip_detail.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(ScConversionInventoryView);
REGISTER_COMPONENT(ScConversionView);
REGISTER_SCENE(ScConversionPresenter);

namespace {

constexpr int LessonGems = 100;  // the moonstones that the lesson pretends the player has

}  // namespace

// ── The grid ──

void ScConversionInventoryView::Initialize(HeldEquips pieces, HeldEquip selected) {
  _equips = std::move(pieces);
  _selectedEquipModel = std::move(selected);
  _confirmButton->SetButtonType(ButtonTypeOf(_selectedEquipModel != nullptr));
  // A new order rebuilds the rows and returns to the top.
  FollowOrder(*_filterEquipment, *this, _order, [this] {
    ShowList();
    _listView->ScrollTo(0);
  });
  OnTap(_listView->OnClickEquip(), this, &ScConversionInventoryView::Select);
  ShowList();
}

void ScConversionInventoryView::ShowList() {
  _listView->Initialize(ListEquipment(_equips, _order, {}), {.NotiType = E_InventoryNotiType::EmpySkillSlot,
                                                             .SelectEquipModel = _selectedEquipModel});
  if (_selectedEquipModel) _listView->SelectItems({_selectedEquipModel});
}

void ScConversionInventoryView::Select(HeldEquip piece) {
  _selectedEquipModel = piece;
  _listView->SelectItems({piece});
  // Enabled before the piece is published, so the button is already right when the subscriber
  // starts its popup.
  _confirmButton->SetButtonType(E_ButtonType::Enable);
  OnClickEquipItem.Publish(piece);
}

// The confirm button isn't disabled here: the scene still has its target, and the button leads to
// it.
void ScConversionInventoryView::Unselect() {
  _selectedEquipModel = nullptr;
  _listView->ClearSelectItem();
}

void ScConversionInventoryView::UpdateEquipModel(const HeldEquip& piece) {
  // Swaps the entry with the same Uid for the new model. Otherwise the next change of order would
  // list the piece with its old options again.
  std::ranges::replace(_equips, piece->Uid, piece, &UserEquipModel::Uid);
  _listView->UpdateEquipModel(piece);
}

// ── The chosen piece ──

void ScConversionView::Initialize(const UserDataModel& user, const HeldEquip& target) {
  UpdateMaterial(user);
  // The button shows the price and isn't used to convert: the scene answers a tap on it with a
  // hint. This method also runs after each change of the free gems.
  _conversionButton->SetButtonType(E_ButtonType::Disable);
  _summaryButton->SetButtonType(ButtonTypeOf(target != nullptr));
  Ui::Show(_changeEquipButton, target != nullptr);
  if (!target || !target->DataEquip) return _targetEquipIconView->SetEmpty();
  auto wearer = UserCharacterUseCase().GetEquippedCharacter(target->Uid);
  _targetEquipIconView->Initialize(target->DataEquip);
  _targetEquipIconView->LoadEquippedCharacterIcon(wearer ? wearer->DataCharacter->Master : nullptr);
  Ui::Text(_name, target->DataEquip->Name());
}

void ScConversionView::UpdateMaterial(const UserDataModel& user) {
  auto tickets = UserItemUseCase().GetModel(E_ItemType::EquipOptionTicket);
  int gems = GlobalConfigMaster::GetInt("EquipOptionChangeGem", 0);
  // A ticket goes before gems. With a price of 50, 30 free gems and no ticket, the button shows a
  // lack; a single ticket removes it, and the price becomes one ticket.
  bool hasTicket = tickets && tickets->Count > 0;
  if (hasTicket)
    _conversionButton->SetMoney(E_ItemType::EquipOptionTicket, 1, tickets->Count);
  else
    _conversionButton->SetMoney(E_ItemType::Moonstone, gems, user.FreeGem);
  _conversionButton->SetLack(!hasTicket && user.FreeGem < gems);
}

// ── The scene ──

Task<> ScConversionPresenter::InitializeAsync(HeldEquip targetEquip) {
  UserEquipUseCase pieces;
  _isTutorial = Tutorials::IsTutorial("ScConversion");
  // The piece is looked up again by its Uid among those held, so the scene doesn't depend on the
  // model it was given. A lesson ignores it.
  _target = _isTutorial || !targetEquip ? nullptr : pieces.GetModel(targetEquip->Uid);
  _isSentWithPiece = _target != nullptr;
  _user = UserDataUseCase().GetModel();
  if (_isTutorial) {
    // The lesson's gems are set on a new model built from the user's data, so the real user's
    // count and its subscribers aren't touched.
    _user = std::make_shared<UserDataModel>(static_cast<UserDataEntity>(*_user));
    _user->UpdateFreeGem(LessonGems);
  }
  InitializeSceneMenu(_user);
  ShowBackButton();

  // The panel starts empty even with a target; ConvertAsync fills it when the popup has closed.
  _view->Initialize(*_user, nullptr);
  _inventoryView->Initialize(
      _isTutorial ? HeldEquips{pieces.GetDefaultModel(PopupEquipConversion::LessonEquipId, 1, {0, 0, 0})}
                  : pieces.GetAll(),
      _target);
  if (_target) _commonRootView->PlayAnimation("Select");

  // Subscribed after the lesson's gems are set, so that change doesn't redraw the panel. Later
  // ones do, with the target of that time.
  _user->OnUpdateFreeGem.Subscribe([this] { _view->Initialize(*_user, _target); }).AddTo(*this);
  OnTap(_inventoryView->OnClickEquipItem, this, &ScConversionPresenter::ConvertAsync);
  OnTap(_inventoryView->_confirmButton, this, &ScConversionPresenter::ShowTargetAsync);
  OnTap(_view->_targetEquipIconView, this, &ScConversionPresenter::ShowGridAsync);
  OnTap(_view->_changeEquipButton, this, &ScConversionPresenter::ShowGridAsync);
  OnTap(_view->_conversionButton, this, [] { Ui::Toast("TOASTMSG_CONVERSION_CHOOSE_EQUIPSKILL"); });
  OnTap(_view->_summaryButton, this, &ScConversionPresenter::ShowSummaryAsync);
  OnTap(_view->_infoButton, this,
        [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::CraftEquipConversion); });
  co_return;
}

void ScConversionPresenter::OnCameIn() {
  // Waits until the scene has come in, so the popup doesn't open over the transition. Nothing
  // awaits the task.
  if (_target) ConvertAsync(_target).Forget();
}

// Of the piece that the scene was opened with and one that is tapped meanwhile, the first is shown.
Task<> ScConversionPresenter::ConvertAsync(HeldEquip piece) {
  if (_isConverting) co_return;
  // Held until this coroutine ends, so a piece tapped while the popup is open is dropped and not
  // queued.
  auto converting = HoldFlag(_isConverting);
  // The popup has to return a piece however it closes, as the result is dereferenced just below.
  // The target is set first, because the grid and the panel are both updated from it.
  _target = co_await OpenPopupAsync<PopupEquipConversion>(_user, piece, _isTutorial);
  _inventoryView->Unselect();
  _inventoryView->UpdateEquipModel(_target);
  _view->Initialize(*_user, _target);
  // When he comes back, it mustn't be the first one's runes that open.
  if (_isSentWithPiece) SceneRequest<E_Scene::ScConversion>(_target).ReplaceWayBack();
}

Task<> ScConversionPresenter::ShowTargetAsync() {
  // Looks at the scene's target, not at the grid's selection: it is set once a popup has returned,
  // or by the piece that the scene was opened with.
  if (!_target) co_return Ui::Toast("TOASTMSG_COMMON_CHOOSE_EQUIP");
  // Blocks input until the animation is over, so no second slide can start halfway.
  auto block = HoldInput();
  co_await _commonRootView->PlayAnimation("Next", "Scene_Conversion_Next", 0);
}

Task<> ScConversionPresenter::ShowGridAsync() {
  // The icon and the change button both lead here; with the grid already in view there is nothing
  // to play.
  if (_inventoryView->Host().ActiveSelf()) co_return;
  auto block = HoldInput();
  co_await _commonRootView->PlayAnimation("Prev", "Scene_Conversion_Main", 0);
}

Task<> ScConversionPresenter::ShowSummaryAsync() {
  if (!_target) co_return;
  if (!_target->DataEquip) co_return Ui::Toast("TOASTMSG_COMMON_CHOOSE_EQUIP");
  // A copy of its own, since the target may change while the popup is open, and the wearer must be
  // that of the piece shown.
  auto piece = _target;
  auto result = co_await OpenPopupAsync<PopupEquipDetail>(piece->DataEquip, piece->Uid);
  if (result != PopupEquipDetail::ResultInput::ShowEquipCharacter) co_return;
  if (auto wearer = UserCharacterUseCase().GetEquippedCharacter(piece->Uid))
    SceneMove::ToCharacter(wearer->Uid, false);
}

}  // namespace Korvane
