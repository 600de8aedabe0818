/*
 * Builds eyes, hats and things worn on the back from a few simple solids, added to the caller's
 * Solids. Hats are measured in head radii from the middle of the head and so grow with it, while
 * things on the back are set at fixed distances from the frame's back point. Up is positive y, and
 * the face looks towards positive z. Nothing is kept between calls: movement comes from the pose
 * alone, which only the things on the back receive.
 */
#include "engine/figures/figure_parts.h"

namespace engine {

using glm::vec3;

void AddGentleEyes(Solids& solids, vec3 center, float radius, Color color, float height) {
  for (float side : {-1.0f, 1.0f}) {
    solids.Patch(center, radius, {side * 0.36f, height, 0.93f}, glm::vec2(0.15f, 0.23f) * radius, color);
    // The glint lies on a slightly larger ball, so it shows in front of the eye. Its shift of 0.05
    // isn't multiplied by side, which puts both glints on the same side, as if from one light.
    solids.Patch(center, radius * 1.04f, {side * 0.36f + 0.05f, height + 0.09f, 0.93f},
                 glm::vec2(0.055f, 0.07f) * radius, figureWhite);
  }
}

void AddHeadwear(Solids& solids, const FigureLook& look, const FigureFrame& frame) {
  // In radii of the head, from its middle.
  auto limb = [&](vec3 from, float fromRadius, vec3 to, float toRadius, Color color) {
    // Offsets and thicknesses scale alike: with a head radius of 0.5, a point at height 1 lies 0.5
    // above the middle, on top of the head.
    float unit = frame.headRadius;
    solids.Limb(frame.head + from * unit, fromRadius * unit, frame.head + to * unit, toRadius * unit, color);
  };
  auto ball = [&](vec3 center, float radius, Color color) { limb(center, radius, center, radius, color); };
  switch (look.Head) {
    case Headwear::None:
      break;
    case Headwear::Crown:
      // The square of at lowers both outer points equally: they end at 1.59, the middle one at
      // 1.75.
      for (float at : {-1.0f, 0.0f, 1.0f})
        limb({at * 0.4f, 1, 0.2f}, 0.22f, {at * 0.62f, 1.75f - 0.16f * at * at, 0.2f}, 0.05f, figureGold);
      limb({-0.46f, 0.98f, 0.4f}, 0.17f, {0.46f, 0.98f, 0.4f}, 0.17f, Dim(figureGold, 0.88f));
      // The jewel reaches 0.73 forward and the band only 0.57, so it stands out from it.
      ball({0, 1.06f, 0.6f}, 0.13f, {0.9f, 0.15f, 0.25f});
      break;
    case Headwear::Horns:
      for (float side : {-1.0f, 1.0f}) {
        limb({side * 0.6f, 0.7f, 0.15f}, 0.25f, {side * 1.1f, 1.1f, 0.2f}, 0.18f, look.Accent);
        // Starts with the point and thickness the first piece ended with; change them together or
        // the horn breaks at its bend.
        limb({side * 1.1f, 1.1f, 0.2f}, 0.18f, {side * 0.95f, 1.75f, 0.3f}, 0.03f, look.Accent);
      }
      break;
    case Headwear::Leaves:
      for (float at : {-1.0f, 0.0f, 1.0f})
        limb({at * 0.15f, 0.9f, 0.15f}, 0.1f, {at * 0.62f, 1.45f - 0.25f * at * at, 0.2f}, 0.24f,
             {0.62f, 0.88f, 0.3f});
      break;
    case Headwear::Flower:
      for (int petal = 0; petal < 5; ++petal) {
        // Wave a quarter turn on is a cosine, so the petals stand on a circle of 0.26, the first
        // one at the top.
        float turn = static_cast<float>(petal) / 5;
        ball({-0.6f + 0.26f * Wave(turn), 0.8f + 0.26f * Wave(turn + 0.25f), 0.7f}, 0.19f, look.Accent);
      }
      ball({-0.6f, 0.86f, 0.95f}, 0.14f, figureGold);
      break;
    case Headwear::Cap:
      limb({-0.35f, 0.85f, 0.3f}, 0.5f, {0.35f, 0.85f, 0.3f}, 0.5f, look.Outfit);
      limb({-0.55f, 0.52f, 0.95f}, 0.15f, {0.55f, 0.52f, 0.95f}, 0.15f, Dim(look.Outfit, 0.5f));
      ball({0, 0.92f, 0.85f}, 0.15f, look.Accent);
      break;
    case Headwear::Brim:
      ball({0, 0.95f, 0.2f}, 0.58f, look.Accent);
      // A straight bar across the front, reaching 1.3 + 0.17 = 1.47 head radii to each side.
      limb({-1.3f, 0.66f, 0.7f}, 0.17f, {1.3f, 0.66f, 0.7f}, 0.17f, Dim(look.Accent, 0.88f));
      break;
    case Headwear::Pointed:
      limb({0, 0.85f, 0.3f}, 0.52f, {0.55f, 1.58f, 0.1f}, 0.08f, look.Outfit);
      limb({-1.15f, 0.62f, 0.7f}, 0.16f, {1.15f, 0.7f, 0.7f}, 0.16f, Dim(look.Outfit, 0.8f));
      break;
    case Headwear::Toque:
      for (float at : {-0.5f, 0.5f, 0.0f}) ball({at, 1.16f - 0.3f * at * at, 0.25f}, 0.4f, figureWhite);
      limb({-0.45f, 0.8f, 0.6f}, 0.24f, {0.45f, 0.8f, 0.6f}, 0.24f, Dim(figureWhite, 0.94f));
      break;
    case Headwear::Beret:
      limb({-0.65f, 0.78f, 0.45f}, 0.36f, {0.45f, 1, 0.45f}, 0.3f, look.Accent);
      ball({-0.15f, 1.3f, 0.4f}, 0.1f, look.Accent);
      break;
    case Headwear::Band:
      limb({-0.7f, 0.5f, 0.95f}, 0.13f, {0.7f, 0.5f, 0.95f}, 0.13f, look.Accent);
      // The loose end of the band, on one side only, widening as it falls behind the head.
      limb({-0.95f, 0.45f, 0}, 0.1f, {-1.45f, 0.1f, -0.3f}, 0.16f, look.Accent);
      break;
    case Headwear::Goggles:
      for (float side : {-1.0f, 1.0f}) {
        ball({side * 0.36f, 0.72f, 0.8f}, 0.32f, {0.42f, 0.3f, 0.2f});
        // The lens reaches 1.16 forward and its rim 1.12, so the colour shows through in front.
        ball({side * 0.36f, 0.76f, 0.95f}, 0.21f, look.Accent);
      }
      break;
    case Headwear::Ribbon:
      for (float side : {-1.0f, 1.0f})
        limb({0, 1.05f, 0.4f}, 0.1f, {side * 0.58f, 1.2f, 0.4f}, 0.28f, look.Accent);
      break;
    case Headwear::Feelers:
      for (float side : {-1.0f, 1.0f}) {
        limb({side * 0.3f, 0.9f, 0.2f}, 0.05f, {side * 0.65f, 1.55f, 0.3f}, 0.05f, figureDark);
        ball({side * 0.68f, 1.62f, 0.34f}, 0.18f, look.Accent);
      }
      break;
  }
}

void AddBackwear(Solids& solids, const FigureLook& look, const FigurePose& pose, const FigureFrame& frame) {
  auto back = frame.back;
  switch (look.Back) {
    case Backwear::None:
      break;
    case Backwear::Cape:
      // Standing still, the hem hangs 0.42 down and 0.1 back; at pace 1 it streams out to 0.27
      // down and 0.35 back. Its two ends, 0.2 thick and 0.2 off the middle, just touch and leave
      // no gap.
      for (float side : {-1.0f, 1.0f})
        solids.Limb(back + vec3(side * 0.08f, 0, 0), 0.15f,
                    back + vec3(side * 0.2f, -0.42f + 0.15f * pose.pace, -0.1f - 0.25f * pose.pace), 0.2f,
                    Dim(look.Outfit, 0.78f));
      break;
    case Backwear::Pack:
      solids.Limb(back + vec3(0, -0.06f, -0.14f), 0.22f, back + vec3(0, -0.26f, -0.14f), 0.24f,
                  {0.6f, 0.42f, 0.26f});
      solids.Limb(back + vec3(-0.32f, 0.1f, -0.2f), 0.1f, back + vec3(0.32f, 0.1f, -0.2f), 0.1f, look.Accent);
      break;
    case Backwear::Wings:
      // Two feathers a side, the upper one longer: 0.7 sideways against 0.56. They share one wave,
      // so the tips rise and sink together.
      for (float side : {-1.0f, 1.0f})
        for (float rise : {0.3f, -0.05f})
          solids.Limb(
              back, 0.05f,
              back + vec3(side * (0.58f + rise * 0.4f), rise + 0.05f * Wave(pose.time * 1.5f), -0.14f), 0.17f,
              Lerp(look.Accent, figureWhite, 0.5f));
      break;
    case Backwear::Spikes:
      // Each way is about 1 long and isn't normalized; a longer one would give a longer spike,
      // further out.
      for (vec3 way : {vec3(-0.8f, 0.6f, 0), vec3(0.8f, 0.6f, 0), vec3(0, 1, -0.1f),
                       vec3(-0.45f, 0.6f, -0.7f), vec3(0.45f, 0.6f, -0.7f)})
        solids.Limb(back + way * 0.2f, 0.12f, back + way * 0.66f, 0.015f, look.Accent);
      break;
    case Backwear::Wheel:
      for (int spoke = 0; spoke < 8; ++spoke) {
        // The time term turns the whole wheel, one round in about 8.3 units of pose time. The
        // spokes start 0.4 from the hub, so the middle stays open.
        float turn = static_cast<float>(spoke) / 8 + pose.time * 0.12f;
        vec3 out{Wave(turn), Wave(turn + 0.25f), 0}, hub = back + vec3(0, 0.1f, -0.3f);
        solids.Limb(hub + out * 0.4f, 0.09f, hub + out * 0.82f, 0.14f, look.Outfit);
      }
      break;
    case Backwear::Chain:
      for (float link : {1.0f, 2.0f, 3.0f})
        solids.Ball(back + vec3(0.17f * link, -0.2f * link, 0.1f), 0.08f, look.Accent);
      // Its centre is about 0.31 from the last link's, less than the 0.32 of both radii together,
      // so the weight touches the chain.
      solids.Ball(back + vec3(0.72f, -0.82f, 0.14f), 0.24f, look.Outfit);
      break;
  }
}

}  // namespace engine
