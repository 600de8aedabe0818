// Precompiled for the tests of the layers up to `data`.
#pragma once

#include <gmock/gmock.h>

#include "ground.h"
