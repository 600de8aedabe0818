/*
 * Draws the option slots of a piece and reports which option's lock was tapped. The list pairs
 * each option with its place in `Options`, pads the result with empty slots and hands one to each
 * row. Rows publish through the context that the list gives them, so a listener needs to subscribe
 * to the list alone.
 */
#include "popups/inventory/sc_conversion_sub_skill_list_view.h"

#include "data/config/global_config.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(ScConversionSubSkillView);
REGISTER_COMPONENT(ScConversionSubSkillListView);

namespace {

std::vector<EquipSubSkillCount> SlotCountsByRarity() {
  // Without the setting the list is empty: no rarity is found, and the callers fall back to an
  // empty name or to the options the piece has.
  return GlobalConfigMaster::GetDataAtJson<std::vector<EquipSubSkillCount>>().value_or(
      std::vector<EquipSubSkillCount>());
}

std::string RarityWithSlots(int count) {
  auto counts = SlotCountsByRarity();
  auto found = std::ranges::find(counts, count, &EquipSubSkillCount::SkillCount);
  return found == counts.end() ? "" : found->Rarity;
}

std::vector<ScConversionSubSkillView::Slot> FilledSlotsOf(const UserEquipModel& equip) {
  std::vector<ScConversionSubSkillView::Slot> slots;
  auto& abilities = equip.DataEquip->SubSkills;
  auto places = OptionSlotsAsShown(equip.Options, 0);
  // Ability i belongs to places[i]. With places 2 and 0, the first row shows ability 0 but carries
  // index 2 and the lock of Options[2]. Stopping at the shorter list keeps both lookups in range.
  for (size_t i = 0; i < std::min(places.size(), abilities.size()); ++i)
    slots.push_back({E_SubSkillStatus::Open, abilities[i].get(), static_cast<uint8_t>(places[i]),
                     equip.Options[static_cast<size_t>(places[i])].IsLock});
  return slots;
}

}  // namespace

int OptionSlotCount(const DataEquip& equip) {
  auto counts = SlotCountsByRarity();
  auto found = std::ranges::find(counts, equip.Master->Rarity, &EquipSubSkillCount::Rarity);
  return std::max(found == counts.end() ? 0 : found->SkillCount, static_cast<int>(equip.SubSkills.size()));
}

void ScConversionSubSkillView::OnCreated() {
  OnTap(_toggleRoot->Changes(), this, [this] {
    // The toggle has already flipped itself. A reported change here would lead back into this
    // handler, hence the silent one.
    _toggleRoot->SetSilently(!_isLock);  // until the row is filled with the outcome
    _context.SubjectClickSubSkill.Publish(_optionIndex);
  });
}

void ScConversionSubSkillView::Initialize(int slotIndex, const Slot& slot,
                                          const ConversionSubSkillListContext& context) {
  _status = slot.Status;
  _isLock = slot.IsLock;
  _optionIndex = slot.OptionIndex;
  _context = context;
  // Slot 0 is labelled with the rarity that has exactly 1 slot, slot 1 with the one that has 2.
  _ability->Initialize(slotIndex, nullptr, slot.Option, slot.Status, RarityWithSlots(slotIndex + 1));
  Ui::Show(_toggleRoot, slot.Status == E_SubSkillStatus::Open);
  _toggleRoot->SetSilently(!_isLock);
}

void ScConversionSubSkillView::PlayEffect() {
  if (_anim && _status != E_SubSkillStatus::NotOpen && !_isLock) _anim->Play();
}

void ScConversionSubSkillListView::SetSubSkillInfo(const UserEquipModel& equip) {
  auto slots = FilledSlotsOf(equip);
  // With 2 options, 4 slots allowed and 5 rows, this gives 4 slots, the last two NotYet; the next
  // resize adds one NotOpen. That resize also cuts what exceeds the rows.
  slots.resize(static_cast<size_t>(OptionSlotCount(*equip.DataEquip)), {E_SubSkillStatus::NotYet});
  slots.resize(_subskillPanels.size());
  Ui::FillSlots(_subskillPanels, slots,
                [this](ScConversionSubSkillView& row, const ScConversionSubSkillView::Slot& slot, int index) {
                  row.Initialize(index, slot, _context);
                });
}

void ScConversionSubSkillListView::PlayEffect() {
  for (auto& row : _subskillPanels) row->PlayEffect();
}

}  // namespace Korvane
