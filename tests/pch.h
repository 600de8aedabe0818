// Precompiled for every test.
#pragma once

#include <gmock/gmock.h>

#include "../cmake/pch.h"
