#pragma once

#include <map>

#include "battle/room/battle_enums.h"
#include "data/skills/data_missile_script.h"
#include "engine/core/lifetime.h"
#include "engine/object/object.h"

namespace Korvane {

class DamageParameter;
class GoCharacterBase;
class GoMissileBase;
class MissileManager;

// Fires the missiles of scripts for one owner.
class MissileShooter : public std::enable_shared_from_this<MissileShooter> {
 public:
  struct Contact {
    Ptr<GoCharacterBase> Character;
    Ptr<GoMissileBase> Missile;
  };
  // Where and how a script is fired. It needs the script and the damage; whatever else is null is left out.
  struct Shot {
    glm::vec3 ShootPos{0};
    glm::vec3 Direction{0, 0, 1};
    Shared<DataMissileScript> MissileScript;
    std::shared_ptr<Korvane::DamageParameter> DamageParameter;
    int InheritCount = 0;  // how often missiles of missiles have made missiles
    std::optional<glm::vec3> TargetPos;
    Ptr<Object> Target, ShootBone, ShootPoint;
    std::optional<E_Team> Team;  // its shooter's unless it says another
  };
  struct OneShot {
    glm::vec3 ShootPos{0};
    glm::vec3 Direction{0, 0, 1};
    Shared<DataMissile> Data;
    std::shared_ptr<Korvane::DamageParameter> DamageParameter;
    int InheritCount = 0;
    Ptr<Object> Target, ShootPoint;
    glm::vec3 ShootPointOffset{0};
    std::optional<E_Team> Team;
  };

  // Stops when the parent is destroyed; it may be null.
  static std::shared_ptr<MissileShooter> Create(std::shared_ptr<MissileManager> manager, E_Team myTeam,
                                                Object* parent);

  // Of scripts; single missiles tell nothing here.
  Subject<Ptr<GoMissileBase>> OnCreate;                                             // about to fly
  Subject<Contact> OnHitCharacter, OnEnterCharacter, OnLeaveCharacter;              // enter: of its own side
  Subject<std::pair<Ptr<GoMissileBase>, Ptr<GoMissileBase>>> OnRemoveMissileEvent;  // who removed whom

  // Ends when all entries of the script have begun.
  Task<> ShootAsync(Shot shot);
  // One missile, whatever script it is from. Null where there is none.
  Task<Ptr<GoMissileBase>> ShootOneAsync(OneShot shot);
  Task<Ptr<GoMissileBase>> ShootOneAsyncWithDelay(int millisecondDelay, OneShot shot);
  // Calls off what is still to come.
  void Stop();

  void SetTeam(E_Team team) { _myTeam = team; }
  // Its death ends the shots, and those missiles that depend on it.
  void SetParentCharacter(GoCharacterBase* character);
  GoCharacterBase* GetParentCharter() const { return _parentCharacter.Get(); }
  Object* Parent() const { return _parent.Get(); }
  void ClearParentCharacter() { _parentCharacter = nullptr; }
  void SetShootSeVolume(float volume) { _shootSeVolume = volume; }
  float GetShootSeVolume() const { return _shootSeVolume; }
  // Everything goes where the character looks.
  bool UseLookDirectionAdjustment = false;

 private:
  struct Run;
  MissileShooter(std::shared_ptr<MissileManager> manager, E_Team myTeam, Object* parent);

  Task<> RunEntry(std::shared_ptr<Run> run);
  bool IsInRange(const Run& run) const;
  bool IsCoolingDown(int rowId) const;
  Task<> ShootVolley(std::shared_ptr<Run> run);
  void TurnForVolley(Run& run) const;
  glm::vec3 PositionFor(const Run& run) const;
  void AimForMissile(Run& run, glm::vec3 position) const;
  void FollowCharacterDirection(Run& run) const;
  Task<bool> ShootMissile(std::shared_ptr<Run> run, int index, glm::vec3 position, glm::vec3 direction);
  Task<> ShowCameraEffect(Ptr<GoMissileBase> missile, std::string name, bool endsWithMissile);
  void LinkToDeath(GoMissileBase& missile);

  std::shared_ptr<MissileManager> _manager;
  E_Team _myTeam;
  Ptr<Object> _parent;
  Ptr<GoCharacterBase> _parentCharacter;
  bool _isStopped = false;  // until the next script
  float _shootSeVolume = 1;
  std::vector<Ptr<GoMissileBase>> _linkDestroyMissiles;
  std::map<int, double> _missileCooltimes;  // when each row may be shot again
  Lifetime _room;
  Subscriptions _watching;  // its owner
};

}  // namespace Korvane
