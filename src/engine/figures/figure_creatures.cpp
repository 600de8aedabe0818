/*
 * Builds the bodies of the creatures, one method for each kind. AddCreature picks the method from
 * a table by the kind's number, and the method adds balls, limbs and patches to the shared solids.
 * Small helpers supply what many bodies have in common, such as eyes, paws, wings and hovering.
 * Movement comes only from the pose: its time drives idle motion, its step and pace the walk, its
 * swing the attack. Each body returns a frame with a middle and radius for the head and a place
 * for the back, by which AddFigure adds headwear and backwear.
 */
#include "engine/figures/figure_parts.h"

namespace engine {
namespace {

using glm::vec3;

// One body for each kind. Skin is its main colour, Outfit its second one.
class Creature {
 public:
  // Keeps references to all three, so it must not outlive them; AddCreature uses it up within one
  // expression. The bounce is worked out once, so all parts of a body share it.
  Creature(Solids& solids, const FigureLook& look, const FigurePose& pose)
      : _solids(solids), _look(look), _pose(pose), _bounce(Bounce(pose)) {}

  // ── On legs ──

  FigureFrame Beast() {
    Paws(0.42f);
    _solids.Limb({0, 0.55f + _bounce, -0.3f}, 0.28f, {0, 0.60f + _bounce, 0.25f}, 0.34f, _look.Skin);
    // The tail ends in a thin point on a fierce one and in a thick tuft otherwise; only its tip
    // wags.
    _solids.Limb({0, 0.68f + _bounce, -0.52f}, 0.10f, {Wag(), 1.02f + _bounce, -0.78f},
                 _look.Fierce ? 0.03f : 0.13f, _look.Accent);
    // Snout, eyes, fangs and ears are placed from the head, so all of them lunge along when it
    // swings: 0.25 forwards at the strike, as far back when drawing back.
    vec3 head{0, 0.92f + _bounce, 0.46f + _pose.swing * 0.25f}, snout = head + vec3(0, -0.16f, 0.3f);
    _solids.Ball(head, 0.38f, _look.Skin);
    _solids.Ball(snout, 0.17f, _look.Fierce ? _look.Outfit : Lerp(_look.Skin, figureWhite, 0.5f));
    _solids.Patch(snout, 0.17f, {0, 0.4f, 1}, {0.06f, 0.045f}, figureDark);
    Fangs(snout, 0.17f);
    Eyes(head, 0.38f, 0.26f);
    for (float side : {-1.0f, 1.0f})
      _solids.Limb(head + vec3(side * 0.2f, 0.26f, -0.02f), 0.12f, head + vec3(side * 0.32f, 0.54f, -0.04f),
                   0.03f, _look.Outfit);
    return {head, 0.38f, {0, 0.72f + _bounce, -0.1f}};
  }

  FigureFrame Rat() {
    Paws(0.26f);
    // The tail has two limbs that meet in this bend. It goes twice as far to one side as the tip
    // goes to the other, so the tail winds.
    vec3 rump{0, 0.44f + _bounce, -0.25f}, head{0, 0.52f + _bounce, 0.38f + _pose.swing * 0.3f},
        bend{Wag() * 2, 0.3f, -0.95f};
    _solids.Limb(rump - vec3(0, 0, 0.35f), 0.06f, bend, 0.05f, _look.Accent);
    _solids.Limb(bend, 0.05f, {-Wag(), 0.7f, -1.25f}, 0.02f, _look.Accent);
    _solids.Ball(rump, 0.42f, _look.Skin);
    _solids.Limb(head, 0.32f, head + vec3(0, -0.16f, 0.42f), 0.07f, _look.Skin);
    _solids.Ball(head + vec3(0, -0.15f, 0.5f), 0.07f, _look.Accent);
    for (float side : {-1.0f, 1.0f})
      _solids.Ball(head + vec3(side * 0.32f, 0.3f, -0.06f), 0.19f, _look.Accent);
    Eyes(head + vec3(0, 0, 0.04f), 0.32f, 0.3f);
    return {head, 0.32f, rump};
  }

