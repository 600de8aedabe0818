#pragma once

#include "data/characters/data_character_ability.h"
#include "data/characters/stats.h"
#include "data/enums/common_enums.h"
#include "data/packets/hero_packets.h"
#include "master/enums.h"
#include "master/equip_masters.h"

namespace Korvane {

// A piece of equipment at a level, with its rolled options. A weapon is a DataEquipWeapon.
class DataEquip {
 public:
  // Null, with an error, for equipment that the tables don't know.
  static Shared<DataEquip> Create(int id, int level, const std::vector<EquipmentOption>& options = {});
  static Shared<DataEquip> Create(const EquipmentPacket& userEquip);

  DataEquip(Row<EquipMaster> master, int level, const std::vector<EquipmentOption>& options);
  virtual ~DataEquip() = default;
  DataEquip(const DataEquip&) = delete;

#define STAT(type, name, column) \
  type name() const { return _stats.name; }
  EACH_STAT(STAT)
#undef STAT
  const Stats& AllStats() const { return _stats; }

  int Level() const { return _level; }
  void SetLevel(int level);
  int Grade() const { return Master->Grade; }
  int MaxLevel() const { return Master->MaxLevel; }

  // Made for one group of heroes.
  bool IsExclusiveWeapon() const { return Master->PrivateTarget != 0; }
  // Tells its abilities which group its wearer belongs to.
  void SetEquipCharacter(int heroGroupId);
  float GetBattlePower() const;

  std::string Name() const;
  std::string Desc() const;
  // "Armor", "Hat" …; for a weapon what kind it is: "Sword".
  std::string GetEquipTypeString() const;

  Row<EquipMaster> Master;
  E_EquipType EquipType{};
  Korvane::Rarity Rarity{};
  AbilityList AbilitySkills;  // all of them
  AbilityList MainSkills;     // the first two of its own
  AbilityList SubSkills;      // the options

 protected:
  Stats _stats;

 private:
  void AddAbility(int id);

  int _level = 0;
};

}  // namespace Korvane
