#pragma once

#include "battle/room/battle_enums.h"
#include "engine/core/ordered_map.h"
#include "engine/core/stream.h"
#include "engine/object/object.h"

namespace Korvane {

class GoCharacterBase;

// Tells when characters of one side come near something, and when they go away again.
class CharacterDistanceUnderChecker {
 public:
  CharacterDistanceUnderChecker() = default;
  ~CharacterDistanceUnderChecker() { _update.Dispose(); }
  CharacterDistanceUnderChecker(const CharacterDistanceUnderChecker&) = delete;

  Subject<Ptr<GoCharacterBase>> OnActive, OnRelease;

  void Start(E_Team targetTeam, Object& parent, float checkDistance);
  // Releases those that are near.
  void Dispose();

 private:
  void Check(E_Team targetTeam, const Ptr<Object>& parent, float checkDistance);

  std::vector<std::pair<Ptr<GoCharacterBase>, bool>> _activeList;  // whether each is near
  Subscription _update;
};

}  // namespace Korvane
