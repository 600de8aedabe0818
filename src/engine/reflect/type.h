#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/reflect/enums.h"
#include "engine/reflect/for_each.h"
#include "engine/reflect/nullable_string.h"

namespace engine {

class Living;
class Component;
class Object;
template <class T>
class Ptr;
struct ComponentClass;
struct MixedRecord;
struct Type;

// Records declare their fields once:
//
//   struct EquipLevel {
//     FIELDS((int, Id), (std::string, Name), (float, Rate, 1.0f))
//   };
//   struct EquipLevelEx : EquipLevel {
//     FIELDS_AFTER(EquipLevel, (std::vector<int>, Costs))
//   };
//
// Each field is a public member with its default value. JSON (by name), MessagePack (an array in this
// order), save records and the settings of templates all walk over this declaration. A type with a comma
// in it needs an alias. (Templates, so that a source file pays only for the records that it walks over.)
#define FIELDS(...)                       \
  FOR_EACH(FIELD_DECLARE, __VA_ARGS__)    \
  template <class List>                   \
  void DescribeFields(List& fields) {     \
    FOR_EACH(FIELD_DESCRIBE, __VA_ARGS__) \
  }

#define FIELDS_AFTER(BaseRecord, ...)     \
  FOR_EACH(FIELD_DECLARE, __VA_ARGS__)    \
  template <class List>                   \
  void DescribeFields(List& fields) {     \
    BaseRecord::DescribeFields(fields);   \
    FOR_EACH(FIELD_DESCRIBE, __VA_ARGS__) \
  }

#define FIELD_DECLARE(field) FIELD_DECLARE_ field
#define FIELD_DECLARE_(type, name, ...) type name{__VA_ARGS__};
#define FIELD_DESCRIBE(field) FIELD_DESCRIBE_ field
#define FIELD_DESCRIBE_(type, name, ...) fields.Add(#name, name);

struct Field {
  std::string_view name;
  const Type& (*type)();
  size_t offset;
};

// Collects a record's fields from an instance of it.
class FieldList {
 public:
  explicit FieldList(const void* instance) : _instance(static_cast<const char*>(instance)) {}
  template <class T>
  void Add(std::string_view name, const T& member);
  std::vector<Field> Take() { return std::move(_fields); }

 private:
  const char* _instance;
  std::vector<Field> _fields;
};

template <class T>
concept DescribedRecord =
    std::is_class_v<T> && requires(T& record, FieldList& list) { record.DescribeFields(list); };

// A class that records of a mixed list can have; mixed.h tells how to declare one.
struct MixedClass {
  std::string_view name;
  const Type& (*type)();
  std::shared_ptr<MixedRecord> (*make)();

  static const MixedClass* Find(std::string_view name);
  static bool Register(const MixedClass& mixedClass);
};

// What a field can be, and how to reach into it without knowing its C++ type.
struct Type {
  enum class Kind {
    Bool,
    Int,    // any integer; `size` and `isSigned` tell which
    Float,  // float or double
    Enum,   // kept as int; `enumInfo` has the names
    String,
    NullableString,
    Optional,  // a value or null: std::optional, std::shared_ptr, std::unique_ptr
    List,      // std::vector, std::list, std::array
    Map,       // std::map, std::unordered_map, OrderedMap
    Record,
    Mixed,      // a record of one of several classes, or null: std::shared_ptr to a MixedRecord
    Parsed,     // written as text: a colour, or an asset by its path
    Reference,  // Ptr to an object or component; only in settings
  };

  Kind kind;
  std::string_view name;  // a record's class name, without its namespace
  size_t size = 0;
  bool isSigned = true;
  const EnumInfo* enumInfo = nullptr;
  const Type* key = nullptr;                        // of a map
  const Type& (*element)() = nullptr;               // of a list, map or optional
  const std::vector<Field>& (*fields)() = nullptr;  // of a record
  const ComponentClass* (*target)() = nullptr;      // of a reference; null means an object or an interface

