#pragma once

#include "battle/stage/stage_initializer_base.h"

namespace Korvane {

class DataInvasionStep;
class DataStageRoomInvasion;
class IPopupRelicShopInvasion;
struct DataRelicShopInvasionItem;
struct DataRelicShopItem;

// The room of the invasion: one long fight in steps, with choices of weapons and skills on the way.
class StageInitializerInvasion final : public StageInitializerBase {
 public:
  E_RoomType RoomType() const override { return E_RoomType::Invasion; }
  Task<> CreateAsync(Penalties penalties) override;
  Task<> StartAsync() override;
  // Of the current step.
  bool CheckBattleClearCondition() override;

  // The battle stands still meanwhile.
  Task<> ProcessLevelUpAsync(int skillGroupId, int levelUpCount);
  // The party gains a soul skill. A higher level takes the place of the lower one, where the skill doesn't add
  // up.
  static void Take(const DataRelicShopInvasionItem& item);

 private:
  Shared<DataStageRoomInvasion> Room() const;
  Task<> PlayStep(Shared<DataInvasionStep> step);
  void UpdateDescription(const DataInvasionStep& step) const;
  Task<> ChooseWeapon(int skillGroupId);
  Task<> ChooseSouls(int skillGroupId, int levelUpCount);

  bool _isWavePreloadDone = false;
  int _openChoices = 0;
  bool _isShopOpen = false;
  int _relicCount = 0;  // how many choices the open shop shows in a row
};

}  // namespace Korvane
