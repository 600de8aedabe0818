/*
 * Registers the decoder of timeline files and works out how much a clip counts at a moment.
 */
#include "engine/timeline/timeline.h"

#include "engine/reflect/json.h"

namespace engine {
namespace {

[[maybe_unused]] const bool timelineRegistered =
    RegisterAssetDecoder(AssetKind::Timeline, ".timeline.json", [](std::string_view bytes, auto&) {
      auto timeline = std::make_shared<Timeline>();
      ReadJson(bytes, TypeOf<Timeline>(), timeline.get());
      return timeline;
    });

}  // namespace

float TimelineClip::WeightAt(double time) const {
  if (time < Start || time >= End()) return 0;
  auto since = static_cast<float>(time - Start), left = static_cast<float>(End() - time);
  // With Start 1 and a BlendIn of 0.5, the weight at 1.25 is 0.25 / 0.5 = 0.5. Where both blends
  // overlap, the smaller counts.
  float in = BlendIn > 0 ? std::min(1.0f, since / BlendIn) : 1;
  float out = BlendOut > 0 ? std::min(1.0f, left / BlendOut) : 1;
  return std::min(in, out);
}

}  // namespace engine