  // Optional: the value or null; making one, or clearing it.
  void* (*get)(void* optional) = nullptr;
  void* (*emplace)(void* optional) = nullptr;
  void (*reset)(void* optional) = nullptr;
  // List: its length (a fixed array ignores a new length) and its elements.
  size_t (*count)(const void* list) = nullptr;
  void (*resize)(void* list, size_t count) = nullptr;
  void* (*at)(void* list, size_t index) = nullptr;
  // Map: visits every entry; finds or makes the value for a key.
  void (*visit)(const void* map, void* context,
                void (*entry)(void* context, const void* key, const void* value)) = nullptr;
  void* (*slot)(void* map, const void* key) = nullptr;
  void (*clear)(void* listOrMap) = nullptr;
  // Parsed: from and to text.
  bool (*parse)(void* value, std::string_view text) = nullptr;
  std::string (*format)(const void* value) = nullptr;
  void (*copy)(void* to, const void* from) = nullptr;
  // Reference: points it at an object (a component is looked up there) or clears it with null.
  void (*refer)(void* reference, Object* object) = nullptr;
  Object* (*referred)(const void* reference) = nullptr;
  // The same with the object or component itself.
  void (*referTo)(void* reference, Living* living) = nullptr;
  Living* (*referredLiving)(const void* reference) = nullptr;
  // Mixed: the record's class, null for none; making one of a class, or clearing it with null.
  const MixedClass* (*mixedClass)(const void* mixed) = nullptr;
  void* (*emplaceAs)(void* mixed, const MixedClass* recordClass) = nullptr;
};

template <class T>
const Type& TypeOf();

// Numbers of any size. StoreInt leaves the target alone and returns false where the number doesn't fit.
int64_t LoadInt(const Type& type, const void* source);
bool StoreInt(const Type& type, void* target, int64_t value);
void StoreFloat(const Type& type, void* target, double value);

// Calls `visitor(key, value)` with pointers to both.
template <class Visitor>
void VisitMap(const Type& type, const void* map, Visitor visitor) {
  type.visit(map, &visitor, [](void* context, const void* key, const void* value) {
    (*static_cast<Visitor*>(context))(key, value);
  });
}

template <class T>
void FieldList::Add(std::string_view name, const T& member) {
  auto offset = reinterpret_cast<const char*>(&member) - _instance;
  _fields.push_back({name, &TypeOf<T>, static_cast<size_t>(offset)});
}

// A record's fields, base class first.
template <DescribedRecord T>
const std::vector<Field>& FieldsOf() {
  static const std::vector<Field> fields = [] {
    T instance;
    FieldList list(&instance);
    instance.DescribeFields(list);
    return list.Take();
  }();
  return fields;
}

// "Korvane::EquipMaster" → "EquipMaster".
template <class T>
constexpr std::string_view PlainNameOf() {
  std::string_view text = __PRETTY_FUNCTION__;  // … [T = Korvane::EquipMaster]
  text = text.substr(text.find("T = ") + 4);
  text.remove_suffix(1);
  auto colon = text.find('<') == text.npos ? text.rfind(':') : text.rfind(':', text.find('<'));
  return colon == text.npos ? text : text.substr(colon + 1);
}

// The same with its namespaces and outer classes, as C++ writes it.
template <class T>
constexpr std::string_view FullNameOf() {
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.find("T = ") + 4);
  text.remove_suffix(1);
  return text;
}

