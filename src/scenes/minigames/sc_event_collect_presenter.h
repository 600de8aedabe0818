#pragma once

#include "scenes/events/event_header_view.h"
#include "scenes/events/event_tabs.h"

namespace Korvane {

ENUM(ItemState, Disabled, Enabled, Get);  // of a slot: its item is lacking, is held, was placed

// An event's collection as far as it has come. Its slots are the rows of EventCollectMaster that have its number as
// their group, or else all.
class ScEventCollectModel {
 public:
  ScEventCollectModel() = default;
  ScEventCollectModel(int group, const CollectGameDataPacket& data);

  ItemState StateOf(const EventCollectMaster& slot) const;
  int PlacedCount() const;
  bool IsClearRewardDue() const { return !IsClearRewardTaken && PlacedCount() == std::ssize(Slots); }

  std::vector<Row<EventCollectMaster>> Slots;
  std::vector<int> SlotsCollected;  // the ids of the slots that are filled
  bool IsClearRewardTaken = false;
};

class ScEventCollectViewSlotItem final : public Component {
  COMPONENT(ScEventCollectViewSlotItem, Component)
  SETTINGS((Ptr<UITypeSetting>, uiTypeSetting), (Ptr<UIButton>, uiBtnUtility))
 public:
  void Initialize(const EventCollectMaster& master, ItemState state);
};

class ScEventCollectView final : public Component {
  COMPONENT(ScEventCollectView, Component)
  SETTINGS((Ptr<EventHeaderView>, _header), (Ptr<ToggleController>, _toggleController),
           (Ptr<Object>, _mainPage), (Ptr<ScEventCollectViewSlotItem>, _slot),  // copied for each
           (Ptr<Label>, _placedCount), (Ptr<RewardIconView>, _clearReward), (Ptr<UIButton>, _allClearButton),
           (Ptr<UIButton>, _giftButton))
 public:
  void Show(const ScEventCollectModel& model);

  // A tap on a slot whose item the player holds.
  Subject<Row<EventCollectMaster>> OnClickSlot;
};

// An album: each item that is placed in it pays, and so does the whole.
class ScEventCollectPresenter final : public ScenePresenter<E_Scene::ScEventCollect> {
  COMPONENT(ScEventCollectPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventCollectView>, _collectView), (Ptr<EventShopTab>, _shopView))
 public:
  Task<> InitializeAsync() override;

 private:
  void SelectTab(int tab);
  Task<> PlaceAsync(Row<EventCollectMaster> slot);
  Task<> ClaimClearRewardAsync();

  EventTerms _terms;
  ScEventCollectModel _model;
};

}  // namespace Korvane
