#pragma once

#include "battle/missiles/missile_shooter.h"
#include "data/skills/data_missile_script.h"
#include "engine/core/lifetime.h"
#include "engine/core/loop.h"
#include "engine/object/object.h"

namespace Korvane {

class BattleFieldObject;
class GoCharacterHero;
struct DataHeroTagSkill;

// Plays the skill with which a hero comes into play. This one turns to the target, plays the hero's tag
// animation and shoots the skill's missile when the animation says so; most kinds do that and something more.
class TagSkillPlayerBase : public std::enable_shared_from_this<TagSkillPlayerBase> {
 public:
  // Null for an unknown kind.
  static Task<std::shared_ptr<TagSkillPlayerBase>> GenerateAsync(Ptr<GoCharacterHero> hero);
  TagSkillPlayerBase();
  virtual ~TagSkillPlayerBase();

  // Afterwards the player has control, unless the kind gives it back later.
  Task<> PlayAsync();
  bool IsPlaying() const { return _isPlaying; }

  std::vector<DataMissileScript::DataEntity> GetMissileScriptEntities() const;
  // Of "Param1" to "Param5".
  void AddParamBonus(const std::string& paramName, int addValue);
  void RemoveParamBonus(const std::string& paramName, int addValue) { AddParamBonus(paramName, -addValue); }

 protected:
  virtual Task<> InitializeAsync();
  virtual void StartSetting();
  virtual Task<> ProcessAsync();
  virtual void EndSetting();
  // It goes on after its process, and calls EndSetting itself.
  virtual bool EndsLater() const { return false; }
  // The animation says: now, or has failed to say so in time. The bone may be null.
  virtual void OnAnimationTagEvent(glm::vec3 position, Object* bone);

  // From 1 to 5, with what hero skills add.
  int Param(int number) const { return _params[static_cast<size_t>(number) - 1]; }
  float Rate(int number) const { return static_cast<float>(Param(number)) * 0.001f; }
  // The first parameter of most kinds; 0 stands for all of it.
  float DamageRate() const { return Param(1) == 0 ? 1 : Rate(1); }
  // A share of the hero's present attack.
  int AttackShare(int number) const;
  const HeroTagSkillMaster& Master() const;

  // Neither fallen nor tagged out meanwhile.
  bool IsInPlay() const;
  // Or until the hero is no longer in play, whose animation tells nothing any more.
  Task<> WaitInPlay(Task<> task) const;
  GoCharacterHero* Partner() const;
  // That of the hero if it still stands, or a new one; null for none.
  BattleFieldObject* FindTarget() const;
  void LookAtTarget(BattleFieldObject* target = nullptr);
  Task<> PlayTagAnimation();
  // Turns to the target, plays it and waits for its end. Gives its milliseconds.
  Task<int> PlayTagMoveAsync();
  // Keeps the hero from moving while that animation lasts, by default its tag animation. Gives milliseconds.
  Task<int> BlockControlAsync(std::string animationName = {});
  Task<> PlayCustomAnimationAsync(std::string animationName);
  int AnimationMilliseconds(const std::string& animationName) const;

  // Nothing without the script.
  void ShootTagMissile(glm::vec3 position, Object* bone);
  static bool IsFrom(const DataMissileScript* script, const GoMissileBase& missile);
  // Hits of the tag missile, until the room ends.
  Stream<MissileShooter::Contact> OnTagMissileHit() const;
  // A hit of the tag skill that needs no missile.
  void Hit(GoCharacterBase& character, int attack);
  // False, with an error, for an effect that the tables don't know; true for none at all.
  bool ApplyTimeEffectToHero();
  // That of its hero, which ends with the room.
  const Lifetime& Life() const { return _hero.Life(); }
  // Whether the camera looks ahead to the target.
  void SetCameraLead(bool on) const;
  // It ends when the room does.
  const Subscription& Tie(const Subscription& subscription) const;

  LifePtr<GoCharacterHero> _hero;
  Shared<DataHeroTagSkill> _data;
  Shared<DataMissileScript> _missileScript;  // null where the skill has several
  MissileScripts _missileScripts;            // these
  bool _isAnimationEventComplete = false;
  int _missileIndex = 0;  // of the last event

 private:
  void WatchAnimation();

  bool _isPlaying = false;
  std::array<int, 5> _params{};
  ScopedSubscription _watchdog, _animationEvents;
};

}  // namespace Korvane
