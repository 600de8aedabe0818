/*
 * Holds the tag skills that mainly change what heroes and enemies can do: they weaken, hasten,
 * heal, silence or answer missiles. Their common way is to subscribe to hits, spawns or the
 * partner's skill at the start or at the animation event, and to change a status by an amount that
 * is later taken back. Tasks that outlast the play keep the status or the subscriptions they need
 * themselves. Where a skill stores subscriptions in a member, it drops those of the last play
 * before it adds new ones.
 */
#include <set>

#include "battle/missiles/missile_manager.h"
#include "battle/party/tagskills/tag_skill_family.h"
#include "core/sound/sound_manager.h"

namespace Korvane {
namespace {

// Weakens whom it hits first, and lets the partner evade after its next tag skill.
class TagSkillPlayerGuard final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override { co_await PlayTagMoveAsync(); }

  void OnAnimationTagEvent(glm::vec3 position, Object* bone) override {
    ShootTagMissile(position, bone);
    if (Param(2) > 0)
      Tie(_hero->MissileShooter()->OnHitCharacter.AsStream().First().Subscribe(
          [this](const MissileShooter::Contact& hit) {
            if (hit.Character && hit.Missile && IsFrom(_missileScript.get(), *hit.Missile))
              WeakenAsync(hit.Character).Forget();
          }));
    // Listens for one end of the partner's skill, so each play of this skill gives at most one
    // evasion.
    if (auto* partner = Param(4) >= 1 ? Partner() : nullptr)
      Tie(partner->OnTagSkillEnd.AsStream().First().Subscribe(
          [this, status = partner->StatusHero] { EvadeAsync(status).Forget(); }));
  }

  Task<> WeakenAsync(LifePtr<GoCharacterBase> enemy) {
    // Taken from the base attack, so other bonuses don't change it: 0.2 of 150 is 30. The same
    // number is given back later.
    int reduction = static_cast<int>(Rate(3) * static_cast<float>(enemy->Status()->BaseAtk()));
    enemy->Status()->ApplyAttackUp(-reduction);
    co_await Life().Delay(Rate(2));
    // An enemy that no longer stands gets nothing back.
    if (IsStanding(enemy)) enemy->Status()->ApplyAttackUp(reduction);
  }

  Task<> EvadeAsync(std::shared_ptr<CharacterStatusHero> status) {
    // The amount is remembered, so adding and taking away cancel out.
    int evasion = Param(5);
    status->ApplyEvasion(evasion);
    co_await Life().Delay(Rate(4));
    status->ApplyEvasion(-evasion);
  }
};

// The partner may come sooner, and brings a song with it.
class TagSkillPlayerBard final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    _hits.Dispose();
    if (Param(2) > 0) {
      _hits = OnTagMissileHit().Subscribe(
          [this, counted = std::set<std::string>()](const MissileShooter::Contact& hit) mutable {
            if (counted.insert(hit.Missile->Master().MissileId).second) HastenPartnerAsync().Forget();
          });
      Tie(_hits);
    }
    auto* partner = Partner();
    if (!Master().ParamString.empty() && partner) TeachSong(*partner);
    co_await PlayTagMoveAsync();
  }

  // The partner's wait begins anew when this skill ends.
  Task<> HastenPartnerAsync() {
    co_await Life().Until([this] { return _hero->IsTagSkillEnd; });
    // Asked for after the wait, since the hero at the side may be another by then.
    if (auto* partner = Battle().PlayerManager->SubHero()) partner->StatusHero->TagCooltimeReduce(Rate(2));
  }

  void TeachSong(GoCharacterHero& partner) {
    auto song = std::make_shared<DataMissileScript>(Master().ParamString);
    // Fixed when the song is taught, not when the partner sings it.
    auto damage = partner.GetDamageParam(E_HeroAttackType::TagSkill);
    // One song per play: it is sung at the partner's next tag skill and then forgotten.
    Tie(partner.OnTagSkill.AsStream().First().Subscribe([singer = Ptr(&partner), song, damage] {
      singer->MissileShooter()
          ->ShootAsync({.ShootPos = singer->Position() + BattleManager::DefaultShootPosUp,
                        .Direction = singer->Host().Forward(),
                        .MissileScript = song,
                        .DamageParameter = damage,
                        .TargetPos = singer->Position()})
          .Forget();
    }));
  }

  Subscription _hits;
};

