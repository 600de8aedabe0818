/*
 * Boxes that take hits from missiles, and one that merely stands there. A collision event leads to
 * the OnHit of the box, which asks TakeHit whether the missile counts; the shared hit points then
 * decide between a hit effect and the end of the box. A fragile box may count down and explode
 * before it leaves something behind, while a random box pays its reward first and plays its
 * opening afterwards. Both ends run as tasks that nobody waits for, so they check that the box is
 * alive after waiting.
 */
#include "battle/gimmicks/go_gimmick_boxes.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/battle_log_manager.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/gimmicks/warning_attack_guide_manager.h"
#include "battle/hud/battle_ui.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/stage/enemy_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/pools/simple_pool.h"
#include "data/characters/units.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_battle.h"
#include "engine/core/random.h"
#include "engine/physics/rigid_body.h"

namespace Korvane {

REGISTER_COMPONENT(GoGimmickBoxBase);
REGISTER_COMPONENT(GimmickCreatorFragileBox);
REGISTER_COMPONENT(GoGimmickFragileBox);
REGISTER_COMPONENT(GimmickCreatorRandomBox);
REGISTER_COMPONENT(GoGimmickRandomBox);
REGISTER_COMPONENT(GimmickCreatorInvisibleBox);
REGISTER_COMPONENT(GoGimmickInvisibleBox);

// ── Hits ──

void GoGimmickBoxBase::SetUpHits(int hp, E_Team damageTeam, bool isShield) {
  _hp = _maxHp = hp;
  _damageTeam = damageTeam;
  // The bar exists from the start but stays hidden until the first hit that counts.
  _hpGaugeBar = CreateHpBar(isShield);
  if (_hpGaugeBar) _hpGaugeBar->Host().SetActive(false);
}

// The checks come before any change, so a missile that doesn't count costs nothing. At 0 hit
// points it refuses as well, which keeps a box from being broken twice while its end is still
// running.
bool GoGimmickBoxBase::TakeHit(const engine::Collider& collider) {
  auto* missile = collider.Host().GetInParents<GoMissileBase>(true);
  if (!missile || _hp < 1) return false;
  if (!collider.Host().Get<ICollisionAttacker>()) return false;  // what looks ahead of it strikes nobody
  bool isFoe = missile->MyTeam == E_Team::Enemy;
  // HitTypes holds back missiles that aren't the enemy's. Those of the enemy count whatever their
  // type, if the team below allows them.
  if (!isFoe && std::ranges::find(HitTypes, missile->Data()->AttackType) == HitTypes.end()) return false;
  if (_damageTeam != E_Team::Neutral && _damageTeam != missile->MyTeam) return false;
  --_hp;
  if (!missile->IsDestroyed()) missile->IncreaseAttackCount();
  auto battle = BattleManager::Instance();
  if (battle->UI && battle->UI->DamageTextManager) {
    auto& text =
        battle->UI->DamageTextManager->Spawn(E_DamageTextType::Damage, Position() + glm::vec3(0, 1, 0), "1");
    // The colour follows the hero under control, whoever fired the missile.
    if (auto* hero = battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr)
      text.SetElement(hero->GetElementType(), false);
  }
  if (_hpGaugeBar) {
    _hpGaugeBar->Host().SetActive(true);
    // The casts matter: 2 of 3 hit points must give 0.67, where whole numbers would give 0.
    _hpGaugeBar->UpdateGauge({static_cast<float>(_hp) / static_cast<float>(_maxHp), _hp, _maxHp});
  }
  return true;
}

void GoGimmickBoxBase::ShowEffect(const std::string& name) const {
  BattleUtil::CreateEffectAsync(name, Position() + glm::vec3(0, 0.5f, 0), 2).Forget();
}

void GoGimmickBoxBase::RemoveBox() {
  if (_hpGaugeBar) _hpGaugeBar->Host().Destroy();
  Host().Destroy();
}

// ── Fragile boxes ──

Task<Ptr<GoGimmickBase>> GimmickCreatorFragileBox::CreateGimmick(Ptr<Tilemap>) {
  // Default adds nothing to the name; Oak_2 leads to "Prefabs/GoGimmickFragileBoxOak_2".
  auto name =
      "Prefabs/GoGimmickFragileBox" + (Prefab == E_Prefab::Default ? "" : std::string(EnumName(Prefab)));
  auto box = co_await Make<GoGimmickFragileBox>(name);
  box->Initialize(*this);
  co_return box;
}

void GoGimmickFragileBox::Initialize(const GimmickCreatorFragileBox& data) {
  constexpr auto normal = DataMissile::E_AttackType::Normal;
  // HitTypes has to be settled before SetUpHits, because a box that normal attacks can't hurt gets
  // the shield bar. The type Shield adds nothing here, so a prefab that already lists Normal still
  // gets the ordinary bar.
  if (data.DestroyType == GimmickCreatorFragileBox::E_DestroyType::Normal &&
      std::ranges::find(HitTypes, normal) == HitTypes.end())
    HitTypes.push_back(normal);
  _plan = {.Script = data.DestroyMissileScriptId,
           .GroundWarning = data.DestroyWarningPrefab,
           .EventValue = data.DestroyEventValue,
           .Warnings = data.DestroyWarnings,
           .Delay = data.DestroyDelay,
           .GroundWarningSize = data.DestroyWarningPrefabScale,
           .DamageRate = ConvertIntToRate(data.DamageRate),
           .IgnoreTime = data.CollisionIgnoreTime,
           .MissileTeam = data.MissileTeam,
           .Event = data.DestroyEventType,
           .Direction = data.DirectionVector()};
  SetUpHits(data.Hp, data.DamageTeam, std::ranges::find(HitTypes, normal) == HitTypes.end());
  SetActiveBox(_hp);
  auto* handler = Get<Korvane::CollisionEventHandler>();
  if (!handler) {
    LogError("CollisionEventHandler not found");
    return;
  }
  handler->OnEnterTrigger.Subscribe([this](const Ptr<engine::Collider>& other) { OnHit(*other); })
      .AddTo(*this);
}

// The model is chosen by the hits left, within the models there are. With three of them, 5 hits
// show the third and 2 the second. 0 still shows the first, so a broken box stays visible during
// its countdown.
void GoGimmickFragileBox::SetActiveBox(int hp) {
  for (auto& model : _boxModels)
    if (model) model->SetActive(false);
  if (_boxModels.empty()) return;
  auto shown = std::clamp(hp, 1, static_cast<int>(_boxModels.size()));
  if (auto& model = _boxModels[static_cast<size_t>(shown - 1)]) model->SetActive(true);
}

void GoGimmickFragileBox::OnHit(const engine::Collider& collider) {
  // The time is checked first because TakeHit already takes a hit point. With an IgnoreTime of
  // 0.5, a missile 0.2 seconds after the last hit costs nothing and doesn't restart the time. As
  // the count begins at 0, this also covers the first moments of the box.
  if (_sinceHit < _plan.IgnoreTime || !TakeHit(collider)) return;
  _sinceHit = 0;
  SetActiveBox(_hp);
  if (_hp >= 1)
    ShowEffect(HitEffect);
  else
    DestroyAsync().Forget();
}

// The state says at once that the box no longer stands, though the object remains until the end.
// Without a script there is neither countdown nor explosion, and the delay isn't waited for.
// Removal comes last, since the steps before it read the box's position.
Task<> GoGimmickFragileBox::DestroyAsync() {
  StateRawData->IsVisible = false;
  // A heavy body is hard to push away while the countdown runs.
  if (auto* body = Get<RigidBody>()) body->mass = 1000;
  if (!_plan.Script.empty()) {
    co_await CountDown();
    if (!Alive()) co_return;
    co_await Explode();
  }
  if (!Alive()) co_return;
  ShowEffect(FinishEffect);
  LeaveBehind();
  RemoveBox();
}

Task<> GoGimmickFragileBox::CountDown() {
  auto* guide = BattleManager::Instance()->WaringGuide.get();
  constexpr int blinks = 15;
  // The whole delay starts here and is awaited after the blinking, whose rounded pauses don't add
  // up exactly. A delay of 2 seconds gives 15 pauses of 133 ms, or 1.995 seconds, and this covers
  // the rest.
  auto isOver = AsTask(Delay(_plan.Delay));
  Task<Ptr<WarningAttackGuideBase>> ground;
  if (guide && !_plan.GroundWarning.empty())
    ground = guide->SpawnGround(_plan.GroundWarning, Position(), _plan.GroundWarningSize, _plan.Delay);
  if (guide && !_plan.Warnings.empty()) {
    auto& place = Object::Create("FragileBoxPlaceholder", Host().Parent());
    place.SetPosition(Position());
    place.SetRotation(Host().Rotation());
    // They run side by side and the countdown doesn't wait for them, so one with a long
    // WarningTime can outlast the box.
    for (auto& warning : _plan.Warnings) ShowWarning(place, warning).Forget();
  }
  double pause = MathfExt::RoundToEvenInt(_plan.Delay / blinks * 1000) * 0.001;
  for (int i = 0; pause > 0 && i < blinks && Alive(); ++i) {
    // Even turns are lit, so the blinking starts and ends with the light on.
    SetRimLight(i % 2 == 0);
    co_await Delay(pause);
  }
  co_await isOver;
  if (!ground) co_return;
  // Reached even if the box has gone meanwhile; the warning is held by a local, not by the box.
  if (auto warning = co_await ground) warning->Hide();
}

// Both parameters are taken by value, because the task may go on after the box and its plan are
// gone.
Task<> GoGimmickFragileBox::ShowWarning(Ptr<Object> place, DestroyWarning warning) {
  auto guide = BattleManager::Instance()->WaringGuide;
  Ptr<WarningAttackGuideBase> shown;
  if (warning.Kind == DestroyWarning::E_Kind::GroundBig) {
    shown = co_await guide->SpawnGround("Common/Ingame/WarningAttackGroundBig", place->Position(),
                                        warning.Size, warning.WarningTime);
  } else if (warning.Kind == DestroyWarning::E_Kind::FanShape) {
    shown = co_await guide->SpawnFanShape(place, warning.Size, warning.FanAngle, warning.Angle);
  } else {
    auto layers = MaskOf(Layer::Wall, Layer::WallBottom);
    if (warning.CheckObstacle) layers |= MaskOf(Layer::Obstacle);
    if (warning.CheckUnwalkable) layers |= MaskOf(Layer::Unwalkable);
    shown = co_await guide->SpawnLine(place, warning.LineWidth, layers, warning.ReflectCount,
                                      warning.WarningAngle, warning.LimitDistance);
  }
  if (!shown) co_return;
  // The offset's y goes along z: (1, 2) moves the warning by 1 in x and 2 in z, on top of where
  // the guide has put it.
  shown->Host().SetLocalPosition(shown->Host().LocalPosition() +
                                 glm::vec3(warning.Offset.x, 0, warning.Offset.y));
  co_await Delay(warning.WarningTime);
  if (shown) shown->Hide();
}

// Hands back the shooter's own task, so DestroyAsync keeps the box until the shooting is done. The
// damage names the box as its source and takes its amount from the map's trap table, scaled by the
// creator's rate.
Task<> GoGimmickFragileBox::Explode() {
  auto script = std::make_shared<DataMissileScript>(_plan.Script);
  script->SetAttackType(DataMissile::E_AttackType::ChargeSkill);
  return BattleUtil::CreateMissileShooter(_plan.MissileTeam, nullptr)
      ->ShootAsync({.ShootPos = Position() + BattleManager::DefaultShootPosUp,
                    .Direction = _plan.Direction,
                    .MissileScript = script,
                    .DamageParameter = std::make_shared<DamageParameter>(
                        E_DamageType::Trap, DamageTable().NormalDamage, &Host(), _plan.DamageRate)});
}

void GoGimmickFragileBox::LeaveBehind() {
  using Event = GimmickCreatorFragileBox::E_DestroyEventType;
  auto drops = BattleManager::Instance()->FieldDrop;
  if (_plan.Event == Event::HealObject) drops->DropHeal(Position());
  if (_plan.Event == Event::Gold) drops->DropGold(Position());
  // The box is removed right after this, while the monster may still be loading. That is why
  // SpawnMonster is static and gets copies.
  if (_plan.Event == Event::Monster) SpawnMonster(_plan.EventValue, Position()).Forget();
}

Task<> GoGimmickFragileBox::SpawnMonster(std::string key, glm::vec3 position) {
  auto battle = BattleManager::Instance();
  // Null in a room that isn't a battle room. The monster then has level 1, and a completed stage
  // doesn't hold it back.
  auto* room = dynamic_cast<DataStageRoomBattle*>(battle->DataMap->CurrentRoom.get());
  // After the fight the heroes would let it follow them unpunished.
  if (room && battle->Stage->IsComplete()) co_return;
  auto enemy = std::make_shared<DataCharacterEnemy>(EnemyMaster::Get(key), room ? room->MonsterLevel : 1, 0);
  enemy->SetEventMonster();
  if (auto spawned = co_await battle->EnemyManager->CreateEnemy(enemy, position)) spawned->StartAI();
}

// ── Random boxes ──

Task<Ptr<GoGimmickBase>> GimmickCreatorRandomBox::CreateGimmick(Ptr<Tilemap>) {
  auto box = co_await Make<GoGimmickRandomBox>("Prefabs/GoGimmickRandomBox");
  box->Host().SetPosition(box->Position() + glm::vec3(0, 0.5f, 0));
  box->Initialize(*this);
  co_return box;
}

void GoGimmickRandomBox::Initialize(const GimmickCreatorRandomBox& data) {
  SetCanBeTargeted(data.ActivateTarget);
  TargetMarkSize = E_TargetMarkSize::Medium;
  _collisionEventHandler = GetOrAdd<Korvane::CollisionEventHandler>();
  Collider = Get<engine::Collider>();
  // At least one hit point, for TakeHit refuses a box that has none and it could never be opened.
  SetUpHits(std::max(data.Hp, 1), data.DamageTeam, false);
  if (_characterAnimation && _boxAnimation) {
    _characterAnimation->Initialize(&_boxAnimation->Host(), nullptr);
    _characterAnimation->OnEffectEvent
        .Subscribe([this](const CharacterAnimation::EffectEvent& effect) {
          ShowClipEffect(effect.Name, effect.RemoveAfterAnimation).Forget();
        })
        .AddTo(*this);
  }
  // Missiles are listened to from the start of the game on. The reward is copied into the handler,
  // and the subscription is kept so that OpenAsync can end it.
  BattleManager::Instance()
      ->OnGameStart.AsStream()
      .First()
      .Subscribe([this, type = data.RewardType, value = data.RewardValue] {
        _hits = _collisionEventHandler->OnEnterTrigger.Subscribe(
            [this, type, value](const Ptr<engine::Collider>& other) { OnHit(*other, type, value); });
        _hits.AddTo(*this);
      })
      .AddTo(*this);
}

Task<> GoGimmickRandomBox::ShowClipEffect(std::string name, bool removeAfterAnimation) {
  auto effect = co_await BattleUtil::CreateEffectAsync(name, Position(), 0.1f, Host());
  if (!effect || !removeAfterAnimation) co_return;
  // The effect belongs to a pool. If it has been given back and taken out again during the wait,
  // it serves somebody else and must not be returned from here.
  SameUse sameUse(*effect);
  co_await While([this] { return _boxAnimation->IsPlaying(); });
  if (sameUse) BattleManager::Instance()->EffectPool->Return(*effect);
}

void GoGimmickRandomBox::OnHit(const engine::Collider& collider, E_RewardType rewardType, int rewardValue) {
  if (!TakeHit(collider)) return;
  if (_hp > 0)
    ShowEffect(HitEffect);
  else
    OpenAsync(rewardType, rewardValue).Forget();
}

// Everything that marks the box as opened happens before the first wait, so others see it at once
// and no further hit arrives. The reward is dropped before the animation too, and so doesn't
// depend on the box lasting until its end.
Task<> GoGimmickRandomBox::OpenAsync(E_RewardType rewardType, int rewardValue) {
  StateRawData->IsVisible = false;
  _isOpened = _isAnimationPlaying = true;
  SetCanBeTargeted(false);
  _hits.Dispose();
  // Settled before the drop, so that the log names the reward that was really chosen.
  if (rewardType == E_RewardType::Random)
    rewardType = Random::Range(0, 2) == 0 ? E_RewardType::Soul : E_RewardType::Heal;
  if (rewardType == E_RewardType::Soul)
    DropSouls(rewardValue);
  else
    DropHeal(rewardValue);
  auto battle = BattleManager::Instance();
  if (battle->BattleLog)
    battle->BattleLog->Log(BattleLogManager::BattleLogType::RandomBox, EnumName(rewardType), rewardValue, 0);
  if (_boxAnimation) {
    co_await _boxAnimation->PlayAsync();
    if (!Alive()) co_return;
    if (auto* model = _boxAnimation->Host().Parent()) model->SetActive(false);
  }
  _isAnimationPlaying = false;
  RemoveBox();
}

// In five parts; the last one has what is left over. They count even if the box is gone by then.
void GoGimmickRandomBox::DropSouls(int value) {
  constexpr int count = 5;
  // Shared by the five handlers, because the souls may be picked up in any order and the last one
  // taken pays the rest. For 12, four souls give 2 each and the last gives 12 - 8 = 4; for 3, the
  // first four give 0 and the last gives 3.
  auto left = std::make_shared<int>(count);
  for (int i = 0; i < count; ++i) {
    auto* soul = BattleManager::Instance()->FieldDrop->DropSoul(Position(), true);
    if (!soul) continue;
    soul->MoveToPlayerAsync(40, false, false).Forget();
    soul->OnGet.AsStream()
        .First()
        .Subscribe([value, left] {
          int part = value / count;
          BattleManager::Instance()->AddSoul(--*left == 0 ? value - part * (count - 1) : part);
        })
        .AddTo(BattleManager::Instance().Life());
  }
}

void GoGimmickRandomBox::DropHeal(int value) {
  auto* heal = BattleManager::Instance()->FieldDrop->DropHeal(Position(), true, true);
  if (!heal) return;
  heal->MoveToPlayerAsync(40, false, false).Forget();
  heal->OnGet.AsStream()
      .First()
      .Subscribe([value] {
        // Whoever picks it up, the whole party is healed. The value is in thousandths: 10 restores
        // a hundredth of the hit points.
        for (auto& hero : BattleManager::Instance()->PlayerManager->Heroes())
          if (hero) hero->HealByRate(ConvertIntToRate(value), true);
      })
      .AddTo(BattleManager::Instance().Life());
}

// Needs Initialize first, which finds the collision handler. The handler is activated after the
// animation, and not at all if the box has gone by then.
Task<> GoGimmickRandomBox::ShowAnimationAsync() {
  Host().SetActive(true);
  if (_player) co_await _player->PlayAsync();
  if (Alive()) _collisionEventHandler->Activate();
}

// ── Invisible ones ──

Task<Ptr<GoGimmickBase>> GimmickCreatorInvisibleBox::CreateGimmick(Ptr<Tilemap>) {
  auto box = co_await Make<GoGimmickInvisibleBox>("Prefabs/GoGimmickInvisibleBox");
  // Facing is the one thing taken from the creator here; no hits are set up, so missiles can't
  // break it.
  box->Host().LookAt(box->Position() + DirectionVector());
  co_return box;
}

}  // namespace Korvane
