/*
 * Compares the present time with that of the last hit noted for a damage type or a key. IsReady
 * changes nothing; a hit counts against later ones once Stamp is called for it.
 */
#include "battle/rules/battle_damage_time_checker.h"

#include "engine/core/loop.h"

namespace Korvane {

constexpr float timeForKey = 0.3f;

// Frame times add up to a little less than the seconds they stand for.
static bool HasPassed(double since, float seconds) { return Time::Now() - since >= seconds - 1e-4; }

bool BattleDamageTimeChecker::IsReady(std::span<const E_DamageType> types) const {
  for (auto type : types) {
    auto check = _byType.find(type);
    // One type that is too early holds back the whole hit, while types without a check do not
    // matter.
    if (check != _byType.end() && !HasPassed(check->second.Current, check->second.Time)) return false;
  }
  return true;
}

bool BattleDamageTimeChecker::IsReady(const std::string& key) const {
  auto last = _byKey.find(key);
  return last == _byKey.end() || HasPassed(last->second, timeForKey);
}

void BattleDamageTimeChecker::Stamp(std::span<const E_DamageType> types) {
  for (auto type : types) {
    auto check = _byType.find(type);
    if (check != _byType.end()) check->second.Current = Time::Now();
  }
}

void BattleDamageTimeChecker::Stamp(const std::string& key) {
  // Hits without a key are not noted, so they do not block each other.
  if (!key.empty()) _byKey[key] = Time::Now();
}

void BattleDamageTimeChecker::Reset() {
  // Makes a check ready even at time 0: for 2 seconds, 0 - (-2) is already 2.
  for (auto& [type, check] : _byType) check.Current = -check.Time;
  _byKey.clear();
}

void BattleDamageTimeChecker::Clear() {
  _byType.clear();
  _byKey.clear();
}

}  // namespace Korvane
