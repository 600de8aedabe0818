#pragma once

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/object/object.h"

namespace engine {

// A world of its own for each test. What is left over at its end is a leak.
class EngineTest : public testing::Test {
 protected:
  EngineTest() { Scenes::Create("Test"); }
  ~EngineTest() override {
    Scenes::Clear();
    Time::SetScale(1);
    Time::SetStepLength(0.02f);
    EXPECT_EQ(Living::Count(), _living) << "objects were left behind";
    EXPECT_EQ(detail::CoroutineBase::running, _coroutines) << "coroutines still wait";
  }

  // Whether a line like this was logged; a test that expects errors asks.
  bool Logged(std::string_view part) const {
    for (auto& line : _lines)
      if (line.find(part) != line.npos) return true;
    return false;
  }
  const std::vector<std::string>& LogLines() const { return _lines; }

 private:
  int _living = Living::Count();
  int _coroutines = detail::CoroutineBase::running;
  std::vector<std::string> _lines;
  LogListener _listener{[this](LogLevel level, std::string_view line) {
    if (level >= LogLevel::Warning) _lines.emplace_back(line);
  }};
};

}  // namespace engine
