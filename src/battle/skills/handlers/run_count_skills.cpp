/*
 * Gives heroes bonuses that grow over a run, with rooms cleared without damage or with heals
 * picked up. Apply reads the count on the hero's own skill and turns it into a stat raise or a
 * time effect, while listeners change the count on the run's skill for the rooms to come. Only the
 * controlled hero's handler writes to the run's skill, so two heroes with one relic don't count an
 * event twice. Stat raises are undone at Release; the counts stay.
 */
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/field_drop_manager.h"
#include "core/sound/sound_manager.h"

namespace Korvane {
namespace {

// Counts something over the whole run, on the skill that the run keeps. The hero's own copy tells what had
// been counted when the room began. It gives no status skills and no penalty.
class RunCountSkill : public HeroSkillApplyHandler {
 protected:
  // Null for a skill that wasn't picked in the run.
  DataHeroSkill* RunSkill() const {
    for (auto& skill : Players().SelectSkills())
      if (skill->Master->HeroSkillId == Row().HeroSkillId) return skill.get();
    return nullptr;
  }
  int MaxCount() const { return Row().Param1; }
  // The undo keeps the amount itself, so Release takes off exactly what was given even if the base
  // stat has changed since. _hero must be set before.
  void RaiseUntilRelease(Stat stat, float amount) {
    Raise(*_hero->StatusHero, stat, amount);
    UndoAtRelease([this, stat, amount] { Raise(*_hero->StatusHero, stat, -amount); });
  }
};

// Rooms that were cleared without damage.
class HeroSkillApplyNoDamageCountBase : public RunCountSkill {
 public:
  void Apply(GoCharacterHero& hero, bool) override {
    _hero = &hero;
    Listen(Battle().OnNoDamageClear, [this] {
      auto* skill = IsControlHero() ? RunSkill() : nullptr;
      if (!skill) return;
      skill->IncreaseCustomCount(MaxCount());
      // The second count is the unbroken row of such rooms: a clear with damage sets it back,
      // while the first count stays.
      skill->IncreaseCustomCount2(MaxCount());
    });
    Listen(Battle().OnDamageClear, [this] {
      if (auto* skill = IsControlHero() ? RunSkill() : nullptr) skill->ResetCustomCount2();
    });
  }
};

class HeroSkillApplyNoDamageCountUp final : public HeroSkillApplyNoDamageCountBase {
 public:
  explicit HeroSkillApplyNoDamageCountUp(Stat stat) : _stat(stat) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyNoDamageCountBase::Apply(hero, isFirstApply);
    auto& status = *hero.StatusHero;
    auto value = static_cast<float>(Row().Param2);
    if (_stat == Stat::Attack) value = Rate(Row().Param2) * static_cast<float>(status.BaseAtk());
    if (_stat == Stat::AttackSpeed) value = Rate(Row().Param2) * static_cast<float>(status.BaseAtkSpeed());
    if (_stat == Stat::MaxHp) value = Rate(Row().Param2) * static_cast<float>(status.BaseMaxHp());
    // With an attack rate of 0.05, a base of 200 and a count of 3, the raise is 200 * 0.05 * 3 =
    // 30. Critical takes Param2 as it is, without a base. Rounding comes last, so fractions of
    // single steps aren't lost.
    RaiseUntilRelease(_stat, Rounded(value * static_cast<float>(Data->CustomCount)));
  }

 private:
  Stat _stat;
};

// Acts in rooms that follow one without damage.
class HeroSkillApplyNoDamageRoomEnterTimeEffect final : public HeroSkillApplyNoDamageCountBase {
 public:
  explicit HeroSkillApplyNoDamageRoomEnterTimeEffect(bool isForEnemies) : _isForEnemies(isForEnemies) {}
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyNoDamageCountBase::Apply(hero, isFirstApply);
    auto row = TimeEffectMaster::GetOrDefault(Row().SkillId);
    // The base listens by now, so counting goes on even where no effect follows. Enemies get the
    // effect from the controlled hero alone, or two handlers would give it twice.
    if (!row || Data->CustomCount2 <= 0 || (_isForEnemies && !IsControlHero())) return;
    auto effect = std::make_shared<DataTimeEffect>(row, Data->Level);
    Listen(Battle().OnGameStart.AsStream().First(), [this, effect] {
      if (_isForEnemies)
        ApplyToEnemies(effect).Forget();
      else if (_hero->IsActive())
        _hero->ApplyTimeEffect(effect);
    });
  }

