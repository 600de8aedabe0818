/*
 * Checks running battles against a set of rules and reports each breach along with the world,
 * room, heroes, relics and penalties present. Watch drives everything: without a battle it looks
 * at the result screen and at what the fight has left switched on, and with one it sets up the
 * room, listens to the heroes, and begins its checks once the game has started. LeaveRoom records
 * heroes, fighters and pooled objects when the next stage is called, and the first started frame
 * of the following room compares them with what has arrived. That comparison empties the records,
 * so it happens once per door. Relics, buffs, penalties and hits may rightly change a hero, so the
 * checks on heroes step aside where one of these could be the cause.
 */
#include "app/journey/laws/battle_laws.h"

#include <fmt/ranges.h>

#include <array>
#include <limits>

#include "app/journey/screen_reader.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_scene.h"
#include "battle/driver/scene_param.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/character_status_hero.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_world.h"
#include "engine/core/loop.h"
#include "engine/draw/visual.h"
#include "framework/presentation/scene/scene_manager.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

std::string NameOf(const GoCharacterBase& fighter) {
  auto* hero = dynamic_cast<const GoCharacterHero*>(&fighter);
  return hero ? std::string(hero->DataHero->Master->Name) : fighter.Host().Name();
}

// The room, and all that the party bears there.
std::string WhatMeets(const BattleManager& battle) {
  // Yields a line such as "world 2, room 7, ..." with hero names, relic ids and penalty keys after
  // it. The room is left out while the map or its current room is null.
  std::string text = fmt::format("world {}", battle.DataWorld->WorldId);
  if (battle.DataMap && battle.DataMap->CurrentRoom)
    text += fmt::format(", room {}", battle.DataMap->CurrentRoom->RoomId());
  for (auto& hero : battle.PlayerManager->Heroes())
    if (hero) text += ", " + NameOf(*hero);
  for (auto& relic : battle.PlayerManager->SelectSkills())
    text += fmt::format(", {}", relic->Master->HeroSkillId);
  for (auto& penalty : battle.DataWorld->StagePenalties()) text += fmt::format(", {}", penalty->Master->Key);
  return text;
}

// Buffs pass.
bool IsSwayed(const GoCharacterHero& hero) { return !hero.TimeEffect()->CurrentEffects().empty(); }

// Penalties come and go with the rooms, and take their shares anew at each door.
bool IsPenalised(const BattleManager& battle) { return !battle.DataWorld->StagePenalties().empty(); }

// Some relics heed where enemies stand, how many hit points are left, how the partner is, or what has happened in
// the room. What the names of the stats have in common that they change, for those that the hero has.
std::vector<std::string_view> FickleStats(const GoCharacterHero& hero) {
  using enum E_HeroSkillType;
  static const std::map<E_HeroSkillType, std::string_view> fickle{
      {AttackUpUntilDamage, "Atk"},
      {MoveSpeedUpUntilDamage, "MoveSpeed"},
      {CoinOverAttackSpeedUp, "AtkSpeed"},
      {CoinOverMoveSpeedUp, "MoveSpeed"},
      {DistanceUnderMoveSpeedUp, "MoveSpeed"},
      {DistanceUnderAttackUp, "Atk"},
      {DistanceUnderNotExistEnemyAttackSpeedUp, "AtkSpeed"},
      {EnemyHitAttackUp, "Atk"},
      {EnemyKillAttackUp, "Atk"},
      {EnemyKillMoveSpeedUp, "MoveSpeed"},
      {TagCountAttackUp, "Atk"},
      {TagCountMoveSpeedUp, "MoveSpeed"},
      {NoDamageCountAttackUp, "Atk"},
      {NoDamageCountAttackSpeedUp, "AtkSpeed"},
      {NoDamageCountCriticalUp, "Critical"},
      {NoDamageCountMaxHpUp, "MaxHp"},
      {HpUnderAttackUp, "Atk"},
      {HpUnderAttackSpeedUp, "AtkSpeed"},
      {HpUnderEvasionUp, "Evasion"},
      {DamageReduceByPartnerDead, "Atk"},
      {DamageReduceByPartnerHpUnder, "Atk"},
  };
  std::vector<std::string_view> stats;
  // One stat may be listed several times, which does no harm, as the list is only searched for a
  // match.
  for (auto& skill : hero.HeroSkillManager->Skills())
    if (auto found = fickle.find(skill->SkillType); found != fickle.end()) stats.push_back(found->second);
  return stats;
}

