#include "battle/characters/character_distance_under_checker.h"
#include "battle/driver/battle_camera.h"
#include "battle/driver/battle_prefab_cache.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/party/tagskills/tag_skill_family.h"
#include "common/pools/simple_pool.h"
#include "common/sound/sound_extension.h"
#include "core/sound/sound_manager.h"
#include "data/skills/data_damage_reduce.h"
#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/physics/physics.h"

namespace Korvane {
namespace {

BattleManager& Battle() { return *BattleManager::Instance(); }

// A war flag on the target: heroes near it carry the skills of a relic.
class WarFlag : public std::enable_shared_from_this<WarFlag> {
 public:
  WarFlag(const std::string& heroSkillId, glm::vec3 position) : _position(position) {
    _skillMaster = HeroSkillMaster::GetOrDefault(heroSkillId);
    if (!_skillMaster) return;
    for (auto& row : StatusSkillMaster::Where<&StatusSkillMaster::SkillId>(_skillMaster->StatusSkill))
      _skills.push_back(std::make_shared<DataStatusSkill>(row, 1));
    if (_skillMaster->SkillId.empty()) return;
    if (auto row = DamageReduceMaster::First<&DamageReduceMaster::Key>(_skillMaster->SkillId))
      _damageReduce = std::make_shared<DataDamageReduce>(*row);
  }

  // Falls from the sky; ends when it has landed.
  Task<> DropAsync(float radius) {
    auto original = co_await BattlePrefabCache::Load("SingleAssets/EquipWeapon/Army_Flag");
    if (!original || _isOver) co_return;
    _flag = InstantiateAt(*original, _position + glm::vec3(0, 30, 0));
    co_await Tween::Move(*_flag, _position, 0.35f).SetEase(Ease::InExpo);
    if (!_flag || _isOver) co_return;
    _checker.OnActive.Subscribe([this](const Ptr<GoCharacterBase>& character) {
      if (auto* hero = dynamic_cast<GoCharacterHero*>(character.Get())) EnterAsync(hero).Forget();
    });
    _checker.OnRelease.Subscribe([this](const Ptr<GoCharacterBase>& character) {
      Leave(dynamic_cast<GoCharacterHero*>(character.Get()));
    });
    _checker.Start(E_Team::Player, *_flag, radius);
  }

  // Grows thin and is gone.
  Task<> VanishAsync() {
    if (!_flag) co_return;
    co_await Tween::Scale(*_flag, {0, 1, 1}, 0.1f).SetEase(Ease::OutQuart);
    if (_flag) _flag->Destroy();
  }

  void End() {
    _isOver = true;
    _checker.Dispose();
    while (!_inside.empty()) Leave(_inside.back().Hero.Get());
  }

 private:
  struct Inside {
    Ptr<GoCharacterHero> Hero;
    std::shared_ptr<CharacterStatusHero> Status;
    Ptr<Object> Effect;
  };

  Task<> EnterAsync(Ptr<GoCharacterHero> hero) {
    _inside.push_back({.Hero = hero, .Status = hero->StatusHero});
    for (auto& skill : _skills) hero->StatusHero->ApplyHeroSkill(skill, true);
    if (_damageReduce) hero->AddDamageReduce(_damageReduce);
    if (!_skillMaster || _skillMaster->AttachEffect.empty() || _skillMaster->AttachPosition.empty())
      co_return;
    auto place =
        TryParseEnum<E_CharacterPosition>(_skillMaster->AttachPosition).value_or(E_CharacterPosition::Bottom);
    auto effect = co_await BattleUtil::CreateEffectAsync(_skillMaster->AttachEffect, hero->GetPosition(place),
                                                         0, hero->CharacterRoot);
    auto inside = std::ranges::find(_inside, hero, &Inside::Hero);
    if (inside != _inside.end() && !inside->Effect)
      inside->Effect = effect;
    else
      Return(effect);  // it has left meanwhile
  }

