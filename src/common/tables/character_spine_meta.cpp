/*
 * Loads the figures' placements from ".spines.json" assets, by a decoder registered during static
 * initialisation, and looks them up by scene first and then by figure name.
 */
#include "common/tables/character_spine_meta.h"

#include "engine/reflect/json.h"

namespace Korvane {
namespace {

[[maybe_unused]] const bool characterSpineMetaRegistered =
    RegisterAssetDecoder(AssetKind::Settings, ".spines.json", [](std::string_view bytes, const std::string&) {
      return std::make_shared<CharacterSpineMeta>(FromJson<CharacterSpineMeta>(bytes));
    });

}  // namespace

const SpineMeta* CharacterSpineMeta::Find(E_Scene scene, std::string_view figure) const {
  auto place = std::ranges::find(spineSceneMetas, scene, &SpineSceneMeta::scene);
  if (place == spineSceneMetas.end()) return nullptr;
  auto meta = std::ranges::find(place->spineMetas, figure, &SpineMeta::name);
  // The result points into this asset's vector and must not outlive it.
  return meta == place->spineMetas.end() ? nullptr : &*meta;
}

}  // namespace Korvane