  FigureFrame Crab() {
    vec3 body{0, 0.52f + _bounce, 0};
    for (float side : {-1.0f, 1.0f}) {
      // The place of a leg along z is its phase too, so the two legs of a side step 0.35 of a turn
      // apart. The absolute value lifts each one twice in a turn.
      for (float end : {-0.4f, -0.05f})
        _solids.Limb(body + vec3(side * 0.4f, 0, end * 0.5f), 0.08f,
                     {side * 0.85f, 0.06f + 0.1f * _pose.pace * std::abs(Wave(_pose.step + end)), end}, 0.04f,
                     _look.Outfit);
      // Both claws strike together. The thick finger leans outwards and the thin one inwards,
      // which leaves a gap between them.
      vec3 claw = body + vec3(side * 0.66f, 0.24f, 0.4f + _pose.swing * 0.25f);
      _solids.Limb(claw, 0.21f, claw + vec3(side * 0.08f, 0.42f, 0.1f), 0.04f, _look.Outfit);
      _solids.Limb(claw, 0.14f, claw + vec3(-side * 0.24f, 0.3f, 0.14f), 0.03f, _look.Outfit);
    }
    _solids.Limb(body - vec3(0.2f, 0, 0), 0.38f, body + vec3(0.2f, 0, 0), 0.38f, _look.Skin);
    Eyes(body, 0.42f, 0.1f);
    return {body, 0.42f, body + vec3(0, 0.12f, -0.1f)};
  }

  FigureFrame Frog() {
    // Only the body hops; the feet have fixed places, so the legs stretch as it rises.
    vec3 body{0, 0.5f + Hop(), 0};
    for (float side : {-1.0f, 1.0f}) {
      _solids.Limb(body + vec3(side * 0.52f, -0.1f, -0.14f), 0.24f, {side * 0.7f, 0.08f, 0.2f}, 0.1f,
                   _look.Outfit);
      _solids.Limb(body + vec3(side * 0.26f, -0.2f, 0.3f), 0.09f, {side * 0.3f, 0.07f, 0.5f}, 0.09f,
                   _look.Outfit);
      // It has bulging eyes of its own instead of those from Eyes, so a fierce look changes
      // nothing about them. The pupil's larger radius puts it in front of the coloured patch.
      vec3 eye = body + vec3(side * 0.27f, 0.44f, 0.2f);
      _solids.Ball(eye, 0.19f, _look.Skin);
      _solids.Patch(eye, 0.19f, {0, 0.3f, 1}, {0.13f, 0.13f}, _look.Eyes);
      _solids.Patch(eye, 0.21f, {0, 0.3f, 1}, {0.11f, 0.04f}, figureDark, side * 0.4f);
    }
    _solids.Ball(body, 0.5f, _look.Skin);
    _solids.Patch(body, 0.5f, {0, 0.2f, 1}, {0.33f, 0.05f}, figureDark);
    _solids.Patch(body, 0.5f, {0, -0.22f, 1}, {0.24f, 0.13f}, _look.Accent);
    return {body, 0.5f, body};
  }

  FigureFrame Turtle() {
    // Hips further apart than usual, since the shell is 0.62 in radius and would hide the paws.
    Paws(0.34f, 0.46f);
    vec3 shell{0, 0.62f + _bounce, -0.12f}, head{0, 0.5f + _bounce, 0.62f + _pose.swing * 0.25f};
    _solids.Ball(shell, 0.62f, _look.Outfit);
    // Directions from the middle of the shell, not places: the top, both sides and the back.
    for (vec3 plate :
         {vec3(0, 1, 0.3f), vec3(-0.7f, 0.6f, 0.3f), vec3(0.7f, 0.6f, 0.3f), vec3(0, 0.6f, -0.7f)})
      _solids.Patch(shell, 0.58f, plate, {0.19f, 0.19f}, Dim(_look.Outfit, 0.7f));
    _solids.Ball(head, 0.29f, _look.Skin);
    Eyes(head, 0.29f, 0.2f);
    return {head, 0.29f, shell + vec3(0, 0.24f, 0)};
  }

