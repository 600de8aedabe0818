#pragma once

#include <glm/vec2.hpp>

#include "data/enums/common_enums.h"
#include "engine/assets/asset.h"
#include "engine/reflect/type.h"

namespace Korvane {

struct SpineMeta {
  FIELDS((std::string, name),  // of the figure
         (glm::vec2, localPos, 0.0f), (glm::vec2, localScale, 1.0f))
};

struct SpineSceneMeta {
  FIELDS((E_Scene, scene), (std::vector<SpineMeta>, spineMetas))
};

// Where the heroes' figures stand in each scene, and how large. Its file is
// Spine/Character/SpineMeta.spines.json.
struct CharacterSpineMeta : Asset {
  static constexpr AssetKind Kind = AssetKind::Settings;
  static constexpr const char* DefaultPath = "Spine/Character/SpineMeta";
  FIELDS((std::vector<SpineSceneMeta>, spineSceneMetas))

  // The first entry counts; null where there is none, and the figure stays where its screen has it.
  const SpineMeta* Find(E_Scene scene, std::string_view figure) const;
};

}  // namespace Korvane
