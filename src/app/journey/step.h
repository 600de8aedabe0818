#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

class Journey;

// One line of a journey.
struct Step {
  Journey* journey = nullptr;
  int line = 0;
  std::string text;                // as written
  std::vector<std::string> words;  // without "within …"
  double within = 0;               // seconds of game time that it may wait
  bool isQuestion = false;         // the condition of a block

  // Ends a question whose answer is no.
  struct NotSo {};

  // The step's own name is word 0.
  const std::string& Word(size_t index) const { return words.at(index); }
  double Number(size_t index) const;
  int Integer(size_t index) const { return static_cast<int>(Number(index)); }

  // Ends the journey. The message names the line and says what is on the screen.
  [[noreturn]] void Fail(std::string_view why) const;
  // What it expects isn't so: a question ends by NotSo, and any other step fails.
  [[noreturn]] void Miss(std::string_view why) const;
  // Until it holds; misses when the step's time is over.
  Task<> WaitFor(std::function<bool()> condition) const;
};

// Plays another line as a part of this step.
Task<> PlayLineAsync(Step step, std::string line);

// Until nothing loads or blocks, and half a second for what still moves.
Task<> SettleAsync(Step step);

// One form that a line can have. In "adverts Closed|Failed" or "drag NAME NUMBER NUMBER" a word in capitals
// stands for any word, NUMBER for a number, and others for themselves. Where two forms fit a line, the one
// with more words of its own is meant.
struct StepForm {
  std::string_view form;
  std::function<Task<>(Step)> play;
  double within = 10;  // where the line doesn't say
  // A setting holds from its line on, also after a restart, and waits for nothing. At the head of a journey
  // it is played before the game starts.
  bool isSetting = false;
};

// Each file of steps adds its own:
//
//   const bool handSteps = AddSteps({{"tap NAME", &TapAsync}, {"type TEXT", AtOnce(&Type)}});
bool AddSteps(std::vector<StepForm> forms);
// For a step that waits for nothing.
std::function<Task<>(Step)> AtOnce(std::function<void(const Step&)> action);
// Played after the last line of every journey, in the order of their ranks; they fail as steps do.
bool AddClosingStep(int rank, StepForm closing);

// Words between blanks, or in quotes, up to a "#". Throws std::invalid_argument.
std::vector<std::string> WordsOf(std::string_view line);
std::optional<double> NumberIn(std::string_view word);
// How many of the line's words are the form's own; nothing where it doesn't fit.
std::optional<int> FitOf(std::string_view form, const std::vector<std::string>& words);
// Throws std::invalid_argument, which lists the forms that begin alike.
const StepForm& FormOf(const std::vector<std::string>& words);
std::vector<const StepForm*> ClosingSteps();

}  // namespace Korvane
