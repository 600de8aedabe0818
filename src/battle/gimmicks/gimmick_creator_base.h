#pragma once

#include "battle/room/battle_enums.h"
#include "data/enums/conversions.h"
#include "engine/object/object.h"

namespace engine {
class Tilemap;
}

namespace Korvane {

class GoGimmickBase;

// Stands in a room's layout where a gimmick is to be, with its settings. It goes once that is made.
class GimmickCreatorBase : public Component {
  COMPONENT(GimmickCreatorBase, Component)
  SETTINGS((E_Direction4, Direction),        // where it faces or acts
           (bool, StartActivate, true),      // on from the room's beginning, unless a tree decides
           (bool, DeactivateStageComplete),  // off in a room that is complete
           (int, GroupId), (std::string, _behaviourTree))
 public:
  // Null where none can be made. `tilemap` tells where the cells of the room are.
  virtual Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) = 0;
  // Once it is known where one can walk.
  virtual Task<> CreateGimmickAfter() { return Task<>::FromResult(); }
  // Whether it is there for somebody who comes in from that side.
  virtual bool IsCreate(E_Direction4 enterDirection) const { return true; }

  glm::vec3 DirectionVector() const { return ConvertWorldVector(Direction); }

 protected:
  // Of the middle of a cell.
  static glm::vec3 GetWorldPosition(const Tilemap& tilemap, glm::ivec3 cell);
  // At this place, from a template. Throws where there is none.
  template <class T>
  Task<Ptr<T>> Make(std::string path) {
    auto object = co_await MakeFrom(std::move(path));
    auto& gimmick = object->template GetOrAdd<T>();
    GiveTree(gimmick);
    co_return gimmick;
  }
  // At this place, with nothing to be seen.
  template <class T>
  T& MakeEmpty(std::string name) const {
    auto& gimmick = MakeObject(std::move(name)).template Add<T>();
    GiveTree(gimmick);
    return gimmick;
  }

 private:
  Task<Ptr<Object>> MakeFrom(std::string path);
  Object& MakeObject(std::string name) const;
  void GiveTree(GoGimmickBase& gimmick) const;
  static Object* Root();
};

}  // namespace Korvane
