#include "scenes/battle/broken_run.h"

#include "api/battle/battle_use_cases.h"
#include "battle/driver/battle_break.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/driver/scene_param.h"
#include "common/errors/network_error_handler.h"
#include "common/localization/localize.h"
#include "common/presenter/scopes.h"
#include "core/sound/sound_manager.h"
#include "data/enums/error_code.h"
#include "framework/data/network/lost_replies.h"
#include "framework/presentation/scene/scene_manager.h"
#include "scenes/battle/battle_start_use_case.h"
#include "ui/kit/messages.h"

namespace Korvane {
namespace {

using Place = Api::Battle::Start::Response;

// The room in which the server has the player; null where it knows no run.
Task<std::shared_ptr<Place>> FindPlaceAsync(const SceneParam& run) {
  auto request = Api::Battle::Start::UseCase::RequestOf(run);
  request.ErrorHandler = [](uint32_t code) {
    auto error = static_cast<ErrorCode>(code);
    return error == ErrorCode::ERROR_NOT_FOUND_Battle_WORLD || error == ErrorCode::ERROR_INVALID_ROOM_STATE;
  };
  return request.ConnectAsync();
}

// The present room's, counted through all maps.
int NumberOfRoom(const DataWorld& world) {
  return world.GetPreviousStagesRoomCount() + world.CurrentMap->CurrentRoomIndex();
}

// Throws where the run on the device can't be there. It is noted at each door, before the server has answered or
// after it, so the server is at most one room away.
void GoTo(SceneParam& run, const Place& place) {
  auto& world = *run.DataWorld;
  auto left = world.CurrentMap->CurrentRoom;
  int noted = NumberOfRoom(world);
  world.GoToMap(place.StageSequence - 1);
  auto& map = *world.CurrentMap;
  auto known = std::ranges::find(map.Rooms(), int{place.RoomSequence},
                                 [](auto& room) { return room->StageMaster->Sequence; });
  auto room = known == map.Rooms().end() ? nullptr : *known;
  run.IsRoomFought = room && room->RoomId() == place.RoomID && room->IsBattleRoom() && room->IsComplete;
  if (room != left) {  // the player had just gone on
    run.RoomStartPosition = map.StartRoom() == room ? E_RoomStartPosition::Center : E_RoomStartPosition::Down;
    run.IsRoomEntered = room && room->IsOpened;  // or he is still before the portal
  }
  map.UpdateRoom(place.RoomSequence, place.RoomID);
  int steps = NumberOfRoom(world) - noted;
  if (std::abs(steps) > 1) throw MissingObject(fmt::format("it is {} rooms on from the one noted", steps));
}

// The player had paid to continue, and the game was closed before the heroes rose.
void RaiseIfPaid(SceneParam& run, const Place& place) {
  if (place.ContinueCount >= run.ContinueCount) return;
  ++run.BattleEventCollector->ReviveCount;
  for (auto& hero : {run.DataHero, run.DataHeroSub})
    if (hero && hero->RemainHp == 0) hero->SetRemainHpForNextStage(hero->Hp());
}

// What still lies on its board can be chosen again. Else the relics come, and so does their price.
void SettlePick(SceneParam& run, const Place& place) {
  if (std::ranges::count(place.SelectableSkills, run.Pick.BoardKey, &SelectSkillBoardPacket::UniqueKey) > 0)
    run.Pick = {};
  for (auto& penalty : run.Pick.Penalties)
    run.DataWorld->AddStagePenalty(std::make_shared<DataStagePenalty>(penalty));
}

// Null where it can't go on.
Task<std::shared_ptr<SceneParam>> FindRunAsync() {
  auto run = co_await BattleBreakUseCase::LoadSceneParamAsync();
  auto place = run ? co_await FindPlaceAsync(*run) : nullptr;
  if (!place) co_return nullptr;
  try {
    GoTo(*run, *place);
  } catch (const std::exception& error) {
    LogWarning("The server has another run than the device: {}", error.what());
    co_return nullptr;
  }
  RaiseIfPaid(*run, *place);
  SettlePick(*run, *place);
  co_return run;
}

}  // namespace

Task<bool> BrokenRun::OfferAsync() {
  if (!BattleBreakUseCase::IsExistSaveData() || BattleBreakUseCase::IsOfAnotherAccount()) co_return false;
  auto run = co_await SceneManager::Stay().Wait(FindRunAsync());  // he may have left for that very run
  if (!run) {
    BattleBreakUseCase::Delete();
    // It may have been won by the call whose reply is lacking.
    if (!LostReplies::Any()) co_return false;
    co_await NetworkErrorHandler::LogInAnewAsync();
    co_return true;
  }
  auto question = Localize::Get("UI_BATTLE_GO_ON", {DataWorldInfo(run->DataWorld->Master).Name()});
  if (co_await Ui::AskAsync({.desc = question, .isFinal = true})) {
    SoundManager::Instance().StopBgm();
    co_await BattleStartUseCase::MoveSceneAsync(run);
    co_return true;
  }
  // Also without an answer: the next run replaces this one.
  auto forget = Finally(&BattleBreakUseCase::Delete);
  co_await Api::Battle::GiveUp::Request().ConnectAsync();
  co_return false;
}

}  // namespace Korvane
