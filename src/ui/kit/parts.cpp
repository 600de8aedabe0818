#include "ui/kit/parts.h"

namespace Korvane {
namespace {

class SlotCopies : public Component {
  COMPONENT(SlotCopies, Component)
 public:
  std::vector<Ptr<Object>> Copies;
};
REGISTER_COMPONENT(SlotCopies);

}  // namespace

void Ui::Text(const Ptr<Label>& label, std::string text) {
  if (label) label->text = std::move(text);
}

void Ui::Text(const Ptr<Label>& label, int64_t number) { Text(label, std::to_string(number)); }

void Ui::Localized(const Ptr<Label>& label, std::string_view key, const TextArguments& arguments) {
  Text(label, arguments.empty() ? Localize::Get(key) : Localize::Get(key, arguments));
}

void Ui::Picture(const Ptr<Image>& image, Icon icon) { UIExtension::LoadIcon(image.Get(), std::move(icon)); }

std::vector<Object*> Ui::filling::MakeCopies(Object& original, size_t count) {
  original.SetActive(false);
  auto& kept = original.GetOrAdd<SlotCopies>().Copies;
  for (auto& old : std::exchange(kept, {}))
    if (old) old->Destroy();
  std::vector<Object*> copies;
  for (size_t i = 0; i < count; ++i) {
    auto& copy = Instantiate(original, original.Parent());
    copy.SetName(fmt::format("{}{}", original.Name(), i + 1));
    copy.SetSiblingIndex(original.SiblingIndex() + static_cast<int>(i) + 1);
    copy.SetActive(true);
    copies.push_back(&copy);
    kept.emplace_back(copy);
  }
  return copies;
}

}  // namespace Korvane
