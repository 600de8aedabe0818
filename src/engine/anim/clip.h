#pragma once

#include "engine/anim/curve.h"
#include "engine/anim/number_property.h"
#include "engine/assets/asset.h"
#include "engine/core/ordered_map.h"
#include "engine/reflect/type.h"

namespace engine {

// A moment in a clip that calls an operation by name on the object that plays it. The operation takes
// nothing, one of the three values, or the whole event.
struct AnimationEvent {
  FIELDS((std::string, Function), (float, Time), (std::string, Text), (int, Int), (float, Float),
         // Of the state that plays the clip.
         (float, StateLength), (float, StateSpeed, 1.0f))
};

// A short animation: how numbers of an object and of those below it change, and events. Its file
// (NAME.clip.json) reads
//
//   {
//     "length": 0.5, "loop": false,
//     "tracks": {"alpha": "0 0, 0.3 1", "Icon/Star:scale": "0 0, 0.5 1 OutBack",
//                "Hint:active": "0 0, 0.5 1"},
//     "events": [{"time": 0.2, "function": "OnShow", "text": "Star"}]
//   }
//
// A track's name is a path below the object, a colon, and a number's name as in number_property.h, or
// angles.x, angles.y, angles.z. Without a length it ends with its last key or event.
struct Clip : Asset {
  static constexpr AssetKind Kind = AssetKind::Clip;
  using TrackMap = OrderedMap<std::string, Curve>;
  FIELDS((float, Length), (bool, Loop), (TrackMap, Tracks), (std::vector<AnimationEvent>, Events))

  // For one that does not exist: as long and with the events that a plain graph gives its name.
  static Shared<Clip> StandIn(const std::string& path);

  // Puts events in order and finds the length, after the rest is set.
  void Finish();
  // The moment shown after playing so long.
  float TimeAt(double played) const;
  // The first event that calls this; null where there is none.
  const AnimationEvent* FindEvent(std::string_view function) const;
};

// A clip's tracks, found on an object.
class BoundClip {
 public:
  BoundClip(Shared<const Clip> clip, Object& object);

  // With a weight below 1 what is there shows through.
  void Show(float time, float weight = 1) const;

 private:
  struct Track {
    NumberProperty number;
    const Curve* curve;
  };
  // Angles are set together, since one rotation reads as different ones.
  struct Turn {
    Ptr<Object> object;
    glm::vec3 rest;
    std::array<const Curve*, 3> axes{};
  };
  void BindTurn(Object& object, std::string_view axis, const Curve& curve);

  Shared<const Clip> _clip;
  std::vector<Track> _tracks;
  std::vector<Turn> _turns;
};

// Calls the events of a clip that has been played from one moment to another, the second included, and the
// first too at the very start.
void CallEvents(Object& object, const Clip& clip, double from, double to, bool atStart, float stateSpeed = 1);

}  // namespace engine
