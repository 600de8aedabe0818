/*
 * Works out what status skills add to a hero's stats. StatusSkillManager reads a base and the
 * running sums of flat skills in _flat, and each Apply adds to the inherited bonus fields, so the
 * order of calls shapes the result. An update clears the bonuses and goes through the skills kept
 * by ApplySkill alone, so whatever came in through Apply has to be applied again after it.
 * SharedStatusSkills sorts a common set once, for Apply to add to many heroes.
 */
#include "data/skills/status_skill_manager.h"

#include "data/characters/data_character_hero.h"

namespace Korvane {
namespace {

// The attack and the criticals that count for all kinds of attacks come first: others take a share of the
// attack.
bool IsAppliedFirst(const Shared<DataStatusSkill>& skill) {
  return skill->SkillType == E_StatusSkillType::AttackStatus ||
         skill->SkillType == E_StatusSkillType::CriticalStatus ||
         skill->SkillType == E_StatusSkillType::CriticalDamageStatus;
}

// The stats that skills raise by a flat amount, or by a share of the base with the flat amounts before. So is the
// move speed, but it has a second value too.
struct RaisedStat {
  E_StatusSkillType Type;
  int StatusBonuses::* Bonus;
  int Stats::* Stat;
};
// AttackSpeed raises two stats and so stands here twice. Apart from MoveSpeed, the types must be
// those that Apply hands to its `raise`, or shared skills would add other amounts than single
// ones.
constexpr RaisedStat RaisedStats[] = {
    {E_StatusSkillType::AttackStatus, &StatusBonuses::AtkStatus, &Stats::Atk},
    {E_StatusSkillType::AttackSpeed, &StatusBonuses::ChargeAtkSpeed, &Stats::ChargeAtkSpeed},
    {E_StatusSkillType::AttackSpeed, &StatusBonuses::AtkSpeed, &Stats::AtkSpeed},
    {E_StatusSkillType::MaxHp, &StatusBonuses::Hp, &Stats::Hp},
    {E_StatusSkillType::Def, &StatusBonuses::Def, &Stats::Def},
};

bool TakesShareOfAttack(const Shared<DataStatusSkill>& skill) {
  using enum E_StatusSkillType;
  // The types whose case in Apply reads AtkStatus. Another one that does so belongs here too, or
  // it would also count attack skills that come after it.
  static constexpr auto types = {AttackNormal, AttackTag, AttackCharge, AttackRelicCount, HpUpByAttack};
  return std::ranges::find(types, skill->SkillType) != types.end();
}

const ChargeStep& StepAt(const std::vector<ChargeStep>& steps, int index) {
  static const ChargeStep none;
  // Empty is checked first, as clamp needs a range that isn't reversed. With 3 steps, -1 gives the
  // first and 5 the last.
  return steps.empty() ? none
                       : steps[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(steps.size()) - 1))];
}

}  // namespace

std::vector<ChargeStep> ChargeStepsOf(const DataEquipWeapon* weapon) {
  std::vector<ChargeStep> steps;
  if (!weapon) return steps;
  for (auto& step : weapon->ChargeSteps())
    steps.push_back(
        {step->ChargeTime, step->ChargeMoveTime, step->ChargeMovePower, step->ChargeMoveEnemyStopDistance});
  return steps;
}

Stats StatusBonuses::ForStats() const {
  // What counts for one kind of attack only, the healing rate and the tag cooltime stay out. C++
  // wants these initializers in the order in which Stats declares its fields.
  return {.Hp = Hp,
          .Atk = AtkStatus,
          .Def = Def,
          .AtkSpeed = AtkSpeed,
          .ChargeAtkSpeed = ChargeAtkSpeed,
          .Critical = CriticalStatus,
          .CriticalDamage = CriticalDamageStatus,
          .MoveSpeed = MoveSpeed,
          .EvasionMissile = EvasionMissile,
          .EvasionMelee = EvasionMelee,
          .Hit = Hit,
          .BossDamageRate = BossDamageRate,
          .ElementDamageRate = ElementDamageRate,
          .ElementDamageReduce = ElementDamageReduce,
          .CriticalDamageReduce = CriticalDamageReduce};
}

