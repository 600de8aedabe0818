/*
 * Runs a hero's tag skill, from building the player that fits its kind to giving control back.
 * GenerateAsync sets hero and data, then listens to the animation and reads the skill's row; a
 * play then goes through StartSetting, ProcessAsync and EndSetting. The shot is not part of that
 * sequence: the animation's event leads to OnAnimationTagEvent, and a watchdog calls the same
 * method when the event stays away. The two share _isAnimationEventComplete, which a play must
 * find reset at its start. The rest are helpers with which derived kinds build their own process.
 */
#include "battle/party/tag_skill_player_base.h"

#include "battle/characters/go_character_hero.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/party/player_manager.h"
#include "battle/party/tagskills/tag_skill_players.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/damage_parameter.h"
#include "battle/time_effects/time_effect_manager.h"
#include "engine/core/text.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

TagSkillPlayerBase::TagSkillPlayerBase() = default;
TagSkillPlayerBase::~TagSkillPlayerBase() = default;

// The order matters: WatchAnimation reads _hero and InitializeAsync reads _data. InitializeAsync
// is virtual and is therefore called here, as a constructor of the base would not reach a kind's
// override.
Task<std::shared_ptr<TagSkillPlayerBase>> TagSkillPlayerBase::GenerateAsync(Ptr<GoCharacterHero> hero) {
  auto data = hero->DataHero->TagSkill;
  auto player = MakeTagSkillPlayer(data->SkillType);
  if (!player) {
    LogError("Tag SkillType invalid : {}", EnumName(data->SkillType));
    co_return nullptr;
  }
  player->_hero = hero;
  player->_data = data;
  player->WatchAnimation();
  co_await player->InitializeAsync();
  co_return player;
}

Task<> TagSkillPlayerBase::InitializeAsync() {
  auto& row = Master();
  auto make = [](std::string_view id) {
    auto script = std::make_shared<DataMissileScript>(id);
    script->SetAttackType(DataMissile::E_AttackType::TagSkill);
    return script;
  };
  // "A;B" gives two entries in _missileScripts and leaves _missileScript null, so ShootTagMissile
  // does nothing and OnTagMissileHit lets nothing through; such a kind has to choose a script
  // itself.
  if (row.MissileScript.find(';') != std::string::npos) {
    for (auto& id : Split(row.MissileScript, ';')) _missileScripts.push_back(make(id));
  } else if (!row.MissileScript.empty()) {
    _missileScript = make(row.MissileScript);
  }
  // A copy of the row's values, so bonuses change this player and not the table. Running this
  // again would drop the bonuses added since.
  _params = {row.Param1, row.Param2, row.Param3, row.Param4, row.Param5};
  return Task<>::FromResult();
}

void TagSkillPlayerBase::WatchAnimation() {
  if (!_hero->Animation()) return;
  auto events = _hero->Animation()->OnEvent.Subscribe([this](const CharacterAnimation::BoneEvent& event) {
    // Events with another Int are ignored. The flag is set before the call below, so the watchdog
    // keeps quiet however long the override's work takes.
    if (event.Event.Int != 2) return;
    _isAnimationEventComplete = true;
    _missileIndex = static_cast<int>(event.Event.Float);
    OnAnimationTagEvent(_hero->Position() + BattleManager::DefaultShootPosUp, event.Bone.Get());
  });
  _animationEvents = Tie(events);
}

const Subscription& TagSkillPlayerBase::Tie(const Subscription& subscription) const {
  return subscription.AddTo(_hero.Life());
}

const HeroTagSkillMaster& TagSkillPlayerBase::Master() const { return *_data->Master; }

// ── Playing ──

Task<> TagSkillPlayerBase::PlayAsync() {
  StartSetting();
  // The exception is held until the cleanup is done and then goes on to the caller. After a
  // failure _isPlaying decides instead of EndsLater, because a kind that ends later may have
  // failed either before or after its own EndSetting, which must not run twice.
  std::exception_ptr error;
  try {
    co_await ProcessAsync();
  } catch (...) {
    error = std::current_exception();
  }
  // The player must not lose the hero because its skill has failed.
  if (_hero && (error ? _isPlaying : !EndsLater())) EndSetting();
  if (error) std::rethrow_exception(error);
}

