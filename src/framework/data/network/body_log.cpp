/*
 * Writes the time and the body of a request or reply to the trace log. A body is parsed into a
 * tree of values, copied with its secret texts masked and written out again as JSON. The build
 * decides by LogsBodies whether that happens at all.
 */
#include "framework/data/network/body_log.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/reflect/json.h"
#include "framework/data/util/date_time.h"

namespace Tarsel {
namespace {

#ifdef NDEBUG
constexpr bool LogsBodies = false;
#else
constexpr bool LogsBodies = true;
#endif

bool IsSecret(const std::string& memberName) {
  auto name = ToLower(memberName);
  // A word counts anywhere in the lower-cased name, so "accessToken" is masked, and "author" too,
  // for its "auth".
  for (auto* word : {"vendorid", "token", "password", "session", "secret", "auth", "email", "receipt"})
    if (name.find(word) != name.npos) return true;
  return false;
}

Value WithoutSecrets(const Value& value) {
  if (value.IsList()) {
    Value::List list;
    for (auto& element : value.AsList()) list.push_back(WithoutSecrets(element));
    return list;
  }
  if (!value.IsObject()) return value;
  Value::Members members;
  // Members that aren't masked go through the same copying, so objects inside objects and lists
  // are checked by their own names.
  for (auto& [name, member] : value.AsMembers())
    members.emplace_back(name, IsSecret(name) && member.IsString() ? Value("***") : WithoutSecrets(member));
  return members;
}

std::string Shown(std::string_view json) {
  try {
    return WriteJson(WithoutSecrets(ParseJson(json)));
  } catch (const FormatError&) {
    // Text that doesn't parse can't be searched for secrets, so just its size is shown.
    return fmt::format("{} bytes that are no JSON", json.size());
  }
}

}  // namespace

void LogBody(std::string_view direction, std::string_view apiName, std::string_view json) {
  if (!IsLogged(LogLevel::Trace)) return;
  LogTrace("{} time : {}", direction, DateTime::LocalNow().Format("yyyy-MM-dd HH:mm:ss.fff"));
  LogTrace("{} {} : {}", direction, apiName, LogsBodies ? Shown(json) : "");
}

}  // namespace Tarsel