// Runs about for a while, harder to hurt, and stronger with each hit of its missile.
class TagSkillPlayerCourier final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override { co_await PlayTagMoveAsync(); }
  void OnAnimationTagEvent(glm::vec3, Object*) override { RunAsync().Forget(); }

  Task<> RunAsync() {
    auto status = _hero->StatusHero;
    // Kept as numbers, so that exactly these are taken back below.
    float speed = Rate(2) * status->BaseMoveSpeed(), reduction = Rate(3), duration = Rate(1);
    status->ApplyDamageReduce(reduction);
    status->ApplyMoveSpeedUp(speed);
    if (_missileScript) _hero->ShootTagMissile(_missileScript, _hero->Position(), nullptr, 1, false);
    // The text serves only as a switch here. The partner gets the same speed bonus, measured by
    // the base speed of this hero and not by its own.
    if (auto* partner = Master().ParamString.empty() ? nullptr : Partner())
      Tie(partner->OnTagSkillEnd.AsStream().First().Subscribe(
          [this, other = partner->StatusHero, speed, duration] {
            HurryAsync(other, speed, duration).Forget();
          }));
    // With Param(5) at zero this stays an empty subscription and hits bring nothing.
    auto hits = Param(5) > 0 ? CountHits() : Subscription();
    float elapsed = 0;
    // Counts the time of the player's side, and ends early only if the hero dies.
    co_await Life().Until([&] {
      elapsed += BattleTime::GetDeltaTime(E_Team::Player);
      return elapsed > duration || _hero->IsDie();
    });
    status->ApplyMoveSpeedUp(-speed);
    status->ApplyDamageReduce(-reduction);
    // No hit adds to the bonus any more, but what has been gathered stays until _lapse takes it
    // away.
    hits.Dispose();
  }

  Task<> HurryAsync(std::shared_ptr<CharacterStatusHero> status, float speed, float duration) {
    status->ApplyMoveSpeedUp(speed);
    co_await Life().Delay(duration);
    status->ApplyMoveSpeedUp(-speed);
  }

  // Each hit adds a bonus and starts the clock again; when Rate(5) seconds pass without one, the
  // whole sum goes at once. With a rate of 0.05 and a base attack of 101, a hit adds 6 and three
  // hits add 18.
  Subscription CountHits() {
    _hits.Dispose();
    _hits = OnTagMissileHit().Subscribe([this] {
      auto& status = *_hero->StatusHero;
      int attack = MathfExt::RoundUpToInt(Rate(4) * static_cast<float>(status.BaseAtk()));
      int critical = MathfExt::RoundUpToInt(Rate(4) * static_cast<float>(status.BaseCritical()));
      AddBonus(attack, critical);
      _sinceHit = 0;
      LogTrace("Courier Tag AddAttack : {} AddCritical : {}", _attackBonus, _criticalBonus);
    });
    Tie(_hits);
    // One watcher serves several plays, because the bonus of an earlier play may still have to
    // lapse.
    if (!_lapse.Active()) {
      _lapse = EveryStep().Subscribe([this] {
        if (_attackBonus == 0 && _criticalBonus == 0) return;
        _sinceHit += BattleTime::GetDeltaTime(E_Team::Player);
        if (_sinceHit < Rate(5)) return;
        LogTrace("Courier Tag RestoreAttack : {} RestoreCritical : {}", _attackBonus, _criticalBonus);
        AddBonus(-_attackBonus, -_criticalBonus);
      });
      Tie(_lapse);
    }
    return _hits;
  }
  // Status and sums change together here, so the sums say how much has to be taken back.
  void AddBonus(int attack, int critical) {
    _hero->StatusHero->ApplyAttackUp(attack);
    _hero->StatusHero->ApplyCriticalUp(critical);
    _attackBonus += attack;
    _criticalBonus += critical;
  }

  Subscription _hits, _lapse;
  int _attackBonus = 0, _criticalBonus = 0;
  float _sinceHit = 0;
};

