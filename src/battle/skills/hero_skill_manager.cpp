/*
 * Keeps two lists for one hero: the skills it holds, merged by key, and the handlers that carry
 * out their effects. Initialize fills both for a room, relics add and remove entries later, and
 * ApplySkill decides whether a new handler displaces an earlier one. A cache of missile skills is
 * derived from the first list and rebuilt when that changes. Initialize ends with a recount, while
 * AddSkillByRelic and RemoveSkillByRelic don't call Recount themselves.
 */
#include "battle/skills/hero_skill_manager.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/character_status_hero.h"
#include "battle/skills/hero_skill_apply_handler.h"
#include "data/characters/units.h"

namespace Korvane {
namespace {

const NullableString& KeyOf(const DataHeroSkill& skill) { return skill.Master->HeroSkillId; }

template <class List>
auto FindKey(List& skills, const DataHeroSkill& skill) {
  return std::ranges::find_if(skills, [&](auto& other) { return KeyOf(*other) == KeyOf(skill); });
}

}  // namespace

HeroSkillManager::HeroSkillManager(GoCharacterHero& hero) : _targetHero(&hero) {}
HeroSkillManager::~HeroSkillManager() = default;

// The first of a key is copied, so that later merges change the list's own object and not the
// caller's.
void HeroSkillManager::TryAddList(HeroSkills& list, const DataHeroSkill& target) {
  auto held = FindKey(list, target);
  if (held != list.end())
    (*held)->Merge(target);
  else
    list.push_back(target.Copy());
}

HeroSkillManager::HeroSkills HeroSkillManager::MergeSkills(const HeroSkills& skills) {
  HeroSkills merged;
  for (auto& skill : skills) TryAddList(merged, *skill);
  return merged;
}

void HeroSkillManager::Initialize(const HeroSkills& selectSkills) {
  // The partner's Initialize may have run first and put extra skills here along with their
  // handlers. They are set aside so that the loop below doesn't apply them a second time, and
  // merged back after it.
  auto fromPartner = std::exchange(_skills, {});  // at work already
  auto& hero = *_targetHero->DataHero;
  for (auto& skill : hero.HeroSkills) _skills.push_back(skill->Copy());
  for (auto& ability : hero.Abilities) {
    if (!ability->IsActive || ability->SkillType != E_AbilitySkillType::HeroSkill) continue;
    if (auto row = HeroSkillMaster::GetOrDefault(ability->SkillId))
      TryAddList(_skills, DataHeroSkill(row));
    else
      LogError("HeroSkill not found : {}", ability->SkillId);
  }
  for (auto& skill : selectSkills) TryAddList(_skills, *skill);
  std::vector<Handler> handlers;
  // Runs over a copy, so the loop stays valid should applying a skill alter the list. With false,
  // whatever a relic gives only once isn't given again in every room.
  for (auto& skill : HeroSkills(_skills))
    if (auto handler = ApplySkill(skill, false)) handlers.push_back(handler);
  for (auto& skill : fromPartner) TryAddList(_skills, *skill);
  for (auto& handler : handlers) {
    // Extras wait until the list is whole again, as AddExtraSkillOf checks there whether one is
    // already at its maximum level.
    AddExtraSkillOf(*handler, false);
    // The partner has the run's skills too, and gets theirs by itself.
    if (!handler->ExtraHeroSkill() || FindKey(selectSkills, *handler->Data) != selectSkills.end()) continue;
    if (auto* partner = BattleManager::Instance()->PlayerManager->PartnerOf(_targetHero.Get()))
      partner->HeroSkillManager->AddExtraSkillOf(*handler, false);
  }
  UpdateMissileSkills();
  Recount();
  // After Recount, so that the attack is read with this hero's handlers all counted.
  for (auto& handler : _applyHandlerList) handler->MeasureAttack();
}

// An extra already at its maximum is passed over quietly, where AddSkillByRelic would log an
// error. That method calls this one again, so an extra that brings an extra of its own is followed
// too.
void HeroSkillManager::AddExtraSkillOf(const HeroSkillApplyHandler& handler, bool isFirstApply) {
  auto extra = handler.ExtraHeroSkill();
  if (!extra) return;
  auto held = FindKey(_skills, *extra);
  if (held == _skills.end() || !(*held)->IsMaxLevel()) AddSkillByRelic(extra, isFirstApply);
}

// ── Applying ──

bool HeroSkillManager::Replace(const Handler& rival, const HeroSkillApplyHandler& handler) {
  // Only a strictly greater value wins. By level, a new 3 displaces a 2, but a new 2 leaves the
  // old 2 in place and the new handler is given up.
  if (rival->CompareValue() >= handler.CompareValue()) return false;
  rival->Release();
  rival->TakeBack();
  std::erase(_applyHandlerList, rival);
  return true;
}

HeroSkillManager::Handler HeroSkillManager::ApplySkill(Shared<DataHeroSkill> data, bool isFirstApply) {
  auto handler = HeroSkillApplyHandler::Generate(data);
  if (!handler) {
    LogError("Handler not found : {}", KeyOf(*data));
    return nullptr;
  }
  // Before any rival makes room for it.
  if (!data->CheckWeaponLimit(*_targetHero->DataHero)) {
    LogTrace("Weapon type not available for : {}", data->Master->SkillId);
    return nullptr;
  }
  auto sameKey = std::ranges::find_if(_applyHandlerList,
                                      [&](auto& other) { return KeyOf(*other->Data) == KeyOf(*data); });
  // A Shared copy, so the rival can still be asked below after Replace has taken it off the list.
  Handler rival = sameKey == _applyHandlerList.end() ? nullptr : *sameKey;
  if (rival && !rival->IsOverlapSameId()) {
    if (!Replace(rival, *handler)) return nullptr;
    LogTrace("Removing duplicate ID :{}", KeyOf(*data));
    // What has been merged counts now.
    if (auto held = FindKey(_skills, *data); held != _skills.end()) handler->Data = *held;
  }
  // A guard skill counts as first even if the caller says otherwise, unless a guard rival of the
  // same key was found. Then it is first only when the caller says so and the SkillId differs, so
  // a higher level under the same SkillId doesn't count as new.
  bool isFirst = isFirstApply || handler->IsGuardSkill();
  if (rival && handler->IsGuardSkill())
    isFirst = !rival->IsGuardSkill() ||
              (isFirstApply && rival->Data->Master->SkillId != handler->Data->Master->SkillId);

  // A displaced rival of the same key is off the list by now, so what this finds is another skill
  // of the type or one that may stay beside it.
  if (auto sameType = GetHeroSkillApplyHandlerByType(data->SkillType);
      sameType && !sameType->IsOverlapSameType()) {
    if (!Replace(sameType, *handler)) return nullptr;
    LogTrace("Removing duplicate type :{}", data->Master->SkillId);
  }
  // Set before Apply, so the flag is in place when the effects are given.
  if (_enhancedTypes.contains(data->SkillType)) handler->Data->IsEnhanced = true;
  handler->Apply(*_targetHero, isFirst);
  LogTrace("{} apply skill {}, {}, level : {}", _targetHero->DataHero->Master->id, KeyOf(*data),
           data->Master->SkillId, data->Level);
  // Joins the list only after Apply, so a search of the handlers during Apply doesn't find the new
  // one.
  _applyHandlerList.push_back(handler);
  return handler;
}

void HeroSkillManager::AddSkillByRelic(Shared<DataHeroSkill> data, bool isFirstApply) {
  if (auto held = FindKey(_skills, *data); held != _skills.end() && (*held)->IsMaxLevel()) {
    LogError("Already max level : {}", KeyOf(*data));
    return;
  }
  // The list merges this copy, but the handler below starts with the relic's own data. A skill
  // that bears its own kind beside it thus gets one handler for each copy; one that displaces its
  // rival takes the merged data.
  TryAddList(_skills, *data);
  UpdateMissileSkills();
  if (auto handler = ApplySkill(data, isFirstApply)) AddExtraSkillOf(*handler, isFirstApply);
}

void HeroSkillManager::RemoveSkill(const Shared<DataHeroSkill>& data) {
  auto held = FindKey(_skills, *data);
  if (held == _skills.end()) {
    LogError("Removing an invalid skill : {}", KeyOf(*data));
    return;
  }
  // A MergeCount of 0 means nothing was merged in, so the entry itself goes. From 1 on, only this
  // copy is taken out of it.
  if ((*held)->MergeCount < 1)
    _skills.erase(held);
  else
    (*held)->DeMerge(*data);
  UpdateMissileSkills();
}

// Releases all handlers of the type, whatever their key, and applies the skills of that type still
// in the list again. One that the removed skill had displaced can come back this way.
void HeroSkillManager::RemoveSkillByRelic(Shared<DataHeroSkill> data) {
  RemoveSkill(data);
  auto& status = *_targetHero->StatusHero;
  int hp = status.Hp();
  Handler removed;
  // Runs over a copy, as the loop erases from the list itself.
  for (auto& handler : std::vector(_applyHandlerList)) {
    if (handler->Data->SkillType != data->SkillType) continue;
    if (KeyOf(*handler->Data) == KeyOf(*data)) removed = handler;
    handler->Release();
    std::erase(_applyHandlerList, handler);
  }
  LogTrace("Hero {} removed {}", _targetHero->DataHero->Master->id, KeyOf(*data));
  for (auto& skill : HeroSkills(_skills))
    if (skill->SkillType == data->SkillType) ApplySkill(skill, false);
  // Those of its type that stay were off for a moment, and must not cost hit points.
  status.SetHp(hp);
  if (!removed) return;
  // Only the removed skill gives back what it brought the run; the others of its type are still
  // held.
  removed->TakeBack();
  auto extra = removed->ExtraHeroSkill();
  // An extra goes the same way, and any extra of its own after it, as long as the list still holds
  // them.
  if (extra && FindKey(_skills, *extra) != _skills.end()) RemoveSkillByRelic(extra);
}

// A skill that came twice counts as one of both levels, as it will in the next room.
void HeroSkillManager::JoinLevels() {
  // If the list has a key at level 2 and two handlers share it, the first gets status level 2 and
  // the second 0, so the level isn't counted twice.
  std::set<std::string_view> known;
  for (auto& handler : _applyHandlerList) {
    auto held = FindKey(_skills, *handler->Data);
    if (held == _skills.end() || !handler->IsOverlapSameId()) continue;
    handler->SetStatusLevel(known.insert(KeyOf(*handler->Data)).second ? (*held)->Level : 0);
  }
}

void HeroSkillManager::Recount() {
  // Levels are joined first, so that the status recount works with them, and the handlers come
  // last, when the status is up to date.
  JoinLevels();
  _targetHero->StatusHero->RecountHeroSkills();
  for (auto& handler : _applyHandlerList) handler->Recount();
}

void HeroSkillManager::Reset() {
  // The list is emptied before the first release, so nothing that a release sets off finds a
  // handler here.
  for (auto& handler : std::exchange(_applyHandlerList, {})) handler->Release();
  _skills.clear();
  // An empty list, not a missing one: GetMissileSkills then returns no skills without building
  // them anew.
  _cachedMissileSkills.emplace();
}

// ── Asking ──

HeroSkillManager::Handler HeroSkillManager::GetHeroSkillApplyHandlerByType(E_HeroSkillType type) const {
  auto found = std::ranges::find_if(_applyHandlerList,
                                    [type](auto& handler) { return handler->Data->SkillType == type; });
  return found == _applyHandlerList.end() ? nullptr : *found;
}

void HeroSkillManager::SetEnhanceByType(E_HeroSkillType type, bool isEnhanced) {
  if (isEnhanced)
    _enhancedTypes.insert(type);
  else
    _enhancedTypes.erase(type);
  for (auto& handler : _applyHandlerList)
    if (handler->Data->SkillType == type) handler->Data->IsEnhanced = isEnhanced;
}

const std::vector<Shared<DataMissileSkill>>& HeroSkillManager::GetMissileSkills() {
  if (!_cachedMissileSkills) UpdateMissileSkills();
  // A reference into the cache, good only until the next UpdateMissileSkills or Reset.
  return *_cachedMissileSkills;
}

void HeroSkillManager::UpdateMissileSkills() {
  auto& hero = *_targetHero->DataHero;
  auto& missileSkills = _cachedMissileSkills.emplace();
  for (auto& skill : _skills) {
    // The weapon is checked here too, since a skill that ApplySkill turned down for it remains in
    // the list.
    if (skill->SkillType != E_HeroSkillType::Missile || !skill->CheckWeaponLimit(hero)) continue;
    auto group = DataMissileSkillGroup(skill->Master->SkillId, skill->Level).Skills;
    missileSkills.insert(missileSkills.end(), group.begin(), group.end());
  }
  if (!hero.DataEquipWeapon || !hero.DataEquipWeapon->IsCloseRangeWeapon()) return;
  auto diagonal = std::ranges::find(missileSkills, E_MissileSkillType::MissileAddDiagonal,
                                    [](auto& skill) { return skill->SkillType; });
  if (diagonal == missileSkills.end()) return;
  std::array rates{(*diagonal)->Param4, (*diagonal)->Param5, (*diagonal)->Param6};
  // Level 1 reads Param4, level 2 Param5 and level 3 Param6. A level of 0 counts as 1, and one of
  // 5 as 3.
  auto level = std::clamp<size_t>(static_cast<size_t>((*diagonal)->Level), 1, rates.size());
  MissileScaleModifier = ConvertIntToRate(rates[level - 1]);
}

}  // namespace Korvane
