#pragma once

#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_enums.h"
#include "data/skills/data_hero_skill.h"
#include "engine/core/lifetime.h"
#include "engine/core/loop.h"
#include "engine/object/object.h"

namespace Korvane {

class BattleManager;
class DataCharacterHero;
class DataStatusSkill;
class DataTimeEffect;
class GoCharacterBase;
class GoCharacterEnemy;
class GoCharacterHero;
class PlayerManager;

// Who acts for a skill.
ENUM(SkillExecutor, ControlHero, Partner);

// What one skill does for its hero, from the moment it is applied until it is released. This one gives the
// status skills and the penalty that any skill may have, which is all that many skills need: whoever cares
// for them looks for them among the hero's skills.
class HeroSkillApplyHandler : public std::enable_shared_from_this<HeroSkillApplyHandler> {
 public:
  // Null for a skill of no effect.
  static Shared<HeroSkillApplyHandler> Generate(Shared<DataHeroSkill> skill);
  HeroSkillApplyHandler();
  virtual ~HeroSkillApplyHandler();

  Shared<DataHeroSkill> Data;

  // For the first time means: the player has just got the skill, or a room begins with a guard skill.
  virtual void Apply(GoCharacterHero& hero, bool isFirstApply);
  // Also ends whatever it listens to.
  virtual void Release();
  // The hero's skills or the player's relics have changed.
  virtual void Recount() {}
  // When a room has applied all of them: there each hits as hard whichever came first. One that comes later keeps
  // the attack of that moment, and leaves that of the others alone, as a passing boost would stay in it.
  virtual void MeasureAttack();
  // Its status skills count as of that level.
  void SetStatusLevel(int level);
  // What it has cost or given the run stays for as long as the player has the relic.
  virtual void TakeBack() const;

  // Whether it bears another one of the same skill, or of the same type, beside it. Else the greater one
  // stays.
  bool IsOverlapSameId() const;
  bool IsOverlapSameType() const;
  virtual int CompareValue() const { return Data->Level; }
  bool IsGuardSkill() const { return Data->SkillType == E_HeroSkillType::Guardian_2; }

  // The fight has begun, and the skill has not yet acted as often as it may.
  bool CanActive() const;
  void AddActiveCount() { ++_currentActiveCount; }
  // The skill that this one brings along; null for none.
  Shared<DataHeroSkill> ExtraHeroSkill() const;
  std::string GetSkillIdWithLevel(E_ElementType elementType) const;

 protected:
  const HeroSkillMaster& Row() const { return *Data->Master; }
  // ‰ as a share, or milliseconds as seconds.
  static float Rate(int thousandths) { return static_cast<float>(thousandths) * 0.001f; }
  // Of a group, at this skill's level.
  std::vector<Shared<DataStatusSkill>> StatusSkills(const NullableString& group);
  // They are taken back at the release.
  void GiveStatusSkills(const NullableString& group, bool isFirstApply);
  // The run's main hero, whoever is in play.
  bool IsMainHero() const;
  bool IsControlHero() const;
  // Ready to be tagged in. It rests while the hero in play lies fallen, as the enemies do, and after a time-out.
  bool IsWaiting() const;
  GoCharacterHero* Partner() const;
  // That of its hero, which ends with the room.
  const Lifetime& Life() const { return _hero.Life(); }
  bool CheckWeaponLimit(const GoCharacterHero& hero) const;
  // The party has them until they are spent, so a relic gives them only as it is taken.
  void AddCharges(int DataCharacterHero::* charges, int count) const;
  static BattleManager& Battle();
  static Korvane::PlayerManager& Players();

  // Until it is released.
  template <class S, class F>
  Subscription Listen(const S& stream, F action) {
    auto subscription = stream.Subscribe(std::move(action));
    _subscriptions.Add(subscription);
    return TieToRoom(subscription);
  }
  // Until the room ends, released or not.
  template <class S, class F>
  Subscription ListenForRoom(const S& stream, F action) {
    KeepForRoom();
    return TieToRoom(stream.Subscribe(std::move(action)));
  }
  void StopListening() { _subscriptions.Clear(); }
  // Not at the room's end, after which nothing is left to undo.
  void UndoAtRelease(std::function<void()> undo) { _undos.push_back(std::move(undo)); }
  // The whole text as a number; nothing, after that message, for any other.
  static std::optional<int> ReadId(std::string_view text, std::string_view message);

  // True with a chance of so many thousandths.
  static bool Roll(int perMille);
  // A roll in which a chance of 0 always succeeds.
  static bool RollOrAlways(int perMille) { return perMille == 0 || Roll(perMille); }
  // Whether at least so many seconds have passed since the skill last passed; if so, the wait begins anew.
  bool PassCooltime(float seconds);
  // A cooltime that passes only after more than so many seconds.
  bool PassStrictCooltime(float seconds);

  // The timed effect of that key; null, with `message` in the log, for an unknown key. With `takesAttack` its
  // damage goes by the hero's attack of this moment.
  Shared<DataTimeEffect> MakeTimeEffect(const std::string& key, int level, bool takesAttack = true,
                                        std::string_view message = "Time effect not found : ") const;
  // What hits for the skill does it by these, with the attack of the moment or that of MeasureAttack.
  std::shared_ptr<DamageParameter> MeasuredDamage(E_HeroAttackType type, float rate = 1);
  std::shared_ptr<DamageParameter> RelicDamage(E_HeroAttackType type, float rate = 1);
  static std::shared_ptr<DamageParameter> Marked(std::shared_ptr<DamageParameter> damage);
  std::shared_ptr<MissileShooter> MakeShooter() const;
  // Towards the target from there. Without a direction, straight at it.
  static void Shoot(MissileShooter& shooter, const Shared<DataMissileScript>& script,
                    const std::shared_ptr<DamageParameter>& damage, glm::vec3 from, Object* target,
                    std::optional<glm::vec3> direction = std::nullopt);
  // By whole units; of equally near ones the first. Null without enemies.
  static GoCharacterEnemy* NearestEnemy(glm::vec3 position,
                                        const std::function<bool(GoCharacterEnemy&)>& accept = {});
  // Shows the skill's effect on a character. With an upright one it is seen only while the hero is in play.
  Task<> AttachEffectAsync(LifePtr<GoCharacterBase> character, bool ignoreRotation);

  LifePtr<GoCharacterHero> _hero;  // null before it is applied, and after the room
  Ptr<Object> _attachEffect;

 private:
  void KeepForRoom();
  Subscription TieToRoom(const Subscription& subscription) const;
  void ShowAttachEffect(GoCharacterBase& character, bool ignoreRotation);

  std::vector<std::function<void()>> _undos;
  std::vector<std::pair<std::weak_ptr<DamageParameter>, E_HeroAttackType>> _measuredDamages;
  std::vector<Shared<DataStatusSkill>> _additionalStatusSkills, _ownStatusSkills;
  int _currentActiveCount = 0;
  double _stampTime = 0;  // of the last success
  Subscriptions _subscriptions;
  Subscription _uprightEffect;
  Subscription _keep;
};

}  // namespace Korvane
