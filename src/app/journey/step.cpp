/*
 * Splits a line of a journey into words, finds the form that fits them, and gives running steps
 * their ways to wait and to fail. Forms come in through AddSteps and AddClosingStep, which files
 * of steps call while their globals are initialised; FormOf then searches the former for a line. A
 * step waits with WaitFor, which ends in Miss when its time is over. Miss ends a question by NotSo
 * and any other step through Fail.
 */
#include "app/journey/step.h"

#include <charconv>
#include <map>

#include "app/journey/screen_reader.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"

namespace Korvane {
namespace {

// A static inside a function is built at first use. AddSteps runs from initialisers of other
// source files, whose order isn't fixed, and a plain global might not exist yet.
std::vector<StepForm>& Forms() {
  static std::vector<StepForm> forms;
  return forms;
}

std::multimap<int, StepForm>& ClosingForms() {
  static std::multimap<int, StepForm> forms;
  return forms;
}

}  // namespace

// "tap NAME" on the words tap and Play gives 1. A form of capitals alone would give 0, which still
// fits, unlike nullopt.
std::optional<int> FitOf(std::string_view form, const std::vector<std::string>& words) {
  auto parts = Split(form, ' ');
  if (parts.size() != words.size()) return std::nullopt;
  int own = 0;
  for (size_t i = 0; i < parts.size(); ++i) {
    if (parts[i] == "NUMBER" && !NumberIn(words[i])) return std::nullopt;
    if (parts[i] == ToUpper(parts[i]) && parts[i].find('|') == parts[i].npos) continue;
    if (std::ranges::count(Split(parts[i], '|'), words[i]) == 0) return std::nullopt;
    ++own;
  }
  return own;
}

double Step::Number(size_t index) const {
  auto number = NumberIn(Word(index));
  if (!number) Fail(Word(index) + " is no number");
  return *number;
}

void Step::Fail(std::string_view why) const {
  throw std::runtime_error(fmt::format("line {}: {}: {}\n{}", line, Trim(text), why, DescribeScreen()));
}

void Step::Miss(std::string_view why) const {
  if (isQuestion) throw NotSo();
  Fail(why);
}

Task<> Step::WaitFor(std::function<bool()> condition) const {
  double end = Time::Now(Clock::Unscaled) + within;
  bool holds = false;
  // The condition comes before the clock, so one that comes true at the last look still counts.
  co_await Until([&] { return (holds = condition()) || Time::Now(Clock::Unscaled) >= end; });
  if (!holds) Miss(fmt::format("waited for {} seconds", within));
}

Task<> SettleAsync(Step step) {
  double busyAt = Time::Now(Clock::Unscaled);
  co_await step.WaitFor([&] {
    // A busy frame starts the half second anew: busy until 3.4, it settles at 3.9 at the earliest.
    if (!IsAtRest()) busyAt = Time::Now(Clock::Unscaled);
    return Time::Now(Clock::Unscaled) - busyAt >= 0.5;
  });
}

bool AddSteps(std::vector<StepForm> forms) {
  std::ranges::move(forms, std::back_inserter(Forms()));
  return true;
}

std::function<Task<>(Step)> AtOnce(std::function<void(const Step&)> action) {
  return [action = std::move(action)](const Step& step) {
    action(step);
    return Task<>::FromResult();
  };
}

bool AddClosingStep(int rank, StepForm closing) {
  ClosingForms().emplace(rank, std::move(closing));
  return true;
}

std::vector<const StepForm*> ClosingSteps() {
  std::vector<const StepForm*> forms;
  for (auto& [rank, form] : ClosingForms()) forms.push_back(&form);
  return forms;
}

std::vector<std::string> WordsOf(std::string_view line) {
  std::vector<std::string> words;
  for (size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != line.npos;) {
    if (line[at] == '#') break;
    bool quoted = line[at] == '"';
    auto end = quoted ? line.find('"', ++at) : line.find_first_of(" \t\r", at);
    if (quoted && end == line.npos) throw std::invalid_argument("a quote is missing");
    // An unquoted last word has npos for its end: substr cuts the length to what is left, and min
    // keeps the next search inside the line.
    words.emplace_back(line.substr(at, end - at));
    at = std::min(end, line.size()) + (quoted ? 1 : 0);
  }
  return words;
}

std::optional<double> NumberIn(std::string_view word) {
  if (word.starts_with('+')) word.remove_prefix(1);
  double number = 0;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
  return number;
}

const StepForm& FormOf(const std::vector<std::string>& words) {
  // An empty optional sorts below 0, so a form that fits beats those that don't; among equals
  // max_element takes the one added first.
  auto best = std::ranges::max_element(Forms(), {}, [&](auto& one) { return FitOf(one.form, words); });
  if (best != Forms().end() && FitOf(best->form, words)) return *best;
  std::string alike;
  for (auto& one : Forms())
    if (one.form.substr(0, one.form.find(' ')) == words.front()) alike += fmt::format("\n  {}", one.form);
  throw std::invalid_argument(alike.empty() ? "unknown step" : "it fits none of" + alike);
}

Task<> PlayLineAsync(Step step, std::string line) {
  step.words = WordsOf(line);
  step.text += ": " + line;
  auto& form = FormOf(step.words);
  step.within = form.within;
  return form.play(std::move(step));
}

}  // namespace Korvane
