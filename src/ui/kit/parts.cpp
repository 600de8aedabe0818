/*
 * Sets single parts of a screen and clones slots for lists. MakeCopies() rebuilds a whole set of
 * clones beside a hidden original, which remembers them for the next call, while AddSlot()
 * lengthens a row by one.
 */
#include "ui/kit/parts.h"

namespace Korvane {
namespace {

class SlotCopies : public Component {
  COMPONENT(SlotCopies, Component)
 public:
  std::vector<Ptr<Object>> Copies;
};
REGISTER_COMPONENT(SlotCopies);

// "Stage3" becomes "Stage4".
void CountOn(Object& copy) {
  auto name = copy.Name();
  // A name of digits alone finds nothing, and npos + 1 wraps to 0, so all of it is the number.
  // "Star" has no digits at its end and stays as it is.
  auto digits = name.find_last_not_of("0123456789") + 1;
  if (digits < name.size())
    copy.SetName(name.substr(0, digits) + std::to_string(std::stoi(name.substr(digits)) + 1));
}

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
    // The original was switched off before it was cloned, so its copies have to be switched on.
    copy.SetActive(true);
    copies.push_back(&copy);
    kept.emplace_back(copy);
  }
  return copies;
}

Object* Ui::filling::AddSlot(const Object& first, const Object& last) {
  auto isAbove = [](const Object* object, const Object* part) {
    while (part && part != object) part = part->Parent();
    return part != nullptr;
  };
  auto* own = &last;
  std::vector<size_t> way;  // from there down to the slot
  // Climbs until the parent also holds the first slot. With Row/Cell1/Icon and Row/Cell2/Icon it
  // stops at Cell2 and has noted the index of Icon. The two slots need a common ancestor, as
  // nothing else ends the climb.
  for (; !isAbove(own->Parent(), &first); own = own->Parent())
    way.insert(way.begin(), static_cast<size_t>(own->SiblingIndex()));
  auto& copy = Instantiate(*own, own->Parent());
  copy.SetSiblingIndex(own->SiblingIndex() + 1);
  auto* slot = &copy;
  for (size_t index : way) slot = slot->Children().at(index).Get();
  // Where the slot is itself what was copied, the set holds one object, and its name is counted on
  // once instead of twice.
  for (auto* named : std::set{&copy, slot}) CountOn(*named);
  return slot;
}

}  // namespace Korvane
