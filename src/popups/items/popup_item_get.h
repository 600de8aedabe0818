#pragma once

#include "common/navigation/game_popups.h"
#include "engine/ui/layout_group.h"
#include "framework/presentation/popup/popup_base.h"
#include "ui/kit/rewards.h"
#include "ui/localization/localized_texts.h"

namespace Korvane {

// What the player has just got. A tap on an icon tells about it.
class PopupItemGet final : public PopupBase, public IPopupItemGet {
  COMPONENT(PopupItemGet, PopupBase)
  SETTINGS((Ptr<Rectangle>, _contentsRoot),  // as high as its rows, up to five; then they scroll
           (Ptr<GridLayoutGroup>, _gridLayoutGroup), (Ptr<RewardIconView>, _rewardBase),  // copied for each
           (Ptr<Object>, _storyDesc), (Ptr<TextMeshLocalization>, _localization))         // of the title
 public:
  Task<> ShowAsync(std::vector<Reward> rewards, std::vector<Shared<UserEquipModel>> equipModels, bool isStory,
                   std::string titleKey) override;
  Task<> ShowAsync(std::vector<DataItem> itemDatas) override;
  Task<> ShowAsync(std::vector<Shared<UserEquipModel>> equipModels);

 private:
  void FitRows(size_t icons);
};

}  // namespace Korvane
