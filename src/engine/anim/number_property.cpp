/*
 * Turns a dotted name into a place where a number can be read and written. Find resolves the name
 * once, first against the object itself and then against its components, whose reflected fields
 * FindSetting walks down to an address. Get and Set go to that place without the name, after
 * checking that the owner is still there. Numbers of the object and enabled flags go through
 * setters, while settings are written straight into memory.
 */
#include "engine/anim/number_property.h"

#include "engine/core/color.h"

namespace engine {
namespace {

// Takes the part before the first dot: "color.a" gives "color" and leaves "a". Without a dot
// nothing is left.
std::string_view TakeWord(std::string_view& name) {
  auto word = name.substr(0, name.find('.'));
  name.remove_prefix(std::min(name.size(), word.size() + 1));
  return word;
}

// x, y, z, w, or r, g, b, a.
int PartIndex(std::string_view part) {
  // The size is checked because find would also match an empty part or "xy". The letters are two
  // runs of four, so g at 5 gives 5 % 4 = 1.
  auto index = part.size() == 1 ? std::string_view("xyzwrgba").find(part) : part.npos;
  return index == part.npos ? -1 : static_cast<int>(index % 4);
}

bool IsNumber(const Type& type) {
  return type.kind == Type::Kind::Float || type.kind == Type::Kind::Int || type.kind == Type::Kind::Bool ||
         type.kind == Type::Kind::Enum;
}

}  // namespace

NumberProperty NumberProperty::Find(Object& object, std::string_view name) {
  NumberProperty found;
  auto rest = name;
  auto word = TakeWord(rest);
  for (auto [text, place] : {std::pair("active", Place::Active), std::pair("position", Place::Position),
                             std::pair("scale", Place::Scale)}) {
    if (word != text) continue;
    found._part = PartIndex(rest);
    bool whole = rest.empty() && (place == Place::Active || place == Place::Scale);
    // Position needs an axis, while active and scale can stand alone with _part at -1. Index 3,
    // from w or a, is refused because there are three axes.
    if (!whole && (found._part < 0 || found._part > 2)) return {};
    found._place = place;
    found._owner = &object;
    return found;
  }
  // The first word is either a component class or already the setting. "Image.color.a" looks for
  // "color.a" in components that are an Image, while "alpha" is tried on one component after
  // another until one has it.
  auto* named = ComponentClass::Find(word);
  for (auto& component : object.Components()) {
    if (named && !component->GetClass().Is(*named)) continue;
    found._owner = component.Get();
    if (named && rest == "enabled") {
      found._place = Place::Enabled;
      return found;
    }
    if (found.FindSetting(*component, named ? rest : name)) return found;
  }
  return {};
}

bool NumberProperty::FindSetting(Component& component, std::string_view name) {
  auto* fields = &component.GetClass().fields;
  void* at = &component;
  const Type* type = nullptr;
  int part = -1;
  while (!name.empty()) {
    auto word = TakeWord(name);
    if (fields) {
      auto field = std::find_if(fields->begin(), fields->end(), [&](auto& f) { return f.name == word; });
      if (field == fields->end()) return false;
      // The offset counts from the record reached so far, so records within records add up.
      at = static_cast<char*>(at) + field->offset;
      type = &field->type();
      fields = type->kind == Type::Kind::Record ? &type->fields() : nullptr;
    } else if (type == &TypeOf<Color>() && PartIndex(word) >= 0) {
      // Relies on r, g, b and a lying side by side as floats: a is three past r.
      at = &static_cast<Color*>(at)->r + PartIndex(word);
      type = &TypeOf<float>();
    } else if (type->kind == Type::Kind::List && part < 0 && PartIndex(word) >= 0) {
      // The index is kept instead of an address, because the list may change its length later;
      // Target looks the element up at each use. A second index is refused.
      part = PartIndex(word);
    } else {
      return false;
    }
  }
  // A name that ends at a record or at a whole list is no number. The type is null for an empty
  // name.
  if (!type || !IsNumber(part < 0 ? *type : type->element())) return false;
  // Stored after the whole walk has succeeded, so a failed try leaves no half-set place for the
  // next component.
  _place = Place::Setting;
  _setting = at;
  _type = type;
  _part = part;
  return true;
}

// Null when a list has become shorter.
void* NumberProperty::Target() const {
  if (_part < 0) return _setting;
  auto index = static_cast<size_t>(_part);
  return index < _type->count(_setting) ? _type->at(_setting, index) : nullptr;
}

bool NumberProperty::Steps() const {
  if (_place != Place::Setting) return _place == Place::Active || _place == Place::Enabled;
  auto kind = (_part < 0 ? *_type : _type->element()).kind;
  return kind == Type::Kind::Bool || kind == Type::Kind::Enum;
}

float NumberProperty::Get() const {
  auto* owner = _owner.Get();
  if (!owner) return 0;
  // A scale of all axes is read from x.
  auto axis = std::max(0, _part);
  // The place tells what the owner is: Find pairs the object with active, position and scale, and
  // a component with the rest. Each cast is valid in its own case.
  auto object = [&]() -> Object& { return static_cast<Object&>(*owner); };
  switch (_place) {
    case Place::None:
      return 0;
    case Place::Active:
      return object().ActiveSelf();
    case Place::Position:
      return object().LocalPosition()[axis];
    case Place::Scale:
      return object().LocalScale()[axis];
    case Place::Enabled:
      return static_cast<Component&>(*owner).Enabled();
    case Place::Setting:
      break;
  }
  auto* target = Target();
  if (!target) return 0;
  auto& type = _part < 0 ? *_type : _type->element();
  if (type.kind != Type::Kind::Float) return static_cast<float>(LoadInt(type, target));
  // Both float and double are of the Float kind, and the size tells them apart.
  return type.size == sizeof(float) ? *static_cast<float*>(target)
                                    : static_cast<float>(*static_cast<double*>(target));
}

void NumberProperty::Set(float value) const {
  auto* owner = _owner.Get();
  if (!owner) return;
  // Replaces one axis and keeps the others: 2 for scale.y turns (1, 1, 1) into (1, 2, 1). Without
  // an axis all three get the value.
  auto with = [&](glm::vec3 v) {
    if (_part < 0) return glm::vec3(value);
    v[_part] = value;
    return v;
  };
  auto object = [&]() -> Object& { return static_cast<Object&>(*owner); };
  switch (_place) {
    case Place::None:
      return;
    case Place::Active:
      return object().SetActive(value >= 0.5f);
    case Place::Position:
      return object().SetLocalPosition(with(object().LocalPosition()));
    case Place::Scale:
      return object().SetLocalScale(with(object().LocalScale()));
    case Place::Enabled:
      return static_cast<Component&>(*owner).SetEnabled(value >= 0.5f);
    case Place::Setting:
      break;
  }
  auto* target = Target();
  if (!target) return;
  auto& type = _part < 0 ? *_type : _type->element();
  // Flags turn on at 0.5. Whole numbers and choices are rounded, halves away from zero: 2.5 is
  // stored as 3.
  if (type.kind == Type::Kind::Float)
    StoreFloat(type, target, value);
  else
    StoreInt(type, target, type.kind == Type::Kind::Bool ? value >= 0.5f : std::llround(value));
}

}  // namespace engine