// ── Shared skills ──

SharedStatusSkills::SharedStatusSkills(std::vector<Shared<DataStatusSkill>> skills)
    : _skills(std::move(skills)) {
  // Raises are applied ahead of the rest. That changes nothing for stats which no other skill
  // reads, but a share of the attack depends on the attack skills before it, so these then stay in
  // the list, in their order.
  bool isAttackShared = std::ranges::any_of(_skills, &TakesShareOfAttack);
  for (auto& skill : _skills) {
    bool isRaise =
        std::ranges::find(RaisedStats, skill->SkillType, &RaisedStat::Type) != std::end(RaisedStats);
    if (isRaise && !(isAttackShared && skill->SkillType == E_StatusSkillType::AttackStatus))
      _raises[skill->SkillType].Add(*skill);
    else
      _others.push_back(skill.get());
  }
}

void SharedStatusSkills::Raise::Add(const DataStatusSkill& skill) {
  // Repeats of one share with no flat skill in between are counted, not stored again: flat 10, A,
  // A, flat 5, A leaves _flat at 15 and the shares (A, 10, 2) and (A, 15, 1).
  if (skill.IsFlat())
    _flat += skill.SkillValue();
  else if (!_shares.empty() && _shares.back().Skill == &skill && _shares.back().FlatBefore == _flat)
    ++_shares.back().Times;
  else
    _shares.push_back({&skill, _flat, 1});
}

int SharedStatusSkills::Raise::AmountFor(int base) const {
  // A cached amount stays right because Add runs only in the constructor.
  auto [known, isNew] = _amounts.try_emplace(base, _flat);
  if (isNew) {
    // Each share is rounded by itself, so rates can't be summed: 50 per mille of 1010 twice is 2 *
    // 51 = 102, not 101.
    for (auto& share : _shares)
      known->second += share.Times * share.Skill->GetSkillValue(base + share.FlatBefore);
  }
  return known->second;
}

void StatusSkillManager::Apply(const SharedStatusSkills& skills) {
  for (auto& [type, raise] : skills._raises) {
    for (auto& raised : RaisedStats) {
      if (raised.Type != type) continue;
      // The shares already count the flat skills of their own set through FlatBefore, so _flat
      // takes these in only afterwards; before, they would count twice.
      this->*raised.Bonus += raise.AmountFor(_base.*raised.Stat + _flat.*raised.Stat);
      _flat.*raised.Stat += raise.Flat();
    }
  }
  for (auto* skill : skills._others) Apply(*skill);
}

// ── One hero's ──

StatusSkillManager::StatusSkillManager(const Stats& base, float tagCooltime,
                                       std::vector<ChargeStep> chargeSteps)
    : _base(base),
      _tagCooltime(tagCooltime),
      _chargeSteps(std::move(chargeSteps)),
      _chargeBonuses(_chargeSteps.size()) {}

void StatusSkillManager::Update(const DataCharacterHero& hero) {
  int chargeAtkSpeed = _base.ChargeAtkSpeed;  // not the hero's
  _base = hero.AllStats();
  _base.ChargeAtkSpeed = chargeAtkSpeed;
  _tagCooltime = hero.TagCoolTime();
  _chargeSteps = ChargeStepsOf(hero.DataEquipWeapon.get());
  ApplyAll();
}

int StatusSkillManager::ApplySkill(Shared<DataStatusSkill> status) {
  // Applied in the order of arrival, which ApplyAll may change. On a base attack of 1000, an
  // AttackNormal of 100 per mille adds 100 now; with a flat AttackStatus of 200 after it, the next
  // update makes that 120.
  int amount = Apply(*status);
  _statusSkills.push_back(std::move(status));
  return amount;
}