  void Leave(GoCharacterHero* hero) {
    auto found = std::ranges::find_if(_inside, [hero](Inside& inside) { return inside.Hero == hero; });
    if (found == _inside.end()) return;
    auto inside = *found;
    _inside.erase(found);
    for (auto& skill : _skills) inside.Status->RemoveHeroSkill(skill);
    if (hero && _damageReduce) hero->RemoveDamageReduce(_damageReduce);
    Return(inside.Effect);
  }

  static void Return(const Ptr<Object>& effect) {
    if (effect && BattleManager::IsExist()) Battle().EffectPool->Return(*effect);
  }

  glm::vec3 _position;
  Row<HeroSkillMaster> _skillMaster;  // or null: the flag gives nothing
  std::vector<std::shared_ptr<DataStatusSkill>> _skills;
  std::shared_ptr<DataDamageReduce> _damageReduce;
  Ptr<Object> _flag;
  CharacterDistanceUnderChecker _checker;
  std::vector<Inside> _inside;
  bool _isOver = false;
};

class TagSkillPlayerArmyFlagDrop final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    LookAtTarget();
    _hitBonus.Dispose();
    if (_missileScript) {
      _hitBonus =
          OnTagMissileHit().Subscribe([this, bonus = AttackShare(3)](const MissileShooter::Contact& hit) {
            if (bonus > 0) Hit(*hit.Character, bonus);
            if (auto row = TimeEffectMaster::GetOrDefault(Master().TimeEffect); row && hit.Character)
              hit.Character->ApplyTimeEffect(std::make_shared<DataTimeEffect>(row, 1));
          });
      Tie(_hitBonus);
    }
    co_await PlayTagAnimation();
    co_await BlockControlAsync();
  }

  void OnAnimationTagEvent(glm::vec3, Object* bone) override {
    auto* target = FindTarget();
    if (!target) return;
    _hero->LookAtDirect(target->Position());
    auto flag = std::make_shared<WarFlag>(Master().ParamString, target->Position());
    StandAsync(flag).Forget();
    DropAsync(flag).Forget();
    if (_missileScript) _hero->ShootTagMissile(_missileScript, target->Position(), bone, 1, false);
  }

  Task<> DropAsync(std::shared_ptr<WarFlag> flag) {
    auto hitBonus = _hitBonus;
    co_await flag->DropAsync(static_cast<float>(Param(2)) * 0.01f);
    hitBonus.Dispose();
    co_await Delay(std::max(Rate(1) - 0.5f, 0.0f));
    co_await flag->VanishAsync();
  }
  Task<> StandAsync(std::shared_ptr<WarFlag> flag) {
    co_await Delay(Rate(1));
    flag->End();
  }

  Subscription _hitBonus;  // until the flag has landed
};

