#pragma once

#include "battle/battle_enums.h"
#include "engine/object/object.h"

namespace Korvane {

class DamageParameter;
class DataMissile;
class DataMissileScript;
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
  // Where and how a script is fired. Whatever is null is left out.
  struct Shot {
    glm::vec3 ShootPos{0};
    glm::vec3 Direction{0, 0, 1};
    std::shared_ptr<DataMissileScript> MissileScript;
    std::shared_ptr<Korvane::DamageParameter> DamageParameter;
    int InheritCount = 0;  // how often missiles of missiles have made missiles
    std::optional<glm::vec3> TargetPos;
    Ptr<Object> Target, ShootBone, ShootPoint;
  };
  struct OneShot {
    glm::vec3 ShootPos{0};
    glm::vec3 Direction{0, 0, 1};
    std::shared_ptr<DataMissile> Data;
    std::shared_ptr<Korvane::DamageParameter> DamageParameter;
    int InheritCount = 0;
    Ptr<Object> Target, ShootPoint;
    glm::vec3 ShootPointOffset{0};
  };

  // Stops when the parent is destroyed; it may be null.
  static std::shared_ptr<MissileShooter> Create(std::shared_ptr<MissileManager> manager, E_Team myTeam,
                                                Object* parent);
  ~MissileShooter();

  Subject<Ptr<GoMissileBase>> OnCreate;
  Subject<Contact> OnHitCharacter, OnEnterCharacter, OnLeaveCharacter;
  Subject<std::pair<Ptr<GoMissileBase>, Ptr<GoMissileBase>>> OnRemoveMissileEvent;  // who removed whom

  // Ends when all entries of the script have begun.
  Task<> ShootAsync(Shot shot);
  Task<Ptr<GoMissileBase>> ShootOneAsync(OneShot shot);
  Task<Ptr<GoMissileBase>> ShootOneAsyncWithDelay(int millisecondDelay, OneShot shot);
  void Stop();

  void SetTeam(E_Team team) { _myTeam = team; }
  void SetParentCharacter(GoCharacterBase* character);
  GoCharacterBase* GetParentCharter() const { return _parentCharacter.Get(); }
  void ClearParentCharacter() { _parentCharacter = nullptr; }
  void SetShootSeVolume(float volume) { _shootSeVolume = volume; }
  float GetShootSeVolume() const { return _shootSeVolume; }
  bool UseLookDirectionAdjustment = false;

 private:
  MissileShooter(std::shared_ptr<MissileManager> manager, E_Team myTeam, Object* parent);

  std::shared_ptr<MissileManager> _manager;
  E_Team _myTeam;
  Ptr<Object> _parent;
  Ptr<GoCharacterBase> _parentCharacter;
  float _shootSeVolume = 1;
};

}  // namespace Korvane
