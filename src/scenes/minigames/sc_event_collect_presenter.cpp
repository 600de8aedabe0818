/*
 * Runs the collection event, where held items are placed in slots and a clear reward can be
 * claimed. The presenter owns the model, built from master rows and the server's data, and the
 * view draws it anew after each change. Taps on slots travel through the view's OnClickSlot to
 * PlaceAsync. Both requests change the model when their rewards have arrived, then redraw, then
 * show the rewards. The album and the shop share the scene as tabs.
 */
#include "scenes/minigames/sc_event_collect_presenter.h"

#include "api/mini_game/mini_game_use_cases.h"
#include "master/reward_masters.h"
#include "popups/events/popup_collect_reward_list.h"
#include "scenes/minigames/number_list.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(ScEventCollectViewSlotItem);
REGISTER_COMPONENT(ScEventCollectView);
REGISTER_SCENE(ScEventCollectPresenter);

ScEventCollectModel::ScEventCollectModel(int group, const CollectGameDataPacket& data)
    : IsClearRewardTaken(data.ClearRewardId > 0) {
  auto own = EventCollectMaster::Where<&EventCollectMaster::Group>(group);
  // A group without rows of its own gets the whole master list.
  auto rows = own.empty() ? EventCollectMaster::GetList() : own;
  Slots.assign(rows.begin(), rows.end());
  // This entry is skipped without an error; any other id that matches no slot is logged. Slots has
  // to be filled before this loop, which checks against it.
  constexpr int NotPlaced = -1;
  for (int id : ReadNumberList(data.SlotsCollected)) {
    if (std::ranges::count(Slots, id, [](auto& slot) { return slot->CollectSlotID; }) > 0)
      SlotsCollected.push_back(id);
    else if (id != NotPlaced)
      LogError("The collection has no slot {}", id);
  }
}

// Being placed outranks holding the item: a filled slot stays Get even while the player has
// another copy.
ItemState ScEventCollectModel::StateOf(const EventCollectMaster& slot) const {
  if (std::ranges::count(SlotsCollected, slot.CollectSlotID) > 0) return ItemState::Get;
  auto held = UserItemUseCase().GetModel(slot.CollectItemID);
  return held && held->Count > 0 ? ItemState::Enabled : ItemState::Disabled;
}

// Counts slots and not the entries of SlotsCollected, so an id listed twice counts once.
int ScEventCollectModel::PlacedCount() const {
  return static_cast<int>(
      std::ranges::count(Slots, ItemState::Get, [&](auto& slot) { return StateOf(*slot); }));
}

void ScEventCollectViewSlotItem::Initialize(const EventCollectMaster& master, ItemState state) {
  DataItem item(master.CollectItemID, 1);
  uiBtnUtility->SetIcon(Icon::Of(item));
  uiBtnUtility->SetName(item.Name());
  uiBtnUtility->SetRedDot(state == ItemState::Enabled);
  Ui::Look(uiTypeSetting, state);
}

// Needs at least one slot, because the clear reward is read from the first. The presenter shows
// the event as closed when there are none.
void ScEventCollectView::Show(const ScEventCollectModel& model) {
  Ui::FillCopies(_slot, model.Slots, [&](ScEventCollectViewSlotItem& view, const auto& slot) {
    auto state = model.StateOf(*slot);
    view.Initialize(*slot, state);
    // Slots that are filled or lack their item get no tap here. The lambda copies the row, as it
    // runs long after this loop.
    if (state == ItemState::Enabled)
      OnTap(view.uiBtnUtility, this, [this, slot] { OnClickSlot.Publish(slot); });
  });
  Ui::Text(_placedCount, fmt::format("{}/{}", model.PlacedCount(), model.Slots.size()));
  auto reward = RewardMasterExtension::ToRewardBase(RewardMaster::Get(model.Slots.front()->ClearReward));
  // A reward already taken no longer opens its details.
  auto tap = model.IsClearRewardTaken ? RewardTap::Nothing : RewardTap::Detail;
  if (auto* icon = _clearReward->Initialize(reward, tap)) icon->SetComplete(model.IsClearRewardTaken);
  _allClearButton->SetButtonType(model.IsClearRewardDue() ? E_ButtonType::Enable : E_ButtonType::Disable);
  _allClearButton->SetRedDot(model.IsClearRewardDue());
}

Task<> ScEventCollectPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  auto& view = *_collectView;
  auto state = co_await Api::MiniGame::GetCollect::UseCase::ConnectAsync();
  auto event = FindEvent(EventType::EventCollect);
  if (state && state->Data) _model = ScEventCollectModel(event->EventTargetId, *state->Data);
  // Without data from the server the model has no slots, so this return also guards the use of
  // state->Data below.
  if (_model.Slots.empty()) co_return view._header->ShowClosed();

  _terms = EventTerms::Of(*event, 0, ShopMenuType::EventCollect).Until(state->Data->EndTime);
  view._header->ShowHelp(E_GuideType::CollectEvent);
  OnTap(view.OnClickSlot, this, &ScEventCollectPresenter::PlaceAsync);
  OnTap(view._allClearButton, this, &ScEventCollectPresenter::ClaimClearRewardAsync);
  // Reads the slots at the time of the tap, from the presenter's model.
  OnTap(view._giftButton, this, [this] { return OpenPopupAsync<PopupCollectRewardList>(_model.Slots); });
  co_await view._header->InitializeAsync(event, _terms.End);
  co_await _shopView->InitializeAsync(_terms);
  // Comes last, because selecting a tab draws the album or the shop, and both need the model and
  // terms set above.
  ShowTabsOf(event->id, view._toggleController, [this](int tab) { SelectTab(tab); });
}

// The shop may have sold what a slot lacked.
void ScEventCollectPresenter::SelectTab(int tab) {
  // Tab 0 is the album; any other tab shows the shop.
  bool isAlbum = tab == 0;
  Ui::Show(_collectView->_mainPage, isAlbum);
  Ui::Show(_shopView, !isAlbum);
  if (isAlbum)
    _collectView->Show(_model);
  else
    _shopView->Show();
}

Task<> ScEventCollectPresenter::PlaceAsync(Row<EventCollectMaster> slot) {
  if (_terms.RefuseAfterEnd()) co_return;
  // Without rewards nothing is changed, and the slot stays as it was drawn.
  auto rewards = co_await Api::MiniGame::GetCollectReward::UseCase::ConnectAsync(slot->CollectSlotID);
  if (!rewards) co_return;
  // Records the slot locally, so that StateOf reports it as Get in the redraw without a new fetch
  // of the collection.
  _model.SlotsCollected.push_back(slot->CollectSlotID);
  _collectView->Show(_model);
  co_await Ui::ShowRewardsAsync(*rewards);
}

Task<> ScEventCollectPresenter::ClaimClearRewardAsync() {
  // The button stays bound while it looks disabled, so the condition is tested again here.
  if (!_model.IsClearRewardDue() || _terms.RefuseAfterEnd()) co_return;
  // The same request as for a slot, but with the number of placed slots in place of a slot's id:
  // with 9 slots filled it sends 9.
  auto rewards = co_await Api::MiniGame::GetCollectReward::UseCase::ConnectAsync(_model.PlacedCount());
  if (!rewards) co_return;
  // Set before the redraw, which reads it to mark the reward as complete.
  _model.IsClearRewardTaken = true;
  _collectView->Show(_model);
  co_await Ui::ShowRewardsAsync(*rewards);
}

}  // namespace Korvane
