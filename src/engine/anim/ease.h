#pragma once

#include "engine/reflect/enums.h"

namespace engine {

// How a movement gains and loses speed on its way. Unset stands for the default, OutQuad.
ENUM(Ease, Unset, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
     InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo,
     InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce,
     OutBounce, InOutBounce);

// The share of the way covered after `t` of the time, both from 0 to 1. Back and elastic curves overshoot.
float ApplyEase(Ease ease, float t);

}  // namespace engine
