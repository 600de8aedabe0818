#pragma once

#include "engine/object/object.h"

namespace engine {

// A call that a template binds to an event of a control or a clip:
//
//   "onClick": [{"target": "/", "call": "SelectTab", "argument": 2}]
//
// The first component on the target that has such an operation gets the call; "PopupShop.SelectTab" names it.
struct Binding {
  FIELDS((Ptr<Object>, Target), (std::string, Call), (NullableString, Argument))

  // Without an argument of its own it passes on the event's value.
  void Invoke(const Value& value = {}) const;
};

// A control declares SETTINGS((Bindings, onClick)) and calls Invoke(onClick) beside publishing its stream.
using Bindings = std::vector<Binding>;
void Invoke(const Bindings& bindings, const Value& value = {});

}  // namespace engine