// Vanishes and stands somewhere else, while her blades hit again and again.
class TagSkillPlayerMaid final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    _task = {};
    auto task = _task.GetTask();
    Turn();
    co_await PlayTagAnimation();
    co_await task;
  }
  void Turn() {
    auto* target = FindTarget();
    if (!target) return;
    _hero->LookAtDirect(target->Position(), true, true);
    _hero->UpdateRotation();
  }

  void OnAnimationTagEvent(glm::vec3 position, Object* bone) override {
    Turn();
    float length = static_cast<float>(Param(2)) * 0.01f;
    auto from = _hero->Position(), direction = UnitOf(_hero->Host().Forward());
    auto hit =
        Physics::RayCast(from, direction, length, ~(BattleUtil::LayerMaskCharacter | MaskOf(Layer::Missile)));
    ShootTagMissile(position, bone);
    _extraHits.Dispose();
    if (Param(3) > 0) {
      SoundExtension::Play(E_Se::TagSkill_Maid_2);
      _extraHits =
          OnTagMissileHit().Subscribe([this, attack = AttackShare(4)](const MissileShooter::Contact& touch) {
            HitAgainAsync(SameLife(*touch.Character), attack, _extraHits).Forget();
          });
      Tie(_extraHits);
    }
    DashAsync(hit ? hit.point : from + direction * length).Forget();
  }

  Task<> DashAsync(glm::vec3 destination) {
    // An animation that never pauses must not keep her.
    bool isPaused = false;
    auto pause = ScopedSubscription(_hero->Animation()->OnPause.Subscribe([&isPaused] { isPaused = true; }));
    double latest = Time::Now() + 2;
    co_await Until([&] { return isPaused || Time::Now() >= latest || !IsHere(); });
    auto& camera = Battle().Camera;
    if (IsHere()) {
      _hero->Host().SetLocalScale(0);
      _hero->Host().SetPosition(BattleUtil::GetAvailablePosition(_hero->Position(), destination, 0.1f));
      if (camera) camera->Follow(_hero->Host(), false, 10);
    }
    co_await Delay(0.2);
    if (_hero) _hero->Host().SetLocalScale(1);
    co_await Delay(0.3);
    _task.Set();
    if (!IsHere()) co_return;
    _hero->Animation()->ResumeAnimation();
    if (Battle().Camera) Battle().Camera->Follow(_hero->Host(), false, 50);
  }

  Task<> HitAgainAsync(SameLife enemy, int attack, Subscription extraHits) {
    co_await Delay(0.7);
    if (IsHere() && enemy.IsAlive()) {
      BattleUtil::CreateEffectAsync("Missile/PC/Maid/vfx_pc_maid_tag_02_hit",
                                    enemy->GetPosition(E_CharacterPosition::Center), 2, enemy->Host())
          .Forget();
      for (int i = 0; i < Param(3) && IsHere() && enemy.IsAlive(); ++i) {
        Hit(*enemy, attack);
        co_await Delay(Rate(5));
      }
    }
    extraHits.Dispose();
  }

  Completion<> _task;  // the dash is over
  Subscription _extraHits;
};