  FigureFrame Golem() {
    float walk = Wave(_pose.step) * _pose.pace;
    for (float side : {-1.0f, 1.0f}) {
      // The foot moves against the hand of the same side, which Arm moves by the opposite sign.
      _solids.Limb({side * 0.24f, 0.42f, 0}, 0.16f, {side * 0.26f, 0.16f, -side * walk * 0.2f}, 0.17f,
                   _look.Outfit);
      // Arm returns the place of the hand, so the fist stays on the end of the arm through walk
      // and strike.
      _solids.Ball(Arm(side, {0.5f, 1.14f, 0}, 0.17f, 0.2f), 0.24f, _look.Outfit);
    }
    _solids.Limb({0, 0.72f + _bounce, 0}, 0.38f, {0, 1.08f + _bounce, 0}, 0.48f, _look.Skin);
    _solids.Patch({0, 0.95f + _bounce, 0}, 0.47f, {0, -0.1f, 1}, {0.15f, 0.15f}, _look.Accent);
    vec3 head{0, 1.48f + _bounce, 0.18f};
    _solids.Ball(head, 0.3f, Dim(_look.Skin, 1.1f));
    Eyes(head, 0.3f, 0.1f);
    return {head, 0.3f, {0, 1.1f + _bounce, -0.2f}};
  }

  FigureFrame Stump() {
    for (float side : {-1.0f, 1.0f}) {
      _solids.Limb({side * 0.3f, 0.3f, 0}, 0.2f,
                   {side * 0.66f, 0.06f, 0.2f + side * Wave(_pose.step) * _pose.pace * 0.2f}, 0.07f,
                   _look.Outfit);
      // The twigs start from the hand that Arm returns, and so follow its strike.
      auto hand = Arm(side, {0.46f, 1, 0}, 0.14f, 0.09f);
      for (float twig : {-0.1f, 0.16f})
        _solids.Limb(hand, 0.08f, hand + vec3(side * twig, -0.16f, 0.26f), 0.02f, _look.Outfit);
      vec3 tip{side * 0.76f, 1.72f + _bounce, -0.1f};
      _solids.Limb({side * 0.36f, 1.2f, -0.1f}, 0.11f, tip, 0.04f, _look.Outfit);
      _solids.Limb(tip, 0.13f, tip + vec3(side * 0.26f, -0.1f, 0), 0.02f, _look.Accent);
    }
    vec3 face{0, 0.85f + _bounce, 0};
    _solids.Limb({0, 0.5f, 0}, 0.5f, face + vec3(0, 0.2f, 0), 0.46f, _look.Skin);
    // Points almost straight up, so the pale patch lies on top of the trunk like a cut.
    _solids.Patch(face, 0.5f, {0, 1, 0.22f}, {0.36f, 0.26f}, Lerp(_look.Skin, {1, 0.9f, 0.65f}, 0.7f));
    _solids.Patch(face, 0.5f, {0, -0.42f, 1}, {0.2f, 0.13f}, figureDark);
    Eyes(face, 0.5f, 0.1f);
    // The head of the frame is set 0.28 above the face and is narrower than the trunk, so that
    // headwear sits on its upper end.
    return {face + vec3(0, 0.28f, 0), 0.36f, face};
  }

  FigureFrame Eye() {
    vec3 body{0, 0.86f + 0.05f * Wave(_pose.time * 0.5f), _pose.swing * 0.25f};
    for (int leg = 0; leg < 6; ++leg) {
      // Six legs, a sixth of a turn apart. The half step puts them at 30, 90, 150 degrees and so
      // on from the front, so none stands right before the pupil.
      float turn = (static_cast<float>(leg) + 0.5f) / 6;
      // Odd legs are half a turn behind the even ones, so three stand while the other three lift.
      float lift = std::max(0.0f, Wave(_pose.step + (leg % 2 ? 0.5f : 0.0f))) * 0.15f * _pose.pace;
      vec3 out{Wave(turn), 0, Wave(turn + 0.25f)};
      _solids.Limb(body + out * 0.3f - vec3(0, 0.2f, 0), 0.09f, out * 0.62f + vec3(0, 0.06f + lift, 0), 0.05f,
                   _look.Outfit);
    }
    _solids.Ball(body, 0.52f, _look.Skin);
    // White, iris and pupil lie in the same direction; the radius grows by 0.01 each time, so that
    // the later one covers the earlier.
    _solids.Patch(body, 0.52f, {0, 0.2f, 1}, {0.32f, 0.32f}, figureWhite);
    _solids.Patch(body, 0.53f, {0, 0.2f, 1}, {0.2f, 0.2f}, _look.Accent);
    _solids.Patch(body, 0.54f, {0, 0.2f, 1}, {0.06f, 0.17f}, figureDark);
    return {body, 0.52f, body};
  }

