/*
 * Loads a glow description, saves the affected material properties, then sets some at once and
 * sways others with endless tweens. Disabling kills the tweens and puts the saved values back.
 * Enabling goes through the same restore first, so one glow can replace another. A counter shared
 * by both lets a load that finishes late notice that it is no longer wanted.
 */
#include "core/effects/outline_color_changer.h"

#include "engine/core/log.h"
#include "engine/reflect/json.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(OutlineColorChanger);

namespace {

// The initializer runs the registration before the loader is asked for such a file.
const bool registered =
    RegisterAssetDecoder(AssetKind::Settings, ".outline.json", [](std::string_view bytes, auto&) {
      auto meta = std::make_shared<OutlineChangeMeta>();
      ReadJson(bytes, TypeOf<OutlineChangeMeta>(), meta.get());
      return meta;
    });

// Has to name every property that Change sets, since only these are saved and restored. The saved
// entries hold views of these names, which works because literals live as long as the program.
constexpr std::string_view changed[] = {"_Outline_Color",
                                        "_Outline_Width",
                                        "_RimLight",
                                        "_RimLightColor",
                                        "_RimLight_Power",
                                        "_RimLight_FeatherOff",
                                        "_LightDirection_MaskOn",
                                        "_Tweak_LightDirection_MaskLevel",
                                        "_Add_Antipodean_RimLight",
                                        "_Ap_RimLightColor",
                                        "_Ap_RimLight_Power",
                                        "_Ap_RimLight_FeatherOff",
                                        "_Tweak_RimLightMaskLevel"};
constexpr int usualWidth = 3;  // of an outline that says nothing else

float Switch(bool on) { return on ? 1.0f : 0.0f; }

}  // namespace

void OutlineColorChanger::EnableOutlineColorChange(const std::string& outlineMetaName) {
  if (!_renderers.empty()) EnableAsync(outlineMetaName).Forget();
}

// Takes the name by value, because the caller's string may be gone by the time loading ends.
Task<> OutlineColorChanger::EnableAsync(std::string outlineMetaName) {
  int request = ++_request;
  auto meta =
      co_await AssetServices::Loader->LoadAsync<OutlineChangeMeta>("Configuration/" + outlineMetaName);
  if (!meta) {
    LogError("OutlineColorChanger outline meta file unavailable : {}", outlineMetaName);
    co_return;
  }
  // A later enable or disable has raised the counter during the load, or the component has died;
  // either way this result is dropped.
  if (request != _request || !Alive()) co_return;
  // Must come before Save, or the glow still running would be recorded as the character's own
  // look.
  DisableOutlineColorChange();
  Save();
  for (auto& info : _materialInfos) Change(info, *meta);
}

void OutlineColorChanger::Save() {
  for (auto& renderer : _renderers) {
    if (!renderer) continue;
    std::vector<MaterialProperties*> materials;
    for (auto* material : renderer->OwnMaterials()) materials.push_back(material);
    // A renderer without materials of its own glows through its overrides.
    if (materials.empty()) materials.push_back(&renderer->overrides);
    for (auto* material : materials) {
      bool isOwnLook = material != &renderer->overrides;  // else a flash, which is over by then
      Saved values;
      for (auto name : changed) values.emplace_back(name, isOwnLook ? material->Find(name) : std::nullopt);
      _materialInfos.push_back({renderer, material, std::move(values)});
    }
  }
}

template <class T>
void OutlineColorChanger::Sway(MaterialInfo& info, std::string_view name, T first, T second, float duration,
                               Ease ease) {
  // Copies the material's pointer and the name's view, so the setter doesn't depend on the info or
  // on this call's arguments.
  auto set = [material = info.material, name](T value) { material->Set(name, value); };
  // Never ends by itself, so the tween is kept for DisableOutlineColorChange to kill.
  _tweeners.push_back(Tween::Value(*info.owner, first, second, duration, set)
                          .SetEase(ease)
                          .SetLoops(-1, LoopMode::BackAndForth));
}

void OutlineColorChanger::Change(MaterialInfo& info, const OutlineChangeMeta& meta) {
  auto& material = *info.material;
  auto& outline = meta.OutlineChange;
  auto width = static_cast<float>(material.Get<int>("_Outline_Width", usualWidth));
  // The cast drops fractions: 3 times 1.5 gives 4.
  material.Set("_Outline_Width", static_cast<int>(width * outline.WidthMultiplier));
  Sway(info, "_Outline_Color", outline.FirstColor, outline.SecondColor, outline.ChangeDuration,
       outline.EaseType);

  auto& rim = meta.RimLightChange;
  material.Set("_RimLight", Switch(rim.IsRimLightOn));
  // With the rim light off, its other properties stay untouched, those of the mask and the
  // antipodean light included.
  if (!rim.IsRimLightOn) return;
  auto sway = [&](std::string_view name, auto first, auto second) {
    Sway(info, name, first, second, rim.ChangeDuration, rim.EaseType);
  };
  material.Set("_RimLight_FeatherOff", Switch(rim.RimLightFeatherOff));
  material.Set("_Tweak_RimLightMaskLevel", rim.RimLightMaskLevel);
  sway("_RimLightColor", rim.FirstColor, rim.SecondColor);
  sway("_RimLight_Power", rim.FirstPower, rim.SecondPower);

  auto& mask = rim.LightDirectionMask;
  material.Set("_LightDirection_MaskOn", Switch(mask.IsLightDirectionMaskOn));
  if (mask.IsLightDirectionMaskOn) sway("_Tweak_LightDirection_MaskLevel", mask.FirstLevel, mask.SecondLevel);

  auto& back = rim.ApRimLight;
  material.Set("_Add_Antipodean_RimLight", Switch(back.IsApRimLightOn));
  if (!back.IsApRimLightOn) return;
  material.Set("_Ap_RimLight_FeatherOff", Switch(back.ApRimLightFeatherOff));
  sway("_Ap_RimLightColor", back.FirstColor, back.SecondColor);
  sway("_Ap_RimLight_Power", back.FirstPower, back.SecondPower);
}

void OutlineColorChanger::DisableOutlineColorChange() {
  // Makes a load still under way give up when it returns.
  ++_request;
  // The tweens go first, as one still running could write over the restored values.
  for (auto& tween : std::exchange(_tweeners, {})) tween.Kill();
  // The material belongs to its renderer, so its plain pointer may be used only while the owner
  // lives. Emptying the list makes a second call do nothing.
  for (auto& [owner, material, values] : std::exchange(_materialInfos, {}))
    if (owner)
      for (auto& [name, value] : values) material->Put(name, value);
}

}  // namespace Korvane
