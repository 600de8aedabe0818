#pragma once

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/hud/gauge_bar_base.h"
#include "data/skills/data_missile.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

class CharacterAnimation;
class GoDropItem;
class GoMissileBase;

// A box that missiles break, hit by hit.
class GoGimmickBoxBase : public GoGimmickBase {
  COMPONENT(GoGimmickBoxBase, GoGimmickBase)
  SETTINGS((std::vector<DataMissile::E_AttackType>, HitTypes))  // of the player's missiles that count
 protected:
  void SetUpHits(int hp, E_Team damageTeam, bool isShield);
  // One whose missiles count has hit it. False for one that doesn't.
  bool TakeHit(const engine::Collider& collider);
  void ShowEffect(const std::string& name) const;
  void RemoveBox();

  int _hp = 0;

 private:
  int _maxHp = 0;
  E_Team _damageTeam = E_Team::Neutral;
  Ptr<GaugeBarBase> _hpGaugeBar;
};

// ── Fragile boxes ──

// What is shown before a box explodes. Offsets are on the ground.
struct DestroyWarning {
  NESTED_ENUM(E_Kind, GroundBig, GuideLine, FanShape);
  FIELDS((E_Kind, Kind), (float, WarningTime, 1.0f), (glm::vec2, Offset, 0.0f), (float, Size, 1.0f),
         // Of lines.
         (float, WarningAngle), (float, LineWidth, 0.2f), (float, LimitDistance), (int, ReflectCount),
         (bool, CheckObstacle), (bool, CheckUnwalkable),
         // Of fans.
         (float, FanAngle), (float, Angle))
};

class GimmickCreatorFragileBox final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorFragileBox, GimmickCreatorBase)
 public:
  NESTED_ENUM(E_Prefab, Default, Oak_1, Oak_2, Oak_3, Oak_4);
  NESTED_ENUM(E_DestroyType, Normal, Shield);
  NESTED_ENUM(E_DestroyEventType, None, HealObject, Gold, Monster);

  SETTINGS((int, Hp, 2), (std::string, DestroyMissileScriptId),  // what it fires at its end
           (int, DamageRate, 1000),                              // ‰
           (float, DestroyDelay),                                // until then, in seconds
           (std::string, DestroyWarningPrefab), (float, DestroyWarningPrefabScale, 1.0f), (E_Prefab, Prefab),
           (E_DestroyType, DestroyType), (float, CollisionIgnoreTime),  // between hits that count
           (E_Team, DamageTeam, E_Team::Neutral), (E_Team, MissileTeam, E_Team::Neutral),
           (E_DestroyEventType, DestroyEventType), (std::string, DestroyEventValue),  // the monster's key
           (std::vector<DestroyWarning>, DestroyWarnings))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Breaks after some hits. It may explode then, and leave something behind.
class GoGimmickFragileBox final : public GoGimmickBoxBase {
  COMPONENT(GoGimmickFragileBox, GoGimmickBoxBase)
  SETTINGS((std::vector<Ptr<Object>>, _boxModels),  // by the hits that it still takes, from 1
           (std::string, HitEffect, "Common/Ingame/vfx_gimmick_oak_01"),
           (std::string, FinishEffect, "Common/Ingame/vfx_gimmick_oak_02"))
 public:
  void Initialize(const GimmickCreatorFragileBox& data);
  using GoGimmickBase::Initialize;

 protected:
  void OnFrame() override { _sinceHit += Time::Delta(); }

 private:
  void SetActiveBox(int hp);
  void OnHit(const engine::Collider& collider);
  Task<> DestroyAsync();
  Task<> CountDown();
  Task<> ShowWarning(Ptr<Object> place, DestroyWarning warning);
  Task<> Explode();
  void LeaveBehind();
  static Task<> SpawnMonster(std::string key, glm::vec3 position);

  // The creator's settings, which outlive it.
  struct Plan {
    std::string Script, GroundWarning, EventValue;
    std::vector<DestroyWarning> Warnings;
    float Delay = 0, GroundWarningSize = 1, DamageRate = 1, IgnoreTime = 0;
    E_Team MissileTeam = E_Team::Neutral;
    GimmickCreatorFragileBox::E_DestroyEventType Event{};
    glm::vec3 Direction{0};
  };
  Plan _plan;
  float _sinceHit = 0;
};

// ── Random boxes ──

class GimmickCreatorRandomBox final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorRandomBox, GimmickCreatorBase)
 public:
  NESTED_ENUM(E_RewardType, Soul, Heal, Random);

  SETTINGS((E_RewardType, RewardType), (int, RewardValue, 10),  // soul, or ‰ of the hit points
           (bool, ActivateTarget, true), (int, Hp, 3), (E_Team, DamageTeam, E_Team::Player))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Holds souls, or something that heals.
class GoGimmickRandomBox final : public GoGimmickBoxBase {
  COMPONENT(GoGimmickRandomBox, GoGimmickBoxBase)
  SETTINGS((Ptr<AnimationClipPlayer>, _player), (Ptr<AnimationClipPlayer>, _boxAnimation),
           (Ptr<CharacterAnimation>, _characterAnimation),
           (std::string, HitEffect, "Common/Ingame/vfx_gimmick_missile_common_02_bullet_hit"))
 public:
  using E_RewardType = GimmickCreatorRandomBox::E_RewardType;

  void Initialize(const GimmickCreatorRandomBox& data);
  using GoGimmickBase::Initialize;
  Task<> OpenAsync(E_RewardType rewardType, int rewardValue);
  // For one that appears in the middle of a fight.
  Task<> ShowAnimationAsync();
  bool IsOpened() const { return _isOpened; }
  bool IsAnimationPlaying() const { return _isAnimationPlaying; }

 private:
  void OnHit(const engine::Collider& collider, E_RewardType rewardType, int rewardValue);
  void DropSouls(int value);
  void DropHeal(int value);
  Task<> ShowClipEffect(std::string name, bool removeAfterAnimation);

  bool _isOpened = false, _isAnimationPlaying = false;
  Subscription _hits;
};

// ── Invisible ones ──

class GimmickCreatorInvisibleBox final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorInvisibleBox, GimmickCreatorBase)
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Is only in the way.
class GoGimmickInvisibleBox final : public GoGimmickBase {
  COMPONENT(GoGimmickInvisibleBox, GoGimmickBase)
};

}  // namespace Korvane
