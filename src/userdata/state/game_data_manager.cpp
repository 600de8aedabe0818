#include "userdata/state/game_data_manager.h"

#include "engine/io/preferences.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

void GameDataManager::Initialize() {
  GameDataManager fresh;
  // These outlive a return to the title.
  fresh.AttendanceReward = std::move(AttendanceReward);
  fresh.EnableTouchEffect = EnableTouchEffect;
  fresh.CharacterListIds = std::move(CharacterListIds);
  fresh.GachaTabType = InventoryType::Revenant;
  fresh.IsShowCoupon = true;
  fresh.IsGuideMission = true;
  *this = std::move(fresh);
}

int GameDataManager::DebugTutorialId() { return Preferences::GetInt("ForceClearTutorialId"); }

void GameDataManager::SetCharacterList(const std::vector<std::shared_ptr<UserCharacterModel>>& models) {
  CharacterListIds.clear();
  for (auto& model : models) CharacterListIds.push_back({model->HeroId(), model->Uid, model->HeroGroup()});
}

void GameDataManager::SetLackForMoonstone() {
  SceneTabClickIndex = 4;
  SceneSubTabClickIndex = 1;
}
void GameDataManager::SetLackForGold() {
  SceneTabClickIndex = 4;
  SceneSubTabClickIndex = 0;
}

}  // namespace Korvane
