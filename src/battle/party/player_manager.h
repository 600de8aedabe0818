#pragma once

#include "battle/rules/team_manager.h"
#include "data/run/invasion_skill_data.h"
#include "engine/core/stream.h"

namespace Korvane {

class BattleManager;
class DataCharacterHero;
class DataHeroSkill;
class GoCharacterHero;
class IHeroController;
class MissileManager;

// The player's side: the heroes, who of them is controlled, and the skills picked during the run.
class PlayerManager final : public ITeamManager, public std::enable_shared_from_this<PlayerManager> {
 public:
  using HeroSkills = std::vector<Shared<DataHeroSkill>>;

  PlayerManager(std::shared_ptr<MissileManager> missileManager, HeroSkills selectSkills,
                std::shared_ptr<IHeroController> controller);
  ~PlayerManager();

  Subject<> OnPlayerDie;
  Subject<> OnRevive;
  Subject<Ptr<GoCharacterBase>> OnGameOverTiming;  // a hero begins to die
  Subject<Shared<DataHeroSkill>> OnAddHeroSkill, OnRemoveHeroSkill;
  Subject<bool> OnTagSkillLock;
  Subject<> OnCharges;  // of the relics that raise a hero or tag the partner in
  Subject<> OnAutoTag;
  Subject<> OnChargeAnimationStart;

  const std::vector<Ptr<GoCharacterHero>>& Heroes() const { return _heroes; }
  const std::vector<Ptr<GoCharacterBase>>& Characters() const override { return _characters; }
  GoCharacterHero* ControlHero() const;
  GoCharacterHero* SubHero() const;  // the partner, or null
  // Whom a tag brings in, and whose gauge it waits for: the partner, or a hero who fights alone.
  GoCharacterHero* TagPartner() const { return SubHero() ? SubHero() : ControlHero(); }
  // The other hero; null for none.
  GoCharacterHero* PartnerOf(const GoCharacterHero* hero) const;
  GoCharacterBase* GetClosestCharacter(glm::vec3 position) const override;
  bool IsAllDie() const;
  bool IsAnyDie() const;
  std::vector<std::string> WeaponTypes() const;

  const HeroSkills& SelectSkills() const { return _selectSkills; }
  const std::vector<InvasionSkillData>& InvasionSkills() const { return _invasionSkills; }
  void AddHeroSkill(Shared<DataHeroSkill> skill, bool addToSkillPool);
  void AddExtraHeroSkill(Shared<DataHeroSkill> skill);
  void RemoveHeroSkill(Shared<DataHeroSkill> skill);
  void RemoveExtraHeroSkill(Shared<DataHeroSkill> skill);
  void AddInvasionSkill(InvasionSkillData skill);
  void RemoveInvasionSkill(const InvasionSkillData& skill);

  Task<Ptr<GoCharacterHero>> CreateHeroAsync(Shared<DataCharacterHero> data, glm::vec3 pos);
  Task<Ptr<GoCharacterHero>> SwapCharacterAsync();
  void Start(float attackDelay);
  void ControlOn(bool disableCharge);
  Task<> ReviveAsync(bool isSkillRevive, float reviveHpRate);

  bool IsReviveAvailable() const;
  bool IsAutoTagAvailable() const;
  void SetReviveCount(int count);
  void SetAutoTagCount(int count);
  void AddCharges(int DataCharacterHero::* charges, int count);
  void DecrementReviveCount();
  void DecrementAutoTagCount();

  void TagSkillLock();
  void TagSkillUnlock();
  bool IsTagLocked() const { return _tagLockCount > 0; }

  int ChargeAttackCount() const { return _chargeAttackCount; }
  int TagSkillCount() const { return _tagSkillCount; }
  int DamageCount = 0;
  bool DisableCharge = false;

  void CleanUpForSceneMove();
  void ClearAll();

 private:
  friend class BattleTest;

  void Watch(GoCharacterHero& hero);
  void SetCharges(int DataCharacterHero::* charges, int count);

  std::shared_ptr<MissileManager> _missileManager;
  std::shared_ptr<IHeroController> _controller;
  std::vector<Ptr<GoCharacterHero>> _heroes;
  std::vector<Ptr<GoCharacterBase>> _characters;  // the same
  mutable Ptr<GoCharacterHero> _currentHero;
  HeroSkills _selectSkills;
  std::vector<InvasionSkillData> _invasionSkills;
  int _tagLockCount = 0, _chargeAttackCount = 0, _tagSkillCount = 0;
  Subscriptions _disposables;  // end with the room
};

}  // namespace Korvane
