/*
 * Runs skills when play begins in a room. In the NewRoomSkill family, Apply checks that the room
 * is new, Prepare gets what is needed or refuses, and OnEnter acts at the first game start after
 * that. The event room heal stays registered instead and checks at each start whether the room was
 * entered before. RoomSkills lists the handlers by skill type.
 */
#include "battle/driver/scene_param.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "common/pools/simple_pool.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_base.h"

namespace Korvane {
namespace {

// Acts once, when the play of a room begins where the heroes have not been yet.
class NewRoomSkill : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto& map = Battle().DataMap;
    // Without a map the room counts as new. Prepare runs only for a new room, and if it refuses,
    // nothing listens.
    if ((map && map->CurrentRoom->IsOpened) || !Prepare()) return;
    Listen(Battle().OnGameStart.AsStream().First(), [this] { OnEnter(); });
  }

 protected:
  virtual bool Prepare() { return true; }
  virtual void OnEnter() = 0;
};

class HeroSkillApplyRoomEnterGetCoin final : public NewRoomSkill {
  bool Prepare() override { return !Battle().SceneParam()->IsRoomEntered; }
  void OnEnter() override {
    if (_hero->IsActive()) Battle().AddSoul(Row().Param1 * Data->Level);
  }
};

class HeroSkillApplyRoomEnterTimeEffect final : public NewRoomSkill {
  bool Prepare() override {
    _timeEffect = MakeTimeEffect(Row().SkillId, Data->Level, true, "Time effect skill not found : ");
    // Without an effect nothing listens, so OnEnter needn't test for one.
    return _timeEffect != nullptr;
  }
  void OnEnter() override {
    if (_hero->IsActive()) _hero->ApplyTimeEffect(_timeEffect);
  }
  Shared<DataTimeEffect> _timeEffect;
};

class HeroSkillApplyRoomEnterTimeEffectEnemy final : public NewRoomSkill {
  bool Prepare() override {
    _timeEffect = MakeTimeEffect(Row().SkillId, Data->Level);
    return _timeEffect != nullptr;
  }
  void OnEnter() override {
    if (!_hero->IsActive()) return;
    // Set before the effect is handed out, so that it carries the attack of this moment, not of
    // Apply. The enemies share this one object.
    _timeEffect->CustomValueByExternal = _hero->StatusHero->Atk();
    for (auto& enemy : EnemyManager::Enemies(Battle().EnemyManager->FieldEnemies()))
      if (enemy) enemy->ApplyTimeEffect(_timeEffect);
  }
  Shared<DataTimeEffect> _timeEffect;
};

class HeroSkillApplyRoomEnterReviveHeal final : public NewRoomSkill {
  bool Prepare() override { return !Battle().SceneParam()->IsRoomEntered; }
  void OnEnter() override {
    if (!_hero->IsDie()) return;
    auto& status = *_hero->StatusHero;
    // The hero gets 1 first, so that the heal doesn't start from a dead hero. With a maximum of
    // 101 and a rate of 0.5, the heal then asks for 51.
    status.SetHp(1);
    _hero->Heal(MathfExt::RoundUpToInt(Rate(Row().Param1) * static_cast<float>(status.MaxHp())), true);
    _hero->OnRevive.Publish(_hero.Get());  // so that tags are possible again
  }
};

class HeroSkillApplyRoomEnterShieldBreak final : public NewRoomSkill {
  void OnEnter() override {
    if (_hero->IsActive()) BreakAsync().Forget();
  }
  Task<> BreakAsync() {
    // The waits come before the enemies are listed, so that the list is that of the moment the
    // shields break. If no effect could be loaded, they break without it.
    auto effect = co_await Battle().PrefabCache->GetOrLoadAsync("Effect/" + Row().AttachEffect);
    co_await Life().Delay(0.2);
    // The battle may have ended during the waits, and the steps below need it.
    if (!BattleManager::IsExist()) co_return;
    for (auto& enemy : EnemyManager::Enemies(Battle().EnemyManager->FieldEnemies())) {
      if (!enemy || !enemy->ShieldHp || enemy->ShieldHp->Current() == 0) continue;
      auto& pool = *Battle().EffectPool;
      if (auto* shown = effect ? pool.Rent(effect->Original()) : nullptr) {
        shown->SetPosition(enemy->GetPosition(E_CharacterPosition::Center));
        shown->SetActive(true);
        pool.ReturnDelay(*shown, 2);
      }
      enemy->ShieldHp->ForceBreak();
    }
  }
};

// In every room, once.
class HeroSkillApplyEventRoomEnterHeal final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(Battle().OnGameStart, [this] {
      // Tested at each game start, and not once at Apply as in the skills above.
      if (Battle().SceneParam()->IsRoomEntered) return;
      _hero->HealByRate(Rate(Row().Param1), true);
      AddActiveCount();
    });
  }
};

}  // namespace

HeroSkillKinds RoomSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {RoomEnterGetCoin, OtherTypes, Make<HeroSkillApplyRoomEnterGetCoin>},
      {RoomEnterTimeEffect, OtherSkills, Make<HeroSkillApplyRoomEnterTimeEffect>},
      {RoomEnterReviveHeal, OtherTypes, Make<HeroSkillApplyRoomEnterReviveHeal>},
      {RoomEnterShieldBreak, OtherTypes, Make<HeroSkillApplyRoomEnterShieldBreak>},
      {RoomEnterTimeEffectEnemy, OtherSkills, Make<HeroSkillApplyRoomEnterTimeEffectEnemy>},
      {EventRoomEnterHeal, OtherTypes, Make<HeroSkillApplyEventRoomEnterHeal>},
  };
  return kinds;
}

}  // namespace Korvane
