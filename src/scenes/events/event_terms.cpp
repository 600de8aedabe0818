/*
 * Answers what an event offers beside its game and whether it is still open. EventTerms holds only
 * ids and an end; missions and products are looked up at each call, so the answers follow the
 * account's current data. Screens can therefore copy terms freely and give a copy another end.
 */
#include "scenes/events/event_terms.h"

#include "api/mission/mission_use_cases.h"
#include "popups/stories/popup_story.h"
#include "scenes/scene_kit.h"

namespace Korvane {

Shared<DataEvent> FindEvent(EventType type) {
  auto user = GetHeaderUserModel();
  // Without a user there is no event either, which OfRunning turns into terms that count as ended.
  return user ? user->GetEvent(type) : nullptr;
}

EventTerms EventTerms::Of(const DataEvent& event, int missionGroupId, ShopMenuType shopMenu) {
  return {event.id, ToDateTime(event.EndDate), missionGroupId, shopMenu};
}

EventTerms EventTerms::OfRunning(EventType type) {
  auto event = FindEvent(type);
  return event ? Of(*event) : EventTerms();
}

EventTerms EventTerms::Until(int64_t endTime) const {
  auto terms = *this;
  if (endTime != 0) terms.End = ToDateTime(endTime);
  return terms;
}

// The moment of the end itself already counts as ended.
bool EventTerms::HasEnded() const { return End <= ServerTime::NowDateTime(); }

bool EventTerms::RefuseAfterEnd() const {
  if (!HasEnded()) return false;
  Ui::Toast("UI_EVENT_CLOSE_DESC");
  return true;
}

EventMissions EventTerms::Missions() const {
  auto held = MissionUseCase().GetAllWithMissionType(MissionType::Event);
  EventMissions missions;
  // The table gives the order and the account the models: rows 11, 12, 13 with 13 and 11 held give
  // 11, 13.
  for (auto& row : EventMissionMaster::Where<&EventMissionMaster::MissionGroupID>(MissionGroupId)) {
    auto found = std::ranges::find(held, row->id, [](auto& mission) { return mission->MissionId; });
    if (found != held.end()) missions.push_back(*found);
  }
  return missions;
}

std::vector<Shared<ShopModel>> EventTerms::Products() const {
  auto products = ShopUseCase().GetAll(ShopMenu);
  std::erase_if(products, [](auto& entry) { return entry->IsOver(); });  // stored until the next login
  // Stable, so products with the same Sequence keep the order in which they are stored.
  std::ranges::stable_sort(products, {}, [](auto& entry) { return entry->Product->Sequence; });
  return products;
}

bool EventTerms::HasMissionReward() const {
  // The end is tested first, so no list is built for an event that is over.
  return !HasEnded() && std::ranges::any_of(Missions(), &MissionModel::IsGetReward);
}

bool EventTerms::HasFreeProduct() const {
  return !HasEnded() &&
         std::ranges::any_of(Products(), [](auto& entry) { return entry->Product->IsFreeGift(); });
}

Task<> ReadEventMissionsOnLeavingAsync() {
  // The catch covers the awaited call too, so a failure ends here and the caller's await completes
  // normally.
  try {
    co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Event);
  } catch (const std::exception&) {
    ReportError(std::current_exception(), "reading the missions of events");
  }
}

Task<> ShowEventStoryAsync(std::vector<Reward> rewards) {
  auto dialogue = co_await OpenPopupAsync<PopupEventStory>(GetHeaderUserModel(), std::move(rewards));
  // An empty result means that no episode was chosen, and the player stays where he is.
  if (!dialogue.empty()) SceneMove::ToDialogue(dialogue);
}

}  // namespace Korvane
