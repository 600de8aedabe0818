/*
 * Resets the state that screens share, and sets where the shop opens. Initialize fills a fresh
 * object, moves over what has to survive and assigns it back as a whole, so a new field is reset
 * unless it is carried over by name.
 */
#include "userdata/state/game_data_manager.h"

#include "engine/io/preferences.h"

namespace Korvane {

void GameDataManager::Initialize() {
  GameDataManager fresh;
  // These outlive a return to the title.
  fresh.AttendanceReward = std::move(AttendanceReward);
  fresh.StoryReward = std::move(StoryReward);
  fresh.OffersToAnnounce = std::move(OffersToAnnounce);
  fresh.TowerFloorReward = std::move(TowerFloorReward);
  fresh.TowerPointReward = std::move(TowerPointReward);
  fresh.TowerRecordReward = std::move(TowerRecordReward);
  fresh.EnableTouchEffect = EnableTouchEffect;
  fresh.CollectionGroups = std::move(CollectionGroups);
  fresh.GachaTabType = InventoryType::Revenant;
  // The member's own default is false, so an object that was only constructed differs here from
  // one that was initialized.
  fresh.IsShowCoupon = true;
  fresh.IsGuideMission = true;
  *this = std::move(fresh);
}

int GameDataManager::DebugTutorialId() { return Preferences::GetInt("ForceClearTutorialId"); }

void GameDataManager::SetLackForMoonstone() {
  SceneTabClickIndex = 4;
  SceneSubTabClickIndex = 1;
}
void GameDataManager::SetLackForGold() {
  SceneTabClickIndex = 4;
  SceneSubTabClickIndex = 0;
}

AttendancePacket* GameDataManager::FindAttendance(int id) {
  auto book = std::ranges::find(AttendanceData, id, &AttendancePacket::Id);
  // The pointer leads into the vector, so it must not be kept across a change of AttendanceData.
  return book == AttendanceData.end() ? nullptr : &*book;
}

}  // namespace Korvane
