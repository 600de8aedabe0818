#pragma once

#include "data/run/data_relic_prob_main.h"
#include "data/run/data_stage_room_base.h"
#include "data/run/wave_entity.h"

namespace Korvane {

// One step of an invasion room: waves of enemies, a choice of skills, or a boss.
class DataInvasionStep {
 public:
  DataInvasionStep(Row<InvasionRoomMaster> master, int level);

  bool IsBossStep() const { return Master.StepType == E_StepType::Boss; }
  // The first boss among its enemies, or null.
  Shared<DataCharacterEnemy> GetBossData() const;
  const Shared<WaveEntity>& CurrentWave() const { return Waves.at(static_cast<size_t>(CurrentWaveIndex)); }

  const RoomMasterInvasion Master;
  const Korvane::Waves Waves;
  int TotalEnemyCount = 0;  // with those that come again
  int SoulPerUnit = 0;      // soul for each enemy
  int CurrentWaveIndex = 0;
  int CurrentEnemyKillCount = 0;
};

// The room of the invasion event, fought step by step.
class DataStageRoomInvasion final : public DataStageRoomBase {
 public:
  explicit DataStageRoomInvasion(Row<Korvane::StageMaster> stageMaster);

  // Goes on to the next step, at first to the first one; null after the last.
  Shared<DataInvasionStep> GetNextStep();
  // Throws std::out_of_range before the first step and after the last.
  const Shared<DataInvasionStep>& CurrentStep() const { return _steps.at(static_cast<size_t>(_current)); }
  bool IsLastStep() const { return _current + 1 == static_cast<int>(_steps.size()); }
  // Of all steps.
  Korvane::Waves Waves() const;

  int TotalSoul() const;
  // Of the last boss step; 0 without one.
  int GetBossSoul() const;
  // Steps with waves: those reached, and all.
  int WaveStepCount() const { return _waveStepCount; }
  int TotalWaveStepCount() const;

  // How many skills the current step offers, and how many of them may be taken.
  int SelectSkillCount() const;
  int SelectSkillLimit() const;

  std::string CreateRawData() const override;
  void Load(std::string_view json, int deathcallId) override;

  int MonsterLevel;
  bool ShowStartCount;
  float CameraSize;

 private:
  void MakeSteps();

  std::vector<Shared<DataInvasionStep>> _steps;
  int _current = -1;
  int _waveStepCount = 0;
};

}  // namespace Korvane
