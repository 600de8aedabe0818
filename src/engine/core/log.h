#pragma once

#include <fmt/format.h>

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Traces tell what a sound run does step by step; they are hidden unless SetLogLevel asks for them.
enum class LogLevel { Trace, Info, Warning, Error };

// Writes a line to the log, and to every listener.
void WriteLog(LogLevel level, std::string_view line);
// Whether lines of this level are written: worth asking before making a long one.
bool IsLogged(LogLevel level);

template <class... Args>
void LogTrace(fmt::format_string<Args...> format, Args&&... args) {
  if (IsLogged(LogLevel::Trace)) WriteLog(LogLevel::Trace, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogInfo(fmt::format_string<Args...> format, Args&&... args) {
  WriteLog(LogLevel::Info, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> format, Args&&... args) {
  WriteLog(LogLevel::Warning, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> format, Args&&... args) {
  WriteLog(LogLevel::Error, fmt::format(format, std::forward<Args>(args)...));
}

// Hears every line while it exists.
class LogListener {
 public:
  using Listener = std::function<void(LogLevel, std::string_view)>;
  explicit LogListener(Listener listener);
  ~LogListener();
  LogListener(const LogListener&) = delete;

 private:
  friend void WriteLog(LogLevel, std::string_view);
  Listener _listener;
};

// Lines below this level are dropped.
void SetLogLevel(LogLevel least);

// "what() (type)" of any exception.
std::string Describe(const std::exception_ptr& error);

// Where an exception ends that nobody is left to catch: it is logged, unless it is of a kind that the
// player has been told about already.
void ReportError(const std::exception_ptr& error, std::string_view where);
void AddAnsweredError(std::function<bool(const std::exception&)> isAnswered);

}  // namespace engine
