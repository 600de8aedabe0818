#pragma once

#include <ranges>

#include "common/localization/localize.h"
#include "engine/templates/template.h"
#include "ui/extension/ui_extension.h"
#include "ui/variants/ui_type_setting.h"

// Filling the parts of a screen. A layout may leave a part out: what sets a missing one does nothing.
namespace Korvane::Ui {

// The object of an object, of a component, or of a handle to either. Null for none.
template <class Part>
Object* ObjectOf(const Part& part) {
  if constexpr (std::is_same_v<Part, Object>)
    return const_cast<Object*>(&part);
  else if constexpr (std::derived_from<Part, Component>)
    return &part.Host();
  else
    return part ? ObjectOf(*part) : nullptr;
}

template <class Part>
void Show(const Part& part, bool isShown = true) {
  if (auto* object = ObjectOf(part)) object->SetActive(isShown);
}
template <class Part>
void Hide(const Part& part) {
  Show(part, false);
}
// With its sign or caption: all that its parent holds.
template <class Part>
void ShowBlockOf(const Part& part, bool isShown) {
  if (auto* object = ObjectOf(part)) Show(object->Parent(), isShown);
}
// One of several pages; none for an index that isn't there.
template <class Part>
void ShowOnly(const std::vector<Part>& parts, int index) {
  for (int i = 0; auto& part : parts) Show(part, i++ == index);
}

void Text(const Ptr<Label>& label, std::string text);
void Text(const Ptr<Label>& label, int64_t number);
void Localized(const Ptr<Label>& label, std::string_view key, const TextArguments& arguments = {});
void Picture(const Ptr<Image>& image, Icon icon);
// By number or enum; true is the first look, false the second.
template <class Which>
void Look(const Ptr<UITypeSetting>& looks, Which which) {
  if (looks) looks->Active(which);
}

namespace filling {

template <class Fill, class Slot, class Item>
void FillOne(Fill& fill, Slot& slot, Item&& item, int index) {
  if constexpr (std::is_invocable_v<Fill&, Slot&, Item&, int>)
    fill(slot, item, index);
  else
    fill(slot, item);
}

// So many shown copies beside the original, which is hidden. Earlier copies are removed.
std::vector<Object*> MakeCopies(Object& original, size_t count);

// Copies what the last slot's row holds for it alone, and returns the slot in it.
Object* AddSlot(const Object& first, const Object& last);

}  // namespace filling

// Shows a slot for each item and hides the rest; items beyond the slots aren't shown. `fill` takes the slot,
// the item and, if it likes, the index.
//
//   Ui::FillSlots(_stars, stars, [](StarView& slot, bool isGained) { slot.Initialize(isGained); });
template <class Slot, class Items, class Fill>
void FillSlots(const std::vector<Ptr<Slot>>& slots, const Items& items, Fill fill) {
  auto item = std::ranges::begin(items);
  for (int index = 0; auto& slot : slots) {
    bool hasItem = item != std::ranges::end(items);
    Show(slot, hasItem);
    if (hasItem && slot) filling::FillOne(fill, *slot, *item, index);
    if (hasItem) ++item;
    ++index;
  }
}

// For a row that a layout draws with the usual number of slots: adds more like its last where there are more
// items.
template <class Slot>
void GrowSlots(std::vector<Ptr<Slot>>& slots, size_t count) {
  while (slots.size() > 1 && slots.size() < count) {
    auto* slot = filling::AddSlot(*ObjectOf(slots.front()), *ObjectOf(slots.back()));
    if constexpr (std::is_same_v<Slot, Object>)
      slots.emplace_back(slot);
    else
      slots.emplace_back(slot->template Get<Slot>());
  }
}

// The same for any number of items: each gets a copy of the original, which a layout group arranges. Long
// lists are a ScrollList's matter.
template <class Slot, class Items, class Fill>
std::vector<Ptr<Slot>> FillCopies(const Ptr<Slot>& original, const Items& items, Fill fill) {
  std::vector<Ptr<Slot>> slots;
  if (!original) return slots;
  for (auto* copy : filling::MakeCopies(*ObjectOf(original), std::ranges::size(items))) {
    if constexpr (std::is_same_v<Slot, Object>)
      slots.emplace_back(copy);
    else
      slots.emplace_back(copy->template Get<Slot>());
  }
  FillSlots(slots, items, fill);
  return slots;
}

}  // namespace Korvane::Ui
