#pragma once

#include "data/enums/game_enums.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "framework/framework.h"
#include "master/world_masters.h"
#include "ui/variants/ui_type_setting.h"

// What opens a room.
namespace Korvane {

struct DataWorldClearMission;

class BattleBossRoomStartView : public Component {
  COMPONENT(BattleBossRoomStartView, Component)
  SETTINGS((Ptr<Label>, _bossName), (Ptr<UITypeSetting>, _elementTypeSetting),
           (Ptr<UITypeSetting>, _bossTypeSetting))  // the world's last one: 1
 public:
  void Initialize(std::string name, E_ElementType elementType, bool isLastBoss);
};

// Titles of the invasion event's steps.
class BattleWaveStepStartView : public Component {
  COMPONENT(BattleWaveStepStartView, Component)
  SETTINGS((Ptr<Label>, _titleText), (Ptr<Label>, _descText), (Ptr<Animator>, _mainUIAnimator))
 public:
  Task<> ShowWaveTitleAsync(int currentWaveStepCount, int totalEnemyCount);
  // The battle's interface shows who it is.
  Task<> ShowWaveBossTitleAsync(std::string name, E_ElementType elementType, bool isLastBoss);

 private:
  Task<> WaitForTargetAnimationAsync(std::string animationName);
};

// The stars that a world has to give.
class BattleWorldClearMissionStartView : public Component {
  COMPONENT(BattleWorldClearMissionStartView, Component)
  SETTINGS((Ptr<Label>, _worldNameText), (Ptr<Label>, _floorText), (std::vector<Ptr<Object>>, _steps, 3),
           (std::vector<Ptr<Object>>, _starObjects, 3), (std::vector<Ptr<Label>>, _missionDescTexts, 3))
 public:
  void Initialize(const WorldMaster& master, const DataWorldClearMission* dataWorldClearMission,
                  bool isWorldClearMissionAvailable);
};

// Before a battle with a hero on trial.
class BattleExperienceStartView : public Component {
  COMPONENT(BattleExperienceStartView, Component)
  SETTINGS((Ptr<Label>, _worldNameText), (Ptr<Label>, _descriptionText), (Ptr<Button>, _startBattleButton))
 public:
  // Ends at a tap on the start button.
  Task<> ShowAsync(Row<WorldMaster> master);
};

}  // namespace Korvane