std::map<std::string_view, double> StatsOf(const GoCharacterHero& hero) {
  auto& status = *hero.StatusHero;
  // The keys are views of string literals, so a map may be kept from one room to the next without
  // owning its names. ChangesSince looks up each of these keys in the older map, so both must come
  // from this function.
  return {{"MaxHp", status.MaxHp()},
          {"Atk", status.Atk()},
          {"AtkCharge", status.AtkCharge()},
          {"AtkTag", status.AtkTag()},
          {"AtkSpeed", status.AtkSpeed()},
          {"ChargeAtkSpeed", status.ChargeAtkSpeed()},
          {"Def", status.Def()},
          {"Critical", status.Critical()},
          {"CriticalCharge", status.CriticalCharge()},
          {"CriticalTag", status.CriticalTag()},
          {"CriticalDamageRate", status.CriticalDamageRate()},
          {"MoveSpeed", status.MoveSpeed()},
          {"AddHealRate", status.AddHealRate()},
          {"EvasionMissile", status.EvasionMissile()},
          {"EvasionMelee", status.EvasionMelee()},
          {"ElementDamageRate", status.ElementDamageRate()},
          {"BossDamageRate", status.BossDamageRate()},
          {"DamageReduceRate", status.DamageReduceRate()},
          {"DamageIncreaseRate", status.DamageIncreaseRate()},
          {"TagCooltime", status.TagCooltime()},
          {"MaxChargeCount", status.MaxChargeCount}};
}

// " Atk 120→130"; empty for none.
std::string ChangesSince(const std::map<std::string_view, double>& before, const GoCharacterHero& hero) {
  // The older map must not be empty, because at() throws for a missing key. CheckTraveller returns
  // early for a hero whose stats were not recorded.
  auto fickle = FickleStats(hero);
  auto isFickle = [&](std::string_view stat) {
    // Matches by part of the name, so one relic excuses a whole family: "Atk" covers Atk,
    // AtkCharge, AtkTag, AtkSpeed and ChargeAtkSpeed, while "AtkSpeed" covers only the last two. A
    // new stat whose name contains one of these parts is excused as well.
    return std::ranges::any_of(fickle, [&](auto& part) { return stat.find(part) != stat.npos; });
  };
  std::string changes;
  for (auto& [stat, value] : StatsOf(hero))
    if (std::abs(value - before.at(stat)) > 1e-4 && !isFickle(stat))
      changes += fmt::format(" {} {}→{}", stat, before.at(stat), value);
  return changes;
}

// As its row makes it, without what relics and their missile skills write into it.
bool IsUntouched(const DataMissile& shot) {
  // A second missile built from the same master row serves as the measure. Its own skills are
  // compared by number, its movement script by equality.
  DataMissile fresh(shot.Master);
  return !shot.DataMissileSkillsFromExternal && shot.DamageBonusListFromExternal.empty() &&
         shot.SelfMissileSkills.size() == fresh.SelfMissileSkills.size() &&
         shot.MoveMissileScript == fresh.MoveMissileScript;
}

// Treats the pets of both.
bool TreatsPets(const Shared<DataCharacterHero>& hero) {
  return hero && std::ranges::any_of(hero->HeroSkills, [](auto& skill) {
           return skill->SkillType == E_HeroSkillType::PetEnchantElement;
         });
}

// What an earlier run has left in a hero's data; empty for nothing.
std::string LeftIn(const DataCharacterHero& hero, bool arePetsTreated) {
  if (hero.FlagRemainHp) return "hit points";
  // The list is a local copy, so adding the charge and pet scripts leaves the hero's own lists
  // alone.
  auto scripts = hero.WeaponBaseMissileScripts();
  std::ranges::copy(hero.WeaponChargeMissileScripts(), std::back_inserter(scripts));
  // Pet missiles are left out when a hero of the pair has the relic that enchants pets, since
  // their data may then differ from the row for good reason.
  if (!arePetsTreated)
    for (auto& pet : hero.Pets) scripts.push_back(pet->MissileScript);
  for (auto& script : scripts) {
    if (!script) continue;
    for (auto& entry : script->Scripts)
      if (entry.DataMissile && !IsUntouched(*entry.DataMissile)) return entry.DataMissile->Master->MissileId;
  }
  return {};
}

// Initialising this constant registers the law at program start. Nothing reads the value, hence
// the attribute.
[[maybe_unused]] const bool battleLaws = AddLaw<BattleLaws>();

}  // namespace

