#pragma once

#include <map>
#include <string>

#include <glm/vec2.hpp>

#include "app/journey/step.h"

namespace Korvane {

// A player without a plan or manners, whom the dice lead. Of the controls on the screen he prefers those that
// he has tried least, and so gets around. Each action is printed.
class Whims {
 public:
  explicit Whims(Step step) : _step(std::move(step)) {}

  // One action, whether or not the game is ready for it.
  Task<> ActAsync();
  // Until nothing more comes of what he has done.
  Task<> RestAsync();

 private:
  struct Whim {
    const char* name;
    int weight, weightInBattle;
    Task<> (Whims::*act)();
  };
  static const Whim& AnyWhim();
  bool IsBoredOf(const std::string& screen);
  glm::vec2 AnyControl();

  Task<> TapAsync();
  Task<> DoubleTapAsync();
  Task<> TapTwoInTurnAsync();
  Task<> TapTwoAtOnceAsync();
  Task<> TapAndGoBackAsync();
  Task<> HoldAsync();
  Task<> HoldAndGoBackAsync();
  Task<> TapAnywhereAsync();
  Task<> DragAsync();
  Task<> TurnWheelAsync();
  Task<> GoBackAsync();
  Task<> PressKeyAsync();
  Task<> TypeAsync();
  Task<> SteerAsync();
  Task<> GetOnAsync();
  Task<> FinishBattleAsync();
  Task<> LeaveAndReturnAsync();
  Task<> SleepAsync();
  Task<> StayAwayAsync();
  Task<> PlayPastMidnightAsync();
  Task<> ChangeOutsideServicesAsync();
  Task<> CourtTroubleAsync();

  Step _step;
  Task<> _trouble = Task<>::FromResult();
  // What he knows outlasts one step of a journey.
  inline static std::map<std::string, int> _tries;             // by control
  inline static std::map<std::string, int> _actionsSinceNews;  // by screen
};

}  // namespace Korvane
