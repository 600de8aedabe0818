#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class StageBackgroundManager;

// Builds a room and knows when it is finished.
class StageManager {
 public:
  StageManager();
  ~StageManager();

  bool IsBattleComplete() const;
  // Somewhere in the room where one can walk.
  glm::vec3 GetRandomStagePosition() const;

  std::shared_ptr<StageBackgroundManager> BackgroundManager;
};

}  // namespace Korvane