void BattleLaws::Watch() {
  // Who was called away for long in a door sees the next room, with new figures, for a moment before the lobby.
  if (auto left = _travellersRoom.lock(); left && left->GaveUp()) _travellers.clear();
  auto battle = BattleManager::Instance();
  if (!battle) {
    WatchResult();
    CheckAftermath();
  }
  if (!battle || !battle->PlayerManager || !battle->EnemyManager) return;
  if (!_room) EnterRoom();
  for (auto& hero : _room->PlayerManager->Heroes())
    if (hero && _heard.insert(hero.Get()).second) Hear(*hero);
  // Heroes are listened to before this point, so that a hit taken before the start is already in
  // _hurt when CheckTraveller asks whether lost hit points have a cause.
  if (!_room->IsGameStarted) return;
  // True on the first started frame of a room only. Remember has to run here, before CheckTraces
  // first looks, because what is visible now is the baseline that later looks leave out.
  if (!std::exchange(_hasBegun, true)) {
    CheckWayBack();
    CheckLeftovers();
    CheckTravellers();
    _wasPenalised = IsPenalised(*_room);
    _traces.Remember(*_room);
  }
  CheckHitPoints();
  CheckWayOut();
  CheckEnd();
  CheckTraces();
  CheckInterruption(_interruption.Find(*_room));
}

void BattleLaws::WatchResult() {
  // The flag keeps its last value during loading, so CheckWayBack can still learn that the battle
  // was started from a result.
  if (SceneManager::IsLoading()) return;  // which closes it
  auto* result = SceneManager::PopupResult();
  _isResultInFront = result && result->Host().ActiveInTree();
}

void BattleLaws::EnterRoom() {
  _room = BattleManager::Instance();
  _hasBegun = false;
  _idleSeconds = 0;
  _broken.clear();
  _hurt.clear();
  _interruption = {};
  // Minus infinity makes the time since the last tag skill infinite, so a room without one never
  // counts as buffed in LeaveRoom.
  _taggedAt = -std::numeric_limits<double>::infinity();
  _heard.clear();
  _hearing.Clear();
  // Must follow the Clear above, which would otherwise drop this subscription too and leave
  // nothing recorded at the door.
  _room->OnNextStage.Subscribe([this](auto&) { LeaveRoom(); }).AddTo(_hearing);
  // Rooms of one run share their SceneParam, so a different one, or one that has expired, means a
  // new run. Runs that were taken up again skip the check, as their heroes may rightly carry
  // changes.
  bool isNewRun = _run.lock() != _room->SceneParam();
  _run = _room->SceneParam();
  if (isNewRun && !_room->SceneParam()->IsTakenUp) CheckBeginners();
}

void BattleLaws::LeaveRoom() {
  constexpr double longestTagBuff = 15;  // seconds; it ends at the door
  // A tag skill at second 100 still counts at a door reached at second 110, as 10 is less than 15,
  // but no longer at second 115.
  bool isTagBuffed = Time::Now() - _taggedAt < longestTagBuff;
  _travellers.clear();
  _travellersRun = _room->SceneParam();
  _travellersMap = _room->DataMap;
  _travellersRoom = _room->weak_from_this();
  for (auto& hero : _room->PlayerManager->Heroes()) {
    if (!hero) continue;
    // Stats are recorded only when no buff or penalty has a share in them. Otherwise the map stays
    // empty, which tells CheckTraveller to skip the stats but still compare hit points and
    // colours.
    bool isItself = !isTagBuffed && !IsSwayed(*hero) && !_wasPenalised && !IsPenalised(*_room);
    _travellers.push_back({hero->DataHero.get(), NameOf(*hero), hero->CurrentHp(),
                           isItself ? StatsOf(*hero) : Stats(), hero->Host()});
  }
  _lastFighters.clear();
  for (auto* fighter : Object::FindAll<GoCharacterBase>()) _lastFighters.emplace_back(fighter);
  _lastPooled.clear();
  for (auto* pooled : Object::FindAll<PooledObject>()) _lastPooled.emplace_back(pooled->Host());
}

// ── The laws ──

// What the player has opened over a result is gone with it.
void BattleLaws::CheckWayBack() {
  std::vector<std::string> wayBack;
  for (auto& entry : SceneManager::WayBack()) wayBack.push_back(entry.presenter);
  bool isFromResult = std::exchange(_isResultInFront, false);
  // A battle started from a result in front should have the same way back as the battle before it.
  // One started from elsewhere may differ, and is only checked for a result that is still open.
  if (SceneManager::PopupResult() || (isFromResult && wayBack != _wayBack))
    Breach("nothing of the last result lies beneath a battle",
           fmt::format("{}, after {}", fmt::join(wayBack, " "), fmt::join(_wayBack, " ")));
  _wayBack = std::move(wayBack);
}

