#pragma once

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "engine/draw/sprite_renderer.h"

namespace Korvane {

class GoCharacterBase;

// ── Footprints ──

class GimmickCreatorEventFootPrint final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorEventFootPrint, GimmickCreatorBase)
  SETTINGS((std::vector<glm::ivec3>, Positions))  // cells, besides its own
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Turns red once the player has stepped on it.
class GoGimmickEventFootPrintItem final : public GoGimmickBase {
  COMPONENT(GoGimmickEventFootPrintItem, GoGimmickBase)
  SETTINGS((Ptr<Korvane::CollisionEventHandler>, _eventHandler), (Ptr<SpriteRenderer>, _spriteRenderer))
 public:
  Subject<> OnTriggerEnter;  // for the first time
  void Activate() override;
  bool IsActiveByFootPrint = false;

 protected:
  void OnCreated() override;
};

// The doors stay shut until the player has stepped on all footprints.
class GoGimmickEventFootPrint final : public GoGimmickBase {
  COMPONENT(GoGimmickEventFootPrint, GoGimmickBase)
 public:
  Task<> InitializeAsync(std::vector<glm::vec3> positions);
  // Where the player has to step yet; null once he has been on all.
  Object* NextFootprint() const;

 private:
  void CheckComplete();

  std::vector<Ptr<GoGimmickEventFootPrintItem>> _cacheItems;
  bool _isComplete = false;
};

// ── Jump pads ──

class GimmickCreatorJump final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorJump, GimmickCreatorBase)
  SETTINGS((glm::ivec3, TargetPos, 0), (float, TimeMin, 1.0f), (float, TimeMax, 2.0f),
           (float, DistanceMin, 3.0f), (float, DistanceMax, 10.0f))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Throws everybody who walks onto it to a place.
class GoGimmickJump final : public GoGimmickBase {
  COMPONENT(GoGimmickJump, GoGimmickBase)
  SETTINGS((Ptr<SpriteRenderer>, _spriteRenderer))
 public:
  void Initialize(glm::vec3 targetPos, const GimmickCreatorJump& data);
  using GoGimmickBase::Initialize;

 private:
  // In seconds and units: so long from the least distance, so long from the greatest.
  struct Flight {
    float TimeMin = 1, TimeMax = 2, DistanceMin = 3, DistanceMax = 10;
  };
  Task<> Throw(Ptr<GoCharacterBase> character);

  glm::vec3 _targetPos{0};
  Flight _flight;
};

// ── Slow tiles ──

class GimmickCreatorSlowTile final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorSlowTile, GimmickCreatorBase)
  SETTINGS((float, Radius, 0.5f), (E_Team, ApplyTeam, E_Team::Player),
           (int, DownSpeedRate, 500))  // of stored rooms; the timed effect decides
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Slows those who stand on it.
class GoGimmickSlowTile final : public GoGimmickBase {
  COMPONENT(GoGimmickSlowTile, GoGimmickBase)
  SETTINGS((Ptr<SphereCollider>, _collider), (Ptr<Object>, _fxRoot))
 public:
  void Initialize(E_Team applyTeam, E_Direction4 direction, float radius);
  using GoGimmickBase::Initialize;

 protected:
  void OnFrame() override;

 private:
  float _sinceRenewal = 0;
};

// ── Teleports ──

class GimmickCreatorTeleport final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorTeleport, GimmickCreatorBase)
  SETTINGS((glm::ivec3, TargetPos, 0))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Takes the controlled hero to another place.
class GoGimmickTeleport final : public GoGimmickBase {
  COMPONENT(GoGimmickTeleport, GoGimmickBase)
  SETTINGS((Ptr<SpriteRenderer>, _spriteRenderer))
 public:
  void Initialize(glm::vec3 targetPos);
  using GoGimmickBase::Initialize;

 private:
  static Task<> TakeHero(glm::vec3 targetPos);
};

}  // namespace Korvane
