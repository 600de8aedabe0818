/*
 * Finds the value between keys by binary search, and turns keys into text and back. The search
 * relies on sorted times, which is why Parse refuses keys out of order.
 */
#include "engine/anim/curve.h"

#include "engine/anim/key_text.h"

namespace engine {
namespace {

// The first key strictly later than the time, so of several keys at one time the last one counts.
auto KeyAfter(const std::vector<CurveKey>& keys, float time) {
  return std::upper_bound(keys.begin(), keys.end(), time, [](float t, auto& key) { return t < key.Time; });
}

}  // namespace

float Curve::At(float time) const {
  if (Keys.empty()) return 0;
  auto next = KeyAfter(Keys, time);
  if (next == Keys.begin()) return next->Value;
  auto& last = *std::prev(next);
  if (next == Keys.end()) return last.Value;
  // The next key is strictly later, so the divisor is above 0. For "0 0, 0.4 1.2" at 0.1 the share
  // is 0.25 and the value 0.3.
  float share = (time - last.Time) / (next->Time - last.Time);
  return last.Value + (next->Value - last.Value) * ApplyEase(next->Ease, share);
}

float Curve::StepAt(float time) const {
  if (Keys.empty()) return 0;
  auto next = KeyAfter(Keys, time);
  return next == Keys.begin() ? next->Value : std::prev(next)->Value;
}

bool Curve::Parse(std::string_view text, Curve& curve) {
  std::vector<CurveKey> keys;
  for (auto& words : SplitKeys(text)) {
    auto& key = keys.emplace_back();
    // A lone number becomes a key at time 0.
    if (words.size() == 1 && ReadNumber(words[0], key.Value)) continue;
    if (words.size() < 2 || words.size() > 3) return false;
    if (!ReadNumber(words[0], key.Time) || !ReadNumber(words[1], key.Value)) return false;
    if (words.size() < 3) continue;
    auto ease = TryParseEnum<Ease>(words[2]);
    if (!ease) return false;
    key.Ease = *ease;
  }
  if (!std::is_sorted(keys.begin(), keys.end(), [](auto& a, auto& b) { return a.Time < b.Time; }))
    return false;
  // Reached after the whole text has been read, so a failure leaves the curve as it was.
  curve.Keys = std::move(keys);
  return true;
}

std::string Curve::Format() const {
  std::string text;
  for (auto& key : Keys) {
    text += fmt::format("{}{} {}", text.empty() ? "" : ", ", key.Time, key.Value);
    if (key.Ease != Ease::Linear) text += " " + EnumName(key.Ease);
  }
  return text;
}

}  // namespace engine
