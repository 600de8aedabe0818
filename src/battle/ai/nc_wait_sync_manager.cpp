/*
 * Counts, for each key, the members of a group and those that have come to wait. A waiter takes
 * the number of the open gathering from Wait and asks IsSyncComplete with it in each tick. The
 * first to ask when enough have come moves the number on, and the others then pass because theirs
 * is old. A wait that is broken off is taken back with Leave.
 */
#include "battle/ai/nc_wait_sync_manager.h"

#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "battle/room/battle_manager.h"

namespace Korvane {

// The entry stays even when no members are left, so the gathering numbers go on. With 3 members
// and 2 waiting, a death makes it 2 of 2, and the next question lets both go.
void NcWaitSyncManager::Unregister(const std::string& key) {
  if (auto entity = _entities.find(key); entity != _entities.end()) --entity->second.Max;
}

int NcWaitSyncManager::Wait(const std::string& key) {
  auto entity = _entities.find(key);
  if (entity == _entities.end()) {
    LogError("invalid wait sync {}", key);
    return 0;
  }
  ++entity->second.Current;
  return entity->second.Gathering;
}

// Once the gathering is through, Current counts those of the next one, so a late leaver must not
// lower it.
void NcWaitSyncManager::Leave(const std::string& key, int gathering) {
  auto entity = _entities.find(key);
  if (entity != _entities.end() && entity->second.Gathering == gathering) --entity->second.Current;
}

bool NcWaitSyncManager::IsSyncComplete(const std::string& key, int gathering) {
  auto found = _entities.find(key);
  if (found == _entities.end()) return true;
  auto& entity = found->second;
  if (entity.Gathering == gathering && entity.Current >= entity.Max) {
    ++entity.Gathering;
    entity.Current = 0;
  }
  return entity.Gathering != gathering;
}

namespace {

struct NcRegistWaitSync final : ActionTask {
  MIXED_RECORD(NcRegistWaitSync)
  FIELDS((std::string, SyncKey, "MonsterKey"))
 protected:
  void OnStarted() override {
    auto barriers = BattleManager::Instance()->WaitSyncForAI;
    barriers->Register(SyncKey);
    // Holds the manager and the key by itself, since this task ends at once while the membership
    // lasts.
    auto membership = Subscription::FromAction([barriers, key = SyncKey] { barriers->Unregister(key); });
    membership.AddTo(Character()->Life());
    Character()
        ->OnDieBefore.Subscribe([membership]() mutable { membership.Dispose(); })
        .AddTo(Character()->Life());
    End();
  }
};
REGISTER_MIXED_RECORD(NcRegistWaitSync);

struct NcWaitSync final : ActionTask {
  NESTED_ENUM(E_WaitAction, Idle, Special1, Special2);
  MIXED_RECORD(NcWaitSync)
  FIELDS((E_WaitAction, WaitAction), (std::string, SyncKey, "MonsterKey"))
 protected:
  void OnStarted() override {
    _barriers = BattleManager::Instance()->WaitSyncForAI;
    _gathering = _barriers->Wait(SyncKey);
    if (WaitAction != E_WaitAction::Idle)
      Character()->Animation()->SpecialAnimationAsync(static_cast<int>(WaitAction)).Forget();
  }
  void OnTick() override {
    if (!_barriers->IsSyncComplete(SyncKey, _gathering)) return;
    // Cleared before End, because OnStopped takes a manager still held here for a wait broken off.
    _barriers = nullptr;
    End();
  }
  void OnStopped() override {
    if (auto barriers = std::exchange(_barriers, nullptr)) barriers->Leave(SyncKey, _gathering);
  }

 private:
  std::shared_ptr<NcWaitSyncManager> _barriers;  // while it waits there
  int _gathering = 0;
};
REGISTER_MIXED_RECORD(NcWaitSync);

}  // namespace
}  // namespace Korvane
