/*
 * Conditions that answer yes or no about the agent, its target, nearby enemies and missiles, the
 * current room and the player's taps. Each gives its answer in Check from the state of the battle
 * at that moment, and many of the numeric ones share Compare, with thresholds that may come from
 * the board of the tree. Asking usually changes nothing, with two exceptions: the effective range
 * check clears a dead or missing target from the board, and the tag button check keeps a tap
 * between calls.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_tag_buttons_view.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/rules/directions.h"
#include "battle/rules/team_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_world.h"
#include "engine/core/text.h"

// What trees branch by.
namespace Korvane {
namespace {

ENUM(CheckType, Equal, Greater, Less, GreaterOrEqual, LessOrEqual);

// The tolerance counts for Equal only: with 0.05, 3.04 equals 3 and 3.1 doesn't. The other kinds
// compare exactly, so GreaterOrEqual refuses 2.99 against 3.
bool Compare(CheckType type, float value, float with, float tolerance = 0.05f) {
  switch (type) {
    case CheckType::Equal:
      return std::abs(value - with) <= tolerance;
    case CheckType::Greater:
      return value > with;
    case CheckType::Less:
      return value < with;
    case CheckType::GreaterOrEqual:
      return value >= with;
    case CheckType::LessOrEqual:
      return value <= with;
  }
  // Reached only by a value outside the enum, which counts as fulfilled.
  return true;
}

// Measured between the two positions; the size of the bodies isn't taken off.
float DistanceTo(const BattleFieldObject& agent, const BattleFieldObject& other) {
  return glm::distance(agent.Position(), other.Position());
}

struct NcCanAttack final : ConditionTask {
  MIXED_RECORD(NcCanAttack)
 protected:
  bool Check() override { return Character()->CanAttack() && Character()->IsExistTarget(); }
};
REGISTER_MIXED_RECORD(NcCanAttack);

struct NcIsExistTarget final : ConditionTask {
  MIXED_RECORD(NcIsExistTarget)
 protected:
  bool Check() override { return Character()->IsExistTarget(); }
};
REGISTER_MIXED_RECORD(NcIsExistTarget);

struct NcIsDamaged final : ConditionTask {
  MIXED_RECORD(NcIsDamaged)
 protected:
  // Only reads the flag; asking doesn't clear it.
  bool Check() override { return Character()->IsDamagedForAI; }
};
REGISTER_MIXED_RECORD(NcIsDamaged);

struct NcCanMoveToDoor final : ConditionTask {
  MIXED_RECORD(NcCanMoveToDoor)
  FIELDS_AFTER(ConditionTask, (bool, checkIsSystemInvisibilityOn, true))
 protected:
  // Fails without a battle or before the room is clear. Where a hero is under control, only that
  // hero passes; with none, any agent does, and invisibility no longer matters.
  bool Check() override {
    auto battle = BattleManager::Instance();
    if (!battle || !battle->IsRoomClear) return false;
    auto* hero = battle->PlayerManager->ControlHero();
    if (hero && Agent() != hero) return false;  // the partner stays out of play
    return !checkIsSystemInvisibilityOn || !hero || !hero->IsSystemInvisibilityOn();
  }
};
REGISTER_MIXED_RECORD(NcCanMoveToDoor);

struct NcCheckAttackTarget final : ConditionTask {
  MIXED_RECORD(NcCheckAttackTarget)
  FIELDS_AFTER(ConditionTask, (BoardObject, target))
 protected:
  bool Check() override {
    // An object on the board that isn't a character counts as no target, the same as an empty
    // entry.
    auto* character = target.Get<GoCharacterBase>(Board());
    return character && character->IsActive() && character->CurrentHp() > 0;
  }
};
REGISTER_MIXED_RECORD(NcCheckAttackTarget);

struct NcCheckCcStatus final : ConditionTask {
  MIXED_RECORD(NcCheckCcStatus)
  FIELDS_AFTER(ConditionTask, (E_TimeEffectCcType, CcType))
 protected:
  bool Check() override {
    auto* effects = Character()->TimeEffect();
    if (!effects || !effects->IsCCState) return false;
    // CcType and EffectType are different enums, so they are compared by name. An effect fits if
    // its own type has that name, or if it is a general CC effect whose SkillTypeParam holds it.
    // Renaming a value in one of the enums would break the match without a compile error.
    auto name = EnumName(CcType);
    return std::ranges::any_of(effects->CurrentEffects(), [&](auto& effect) {
      return EnumName(effect->Data->EffectType) == name ||
             (effect->Data->EffectType == E_TimeEffect::CC && effect->Data->Master->SkillTypeParam == name);
    });
  }
};
REGISTER_MIXED_RECORD(NcCheckCcStatus);

struct NcCheckDistanceClosestEnemy final : ConditionTask {
  MIXED_RECORD(NcCheckDistanceClosestEnemy)
  FIELDS_AFTER(ConditionTask, (BoardNumber, Distance, 3.0f), (CheckType, checkType, CheckType::Less))
 protected:
  bool Check() override {
    auto* enemy = ClosestOpponent();
    // With no opponent the answer is false for every checkType, so even Greater doesn't take
    // nobody as far away.
    return enemy && Compare(checkType, DistanceTo(*Agent(), *enemy), Distance.Get(Board()));
  }
};
REGISTER_MIXED_RECORD(NcCheckDistanceClosestEnemy);

struct NcCheckDistanceTarget final : ConditionTask {
  MIXED_RECORD(NcCheckDistanceTarget)
  FIELDS_AFTER(ConditionTask, (E_TargetForAI, Target), (CheckType, checkType, CheckType::Less),
               (BoardNumber, distance, 10.0f), (float, floatingPoint, 0.05f))
 protected:
  bool Check() override {
    auto* target = BattleUtil::GetTargetForAI(Target, Agent().Get());
    // floatingPoint is the tolerance for Equal and has no influence on the other kinds. A missing
    // target fails whatever the comparison.
    return target && Compare(checkType, DistanceTo(*Agent(), *target), distance.Get(Board()), floatingPoint);
  }
};
REGISTER_MIXED_RECORD(NcCheckDistanceTarget);

struct NcCheckEnemyCount final : ConditionTask {
  MIXED_RECORD(NcCheckEnemyCount)
  FIELDS_AFTER(ConditionTask, (BoardNumber, Count), (CheckType, checkType, CheckType::Less))
 protected:
  bool Check() override {
    auto count = static_cast<float>(BattleManager::Instance()->EnemyManager->FieldEnemies().size());
    // Counts are whole numbers, so the tolerance is 0: Equal with 3 needs exactly three enemies.
    return Compare(checkType, count, Count.Get(Board()), 0);
  }
};
REGISTER_MIXED_RECORD(NcCheckEnemyCount);

struct NcCheckEvadeMissile final : ConditionTask {
  MIXED_RECORD(NcCheckEvadeMissile)
  FIELDS_AFTER(ConditionTask, (E_Team, TargetMissileTeam), (float, detectThreshold, 2.0f))
 protected:
  // One missile of the given team closer than detectThreshold is enough. Its direction of flight
  // isn't looked at, so one that is moving away counts too.
  bool Check() override {
    auto battle = BattleManager::Instance();
    return battle && Agent() &&
           std::ranges::any_of(battle->MissileManager->FieldMissiles(), [&](auto& missile) {
             return missile && missile->MyTeam == TargetMissileTeam &&
                    glm::distance(missile->Host().Position(), Agent()->Position()) < detectThreshold;
           });
  }
};
REGISTER_MIXED_RECORD(NcCheckEvadeMissile);

struct NcCheckHp final : ConditionTask {
  MIXED_RECORD(NcCheckHp)
  FIELDS_AFTER(ConditionTask, (BoardNumber, HpPercent), (CheckType, checkType, CheckType::Less))
 protected:
  bool Check() override {
    float rate = BattleManager::Instance()->HpLinkManager->HpRateOf(*Character());
    // The rate is a fraction and the field a percentage, hence the factor: 30 becomes 0.3. Equal
    // uses the default tolerance of 0.05, which is five percentage points here, so a rate of 0.26
    // still equals 30.
    return Compare(checkType, rate, HpPercent.Get(Board()) * 0.01f);
  }
};
REGISTER_MIXED_RECORD(NcCheckHp);

// A certain room of a battle, or certain enemies there. What is 0 or empty doesn't matter.
struct NcCheckLocation final : ConditionTask {
  MIXED_RECORD(NcCheckLocation)
  FIELDS_AFTER(ConditionTask, (int, WorldIndex), (int, StageIndex), (int, StageBattleId),
               (int, StageBattleGroupId), (std::string, SpawnIndexes))  // "1,3"
 protected:
  bool Check() override {
    auto battle = BattleManager::Instance();
    auto room = battle && battle->DataMap ? battle->DataMap->CurrentRoom : nullptr;
    // A missing battle, map or room leaves `room` null, and the cast then fails as it does for
    // other kinds of room. The lines below rely on this when they use the map and the room
    // unchecked.
    if (!dynamic_cast<DataStageRoomBattle*>(room.get())) return false;
    auto fits = [](int wanted, int is) { return wanted == 0 || wanted == is; };
    if (!fits(WorldIndex, battle->DataWorld->WorldId) ||
        !fits(StageIndex, battle->DataMap->Master()->StageId) || !fits(StageBattleId, room->Master->Id) ||
        !fits(StageBattleGroupId, room->Master->RoomId))
      return false;
    if (SpawnIndexes.empty()) return true;
    // Given a list, only an enemy can pass. Spaces around the commas are dropped, but the rest is
    // compared as text: "1, 3" fits index 3, while "03" doesn't.
    return Enemy() && std::ranges::any_of(Split(SpawnIndexes, ','), [this](auto& index) {
             return Trim(index) == std::to_string(Enemy()->DataEnemy()->IndexForBattle);
           });
  }
};
REGISTER_MIXED_RECORD(NcCheckLocation);

struct NcCheckRaycastHit final : ConditionTask {
  MIXED_RECORD(NcCheckRaycastHit)
  FIELDS_AFTER(ConditionTask, (BoardObject, target), (std::vector<Layer>, layerMask), (float, rayDist, 20.0f),
               (float, rayRadius, 0.5f))
 protected:
  bool Check() override {
    auto* object = target.Get(Board());
    if (!object) return false;
    LayerMask layers = 0;
    // The layers are joined into one mask, so a hit on any of them counts.
    for (auto layer : layerMask) layers |= MaskOf(layer);
    auto from = Agent()->Position();
    // A positive radius sweeps a sphere towards the target; 0 or less sends a thin ray, which can
    // pass through narrower gaps.
    return rayRadius > 0
               ? bool(BattleUtil::SphereCastTo(from, object->Position(), rayRadius, layers, rayDist))
               : bool(BattleUtil::RayCastTo(from, object->Position(), layers, rayDist));
  }
};
REGISTER_MIXED_RECORD(NcCheckRaycastHit);

struct NcCheckTargetInEffectiveRange final : ConditionTask {
  MIXED_RECORD(NcCheckTargetInEffectiveRange)
  FIELDS_AFTER(ConditionTask, (BoardObject, attackTarget), (CheckType, checkType, CheckType::Less),
               (float, floatingPoint, 0.05f))
 protected:
  // Also tidies the board: a target that is dead, missing or not a character is cleared, so later
  // readers of that entry don't find it either.
  bool Check() override {
    auto* target = attackTarget.Get<GoCharacterBase>(Board());
    if (!target || target->IsDie()) {
      attackTarget.Set(Board(), static_cast<Object*>(nullptr));  // nobody to aim at any more
      return false;
    }
    // The limit is the character's own effective range, not a field. With the default Less, a
    // target exactly at that range is still outside.
    return Compare(checkType, DistanceTo(*Agent(), *target), Character()->EffectiveRange(), floatingPoint);
  }
};
REGISTER_MIXED_RECORD(NcCheckTargetInEffectiveRange);

struct NcIsWallInFront final : ConditionTask {
  MIXED_RECORD(NcIsWallInFront)
  FIELDS_AFTER(ConditionTask, (float, CheckDistance, 3.0f), (float, AngleRange, 15.0f))
 protected:
  bool Check() override {
    auto& body = Agent()->Host();
    // Looks straight ahead and to both sides: with AngleRange 15, at 0, -15 and 15 degrees. One
    // wall within CheckDistance is enough.
    return std::ranges::any_of(std::array{0.0f, -AngleRange, AngleRange}, [&](float angle) {
      return bool(Physics::RayCast(body.Position(), Turned(body.Forward(), angle), CheckDistance,
                                   MaskOf(Layer::Wall, Layer::WallBottom)));
    });
  }
};
REGISTER_MIXED_RECORD(NcIsWallInFront);

// The player has tapped it since the tree began to ask, update after update.
struct NcCheckTagButtonEvent final : ConditionTask {
  MIXED_RECORD(NcCheckTagButtonEvent)
 protected:
  // The subscription is made at the first check that finds the buttons, and is tried again at
  // later checks until then. A tap stays true for as long as the question is repeated in every
  // update; reading it doesn't use it up.
  bool Check() override {
    int update = Owner().UpdateCount();
    // Forgets the tap if the last check was earlier than the previous update. Asked at 10 and then
    // 11, 10 < 10 is false and the tap stays; asked next at 14, 11 < 13 is true and it is dropped.
    // This also discards taps that came in during the gap, as the subscription stays active.
    if (std::exchange(_lastUpdate, update) < update - 1) _isPressed = false;
    auto tags = _tap.Active() ? nullptr : BattleManager::Instance()->UI->TagButtonView();
    if (tags) _tap = tags->OnClick.Subscribe([this](auto&) { _isPressed = true; });
    return _isPressed;
  }

 private:
  bool _isPressed = false;
  int _lastUpdate = 0;
  // Its handler writes to this task through `this`, so the subscription must not outlive the task.
  ScopedSubscription _tap;
};
REGISTER_MIXED_RECORD(NcCheckTagButtonEvent);

}  // namespace
}  // namespace Korvane
