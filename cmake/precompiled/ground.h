// Precompiled for every source file: only what nearly all of them need.
#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <initializer_list>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

#include <fmt/format.h>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/core/shared.h"
#include "engine/core/stream.h"
#include "engine/core/task.h"
#include "engine/object/component_class.h"
#include "engine/object/object.h"
#include "engine/reflect/enums.h"
#include "engine/reflect/json.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"