// A fight hides touches, and slows time.
void BattleLaws::CheckAftermath() {
  if (SceneManager::IsLoading() || dynamic_cast<IBattleScene*>(SceneManager::CurrentScene())) return;
  // Reports directly, since Breach describes the current room and there is none here. The key in
  // _broken holds the report to one until EnterRoom clears the set.
  if (!GameDataManager::Instance().EnableTouchEffect && _broken.insert("touches").second)
    Report("touches show again after a battle: they don't");
  bool isSlow = Time::Scale() != 1 || std::ranges::any_of(EnumValues<E_Team>(), [](E_Team team) {
                  return BattleTime::GetTimeScale(team) != 1;
                });
  if (isSlow && _broken.insert("time").second) Report("time runs as usual after a battle: it doesn't");
}

void BattleLaws::CheckBeginners() {
  std::array heroes{_room->SceneParam()->DataHero, _room->SceneParam()->DataHeroSub};
  // One such relic on either hero excuses the pets of both, so this is settled before the heroes
  // are looked at one by one.
  bool arePetsTreated = std::ranges::any_of(heroes, TreatsPets);
  for (auto& hero : heroes) {
    auto left = hero ? LeftIn(*hero, arePetsTreated) : "";
    if (!left.empty())
      Breach("a run begins with heroes whom no other has changed",
             fmt::format("{} of {}", left, std::string(hero->Master->Name)));
  }
}

void BattleLaws::CheckHitPoints() {
  auto check = [this](const GoCharacterBase* fighter) {
    if (!fighter || !fighter->Status()) return;
    auto hp = fighter->Status()->GetHpInfo();
    // Both ends are allowed: 0 of 100 and 100 of 100 pass, while -1 or 101 is a breach.
    if (hp.Hp < 0 || hp.Hp > hp.MaxHp)
      Breach("hit points lie between none and all",
             fmt::format("{} has {} of {}", NameOf(*fighter), hp.Hp, hp.MaxHp));
  };
  for (auto& hero : _room->PlayerManager->Heroes()) check(hero.Get());
  for (auto& enemy : _room->EnemyManager->FieldEnemies()) check(enemy.Get());
}

// Through a door or a portal. Whoever fell there would come dead into the next room, and stay so.
void BattleLaws::CheckWayOut() {
  auto* hero = _room->PlayerManager->ControlHero();
  if (_room->IsInTransition && !_room->HasLeft() && !hero->IsInvincibility())
    Breach("nobody is hurt on the way out", NameOf(*hero));
}

void BattleLaws::Hear(GoCharacterHero& victim) {
  victim.OnTagSkill.Subscribe([this] { _taggedAt = Time::Now(); }).AddTo(_hearing);
  victim.OnDamage
      .Subscribe([this, &victim](auto& damage) {
        // Any damage event marks the hero as hurt, even one of 0, which excuses him in
        // CheckTraveller. The interruption check needs real damage and a fight that has begun.
        _hurt.insert(&victim);
        if (_hasBegun && damage->Damage > 0) CheckInterruption(_interruption.FindInHit(victim));
      })
      .AddTo(_hearing);
  victim.OnCollisionDamage
      .Subscribe([this, &victim] {
        auto& effects = victim.TimeEffect()->CurrentEffects();
        bool hasShield = std::ranges::any_of(effects, [](auto& effect) {
          return TimeEffectManager::Does(*effect->Data, E_TimeEffect::ShieldByHpRate);
        });
        // A hero under a ShieldByHpRate effect is exempt, so being told of a hit while invincible
        // is a breach only without that shield.
        if (victim.IsInvincibility() && !hasShield)
          Breach("a hit that is ignored changes nothing", NameOf(victim) + " was told of one");
      })
      .AddTo(_hearing);
}

// The last room's heroes and these are the same, built anew from what they hold.
void BattleLaws::CheckTravellers() {
  // Heroes recorded in another run say nothing about this one and are dropped.
  if (_travellersRun.lock() != _room->SceneParam()) _travellers.clear();
  bool isSameMap = _travellersMap.lock() == _room->DataMap;
  for (auto& before : std::exchange(_travellers, {})) {
    // While the map stays the same, the recorded body must still exist. On a new map the figures
    // may be built again.
    if (isSameMap && !before.Body) Breach("a map's figures are made once", before.Name + " was made anew");
    for (auto& hero : _room->PlayerManager->Heroes())
      if (hero && hero->DataHero.get() == before.Data) CheckTraveller(before, *hero);
  }
}

