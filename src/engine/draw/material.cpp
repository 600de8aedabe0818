/*
 * Decodes material files into Material assets and writes the entries of a property list. The
 * decoder is registered when the program's static objects are set up, and stores what it reads
 * through Set, which ends in Put.
 */
#include "engine/draw/material.h"

#include "engine/reflect/json.h"

namespace engine {
namespace {

struct MaterialFile {
  using PropertyMap = std::map<std::string, std::string>;
  FIELDS((ImageTone, Tone), (bool, OnlyAdds), (PropertyMap, Properties))
};

AssetRef DecodeMaterial(std::string_view bytes, const std::string&) {
  auto file = FromJson<MaterialFile>(bytes);
  auto material = std::make_shared<Material>();
  material->Tone = file.Tone;
  material->OnlyAdds = file.OnlyAdds;
  for (auto& [name, value] : file.Properties) {
    Color color;
    // The first reading that fits wins: a number is kept as float, then a colour is tried, and
    // what is neither is loaded as a texture's path.
    if (auto number = Value(value).TryDouble())
      material->Set(name, static_cast<float>(*number));
    else if (Color::Parse(value, color))
      material->Set(name, color);
    else
      material->Set(name, LoadAsset<Texture>(value));
  }
  return material;
}

[[maybe_unused]] const bool materialRegistered =
    RegisterAssetDecoder(AssetKind::Material, ".material.json", &DecodeMaterial);

}  // namespace

void MaterialProperties::Put(std::string_view name, std::optional<Value> value) {
  // Entry gives a const iterator; its distance from the start makes one that can be written
  // through.
  auto entry = _values.begin() + (Entry(name) - _values.cbegin());
  if (entry == _values.end()) {
    if (value) _values.emplace_back(name, std::move(*value));
  } else if (value) {
    entry->second = std::move(*value);
  } else {
    _values.erase(entry);
  }
}

}  // namespace engine
