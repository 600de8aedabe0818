#include "engine/draw/material.h"

#include "engine/reflect/json.h"

namespace engine {
namespace {

struct MaterialFile {
  FIELDS((ImageTone, Tone), (bool, OnlyAdds))
};

AssetRef DecodeMaterial(std::string_view bytes, const std::string&) {
  auto json = ParseJson(bytes);
  auto file = FromValue<MaterialFile>(json);
  auto material = std::make_shared<Material>();
  material->Tone = file.Tone;
  material->OnlyAdds = file.OnlyAdds;
  for (auto& [name, value] : json["Properties"].AsMembers()) {
    Color color;
    if (value.IsNumber())
      material->Set(name, static_cast<float>(value.AsDouble()));
    else if (Color::Parse(value.AsString(), color))
      material->Set(name, color);
    else
      material->Set(name, LoadAsset<Texture>(value.AsString()));
  }
  return material;
}

[[maybe_unused]] const bool materialRegistered =
    RegisterAssetDecoder(AssetKind::Material, ".material.json", &DecodeMaterial);

}  // namespace

void MaterialProperties::Put(std::string_view name, std::optional<Value> value) {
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
