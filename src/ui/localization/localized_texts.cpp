/*
 * Replaces keys by texts, and pictures by those of the player's language, on the label or image
 * beside each component. Texts are set at once, while fonts and sprites are loaded in tasks that
 * nobody waits for, so they can appear later.
 */
#include "ui/localization/localized_texts.h"

#include "common/localization/localize.h"
#include "engine/core/text.h"
#include "framework/data/assets/asset_services.h"
#include "ui/extension/ui_extension.h"

namespace Korvane {

REGISTER_COMPONENT(TextLocalization);
REGISTER_COMPONENT(TextMeshLocalization);
REGISTER_COMPONENT(TextNumLocalization);
REGISTER_COMPONENT(ImageLocalization);
REGISTER_COMPONENT(ImageLocalizationController);

namespace {

void ShowText(Label& label, const std::string& key) {
  label.text = key.empty() ? std::string(Trim(label.text)) : Localize::Get(Trim(key));
}

// A language without a font of its own keeps the usual one, which has all letters.
Task<> UseFontOfLanguage(Ptr<Label> label) {
  auto name = Localize::Get("FONT");
  if (name.empty() || name == "FONT" || !AssetServices::Loader) co_return;
  auto font = co_await AssetServices::Loader->LoadAsync<Font>("Font/" + name);
  // The label may have gone while the font was loading.
  if (label && font) label->font = font;
}

}  // namespace

void TextLocalization::OnCreated() {
  auto* label = Get<Label>();
  if (!label) return;
  ShowText(*label, key);
  if (useLocalizedFont) UseFontOfLanguage(label).Forget();
}

void TextMeshLocalization::UpdateKey(std::string newKey) {
  key = std::move(newKey);
  if (auto* label = Get<Label>()) {
    ShowText(*label, key);
    // Kept as the label has it, for Translate to compare with.
    _shown = label->text;
  }
}

void TextMeshLocalization::Translate() {
  auto* label = Get<Label>();
  // If the label shows "Lv. 5" by now and `_shown` is "Level", somebody else has set it, and it
  // stays.
  if (label && (key.empty() || label->text == _shown)) UpdateKey(key);
}

void TextNumLocalization::OnCreated() { UseFontOfLanguage(Get<Label>()).Forget(); }

void ImageLocalization::OnCreated() {
  if (auto* image = Get<Image>(); image && image->sprite) Key = image->sprite->Name();
  LoadAsync().Forget();
}

void ImageLocalization::Load(LocalizedPicture picture) {
  if (auto* image = Get<Image>()) image->sprite = nullptr;
  Atlas = std::move(picture.Atlas);
  Key = std::move(picture.Key);
  LoadAsync().Forget();
}

Task<> ImageLocalization::LoadAsync() {
  Ptr<Image> image = Get<Image>();
  // A copied sprite's name, such as "Logo(Clone)", has to become "Logo" to be found in the atlas.
  auto name = std::string(Trim(ReplaceAll(Key, "(Clone)", "")));
  if (!image || name.empty()) co_return;
  co_await UIExtension::LoadIconInPlaceAsync(image, Icon::Localized(Atlas, name));
  if (image && image->sprite && _isSetNativeSize) image->SetNativeSize();
}

void ImageLocalizationController::UpdateLocalize(LocalizedPicture picture) {
  for (auto& image : _images) {
    if (!image) continue;
    // Cleared before the component may be added, as its OnCreated would otherwise take the old
    // sprite's name for its key and load that.
    image->sprite = nullptr;
    image->GetOrAdd<ImageLocalization>().Load(picture);
  }
}

}  // namespace Korvane
