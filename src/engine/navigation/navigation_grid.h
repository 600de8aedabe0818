#pragma once

#include <glm/vec2.hpp>

#include "engine/object/object.h"

namespace engine {

// A net of square cells on the ground, on which ways are found. Its object stands in the middle.
//
//   auto path = NavigationGrid::Find("Default")->FindPath(enemy.Position(), hero.Position());
//
// A scene may have several, for those who walk differently: the larger a body, the more it must stay clear
// of.
class NavigationGrid final : public Component {
  COMPONENT(NavigationGrid, Component)
  SETTINGS((std::string, graph, "Default"), (glm::ivec2, cells, 60, 80), (float, cellSize, 0.5f),
           (float, clearance, 0.3f),  // the radius of those who walk here
           (bool, diagonals, true),
           (std::vector<engine::Layer>, obstacles))  // whose colliders are in the way
 public:
  // By the name of its graph; null where no active one has it.
  static NavigationGrid* Find(std::string_view graph);
  static const std::vector<NavigationGrid*>& Active();
  // Scans all active ones.
  static void ScanAll();

  // Looks where colliders stand now.
  void Scan();
  // Marks the cells whose middle is inside the polygon.
  void TagArea(std::span<const glm::vec3> polygon, int tag);

  struct Cell {
    glm::vec3 position{0};  // of its middle
    bool walkable = true;
    uint8_t tag = 0;
  };
  const std::vector<Cell>& Cells() const { return _cells; }
  const Cell* CellAt(glm::vec3 position) const;  // null outside
  // Whatever it is like, or only one that can be walked on and, unless it is negative, has that tag.
  const Cell* Nearest(glm::vec3 position) const;
  const Cell* NearestWalkable(glm::vec3 position, int tag = -1) const;
  // The point of the cell that is nearest to a position.
  glm::vec3 ClosestPoint(const Cell& cell, glm::vec3 position) const;

  // From cell to cell, both ends included; fewer than two points where there is no way or none to go.
  std::vector<glm::vec3> FindPath(glm::vec3 from, glm::vec3 to) const;
  // The same in its turn: only so many cells are looked at in a frame. Dispose to call it off.
  Subscription RequestPath(glm::vec3 from, glm::vec3 to, std::function<void(std::vector<glm::vec3>)> found);

 protected:
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  void LayOut();
  glm::ivec2 PlaceOf(glm::vec3 position) const;
  bool Contains(glm::ivec2 place) const;
  int IndexOf(glm::ivec2 place) const { return place.y * _size.x + place.x; }
  bool IsFree(glm::ivec2 place) const {
    return Contains(place) && _cells[static_cast<size_t>(IndexOf(place))].walkable;
  }
  template <class Accept>
  const Cell* NearestIf(glm::vec3 position, Accept accept) const;
  std::vector<int> Search(int start, int goal) const;

  std::vector<Cell> _cells;  // row by row, from the lower left
  glm::ivec2 _size{0};
  glm::vec3 _corner{0};
};

// Rounds off a path, in pieces of at most that length. The ends stay.
std::vector<glm::vec3> SmoothPath(const std::vector<glm::vec3>& path, float maxSegmentLength);

}  // namespace engine
