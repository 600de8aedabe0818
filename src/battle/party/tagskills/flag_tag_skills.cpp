/*
 * Plants a war flag at the target and lets heroes near it borrow the skills of a relic. The
 * animation event builds one WarFlag and starts two tasks that share it: one lets it fall, waits
 * and shrinks it away, the other takes its gifts back when the duration is over. Once the flag has
 * landed, its distance checker reports who comes and goes, and a list of the heroes inside
 * remembers what must be undone. Apart from the flag, the missile of the skill deals bonus damage
 * until the landing.
 */
#include "battle/characters/character_distance_under_checker.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/party/tagskills/tag_skill_family.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_prefab_cache.h"
#include "common/pools/simple_pool.h"
#include "common/sound/sound_extension.h"
#include "core/sound/sound_manager.h"
#include "data/skills/data_damage_reduce.h"
#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/physics/physics.h"

namespace Korvane {

namespace {

// A war flag on the target: heroes near it carry the skills of a relic.
class WarFlag : public std::enable_shared_from_this<WarFlag> {
 public:
  // An unknown id leaves both lists empty, so the flag still falls but gives nothing. An empty
  // SkillId skips the damage reductions alone, as the status skills are read before it.
  WarFlag(const std::string& heroSkillId, glm::vec3 position) : _position(position) {
    _skillMaster = HeroSkillMaster::GetOrDefault(heroSkillId);
    if (!_skillMaster) return;
    for (auto& row : StatusSkillMaster::Where<&StatusSkillMaster::SkillId>(_skillMaster->StatusSkill))
      _skills.push_back(std::make_shared<DataStatusSkill>(row, 1));
    if (_skillMaster->SkillId.empty()) return;
    for (auto& reduce : DataDamageReduceGroup(_skillMaster->SkillId).Datas)
      _damageReduces.push_back(std::make_shared<DataDamageReduce>(reduce));
  }

  // Falls from the sky; ends when it has landed.
  Task<> DropAsync(float radius) {
    auto original = co_await BattlePrefabCache::Load("SingleAssets/EquipWeapon/Army_Flag");
    // End may have run while the prefab was loading; then no flag appears.
    if (!original || _isOver) co_return;
    _flag = InstantiateAt(*original, _position + glm::vec3(0, 30, 0));
    co_await Tween::Move(*_flag, _position, 0.35f).SetEase(Ease::InExpo);
    // Checked again after the fall, because a checker started after End would let heroes in with
    // nobody left to send them out.
    if (!_flag || _isOver) co_return;
    _checker.OnActive.Subscribe([this](const Ptr<GoCharacterBase>& character) {
      if (auto* hero = dynamic_cast<GoCharacterHero*>(character.Get())) EnterAsync(hero).Forget();
    });
    _checker.OnRelease.Subscribe([this](const Ptr<GoCharacterBase>& character) {
      Leave(dynamic_cast<GoCharacterHero*>(character.Get()));
    });
    _checker.Start(E_Team::Player, *_flag, radius);
  }

  // Grows thin and is gone.
  Task<> VanishAsync() {
    if (!_flag) co_return;
    // Just the width shrinks to zero; height and depth stay.
    co_await Tween::Scale(*_flag, {0, 1, 1}, 0.1f).SetEase(Ease::OutQuart);
    if (_flag) _flag->Destroy();
  }

  // The checker stops before the list is emptied, so nobody enters meanwhile. Leave takes one
  // entry out at a time, which ends the loop.
  void End() {
    _isOver = true;
    _checker.Dispose();
    while (!_inside.empty()) Leave(_inside.back().Hero.Get());
  }

 private:
  struct Inside {
    Ptr<GoCharacterHero> Hero;
    // Held apart from the hero, so the skills can be taken back even when its object is gone.
    std::shared_ptr<CharacterStatusHero> Status;
    Ptr<Object> Effect;
  };

