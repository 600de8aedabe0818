/*
 * Moves obstacles in a straight line over a number of cells: a trap or block that swings between
 * two ends, and a wall that travels once. Path and time come from length and speed. The motion is
 * then started without being awaited, so creation finishes while it runs on.
 */
#include "battle/gimmicks/go_gimmick_moving.h"

#include "battle/gimmicks/go_trap_ground.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "data/run/data_world.h"
#include "engine/anim/tween.h"

namespace Korvane {

REGISTER_COMPONENT(GimmickCreatorMoveTrap);
REGISTER_COMPONENT(GoGimmickMoveTrap);
REGISTER_COMPONENT(GimmickCreatorMoveWall);
REGISTER_COMPONENT(GoGimmickMoveWall);

namespace {

// Takes 100 / speed seconds a cell, the starting cell not counted: length 3 at speed 100 needs 2
// s, length 1 none. The speed must not be 0.
float TimeFor(int length, float speed) { return 100 / speed * static_cast<float>(length - 1); }

}  // namespace

Task<Ptr<GoGimmickBase>> GimmickCreatorMoveTrap::CreateGimmick(Ptr<Tilemap>) {
  auto& trap = MakeEmpty<GoGimmickMoveTrap>("MoveTrap");
  co_await trap.InitializeAsync(*this);
  co_return trap;
}

Task<> GoGimmickMoveTrap::InitializeAsync(Ptr<GimmickCreatorMoveTrap> data) {
  auto battle = BattleManager::Instance();
  auto path = "Prefabs/" + std::string(EnumName(data->Prefab));
  if (data->Prefab == GimmickCreatorMoveTrap::E_Prefab::Block)
    path = "StageAssets/" +
           StageBattleBackgroundMaster::Get(battle->DataWorld->Master->BackgroundKey)->AssetName + "/Block_1";
  // An offset from the gimmick's own place, because the object moves in local space below it.
  auto end = data->DirectionVector() * static_cast<float>(data->Length - 1);
  float duration = TimeFor(data->Length, data->Speed), startDelay = data->StartDelay,
        endDelay = data->EndDelay;
  auto original = co_await battle->PrefabCache->NeedAsync(path);
  auto& object = Instantiate(*original, &Host());
  object.SetLocalPosition({0, 0, 0});
  if (auto* trap = object.Get<GoTrapGround>()) trap->Initialize(DamageTable(), E_DamageType::Trap);
  Move(object, end, duration, startDelay, endDelay).Forget();
}

Task<> GoGimmickMoveTrap::Move(Ptr<Object> object, glm::vec3 end, float duration, float startDelay,
                               float endDelay) {
  co_await Delay(startDelay);
  // Goes to `end`, to zero and to `end` again until the object is gone. The method is static and
  // needs nothing of the gimmick.
  for (auto goal = end; object; goal = goal == end ? glm::vec3(0) : end) {
    co_await Tween::LocalMove(*object, goal, duration).SetEase(Ease::Linear);
    co_await Delay(endDelay);
    // One that has no way to go must not hold the frame up.
    co_await NextFrame();
  }
}

Task<Ptr<GoGimmickBase>> GimmickCreatorMoveWall::CreateGimmick(Ptr<Tilemap>) {
  auto wall = co_await Make<GoGimmickMoveWall>("GoGimmickMoveWall");
  // Turned first, as the target is taken from Forward().
  wall->Host().LookAt(wall->Position() + DirectionVector());
  auto target = wall->Position() + wall->Host().Forward() * static_cast<float>(Length - 1);
  wall->MoveAsync(StartDelayTime, target, TimeFor(Length, Speed)).Forget();
  co_return wall;
}

Task<> GoGimmickMoveWall::MoveAsync(float delay, glm::vec3 targetPos, float duration) {
  co_await Delay(delay);
  // The wall may have been destroyed during the delay.
  if (Alive()) co_await Tween::Move(Host(), targetPos, duration).SetEase(Ease::Linear);
}

}  // namespace Korvane
