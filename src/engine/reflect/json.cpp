/*
 * Moves data between JSON text, the generic Value tree and C++ objects laid out by a Type.
 * ValueBuilder parses text into a Value, and ReadValue then walks that tree and the Type together,
 * recursing into elements and fields; WriteValue goes the other way and JsonWriter prints the
 * tree. Mismatches are thrown as FormatError, to which each enclosing record adds its field's
 * name. Two pointers hold the current listener for unknown words and the current finder of
 * references; the scope classes set them, so a scope must be alive during the read that needs it.
 */
#include "engine/reflect/json.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/object/object.h"
#include "engine/reflect/mixed.h"

namespace engine {
namespace {

// Value trees are walked by recursion, so this bounds the stack: 500 open containers pass, one
// more throws.
constexpr int kDeepestNesting = 500;
constexpr size_t kLongestList = 100'000;  // an element of two letters may become a record of a kilobyte

// Builds a Value from the parser's events.
class ValueBuilder : public nlohmann::json_sax<nlohmann::json> {
 public:
  Value root;

  bool null() override { return Put(Value()); }
  bool boolean(bool value) override { return Put(value); }
  bool number_integer(int64_t value) override { return Put(value); }
  bool number_unsigned(uint64_t value) override {
    // Integers are kept signed: anything above INT64_MAX becomes a double, so 18446744073709551615
    // turns into about 1.8e19.
    return value <= INT64_MAX ? Put(static_cast<int64_t>(value)) : Put(static_cast<double>(value));
  }
  bool number_float(double value, const std::string&) override { return Put(value); }
  bool string(std::string& value) override { return Put(std::move(value)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(Value::Members()); }
  bool end_object() override { return Close(); }
  bool start_array(size_t) override { return Open(Value::List()); }
  bool end_array() override { return Close(); }
  bool key(std::string& name) override {
    _name = std::move(name);
    return true;
  }
  bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error) override {
    throw FormatError(error.what());
  }

 private:
  bool Put(Value value) {
    Add(std::move(value));
    return true;
  }
  // Puts a value where the parser stands: as the root when nothing is open, else at the end of the
  // innermost container, under the name that key() left. Returns the stored value, whose address
  // Open keeps.
  Value& Add(Value value) {
    if (_open.empty()) return root = std::move(value);
    auto& container = *_open.back();
    if (container.AsList().size() >= kLongestList) throw FormatError("a list is too long");
    if (container.IsList()) return container.Append(std::move(value));
    return container.Append(std::move(_name), std::move(value));
  }
  bool Open(Value container) {
    if (_open.size() >= kDeepestNesting) throw FormatError("nested too deeply");
    // Only the innermost container grows, so the elements of those around it stay where they are
    // and the pointers in _open hold until Close.
    _open.push_back(&Add(std::move(container)));
    return true;
  }
  bool Close() {
    _open.pop_back();
    return true;
  }

  std::vector<Value*> _open;
  std::string _name;
};

class JsonWriter {
 public:
  explicit JsonWriter(bool indented) : _indented(indented) {}

  void Write(const Value& value) {
    if (value.IsObject()) {
      WriteAll('{', value.AsMembers(), '}', [this](auto& member) {
        WriteText(member.first);
        text += _indented ? ": " : ":";
        Write(member.second);
      });
    } else if (value.IsList()) {
      WriteAll('[', value.AsList(), ']', [this](auto& element) { Write(element); });
    } else if (value.IsString()) {
      WriteText(value.AsString());
    } else if (value.IsNull() || (value.IsNumber() && !std::isfinite(value.AsDouble()))) {
      // JSON has no way to write infinity or NaN, so both come out as null, and a number read from
      // that keeps its default.
      text += "null";
    } else {
      auto written = value.AsString();
      text += written;
      // Keeps a double apart from an integer when it is read again: "5" becomes "5.0", while "2.5"
      // and "1e20" stay as they are.
      bool isWhole = value.IsNumber() && !value.IsInt() && written.find_first_of(".e") == written.npos;
      if (isWhole) text += ".0";
    }
  }

  std::string text;

