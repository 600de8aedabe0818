#include "engine/draw/screen.h"

namespace engine {
namespace {

glm::vec2 size{1080, 1920};
std::optional<Box> safeArea;

}  // namespace

glm::vec2 Screen::Size() { return size; }
void Screen::SetSize(glm::ivec2 newSize) { size = newSize; }
Box Screen::SafeArea() { return safeArea.value_or(Box{{0, 0}, size}); }
void Screen::SetSafeArea(Box area) { safeArea = area; }

}  // namespace engine
