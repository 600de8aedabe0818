#pragma once

#include "battle/stage/stage_initializer_base.h"
#include "data/enums/server_enums.h"

namespace Korvane {

class DataStageRoomRelic;
class IPopupRelicShop;
struct DataRelicShopItem;

// A room that offers relics, and what shows such offers after a fight.
class StageInitializerRelic final : public StageInitializerBase {
 public:
  E_RoomType RoomType() const override { return E_RoomType::Relic; }
  Task<> CreateAsync(Penalties) override { return Task<>::FromResult(); }
  Task<> PostProcessAsync() override;
  Task<> StartAsync() override { return Task<>::FromResult(); }
  Task<> LastProcessAsync() override;

  // Completes the room and prepares its offers: as many as the server has for that cause, or offline as many
  // as are asked for or still owed.
  Task<> InitializeRelicShop(bool isShowLoading, BattleSkillGetCauseType causeType, int relicCount);
  // One after another. Where a death call follows, it presents the new skills.
  Task<> ShowRelicShop(bool isDeathCall);

 private:
  Shared<DataStageRoomRelic> Room() const;
  Task<> CreateRelicShop(bool isShowLoading, int index);
  Task<> Refresh(int boardKey);
  Task<> Offer(int index);
  void CloseRelicShop();
  Task<> Choose();
  Task<> Take(std::vector<DataRelicShopItem> items, int boardKey);

  Ptr<IPopupRelicShop> _popupRelicShop;  // prepared or open
  int _relicCount = 0;
  BattleSkillGetCauseType _causeType = BattleSkillGetCauseType::EnterRelicRoom;
  Subscription _refresh;
};

}  // namespace Korvane
