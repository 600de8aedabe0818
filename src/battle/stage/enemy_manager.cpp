/*
 * Takes enemies through their stay in a room: a body is rented from a pool, set up, watched,
 * counted out when it dies and given back. GetAsync files it in the lists and counters, and Watch
 * passes its events on to the manager's own streams. A death comes in two steps: the first counts
 * it and drops its loot, the second, Bury, takes it off the lists, so counters and lists can
 * differ in between. Loading takes time, so GetAsync checks after its waits that the room is still
 * there.
 */
#include "battle/stage/enemy_manager.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/rules/character_hp_link_manager.h"
#include "battle/stage/field_drop_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "core/sound/character_voice_manager.h"
#include "data/characters/data_character_enemy.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_world.h"
#include "data/run/wave_entity.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"

namespace Korvane {

namespace {

// The model comes from a pool and is set up afresh for each use.
Task<Ptr<GoCharacterEnemy>> Rent(Shared<DataCharacterEnemy> data) {
  auto object = co_await BattleAssetManager::Instance().GetCharacterAsync(data->GetPrefabPath());
  if (!object) co_return nullptr;
  auto& enemy = object->GetOrAdd<GoCharacterEnemy>();
  enemy.SetEnabled(true);
  enemy.ResetIsFirstSetting();
  co_return enemy;
}

const DataStageRoomInvasion* InvasionRoom() {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->DataMap) return nullptr;
  // Null for any other kind of room, so callers need only one check.
  return dynamic_cast<const DataStageRoomInvasion*>(battle->DataMap->CurrentRoom.get());
}

// What an enemy's souls are worth in an invasion; 0 elsewhere.
int SoulValue() {
  auto* room = InvasionRoom();
  // At the room's last step they are worth 0 too.
  return room && !room->IsLastStep() ? room->CurrentStep()->SoulPerUnit : 0;
}

// It shares its hit points.
bool IsLinked(const DataCharacterEnemy& data) {
  return std::ranges::any_of(data.SpecialSkills,
                             [](auto& skill) { return skill.SpecialType == E_EnemySpecialSkill::HpLink; });
}

bool IsOfWave(const DataCharacterEnemy& data, const WaveEntity& wave) {
  // Compared by key and not by object, so separate data of the same kind of enemy match.
  return std::ranges::any_of(wave.Enemies,
                             [&](auto& other) { return other && other->Master->Key == data.Master->Key; });
}

bool IsBoss(const GoCharacterEnemy& enemy) { return enemy.DataEnemy()->Grade == E_EnemyGrade::Boss; }

}  // namespace

EnemyManager::EnemyManager(std::shared_ptr<Korvane::MissileManager> missileManager)
    : _missileManager(std::move(missileManager)) {}
// The timer's action uses this manager and must not outlive it.
EnemyManager::~EnemyManager() { _killWindow.Dispose(); }

// ── Coming ──

Task<> EnemyManager::PreloadAsync(std::vector<Shared<WaveEntity>> waves) {
  LogTrace("============= preload wave ===========");
  co_await BattleAssetManager::Instance().PreloadEnemiesAsync(EnemiesOf(waves));
}

Task<Ptr<GoCharacterEnemy>> EnemyManager::CreateEnemy(Shared<DataCharacterEnemy> data, glm::vec3 pos) {
  auto enemy = co_await GetAsync(data, pos);
  if (!enemy) co_return nullptr;
  enemy->Host().SetName(fmt::format("enemy {} : {}", data->Master->Key, Random::Range(0, 100)));
  auto battle = BattleManager::Instance();
  if (battle && battle->PlayerManager) enemy->SetAiTarget(battle->PlayerManager->ControlHero());
  // Made active only once it has its target, and announced after that, so listeners get an enemy
  // that is ready.
  enemy->Host().SetActive(true);
  OnSpawned.Publish(enemy);
  co_return enemy;
}

