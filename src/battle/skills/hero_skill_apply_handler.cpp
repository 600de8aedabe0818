/*
 * Creates the handler for a relic's skill and holds what the handlers have in common. Generate
 * finds the kind by type and makes the handler; Apply then ties it to a hero, gives status skills
 * and, the first time, the penalty. Derived handlers add listeners and undo steps to that. Release
 * ends what the hero was given, while TakeBack removes the penalty, which outlasts a Release. The
 * rest are helpers for limits, cooldowns, script ids, damage and effects; those that read the
 * hero's stats need an Apply before them.
 */
#include "battle/skills/hero_skill_apply_handler.h"

#include <charconv>

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/skills/hero_skill_kinds.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "data/run/data_stage_penalty.h"
#include "data/run/data_world.h"
#include "engine/core/random.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {
namespace {

// Built once from the families into a table indexed by enum value, with null where no family names
// the type. The table points into the families' arrays, so these must be static. An index past the
// end gives null as well.
const HeroSkillKind* KindOf(E_HeroSkillType type) {
  static const auto kinds = [] {
    size_t last = 0;
    for (auto type : EnumValues<E_HeroSkillType>()) last = std::max(last, static_cast<size_t>(type));
    std::vector<const HeroSkillKind*> byType(last + 1);
    for (auto family :
         {StatSkills(),        DamageIntakeSkills(), WeaponSkills(),     ConditionalStatSkills(),
          AttackCountSkills(), EnemyMissileSkills(), HitSkills(),        KillSkills(),
          AttackSkills(),      RepeatSkills(),       PeriodicalSkills(), RewardSkills(),
          TimeStopSkills(),    GuardianSkills(),     CompanionSkills(),  PartnerSkills(),
          DistanceSkills(),    RoomSkills(),         RunCountSkills(),   HealSkills(),
          TagSkills()})
      for (auto& kind : family) byType[static_cast<size_t>(kind.Type)] = &kind;
    return byType;
  }();
  auto index = static_cast<size_t>(type);
  return index < kinds.size() ? kinds[index] : nullptr;
}

// A script of that key is there.
bool HasScript(const std::string& key) {
  return !MissileScriptMaster::Where<&MissileScriptMaster::Key>(key).empty();
}

// One of the scripts that "_Random" stands for.
std::string PickRandomScript(const std::string& id) {
  std::vector<std::string_view> keys;
  for (auto& row : MissileScriptMaster::GetList()) {
    std::string_view key = row->Key;
    // A key may stand in several rows; it is taken once, so that each script has one place in the
    // draw. The views point into the rows, so no text is copied until the pick.
    if (key.find(id) != key.npos && key.find("_Move") == key.npos && key.find("_Enhanced") == key.npos &&
        std::ranges::find(keys, key) == keys.end())
      keys.push_back(key);
  }
  return keys.empty()
             ? id
             : std::string(keys[static_cast<size_t>(Random::Range(0, static_cast<int>(keys.size())))]);
}

}  // namespace

Shared<HeroSkillApplyHandler> HeroSkillApplyHandler::Generate(Shared<DataHeroSkill> skill) {
  auto* kind = KindOf(skill->SkillType);
  if (!kind) return nullptr;
  auto handler = kind->Make();
  // Set only now, so a handler's constructor can't read its skill or row yet.
  handler->Data = std::move(skill);
  return handler;
}

HeroSkillApplyHandler::HeroSkillApplyHandler() = default;
HeroSkillApplyHandler::~HeroSkillApplyHandler() = default;

// Any lets a skill overlap with itself, OtherSkills just with different skills of its type,
// OtherTypes with neither. For handlers from Generate the kind can't be null, since an unknown
// type gets no handler.
bool HeroSkillApplyHandler::IsOverlapSameId() const {
  return KindOf(Data->SkillType)->Overlap == SkillOverlap::Any;
}
bool HeroSkillApplyHandler::IsOverlapSameType() const {
  return KindOf(Data->SkillType)->Overlap != SkillOverlap::OtherTypes;
}

void HeroSkillApplyHandler::Apply(GoCharacterHero& hero, bool isFirstApply) {
  _hero = &hero;
  // Derived handlers must call this Apply before they give status skills of their own, or the
  // clear would drop those from the list and Release would leave them on the hero.
  _additionalStatusSkills.clear();
  if (!Row().StatusSkill.empty()) GiveStatusSkills(Row().StatusSkill, isFirstApply);
  // Both heroes may apply the same relic, so the main hero alone brings the penalty, and not again
  // in later applies.
  if (!isFirstApply || Row().PenaltyKey.empty() || !IsMainHero()) return;
  if (auto row = StagePenaltyMaster::First<&StagePenaltyMaster::Key>(Row().PenaltyKey))
    Battle().Stage->PenaltyManager->Apply(std::make_shared<DataStagePenalty>(row));
  else
    LogError("Penalty not found : {}", Row().PenaltyKey);
}

