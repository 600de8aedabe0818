#include "battle/hud/start_banners.h"

#include "battle/hud/battle_ui.h"
#include "battle/room/battle_manager.h"
#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"
#include "data/run/world_clear_mission.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(BattleBossRoomStartView);
REGISTER_COMPONENT(BattleWaveStepStartView);
REGISTER_COMPONENT(BattleWorldClearMissionStartView);
REGISTER_COMPONENT(BattleExperienceStartView);

void BattleBossRoomStartView::Initialize(std::string name, E_ElementType elementType, bool isLastBoss) {
  _bossName->text = std::move(name);
  _elementTypeSetting->Active(std::min(elementType, E_ElementType::Neutral));
  _bossTypeSetting->Active(isLastBoss ? 1 : 0);
}

// ── Steps of the invasion event ──

Task<> BattleWaveStepStartView::ShowWaveTitleAsync(int currentWaveStepCount, int totalEnemyCount) {
  _titleText->text = Localize::Get("UI_BATTLE_NOTICE_INVASION_WAVE_TXT", {currentWaveStepCount});
  _descText->text = Localize::Get("UI_BATTLE_NOTICE_INVASION_GOAL_TXT", {totalEnemyCount});
  _mainUIAnimator->SetTrigger("WaveTitle");
  co_await WaitForTargetAnimationAsync("Scene_Battle_WaveTitle");
}

Task<> BattleWaveStepStartView::ShowWaveBossTitleAsync(std::string name, E_ElementType elementType,
                                                       bool isLastBoss) {
  BattleManager::Instance()->UI->InitializeBossRoomStartView(std::move(name), elementType, isLastBoss);
  _mainUIAnimator->SetTrigger("WaveBossTitle");
  co_await WaitForTargetAnimationAsync("Scene_Battle_BossRoomStart");
}

Task<> BattleWaveStepStartView::WaitForTargetAnimationAsync(std::string animationName) {
  auto clip = _mainUIAnimator->Graph().FindClip(animationName);
  if (!clip) LogError("The battle's interface has no animation {}", animationName);
  co_await Delay(clip ? clip->Length : 0, Clock::Unscaled);
}

// ── Worlds ──

void BattleWorldClearMissionStartView::Initialize(const WorldMaster& master,
                                                  const DataWorldClearMission* dataWorldClearMission,
                                                  bool isWorldClearMissionAvailable) {
  _worldNameText->text = Localize::Get(master.NameKey);
  _floorText->text = std::to_string(master.identifier);
  if (!isWorldClearMissionAvailable || !dataWorldClearMission) {
    for (auto& step : _steps) step->SetActive(false);
    return;
  }
  auto& missions = dataWorldClearMission->Missions;
  for (size_t i = 0; i < std::min({missions.size(), _starObjects.size(), _missionDescTexts.size()}); ++i) {
    _starObjects[i]->SetActive(missions[i].BaseStar);
    _missionDescTexts[i]->text = missions[i].MissionText();
  }
}

Task<> BattleExperienceStartView::ShowAsync(Row<WorldMaster> master) {
  _worldNameText->text = Localize::Get(master->NameKey);
  _descriptionText->text = Localize::Get(master->DescKey);
  co_await ButtonClickEventHelper::OnClickWithSoundAsync(_startBattleButton, E_Se::Touch);
}

}  // namespace Korvane
