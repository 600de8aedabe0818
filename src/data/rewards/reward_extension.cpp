/*
 * Builds typed rewards from three sources and prepares them for display. A server packet carries
 * its record as JSON and is parsed by the reward's constructor, while table rows and mail
 * attachments are first brought to a type, target and amount and then share Create. The sources
 * treat failure differently: packets and rows give null, but a mail attachment always gives a
 * reward. Display code then casts a reward back to its kind, and SummedUp merges those that can be
 * counted.
 */
#include "data/rewards/reward_extension.h"

namespace Korvane {
namespace {

// The same text column is read as an ItemType, ExpType or GoodsType, as the caller asks. An
// unknown item gives the enum's zero value.
template <DescribedEnum E>
E ItemTypeOf(int itemId) {
  auto item = ItemMaster::Get(itemId);
  return item ? ParseEnum<E>(item->ItemType) : E{};
}

// `target` is an id, or the number of an exp, goods, ticket or inventory type. Null for an unknown kind.
Reward Create(RewardType type, int target, int amount, int bonus) {
  // For heroes and equipment the amount is a level: 30 means one hero at level 30, not thirty
  // heroes. Only the low 16 bits are kept.
  auto level = static_cast<int16_t>(amount);
  switch (type) {
    case RewardType::Exp:
      return std::make_shared<RewardExp>(
          ExpPacket{.ExpType = static_cast<ExpType>(target), .NowExp = amount, .Value = amount});
    case RewardType::Goods:
      // Only goods take the bonus: an amount of 100 with a bonus of 20 gives 120 in both fields.
      // TotalValue isn't the account's balance, which isn't known here.
      return std::make_shared<RewardGoods>(GoodsRewardPacket{.GoodsType = static_cast<GoodsType>(target),
                                                             .Value = amount + bonus,
                                                             .TotalValue = amount + bonus});
    case RewardType::Revenant:
      return std::make_shared<RewardRevenant>(RevenantPacket{.RevenantId = target, .Level = level});
    case RewardType::Equipment:
      return std::make_shared<RewardEquipment>(EquipmentPacket{.EquipmentId = target, .Level = level});
    case RewardType::Item:
      return std::make_shared<RewardItem>(ItemRewardPacket{
          .ItemId = target, .ItemType = ItemTypeOf<ItemType>(target), .Value = amount, .TotalValue = amount});
    case RewardType::AdmissionTicket:
      return std::make_shared<RewardAdmissionTicket>(AdmissionTicketRewardPacket{
          .TicketType = static_cast<AdmissionTicketType>(target), .Value = amount, .TotalValue = amount});
    case RewardType::Cosmetic:
      // A cosmetic has no count, so the amount is dropped.
      return std::make_shared<RewardCosmtic>(CosmeticRewardPacket{.CosmeticID = target});
    case RewardType::InventorySlot:
      return std::make_shared<RewardInventorySlot>(InventorySlotRewardPacket{
          .InventoryType = static_cast<InventoryType>(target), .Value = amount, .TotalValue = amount});
    // None is listed in place of a default, which lets the compiler warn when a new RewardType has
    // no case. Numbers outside the enum also end at the null below.
    case RewardType::None:
      break;
  }
  return nullptr;
}

}  // namespace

namespace RewardExtension {

// The constructors parse the packet's text and can throw FormatError; catching it here costs only
// this one reward. Empty text doesn't throw but gives a reward whose Data is null, so users must
// test Data as well as the pointer.
Reward ToRewardBase(const RewardPacket& packet) {
  try {
    switch (packet.Type) {
      case RewardType::Exp:
        return std::make_shared<RewardExp>(packet);
      case RewardType::Goods:
        return std::make_shared<RewardGoods>(packet);
      case RewardType::Revenant:
        return std::make_shared<RewardRevenant>(packet);
      case RewardType::Equipment:
        return std::make_shared<RewardEquipment>(packet);
      case RewardType::Item:
        return std::make_shared<RewardItem>(packet);
      case RewardType::AdmissionTicket:
        return std::make_shared<RewardAdmissionTicket>(packet);
      case RewardType::Cosmetic:
        return std::make_shared<RewardCosmtic>(packet);
      case RewardType::InventorySlot:
        return std::make_shared<RewardInventorySlot>(packet);
      case RewardType::None:
        break;
    }
    LogError("Not found reward type. type : {}", EnumName(packet.Type));
  } catch (const FormatError& error) {
    LogError("{} reward: {}", EnumName(packet.Type), error.what());
  }
  return nullptr;
}

// The kinds are unrelated classes, so at most one cast succeeds and the order of the tests doesn't
// matter. A reward of the right kind without Data gives null too.
Shared<DataItem> GetDataItem(const Reward& reward) {
  auto show = [](const auto& typed) {
    return typed && typed->Data ? std::make_shared<DataItem>(*typed->Data) : nullptr;
  };
  if (auto item = show(Get<RewardExp>(reward))) return item;
  if (auto item = show(Get<RewardGoods>(reward))) return item;
  if (auto item = show(Get<RewardItem>(reward))) return item;
  if (auto item = show(Get<RewardAdmissionTicket>(reward))) return item;
  return show(Get<RewardInventorySlot>(reward));
}

Shared<DataEquip> GetDataEquip(const Reward& reward) {
  auto equipment = Get<RewardEquipment>(reward);
  return equipment && equipment->Data ? DataEquip::Create(*equipment->Data) : nullptr;
}

Shared<DataCosmetic> GetDataCosmetic(const Reward& reward) {
  auto cosmetic = Get<RewardCosmtic>(reward);
  return cosmetic && cosmetic->Data ? std::make_shared<DataCosmetic>(*cosmetic->Data) : nullptr;
}

// Adds the reward to one of the sums, or as a new sum, if it is of that kind. `thing` tells what it is of.
template <class Kind, class Thing>
static bool AddToSums(std::vector<Reward>& sums, const Reward& reward, Thing thing) {
  // A null reward also casts to null and is refused here, so SummedUp passes it on as it is.
  auto* added = dynamic_cast<Kind*>(reward.get());
  if (!added || !added->Data) return false;
  for (auto& each : sums)
    if (auto* sum = dynamic_cast<Kind*>(each.get());
        sum && sum->Data && *sum->Data.*thing == *added->Data.*thing) {
      sum->Data->Value += added->Data->Value;
      return true;
    }
  // The sum gets its own copy of the record, since later additions would otherwise change the
  // caller's reward. Cause and CauseType aren't carried over.
  sums.push_back(std::make_shared<Kind>(*added->Data));
  return true;
}

// Sums stand where their kind first came: 50 of one currency, an item, then 30 of that currency
// give 80 and the item. The chain stops at the first kind that accepts the reward. Heroes,
// equipment, cosmetics and inventory slots aren't merged and are shared with the input.
std::vector<Reward> SummedUp(const std::vector<Reward>& rewards) {
  std::vector<Reward> sums;
  for (auto& reward : rewards)
    if (!AddToSums<RewardGoods>(sums, reward, &GoodsRewardPacket::GoodsType) &&
        !AddToSums<RewardItem>(sums, reward, &ItemRewardPacket::ItemId) &&
        !AddToSums<RewardAdmissionTicket>(sums, reward, &AdmissionTicketRewardPacket::TicketType) &&
        !AddToSums<RewardExp>(sums, reward, &ExpPacket::ExpType))
      sums.push_back(reward);
  return sums;
}

}  // namespace RewardExtension

namespace RewardMasterExtension {

Reward ToRewardBase(const Row<RewardMaster>& row) {
  if (!row) return nullptr;
  auto type = ParseEnum<RewardType>(row->RewardType);
  int target = row->AssetId;
  int amount = row->param2;
  // For exp and goods the row names an item, and that item's type tells which exp or currency is
  // meant. Create wants the number of that type, not the item's id.
  if (type == RewardType::Exp) target = static_cast<int>(ItemTypeOf<ExpType>(row->AssetId));
  if (type == RewardType::Goods) target = static_cast<int>(ItemTypeOf<GoodsType>(row->AssetId));
  if (type == RewardType::AdmissionTicket)
    target = static_cast<int>(ParseEnum<AdmissionTicketType>(row->TargetType()));
  if (type == RewardType::Revenant) amount = 1;  // heroes come at level 1
  // Nothing above turns the AssetId of an inventory slot into an InventoryType, so such a row is
  // refused before Create could read the id as one.
  auto reward = type == RewardType::InventorySlot ? nullptr : Create(type, target, amount, row->Bonus());
  if (!reward) LogError("Not found reward type. type : {}, reward id : {}", EnumName(type), row->Id);
  return reward;
}

// Rows that give no reward are left out, so the result can be shorter than the set; an unknown key
// gives an empty list.
std::vector<Reward> ToRewardBases(int groupKey) {
  std::vector<Reward> rewards;
  for (auto& row : RewardMaster::Where<&RewardMaster::GroupKey>(groupKey))
    if (auto reward = ToRewardBase(row)) rewards.push_back(std::move(reward));
  return rewards;
}

}  // namespace RewardMasterExtension

namespace MainRewardExtension {

// Param1 already holds the type's number for exp, goods and tickets, so it isn't looked up as a
// table row's is. Param4 is the bonus, and Param3 isn't read. The fallback is a plain RewardBase,
// so Get returns null for it whatever kind is asked.
Reward ToRewardBase(const MailRewardData& data) {
  if (auto reward = Create(data.RewardType, data.Param1, data.Param2, data.Param4)) return reward;
  LogError("Not found reward type. type : {}, reward param1 : {}", EnumName(data.RewardType), data.Param1);
  auto unknown = std::make_shared<RewardBase>();
  unknown->Type = data.RewardType;
  return unknown;
}

// Once the text is read as a list, each entry gives exactly one reward in the same place: of three
// entries with a broken second, three come back. Text that is no list gives none.
std::vector<Reward> ToRewardBase(const MailPacket& mail) {
  std::vector<Reward> rewards;
  if (mail.AttachedItems.empty()) return rewards;
  auto complain = [&](const FormatError& error) {
    LogError("attachments of mail {}: {}", mail.MailIdx, error.what());
  };
  Value attachments;
  try {
    attachments = ParseJson(mail.AttachedItems);
    // Thrown so that valid JSON of the wrong shape is logged by the same handler as broken JSON.
    if (!attachments.IsList()) throw FormatError("they are no list");
  } catch (const FormatError& error) {
    complain(error);
    return rewards;
  }
  for (auto& attachment : attachments.AsList()) {
    // The try is inside the loop so that one bad entry doesn't lose those after it.
    try {
      rewards.push_back(ToRewardBase(FromValue<MailRewardData>(attachment)));
    } catch (const FormatError& error) {
      complain(error);
      rewards.push_back(std::make_shared<RewardBase>());  // it can still be collected
    }
  }
  return rewards;
}

}  // namespace MainRewardExtension

}  // namespace Korvane
