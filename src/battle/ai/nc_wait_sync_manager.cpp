#include "battle/ai/nc_wait_sync_manager.h"

#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "battle/room/battle_manager.h"

namespace Korvane {

void NcWaitSyncManager::Unregister(const std::string& key) {
  if (auto entity = _entities.find(key); entity != _entities.end()) --entity->second.Max;
}

void NcWaitSyncManager::Wait(const std::string& key) {
  if (auto entity = _entities.find(key); entity != _entities.end())
    ++entity->second.Current;
  else
    LogError("invalid wait sync {}", key);
}

void NcWaitSyncManager::Leave(const std::string& key) {
  auto entity = _entities.find(key);
  if (entity == _entities.end()) return;
  if (entity->second.Stamp > 0)  // the others are on their way already
    SyncConfirm(key);
  else
    --entity->second.Current;
}

bool NcWaitSyncManager::IsSyncComplete(const std::string& key) const {
  auto entity = _entities.find(key);
  return entity == _entities.end() || entity->second.Current >= entity->second.Max;
}

void NcWaitSyncManager::SyncConfirm(const std::string& key) {
  auto entity = _entities.find(key);
  if (entity == _entities.end() || ++entity->second.Stamp < entity->second.Max) return;
  entity->second.Current = entity->second.Stamp = 0;
}

namespace {

struct NcRegistWaitSync final : ActionTask {
  MIXED_RECORD(NcRegistWaitSync)
  FIELDS((std::string, SyncKey, "MonsterKey"))
 protected:
  void OnStarted() override {
    auto barriers = BattleManager::Instance()->WaitSyncForAI;
    barriers->Register(SyncKey);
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
    _barriers->Wait(SyncKey);
    if (WaitAction != E_WaitAction::Idle)
      Character()->Animation()->SpecialAnimationAsync(static_cast<int>(WaitAction)).Forget();
  }
  void OnTick() override {
    if (!_barriers->IsSyncComplete(SyncKey)) return;
    std::exchange(_barriers, nullptr)->SyncConfirm(SyncKey);
    End();
  }
  void OnStopped() override {
    if (auto barriers = std::exchange(_barriers, nullptr)) barriers->Leave(SyncKey);
  }

 private:
  std::shared_ptr<NcWaitSyncManager> _barriers;  // while it waits there
};
REGISTER_MIXED_RECORD(NcWaitSync);

}  // namespace
}  // namespace Korvane
