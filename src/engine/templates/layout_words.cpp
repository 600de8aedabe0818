/*
 * Gives the style words of a layout line their effect and turns `setting=value` texts into values.
 * ApplyStyleWord sends each word to the part that the template's slots name for it, or to the
 * object itself. For settings, FindSettingAround finds component and field, and ValueOfWord then
 * shapes the text after the field's type. Unusable input throws FormatError, while an unknown
 * style word only returns false.
 */
#include "engine/templates/layout_words.h"

#include "engine/core/text.h"
#include "engine/templates/layout_line.h"
#include "engine/ui/box_layout.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace engine {
namespace {

// Throws if the part lacks a T, even when another part of the template has one.
template <class T>
T& PartIn(Object& object, Ptr<Object> TemplateSlots::* slot) {
  auto* part = TemplateSlots::Of(object, slot).Get<T>();
  if (!part) throw FormatError(fmt::format("it has no {}", T::Class().name));
  return *part;
}

Color ColorNamed(const std::string& name) {
  Color color;
  if (!Color::Parse(name, color)) throw FormatError(fmt::format("{} is no colour", name));
  return color;
}

void TintPart(Object& object, Color color) {
  // An Image is preferred where the part has other graphics as well.
  if (auto* image = TemplateSlots::Of(object, &TemplateSlots::tinted).Get<Image>())
    image->color = color;
  else
    PartIn<Graphic>(object, &TemplateSlots::tinted).color = color;
}

// Of a text, or of the children.
bool AlignPart(Object& object, std::string_view word) {
  static constexpr std::string_view sideways[] = {"left", "center", "right"},
                                    upright[] = {"top", "middle", "bottom"};
  // An index of 3 means not found. "center" is found only sideways and "middle" only upright, so a
  // word changes one axis and leaves the other.
  auto across = std::ranges::find(sideways, word) - sideways,
       down = std::ranges::find(upright, word) - upright;
  if (across == 3 && down == 3) return false;
  if (auto* group = TemplateSlots::Of(object, &TemplateSlots::into).Get<LayoutGroup>()) {
    if (across < 3) group->align.x = static_cast<float>(across) / 2;
    // Upright counts from the bottom: top gives 1, middle 0.5, bottom 0.
    if (down < 3) group->align.y = 1 - static_cast<float>(down) / 2;
  } else {
    auto& label = PartIn<Label>(object, &TemplateSlots::caption);
    // The index becomes the enumerator, so both enums must keep the order of the lists above.
    if (across < 3) label.align = static_cast<TextAlign>(across);
    if (down < 3) label.verticalAlign = static_cast<TextVerticalAlign>(down);
  }
  return true;
}

// Of the group that places the children, or else of a list on the object. Without either it means nothing.
void SetOfArrangement(Object& object, std::string_view name,
                      const std::function<void(const Type&, void*)>& set) {
  auto* group = TemplateSlots::Of(object, &TemplateSlots::into).Get<LayoutGroup>();
  // Holds a single null if there is no group; the next line replaces it.
  std::vector<Component*> components{group};
  if (!group) components = object.GetAll<Component>();
  for (auto* component : components)
    if (auto* field = FindSetting(component->GetClass(), name))
      set(field->type(), reinterpret_cast<char*>(component) + field->offset);
}

void SetGap(Object& object, glm::vec2 gap) {
  SetOfArrangement(object, "spacing", [&](auto& type, void* place) {
    // A spacing that is a list takes both numbers, a single one only the sideways gap.
    ReadValue(type.kind == Type::Kind::List ? ToValue(gap) : Value(gap.x), type, place);
  });
}

void SetPad(Object& object, glm::ivec4 sides) {
  SetOfArrangement(object, "padding", [&](auto& type, void* place) {
    // Types are compared by address, so a padding of another type is left alone. Margins takes
    // left, right, top, bottom: "8,4,8,0" becomes {8, 8, 4, 0}.
    if (&type == &TypeOf<Margins>()) *static_cast<Margins*>(place) = {sides[0], sides[2], sides[1], sides[3]};
  });
}

void SetSign(Object& object, const std::string& sprite) {
  auto& image = PartIn<Image>(object, &TemplateSlots::signImage);
  ReadValue(sprite, TypeOf<AssetLink<Sprite>>(), &image.sprite);
  // A separate sign part may be switched off until it has a picture. If the image is on the object
  // itself, its visibility is left alone.
  if (&image.Host() != &object) image.Host().SetActive(true);
}

// Follows the type down to its elements. `length` is the list's present size and counts only at
// the outermost level; inner calls pass 0.
Value ValueAs(const std::string& text, const Type& type, size_t length) {
  using Kind = Type::Kind;
  if (type.kind == Kind::Reference) return text == "none" ? "" : text;
  if (type.kind == Kind::Bool) return text == "true";
  if (type.kind == Kind::Int || type.kind == Kind::Float) return ParseJson(text);
  if (type.kind == Kind::Record) {
    // The text fills only the first field of a record, which must have at least one.
    auto& first = type.fields().front();
    return Value::Members{{std::string(first.name), ValueAs(text, first.type(), 0)}};
  }
  if (type.kind != Kind::List || text.ends_with('*')) return text;
  Value::List list;
  if (text == "none") return list;
  // Records are parted by '|' so that commas remain free for a list inside them: "1,2|3,4" is two
  // records.
  for (auto& each : Split(text, type.element().kind == Kind::Record ? '|' : ','))
    list.push_back(ValueAs(each, type.element(), 0));
  // One number stands for every part of a vector.
  if (list.size() == 1 && length > 1 && type.element().kind == Kind::Float)
    list.resize(length, Value(list[0]));
  return list;
}

}  // namespace

