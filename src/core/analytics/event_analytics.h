/*
 * Declares the logger that passes logins, battles, purchases, level changes and adverts on to the
 * event analytics. Happenings it doesn't override, such as hero deaths and stamina charges, fall
 * to the empty handlers of IGameEventLogger and send nothing.
 */
#pragma once

#include "core/analytics/game_event_logger.h"

namespace Korvane {

// Tells the event analytics how players fare. Ids are sent as text.
class SDKThinkingDataEvent : public IGameEventLogger {
 public:
  void Login(const std::string& accoundIdx) override;
  void Logout(const std::string& accoundIdx) override;
  void BattleStart(int worldId, const UserTeamModel& teamModel) override;
  // isClear picks the event's name; the rest is read from DescribeBattle and the user data.
  void BattleResult(bool isClear) override;
  void ShopBuy(const ShopModel& shopModel) override;
  void ShopStartBuyIAP(const ShopProductPacket& product) override;
  void ShopBuyIAP(const ShopProductPacket& product, const std::string& orderId) override;
  void ShopFailBuyIAP(const ShopProductPacket& product, const std::string& orderId,
                      const std::string& errorMsg) override;
  void LevelUp(int prevLevel, int level) override;
  void Ads(const std::string& eventName, const std::string& adId, const std::string& placement,
           const std::string& currentPage, const AdResponseInfo& info, double time) override;
};

}  // namespace Korvane
