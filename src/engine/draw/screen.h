#pragma once

#include <functional>
#include <string>

#include <glm/vec2.hpp>

#include "engine/draw/texture.h"
#include "engine/ui/rectangle.h"

union SDL_Event;

namespace engine {

// What the player sees: a window, or without a display a picture in memory that is drawn only when somebody
// looks at it. Places on it are pixels from its lower left corner.
class Screen {
 public:
  // Of a phone's shape and as large as the display allows, unless a size is given. Throws std::runtime_error.
  static void OpenWindow(const std::string& title, glm::ivec2 size = {0, 0});
  static void CloseWindow();

  static glm::vec2 Size();
  // Draws in another resolution than the display's; it is stretched over the window. In headless runs the
  // size is just this one.
  static void SetSize(glm::ivec2 size);
  // The display's own, which a window follows unless SetSize was called.
  static glm::ivec2 DisplaySize();

  // Pixels that cameras draw for one of the screen, from 0.5 to 1.
  static float RenderScale();
  static void SetRenderScale(float scale);

  // What there is to see now: the world complete from a frame's late phase on, the interface after it.
  static std::shared_ptr<Texture> Capture();
  static void SavePng(const std::string& file);

  // Hears the window's events in the input phase, for the whole life of the program.
  static void ListenToEvents(std::function<void(const SDL_Event&)> listener);
  // The place on the screen of a point of the window, which counts from its upper left.
  static glm::vec2 FromWindow(glm::vec2 windowPoint);
};

}  // namespace engine
