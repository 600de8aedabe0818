#include "battle/driver/battle_log_manager.h"

#include <stdexcept>

namespace Korvane {

void BattleLogManager::Log(BattleLogType, const std::string&, int, int) {
  throw std::logic_error("not built yet");
}

}  // namespace Korvane
