#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/reflect/json.h"
#include "engine/reflect/type.h"
#include "engine/reflect/value.h"

namespace engine {

class Component;

// A component's method that events call by name, with no argument or one value.
struct Operation {
  enum class Takes { Nothing, Int, Float, Text, Record };
  std::string_view name;
  std::function<void(Component&, const Value&)> call;
  Takes takes = Takes::Nothing;
};

// A child that a component finds by its name or path.
struct NamedChild {
  std::string_view path;
  const ComponentClass* (*target)();  // null for a plain object
};

// What is known of a component class at run time.
struct ComponentClass {
  std::string_view name;
  const ComponentClass* base = nullptr;
  Component* (*create)() = nullptr;  // null for an abstract class
  std::vector<Field> fields;         // settings, base class first; offsets count from the Component
  std::vector<Operation> operations;
  std::vector<NamedChild> children;
  bool onFrame = false, onLateFrame = false, onStep = false;
  std::vector<const ComponentClass*> lineage;  // from Component down to this one

  // Where an interface lies in the components of this class; none in those that lack it.
  struct InterfacePlace {
    const std::type_info* interface;
    std::optional<ptrdiff_t> offset;
  };
  mutable std::vector<InterfacePlace> interfaces;  // those that somebody has asked for
  mutable uint8_t canvasPart = 0;                  // what it is to a canvas, once one has asked

  // Null for an unknown name.
  static const ComponentClass* Find(std::string_view name);
  static std::vector<const ComponentClass*> All();
  bool Is(const ComponentClass& other) const {
    size_t depth = other.lineage.size();
    return lineage.size() >= depth && lineage[depth - 1] == &other;
  }
  const Operation* FindOperation(std::string_view operation) const;
};

class OperationList {
 public:
  template <class Self, class Result, class... Args>
  void Add(std::string_view name, Result (Self::*method)(Args...)) {
    static_assert(sizeof...(Args) <= 1, "an operation takes at most one value");
    auto call = [method](Component& component, const Value& value) {
      auto& self = static_cast<Self&>(component);
      if constexpr (sizeof...(Args) == 0)
        (void)(self.*method)();
      else
        (void)(self.*method)(Convert<std::decay_t<Args>>(value)...);
    };
    _operations.push_back({name, call, TakesOf<std::decay_t<Args>...>()});
  }
  std::vector<Operation> Take() { return std::move(_operations); }

 private:
  template <class T>
  static T Convert(const Value& value) {
    if constexpr (std::is_same_v<T, bool>)
      return value.AsBool();
    else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
      return static_cast<T>(value.AsInt());
    else if constexpr (std::is_floating_point_v<T>)
      return static_cast<T>(value.AsDouble());
    else if constexpr (DescribedRecord<T>)
      return FromValue<T>(value);
    else
      return T(value.AsString());
  }
  template <class... T>
  static constexpr Operation::Takes TakesOf() {
    if constexpr (sizeof...(T) == 0)
      return Operation::Takes::Nothing;
    else if constexpr ((std::is_floating_point_v<T> && ...))
      return Operation::Takes::Float;
    else if constexpr (((std::is_integral_v<T> || std::is_enum_v<T>) && ...))
      return Operation::Takes::Int;
    else if constexpr ((DescribedRecord<T> && ...))
      return Operation::Takes::Record;
    else
      return Operation::Takes::Text;
  }
  std::vector<Operation> _operations;
};

class ChildList {
 public:
  template <class T>
  void Add(std::string_view path) {
    if constexpr (requires { T::Class(); })
      _children.push_back({path, [] { return &T::Class(); }});
    else
      _children.push_back({path, nullptr});
  }
  std::vector<NamedChild> Take() { return std::move(_children); }

