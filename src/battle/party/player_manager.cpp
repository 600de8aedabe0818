/*
 * Holds the heroes of a battle, decides which of them is in play and passes their events on to the
 * rest of the game. CreateHeroAsync adds a hero and subscribes to his events, and most calls then
 * start from ControlHero(), so they need at least one hero. Swapping only changes who that is;
 * ControlOn gives him the controller. Charges and relic skills go to both heroes, so a swap loses
 * none. The room ends either with CleanUpForSceneMove, which hands the heroes back, or with
 * ClearAll, which destroys them.
 */
#include "battle/party/player_manager.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/pet_manager.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "core/sound/character_voice_manager.h"

namespace Korvane {

PlayerManager::PlayerManager(std::shared_ptr<MissileManager> missileManager, HeroSkills selectSkills,
                             std::shared_ptr<IHeroController> controller)
    : _missileManager(std::move(missileManager)),
      _controller(std::move(controller)),
      _selectSkills(std::move(selectSkills)) {}
PlayerManager::~PlayerManager() = default;

// ── The party ──

GoCharacterHero* PlayerManager::ControlHero() const {
  // The choice is made on first use: until a swap, the first hero who joined is in play. With an
  // empty party the result is null.
  if (!_currentHero && !_heroes.empty()) _currentHero = _heroes.front();
  return _currentHero.Get();
}

GoCharacterHero* PlayerManager::SubHero() const {
  // There is a partner only in a party of exactly two.
  return _heroes.size() == 2 ? PartnerOf(ControlHero()) : nullptr;
}

GoCharacterHero* PlayerManager::PartnerOf(const GoCharacterHero* hero) const {
  for (auto& other : _heroes)
    if (other && other.Get() != hero) return other.Get();
  return nullptr;
}

GoCharacterBase* PlayerManager::GetClosestCharacter(glm::vec3) const { return ControlHero(); }

bool PlayerManager::IsAllDie() const {
  // True for an empty party as well, whereas IsAnyDie() is false for one.
  return std::ranges::all_of(_heroes, [](auto& hero) { return hero->IsDie(); });
}
bool PlayerManager::IsAnyDie() const {
  return std::ranges::any_of(_heroes, [](auto& hero) { return hero->IsDie(); });
}

std::vector<std::string> PlayerManager::WeaponTypes() const {
  std::vector<std::string> types;
  for (auto& hero : _heroes) types.push_back(EnumName(hero->DataHero->WeaponType));
  return types;
}

Task<Ptr<GoCharacterHero>> PlayerManager::CreateHeroAsync(Shared<DataCharacterHero> data, glm::vec3 pos) {
  auto object = co_await BattleAssetManager::Instance().GetCharacterAsync(data->GetPrefabPath());
  // A missing hero is an exception, not a null result as with pets, since the battle can't go on
  // without him.
  if (!object) throw MissingObject("hero not found : " + data->Prefab);
  object->SetPosition(pos);
  Ptr<GoCharacterHero> hero = object->GetOrAdd<GoCharacterHero>();
  // Characters are handed back to the asset manager after a battle, so this one may have been used
  // before. It is switched on and marked as new before it is initialized.
  hero->SetEnabled(true);
  hero->ResetIsFirstSetting();
  object->SetActive(true);
  co_await hero->InitializeAsync(data, _missileManager);
  // Joins the party only after the initialization, so the other methods don't find a hero who is
  // half set up.
  _heroes.push_back(hero);
  _characters.emplace_back(hero);
  object->SetTag(Tag::Player);
  Watch(*hero);
  co_return hero;
}

void PlayerManager::Watch(GoCharacterHero& hero) {
  auto on = [&](const auto& stream, auto action) {
    // Tied to the hero and to this manager, so the subscription ends with whichever of them goes
    // first.
    stream.Subscribe(std::move(action)).AddTo(hero).AddTo(_disposables);
  };
  on(hero.OnDie, [this] { OnPlayerDie.Publish(); });
  on(hero.OnRevive, [this] { OnRevive.Publish(); });
  on(hero.OnDieBefore, [this](const Ptr<GoCharacterBase>& dying) { OnGameOverTiming.Publish(dying); });
  if (hero.TimeEffect())
    on(hero.TimeEffect()->OnEffectApply, [this, &hero](const TimeEffectManager::Applied& effect) {
      // Only the hero in play speaks. The partner's damage over time stays silent.
      if (&hero == ControlHero() && effect.Data->EffectType == E_TimeEffect::DotDamage)
        CharacterVoiceManager::Instance().PlayAsync("CC_" + effect.Data->Master->SkillTypeParam).Forget();
    });
  on(hero.OnChargeAnimationStart, [this] { OnChargeAnimationStart.Publish(); });
  // What the partner suffers along is the same hit.
  on(hero.OnDamage, [this, &hero](const std::shared_ptr<DamageInfo>& damage) {
    if (&hero == ControlHero() && damage->Damage > 0) ++DamageCount;
  });
  on(hero.OnChargeAttackStart, [this] { ++_chargeAttackCount; });
  on(hero.OnTagSkill, [this] { ++_tagSkillCount; });
}

// Moves the partner to the place of the hero in play. It does not give him the controller, so
// ControlOn() has to follow. There is nothing to wait for, and the task is already complete when
// it is returned.
Task<Ptr<GoCharacterHero>> PlayerManager::SwapCharacterAsync() {
  auto* old = ControlHero();
  auto* other = PartnerOf(old);
  // Without a living partner nothing changes, and the result is the hero who was in play before.
  if (other && !other->IsDie()) {
    old->ControlOff();
    _currentHero = other;
    // The height is dropped, so the partner stands on the ground even if the other was in the air.
    glm::vec3 place(old->Position().x, 0, old->Position().z);
    // One who is thrown over water may be just above it.
    other->Host().SetPosition(old->IsJump() ? BattleUtil::GetNearestPosition(place) : place);
  }
  return Task<Ptr<GoCharacterHero>>::FromResult(ControlHero());
}

void PlayerManager::Start(float attackDelay) {
  // While a tag skill plays, neither the control nor the timer is started here.
  if (ControlHero()->IsPlayingTagSkill()) return;
  ControlOn(false);
  Timer(attackDelay)
      .Subscribe([this] {
        // The hero is looked up when the time is over, so after a swap in between it is the new
        // one who attacks.
        if (auto* hero = ControlHero()) hero->AttackMode();
      })
      .AddTo(_disposables);
}

void PlayerManager::ControlOn(bool disableCharge) {
  // Charging is off if either the caller or the setting for the whole battle says so.
  ControlHero()->ControlOn(*_controller, disableCharge || DisableCharge);
}

Task<> PlayerManager::ReviveAsync(bool isSkillRevive, float reviveHpRate) {
  std::vector<Task<>> revivals;
  // Works on a copy of the party, as the revivals may run on while it changes. They are gathered
  // first and awaited together, not one after the other.
  for (auto& hero : std::vector(_heroes))
    revivals.push_back(hero->ReviveAsync(hero == ControlHero(), isSkillRevive, reviveHpRate));
  co_await WhenAll(revivals);
  // The hero in play returns to normal before he is controlled again, and pets and enemies resume
  // last, once he can act.
  co_await ControlHero()->ChangeNormalAsync();
  ControlOn(false);
  auto battle = BattleManager::Instance();
  if (battle->IsBattleMode()) ControlHero()->AttackMode();
  // The partner was revived as well but is not in play, so he is hidden again.
  if (auto* partner = PartnerOf(ControlHero())) partner->SetInvisible();
  if (battle->PetManager) battle->PetManager->ResumePetAIs();
  battle->EnemyManager->ResumeAIs();
}

// ── Charges, equal for both heroes ──

bool PlayerManager::IsReviveAvailable() const { return ControlHero()->DataHero->ReviveCount > 0; }
bool PlayerManager::IsAutoTagAvailable() const { return ControlHero()->DataHero->AutoTagCount > 0; }

// The pointer to a member lets one method serve both kinds of charges. Both heroes get the same
// number, and the event is sent once, after both have it.
void PlayerManager::SetCharges(int DataCharacterHero::* charges, int count) {
  for (auto* hero : {ControlHero(), SubHero()})
    if (hero) hero->DataHero.get()->*charges = count;
  OnCharges.Publish();
}

void PlayerManager::AddCharges(int DataCharacterHero::* charges, int count) {
  // Never falls below 0: one charge and a count of -3 leave 0.
  SetCharges(charges, std::max(ControlHero()->DataHero.get()->*charges + count, 0));
}

void PlayerManager::SetReviveCount(int count) { SetCharges(&DataCharacterHero::ReviveCount, count); }
void PlayerManager::SetAutoTagCount(int count) { SetCharges(&DataCharacterHero::AutoTagCount, count); }
// Sets the number directly, without the floor of AddCharges, so ask IsReviveAvailable() first.
void PlayerManager::DecrementReviveCount() { SetReviveCount(ControlHero()->DataHero->ReviveCount - 1); }
void PlayerManager::DecrementAutoTagCount() {
  SetAutoTagCount(ControlHero()->DataHero->AutoTagCount - 1);
  OnAutoTag.Publish();
}

void PlayerManager::TagSkillLock() {
  // Locks are counted, so each one needs its own unlock. After two locks and one unlock the skill
  // is still locked, and that is what TagSkillUnlock() reports.
  ++_tagLockCount;
  OnTagSkillLock.Publish(true);
}
void PlayerManager::TagSkillUnlock() {
  --_tagLockCount;
  OnTagSkillLock.Publish(IsTagLocked());
}

// ── Skills of the run ──

void PlayerManager::AddHeroSkill(Shared<DataHeroSkill> skill, bool addToSkillPool) {
  // A skill that is not added to the pool still works for the heroes but is not kept among the
  // selected ones.
  if (addToSkillPool) _selectSkills.push_back(skill);
  AddExtraHeroSkill(skill);
  OnAddHeroSkill.Publish(skill);
  bool isRare = skill->Master->Grade >= 3;
  CharacterVoiceManager::Instance().PlayAsync(isRare ? "Obtain_Relic_Rare" : "Obtain_Relic").Forget();
}

void PlayerManager::AddExtraHeroSkill(Shared<DataHeroSkill> skill) {
  // In two passes, so no hero recounts before all of them have the skill.
  for (auto& hero : _heroes) hero->HeroSkillManager->AddSkillByRelic(skill);
  for (auto& hero : _heroes) hero->HeroSkillManager->Recount();
}

void PlayerManager::RemoveHeroSkill(Shared<DataHeroSkill> skill) {
  // Compared by id, not by pointer, so another object for the same skill will do. Only the first
  // match goes; a second copy stays in the pool.
  auto held = std::ranges::find_if(
      _selectSkills, [&](auto& other) { return other->Master->HeroSkillId == skill->Master->HeroSkillId; });
  if (held != _selectSkills.end()) _selectSkills.erase(held);
  // Taken from the heroes even if the pool did not hold it, as with skills that came through
  // AddExtraHeroSkill.
  RemoveExtraHeroSkill(skill);
  OnRemoveHeroSkill.Publish(skill);
}

void PlayerManager::RemoveExtraHeroSkill(Shared<DataHeroSkill> skill) {
  for (auto& hero : _heroes) hero->HeroSkillManager->RemoveSkillByRelic(skill);
  for (auto& hero : _heroes) hero->HeroSkillManager->Recount();
}

void PlayerManager::AddInvasionSkill(InvasionSkillData skill) {
  if (skill.Type == E_InvasionSkillType::LevelUp) {
    // A level-up replaces the skill of its group in place: at level 2 it becomes 3 and takes the
    // new id and master row. If the group is not held yet, the skill is added as a new one.
    auto held = std::ranges::find(_invasionSkills, skill.Group, &InvasionSkillData::Group);
    if (held != _invasionSkills.end() && held->Master) {
      ++held->Level;
      held->HeroSkillId = skill.HeroSkillId;
      held->Master = skill.Master;
      return;
    }
  }
  _invasionSkills.push_back(std::move(skill));
}

void PlayerManager::RemoveInvasionSkill(const InvasionSkillData& skill) {
  // After a level-up the entry has the id of the new level, so it is found by that one and no
  // longer by the old.
  auto held = std::ranges::find(_invasionSkills, skill.HeroSkillId, &InvasionSkillData::HeroSkillId);
  if (held != _invasionSkills.end() && held->Master) _invasionSkills.erase(held);
}

// ── The end of the room ──

void PlayerManager::CleanUpForSceneMove() {
  // SubHero() is null for a single hero, and such gaps are taken out before the loops use the
  // pointers.
  std::vector<Ptr<GoCharacterHero>> heroes{ControlHero(), SubHero()};
  std::erase(heroes, nullptr);
  // The order matters: events and skills are let go while the heroes are still here, and only then
  // do they go back to the asset manager for later use.
  for (auto& hero : heroes) hero->DisposeEventForSceneMove();
  for (auto& hero : heroes) hero->HeroSkillManager->Reset();
  _disposables.Close();
  for (auto& hero : heroes) BattleAssetManager::Instance().ReturnCharacter(hero->Host());
}

void PlayerManager::ClearAll() {
  _disposables.Close();
  // The list is emptied before the first hero is destroyed, so whatever runs during the clearing
  // finds no heroes in it.
  for (auto& hero : std::exchange(_heroes, {})) {
    if (!hero) continue;
    hero->ClearResources(true);
    hero->Host().Destroy();
  }
  _characters.clear();
}

}  // namespace Korvane
