#pragma once

#include "data/characters/data_character_hero.h"
#include "data/characters/data_hero_skin.h"
#include "userdata/equipment/user_equip_model.h"

namespace Korvane {

// What the server tells of a hero, who wears nothing. Nothing, with an error, for one that the tables lack.
std::optional<UserCharacterEntity> ToEntity(const RevenantPacket& packet);
// The look of a hero who has not chosen one; 0 for none.
int FirstSkinOf(int heroGroupKey);

// A held hero with all that it wears, or a preview of one.
class UserCharacterModel {
 public:
  using EquipPtr = Shared<UserEquipModel>;

  // `equips` by E_EquipSlot, null for an empty slot. Throws MissingObject for a hero that the tables lack.
  UserCharacterModel(const UserCharacterEntity& entity, std::vector<EquipPtr> equips, LentSkills lentSkills);
  UserCharacterEntity ToEntity() const;

  int HeroId() const { return DataCharacter->Master->id; }
  int HeroGroup() const { return DataCharacter->Master->GroupKey; }
  int Grade() const { return DataCharacter->Master->Grade; }
  int GetCharacterRarityToInt() const { return static_cast<int>(DataCharacter->Rarity); }
  E_WeaponType WeaponType() const { return DataCharacter->WeaponType; }
  int MaxLevel() const { return DataCharacter->Master->MaxLevel; }
  bool IsMaxLevel() const { return Level >= MaxLevel(); }
  // Its group has no next grade, of whatever rarity.
  bool IsMaxEvolution() const;

  const std::vector<EquipPtr>& Equips() const { return _equips; }
  const EquipPtr& GetEquip(E_EquipSlot slot) const { return _equips.at(static_cast<size_t>(slot)); }
  bool IsSlotEquiped(E_EquipSlot slot) const { return GetEquip(slot) != nullptr; }
  // Invalid where it isn't worn. 0 finds the first empty slot.
  E_EquipSlot GetEquipSlot(int64_t uid) const;
  bool HasEquip(int64_t uid) const { return GetEquipSlot(uid) != E_EquipSlot::Invalid; }
  // In place of what is worn there.
  void SetEquip(E_EquipSlot slot, EquipPtr equip);
  void UnEquip(int64_t uid);

  // After the server changed the hero, perhaps into one of the next grade.
  void Update(const RevenantPacket& packet);
  void UpdateSweepReturnDateTime(const RevenantPacket& packet);
  void UpdateSkin(int skinId);
  void UpdateLevel(int level);
  void LevelUp() { UpdateLevel(Level + 1); }
  // After a change of something that it wears.
  void UpdateEquips() { UpdateData(DataCharacter->Master); }
  void UpdateActive(bool isActive) { IsActive = isActive; }
  void Lock(bool isLock) { IsLock = isLock; }

  // The cost of the next level; nothing at the highest.
  std::optional<UpgradeTable> GetUpgradeTable() const;
  bool IsLevelUpAvailable() const;

  Shared<DataCharacterHero> DataCharacter;  // made anew by each change of level or grade
  int64_t Uid;
  int Level;
  bool IsActive;  // the account holds it
  bool IsLock;
  DataHeroSkin Skin;
  DateTime SweepReturnDateTime;
  DateTime RegDateTime;

 private:
  void UpdateData(Row<RevenantMaster> master);

  std::vector<EquipPtr> _equips;
  LentSkills _lentSkills;
};

}  // namespace Korvane
