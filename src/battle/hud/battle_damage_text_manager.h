#pragma once

#include "battle/room/battle_enums.h"
#include "common/pools/simple_pool.h"
#include "data/enums/game_enums.h"
#include "engine/templates/template.h"
#include "ui/kit/parts.h"

namespace Korvane {

class BattleDamageTextManager;

// A number that flies up where something was hit. Its template moves it; after _lifeTime seconds it goes.
class GoDamageText : public Component {
  COMPONENT(GoDamageText, Component)
  SETTINGS((Ptr<Label>, _text), (Ptr<Image>, _bgCritical), (float, _lifeTime, 0.9f),
           (std::vector<glm::vec2>, _lanes))  // offsets that numbers of its kind take in turn, to stay apart
 public:
  void Initialize(const std::string& text) { Ui::Text(_text, text); }
  void SetElement(E_ElementType elementType, bool isCritical);
  Subject<> OnComplete;  // the number has been switched off

 protected:
  void OnFrame() override;
  void OnActivated() override { _age = 0; }
  void OnDeactivated() override;

 private:
  friend class BattleDamageTextManager;
  std::weak_ptr<BattleDamageTextManager> _manager;
  float _age = 0;
};

// Shows the numbers of a battle, each kind in its own looks.
class BattleDamageTextManager : public std::enable_shared_from_this<BattleDamageTextManager> {
 public:
  explicit BattleDamageTextManager(Object* root) : _root(root) {}

  Task<> InitializeAsync();
  GoDamageText& Spawn(E_DamageTextType type, glm::vec3 worldPos, const std::string& text);

 private:
  friend class GoDamageText;
  Ptr<Object> _root;
  std::array<Shared<Template>, 6> _dicPrefab;  // by kind
  std::array<size_t, 6> _spawnCounts{};        // by kind
  SimplePool _pool{"DamageTextPool", false};
};

}  // namespace Korvane