void TagSkillPlayerBase::StartSetting() {
  _isPlaying = true;
  _hero->ActiveAI(false);  // auto battle may just have been switched on
  _isAnimationEventComplete = false;
  // By the clock of the animation, which stands still behind a dialog.
  auto latest = BattleTime::Delay(E_Team::Player, 5);
  auto isOver = [latest](Unit) { return latest.Done(); };
  // First lets this fire once at most, five seconds into the play. It passes a null bone, so
  // overrides must cope with one. A kind that skips the tag animation has to set
  // _isAnimationEventComplete itself, or it gets an error and a shot here.
  auto watchdog = EveryFrame().Filter(isOver).First().Subscribe([this] {
    if (_isAnimationEventComplete) return;
    LogError(">>> tag animation exception : time over");
    OnAnimationTagEvent(_hero->Position() + BattleManager::DefaultShootPosUp, nullptr);
  });
  _watchdog = Tie(watchdog);
  _hero->SetTagSuperArmorMode(true);
}

void TagSkillPlayerBase::EndSetting() {
  _isPlaying = false;  // first, or the hero would not attack
  // An effect may still give the same.
  _hero->SetTagSuperArmorMode(std::ranges::any_of(_hero->TimeEffect()->CurrentEffects(), [](auto& effect) {
    return TimeEffectManager::Does(*effect->Data, E_TimeEffect::SuperArmor);
  }));
  if (auto* body = _hero->Rigidbody()) {
    body->SetKinematic(true);
    body->SetKinematic(false);  // it stands still now
  }
  // Without this, a play shorter than five seconds would leave the watchdog running after its end.
  _watchdog.Dispose();
  // A hero who fell or was tagged out still needs the cleanup above, but must not take control
  // back from whoever has it now.
  if (!IsInPlay()) return;
  BattleManager::Instance()->PlayerManager->ControlOn(false);
  _hero->AttackMode();
}

Task<> TagSkillPlayerBase::ProcessAsync() {
  LookAtTarget();
  co_await PlayTagAnimation();
  // Having no effect counts as success, so control is blocked then too. Only a key that the tables
  // don't know ends the process right after the animation.
  if (ApplyTimeEffectToHero()) co_await BlockControlAsync();
}

void TagSkillPlayerBase::OnAnimationTagEvent(glm::vec3 position, Object* bone) {
  ShootTagMissile(position, bone);
}

void TagSkillPlayerBase::SetCameraLead(bool on) const {
  if (auto& camera = BattleManager::Instance()->Camera) camera->SideAdjustForTarget = on;
}

// ── What kinds share ──

BattleFieldObject* TagSkillPlayerBase::FindTarget() const {
  // A target that is no character cannot have fallen and is kept. A new search starts only for a
  // missing target or a fallen character.
  auto* target = _hero->Target();
  auto* character = dynamic_cast<GoCharacterBase*>(target);
  return !target || (character && character->IsDie()) ? _hero->FindTarget() : target;
}

void TagSkillPlayerBase::LookAtTarget(BattleFieldObject* target) {
  auto* character = dynamic_cast<GoCharacterBase*>(target);
  if (!target || (character && character->IsDie())) target = FindTarget();
  if (target) _hero->LookAtDirect(target->Position());
}

bool TagSkillPlayerBase::IsInPlay() const {
  return BattleManager::Instance()->PlayerManager->ControlHero() == _hero.Get() && !_hero->IsDie();
}

Task<> TagSkillPlayerBase::WaitInPlay(Task<> task) const {
  // Ends on whichever comes first, so a caller that goes on with the hero afterwards should ask
  // IsInPlay again.
  return Life().Until([this, task] { return task.Done() || !IsInPlay(); });
}

GoCharacterHero* TagSkillPlayerBase::Partner() const {
  return BattleManager::Instance()->PlayerManager->PartnerOf(_hero.Get());
}

Task<int> TagSkillPlayerBase::PlayTagMoveAsync() {
  LookAtTarget();
  co_await PlayTagAnimation();
  co_return co_await BlockControlAsync();
}

Task<> TagSkillPlayerBase::PlayTagAnimation() {
  return Life().Wait(_hero->Animation()->SetTriggerAsync(EnumName(E_AnimationTrigger::TagSkill)));
}

int TagSkillPlayerBase::AnimationMilliseconds(const std::string& animationName) const {
  // The fraction is cut off, not rounded: 0.8339 seconds give 833.
  return static_cast<int>(_hero->Animation()->GetAnimationLength(animationName) * 1000);
}

