/*
 * Shows the groups of floors as a carousel with one cell for each group. Show picks the worlds
 * that stand for their groups and the place to start at, and each cell draws its world, follows
 * its difficulty and reports presses through the shared Context.
 */
#include "scenes/gloomrift/sc_gloomrift_main_carousel.h"

#include "common/sound/sound_extension.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(ScGloomriftMainCarouselItem);
REGISTER_COMPONENT(ScGloomriftMainCarousel);

void ScGloomriftMainCarouselItem::OnCreated() {
  if (_animation && _animation->Clip()) _animation->Pause();
  ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch)
      .Subscribe([this] { Context->OnPressedCell(*this); })
      .AddTo(*this);
}

void ScGloomriftMainCarouselItem::UpdateContent(const CarouselData& data) {
  auto world = data.WorldInfo;
  auto showDifficulty = [this, world = world.get()] {
    // Difficulties are counted from 1 and looks from 0.
    for (auto& look : _difficultySettings) Ui::Look(look, static_cast<int>(world->Difficulty) - 1);
  };
  // A cell may be given another world later; the new subscription then takes the place of the old
  // one.
  _difficultyChanges = world->onDifficultyChanged.Subscribe(showDifficulty).AddTo(*this);
  Host().SetName(world->Data.Name());
  Ui::Look(_lockTypeSetting, world->IsPreviousClear);
  Ui::Picture(_worldIcon, Icon::Of(world->Data));
  Ui::Text(_floorNum, world->Master()->identifier);
  Ui::Text(_floorName, world->Data.Name());
  showDifficulty();
}

void ScGloomriftMainCarousel::Show(const std::vector<Shared<UserWorldInfoModel>>& worlds,
                                   const WorldMaster& selected) {
  std::vector<CarouselData> groups;
  for (auto& world : worlds)
    if (world->Master()->Index == 1) groups.push_back({world});
  auto group = std::ranges::find(groups, selected.GroupId,
                                 [](auto& each) { return each.WorldInfo->Master()->GroupId; });
  // A group that is not in the list falls back to the first cell.
  int index = group == groups.end() ? 0 : static_cast<int>(group - groups.begin());
  UpdateData(std::move(groups), index, true);
}

}  // namespace Korvane
