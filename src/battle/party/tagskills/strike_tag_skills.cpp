/*
 * Runs two tag skills that strike again some time after their first missiles. The first throws at
 * a random choice of enemies, may throw a second time, and leaves orbs where the targets stood;
 * whoever is in control on touching one gets a time effect. The second marks the enemies its
 * missiles hit and damages them after a delay if they still stand. Both start from the animation
 * event and go on in tasks of their own, so they look again at enemies that may have died
 * meanwhile.
 */
#include "battle/characters/character_distance_under_checker.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/party/tagskills/tag_skill_family.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_prefab_cache.h"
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

// Throws at several enemies, and where they stood there is something to pick up.
class TagSkillPlayerRogue final : public TagSkillPlayerBase {
  // Without the prefab the throws still work, but no orbs are dropped.
  Task<> InitializeAsync() override {
    co_await TagSkillPlayerBase::InitializeAsync();
    _dropItemPrefab = co_await BattlePrefabCache::Load("Effect/Missile/PC/Rogue/vfx_pc_rogue_tag_01_orb");
  }
  Task<> ProcessAsync() override {
    // Chosen before the animation, so that the throw in the middle of it knows its main target.
    _target = FindTarget();
    co_await PlayTagMoveAsync();
  }

  void OnAnimationTagEvent(glm::vec3 position, Object*) override {
    if (!_missileScript) return;
    auto targets = PickTargets();
    auto shooter = _hero->CreateMissileShooter();
    // The first round deals Rate(2) and drops Param(4) orbs for each target; the second deals
    // Rate(3) and drops none.
    for (auto& target : targets) ThrowAsync(shooter, position, target, Rate(2), Param(4)).Forget();
    if (Param(3) != 0) ThrowAgainAsync(shooter, position, targets).Forget();
  }

  using Targets = std::vector<Ptr<BattleFieldObject>>;
  Targets PickTargets() const {
    Targets others;
    for (auto& enemy : Battle().EnemyManager->Characters())
      if (enemy && !enemy->IsGimmick() && _target != enemy) others.emplace_back(enemy);
    // With Param(1) at 3, up to two others join the main target. The lower bound matters at 0: -1
    // turned into a size would be huge and take everybody.
    auto count = std::min(others.size(), static_cast<size_t>(std::max(Param(1) - 1, 0)));
    for (size_t i = 0; i < count; ++i) {
      // Draws from the places not yet settled, so nobody is picked twice and just the first count
      // places need shuffling.
      auto other = Random::Range(static_cast<int>(i), static_cast<int>(others.size()));
      std::swap(others[i], others[static_cast<size_t>(other)]);
    }
    others.resize(count);
    if (_target) others.push_back(_target);
    return others;
  }

  Task<> ThrowAgainAsync(std::shared_ptr<MissileShooter> shooter, glm::vec3 position, Targets targets) {
    co_await Life().Delay(1.5);
    // Targets that vanished in the 1.5 seconds are left out.
    for (auto& target : targets)
      if (target) ThrowAsync(shooter, position, target, Rate(3), 0).Forget();
  }