  FigureFrame Bomb() {
    Feet(_look.Accent);
    vec3 body{0, 0.66f + _bounce, 0}, spark = body + vec3(0.2f, 0.86f, 0);
    _solids.Ball(body, 0.52f + 0.03f * Wave(_pose.time * 2), _look.Skin);
    _solids.Patch(body, 0.5f, {-0.5f, 0.8f, 0.3f}, {0.13f, 0.08f}, figureWhite);
    _solids.Limb(body + vec3(0, 0.52f, 0), 0.11f, spark, 0.04f, _look.Outfit);
    // Flickers much faster than the body swells, 7 waves against 2.
    _solids.Ball(spark, 0.15f + 0.04f * Wave(_pose.time * 7), _look.Accent);
    Eyes(body, 0.52f, 0.1f);
    return {body, 0.52f, body};
  }

  // ── On the ground ──

  FigureFrame Slime() {
    // Positive makes it tall and narrow, negative low and wide. Drawn back fully, the swing adds
    // 0.2 and the ends of its foot come in from 0.3 to 0.1; at the strike they go out to 0.5.
    float squash =
        0.05f * Wave(_pose.time * 0.7f) + 0.12f * Wave(_pose.step) * _pose.pace - 0.2f * _pose.swing;
    vec3 body{0, 0.56f + Hop() + squash * 0.5f, 0};
    _solids.Limb({-0.3f + squash, 0.3f + Hop(), -0.04f}, 0.3f, {0.3f - squash, 0.3f + Hop(), -0.04f}, 0.3f,
                 _look.Outfit);
    _solids.Ball(body, 0.52f, _look.Skin);
    Eyes(body, 0.52f, 0.25f);
    _solids.Patch(body, 0.52f, {0, -0.18f, 1}, {0.17f, 0.07f}, figureDark);
    Fangs(body + vec3(0, 0.12f, 0), 0.54f);
    return {body, 0.5f, body};
  }

  FigureFrame Flame() {
    vec3 body{0, 0.48f + Hop(), _pose.swing * 0.25f};
    for (float at : {-1.0f, 1.0f, 0.0f}) {
      // The offset by place keeps the three tongues from flickering in step. Squaring it below
      // treats both sides alike: the middle tongue is 0.42 thick and 1.05 high, the outer ones
      // 0.30 and 0.67.
      float flicker = 0.1f * Wave(_pose.time * 2.3f + at * 0.3f);
      _solids.Limb(body + vec3(at * 0.2f, 0.04f, -0.06f), 0.42f - 0.12f * at * at,
                   body + vec3(at * 0.5f + flicker, 1.05f - 0.38f * at * at + flicker, -0.3f), 0.02f,
                   _look.Skin);
    }
    _solids.Limb(body + vec3(0, -0.04f, 0.14f), 0.33f, body + vec3(0, 0.56f, 0.1f), 0.03f, _look.Accent);
    // Moved 0.1 forwards, since the inner flame reaches further to the front than the body and
    // would cover them.
    Eyes(body + vec3(0, 0, 0.1f), 0.42f, 0.1f);
    return {body, 0.42f, body};
  }

  FigureFrame Mushroom() {
    Feet(Dim(_look.Skin, 0.75f));
    // The cap moves by all of it and the top of the stem by half, so the stem bends and the two
    // stay joined.
    float lean = 0.05f * Wave(_pose.time * 0.35f) + Wave(_pose.step) * 0.08f * _pose.pace;
    vec3 stem{0, 0.44f + _bounce, 0.04f}, cap{lean, 1.12f + _bounce, _pose.swing * 0.3f - 0.08f};
    _solids.Limb({0, 0.34f, 0}, 0.35f, stem + vec3(lean * 0.5f, 0.3f, 0), 0.27f, _look.Skin);
    Eyes(stem, 0.36f, 0.15f);
    _solids.Limb(cap - vec3(0.36f, 0.04f, 0), 0.3f, cap + vec3(0.36f, -0.04f, 0), 0.3f, _look.Outfit);
    _solids.Ball(cap + vec3(0, 0.12f, 0), 0.42f, _look.Outfit);
    for (vec3 spot :
         {vec3(-0.9f, 0.3f, 0.4f), vec3(0.9f, 0.35f, 0.4f), vec3(0.05f, 0.6f, 0.8f), vec3(0, 0.8f, -0.6f)})
      _solids.Patch(cap, 0.5f, spot, {0.12f, 0.12f}, _look.Accent);
    // The cap counts as the head here, although the face is on the stem.
    return {cap, 0.5f, stem};
  }

