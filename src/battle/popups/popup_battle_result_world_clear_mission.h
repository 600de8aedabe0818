#pragma once

#include "battle/popups/popup_battle_result.h"
#include "data/run/world_clear_mission.h"

namespace Korvane {

// The second result page of a world with stars. The player can go from here to his team or to a hero and come
// back to it, after the battle has gone: SceneManager keeps it meanwhile, and those screens call ReShowAsync.
class PopupBattleResultWorldClearMission final : public PopupBattleResult {
  COMPONENT(PopupBattleResultWorldClearMission, PopupBattleResult)
  SETTINGS((std::vector<Ptr<Object>>, _starObjects, 3), (std::vector<Ptr<Label>>, _missionDescTexts, 3),
           (std::vector<Ptr<UITypeSetting>>, _missionTypeSettings, 3), (Ptr<Button>, _teamEditButton),
           (std::vector<Ptr<CharacterCardView>>, _characterCardViews, 2), (Ptr<Label>, _teamBattlePower),
           (Ptr<Button>, _lvUpButton))
  OPERATIONS(ChangeBackground)
 public:
  Task<> ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill, Reward reward, bool isPractice,
                   bool playRankUp, bool isTutorial) override;
  Task<> ReShowAsync();
  // Where a battle that starts from the page shown anew leads in the end.
  void SetReturnScene(E_Scene returnScene) { _returnScene = returnScene; }

  Stream<Unit> OnClickTeamEdit() const {
    return ButtonClickEventHelper::OnClickEvent(*_teamEditButton, E_Se::Touch);
  }
  Subject<int64_t> SceneMoveToCharacter;  // the hero to be looked after
  // Brings the main hero, or the other one, to the front.
  void ChangeBackground(bool isLeftUp);
  void SetSpineAnimationAndDialog(bool isLeft, bool isInitialSet) override;

 protected:
  Task<> SetAnimationAsync(bool isClear) override;

 private:
  void SetCharacterCardView();
  void SetCharacterCardSelect();
  std::shared_ptr<UserCharacterModel> FrontHero() const;

  // Without a battle.
  Task<> RestartAsync();
  Task<> NextAsync();
  Task<> OpenNextFloorAsync(Row<WorldMaster> world);
  Task<> RunAsync(Row<WorldMaster> world);
  Task<> CloseAsync();
  Task<> LevelUpAsync();
  void EditTeam();

  std::shared_ptr<UserTeamModel> _model;
  std::vector<WorldClearMission> _worldClearMissions;
  std::unique_ptr<Subscriptions> _handlers;  // of the present show
  E_Scene _returnScene = E_Scene::ScGloomriftMain;
  bool _isLeftUp = true;
  int64_t _currentCharacterUid = 0;  // last looked after
};

}  // namespace Korvane
