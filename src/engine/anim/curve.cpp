#include "engine/anim/curve.h"

namespace engine {

float Curve::At(float time) const {
  if (Keys.empty()) return 0;
  auto next =
      std::upper_bound(Keys.begin(), Keys.end(), time, [](float t, auto& key) { return t < key.Time; });
  if (next == Keys.begin()) return next->Value;
  auto& last = *std::prev(next);
  if (next == Keys.end()) return last.Value;
  float share = (time - last.Time) / (next->Time - last.Time);
  return last.Value + (next->Value - last.Value) * ApplyEase(next->Ease, share);
}

}  // namespace engine
