/*
 * Shows gains as a grid of icons, equipment first and then the rewards that have an icon. The
 * shorter overloads turn their input into the arguments of the longest, which sizes the area,
 * fills it and waits for the close.
 */
#include "popups/items/popup_item_get.h"

#include "ui/kit/popup_kit.h"
#include "userdata/equipment/user_equip_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupItemGet);

namespace {

bool HasIcon(const Reward& reward) {
  // Relies on the order of RewardType: a type added between these two counts as having an icon.
  return reward && reward->Type >= RewardType::Exp && reward->Type <= RewardType::InventorySlot;
}

// Unlike a promised piece, one that was got shows its level.
void ShowGain(RewardIconView& slot, const Reward& reward) {
  if (auto* piece = dynamic_cast<EquipIconView*>(slot.Initialize(reward))) Ui::Show(piece->_level);
}

}  // namespace

void PopupItemGet::FitRows(size_t icons) {
  constexpr int iconsInRow = 5, mostRows = 5;
  // Rounds up: 11 icons take 3 rows. None still take 1, and 26 would need 6 but get 5.
  int rows = std::clamp((static_cast<int>(icons) + iconsInRow - 1) / iconsInRow, 1, mostRows);
  auto& grid = *_gridLayoutGroup;
  _contentsRoot->SetHeight(grid.cellSize.y * static_cast<float>(rows) +
                           grid.spacing.y * static_cast<float>(rows - 1) +
                           static_cast<float>(grid.padding.Vertical()));
}

Task<> PopupItemGet::ShowAsync(std::vector<Reward> rewards, std::vector<Shared<UserEquipModel>> equipModels,
                               bool isStory, std::string titleKey) {
  std::vector<Reward> gains;
  for (auto& piece : equipModels) gains.push_back(piece->ToRewardEquipment());
  std::ranges::copy_if(rewards, std::back_inserter(gains), &HasIcon);
  FitRows(gains.size());
  Ui::FillCopies(_rewardBase, gains, &ShowGain);
  Ui::Show(_storyDesc, isStory);
  if (!titleKey.empty()) {
    // Switched off first, so that it doesn't put its own text over this title.
    if (_localization) _localization->SetEnabled(false);
    SetTitle(Localize::Get(titleKey));
  }
  co_await ShowAndWaitAsync();
}

Task<> PopupItemGet::ShowAsync(std::vector<DataItem> itemDatas) {
  std::vector<Reward> rewards;
  for (auto& item : itemDatas)
    if (item.Master)
      rewards.push_back(
          std::make_shared<RewardItem>(ItemRewardPacket{.ItemId = item.Master->id, .Value = item.Count}));
  return ShowAsync(std::move(rewards), {}, false, "");
}

Task<> PopupItemGet::ShowAsync(std::vector<Shared<UserEquipModel>> equipModels) {
  return ShowAsync({}, std::move(equipModels), false, "");
}

}  // namespace Korvane