Task<Ptr<GoCharacterEnemy>> EnemyManager::GetAsync(Shared<DataCharacterEnemy> data, glm::vec3 pos) {
  ++_loading;
  // Lowers the count however this ends, by a return or by Cancelled. The boss bar reads it to tell
  // whether enemies are still coming.
  auto loading = ScopedSubscription(Subscription::FromAction([this] { --_loading; }));
  // Taken before the first wait, so that CheckRoom asks about the room the enemy was meant for and
  // not one that has begun since.
  auto room = BattleManager::Instance().Life();
  auto enemy = co_await Rent(data);
  if (!enemy) co_return nullptr;
  CheckRoom(room, enemy);
  enemy->Host().SetPosition(pos);
  enemy->Host().SetRotation({1, 0, 0, 0});
  co_await enemy->InitializeAsync(data, _missileManager);
  CheckRoom(room, enemy);
  // Gimmicks have a list and a counter of their own, so the searches for the nearest enemy pass
  // them over.
  if (enemy->IsGimmick()) {
    _gimmickEnemies.push_back(enemy);
    ++_gimmickEnemyCount;
  } else {
    _fieldEnemies.push_back(enemy);
    _characters.emplace_back(enemy);
    _spawnedEnemies.push_back(enemy);
    // The data stays here after the boss is gone, so the combined bar still counts its hit points
    // in the maximum.
    if (data->Grade == E_EnemyGrade::Boss) _bosses.push_back(data);
    ++_fieldEnemyCount;
    if (auto animation = enemy->Animation())
      animation->SetPace(BattleTime::GetTimeScale(E_Team::Neutral));  // it may come in a tag
  }
  // The soul value is read now, so an enemy keeps the worth it came with even if the invasion
  // moves on before it dies.
  Watch(*enemy, SoulValue());
  enemy->Host().SetTag(Tag::Enemy);
  co_return enemy;
}

// Nothing has filed the enemy yet, so its body is given back here before the throw. Cancelled then
// ends GetAsync, and the lines after the check don't run.
void EnemyManager::CheckRoom(const Lifetime& room, const Ptr<GoCharacterEnemy>& enemy) {
  if (enemy && !room.IsOver() && !_isDeserted) return;
  if (enemy) Return(*enemy);
  throw Cancelled();
}

void EnemyManager::Watch(GoCharacterEnemy& enemy, int soulValue) {
  Ptr self(enemy);
  // The subscriptions below are tied to the enemy's life and not to the body, which may later
  // serve as another enemy.
  auto life = enemy.Life();
  auto hit = enemy.OnCollisionDamage.Subscribe([=, this] { OnEnemyCollisionDamage.Publish(self); });
  hit.AddTo(life);
  enemy.OnDamage.Subscribe([=, this](auto& damage) { OnDamage.Publish({self, damage}); }).AddTo(life);
  enemy.OnKnockBack.Subscribe([=, this] { OnKnockBack.Publish(self); }).AddTo(life);
  enemy.OnDamageAfter.Subscribe([=, this](auto& after) { CountHit(*self, after.Damage, after.Killed); })
      .AddTo(life);
  // Only the first signal is taken, so a death is counted and drops its loot once.
  enemy.OnDieBefore.AsStream()
      .First()
      .Subscribe([=, this]() mutable {
        // From here on, collisions with the dying body are no longer passed on.
        hit.Dispose();
        // Counted before it is announced, so listeners already see the new numbers.
        CountKill(*self);
        OnEnemyDieBefore.Publish(self);
        Drop(*self, soulValue);
      })
      .AddTo(life);
  enemy.OnDie.AsStream().First().Subscribe([=, this] { Bury(*self); }).AddTo(life);
}

void EnemyManager::Start() {
  // The target is set before the AIs start, so they have it from their first step.
  SetAiTarget(BattleManager::Instance()->PlayerManager->ControlHero());
  ForAll([](auto& enemy) { enemy.StartAI(); });
}

void EnemyManager::SetAiTarget(GoCharacterBase* character) {
  ForAll([character](auto& enemy) { enemy.SetAiTarget(character); });
}

void EnemyManager::ResumeAIs() {
  ForAll([](auto& enemy) {
    if (!enemy.IsCantControlState()) enemy.ResumeLogic();  // the stunned go on by themselves
  });
}

void EnemyManager::ForAll(const std::function<void(GoCharacterEnemy&)>& action) {
  // Walks a copy of each list, because actions such as ForceDisappear erase from the original. An
  // entry may have lost its body meanwhile, hence the check.
  for (auto* list : {&_fieldEnemies, &_gimmickEnemies})
    for (auto& enemy : Enemies(*list))
      if (enemy) action(*enemy);
}

// ── Going ──

void EnemyManager::CountKill(GoCharacterEnemy& enemy) {
  if (enemy.IsGimmick())
    --_gimmickEnemyCount;
  else
    --_fieldEnemyCount;
  // A special spawn leaves the number of those present like any other, but doesn't add to the
  // kills.
  if (!enemy.DataEnemy()->IsSpecialSpawn()) ++_killCount;
  if (IsBoss(enemy)) ++_bossKillCount;
  CountForVoice();
}