  Task<> ThrowAsync(std::shared_ptr<MissileShooter> shooter, glm::vec3 position,
                    Ptr<BattleFieldObject> target, float damageRate, int dropCount) {
    _missileScript->SetAttackType(DataMissile::E_AttackType::TagSkill);
    _hero->ProcessMissileSkillsAndBonus(*_missileScript, E_HeroAttackType::TagSkill);
    // Copied now, since the target may be gone when the orbs fall 2.8 seconds later.
    auto spot = target->Position();
    shooter
        ->ShootAsync({.ShootPos = position,
                      .Direction = UnitOf(Level(spot - _hero->Position())),
                      .MissileScript = _missileScript,
                      .DamageParameter = _hero->GetDamageParam(E_HeroAttackType::TagSkill, damageRate),
                      .TargetPos = spot,
                      .Target = target->Host()})
        .Forget();
    co_await Life().Delay(2.8);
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

  void DropOrb(glm::vec3 spot, const Shared<DataTimeEffect>& effect) {
    // Stays hidden until it has its place, so it isn't seen for a moment somewhere else.
    auto& orb = InstantiateHidden(*_dropItemPrefab, Battle().WorldRoot.Get());
    auto& item = orb.GetOrAdd<GoDropItem>();
    orb.SetPosition(spot);
    orb.SetActive(true);
    auto picked = item.OnGet.AsStream().First().Subscribe([orb = Ptr(&orb), effect] {
      orb->Destroy();
      // The hero in control at this moment gets the effect, who need not be the one who threw.
      auto* hero = Battle().PlayerManager->ControlHero();
      BattleUtil::CreateEffectAsync("Missile/PC/Rogue/vfx_pc_rogue_tag_01_orb_hit", hero->Position(), 2)
          .Forget();
      SoundManager::Instance().PlaySe("SE_Rogue_TagSkill_GetBall");
      hero->ApplyTimeEffect(effect);
    });
    // Bound to the orb as well as to _orbs: it ends with the orb, or earlier when the stage or the
    // game does.
    picked.AddTo(orb);
    _orbs.Add(Tie(picked));
    auto lifeTime = Timer(Rate(5)).Subscribe([orb = Ptr(&orb)] { orb->Destroy(); });
    // The timer goes with the orb, so it can't fire for one that was picked up before.
    lifeTime.AddTo(orb);
    _orbs.Add(Tie(lifeTime));
  }

  Ptr<BattleFieldObject> _target;
  Shared<Template> _dropItemPrefab;
  Subscriptions _orbs;
};

// What it writes on its enemies comes true a little later.
class TagSkillPlayerWriter final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    auto effects = Split(Master().ParamString, ';');
    auto scripts = Scripts();
    // Handlers left from the last play would strike the same enemy a second time.
    _hits.Clear();
    // Scripts and effects go in pairs by place; with three scripts and two effects the third
    // script marks nobody.
    for (size_t i = 0; i < scripts.size() && i < effects.size(); ++i) AddOnHitEvent(scripts[i], effects[i]);
    co_await PlayTagMoveAsync();
  }
  // A single script comes before the list.
  MissileScripts Scripts() const { return _missileScript ? MissileScripts{_missileScript} : _missileScripts; }

  void OnAnimationTagEvent(glm::vec3, Object* bone) override { ShootAllAsync(bone).Forget(); }
  Task<> ShootAllAsync(Ptr<Object> bone) {
    // Taken once, so the whole series starts from one spot even if the hero moves between the
    // shots.
    auto position = _hero->Position();
    for (auto& script : Scripts()) {
      _hero->ShootTagMissile(script, position, bone.Get(), 1, false);
      co_await Life().Delay(Rate(3));
    }
  }

  // The first hit opens a short time for others to follow.
  void AddOnHitEvent(Shared<DataMissileScript> script, std::string effect) {
    auto hits = _hero->MissileShooter()->OnHitCharacter.AsStream().Filter(
        [script](const MissileShooter::Contact& hit) {
          return hit.Character && hit.Missile && IsFrom(script.get(), *hit.Missile);
        });
    // Answers the hits of this script, the first one included, until EndAsync closes it 0.3
    // seconds after that first hit. Later hits leave no mark.
    auto strikes = hits.Subscribe(
        [this, effect](const MissileShooter::Contact& hit) { StrikeAsync(hit.Character, effect).Forget(); });
    Tie(strikes).AddTo(_hits);
    Tie(hits.First().Subscribe([this, strikes] { EndAsync(strikes).Forget(); })).AddTo(_hits);
  }

  Task<> EndAsync(Subscription strikes) {
    co_await Life().Delay(0.3);
    strikes.Dispose();
  }

  Task<> StrikeAsync(LifePtr<GoCharacterBase> enemy, std::string effect) {
    if (!IsStanding(enemy)) co_return;
    Ptr<Object> root = enemy->CharacterRoot;
    // The mark has the name of the strike without its ending: "ink_hit" is marked by "ink".
    auto mark = co_await BattleUtil::CreateEffectAsync(Without(effect, "_hit"), root->Position(), 2, root);
    if (mark) {
      // Reset below its new parent, so the mark sits on the enemy's root and takes over its scale.
      mark->SetLocalPosition({});
      mark->SetLocalRotation({1, 0, 0, 0});
      mark->SetLocalScale(1);
    }
    co_await Life().Delay(Rate(1));
    // Whoever fell during the delay gets neither the effect nor the damage.
    if (!IsStanding(enemy)) co_return;
    int attack = AttackShare(2);
    // Not waited for, so loading can't hold up the damage. It stands before Hit, which may kill
    // the enemy whose place and size are read here.
    ShowStrikeAsync(effect, enemy->Position(), root->LocalScale()).Forget();
    Hit(*enemy, attack);
  }
  Task<> ShowStrikeAsync(std::string effect, glm::vec3 position, glm::vec3 scale) {
    if (auto shown = co_await BattleUtil::CreateEffectAsync(effect, position, 2)) shown->SetLocalScale(scale);
  }
  static std::string Without(std::string text, std::string_view part) {
    // Searches from the start each time and ends because the text gets shorter. The part must not
    // be empty, as that would be found without end.
    for (size_t at; (at = text.find(part)) != text.npos;) text.erase(at, part.size());
    return text;
  }

  Subscriptions _hits;  // of the last play
};

}  // namespace

TagSkillKinds StrikeTagSkills() {
  using enum E_HeroTagSkillType;
  static const TagSkillKind kinds[] = {
      {Rogue, MakeTagSkill<TagSkillPlayerRogue>},
      {Writer, MakeTagSkill<TagSkillPlayerWriter>},
  };
  return kinds;
}

}  // namespace Korvane