// First looks for somebody to sting, then jumps from enemy to enemy.
class TagSkillPlayerHornet final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    auto search = std::make_shared<DataMissileScript>("Tag_Hornet_Search_1");
    _currentEnemy = nullptr;
    auto hits =
        _hero->MissileShooter()->OnHitCharacter.Subscribe([this, search](const MissileShooter::Contact& hit) {
          if (hit.Character && hit.Missile && IsFrom(search.get(), *hit.Missile))
            MarkAsync(hit.Character).Forget();
        });
    Tie(hits);
    _hero->HideTargeting();
    _hero->MissileShooter()
        ->ShootAsync({.ShootPos = _hero->Position(),
                      .Direction = _hero->Host().Forward(),
                      .MissileScript = search,
                      .DamageParameter = _hero->GetDamageParam(E_HeroAttackType::Normal)})
        .Forget();
    PlayCustomAnimationAsync("Hornet_Base_Tag_Search").Forget();
    co_await Delay(0.8);
    hits.Dispose();
    if (!_currentEnemy) {
      _isAnimationEventComplete = true;
      co_return co_await PlayCustomAnimationAsync("Hornet_Base_Tag_Fail");
    }
    _chain = {};
    auto chain = _chain.GetTask();
    LookAtTarget(_currentEnemy.Get());
    PlayTagAnimation().Forget();
    co_await BlockControlAsync("Hornet_Base_Tag_Attack_Ready");
    co_await chain;
  }

  // The first one is stung, the others only know fear.
  Task<> MarkAsync(Ptr<GoCharacterBase> enemy) {
    bool isFirst = !_currentEnemy;
    auto effect =
        co_await BattleUtil::CreateEffectAsync(isFirst ? "Missile/PC/Hornet/vfx_pc_hornet_tag_01_target_focus"
                                                       : "Missile/PC/Hornet/vfx_pc_hornet_tag_01_target",
                                               enemy->Position(), 2, enemy->CharacterRoot);
    if (effect) effect->SetLocalScale(1);
    if (isFirst && !_currentEnemy) _currentEnemy = enemy;
  }

  void OnAnimationTagEvent(glm::vec3 position, Object* bone) override {
    ShootTagMissile(position, bone);
    if (_currentEnemy && !Master().ParamString.empty())
      JumpAsync(std::make_shared<DataMissileScript>(Master().ParamString)).Forget();
    else
      _chain.Set();
  }

  Task<> JumpAsync(std::shared_ptr<DataMissileScript> script) {
    auto end = ScopedSubscription(Subscription::FromAction([chain = _chain] { chain.Set(); }));
    auto scale = _hero->Host().LocalScale();
    _hero->Host().SetLocalScale(0);
    auto show = ScopedSubscription(Subscription::FromAction([hero = _hero, scale] {
      if (hero) hero->Host().SetLocalScale(scale);
    }));
    Ptr<GoCharacterBase> previous = _currentEnemy;
    bool isHurried = false;
    // Whoever is hit first on the way is the next one, at once.
    _firstHit = _hero->MissileShooter()->OnHitCharacter.AsStream().First().Subscribe(
        [&previous, &isHurried](const MissileShooter::Contact& hit) {
          if (!hit.Character || hit.Character == previous) return;
          previous = hit.Character;
          isHurried = true;
        });
    Tie(_firstHit);
    auto firstHit = ScopedSubscription(_firstHit);
    auto wait = [&] {
      double due = Time::Now() + static_cast<double>(Rate(4));
      return Until([this, due, &isHurried] {
        return Time::Now() >= due || std::exchange(isHurried, false) || !IsHere();
      });
    };

    co_await wait();
    if (!IsHere()) co_return;
    auto damage = _hero->GetDamageParam(E_HeroAttackType::Normal);
    damage->AttackRate = DamageRate();
    std::vector<Ptr<GoCharacterBase>> hitList{previous};
    for (int i = 1; i < Param(2) && previous; ++i) {
      auto* next = FindNext(*previous, hitList);
      if (!next) break;
      if (next->IsDie()) continue;
      _hero->MissileShooter()
          ->ShootAsync({.ShootPos = previous->Position(),
                        .Direction = UnitOf(next->Position() - previous->Position()),
                        .MissileScript = script,
                        .DamageParameter = damage})
          .Forget();
      Ptr<GoCharacterBase> reached = next;
      co_await wait();
      if (!IsHere()) co_return;
      previous = reached;
      hitList.push_back(previous);
    }
    end.Dispose();
    auto effect =
        BattleUtil::CreateEffectAsync("Missile/PC/Hornet/vfx_pc_hornet_tag_01_end", _hero->Position(), 2);
    co_await effect;
  }

  GoCharacterBase* FindNext(const GoCharacterBase& previous,
                            const std::vector<Ptr<GoCharacterBase>>& hit) const {
    GoCharacterBase* nearest = nullptr;
    int least = std::numeric_limits<int>::max();
    for (auto& enemy : Battle().EnemyManager->FieldEnemies()) {
      if (!enemy || std::ranges::find(hit, Ptr<GoCharacterBase>(enemy)) != hit.end() || !enemy->IsActive() ||
          !enemy->CanBeTargeted() || !enemy->IsCollisionActive())
        continue;
      float distance = glm::distance(previous.Position(), enemy->Position());
      int whole = MathfExt::RoundToEvenInt(distance);
      if (distance > Rate(3) || distance <= Rate(5) || whole >= least) continue;
      nearest = enemy.Get();
      least = whole;
    }
    return nearest;
  }

  Ptr<GoCharacterBase> _currentEnemy;  // the marked one
  Completion<> _chain;                 // has been jumped
  Subscription _firstHit;
};

// Throws at several enemies, and where they stood there is something to pick up.
class TagSkillPlayerRogue final : public TagSkillPlayerBase {
  Task<> InitializeAsync() override {
    co_await TagSkillPlayerBase::InitializeAsync();
    _dropItemPrefab = co_await BattlePrefabCache::Load("Effect/Missile/PC/Rogue/vfx_pc_rogue_tag_01_orb");
  }
  Task<> ProcessAsync() override {
    _target = FindTarget();
    co_await PlayTagMoveAsync();
  }

