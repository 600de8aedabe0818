#pragma once

#include <glm/vec2.hpp>

#include "engine/draw/texture.h"

namespace engine {

class Camera;

// Draws what all cameras and canvases show, onto a texture or the window. Cameras that cover the screen draw
// `worldScale` pixels for one of it.
void DrawFrame(Texture* target, glm::vec2 size, float worldScale);
// What some cameras see now, each over the one before, in memory.
void DrawCameras(const std::vector<Camera*>& cameras, Texture& target);

}  // namespace engine
