/*
 * Shared groundwork for placing gimmicks: a template copy or an empty object is put at the
 * creator's own position under the stage's world root, and the behaviour tree from the settings is
 * handed on.
 */
#include "battle/gimmicks/gimmick_creator_base.h"

#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/stage/stage_manager.h"
#include "engine/draw/tilemap.h"

namespace Korvane {

REGISTER_COMPONENT(GimmickCreatorBase);

glm::vec3 GimmickCreatorBase::GetWorldPosition(const Tilemap& tilemap, glm::ivec3 cell) {
  // Half a unit along x and z leads from the cell's corner to its middle.
  return tilemap.CellToWorld(cell) + glm::vec3(0.5f, 0, 0.5f);
}

Task<Ptr<Object>> GimmickCreatorBase::MakeFrom(std::string path) {
  // Taken before the wait, so the place does not depend on the creator still being there after
  // loading.
  auto position = Host().Position();
  auto battle = BattleManager::Instance();
  auto original = co_await battle->Life().Wait(battle->PrefabCache->NeedAsync(path));
  co_return InstantiateAt(*original, position, {1, 0, 0, 0}, Root());
}

Object& GimmickCreatorBase::MakeObject(std::string name) const {
  auto& object = Object::Create(std::move(name), Root());
  object.SetPosition(Host().Position());
  return object;
}

Object* GimmickCreatorBase::Root() {
  auto battle = BattleManager::Instance();
  return battle && battle->Stage ? battle->Stage->WorldRoot() : nullptr;
}

void GimmickCreatorBase::GiveTree(GoGimmickBase& gimmick) const { gimmick.SetBehaviourTree(_behaviourTree); }

}  // namespace Korvane
