/*
 * Turns the text of a script into nested passages. LinesOfScript makes numbered lines of words;
 * ScriptReader first collects the habits, which are the blocks opened by "to", and then reads the
 * statements recursively, while TakeStatement cuts them off the front together with their blocks.
 * Where a line fits a habit's name, the habit's lines are read in its place. A refused line throws
 * std::invalid_argument with its number and text.
 */
#include "app/journey/script.h"

#include <fmt/ranges.h>

#include <span>

#include "engine/core/text.h"

namespace Korvane {
namespace {

struct ScriptLine {
  int number;
  std::string text;
  std::vector<std::string> words;

  [[noreturn]] void Refuse(std::string_view why) const {
    throw std::invalid_argument(fmt::format("line {}: {}: {}", number, Trim(text), why));
  }
  // Only a line of this single word counts, so "end" closes a block and "end now" doesn't.
  bool Is(std::string_view word) const { return words.size() == 1 && words[0] == word; }
  // Reads words[0], so the line must have a word; LinesOfScript drops the empty ones.
  bool OpensBlock() const {
    constexpr std::string_view openers[] = {"to", "if", "unless", "while", "until", "repeat"};
    return std::ranges::count(openers, words[0]) > 0;
  }
  // Takes "LEAD NUMBER" off its end.
  std::optional<double> TakeEnding(std::string_view lead) {
    auto leadWords = Split(lead, ' ');
    // At least one word has to remain before the ending. With the lead "within", "tap Shop within
    // 5" gives 5 and leaves "tap Shop", while "within 5" alone stays whole.
    if (words.size() < leadWords.size() + 2) return std::nullopt;
    auto start = words.end() - std::ssize(leadWords) - 1;
    auto number = NumberIn(words.back());
    if (!number || !std::equal(leadWords.begin(), leadWords.end(), start)) return std::nullopt;
    words.erase(start, words.end());
    return number;
  }
};

using ScriptLines = std::span<const ScriptLine>;

std::vector<ScriptLine> LinesOfScript(std::string_view text) {
  std::vector<ScriptLine> lines;
  int number = 0;
  for (auto& written : Split(text, '\n')) {
    // Blank lines are counted too, though they are dropped below, so the numbers in messages agree
    // with the script.
    ScriptLine line{++number, written, {}};
    try {
      line.words = WordsOf(written);
    } catch (const std::invalid_argument& error) {
      line.Refuse(error.what());
    }
    if (!line.words.empty()) lines.push_back(std::move(line));
  }
  return lines;
}

// The place of the first such line that is in no block which these lines open; their number for none.
size_t PlaceOutsideBlocks(ScriptLines lines, std::string_view word) {
  int depth = 0;
  for (size_t i = 0; i < lines.size(); ++i) {
    // Tested before the depth changes, so the "end" of the surrounding block is found at depth 0.
    // In "if A", "end", "end" the second "end" is the one, at place 2.
    if (depth == 0 && lines[i].Is(word)) return i;
    depth += lines[i].OpensBlock() - lines[i].Is("end");
  }
  return lines.size();
}

// Takes the first line off, and the block that it opens; gives the lines within that block.
ScriptLines TakeStatement(ScriptLines& lines) {
  auto& head = lines.front();
  lines = lines.subspan(1);
  if (!head.OpensBlock()) return {};
  size_t end = PlaceOutsideBlocks(lines, "end");
  if (end == lines.size()) head.Refuse("it has no end");
  // Gives the lines before the "end" and moves the caller on to the line after it. The "end"
  // itself is in neither.
  return std::exchange(lines, lines.subspan(end + 1)).first(end);
}

class ScriptReader {
 public:
  // All habits are known before Read begins, so a script may use one above the place where it is
  // written. The spans point into the caller's lines, which must outlive the reader.
  ScriptReader(ScriptLines lines, Journey* journey) : _journey(journey) {
    while (!lines.empty()) {
      auto& head = lines.front();
      auto inner = TakeStatement(lines);
      if (head.words[0] == "to") _habits.push_back({{head.words.begin() + 1, head.words.end()}, inner});
    }
  }

  std::vector<Passage> Read(ScriptLines lines, int depth) const {
    std::vector<Passage> passages;
    while (!lines.empty()) {
      auto& head = lines.front();
      auto inner = TakeStatement(lines);
      bool isOutermost = head.words[0] == "to" || head.Is("restart") || head.Is("close");
      // The lines of a habit are read at a depth above 0 as well, so a habit can't hold these
      // either.
      if (depth > 0 && isOutermost) head.Refuse("it can't be in a block");
      // A habit that uses itself would be put in without end. The limit counts nested blocks too,
      // since each level of reading adds 1.
      if (depth > deepest) head.Refuse("a habit names itself");
      if (head.words[0] != "to") passages.push_back(ReadStatement(head, inner, depth + 1));
    }
    return passages;
  }