// Frozen enemies bring the partner back sooner, and burst when they die.
class TagSkillPlayerMerry final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    _watch.Clear();
    // The limit of reductions holds for one play.
    _reduceCount = 0;
    auto& enemies = *BattleManager::Instance()->EnemyManager;
    // Enemies already on the field are watched now, later ones as they spawn.
    for (auto& enemy : enemies.FieldEnemies())
      if (enemy) WatchFreezing(*enemy);
    _watch.Add(Tie(enemies.OnSpawned.Subscribe([this](const Ptr<GoCharacterEnemy>& enemy) {
      if (enemy) WatchFreezing(*enemy);
    })));
    auto& row = Master();
    if (row.Param2 > 0 && row.Param3 > 0 && !row.ParamString.empty())
      _watch.Add(Tie(enemies.OnEnemyDieBefore.Subscribe([this](const Ptr<GoCharacterEnemy>& enemy) {
        // Heard before the death is carried out, while the enemy still counts as frozen. It bursts
        // only as long as a missile of this skill is in the field.
        if (enemy && enemy->IsFreeze() && IsMissileFlying()) Burst(*enemy);
      })));
    _hero->LookAtDirect(_hero->Position() + glm::vec3(0, 0, -1));
    co_await PlayTagAnimation();
    co_await BlockControlAsync();
  }

  void WatchFreezing(GoCharacterEnemy& enemy) {
    auto watch =
        enemy.TimeEffect()->OnEffectApply.Subscribe([this](const TimeEffectManager::Applied& applied) {
          // Freezing comes in two forms: as a type of its own, or as a general one whose parameter
          // names it.
          auto type = applied.Data->EffectType;
          if (type == E_TimeEffect::Freeze ||
              (type == E_TimeEffect::CC && applied.Data->Master->SkillTypeParam == "Freeze"))
            ReduceAsync().Forget();
        });
    // Ends with the enemy's life or with the next play, whichever comes first.
    watch.AddTo(enemy.Life()).AddTo(_watch);
  }
  Task<> ReduceAsync() {
    co_await Life().NextFrame();
    co_await Life().Until([this] { return _hero->IsTagSkillEnd; });
    auto* partner = Battle().PlayerManager->SubHero();
    // Tested after the wait, as several freezes may be waiting together: with a limit of 3, five
    // of them bring three reductions. One that finds no partner uses up nothing.
    if (!partner || _reduceCount >= Param(2)) co_return;
    ++_reduceCount;
    partner->StatusHero->TagCooltimeReduce(static_cast<float>(Param(3)));
  }

  bool IsMissileFlying() const {
    auto& missiles = BattleManager::Instance()->MissileManager->FieldMissiles();
    return std::ranges::any_of(missiles, [this](const Ptr<GoMissileBase>& missile) {
      return missile && missile->ScriptMaster && missile->ScriptMaster->Key == Master().MissileScript;
    });
  }
  // The shot comes from the dying enemy's own shooter and carries the enemy's own damage.
  void Burst(GoCharacterEnemy& enemy) const {
    auto& shooter = *enemy.MissileShooter();
    shooter.ClearParentCharacter();
    shooter
        .ShootAsync({.ShootPos = enemy.Position() + BattleManager::DefaultShootPosUp,
                     .Direction = enemy.Host().Forward(),
                     .MissileScript = std::make_shared<DataMissileScript>(Master().ParamString),
                     .DamageParameter = enemy.GetDamageParam()})
        .Forget();
  }

  Subscriptions _watch;
  int _reduceCount = 0;
};

// Whom it hits can't look away, and makes the party stronger.
class TagSkillPlayerDemonia final : public TagSkillPlayerBase {
  void StartSetting() override {
    // A kinematic body isn't pushed about by forces or collisions while the skill goes on.
    if (auto* body = _hero->Rigidbody()) body->SetKinematic(true);
    TagSkillPlayerBase::StartSetting();
  }

  void OnAnimationTagEvent(glm::vec3 position, Object* bone) override {
    if (!_missileScript) return;
    _spell.Clear();
    _damagedEnemies.clear();
    _spell.Add(Tie(OnTagMissileHit().Subscribe([this](const MissileShooter::Contact& hit) {
      // Each enemy is listed once, so the reward below counts enemies and not hits.
      if (std::ranges::find(_damagedEnemies, hit.Character) == _damagedEnemies.end())
        _damagedEnemies.push_back(hit.Character);
    })));
    // Repeated at each step, because the enemies would otherwise turn away again by themselves.
    _spell.Add(Tie(EveryStep().Subscribe([this] {
      for (auto& enemy : _damagedEnemies)
        if (enemy) enemy->LookAtDirect(_hero->Position());
    })));
    ShootTagMissile(position, bone);
  }

