#pragma once

#include <string>
#include <vector>

#include "engine/object/object.h"
#include "engine/reflect/value.h"

namespace engine {

// What an event of a control or a clip does by its template: calls an operation of a component on some
// object. The first component that has the operation gets the call, or the one named: "PopupShop.SelectTab".
//
//   "onClick": [{"target": "Window", "operation": "SelectTab", "value": "2"}]
struct EventCall {
  FIELDS((Ptr<Object>, target), (std::string, operation),
         (std::string, value))  // without one, the event's own value is passed
  void Run(const Value& eventValue = {}) const;
};

using EventCalls = std::vector<EventCall>;
void RunAll(const EventCalls& calls, const Value& eventValue = {});

}  // namespace engine