// The hero has a word for many kills within a second.
void EnemyManager::CountForVoice() {
  // The sixth kill in a window plays the line, and the count starts again at 0.
  if (++_windowedKillCount > 5) {
    CharacterVoiceManager::Instance().PlayAsync("ChainKill").Forget();
    _windowedKillCount = 0;
  }
  // The window runs from the kill that opened it and isn't extended by later ones. With kills at
  // 0, 0.9 and 1.1 seconds, the last one opens a new window.
  if (!_killWindow.Active()) _killWindow = Timer(1).Subscribe([this] { _windowedKillCount = 0; });
}

void EnemyManager::CountHit(GoCharacterEnemy& enemy, const std::shared_ptr<DamageInfo>& damage, bool killed) {
  if (!BattleManager::Instance()->IsGameStarted) return;
  // A hit can have several types and then counts under each of these groups. A flag of true adds 1
  // to the kills, false adds 0.
  if (damage->Is(E_DamageType::TagSkill)) {
    ++_tagAttackHitCount;
    _tagAttackKillCount += killed;
  }
  if (damage->Is(E_DamageType::ChargeAttack)) {
    ++_chargeAttackHitCount;
    _chargeAttackKillCount += killed;
  }
  // A hit that is both Missile and MeleeMissile counts once.
  if (damage->Is(E_DamageType::Missile) || damage->Is(E_DamageType::MeleeMissile)) ++_attackHitCount;
  if (killed) OnDiedOnDamage.Publish({enemy, damage});
}

void EnemyManager::Drop(GoCharacterEnemy& enemy, int soulValue) {
  auto battle = BattleManager::Instance();
  auto& drops = battle->FieldDrop;
  if (!drops) return;
  auto& data = *enemy.DataEnemy();
  auto position = enemy.Position();
  // Special spawns leave no souls. A DropCount of 3 makes three of them, each with the same value.
  if (!data.IsSpecialSpawn() && (battle->IsSoulAvailable() || battle->IsInvasion()))
    for (int i = 0; i < data.DropCount; ++i) drops->DropSoul(position)->SetCustomValue(soulValue);
  // Event monsters can leave souls, but neither healing nor gold.
  if (data.IsEventMonster) return;
  drops->TryDropHeal(position);
  if (battle->DataWorld && battle->DataWorld->IsGoldDropAvailable) drops->TryDropGold(position);
}

void EnemyManager::Bury(GoCharacterEnemy& enemy) {
  Ptr self(enemy);
  enemy.TimeEffect()->Clear();
  // Read before the body goes back, as it may be another enemy by the time this is needed.
  bool isGimmick = enemy.IsGimmick();
  // Whoever hears of it may give the body to the next enemy.
  Forget(enemy);
  Return(enemy);
  OnEnemyDie.Publish(self);
  // The death of a gimmick doesn't announce that all are dead, even if no enemy is left.
  if (!isGimmick && !IsExistEnemy()) OnEnemyAllDie.Publish();
}

void EnemyManager::Return(GoCharacterEnemy& enemy) {
  // The life ends before the pool gets the body, so the listeners from Watch are gone when it is
  // lent again.
  enemy.EndLife();
  BattleAssetManager::Instance().ReturnCharacter(enemy.Host());
}

void EnemyManager::Forget(GoCharacterEnemy& enemy) {
  // The body stays in _spawnedEnemies, from which ClearAll later destroys it even if it lies in
  // the pool.
  std::erase(_fieldEnemies, &enemy);
  std::erase(_gimmickEnemies, &enemy);
  std::erase(_characters, &enemy);
}

void EnemyManager::ForceRemove(GoCharacterEnemy& enemy, bool playDieAnimation) {
  enemy.ForceDestroy(playDieAnimation, true);
}

void EnemyManager::ForceRemoveAll() {
  ForAll([this](auto& enemy) {
    if (!enemy.IsDie()) ForceRemove(enemy, false);
  });
}

void EnemyManager::ForceDisappear(GoCharacterEnemy& enemy) {
  // One that dies is counted already, and goes by itself.
  if (enemy.IsDie() || enemy.IsInDieProcess()) return;
  enemy.ForceDisappear();
  // Lowers the counter as CountKill does, but without counting a kill.
  if (enemy.IsGimmick())
    --_gimmickEnemyCount;
  else
    --_fieldEnemyCount;
  Return(enemy);
  Forget(enemy);
}

void EnemyManager::ForceDisappearAll() {
  // Set first: an enemy still loading then fails CheckRoom and goes back to the pool instead of
  // appearing.
  _isDeserted = true;
  ForAll([this](auto& enemy) { ForceDisappear(enemy); });
  // The others were dying, and would end in the next room.
  ForAll([this](auto& enemy) {
    enemy.TimeEffect()->Clear();
    Return(enemy);
    Forget(enemy);
  });
}

