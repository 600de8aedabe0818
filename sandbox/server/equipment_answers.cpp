/*
 * Answers the game's calls about equipment: wearing, levelling, fusing, rolling options, locking,
 * selling and buying inventory slots. A typical handler finds its piece in the player's account,
 * refuses with Demand what breaks a rule, pays or gives back what the master tables say, changes
 * the piece in place and copies the outcome into the response. References to pieces point into the
 * account's own list, so they must not be used after Remove. AddEquipmentAnswers registers the
 * handlers.
 */
#include "answers.h"
#include "api/equip/equip_endpoints.h"
#include "data/config/global_config.h"
#include "data/enums/common_enums.h"
#include "master/config_masters.h"
#include "master/enums.h"
#include "master/equip_masters.h"

namespace Sandbox {
namespace {

constexpr ErrorCode NoSuchPiece = ErrorCode::ERROR_NOT_FOUND_EQUIPMENT_PROTOTYPE;

// NoSuchPiece is raised here when the piece's EquipmentId has no master row.
const EquipMaster& MasterOf(const EquipmentPacket& piece) {
  return Existing(EquipMaster::Get(piece.EquipmentId), NoSuchPiece);
}

// The row of a level holds the price of leaving it, so from is included and to is not: 3 to 5
// takes rows 3 and 4. Equal levels cost nothing. Payment and refund both use this, which keeps
// them in step.
std::vector<Cost> LevelCosts(const EquipmentPacket& piece, int from, int to) {
  std::vector<Cost> costs;
  for (auto& row : EquipLevelMaster::Where<&EquipLevelMaster::GroupKey>(MasterOf(piece).LevelGroupKey))
    if (row->Level >= from && row->Level < to) costs.push_back(CostOf(*row));
  return costs;
}

// A RevenantIdx of 0 marks a piece as unworn, which Evolve and Sell rely on.
void TakeOff(EquipmentPacket& piece) {
  piece.RevenantIdx = 0;
  piece.EquipSlot = EquipSlotType::None;
}

// Erasing shifts the pieces behind it, so fetch any piece again by its id afterwards.
void Remove(Player& player, int64_t id) {
  std::erase_if(player.account.Equipment, [&](auto& piece) { return piece.EquipmentIdx == id; });
}

void GetEquipment(Player& player, const Api::Equip::GetEquipmentInventory::Request&,
                  Api::Equip::GetEquipmentInventory::Response& response) {
  response.Data = player.account.Equipment;
}

void PutOn(Player& player, const Api::Equip::Change::Request& request,
           Api::Equip::Change::Response& response) {
  player.Hero(request.RevenantIdx);
  for (auto& wish : request.EquipInfo) {
    auto& piece = player.Piece(wish.TargetItemIdx);
    Demand(wish.EquipSlot != EquipSlotType::None, ErrorCode::SYSTEM_INVALID_ARGUMENT);
    // Whatever else this hero wears in the slot comes off and is reported. The piece itself is
    // skipped, so putting it on again where it already sits does not list it as removed. A piece
    // worn by another hero just changes hands.
    for (auto& other : player.account.Equipment) {
      if (other.RevenantIdx != request.RevenantIdx || other.EquipSlot != wish.EquipSlot || &other == &piece)
        continue;
      TakeOff(other);
      response.UnEquipItemIdxes.push_back(other.EquipmentIdx);
    }
    piece.RevenantIdx = request.RevenantIdx;
    piece.EquipSlot = wish.EquipSlot;
  }
  // The note carries how many pieces the hero now wears, not how many were asked for.
  auto worn =
      std::ranges::count(player.account.Equipment, request.RevenantIdx, &EquipmentPacket::RevenantIdx);
  player.Note("EquipHero", static_cast<int>(worn));
}

void TakeOffAll(Player& player, const Api::Equip::Unequip::Request& request, Api::Equip::Unequip::Response&) {
  for (auto id : request.TargetIdxes) TakeOff(player.Piece(id));
}

void LevelUp(Player& player, const Api::Equip::LevelUp::Request& request,
             Api::Equip::LevelUp::Response& response) {
  auto& piece = player.Piece(request.TargetIdx);
  DemandCount(request.Count);
  // The sum stays an int until it has passed the maximum, and is narrowed only after that.
  // Reaching MaxLevel exactly is allowed.
  int level = piece.Level + request.Count;
  Demand(level <= MasterOf(piece).MaxLevel, ErrorCode::ERROR_ALREADY_MAX_LEVEL_EQUIPMENT);
  // Going from level 1 by a count of 3 pays for rows 1, 2 and 3. The old level is needed here, so
  // it is overwritten only afterwards.
  response.UsedItems = player.Pay(LevelCosts(piece, piece.Level, level));
  piece.Level = static_cast<int16_t>(level);
  player.Note("EquipLevelUp", request.Count);
  response.Equipment = piece;
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
}

void Reset(Player& player, const Api::Equip::Reset::Request& request, Api::Equip::Reset::Response& response) {
  auto& piece = player.Piece(request.TargetIdx);
  Demand(piece.Level > 1, ErrorCode::ERROR_EQUIIPMENT_LEVEL_IS_0);
  // The price depends on the level being given up. A level without a row is reset free of charge.
  if (auto price = EquipLevelResetCostMaster::First<&EquipLevelResetCostMaster::Level>(piece.Level))
    player.Pay(ParseEnum<GoodsType>(price->GoodsType), price->Cost);
  // This must run before the level is set to 1, or the range would be empty and nothing would come
  // back.
  response.RefoundResources =
      player.GiveBack(CauseType::InitEquipmentLevel, LevelCosts(piece, 1, piece.Level));
  piece.Level = 1;
  response.Equipment = piece;
  response.MoonStone = player.account.Goods.MoonStone;
}

// A piece of low rarity takes up a first one of its kind, a better one two of exactly its own.
bool IsMaterial(const EquipMaster& base, const EquipMaster& material) {
  // Grades are separate master rows, so an equal id also means an equal grade. The comparison
  // relies on the order of the Rarity values.
  if (ParseEnum<Rarity>(base.Rarity) >= Rarity::SR) return material.id == base.id;
  return material.GroupKey == base.GroupKey && material.Rarity == base.Rarity && material.Grade == 1;
}

// The text of a piece's options: those that it has, and new ones for the slots that are still empty.
std::string FillSlots(EquipmentPacket piece) {
  // The piece is a copy, so the caller's stays as it is. Every held option is locked for the roll
  // to keep it, and the player's own locks are put back afterwards. With two held and three
  // rolled, the first two get their old flags and the third keeps what the roll gave it.
  auto held = piece.ToEquipOptions(), locked = held;
  for (auto& option : locked) option.IsLock = true;
  piece.OptionString = ToJson(locked);
  piece.OptionString = RollOptions(piece);
  auto options = piece.ToEquipOptions();
  for (size_t i = 0; i < std::min(held.size(), options.size()); ++i) options[i].IsLock = held[i].IsLock;
  return ToJson(options);
}

// What was spent on the levels of the consumed pieces comes back.
void Evolve(Player& player, const Api::Equip::EquipmentEvolution::Request& request,
            Api::Equip::EquipmentEvolution::Response& response) {
  for (auto& wish : request.Data) {
    auto baseId = static_cast<int64_t>(wish.BaseEquipmentIdx);
    // This stays the master of the old grade, against which the materials are judged even after
    // the base has changed its id.
    auto& master = MasterOf(player.Piece(baseId));
    auto next = EquipMaster::GetByGroupKey(master.GroupKey, master.Grade + 1);
    Demand(next != nullptr, ErrorCode::ERROR_ALREADY_MAX_GRADE);
    // The number has to agree with the rarity rule in IsMaterial.
    size_t needed = ParseEnum<Rarity>(master.Rarity) >= Rarity::SR ? 2 : 1;
    Demand(wish.MaterialIdxes.size() == needed, ErrorCode::ERROR_INVALID_COUNT);
    std::vector<Cost> refund;
    for (auto materialId : wish.MaterialIdxes) {
      auto id = static_cast<int64_t>(materialId);
      auto& material = player.Piece(id);
      Demand(id != baseId && IsMaterial(master, MasterOf(material)), ErrorCode::SYSTEM_INVALID_ARGUMENT);
      Demand(!material.IsLock, ErrorCode::ERROR_IS_LOCKED_EQUIPMENT);
      Demand(material.RevenantIdx == 0, ErrorCode::ERROR_EXIST_EQUIPEDEQUIPMENT);
      // The costs are read before Remove, which ends the life of the material reference. A
      // material at level 3 gives back rows 1 and 2, one at level 1 nothing.
      std::ranges::move(LevelCosts(material, 1, material.Level), std::back_inserter(refund));
      Remove(player, id);
    }
    // Looked up only now, because removing the materials may have moved the base within the list.
    auto& base = player.Piece(baseId);
    base.EquipmentId = next->id;
    // The new id is already set, so the roll sees the piece at its new grade.
    base.OptionString = FillSlots(base);
    player.Note("Fusion", 1, next->id);
    response.EvoTargets.push_back(base);
    std::ranges::move(player.GiveBack(CauseType::EquipmentFusion, refund),
                      std::back_inserter(response.RefoundData));
  }
}

// An empty slot gains its first option. Where several are empty, the first of them does.
std::string RollSlot(EquipmentPacket piece, size_t slot) {
  auto options = piece.ToEquipOptions();
  // A slot past the end becomes the next free one: with one option held, slot 3 turns into index
  // 1.
  if (slot >= options.size()) {
    slot = options.size();
    options.emplace_back();
  }
  Demand(!options[slot].IsLock, ErrorCode::ERROR_NOT_CHANGE_LOCK_OPTION_SLOT);
  auto held = options;
  // Everything but the wanted slot is locked for the roll. Only its OptionID is taken over below,
  // so the player's real locks in options survive.
  for (size_t i = 0; i < held.size(); ++i) held[i].IsLock = i != slot;
  piece.OptionString = ToJson(held);
  piece.OptionString = RollOptions(piece);
  auto rolled = piece.ToEquipOptions();
  // The roll may return fewer options than asked for, and then there is no such slot to fill.
  Demand(slot < rolled.size(), ErrorCode::ERROR_DO_NOT_HAS_SUB_SKILLS);
  options[slot].OptionID = rolled[slot].OptionID;
  return ToJson(options);
}

// The first slot stands for all that are not locked; the more are, the more it costs. Another is rolled
// alone.
void ChangeOptions(Player& player, const Api::Equip::ChangeOption::Request& request,
                   Api::Equip::ChangeOption::Response& response) {
  auto& piece = player.Piece(request.TargetIdx);
  bool isForAll = request.OptionSlot == 0;
  auto options = piece.ToEquipOptions();
  // A single roll counts as zero locked options and so pays that price, whatever locks the piece
  // has.
  auto locked = isForAll ? std::ranges::count(options, true, &EquipmentOption::IsLock) : 0;
  // The roll is made on a copy, and the piece receives it only after the payment.
  auto rolled = piece;
  rolled.OptionString = isForAll ? RollOptions(piece) : RollSlot(piece, request.OptionSlot);
  // The count is compared with the rolled options, not the held ones: two locked out of two still
  // pass if the roll adds a third.
  Demand(locked == 0 || locked < std::ssize(rolled.ToEquipOptions()),
         ErrorCode::ERROR_NOT_CHANGE_LOCK_OPTION_SLOT);
  auto prices = GlobalConfigMaster::GetDataAtJson<std::vector<ChangeEquipmentOption>>();
  for (auto& price : prices.value_or(std::vector<ChangeEquipmentOption>())) {
    // Each row for this number of locks is charged, and without one the roll is free. Param1 is an
    // item type or a goods type depending on RewardType, and Param2 is the amount.
    if (price.LockedOption != locked) continue;
    if (price.RewardType == RewardType::Item) {
      auto& item = Existing(ItemMaster::OfType(EnumName(static_cast<E_ItemType>(price.Param1))));
      response.UseItem = std::make_shared<ItemPacket>(player.PayItem(item.id, price.Param2));
    } else {
      player.Pay(static_cast<GoodsType>(price.Param1), price.Param2);
    }
  }
  piece.OptionString = rolled.OptionString;
  response.Equipment = piece;
  response.MoonStone = player.account.Goods.MoonStone;
}

void LockOption(Player& player, const Api::Equip::OptionLock::Request& request,
                Api::Equip::OptionLock::Response&) {
  auto& piece = player.Piece(request.TargetIdx);
  auto options = piece.ToEquipOptions();
  // Here slot 0 means the first option itself, unlike in ChangeOptions, where it stands for all of
  // them.
  Demand(request.OptionSlot < options.size(), ErrorCode::SYSTEM_INVALID_ARGUMENT);
  options[request.OptionSlot].IsLock = !options[request.OptionSlot].IsLock;
  piece.OptionString = ToJson(options);
}

// A toggle like LockOption, but for the whole piece: this flag keeps it from being sold or used as
// material, and does not affect its options.
void Lock(Player& player, const Api::Equip::Lock::Request& request, Api::Equip::Lock::Response&) {
  auto& piece = player.Piece(request.TargetIdx);
  piece.IsLock = !piece.IsLock;
}

void Sell(Player& player, const Api::Equip::SellEquipment::Request& request,
          Api::Equip::SellEquipment::Response& response) {
  for (auto id : request.TargetItemIdxes) {
    auto& piece = player.Piece(id);
    Demand(!piece.IsLock, ErrorCode::ERROR_EXIST_LOCKED_EQUIPMENT);
    Demand(piece.RevenantIdx == 0, ErrorCode::ERROR_EXIST_EQUIPEDEQUIPMENT);
    // The price is read before the piece is removed. It comes from the master row alone, so levels
    // add nothing to it.
    Raise(player.account.Goods.Coin, MasterOf(piece).SellingPrice);
    Remove(player, id);
  }
  response.Coin = player.account.Goods.Coin;
}

void BuySlots(Player& player, const Api::Equip::IncEquipmentInventorySlot::Request& request,
              Api::Equip::IncEquipmentInventorySlot::Response& response) {
  DemandCount(request.IncCount);
  // A reference, so the increase below goes straight into the account.
  auto& slots = player.account.Info.EquipInventorySlotCount;
  auto inventories = GlobalConfigMaster::GetDataAtJson<std::vector<InventoryConfig>>();
  for (auto& inventory : inventories.value_or(std::vector<InventoryConfig>())) {
    if (inventory.InventoryType != EnumName(InventoryType::Equipment)) continue;
    // The limit applies to the new total and is checked before anything is paid.
    Demand(slots + request.IncCount <= inventory.MaxSlotCount, ErrorCode::ERROR_ALREADY_MAX_SLOT_COUNT);
    response.UseGoodsType = ParseEnum<GoodsType>(inventory.GoodsType);
    // The cost is widened first so that the product is computed in 64 bits.
    player.Pay(response.UseGoodsType, int64_t{inventory.IncreaseCost} * request.IncCount);
    response.UseGoodsValue = player.Balance(response.UseGoodsType);
    slots += request.IncCount;
  }
  // Without a matching inventory row nothing is bought, and this is the unchanged count.
  response.InventorySlotCount = static_cast<int16_t>(slots);
}

}  // namespace

// The handlers are local to this file, so a new one has to be added here to be reached.
void AddEquipmentAnswers(Answers& answers) {
  answers.Add(&GetEquipment);
  answers.Add(&PutOn);
  answers.Add(&TakeOffAll);
  answers.Add(&LevelUp);
  answers.Add(&Reset);
  answers.Add(&Evolve);
  answers.Add(&ChangeOptions);
  answers.Add(&LockOption);
  answers.Add(&Lock);
  answers.Add(&Sell);
  answers.Add(&BuySlots);
}

}  // namespace Sandbox
