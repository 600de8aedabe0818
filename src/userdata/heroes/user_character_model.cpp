/*
 * Carries a hero from server packet to entity to model and back. UpdateData is the centre: the
 * constructor, Update and each level or equipment refresh end there, and it builds a new
 * DataCharacter from the table row, Level, the worn pieces and the lent skills. Those fields must
 * be set before it runs. SetEquip and UpdateSkin instead change the DataCharacter at hand, so a
 * pointer to it taken earlier sees their changes but not those of a rebuild.
 */
#include "userdata/heroes/user_character_model.h"

#include "framework/data/config/server_time.h"

namespace Korvane {

int FirstSkinOf(int heroGroupKey) {
  auto skin = HeroSkinMaster::First<&HeroSkinMaster::HeroGroupKey>(heroGroupKey);
  return skin ? skin->id : 0;
}

std::optional<UserCharacterEntity> ToEntity(const RevenantPacket& packet) {
  auto row = RevenantMaster::GetOrDefault(packet.RevenantId);
  if (!row) {
    LogError("hero {} has no row {}", packet.RevenantIdx, packet.RevenantId);
    return std::nullopt;
  }
  bool hasSkin = HeroSkinMaster::GetOrDefault(packet.SkinId) != nullptr;  // the tables may have lost it
  // Equips gets one 0 for each slot, so whoever stores this entity has to bring over what the hero
  // wore before.
  return UserCharacterEntity{.Uid = packet.RevenantIdx,
                             .RevenantId = packet.RevenantId,
                             .GroupKey = row->GroupKey,
                             .Level = packet.Level,
                             .SkinId = hasSkin ? packet.SkinId : FirstSkinOf(row->GroupKey),
                             .IsLock = packet.IsLock,
                             .IsActive = true,
                             .SweepReturnDateTime = ServerTime::RemainTimeToNow(packet.SweepReturnRemainTime),
                             .RegDateTime = ToDateTime(packet.RegTime),
                             .Equips = std::vector<int64_t>(static_cast<size_t>(E_EquipSlot::MaxSlot))};
}

UserCharacterModel::UserCharacterModel(const UserCharacterEntity& entity, std::vector<EquipPtr> equips,
                                       LentSkills lentSkills)
    : Uid(entity.Uid),
      Level(entity.Level),
      IsActive(entity.IsActive),
      IsLock(entity.IsLock),
      Skin(entity.SkinId),
      SweepReturnDateTime(entity.SweepReturnDateTime),
      RegDateTime(entity.RegDateTime),
      _equips(std::move(equips)),
      _lentSkills(std::move(lentSkills)) {
  // Must stay in the body: it reads the members set above, and until it has run DataCharacter is
  // null and HeroId, MaxLevel and the like can't be called.
  UpdateData(RevenantMaster::Get(entity.RevenantId));
}

UserCharacterEntity UserCharacterModel::ToEntity() const {
  UserCharacterEntity entity{.Uid = Uid,
                             .RevenantId = HeroId(),
                             .GroupKey = HeroGroup(),
                             .Level = Level,
                             .SkinId = Skin.SkinId,
                             .IsLock = IsLock,
                             .IsActive = IsActive,
                             .SweepReturnDateTime = SweepReturnDateTime,
                             .RegDateTime = RegDateTime};
  // An empty slot is written as 0 and not left out, because the index of a piece is its slot.
  for (auto& equip : _equips) entity.Equips.push_back(equip ? equip->Uid : 0);
  return entity;
}

void UserCharacterModel::UpdateData(Row<RevenantMaster> master) {
  EquipList worn;
  for (auto& equip : _equips) {
    if (!equip || !equip->DataEquip) continue;
    equip->DataEquip->SetEquipCharacter(master->GroupKey);  // some runes help only certain heroes
    worn.push_back(equip->DataEquip);
  }
  DataCharacter = std::make_shared<DataCharacterHero>(std::move(master), std::move(worn), _lentSkills, Level);
  // The new object was given neither the uid nor the skin, so both are set again after each
  // rebuild.
  DataCharacter->Uid = Uid;
  if (Skin.Master) DataCharacter->Prefab = Skin.Master->Prefab;
}

bool UserCharacterModel::IsMaxEvolution() const {
  // Rarity isn't asked for, so this can be false for a hero for whom GetNextGradeModel, which does
  // ask, finds nothing.
  return !RevenantMaster::GetByGroupKey(HeroGroup(), Grade() + 1);
}

E_EquipSlot UserCharacterModel::GetEquipSlot(int64_t uid) const {
  auto slot = std::ranges::find(_equips, uid, [](auto& equip) { return equip ? equip->Uid : 0; });
  return slot == _equips.end() ? E_EquipSlot::Invalid : static_cast<E_EquipSlot>(slot - _equips.begin());
}

void UserCharacterModel::SetEquip(E_EquipSlot slot, EquipPtr equip) {
  // A slot outside the list throws here, before anything has changed. The old piece is kept so
  // that DataCharacter can drop its data below.
  auto old = std::exchange(_equips.at(static_cast<size_t>(slot)), equip);
  auto oldData = old ? old->DataEquip : nullptr;
  if (equip && equip->DataEquip)
    DataCharacter->ChangeEquip(equip->DataEquip, oldData);
  else if (oldData)
    DataCharacter->UnEquip(oldData);
}

void UserCharacterModel::UnEquip(int64_t uid) {
  // GetEquipSlot would take 0 for an empty slot, and HasEquip keeps Invalid from being used as an
  // index.
  if (uid != 0 && HasEquip(uid)) SetEquip(GetEquipSlot(uid), nullptr);
}

void UserCharacterModel::Update(const RevenantPacket& packet) {
  // Qualified, because the member ToEntity hides the free function. A hero that the tables lack
  // leaves the model untouched.
  auto entity = Korvane::ToEntity(packet);
  if (!entity) return;
  Uid = entity->Uid;
  Level = entity->Level;
  Skin = DataHeroSkin(entity->SkinId);
  SweepReturnDateTime = entity->SweepReturnDateTime;
  RegDateTime = entity->RegDateTime;
  IsActive = true;
  IsLock = entity->IsLock;
  UpdateData(RevenantMaster::Get(entity->RevenantId));
}

void UserCharacterModel::UpdateSweepReturnDateTime(const RevenantPacket& packet) {
  SweepReturnDateTime = ServerTime::RemainTimeToNow(packet.SweepReturnRemainTime);
}

void UserCharacterModel::UpdateSkin(int skinId) {
  Skin = DataHeroSkin(skinId);
  // Without a skin row the hero's own prefab comes back; otherwise that of the previous skin would
  // stay.
  DataCharacter->Prefab = Skin.Master ? Skin.Master->Prefab : DataCharacter->Master->Prefab;
}

void UserCharacterModel::UpdateLevel(int level) {
  // With a MaxLevel of 60, LevelUp at 60 asks for 61 and is held at 60.
  Level = std::clamp(level, 0, MaxLevel());
  UpdateEquips();
}

std::optional<UpgradeTable> UserCharacterModel::GetUpgradeTable() const {
  std::vector<Row<RevenantLevelTableMaster>> costs;
  for (auto& row : RevenantLevelTableMaster::Where<&RevenantLevelTableMaster::GroupKey>(HeroGroup())) {
    if (row->Level == Level) costs.push_back(row);
  }
  return costs.empty() ? std::nullopt : std::optional(UpgradeTable(costs));
}

bool UserCharacterModel::IsLevelUpAvailable() const {
  if (IsMaxLevel() || !IsActive) return false;
  auto costs = GetUpgradeTable();
  auto account = GetHeaderUserModel();
  // A level without cost rows gives no table and so counts as not available, rather than as free.
  return costs && account && costs->IsHaveItem(UserItemUseCase(), *account);
}

}  // namespace Korvane
