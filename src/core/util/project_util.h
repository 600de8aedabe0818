#pragma once

#include <string>
#include <string_view>

#include "engine/core/subscription.h"
#include "framework/framework.h"

namespace Korvane {

// Small helpers that need no state.
struct ProjectUtil {
  // A text as tables store it: "//" stands for "/", and the two characters "\n" for a line break.
  static std::string CheckString(std::string_view text);
  // "+5", "x2": a number with a sign that says what it does.
  static bool HasOperatorSymbol(std::string_view text) {
    return !text.empty() && std::string_view("+-*xX\\").find(text.front()) != text.npos;
  }

  // "ScLobby"; empty before the first scene.
  static std::string CurrentSceneName();
  // The loading picture, for as long as the result lives.
  [[nodiscard]] static ScopedSubscription ShowLoading();
};

}  // namespace Korvane
