#include "scenes/events/event_tabs.h"

namespace Korvane {

REGISTER_COMPONENT(EventTabs);

Task<> EventTabs::InitializeAsync(EventTerms terms, std::optional<DateTime> shopEnd) {
  _terms = _shopTerms = terms;
  if (shopEnd) _shopTerms.End = *shopEnd;
  auto changed = [this] {
    UpdateRedDots();
    OnChanged.Publish();
  };
  _missionView->OnUpdateMission.Subscribe(changed).AddTo(*this);
  _shopView->OnBought.Subscribe(changed).AddTo(*this);
  _missionView->Initialize(terms);
  Ui::Tabs(_toggleController, MainTab, [this](int tab) { Select(tab); });
  co_await _shopView->InitializeAsync(_shopTerms);
  UpdateRedDots();
}

void EventTabs::UpdateRedDots() {
  _toggleController->SetRedDot(MissionTab, _terms.HasMissionReward());
  _toggleController->SetRedDot(ShopTab, _shopTerms.HasFreeProduct());
}

void EventTabs::Select(int tab) {
  Ui::Show(_mainPage, tab == MainTab);
  Ui::Show(_missionView, tab == MissionTab);
  Ui::Show(_shopView, tab == ShopTab);
  if (tab == MissionTab) _missionView->ShowAsync().Forget();
  if (tab == ShopTab) _shopView->Show();
  UpdateRedDots();
}

}  // namespace Korvane
