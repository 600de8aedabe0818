#include "api/mission/mission_use_cases.h"
#include "app/journey/hands.h"
#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/step.h"
#include "engine/core/loop.h"
#include "popups/missions/guide_mission_list_view.h"
#include "popups/missions/mission_list_view.h"
#include "userdata/missions/mission_model.h"

// An errand is what a player does who taps a mission's "Go": he is led somewhere, and does there what the
// mission asks.
namespace Korvane {
namespace {

struct Errand {
  Shared<MissionModel> mission;  // as it stood when he set out
  Component* goButton;
};

// These outlast one step of a journey.
Shared<MissionModel> underWay;
std::set<std::string> triedInList;  // by list and deed
std::set<std::string> tried;        // by deed

std::string PlaceOf(const DataMission& mission) {
  return mission.PopupToTarget().empty() ? EnumName(mission.MoveToTarget()) : mission.PopupToTarget();
}

std::string DeedOf(const DataMission& mission) {
  auto& condition = mission.ConditionMaster;
  return fmt::format("{} at {}", condition ? condition->ConditionType : "nothing", PlaceOf(mission));
}

std::string ListOnScreen() {
  auto* popup = WaitingPopup();
  return popup ? popup->Host().Name() : "";
}

// The first of the shown rows that asks for a deed which no errand from this list was for.
template <class Row>
std::optional<Errand> NewErrandAmong(std::initializer_list<MissionType> types) {
  for (auto* row : Object::FindAll<Row>()) {
    if (!row->_moveToButton || !TouchPlaceOf(row->_moveToButton->Host())) continue;
    for (auto type : types)
      for (auto& mission : MissionUseCase().GetAllWithMissionType(type))
        if (mission->Data && mission->Data->Name() == row->_textDescription->text &&
            !triedInList.contains(ListOnScreen() + DeedOf(*mission->Data)))
          return Errand{mission, row->_moveToButton.Get()};
  }
  return std::nullopt;
}

std::optional<Errand> NewErrand() {
  return ListOnScreen() == "PopupStarterGuide"
             ? NewErrandAmong<GuideMissionListViewItem>({MissionType::Guide})
             : NewErrandAmong<MissionListViewItem>({MissionType::Mission, MissionType::Achievement});
}

void ExpectErrandLeft(const Step& step) {
  if (!NewErrand()) step.Miss("no new errand is to be seen");
}

Task<> SetOut(Step step) {
  auto errand = NewErrand();
  if (!errand) step.Fail("no new errand is to be seen");
  underWay = errand->mission;
  auto place = PlaceOf(*underWay->Data), deed = DeedOf(*underWay->Data);
  fmt::print("errand: {}: {}\n", underWay->Data->Name(), deed);
  triedInList.insert(ListOnScreen() + deed);
  tried.insert(deed);
  co_await Hands::TryTapAsync(errand->goButton);
  co_await step.WaitFor([&] { return IsAtRest() && (IsScene(place) || IsPopupShown(place)); });
}

void ExpectErrandOfKind(const Step& step) {
  if (!underWay) step.Fail("no errand is under way");
  if (underWay->Data->ConditionMaster->ConditionType != step.Word(2)) step.Miss("it is another errand");
}

// The server counts what was done on the way.
Task<> ExpectErrandDone(Step step) {
  if (!underWay) step.Fail("no errand is under way");
  if (underWay->MissionType == MissionType::Mission)
    co_await Api::Mission::Info::UseCase::ConnectAsync();
  else
    co_await Api::MissionType::Info::UseCase::ConnectAsync(underWay->MissionType);
  auto now = MissionUseCase().GetModel(underWay->MissionId);
  if (!now || (now->Count <= underWay->Count && now->State == underWay->State))
    step.Miss("the mission hasn't advanced: " + underWay->Data->Name());
}

// A step of the guide ends with its reward, whose mission has no button.
bool HasGoButton(const DataMission& mission) {
  if (mission.MissionType != MissionType::Guide) return mission.UseMoveButton();
  auto row = GuideMissionMaster::Get(mission.MissionId);
  return GuideMissionMaster::Where<&GuideMissionMaster::GroupNo>(row->GroupNo).back() != row;
}

template <class Master>
void NoteUntried(MissionType type, std::set<std::string>& untried) {
  for (auto& row : Master::GetList()) {
    auto mission = DataMission::Create(type, row->id);
    if (HasGoButton(*mission) && !tried.contains(DeedOf(*mission))) untried.insert(DeedOf(*mission));
  }
}

// Over all missions of the tables, also those that open later.
void ExpectEveryErrandTried(const Step& step) {
  std::set<std::string> untried;
  NoteUntried<MissionMaster>(MissionType::Mission, untried);
  NoteUntried<AchievementMaster>(MissionType::Achievement, untried);
  NoteUntried<GuideMissionMaster>(MissionType::Guide, untried);
  NoteUntried<EventMissionMaster>(MissionType::Event, untried);
  for (auto& deed : untried) step.journey->NoteFault("no errand led to: " + deed);
}

[[maybe_unused]] const bool errandSteps = AddSteps({
    {"run an errand", &SetOut},
    {"expect errand left", AtOnce(&ExpectErrandLeft)},
    {"expect errand KIND", AtOnce(&ExpectErrandOfKind)},
    {"expect errand done", &ExpectErrandDone},
    {"expect every errand tried", AtOnce(&ExpectEveryErrandTried)},
});

}  // namespace
}  // namespace Korvane
