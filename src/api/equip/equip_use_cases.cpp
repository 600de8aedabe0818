/*
 * Sends the equipment calls and carries their replies into the held pieces, heroes, items and
 * account. Each method returns early on a missing reply, before it touches a model. Who wears a
 * piece is held twice, in the hero's slot and in the piece itself, so putting on and taking off
 * must write both. Pieces that a reply carries pass IsKnownPiece before they are stored.
 */
#include "api/equip/equip_use_cases.h"

#include "api/common/reply_steps.h"
#include "data/enums/conversions.h"
#include "data/rewards/reward_extension.h"

namespace Api::Equip {
namespace {

// A reply that lacks the piece, or names one that the tables lack, must not replace what is held.
bool IsKnownPiece(const EquipmentPacket& packet) {
  if (EquipMaster::GetOrDefault(packet.EquipmentId)) return true;
  LogError("piece {} has no row {}", packet.EquipmentIdx, packet.EquipmentId);
  return false;
}

// Updates the caller's model as well as the store, so both take the reply's data. With an unknown
// row neither changes.
void StorePiece(UserEquipModel& piece, const EquipmentPacket& packet) {
  if (!IsKnownPiece(packet)) return;
  piece.Update(packet);
  UserEquipUseCase().Update(packet);
}

void StoreWearer(UserEquipModel& piece, int64_t heroUid) {
  UserEquipUseCase().Update(piece, [heroUid](auto& it) { it.SetRevenantIdx(heroUid); });
}

// Without a hero, off the stored one who wears the piece.
void StoreTakenOff(UserEquipModel& piece, Shared<UserCharacterModel> hero) {
  UserCharacterUseCase heroes;
  if (!hero) hero = heroes.GetEquippedCharacter(piece.Uid);
  if (hero) heroes.Update(*hero, [&](auto& it) { it.UnEquip(piece.Uid); });
  StoreWearer(piece, 0);
}

}  // namespace

Task<std::optional<CombineResult<UserEquipModel>>> EquipmentEvolution::UseCase::ConnectAsync(
    std::vector<CombineData<UserEquipModel>> combineDatas) {
  Request request;
  for (auto& combine : combineDatas) {
    request.Data.push_back({.BaseEquipmentIdx = static_cast<uint64_t>(combine.Base->Uid),
                            .MaterialIdxes = combine.MaterialUids()});
  }
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;
  CombineResult<UserEquipModel> result;
  // Matched by id: with bases 11 and 12 and a reply for 11 and 99, only 11 is stored and returned.
  for (auto& packet : response->EvoTargets) {
    auto piece = FindBase(combineDatas, packet.EquipmentIdx);
    if (!piece) continue;
    StorePiece(*piece, packet);
    result.Evolved.push_back(std::move(piece));
  }
  result.Refund = RewardExtension::SummedUp(Common::UseCase::ProcessIncomingItems(response->RefoundData));
  co_return result;
}

Task<PiecePtr> ChangeOption::UseCase::ConnectAsync(AccountPtr account, int64_t equipUid, uint8_t optionSlot) {
  auto response = co_await Request{.TargetIdx = equipUid, .OptionSlot = optionSlot}.ConnectAsync();
  if (!response) co_return nullptr;
  if (response->UseItem)
    StoreItem(response->UseItem);
  else
    account->UpdateFreeGem(response->MoonStone);
  UserDataUseCase().Update(*account);
  UserEquipUseCase pieces;
  // A reply with an unknown row isn't stored; the caller gets the piece as it was held.
  co_return IsKnownPiece(response->Equipment) ? pieces.Update(response->Equipment)
                                              : pieces.GetModel(equipUid);
}

// Needs a hero and pieces that aren't null. Pieces are taken off this hero alone, which is why
// another wearer has to be cleared beforehand.
Task<> Change::UseCase::ConnectAsync(Shared<UserCharacterModel> hero,
                                     std::vector<std::pair<EquipSlotType, PiecePtr>> equipList) {
  Request request;
  request.RevenantIdx = hero->Uid;
  for (auto& [slot, piece] : equipList)
    request.EquipInfo.push_back({.TargetItemIdx = piece->Uid, .EquipSlot = slot});
  auto response = co_await request.ConnectAsync();
  if (!response) co_return;

  UserEquipUseCase pieces;
  // Suppose the hero wears 5 and puts on 7 in that slot. Either the reply names 5 here, or the
  // next loop finds it still in the slot and takes it off.
  for (auto uid : response->UnEquipItemIdxes)
    if (auto piece = pieces.GetModel(uid)) StoreTakenOff(*piece, hero);
  // A call that is repeated after a lost reply doesn't name them again.
  for (auto& [slot, piece] : equipList)
    if (auto old = hero->GetEquip(ToEquipSlot(slot)); old && old->Uid != piece->Uid)
      StoreTakenOff(*old, hero);
  // Must follow the removals, which set the wearer to 0: a piece that was taken off above and is
  // also in equipList would otherwise end without one.
  for (auto& [slot, piece] : equipList) StoreWearer(*piece, hero->Uid);
  UserCharacterUseCase().Update(*hero, [&](auto& it) {
    for (auto& [slot, piece] : equipList) it.SetEquip(ToEquipSlot(slot), piece);
  });
}

Task<> Unequip::UseCase::ConnectAsync(PiecePtr piece, Shared<UserCharacterModel> hero) {
  if (!co_await Request{.TargetIdxes = {piece->Uid}}.ConnectAsync()) co_return;
  StoreTakenOff(*piece, hero);
}

Task<bool> Unequip::UseCase::ConnectAsync(std::vector<PiecePtr> pieces) {
  Request request;
  for (auto& piece : pieces) request.TargetIdxes.push_back(piece->Uid);
  if (!co_await request.ConnectAsync()) co_return false;
  // Null makes StoreTakenOff look up each wearer, so the pieces may belong to several heroes.
  for (auto& piece : pieces) StoreTakenOff(*piece, nullptr);
  co_return true;
}

Task<std::optional<RewardList>> Reset::UseCase::ConnectAsync(AccountPtr account, PiecePtr piece) {
  auto response = co_await Request{.TargetIdx = piece->Uid}.ConnectAsync();
  if (!response) co_return std::nullopt;
  account->UpdateFreeGem(response->MoonStone);
  UserDataUseCase().Update(*account);
  StorePiece(*piece, response->Equipment);
  co_return Common::UseCase::ProcessIncomingItems(response->RefoundResources);
}

Task<PiecePtr> OptionLock::UseCase::ConnectAsync(PiecePtr piece, uint8_t optionSlot) {
  if (!co_await Request{.TargetIdx = piece->Uid, .OptionSlot = optionSlot}.ConnectAsync()) co_return nullptr;
  auto held = UserEquipUseCase().GetModel(piece->Uid);
  // The reply tells no state, so the new one is the opposite of the held one. It is fixed before
  // Update, so that the lambda sets a value and doesn't flip one. A slot past the end, such as 3
  // where there are 3 options, stores nothing, yet the piece is returned.
  if (held && optionSlot < held->Options.size()) {
    bool isLock = !held->Options[optionSlot].IsLock;
    UserEquipUseCase().Update(*piece, [=](auto& it) { it.OptionLock(optionSlot, isLock); });
  }
  co_return piece;
}

Task<> Lock::UseCase::ConnectAsync(PiecePtr piece) {
  if (!co_await Request{.TargetIdx = piece->Uid}.ConnectAsync()) co_return;
  auto held = UserEquipUseCase().GetModel(piece->Uid);
  // The stored piece decides; the one given counts only where the store has none.
  UserEquipUseCase().Update(*piece, [isLock = !(held ? held : piece)->IsLock](auto& it) { it.Lock(isLock); });
}

Task<> LevelUp::UseCase::ConnectAsync(AccountPtr account, PiecePtr piece, int16_t count) {
  auto response = co_await Request{.TargetIdx = piece->Uid, .Count = count}.ConnectAsync();
  if (!response) co_return;
  StoreAccount(*account, response->GoodsBag);
  StorePiece(*piece, response->Equipment);
  StoreItems(response->UsedItems);
}

}  // namespace Api::Equip
