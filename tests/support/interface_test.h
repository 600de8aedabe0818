#pragma once

#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine_test.h"

namespace engine {

// A canvas as large as the design, one pixel a unit, and a finger.
class InterfaceTest : public EngineTest {
 protected:
  InterfaceTest() {
    Input::Reset();
    canvas->Add<Canvas>();
  }

  // An element that takes touches, its centre so far from its parent's.
  Object& Element(std::string name, Object* parent, glm::vec2 center = {0, 0}, glm::vec2 size = {100, 100}) {
    auto& element = Object::Create(std::move(name), parent);
    element.Add<TouchArea>();
    element.Rectangle()->anchoredPosition = center;
    element.Rectangle()->SetSize(size);
    return element;
  }
  // On the screen.
  static glm::vec2 CenterOf(const Object& element) {
    return glm::vec2(element.ToWorld({element.Rectangle()->LocalBox().Center(), 0}));
  }

  using Kind = InputEvent::Kind;
  static void Pointer(Kind kind, glm::vec2 position, int finger = 0) {
    Input::PostPointer(kind, position, finger);
    Loop::Frame();
  }
  static void Tap(glm::vec2 position) {
    Pointer(Kind::PointerDown, position);
    Pointer(Kind::PointerUp, position);
  }
  static void Tap(const Object& element) { Tap(CenterOf(element)); }
  static void Drag(glm::vec2 from, glm::vec2 to, int frames = 10, bool release = true) {
    Pointer(Kind::PointerDown, from);
    for (int i = 1; i <= frames; ++i)
      Pointer(Kind::PointerMove, from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
    if (release) Pointer(Kind::PointerUp, to);
  }

  Object* canvas = &Object::Create("Canvas");
};

}  // namespace engine
