#pragma once

#include "api/common/combine.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

// What the player has chosen for one fusion. Cards, slots and the list are all drawn from this, so what they
// show is what is sent. Heroes and pieces are known by their uids.
template <class Model>
struct FusionBoard {
  using ModelPtr = Shared<Model>;

  ModelPtr Base;
  std::vector<ModelPtr> Slots;  // one for each material that the base takes; null while it is open

  bool IsBase(const Model& model) const { return Base && Base->Uid == model.Uid; }
  bool IsReady() const { return !Slots.empty() && std::ranges::count(Slots, nullptr) == 0; }
  bool Holds(const Model& model) const {
    return IsBase(model) ||
           std::ranges::any_of(Slots, [&](auto& slot) { return slot && slot->Uid == model.Uid; });
  }
  // False where it wasn't in a slot.
  bool Release(const Model& model) {
    auto slot = std::ranges::find_if(Slots, [&](auto& held) { return held && held->Uid == model.Uid; });
    if (slot != Slots.end()) *slot = nullptr;
    return slot != Slots.end();
  }
  Api::CombineData<Model> Set() const { return {Base, Slots}; }
};

// The buttons that both scenes of fusion have.
class FusionViewBase : public Component {
  COMPONENT_BASE(FusionViewBase, Component)
  SETTINGS((Ptr<UIButton>, _combineBtn), (Ptr<UIButton>, _autoCombineBtn), (Ptr<Button>, _infoButton),
           (Ptr<Object>, _emptyTextObject), (Ptr<Object>, _recipeObject))  // without a base, and with one
 protected:
  void BindHelp(E_GuideType guide);
  void ShowProgress(bool hasBase, bool isReady);
  void ShowAutoButton(bool hasBatch, bool hasRedDot);
};

}  // namespace Korvane