Task<int> TagSkillPlayerBase::BlockControlAsync(std::string animationName) {
  if (animationName.empty()) {
    static const std::map<E_WeaponType, std::string> words{{E_WeaponType::Sword, "Melee"},
                                                           {E_WeaponType::Blunt, "Melee"},
                                                           {E_WeaponType::Book, "Book"},
                                                           {E_WeaponType::Gun, "Gun"}};
    // The clip's name is put together from the hero's name and the weapon: a hero named "X" with a
    // sword or a blunt weapon gets "X_Melee_Tag", and a weapon that is not in the map gives
    // "X_Base_Tag".
    auto word = words.find(_hero->DataHero->WeaponType);
    animationName =
        _hero->DataHero->Master->Name + "_" + (word == words.end() ? "Base" : word->second) + "_Tag";
  }
  _hero->SetEventControlLock(true);
  // Bound to the scope, so the lock is also lifted when the wait is left by an exception. The hero
  // is captured by value and tested, since it may be gone by then.
  auto unlock = ScopedSubscription(Subscription::FromAction([hero = _hero] {
    if (hero) hero->SetEventControlLock(false);
  }));
  int length = AnimationMilliseconds(animationName);
  co_await Life().Delay(length * 0.001);
  co_return length;
}

Task<> TagSkillPlayerBase::PlayCustomAnimationAsync(std::string animationName) {
  auto animation = _hero->Animation();
  // A missing clip is logged and the task ends at once, so callers go on without the pause they
  // would otherwise get.
  if (!animation->SetCustomAnimation(animationName)) {
    LogError("TagSkillPlayerBase PlayCustomAnimation animation unavailable : {}", animationName);
    co_return;
  }
  animation->StartCustomAnimation();
  co_await Life().Delay(AnimationMilliseconds(animationName) * 0.001);
}

void TagSkillPlayerBase::ShootTagMissile(glm::vec3 position, Object* bone) {
  if (_missileScript) _hero->ShootTagMissile(_missileScript, position, bone, DamageRate(), false);
}

bool TagSkillPlayerBase::IsFrom(const DataMissileScript* script, const GoMissileBase& missile) {
  // Compares missile ids, not objects, so a missile shot from another script that uses the same id
  // matches as well.
  return script && std::ranges::any_of(script->Scripts, [&](const DataMissileScript::DataEntity& entry) {
           return entry.DataMissile && entry.DataMissile->Master->MissileId == missile.Master().MissileId;
         });
}

Stream<MissileShooter::Contact> TagSkillPlayerBase::OnTagMissileHit() const {
  // The filter holds its own reference to the script. It passes only contacts with both a
  // character and a missile, so subscribers need not test for them at the moment of the hit.
  return _hero->MissileShooter()->OnHitCharacter.AsStream().Filter(
      [script = _missileScript](const MissileShooter::Contact& hit) {
        return hit.Character && hit.Missile && IsFrom(script.get(), *hit.Missile);
      });
}

int TagSkillPlayerBase::AttackShare(int number) const {
  // Rounded up, so a small share of a small attack still hurts: 250 of 1000 with an attack of 101
  // is 25.25 and gives 26.
  return MathfExt::RoundUpToInt(Rate(number) * static_cast<float>(_hero->StatusHero->Atk()));
}

void TagSkillPlayerBase::Hit(GoCharacterBase& character, int attack) {
  auto damage = std::make_shared<DamageParameter>(E_DamageType::Missile, attack, &_hero->Host());
  damage->AddDamageType(E_DamageType::TagSkill);
  damage->ElementType = _hero->GetElementType();
  character.DamageByManual(damage);
}

bool TagSkillPlayerBase::ApplyTimeEffectToHero() {
  auto& key = Master().TimeEffect;
  if (key.empty()) return true;
  auto row = TimeEffectMaster::GetOrDefault(key);
  if (!row) {
    LogError("Time effect not found : {}", key);
    return false;
  }
  _hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(row, 1));
  return true;
}

std::vector<DataMissileScript::DataEntity> TagSkillPlayerBase::GetMissileScriptEntities() const {
  std::vector<DataMissileScript::DataEntity> entities;
  if (_missileScript) entities = _missileScript->Scripts;
  for (auto& script : _missileScripts)
    entities.insert(entities.end(), script->Scripts.begin(), script->Scripts.end());
  return entities;
}

void TagSkillPlayerBase::AddParamBonus(const std::string& paramName, int addValue) {
  static const std::array<std::string_view, 5> names{"Param1", "Param2", "Param3", "Param4", "Param5"};
  // "Param3" is found at index 2, which Param(3) reads. An unknown name changes nothing, and a
  // negative value takes a bonus away again.
  auto found = std::ranges::find(names, paramName);
  if (found != names.end()) _params[static_cast<size_t>(found - names.begin())] += addValue;
}

}  // namespace Korvane
