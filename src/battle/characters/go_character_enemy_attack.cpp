// An enemy's behaviour tree, its shots, and whom it summons.
#include "battle/characters/character_components.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/room/battle_manager.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/stage/enemy_manager.h"
#include "common/presenter/scopes.h"
#include "core/effects/look_at_target_for_character.h"
#include "engine/core/random.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

// ── The behaviour tree ──

Task<> GoCharacterEnemy::StartAIAsync() {
  // Who falls with hit points left doesn't get up when the next wave comes.
  if (IsDie() || IsInDieProcess() || !_treeOwner || _treeOwner->IsRunning()) co_return;
  // Chosen before the tree runs, so a shoot event that comes before any SetAttackSkill already has
  // a skill to shoot.
  _currentSkill = GetSkill(1);
  WatchAnimation();
  auto& master = *_cachedDataEnemy->Master;
  LogTrace("{} : {}", master.Key, master.AI);
  auto tree =
      co_await Life().Wait(AssetServices::Loader->LoadAsync<BehaviourTree>("BehaviourTree/" + master.AI));
  // It may have died meanwhile, or have been started twice.
  if (IsDie() || IsInDieProcess() || _treeOwner->IsRunning()) co_return;
  if (!tree) LogError("AI behaviour tree not found : {}", _cachedDataEnemy->Master->AI);
  _treeOwner->StartBehaviour(tree);
  if (IsHeld()) _treeOwner->PauseBehaviour();  // it may have been stunned as soon as it came
  ApplyAttackSpeed(_characterStatus->AtkSpeed());
  _damageCount = 0;
  IsStartAI = true;
  SetDamageTextPositions();
  // Published last, so listeners find the tree started, IsStartAI set and the places for damage
  // numbers filled.
  OnStartAI.Publish();
}

void GoCharacterEnemy::WatchAnimation() {
  // Without this a second start would leave two sets of handlers, and each shoot event would fire
  // twice.
  _disposeAI.Clear();
  // Tied to two owners: the subscription ends with the life or when _disposeAI is cleared,
  // whichever comes first.
  auto tie = [this](const Subscription& subscription) { subscription.AddTo(Life()).AddTo(_disposeAI); };
  tie(_characterAnimation->OnShootEvent.Subscribe([this](const Ptr<Object>& bone) { OnShoot(bone); }));
  tie(_characterAnimation->OnCharacterComponentEvent.Subscribe(
      [this](const CharacterAnimation::ComponentEvent& event) {
        ShowComponentObject(event.Index, event.Time).Forget();
      }));
  tie(_characterAnimation->OnSummonStart.Subscribe([this] {
    // Nothing has been summoned yet in this life, so there is no effect to show.
    if (!CurrentSummonData || !CurrentSummonData->Master) return;
    auto& effect = CurrentSummonData->Master->SpawnEffectSelfStart;
    BattleUtil::CreateEffectAsync(effect, GetPosition(E_CharacterPosition::Center), 2).Forget();
  }));
}

void GoCharacterEnemy::SetAiTarget(GoCharacterBase* character) {
  if (!character || !_treeOwner) return;
  // The blackboard is made with the first target. Until then SetBlackboardCCTrigger does nothing.
  if (!_blackBoard) _blackBoard = GetOrAdd<Blackboard>();
  _treeOwner->Blackboard = _blackBoard;
  _blackBoard->Set("target", Ptr(character->Host()));
  // The same character is stored under both keys, so a change of target has to write the two
  // together.
  _blackBoard->Set("testquill", Ptr(character->Host()));
  _blackBoard->Set("CC", false);
}

void GoCharacterEnemy::SetBlackboardCCTrigger() {
  if (!_blackBoard) return;
  _blackBoard->Set("CC", true);
  EndCCTrigger().Forget();
}

Task<> GoCharacterEnemy::EndCCTrigger() {
  // At 60 frames a second this leaves the flag up for about six frames before it falls again.
  co_await Life().Delay(0.1);
  if (_blackBoard) _blackBoard->Set("CC", false);
}

// Shows it for so many seconds, or with 0 until the clip changes.
Task<> GoCharacterEnemy::ShowComponentObject(int index, float duration) {
  // Both are held as Ptr because either may be gone by the time the waiting below is over.
  Ptr activator = Host().Get<CharacterComponentObjectActivator>();
  Ptr animator = _characterAnimation->Animator();
  if (!activator || !animator) co_return;
  auto clip = animator->CurrentClip();
  activator->Set(index, true);
  // The guard hides the object however the coroutine is left, including when the life ends in the
  // middle of the wait.
  auto hide = Finally([=] {
    if (activator) activator->Set(index, false);
  });
  if (duration > 0)
    co_await Life().Delay(duration);
  else
    co_await Life().Until([=] { return !animator || animator->CurrentClip() != clip; });
}

