#pragma once

#include <functional>
#include <string>

#include <glm/vec2.hpp>

#include "engine/draw/texture.h"
#include "engine/ui/rectangle.h"

union SDL_Event;

namespace engine {

// What the player sees: a window, or without a display a picture in memory that is drawn only when somebody
// looks at it.
class Screen {
 public:
  struct Options {
    int width = 1080, height = 1920;
    bool headless = false;
    std::string title;
  };
  static void Open(Options options);
  static void Close();

  // In pixels. Places on the screen count from its lower left corner.
  static glm::vec2 Size();
  // For tests, and for a window that changes.
  static void SetSize(glm::ivec2 size);
  // The part without notches and rounded corners.
  static Box SafeArea();
  static void SetSafeArea(Box area);

  // Pixels drawn for one of the screen, from 0.5 to 1.
  static float RenderScale();
  static void SetRenderScale(float scale);

  // This frame's picture, once everything has moved: from the late phase of the frame on.
  static std::shared_ptr<Texture> Capture();
  static void SavePng(const std::string& file);

  // Hears the window's events, in the input phase.
  static void ListenToEvents(std::function<void(const SDL_Event&)> listener);
};

}  // namespace engine
