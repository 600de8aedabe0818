#pragma once

#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "ui/variants/ui_type_setting.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Korvane {

// How far the player has come in the season pass, how long it lasts, and whether a reward waits.
class SeasonPassInfoView : public Component {
  COMPONENT(SeasonPassInfoView, Component)
  SETTINGS((Ptr<UITypeSetting>, _reward),  // one waits, and none does
           (Ptr<Button>, _seasonInfoButton), (Ptr<Image>, _bg), (Ptr<Label>, _seasonTitleText),
           (Ptr<Label>, _seasonInfoLevel), (Ptr<Label>, _dateText), (Ptr<Slider>, _seasonInfoGauge),
           (Ptr<Label>, _seasonInfoGaugeText), (Ptr<Button>, _seasonHelpButton))
 public:
  void Initialize(UserSeasonPassUseCase seasonPassUseCase, const UserSeasonPassInfoModel& info,
                  DateTime endDate);
  // `model` is the level that was reached; null keeps the number.
  void UpdateInfo(const UserSeasonPassInfoModel& info, const UserSeasonPassModel* model);
  void CheckReward(const UserSeasonPassInfoModel& info);

  // Of the way to the next level, from 0 to 1.
  static float GetFillAmount(const UserSeasonPassInfoModel& info);
  // The experience beyond the last level has earned its reward once more.
  static bool CheckLastLevelReward(const UserSeasonPassInfoModel& info);

  Stream<Unit> OnClickSeasonInfo() const;
  Stream<Unit> OnClickSeasonHelp() const;

 private:
  int _currentLevel = 0;
  std::optional<UserSeasonPassUseCase> _seasonPassUseCase;
};

}  // namespace Korvane
