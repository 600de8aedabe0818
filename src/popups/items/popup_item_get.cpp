#include "popups/items/popup_item_get.h"

#include "common/localization/localize.h"
#include "engine/core/log.h"
#include "framework/presentation/input/input_block_controller.h"
#include "userdata/equipment/user_equip_model.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupItemGet);

void PopupItemGet::FitRows(size_t rewards) {
  constexpr int iconsInRow = 5, mostRows = 5;
  int rows = std::min((std::max(static_cast<int>(rewards) - 1, 1)) / iconsInRow + 1, mostRows);
  auto& grid = *_gridLayoutGroup;
  _contentsRoot->SetHeight(grid.cellSize.y * static_cast<float>(rows) +
                           grid.spacing.y * static_cast<float>(rows - 1) +
                           static_cast<float>(grid.padding.Vertical()));
}

Task<> PopupItemGet::ShowAsync(std::vector<Reward> rewards,
                               std::vector<std::shared_ptr<UserEquipModel>> equipModels, bool isStory,
                               std::string titleKey) {
  SetBackKeyLock(true);
  FitRows(rewards.size());
  {
    auto block = InputBlockController::BlockWithUsing();
    if (_storyDesc) _storyDesc->SetActive(isStory);
    if (!titleKey.empty()) {
      if (_localization) _localization->SetEnabled(false);
      SetTitle(Localize::Get(titleKey));
    }
    _rewards->Clear();
    for (auto& equip : equipModels) _rewards->InitializeAsync(equip->ToRewardEquipment(), true).Forget();
    for (auto& reward : rewards)
      if (reward) _rewards->InitializeAsync(reward, true).Forget();
  }
  Show(true);
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> PopupItemGet::ShowAsync(std::vector<DataItem> itemDatas) {
  std::vector<Reward> rewards;
  for (auto& item : itemDatas)
    rewards.push_back(
        UserItemModel({.Count = item.Count, .ItemId = item.Master ? item.Master->id : 0}).ToRewardItem());
  return ShowAsync(std::move(rewards), {}, false, "");
}

}  // namespace Korvane
