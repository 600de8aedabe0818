#include "battle/stage/fog_canvas.h"

namespace Korvane {

REGISTER_COMPONENT(FogCanvas);

void FogCanvas::SetIntensity(float intensity) { _fogImage->SetAlpha(std::clamp(intensity, 0.0f, 1.0f)); }

}  // namespace Korvane
