// The words that the game adds to short layouts: @KEY and looks=.

#include "engine/core/text.h"
#include "engine/templates/layout_line.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {
namespace {

void ReadTextKey(Object& object, const Value& key, const PartFinder&) {
  auto& caption = TemplateSlots::Of(object, &TemplateSlots::caption);
  auto* label = caption.Get<Label>();
  if (!label) throw FormatError("it has no text for a key");
  auto& localizer = caption.GetOrAdd<TextMeshLocalization>();
  localizer.key = localizer._shown = label->text = key.AsString();
}

template <class T>
T* PartForLook(Object& part, Ptr<Object> TemplateSlots::* slot) {
  auto* found = TemplateSlots::Of(part, slot).Get<T>();
  if (!found) throw FormatError(fmt::format("{} has no {} for a look", part.Name(), T::Class().name));
  return found;
}

// "Lock" shows a part, "Sign=accent" tints it, "Sign:Star" is its picture, "Text@KEY" its text and "Frame>2"
// its own look. A dot is the object itself.
void AddToLook(Object& object, const std::string& change, const PartFinder& find, UITypeSettingInfo& look) {
  auto mark = std::min(change.find_first_of("=:@>"), change.size());
  auto name = change.substr(0, mark), value = change.substr(std::min(mark + 1, change.size()));
  auto* part = name == "." ? &object : find(name);
  if (!part) throw FormatError(fmt::format("a look finds no object {}", name));
  switch (change[mark]) {
    case '=':
      look.TintColorList.push_back(
          {PartForLook<Graphic>(*part, &TemplateSlots::tinted), FromValue<Color>(value)});
      break;
    case ':':
      look.SpriteList.push_back(
          {PartForLook<Image>(*part, &TemplateSlots::signImage), FromValue<AssetLink<Sprite>>(value)});
      break;
    case '@':
      look.LocalizerList.push_back(
          {&PartForLook<Label>(*part, &TemplateSlots::caption)->GetOrAdd<TextMeshLocalization>(), value});
      break;
    case '>':
      look.TypeSettingIdList.push_back(
          {&part->GetOrAdd<UITypeSetting>(), static_cast<int>(ReadNumber(value))});
      break;
    default:
      look.GameObjectList.push_back({part, true});
  }
}

// What one look shows, the others hide.
void HideInOtherLooks(std::vector<UITypeSettingInfo>& looks) {
  std::vector<Ptr<Object>> switched;
  for (auto& look : looks)
    for (auto& shown : look.GameObjectList) switched.push_back(shown._gameObject);
  for (auto& look : looks)
    for (auto& part : switched)
      if (std::ranges::none_of(look.GameObjectList, [&](auto& each) { return each._gameObject == part; }))
        look.GameObjectList.push_back({part, false});
}

// "Open|Lock,Sign=dimText", or a list with a text for each look. The object begins with the parts and tints
// of the first.
void ReadLooks(Object& object, const Value& value, const PartFinder& find) {
  auto texts = value.IsList() ? FromValue<std::vector<std::string>>(value) : Split(value.AsString(), '|');
  std::vector<UITypeSettingInfo> looks(texts.size());
  for (size_t i = 0; i < texts.size(); ++i)
    for (auto& change : Split(ReplaceAll(texts[i], " ", ","), ','))
      if (!change.empty() && change != "-") AddToLook(object, change, find, looks[i]);
  if (looks.empty()) throw FormatError("there are no looks");
  HideInOtherLooks(looks);
  for (auto& part : looks.front().GameObjectList) part.setActive();
  for (auto& tint : looks.front().TintColorList) tint.setActive();
  object.GetOrAdd<UITypeSetting>().infoList = std::move(looks);
}

[[maybe_unused]] const bool layoutWords =
    RegisterLayoutWord("key", &ReadTextKey) && RegisterLayoutWord("looks", &ReadLooks);

}  // namespace
}  // namespace Korvane
