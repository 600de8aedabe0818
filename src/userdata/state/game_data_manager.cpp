#include "userdata/state/game_data_manager.h"

#include "engine/io/preferences.h"

namespace Korvane {

void GameDataManager::Initialize() {
  GameDataManager fresh;
  // These outlive a return to the title.
  fresh.AttendanceReward = std::move(AttendanceReward);
  fresh.LastClearGloomriftWorldId = LastClearGloomriftWorldId;
  fresh.EnableTouchEffect = EnableTouchEffect;
  fresh.MarbleGameData = std::move(MarbleGameData);
  fresh.CharacterListIds = std::move(CharacterListIds);
  fresh.GachaTabType = InventoryType::Revenant;
  fresh.IsShowCoupon = true;
  fresh.IsGuideMission = true;
  *this = std::move(fresh);
}

int GameDataManager::DebugTutorialId() { return Preferences::GetInt("ForceClearTutorialId"); }

}  // namespace Korvane
