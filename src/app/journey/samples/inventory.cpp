/*
 * Opens the bag, the equipment popups and the item popups on what the player's account holds. The
 * pieces come from ListEquipment, either all of them or only the armours, and are picked by their
 * place in that list. Item stacks and the exclusive weapon are made in memory instead, so the
 * account needn't own them. Two popups are created by prefab name and shown by hand, while the
 * others go through ShowSample or their own use case.
 */
#include "app/journey/samples/samples.h"
#include "popups/inventory/equip_detail_popup_use_case.h"
#include "popups/inventory/equip_list_popup_views.h"
#include "popups/inventory/exclusive_weapon_get_popup.h"
#include "popups/inventory/popup_equip_compare.h"
#include "popups/inventory/popup_equip_conversion.h"
#include "popups/inventory/popup_equip_reset.h"
#include "popups/inventory/popup_expand_bag.h"
#include "popups/inventory/popup_filter.h"
#include "popups/inventory/popup_fusion_result.h"
#include "popups/inventory/popup_inventory.h"
#include "popups/inventory/popup_use_item.h"
#include "ui/kit/messages.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {
namespace {

using DetailInput = PopupEquipDetail::ResultInput;

// Both options are left empty, so nothing is filtered out and the order is ListEquipment's
// default, on which BestPiece relies.
HeldEquips BestPieces() { return ListEquipment(UserEquipUseCase().GetAll(), {}, {}); }
// Throws if the account has no equipment, which ends the sample with an error instead of an empty
// popup.
HeldEquip BestPiece() { return BestPieces().at(0); }
// The samples take the first, the second and the last of these for different states of the detail
// popup, so an account needs at least two armours for all of them to differ.
HeldEquips Armours() { return ListEquipment(UserEquipUseCase().GetAll(), {.Type = E_EquipType::Armor}, {}); }

// Throws instead of returning null, so the callers can use the hero without a check.
Shared<UserCharacterModel> WearerOf(const HeldEquip& piece) {
  auto hero = UserCharacterUseCase().GetEquippedCharacter(piece->Uid);
  if (!hero) throw MissingObject("A hero who wears the piece");
  return hero;
}

// Five of an item, which the account needn't hold.
HeldItem SampleStack(int itemId) {
  return std::make_shared<UserItemModel>(UserItemEntity{.Count = 5, .ItemId = itemId});
}

// For the hero in the best armour.
Task<> ShowDetailForHero(HeldEquip piece, DetailInput action) {
  EquipDetailPopupUseCase details(SampleUser());
  // The hero is the wearer of the first armour, whichever piece is shown. So the first armour
  // opens as his own, to be taken off, and another one as a piece he could put on. Somebody must
  // wear the first, or WearerOf throws.
  co_await details.ShowPopupAsync(WearerOf(Armours().at(0)), piece, action);
}

Task<> ShowComparison() {
  auto pieces = BestPieces();
  auto answer = co_await OpenPopupAsync<PopupEquipCompare>(Armours().at(0), Armours().back(), pieces);
  // Nothing is put on here: the choice to equip is only answered with a toast that names the
  // piece.
  if (answer.Chosen == PopupEquipCompare::Choice::Equip) Ui::Toast(answer.Equip->DataEquip->Master->NameKey);
}

Task<> ShowHeroFilter() {
  HeroFilter filter;
  filter[FilterType::Inven] = {true, true};
  // One flag for each choice: of the five grades the third and the fourth are ticked.
  filter[FilterType::Grade] = {false, false, true, true, false};
  // resize adds flags that are false, so the weapon and attribute groups have their five and three
  // choices with none ticked.
  filter[FilterType::Weapon].resize(5);
  filter[FilterType::Attribute].resize(3);
  return ShowSample<PopupFilter>(filter);
}

Task<> ShowPickList() {
  auto popup = co_await popup_opening::CreateAsync("EquipListPopup", true, nullptr);
  // Must be a named local: it then lasts until the coroutine ends, also when a later line throws.
  // A temporary would be gone at the end of this line.
  auto removal = popup_opening::RemoveAtEnd(popup);
  auto* list = popup->Host().GetInChildren<EquipListPopupListView>(true);
  list->Initialize(Armours(), UserCharacterUseCase().GetEquippedList());
  // A press on any piece closes the popup, whichever it was, and this ends the wait below. The
  // subscription is tied to the popup, so it doesn't outlive it.
  list->OnClick().Subscribe([popup] { popup->Close(); }).AddTo(*popup);
  popup->Host().GetInChildren<EquipDetailPopupMaterialView>(true)->Initialize(
      EquipLevelCost(*BestPiece()->DataEquip, 1, 10));
  co_await popup->ShowAndWaitAsync();
}

Task<> ShowExclusiveWeapon() {
  constexpr int lastLamp = 104053;
  auto popup = co_await popup_opening::CreateAsync("ExclusiveWeaponGetPopup", true, nullptr);
  auto removal = popup_opening::RemoveAtEnd(popup);
  popup->Show(false);
  // The weapon is created from its id, not taken from the bag.
  co_await popup->Get<ExclusiveWeaponGetPopup>()->ShowAsync(DataEquip::Create(lastLamp, 1));
}

template <class Popup>
Task<> ShowExpansion() {
  // Both popups for buying slots take the same three arguments, so one template serves them.
  return ShowSample<Popup>(SampleUser()->EquipInventorySlotCount, EquipmentBagConfig(), SampleUser());
}

[[maybe_unused]] const bool inventorySamples = AddSamples({
    {"PopupInventory", [] { return ShowSample<PopupInventory>(SampleUser(), 0); }},
    {"PopupInventory pick", [] { return ShowSample<PopupInventory>(SampleUser(), 2); }},
    {"PopupEquipDetail", [] { return ShowDetailForHero(Armours().at(0), DetailInput::UnEquip); }},
    {"PopupEquipDetail spare", [] { return ShowDetailForHero(Armours().back(), DetailInput::Equip); }},
    {"PopupEquipDetail taken", [] { return ShowDetailForHero(Armours().at(1), DetailInput::Equip); }},
    {"PopupEquipDetail info", [] { return ShowSample<PopupEquipDetail>(BestPiece()->DataEquip); }},
    {"PopupEquipLevelup", [] { return ShowSample<PopupEquipLevelup>(SampleUser(), BestPiece()); }},
    {"PopupEquipReset", [] { return ShowSample<PopupEquipReset>(SampleUser(), BestPiece()); }},
    {"PopupEquipCompare", &ShowComparison},
    {"PopupEquipConversion",
     [] { return ShowSample<PopupEquipConversion>(SampleUser(), BestPiece(), false); }},
    {"PopupEquipConversion lesson",
     [] { return ShowSample<PopupEquipConversion>(SampleUser(), BestPiece(), true); }},
    {"PopupEquipConversion info",
     [] { return ShowSample<PopupEquipConversion>(Reward(BestPiece()->ToRewardEquipment())); }},
    {"PopupExpandBag", &ShowExpansion<PopupExpandBag>},
    {"PopupCharacterExpandSlot", &ShowExpansion<PopupCharacterExpandSlot>},
    {"PopupSelectFilter",
     [] {
       // The filter is the one in use for the same tab, so the two arguments have to name the same
       // type.
       return ShowSample<PopupSelectFilter>(E_InventoryTabType::Equipable,
                                            OpenFilterOf(E_InventoryTabType::Equipable));
     }},
    {"PopupFilter", &ShowHeroFilter},
    {"PopupUseItem",
     [] { return ShowSample<PopupUseItem>(SampleStack(203), ConsumeItemApplyType::RandomReward); }},
    {"PopupUsePackage", [] { return ShowSample<PopupUsePackage>(SampleStack(205)); }},
    {"PopupFusionEquipSummary",
     [] { return ShowSample<PopupFusionEquipSummary>(HeldEquips{Armours().at(0), Armours().back()}); }},
    {"PopupFusionResult", [] { return ShowSample<PopupFusionResult>(BestPiece(), SampleRewards()); }},
    {"EquipListPopup", &ShowPickList},
    {"ExclusiveWeaponGetPopup", &ShowExclusiveWeapon},
});

}  // namespace
}  // namespace Korvane