 private:
  // Each as soon as it has begun to fight.
  Task<> ApplyToEnemies(Shared<DataTimeEffect> effect) {
    EnemyManager::Enemies enemies = Battle().EnemyManager->FieldEnemies();
    if (effect->Master->SkillId == "Stun2sForRelic" && !enemies.empty())
      SoundManager::Instance().PlaySe("SE_Relic_Groggy");
    for (auto& enemy : enemies) {
      // Death or removal ends the wait too, or an enemy that never starts would hold up those
      // after it. So the next line has to check again.
      co_await Life().Until([&] { return !enemy || enemy->IsDie() || enemy->IsStartAI; });
      if (enemy && !enemy->IsDie() && enemy->IsActive()) enemy->ApplyTimeEffect(effect);
    }
  }

  bool _isForEnemies;
};

// Things picked up that heal. Each one adds a step at once; the next room begins with those that count.
class HeroSkillApplyHealObtainCountUp final : public RunCountSkill {
 public:
  explicit HeroSkillApplyHealObtainCountUp(Stat stat) : _stat(stat) {}
  void Apply(GoCharacterHero& hero, bool) override {
    _hero = &hero;
    Listen(Battle().FieldDrop->OnGetHeal, [this] {
      auto* skill = RunSkill();
      if (!skill) return;
      if (IsControlHero()) skill->IncreaseCustomCount(MaxCount());
      // Both heroes' handlers add the step for their own hero, though just one counts it for the
      // run. A MaxCount of 0 means no limit.
      if (MaxCount() == 0 || _steps < MaxCount()) AddSteps(1);
    });
    AddSteps(Data->CustomCount);
  }

 private:
  // Raises by the difference between two rounded totals, so that all raises together make up
  // Gain(). With a base of 500 and a rate of 0.02, going from 3 steps to 4 raises 40 - 30 = 10.
  // More maximum hit points come with as much healing.
  void AddSteps(int count) {
    float before = Gain();
    _steps += count;
    float amount = Gain() - before;
    RaiseUntilRelease(_stat, amount);
    if (_stat == Stat::MaxHp) _hero->StatusHero->Heal(static_cast<int>(amount));
  }
  // Of all steps so far.
  float Gain() const {
    auto& status = *_hero->StatusHero;
    int base = _stat == Stat::MaxHp ? status.BaseMaxHp() : status.BaseAtkSpeed();
    return Rounded(Rate(Row().Param2) * static_cast<float>(base * _steps));
  }

  Stat _stat;
  int _steps = 0;
};

}  // namespace

HeroSkillKinds RunCountSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {NoDamageCountAttackUp, OtherSkills, Make<HeroSkillApplyNoDamageCountUp, Stat::Attack>},
      {NoDamageCountAttackSpeedUp, OtherSkills, Make<HeroSkillApplyNoDamageCountUp, Stat::AttackSpeed>},
      {NoDamageCountCriticalUp, OtherSkills, Make<HeroSkillApplyNoDamageCountUp, Stat::Critical>},
      {NoDamageCountMaxHpUp, OtherSkills, Make<HeroSkillApplyNoDamageCountUp, Stat::MaxHp>},
      {NoDamageRoomEnterTimeEffectEnemy, OtherSkills, Make<HeroSkillApplyNoDamageRoomEnterTimeEffect, true>},
      {NoDamageRoomEnterTimeEffectHero, OtherSkills, Make<HeroSkillApplyNoDamageRoomEnterTimeEffect, false>},
      {HealObtainCountAttackSpeedUp, OtherSkills, Make<HeroSkillApplyHealObtainCountUp, Stat::AttackSpeed>},
      {HealObtainCountMaxHpUp, OtherSkills, Make<HeroSkillApplyHealObtainCountUp, Stat::MaxHp>},
  };
  return kinds;
}

}  // namespace Korvane
