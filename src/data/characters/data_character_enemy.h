#pragma once

#include "data/characters/data_character.h"
#include "data/skills/data_missile_script.h"
#include "engine/core/color.h"
#include "framework/data/util/weighted_choice.h"
#include "master/enemy_masters.h"

namespace Korvane {

class DataCharacterEnemy;

struct DataEnemySpecialSkill {
  explicit DataEnemySpecialSkill(Row<EnemySpecialSkillMaster> master);

  Row<EnemySpecialSkillMaster> Master;
  E_EnemySpecialSkill SpecialType{};
};

// Whom an enemy can summon at once.
class DataEnemySummon {
 public:
  // Empty, with an error, for an unknown key.
  DataEnemySummon(std::string_view key, int level);

  // Made when first asked for, because summoned enemies may themselves summon whoever summoned them.
  const std::vector<Shared<DataCharacterEnemy>>& Enemies() const;

  Row<EnemySummonMaster> Master;

 private:
  int _level;
  mutable std::optional<std::vector<Shared<DataCharacterEnemy>>> _enemies;
};

// Picks how an enemy of one group is reinforced.
class DataEnemyReinforce {
 public:
  // The same seed gives the same picks; 0 gives others each time.
  DataEnemyReinforce(std::string_view key, int seed);

  // Null where nothing can be picked.
  Row<EnemyReinforceMaster> Pick();

 private:
  WeightedChoice<Row<EnemyReinforceMaster>> _choice;
};

// One enemy of a battle.
class DataCharacterEnemy final : public DataCharacter {
 public:
  static constexpr const char* AppearTimeLineAssetName = "AppearTimeLine";

  DataCharacterEnemy(Row<EnemyMaster> master, int level, int dropCount = 3);
  // Another of the same kind and level, not reinforced.
  Shared<DataCharacterEnemy> Clone() const;

  // Its stats at that level, without those of a reinforcement.
  void ApplyLevel(int level);
  // Makes it a champion. Nothing happens for a null row.
  void Reinforce(const Row<EnemyReinforceMaster>& master);

  std::string Name() const override;
  std::string GetPrefabPath() const override { return "Monster/" + Prefab; }
  bool UseCustomCollider() const { return Master->UseCustomCollider == 1; }

  // Spawned by something other than its room: it drops nothing.
  void SetEventMonster() {
    DropCount = 0;
    IsEventMonster = true;
  }
  bool IsSpecialSpawn() const { return IsEventMonster || IsSummonedMonster || IsClonedMonster; }

  Row<EnemyMaster> Master;
  std::array<Shared<DataMissileScript>, 20> Skills;  // its attacks 1 to 20, many of them null
  E_EnemyGrade Grade{};
  std::vector<E_MonsterType> MonsterTypes;
  std::vector<DataEnemySpecialSkill> SpecialSkills;
  std::vector<std::string> MoveSounds;
  std::vector<Shared<DataEnemySummon>> Summons;
  int DamageStopResist;
  int KnockbackResist;
  int ShieldHp = 0;
  int ShieldRegenSpeed = 0;

  bool IsReinforce = false;
  Color ReinforceColor{0, 0, 0, 0};
  bool IgnoreInstantKill = false;
  int DropCount;
  int FieldDropCount = 0;  // that the room gave it
  int IndexForBattle = 0;  // its place in its wave, from 1
  bool IsEventMonster = false;
  bool IsSummonedMonster = false;
  bool IsClonedMonster = false;

 private:
  void AddSpecialSkill(const NullableString& key);
};

}  // namespace Korvane
