/*
 * Runs the two fusion scenes, from the set or proposal that a view publishes to the popups with
 * the outcome. Each scene's SendAsync makes the request, removes the used materials from the local
 * data and refreshes the view. The callers then show the evolved models, and after that the
 * refund. An empty result ends the path early, before anything is removed.
 */
#include "scenes/workroom/sc_combine_presenters.h"

#include "api/equip/equip_use_cases.h"
#include "api/hero/hero_use_cases.h"
#include "popups/workroom/popup_combine_auto.h"
#include "popups/workroom/popup_combine_results.h"
#include "scenes/events/event_terms.h"
#include "ui/kit/messages.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_SCENE(ScEquipCombinePresenter);
REGISTER_SCENE(ScCharacterCombinePresenter);

// ── Equipment ──

Task<> ScEquipCombinePresenter::InitializeAsync(HeldEquip target) {
  // Has to come before the first update: it gives the list its pointer to the board, which is read
  // as soon as rows are drawn.
  _view->Initialize();
  _view->UpdateInventoryView(UserEquipUseCase().GetAll());
  OnTap(_view->OnClickEquipCombine, this, &ScEquipCombinePresenter::CombineAsync);
  OnTap(_view->OnClickAutoCombine, this, &ScEquipCombinePresenter::AutoCombineAsync);
  ShowBackButton();
  co_return;
}

Task<Api::CombineResult<UserEquipModel>> ScEquipCombinePresenter::SendAsync(EquipFusionBatch batch) {
  auto result = co_await Api::Equip::EquipmentEvolution::UseCase::ConnectAsync(batch);
  if (!result || result->Evolved.empty()) co_return Api::CombineResult<UserEquipModel>();
  UserEquipUseCase pieces;
  // Only the materials are removed, not the bases. The view is updated after the loop, so that the
  // new list and proposal no longer contain them; this also clears the board.
  for (auto& set : batch)
    for (auto& material : set.Materials) pieces.Remove(material->Uid);
  _view->UpdateInventoryView(pieces.GetAll());
  co_return *result;
}

Task<> ScEquipCombinePresenter::CombineAsync(Api::CombineData<UserEquipModel> set) {
  // Fetched before the request, to have the old rarity to compare with.
  auto before = UserEquipUseCase().GetModel(set.Base->Uid);
  auto result = co_await SendAsync({set});
  if (result.Evolved.empty()) co_return;
  auto after = result.Evolved.front();
  // A changed rarity has its own popup; otherwise the result is shown as a rise in grade.
  if (after->Rarity() != before->Rarity())
    co_await OpenPopupAsync<PopupCombineResultOneRarity_Equip>(before, after);
  else
    co_await OpenPopupAsync<PopupCombineResultOne_Grade_Equip>(before, after);
  co_await Ui::ShowRewardsAsync(result.Refund);
}

Task<> ScEquipCombinePresenter::AutoCombineAsync(EquipFusionBatch proposal) {
  // A choice made by hand is dropped here, even if the player then leaves the popup with an empty
  // batch. The proposal is held by value, so clearing the view doesn't touch it.
  _view->ClearSelectCard();
  auto batch = co_await OpenPopupAsync<PopupCombineAuto_Equip>(proposal);
  if (batch.empty()) co_return;
  auto result = co_await SendAsync(batch);
  if (result.Evolved.empty()) co_return;
  co_await OpenPopupAsync<PopupCombineResult_Equip>(result.Evolved);
  co_await Ui::ShowRewardsAsync(result.Refund);
}

// ── Heroes ──

namespace {

// What the hero wore stays in the bag.
void RemoveFusedHero(const UserCharacterModel& hero) {
  // Index 0 marks a piece that nobody wears. If it kept the hero's index, equipment fusion would
  // go on treating the piece as worn and dim it as a material.
  for (auto& piece : hero.Equips()) {
    if (piece) UserEquipUseCase().Update(*piece, [](auto& it) { it.SetRevenantIdx(0); });
  }
  UserCharacterUseCase().Remove(hero);
}

}  // namespace

Task<> ScCharacterCombinePresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  _view->Initialize();
  _view->UpdateInventoryView(UserCharacterUseCase().GetAll());
  OnTap(_view->OnClickCharacterCombine, this, &ScCharacterCombinePresenter::CombineAsync);
  OnTap(_view->OnClickAutoCombine, this, &ScCharacterCombinePresenter::AutoCombineAsync);
  ShowBackButton();
}

Task<> ScCharacterCombinePresenter::StartSceneOutLoadAsync() {
  // Must be read before the base class runs, since it tells whether the scene was already leaving
  // when this call began. The first call finds false and reads the missions; a second one finds
  // true and skips them.
  bool wasLeaving = IsLeaving();  // a way back begins twice
  co_await ScenePresenterBase::StartSceneOutLoadAsync();
  if (!wasLeaving) co_await ReadEventMissionsOnLeavingAsync();
}

Task<Api::CombineResult<UserCharacterModel>> ScCharacterCombinePresenter::SendAsync(HeroFusionBatch batch) {
  auto result = co_await Api::Hero::RevenantEvolution::UseCase::ConnectAsync(batch);
  if (!result || result->Evolved.empty()) co_return Api::CombineResult<UserCharacterModel>();
  // With two sets of two materials each, four heroes are removed, and the view is rebuilt once at
  // the end.
  for (auto& set : batch)
    for (auto& material : set.Materials) RemoveFusedHero(*material);
  _view->UpdateInventoryView(UserCharacterUseCase().GetAll());
  co_return *result;
}

Task<> ScCharacterCombinePresenter::CombineAsync(Api::CombineData<UserCharacterModel> set) {
  // Unlike equipment, a single hero fusion is confirmed first. On a no, nothing is sent and the
  // board keeps its choice.
  if (!co_await Ui::AskAsync({.title = Localize::Get("UI_WORKROOM_TXT_FUSION_POPUP_01_TITLE"),
                              .desc = Localize::Get("UI_WORKROOM_TXT_FUSION_POPUP_01_DESC_01"),
                              .yes = Localize::Get("UI_WORKROOM_TXT_FUSION_POPUP_01_BUTTON_02"),
                              .no = Localize::Get("UI_WORKROOM_TXT_FUSION_POPUP_01_BUTTON_01")}))
    co_return;
  auto before = UserCharacterUseCase().GetModel(set.Base->Uid);
  // One set goes out as a batch of one, so the front of a result that isn't empty is its hero.
  auto result = co_await SendAsync({set});
  if (result.Evolved.empty()) co_return;
  auto after = result.Evolved.front();
  if (after->DataCharacter->Rarity != before->DataCharacter->Rarity)
    co_await OpenPopupAsync<PopupCombineResultOneRarity>(before, after);
  else
    co_await OpenPopupAsync<PopupCombineResultOne_Grade>(before, after);
  co_await Ui::ShowRewardsAsync(result.Refund);
}

Task<> ScCharacterCombinePresenter::AutoCombineAsync(HeroFusionBatch proposal) {
  auto batch = co_await OpenPopupAsync<PopupCombineAuto>(proposal);
  // An empty batch from the popup means that there is nothing to send.
  if (batch.empty()) co_return;
  auto result = co_await SendAsync(batch);
  if (result.Evolved.empty()) co_return;
  co_await OpenPopupAsync<PopupCombineResult>(result.Evolved);
  co_await Ui::ShowRewardsAsync(result.Refund);
}

}  // namespace Korvane