// Numbers appear all over the body.
void GoCharacterEnemy::SetDamageTextPositions() {
  constexpr int areaCount = 4;
  _damageTextPositions.clear();
  auto* collider = _collisionEventHandler->GetCollider();
  if (!collider) return;
  auto size = collider->WorldBounds().Size();
  // A collider 1 wide gives 1.5, one 0.5 wide gives 0.75 and is raised to 1, and nothing goes
  // beyond 2.
  float width = std::clamp(1.5f * size.x, 1.0f, 2.0f);
  float height = std::clamp(size.y, 1.0f, 2.0f);
  // Makes 16 places in a 4 by 4 grid. With a width of 1.5 the columns are at -0.75, -0.375, 0 and
  // 0.375; with a height of 2 the rows are at 0, 0.5, 1 and 1.5.
  for (int i = 0; i < areaCount; ++i)
    for (int j = 0; j < areaCount; ++j)
      _damageTextPositions.emplace_back(width / areaCount * static_cast<float>(i) - width / 2, 0,
                                        height / areaCount * static_cast<float>(j));
}

// ── Attacking ──

Shared<DataMissileScript> GoCharacterEnemy::GetSkill(int index) {
  auto& skills = _cachedDataEnemy->Skills;
  // Skills are counted from 1: of three, index 3 gives skills[2], while 0 or 4 is logged and gives
  // the first. The fallback means that an enemy needs at least one skill.
  if (index >= 1 && index <= static_cast<int>(skills.size())) return skills[static_cast<size_t>(index - 1)];
  LogTrace("{} skill index not found : {}", _cachedDataEnemy->Master->Key, index);
  return skills[0];
}

void GoCharacterEnemy::SetAttackSkill(int index) {
  _currentSkill = GetSkill(index);
  // The direction is fixed now, so turning between this call and the shoot event doesn't change
  // where the shot goes.
  _shootDirection = Host().Forward();
}

void GoCharacterEnemy::OnShoot(const Ptr<Object>& bone) {
  // SetPassShootEvent empties _currentSkill, and the event then passes without a shot.
  if (!_missileShooter || !_currentSkill) return;
  float up = BattleManager::DefaultShootPosUp.y;
  auto from = Position() + BattleManager::DefaultShootPosUp;
  // A bone gives only its place on the ground; the height is the common one. Without a bone the
  // height is capped: if up were 1, an enemy at 0.5 would shoot from 1 instead of 1.5, and one at
  // -2 from 0.1 instead of -1.
  if (bone)
    from = {bone->Position().x, up, bone->Position().z};
  else
    from.y = from.y <= 0 ? 0.1f : std::min(from.y, up);
  ShootMissile(_currentSkill, from, bone.Get(), ShootPoint ? ShootPoint->ShootPoint() : nullptr);
}

void GoCharacterEnemy::ShootMissile(Shared<DataMissileScript> skill, glm::vec3 pos, Object* shootBone,
                                    Object* shootPoint) {
  if (!skill || !_missileShooter) return;
  // A head that aims takes precedence over the direction that SetAttackSkill has stored.
  bool byHead = _customLookAtHeadTransform && _customLookAtHeadTransform->ApplyShootDirection;
  auto* target = Target();
  _missileShooter
      ->ShootAsync({.ShootPos = pos,
                    .Direction = byHead ? _customLookAtHeadTransform->GetDirection() : _shootDirection,
                    .MissileScript = std::move(skill),
                    .DamageParameter = _damageParamForShoot,
                    .TargetPos = LastLookTargetPosition,
                    .Target = target ? &target->Host() : nullptr,
                    .ShootBone = shootBone,
                    .ShootPoint = shootPoint})
      .Forget();
}

// ── Summoning ──

void GoCharacterEnemy::SummonAsync(int summonIndex, std::string summonKey) {
  SummonInRing(summonIndex, std::move(summonKey)).Forget();
}

