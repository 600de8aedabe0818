#pragma once

#include <map>
#include <string>

#include "battle/room/battle_enums.h"
#include "engine/core/subscription.h"

namespace Korvane {

// Slows or stops a battle. Everybody who wants that makes a request of his own; the slowest one holds, and
// without any time runs as usual.
class BattleTimeScaleController {
 public:
  BattleTimeScaleController() { Clear(); }
  ~BattleTimeScaleController() { _damage.Dispose(); }  // the next room may have the time by now
  BattleTimeScaleController(const BattleTimeScaleController&) = delete;

  // For one side; returns the key to take it back.
  int SetTimeScale(E_Team team, float timeScale);
  // It ends by itself, after real seconds.
  int SetTimeScale(E_Team team, float timeScale, float lifeTime);
  void RemoveTimeScale(int key);

  // For everything.
  void SetGlobalTimeScale(const std::string& key, float scale);
  void RestoreGlobalTimeScale(const std::string& key);
  // Nearly stops for a moment of real time.
  void PlayerDamage(float stopTime);

  void Clear();

 private:
  void UpdateTimeScale();
  void UpdateGlobalTimeScale() const;

  struct Request {
    E_Team Team;
    float Scale;
  };
  std::map<int, Request> _requests;
  std::map<std::string, float> _globalRequests;
  inline static int _lastKey = 0;  // who comes from an earlier room may still hold one
  Subscriptions _lifeTimes;
  Subscription _damage;
};

}  // namespace Korvane
