#pragma once

#include "engine/ui/layout_group.h"

namespace engine {

class Label;

// The least that something can do with on one axis, and what it would like to have.
struct Extent {
  float least = 0, wanted = 0;
};

// Leaves a child's width or height to its BoxLayout. A child without one keeps its own size.
class BoxItem final : public Component {
  COMPONENT(BoxItem, Component)
  SETTINGS((bool, autoWidth, true), (bool, autoHeight, true),
           (float, grow),  // its share of the room that is left along the box
           (float, minWidth), (float, minHeight))
 public:
  bool IsAuto(int axis) const { return axis == 0 ? autoWidth : autoHeight; }
  void SetAuto(int axis, bool isAuto) { (axis == 0 ? autoWidth : autoHeight) = isAuto; }
  // By the text, the children or the scrolled content of its object.
  Extent Measure(int axis) const;

 private:
  Extent MeasureContent(int axis) const;
  Extent MeasureText(const Label& label, int axis) const;

  struct MeasuredText {
    std::string text;
    float fontSize = -1;
    glm::vec2 unwrapped{0};
    float wrappedAt = -1, wrappedHeight = 0;
  };
  mutable MeasuredText _measured;
};

// A row or a column. Across it, children of automatic size are stretched; along it they get what they need,
// and those that grow get the rest. Where the room is too small, texts and scrolling areas give way.
class BoxLayout final : public LayoutGroup {
  COMPONENT(BoxLayout, LayoutGroup)
  SETTINGS((bool, vertical), (float, spacing))
 public:
  float Need(int axis) const override { return Measure(axis).wanted; }
  Extent Measure(int axis) const;

  // While one lives, no box is measured twice.
  struct Pass {
    Pass();
    Pass(const Pass&) = delete;
    ~Pass();
  };

 protected:
  void Arrange(int axis, Places& places) const override;

 private:
  struct Child {
    Rectangle* rectangle;
    Extent extent;
    float grow;
    bool isAuto, isShown;
    bool TakesRoom() const { return isShown && (extent.wanted > 0 || grow > 0); }
  };
  int Along() const { return vertical ? 1 : 0; }
  void MeasureChildren(int axis) const;
  void ArrangeAcross(int axis, Places& places) const;
  void ArrangeAlong(int axis, Places& places) const;

  mutable std::vector<Child> _children;  // as they were last measured
  mutable Extent _extent;
  mutable int _measuredInPass = 0, _measuredAxis = 0;
};

}  // namespace engine
