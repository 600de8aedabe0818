/*
 * Decides which timed effects take hold of one character, keeps those that run, and lets go of
 * them when they end. A new effect passes the refusal checks, then the overlap rules against a
 * running one of the same skill, and only then joins the list and begins. Each frame the
 * cool-downs and a boss's resistances run down before the effects are updated. The flags other
 * code reads are worked out from the list, so they must be refreshed after it changes. Removal
 * calls OnDestroy while the effect is still listed, because effects ask the manager what else is
 * running.
 */
#include "battle/time_effects/time_effect_manager.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_time.h"
#include "battle/time_effects/time_effect_kinds.h"
#include "core/analytics/analytics.h"
#include "data/characters/data_character_enemy.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "master/config_masters.h"

namespace Korvane {

namespace {

// Crowd control goes by what it does: a boss gets rid of each kind by itself.
std::string GetCCNameString(const DataTimeEffect& data) {
  // A CC row naming Stun gives "CCStun" and one naming Freeze "CCFreeze", so each has its own time
  // in _ignoreList. All changes of move speed share one name, whatever their parameter.
  return data.EffectType == E_TimeEffect::MoveSpeed ? "MoveSpeed"
                                                    : EnumName(data.EffectType) + data.Master->SkillTypeParam;
}

bool IsSlow(const DataTimeEffect& data) {
  // The sign depends on the parameter: "Down" with 300 slows, and so does -300 without "Down", but
  // "Down" with -300 doesn't.
  auto& row = *data.Master;
  return data.EffectType == E_TimeEffect::MoveSpeed &&
         (row.SkillTypeParam == "Down" ? row.SkillValue > 0 : row.SkillValue < 0);
}

bool IsDebuff(const DataTimeEffect& data) {
  return IsSlow(data) || data.EffectType == E_TimeEffect::DotDamage;
}

void Pass(std::map<std::string, float>& times, float delta) {
  // Entries at zero or below are erased, so whoever asks whether a time is still running only has
  // to look for its name.
  for (auto& [name, time] : times) time -= delta;
  std::erase_if(times, [](auto& entry) { return entry.second <= 0; });
}

}  // namespace

TimeEffectManager::TimeEffectManager(GoCharacterBase& character) : _targetCharacter(character) {}

bool TimeEffectManager::Does(const DataTimeEffect& data, E_TimeEffect type) {
  // The same state can come from a row of its own type or from a CC row that names it. Asking for
  // EffectType alone would miss the second.
  return data.EffectType == type ||
         (data.EffectType == E_TimeEffect::CC && data.Master->SkillTypeParam == EnumName(type));
}

bool TimeEffectManager::IsCC(const DataTimeEffect& data) {
  switch (data.EffectType) {
    case E_TimeEffect::Stun:
    case E_TimeEffect::Freeze:
    case E_TimeEffect::Snare:
    case E_TimeEffect::Airborne:
    case E_TimeEffect::CC:
    case E_TimeEffect::Confusion:
      return true;
    case E_TimeEffect::MoveSpeed:
      return data.Master->SkillValue < 0;  // who withstands crowd control is still slowed by "Down"
    default:
      return false;
  }
}

bool TimeEffectManager::IsBoss() const {
  auto* enemy = dynamic_cast<const DataCharacterEnemy*>(_targetCharacter->Data.get());
  return enemy && enemy->Grade == E_EnemyGrade::Boss;
}

// ── Whether one takes hold ──

bool TimeEffectManager::IsRefused(const DataTimeEffect& data) const {
  // Some enemies fall with hit points left. A hero may be revived as he falls.
  bool isFalling = _targetCharacter->MyTeam() == E_Team::Enemy && _targetCharacter->IsInDieProcess();
  // The chance comes last, so no number is drawn for an effect that is refused anyway.
  return _targetCharacter->IsDie() || isFalling || IsIgnoreCheck(data) ||
         _coolDownTimeDic.contains(data.Master->SkillId) || !CheckProb(data);
}

bool TimeEffectManager::IsImmune(const DataTimeEffect& data) const {
  // Kept apart from the other checks because ApplyTransferData asks for this alone: effects that
  // are carried over don't face the rest again.
  return (_targetCharacter->IgnoreStun && Does(data, E_TimeEffect::Stun)) ||
         (_targetCharacter->IgnoreFreeze && Does(data, E_TimeEffect::Freeze));
}

bool TimeEffectManager::IsIgnoreCheck(const DataTimeEffect& data) const {
  if (IsImmune(data)) return true;
  auto& character = *_targetCharacter;
  if (IsCC(data) && (character.IgnoreCC || _ignoreList.contains(GetCCNameString(data)))) return true;
  if (IsSlow(data) && character.IgnoreMoveSpeedDown) return true;
  // From here on only damage over time is left. It is kept out by a resistance to its type or by
  // invincibility, for which heroes have a test of their own.
  if (data.EffectType != E_TimeEffect::DotDamage) return false;
  if (character.IsIgnoreDotDamage(DotDamageTypeOf(data))) return true;
  auto* hero = dynamic_cast<GoCharacterHero*>(&character);
  return hero ? hero->IsInvincibleForTimeEffect() : character.IsInvincibility();
}

bool TimeEffectManager::CheckProb(const DataTimeEffect& data) const {
  int chance = IsBoss() ? data.Master->ProbForBoss : data.Master->Prob;
  // The chance is out of 1000. With 250 the draws 0 to 249 succeed; 0 never does, and from 1000 up
  // nothing is drawn.
  return chance > 999 || chance > Random::Range(0, 1000);
}

Shared<TimeEffectBase> TimeEffectManager::Apply(Shared<DataTimeEffect> data) {
  // Null comes back not only for a refusal but also when a running effect has absorbed this one or
  // a chain skill has taken its place.
  if (IsRefused(*data)) return nullptr;
  auto effect = CreateTimeEffect(*data);
  // Its own row's come first, or another of its kind that came before would let them pile up.
  auto stack = StackOf(*data);
  auto existing = std::ranges::find_if(_currentEffects,
                                       [&](auto& other) { return IsIdenticalSkill(*data, *other->Data); });
  // The oldest of its own stack, else the first effect of an identical skill, else none.
  Effect same = !stack.empty() ? stack.front() : existing == _currentEffects.end() ? nullptr : *existing;
  // The running effect decides this, not the new one.
  if (same && same->Data->OverlapType == E_TimeEffectOverlapType::NotAllow) return nullptr;
  // Comes before the overlap rules, so the additional skill is applied even if this effect is then
  // merged into another. It goes through Apply and may change the list, so the iterator found
  // above can't be used after it; same holds its effect by itself.
  if (effect->AutoExecuteAddSkill()) ProcessNewTimeEffect(data->Master->AddSkillId, *data);
  if (same && same->Data->OverlapType == data->OverlapType && Combine(data, same)) return nullptr;

  ApplyTimeEffect(data, effect, 0);
  // Only after the effect has begun, since the stat kinds measure their amounts in Apply and would
  // report zero before it.
  OnEffectApply.Publish({data, effect->GetResultValues()});
  UpdateCoolDownTime(*data);
  UpdateCacheValues();
  return effect;
}

// True means that the new effect is dealt with and mustn't be applied. Overwrite removes the
// running one whatever its id, IdOverwrite only one with the same id; otherwise the two run side
// by side.
bool TimeEffectManager::Combine(const Shared<DataTimeEffect>& data, const Effect& existing) {
  bool sameId = IsIdenticalSkillId(*data, *existing->Data);
  switch (data->OverlapType) {
    case E_TimeEffectOverlapType::Overwrite:
      RemoveTimeEffect(existing);
      return false;
    case E_TimeEffectOverlapType::IdOverwrite:
      if (sameId) RemoveTimeEffect(existing);
      return false;
    case E_TimeEffectOverlapType::IdStackable:
      return sameId && Stack(data, existing);
    default:
      return false;
  }
}

bool TimeEffectManager::Stack(const Shared<DataTimeEffect>& data, const Effect& existing) {
  auto& row = *data->Master;
  // Counts the new one too. With a maximum of 3 and two running, the third makes the stack full:
  // if its chain skill can be started, the stack is cleared and the third itself never begins.
  int count = static_cast<int>(StackOf(*data).size()) + 1;
  if (count == row.StatckableMaxStack &&
      data->ChainSkillCondition == E_TimeEffectChainSkillCondition::StackableMax &&
      ProcessNewTimeEffect(row.ChainSkillId, *data)) {
    ClearStack(*data);
    return true;
  }
  if (existing->Merge(*data)) {
    UpdateCoolDownTime(*data);
    return true;
  }
  auto stack = StackOf(*data);
  // The list keeps the order of arrival, so the front is the oldest. With a maximum of 3 and three
  // running, 3 + 1 > 3 and the oldest makes room.
  if (static_cast<int>(stack.size()) + 1 > row.StatckableMaxStack && !stack.empty())
    RemoveTimeEffect(stack.front());
  return false;
}

std::vector<TimeEffectManager::Effect> TimeEffectManager::StackOf(const DataTimeEffect& data) const {
  std::vector<Effect> stack;
  for (auto& effect : _currentEffects)
    if (IsIdenticalSkill(data, *effect->Data) && IsIdenticalSkillId(data, *effect->Data))
      stack.push_back(effect);
  return stack;
}

bool TimeEffectManager::ProcessNewTimeEffect(const NullableString& skillId, const DataTimeEffect& data) {
  auto row = skillId.empty() ? nullptr : TimeEffectMaster::GetOrDefault(skillId);
  // False for an empty or unknown id and for a skill that is cooling down. True says only that
  // Apply was called, which may still refuse the effect by chance or resistance.
  if (!row || _coolDownTimeDic.contains(skillId)) return false;
  auto added = std::make_shared<DataTimeEffect>(row, 1);
  added->CustomValueByExternal = data.CustomValueByExternal;
  Apply(added);
  return true;
}

// ── From beginning to end ──

void TimeEffectManager::ApplyTimeEffect(Shared<DataTimeEffect> data, const Effect& effect,
                                        float currentLifeTime) {
  effect->Initialize(*this, std::move(data), *_targetCharacter, currentLifeTime);
  // Listed before it begins, because an effect may ask the manager about itself or take itself out
  // during Apply. The counter tells a running Update that the list is no longer the one it walks
  // through.
  _currentEffects.push_back(effect);
  ++_changes;
  effect->Apply();
  // Both are held weakly: the effect owns this subscription, so a strong pointer to it would keep
  // it alive for good.
  effect->OnComplete.Subscribe([self = weak_from_this(), ended = std::weak_ptr(effect)] {
    auto manager = self.lock();
    auto alive = ended.lock();
    if (manager && alive) manager->Complete(alive);
  });
}

void TimeEffectManager::Complete(const Effect& effect) {
  // An effect that was overwritten or taken out earlier may still report its end; it must not
  // start its chain skill then.
  if (!_targetCharacter || !Holds(*effect)) return;
  auto data = effect->Data;
  // A boss withstands this kind for a while after it has run out, unless Param2 says otherwise.
  // The entry is made before the chain skill is tried, so a chained crowd control of the same name
  // is already refused.
  if (IsBoss() && IsCC(*data) && data->Master->Param2 == 0)
    _ignoreList[GetCCNameString(*data)] = GlobalConfigMaster::GetFloat("BossCCIgnoreTime", 5);
  RemoveTimeEffect(effect);
  if (data->ChainSkillCondition == E_TimeEffectChainSkillCondition::DurationEnd &&
      ProcessNewTimeEffect(data->Master->ChainSkillId, *data))
    ClearStack(*data);
  OnEffectClear.Publish(data);
}

bool TimeEffectManager::Holds(const TimeEffectBase& effect) const {
  return std::ranges::any_of(_currentEffects, [&](auto& other) { return other.get() == &effect; });
}

void TimeEffectManager::RemoveTimeEffect(const Effect& effect) {
  if (!Holds(*effect)) return;
  // The reference may point into the list itself, so a copy keeps the effect alive until it has
  // been erased.
  auto ended = effect;
  ended->OnDestroy();
  ForceRemoveTimeEffect(*ended);
}

// Removes without OnDestroy. Called directly, it suits only an effect that has nothing to take
// back; others go through RemoveTimeEffect.
void TimeEffectManager::ForceRemoveTimeEffect(TimeEffectBase& effect) {
  std::erase_if(_currentEffects, [&](auto& other) { return other.get() == &effect; });
  ++_changes;
  UpdateCacheValues();
}

void TimeEffectManager::ClearStack(const DataTimeEffect& data) {
  // Goes through a copy, since each removal changes the list.
  for (auto& effect : std::vector(_currentEffects))
    if (effect->Data->OverlapType == E_TimeEffectOverlapType::IdStackable &&
        IsIdenticalSkillId(data, *effect->Data)) {
      RemoveTimeEffect(effect);
      effect->EndIcon();
    }
}

void TimeEffectManager::RemoveTimeEffectBySkillId(std::string_view skillId) {
  // These go without a chain skill and without OnEffectClear, which Complete alone sees to.
  for (auto& effect : std::vector(_currentEffects))
    if (effect->Data->Master->SkillId == skillId) RemoveTimeEffect(effect);
}

void TimeEffectManager::ClearIf(const std::function<bool(const DataTimeEffect&)>& goes) {
  // The copy keeps the effects alive and the loop valid while their ending changes the list.
  for (auto& effect : std::vector(_currentEffects))
    if (goes(*effect->Data)) effect->ForceRelease();
}

void TimeEffectManager::Clear() {
  ClearIf([](auto&) { return true; });
}

void TimeEffectManager::ClearByType(E_TimeEffect type) {
  ClearIf([type](auto& data) { return data.EffectType == type; });
}

void TimeEffectManager::ClearByData(const Shared<DataTimeEffect>& data) {
  // Compares addresses: another effect made from the same row stays.
  ClearIf([&](auto& other) { return &other == data.get(); });
}

void TimeEffectManager::ClearDebuff() {
  auto* hero = dynamic_cast<GoCharacterHero*>(_targetCharacter.Get());
  // Only slows and damage over time go; stuns and other crowd control stay. For a hero each
  // cleared effect is logged as its own event.
  ClearIf([hero](auto& data) {
    if (!IsDebuff(data)) return false;
    if (hero)
      Analytics::FirebaseEventLogger.LogCustomCharacterEvent(
          "Battle_DebuffClear", hero->DataHero->Master->id,
          {{.StringParamName = "EffectType", .StringParam = EnumName(data.EffectType)}});
    return true;
  });
}

void TimeEffectManager::Play() {
  // A second Play would otherwise leave two subscriptions, and time would pass twice as fast.
  Stop();
  _update = EveryLateFrame().Subscribe([this] { Update(); });
  _update.AddTo(_targetCharacter->Life());
}

void TimeEffectManager::Update() {
  if (_currentEffects.empty() && _coolDownTimeDic.empty() && _ignoreList.empty()) return;
  // Keeps the manager alive to the end of the frame, whatever an effect sets off.
  auto self = shared_from_this();
  float delta = BattleTime::GetDeltaTime(_targetCharacter->MyTeam());
  Pass(_ignoreList, delta);
  Pass(_coolDownTimeDic, delta);
  // What comes after a change has its turn in the next frame.
  int changes = _changes;
  // Stops at the first change, as the positions have shifted. If the first of three effects ends,
  // the other two are updated in the next frame.
  for (size_t i = 0; i < _currentEffects.size() && changes == _changes; ++i) {
    auto effect = _currentEffects[i];
    effect->OnUpdate();
  }
}

// ── What they come to ──

void TimeEffectManager::UpdateCoolDownTime(const DataTimeEffect& data) {
  if (data.Master->CoolDown > 0) _coolDownTimeDic[data.Master->SkillId] = data.Master->CoolDown;
}

void TimeEffectManager::UpdateCacheValues() {
  auto any = [this](auto condition) {
    return std::ranges::any_of(_currentEffects, [&](auto& effect) { return condition(*effect->Data); });
  };
  auto does = [&](E_TimeEffect type) { return any([type](auto& data) { return Does(data, type); }); };
  // The order matters: IsFreeze and IsShielded are set before the flags that are built from them.
  IsFreeze = does(E_TimeEffect::Freeze);
  IsSnare = does(E_TimeEffect::Snare);
  IsCantControlState = IsFreeze || does(E_TimeEffect::Stun);
  IsShielded = does(E_TimeEffect::ShieldByHpRate);
  IsInvincibility = does(E_TimeEffect::Invincibility) || IsShielded;
  IsSilenceShootSE = does(E_TimeEffect::SilenceShootSE);
  IsCCDotState = does(E_TimeEffect::DotDamage);
  IsCCState = any(&TimeEffectManager::IsCC);
}

bool TimeEffectManager::IsExistDotDamage(E_DotDamageType type) const {
  return std::ranges::any_of(_currentEffects, [type](auto& effect) {
    return effect->Data->EffectType == E_TimeEffect::DotDamage && DotDamageTypeOf(*effect->Data) == type;
  });
}

bool TimeEffectManager::IsDoneByOther(const TimeEffectBase& effect, E_TimeEffect type) const {
  return std::ranges::any_of(_currentEffects,
                             [&](auto& other) { return other.get() != &effect && Does(*other->Data, type); });
}

bool TimeEffectManager::IsLogicResumable(const TimeEffectBase& current) const {
  using enum E_TimeEffect;
  // Snare and confusion don't count here, nor does the effect that is just ending.
  return std::ranges::none_of(std::array{Stun, Freeze, Airborne},
                              [&](auto type) { return IsDoneByOther(current, type); });
}

bool TimeEffectManager::HoldsCharacter() const {
  return std::ranges::any_of(_currentEffects, &TimeEffectBase::HoldsTarget);
}

// ── On the way to another hero or room ──

TimeEffectTransferData TimeEffectManager::GetTransferData() const {
  // The two lists belong together by position, so both must grow in the same step. A boss's
  // resistances aren't carried over.
  TimeEffectTransferData transfer;
  for (auto& effect : _currentEffects) {
    transfer.TransferDataTimeEffects.push_back(effect->Data);
    transfer.TransferTimeEffectsLifeTime.push_back(effect->CurrentLifeTime());
  }
  transfer.TransferCoolDownTimeDic = _coolDownTimeDic;
  return transfer;
}

void TimeEffectManager::ApplyTransferData(const TimeEffectTransferData& transferData, bool applyTagFilter) {
  auto passes = [=, this](auto& data) {
    return (!applyTagFilter || data->TransferWhenTagged()) && !IsImmune(*data);
  };
  auto& passing = transferData.TransferDataTimeEffects;
  if (std::ranges::none_of(passing, passes)) return;
  // A hero who is tagged back in may still have what he had passed on.
  for (auto& data : passing)
    if (passes(data)) RemoveTimeEffectBySkillId(data->Master->SkillId);
  // Bypasses Apply, so chance, cool-down, overlap and additional skill aren't gone through again.
  // An effect that had run for 4 seconds goes on from 4.
  for (size_t i = 0; i < passing.size(); ++i)
    if (passes(passing[i]))
      ApplyTimeEffect(passing[i], CreateTimeEffect(*passing[i]),
                      transferData.TransferTimeEffectsLifeTime.at(i));
  for (auto& [skillId, time] : transferData.TransferCoolDownTimeDic) _coolDownTimeDic[skillId] = time;
  // ApplyTimeEffect doesn't refresh the flags, so it is done once for all of them.
  UpdateCacheValues();
}

}  // namespace Korvane
