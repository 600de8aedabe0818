/*
 * Fills the rows that show a stat, an ability or an option slot of a piece, and works out the
 * order in which option slots are listed. An ability row stores its piece, its slot and whether a
 * change can be paid when it is filled, and later taps act on these stored values. A row therefore
 * has to be filled again once the player's items have changed.
 */
#include "ui/status/ability_view_items.h"

#include <numeric>

#include "common/localization/localize.h"
#include "common/presenter/taps.h"
#include "core/util/project_util.h"
#include "data/config/global_config.h"
#include "master/config_masters.h"
#include "ui/kit/messages.h"
#include "ui/kit/parts.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(AbilityViewItemStatus);
REGISTER_COMPONENT(AbilityViewItemAbility);

namespace {

// Looks for the cost whose LockedOption equals the count exactly; without such an entry, or with a
// cost that isn't an item, the answer is no. With a Param2 of 30, holding 30 is enough and 29 is
// not.
bool CanPayOptionChange(int lockedOptions) {
  auto costs = GlobalConfigMaster::GetDataAtJson<std::vector<ChangeEquipmentOption>>();
  if (!costs) throw MissingObject("The configuration ChangeEquipmentOption");
  auto cost = std::ranges::find(*costs, lockedOptions, &ChangeEquipmentOption::LockedOption);
  if (cost == costs->end() || cost->RewardType != RewardType::Item) return false;
  auto held = UserItemUseCase().GetModel(static_cast<E_ItemType>(cost->Param1));
  return held && held->Count >= cost->Param2;
}

std::string DescriptionOf(const DataCharacterAbility& ability) {
  auto desc = ability.Desc();
  if (desc.find("{0}") == desc.npos) return Localize::Get(ability.DescKey);
  return ability.DescPoint.empty() ? desc : FormatText(desc, {ability.DescPoint});
}

}  // namespace

void AbilityViewItemStatus::Initialize(const CharacterStatusEntity& entity,
                                       const CharacterStatusEntity* before) {
  if (_icon) _icon->sprite = entity.GetIcon();
  Ui::Text(_staticText, GetName(entity.Type));
  auto value = entity.GetString(true);
  // A value that brings its own operator would otherwise get a second sign; attack speed goes
  // without a plus whatever its text.
  bool isBare = ProjectUtil::HasOperatorSymbol(value) || entity.Type == E_CharacterStatus::AttackSpeed;
  Ui::Text(_abilityText, isBare ? value : "+" + value);
  Ui::Show(_upgradeText, before != nullptr);
  if (before)
    Ui::Text(_upgradeText,
             "<color=aqua>" + entity.ToString(entity.Value - before->Value, false) + "</color>");
}

std::vector<int> OptionSlotsAsShown(const std::vector<EquipmentOption>& options, int slotCount) {
  std::vector<int> slots(std::max(options.size(), static_cast<size_t>(slotCount)));
  std::iota(slots.begin(), slots.end(), 0);
  // Both groups keep their order, and the result holds slot numbers: options {set, empty, set}
  // with a slotCount of 4 give 0, 2, 1, 3. The size is tested first because slots may lie beyond
  // the options.
  std::ranges::stable_partition(slots, [&](int slot) {
    return slot < std::ssize(options) &&
           EquipSkillMaster::GetOrDefault(options[static_cast<size_t>(slot)].OptionID);
  });
  return slots;
}

void AbilityViewItemAbility::OnCreated() {
  OnTap(_changeButton, this, &AbilityViewItemAbility::AskForChange);
  OnTap(Get<Button>(), this, [this] { OnClick.Publish(_dataEquip); });
}

void AbilityViewItemAbility::AskForChange() {
  if (_canPay)
    _subjectChangeClick.Publish({_dataEquip, SlotIndex});
  else
    Ui::Toast("TOASTMSG_CONVERSION_NO_GOODS");
}

void AbilityViewItemAbility::Initialize(int slotIndex, EquipPtr equip, const DataCharacterAbility* ability,
                                        E_SubSkillStatus status, std::string rarity, int lockedOptions) {
  _dataEquip = std::move(equip);
  Rarity = std::move(rarity);
  Status = status;
  SlotIndex = slotIndex;
  _canPay = CanPayOptionChange(lockedOptions);
  Ui::Look(_buttonType, _canPay ? 0 : 1);
  // The server takes the first slot for all that aren't locked.
  Ui::Localized(_changeText, slotIndex == 0 ? "UI_OPTION_CHANGE_ALL" : "UI_OPTION_CHANGE");
  // The enum's number picks the look, so its values must match the template's order.
  Ui::Look(_openSkill, static_cast<int>(status));
  if (ability) Ui::Look(_gauge, ability->Grade);

  if (status == E_SubSkillStatus::NotYet)
    Ui::Text(_notYetText, Localize::Get("WORKROOM_TXT_CONVERSION_DESC_01"));
  else if (status == E_SubSkillStatus::NotOpen)
    Ui::Text(_lockText, Localize::Get("UI_CONVERSION_TXT_NO_EQUIPSKILL", {Rarity}));
  else if (ability)
    Ui::Text(_text, DescriptionOf(*ability));

  if (_frame) _frame->color = !ability || ability->IsActive ? Color::white : Color{0.5f, 0.5f, 0.5f, 1};
  // `equip` was moved from above, so the member is read; when null it has no Master to ask for the
  // type.
  if (!_dataEquip) return;
  bool isWeapon = _dataEquip->Master->EquipType == "Weapon";
  Ui::Text(_nameText,
           Localize::Get(isWeapon ? "UI_EQUIP_SKILL_NAME_SKILL_2" : "UI_EQUIP_SKILL_NAME_SKILL_1"));
}

}  // namespace Korvane
