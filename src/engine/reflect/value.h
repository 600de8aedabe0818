#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

// A JSON or MessagePack value whose form is not known beforehand. Members keep their order.
class Value {
 public:
  using List = std::vector<Value>;
  using Members = std::vector<std::pair<std::string, Value>>;

  Value() = default;  // null
  Value(bool value) : _data(value) {}
  Value(int value) : _data(static_cast<int64_t>(value)) {}
  Value(int64_t value) : _data(value) {}
  Value(double value) : _data(value) {}
  Value(const char* value) : _data(std::string(value)) {}
  Value(std::string value) : _data(std::move(value)) {}
  Value(List value) : _data(std::move(value)) {}
  Value(Members value) : _data(std::move(value)) {}

  bool IsNull() const { return _data.index() == 0; }
  bool IsBool() const { return std::holds_alternative<bool>(_data); }
  bool IsInt() const { return std::holds_alternative<int64_t>(_data); }
  bool IsNumber() const { return IsInt() || std::holds_alternative<double>(_data); }
  bool IsString() const { return std::holds_alternative<std::string>(_data); }
  bool IsList() const { return std::holds_alternative<List>(_data); }
  bool IsObject() const { return std::holds_alternative<Members>(_data); }

  // What it holds, converted where that loses nothing but precision; otherwise the fallback.
  bool AsBool(bool fallback = false) const;
  int64_t AsInt(int64_t fallback = 0) const;
  double AsDouble(double fallback = 0) const;
  std::string AsString(std::string_view fallback = {}) const;
  const List& AsList() const;      // empty for anything else
  const Members& AsMembers() const;  // empty for anything else

  // The member of that name, exact case first, then any case; null where there is none.
  const Value& operator[](std::string_view name) const;
  bool Has(std::string_view name) const;
  void Set(std::string_view name, Value value);  // makes an object of a null value
  void Append(Value value);                      // makes a list of a null value

  friend bool operator==(const Value&, const Value&) = default;

 private:
  std::variant<std::monostate, bool, int64_t, double, std::string, List, Members> _data;
};

}  // namespace engine
