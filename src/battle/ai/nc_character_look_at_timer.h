#pragma once

#include "battle/characters/go_character_base.h"

namespace Korvane {

// Keeps a character turned towards something for a while.
class NcCharacterLookAtTimer {
 public:
  NcCharacterLookAtTimer() = default;
  ~NcCharacterLookAtTimer() { Stop(); }
  NcCharacterLookAtTimer(const NcCharacterLookAtTimer&) = delete;

  // Nothing happens without a target or a time.
  void Start(GoCharacterBase& character, Object* target, float time);
  void Stop() { _steps.Dispose(); }

 private:
  Subscription _steps;
};

}  // namespace Korvane
