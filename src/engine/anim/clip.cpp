/*
 * Loads clips, binds their curves to an object and calls their events. Finish sorts the events and
 * settles the length, on which TimeAt relies to turn played seconds into a moment of the clip for
 * BoundClip::Show. Track names are resolved once, when binding. Events go their own way:
 * CallEvents takes the stretch of time that a step has covered and calls operations by name on the
 * object's components.
 */
#include "engine/anim/clip.h"

#include "engine/core/log.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

const bool clipRegistered =
    RegisterAssetDecoder(AssetKind::Clip, ".clip.json", [](std::string_view bytes, auto&) {
      auto clip = std::make_shared<Clip>();
      ReadJson(bytes, TypeOf<Clip>(), clip.get());
      clip->Finish();
      return clip;
    });

Value ArgumentOf(const Operation& operation, const AnimationEvent& event) {
  switch (operation.takes) {
    case Operation::Takes::Nothing:
      return {};
    case Operation::Takes::Int:
      return event.Int;
    case Operation::Takes::Float:
      return event.Float;
    case Operation::Takes::Text:
      return event.Text;
    // Passes the whole event, with the state's length and speed that CallEvents has filled in.
    case Operation::Takes::Record:
      return ToValue(event);
  }
  return {};
}

void Call(Object& object, const AnimationEvent& event) {
  // Goes through a copy, since an operation may add or remove components; one that has died
  // meanwhile is skipped.
  for (auto component : std::vector(object.Components())) {
    auto* operation = component->GetClass().FindOperation(event.Function);
    if (!operation || !component->Alive()) continue;
    try {
      operation->call(*component, ArgumentOf(*operation, event));
    } catch (...) {
      ReportError(std::current_exception(), event.Function);
    }
  }
}

}  // namespace

void Clip::Finish() {
  auto earlier = [](auto& a, auto& b) { return a.Time < b.Time; };
  // An insertion sort that keeps events of equal time in their written order.
  for (auto event = Events.begin(); event != Events.end(); ++event)
    std::rotate(std::upper_bound(Events.begin(), event, *event, earlier), event, event + 1);
  // A given length counts. Otherwise the last curve or event decides: curves up to 0.8 and an
  // event at 1 make 1.
  if (Length > 0) return;
  for (auto& [name, curve] : Tracks) Length = std::max(Length, curve.EndTime());
  if (!Events.empty()) Length = std::max(Length, Events.back().Time);
}

float Clip::TimeAt(double played) const {
  if (Length <= 0) return 0;
  if (!Loop) return static_cast<float>(std::clamp<double>(played, 0, Length));
  // With a length of 2, 5 seconds played give 1, and -0.5 gives 1.5.
  double time = std::fmod(played, Length);
  return static_cast<float>(time < 0 ? time + Length : time);
}

const AnimationEvent* Clip::FindEvent(std::string_view function) const {
  for (auto& event : Events)
    if (event.Function == function) return &event;
  return nullptr;
}

BoundClip::BoundClip(Shared<const Clip> clip, Object& object) : _clip(std::move(clip)) {
  for (auto& [name, curve] : _clip->Tracks) {
    std::string_view number = name;
    auto* target = &object;
    // "Arm:angles.z" turns the object found as "Arm" about z; without a colon the track belongs to
    // the object itself.
    if (auto colon = name.find(':'); colon != name.npos) {
      target = object.Find(number.substr(0, colon));
      number.remove_prefix(colon + 1);
    }
    if (target && number.starts_with("angles."))
      BindTurn(*target, number.substr(7), curve);
    else if (auto found = target ? NumberProperty::Find(*target, number) : NumberProperty())
      _tracks.push_back({found, &curve});
    else
      LogWarning("{}: {} has no {}", _clip->Path(), object.Name(), name);
  }
}

// Gathers the axes of one object in a single turn, so that Show sets its rotation once. An axis
// without a curve stays at the angle it had when bound.
void BoundClip::BindTurn(Object& object, std::string_view axis, const Curve& curve) {
  auto turn = std::find_if(_turns.begin(), _turns.end(), [&](auto& t) { return t.object == &object; });
  if (turn == _turns.end()) turn = _turns.insert(turn, {&object, object.LocalAngles()});
  auto index = std::string_view("xyz").find(axis);
  // The size is checked because find would also accept "" and "xy".
  if (axis.size() == 1 && index != axis.npos) turn->axes[index] = &curve;
}

void BoundClip::Show(float time, float weight) const {
  for (auto& [number, curve] : _tracks) {
    if (!number) continue;
    if (number.Steps()) {
      // Stepped values can't be mixed, so they change over at half the weight.
      if (weight >= 0.5f) number.Set(curve->StepAt(time));
    } else {
      float value = curve->At(time);
      // Mixes with what is there now: from 0 towards 4 at weight 0.25 gives 1. The order in which
      // clips are shown therefore matters.
      number.Set(weight < 1 ? glm::mix(number.Get(), value, weight) : value);
    }
  }
  for (auto& turn : _turns) {
    auto* object = turn.object.Get();
    if (!object) continue;
    auto angles = turn.rest;
    for (int axis = 0; axis < 3; ++axis)
      if (auto* curve = turn.axes[static_cast<size_t>(axis)]) angles[axis] = curve->At(time);
    auto rotation = FromAngles(angles);
    object->SetLocalRotation(weight < 1 ? glm::slerp(object->LocalRotation(), rotation, weight) : rotation);
  }
}

void CallEvents(Object& object, const Clip& clip, double from, double to, bool atStart, float stateSpeed) {
  if (clip.Events.empty() || to < from) return;
  // A length of 0 means a single pass through the loop below.
  double length = clip.Loop && clip.Length > 0 ? clip.Length : 0;
  // The start of the round that from lies in. With a length of 2 and a step from 1.9 to 2.3, an
  // event at 0.1 is too early in round 0 and is called at 2.1 in the next.
  double round = length > 0 ? std::floor(from / length) * length : 0;
  do {
    // A called operation may change the texts, and even the events.
    for (size_t i = 0; i < clip.Events.size(); ++i) {
      double time = round + clip.Events[i].Time;
      // The start of a step is left out and its end included, so an event on the border of two
      // steps is called once. Only atStart lets in an event at the very first moment.
      if (time > to || time < from || (time == from && !atStart)) continue;
      auto event = clip.Events[i];
      event.StateLength = clip.Length;
      event.StateSpeed = stateSpeed;
      Call(object, event);
    }
    round += length;
  } while (length > 0 && round <= to);
}

}  // namespace engine
