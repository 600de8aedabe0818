/*
 * Sends analytics events about heroes, enemies, relics and tags by subscribing to the battle's own
 * events. WatchRoom sets this up for the current room and puts every subscription into the
 * caller's group, so dropping the group ends the reporting. Fights get further reports on attacks,
 * hits, deaths and tags. Some handlers refer to heroes and the party without owning them, so the
 * group mustn't outlive either.
 */
#include "battle/driver/battle_reports.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/damage_parameter.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "core/analytics/analytics.h"
#include "data/equipment/data_equip_weapon.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_event.h"
#include "data/skills/data_hero_skill.h"
#include "data/skills/data_status_skill.h"
#include "data/skills/data_time_effect.h"

namespace Korvane {
namespace {

IGameEventLogger& AppAnalytics() { return Analytics::FirebaseEventLogger; }

// One entry holds a single number and a single text, so an event with two numbers needs two
// entries. The names are plain pointers, for which the callers pass literals.
EventParameters NumberAndText(const char* numberName, int number, const char* textName = "",
                              std::string text = {}) {
  return {.IntParamName = numberName,
          .IntParam = number,
          .StringParamName = textName,
          .StringParam = std::move(text)};
}

// Needs an enemy that has data, since it is dereferenced here. The summoned flag is sent as a
// number, 1 or 0.
EventParameters ReportOf(const GoCharacterEnemy& enemy) {
  auto& data = *enemy.DataEnemy();
  return NumberAndText("IsSummoned", data.IsSummonedMonster, "EnemyGrade", EnumName(data.Grade));
}

void ReportHero(GoCharacterHero& hero, Subscriptions& group) {
  // Copied out, so that handlers which need only the id don't hold on to the hero.
  int id = hero.DataHero->Master->id;
  hero.OnDamageAfter
      .Subscribe([id, &hero](const GoCharacterBase::DamageAfter& after) {
        // The blow that kills isn't counted as damage; in a fight, ReportHeroInFight reports it as
        // a death instead.
        if (!hero.IsDie()) AppAnalytics().BattleHeroDamage(id, *after.Damage);
      })
      .AddTo(group);
  hero.TimeEffect()
      ->OnEffectApply
      .Subscribe([id](const TimeEffectManager::Applied& effect) {
        // An effect carries a pair of values. The first entry also takes the effect's type and
        // time, the second only the other value.
        auto first =
            NumberAndText("Value", effect.Values.first, "EffectType", EnumName(effect.Data->EffectType));
        first.FloatParamName = "Time";
        first.FloatParam = effect.Data->Master->Time;
        AppAnalytics().LogCustomCharacterEvent("Battle_TimeEffect", id,
                                               {first, NumberAndText("Value2", effect.Values.second)});
      })
      .AddTo(group);
}

void ReportHeroInFight(GoCharacterHero& hero, int room, Subscriptions& group) {
  int id = hero.DataHero->Master->id;
  // Builds a handler for an event that needs nothing beyond the hero and the room. It copies all
  // it uses, so it outlives this call.
  auto tell = [=](const char* event) {
    return [=] { AppAnalytics().LogCustomCharacterBattleEvent(event, id, room, {}); };
  };
  hero.OnNormalAttackStart.Subscribe(tell("Battle_NormalAttack")).AddTo(group);
  hero.OnChargeAttackStart.Subscribe(tell("Battle_ChargeAttack")).AddTo(group);
  hero.OnDamageAfter
      .Subscribe([=, &hero](const GoCharacterBase::DamageAfter& after) {
        // The counterpart of the check in ReportHero: only the deadly blow passes, and its damage
        // types tell what killed the hero.
        if (hero.IsDie()) AppAnalytics().BattleDeath(id, room, after.Damage->DamageTypes);
      })
      .AddTo(group);
  // Only the hit report may follow this return, as a hero without a shooter gets nothing that
  // comes after it.
  if (!hero.MissileShooter()) return;
  hero.MissileShooter()
      ->OnHitCharacter
      .Subscribe([=](const auto& hit) {
        // The shooter can hit other characters than enemies, and the missile may be gone by now;
        // such hits aren't reported.
        auto* enemy = dynamic_cast<GoCharacterEnemy*>(hit.Character.Get());
        auto damage = hit.Missile ? hit.Missile->DamageParam() : nullptr;
        if (!enemy || !enemy->DataEnemy() || !damage) return;
        // The plain attack: asking for the result would throw dice and use up bonuses.
        auto blow = NumberAndText("Damage", damage->Attack(), "AttackType",
                                  EnumName(hit.Missile->Data()->AttackType));
        AppAnalytics().LogCustomCharacterBattleEvent("Battle_HitEnemy", id, room, {blow, ReportOf(*enemy)});
      })
      .AddTo(group);
}

void ReportRelics(PlayerManager& party, const DataStageRoomBase& room, Subscriptions& group) {
  auto* event = dynamic_cast<const DataStageRoomEvent*>(&room);
  // An event room with a master row is named by its special type, any other room by its room type.
  // The name is fixed on subscribing, so a group kept beyond its room would still report the old
  // one.
  auto kind =
      event && event->EventMaster ? std::string(event->EventMaster->SpecialType) : EnumName(room.RoomType);
  party.OnAddHeroSkill
      .Subscribe([kind](const auto& relic) {
        auto& row = *relic->Master;
        AppAnalytics().LogCustomEvent(
            "Battle_ObtainRelic", {NumberAndText("HeroSkillGrade", row.Grade, "HeroSkillId", row.HeroSkillId),
                                   NumberAndText("", 0, "RoomType", kind)});
      })
      .AddTo(group);
}

}  // namespace

// Needs the map with its current room, the party and the enemy manager to be in place, as none of
// them is checked.
void BattleReports::WatchRoom(BattleManager& battle, Subscriptions& group) {
  auto& room = *battle.DataMap->CurrentRoom;
  auto& party = *battle.PlayerManager;
  bool isFight = dynamic_cast<DataStageRoomBattle*>(&room) != nullptr;
  for (auto& hero : party.Heroes()) {
    auto& data = *hero->DataHero;
    // Sent at once and not on an event, so each call reports the weapons again: two armed heroes
    // make two events.
    if (data.DataEquipWeapon)
      AppAnalytics().LogCustomCharacterEvent(
          "BattleStart_Weapon", data.Master->id,
          {NumberAndText("WeaponId", data.DataEquipWeapon->DataEquip::Master->id)});
    ReportHero(*hero, group);
    if (isFight) ReportHeroInFight(*hero, room.Master->Id, group);
  }
  ReportRelics(party, room, group);
  battle.EnemyManager->OnEnemyDieBefore
      .Subscribe([&party](const Ptr<GoCharacterEnemy>& enemy) {
        // The kill goes to the hero under control at that moment, whoever struck the blow.
        if (auto* hero = party.ControlHero())
          AppAnalytics().LogCustomCharacterEvent("Battle_EnemyDie", hero->DataHero->Master->id,
                                                 {ReportOf(*enemy)});
      })
      .AddTo(group);
  if (!isFight) return;
  // BringInAsync publishes this with the hero who comes in, so the id is his and not that of the
  // one who leaves.
  battle.OnSwapCharacter
      .Subscribe([id = room.Master->Id](const Ptr<GoCharacterHero>& hero) {
        AppAnalytics().LogCustomCharacterBattleEvent("Battle_Tag", hero->DataHero->Master->id, id, {});
      })
      .AddTo(group);
}

// Sends one event per status skill right away and subscribes to nothing.
void BattleReports::TellStatusSkills(const DataCharacterHero& hero) {
  for (auto& [skill, value] : hero.StatusSkillDataList())
    AppAnalytics().LogCustomCharacterEvent(
        "Battle_StatusSkill", hero.Master->id,
        {NumberAndText("Value", value, "SkillType", EnumName(skill->SkillType)),
         NumberAndText("IsRelic", 0)});
}

}  // namespace Korvane
