#pragma once

#include "data/equipment/data_equip_weapon.h"
#include "data/rewards/reward_base.h"
#include "userdata/items/upgrade_table.h"

namespace Korvane {

// What the server tells of a piece.
UserEquipEntity ToEntity(const EquipmentPacket& packet);

// A held piece of equipment, or a preview of one. Where the tables lack it, it has no data, no rarity and no
// levels.
class UserEquipModel : public UserEquipEntity {
 public:
  explicit UserEquipModel(UserEquipEntity entity);

  int Grade() const { return DataEquip ? DataEquip->Grade() : 0; }
  Korvane::Rarity Rarity() const { return DataEquip ? DataEquip->Rarity : Korvane::Rarity(); }
  int MaxLevel() const { return DataEquip ? DataEquip->MaxLevel() : 0; }
  bool IsMaxLevel() const { return Level >= MaxLevel(); }
  bool IsNextMaxLevel() const { return Level + 1 >= MaxLevel(); }
  // The row of the next grade; null for the highest.
  Row<EquipMaster> NextGrade() const;
  bool IsFusionable() const { return NextGrade() != nullptr; }
  // How many others its fusion takes up: one up to the rarity R, two from SR on.
  int MaterialsNeeded() const;
  // Its fusion can take up this other piece, once nobody wears it.
  bool IsMaterial(const UserEquipEntity& other) const;
  bool CanFusion(const UserEquipModel& other) const { return EquipId == other.EquipId; }
  // Into the next grade, at the same level and without options.
  void Fusion();
  bool IsWeapon() const { return GetDataWeapon() != nullptr; }
  Shared<DataEquipWeapon> GetDataWeapon() const;
  DateTime RegDateTime() const { return ToDateTime(RegTime); }

  // After the server changed the piece, perhaps into one of the next grade.
  void Update(const EquipmentPacket& packet);
  // Up to the highest.
  void SetLevel(int level);
  void LevelUp() { SetLevel(Level + 1); }
  void SetRevenantIdx(int64_t heroUid) { RevenantIdx = heroUid; }
  void Lock(bool isLock) { IsLock = isLock; }
  void OptionLock(uint8_t slot, bool isLock);

  // The cost of the next level; nothing at the highest.
  std::optional<UpgradeTable> GetUpgradeTable() const;
  bool IsLevelUpAvailable() const;
  bool IsEmptySubSkillSlot() const;
  std::shared_ptr<RewardEquipment> ToRewardEquipment() const;

  Shared<Korvane::DataEquip> DataEquip;
};

class UserEquipUseCase : public UseCase<UserEquipModel, &RepositoryMain::Equip> {
 public:
  using UseCase::GetAll;
  using UseCase::UseCase;

  // Null, with an error, for a piece that isn't held. 0 stands for none.
  ModelPtr GetModel(int64_t uid) const;
  std::vector<ModelPtr> GetAll(E_EquipType equipType) const;
  // Changes the model at hand, and in the same way what is stored: others may have changed that since.
  template <class Change>
  void Update(UserEquipModel& piece, const Change& change) {
    change(piece);
    auto stored = UseCase::GetModel(piece.Uid);
    if (!stored) return;
    change(*stored);
    Set(*stored);
  }
  // Stores what the server tells of a piece, new or known.
  ModelPtr Update(const EquipmentPacket& packet);
  // A piece that isn't held, to be looked at.
  ModelPtr GetDefaultModel(int equipId, int level, const std::vector<int>& optionIds = {}) const;

  // The first piece that nobody wears and that is better than this one; null for none.
  ModelPtr GetBetterThanPerformance(const UserEquipModel& worn) const;

  // By their uids, the pieces of the first grade that can be fused with others like them, or those that the
  // fusion of one can take up.
  std::vector<int64_t> GetTargetFusionableList() const;
  std::vector<int64_t> GetTargetFusionableList(const UserEquipModel& piece) const;
  bool CanFusion() const { return !GetTargetFusionableList().empty(); }
  bool CanFusion(const UserEquipModel& piece) const;

  // A worn piece could have one more option.
  bool IsEmptySubSkillSlotInEquipped() const;
};

}  // namespace Korvane