  Task<> ProcessAsync() override {
    _damagedEnemies.clear();
    co_await PlayTagAnimation();
    co_await BlockControlAsync();
    // Enemies may look elsewhere from here on; the list stays, as the rewards depend on it.
    _spell.Clear();
    if (_damagedEnemies.empty()) co_return;
    if (Param(3) > 0) _hero->HealByRate(Rate(3), true);
    auto* partner = BattleManager::Instance()->PlayerManager->SubHero();
    if (Param(4) > 0 && partner) partner->HealByRate(Rate(4), true, _hero->StatusHero->AddHealRate());
    auto row = TimeEffectMaster::GetOrDefault(Master().ParamString);
    // A Param(2) of zero or less must stop here, since it is turned into an unsigned size below.
    if (!row || Param(2) <= 0) co_return;
    auto effect = std::make_shared<DataTimeEffect>(row, 1);
    // Three enemies and a Param(2) of 2 apply the effect six times. Enemies that have died since
    // still count.
    for (size_t i = 0; i < _damagedEnemies.size() * static_cast<size_t>(Param(2)); ++i)
      _hero->ApplyTimeEffect(effect);
  }

  Subscriptions _spell;
  std::vector<Ptr<GoCharacterBase>> _damagedEnemies;
};

// Its music silences the other.
class TagSkillPlayerTuner final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    auto& sound = SoundManager::Instance();
    // Reads the volume before the fade to silence and brings it back when this scope is left, so
    // it has to stand above the next line.
    auto louder = ScopedSubscription(Subscription::FromAction(
        [&sound, volume = sound.GetBgmVolume()] { sound.SetBgmVolumeFade(volume, 0.6f); }));
    sound.SetBgmVolumeFade(0, 0.6f);
    // Started but not yet waited for, so the block of control runs beside it.
    auto animation = PlayTagAnimation();
    int length = co_await BlockControlAsync();
    int duration = _missileScript ? static_cast<int>(_missileScript->MissileDuration() * 1000) : 0;
    // Control stays locked while the missile lasts: 2.5 seconds against a length of 1800 leave 0.7
    // seconds more.
    if (duration > length) {
      _hero->SetEventControlLock(true);
      co_await Life().Delay((duration - length) * 0.001);
      _hero->SetEventControlLock(false);
    }
    co_await animation;  // a body without art strikes later than its length says
  }
};

// Shows a weapon of its own for the length of the skill, and holds back control only if a time
// effect was given to the hero.
class TagSkillPlayerNurse final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    LookAtTarget();
    _hero->EnableUniqueWeapon();
    co_await PlayTagAnimation();
    if (ApplyTimeEffectToHero()) co_await BlockControlAsync();
    _hero->DisableUniqueWeapon();
  }
};

// Heroes get something while they stand where its missile lies.
class TagSkillPlayerPioneer final : public TagSkillPlayerBase {
  void OnAnimationTagEvent(glm::vec3 position, Object* bone) override {
    ShootTagMissile(position, bone);
    if (auto row = TimeEffectMaster::GetOrDefault(Master().TimeEffect))
      _dataTimeEffect = std::make_shared<DataTimeEffect>(row, 1);
  }

  // Of one play.
  struct Area {
    Subscriptions Watch;
    Shared<TimeEffectBase> Given;  // the last effect

    void TakeBack() {
      // Emptied before the release, so taking back twice does nothing the second time.
      if (auto effect = std::exchange(Given, nullptr)) effect->ForceRelease();
    }
  };

  Task<> ProcessAsync() override {
    // Shared with CleanUpAsync, because the handlers hold a plain reference to it and it must
    // outlast them.
    auto area = std::make_shared<Area>();
    if (_missileScript) WatchArea(*area);
    int length = co_await PlayTagMoveAsync();
    // The play has used up part of the missile's time: 6 seconds less a length of 1500 leave 4.5.
    // A negative rest counts as zero.
    if (_missileScript) CleanUpAsync(area, _missileScript->MissileDuration() - Milliseconds(length)).Forget();
  }
  static float Milliseconds(int count) { return static_cast<float>(count) * 0.001f; }

