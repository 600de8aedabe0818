/*
 * Makes small pictures fly from an object and draws them. OnFrame hands the frame's time to
 * Advance, which first moves the particles there are and then makes new ones from the burst and
 * the rate; Draw turns them into quads in pixels. The state decides how much of this happens:
 * Playing moves and makes, Stopped only moves, Paused does neither. A stopped system without
 * particles rests, deactivated in its base class, until Restart wakes it.
 */
#include "engine/draw/particle_system.h"

#include "engine/core/loop.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"
#include "engine/object/component_hooks.h"

namespace engine {

REGISTER_COMPONENT(ParticleSystem);

namespace {

// Particles have dice of their own, so that how things look never changes what happens.
float Scatter(float least, float most) {
  // All systems share this one row of numbers, which starts from the same seed in each run.
  static std::minstd_rand dice;
  return least + (most - least) * static_cast<float>(dice()) / static_cast<float>(std::minstd_rand::max());
}

float Between(glm::vec2 range) { return Scatter(range.x, range.y); }

glm::vec3 AnyDirection() {
  // Slices of a sphere that are equally high have equal areas, so an even height spreads the
  // directions evenly. A height of 0.6 leaves a flat radius of 0.8.
  float height = Scatter(-1.0f, 1.0f), turn = Scatter(0.0f, glm::two_pi<float>());
  float flat = std::sqrt(1 - height * height);
  return {std::cos(turn) * flat, height, std::sin(turn) * flat};
}

float MaskAt(const Texture& mask, glm::vec3 place) {
  // The object is at the mask's middle and z points to its upper edge: with 64 by 64 pixels, x = 0
  // and z = 0.25 give pixel (32, 16). Without floor, places just beyond the left or upper edge
  // would be cut to pixel 0 and count as inside.
  glm::ivec2 pixel =
      glm::floor(glm::vec2(place.x + 0.5f, 0.5f - place.z) * glm::vec2(mask.Width(), mask.Height()));
  bool isInside = pixel.x >= 0 && pixel.y >= 0 && pixel.x < mask.Width() && pixel.y < mask.Height();
  return isInside ? mask.At(pixel.x, pixel.y).a : 0;
}

}  // namespace

template <class Action>
void ParticleSystem::ForAllBelow(Action action) {
  Host().ForEachInChildren<ParticleSystem>(false, action);
}

void ParticleSystem::Play() {
  ForAllBelow([](auto& system) { system.Restart(); });
}
void ParticleSystem::Stop() {
  ForAllBelow([](auto& system) { system._state = State::Stopped; });
}
// Only Restart sets Playing again, so a Play after this begins anew and doesn't go on from here.
void ParticleSystem::Pause() {
  ForAllBelow([](auto& system) { system._state = State::Paused; });
}
void ParticleSystem::Clear() {
  ForAllBelow([](auto& system) { system._particles.clear(); });
}

void ParticleSystem::Simulate(float seconds) {
  ForAllBelow([&](auto& system) {
    system.Restart();
    constexpr float step = 1 / 30.0f;
    // Nothing that was made longer ago than this can still be seen.
    float left = std::min(seconds, system.duration + system.startDelay + system.startLifetime.y * 2);
    // A loop's clock skips what isn't simulated, which keeps its bursts in step: with a duration
    // of 1, no delay and lifetimes up to 1, 10 seconds run from 7 to 10.
    if (system.loops) system._time = std::max(0.0f, seconds - left);
    for (; left > 0; left -= step) system.Advance(std::min(step, left));
    // This comes after the steps, because Advance makes particles only while Playing.
    system._state = State::Paused;
  });
}

float ParticleSystem::LongestDuration(const Object& object) {
  float longest = 0;
  object.ForEachInChildren<ParticleSystem>(
      true, [&](auto& system) { longest = std::max(longest, system.duration); });
  return longest;
}

void ParticleSystem::OnActivated() {
  Super::OnActivated();
  if (playsWhenShown) Restart();
}

void ParticleSystem::OnDeactivated() {
  // A resting system has already deactivated its base class, which must not happen twice.
  if (!std::exchange(_rests, false)) Super::OnDeactivated();
}

// Effects lie about for a while after their last spark, in a large fight by the thousand.
void ParticleSystem::Rest() {
  _rests = true;
  Super::OnDeactivated();
  ComponentHooks::Rest(*this);
}

void ParticleSystem::Wake() {
  if (!std::exchange(_rests, false)) return;
  Super::OnActivated();
  ComponentHooks::Wake(*this);
}

// Wakes a resting system first, or no frame would reach it. With a delay the clock starts below 0,
// and the burst is left to Advance.
void ParticleSystem::Restart() {
  Wake();
  _state = State::Playing;
  _time = -startDelay;
  _due = 0;
  _particles.clear();
  if (startDelay <= 0) Emit(burst);
}

void ParticleSystem::OnFrame() {
  if (_state == State::Stopped && _particles.empty()) return Rest();
  if (_state != State::Paused)
    Advance(Time::Delta(unscaledTime ? Clock::Unscaled : Clock::Scaled) * simulationSpeed);
}

void ParticleSystem::Advance(float seconds) {
  // Moving comes first, so new particles stay at age 0 and at their starting place until the next
  // step.
  Move(seconds);
  if (_state != State::Playing) return;
  float before = _time;
  _time += seconds;
  if (before < 0 && _time >= 0) Emit(burst);
  if (_time < 0) return;
  // Compares the number of whole loops before and after the step. Without the 0 as lower limit,
  // the end of the delay would count as a new loop, from -1 to 0, and burst twice.
  if (loops && duration > 0 && std::floor(_time / duration) > std::floor(std::max(before, 0.0f) / duration))
    Emit(burst);
  // Without loops, time past the duration makes nothing: a step from 0.9 to 1.1 with a duration of
  // 1 counts as 0.1 seconds, or 2 particles at a rate of 20.
  float making = loops ? seconds : std::min(_time, duration) - std::min(before, duration);
  _due += std::max(0.0f, making) * rate;
  Emit(static_cast<int>(_due));
  // The fraction is kept for later steps; a rate of 20 at 60 frames a second makes about one
  // particle every third frame.
  _due -= std::floor(_due);
  if (!loops && _time >= duration && _particles.empty()) _state = State::Stopped;
}

void ParticleSystem::Move(float seconds) {
  for (auto& particle : _particles) {
    particle.age += seconds;
    particle.velocity += force * seconds;
    // Strong drag in a long step stops a particle; without the limit its velocity would turn
    // round.
    particle.velocity *= std::max(0.0f, 1 - drag * seconds);
    particle.place += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
  }
  std::erase_if(_particles, [](auto& particle) { return particle.age >= particle.lifetime; });
}

// What exceeds maxParticles is dropped, not made up for later.
void ParticleSystem::Emit(int count) {
  for (; count > 0 && ParticleCount() < maxParticles; --count) _particles.push_back(NewParticle());
}

ParticleSystem::Particle ParticleSystem::NewParticle() const {
  Particle particle;
  glm::vec3 direction{0, 1, 0}, place{0};
  float turn = Scatter(0.0f, glm::two_pi<float>());
  switch (shape) {
    case ParticleShape::Cone: {
      // A lean of 0 flies straight up; the direction keeps length 1, so startSpeed alone sets the
      // speed.
      float lean = Scatter(0.0f, glm::radians(angle));
      glm::vec3 out{std::cos(turn), 0, std::sin(turn)};
      direction = out * std::sin(lean) + direction * std::cos(lean);
      place = out * Scatter(0.0f, radius);
      break;
    }
    case ParticleShape::Circle:
      direction = {std::cos(turn), std::sin(turn), 0};
      break;
    case ParticleShape::Ground:
      direction = {std::cos(turn), 0, std::sin(turn)};
      break;
    case ParticleShape::Ball:
      direction = AnyDirection();
      break;
    case ParticleShape::Box:
      place = {Scatter(-radius, radius), Scatter(-radius, radius), Scatter(-radius, radius)};
      break;
    case ParticleShape::Point:
      break;
  }
  if (shape == ParticleShape::Circle || shape == ParticleShape::Ground || shape == ParticleShape::Ball)
    place = direction * radius;
  particle.velocity = direction * Between(startSpeed);
  particle.place = place;
  // Converted once, at birth, so these particles stay behind when the object moves on.
  if (inWorld) {
    particle.place = Host().ToWorld(place);
    particle.velocity = Host().Rotation() * particle.velocity * Host().Scale();
  }
  // Draw divides by the lifetime, so it must not be 0.
  particle.lifetime = std::max(0.01f, Between(startLifetime));
  particle.size = Between(startSize);
  particle.rotation = Between(startRotation);
  particle.spin = Between(spin);
  // A negative alpha, the default, means that there is no other colour.
  particle.color = otherColor.a < 0 ? startColor : Lerp(startColor, otherColor, Scatter(0, 1));
  return particle;
}

void ParticleSystem::Draw(Painter& painter) {
  if (_particles.empty()) return;
  static auto& soft = *new Shared<Sprite>(FindBuiltinSprite("Glow"));
  auto& picture = sprite && sprite->Texture ? *sprite : *soft;
  auto tint = Tint();
  // World particles are drawn without the object's matrix, so its scale has to be brought in here.
  float scale = inWorld ? std::abs(Host().Scale().x) : 1;
  if (inWorld) painter.SetPlace(glm::mat4(1));
  if (onlyAdds) painter.SetOnlyAdds(true);
  auto origin = painter.ToView(glm::vec3(0));
  // The steps in pixels for one unit along x and z, which span the ground for flat particles.
  auto right = painter.ToView({1, 0, 0}) - origin, forward = painter.ToView({0, 0, 1}) - origin;
  float unit = painter.PixelsOfUnit();
  auto mask = Property("_Mask_On", 0) ? Property<std::shared_ptr<Texture>>("_Mask_Tex", nullptr) : nullptr;
  for (auto& particle : _particles) {
    float part = particle.age / particle.lifetime;
    // Halved, since DrawTurned takes the way from the middle to an edge.
    float size = particle.size * scale * (sizeOverLife.Keys.empty() ? 1 : sizeOverLife.At(part)) * 0.5f;
    auto color = particle.color * tint * (colorOverLife.Keys.empty() ? Color::white : colorOverLife.At(part));
    // Without a gradient they fade in the last quarter of their life: at 0.9 of it, 0.4 of the
    // alpha is left.
    if (colorOverLife.Keys.empty()) color.a *= std::min(1.0f, 4 * (1 - part));
    if (mask) color.a *= MaskAt(*mask, inWorld ? Host().ToLocal(particle.place) : particle.place);
    if (size <= 0 || color.a <= 0) continue;
    float turn = particle.rotation + (isFlat ? heading : 0), cos = std::cos(turn) * size,
          sin = std::sin(turn) * size;
    glm::vec2 across, up;
    if (isFlat) {  // heading turns from z towards x
      across = glm::vec2(right) * cos - glm::vec2(forward) * sin;
      up = glm::vec2(forward) * cos + glm::vec2(right) * sin;
    } else {
      // Pixels count downwards, so up is negative and a growing turn goes anticlockwise.
      across = glm::vec2(cos, -sin) * unit;
      up = glm::vec2(-sin, -cos) * unit;
    }
    painter.DrawTurned(picture, painter.ToView(particle.place), across, up, color);
  }
  if (onlyAdds) painter.SetOnlyAdds(false);
}

Bounds ParticleSystem::LocalBounds() const {
  if (_particles.empty()) return {};
  // Starts inside out, so that the first particle sets both corners.
  Bounds bounds{glm::vec3(1e9f), glm::vec3(-1e9f)};
  for (auto& particle : _particles) {
    auto place = inWorld ? Host().ToLocal(particle.place) : particle.place;
    bounds = {glm::min(bounds.min, place - particle.size / 2),
              glm::max(bounds.max, place + particle.size / 2)};
  }
  return bounds;
}

}  // namespace engine
