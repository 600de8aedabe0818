#pragma once

#include "app/journey/step.h"

namespace Korvane {

// A line of a journey, with the lines that it governs.
struct Passage {
  enum class Kind { Step, Habit, Choice, Loop, Repeat };

  Kind kind = Kind::Step;
  Step step;                       // of a choice or a loop: the expectation that it asks about
  const StepForm* form = nullptr;  // of that step
  bool wantedAnswer = true;        // on which the body is played
  int rounds = 0;                  // of a repeat; the most that a loop may take
  std::vector<Passage> body, otherwise;
};

// A habit's lines stand in each place that names it. Throws std::invalid_argument, which names the line.
std::vector<Passage> ReadScript(std::string_view text, Journey* journey);

}  // namespace Korvane
