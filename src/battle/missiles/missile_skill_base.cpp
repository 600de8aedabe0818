/*
 * Gives missiles their extra skills, which act by listening to the missile's events. The factory
 * chooses an object by skill type and initializes it, which copies what it needs from the missile
 * and subscribes it to shot, destruction and collision. Hits and team contacts are answered one
 * frame later, by default with the skill's time effect. Further helpers work out the damage and
 * the inheritance limit for missiles made from this one.
 */
#include "battle/missiles/missile_skill_base.h"

#include "battle/characters/go_character_hero.h"
#include "battle/missiles/missile_skill_kinds.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/condition_property_up.h"
#include "data/characters/units.h"

namespace Korvane {

namespace {

// Its time effect is all that it does.
class MissileSkillEnchant final : public MissileSkillBase {};

// Enchantments need nothing beyond the base class. For other types the makers are asked in turn
// and the first that returns a skill wins; null means that none knows the type.
Shared<MissileSkillBase> Make(E_MissileSkillType type) {
  if (type == E_MissileSkillType::Enchant || type == E_MissileSkillType::EnchantTeam)
    return std::make_shared<MissileSkillEnchant>();
  for (auto* make :
       {&MakeMissileAddingSkill, &MakeChainSkill, &MakeConditionSkill, &MakeFlightSkill, &MakeSpecialSkill})
    if (auto skill = make(type)) return skill;
  return nullptr;
}

}  // namespace

Shared<MissileSkillBase> MissileSkillFactory::Get(GoMissileBase& missile,
                                                  Shared<DataMissileSkill> missileSkill) {
  auto skill = Make(missileSkill->SkillType);
  if (skill) skill->Initialize(missile, std::move(missileSkill));
  return skill;
}

Object* HeroShootPoint() {
  // Null as soon as one link is absent: battle, player manager, hero or shoot point. Callers have
  // to check.
  auto battle = BattleManager::Instance();
  auto* hero = battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
  return hero && hero->ShootPoint ? hero->ShootPoint->ShootPoint() : nullptr;
}

MissileSkillBase::~MissileSkillBase() = default;

void MissileSkillBase::Initialize(GoMissileBase& missile, Shared<DataMissileSkill> data) {
  _missile = missile;
  _data = std::move(data);
  _damageParameter = missile.DamageParam();
  _conditionProperties = missile.ConditionProperties();
  _inheritCount = missile.InheritCount();
  // The handlers capture this object directly, so the subscriptions gathered in disposables must
  // not outlive it.
  missile.OnShootEvent.Subscribe([this](const Ptr<GoMissileBase>& m) { OnShootEvent(*m); })
      .AddTo(disposables);
  missile.OnDestroyEvent.Subscribe([this](const Ptr<GoMissileBase>& m) { OnDestroyEvent(*m); })
      .AddTo(disposables);
  missile.OnCollisionObstacleEvent
      .Subscribe([this](const Ptr<engine::Collider>& collider) { OnCollisionObstacleEvent(*collider); })
      .AddTo(disposables);
  missile.OnAttackEvent
      .Subscribe(
          [this](const Contact& contact) { AnswerLater(contact, &MissileSkillBase::OnAttackEvent).Forget(); })
      .AddTo(disposables);
  // Only this type listens to its own side, and OnAttackEvent leaves it out in turn, so its effect
  // never goes to those it hits.
  if (_data->SkillType == E_MissileSkillType::EnchantTeam)
    missile.OnTeamContactEvent
        .Subscribe([this](const Contact& contact) {
          AnswerLater(contact, &MissileSkillBase::OnTeamContactEvent).Forget();
        })
        .AddTo(disposables);
}

Task<> MissileSkillBase::AnswerLater(Contact contact, Handler handler) {
  // Place and direction are recorded before the wait, because within that frame the missile can
  // move on or end.
  Hit hit{contact, _missile->Host().Position(), _missile->Host().Forward()};
  co_await NextFrame();
  (this->*handler)(hit);
}

void MissileSkillBase::OnShootEvent(GoMissileBase& missile) {
  if (!Master().AttachEffect.empty())
    missile.AttachEffectAsync(Master().AttachEffect, _data->AttachPos, 1).Forget();
}

void MissileSkillBase::OnAttackEvent(const Hit& hit) {
  if (_data->SkillType != E_MissileSkillType::EnchantTeam) ApplyTimeEffect(hit.Character.Get());
}

void MissileSkillBase::OnTeamContactEvent(const Hit& hit) { ApplyTimeEffect(hit.Character.Get()); }

void MissileSkillBase::ApplyTimeEffect(GoCharacterBase* character) {
  if (!character || !_data->TimeEffect) return;
  // All shots share the skill's effect: each hit has one of its own, or it would change those that still burn.
  auto effect = std::make_shared<DataTimeEffect>(*_data->TimeEffect);
  effect->CustomValueByExternal =
      effect->Master->SkillValue < 1 ? _damageParameter->Attack() : _damageParameter->AttackForTimeEffect();
  // Of the missile's bonuses, only crowd control and unconditional ones go along with the effect.
  for (auto& bonus : *_conditionProperties)
    if (bonus->IsCC() || bonus->Condition == ConditionPropertyUp::E_Condition::Always)
      effect->ConditionPropertiesByExternal.push_back(bonus);
  character->ApplyTimeEffect(effect);
}

std::shared_ptr<DamageParameter> MissileSkillBase::GetModifiedDamageParameter() const {
  auto damage = _missile->DamageParam();
  auto skills = _missile->GetMissileSkills();
  for (auto type : {E_MissileSkillType::MissileAddForward, E_MissileSkillType::MissileAddDiagonal,
                    E_MissileSkillType::MissileAddDouble}) {
    auto skill = std::ranges::find(skills, type, [](auto& s) { return s->SkillType; });
    if (skill == skills.end()) continue;
    // The rate is applied once per level: 0.8 at level 2 gives 0.64.
    float rate = std::pow(ConvertIntToRate((*skill)->SkillValue), static_cast<float>((*skill)->Level));
    // Each type found multiplies the result so far, so 0.64 and a further 0.9 leave 0.576 of the
    // attack rate. The missile's own parameter isn't changed, but without such a skill it is
    // returned itself and not as a copy.
    damage = damage->Copy(&_missile->Host(), rate * damage->AttackRate);
  }
  return damage;
}

void MissileSkillBase::HandDownInheritLimit() const {
  // Sets the limit on the skills of the same type in the missile's external list; without a list
  // nothing happens.
  if (auto& skills = _missile->Data()->DataMissileSkillsFromExternal)
    for (auto& skill : *skills)
      if (skill && skill->SkillType == _data->SkillType)
        skill->ForceSetLimitInheritCount(Master().LimitInheritCount);
}

}  // namespace Korvane
