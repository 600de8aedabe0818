/*
 * Filters lines by one program-wide level, prints them to stderr and then hands them to the
 * registered listeners. ReportError is where stray exceptions arrive: it drops cancellations and
 * whatever a registered predicate claims, and sends the rest through Describe to LogError. The
 * lists of listeners and predicates are built on first use, so objects with static lifetime can
 * register in any order.
 */
#include "engine/core/log.h"

#include <cxxabi.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include "engine/core/errors.h"

namespace engine {
namespace {

std::vector<LogListener*>& Listeners() {
  static std::vector<LogListener*> listeners;
  return listeners;
}

std::vector<std::function<bool(const std::exception&)>>& AnsweredKinds() {
  static std::vector<std::function<bool(const std::exception&)>> kinds;
  return kinds;
}

LogLevel leastLevel = LogLevel::Info;

// Standard output is left to what the program is asked for.
spdlog::logger& Output() {
  static const auto output = [] {
    auto logger = spdlog::stderr_color_mt("game");
    logger->set_pattern("[%T.%e] [%^%l%$] %v");
    logger->set_level(spdlog::level::trace);
    return logger;
  }();
  return *output;
}

std::string TypeName(const std::exception& error) {
  int status = 0;
  // The demangler allocates its result with malloc, hence std::free; if it fails the pointer is
  // null and the raw type name is used.
  std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(typeid(error).name(), nullptr, nullptr, &status), std::free);
  return name ? name.get() : typeid(error).name();
}

}  // namespace

// Relies on the order of the enum: with Info as the least, Trace fails and Warning passes.
bool IsLogged(LogLevel level) { return level >= leastLevel; }

void WriteLog(LogLevel level, std::string_view line) {
  if (!IsLogged(level)) return;
  switch (level) {
    case LogLevel::Trace:
      Output().trace(line);
      break;
    case LogLevel::Info:
      Output().info(line);
      break;
    case LogLevel::Warning:
      Output().warn(line);
      break;
    case LogLevel::Error:
      Output().error(line);
      break;
  }
  // Goes through a copy, so a listener may register another while it runs; the new one hears the
  // next line.
  auto listeners = Listeners();
  for (auto* listener : listeners) listener->_listener(level, line);
}

LogListener::LogListener(Listener listener) : _listener(std::move(listener)) { Listeners().push_back(this); }
LogListener::~LogListener() { std::erase(Listeners(), this); }

void SetLogLevel(LogLevel least) { leastLevel = least; }

std::string Describe(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return fmt::format("{} ({})", e.what(), TypeName(e));
  } catch (...) {
    return "unknown error";
  }
}

void AddAnsweredError(std::function<bool(const std::exception&)> isAnswered) {
  AnsweredKinds().push_back(std::move(isAnswered));
}

void ReportError(const std::exception_ptr& error, std::string_view where) {
  try {
    std::rethrow_exception(error);
  } catch (const Cancelled&) {
    return;
  } catch (const std::exception& e) {
    // The first predicate that returns true ends the report without a line.
    for (auto& isAnswered : AnsweredKinds())
      if (isAnswered(e)) return;
  } catch (...) {
  }
  // Exceptions outside std::exception get here without being shown to the predicates, and are
  // logged as "unknown error".
  LogError("{}: {}", where, Describe(error));
}

}  // namespace engine
