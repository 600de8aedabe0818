#pragma once

#include "core/analytics/outside_services.h"
#include "core/badges/game_red_dot_manager.h"
#include "engine/io/preferences.h"
#include "engine/reflect/json.h"
#include "engine_test.h"
#include "framework/data/save/save_data.h"
#include "framework/presentation/scene/scene_manager.h"
#include "support/game_server_stub.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "userdata/repositories/repository_main.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

// An account without anything, a device that has saved nothing, and a game server that waits for answers.
class ServiceTest : public EngineTest {
 protected:
  ServiceTest() {
    Preferences::Reload();
    SaveDataManager::SetCrypto("MDEyMzQ1Njc4OWFiY2RlZg==", {});
    SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
    OutsideServices::Forget();
  }
  ~ServiceTest() override {
    Preferences::DeleteAll();
    RepositoryMain::Reset();
    GameDataManager::Instance() = {};
    GameRedDotManager::Instance().Initialize();
    SceneManager::Reset();
  }

  // What a service was told since the last look: its names, with what belongs to them as JSON.
  static std::vector<std::string> Told(std::string_view service) {
    std::vector<std::string> told;
    for (auto& event : OutsideServices::Sent())
      if (event.service == service)
        told.push_back(event.values.IsNull() ? event.name : event.name + " " + WriteJson(event.values));
    OutsideServices::Forget();
    return told;
  }

  TempFolder folder;
  MasterRows rows;
  GameServerStub server;
};

}  // namespace Korvane