  void OnAnimationTagEvent(glm::vec3 position, Object*) override {
    if (!_missileScript) return;
    auto targets = PickTargets();
    auto shooter = _hero->CreateMissileShooter();
    for (auto& target : targets) ThrowAsync(shooter, position, target, Rate(2), Param(4)).Forget();
    if (Param(3) != 0) ThrowAgainAsync(shooter, position, targets).Forget();
  }

  using Targets = std::vector<Ptr<BattleFieldObject>>;
  Targets PickTargets() const {
    Targets others;
    for (auto& enemy : Battle().EnemyManager->Characters())
      if (enemy && !enemy->IsGimmick() && _target != enemy) others.emplace_back(enemy);
    auto count = std::min(others.size(), static_cast<size_t>(std::max(Param(1) - 1, 0)));
    for (size_t i = 0; i < count; ++i) {
      auto other = Random::Range(static_cast<int>(i), static_cast<int>(others.size()));
      std::swap(others[i], others[static_cast<size_t>(other)]);
    }
    others.resize(count);
    if (_target) others.push_back(_target);
    return others;
  }

  Task<> ThrowAgainAsync(std::shared_ptr<MissileShooter> shooter, glm::vec3 position, Targets targets) {
    co_await Delay(1.5);
    if (!IsHere()) co_return;
    for (auto& target : targets)
      if (target) ThrowAsync(shooter, position, target, Rate(3), 0).Forget();
  }

  Task<> ThrowAsync(std::shared_ptr<MissileShooter> shooter, glm::vec3 position,
                    Ptr<BattleFieldObject> target, float damageRate, int dropCount) {
    _missileScript->SetAttackType(DataMissile::E_AttackType::TagSkill);
    _hero->ProcessMissileSkillsAndBonus(*_missileScript, E_HeroAttackType::TagSkill);
    auto spot = target->Position();
    shooter
        ->ShootAsync({.ShootPos = position,
                      .Direction = UnitOf(Level(spot - _hero->Position())),
                      .MissileScript = _missileScript,
                      .DamageParameter = _hero->GetDamageParam(E_HeroAttackType::TagSkill, damageRate),
                      .TargetPos = spot,
                      .Target = target->Host()})
        .Forget();
    co_await Delay(2.8);
    if (!IsHere()) co_return;
    LogTrace("Drop Rogue tag skill items");
    if (Master().TimeEffect.empty()) {
      LogError("Rogue TagSkill Time Effect invalid");
      co_return;
    }
    auto row = TimeEffectMaster::GetOrDefault(Master().TimeEffect);
    if (!row || !_dropItemPrefab) co_return;
    auto effect = std::make_shared<DataTimeEffect>(row, 1);
    for (int i = 0; i < dropCount; ++i) DropOrb({spot.x, 0, spot.z}, effect);
    auto clear = [this, effect] {
      _orbs.Clear();
      if (_hero && _hero->TimeEffect()) _hero->TimeEffect()->ClearByData(effect);
    };
    _orbs.Add(Tie(Battle().OnNextStage.Subscribe(clear)));
    _orbs.Add(Tie(Battle().OnGameEnd.Subscribe(clear)));
  }

  void DropOrb(glm::vec3 spot, const std::shared_ptr<DataTimeEffect>& effect) {
    auto& orb = InstantiateHidden(*_dropItemPrefab, Battle().WorldRoot.Get());
    auto& item = orb.GetOrAdd<GoDropItem>();
    orb.SetPosition(spot);
    orb.SetActive(true);
    auto picked = item.OnGet.AsStream().First().Subscribe([orb = Ptr(&orb), effect] {
      orb->Destroy();
      auto* hero = Battle().PlayerManager->ControlHero();
      BattleUtil::CreateEffectAsync("Missile/PC/Rogue/vfx_pc_rogue_tag_01_orb_hit", hero->Position(), 2)
          .Forget();
      SoundManager::Instance().PlaySe("SE_Rogue_TagSkill_GetBall");
      hero->ApplyTimeEffect(effect);
    });
    picked.AddTo(orb);
    _orbs.Add(Tie(picked));
    auto lifeTime = Timer(Rate(5)).Subscribe([orb = Ptr(&orb)] { orb->Destroy(); });
    lifeTime.AddTo(orb);
    _orbs.Add(Tie(lifeTime));
  }

