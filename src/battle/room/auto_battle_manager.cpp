/*
 * Passes the saved auto-battle option on to the followers of isOn; a toggle saves the new value
 * before it publishes it.
 */
#include "battle/room/auto_battle_manager.h"

#include "userdata/option/option_save_data.h"

namespace Korvane {

void AutoBattleManager::Initialize() { isOn.SetAndPublish(OptionSaveData::Instance().IsAutoBattle); }

void AutoBattleManager::Toggle() {
  auto& option = OptionSaveData::Instance();
  option.IsAutoBattle = !option.IsAutoBattle;
  option.Save();
  isOn.SetAndPublish(option.IsAutoBattle);
}

}  // namespace Korvane