namespace detail {

template <class T>
concept OptionalLike = requires(T& t) {
  typename T::element_type;
  t.reset();
  t.get();
} || requires(T& t) {
  typename T::value_type;
  t.has_value();
  t.emplace();
};

template <class T>
concept MapLike = requires(T& t, const typename T::key_type& key) {
  typename T::mapped_type;
  t[key];
};

template <class T>
concept VectorLike = requires(T& t) {  // glm's vectors: a list of fixed length
  typename T::value_type;
  T::length();
  t.x;
};

template <class T>
concept ParsedLike = requires(T& t, std::string_view text) {
  { T::Parse(text, t) } -> std::same_as<bool>;
  { t.Format() } -> std::same_as<std::string>;
};

template <class T>
concept ListLike = requires(T& t) {
  typename T::value_type;
  t.begin();
  t.size();
} && !MapLike<T>;

template <class T>
concept MixedLike = requires(T& t) { t->GetMixedClass(); };

template <class T>
struct IsPtr : std::false_type {};
template <class T>
struct IsPtr<Ptr<T>> : std::true_type {};

template <class T>
Type DescribeType() {
  using Kind = Type::Kind;
  Type type{.kind = Kind::Record, .name = PlainNameOf<T>(), .size = sizeof(T)};
  if constexpr (std::is_copy_assignable_v<T>)
    type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  if constexpr (std::is_same_v<T, bool>) {
    type.kind = Kind::Bool;
  } else if constexpr (std::is_enum_v<T>) {
    static_assert(DescribedEnum<T>, "declare the enum with ENUM");
    type.kind = Kind::Enum;
    type.enumInfo = &EnumInfoOf<T>();
  } else if constexpr (std::is_integral_v<T>) {
    type.kind = Kind::Int;
    type.isSigned = std::is_signed_v<T>;
  } else if constexpr (std::is_floating_point_v<T>) {
    type.kind = Kind::Float;
  } else if constexpr (std::is_same_v<T, std::string>) {
    type.kind = Kind::String;
  } else if constexpr (std::is_same_v<T, NullableString>) {
    type.kind = Kind::NullableString;
  } else if constexpr (IsPtr<T>::value) {
    type.kind = Kind::Reference;
    T::DescribeReference(type);
  } else if constexpr (MixedLike<T>) {
    type.kind = Kind::Mixed;
    type.get = [](void* m) -> void* { return static_cast<T*>(m)->get(); };
    type.mixedClass = [](const void* m) {
      auto& held = *static_cast<const T*>(m);
      return held ? &held->GetMixedClass() : nullptr;
    };
    type.emplaceAs = [](void* m, const MixedClass* recordClass) -> void* {
      auto& held = *static_cast<T*>(m);
      held = recordClass ? std::dynamic_pointer_cast<typename T::element_type>(recordClass->make()) : nullptr;
      return held.get();
    };
  } else if constexpr (ParsedLike<T>) {
    type.kind = Kind::Parsed;
    type.parse = [](void* value, std::string_view text) { return T::Parse(text, *static_cast<T*>(value)); };
    type.format = [](const void* value) { return static_cast<const T*>(value)->Format(); };
  } else if constexpr (VectorLike<T>) {
    type.kind = Kind::List;
    type.element = &TypeOf<typename T::value_type>;
    type.count = [](const void*) { return static_cast<size_t>(T::length()); };
    type.resize = [](void*, size_t) {};
    type.at = [](void* v, size_t index) -> void* { return &(*static_cast<T*>(v))[static_cast<int>(index)]; };
    type.clear = [](void* v) { *static_cast<T*>(v) = T(0); };
  } else if constexpr (DescribedRecord<T>) {
    type.fields = &FieldsOf<T>;
  } else if constexpr (OptionalLike<T>) {
    type.kind = Kind::Optional;
    type.reset = [](void* o) { static_cast<T*>(o)->reset(); };
    if constexpr (requires { typename T::element_type; }) {
      using Element = typename T::element_type;
      type.element = &TypeOf<Element>;
      type.get = [](void* o) -> void* { return static_cast<T*>(o)->get(); };
      type.emplace = [](void* o) -> void* {
        *static_cast<T*>(o) = T(new Element());
        return static_cast<T*>(o)->get();
      };
    } else {
      type.element = &TypeOf<typename T::value_type>;
      type.get = [](void* o) -> void* {
        auto& optional = *static_cast<T*>(o);
        return optional ? &*optional : nullptr;
      };
      type.emplace = [](void* o) -> void* { return &static_cast<T*>(o)->emplace(); };
    }
  } else if constexpr (MapLike<T>) {
    type.kind = Kind::Map;
    type.key = &TypeOf<typename T::key_type>();
    type.element = &TypeOf<typename T::mapped_type>;
    type.count = [](const void* m) { return static_cast<const T*>(m)->size(); };
    type.clear = [](void* m) { static_cast<T*>(m)->clear(); };
    type.slot = [](void* m, const void* key) -> void* {
      return &(*static_cast<T*>(m))[*static_cast<const typename T::key_type*>(key)];
    };
    type.visit = [](const void* m, void* context, void (*entry)(void*, const void*, const void*)) {
      for (auto& [key, value] : *static_cast<const T*>(m)) entry(context, &key, &value);
    };
  } else if constexpr (ListLike<T>) {
    static_assert(!std::is_same_v<T, std::vector<bool>>, "use std::vector<char> or a list of records");
    type.kind = Kind::List;
    type.element = &TypeOf<typename T::value_type>;
    type.count = [](const void* l) { return static_cast<const T*>(l)->size(); };
    type.at = [](void* l, size_t index) -> void* { return &*std::next(static_cast<T*>(l)->begin(), index); };
    if constexpr (requires(T& t) { t.resize(0); }) {
      type.resize = [](void* l, size_t count) { static_cast<T*>(l)->resize(count); };
      type.clear = [](void* l) { static_cast<T*>(l)->clear(); };
    } else {
      type.resize = [](void*, size_t) {};
      type.clear = [](void* l) { *static_cast<T*>(l) = T{}; };
    }
  } else {
    static_assert(DescribedRecord<T>, "declare the record's fields with FIELDS");
  }
  return type;
}

}  // namespace detail

template <class T>
const Type& TypeOf() {
  static const Type type = detail::DescribeType<T>();
  return type;
}

}  // namespace engine
