#pragma once

#include <vector>

namespace engine {

class Camera;
class Canvas;

// What their InDrawingOrder() gives, into a list that the caller keeps from frame to frame.
void ListInDrawingOrder(std::vector<Camera*>& cameras);
void ListInDrawingOrder(std::vector<Canvas*>& canvases);

}  // namespace engine
