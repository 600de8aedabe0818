#pragma once

#include "engine/object/object.h"

namespace engine {

// Base of everything the player operates.
class Control : public Component {
  COMPONENT(Control, Component)
  SETTINGS((bool, interactable, true))
 public:
  // Whether it reacts to the player now: it is shown, interactable, and so are the groups around it.
  bool Reacts() const;
};

// The current value of a control, then its changes. The control must exist when someone subscribes.
template <class T>
Stream<T> WithCurrent(const T& value, Stream<T> changes) {
  return Stream<T>([&value, changes](detail::Observer<T> observer) {
    observer.next(T(value));
    return changes.Subscribe(std::move(observer.next), std::move(observer.completed));
  });
}

}  // namespace engine