void StatusSkillManager::RemoveSkill(const Shared<DataStatusSkill>& status) {
  auto at = std::ranges::find(_statusSkills, status);
  if (at != _statusSkills.end()) _statusSkills.erase(at);
  // All is worked out anew, since shares of other skills may rest on the removed one and its
  // amount can't just be taken off.
  ApplyAll();
}

void StatusSkillManager::ApplyAll() {
  static_cast<StatusBonuses&>(*this) = {};
  _flat = {};
  _flatChargeTime = 0;
  _chargeBonuses.assign(_chargeSteps.size(), {});
  for (bool first : {true, false}) {
    for (auto& skill : _statusSkills) {
      if (IsAppliedFirst(skill) == first) Apply(*skill);
    }
  }
}

int StatusSkillManager::Apply(const DataStatusSkill& skill) {
  int value = skill.SkillValue();
  auto add = [](int amount, auto&... bonuses) {
    ((bonuses += amount), ...);
    return amount;
  };
  // A share of the base with its flat sum, or an addition to both.
  auto raise = [&](int& bonus, int base, int& flatSum) {
    // On a base of 1000, a flat 200 and then twice 100 per mille add 200 + 120 + 120 = 440: shares
    // see the flat sum but not each other.
    int amount = skill.GetSkillValue(base + flatSum);
    if (skill.IsFlat()) flatSum += value;
    return add(amount, bonus);
  };
  auto forEachPicked = [&](int base) {
    // The second value is the cap: 10 for each of 5 picked skills is 50, and a cap of 30 makes it
    // 30. The count is read now, so later picks need an update.
    return std::min(PickedSkillCount() * skill.GetSkillValue(base), skill.GetSkillValue2(base));
  };
  auto addRate = [&](float& bonus, int times) {
    bonus += static_cast<float>(value * times) * 0.001f;
    return value;
  };

  using Type = E_StatusSkillType;
  switch (skill.SkillType) {
    case Type::AttackStatus:
      return raise(AtkStatus, _base.Atk, _flat.Atk);
    case Type::AttackNormal:
      return add(skill.GetSkillValue(_base.Atk + AtkStatus), AtkNormal);
    case Type::AttackTag:
      return add(skill.GetSkillValue(_base.Atk + AtkStatus), AtkTag);
    case Type::AttackCharge:
      return add(skill.GetSkillValue(_base.Atk + AtkStatus), AtkCharge);
    case Type::AttackRelicCount:
      return add(forEachPicked(_base.Atk + AtkStatus), AtkNormal, AtkCharge);
    case Type::AttackUpByHp:
      return add(skill.GetSkillValue(_base.Hp), AtkNormal, AtkTag, AtkCharge);
    case Type::AttackSpeed:
      raise(ChargeAtkSpeed, _base.ChargeAtkSpeed, _flat.ChargeAtkSpeed);
      return raise(AtkSpeed, _base.AtkSpeed, _flat.AtkSpeed);
    case Type::AttackSpeedRelicCount:
      add(forEachPicked(_base.ChargeAtkSpeed), ChargeAtkSpeed);
      return add(forEachPicked(_base.AtkSpeed), AtkSpeed);
    case Type::MoveSpeed: {
      // Counts from level 2 on: a flat second value of 5 in the row is 15 at level 3, and 2 * 15 =
      // 30 is added. It stays out of _flat, so later shares don't see it.
      int more = std::max(skill.Level - 1, 0) * skill.GetSkillValue2(_base.MoveSpeed + _flat.MoveSpeed);
      return raise(MoveSpeed, _base.MoveSpeed, _flat.MoveSpeed) + add(more, MoveSpeed);
    }
    case Type::MaxHp:
      return raise(Hp, _base.Hp, _flat.Hp);
    case Type::HpUpByAttack:
      return add(skill.GetSkillValue(_base.Atk + AtkStatus), Hp);
    case Type::RecoveryHpUp:
      return addRate(AddHpHealRate, 1);
    case Type::Def:
      return raise(Def, _base.Def, _flat.Def);
    case Type::Hit:
      return add(value, Hit);
    case Type::Evasion:
      return add(value, EvasionMissile, EvasionMelee);
    case Type::EvasionMissile:
      return add(value, EvasionMissile);
    case Type::EvasionMelee:
      return add(value, EvasionMelee);
    case Type::CriticalStatus:
      return add(value, CriticalStatus);
    case Type::CriticalNormal:
      return add(value, CriticalNormal);
    case Type::CriticalTag:
      return add(value, CriticalTag);
    case Type::CriticalCharge:
      return add(value, CriticalCharge);
    case Type::CriticalDamageStatus:
      return add(value, CriticalDamageStatus);
    case Type::CriticalDamageNormal:
      return add(value, CriticalDamageNormal);
    case Type::CriticalDamageTag:
      return add(value, CriticalDamageTag);
    case Type::CriticalDamageCharge:
      return add(value, CriticalDamageCharge);
    case Type::CriticalDamageReduce:
      return add(value, CriticalDamageReduce);
    case Type::ElementDamageReduce:
      return add(value, ElementDamageReduce);
    // The level counts twice for these two.
    case Type::ElementDamageRate:
      // 10 in the row at level 3 is a value of 30, and times 3 makes 90 thousandths, so 0.09 is
      // added while 30 is returned.
      return addRate(ElementDamageRate, skill.Level);
    case Type::BossDamageRate:
      return addRate(BossDamageRate, skill.Level);
    case Type::TagCooltimeReduce:
      // Each skill takes its share of the whole cooltime, not of what earlier ones left.
      TagCooltime += skill.GetSkillValueFloat(_tagCooltime);
      return value;
    case Type::ChargeTimeReduce:
      return ApplyChargeTime(skill);
    case Type::ChargeMoveTime:
      return ApplyChargeMove(skill, &ChargeStep::MoveTime);
    case Type::ChargeMovePower:
      return ApplyChargeMove(skill, &ChargeStep::MovePower);
    case Type::ChargeMoveStopDistance:
      return ApplyChargeMove(skill, &ChargeStep::MoveStopDistance);
    case Type::ElementDamage:
      return value;  // adds nothing
  }
  return value;
}

