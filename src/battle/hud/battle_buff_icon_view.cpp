#include "battle/hud/battle_buff_icon_view.h"

namespace Korvane {

REGISTER_COMPONENT(BattleBuffIconView);

Task<> BattleBuffIconView::InitializeAsync() { throw std::logic_error("not built yet"); }
Task<> BattleBuffIconView::SetIconAsync(std::shared_ptr<DataTimeEffect>, bool) {
  throw std::logic_error("not built yet");
}
Task<> BattleBuffIconView::SetIconAsync(std::string, std::string, std::string, float, bool) {
  throw std::logic_error("not built yet");
}

}  // namespace Korvane
