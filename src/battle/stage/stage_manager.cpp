#include "battle/stage/stage_manager.h"

#include "battle/stage/stage_background_manager.h"

namespace Korvane {

StageManager::StageManager() : BackgroundManager(std::make_shared<StageBackgroundManager>()) {}
StageManager::~StageManager() = default;

bool StageManager::IsBattleComplete() const { throw std::logic_error("not built yet"); }
glm::vec3 StageManager::GetRandomStagePosition() const { throw std::logic_error("not built yet"); }

}  // namespace Korvane
