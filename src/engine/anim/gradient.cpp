/*
 * Blends the colours of sorted keys at a given time, and reads and writes them as text.
 */
#include "engine/anim/gradient.h"

#include "engine/anim/key_text.h"

namespace engine {

Color Gradient::At(float time) const {
  if (Keys.empty()) return Color::white;
  auto next =
      std::upper_bound(Keys.begin(), Keys.end(), time, [](float t, auto& key) { return t < key.Time; });
  if (next == Keys.begin()) return next->Color;
  auto& last = *std::prev(next);
  if (next == Keys.end()) return last.Color;
  // With "0.5 red, 1 #FF000000" the share at 0.75 is 0.5. The next key is strictly later, so the
  // divisor is above 0.
  return Lerp(last.Color, next->Color, (time - last.Time) / (next->Time - last.Time));
}

bool Gradient::Parse(std::string_view text, Gradient& gradient) {
  std::vector<Key> keys;
  for (auto& words : SplitKeys(text)) {
    auto& key = keys.emplace_back();
    // Unlike in a curve, both words are required, so an empty part between two commas fails the
    // whole text.
    if (words.size() != 2 || !ReadNumber(words[0], key.Time) || !Color::Parse(words[1], key.Color))
      return false;
  }
  if (!std::is_sorted(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.Time < b.Time; }))
    return false;
  // The gradient keeps its old keys when anything above fails.
  gradient.Keys = std::move(keys);
  return true;
}

std::string Gradient::Format() const {
  std::string text;
  for (auto& key : Keys)
    text += fmt::format("{}{} {}", text.empty() ? "" : ", ", key.Time, key.Color.Format());
  return text;
}

}  // namespace engine
