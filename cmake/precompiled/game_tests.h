// Precompiled for the tests of the layers from `userdata` up.
#pragma once

#include <gmock/gmock.h>

#include "game.h"
