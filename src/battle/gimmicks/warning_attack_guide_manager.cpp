/*
 * Loads warning prefabs through the cache, places and sets up copies of them, and keeps track of
 * them until they are hidden. The Spawn methods get their object from Make or MakeAt and hand the
 * finished warning to Keep. Hiding it publishes OnComplete, on which Keep's subscription takes it
 * off the list and destroys its object. Clear destroys whatever is still listed. A spawn can end
 * in null, so callers have to test the result.
 */
#include "battle/gimmicks/warning_attack_guide_manager.h"

#include "battle/room/battle_prefab_cache.h"

namespace Korvane {

using Warning = WarningAttackGuideManager::Warning;

// The name is taken by value because the coroutine still needs it after the load, when a caller's
// string may be gone.
Task<Ptr<Object>> WarningAttackGuideManager::Make(std::string prefabName) {
  // "Common/Ingame/WarningAttackGuideLine" is looked up as
  // "Effect/Common/Ingame/WarningAttackGuideLine".
  auto original = co_await _prefabCache->GetOrLoadAsync("Effect/" + prefabName);
  if (original) co_return Instantiate(*original);
  LogError("Warning prefab not found : {}", prefabName);
  co_return nullptr;
}

Warning WarningAttackGuideManager::Keep(WarningAttackGuideBase& warning) {
  _caches.emplace_back(warning);
  // First lets one completion through, so a second Hide does not run this again. The manager is
  // held weakly: a warning does not keep it alive, and is still destroyed on hiding when the
  // manager has gone.
  warning.OnComplete.AsStream()
      .First()
      .Subscribe([self = weak_from_this(), gone = Ptr(warning)] {
        if (auto manager = self.lock()) std::erase(manager->_caches, gone);
        if (gone) gone->Host().Destroy();
      })
      .AddTo(warning);
  return warning;
}

template <class T>
Task<Ptr<T>> WarningAttackGuideManager::MakeAt(std::string prefabName, glm::vec3 pos, std::string wrongKind) {
  auto object = co_await Make(prefabName);
  if (!object) co_return nullptr;
  object->SetPosition(pos);
  if (auto* warning = object->template Get<T>()) co_return warning;
  // Tells two failures apart for the log: a warning of another kind than T, or a prefab with no
  // warning on it at all.
  bool isWarning = object->template Get<WarningAttackGuideBase>();
  LogError("Warning prefab {} : {}",
           isWarning ? wrongKind : "does not contain WarningAttackGuideBase component", prefabName);
  object->Destroy();
  co_return nullptr;
}

// The character is held as a Ptr and tested after the load, since it may have gone in the
// meantime.
Task<Warning> WarningAttackGuideManager::SpawnLine(Ptr<Object> character, float size, LayerMask layerMask,
                                                   int reflectCount, float customAngle, float limitDistance) {
  auto object = co_await Make("Common/Ingame/WarningAttackGuideLine");
  if (!object || !character) co_return nullptr;
  auto& line = object->GetOrAdd<WarningAttackGuideLine>();
  line.Initialize(*character, size, layerMask, reflectCount, customAngle, limitDistance);
  co_return Keep(line);
}

Task<Warning> WarningAttackGuideManager::SpawnTrail(Ptr<Object> character, float lifeTime, float size,
                                                    LayerMask layerMask) {
  auto object = co_await Make("Common/Ingame/WarningAttackGuideTrail");
  if (!object || !character) co_return nullptr;
  auto& trail = object->GetOrAdd<WarningAttackGuideTrail>();
  trail.Initialize(*character, lifeTime, size, layerMask);
  co_return Keep(trail);
}

Task<Warning> WarningAttackGuideManager::SpawnFanShape(Ptr<Object> character, float size, float fanAngle,
                                                       float customAngle) {
  auto object = co_await Make("Common/Ingame/WarningAttackGuideArc");
  if (!object || !character) co_return nullptr;
  object->SetLocalScale(size);
  // The position is copied once, so the fan does not follow the character afterwards.
  object->SetPosition(character->Position());
  auto& fan = object->GetOrAdd<WarningAttackGuideArc>();
  fan.Initialize(fanAngle, customAngle);
  co_return Keep(fan);
}

Task<Warning> WarningAttackGuideManager::SpawnGround(std::string prefabName, glm::vec3 pos, float size,
                                                     float fillTime, std::optional<Lifetime> life) {
  constexpr auto wrongKind = "is not a ground warning type";
  auto warning = co_await MakeAt<WarningAttackGuideBase>(prefabName, pos, wrongKind);
  if (!warning) co_return nullptr;
  if (dynamic_cast<WarningAttackGuideGround*>(warning.Get())) {
    warning->Host().SetLocalScale(size);
    co_return Keep(*warning);
  }
  if (auto* fill = dynamic_cast<WarningAttackGuideGroundFill*>(warning.Get())) {
    // Kept before the fill is awaited, so that Hide and Clear already reach it while it fills.
    Keep(*fill);
    if (life)
      Subscription::FromAction([warning] {
        // The warning may have been hidden before `life` ends, hence the test.
        if (warning) warning->Hide();
      }).AddTo(*life);
    co_await fill->InitializeAsync(size, fillTime);
    co_return warning;
  }
  LogError("Warning prefab {} : {}", wrongKind, prefabName);
  warning->Host().Destroy();
  co_return nullptr;
}

Task<Warning> WarningAttackGuideManager::SpawnGroundLineFill(std::string prefabName, glm::vec3 pos,
                                                             float widthScale, float heightScale,
                                                             float fillTime, bool isVerticalFill,
                                                             float customAngle) {
  auto warning =
      co_await MakeAt<WarningAttackGuideLineFill>(prefabName, pos, "is not a ground line warning type");
  if (!warning) co_return nullptr;
  // Unlike SpawnGround with a filling circle, this returns at once and the rectangle fills while
  // the caller goes on.
  warning->Initialize(widthScale, heightScale, fillTime, isVerticalFill, customAngle);
  co_return Keep(*warning);
}

void WarningAttackGuideManager::Clear() {
  // The list is swapped out first, so the loop runs over its own copy even if destroying a warning
  // touches `_caches`.
  for (auto& warning : std::exchange(_caches, {}))
    if (warning) warning->Host().Destroy();
}

}  // namespace Korvane
