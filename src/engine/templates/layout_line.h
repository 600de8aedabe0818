#pragma once

#include <functional>
#include <optional>

#include "engine/object/object.h"
#include "engine/reflect/value.h"

namespace engine {

// One line of a short layout, such as "label Name heading left grow". docs/layouts.md has the vocabulary.
struct LayoutLine {
  // The theme's words are replaced by what they stand for.
  explicit LayoutLine(std::string_view text);

  std::string name;
  std::string templatePath;
  int repeat = 0;            // "Star*5"; 0 for a single object
  bool changesPart = false;  // it begins with the name: of a part that came with a template
  std::vector<std::string> words;
};

// Where the words and children of a line go that starts from the template on whose top this is.
class TemplateSlots final : public Component {
  COMPONENT(TemplateSlots, Component)
  SETTINGS((Ptr<Object>, into),       // takes children, "gap" and "pad"
           (Ptr<Object>, caption),    // takes the text and its style
           (Ptr<Object>, signImage),  // takes "sign"
           (Ptr<Object>, tinted))     // takes a colour
 public:
  // The part in that slot; the object itself where it has none.
  static Object& Of(Object& object, Ptr<Object> TemplateSlots::* slot);
};

// Lets a higher layer give `name=value` a meaning. The reader runs once the whole tree stands, and throws
// FormatError for what it can't use.
using PartFinder = std::function<Object*(std::string_view path)>;  // the nearest of that name, or null
using LayoutWordReader = void (*)(Object& object, const Value& value, const PartFinder& find);
bool RegisterLayoutWord(std::string name, LayoutWordReader reader);
LayoutWordReader FindLayoutWord(std::string_view name);

// The words of a line that say how large its object is and where it stands.
class Placement {
 public:
  // False for any other word.
  bool Read(std::string_view word, std::string_view value);
  // `parent` is null for the top of a template.
  void Apply(Object& object, const Object* parent) const;

 private:
  void Resize(Object& object) const;
  void Fill(Object& object) const;
  void Pin(Object& object) const;

  std::array<std::optional<float>, 2> _size;
  std::optional<float> _grow;
  std::optional<glm::vec2> _anchor;
  std::optional<glm::vec4> _inset;
  glm::vec2 _offset{0};
};

// "8", "8,4" (sideways, up and down) or "8,4,8,0", as left, top, right, bottom.
glm::vec4 ReadSides(std::string_view text);
// Throws FormatError.
float ReadNumber(std::string_view text);

}  // namespace engine
