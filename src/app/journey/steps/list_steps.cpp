/*
 * Removes the row with a given id from the mission, guide mission, step event and mail lists found
 * at that moment. All four kinds are asked for the same id, whichever of them is on screen.
 */
#include "app/journey/step.h"
#include "popups/mail/popup_mail_list.h"
#include "popups/missions/guide_mission_list_view.h"
#include "scenes/events/step_events.h"

namespace Korvane {
namespace {

void DropRow(const Step& step) {
  int id = static_cast<int>(step.Number(2));
  for (auto* list : Object::FindAll<MissionListView>()) list->RemoveMissionItem(id);
  for (auto* list : Object::FindAll<GuideMissionListView>()) list->RemoveMissionItem(id);
  for (auto* list : Object::FindAll<StepEventView>()) list->RemoveMissionItem(id);
  for (auto* list : Object::FindAll<MailListView>()) list->RemoveMailItem(id);
}

[[maybe_unused]] const bool listSteps = AddSteps({{"drop row NUMBER", AtOnce(&DropRow)}});

}  // namespace
}  // namespace Korvane
