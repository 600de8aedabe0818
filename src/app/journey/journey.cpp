/*
 * Plays a script of passages against the running game. Prepare works off the settings that come
 * first, then PlayAsync walks the rest, recursing through blocks and waiting after each step until
 * input has settled. A step that throws ends the journey at once, while faults from the log and
 * the laws are gathered by NoteFault and fail it at the end.
 */
#include "app/journey/journey.h"

#include "app/journey/laws/law.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/input/input.h"

namespace Korvane {

Journey::Journey(std::string_view text, std::string pictureFolder)
    : _passages(ReadScript(text, this)),
      _pictureFolder(std::move(pictureFolder)),
      _errors([this](LogLevel level, std::string_view line) {
        if (level == LogLevel::Error) NoteFault(line);
      }) {}

void Journey::Prepare(int firstLine) {
  for (; _prepared < _passages.size(); ++_prepared) {
    auto& passage = _passages[_prepared];
    if (passage.form && passage.form->isSetting)
      passage.form->play(passage.step).Get();
    else if (passage.step.line >= firstLine)
      return;
  }
}

Task<> Journey::PlayAsync(int firstLine) {
  try {
    co_await PlayStepsAsync(firstLine);
  } catch (const std::exception& error) {
    Screen::SavePng(_pictureFolder + "/failure.png");
    std::string message = error.what();
    if (!message.starts_with("line ")) message = fmt::format("line {}: {}", Line(), message);
    // A throw skips the pop_back in PlayPassageAsync, so the habits that were being played are
    // still listed here.
    for (auto* habit : _habits)
      message += fmt::format("\n  within line {}: {}", habit->line, Trim(habit->text));
    throw std::runtime_error(_faults.empty() ? message : message + "\n" + DescribeFaults());
  }
  CheckFaults();
  if (firstLine > 1 || restartLine) co_return;  // nobody knows what is needed on the other side of a restart
  for (auto& [part, wasNeeded] : _allowed)
    if (!wasNeeded) fmt::print("needless: allow \"{}\"\n", part);
}

Task<> Journey::PlayStepsAsync(int firstLine) {
  Prepare(firstLine);
  auto laws = WatchLaws([this](auto breach) { NoteFault(breach); });
  co_await PlayAllAsync(std::span(_passages).subspan(_prepared));
  if (restartLine) co_return;
  for (auto* form : ClosingSteps())
    co_await PlayStepAsync({this, Line(), std::string(form->form), WordsOf(form->form), form->within}, form);
}

Task<> Journey::PlayAllAsync(std::span<const Passage> passages) {
  for (auto& passage : passages)
    if (!restartLine) co_await PlayPassageAsync(&passage);
}

Task<> Journey::PlayPassageAsync(const Passage* passage) {
  switch (passage->kind) {
    case Passage::Kind::Step:
      co_await PlayStepAsync(passage->step, passage->form);
      break;
    case Passage::Kind::Habit:
      _habits.push_back(&passage->step);
      co_await PlayAllAsync(passage->body);
      _habits.pop_back();
      break;
    case Passage::Kind::Choice:
      co_await PlayAllAsync(co_await IsMetAsync(passage) ? passage->body : passage->otherwise);
      break;
    case Passage::Kind::Loop:
      // With 5 rounds allowed the body is played five times, and the journey fails only if the
      // condition asks for a sixth.
      for (int round = 0; co_await IsMetAsync(passage); ++round) {
        if (round == passage->rounds) passage->step.Fail(fmt::format("{} rounds weren't enough", round));
        co_await PlayAllAsync(passage->body);
      }
      break;
    case Passage::Kind::Repeat:
      for (int round = 0; round < passage->rounds; ++round) co_await PlayAllAsync(passage->body);
      break;
  }
}

Task<bool> Journey::IsMetAsync(const Passage* passage) {
  constexpr double patience = 30;  // seconds
  _line = passage->step.line;
  co_await SettleAsync({this, Line(), passage->step.text, {}, patience});
  // NotSo is an ordinary no, while other exceptions pass through and end the journey. Where
  // wantedAnswer is false, that no is what makes the condition met.
  try {
    co_await passage->form->play(passage->step);
    co_return passage->wantedAnswer;
  } catch (const Step::NotSo&) {
    co_return !passage->wantedAnswer;
  }
}

Task<> Journey::PlayStepAsync(Step step, const StepForm* form) {
  _line = step.line;
  co_await form->play(step);
  co_await Until([] { return Input::Settled(); });
  co_await Frames(2);
}

void Journey::NoteFault(std::string_view fault) {
  for (auto& [part, wasNeeded] : _allowed) {
    if (fault.find(part) == fault.npos) continue;
    wasNeeded = true;
    return;
  }
  // A repeated fault only raises the count of its first entry, whose line stays as it was.
  auto known = std::ranges::find(_faults, fault, &Fault::text);
  if (known != _faults.end())
    ++known->count;
  else
    _faults.push_back({Line(), std::string(fault)});
}

// A part left to chance starts out as needed, so PlayAsync never calls it needless. If the part is
// already there, emplace leaves its entry unchanged.
void Journey::Allow(std::string part, bool isByChance) { _allowed.emplace(std::move(part), isByChance); }

void Journey::CheckFaults() const {
  if (!_faults.empty()) throw std::runtime_error(DescribeFaults());
}

std::string Journey::DescribeFaults() const {
  std::string text = "faults on the way:";
  for (auto& fault : _faults) {
    text += fmt::format("\n  line {}: {}", fault.line, fault.text);
    if (fault.count > 1) text += fmt::format(" ({} times)", fault.count);
  }
  return text;
}

}  // namespace Korvane
