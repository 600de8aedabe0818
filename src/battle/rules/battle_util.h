#pragma once

#include "battle/room/battle_enums.h"
#include "data/enums/game_enums.h"
#include "engine/physics/physics.h"

namespace engine {
class Camera;
class WorldVisual;
}  // namespace engine

namespace Korvane {

class BattleFieldObject;
class GoCharacterBase;
class ITeamManager;
class MissileShooter;

// What everybody in a battle asks: who is whose enemy, who can be aimed at, where there is room, and effects.
// All but the ways to the screen work without an object of it.
class BattleUtil {
 public:
  BattleUtil(Camera* world, Camera* ui);

  // ── Layers ──
  static constexpr LayerMask LayerMaskPlayer = MaskOf(Layer::Player, Layer::PlayerFlying);
  static constexpr LayerMask LayerMaskEnemy =
      MaskOf(Layer::Enemy, Layer::EnemyFlying, Layer::EnemyFixed, Layer::EnemyWalkOnTheWater);
  static constexpr LayerMask LayerMaskPet = MaskOf(Layer::Pet, Layer::PetFlying);
  static constexpr LayerMask LayerMaskObstacle = MaskOf(Layer::Obstacle);
  static constexpr LayerMask LayerMaskUnwalkable = MaskOf(Layer::Unwalkable);
  static constexpr LayerMask LayerMaskFieldObject =
      MaskOf(Layer::Obstacle, Layer::MissileTower, Layer::Wall, Layer::WallBottom);
  static constexpr LayerMask LayerMaskFieldObjectWithUnwalkable = LayerMaskFieldObject | LayerMaskUnwalkable;
  static constexpr LayerMask LayerMaskCharacter = LayerMaskPlayer | LayerMaskEnemy | LayerMaskPet;
  static constexpr LayerMask LayerMaskDefault = LayerMaskFieldObject | LayerMaskCharacter;
  static constexpr LayerMask LayerMaskTargetPlayer = LayerMaskFieldObject | LayerMaskPlayer;
  static constexpr LayerMask LayerMaskTargetEnemy = LayerMaskFieldObject | LayerMaskEnemy;
  static constexpr LayerMask LayerMaskTargetPlayerWithoutObstacle =
      MaskOf(Layer::Wall, Layer::WallBottom, Layer::Player);
  static constexpr LayerMask LayerMaskTargetFlyingMonster = LayerMaskTargetPlayerWithoutObstacle;
  static constexpr LayerMask LayerMaskInvalidWalkable =
      LayerMaskFieldObjectWithUnwalkable | MaskOf(Layer::Trap);

  // ── Sides ──
  static E_Team GetTargetTeamType(E_Team myTeam);
  static ITeamManager* GetTeamManager(E_Team team);
  static ITeamManager* GetTargetTeamManager(E_Team myTeam);
  static LayerMask GetCollisionLayerByTargetTeam(E_Team targetTeam);
  static bool IsTargetTag(E_Team myTeam, engine::Tag targetTag);
  static bool IsTeamTag(E_Team myTeam, engine::Tag targetTag);
  static bool IsTargetTeam(E_Team myTeam, E_Team targetTeam);

  // ── Targets ──
  using FieldObjects = std::vector<BattleFieldObject*>;
  // All that live; for the player's side gimmicks too that can be aimed at.
  static FieldObjects GetEnemies(E_Team myTeam);
  static FieldObjects GetEnemiesWithinRange(E_Team myTeam, glm::vec3 position, float radius);
  static FieldObjects GetEnemiesOutsideRange(E_Team myTeam, glm::vec3 position, float radius);
  // The nearest with nothing in between, else the nearest; null without one.
  static BattleFieldObject* FindTarget(E_Team myTeam, glm::vec3 position);
  // Something of the room stops what is shot at it from there, be it only by a corner.
  static bool IsBehindCover(glm::vec3 from, const BattleFieldObject& target);
  // The nearest that isn't; null without one.
  static BattleFieldObject* FindOpenTarget(E_Team myTeam, glm::vec3 position);
  // What a behaviour tree aims at; `self` remembers it. Obstacles count only for enemies.
  static BattleFieldObject* GetTargetForAI(E_TargetForAI target, BattleFieldObject* self,
                                           bool checkObstacle = false, float rayRadius = 0);

  // ── Places ──
  // From 0 to 1 over the room, from its lower left.
  static glm::vec3 NormalizePositionToWorldPosition(glm::vec2 p, bool checkWalkable);
  // Where one can walk.
  static glm::vec3 GetNearestPosition(glm::vec3 targetPos);
  // And where there is room for a sphere. No layers at all stand for whatever is in the way.
  static glm::vec3 GetNearestPositionWithCheckSphere(glm::vec3 pos, float radius, int depth = 0,
                                                     LayerMask layerMask = 0);
  static std::optional<glm::vec3> GetNearestPositionWithCheckSphereRecursive(glm::vec3 pos, glm::vec3 dir,
                                                                             float radius, int depth = 0,
                                                                             LayerMask layerMask = 0);
  static bool IsPositionAvailable(glm::vec3 position, float radius, LayerMask layerMask = 0);
  // The free place on the way back from the end that is nearest to the end.
  static glm::vec3 GetAvailablePosition(glm::vec3 startPosition, glm::vec3 endPosition, float radius);
  static glm::vec3 GetRandomPositionWithinBounds(const Bounds& bounds);
  static glm::vec3 GetPositionWithCharacterPosition(GoCharacterBase& target,
                                                    E_CharacterPosition characterPosition);
  static glm::vec3 GetPositionWithCharacterPosition(glm::vec3 bottomPosition, glm::vec3 topPosition,
                                                    E_CharacterPosition characterPosition);

  static RayHit RayCastTo(glm::vec3 origin, glm::vec3 dest, LayerMask layers, float maxDist);
  static RayHit SphereCastTo(glm::vec3 origin, glm::vec3 dest, float radius, LayerMask layers, float maxDist);
  // Off the surface that lies ahead; without one nearby straight back, and false.
  static bool GetRayCastReflectVector(glm::vec3 pos, glm::vec3 direction, LayerMask layerMask,
                                      glm::vec3& result);

  // ── Effects and looks ──
  // Null for an unknown effect. With a time it goes by itself, but not before it has played; else its owner
  // returns it to BattleManager::EffectPool.
  static Task<Ptr<Object>> CreateEffectAsync(std::string effectName, glm::vec3 pos, float autoDespawnTime = 0,
                                             Ptr<Object> parent = nullptr);
  static Task<Ptr<Object>> CreateEffectWithDirectionAsync(std::string effectName, glm::vec3 pos,
                                                          glm::vec3 direction, float autoDespawnTime = 0);

  using Visuals = std::vector<Ptr<WorldVisual>>;
  // Puts on materials that are made for battle: "Battle", "Illusion".
  static Task<> SetBattleMaterialsAsync(Visuals visuals, std::string extension);
  // Lays a material over characters, and takes it off: frozen ones are covered with ice.
  static Task<> AddEffectMaterialsAsync(Visuals visuals, std::string name);
  static Task<> RemoveEffectMaterialsAsync(Visuals visuals, std::string name);

  static std::shared_ptr<MissileShooter> CreateMissileShooter(E_Team myTeam, Object* owner);

  // ── The screen ──
  Camera* WorldCamera() const { return _worldCamera.Get(); }
  Camera* UICamera() const { return _uiCamera.Get(); }
  glm::vec3 WorldToUIPosition(glm::vec3 pos) const;

 private:
  Ptr<Camera> _worldCamera, _uiCamera;
};

}  // namespace Korvane
