/*
 * Opens the lobby's popups and the way into the gloomrift with data that suits each of them.
 * Attendance books and worlds are searched for by what the popup needs, a number of days or a
 * penalty, because not every row would fill it. Where nothing fits, the attendance throws and the
 * penalties fall back to the first floor.
 */
#include "app/journey/samples/samples.h"
#include "popups/gloomrift/popup_debuff_info.h"
#include "popups/gloomrift/popup_open_new_gloomrift.h"
#include "popups/items/popup_item_get.h"
#include "popups/lobby/popup_attendance.h"
#include "popups/lobby/popup_open_new_lobby.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

AttendancePacket SampleAttendance(size_t days) {
  auto& books = GameDataManager::Instance().AttendanceData;
  // Compares the number of rewards in a book with the days asked for: 7 finds the book with seven
  // rewards, 14 the one with fourteen. The packet is returned as a copy.
  auto book = std::ranges::find(books, days, [](auto& each) { return each.RewardInfo.size(); });
  if (book == books.end()) throw std::runtime_error("no attendance has so many days");
  return *book;
}

Row<WorldMaster> WorldWithPenalties() {
  for (auto& world : WorldMaster::GetList())
    if (!world->WarningDebuffKey.empty()) return world;
  // With no penalty in any world the popup still opens, on a world whose key is empty.
  return SampleWorld();
}

Task<> ShowNewFloor() {
  UserWorldInfoUseCase worlds;
  // Existing throws if the account has no model for a world, before its Data is read.
  return ShowSample<PopupOpenNewGloomrift>(Existing(worlds.GetModel(10013))->Data,
                                           Existing(worlds.GetModel(10021))->Data);
}

[[maybe_unused]] const bool lobbySamples = AddSamples({
    {"ScGloomriftReady",
     [] {
       // Set before the move, so that the scene finds the normal difficulty whatever was chosen
       // last. It isn't set back afterwards.
       UserGameSaveData::Instance().SetDifficulty(E_WorldType::Gloomrift, E_WorldDifficulty::Normal);
       SceneMove::ToGloomriftReady(SampleWorld()->World);
     }},
    {"ScSubWorldSelect", [] { return SceneRequest<E_Scene::ScSubWorldSelect>().LoadAsync(); }},
    {"PopupAttendance7day", [] { return ShowSample<PopupAttendance7day>(SampleAttendance(7), true); }},
    {"PopupAttendance14day", [] { return ShowSample<PopupAttendance14day>(SampleAttendance(14), true); }},
    {"PopupItemGet",
     [] {
       return ShowSample<PopupItemGet>(SampleRewards(), std::vector<Shared<UserEquipModel>>(), false, "");
     }},
    {"PopupOpenNewLobby",
     [] {
       return ShowSample<PopupOpenNewLobby>(std::vector<std::string>{"LobbyButtonMail", "NavBarGacha"});
     }},
    {"PopupDebuffInfo", [] { return ShowSample<PopupDebuffInfo>(WorldWithPenalties()); }},
    {"PopupOpenNewGloomrift", &ShowNewFloor},
});

}  // namespace
}  // namespace Korvane