std::vector<Shared<DataStatusSkill>> HeroSkillApplyHandler::StatusSkills(const NullableString& group) {
  std::vector<Shared<DataStatusSkill>> skills;
  for (auto& row : StatusSkillMaster::Where<&StatusSkillMaster::SkillId>(group))
    skills.push_back(std::make_shared<DataStatusSkill>(row, Data->Level));
  // Remembered for SetStatusLevel, but not yet given to the hero; that and the removal are up to
  // the caller.
  _ownStatusSkills.insert(_ownStatusSkills.end(), skills.begin(), skills.end());
  return skills;
}

void HeroSkillApplyHandler::SetStatusLevel(int level) {
  for (auto& status : _ownStatusSkills) status->Level = level;
}

void HeroSkillApplyHandler::GiveStatusSkills(const NullableString& group, bool isFirstApply) {
  for (auto& status : StatusSkills(group)) {
    _additionalStatusSkills.push_back(status);
    _hero->StatusHero->ApplyHeroSkill(status, isFirstApply);
  }
}

void HeroSkillApplyHandler::Release() {
  // Stops listening first, so no event can add anything while the rest is taken back. This much
  // happens without a hero too.
  StopListening();
  if (!_hero) return;
  for (auto& status : _additionalStatusSkills) _hero->StatusHero->RemoveHeroSkill(status);
  // The list is emptied before the steps run, so a second Release doesn't undo them twice.
  for (auto& undo : std::exchange(_undos, {})) undo();
}

void HeroSkillApplyHandler::TakeBack() const {
  if (Row().PenaltyKey.empty() || !IsMainHero()) return;
  auto& penalties = Battle().DataWorld->StagePenalties();
  auto own = std::ranges::find_if(penalties,
                                  [this](auto& penalty) { return penalty->Master->Key == Row().PenaltyKey; });
  // A share of its own keeps the penalty alive even if it leaves the list that own points into.
  if (own != penalties.end()) Battle().Stage->PenaltyManager->Release(std::shared_ptr(*own));
}

std::optional<int> HeroSkillApplyHandler::ReadId(std::string_view text, std::string_view message) {
  int id = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
  // The whole text must be the number: 12 is read, while 12a, an empty text or a number too large
  // for an int gives nothing.
  if (error == std::errc() && end == text.data() + text.size()) return id;
  LogError("{}{}", message, text);
  return std::nullopt;
}

// ── Who and when ──

BattleManager& HeroSkillApplyHandler::Battle() { return *BattleManager::Instance(); }
PlayerManager& HeroSkillApplyHandler::Players() { return *Battle().PlayerManager; }

bool HeroSkillApplyHandler::IsMainHero() const { return _hero && _hero->DataHero == Battle().HeroMainData(); }
bool HeroSkillApplyHandler::IsControlHero() const { return _hero && _hero == Players().ControlHero(); }
bool HeroSkillApplyHandler::IsWaiting() const {
  return !_hero->IsActive() && !_hero->IsDie() && !Players().ControlHero()->IsDie() &&
         BattleTime::GetTimeScale(_hero->MyTeam()) > 0;
}
GoCharacterHero* HeroSkillApplyHandler::Partner() const { return Players().PartnerOf(_hero.Get()); }
bool HeroSkillApplyHandler::CheckWeaponLimit(const GoCharacterHero& hero) const {
  return Data->CheckWeaponLimit(*hero.DataHero);
}

// Both heroes have the relic; the first who can use it counts.
void HeroSkillApplyHandler::AddCharges(int DataCharacterHero::* charges, int count) const {
  auto& heroes = Players().Heroes();
  auto user = std::ranges::find_if(heroes, [this](auto& hero) { return CheckWeaponLimit(*hero); });
  // Each hero's handler may call this, but only the one whose hero was found adds: if both pass
  // the check, a count of 2 makes 2, not 4.
  if (user != heroes.end() && user->Get() == _hero.Get()) Players().AddCharges(charges, count);
}

bool HeroSkillApplyHandler::CanActive() const {
  if (BattleManager::IsExist() && !Battle().IsGameStarted) return false;
  // A limit of 0 means none. A limit of 3 lets counts 0, 1 and 2 pass; the caller has to call
  // AddActiveCount itself.
  return Row().LimitActiveCount == 0 || _currentActiveCount < Row().LimitActiveCount;
}

