#include "battle/hud/start_banners.h"

#include "battle/hud/battle_ui.h"
#include "battle/room/battle_manager.h"
#include "common/sound/sound_extension.h"
#include "data/run/world_clear_mission.h"
#include "engine/core/loop.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(BattleBossRoomStartView);
REGISTER_COMPONENT(BattleWaveStepStartView);
REGISTER_COMPONENT(BattleWorldClearMissionStartView);
REGISTER_COMPONENT(BattleExperienceStartView);

void BattleBossRoomStartView::Initialize(std::string name, E_ElementType elementType, bool isLastBoss) {
  Ui::Text(_bossName, std::move(name));
  Ui::Look(_elementTypeSetting, std::min(elementType, E_ElementType::Neutral));
  Ui::Look(_bossTypeSetting, isLastBoss ? 1 : 0);
}

// ── Steps of the invasion event ──

Task<> BattleWaveStepStartView::ShowWaveTitleAsync(int currentWaveStepCount, int totalEnemyCount) {
  Ui::Localized(_titleText, "UI_BATTLE_NOTICE_INVASION_WAVE_TXT", {currentWaveStepCount});
  Ui::Localized(_descText, "UI_BATTLE_NOTICE_INVASION_GOAL_TXT", {totalEnemyCount});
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
  Ui::Localized(_worldNameText, master.NameKey);
  Ui::Text(_floorText, master.identifier);
  if (!isWorldClearMissionAvailable || !dataWorldClearMission) {
    for (auto& step : _steps) Ui::Hide(step);
    return;
  }
  auto& all = dataWorldClearMission->Missions;
  Ui::FillSlots(_starObjects, all, [](Object& star, auto& mission) { Ui::Show(star, mission.BaseStar); });
  Ui::FillSlots(_missionDescTexts, all, [](Label& line, auto& it) { line.text = it.MissionText(); });
}

Task<> BattleExperienceStartView::ShowAsync(Row<WorldMaster> master) {
  Ui::Localized(_worldNameText, master->NameKey);
  Ui::Localized(_descriptionText, master->DescKey);
  co_await ButtonClickEventHelper::OnClickWithSoundAsync(_startBattleButton, E_Se::Touch);
}

}  // namespace Korvane