Task<> GoCharacterEnemy::SummonInRing(int summonIndex, std::string summonKey) {
  if (IsDie()) co_return;
  auto& sets = _cachedDataEnemy->Summons;
  // Sets are counted from 1: of two, index 2 means sets[1] and 3 is refused, even with a key. An
  // index below 1 is accepted only together with a key, which then decides alone.
  if (summonIndex > static_cast<int>(sets.size()) || (summonIndex < 1 && summonKey.empty())) {
    LogError("Summon index out of bound => {}", summonIndex);
    co_return;
  }
  CurrentSummonData = summonKey.empty()
                          ? sets[static_cast<size_t>(summonIndex - 1)]
                          : std::make_shared<DataEnemySummon>(summonKey, _cachedDataEnemy->Level);
  if (!CurrentSummonData || !CurrentSummonData->Master) {
    LogError("Summon data not found => {}", _cachedDataEnemy->Master->Key);
    co_return;
  }
  auto center = GetPosition(E_CharacterPosition::Center);
  BattleUtil::CreateEffectAsync(CurrentSummonData->Master->SpawnEffectSelf, center, 2).Forget();
  std::vector<glm::vec3> positions;
  auto count = CurrentSummonData->Enemies().size();
  for (size_t i = 0; i < count; ++i) {
    // Spreads them evenly, starting straight ahead: four enemies stand at 0, 90, 180 and 270
    // degrees, each 1.5 away before GetNearestPosition has its say.
    float angle = 360.0f * static_cast<float>(i) / static_cast<float>(count);
    auto way = FromAngles({0, angle, 0}) * Host().Forward() * 1.5f;
    positions.push_back(BattleUtil::GetNearestPosition(Position() + way));
  }
  co_await PlaceSummoned(std::move(positions));
}

Task<> GoCharacterEnemy::SummonAsync(std::vector<glm::vec3> positions, std::string summonKey) {
  auto& sets = _cachedDataEnemy->Summons;
  if (!summonKey.empty())
    CurrentSummonData = std::make_shared<DataEnemySummon>(summonKey, _cachedDataEnemy->Level);
  else
    CurrentSummonData = sets.empty() ? nullptr : sets.front();
  // Not a coroutine itself: it hands on the task of PlaceSummoned. Awaiting it covers the
  // staggered starts, not the arrivals.
  if (CurrentSummonData && CurrentSummonData->Master) return PlaceSummoned(std::move(positions));
  LogError("Summon data not found => {}", _cachedDataEnemy->Master->Key);
  return Task<>::FromResult();
}

// Summoned enemies that are on their way still come when the summoner is gone.
Task<> GoCharacterEnemy::PlaceSummoned(std::vector<glm::vec3> positions) {
  auto room = BattleManager::Instance().Life();
  // Kept locally, because another summon or a reset may replace CurrentSummonData during the
  // delays.
  auto set = CurrentSummonData;
  LifePtr summoner(this);
  // The shorter list decides: five enemies and three places make three.
  for (size_t i = 0; i < set->Enemies().size() && i < positions.size(); ++i) {
    // Not awaited, so the arrivals overlap. With 0.5 seconds between them and 1 second until each
    // appears, three enemies start at 0, 0.5 and 1 and appear at 1, 1.5 and 2.
    SummonEnemyAsync(summoner, set, i, positions[i]).Forget();
    co_await room.Delay(ConvertIntToTime(set->Master->MultipleSummonDelay));
  }
}

Task<> GoCharacterEnemy::SummonEnemyAsync(LifePtr<GoCharacterEnemy> summoner, Shared<DataEnemySummon> set,
                                          size_t index, glm::vec3 pos) {
  auto battle = BattleManager::Instance();
  BattleUtil::CreateEffectAsync(set->Master->SpawnEffectTarget, pos, 2).Forget();
  co_await battle.Life().Delay(ConvertIntToTime(set->Master->TargetSummonDelay));
  // The fight may have ended during the delay, and then nobody appears any more.
  if (!battle->IsBattleMode()) co_return;
  // The set's own data stays as it is for the next time.
  auto data = set->Enemies()[index]->Clone();
  data->SetEventMonster();
  data->IsSummonedMonster = true;
  LifePtr<GoCharacterEnemy> clone = co_await battle->EnemyManager->CreateEnemy(data, pos);
  if (!clone) co_return;
  // Counted only if the summoner is still there. The count falls when the summoned enemy's life
  // ends, and the summoner is tested again then because it may have gone first.
  if (summoner) {
    ++summoner->CurrentSummonMonsterCount;
    Subscription::FromAction([summoner] {
      if (summoner) --summoner->CurrentSummonMonsterCount;
    }).AddTo(clone.Life());
  }
  // It stands for half a second before it acts. The wait belongs to its own life, not to the
  // summoner's.
  co_await clone.Life().Delay(0.5);
  clone->StartAI();
}

}  // namespace Korvane