  void WatchArea(Area& area) {
    auto& shooter = *_hero->MissileShooter();
    // Gives the hero only if the missile is from this skill, and null for strangers' missiles and
    // for enemies.
    auto heroIn = [this](const MissileShooter::Contact& contact) {
      bool isOwn = contact.Missile && IsFrom(_missileScript.get(), *contact.Missile);
      return isOwn ? dynamic_cast<GoCharacterHero*>(contact.Character.Get()) : nullptr;
    };
    area.Watch.Add(
        Tie(shooter.OnEnterCharacter.Subscribe([this, heroIn, &area](const MissileShooter::Contact& contact) {
          auto* hero = heroIn(contact);
          if (hero && _dataTimeEffect) area.Given = hero->ApplyTimeEffect(_dataTimeEffect);
        })));
    area.Watch.Add(
        Tie(shooter.OnLeaveCharacter.Subscribe([heroIn, &area](const MissileShooter::Contact& contact) {
          if (heroIn(contact)) area.TakeBack();
        })));
  }

  Task<> CleanUpAsync(std::shared_ptr<Area> area, float delay) {
    co_await Life().Delay(std::max(delay, 0.0f));
    // Closed before the effect is taken back, so nobody can receive a new one afterwards.
    area->Watch.Close();
    area->TakeBack();
  }

  Shared<DataTimeEffect> _dataTimeEffect;
};

// Answers destroyed missiles with its own.
class TagSkillPlayerWeaver final : public TagSkillPlayerBase {
  Task<> ProcessAsync() override {
    auto reactions = std::make_shared<Subscriptions>();
    // Starts at zero, so even the first answer has to wait until Rate(2) seconds have passed.
    auto cooltime = std::make_shared<float>(0);  // since the last answer of this play
    reactions->Add(
        Tie(EveryFrame().Subscribe([cooltime] { *cooltime += BattleTime::GetDeltaTime(E_Team::Player); })));
    reactions->Add(Tie(_hero->MissileShooter()->OnRemoveMissileEvent.Subscribe(
        [this, cooltime](const std::pair<Ptr<GoMissileBase>, Ptr<GoMissileBase>>& removal) {
          // The effect needs both missiles: it appears at the first and points towards the second.
          if (!removal.first || !removal.second) return;
          auto position = removal.first->Host().Position();
          BattleUtil::CreateEffectWithDirectionAsync("Missile/PC/Weaver/vfx_pc_weaver_tag_01_attacked",
                                                     position,
                                                     Level(removal.second->Host().Position() - position), 2)
              .Forget();
          StrikeBack(*cooltime);
        })));
    LookAtTarget();
    co_await PlayTagAnimation();
    if (ApplyTimeEffectToHero()) co_await BlockControlAsync();
    // Not waited for: the answers go on for Rate(3) seconds after the play. Each play has its own
    // set, so a new one doesn't cut the old one short.
    CleanUpAsync(reactions).Forget();
  }
  Task<> CleanUpAsync(std::shared_ptr<Subscriptions> reactions) {
    co_await Life().Delay(Rate(3));
    reactions->Close();
  }

  void StrikeBack(float& cooltime) {
    if (Master().ParamString.empty() || cooltime < Rate(2)) return;
    // Set back before the search, so an answer that finds no enemy uses up the wait too.
    cooltime = 0;
    auto* enemy = BattleUtil::FindTarget(_hero->MyTeam(), _hero->Position());
    if (!enemy) return;
    auto script = std::make_shared<DataMissileScript>(Master().ParamString);
    script->SetAttackType(DataMissile::E_AttackType::TagSkill);
    _hero->MissileShooter()
        ->ShootAsync({.ShootPos = _hero->Position(),
                      .Direction = UnitOf(Level(enemy->Position() - _hero->Position())),
                      .MissileScript = script,
                      .DamageParameter = _hero->GetDamageParam(E_HeroAttackType::Normal),
                      .TargetPos = enemy->Position()})
        .Forget();
  }
};

}  // namespace

TagSkillKinds SupportTagSkills() {
  using enum E_HeroTagSkillType;
  // Static, so the table is built once and stays valid after the call.
  static const TagSkillKind kinds[] = {
      {Guard, MakeTagSkill<TagSkillPlayerGuard>},     {Bard, MakeTagSkill<TagSkillPlayerBard>},
      {Courier, MakeTagSkill<TagSkillPlayerCourier>}, {Merry, MakeTagSkill<TagSkillPlayerMerry>},
      {Demonia, MakeTagSkill<TagSkillPlayerDemonia>}, {Tuner, MakeTagSkill<TagSkillPlayerTuner>},
      {Nurse, MakeTagSkill<TagSkillPlayerNurse>},     {Pioneer, MakeTagSkill<TagSkillPlayerPioneer>},
      {Weaver, MakeTagSkill<TagSkillPlayerWeaver>},
  };
  return kinds;
}

}  // namespace Korvane
