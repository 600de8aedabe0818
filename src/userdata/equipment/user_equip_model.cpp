/*
 * Turns stored equipment entities into models that carry data from the master tables, and answers
 * what can be levelled, fused or replaced by something better. Changes to a model touch only that
 * object until the use case stores them with Set. Searches over all held pieces test the plain
 * entities and master rows first and build models only for what is left.
 */
#include "userdata/equipment/user_equip_model.h"

#include "data/config/global_config.h"
#include "engine/core/random.h"
#include "master/config_masters.h"

namespace Korvane {
namespace {

using SubSkillCounts = std::vector<EquipSubSkillCount>;

SubSkillCounts LoadSubSkillCounts() {
  // A missing or unreadable config gives an empty list, and then no piece counts as having an
  // empty slot.
  return GlobalConfigMaster::GetDataAtJson<SubSkillCounts>().value_or(SubSkillCounts());
}

// By the rows alone: making a model takes long.
bool HasEmptySubSkillSlot(const UserEquipEntity& piece, const SubSkillCounts& counts) {
  auto row = EquipMaster::GetOrDefault(piece.EquipId);
  if (!row) return false;
  auto allowed = std::ranges::find(counts, row->Rarity, &EquipSubSkillCount::Rarity);
  // An option whose id has no skill row doesn't count as filled, so a piece with 3 allowed and 3
  // options, one of them without a row, still has an empty slot.
  auto isFilled = [](auto& option) { return EquipSkillMaster::GetOrDefault(option.OptionID) != nullptr; };
  return allowed != counts.end() && std::ranges::count_if(piece.Options, isFilled) < allowed->SkillCount;
}

constexpr int HighestFusedGrade = 4;  // of the rarity UR

// Relies on the order of the enum, in which the rarities from SR on come after R.
int MaterialsNeededBy(Rarity rarity) { return rarity > Rarity::R ? 2 : 1; }

// Of two pieces at most one is better than the other.
bool IsBetter(const UserEquipModel& piece, const UserEquipModel& than) {
  // Compared from left to right: rarity decides only at equal battle power, and grade only when
  // both are equal. Both pieces must have DataEquip, which callers check first with FitsSameSlot.
  auto rank = [](auto& it) { return std::tuple(it.DataEquip->GetBattlePower(), it.Rarity(), it.Grade()); };
  return rank(piece) > rank(than);
}

// By its row alone, too.
bool IsOfType(const UserEquipEntity& piece, E_EquipType type) {
  auto row = EquipMaster::GetOrDefault(piece.EquipId);
  // Text that names no known type parses to nothing, which equals no type, so such a piece is left
  // out.
  return row && TryParseEnum<E_EquipType>(row->EquipType) == type;
}

bool FitsSameSlot(const UserEquipModel& a, const UserEquipModel& b) {
  if (!a.DataEquip || !b.DataEquip || a.DataEquip->EquipType != b.DataEquip->EquipType) return false;
  if (a.DataEquip->EquipType != E_EquipType::Weapon) return true;
  // Weapons must also share their weapon type.
  auto weapon = a.GetDataWeapon(), other = b.GetDataWeapon();
  return weapon && other && weapon->WeaponType == other->WeaponType;
}

}  // namespace

UserEquipEntity ToEntity(const EquipmentPacket& packet) {
  return {.Uid = packet.EquipmentIdx,
          .EquipId = packet.EquipmentId,
          .RevenantIdx = packet.RevenantIdx,
          .Level = packet.Level,
          .Options = packet.ToEquipOptions(),
          .IsLock = packet.IsLock,
          .RegTime = packet.RegTime};
}

UserEquipModel::UserEquipModel(UserEquipEntity entity)
    : UserEquipEntity(std::move(entity)), DataEquip(DataEquip::Create(EquipId, Level, Options)) {
  // Some runes help only certain heroes.
  auto wearer = RevenantIdx != 0 ? RepositoryMain::Instance().Character.Get(RevenantIdx) : nullptr;
  if (wearer && DataEquip) DataEquip->SetEquipCharacter(wearer->GroupKey);
}

Row<EquipMaster> UserEquipModel::NextGrade() const {
  return DataEquip ? EquipMaster::GetByGroupKey(DataEquip->Master->GroupKey, Grade() + 1) : nullptr;
}

int UserEquipModel::MaterialsNeeded() const { return MaterialsNeededBy(Rarity()); }

bool UserEquipModel::IsMaterial(const UserEquipEntity& other) const {
  if (!DataEquip || other.Uid == Uid || other.IsLock) return false;
  auto& own = *DataEquip->Master;
  // Above R the other must have the same id and therefore the same grade. Up to R any grade takes
  // first-grade pieces of its group and rarity: an R of grade 3 takes up one of grade 1. A UR
  // above grade 4 takes none.
  if (Rarity() > Rarity::R)
    return other.EquipId == EquipId && (Rarity() != Rarity::UR || Grade() <= HighestFusedGrade);
  auto row = EquipMaster::GetOrDefault(other.EquipId);
  return row && row->GroupKey == own.GroupKey && row->Rarity == own.Rarity && row->Grade == 1;
}

void UserEquipModel::Fusion() {
  auto next = NextGrade();
  // Leaves the piece unchanged when there is no next grade.
  if (!next) return LogError("not found equip : {} +1", EquipId);
  EquipId = next->id;
  Options.clear();
  // The data was built from the old id and options, so it has to be created anew.
  DataEquip = DataEquip::Create(EquipId, Level);
}

Shared<DataEquipWeapon> UserEquipModel::GetDataWeapon() const {
  return std::dynamic_pointer_cast<DataEquipWeapon>(DataEquip);
}

void UserEquipModel::Update(const EquipmentPacket& packet) {
  auto entity = ToEntity(packet);
  // The model keeps its own uid and registration time whatever the packet says. The rest is
  // rebuilt through the constructor, so that DataEquip matches the new id, level and options.
  entity.Uid = Uid;
  entity.RegTime = RegTime;
  *this = UserEquipModel(std::move(entity));
}

void UserEquipModel::SetLevel(int level) {
  if (!DataEquip) return;
  Level = std::min(level, MaxLevel());
  // Level and DataEquip each hold the level and must change together.
  DataEquip->SetLevel(Level);
}

void UserEquipModel::OptionLock(uint8_t slot, bool isLock) {
  if (slot < Options.size()) Options[slot].IsLock = isLock;
}

std::optional<UpgradeTable> UserEquipModel::GetUpgradeTable() const {
  if (!DataEquip) return std::nullopt;
  std::vector<Row<EquipLevelMaster>> costs;
  for (auto& row : EquipLevelMaster::Where<&EquipLevelMaster::GroupKey>(DataEquip->Master->LevelGroupKey)) {
    // The cost of a step stands on the row of the level it starts from: going from 4 to 5 reads
    // the rows of level 4. There may be several, and the table takes them all.
    if (row->Level == Level) costs.push_back(row);
  }
  return costs.empty() ? std::nullopt : std::optional(UpgradeTable(costs));
}

bool UserEquipModel::IsLevelUpAvailable() const {
  // Also ends here for a piece without data, as its highest level is 0.
  if (IsMaxLevel()) return false;
  auto costs = GetUpgradeTable();
  auto account = GetHeaderUserModel();
  return costs && account && costs->IsHaveItem(UserItemUseCase(), *account);
}

bool UserEquipModel::IsEmptySubSkillSlot() const { return HasEmptySubSkillSlot(*this, LoadSubSkillCounts()); }

std::shared_ptr<RewardEquipment> UserEquipModel::ToRewardEquipment() const {
  return std::make_shared<RewardEquipment>(
      EquipmentPacket{.EquipmentIdx = Uid,
                      .EquipmentId = EquipId,
                      .Level = static_cast<int16_t>(Level),
                      .RevenantIdx = RevenantIdx,
                      .OptionString = Options.empty() ? "" : ToJson(Options),
                      .IsLock = IsLock});
}

UserEquipUseCase::ModelPtr UserEquipUseCase::GetModel(int64_t uid) const {
  auto model = UseCase::GetModel(uid);
  if (!model && uid != 0) LogError("Equip UID not found  : {}", uid);
  return model;
}

std::vector<UserEquipUseCase::ModelPtr> UserEquipUseCase::GetAll(E_EquipType equipType) const {
  std::vector<ModelPtr> models;
  // The type is read from the row, so that only matching entities become models; those that turn
  // out to have no data are dropped afterwards.
  for (auto& entity : _repository->GetAll())
    if (IsOfType(*entity, equipType)) models.push_back(ModelOf(entity));
  std::erase_if(models, [](auto& model) { return !model->DataEquip; });
  return models;
}

UserEquipUseCase::ModelPtr UserEquipUseCase::Update(const EquipmentPacket& packet) {
  auto entity = ToEntity(packet);
  auto stored = _repository->Get(entity.Uid);
  // A packet without a registration time must not wipe the known one, so it is copied over before
  // Set replaces the entity.
  if (stored && entity.RegTime == 0) entity.RegTime = stored->RegTime;
  Set(entity);
  return GetModel(entity.Uid);
}

UserEquipUseCase::ModelPtr UserEquipUseCase::GetDefaultModel(int equipId, int level,
                                                             const std::vector<int>& optionIds) const {
  UserEquipEntity entity{
      .Uid = Random::Range(0, std::numeric_limits<int>::max()), .EquipId = equipId, .Level = level};
  for (int id : optionIds) entity.Options.push_back({.OptionID = id});
  return std::make_shared<UserEquipModel>(std::move(entity));
}

UserEquipUseCase::ModelPtr UserEquipUseCase::GetBetterThanPerformance(const UserEquipModel& worn) const {
  if (!worn.DataEquip) return nullptr;
  for (auto& entity : _repository->GetAll()) {
    if (entity->RevenantIdx != 0 || !IsOfType(*entity, worn.DataEquip->EquipType)) continue;
    auto model = ModelOf(entity);
    // The order matters: FitsSameSlot rules out a model without data, which IsBetter would
    // dereference. The search stops at the first better piece, not the best one.
    if (FitsSameSlot(*model, worn) && IsBetter(*model, worn)) return model;
  }
  return nullptr;
}

std::vector<int64_t> UserEquipUseCase::GetTargetFusionableList() const {
  std::vector<std::pair<int, std::vector<const UserEquipEntity*>>> groups;  // in order of appearance
  std::unordered_map<int, size_t> groupOf;
  for (auto& entity : _repository->GetAll()) {
    // The size of `groups` is the index that a new group will get; for a known id it is ignored
    // and the stored index comes back.
    auto [group, isNew] = groupOf.try_emplace(entity->EquipId, groups.size());
    if (isNew) groups.emplace_back(entity->EquipId, std::vector<const UserEquipEntity*>());
    groups[group->second].second.push_back(entity.get());
  }
  std::vector<int64_t> uids;
  for (auto& [equipId, pieces] : groups) {
    auto row = EquipMaster::Get(equipId);
    if (!row || row->Grade != 1 || !EquipMaster::GetByGroupKey(row->GroupKey, row->Grade + 1)) continue;
    auto free =
        std::ranges::count_if(pieces, [](auto* piece) { return piece->RevenantIdx == 0 && !piece->IsLock; });
    // One free piece is the target and the others are its materials, so there must be more than
    // the number needed: two free pieces for R, three for SR.
    if (free <= MaterialsNeededBy(TryParseEnum<Rarity>(row->Rarity).value_or(Rarity()))) continue;
    for (auto* piece : pieces) uids.push_back(piece->Uid);
  }
  return uids;
}

std::vector<int64_t> UserEquipUseCase::GetTargetFusionableList(const UserEquipModel& piece) const {
  std::vector<int64_t> uids;
  // IsMaterial rules out the piece itself and locked ones but doesn't look at the wearer, so that
  // is checked here.
  for (auto& entity : _repository->GetAll())
    if (entity->RevenantIdx == 0 && piece.IsMaterial(*entity)) uids.push_back(entity->Uid);
  return uids;
}

bool UserEquipUseCase::CanFusion(const UserEquipModel& piece) const {
  // The target may be worn but not locked, while its materials may be neither.
  return !piece.IsLock && piece.IsFusionable() &&
         std::ssize(GetTargetFusionableList(piece)) >= piece.MaterialsNeeded();
}

bool UserEquipUseCase::IsEmptySubSkillSlotInEquipped() const {
  // Loaded once for the whole search instead of for each piece.
  auto counts = LoadSubSkillCounts();
  return std::ranges::any_of(_repository->GetAll(), [&](auto& entity) {
    return entity->RevenantIdx != 0 && HasEmptySubSkillSlot(*entity, counts);
  });
}

}  // namespace Korvane
