#pragma once

#include "data/equipment/data_equip.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/raw_image.h"
#include "framework/framework.h"

namespace Korvane {

// Reveals a weapon together with the hero that it was made for. Otherwise it is unseen and takes no touches.
class ExclusiveWeaponGetPopup final : public Component {
  COMPONENT(ExclusiveWeaponGetPopup, Component)
  SETTINGS((Ptr<CanvasGroup>, _rootCanvasGroup), (Ptr<Button>, _button), (Ptr<Object>, _spineRoot),
           (Ptr<Label>, _gradeName), (Ptr<Label>, _name), (Ptr<RawImage>, _weapon3dView))
 public:
  // Ends with the tap that closes it; at once for a piece that belongs to no hero.
  Task<> ShowAsync(Shared<DataEquip> equip);
};

}  // namespace Korvane