 private:
  template <class Items, class WriteOne>
  void WriteAll(char open, const Items& items, char close, WriteOne writeOne) {
    text += open;
    ++_depth;
    for (auto& item : items) {
      // Compares addresses, not values, so equal elements still get their commas; this needs the
      // loop to take items by reference.
      if (&item != &items.front()) text += ',';
      BreakLine();
      writeOne(item);
    }
    --_depth;
    if (!items.empty()) BreakLine();
    text += close;
  }

  void BreakLine() {
    if (_indented) text.append("\n").append(2 * _depth, ' ');
  }

  void WriteText(const std::string& value) {
    bool isPlain = std::all_of(value.begin(), value.end(),
                               [](char c) { return c >= ' ' && c <= '~' && c != '"' && c != '\\'; });
    if (isPlain) {
      text.append("\"").append(value).append("\"");
    } else {
      // Escapes what must be escaped and puts the replacement character for bytes that are no
      // valid UTF-8, where dump would otherwise throw.
      text += nlohmann::json(value).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    }
  }

  bool _indented;
  size_t _depth = 0;
};

// Unwraps a conversion or throws with the value found. Callers that have already seen the mismatch
// pass std::nullopt just for the throw.
template <class T>
T Expect(std::optional<T> converted, const Value& value, const char* expected) {
  if (!converted) throw FormatError(fmt::format("expected {}, found {}", expected, WriteJson(value)));
  return *std::move(converted);
}

void ReadInt(const Value& value, const Type& type, void* target) {
  auto number = Expect(value.TryInt(), value, "an integer");
  if (!StoreInt(type, target, number)) throw FormatError(fmt::format("{} is out of range", number));
}

// Set by UnknownWords for its own thread; while it is null, unknown members are skipped silently
// and unknown enum names are only logged.
thread_local UnknownWords::Listener* hearUnknownWord = nullptr;

// An unknown name keeps what is there: a newer server may know more members.
void ReadEnum(const Value& value, const Type& type, void* target) {
  int& member = *static_cast<int*>(target);
  if (value.IsString() && hearUnknownWord && !type.enumInfo->ValueOf(value.AsString())) {
    (*hearUnknownWord)(fmt::format("{} has no member \"{}\"", type.enumInfo->Name(), value.AsString()));
  } else if (value.IsString()) {
    member = ParseEnumOr(*type.enumInfo, value.AsString(), member);
  } else {
    // A number is taken without a check against the members, so a value that has no name is stored
    // too.
    member = static_cast<int>(Expect(value.TryInt(), value, "an enum's member"));
  }
}

void ReadList(const Value& value, const Type& type, void* target) {
  if (!value.IsList()) Expect<bool>(std::nullopt, value, "a list");
  auto& elements = value.AsList();
  // A null element mostly leaves its slot untouched, so old elements have to go before the new
  // size is set.
  type.clear(target);
  type.resize(target, elements.size());
  size_t count = std::min(elements.size(), type.count(target));  // a fixed list takes what it has room for
  for (size_t i = 0; i < count; ++i) ReadValue(elements[i], type.element(), type.at(target, i));
}

void ReadMap(const Value& value, const Type& type, void* target) {
  if (!value.IsObject()) Expect<bool>(std::nullopt, value, "an object");
  type.clear(target);
  for (auto& [name, element] : value.AsMembers()) {
    // A key that comes twice reaches the same slot, and the later element is read over the
    // earlier.
    ReadValue(element, type.element(), MapSlot(type, target, name));
  }
}

// `next` is the field after the one found last: members mostly come in declared order.
const Field* FindField(const std::vector<Field>& fields, std::string_view name, size_t& next) {
  for (size_t i = 0; i < fields.size(); ++i) {
    // Starts at the hint and wraps around: with 4 fields and next at 3 the order is 3, 0, 1, 2.
    // After the last field next is 4, which starts at 0 again.
    auto& field = fields[(next + i) % fields.size()];
    if (!SameInAnyCase(field.name, name)) continue;
    next = static_cast<size_t>(&field - fields.data()) + 1;
    return &field;
  }
  return nullptr;
}

// Set by ReferenceScope; while it is null, ReadValue refuses references.
ReferenceScope::Finder* findReference = nullptr;

void Refer(const Type& type, void* target, Object& object) {
  type.refer(target, &object);
  // The store comes first and the check after it: a reference with nothing living behind it means
  // that the object lacks the wanted component.
  if (type.referredLiving(target)) return;
  auto* wanted = type.target ? type.target() : nullptr;
  throw FormatError(fmt::format("{} has no {}", object.Name(), wanted ? wanted->name : "such component"));
}

// Walks the members given, not the fields, so a field that isn't named keeps its value. `isMixed`
// lets "class" pass without a complaint, since ReadMixed has already used it.
void ReadRecord(const Value& value, const Type& type, void* target, bool isMixed = false) {
  if (!value.IsObject()) Expect<bool>(std::nullopt, value, "an object");
  size_t next = 0;
  for (auto& [name, member] : value.AsMembers()) {
    auto field = FindField(type.fields(), name, next);
    if (!field && hearUnknownWord && !(isMixed && name == "class"))
      (*hearUnknownWord)(fmt::format("{} has no \"{}\"", type.name, name));
    if (!field) continue;
    try {
      ReadValue(member, field->type(), static_cast<char*>(target) + field->offset);
    } catch (const FormatError& error) {
      // Each level puts its own name in front, so an error deep down reads like "Outer.inner:
      // Inner.items: expected a list, found 5".
      throw FormatError(fmt::format("{}.{}: {}", type.name, field->name, error.what()));
    }
  }
}

void ReadMixed(const Value& value, const Type& type, void* target) {
  auto* mixedClass = MixedClass::Find(value["class"].AsString());
  // Null both for a name that isn't registered and for a class that emplaceAs turns down.
  // Otherwise the record exists before its fields are read, and unnamed ones keep their defaults.
  auto* record = mixedClass ? type.emplaceAs(target, mixedClass) : nullptr;
  if (!record) Expect<bool>(std::nullopt, value["class"], "a class that belongs here");
  ReadRecord(value, mixedClass->type(), record, true);
}

// The double that prints as short as the float does.
double Widen(float number) {
  if (!std::isfinite(number)) return number;
  char text[32];
  // A plain cast would widen 0.1f to 0.10000000149011612; going through its shortest text, "0.1",
  // gives the double 0.1 instead.
  auto end = std::to_chars(text, text + sizeof text, number).ptr;
  double wide = number;
  std::from_chars(text, end, wide);
  return wide;
}

}  // namespace

Value ParseJson(std::string_view text) {
  ValueBuilder builder;
  nlohmann::json::sax_parse(text, &builder);
  return std::move(builder.root);
}

std::string WriteJson(const Value& value, bool indented) {
  JsonWriter writer(indented);
  writer.Write(value);
  return std::move(writer.text);
}

void ReadJson(std::string_view text, const Type& type, void* target) {
  ReadValue(ParseJson(text), type, target);
}

std::string WriteJson(const Type& type, const void* source, bool indented) {
  return WriteJson(WriteValue(type, source), indented);
}

void ReadValue(const Value& value, const Type& type, void* target) {
  using Kind = Type::Kind;
  // Handled before the switch, so for the other kinds, references included, null leaves the target
  // alone.
  if (value.IsNull()) {
    if (type.kind == Kind::Optional) type.reset(target);
    if (type.kind == Kind::NullableString) static_cast<NullableString*>(target)->SetNull();
    return;
  }
  switch (type.kind) {
    case Kind::Bool:
      *static_cast<bool*>(target) = Expect(value.TryBool(), value, "true or false");
      break;
    case Kind::Int:
      ReadInt(value, type, target);
      break;
    case Kind::Float:
      StoreFloat(type, target, Expect(value.TryDouble(), value, "a number"));
      break;
    case Kind::Enum:
      ReadEnum(value, type, target);
      break;
    case Kind::String:
      *static_cast<std::string*>(target) = Expect(value.TryString(), value, "text");
      break;
    case Kind::NullableString:
      *static_cast<NullableString*>(target) = Expect(value.TryString(), value, "text");
      break;
    case Kind::Parsed:
      if (!type.parse(target, value.AsString()))
        Expect<bool>(std::nullopt, value, std::string(type.name).c_str());
      break;
    case Kind::Optional:
      ReadValue(value, type.element(), type.emplace(target));
      break;
    case Kind::List:
      ReadList(value, type, target);
      break;
    case Kind::Map:
      ReadMap(value, type, target);
      break;
    case Kind::Record:
      ReadRecord(value, type, target);
      break;
    case Kind::Mixed:
      ReadMixed(value, type, target);
      break;
    case Kind::Reference:
      if (!findReference) throw FormatError("a reference is no data");
      // A finder that returns null clears the reference; an object without the wanted component
      // throws in Refer.
      if (auto* object = (*findReference)(value.AsString()))
        Refer(type, target, *object);
      else
        type.refer(target, nullptr);
      break;
  }
}

// Points findReference at its own member and remembers the finder before it. Scopes can thus nest,
// but must end in reverse order, as local variables do.
ReferenceScope::ReferenceScope(Finder finder)
    : _finder(std::move(finder)), _outer(std::exchange(findReference, &_finder)) {}
ReferenceScope::~ReferenceScope() { findReference = _outer; }

// Nests in the same way, and has to end on the thread that made it, whose pointer it restores.
UnknownWords::UnknownWords(Listener listener)
    : _listener(std::move(listener)), _outer(std::exchange(hearUnknownWord, &_listener)) {}
UnknownWords::~UnknownWords() { hearUnknownWord = _outer; }

void* MapSlot(const Type& type, void* map, const Value& key) {
  if (type.key->kind == Type::Kind::String) {
    std::string text = key.AsString();
    return type.slot(map, &text);
  }
  if (type.key->kind == Type::Kind::NullableString) {
    NullableString text = key.AsString();
    return type.slot(map, &text);
  }
  // Room for the remaining kinds of key, up to eight bytes. ReadValue fills as much as the key's
  // type takes, and slot gets the address of the same bytes.
  int64_t number = 0;
  ReadValue(key, *type.key, &number);
  return type.slot(map, &number);
}

Value WriteValue(const Type& type, const void* source) {
  using Kind = Type::Kind;
  switch (type.kind) {
    case Kind::Bool:
      return *static_cast<const bool*>(source);
    case Kind::Int:
      return LoadInt(type, source);
    case Kind::Float:
      if (type.size == sizeof(float)) return Widen(*static_cast<const float*>(source));
      return *static_cast<const double*>(source);
    case Kind::Enum:
      return *static_cast<const int*>(source);
    case Kind::String:
      return *static_cast<const std::string*>(source);
    case Kind::NullableString: {
      auto& text = *static_cast<const NullableString*>(source);
      return text.IsNull() ? Value() : Value(std::string(text));
    }
    case Kind::Parsed:
      return type.format(source);
    case Kind::Optional: {
      auto content = type.get(const_cast<void*>(source));
      return content ? WriteValue(type.element(), content) : Value();
    }
    case Kind::List: {
      Value::List list;
      list.reserve(type.count(source));
      for (size_t i = 0; i < type.count(source); ++i) {
        list.push_back(WriteValue(type.element(), type.at(const_cast<void*>(source), i)));
      }
      return list;
    }
    case Kind::Map: {
      Value::Members members;
      VisitMap(type, source, [&](const void* key, const void* element) {
        // Names in a JSON object are text, so a key of another kind is turned into text here and
        // back again in MapSlot.
        members.emplace_back(WriteValue(*type.key, key).AsString(), WriteValue(type.element(), element));
      });
      return members;
    }
    case Kind::Record: {
      Value::Members members;
      members.reserve(type.fields().size());
      for (auto& field : type.fields()) {
        members.emplace_back(field.name,
                             WriteValue(field.type(), static_cast<const char*>(source) + field.offset));
      }
      return members;
    }
    case Kind::Mixed: {
      auto* mixedClass = type.mixedClass(source);
      if (!mixedClass) return {};
      auto record = WriteValue(mixedClass->type(), type.get(const_cast<void*>(source)));
      // "class" goes first and the record's own members follow, which is the shape ReadMixed takes
      // apart.
      Value::Members members{{"class", mixedClass->name}};
      for (auto& member : record.AsMembers()) members.push_back(member);
      return members;
    }
    case Kind::Reference:
      break;
  }
  throw FormatError("a reference is no data");
}

}  // namespace engine
