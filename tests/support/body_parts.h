/*
 * Turns a body into a set of text lines that can be compared with another body's, for instance a
 * reused one with a new one. The constructor walks down the objects and writes a line for each
 * state, field, visual override and animator parameter. Values that would differ between equal
 * bodies, such as pointers, are written in a form that doesn't depend on the instance.
 */
#pragma once

#include "engine/anim/animator.h"
#include "engine/draw/visual.h"

namespace Korvane {

// What is seen of a body and what it touches with: a line for each of its objects and components, by its path.
// Where it stands and which way it looks are left out. Two bodies in the same state have the same parts.
class BodyParts {
 public:
  // The body itself has an empty path, so its own name never shows up as a difference.
  explicit BodyParts(const Object& body) : _body(body) { Add(body, ""); }

  // Lines that only one of them has, marked by whose they are.
  std::string DifferenceFrom(const BodyParts& fresh) const {
    // Empty when both have the same lines. A changed value gives two, the "now" line of this body
    // and the "fresh" line of the other.
    std::string difference;
    for (auto& line : _lines)
      if (!fresh._lines.contains(line)) difference += "now   " + line + "\n";
    for (auto& line : fresh._lines)
      if (!_lines.contains(line)) difference += "fresh " + line + "\n";
    return difference;
  }

 private:
  void Add(const Object& object, const std::string& path) {
    Note(path, "is", "active {} layer {} tag {} scale {}", object.ActiveSelf(), EnumName(object.Layer()),
         EnumName(object.Tag()), Text(object.LocalScale()));
    // Only parts below the body are placed. The small shift before the modulo keeps an angle just
    // under zero from reading as 360 while its twin reads as 0.
    if (!path.empty())
      Note(path, "stands", "{} turned {}", Text(object.LocalPosition()),
           Text(glm::mod(object.LocalAngles() + 0.001f, 360.0f)));
    for (auto& component : object.Components()) Add(*component, path);
    for (auto& child : object.Children()) Add(*child, path + "/" + child->Name());
  }

  void Add(Component& component, const std::string& path) {
    auto& kind = component.GetClass();
    Note(path, kind.name, "{}", component.Enabled() ? "on" : "off");
    // Reads each field straight from the component's memory, at the offset its class description
    // gives.
    for (auto& field : kind.fields)
      Note(path, fmt::format("{}.{}", kind.name, field.name), "{}",
           Text(field.type(), reinterpret_cast<char*>(&component) + field.offset));
    if (auto* visual = component.As<WorldVisual>())
      for (auto& [name, value] : visual->overrides.All())
        Note(path, fmt::format("{} has {}", kind.name, name), "{}", std::visit(Print, value));
    if (auto* animator = component.As<Animator>()) {
      for (auto& parameter : animator->Graph().Parameters)
        Note(path, fmt::format("Animator has {}", parameter.Name), "{} {}",
             animator->GetFloat(parameter.Name), animator->IsTriggerPending(parameter.Name));
      Note(path, "Animator", "plays {}", animator->CurrentState().NameHash);
    }
  }

  // The lines go into a set, so the order of children doesn't matter and equal lines count once.
  template <class... Args>
  void Note(const std::string& path, std::string_view what, fmt::format_string<Args...> text,
            Args&&... args) {
    _lines.insert(fmt::format("{} {}: {}", path, what, fmt::format(text, std::forward<Args>(args)...)));
  }

  // The shift lets a tiny negative such as -0.00005 print as 0.00 and not as -0.00.
  static std::string Text(glm::vec3 v) {
    return fmt::format("{:.2f} {:.2f} {:.2f}", v.x + 0.0001f, v.y + 0.0001f, v.z + 0.0001f);
  }

  std::string Text(const Type& type, void* value) const {
    std::string text;
    switch (type.kind) {
      case Type::Kind::Reference: {
        // Two bodies never share their parts' addresses, so a reference is told by where it leads:
        // to a part of this body by name, to the body itself without one, or to something outside.
        auto* object = type.referred(value);
        return !object                   ? "none"
               : object->IsWithin(_body) ? "its " + (object == &_body ? "" : object->Name())
                                         : "another";
      }
      // Each element ends with a comma, so lists of different length differ even where the
      // elements are empty text.
      case Type::Kind::List:
        for (size_t i = 0; i < type.count(value); ++i) text += Text(type.element(), type.at(value, i)) + ", ";
        return text;
      case Type::Kind::Optional:
        return type.get(value) ? Text(type.element(), type.get(value)) : "none";
      case Type::Kind::Record:
        for (auto& field : type.fields())
          text += Text(field.type(), static_cast<char*>(value) + field.offset) + ", ";
        return text;
      case Type::Kind::Mixed:
        return type.mixedClass(value) ? "some" : "none";
      default:
        return WriteJson(type, value);
    }
  }

  // Numbers are rounded to two places; of a texture only its presence is noted.
  static constexpr auto Print = []<class T>(const T& value) -> std::string {
    if constexpr (std::is_same_v<T, Color>)
      return ToJson(value);
    else if constexpr (std::is_arithmetic_v<T>)
      return fmt::format("{:.2f}", static_cast<float>(value));
    else
      return value ? "a texture" : "none";
  };

  // Needed only while the lines are written. They are a snapshot, and later changes to the body
  // don't reach them.
  const Object& _body;
  std::set<std::string> _lines;
};

}  // namespace Korvane
