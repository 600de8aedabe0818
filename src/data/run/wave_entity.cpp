/*
 * Builds the waves of a battle room and hands out their enemies in batches. GetWaveEntities makes
 * wave 0 from the room's own monsters and one more for each row of the extra waves' key. Each call
 * of GetSpawnTable moves its wave on, since the wave remembers the next place and the number
 * handed out, until IsDone is set. Empty places stay in the list as nulls, which keeps place
 * numbers stable for spawns and reinforcement targets.
 */
#include "data/run/wave_entity.h"

#include "engine/core/text.h"

namespace Korvane {

// A repeat count below 1 becomes 1, since GetSoulDropCount multiplies by it.
WaveEntity::WaveEntity(int index, std::vector<Enemy> enemies, E_ExtraWaveConditionType conditionType,
                       int conditionValue, int limitSpawn, int repeatCount, bool randomOrder)
    : Index(index),
      ConditionType(conditionType),
      ConditionValue(conditionValue),
      Enemies(std::move(enemies)),
      LimitSpawn(limitSpawn),
      RepeatCount(std::max(repeatCount, 1)),
      RandomOrder(randomOrder) {}

void WaveEntity::SetReinforceValues(std::string id, int probability, int limitCount,
                                    std::string_view targets) {
  ReinforceId = std::move(id);
  ReinforceProb = probability;
  ReinforceLimitCount = limitCount;
  ReinforceTargetIndexes.clear();
  // Places become indexes: "1,3" gives 0 and 2. std::stoi throws on a part that isn't a number.
  for (auto& place : Split(targets, ',')) ReinforceTargetIndexes.push_back(std::stoi(place) - 1);
}

int WaveEntity::EnemyCount() const {
  return static_cast<int>(Enemies.size() - static_cast<size_t>(std::ranges::count(Enemies, nullptr)));
}

int WaveEntity::GetSoulDropCount() const {
  int drops = 0;
  for (auto& enemy : Enemies) drops += enemy ? enemy->DropCount : 0;
  return drops * RepeatCount;
}

std::vector<WaveEntity::Spawn> WaveEntity::GetSpawnTable() {
  int count = EnemyCount();
  // Also guards the loop below, which with a limit set could never fill a batch from empty places.
  if (count == 0) {
    LogError("enemy empty");
    IsDone = true;
    return {};
  }
  std::vector<Spawn> batch;
  // A last batch is filled up too, with the first enemies again.
  auto size = static_cast<size_t>(LimitSpawn > 0 ? LimitSpawn : count);
  while (batch.size() < size) {
    if (auto& enemy = Enemies[_next]) batch.emplace_back(static_cast<int>(_next), enemy);
    _next = (_next + 1) % Enemies.size();
  }
  if (!IsInfiniteWave()) {
    // With 3 enemies, a limit of 2 and no repeat, the batches are places 0 and 1, then 2 and 0: 4
    // handed out is at least 3, so the wave is done.
    _spawned += static_cast<int>(size);
    IsDone = _spawned >= count * RepeatCount;
  }
  return batch;
}

std::vector<WaveEntity::Enemy> EnemiesOf(const Waves& waves) {
  std::vector<WaveEntity::Enemy> enemies;
  for (auto& wave : waves)
    std::ranges::copy_if(wave->Enemies, std::back_inserter(enemies),
                         [](auto& enemy) { return enemy != nullptr; });
  return enemies;
}

namespace RoomMasterExtension {
namespace {

std::vector<WaveEntity::Enemy> CreateEnemies(const MonsterKeys& monsters, int level) {
  std::vector<WaveEntity::Enemy> enemies;
  for (auto& key : monsters) {
    // The place is added before its key is looked at, so an empty or unknown key leaves a null
    // there.
    auto& enemy = enemies.emplace_back();
    if (key.empty()) continue;
    if (auto master = EnemyMaster::GetOrDefault(key)) {
      enemy = std::make_shared<DataCharacterEnemy>(std::move(master), level);
      // Counted from 1 with empty places included: the third key gets 3 even if the second is
      // empty.
      enemy->IndexForBattle = static_cast<int>(enemies.size());
    } else {
      LogError("Monster ID not found : {}", key);
    }
  }
  return enemies;
}

}  // namespace

Waves GetWaveEntities(const RoomMasterBase& master, int level) {
  auto always = E_ExtraWaveConditionType::Always;
  Waves waves{std::make_shared<WaveEntity>(0, CreateEnemies(master.Monsters, level), always, 0, 0, 1, false)};
  if (!master.ReinforceId.empty())
    waves[0]->SetReinforceValues(master.ReinforceId, master.ReinforceProb, master.ReinforceLimitCount,
                                 master.ReinforceTargets);
  if (master.ExtraWaveKey.empty()) return waves;

  for (auto& row : BattleExtraWaveMaster::Where<&BattleExtraWaveMaster::Key>(master.ExtraWaveKey)) {
    auto condition = always;
    if (!ReadEnum(row->ConditionType, condition)) LogError("Invalid condition type {}", row->Key);
    // The size is read before the new wave is added, so the first extra wave gets index 1.
    auto& wave = waves.emplace_back(std::make_shared<WaveEntity>(
        static_cast<int>(waves.size()), CreateEnemies(MonstersOf(*row), level), condition,
        row->ConditionValue, row->LimitSpawn, row->RepeatCount, row->RandomOrder == 1));
    wave->SetReinforceValues(row->ReinforceId, row->ReinforceProb, row->ReinforceLimitCount,
                             row->ReinforceTargets);
  }
  return waves;
}

}  // namespace RoomMasterExtension

}  // namespace Korvane
