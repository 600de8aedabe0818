/*
 * Registers the event scenes and the popup of collected rewards. The combine and regular revenant
 * scenes need their event, which is looked up by type when the sample is opened.
 */
#include "app/journey/samples/samples.h"
#include "popups/events/popup_collect_reward_list.h"
#include "scenes/events/event_terms.h"

namespace Korvane {
namespace {

[[maybe_unused]] const bool eventSamples = AddSamples({
    {"ScEventMarble", &SceneMove::ToMarbleEvent},
    {"ScEventCollect", &SceneMove::ToCollectEvent},
    {"ScEventPickup", &SceneMove::ToPickupEvent},
    {"ScEventCombine", [] { SceneMove::ToCombineEvent(FindEvent(EventType::EventRevenantCombine)); }},
    {"ScEventRevenantRegular",
     [] { SceneMove::ToEventRevenantRegularMain(FindEvent(EventType::RevenantRegular)); }},
    {"PopupCollectRewardList",
     [] {
       // The whole table is copied into a vector, which ShowSample then holds by value while the
       // popup is open.
       auto slots = EventCollectMaster::GetList();
       return ShowSample<PopupCollectRewardList>(std::vector(slots.begin(), slots.end()));
     }},
});

}  // namespace
}  // namespace Korvane
