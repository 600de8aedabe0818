#pragma once

#include "data/characters/stats.h"
#include "data/skills/data_status_skill.h"
#include "framework/hook.h"

namespace Korvane {

class DataCharacterHero;
class DataEquipWeapon;

// How many skills the player has picked in the running battle; the battle sets it.
inline Hook<int()> PickedSkillCount{"PickedSkillCount", [] { return 0; }};

// One step of a charge attack.
struct ChargeStep {
  float Time = 0;
  float MoveTime = 0;
  float MovePower = 0;
  float MoveStopDistance = 0;  // to enemies
};
std::vector<ChargeStep> ChargeStepsOf(const DataEquipWeapon* weapon);

// What status skills add to a hero. "Status" counts for all kinds of attacks.
struct StatusBonuses {
  int AtkStatus = 0, AtkNormal = 0, AtkTag = 0, AtkCharge = 0;
  int AtkSpeed = 0, ChargeAtkSpeed = 0;
  int CriticalStatus = 0, CriticalNormal = 0, CriticalTag = 0, CriticalCharge = 0;
  int CriticalDamageStatus = 0, CriticalDamageNormal = 0, CriticalDamageTag = 0, CriticalDamageCharge = 0;
  int MoveSpeed = 0, Hp = 0, Def = 0, EvasionMissile = 0, EvasionMelee = 0, Hit = 0;
  float BossDamageRate = 0;
  int ElementDamageReduce = 0, CriticalDamageReduce = 0;
  float AddHpHealRate = 0;
  float ElementDamageRate = 0;
  float TagCooltime = 0;  // a reduction in seconds

  // The bonuses that raise a hero's stats.
  Stats ForStats() const;
};

// Status skills that many heroes have in common: hundreds in a large account. They give each hero what they would
// one after the other, to the last digit, but aren't gone through for each of them.
class SharedStatusSkills {
 public:
  explicit SharedStatusSkills(std::vector<Shared<DataStatusSkill>> skills);
  const std::vector<Shared<DataStatusSkill>>& All() const { return _skills; }

 private:
  friend class StatusSkillManager;
  // All that raise one stat.
  class Raise {
   public:
    void Add(const DataStatusSkill& skill);
    int Flat() const { return _flat; }
    int AmountFor(int base) const;

   private:
    // Skills that add a share of the base and of the flat skills before them.
    struct Share {
      const DataStatusSkill* Skill;
      int FlatBefore;
      int Times;
    };
    int _flat = 0;
    std::vector<Share> _shares;
    mutable std::unordered_map<int, int> _amounts;  // by base: many heroes have the same
  };

  std::vector<Shared<DataStatusSkill>> _skills;
  std::map<E_StatusSkillType, Raise> _raises;
  std::vector<const DataStatusSkill*> _others;
};

// Applies status skills to a hero's stats and holds what they add, never the totals. The order counts: a
// skill that adds a share does so on what the flat ones before it have made of the base.
class StatusSkillManager : public StatusBonuses {
 public:
  StatusSkillManager(const Stats& base, float tagCooltime, std::vector<ChargeStep> chargeSteps);
  explicit StatusSkillManager(const DataCharacterHero& hero) { Update(hero); }

  // With the same base and no skills.
  StatusSkillManager Blank() const { return {_base, _tagCooltime, _chargeSteps}; }

  // Takes the hero's stats as they are now for the base, and applies all skills anew.
  void Update(const DataCharacterHero& hero);

  // Applies all skills anew.
  void Update() { ApplyAll(); }

  // Both return how much it added: for charge steps the thousandths of the last one, for other fractions the
  // skill's value. The second keeps it for the updates.
  int Apply(const DataStatusSkill& skill);
  int ApplySkill(Shared<DataStatusSkill> status);
  void Apply(const SharedStatusSkills& skills);
  // Only this very object.
  void RemoveSkill(const Shared<DataStatusSkill>& status);

  // Steps count from 0 here; a step beyond the last counts as the last.
  float ChargeTime(int chargeCount) const;
  float ChargeTimeReduce(int chargeCount) const;
  // What skills add to a step's move; steps count from 1 here.
  float ChargeMoveTime(int chargeCount) const { return MoveBonus(chargeCount).MoveTime; }
  float ChargeMovePower(int chargeCount) const { return MoveBonus(chargeCount).MovePower; }
  float ChargeMoveStopDistance(int chargeCount) const { return MoveBonus(chargeCount).MoveStopDistance; }
  // All steps of them; `Time` is a reduction.
  const std::vector<ChargeStep>& ChargeBonuses() const { return _chargeBonuses; }

 private:
  void ApplyAll();
  int ApplyChargeTime(const DataStatusSkill& skill);
  int ApplyChargeMove(const DataStatusSkill& skill, float ChargeStep::* value);
  const ChargeStep& MoveBonus(int chargeCount) const;

  Stats _base;
  float _tagCooltime = 0;
  std::vector<ChargeStep> _chargeSteps;
  std::vector<ChargeStep> _chargeBonuses;  // as many
  Stats _flat;  // the sums of the flat skills so far, which the others take their share of too
  float _flatChargeTime = 0;
  std::vector<Shared<DataStatusSkill>> _statusSkills;
};

}  // namespace Korvane
