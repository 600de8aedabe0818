#include "app/journey/journey.h"

#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/input/input.h"

namespace Korvane {

Journey::Journey(std::string_view text, std::string pictureFolder)
    : _pictureFolder(std::move(pictureFolder)), _errors([this](LogLevel level, std::string_view line) {
        if (level == LogLevel::Error) NoteFault(line);
      }) {
  int number = 0;
  for (auto& line : Split(text, '\n')) {
    try {
      Read(++number, line);
    } catch (const std::invalid_argument& error) {
      throw std::invalid_argument(fmt::format("line {}: {}: {}", number, line, error.what()));
    }
  }
}

void Journey::Read(int line, std::string_view text) {
  auto words = WordsOf(text);
  if (words.empty()) return;
  std::optional<double> within;
  if (words.size() > 2 && words[words.size() - 2] == "within" && (within = NumberIn(words.back())))
    words.resize(words.size() - 2);
  auto& form = FormOf(words);
  _entries.push_back({{this, line, std::string(text), words, within.value_or(form.within)}, &form});
}

void Journey::Prepare(int firstLine) {
  for (; _prepared < _entries.size(); ++_prepared) {
    auto& [step, form] = _entries[_prepared];
    if (form->isSetting)
      form->play(step).Get();
    else if (step.line >= firstLine)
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
    throw std::runtime_error(_faults.empty() ? message : message + "\n" + DescribeFaults());
  }
  CheckFaults();
  if (firstLine > 1) co_return;  // nobody knows what was needed before the restart
  for (auto& [part, wasNeeded] : _allowed)
    if (!wasNeeded) fmt::print("needless: allow \"{}\"\n", part);
}

Task<> Journey::PlayStepsAsync(int firstLine) {
  Prepare(firstLine);
  for (size_t i = _prepared; i < _entries.size(); ++i) {
    co_await PlayStepAsync(_entries[i]);
    if (restartLine) co_return;
  }
  for (auto* form : ClosingSteps()) {
    Step step{this, Line(), std::string(form->form), WordsOf(form->form), form->within};
    co_await PlayStepAsync({step, form});
  }
}

Task<> Journey::PlayStepAsync(Entry entry) {
  _line = entry.step.line;
  co_await entry.form->play(entry.step);
  co_await Until([] { return Input::Settled(); });
  co_await Frames(2);
}

void Journey::NoteFault(std::string_view fault) {
  for (auto& [part, wasNeeded] : _allowed) {
    if (fault.find(part) == fault.npos) continue;
    wasNeeded = true;
    return;
  }
  auto known = std::ranges::find(_faults, fault, &Fault::text);
  if (known != _faults.end())
    ++known->count;
  else
    _faults.push_back({Line(), std::string(fault)});
}

void Journey::Allow(std::string part) { _allowed.emplace(std::move(part), false); }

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
