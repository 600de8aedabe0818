#pragma once

#include "engine/anim/curve.h"
#include "engine/anim/gradient.h"
#include "engine/assets/asset_link.h"
#include "engine/draw/sprite.h"
#include "engine/draw/visual.h"

namespace engine {

ENUM(ParticleShape, Point,
     Cone,    // upwards, within `angle` of its axis
     Circle,  // from its middle outwards, upright
     Ground,  // the same, flat on the ground
     Ball,    // to all sides
     Box);    // from anywhere in a box of `radius`, upwards

// Sparks, smoke, petals: many small pictures that fly for a while. It works in the world and in the
// interface, where a unit is a pixel of the design. Pairs are the least and the most, between which chance
// decides. With the property _Mask_On they show only as far as the texture _Mask_Tex is opaque, which lies on
// the ground around the object, one unit wide.
class ParticleSystem : public WorldVisual {
  COMPONENT(ParticleSystem, WorldVisual)
  SETTINGS((float, duration, 1.0f),  // seconds for which it makes particles
           (bool, loops), (bool, playsWhenShown, true), (float, startDelay), (float, simulationSpeed, 1.0f),
           (bool, unscaledTime),  // it flies on while the game stands still
           (float, rate, 20.0f),  // a second
           (int, burst),          // at its start, and that of each loop
           (ParticleShape, shape, ParticleShape::Cone), (float, radius, 0.1f), (float, angle, 25.0f),
           (glm::vec2, startLifetime, 0.5f, 1.0f), (glm::vec2, startSpeed, 1.0f, 2.0f),
           (glm::vec2, startSize, 0.1f, 0.2f), (glm::vec2, startRotation, 0.0f, 0.0f),  // radians
           (glm::vec2, spin, 0.0f, 0.0f),                                               // radians a second
           (Color, startColor),
           (Color, otherColor, 0.0f, 0.0f, 0.0f, -1.0f),      // a mix of both, if there is one
           (Gradient, colorOverLife), (Curve, sizeOverLife),  // these multiply
           (glm::vec3, force, 0.0f),                          // units a second and second
           (float, drag), (bool, inWorld, true),              // else they move along with the object
           (bool, isFlat),    // they lie on the ground, turned by `heading`, and don't face the viewer
           (float, heading),  // radians
           (bool, onlyAdds), (int, maxParticles, 300), (AssetLink<engine::Sprite>, sprite))
  OPERATIONS(Play, Stop, Clear, Pause)
 public:
  // From the beginning, with all particle systems below its object.
  void Play();
  // Makes no more; those there are fly on.
  void Stop();
  void Clear();
  void Pause();
  // As it is so many seconds after its start, and paused.
  void Simulate(float seconds);

  bool IsPlaying() const { return _state == State::Playing; }
  // Whether anything is left to be seen, or still to come.
  bool IsAlive() const { return _state == State::Playing || !_particles.empty(); }
  int ParticleCount() const { return static_cast<int>(_particles.size()); }
  // The longest duration at or below an object; 0 where it has none.
  static float LongestDuration(const Object& object);

  bool IsBlank() const override { return _particles.empty(); }
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override;

 protected:
  void OnActivated() override;
  void OnDeactivated() override;
  void OnFrame() override;

 private:
  enum class State { Stopped, Playing, Paused };
  struct Particle {
    glm::vec3 place, velocity;
    float age = 0, lifetime = 1, size = 1, rotation = 0, spin = 0;
    Color color;
  };
  template <class Action>
  void ForAllBelow(Action action);
  void Restart();
  void Rest();
  void Wake();
  void Advance(float seconds);
  void Move(float seconds);
  void Emit(int count);
  Particle NewParticle() const;

  State _state = State::Stopped;
  bool _rests = false;        // it has ended: no frame and no camera looks at it
  float _time = 0, _due = 0;  // particles due, with their fraction
  std::vector<Particle> _particles;
};

}  // namespace engine
