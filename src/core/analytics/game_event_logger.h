/*
 * Defines the interface through which the game reports logins, battles, purchases, adverts and
 * custom events to analytics. The handlers have empty bodies, so an implementation overrides those
 * its service wants and ignores the others. They return nothing, so a caller can't learn from them
 * whether an event was sent.
 */
#pragma once

#include <string>
#include <vector>

#include "data/enums/game_enums.h"

namespace Korvane {

// Declarations are enough here, since the handlers take these by reference. An implementation that
// reads their fields has to include their headers.
struct DamageInfo;
struct ShopModel;
struct ShopProductPacket;
struct UserTeamModel;

// Up to three values of a custom event; one without a name is absent.
struct EventParameters {
  // The name decides, not the value: a named IntParam of 0 is a real 0.
  std::string IntParamName;
  int IntParam = 0;
  std::string FloatParamName;
  float FloatParam = 0;
  std::string StringParamName;
  std::string StringParam;
};

// What of an advert the analytics want to know.
struct AdResponseInfo {
  std::string SourceName;
  std::string MediationGroupName;
};

// Hears what happens in the game and tells one outside service of what that wants to know.
class IGameEventLogger {
 public:
  // Virtual, so that a logger can be deleted through a pointer to this interface.
  virtual ~IGameEventLogger() = default;
  virtual void Login(const std::string& accoundIdx) {}
  virtual void Logout(const std::string& accoundIdx) {}
  virtual void BattleStart(int worldId, const UserTeamModel& teamModel) {}
  // While the battle's state still exists.
  virtual void BattleResult(bool isClear) {}
  // Takes a list, as one death can come with several damage types.
  virtual void BattleDeath(int heroId, int stageBattleId, const std::vector<E_DamageType>& damageTypes) {}
  virtual void BattleHeroDamage(int heroId, const DamageInfo& info) {}
  virtual void ShopBuy(const ShopModel& shopModel) {}
  // The one in-app purchase handler without an order id; the two for success and failure receive
  // it.
  virtual void ShopStartBuyIAP(const ShopProductPacket& product) {}
  virtual void ShopBuyIAP(const ShopProductPacket& product, const std::string& orderId) {}
  virtual void ShopFailBuyIAP(const ShopProductPacket& product, const std::string& orderId,
                              const std::string& errorMsg) {}
  virtual void StaminaCharge(int recoveryType, int fillAmount) {}
  virtual void SubWorldTicketCharge(int recoveryType, int fillAmount) {}
  virtual void LevelUp(int prevLevel, int level) {}
  virtual void Ads(const std::string& eventName, const std::string& adId, const std::string& placement,
                   const std::string& currentPage, const AdResponseInfo& info, double time) {}
  // A class that overrides just one LogCustomEvent hides the other for calls made through its own
  // type. Calls through IGameEventLogger reach both.
  virtual void LogCustomEvent(const std::string& eventName, const std::string& key,
                              const std::string& value) {}
  virtual void LogCustomEvent(const std::string& eventName, const std::vector<EventParameters>& parameters) {}
  virtual void LogCustomCharacterEvent(const std::string& eventName, int heroId,
                                       const std::vector<EventParameters>& parameters) {}
  // Takes a single EventParameters where the other list-taking handlers accept many, so it carries
  // three values at most.
  virtual void LogCustomBattleEvent(const std::string& eventName, int stageBattleId,
                                    const EventParameters& parameters) {}
  virtual void LogCustomCharacterBattleEvent(const std::string& eventName, int heroId, int stageBattleId,
                                             const std::vector<EventParameters>& parameters) {}
};

}  // namespace Korvane