bool HeroSkillApplyHandler::Roll(int perMille) { return Random::Range(0, 1001) <= perMille; }

bool HeroSkillApplyHandler::PassCooltime(float seconds) {
  if (Time::Now() - _stampTime < seconds) return false;
  _stampTime = Time::Now();
  return true;
}
bool HeroSkillApplyHandler::PassStrictCooltime(float seconds) {
  // Differs just when exactly the given time has passed: after 2 seconds of 2, PassCooltime lets
  // through and this doesn't. Both share one stamp, which a refused call leaves as it is.
  return Time::Now() - _stampTime != seconds && PassCooltime(seconds);
}

Subscription HeroSkillApplyHandler::TieToRoom(const Subscription& subscription) const {
  return subscription.AddTo(_hero.Life());
}

void HeroSkillApplyHandler::KeepForRoom() {
  // The empty action holds a share of the handler, which keeps it alive until the hero's life
  // ends. One such subscription is enough, so an active one stays.
  if (!_keep.Active()) _keep = TieToRoom(Subscription::FromAction([self = shared_from_this()] {}));
}

// ── Skills that a skill names ──

Shared<DataHeroSkill> HeroSkillApplyHandler::ExtraHeroSkill() const {
  auto& key = Row().SkillId2;
  if (key.empty()) return nullptr;
  if (auto row = HeroSkillMaster::GetOrDefault(key)) return std::make_shared<DataHeroSkill>(row);
  LogTrace("Extra HeroSkillMaster not found : {}", key);
  return nullptr;
}

std::string HeroSkillApplyHandler::GetSkillIdWithLevel(E_ElementType elementType) const {
  std::string id = Row().SkillId;
  if (id.find("_Random") != id.npos) id = PickRandomScript(id);
  if (Data->IsEnhanced) {
    if (HasScript(id + "_Enhanced")) return id + "_Enhanced";
    // A random pick without an enhanced form is final and gets no element or level.
    if (Row().SkillId != id) return id;
  }
  if (elementType != E_ElementType::Neutral)
    if (auto key = id + "_" + EnumName(elementType); HasScript(key)) return key;
  // For the id Arrow at level 2 with an element named Fire, the order is Arrow_Fire, Arrow_2,
  // Arrow. The last is returned without a check.
  auto leveled = id + "_" + std::to_string(Data->Level);
  return HasScript(leveled) ? leveled : id;
}

Shared<DataTimeEffect> HeroSkillApplyHandler::MakeTimeEffect(const std::string& key, int level,
                                                             bool takesAttack,
                                                             std::string_view message) const {
  auto row = TimeEffectMaster::GetOrDefault(key);
  if (!row) {
    LogError("{}{}", message, key);
    return nullptr;
  }
  auto effect = std::make_shared<DataTimeEffect>(row, level);
  if (takesAttack) effect->CustomValueByExternal = _hero->StatusHero->Atk();
  return effect;
}

// ── Missiles ──

std::shared_ptr<DamageParameter> HeroSkillApplyHandler::Marked(std::shared_ptr<DamageParameter> damage) {
  damage->IsRelicDamage = true;
  return damage;
}
std::shared_ptr<DamageParameter> HeroSkillApplyHandler::MeasuredDamage(E_HeroAttackType type, float rate) {
  auto damage = _hero->GetDamageParam(type, rate);
  // The list holds damages weakly and so keeps none alive. Those that nobody else holds are
  // dropped here, or it would grow with each call.
  std::erase_if(_measuredDamages, [](auto& each) { return each.first.expired(); });
  _measuredDamages.emplace_back(damage, type);
  return damage;
}
std::shared_ptr<DamageParameter> HeroSkillApplyHandler::RelicDamage(E_HeroAttackType type, float rate) {
  return Marked(MeasuredDamage(type, rate));
}

void HeroSkillApplyHandler::MeasureAttack() {
  for (auto& [measured, type] : _measuredDamages) {
    auto damage = measured.lock();
    if (!damage) continue;
    auto now = _hero->GetDamageParam(type);
    // The same object is changed, so shooters and listeners that hold it hit with the new values.
    // The relic mark isn't touched.
    damage->UpdateAttack(now->AttackForTimeEffect());
    damage->Critical = now->Critical;
    damage->CriticalDamageRate = now->CriticalDamageRate;
    damage->BossDamageRate = now->BossDamageRate;
    damage->ElementDamageRate = now->ElementDamageRate;
  }
}

