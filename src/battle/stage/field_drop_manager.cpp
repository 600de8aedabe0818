/*
 * Puts souls, heals, gold and objective items into the room from object pools and takes them back
 * once a character picks them up. Spawn subscribes to the item's OnGet, and that handler leads to
 * PickUp, which returns the body and tells the listeners. Drops that belong to no event stand in
 * _caches, on which counting, searching, flying and returning work. CleanUp cuts the pickup
 * subscriptions, so it must not run while items should still be collectable.
 */
#include "battle/stage/field_drop_manager.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_drop_item.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/stage/stage_manager.h"
#include "data/characters/data_character_enemy.h"
#include "data/run/data_world.h"
#include "data/run/run_raw_data.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/templates/object_pool.h"
#include "master/config_masters.h"

namespace Korvane {

namespace {

constexpr float flySpeed = 40, slowFlySpeed = 20;

// A roll equal to the chance succeeds: with 500, a roll of 500 hits and 501 misses.
bool HasChance(int perMille) { return perMille >= Random::Range(0, 1001); }

// Some enemies collect what lies about, but not everything.
bool Takes(const GoCharacterBase& character, E_FieldDropType type) {
  auto* enemy = dynamic_cast<const DataCharacterEnemy*>(character.Data.get());
  if (!enemy) return true;
  // Only the first skill of this kind decides. An enemy without one takes nothing.
  auto skill = std::ranges::find(enemy->SpecialSkills, E_EnemySpecialSkill::CollectFieldDrop,
                                 &DataEnemySpecialSkill::SpecialType);
  if (skill == enemy->SpecialSkills.end()) return false;
  auto& target = skill->Master->TargetId;
  return target == "All" || target == EnumName(type);
}

}  // namespace

FieldDropManager::FieldDropManager() = default;
FieldDropManager::~FieldDropManager() { CleanUp(); }

Task<> FieldDropManager::InitializeAsync(int healItemDropProb) {
  // Ends what an earlier call subscribed to, so the end of the battle is not handled twice. The
  // cached drops and the heal bonus stay as they are.
  CleanUp();
  _healItemDropProbabilityBase = healItemDropProb;
  auto battle = BattleManager::Instance();
  for (auto* end : {&battle->OnBattleClear, &battle->OnGameOver})
    end->Subscribe([this] { _objectives.Clear(); }).AddTo(_subscriptions);
  co_await BattleAssetManager::Instance().InitializeFieldDropsAsync();
}

void FieldDropManager::CleanUp() {
  _subscriptions.Clear();
  _objectives.Clear();
}

// ── Dropping ──

GoDropItem* FieldDropManager::Spawn(const Shared<ObjectPool>& pool, glm::vec3 position,
                                    const Subject<Ptr<GoDropItem>>& picked, E_FieldDropType type,
                                    bool isCustomEvent) {
  auto& object = pool->Rent();
  object.SetPosition(position);
  object.SetRotation({1, 0, 0, 0});
  auto& drop = object.GetOrAdd<GoDropItem>();
  drop.FieldDropType = type;
  if (!isCustomEvent) _caches.emplace_back(drop);

  auto* told = isCustomEvent ? nullptr : &picked;
  SameUse sameUse(object);
  // The handler must end its own subscription, which exists only once Subscribe has returned; the
  // shared holder lets it reach that later value.
  auto taken = std::make_shared<Subscription>();
  *taken = drop.OnGet.Subscribe(
      [this, item = Ptr(drop), told, sameUse, taken](const Ptr<GoCharacterBase>& character) {
        // The body is pooled and may serve again while this subscription lives, hence the check of
        // sameUse. A refused character leaves the subscription in place, so another can still take
        // the item.
        if (!sameUse || !item->Host().ActiveInTree() || !Takes(*character, item->FieldDropType)) return;
        // Ended before PickUp, so a second OnGet can't count the same item twice.
        taken->Dispose();
        PickUp(*item, *character, told);
      });
  taken->AddTo(_subscriptions);

  if (BattleManager::Instance()->IsInvasion()) {
    if (auto* collider = object.Get<Collider>()) collider->SetEnabled(true);
    drop.SetDistanceCheck(2);
  }
  object.SetActive(true);
  if (type == E_FieldDropType::Objective) drop.EnableLightFog();
  return &drop;
}

void FieldDropManager::PickUp(GoDropItem& drop, GoCharacterBase& character,
                              const Subject<Ptr<GoDropItem>>* picked) {
  // Event drops come with a null `picked` and are only returned. Others leave _caches before
  // anyone is told, so listeners see the new count. With two left, a hero's pickup publishes
  // `picked` alone; if an enemy then takes the last, only OnDropGetComplete is published.
  Ptr item(drop);
  BattleAssetManager::Instance().ReturnFieldDrop(drop.Host());
  if (!picked) return;
  std::erase(_caches, item);
  if (dynamic_cast<GoCharacterHero*>(&character)) picked->Publish(item);
  if (_caches.empty()) OnDropGetComplete.Publish(item);
}

GoDropItem* FieldDropManager::DropSoul(glm::vec3 position, bool customEvent) {
  auto* soul =
      Spawn(BattleAssetManager::Instance().PoolSoul, position, OnGetSoul, E_FieldDropType::Soul, customEvent);
  // Only souls look at this flag when they fall, those of an event included.
  if (_moveToPlayer) soul->MoveToPlayerAsync(flySpeed, false, false).Forget();
  return soul;
}

GoDropItem* FieldDropManager::DropHeal(glm::vec3 position, bool customEvent, bool callOnDropHeal) {
  // Told before the item is spawned, so listeners get a place and not an item.
  if (callOnDropHeal) OnDropHeal.Publish(position);
  return Spawn(BattleAssetManager::Instance().PoolHeal, position, OnGetHeal, E_FieldDropType::Heal,
               customEvent);
}

GoDropItem* FieldDropManager::DropGold(glm::vec3 position, bool customEvent) {
  return Spawn(BattleAssetManager::Instance().PoolGold, position, OnGetGoldDrop, E_FieldDropType::Gold,
               customEvent);
}

GoDropItem* FieldDropManager::DropObjectiveItem(glm::vec3 position, bool customEvent) {
  auto* drop = Spawn(BattleAssetManager::Instance().PoolObjective, position, OnGetObjective,
                     E_FieldDropType::Objective, customEvent);
  drop->OnGet.AsStream()
      .First()
      .Subscribe([item = Ptr(drop)] {
        BattleUtil::CreateEffectAsync("Common/Ingame/vfx_item_soul_02_hit", item->Host().Position(), 2)
            .Forget();
      })
      .AddTo(_subscriptions);
  return drop;
}

Task<> FieldDropManager::DropFieldDropsAsync(Shared<Template> original, glm::vec3 position,
                                             int fieldDropCount) {
  auto room = BattleManager::Instance().Life();
  // These copies enter neither a pool nor _caches; each destroys itself when it has disappeared.
  // The wait also follows the last one: three copies come at 0, 0.3 and 0.6, and the task ends at
  // 0.9.
  for (int i = 0; i < fieldDropCount; ++i) {
    Ptr drop = InstantiateAt(*original, position).Get<GoDropItemFieldDrop>();
    drop->FieldDropType = E_FieldDropType::FieldDrop;
    drop->OnDisappearComplete.Subscribe([drop] { drop->Host().Destroy(); }).AddTo(*drop);
    co_await room.Delay(0.3);
  }
}

void FieldDropManager::TryDropHeal(glm::vec3 position) {
  // Base and bonus are simply added: 30 and 20 make 50 ‰.
  if (HasChance(HealItemDropProbability())) DropHeal(position);
}

void FieldDropManager::TryDropGold(glm::vec3 position) {
  if (HasChance(GlobalConfigMaster::GetInt("FieldGoldDropProb", 500))) DropGold(position);
}

void FieldDropManager::DropObjectivesWithInterval(float interval, int dropCount) {
  // Stops the timer of an earlier call, so only one runs at a time.
  _objectives.Clear();
  Interval(interval)
      .Subscribe([this, dropCount] {
        for (int i = 0; i < dropCount; ++i)
          DropObjectiveItem(BattleManager::Instance()->Stage->GetRandomStagePosition());
      })
      .AddTo(_objectives);
}

// ── Flying to the player ──

void FieldDropManager::MoveAllToPlayer(float speed) {
  _moveToPlayer = true;
  // Goes through a copy, because a pickup erases from _caches and would upset the loop.
  for (auto& drop : std::vector(_caches))
    if (drop) drop->MoveToPlayerAsync(speed, false, false).Forget();
}

void FieldDropManager::MoveToPlayer() { MoveAllToPlayer(flySpeed); }
// The delay is only a lower speed, 20 instead of 40. Souls that fall afterwards still fly at 40.
void FieldDropManager::MoveToPlayerWithDelay() { MoveAllToPlayer(slowFlySpeed); }

GoDropItem* FieldDropManager::GetClosestFieldDrop(glm::vec3 position, E_FieldDropType type) const {
  GoDropItem* closest = nullptr;
  float least = std::numeric_limits<float>::max();
  for (auto& drop : _caches) {
    if (!drop || (type != E_FieldDropType::All && drop->FieldDropType != type)) continue;
    float distance = glm::distance(drop->Host().Position(), position);
    // At equal distance the earlier drop stays. Null comes back when nothing matches.
    if (distance >= least) continue;
    least = distance;
    closest = drop.Get();
  }
  return closest;
}

void FieldDropManager::ForceReturnCachedDrops() {
  // Empties _caches before returning the bodies. This is no pickup, so neither the picked subjects
  // nor OnDropGetComplete are published.
  for (auto& drop : std::exchange(_caches, {}))
    if (drop) BattleAssetManager::Instance().ReturnFieldDrop(drop->Host());
}

}  // namespace Korvane
