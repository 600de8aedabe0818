#pragma once

#include "api/common/combine.h"
#include "api/equip/equip_endpoints.h"
#include "userdata/heroes/user_character_use_case.h"

// The models given are changed and stored. Results are nothing where the request's ErrorHandler took the
// error.
namespace Api::Equip {

using PiecePtr = Shared<UserEquipModel>;

namespace EquipmentEvolution {
struct UseCase {
  // The caller removes the materials from what is held.
  static Task<std::optional<CombineResult<UserEquipModel>>> ConnectAsync(
      std::vector<CombineData<UserEquipModel>> combineDatas);
};
}  // namespace EquipmentEvolution

namespace ChangeOption {
struct UseCase {
  // Rolls one option anew, or all where none is named. Returns the piece as it is stored now.
  static Task<PiecePtr> ConnectAsync(AccountPtr account, int64_t equipUid, uint8_t optionSlot);
};
}  // namespace ChangeOption

namespace Change {
struct UseCase {
  // Puts pieces on a hero. One that another hero wears must be taken off first.
  static Task<> ConnectAsync(Shared<UserCharacterModel> hero,
                             std::vector<std::pair<EquipSlotType, PiecePtr>> equipList);
};
}  // namespace Change

namespace Unequip {
struct UseCase {
  // Without a hero, the stored one who wears the piece.
  static Task<> ConnectAsync(PiecePtr piece, Shared<UserCharacterModel> hero = nullptr);
  // Each off the stored hero who wears it. False where the request's ErrorHandler took the error.
  static Task<bool> ConnectAsync(std::vector<PiecePtr> pieces);
};
}  // namespace Unequip

namespace Reset {
struct UseCase {
  // Back to the first level; returns what is handed back.
  static Task<std::optional<RewardList>> ConnectAsync(AccountPtr account, PiecePtr piece);
};
}  // namespace Reset

namespace OptionLock {
struct UseCase {
  static Task<PiecePtr> ConnectAsync(PiecePtr piece, uint8_t optionSlot);
};
}  // namespace OptionLock

namespace Lock {
struct UseCase {
  static Task<> ConnectAsync(PiecePtr piece);
};
}  // namespace Lock

namespace LevelUp {
struct UseCase {
  static Task<> ConnectAsync(AccountPtr account, PiecePtr piece, int16_t count);
};
}  // namespace LevelUp

}  // namespace Api::Equip
