/*
 * Runs the scene where a hero's slot is filled from the bag. Taps in the view arrive here as
 * events, and a piece is put on through EquipAsync whether the button, the detail or the
 * comparison asked for it; the list is then read anew from the account. _character and _slot say
 * whom the list is for. Without a hero a tap only marks a piece, so no detail opens.
 */
#include "scenes/heroes/sc_equip_list_presenter.h"

#include "data/enums/conversions.h"
#include "popups/inventory/equip_detail_popup_use_case.h"
#include "popups/inventory/popup_equip_compare.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_SCENE(ScEquipListPresenter);

Task<> ScEquipListPresenter::OpenAsync(HeroPtr hero, E_EquipSlot slot) {
  auto fill = [hero, slot](ISceneBase& scene) {
    // On the way back he may be gone; then the whole bag stands there.
    if (!UserCharacterUseCase().Has(hero->Uid)) return Task<>::FromResult();
    return dynamic_cast<ScEquipListPresenter&>(scene).InitializeEquipListAsync(hero, nullptr, slot, nullptr);
  };
  return SceneManager::LoadSceneAsync({.presenter = PresenterOf(E_Scene::ScEquipList), .initializer = fill});
}

Task<> ScEquipListPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  InitializeSceneMenu();
  ShowBackButton();
  OnTap(_contentType->OnRevenant(), this, [this] { ShowPanel(false); });
  OnTap(_contentType->OnEquipment(), this, [this] { ShowPanel(true); });
  OnTap(_view->OnClickEquipIcon, this, &ScEquipListPresenter::ShowDetailAsync);
  OnTap(_view->OnClickEquip, this, &ScEquipListPresenter::EquipAsync);
  OnTap(_view->OnClickCompareItem, this, &ScEquipListPresenter::CompareAsync);
  OnTap(_view->OnClickFusion(), this, [] { SceneMove::ToFusion(nullptr); });
  ShowPanel(true);
  co_await InitializeEquipListAsync();
}

Task<> ScEquipListPresenter::InitializeEquipListAsync(HeroPtr characterModel, PiecePtr equipModel,
                                                      E_EquipSlot slot, PiecePtr selectItem) {
  ShowPanel(true);
  _character = characterModel;
  _slot = equipModel ? ConvertEquipSlot(equipModel->DataEquip->EquipType) : slot;
  co_await InitializeListViewAsync();
  // Comes after the filling, which clears the choice. Selecting also publishes OnClickEquipIcon,
  // so the piece's detail opens at once.
  if (selectItem) _view->SelectItem(selectItem);
}

void ScEquipListPresenter::ShowPanel(bool isEquipment) {
  Ui::Show(_equipmentListObj, isEquipment);
  Ui::Show(_revenantListObj, !isEquipment);
}

Task<> ScEquipListPresenter::InitializeListViewAsync() {
  // A hero who is no longer held keeps the model from before, so the list can still be filled.
  if (auto held = UserCharacterUseCase().GetModel(_character->Uid)) _character = held;
  return _view->InitializeAsync(ScEquipListUseCase().GetModel(_character, _slot));
}

Task<> ScEquipListPresenter::EquipAsync(PiecePtr chosen) {
  auto piece = chosen ? UserEquipUseCase().GetModel(chosen->Uid) : nullptr;
  if (!piece) co_return co_await Ui::TellAsync("SYSTEM_ERROR_EQUIP_CHANGE_CASE_2");
  // Where a call is lost, the piece may have been taken off another hero already.
  bool isLost = true;
  // Refreshes the list when PutOnAsync throws, as isLost is then still true; an answer, yes or no,
  // clears it. The scene is checked because it may have been left during the wait.
  auto refresh = Finally([&] {
    if (isLost && Alive() && !IsLeaving()) InitializeListViewAsync().Forget();
  });
  bool isWorn = co_await PutOnAsync(_character, piece, _slot);
  isLost = false;
  if (!isWorn) co_return;
  auto block = HoldInput();
  co_await InitializeListViewAsync();
}

Task<> ScEquipListPresenter::ShowDetailAsync(PiecePtr piece) {
  using Input = PopupEquipDetail::ResultInput;
  EquipDetailPopupUseCase detail(GetHeaderUserModel());
  auto result = co_await detail.ShowPopupAsync(piece, _character);
  if (result == Input::ShowEquipCharacter)
    if (auto wearer = UserCharacterUseCase().GetEquippedCharacter(piece->Uid))
      co_return SceneMove::ToCharacter(wearer->Uid, false);
  // A re-roll has stored options that the list's own model doesn't know.
  if (auto stored = UserEquipUseCase().GetModel(piece->Uid)) *piece = *stored;
  if (result == Input::Change)
    co_await EquipAsync(piece);
  else if (result == Input::UnEquip)
    co_await InitializeListViewAsync();
  else
    co_return _view->MarkItem(piece);  // at the level that it has now
  // Reached after Change and UnEquip alone; the other results have returned above.
  UpdateEquipment.Publish({_character->Uid, ConvertEquipSlot(piece->DataEquip->EquipType)});
}

Task<> ScEquipListPresenter::CompareAsync(ScEquipListView::Comparison comparison) {
  auto current = _character->GetEquip(_slot);
  if (!current) co_return Ui::Toast("TOASTMSG_COMPARE_EQUIP");
  auto [choice, piece] =
      co_await OpenPopupAsync<PopupEquipCompare>(current, comparison.Chosen, comparison.Candidates);
  if (!piece) co_return;
  if (choice == PopupEquipCompare::Choice::Equip) co_return co_await EquipAsync(piece);
  if (choice == PopupEquipCompare::Choice::Conversion) co_return SceneMove::ToConversion(piece);
  // Neither put on nor converted, the piece that came back becomes the chosen one. Its row is
  // renewed first, and SelectItem then opens its detail.
  _view->_equipListView->UpdateSelectItem(*piece);
  _view->SelectItem(piece);
}

}  // namespace Korvane
