/*
 * Opens the four modes that depend on a cleared world. Each move has to get through IsOpen, which
 * lets it pass or shows the toast, before it starts its SceneRequest. The tower checks this gate
 * first and then asks the server twice; two others see to the challenge counts before the gate.
 * Those three run on as forgotten tasks, so their callers don't learn how they ended.
 */
#include "api/durirude/durirude_use_cases.h"
#include "api/world/world_use_cases.h"
#include "common/navigation/scene_move.h"
#include "core/app.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

// Whether the world named by the configuration is cleared; else a toast names its floor and stage.
bool IsOpen(std::string_view configKey, const char* closedText) {
  UserWorldInfoUseCase worlds;
  int worldId = GlobalConfigMaster::GetInt(configKey, 0);
  if (worlds.IsClear(worldId)) return true;
  auto row = worlds.GetModel(worldId)->Master();
  App::Popup->ShowToastMessage(closedText, {row ? row->GroupId : 0, row ? row->Index : 0});
  return false;
}

Task<> RefreshChallengeCounts() {
  auto user = UserDataUseCase().GetModel();
  // Counts already held are kept as they are; the request goes out only when there is no user
  // model or it has none.
  if (!user || user->WorldChallengeCounts.empty())
    co_await Api::World::GetChallengeCount::UseCase::ConnectAsync();
}

Task<> ToTowerAsync() {
  if (!IsOpen("DurirudeOpenWorldKey", "TOASTMSG_DURIRUDE_NOT_OPEN")) co_return;
  // One stay serves both requests, so the second is still tied to the scene in which the move
  // began.
  auto stay = SceneManager::Stay();
  auto season = co_await stay.Wait(Api::World::GetSeasons::UseCase::ConnectAsync(GetHeaderUserModel()));
  if (!season || season->CalculateEndRemainTime > ServerTime::NowDateTime()) {
    App::Popup->ShowToastMessage("TOASTMSG_DURIRUDE_SETTLEMENT");
    co_return;
  }
  // Without a good answer the move ends here, with no toast from this function.
  if (co_await stay.Wait(Api::Durirude::Info::UseCase::ConnectAsync()))
    SceneRequest<E_Scene::ScTowerSelect>().Start();
}

Task<> ToAbadonAsync() {
  co_await SceneManager::Stay().Wait(RefreshChallengeCounts());
  if (IsOpen("ZedizevOpenWorldKey", "TOASTMSG_ZEDIZEV_NOT_OPEN"))
    SceneRequest<E_Scene::ScAbadonMain>().Start();
}

Task<> ToMaterialAsync() {
  co_await SceneManager::Stay().Wait(RefreshChallengeCounts());
  if (IsOpen("SubWorldOpenWorldKey", "TOASTMSG_SUBWORLD_NOT_OPEN"))
    SceneRequest<E_Scene::ScMaterialMain>().Start();
}

}  // namespace

void SceneMove::ToTowerSelect() { ToTowerAsync().Forget(); }
void SceneMove::ToAbadonMain() { ToAbadonAsync().Forget(); }
void SceneMove::ToMaterialMain() { ToMaterialAsync().Forget(); }
void SceneMove::ToEventInvasionMain() {
  if (IsOpen("InvasionOpenWorldKey", "TOASTMSG_ZEDIZEV_NOT_OPEN"))
    SceneRequest<E_Scene::ScEventInvasionMain>().Start();
}

}  // namespace Korvane
