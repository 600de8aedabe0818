#include "engine/figures/figure_body.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/text.h"
#include "engine/draw/camera.h"
#include "engine/figures/figure_colors.h"

namespace engine {
namespace {

using glm::vec3;

constexpr Color dark{0.16f, 0.13f, 0.2f};
float Wave(float turns) { return std::sin(turns * glm::two_pi<float>()); }

// Two eyes on a ball.
void AddEyes(Solids& solids, vec3 center, float radius, Color color, float size = 1, float apart = 0.36f,
             float height = -0.06f) {
  for (float side : {-1.0f, 1.0f}) {
    solids.Patch(center, radius, {side * apart, height, 0.93f}, glm::vec2(0.15f, 0.23f) * radius * size,
                 color);
    solids.Patch(center, radius * 1.02f, {side * apart + 0.05f, height + 0.09f * size, 0.93f},
                 glm::vec2(0.055f, 0.07f) * radius * size, figureWhite);
  }
}

// ── People ──

constexpr float headHeight = 1.27f, headRadius = 0.42f;

struct Arms {
  vec3 shoulder[2], hand[2];

  Arms(const FigurePose& pose, float bounce) {
    float walk = Wave(pose.step) * pose.pace;
    for (int i : {0, 1}) {
      float side = i == 0 ? -1.0f : 1.0f;
      shoulder[i] = {side * 0.22f, 0.80f + bounce, 0};
      float forward = side * walk;
      vec3 hanging{side * (0.38f + 0.02f * Wave(pose.time * 0.4f)), 0.52f, forward * 0.22f + 0.03f};
      vec3 raised{side * 0.40f, 1.28f, 0.10f};
      hand[i] = glm::mix(hanging, raised, pose.cheer);
    }
    if (pose.armed) hand[1] = glm::mix(hand[1], vec3(0.42f, 0.64f, 0.20f), 0.6f);
    if (pose.swing < 0) hand[1] = glm::mix(hand[1], vec3(0.46f, 1.12f, -0.28f), -pose.swing);
    if (pose.swing > 0) hand[1] = glm::mix(hand[1], vec3(0.02f, 0.66f, 0.56f), pose.swing);
    for (auto& each : hand) each.y += bounce;
  }
};

float Bounce(const FigurePose& pose) {
  float breath = 0.012f * Wave(pose.time * 0.45f);
  return breath + std::abs(Wave(pose.step)) * 0.06f * pose.pace;
}

void AddHair(Solids& solids, const FigureLook& look, vec3 head, const FigurePose& pose) {
  if (look.HairStyle == HairStyle::None) return;
  auto hair = look.Hair;
  float sway = Wave(pose.step + 0.1f) * 0.05f * pose.pace;
  solids.Ball(head + vec3(0, 0.08f, -0.07f), headRadius * 1.02f, hair);
  solids.Ball(head + vec3(0, 0.18f, -0.07f), headRadius * 0.82f, hair);  // seen from above
  // Over the forehead.
  solids.Patch(head, headRadius * 1.01f, {0, 0.76f, 0.65f}, {0.33f, 0.22f}, hair);
  solids.Limb(head + vec3(-0.30f, 0.19f, 0.20f), 0.12f, head + vec3(-0.05f, 0.30f, 0.27f), 0.12f, hair);
  solids.Limb(head + vec3(0.30f, 0.17f, 0.20f), 0.12f, head + vec3(0.04f, 0.30f, 0.26f), 0.13f, hair);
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
      for (float at : {-0.8f, -0.3f, 0.25f, 0.75f})
        solids.Limb(head + vec3(at * 0.3f, 0.36f, -0.06f), 0.15f,
                    head + vec3(at * 0.62f, 0.60f - std::abs(at) * 0.12f, -0.12f), 0.02f, hair);
      break;
    case HairStyle::Bun:
      solids.Ball(head + vec3(0, 0.50f, -0.14f), 0.17f, hair);
      solids.Ball(head + vec3(0, 0.40f, -0.10f), 0.12f, look.Accent);
      break;
    default:
      break;
  }
}

void AddPerson(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float bounce = Bounce(pose), walk = Wave(pose.step) * pose.pace;
  auto shoes = Dim(look.Accent, 0.55f), trousers = Dim(look.Outfit, 0.6f);
  for (float side : {-1.0f, 1.0f}) {
    float forward = -side * walk;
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
  vec3 head{0, headHeight + bounce * 1.4f, 0.02f};
  solids.Ball(head, headRadius, look.Skin);
  AddEyes(solids, head, headRadius, look.Eyes);
  for (float side : {-1.0f, 1.0f})
    solids.Patch(head, headRadius, {side * 0.6f, -0.32f, 0.78f}, {0.06f, 0.035f},
                 Lerp(look.Skin, {1, 0.4f, 0.4f}, 0.45f));
  AddHair(solids, look, head, pose);
  if (look.Horns)
    for (float side : {-1.0f, 1.0f})
      solids.Limb(head + vec3(side * 0.24f, 0.36f, 0.06f), 0.09f, head + vec3(side * 0.36f, 0.62f, 0.10f),
                  0.01f, look.Accent);
}

// ── Others ──

void AddBeast(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float bounce = Bounce(pose), walk = pose.pace, lunge = pose.swing * 0.25f;
  auto fur = look.Skin, paws = Dim(look.Skin, 0.72f);
  for (float side : {-1.0f, 1.0f})
    for (float end : {-1.0f, 1.0f}) {
      float forward = Wave(pose.step + (side * end > 0 ? 0.0f : 0.5f)) * 0.2f * walk;
      solids.Limb({side * 0.2f, 0.42f + bounce, end * 0.28f}, 0.12f,
                  {side * 0.2f, 0.11f, end * 0.3f + forward}, 0.10f, paws);
    }
  solids.Limb({0, 0.55f + bounce, -0.3f}, 0.28f, {0, 0.60f + bounce, 0.25f}, 0.30f, fur);
  float wag = Wave(pose.time * 1.6f) * 0.16f;
  solids.Limb({0, 0.68f + bounce, -0.52f}, 0.10f, {wag, 1.02f + bounce, -0.78f}, 0.13f, look.Accent);
  vec3 head{0, 0.98f + bounce, 0.42f + lunge};
  solids.Ball(head, 0.36f, fur);
  solids.Ball(head + vec3(0, -0.12f, 0.28f), 0.15f, Lerp(fur, figureWhite, 0.5f));
  solids.Patch(head + vec3(0, -0.12f, 0.28f), 0.15f, {0, 0.4f, 1}, {0.06f, 0.045f}, dark);
  AddEyes(solids, head, 0.36f, dark, 0.9f, 0.45f, 0.14f);
  for (float side : {-1.0f, 1.0f})
    solids.Limb(head + vec3(side * 0.2f, 0.26f, -0.02f), 0.12f, head + vec3(side * 0.3f, 0.54f, -0.04f),
                0.04f, look.Accent);
}

void AddSlime(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float squash = 0.05f * Wave(pose.time * 0.7f) + 0.12f * Wave(pose.step) * pose.pace - 0.2f * pose.swing;
  float hop = std::max(0.0f, Wave(pose.step)) * 0.25f * pose.pace + std::max(0.0f, pose.swing) * 0.2f;
  vec3 body{0, 0.60f + hop + squash * 0.3f, 0};
  solids.Limb({0, 0.46f + hop, 0}, 0.54f - squash * 0.4f, {0, 0.72f + hop + squash, 0}, 0.42f, look.Skin);
  solids.Limb({0, 1.05f + hop + squash, 0}, 0.14f, {0.06f, 1.32f + hop + squash, -0.04f}, 0.03f, look.Skin);
  solids.Patch(body, 0.47f, {-0.5f, 0.75f, 0.55f}, {0.1f, 0.07f}, figureWhite);
  AddEyes(solids, body, 0.48f, dark, 0.95f, 0.36f, 0.12f);
  solids.Patch(body, 0.48f, {0, -0.14f, 1}, {0.07f, 0.035f}, dark);
}

void AddGhost(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float height = 0.35f + 0.08f * Wave(pose.time * 0.4f);
  auto cloth = Lerp(look.Skin, figureWhite, 0.45f);
  vec3 head{0, 0.86f + height, pose.swing * 0.2f};
  solids.Limb(head + vec3(0, -0.15f, -0.04f), 0.38f, {0.08f * Wave(pose.time * 0.5f), 0.05f + height, -0.4f},
              0.04f, cloth);
  solids.Ball(head, 0.44f, cloth);
  AddEyes(solids, head, 0.44f, dark, 1.15f);
  solids.Patch(head, 0.44f, {0, -0.36f, 0.9f}, {0.07f, 0.09f}, dark);
  for (float side : {-1.0f, 1.0f})
    solids.Limb(head + vec3(side * 0.34f, -0.26f, 0.1f), 0.09f,
                head + vec3(side * 0.5f, -0.3f + 0.3f * pose.swing, 0.36f), 0.07f, cloth);
}

void AddGolem(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float bounce = Bounce(pose), walk = Wave(pose.step) * pose.pace;
  auto stone = Lerp(look.Skin, {0.6f, 0.6f, 0.66f}, 0.55f);
  for (float side : {-1.0f, 1.0f}) {
    solids.Limb({side * 0.24f, 0.42f, 0}, 0.16f, {side * 0.26f, 0.16f, -side * walk * 0.2f}, 0.17f,
                Dim(stone, 0.75f));
    float strike = side > 0 ? pose.swing : 0;
    vec3 fist{side * 0.66f, 0.44f + 0.6f * std::max(0.0f, -strike),
              side * walk * 0.2f + 0.12f + 0.5f * std::max(0.0f, strike)};
    solids.Limb({side * 0.5f, 1.14f + bounce, 0}, 0.17f, fist, 0.2f, Dim(stone, 0.9f));
    solids.Ball(fist, 0.24f, stone);
  }
  solids.Limb({0, 0.72f + bounce, 0}, 0.38f, {0, 1.08f + bounce, 0}, 0.48f, stone);
  solids.Patch({0, 0.95f + bounce, 0}, 0.47f, {0, -0.1f, 1}, {0.13f, 0.13f}, look.Accent);
  vec3 head{0, 1.52f + bounce, 0.14f};
  solids.Ball(head, 0.27f, Dim(stone, 1.06f));
  AddEyes(solids, head, 0.27f, look.Accent, 0.9f, 0.4f, 0);
}

void AddBat(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float height = 0.95f + 0.10f * Wave(pose.time * 0.9f), flap = Wave(pose.time * 2.2f);
  vec3 body{0, height, pose.swing * 0.3f};
  for (float side : {-1.0f, 1.0f}) {
    vec3 elbow = body + vec3(side * 0.56f, 0.12f + 0.26f * flap, -0.06f);
    vec3 tip = body + vec3(side * 0.98f, -0.06f + 0.42f * flap, -0.14f);
    solids.Limb(body + vec3(side * 0.2f, 0, -0.06f), 0.15f, elbow, 0.12f, look.Accent);
    solids.Limb(elbow, 0.12f, tip, 0.03f, look.Accent);
    solids.Limb(body + vec3(side * 0.2f, 0.28f, 0), 0.11f, body + vec3(side * 0.3f, 0.52f, -0.02f), 0.02f,
                look.Skin);
  }
  solids.Ball(body, 0.38f, look.Skin);
  AddEyes(solids, body, 0.38f, dark, 1.05f);
  for (float side : {-1.0f, 1.0f})
    solids.Patch(body, 0.38f, {side * 0.14f, -0.42f, 0.9f}, {0.025f, 0.05f}, figureWhite);
}

void AddMushroom(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float bounce = Bounce(pose), lean = 0.05f * Wave(pose.time * 0.35f) + Wave(pose.step) * 0.08f * pose.pace;
  vec3 stem{0, 0.46f + bounce, 0}, cap{lean, 1.02f + bounce, pose.swing * 0.3f};
  auto pale = Lerp(look.Skin, {1, 0.96f, 0.88f}, 0.75f);
  for (float side : {-1.0f, 1.0f})
    solids.Ball({side * 0.18f, 0.11f, Wave(pose.step) * side * 0.16f * pose.pace}, 0.12f, Dim(pale, 0.75f));
  solids.Limb({0, 0.34f, 0}, 0.32f, stem + vec3(lean * 0.5f, 0.3f, 0), 0.26f, pale);
  AddEyes(solids, stem + vec3(0, 0.05f, 0), 0.32f, dark, 0.95f);
  solids.Limb(cap + vec3(0, -0.10f, -0.02f), 0.54f, cap + vec3(0, 0.22f, -0.04f), 0.34f, look.Outfit);
  for (auto spot :
       {vec3(-0.5f, 0.5f, 0.7f), vec3(0.45f, 0.75f, 0.5f), vec3(0.1f, 0.2f, 1), vec3(0, 1, -0.3f)})
    solids.Patch(cap, 0.47f, spot, {0.09f, 0.09f}, figureWhite);
}

void AddEye(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  float height = 0.86f + 0.05f * Wave(pose.time * 0.5f);
  vec3 body{0, height, pose.swing * 0.25f};
  for (int leg = 0; leg < 6; ++leg) {
    float angle = (static_cast<float>(leg) + 0.5f) * glm::two_pi<float>() / 6;
    float lift = std::max(0.0f, Wave(pose.step + (leg % 2 ? 0.5f : 0.0f))) * 0.15f * pose.pace;
    vec3 out{std::sin(angle), 0, std::cos(angle)};
    solids.Limb(body + out * 0.3f - vec3(0, 0.2f, 0), 0.09f, out * 0.62f + vec3(0, 0.06f + lift, 0), 0.05f,
                Dim(look.Skin, 0.7f));
  }
  solids.Ball(body, 0.52f, look.Skin);
  solids.Patch(body, 0.52f, {0, 0, 1}, {0.32f, 0.32f}, figureWhite);
  solids.Patch(body, 0.53f, {0, 0, 1}, {0.2f, 0.2f}, look.Accent);
  solids.Patch(body, 0.54f, {0, 0, 1}, {0.1f, 0.13f}, dark);
  solids.Patch(body, 0.55f, {-0.12f, 0.16f, 1}, {0.05f, 0.05f}, figureWhite);
}

}  // namespace

FigureAct ActNamed(std::string_view animation) {
  constexpr std::pair<std::string_view, FigureAct> words[] = {
      {"die", FigureAct::Die},       {"dead", FigureAct::Die},      {"death", FigureAct::Die},
      {"damage", FigureAct::Hurt},   {"hit", FigureAct::Hurt},      {"stun", FigureAct::Hurt},
      {"attack", FigureAct::Strike}, {"shoot", FigureAct::Strike},  {"shot", FigureAct::Strike},
      {"skill", FigureAct::Strike},  {"charge", FigureAct::Strike}, {"swap", FigureAct::Cheer},
      {"special", FigureAct::Cheer}, {"victory", FigureAct::Cheer}, {"change", FigureAct::Cheer},
      {"run", FigureAct::Run},       {"move", FigureAct::Run},      {"walk", FigureAct::Run}};
  auto name = ToLower(std::string(animation));
  for (auto& [word, act] : words)
    if (name.find(word) != name.npos) return act;
  return FigureAct::Stand;
}

void PoseFor(FigureAct act, float part, FigurePose& pose) {
  part = std::clamp(part, 0.0f, 1.0f);
  auto wave = std::sin(part * glm::pi<float>());
  pose.swing = pose.hurt = pose.cheer = pose.fall = 0;
  // Draws back, strikes at the middle, and returns.
  if (act == FigureAct::Strike)
    pose.swing = part < 0.4f ? -part / 0.4f : part < 0.5f ? (part - 0.4f) * 20 - 1 : 2 - 2 * part;
  if (act == FigureAct::Hurt) pose.hurt = wave;
  if (act == FigureAct::Cheer) pose.cheer = std::min(1.0f, wave * 2);
  if (act == FigureAct::Die) pose.fall = std::min(1.0f, part * 1.6f);
}

void AddFigure(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  constexpr void (*add[])(Solids&, const FigureLook&, const FigurePose&) = {
      AddPerson, AddBeast, AddSlime, AddGhost, AddGolem, AddBat, AddMushroom, AddEye};
  auto count = solids.Count();
  add[static_cast<size_t>(look.Kind)](solids, look, pose);
  float back = pose.fall * 1.45f + pose.hurt * 0.35f;
  if (back == 0) return;
  auto turned = glm::rotate(glm::mat4(1), -back, vec3(1, 0, 0));
  turned[3].y = 0.2f * pose.fall;
  solids.Transform(turned, count);
}

glm::quat LeanBack(Layer layer) {
  constexpr float steepest = 38;  // degrees
  auto* viewer = Camera::Showing(layer);
  if (!viewer) return {1, 0, 0, 0};
  float pitch = glm::degrees(std::asin(std::clamp(-viewer->Host().Forward().y, -1.0f, 1.0f)));
  return glm::angleAxis(glm::radians(std::max(0.0f, pitch - steepest)), viewer->Host().Right());
}

glm::vec3 HandOf(const FigureLook& look, const FigurePose& pose) {
  if (look.Kind != FigureKind::Person) return {0.45f, 0.7f, 0.25f};
  return Arms(pose, Bounce(pose)).hand[1];
}

}  // namespace engine