  FigureFrame Snail() {
    vec3 head{0, 0.62f + _bounce, 0.46f}, shell{0, 0.72f + _bounce, -0.18f};
    _solids.Limb({0, 0.12f, -0.7f}, 0.1f, {0, 0.26f, 0.4f}, 0.25f, _look.Skin);
    _solids.Ball(shell, 0.48f, _look.Outfit);
    for (float side : {-1.0f, 1.0f})
      _solids.Patch(shell, 0.48f, {side, 0.3f, 0}, {0.24f, 0.24f}, _look.Accent);
    _solids.Ball(head, 0.3f, _look.Skin);
    Eyes(head, 0.3f, 0.1f);
    return {head, 0.3f, shell};
  }

  FigureFrame Serpent() {
    vec3 head{0, 1.25f + _bounce, 0.3f + _pose.swing * 0.3f};
    for (int i = 0; i < 7; ++i) {
      // From 0 at the neck to 1 at the tail, over seven rings. The neck is at height 0.9; from the
      // fourth ring on the 0.2 applies and the body lies on the ground.
      auto part = static_cast<float>(i) / 6;
      // The sway grows with the part, so the neck stays below the head. Subtracting the time makes
      // the wave run towards the tail.
      vec3 ring{0.5f * part * Wave(part * 0.9f - _pose.time * 0.4f), std::max(0.2f, 0.9f - 1.5f * part),
                0.1f - 1.1f * part * part};
      _solids.Ball(ring, 0.32f - 0.17f * part, i % 2 ? _look.Outfit : _look.Skin);
      // The first two rings get no spines, as they are close behind the head.
      if (i > 1)
        _solids.Limb(ring + vec3(0, 0.2f, 0), 0.08f, ring + vec3(0, 0.5f, -0.1f), 0.01f, _look.Accent);
    }
    _solids.Limb(head, 0.34f, head + vec3(0, -0.14f, 0.36f), 0.17f, _look.Skin);
    Eyes(head + vec3(0, 0, 0.04f), 0.36f, 0.35f);
    Fangs(head + vec3(0, -0.14f, 0.36f), 0.19f);
    return {head, 0.34f, {0, 0.9f, -0.1f}};
  }

  FigureFrame Cannon() {
    // Recoils only at the strike, from 0.7 to 0.45; drawing back doesn't move it. Nothing here
    // uses the step or the bounce, so it slides when it moves.
    vec3 dome{0, 0.72f, 0}, muzzle{0, 1.3f, 0.7f - std::max(0.0f, _pose.swing) * 0.25f};
    for (vec3 foot : {vec3(-0.6f, 0.1f, 0.3f), vec3(0.6f, 0.1f, 0.3f), vec3(0, 0.1f, -0.66f)})
      _solids.Limb({0, 0.4f, 0}, 0.14f, foot, 0.11f, _look.Outfit);
    _solids.Ball(dome, 0.46f, _look.Skin);
    _solids.Limb({0, 1.15f, -0.2f}, 0.23f, muzzle, 0.21f, _look.Outfit);
    _solids.Patch(muzzle, 0.2f, {0, 0.3f, 1}, {0.14f, 0.14f}, _look.Accent);
    Eyes(dome, 0.46f, 0.05f);
    return {dome, 0.46f, dome};
  }

