#pragma once

#include <vector>

namespace engine {

class Camera;
class Canvas;

// All that are active, in the order in which they draw, into a list that the caller keeps from frame to frame.
void ListInDrawingOrder(std::vector<Camera*>& cameras);
void ListInDrawingOrder(std::vector<Canvas*>& canvases);

}  // namespace engine
