#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

// Compares ASCII letters without regard to their case.
bool SameInAnyCase(std::string_view a, std::string_view b);

// A JSON or MessagePack value whose form is not known beforehand. Members keep their order.
class Value {
 public:
  using List = std::vector<Value>;
  using Members = std::vector<std::pair<std::string, Value>>;

  Value() = default;  // null
  Value(bool value) : _data(value) {}
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  Value(T value) : _data(static_cast<int64_t>(value)) {}
  Value(void*) = delete;  // no pointer turns into a bool
  Value(double value) : _data(value) {}
  Value(const char* value) : _data(std::string(value)) {}
  Value(std::string_view value) : _data(std::string(value)) {}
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

  // What it holds, converted where that loses nothing but precision ("5" is 5); otherwise the fallback.
  bool AsBool(bool fallback = false) const { return TryBool().value_or(fallback); }
  int64_t AsInt(int64_t fallback = 0) const { return TryInt().value_or(fallback); }
  double AsDouble(double fallback = 0) const { return TryDouble().value_or(fallback); }
  std::string AsString(std::string_view fallback = {}) const {
    return TryString().value_or(std::string(fallback));
  }
  std::optional<bool> TryBool() const;
  std::optional<int64_t> TryInt() const;
  std::optional<double> TryDouble() const;
  std::optional<std::string> TryString() const;
  const List& AsList() const&;        // empty for anything else
  const Members& AsMembers() const&;  // empty for anything else

  // The member of that name, exact case first, then any case; null where there is none.
  const Value& operator[](std::string_view name) const&;

  // Of a temporary, which is gone before its parts can be used.
  List AsList() &&;
  Members AsMembers() &&;
  Value operator[](std::string_view name) &&;

  bool Has(std::string_view name) const { return Find(name) != nullptr; }
  void Set(std::string_view name, Value value);  // makes an object of a null value
  Value& Append(Value value);                    // makes a list of a null value
  Value& Append(std::string name, Value value);  // the same for an object, without a look for an equal name

  friend bool operator==(const Value&, const Value&) = default;

 private:
  const Value* Find(std::string_view name) const;

  std::variant<std::monostate, bool, int64_t, double, std::string, List, Members> _data;
};

}  // namespace engine
