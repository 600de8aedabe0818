/*
 * Builds an account in memory from two hero presets. The account is reset first; then each preset
 * becomes one character and one equipment record per piece, tied both ways: the piece holds its
 * wearer's uid and the character's slot list holds the piece's. The team comes last, from the same
 * two uids.
 */
#include "app/workbench/debug_login.h"

#include "data/enums/conversions.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

namespace {

void AddPresetHero(const DebugHero& preset, int64_t uid) {
  auto& account = RepositoryMain::Instance();
  int group = RevenantMaster::Get(preset.HeroId)->GroupKey;
  std::vector<int64_t> slots(static_cast<size_t>(E_EquipSlot::MaxSlot));
  auto worn = [&](E_EquipSlot slot) -> int64_t& { return slots.at(static_cast<size_t>(slot)); };
  for (auto& piece : preset.Equips) {
    // Uids go on from what the account already holds: after three pieces on the first hero, the
    // partner's first is 4. They begin at 1 because a 0 in a slot means that nothing is worn
    // there.
    UserEquipEntity equip{.Uid = std::ssize(account.Equip.GetAll()) + 1,
                          .EquipId = piece.EquipId,
                          .RevenantIdx = uid,
                          .Level = piece.Level};
    for (int option : piece.SubSkills) equip.Options.push_back({.OptionID = option});
    auto slot = ConvertEquipSlotInvalid(ParseEnum<E_EquipType>(EquipMaster::Get(piece.EquipId)->EquipType));
    // The first ring goes to the left; one that finds the left taken goes to the right.
    if (slot == E_EquipSlot::RingLeft && worn(slot) != 0) slot = E_EquipSlot::RingRight;
    worn(slot) = equip.Uid;
    account.Equip.Set(std::move(equip));
  }
  account.Character.Set({.Uid = uid,
                         .RevenantId = preset.HeroId,
                         .GroupKey = group,
                         .Level = preset.Level,
                         .SkinId = FirstSkinOf(group),
                         .IsActive = true,
                         .Equips = std::move(slots)});
}

}  // namespace

Task<> DummyLoginUseCase::LoginWithDebugDataAsync(DebugHero main, DebugHero partner) {
  constexpr int64_t mainUid = 1, partnerUid = 2;
  RepositoryMain::Reset();
  AddPresetHero(main, mainUid);
  AddPresetHero(partner, partnerUid);
  RepositoryMain::Instance().Team.Set(
      {.Id = 1, .TeamType = WorldType::Gloomrift, .Members = {mainUid, partnerUid}});
  co_return;
}

}  // namespace Korvane
