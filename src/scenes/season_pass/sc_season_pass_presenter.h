#pragma once

#include "scenes/scene_kit.h"
#include "scenes/season_pass/sc_season_pass_list_view.h"
#include "ui/status/season_pass_info_view.h"

namespace Korvane {

class ScSeasonPassView final : public Component {
  COMPONENT(ScSeasonPassView, Component)
  SETTINGS((Ptr<ScSeasonPassListView>, _listView), (Ptr<UIButton>, _buySeasonPassButton),
           (Ptr<UIButton>, _infoButton))
 public:
  // With `reposition` the list scrolls to the player's level.
  void Initialize(const UserSeasonPassInfoModel& seasonPassInfo,
                  const std::vector<UserSeasonPassUseCase::ModelPtr>& seasonPassModels, bool reposition);
};

// The levels of the season with their free and paid rewards, and the ways to buy a level or the paid track.
class ScSeasonPassPresenter final : public ScenePresenter<E_Scene::ScSeasonPass> {
  COMPONENT(ScSeasonPassPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScSeasonPassView>, _view), (Ptr<SeasonPassInfoView>, _seasonPassInfoView))
 public:
  Task<> InitializeAsync() override;

 private:
  void ShowPass(bool reposition);
  // Where the season has ended, a toast tells the player.
  bool HasSeasonEnded() const;
  Task<> ClaimAsync(SeasonPassRewardData data);
  void NoteClaim(const SeasonPassRewardData& data);
  Task<> UnlockLevelAsync();
  Task<> BuyPassAsync();

  UserSeasonPassUseCase _pass;
  std::shared_ptr<UserDataModel> _user;
};

}  // namespace Korvane
