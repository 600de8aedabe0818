#pragma once

#include <vector>

#include <glm/vec2.hpp>

#include "engine/object/object.h"
#include "engine/ui/pointer_event.h"

namespace engine {

class Graphic;

// Turns touches into events of interface elements (see pointer_event.h). It works without any component; one
// on an object of the scene lets that scene switch touches off by disabling it.
class EventSystem : public Component {
  COMPONENT(EventSystem, Component)
 public:
  // A press becomes a drag when it has moved so many pixels.
  static constexpr float dragThreshold = 10;

  // The one that decides: the last created, or made current. Null for none.
  static EventSystem* Current();
  void MakeCurrent();
  // Whether touches reach the interface.
  static bool IsOn();

  // What stands on it stands for something else from now on, as in a list that was filled anew. Who touches it, or
  // has just tapped there for the first time of two, hadn't aimed at that and clicks nothing.
  static void Renew(const Object& parent);
  // Whoever touches anything now clicks nothing.
  static void DropClicks();
  // Each time: what lies over everything else goes, too.
  static Stream<Unit> ClickDrops();

  // What a touch there meets in all canvases, the uppermost first.
  static std::vector<Graphic*> HitsAt(glm::vec2 screenPoint);

  static Object* Selected();
  static void Select(Object* element);

 protected:
  void OnCreated() override;
  void OnDestroyed() override;
};

}  // namespace engine
