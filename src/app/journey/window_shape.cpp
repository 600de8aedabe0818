/*
 * Turns a shape into pixels: the height is given, and the width follows from the ratio.
 */
#include "app/journey/window_shape.h"

#include "app/journey/step.h"
#include "engine/core/text.h"

namespace Korvane {

glm::ivec2 SizeOfShape(std::string_view shape, int height) {
  auto sides = Split(shape, ':');
  sides.resize(2);
  double across = NumberIn(sides[0]).value_or(0), upwards = NumberIn(sides[1]).value_or(0);
  if (across <= 0 || upwards <= 0)
    throw std::invalid_argument(fmt::format("{} is no shape like 9:16", shape));
  // 9:21 at 1920 gives 822.86, cut to 822.
  return {height * across / upwards, height};
}

}  // namespace Korvane
