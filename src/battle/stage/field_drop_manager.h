#pragma once

#include "battle/room/battle_enums.h"
#include "engine/object/object.h"

namespace engine {
class ObjectPool;
class Template;
}  // namespace engine

namespace Korvane {

class GoCharacterBase;
class GoDropItem;
struct DropInfo;

// What lies in the room to be picked up.
class FieldDropManager {
 public:
  FieldDropManager();
  ~FieldDropManager();

  // A hero has picked one up.
  Subject<Ptr<GoDropItem>> OnGetSoul, OnGetHeal, OnGetObjective, OnGetGoldDrop;
  Subject<Ptr<GoDropItem>> OnDropGetComplete;  // it was the last
  Subject<DropInfo> OnGetItem;                 // never: no equipment lies about
  Subject<glm::vec3> OnDropHeal;               // about to fall there

  // The chance in ‰ that an enemy leaves something that heals.
  Task<> InitializeAsync(int healItemDropProb);
  void CleanUp();

  // Those of an event are its owner's business: they count and tell nothing here.
  GoDropItem* DropSoul(glm::vec3 position, bool customEvent = false);
  GoDropItem* DropHeal(glm::vec3 position, bool customEvent = false, bool callOnDropHeal = true);
  GoDropItem* DropGold(glm::vec3 position, bool customEvent = false);
  GoDropItem* DropObjectiveItem(glm::vec3 position, bool customEvent = false);
  // So many copies of that template, one after the other, that only show themselves.
  static Task<> DropFieldDropsAsync(Shared<engine::Template> original, glm::vec3 position,
                                    int fieldDropCount);
  // By chance.
  void TryDropHeal(glm::vec3 position);
  void TryDropGold(glm::vec3 position);
  // So many things to collect every `interval` seconds, until the battle ends.
  void DropObjectivesWithInterval(float interval, int dropCount);

  void SetHealItemDropRateBonus(int bonusRate) { _healItemDropProbabilityBonus = bonusRate; }
  int HealItemDropProbability() const { return _healItemDropProbabilityBase + _healItemDropProbabilityBonus; }

  // Everything flies to the player, later souls too.
  void MoveToPlayer();
  void MoveToPlayerWithDelay();

  bool IsExistFieldDrop() const { return !_caches.empty(); }
  int FieldDropCount() const { return static_cast<int>(_caches.size()); }
  GoDropItem* GetClosestFieldDrop(glm::vec3 position, E_FieldDropType type) const;
  void ForceReturnCachedDrops();

 private:
  GoDropItem* Spawn(const Shared<ObjectPool>& pool, glm::vec3 position,
                    const Subject<Ptr<GoDropItem>>& picked, E_FieldDropType type, bool isCustomEvent);
  void PickUp(GoDropItem& drop, GoCharacterBase& character, const Subject<Ptr<GoDropItem>>* picked);
  void MoveAllToPlayer(float speed);

  std::vector<Ptr<GoDropItem>> _caches;
  bool _moveToPlayer = false;
  int _healItemDropProbabilityBase = 0, _healItemDropProbabilityBonus = 0;
  Subscriptions _subscriptions;
  Subscriptions _objectives;
};

}  // namespace Korvane