  FigureFrame Bell() {
    // How far the lip swings to the side. The clapper goes twice as far the other way, while the
    // top hangs still: 0.2 for the lip is -0.4 for the clapper.
    float ring = 0.06f * Wave(_pose.time * 0.6f) + 0.2f * _pose.swing;
    vec3 top{0, 1.05f, 0}, lip{ring, 0.42f, 0.04f};
    _solids.Ball({-ring * 2, 0.14f, 0}, 0.15f, _look.Accent);
    _solids.Ball(top + vec3(0, 0.42f, -0.04f), 0.12f, _look.Accent);
    _solids.Limb(top, 0.36f, lip + vec3(0, 0.26f, 0), 0.44f, _look.Skin);
    _solids.Limb(lip + vec3(-0.48f, 0, 0.3f), 0.15f, lip + vec3(0.48f, 0, 0.3f), 0.15f, _look.Outfit);
    Eyes(top - vec3(0, 0.16f, 0), 0.42f, 0.15f);
    return {top, 0.36f, top};
  }

  // ── In the air ──

  FigureFrame Ghost() {
    // All other parts are placed from the head, so the whole ghost floats and lunges with it.
    vec3 head = Hovering(1.15f);
    for (float at : {-1.0f, 0.0f, 1.0f})
      _solids.Limb(head + vec3(at * 0.16f, -0.2f, -0.04f), 0.28f,
                   head + vec3(at * 0.36f + 0.08f * Wave(_pose.time * 0.6f + at * 0.3f), -0.9f, -0.16f),
                   0.04f, _look.Outfit);
    _solids.Ball(head, 0.44f, _look.Skin);
    Eyes(head, 0.44f, 0.15f);
    _solids.Patch(head, 0.44f, {0, -0.32f, 0.9f}, {0.09f, 0.11f}, figureDark);
    for (float side : {-1.0f, 1.0f})
      _solids.Limb(head + vec3(side * 0.36f, -0.26f, 0.1f), 0.11f,
                   head + vec3(side * 0.58f, -0.3f + 0.3f * _pose.swing, 0.44f), 0.06f, _look.Skin);
    return {head, 0.44f, head - vec3(0, 0.1f, 0)};
  }

  // A robe and a hood, with nothing in them but eyes.
  FigureFrame Wraith() {
    vec3 head = Hovering(1.3f);
    // The lower end has a fixed height of 0.12, so the robe stretches as the hood floats up and
    // down.
    _solids.Limb(head - vec3(0, 0.36f, 0.04f), 0.36f, {Wag() * 0.5f, 0.12f, -0.2f}, 0.06f, _look.Outfit);
    for (float side : {-1.0f, 1.0f}) {
      // With the absolute value the sleeves rise both while drawing back and at the strike, and
      // sink in between.
      vec3 cuff = head + vec3(side * 0.62f, -0.5f + 0.3f * std::abs(_pose.swing), 0.16f);
      _solids.Limb(head + vec3(side * 0.26f, -0.3f, 0), 0.12f, cuff, 0.18f, _look.Skin);
      _solids.Ball(cuff + vec3(side * 0.08f, 0.12f, 0.22f), 0.12f, _look.Accent);
    }
    _solids.Limb(head, 0.39f, head + vec3(0, 0.42f, -0.36f), 0.04f, _look.Skin);
    _solids.Patch(head, 0.25f, {0, 0.15f, 1}, {0.31f, 0.26f}, figureDark);
    // A much larger radius than the dark patch has, so that the eyes shine in front of it.
    Eyes(head, 0.37f, 0.3f);
    return {head, 0.36f, head - vec3(0, 0.3f, 0.1f)};
  }

  FigureFrame Star() {
    vec3 body = Hovering(0.95f);
    for (int ray = 0; ray < 5; ++ray) {
      // Rays a fifth of a turn apart, with the first one upright; the small wave rocks them all
      // together by about 11 degrees.
      float turn = static_cast<float>(ray) / 5 + 0.03f * Wave(_pose.time * 0.5f);
      vec3 out{Wave(turn), Wave(turn + 0.25f), 0};
      // Set back by 0.3, so that the ball with the face is in front of the rays.
      _solids.Limb(body + out * 0.2f - vec3(0, 0.06f, 0.3f), 0.26f, body + out * 0.76f - vec3(0, 0.06f, 0.3f),
                   0.03f, _look.Outfit);
    }
    _solids.Ball(body, 0.36f, _look.Skin);
    Eyes(body, 0.38f, 0.2f);
    return {body, 0.36f, body};
  }