 private:
  struct Habit {
    std::vector<std::string> name;
    ScriptLines lines;
  };
  static constexpr int deepest = 30, usualMostRounds = 30;

  // The head is a copy, as its words are changed below.
  Passage ReadStatement(ScriptLine head, ScriptLines inner, int depth) const {
    Passage passage{.step = {_journey, head.number, head.text, head.words}};
    // Tried first, so a habit takes precedence over a form that the same words would fit.
    if (auto lines = LinesOfHabit(head)) {
      passage.kind = Passage::Kind::Habit;
      passage.body = Read(*lines, depth);
    } else if (head.words[0] == "repeat") {
      auto rounds = head.words.size() == 2 ? NumberIn(head.words[1]) : std::nullopt;
      if (!rounds) head.Refuse("it is written: repeat NUMBER");
      passage.kind = Passage::Kind::Repeat;
      passage.rounds = static_cast<int>(*rounds);
      passage.body = Read(inner, depth);
    } else if (head.OpensBlock()) {
      // The condition is read as an ordinary "expect" step: "while X at most 5" becomes "expect X"
      // with 5 rounds. The words "if" and "while" want a yes, "unless" and "until" a no.
      auto opener = std::exchange(head.words[0], "expect");
      bool isLoop = opener == "while" || opener == "until";
      passage.kind = isLoop ? Passage::Kind::Loop : Passage::Kind::Choice;
      passage.wantedAnswer = opener == "if" || opener == "while";
      // Taken off before ReadStep looks for "within", so "at most" has to stand last when a line
      // has both.
      if (isLoop) passage.rounds = static_cast<int>(head.TakeEnding("at most").value_or(usualMostRounds));
      // Must be set before ReadStep, where it makes the usual waiting time 0.
      passage.step.isQuestion = true;
      ReadStep(head, passage);
      // Only a choice is divided. The search skips inner blocks, so an "otherwise" there stays
      // with its own "if"; without one, the body takes all lines.
      size_t fork = isLoop ? inner.size() : PlaceOutsideBlocks(inner, "otherwise");
      passage.body = Read(inner.first(fork), depth);
      if (fork < inner.size()) passage.otherwise = Read(inner.subspan(fork + 1), depth);
    } else {
      ReadStep(head, passage);
    }
    return passage;
  }

  static void ReadStep(ScriptLine line, Passage& passage) {
    // Comes off before the form is sought, which then sees only the step's own words.
    auto within = line.TakeEnding("within");
    try {
      passage.form = &FormOf(line.words);
    } catch (const std::invalid_argument& error) {
      line.Refuse(error.what());
    }
    passage.step.words = line.words;
    passage.step.within = within.value_or(passage.step.isQuestion ? 0 : passage.form->within);
  }

  // With the line's words in place of the capitals of the habit's name.
  std::optional<std::vector<ScriptLine>> LinesOfHabit(const ScriptLine& line) const {
    // The first habit that fits is taken, in the order of the script.
    for (auto& [name, written] : _habits) {
      if (!FitOf(fmt::format("{}", fmt::join(name, " ")), line.words)) continue;
      // Copied, so that the habit stays as written for its next use. The copies keep their line
      // numbers, so a message points into the habit.
      std::vector<ScriptLine> lines(written.begin(), written.end());
      for (size_t i = 0; i < name.size(); ++i) {
        // Words that are alike are the fixed part of the name. With the habit "buy ITEM" and the
        // line "buy Sword", only ITEM is replaced, also inside longer words: "ITEM/Price" becomes
        // "Sword/Price".
        if (name[i] == line.words[i]) continue;
        for (auto& inner : lines) {
          inner.text = ReplaceAll(inner.text, name[i], line.words[i]);
          for (auto& word : inner.words) word = ReplaceAll(word, name[i], line.words[i]);
        }
      }
      return lines;
    }
    return std::nullopt;
  }

  Journey* _journey;
  std::vector<Habit> _habits;
};

}  // namespace

std::vector<Passage> ReadScript(std::string_view text, Journey* journey) {
  // Held here until the reading is over, since the reader and its habits only refer to these
  // lines.
  auto lines = LinesOfScript(text);
  return ScriptReader(lines, journey).Read(lines, 0);
}

}  // namespace Korvane
