/*
 * Puts pooled numbers over points of the world and takes them back again. InitializeAsync has to
 * end before the first Spawn, because it fills the array of templates that Spawn reads by kind.
 * Spawn rents an object, places it, gives it a weak link to the manager and switches it on. From
 * then on the number counts its own age, switches itself off, and goes back to the pool from
 * OnDeactivated.
 */
#include "battle/hud/battle_damage_text_manager.h"

#include "battle/hud/floating_element.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/rules/battle_util.h"
#include "engine/core/loop.h"
#include "engine/templates/plain.h"

namespace Korvane {

REGISTER_COMPONENT(GoDamageText);

namespace {

const char* BackgroundOf(E_ElementType elementType) {
  switch (elementType) {
    case E_ElementType::Fire:
      return "#B82D00";
    case E_ElementType::Water:
      return "#003473";
    case E_ElementType::Lightning:
      return "#946C00";
    default:
      return "#000000";
  }
}

}  // namespace

void GoDamageText::SetElement(E_ElementType elementType, bool isCritical) {
  if (_text) _text->style = (isCritical ? "DmgCritical" : "Dmg") + EnumName(elementType);
  if (isCritical && _bgCritical) Color::Parse(BackgroundOf(elementType), _bgCritical->color);
}

void GoDamageText::OnFrame() {
  _age += Time::Delta();
  if (_age >= _lifeTime) Host().SetActive(false);
}

void GoDamageText::OnDeactivated() {
  OnComplete.Publish();
  // The link is weak, so a number that outlives the manager has no pool to return to and simply
  // stays off.
  auto manager = _manager.lock();
  if (manager && !Host().IsLeaving()) manager->_pool.Return(Host());
}

Task<> BattleDamageTextManager::InitializeAsync() {
  static constexpr std::array names{"Normal", "Critical", "Heal", "Miss", "Hit", "Immune"};
  auto cache = BattleManager::Instance()->PrefabCache;
  // The names must keep the order of E_DamageTextType, as Spawn turns the type straight into an
  // index.
  for (size_t i = 0; i < names.size(); ++i) {
    auto original = co_await cache->GetOrLoadAsync(std::string("Prefabs/UI/DamageText_") + names[i]);
    _dicPrefab[i] = original ? original : LoadTemplate("GoDamageText");
  }
}

GoDamageText& BattleDamageTextManager::Spawn(E_DamageTextType type, glm::vec3 worldPos,
                                             const std::string& text) {
  auto& object = *_pool.Rent(_dicPrefab[static_cast<size_t>(type)]->Original());
  object.SetParent(_root.Get(), false);
  object.SetLocalScale(1);
  if (auto* camera = BattleManager::Instance()->Util->WorldCamera())
    object.SetPosition(FloatingElementByUICamera::PlaceOver(object, *camera, worldPos));
  object.SetAsLastSibling();
  auto& number = object.Need<GoDamageText>();
  if (!number._lanes.empty()) {
    // With three lanes, numbers of one kind take lanes 0, 1, 2 and then 0 again.
    auto lane = number._lanes[_spawnCounts[static_cast<size_t>(type)]++ % number._lanes.size()];
    object.SetLocalPosition(object.LocalPosition() + glm::vec3(lane, 0));
  }
  number._manager = weak_from_this();
  number.Initialize(text);
  // Comes last: OnActivated sets the age to 0, and text and place are ready by then.
  object.SetActive(true);
  return number;
}

}  // namespace Korvane
