#pragma once

#include "battle/battle_enums.h"
#include "data/enums/game_enums.h"
#include "engine/object/object.h"

namespace Korvane {

// A number that flies up where something was hit.
class GoDamageText : public Component {
  COMPONENT(GoDamageText, Component)
 public:
  void Initialize(const std::string& text);
  void SetElement(E_ElementType elementType, bool isCritical);
  Subject<> OnComplete;  // gone
};

class BattleDamageTextManager {
 public:
  explicit BattleDamageTextManager(Object* root);

  Task<> InitializeAsync();
  // At a place of the world.
  GoDamageText& Spawn(E_DamageTextType type, glm::vec3 worldPos, const std::string& text);

 private:
  Ptr<Object> _root;
};

}  // namespace Korvane
