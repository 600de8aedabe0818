#pragma once

#include "popups/missions/mission_list_view.h"
#include "scenes/events/event_terms.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// An event's missions: those to be claimed, then those under way, then those claimed.
class EventMissionTab final : public Component {
  COMPONENT(EventMissionTab, Component)
  SETTINGS((Ptr<MissionListView>, _listView), (Ptr<Object>, _end))
 public:
  // Called once for a screen.
  void Initialize(EventTerms terms);
  // As they are held, and then as the server tells them: they count what is done on any screen.
  Task<> ShowAsync();

  // Whenever the list has been filled.
  Subject<> OnUpdateMission;

 private:
  Task<> ReadAsync();
  void Fill();
  Task<> ClaimAsync(MissionListViewData mission);
  Task<> FollowAsync(MissionListViewData mission);

  EventTerms _terms;
};

class EventShopRow final : public Component {
  COMPONENT(EventShopRow, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _limit), (Ptr<UIBuyButton>, _buyButton),
           (std::vector<Ptr<RewardIconView>>, _rewards, 4))
 public:
  void Initialize(const ShopModel& shopModel);
};

// An event's shop.
class EventShopTab final : public Component {
  COMPONENT(EventShopTab, Component)
  SETTINGS((Ptr<ScrollList>, _list), (Ptr<Object>, _end))
 public:
  // Called once for a screen. Reads the products where the account has none yet.
  Task<> InitializeAsync(EventTerms terms);
  void Show();

  Subject<> OnBought;

 private:
  Task<> BuyAsync(Shared<ShopModel> shopModel);
  // Goods that were paid with money come by mail, so there is nothing to show.
  Task<> ResultBuy(std::vector<Reward> rewards);

  EventTerms _terms;
};

// The tabs of an event's screen, whose first is its own page. Who comes back to it finds the one that he has left.
void ShowTabsOf(int eventId, const Ptr<ToggleController>& tabs, std::function<void(int tab)> show);

// The bar of an event's own page, its missions and its shop, with their red dots.
class EventTabs final : public Component {
  COMPONENT(EventTabs, Component)
  SETTINGS((Ptr<ToggleController>, _toggleController), (Ptr<Object>, _mainPage),
           (Ptr<EventMissionTab>, _missionView), (Ptr<EventShopTab>, _shopView))
 public:
  enum Tab { MainTab, MissionTab, ShopTab };

  // Called once for a screen. The shop stays open until `shopEnd`, if given.
  Task<> InitializeAsync(EventTerms terms, std::optional<DateTime> shopEnd = std::nullopt);
  void UpdateRedDots();
  void SetMainRedDot(bool isShown) { _toggleController->SetRedDot(MainTab, isShown); }

  // A mission or a purchase may have changed what the player holds.
  Subject<> OnChanged;

 private:
  void Select(int tab);

  EventTerms _terms, _shopTerms;
};

}  // namespace Korvane
