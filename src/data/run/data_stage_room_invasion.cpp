/*
 * Builds the steps of an invasion room from its table rows and walks through them once, front to
 * back. The position starts before the first step, so GetNextStep has to succeed before
 * CurrentStep or the skill counts can be asked for. The totals over all steps don't depend on the
 * position.
 */
#include "data/run/data_stage_room_invasion.h"

#include "master/run_masters.h"

namespace Korvane {
namespace {

bool IsWaveStep(const Shared<DataInvasionStep>& step) { return step->Master.StepType == E_StepType::Battle; }

}  // namespace

// Waves is made from Master, so Master has to stay declared before it.
DataInvasionStep::DataInvasionStep(Row<InvasionRoomMaster> master, int level)
    : Master(std::move(master)), Waves(RoomMasterExtension::GetWaveEntities(Master, level)) {
  for (auto& enemy : EnemiesOf(Waves)) enemy->DropCount = 1;
  for (auto& wave : Waves) TotalEnemyCount += wave->EnemyCount() * wave->RepeatCount;
  // Whole division: 25 soul over 10 enemies is 2 each, and the rest is dropped. A step without
  // enemies keeps 0 and isn't divided by.
  if (TotalEnemyCount > 0) SoulPerUnit = Master.Soul / TotalEnemyCount;
}

Shared<DataCharacterEnemy> DataInvasionStep::GetBossData() const {
  for (auto& enemy : EnemiesOf(Waves)) {
    if (enemy->Grade == E_EnemyGrade::Boss) return enemy;
  }
  return nullptr;
}

DataStageRoomInvasion::DataStageRoomInvasion(Row<Korvane::StageMaster> stageMaster)
    : DataStageRoomBase(std::move(stageMaster)),
      MonsterLevel(StageMaster->Level),
      ShowStartCount(Master->ClearConditionType != E_BattleClearConditionType::Default),
      CameraSize(Master->CameraSize) {
  // The steps take their level from MonsterLevel, which is set by now.
  MakeSteps();
}

void DataStageRoomInvasion::MakeSteps() {
  _steps.clear();
  _current = -1;
  _waveStepCount = 0;
  for (auto& row : InvasionRoomMaster::Where<&InvasionRoomMaster::RoomID>(StageMaster->RoomId))
    _steps.push_back(std::make_shared<DataInvasionStep>(row, MonsterLevel));
}

Shared<DataInvasionStep> DataStageRoomInvasion::GetNextStep() {
  // The position moves even past the end, so after a null CurrentStep throws and IsLastStep is
  // false.
  if (++_current >= static_cast<int>(_steps.size())) return nullptr;
  _waveStepCount += IsWaveStep(CurrentStep());
  return CurrentStep();
}

Waves DataStageRoomInvasion::Waves() const {
  Korvane::Waves waves;
  // The list is new, but its entries are the steps' own waves, so a change to one shows in the
  // battle.
  for (auto& step : _steps) waves.insert(waves.end(), step->Waves.begin(), step->Waves.end());
  return waves;
}

int DataStageRoomInvasion::TotalSoul() const {
  int soul = 0;
  for (auto& step : _steps) soul += step->Master.Soul;
  return soul;
}

int DataStageRoomInvasion::GetBossSoul() const {
  int soul = 0;
  for (auto& step : _steps) soul = step->IsBossStep() ? step->Master.Soul : soul;
  return soul;
}

int DataStageRoomInvasion::TotalWaveStepCount() const {
  return static_cast<int>(std::ranges::count_if(_steps, IsWaveStep));
}

int DataStageRoomInvasion::SelectSkillCount() const {
  return SelectSkillConditionMaster::Get(CurrentStep()->Master.SkillGroupId)->Count;
}
int DataStageRoomInvasion::SelectSkillLimit() const {
  return SelectSkillConditionMaster::Get(CurrentStep()->Master.SkillGroupId)->SelectLimit;
}

}  // namespace Korvane