  FigureFrame Bat() {
    vec3 body = Hovering(0.95f);
    // The wings start from the same floating middle as the body, and so do the ears, eyes and
    // fangs below.
    Pinions(body, _look.Outfit);
    for (float side : {-1.0f, 1.0f})
      _solids.Limb(body + vec3(side * 0.2f, 0.28f, 0), 0.11f, body + vec3(side * 0.3f, 0.52f, -0.02f), 0.02f,
                   _look.Skin);
    _solids.Ball(body, 0.38f, _look.Skin);
    Eyes(body, 0.38f, 0.1f);
    Fangs(body, 0.38f);
    return {body, 0.38f, body};
  }

  FigureFrame Bird() {
    // The body floats lower than that of the other fliers, because the head sits 0.42 above it.
    vec3 body = Hovering(0.62f), head = body + vec3(0, 0.42f, 0.26f);
    Pinions(body, _look.Outfit);
    _solids.Limb(body, 0.34f, body + vec3(0, 0.2f, -0.9f), 0.07f, _look.Skin);
    _solids.Ball(head, 0.3f, _look.Skin);
    _solids.Limb(head + vec3(0, -0.08f, 0.26f), 0.11f, head + vec3(0, -0.18f, 0.62f), 0.01f, _look.Accent);
    Eyes(head, 0.32f, 0.3f);
    return {head, 0.3f, body};
  }

  FigureFrame Moth() {
    vec3 body = Hovering(0.95f);
    // Between 0.7 and 1: the wings beat by drawing in sideways, not up and down as in Pinions.
    float open = 0.85f + 0.15f * Wave(_pose.time * 2.4f);
    for (float side : {-1.0f, 1.0f}) {
      vec3 wing = body + vec3(side * 0.62f * open, 0.22f, -0.2f);
      _solids.Limb(body - vec3(0, 0.1f, 0.15f), 0.08f, body + vec3(side * 0.44f * open, -0.36f, -0.2f), 0.21f,
                   Dim(_look.Outfit, 0.8f));
      _solids.Limb(body - vec3(0, 0, 0.15f), 0.1f, wing, 0.33f, _look.Outfit);
      _solids.Patch(wing, 0.2f, {0, 1, 0.6f}, {0.14f, 0.14f}, _look.Accent);
    }
    _solids.Limb(body, 0.28f, body - vec3(0, 0.5f, 0.06f), 0.1f, _look.Skin);
    Eyes(body, 0.31f, 0.15f);
    return {body, 0.3f, body};
  }

 private:
  float Wag() const { return Wave(_pose.time * 1.6f) * 0.16f; }
  // The lower half of the wave is cut off, so it rests on the ground between hops. A strike adds a
  // leap of up to 0.2; drawing back adds nothing.
  float Hop() const {
    return std::max(0.0f, Wave(_pose.step)) * 0.25f * _pose.pace + std::max(0.0f, _pose.swing) * 0.2f;
  }
  vec3 Hovering(float height) const {
    // The middle floats 0.08 up and down around the given height and lunges 0.25 forwards at the
    // strike.
    return {0, height + 0.08f * Wave(_pose.time * 0.5f), _pose.swing * 0.25f};
  }

  // The height is the upward part of a direction from the middle of the head, not units: 0 looks
  // straight ahead, and larger values move the eyes up.
  void Eyes(vec3 head, float radius, float height) {
    if (!_look.Fierce) return AddGentleEyes(_solids, head, radius, _look.Eyes, height);
    for (float side : {-1.0f, 1.0f}) {
      vec3 way{side * 0.42f, height, 0.9f};
      // Sizes go with the radius, so the eyes fit a head of any size: on one of 0.38 the dark
      // patch measures 0.13. The tilt has opposite signs on the two sides, which makes the look
      // angry.
      _solids.Patch(head, radius, way, glm::vec2(0.34f, 0.22f) * radius, figureDark, side * 0.55f);
      _solids.Patch(head, radius * 1.04f, way, glm::vec2(0.23f, 0.12f) * radius, _look.Eyes, side * 0.55f);
    }
  }

  void Fangs(vec3 jaw, float radius) {
    // Bodies may call this in any case; gentle ones get no fangs.
    if (!_look.Fierce) return;
    // Dividing by the radius keeps the fangs about equally far apart on a small snout and a large
    // body: the sideways part is 0.53 at a radius of 0.17, but 0.17 at 0.54.
    for (float side : {-1.0f, 1.0f})
      _solids.Patch(jaw, radius, {side * 0.09f / radius, -0.42f, 0.9f}, {0.035f, 0.075f}, figureWhite);
  }

