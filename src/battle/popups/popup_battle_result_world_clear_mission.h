#pragma once

#include "battle/popups/popup_battle_result.h"
#include "data/run/world_clear_mission.h"

namespace Korvane {

struct UserTeamModel;

// The second result page of a world with stars. The player can go from here to his team or to a hero and come
// back to it, after the battle has gone: SceneManager keeps it meanwhile, and those screens call ReShowAsync.
class PopupBattleResultWorldClearMission final : public PopupBattleResult {
  COMPONENT(PopupBattleResultWorldClearMission, PopupBattleResult)
  SETTINGS((std::vector<Ptr<Object>>, _starObjects, 3), (std::vector<Ptr<Label>>, _missionDescTexts, 3),
           (std::vector<Ptr<UITypeSetting>>, _missionTypeSettings, 3), (Ptr<Button>, _teamEditButton),
           (std::vector<Ptr<CharacterCardView>>, _characterCardViews, 2), (Ptr<Label>, _teamBattlePower),
           (Ptr<UITypeSetting>, _askedBattlePower), (Ptr<Button>, _lvUpButton))
  OPERATIONS(ChangeBackground)
 public:
  Task<> ShowAsync(bool isClear, int playBattleTimeSec, int enemyKill, Reward reward, bool isPractice,
                   bool playRankUp, bool isTutorial) override;
  Task<> ReShowAsync();
  // Hides it until then. A battle that starts from it later leads to that scene in the end.
  void Keep(E_Scene returnScene);

  Stream<Unit> OnClickTeamEdit() const { return ClicksOf(_teamEditButton); }
  // The hero in front, when the player wants to look after him.
  Stream<int64_t> SceneMoveToCharacter() const;
  // Brings the main hero, or the other one, to the front.
  void ChangeBackground(bool isLeftUp);

 protected:
  void OnDeactivated() override;
  Task<> SetAnimationAsync(bool isClear) override;

 private:
  void SetCharacterCardView();
  void SetCharacterCardSelect();
  void ShowAskedBattlePower(int teamPower);
  Shared<UserCharacterModel> FrontHero() const;

  // Without a battle.
  Task<> LeadAwayAsync(std::function<Task<>()> choice);
  Task<> LevelUpAsync(int64_t uid);
  void EditTeam();

  Shared<UserTeamModel> _model;
  std::vector<WorldClearMission> _worldClearMissions;
  Subscriptions _handlers;  // of the present show
  E_Scene _returnScene = E_Scene::ScGloomriftMain;
  bool _isLeftUp = true;
  bool _isChoosing = false;
};

}  // namespace Korvane
