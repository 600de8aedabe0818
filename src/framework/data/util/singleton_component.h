#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Tarsel {

// The base of a component of which one lives through all scenes, on an object of its own. Its first use makes
// it:
//
//   class Reachability : public SingletonComponent<Reachability> {
//     COMPONENT(Reachability, SingletonComponent<Reachability>)
//   …
//   Reachability::Instance().Check();
template <class T>
class SingletonComponent : public Component {
  COMPONENT_BASE(SingletonComponent, Component)
 public:
  static T& Instance() {
    static Ptr<T> instance;
    if (!instance) {
      auto& object = Object::Create(std::string(PlainNameOf<T>()));
      Scenes::KeepAcrossLoads(object);
      instance = &object.Add<T>();
    }
    return *instance;
  }
};

}  // namespace Tarsel