 private:
  std::vector<NamedChild> _children;
};

// Every component class says once in its header what it is:
//
//   class PopupShop : public PopupBase {
//     COMPONENT(PopupShop, PopupBase)
//     SETTINGS((Ptr<Button>, buyButton), (float, fadeTime, 0.3f))   // set by its template
//     CHILDREN((Object, "Effects/Glow"), (Label, "Price"))          // found by name in its template
//     OPERATIONS(Buy, SelectTab)                                    // called by name from events
//    public:
//     void Buy();
//     void SelectTab(int index);
//   };
//
// and in its source REGISTER_COMPONENT(PopupShop); where the classes that its settings refer to must be
// known. Settings are public members. Constructors take nothing and don't touch the object.
#define COMPONENT(Self, /*Base*/...)                                            \
 public:                                                                        \
  using Super = __VA_ARGS__;                                                    \
  using ThisClass = Self;                                                       \
  static const ::engine::ComponentClass& Class();                               \
  const ::engine::ComponentClass& GetClass() const override { return Class(); } \
                                                                                \
 private:

// For class templates and other bases that are never made themselves; nothing to register.
#define COMPONENT_BASE(Self, /*Base*/...) \
 public:                                  \
  using Super = __VA_ARGS__;              \
  using ThisClass = Self;                 \
                                          \
 private:

#define SETTINGS(...)                     \
 public:                                  \
  FOR_EACH(FIELD_DECLARE, __VA_ARGS__)    \
  template <class List>                   \
  void DescribeFields(List& fields) {     \
    Super::DescribeFields(fields);        \
    FOR_EACH(FIELD_DESCRIBE, __VA_ARGS__) \
  }                                       \
                                          \
 private:

#define CHILDREN(...)                            \
 public:                                         \
  template <class List>                          \
  static void DescribeChildren(List& children) { \
    Super::DescribeChildren(children);           \
    FOR_EACH(CHILD_DESCRIBE, __VA_ARGS__)        \
  }                                              \
                                                 \
 private:
#define CHILD_DESCRIBE(child) CHILD_DESCRIBE_ child
#define CHILD_DESCRIBE_(type, path) children.template Add<type>(path);

#define OPERATIONS(...)                              \
 public:                                             \
  template <class List>                              \
  static void DescribeOperations(List& operations) { \
    Super::DescribeOperations(operations);           \
    FOR_EACH(OPERATION_DESCRIBE, __VA_ARGS__)        \
  }                                                  \
                                                     \
 private:
#define OPERATION_DESCRIBE(method) operations.Add(#method, &ThisClass::method);

#define REGISTER_COMPONENT(Self)                                                          \
  const ::engine::ComponentClass& Self::Class() {                                         \
    static const ::engine::ComponentClass& componentClass = ::engine::detail::AddClass(   \
        #Self, ::engine::detail::BaseClassOf<Super>(), ::engine::detail::MakerOf<Self>(), \
        !std::is_same_v<decltype(&Self::OnFrame), void (::engine::Component::*)()>,       \
        !std::is_same_v<decltype(&Self::OnLateFrame), void (::engine::Component::*)()>,   \
        !std::is_same_v<decltype(&Self::OnStep), void (::engine::Component::*)()>);       \
    return componentClass;                                                                \
  }                                                                                       \
  [[maybe_unused]] static const bool registered##Self = ::engine::detail::AnnounceClass(&Self::Class)

namespace detail {

struct ClassMaker {
  Component* (*create)();
  std::vector<Field> (*fields)();
  std::vector<Operation> (*operations)();
  std::vector<NamedChild> (*children)();
};

const ComponentClass& AddClass(std::string_view name, const ComponentClass* base, ClassMaker maker,
                               bool onFrame, bool onLateFrame, bool onStep);
bool AnnounceClass(const ComponentClass& (*getClass)());

template <class Base>
const ComponentClass* BaseClassOf() {
  if constexpr (requires { Base::Class(); })
    return &Base::Class();
  else
    return BaseClassOf<typename Base::Super>();
}

template <class Self>
ClassMaker MakerOf() {
  auto operations = [] {
    OperationList list;
    Self::DescribeOperations(list);
    return list.Take();
  };
  auto children = [] {
    ChildList list;
    Self::DescribeChildren(list);
    return list.Take();
  };
  if constexpr (std::is_abstract_v<Self>)
    return {nullptr, [] { return std::vector<Field>(); }, operations, children};
  else
    return {[]() -> Component* { return new Self(); },
            [] {
              std::unique_ptr<Self> sample(new Self());
              FieldList list(static_cast<Component*>(sample.get()));
              sample->DescribeFields(list);
              return list.Take();
            },
            operations, children};
}

}  // namespace detail
}  // namespace engine
