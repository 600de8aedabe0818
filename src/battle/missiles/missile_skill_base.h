#pragma once

#include "battle/missiles/go_missile_base.h"

namespace Korvane {

// A rule that rides on one flight of a missile: it hears what happens to it and does something about it. This
// base shows its effect and puts its time effect on those who are hit.
class MissileSkillBase : public std::enable_shared_from_this<MissileSkillBase> {
 public:
  virtual ~MissileSkillBase();

  virtual void Initialize(GoMissileBase& missile, Shared<DataMissileSkill> data);
  // Hears nothing more.
  virtual void Release() { disposables.Clear(); }

  int Level() const { return _data->Level; }
  const Shared<DataMissileSkill>& Data() const { return _data; }

 protected:
  using Contact = GoMissileBase::Contact;
  // As it was when it happened.
  struct Hit : Contact {
    glm::vec3 MissilePosition{0}, MissileForward{0, 0, 1};
  };

  virtual void OnShootEvent(GoMissileBase& missile);
  virtual void OnDestroyEvent(GoMissileBase& missile) {}
  virtual void OnCollisionObstacleEvent(engine::Collider& collider) {}
  // A frame later, even if the missile is gone by then.
  virtual void OnAttackEvent(const Hit& hit);
  void OnTeamContactEvent(const Hit& hit);  // only of those that enchant their own side

  // Missiles that other missiles bring inherit the skill only so many generations deep.
  bool IsSkillable() const { return _data->LimitInheritCount >= _inheritCount; }
  // Whether the skill may add missiles: it must be inherited, and the missile's row must allow children.
  bool CanAddMissiles() const { return IsSkillable() && _missile->Master().IgnoreChildSpawn != 1; }
  const MissilePropertyMaster& Master() const { return *_data->Master; }
  void ApplyTimeEffect(GoCharacterBase* character);
  // The missile's attack, weakened by all skills that multiply it.
  std::shared_ptr<DamageParameter> GetModifiedDamageParameter() const;
  // Its later missiles have this skill as deep as its row says.
  void HandDownInheritLimit() const;

  Ptr<GoMissileBase> _missile;
  Shared<DataMissileSkill> _data;
  // Of this flight, for what comes after it.
  std::shared_ptr<DamageParameter> _damageParameter;
  std::shared_ptr<ConditionPropertyUps> _conditionProperties;
  int _inheritCount = 0;
  Subscriptions disposables;

 private:
  using Handler = void (MissileSkillBase::*)(const Hit& hit);
  Task<> AnswerLater(Contact contact, Handler handler);
};

struct MissileSkillFactory {
  // Initialised; null for types that do nothing here.
  static Shared<MissileSkillBase> Get(GoMissileBase& missile, Shared<DataMissileSkill> missileSkill);
};

}  // namespace Korvane
