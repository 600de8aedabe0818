/*
 * Builds the body of a figure out of round solids, by its look and its pose. PoseFor turns an act
 * and its progress into pose values. AddFigure then adds a person or a creature, which returns a
 * frame; headwear and backwear are put on by that frame, and at last the whole is tipped over for
 * a fall or a blow. AddPerson and HandOf share the same arms, so both reckon the hand alike.
 */
#include "engine/figures/figure_body.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/text.h"
#include "engine/draw/camera.h"
#include "engine/figures/figure_parts.h"

namespace engine {
namespace {

using glm::vec3;

// The middle of the head, not its top. With the ball of hair above it, it ends at 1.27 + 0.18 +
// 0.82 * 0.42 = 1.79 when there is no bounce, just within the 1.8 units of a figure.
constexpr float headHeight = 1.27f, headRadius = 0.42f;

// Index 0 is the left arm, 1 the right one, which holds and strikes. Each step mixes the right
// hand from where the one before left it, so their order matters: walk, cheer, weapon, swing.
struct Arms {
  vec3 shoulder[2], hand[2];

  Arms(const FigurePose& pose, float bounce) {
    float walk = Wave(pose.step) * pose.pace;
    for (int i : {0, 1}) {
      float side = i == 0 ? -1.0f : 1.0f;
      shoulder[i] = {side * 0.22f, 0.80f + bounce, 0};
      // The opposite sign to the foot on this side in AddPerson, so arms and legs swing crosswise.
      float forward = side * walk;
      vec3 hanging{side * (0.38f + 0.02f * Wave(pose.time * 0.4f)), 0.52f, forward * 0.22f + 0.03f};
      vec3 raised{side * 0.40f, 1.28f, 0.10f};
      hand[i] = glm::mix(hanging, raised, pose.cheer);
    }
    // Only 0.6 of the way, so that an armed hand still swings a little with the walk.
    if (pose.armed) hand[1] = glm::mix(hand[1], vec3(0.42f, 0.64f, 0.20f), 0.6f);
    if (pose.swing < 0) hand[1] = glm::mix(hand[1], vec3(0.46f, 1.12f, -0.28f), -pose.swing);
    // At 1 this place replaces the others altogether; at 0.5 the hand is halfway there.
    if (pose.swing > 0) hand[1] = glm::mix(hand[1], vec3(0.02f, 0.66f, 0.56f), pose.swing);
    // Comes last, since the places above are given without the bounce; the shoulders have it
    // already.
    for (auto& each : hand) each.y += bounce;
  }
};

void AddHair(Solids& solids, const FigureLook& look, vec3 head, const FigurePose& pose) {
  if (look.HairStyle == HairStyle::None) return;
  auto hair = look.Hair;
  float sway = Wave(pose.step + 0.1f) * 0.05f * pose.pace;
  solids.Ball(head + vec3(0, 0.08f, -0.07f), headRadius * 1.02f, hair);
  // Under a hat the upper ball of hair is left out and the fringe lies flatter, 0.08 instead of
  // 0.27 forwards, so that they don't stick out through it.
  bool hasHat = IsHat(look.Head);
  if (!hasHat) {
    solids.Ball(head + vec3(0, 0.18f, -0.07f), headRadius * 0.82f, hair);  // seen from above
    solids.Patch(head, headRadius * 1.01f, {0, 0.76f, 0.65f}, {0.33f, 0.22f}, hair);
  }
  // Over the forehead.
  float fringe = hasHat ? 0.08f : 0.27f;
  solids.Limb(head + vec3(-0.30f, 0.19f, 0.20f), 0.12f, head + vec3(-0.05f, 0.30f, fringe), 0.12f, hair);
  solids.Limb(head + vec3(0.30f, 0.17f, 0.20f), 0.12f, head + vec3(0.04f, 0.30f, fringe), 0.13f, hair);
  switch (look.HairStyle) {
    case HairStyle::Long:
      solids.Limb(head + vec3(0, -0.05f, -0.22f), 0.30f, head + vec3(sway, -0.52f, -0.26f), 0.20f, hair);
      for (float side : {-1.0f, 1.0f})
        solids.Limb(head + vec3(side * 0.38f, 0.06f, 0.06f), 0.09f,
                    head + vec3(side * 0.38f + sway, -0.34f, 0.05f), 0.05f, hair);
      break;
    case HairStyle::Tails:
      for (float side : {-1.0f, 1.0f}) {
        solids.Ball(head + vec3(side * 0.42f, 0.16f, -0.08f), 0.09f, look.Accent);
        solids.Limb(head + vec3(side * 0.52f, 0.10f, -0.10f), 0.13f,
                    head + vec3(side * 0.60f + sway, -0.36f, -0.12f), 0.05f, hair);
      }
      break;
    case HairStyle::Spiky:
      // The outer spikes end lower: at -0.8 the tip is 0.50 above the middle of the head, at 0.25
      // it is 0.57.
      for (float at : {-0.8f, -0.3f, 0.25f, 0.75f})
        solids.Limb(head + vec3(at * 0.3f, 0.36f, -0.06f), 0.15f,
                    head + vec3(at * 0.62f, 0.60f - std::abs(at) * 0.12f, -0.12f), 0.02f, hair);
      break;
    case HairStyle::Bun:
      solids.Ball(head + vec3(0, 0.50f, -0.14f), 0.17f, hair);
      solids.Ball(head + vec3(0, 0.40f, -0.10f), 0.12f, look.Accent);
      break;
    case HairStyle::Bob:
      for (float side : {-1.0f, 1.0f})
        solids.Limb(head + vec3(side * 0.32f, 0.14f, -0.06f), 0.16f, head + vec3(side * 0.38f, -0.2f, -0.06f),
                    0.18f, hair);
      break;
    case HairStyle::Ponytail:
      solids.Ball(head + vec3(0.2f, 0.42f, -0.22f), 0.1f, look.Accent);
      solids.Limb(head + vec3(0.38f, 0.42f, -0.3f), 0.19f, head + vec3(0.56f + sway, -0.3f, -0.4f), 0.05f,
                  hair);
      break;
    case HairStyle::Curls:
      // Radians from the top of the head; 1.9 is about 109 degrees, so the lowest curls end just
      // below its middle and leave the cheeks free.
      for (float angle : {-1.9f, -1.15f, -0.4f, 0.4f, 1.15f, 1.9f})
        solids.Ball(head + vec3(std::sin(angle) * 0.42f, std::cos(angle) * 0.42f, -0.08f), 0.18f, hair);
      break;
    default:
      break;
  }
}

FigureFrame AddPerson(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float bounce = Bounce(pose), walk = Wave(pose.step) * pose.pace;
  auto shoes = Dim(look.Accent, 0.55f), trousers = Dim(look.Outfit, 0.6f);
  for (float side : {-1.0f, 1.0f}) {
    float forward = -side * walk;
    // Cutting off the lower half of the wave keeps the foot on the ground for that half of the
    // step. The other foot is half a turn later, and at pace 0 both stand at 0.10.
    vec3 foot{side * 0.14f,
              0.10f + std::max(0.0f, Wave(pose.step + (side > 0 ? 0.0f : 0.5f) + 0.25f)) * 0.13f * pose.pace,
              forward * 0.26f};
    solids.Limb({side * 0.12f, 0.42f + bounce, 0}, 0.11f, foot + vec3(0, 0.06f, 0), 0.09f, trousers);
    solids.Limb(foot, 0.10f, foot + vec3(0, -0.01f, 0.09f), 0.09f, shoes);
  }
  if (look.Skirt) solids.Limb({0, 0.36f + bounce, 0}, 0.29f, {0, 0.66f + bounce, 0}, 0.16f, look.Outfit);
  solids.Limb({0, 0.50f + bounce, 0}, 0.22f, {0, 0.78f + bounce, 0}, 0.18f, look.Outfit);
  solids.Patch({0, 0.62f + bounce, 0}, 0.225f, {0, 0.25f, 1}, {0.09f, 0.09f}, look.Accent);

  Arms arms(pose, bounce);
  for (int i : {0, 1}) {
    solids.Limb(arms.shoulder[i], 0.09f, arms.hand[i], 0.075f, Dim(look.Outfit, 0.92f));
    solids.Ball(arms.hand[i], 0.08f, look.Skin);
  }
  // Moves more than the body, so that the head nods a little on it.
  vec3 head{0, headHeight + bounce * 1.4f, 0.02f};
  solids.Ball(head, headRadius, look.Skin);
  if (look.Glasses)
    for (float side : {-1.0f, 1.0f}) {
      // The white patch gets the smaller size and the larger radius, which leaves a dark rim of
      // 0.025 around it.
      solids.Patch(head, headRadius * 0.96f, {side * 0.38f, -0.06f, 0.93f}, {0.15f, 0.15f}, figureDark);
      solids.Patch(head, headRadius * 0.98f, {side * 0.38f, -0.06f, 0.93f}, {0.125f, 0.125f}, figureWhite);
    }
  AddGentleEyes(solids, head, headRadius, look.Eyes);
  if (look.Beard)
    for (float side : {-1.0f, 1.0f})
      solids.Limb(head + vec3(side * 0.27f, -0.27f, 0.16f), 0.08f, head + vec3(side * 0.04f, -0.37f, 0.26f),
                  0.14f, look.Hair);
  for (float side : {-1.0f, 1.0f})
    solids.Patch(head, headRadius, {side * 0.6f, -0.32f, 0.78f}, {0.06f, 0.035f},
                 Lerp(look.Skin, {1, 0.4f, 0.4f}, 0.45f));
  AddHair(solids, look, head, pose);
  return {head, headRadius, {0, 0.8f + bounce, -0.2f}};
}

}  // namespace

// The words are sought anywhere in the name, and the first in the list wins, not the first in the
// name: "Attack_Hit" is Hurt, as "hit" stands before "attack". A name without such a word gives
// Stand.
FigureAct ActNamed(std::string_view animation) {
  constexpr std::pair<std::string_view, FigureAct> words[] = {
      {"die", FigureAct::Die},       {"dead", FigureAct::Die},      {"death", FigureAct::Die},
      {"damage", FigureAct::Hurt},   {"hit", FigureAct::Hurt},      {"stun", FigureAct::Hurt},
      {"attack", FigureAct::Strike}, {"shoot", FigureAct::Strike},  {"shot", FigureAct::Strike},
      {"skill", FigureAct::Strike},  {"charge", FigureAct::Strike}, {"swap", FigureAct::Cheer},
      {"special", FigureAct::Cheer}, {"victory", FigureAct::Cheer}, {"change", FigureAct::Cheer},
      {"summon", FigureAct::Cheer},  {"run", FigureAct::Run},       {"move", FigureAct::Run},
      {"walk", FigureAct::Run}};
  auto name = ToLower(std::string(animation));
  for (auto& [word, act] : words)
    if (name.find(word) != name.npos) return act;
  return FigureAct::Stand;
}

void PoseFor(FigureAct act, float part, FigurePose& pose) {
  // A progress beyond 1 holds the end of the act, so one who has died stays down.
  part = std::clamp(part, 0.0f, 1.0f);
  auto wave = std::sin(part * glm::pi<float>());
  // Clears what the last act left behind; time, step, pace and armed belong to others and stay.
  // For a strike, progress 0.2 then gives a swing of -0.5, 0.4 gives -1, 0.5 gives 1, and 0.75
  // gives 0.5.
  pose.swing = pose.hurt = pose.cheer = pose.fall = 0;
  // Draws back, strikes at the middle, and returns.
  if (act == FigureAct::Strike)
    pose.swing = part < 0.4f ? -part / 0.4f : part < 0.5f ? (part - 0.4f) * 20 - 1 : 2 - 2 * part;
  if (act == FigureAct::Hurt) pose.hurt = wave;
  // The arms are fully up from a sixth to five sixths of the act.
  if (act == FigureAct::Cheer) pose.cheer = std::min(1.0f, wave * 2);
  // Lies flat from 0.625 on.
  if (act == FigureAct::Die) pose.fall = std::min(1.0f, part * 1.6f);
}

// Headwear in this list replaces the upper hair and gives way to a prop on the head; other kinds
// do neither.
bool IsHat(Headwear headwear) {
  constexpr Headwear hats[] = {Headwear::Cap, Headwear::Brim, Headwear::Pointed, Headwear::Toque,
                               Headwear::Beret};
  return std::ranges::count(hats, headwear) > 0;
}

void AddFigure(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  // Solids that were there before must not be turned along with this figure.
  auto count = solids.Count();
  auto frame =
      look.Kind == FigureKind::Person ? AddPerson(solids, look, pose) : AddCreature(solids, look, pose);
  AddHeadwear(solids, look, frame);
  AddBackwear(solids, look, pose, frame);
  // Radians: a full fall is about 83 degrees, a blow at most 20.
  float back = pose.fall * 1.45f + pose.hurt * 0.35f;
  float leap = look.Kind == FigureKind::Person ? 0 : 0.5f * pose.cheer;  // creatures raise no arms
  if (back == 0 && leap == 0) return;
  // The turn is about the x axis through the feet; the minus sends the head towards -z, onto its
  // back.
  auto turned = glm::rotate(glm::mat4(1), -back, vec3(1, 0, 0));
  // Set after the turn, so it lifts straight up; a fallen body would otherwise lie half in the
  // ground.
  turned[3].y = 0.2f * pose.fall + leap;
  solids.Transform(turned, count);
}

glm::quat LeanBack(Layer layer) {
  constexpr float steepest = 38;  // degrees
  auto* viewer = Camera::Showing(layer);
  if (!viewer) return {1, 0, 0, 0};
  // The clamp keeps asin defined if rounding makes the vector a little too long. A viewer who
  // looks 60 degrees down gives a lean of 22; one who looks up gives none.
  float pitch = glm::degrees(std::asin(std::clamp(-viewer->Host().Forward().y, -1.0f, 1.0f)));
  return glm::angleAxis(glm::radians(std::max(0.0f, pitch - steepest)), viewer->Host().Right());
}

glm::vec3 HandOf(const FigureLook& look, const FigurePose& pose) {
  if (look.Kind != FigureKind::Person) return {0.45f, 0.7f, 0.25f};
  return Arms(pose, Bounce(pose)).hand[1];
}

}  // namespace engine
