#pragma once

#include "core/effects/outline_change_meta.h"
#include "engine/anim/tween.h"
#include "engine/draw/visual.h"

namespace Korvane {

// Makes a character glow, and puts its own look back.
class OutlineColorChanger : public Component {
  COMPONENT(OutlineColorChanger, Component)
  SETTINGS((std::vector<Ptr<WorldVisual>>, _renderers))
 public:
  void EnableOutlineColorChange(const std::string& outlineMetaName);
  void DisableOutlineColorChange();

 private:
  using Saved = std::vector<std::pair<std::string_view, std::optional<MaterialProperties::Value>>>;
  struct MaterialInfo {
    Ptr<WorldVisual> owner;
    MaterialProperties* material;
    Saved values;
  };
  Task<> EnableAsync(std::string outlineMetaName);
  void Save();
  void Change(MaterialInfo& info, const OutlineChangeMeta& meta);
  // Moves a property back and forth for ever.
  template <class T>
  void Sway(MaterialInfo& info, std::string_view name, T first, T second, float duration, Ease ease);

  std::vector<Tween> _tweeners;
  std::vector<MaterialInfo> _materialInfos;  // as they were before; empty while it is off
  int _request = 0;                          // tells whether a later call came while loading
};

}  // namespace Korvane