  Ptr<BattleFieldObject> _target;
  std::shared_ptr<Template> _dropItemPrefab;
  Subscriptions _orbs;
};

// What it writes on its enemies comes true a little later.
class TagSkillPlayerWriter final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    auto effects = Split(Master().ParamString, ';');
    auto scripts = Scripts();
    for (size_t i = 0; i < scripts.size() && i < effects.size(); ++i) AddOnHitEvent(scripts[i], effects[i]);
    co_await PlayTagMoveAsync();
  }
  MissileScripts Scripts() const { return _missileScript ? MissileScripts{_missileScript} : _missileScripts; }

  void OnAnimationTagEvent(glm::vec3, Object* bone) override { ShootAllAsync(bone).Forget(); }
  Task<> ShootAllAsync(Ptr<Object> bone) {
    auto position = _hero->Position();
    for (auto& script : Scripts()) {
      if (!IsHere()) co_return;
      _hero->ShootTagMissile(script, position, bone.Get(), 1, false);
      co_await Delay(Rate(3));
    }
  }

  // The first hit opens a short time for others to follow.
  void AddOnHitEvent(std::shared_ptr<DataMissileScript> script, std::string effect) {
    auto hits = std::make_shared<Subscription>();
    *hits = _hero->MissileShooter()->OnHitCharacter.Subscribe(
        [this, script, effect, weak = std::weak_ptr(hits)](const MissileShooter::Contact& hit) {
          if (!hit.Character || !hit.Missile || !IsFrom(script.get(), *hit.Missile)) return;
          StrikeAsync(SameLife(*hit.Character), effect).Forget();
          if (auto own = weak.lock()) EndAsync(*own).Forget();
        });
    Tie(*hits);
    _hits.push_back(hits);
  }
  Task<> EndAsync(Subscription hits) {
    co_await Delay(0.3);
    hits.Dispose();
    std::erase_if(_hits, [](auto& other) { return !other->Active(); });
  }

  Task<> StrikeAsync(SameLife enemy, std::string effect) {
    if (!enemy.IsAlive()) co_return;
    Ptr<Object> root = enemy->CharacterRoot;
    auto mark = co_await BattleUtil::CreateEffectAsync(Without(effect, "_hit"), root->Position(), 2, root);
    if (mark) {
      mark->SetLocalPosition({});
      mark->SetLocalRotation({1, 0, 0, 0});
      mark->SetLocalScale(1);
    }
    co_await Delay(Rate(1));
    if (!IsHere() || !enemy.IsAlive()) co_return;
    int attack = AttackShare(2);
    ShowStrikeAsync(effect, enemy->Position(), root->LocalScale()).Forget();
    Hit(*enemy, attack);
  }
  Task<> ShowStrikeAsync(std::string effect, glm::vec3 position, glm::vec3 scale) {
    if (auto shown = co_await BattleUtil::CreateEffectAsync(effect, position, 2)) shown->SetLocalScale(scale);
  }
  static std::string Without(std::string text, std::string_view part) {
    for (size_t at; (at = text.find(part)) != text.npos;) text.erase(at, part.size());
    return text;
  }

  std::vector<std::shared_ptr<Subscription>> _hits;
};

}  // namespace

TagSkillKinds StrikeTagSkills() {
  using enum E_HeroTagSkillType;
  static const TagSkillKind kinds[] = {
      {Army, MakeTagSkill<TagSkillPlayerArmyFlagDrop>}, {Maid, MakeTagSkill<TagSkillPlayerMaid>},
      {Hornet, MakeTagSkill<TagSkillPlayerHornet>},     {Rogue, MakeTagSkill<TagSkillPlayerRogue>},
      {Writer, MakeTagSkill<TagSkillPlayerWriter>},
  };
  return kinds;
}

}  // namespace Korvane
