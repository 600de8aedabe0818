#pragma once

#include <array>
#include <vector>

#include "engine/ui/rectangle.h"

namespace engine {

// Inner margins.
struct Margins {
  FIELDS((int, left), (int, right), (int, top), (int, bottom))
  int Horizontal() const { return left + right; }
  int Vertical() const { return top + bottom; }
};

// Places the children of its object, in their order. That happens in the layout phase whenever their number,
// sizes or texts have changed, so sizes are right in the next frame. Until then a child may be moved freely.
class LayoutGroup : public Component {
  COMPONENT(LayoutGroup, Component)
  SETTINGS((Margins, padding),
           (glm::vec2, align, 0.0f, 1.0f),         // where children stand that don't fill it: upper left
           (bool, fitWidth),                       // its own size follows the children's
           (bool, fitHeight), (float, maxHeight))  // to which it fits; 0: any
 public:
  // What the children need, with margins: the width for axis 0, the height for axis 1.
  virtual float Need(int axis) const = 0;
  // The size it takes where it fits.
  float FittingSize(int axis) const;
  bool Fits(int axis) const { return axis == 0 ? fitWidth : fitHeight; }

  // Places everything anew in this frame's layout phase: in the groups at, above and below the element.
  static void Mark(const Object& element);
  // The same at once, at and below it.
  static void RebuildNow(const Object& element);

 protected:
  // A child's stretch on one axis, counted from the left or the top.
  struct Place {
    Rectangle* child;
    int id;
    float start, size;
    friend bool operator==(const Place&, const Place&) = default;
  };
  using Places = std::vector<Place>;

  // Appends the place of each child.
  virtual void Arrange(int axis, Places& places) const = 0;
  // The children that take part in the layout.
  template <class Visit>
  void ForEachChild(Visit visit) const;
  float Inner(int axis) const;  // its size without margins
  float Before(int axis) const { return static_cast<float>(axis == 0 ? padding.left : padding.top); }
  float Margin(int axis) const {
    return static_cast<float>(axis == 0 ? padding.Horizontal() : padding.Vertical());
  }
  // From the left or the top, for something that leaves room.
  float Shift(int axis, float room) const { return room * (axis == 0 ? align.x : 1 - align.y); }

  void OnActivated() override;
  void OnDeactivated() override;

 private:
  struct Run;
  void Apply(int axis);
  std::array<Places, 2> _places;
};

// What a layout group should know of a child.
class LayoutElement : public Component {
  COMPONENT(LayoutElement, Component)
  SETTINGS((bool, ignored),        // it is left where it is
           (float, width, -1.0f),  // preferred, instead of what its graphics would like
           (float, height, -1.0f))
};

ENUM(ChildSize,
     Own,        // left as it is
     Preferred,  // what it needs
     Fill);      // across: all there is; along: what it needs and an equal share of the rest

// A row or a column.
class LinearLayoutGroup : public LayoutGroup {
  COMPONENT_BASE(LinearLayoutGroup, LayoutGroup)
  SETTINGS((float, spacing), (ChildSize, childWidth, ChildSize::Own),
           (ChildSize, childHeight, ChildSize::Own))
 public:
  float Need(int axis) const override;

 protected:
  explicit LinearLayoutGroup(int along) : _along(along) {}
  void Arrange(int axis, Places& places) const override;

 private:
  ChildSize Mode(int axis) const { return axis == 0 ? childWidth : childHeight; }
  float SizeOf(const Rectangle& child, int axis) const;
  int _along;
};

class VerticalLayoutGroup final : public LinearLayoutGroup {
  COMPONENT(VerticalLayoutGroup, LinearLayoutGroup)
 public:
  VerticalLayoutGroup() : LinearLayoutGroup(1) {}
};

class HorizontalLayoutGroup final : public LinearLayoutGroup {
  COMPONENT(HorizontalLayoutGroup, LinearLayoutGroup)
 public:
  HorizontalLayoutGroup() : LinearLayoutGroup(0) {}
};

// Equal cells, row by row.
class GridLayoutGroup final : public LayoutGroup {
  COMPONENT(GridLayoutGroup, LayoutGroup)
  SETTINGS((glm::vec2, cellSize, 100.0f, 100.0f), (glm::vec2, spacing, 0.0f, 0.0f),
           (int, columns))  // 0: as many as fit
 public:
  float Need(int axis) const override;

 protected:
  void Arrange(int axis, Places& places) const override;

 private:
  int Columns() const;
};

// One after another, line by line, like the words of a text. Labels get the height they need.
class FlowLayoutGroup final : public LayoutGroup {
  COMPONENT(FlowLayoutGroup, LayoutGroup)
  SETTINGS((glm::vec2, spacing, 0.0f, 0.0f))
 public:
  float Need(int axis) const override;

 protected:
  void Arrange(int axis, Places& places) const override;

 private:
  float SizeOf(const Rectangle& child, int axis) const;
  // The size that all lines need.
  float Flow(int axis, Places& places) const;
};

}  // namespace engine
