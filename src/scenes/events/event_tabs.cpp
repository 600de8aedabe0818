/*
 * Switches between an event's own page, its missions and its shop. Changes reported by the mission
 * and shop views refresh the red dots and are passed on through OnChanged. The missions follow the
 * event's end, while the shop may have a later one.
 */
#include "scenes/events/event_tabs.h"

namespace Korvane {

REGISTER_COMPONENT(EventTabs);

void ShowTabsOf(int eventId, const Ptr<ToggleController>& tabs, std::function<void(int)> show) {
  static std::map<int, int> lastTabs;  // by event
  // References into a std::map survive later insertions, so the handler below can keep this one
  // for as long as the program runs.
  int& last = lastTabs[eventId];
  if (!ComesBackTo(App::MainMenu->Scene)) last = 0;
  Ui::Tabs(tabs, last, [&last, show = std::move(show)](int tab) {
    last = tab;
    show(tab);
  });
}

Task<> EventTabs::InitializeAsync(EventTerms terms, std::optional<DateTime> shopEnd) {
  _terms = _shopTerms = terms;
  // Only the shop's copy gets the later end, so goods can still be bought when the missions are
  // closed.
  if (shopEnd) _shopTerms.End = *shopEnd;
  auto changed = [this] {
    UpdateRedDots();
    OnChanged.Publish();
  };
  _missionView->OnUpdateMission.Subscribe(changed).AddTo(*this);
  _shopView->OnBought.Subscribe(changed).AddTo(*this);
  _missionView->Initialize(terms);
  co_await _shopView->InitializeAsync(_shopTerms);
  // Comes last, so the products have been read by the time the shop can be selected.
  ShowTabsOf(terms.EventId, _toggleController, [this](int tab) { Select(tab); });
}

void EventTabs::UpdateRedDots() {
  _toggleController->SetRedDot(MissionTab, _terms.HasMissionReward());
  _toggleController->SetRedDot(ShopTab, _shopTerms.HasFreeProduct());
}

void EventTabs::Select(int tab) {
  Ui::Show(_mainPage, tab == MainTab);
  Ui::Show(_missionView, tab == MissionTab);
  Ui::Show(_shopView, tab == ShopTab);
  // Not awaited: the red dots below use the missions held now, and OnUpdateMission refreshes them
  // after the server's answer.
  if (tab == MissionTab) _missionView->ShowAsync().Forget();
  if (tab == ShopTab) _shopView->Show();
  UpdateRedDots();
}

}  // namespace Korvane