void EnemyManager::ClearAll() {
  for (auto* list : {&_spawnedEnemies, &_gimmickEnemies}) {
    // Each list is emptied before its bodies are destroyed, so nothing set off by that finds them
    // there.
    for (auto& enemy : std::exchange(*list, {})) {
      if (!enemy) continue;
      enemy->ClearResources(true);
      enemy->Host().Destroy();
    }
  }
}

// ── Who is there ──

GoCharacterEnemy* EnemyManager::GetClosestEnemy(glm::vec3 pos) const {
  GoCharacterEnemy* closest = nullptr;
  int least = 0;
  for (auto& enemy : _fieldEnemies) {
    if (!enemy || enemy->IsDie() || enemy->IsInDieProcess()) continue;
    // Those almost as near as each other keep their order.
    int distance = MathfExt::RoundToEvenInt(glm::distance(enemy->Position(), pos) * 100);
    // Distances are compared in hundredths: 3.001 and 3.004 both become 300, and the one found
    // first stays.
    if (closest && distance >= least) continue;
    closest = enemy.Get();
    least = distance;
  }
  return closest;
}

GoCharacterBase* EnemyManager::GetClosestCharacter(glm::vec3 pos) const {
  GoCharacterBase* closest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (auto& enemy : _fieldEnemies) {
    // Unlike GetClosestEnemy, this also takes those that are dying, and compares the exact
    // distances.
    if (!enemy) continue;
    float distance = glm::distance(enemy->Position(), pos);
    if (distance >= least) continue;
    closest = enemy.Get();
    least = distance;
  }
  return closest;
}

void EnemyManager::ActivateIndicators(bool activate) {
  for (auto& enemy : Enemies(_fieldEnemies))
    if (enemy) enemy->ActivateIndicator(activate);
}

void EnemyManager::HideGaugeUIs() {
  for (auto& enemy : Enemies(_fieldEnemies))
    if (enemy) enemy->SetVisibleHpBar(false);
}

void EnemyManager::SetGlobalMissileSpeedModifier(int rate) {
  _missileManager->SetGlobalSpeedModifier(E_Team::Enemy, rate);
}

CharacterStatus::HpParam EnemyManager::GetCombinedBossHpParam() const {
  // Summed in two passes: first the bosses with hit points of their own, then the linked ones,
  // once for each link key, so that a shared pool isn't added for each of its members.
  int hp = 0, maxHp = 0;
  auto find = [this](const DataCharacter* data) {
    // Looks for the same data object, so null means that this boss isn't on the field.
    auto found =
        std::ranges::find_if(_fieldEnemies, [&](auto& enemy) { return enemy && enemy->Data.get() == data; });
    return found == _fieldEnemies.end() ? nullptr : found->Get();
  };
  auto add = [&](int now, int max) {
    hp += now;
    maxHp += max;
  };
  // While others are still coming the bar counts the missing ones as whole.
  auto addMissing = [&](int whole) { add(_loading > 0 ? whole : 0, whole); };

  auto* invasion = InvasionRoom();
  for (auto& boss : _bosses) {
    // In an invasion only the bosses of the current wave count, so those beaten in earlier waves
    // don't leave the bar partly empty.
    if (IsLinked(*boss) || (invasion && !IsOfWave(*boss, *invasion->CurrentStep()->CurrentWave()))) continue;
    if (auto* enemy = find(boss.get())) {
      auto info = enemy->Status()->GetHpInfo();
      add(info.Hp, info.MaxHp);
    } else {
      // With two bosses of 1000, one at 400 and the other gone, the bar shows 400 of 2000, or 0.2.
      // While anything is still loading, it shows 1400 of 2000, or 0.7.
      addMissing(boss->Hp());
    }
  }
  auto& links = *BattleManager::Instance()->HpLinkManager;
  for (auto& key : links.GetLinkedKeys()) {
    auto* boss = dynamic_cast<GoCharacterEnemy*>(links.GetLinkedCharacter(key));
    // The character that stands for a link must be an enemy and a boss; other links don't belong
    // in the bar.
    if (!boss || !IsBoss(*boss)) continue;
    auto info = links.GetHpInfo(key);
    if (find(boss->Data.get()))
      add(info.Hp, info.MaxHp);
    else
      addMissing(info.Hp);
  }

  // With no boss to count, the bar is full at 1 of 1, and the division below never has 0 under it.
  if (maxHp == 0) hp = 1;
  maxHp = std::max(maxHp, 1);
  return {static_cast<float>(hp) / static_cast<float>(maxHp), hp, maxHp};
}

}  // namespace Korvane
