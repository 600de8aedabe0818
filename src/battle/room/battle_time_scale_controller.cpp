/*
 * Keeps two sets of requests, one by number for a team and one by name for everything, and applies
 * the smallest scale of each set. Setting or removing a request works the result out again from
 * those that are left, so they may end in any order. A team's scale goes to BattleTime and to its
 * characters' animations, the global one to the engine's Time. Clear drops both sets with their
 * timers.
 */
#include "battle/room/battle_time_scale_controller.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "battle/room/battle_time.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/team_manager.h"

namespace Korvane {

int BattleTimeScaleController::SetTimeScale(E_Team team, float timeScale) {
  _requests[++_lastKey] = {team, timeScale};
  UpdateTimeScale();
  return _lastKey;
}

int BattleTimeScaleController::SetTimeScale(E_Team team, float timeScale, float lifeTime) {
  int key = SetTimeScale(team, timeScale);
  // If the key is taken back early, this timer still fires, but RemoveTimeScale then finds nothing
  // to erase.
  Timer(lifeTime, Clock::Unscaled).Subscribe([this, key] { RemoveTimeScale(key); }).AddTo(_lifeTimes);
  return key;
}

void BattleTimeScaleController::RemoveTimeScale(int key) {
  // Keys are not handed out twice, because Clear leaves _lastKey as it is; a key from before a
  // Clear cannot end a newer request.
  if (_requests.erase(key) > 0) UpdateTimeScale();
}

// Neutral ones come last: the enemies' animations go at their pace.
void BattleTimeScaleController::UpdateTimeScale() {
  for (auto team : {E_Team::Player, E_Team::Enemy, E_Team::Neutral}) {
    std::optional<float> slowest;
    // Starts from the team's first request, not from 1: 0.5 and 0.2 give 0.2, while 1.5 alone
    // gives 1.5 and speeds the team up.
    for (auto& [key, request] : _requests)
      if (request.Team == team) slowest = std::min(slowest.value_or(request.Scale), request.Scale);
    float scale = slowest.value_or(1);
    BattleTime::SetTimeScale(team, scale);
    auto* manager = BattleUtil::GetTeamManager(team);
    if (!manager) continue;
    for (auto& character : manager->Characters())
      if (character && character->Animation()) character->Animation()->SetPace(scale);
  }
}

void BattleTimeScaleController::SetGlobalTimeScale(const std::string& key, float scale) {
  _globalRequests[key] = scale;
  UpdateGlobalTimeScale();
}

void BattleTimeScaleController::RestoreGlobalTimeScale(const std::string& key) {
  if (_globalRequests.erase(key) > 0) UpdateGlobalTimeScale();
}

void BattleTimeScaleController::UpdateGlobalTimeScale() const {
  std::optional<float> slowest;
  for (auto& [key, scale] : _globalRequests) slowest = std::min(slowest.value_or(scale), scale);
  Time::SetScale(slowest.value_or(1));
}

void BattleTimeScaleController::PlayerDamage(float stopTime) {
  static const std::string key = "PlayerDamage";
  SetGlobalTimeScale(key, 0.1f);
  // Another hit drops the timer of the last one, which would otherwise end the new stop too soon.
  _damage.Dispose();
  // The clock must be unscaled: at a scale of 0.1, a scaled timer of 0.2 seconds would take 2.
  _damage = Timer(stopTime, Clock::Unscaled).Subscribe([this] { RestoreGlobalTimeScale(key); });
}

void BattleTimeScaleController::Clear() {
  _damage.Dispose();
  _lifeTimes.Clear();
  _requests.clear();
  _globalRequests.clear();
  BattleTime::ClearTimeScale();
  Time::SetScale(1);
}

}  // namespace Korvane