int StatusSkillManager::ApplyChargeTime(const DataStatusSkill& skill) {
  int amount = skill.SkillValue();
  for (size_t i = 0; i < _chargeSteps.size(); ++i) {
    // The flat sum grows with every step.
    if (skill.IsFlat()) _flatChargeTime += ConvertIntToRate(skill.SkillValue());
    float reduction = skill.GetSkillValueFloat(_chargeSteps[i].Time + _flatChargeTime);
    _chargeBonuses[i].Time += reduction;
    amount = ConvertRateToInt(reduction);
  }
  return amount;
}

int StatusSkillManager::ApplyChargeMove(const DataStatusSkill& skill, float ChargeStep::* value) {
  int amount = skill.SkillValue();
  for (size_t i = 0; i < _chargeSteps.size(); ++i) {
    // A step without such a value gets none, not even from a flat skill.
    if (_chargeSteps[i].*value <= 0) continue;
    float bonus = skill.GetSkillValueFloat(_chargeSteps[i].*value);
    _chargeBonuses[i].*value += bonus;
    amount = ConvertRateToInt(bonus);
  }
  return amount;
}

float StatusSkillManager::ChargeTime(int chargeCount) const {
  return StepAt(_chargeSteps, chargeCount).Time - ChargeTimeReduce(chargeCount);
}

float StatusSkillManager::ChargeTimeReduce(int chargeCount) const {
  return StepAt(_chargeBonuses, chargeCount).Time;
}

const ChargeStep& StatusSkillManager::MoveBonus(int chargeCount) const {
  // 1 is the first step; 0 ends up there too, through the clamp in StepAt.
  return StepAt(_chargeBonuses, chargeCount - 1);
}

}  // namespace Korvane