  Task<> EnterAsync(Ptr<GoCharacterHero> hero) {
    // Listed before the effect is loaded, so that Leave finds the hero during that wait.
    _inside.push_back({.Hero = hero, .Status = hero->StatusHero});
    for (auto& skill : _skills) hero->StatusHero->ApplyHeroSkill(skill, true);
    for (auto& reduce : _damageReduces) hero->AddDamageReduce(reduce);
    if (!_skillMaster || _skillMaster->AttachEffect.empty() || _skillMaster->AttachPosition.empty())
      co_return;
    auto place =
        TryParseEnum<E_CharacterPosition>(_skillMaster->AttachPosition).value_or(E_CharacterPosition::Bottom);
    auto effect = co_await BattleUtil::CreateEffectAsync(_skillMaster->AttachEffect, hero->GetPosition(place),
                                                         0, hero->CharacterRoot);
    // Looked up anew after the wait. If the hero left and came back, two loads may be under way:
    // the first to finish fills the empty slot and the other goes back to the pool.
    auto inside = std::ranges::find(_inside, hero, &Inside::Hero);
    if (inside != _inside.end() && !inside->Effect)
      inside->Effect = effect;
    else
      Return(effect);  // it has left meanwhile
  }

  void Leave(GoCharacterHero* hero) {
    auto found = std::ranges::find_if(_inside, [hero](Inside& inside) { return inside.Hero == hero; });
    if (found == _inside.end()) return;
    // Copied, since erase destroys the entry while its status and effect are still needed below.
    auto inside = *found;
    _inside.erase(found);
    for (auto& skill : _skills) inside.Status->RemoveHeroSkill(skill);
    if (hero)
      for (auto& reduce : _damageReduces) hero->RemoveDamageReduce(reduce);
    Return(inside.Effect);
  }

  static void Return(const Ptr<Object>& effect) {
    if (effect && BattleManager::IsExist()) Battle().EffectPool->Return(*effect);
  }

  glm::vec3 _position;
  Row<HeroSkillMaster> _skillMaster;  // or null: the flag gives nothing
  std::vector<Shared<DataStatusSkill>> _skills;
  std::vector<Shared<DataDamageReduce>> _damageReduces;
  Ptr<Object> _flag;
  CharacterDistanceUnderChecker _checker;
  std::vector<Inside> _inside;
  bool _isOver = false;
};

class TagSkillPlayerArmyFlagDrop final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    LookAtTarget();
    // Drops the handler of an earlier play, or a hit would pay the bonus twice. The new bonus is
    // worked out once, when the play starts.
    _hitBonus.Dispose();
    if (_missileScript) {
      _hitBonus =
          OnTagMissileHit().Subscribe([this, bonus = AttackShare(3)](const MissileShooter::Contact& hit) {
            if (bonus > 0) Hit(*hit.Character, bonus);
            if (auto row = TimeEffectMaster::GetOrDefault(Master().TimeEffect); row && hit.Character)
              hit.Character->ApplyTimeEffect(std::make_shared<DataTimeEffect>(row, 1));
          });
      Tie(_hitBonus);
    }
    co_await PlayTagAnimation();
    co_await BlockControlAsync();
  }

  void OnAnimationTagEvent(glm::vec3, Object* bone) override {
    auto* target = FindTarget();
    if (!target) return;
    _hero->LookAtDirect(target->Position());
    auto flag = std::make_shared<WarFlag>(Master().ParamString, target->Position());
    StandAsync(flag).Forget();
    DropAsync(flag).Forget();
    if (_missileScript) _hero->ShootTagMissile(_missileScript, target->Position(), bone, 1, false);
  }

  Task<> DropAsync(std::shared_ptr<WarFlag> flag) {
    // Keeps the subscription of this play, since a new play may replace _hitBonus during the fall.
    auto hitBonus = _hitBonus;
    // The parameter counts hundredths: 250 gives a radius of 2.5.
    co_await flag->DropAsync(static_cast<float>(Param(2)) * 0.01f);
    hitBonus.Dispose();
    // The half second makes room for the fall and the shrinking: with Rate(1) at 8 it takes 0.35 +
    // 7.5 + 0.1 = 7.95 seconds, close to the 8 that StandAsync waits. Shorter rates stop at zero.
    co_await Life().Delay(std::max(Rate(1) - 0.5f, 0.0f));
    co_await flag->VanishAsync();
  }
  Task<> StandAsync(std::shared_ptr<WarFlag> flag) {
    // Bound to the scope, so the heroes lose their gifts when this task is left.
    ScopedSubscription end = Subscription::FromAction([flag] { flag->End(); });
    co_await Life().Delay(Rate(1));
  }

  Subscription _hitBonus;  // until the flag has landed
};

}  // namespace

TagSkillKinds FlagTagSkills() {
  using enum E_HeroTagSkillType;
  static const TagSkillKind kinds[] = {
      {Army, MakeTagSkill<TagSkillPlayerArmyFlagDrop>},
  };
  return kinds;
}

}  // namespace Korvane
