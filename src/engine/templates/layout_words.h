#pragma once

#include "engine/object/object.h"
#include "engine/reflect/value.h"

namespace engine {

// What the words of a short layout's line do to its object, apart from its placement. All throw FormatError
// where the object has nothing that the word could mean, but for "gap" and "pad", which then do nothing.

// A colour, a text in apostrophes, an alignment, "gap", "pad" and the like. False for any other word.
bool ApplyStyleWord(Object& object, const std::string& word, const std::string& value);

// By its name, with or without the underscore. Null for none.
const Field* FindSetting(const ComponentClass& componentClass, std::string_view name);

// The component that has "setting" or "Class.setting": the object's newest, or one in its template's slots.
std::pair<Component*, const Field*> FindSettingAround(Object& object, std::string_view name);

// What is written after the equals sign. Lists are parted by commas, lists of records by bars; a record is
// given by its first field. "none" is no object.
Value ValueOfWord(const std::string& text, Component& component, const Field& field);

}  // namespace engine