void BattleLaws::CheckTraveller(const Traveller& before, GoCharacterHero& hero) {
  bool isHurt = _hurt.contains(&hero);
  auto hp = hero.StatusHero->GetHpInfo();
  // Measured against the smaller of the old hit points and the new maximum: someone with 120 whose
  // maximum is now 100 may have 100, but 90 is a breach unless he was hit.
  if (hp.Hp < std::min(before.Hp, hp.MaxHp) && !isHurt)
    Breach("a door costs no hit points",
           fmt::format("{} had {} and has {} of {}", before.Name, before.Hp, hp.Hp, hp.MaxHp));
  bool isColoured = std::ranges::any_of(hero.MeshRenderers(),
                                        [](auto& visual) { return visual && !visual->overrides.Empty(); });
  // Whoever has been tagged in since shines.
  if (isColoured && !IsSwayed(hero) && !isHurt && !hero.TagProtection())
    Breach("a hero comes through a door in his own colours", before.Name + " didn't");
  if (before.Own.empty() || IsSwayed(hero) || IsPenalised(*_room)) return;
  auto changes = ChangesSince(before.Own, hero);
  if (!changes.empty()) Breach("a door changes no stats", before.Name + changes);
}

void BattleLaws::CheckLeftovers() {
  // The same use is required because a pooled object may have been handed out again in the new
  // room, where it is no leftover.
  for (auto& pooled : std::exchange(_lastPooled, {}))
    if (pooled.IsSameUse && pooled.Thing && pooled.Thing->ActiveInTree())
      Breach("only the party goes on to the next room", PathOf(*pooled.Thing));
  for (auto& fighter : std::exchange(_lastFighters, {}))
    if (fighter && fighter->Host().ActiveInTree())
      Breach("only the party goes on to the next room", NameOf(*fighter));
}

void BattleLaws::CheckTraces() {
  // Time stands still for a party that falls, wherever that is.
  bool isQuiet = _room->IsRoomClear && !_room->IsInTransition && !_room->HasLeft() && !_room->IsGameOver;
  auto traces = isQuiet ? _traces.Find(*_room) : "";
  if (!traces.empty()) Breach("what was shown for a fight is gone after it", traces);
}

void BattleLaws::CheckInterruption(const std::string& breach) {
  if (!breach.empty()) Breach("nothing happens to a hero who can't be helped", breach);
}

// A room ends once its goal is met, and also when nobody is left through whom it could be.
void BattleLaws::CheckEnd() {
  constexpr double patience = 20;  // seconds of the fight
  using enum E_BattleClearConditionType;
  auto* fight = dynamic_cast<DataStageRoomBattle*>(_room->DataMap->CurrentRoom.get());
  bool isStuck = fight && !_room->IsRoomClear && !_room->IsGameOver && !_room->PlayerManager->IsAllDie();
  // A completed stage leaves the room stuck whatever its goal. Otherwise the goal must need
  // enemies, with none alive, none still to spawn and no target gimmicks left.
  if (isStuck && !_room->Stage->IsComplete()) {
    auto goal = fight->ClearConditionType;
    bool needsEnemies = goal != ReachGoal && goal != Survive && goal != Collect;
    isStuck = needsEnemies && !_room->EnemyManager->IsExistEnemy() && _room->Stage->IsSpawnComplete() &&
              !_room->Stage->BackgroundManager->ExistTargetGimmicks();
  }
  // Only an unbroken wait counts: 19 stuck seconds followed by one frame with an enemy start again
  // from 0. So past the limit the room is stuck in this very frame, and fight is not null below.
  _idleSeconds = isStuck ? _idleSeconds + Time::Delta() : 0;
  if (_idleSeconds > patience)
    Breach("a room that is over ends", fmt::format("it waits for {}", EnumName(fight->ClearConditionType)));
}

void BattleLaws::Breach(const char* law, std::string_view what) {
  // The law's text is the key, so a second breach of it in the same room is silent even with other
  // details. The set keeps a view of that text, so callers must pass string literals or text that
  // lives as long.
  if (_broken.insert(law).second) Report(fmt::format("{}: {} ({})", law, what, WhatMeets(*_room)));
}

}  // namespace Korvane
