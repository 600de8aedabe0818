/*
 * Two tag skills whose work goes on after the animation's event: a dash with repeated hits, and a
 * chain of missiles from enemy to enemy. In both, ProcessAsync makes a fresh Completion before the
 * tag animation starts, OnAnimationTagEvent launches a coroutine without waiting for it, and
 * ProcessAsync waits through WaitInPlay until the Completion is set. A path that launches no such
 * coroutine must therefore set it itself. The numbered parameters mean different things in the two
 * classes. DashTagSkills offers both by kind.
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

// Vanishes and stands somewhere else, while her blades hit again and again.
class TagSkillPlayerMaid final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    // Renewed for this play and fetched before the animation, whose event starts the dash that
    // sets it. A Completion left from an earlier play would already be done and end the wait at
    // once.
    _task = {};
    auto task = _task.GetTask();
    Turn();
    co_await PlayTagAnimation();
    co_await WaitInPlay(task);
  }
  void Turn() {
    auto* target = FindTarget();
    if (!target) return;
    _hero->LookAtDirect(target->Position(), true, true);
    _hero->UpdateRotation();
  }

  void OnAnimationTagEvent(glm::vec3 position, Object* bone) override {
    // Turns again, since the target may have moved or fallen since the animation began, and the
    // ray below follows the hero's facing. Without a target the facing stays as it is.
    Turn();
    // Hundredths of a unit: 500 gives a dash of 5.
    float length = static_cast<float>(Param(2)) * 0.01f;
    auto from = _hero->Position(), direction = UnitOf(_hero->Host().Forward());
    // Characters and missiles are masked out, so the dash passes through them and is shortened
    // only by what lies on other layers.
    auto hit =
        Physics::RayCast(from, direction, length, ~(BattleUtil::LayerMaskCharacter | MaskOf(Layer::Missile)));
    ShootTagMissile(position, bone);
    _extraHits.Dispose();
    // Parameter 3 is the number of extra hits, 4 the share of attack for each and 5 the pause
    // between them in thousandths of a second. The attack is worked out once, here, so a later
    // change of the hero's attack does not alter these hits.
    if (Param(3) > 0) {
      SoundExtension::Play(E_Se::TagSkill_Maid_2);
      _extraHits =
          OnTagMissileHit().Subscribe([this, attack = AttackShare(4)](const MissileShooter::Contact& touch) {
            HitAgainAsync(touch.Character, attack, _extraHits).Forget();
          });
      Tie(_extraHits);
    }
    DashAsync(hit ? hit.point : from + direction * length).Forget();
  }

  Task<> DashAsync(glm::vec3 destination) {
    // An animation that never pauses must not keep her.
    bool isPaused = false;
    // Must be subscribed before the plain clip's pause is raised by hand below, or that pause
    // would be missed and the full two seconds would pass.
    auto pause = ScopedSubscription(_hero->Animation()->OnPause.Subscribe([&isPaused] { isPaused = true; }));
    // A plain clip is everybody's, and has no pause of its own.
    if (_hero->Animation()->Animator()->Graph().IsPlain) _hero->Animation()->OnPauseEvent();
    auto latest = BattleTime::Delay(E_Team::Player, 2);
    co_await Life().Until([&] { return isPaused || latest.Done(); });
    _hero->Host().SetPosition(BattleUtil::GetAvailablePosition(_hero->Position(), destination, 0.1f));
    Follow(10);
    auto hidden = Vanish(_hero->Host());
    co_await Life().Delay(0.2);
    hidden.Dispose();
    co_await Life().Delay(0.3);
    // Set half a second after the move, before the animation resumes, so ProcessAsync need not
    // wait for this coroutine's last steps.
    _task.Set();
    _hero->Animation()->ResumeAnimation();
    Follow(50);
  }

  void Follow(float speed) const {
    // The test keeps the camera from being pulled back to her when the partner has already taken
    // over.
    if (Battle().Camera && IsInPlay()) Battle().Camera->Follow(_hero->Host(), false, speed);
  }

  // Takes the subscription by value: when the delayed series ends, it disposes the one it came
  // from, even if a newer play has replaced _extraHits.
  Task<> HitAgainAsync(LifePtr<GoCharacterBase> enemy, int attack, Subscription extraHits) {
    co_await Life().Delay(0.7);
    if (IsStanding(enemy)) {
      BattleUtil::CreateEffectAsync("Missile/PC/Maid/vfx_pc_maid_tag_02_hit",
                                    enemy->GetPosition(E_CharacterPosition::Center), 2, enemy->Host())
          .Forget();
      // The enemy is tested before each hit, because it may fall or vanish during the pause. With
      // 3 hits and a parameter 5 of 200, they land at 0, 0.2 and 0.4 seconds.
      for (int i = 0; i < Param(3) && IsStanding(enemy); ++i) {
        Hit(*enemy, attack);
        co_await Life().Delay(Rate(5));
      }
    }
    extraHits.Dispose();
  }

  Completion<> _task;  // the dash is over
  Subscription _extraHits;
};

// First looks for somebody to sting, then jumps from enemy to enemy.
class TagSkillPlayerHornet final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    auto search = std::make_shared<DataMissileScript>("Tag_Hornet_Search_1");
    _currentEnemy = nullptr;
    auto hits =
        _hero->MissileShooter()->OnHitCharacter.Subscribe([this, search](const MissileShooter::Contact& hit) {
          // The hero's other missiles report here as well, so only those of the search script may
          // mark an enemy.
          if (hit.Character && hit.Missile && IsFrom(search.get(), *hit.Missile))
            MarkAsync(hit.Character).Forget();
        });
    Tie(hits);
    _hero->HideTargeting();
    _hero->MissileShooter()
        ->ShootAsync({.ShootPos = _hero->Position(),
                      .Direction = _hero->Host().Forward(),
                      .MissileScript = search,
                      .DamageParameter = _hero->GetDamageParam(E_HeroAttackType::Normal)})
        .Forget();
    PlayCustomAnimationAsync("Hornet_Base_Tag_Search").Forget();
    co_await Life().Delay(0.8);
    hits.Dispose();
    if (!_currentEnemy) {
      // The tag animation is not played on this path, so its event will not come. Setting the flag
      // keeps the watchdog from reporting an error.
      _isAnimationEventComplete = true;
      co_return co_await PlayCustomAnimationAsync("Hornet_Base_Tag_Fail");
    }
    _chain = {};
    auto chain = _chain.GetTask();
    LookAtTarget(_currentEnemy.Get());
    // Not awaited, because control is blocked for the length of the ready clip only; the end of
    // the skill is decided by the chain.
    PlayTagAnimation().Forget();
    co_await BlockControlAsync("Hornet_Base_Tag_Attack_Ready");
    co_await WaitInPlay(chain);
  }

  // The first one is stung, the others only know fear.
  Task<> MarkAsync(LifePtr<GoCharacterBase> enemy) {
    bool isFirst = !_currentEnemy;
    auto effect =
        co_await BattleUtil::CreateEffectAsync(isFirst ? "Missile/PC/Hornet/vfx_pc_hornet_tag_01_target_focus"
                                                       : "Missile/PC/Hornet/vfx_pc_hornet_tag_01_target",
                                               enemy->Position(), 2, enemy->CharacterRoot);
    if (effect) effect->SetLocalScale(1);
    // Tested again after the wait: several enemies may be hit before the first effect is ready,
    // and the earliest to get here stays the marked one.
    if (isFirst && !_currentEnemy) _currentEnemy = enemy;
  }

  void OnAnimationTagEvent(glm::vec3 position, Object* bone) override {
    // The marked enemy may be gone by now. Without it, or without a script for the jumps, the
    // chain is set at once, or ProcessAsync would wait until the hero leaves play.
    if (_currentEnemy) ShootTagMissile(position, bone);
    if (_currentEnemy && !Master().ParamString.empty())
      JumpAsync(std::make_shared<DataMissileScript>(Master().ParamString)).Forget();
    else
      _chain.Set();
  }

  Task<> JumpAsync(Shared<DataMissileScript> script) {
    // Sets the chain on whichever way the coroutine is left. Declared first, it is destroyed last,
    // after the hit listener below has ended. The copy of _chain ties it to this play.
    ScopedSubscription end = Subscription::FromAction([chain = _chain] { chain.Set(); });
    auto hidden = Vanish(_hero->Host());
    // Whoever is hit first on the way is the next one, at once.
    _isHurried = false;
    // Only the very first contact is looked at. If it has no character or is the current enemy,
    // the chain stays where it is.
    ScopedSubscription firstHit = Tie(_hero->MissileShooter()->OnHitCharacter.AsStream().First().Subscribe(
        [this](const MissileShooter::Contact& hit) {
          if (!hit.Character || _currentEnemy == hit.Character.Get()) return;
          _currentEnemy = hit.Character;
          _isHurried = true;
        }));
    co_await WaitForHop();
    auto damage = _hero->GetDamageParam(E_HeroAttackType::Normal);
    damage->AttackRate = DamageRate();
    std::vector<Ptr<GoCharacterBase>> hitList{_currentEnemy.Get()};
    // Starts at 1 because the marked enemy counts too: a parameter 2 of 4 allows three further
    // jumps at most.
    for (int i = 1; i < Param(2) && _currentEnemy; ++i) {
      Ptr next = FindNext(*_currentEnemy, hitList);
      if (!next) break;
      if (next->IsDie()) continue;
      _hero->MissileShooter()
          ->ShootAsync({.ShootPos = _currentEnemy->Position(),
                        .Direction = UnitOf(next->Position() - _currentEnemy->Position()),
                        .MissileScript = script,
                        .DamageParameter = damage})
          .Forget();
      co_await WaitForHop();
      _currentEnemy = next;
      // Remembered so that FindNext does not lead the chain back to somebody it has already
      // reached.
      hitList.push_back(next);
    }
    BattleUtil::CreateEffectAsync("Missile/PC/Hornet/vfx_pc_hornet_tag_01_end", _hero->Position(), 2)
        .Forget();
  }

  Task<> WaitForHop() {
    return Life().Until([this, due = Time::Now() + static_cast<double>(Rate(4))] {
      // The exchange uses up the hurry, so an early hit shortens one hop only. A parameter 4 of
      // 150 makes the usual hop 0.15 seconds.
      return Time::Now() >= due || std::exchange(_isHurried, false);
    });
  }

  GoCharacterBase* FindNext(const GoCharacterBase& previous,
                            const std::vector<Ptr<GoCharacterBase>>& hit) const {
    GoCharacterBase* nearest = nullptr;
    int least = std::numeric_limits<int>::max();
    for (auto& enemy : Battle().EnemyManager->FieldEnemies()) {
      if (!enemy || std::ranges::find(hit, Ptr<GoCharacterBase>(enemy)) != hit.end() || !enemy->IsActive() ||
          !enemy->CanBeTargeted() || !enemy->IsCollisionActive())
        continue;
      float distance = glm::distance(previous.Position(), enemy->Position());
      int whole = MathfExt::RoundToEvenInt(distance);
      // The range is above parameter 5 and up to parameter 3, both in thousandths. Nearness is
      // compared in whole units: 3.6 and 4.4 both count as 4, and the one earlier in the list
      // wins.
      if (distance > Rate(3) || distance <= Rate(5) || whole >= least) continue;
      nearest = enemy.Get();
      least = whole;
    }
    return nearest;
  }

  LifePtr<GoCharacterBase> _currentEnemy;  // the marked one, later the one that the chain has reached
  Completion<> _chain;                     // has been jumped
  bool _isHurried = false;
};

}  // namespace

TagSkillKinds DashTagSkills() {
  using enum E_HeroTagSkillType;
  // A new kind in this file needs its row here, since the classes above are in an unnamed
  // namespace and cannot be named from elsewhere.
  static const TagSkillKind kinds[] = {
      {Maid, MakeTagSkill<TagSkillPlayerMaid>},
      {Hornet, MakeTagSkill<TagSkillPlayerHornet>},
  };
  return kinds;
}

}  // namespace Korvane