  void Paws(float hips, float apart = 0.22f) {
    for (float side : {-1.0f, 1.0f})
      for (float end : {-1.0f, 1.0f}) {
        // Legs that stand crosswise move together, front right with back left, and the other two
        // half a turn later, as in a trot. At pace 0 all four stand still.
        float forward = Wave(_pose.step + (side * end > 0 ? 0.0f : 0.5f)) * 0.2f * _pose.pace;
        _solids.Limb({side * apart, hips + _bounce, end * 0.28f}, 0.12f,
                     {side * apart * 1.15f, 0.11f, end * 0.3f + forward}, 0.10f, Dim(_look.Skin, 0.72f));
      }
  }

  void Feet(Color color) {
    // The sign of the side sends the two feet in opposite directions. They slide and don't lift.
    for (float side : {-1.0f, 1.0f})
      _solids.Ball({side * 0.22f, 0.11f, 0.1f + Wave(_pose.step) * side * 0.16f * _pose.pace}, 0.13f, color);
  }

  // The right one strikes. Gives the place of the hand.
  vec3 Arm(float side, vec3 shoulder, float upperRadius, float lowerRadius) {
    // The left arm ignores the swing and only walks.
    float strike = side > 0 ? _pose.swing : 0, walk = Wave(_pose.step) * _pose.pace;
    // Drawing back raises the hand by up to 0.6, and striking pushes it up to 0.5 forwards. The
    // shoulder below bounces but the hand doesn't, so the arm stretches slightly.
    vec3 hand{side * 0.7f, 0.48f + 0.6f * std::max(0.0f, -strike),
              side * walk * 0.2f + 0.16f + 0.5f * std::max(0.0f, strike)};
    _solids.Limb({side * shoulder.x, shoulder.y + _bounce, shoulder.z}, upperRadius, hand, lowerRadius,
                 Dim(_look.Skin, 0.9f));
    return hand;
  }

  void Pinions(vec3 body, Color color) {
    // One wave moves both joints, the tip by 0.36 and the elbow by 0.2, so the wing bends at the
    // elbow as it beats.
    float flap = Wave(_pose.time * 2.2f);
    for (float side : {-1.0f, 1.0f}) {
      vec3 elbow = body + vec3(side * 0.52f, 0.12f + 0.2f * flap, -0.06f);
      _solids.Limb(body + vec3(side * 0.2f, 0, -0.06f), 0.15f, elbow, 0.17f, color);
      _solids.Limb(elbow, 0.17f, body + vec3(side * 0.95f, -0.06f + 0.36f * flap, -0.14f), 0.03f, color);
    }
  }

  Solids& _solids;
  const FigureLook& _look;
  const FigurePose& _pose;
  float _bounce;
};

}  // namespace

FigureFrame AddCreature(Solids& solids, const FigureLook& look, const FigurePose& pose) {
  // In the order of the kinds, after Person.
  constexpr FigureFrame (Creature::* bodies[])() = {
      &Creature::Beast,    &Creature::Slime,  &Creature::Ghost,  &Creature::Golem,   &Creature::Bat,
      &Creature::Mushroom, &Creature::Eye,    &Creature::Rat,    &Creature::Moth,    &Creature::Bird,
      &Creature::Crab,     &Creature::Frog,   &Creature::Turtle, &Creature::Snail,   &Creature::Flame,
      &Creature::Star,     &Creature::Wraith, &Creature::Stump,  &Creature::Serpent, &Creature::Cannon,
      &Creature::Bomb,     &Creature::Bell};
  // Fails when the table and the kinds up to Bell differ in number. It can't notice a wrong order,
  // so a new kind needs its method at the same position in the table.
  static_assert(std::size(bodies) == static_cast<size_t>(FigureKind::Bell));
  // Person has no entry, hence the minus one; calling this for a person would read before the
  // table. AddFigure keeps to that.
  return (Creature(solids, look, pose).*bodies[static_cast<size_t>(look.Kind) - 1])();
}

}  // namespace engine
