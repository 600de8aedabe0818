#pragma once

#include "scenes/gloomrift/sc_gloomrift_main_carousel.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// The groups of worlds, the worlds of the selected one, and what its stars are worth.
class ScGloomriftMainView final : public Component {
  COMPONENT(ScGloomriftMainView, Component)
  SETTINGS((Ptr<ScGloomriftMainCarousel>, _mainCarousel), (Ptr<UIButton>, _gloomriftPassButton),
           (Ptr<Label>, _floorDesc),
           (std::vector<Ptr<UIButton>>, _stageInfos, 3),  // with looks for available, cleared and locked
           // A group that has just opened.
           (Ptr<Object>, _newNextObj), (Ptr<Image>, _newNextIcon), (Ptr<Label>, _newNextName),
           (Ptr<Button>, _newNextCloseButton), (Ptr<Label>, _starCount), (Ptr<Slider>, _starSlider),
           (std::vector<Ptr<UIButton>>, _starRewards, 3),  // available, claimed, locked
           (Ptr<UIButton>, _changeDificultyBtnLeft), (Ptr<UIButton>, _changeDificultyBtnRight),
           (std::vector<Ptr<UITypeSetting>>, _worldDifficultyTypeSettings))
 public:
  using WorldPtr = Shared<UserWorldInfoModel>;
  struct StarReward {
    int GroupId = 0;
    uint8_t Step = 0;  // from 0
  };

  Subject<> OnClickGloomriftPass;
  Subject<> OnFinishOpenStageEffect;
  Subject<int> OnClickStage;  // the world, or 0 for a locked one
  Subject<StarReward> OnClickStarReward;
  Subject<E_WorldDifficulty> OnDifficultyChanged;

  void Initialize(const WorldPtr& selected);
  // After the difficulty has changed.
  void RefreshUi(const WorldPtr& selected);
  void UpdateStageInfo();
  // Once after the first clear of a world: shows what it has opened.
  Task<> CheckOpenWorldEffect();

 private:
  void Select(const WorldPtr& world);
  void ShowStars(int stars);
  void ChangeDifficulty(int step);
  void RefreshDifficultyUI();
  Task<> ShowOpenedBy(int clearedWorldId);
  Task<> ShowNewGroup(WorldPtr cleared, WorldPtr next);

  WorldPtr _worldInfoModel;  // of the selected group
};

}  // namespace Korvane
