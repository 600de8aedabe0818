#include "battle/hud/battle_damage_text_manager.h"

namespace Korvane {

REGISTER_COMPONENT(GoDamageText);

void GoDamageText::Initialize(const std::string&) { throw std::logic_error("not built yet"); }
void GoDamageText::SetElement(E_ElementType, bool) { throw std::logic_error("not built yet"); }

BattleDamageTextManager::BattleDamageTextManager(Object* root) : _root(root) {}
Task<> BattleDamageTextManager::InitializeAsync() { throw std::logic_error("not built yet"); }
GoDamageText& BattleDamageTextManager::Spawn(E_DamageTextType, glm::vec3, const std::string&) {
  throw std::logic_error("not built yet");
}

}  // namespace Korvane
