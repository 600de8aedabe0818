/*
 * Gives the lower layers functions for texts, error dialogs and scene moves, so that they needn't
 * know the code behind them.
 */
#include "common/hooks.h"

#include "common/errors/network_error_handler.h"
#include "common/localization/localize.h"
#include "common/navigation/scene_move.h"
#include "core/app.h"
#include "core/hooks.h"
#include "core/session/session.h"
#include "framework/upward.h"
#include "userdata/account/user_data_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

void ConnectCommonHooks() {
  ConnectCoreHooks();
  LocalizeText = [](const std::string& key) { return Localize::Get(key); };
  DialogueLocalize::PlayerName = [] {
    auto account = GetHeaderUserModel();
    return account ? account->UserName() : std::string();
  };
  // The popup manager is looked up at each call, so the hook may be set before there is one. Until
  // then the task is finished at once.
  ShowNetworkError = [](Error error) {
    return App::Popup ? NetworkErrorHandler::ShowErrorPopupAsync(std::move(error), false, false)
                      : Task<>::FromResult();
  };
  LogInAnew = [] { return App::Popup ? NetworkErrorHandler::LogInAnewAsync() : Task<>::FromResult(); };
  AskToRepeat = [] {
    // With nobody to ask, the answer is not to repeat.
    return App::Popup ? NetworkErrorHandler::AskToRepeatAsync() : Task<bool>::FromResult(false);
  };
  MoveToLobby = [] {
    // Comes before the move, so that the lobby finds the data reset.
    GameDataManager::Instance().ResetDataForSceneMove();
    SceneMove::ToLobby();
  };
  Session::MoveToTitle = &SceneMove::ToTitle;
}

}  // namespace Korvane