std::shared_ptr<MissileShooter> HeroSkillApplyHandler::MakeShooter() const {
  return _hero->CreateMissileShooter();
}

void HeroSkillApplyHandler::Shoot(MissileShooter& shooter, const Shared<DataMissileScript>& script,
                                  const std::shared_ptr<DamageParameter>& damage, glm::vec3 from,
                                  Object* target, std::optional<glm::vec3> direction) {
  MissileShooter::Shot shot{.ShootPos = from, .MissileScript = script, .DamageParameter = damage};
  if (target) {
    shot.Target = target;
    shot.TargetPos = target->Position();
  }
  shot.Direction = direction ? *direction : target ? UnitOf(target->Position() - from) : glm::vec3(0, 0, 1);
  shooter.ShootAsync(std::move(shot)).Forget();
}

GoCharacterEnemy* HeroSkillApplyHandler::NearestEnemy(glm::vec3 position,
                                                      const std::function<bool(GoCharacterEnemy&)>& accept) {
  GoCharacterEnemy* nearest = nullptr;
  int least = std::numeric_limits<int>::max();
  for (auto& enemy : Battle().EnemyManager->FieldEnemies()) {
    if (!enemy) continue;
    // Compared in whole units: 2.9 and 3.2 both become 3, and the earlier in the list stays.
    // accept is asked last, and just for enemies nearer than the best so far, so it doesn't see
    // them all.
    int distance = MathfExt::RoundToEvenInt(glm::distance(position, enemy->Position()));
    if (distance >= least || (accept && !accept(*enemy))) continue;
    nearest = enemy.Get();
    least = distance;
  }
  return nearest;
}

// ── The effect on a character ──

Task<> HeroSkillApplyHandler::AttachEffectAsync(LifePtr<GoCharacterBase> character, bool ignoreRotation) {
  auto& name = Row().AttachEffect;
  if (name.empty() || !character || !character->CharacterRoot) co_return;
  Ptr<Object> anchor = character->CharacterRoot->Parent();
  if (!anchor) co_return;
  // An effect left on this body before is found by its name, which is why the name is set below
  // after creating.
  if (!_attachEffect) _attachEffect = anchor->Find(name);
  if (_attachEffect)
    _attachEffect->SetActive(false);
  else
    _attachEffect = co_await BattleUtil::CreateEffectAsync(name, anchor->Position(), 0, anchor);
  // Creating may take a while, and the character may be gone by then.
  if (!_attachEffect || !character) co_return;
  _attachEffect->SetName(name);
  _attachEffect->SetParent(anchor.Get());
  ShowAttachEffect(*character, ignoreRotation);
}

void HeroSkillApplyHandler::ShowAttachEffect(GoCharacterBase& character, bool ignoreRotation) {
  float height = character.Position().y;
  float head = character.HeadTransformForUI()->LocalPosition().y;
  auto position =
      TryParseEnum<E_CharacterPosition>(Row().AttachPosition).value_or(E_CharacterPosition::Bottom);
  // With a position of 0.2 and the head at 1.8, the centre is 0.2 + 1.6 * 0.5 = 1.0. A position
  // that can't be read counts as Bottom.
  if (position == E_CharacterPosition::Center) height += (head - height) * 0.5f;
  if (position == E_CharacterPosition::Top) height = head;
  _attachEffect->SetLocalPosition({0, height, 0});
  _attachEffect->SetRotation({1, 0, 0, 0});
  _attachEffect->SetActive(true);
  // The next enemy with this body hasn't been hit.
  if (character.MyTeam() == E_Team::Enemy)
    Subscription::FromAction([effect = _attachEffect, anchor = Ptr(_attachEffect->Parent())] {
      // The effect may have moved to another character by then, and there it must stay on.
      if (effect && effect->Parent() == anchor.Get()) effect->SetActive(false);
    }).AddTo(character.Life());
  if (!ignoreRotation || _uprightEffect.Active()) return;
  // The rotation is set anew in each late frame, so a turning parent doesn't turn the effect for
  // long. It shows just while this hero is controlled and the character lives. Holding self keeps
  // the handler alive as long as the subscription.
  _uprightEffect =
      TieToRoom(EveryLateFrame().Subscribe([self = shared_from_this(), this, character = Ptr(&character)] {
        if (!_attachEffect) return;
        bool isShown = IsControlHero() && character && !character->IsDie();
        _attachEffect->SetActive(isShown);
        if (isShown) _attachEffect->SetRotation({1, 0, 0, 0});
      }));
}

}  // namespace Korvane