bool ApplyStyleWord(Object& object, const std::string& word, const std::string& value) {
  // Colours are tried first, so a bare word that names one wins over the style words below. With a
  // value, the word is not taken as a colour.
  if (Color color; value.empty() && Color::Parse(word, color))
    TintPart(object, color);
  else if (word.starts_with('\''))
    PartIn<Label>(object, &TemplateSlots::caption).text = ReplaceAll(word, "'", "");
  else if (word == "color")
    TintPart(object, ColorNamed(value));
  else if (word == "ink")
    PartIn<Label>(object, &TemplateSlots::caption).color = ColorNamed(value);
  else if (word == "sign")
    SetSign(object, value);
  else if (word == "gap")
    SetGap(object, glm::vec2(ReadSides(value)));
  else if (word == "pad")
    SetPad(object, glm::ivec4(ReadSides(value)));
  else if (word == "hidden" || word == "shown")
    object.SetActive(word == "shown");
  else if (word == "first")
    object.SetSiblingIndex(0);
  else
    return AlignPart(object, word);
  return true;
}

// "size" finds both "size" and "_size", in any case. Null if the class has neither.
const Field* FindSetting(const ComponentClass& componentClass, std::string_view name) {
  // The last one wins: a derived class may declare it anew.
  for (auto at = componentClass.fields.rbegin(); at != componentClass.fields.rend(); ++at)
    if (SameInAnyCase(at->name, name) ||
        (at->name.starts_with('_') && SameInAnyCase(at->name.substr(1), name)))
      return &*at;
  return nullptr;
}

// Looks at the object, then its caption part, then the part for children, and on each at the
// component added last first. "Label.text" accepts only a component whose class is called exactly
// "Label".
std::pair<Component*, const Field*> FindSettingAround(Object& object, std::string_view name) {
  auto dot = name.find('.');
  auto className = dot == name.npos ? "" : name.substr(0, dot);
  for (auto* part : {&object, &TemplateSlots::Of(object, &TemplateSlots::caption),
                     &TemplateSlots::Of(object, &TemplateSlots::into)})
    for (auto at = part->Components().rbegin(); at != part->Components().rend(); ++at) {
      auto& componentClass = (*at)->GetClass();
      if (!className.empty() && componentClass.name != className) continue;
      // Without a dot, npos + 1 wraps to 0 and the whole name is used.
      if (auto* field = FindSetting(componentClass, name.substr(dot + 1))) return {at->Get(), field};
    }
  throw FormatError(fmt::format("nothing there has a setting {}", name));
}

Value ValueOfWord(const std::string& text, Component& component, const Field& field) {
  auto& type = field.type();
  auto* place = reinterpret_cast<char*>(&component) + field.offset;
  // The present count lets one number fill a vector: "2" for a setting with three parts gives 2,
  // 2, 2.
  return ValueAs(text, type, type.kind == Type::Kind::List ? type.count(place) : 0);
}

}  // namespace engine
