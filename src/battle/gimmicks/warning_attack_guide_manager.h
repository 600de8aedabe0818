#pragma once

#include "battle/gimmicks/warning_attack_guides.h"
#include "engine/core/lifetime.h"

namespace Korvane {

class BattlePrefabCache;

// Makes the warnings of a battle, and takes away those that are hidden. Names are below "Effect/".
//
//   auto warning = co_await battle->WaringGuide->SpawnGround(name, place, size, fillTime);
//   if (warning) warning->Hide();
class WarningAttackGuideManager : public std::enable_shared_from_this<WarningAttackGuideManager> {
 public:
  using Warning = Ptr<WarningAttackGuideBase>;

  explicit WarningAttackGuideManager(std::shared_ptr<BattlePrefabCache> battlePrefab)
      : _prefabCache(std::move(battlePrefab)) {}

  // They start from the character and follow its look.
  Task<Warning> SpawnLine(Ptr<Object> character, float size, LayerMask layerMask, int reflectCount,
                          float customAngle, float limitDistance);
  Task<Warning> SpawnTrail(Ptr<Object> character, float lifeTime, float size, LayerMask layerMask);
  // Stays where the character is now.
  Task<Warning> SpawnFanShape(Ptr<Object> character, float size, float fanAngle, float customAngle);
  // Null where there is no such warning. One that fills is there when it is full, and goes with `life`
  // even before that.
  Task<Warning> SpawnGround(std::string prefabName, glm::vec3 pos, float size, float fillTime,
                            std::optional<Lifetime> life = std::nullopt);
  Task<Warning> SpawnGroundLineFill(std::string prefabName, glm::vec3 pos, float widthScale,
                                    float heightScale, float fillTime, bool isVerticalFill,
                                    float customAngle);
  void Clear();

 private:
  Task<Ptr<Object>> Make(std::string prefabName);
  template <class T>
  Task<Ptr<T>> MakeAt(std::string prefabName, glm::vec3 pos, std::string wrongKind);
  // Until it is hidden.
  Warning Keep(WarningAttackGuideBase& warning);

  std::shared_ptr<BattlePrefabCache> _prefabCache;
  std::vector<Warning> _caches;
};

}  // namespace Korvane
