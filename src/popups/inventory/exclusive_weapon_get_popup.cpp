/*
 * Reveals a weapon with its hero in a single coroutine: it loads both figures while the canvas
 * group is unseen, fades the group in and waits for a tap. A guard set before the first wait
 * cleans up on every way out.
 */
#include "popups/inventory/exclusive_weapon_get_popup.h"

#include "battle/views/ui_3d_views.h"
#include "data/characters/data_hero_skin.h"
#include "ui/figures/character_spine_view.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(ExclusiveWeaponGetPopup);

Task<> ExclusiveWeaponGetPopup::ShowAsync(Shared<DataEquip> equip) {
  constexpr float fadeSeconds = 0.5f, lookSeconds = 2;
  auto hero = RevenantMaster::First<&RevenantMaster::GroupKey>(equip->Master->PrivateTarget);
  if (!hero) co_return;
  Ptr<UIEquip3DView> weapon;
  Ptr<UICharacterSpineView> figure;
  // Runs on an early return or an exception too, so each pointer is checked: a view may not be
  // made yet.
  auto hiding = Finally([&] {
    if (weapon) weapon->Host().Destroy();
    if (figure) figure->Host().Destroy();
    if (_button) _button->interactable = false;
    if (!_rootCanvasGroup) return;
    _rootCanvasGroup->alpha = 0;
    _rootCanvasGroup->blocksRaycasts = false;
  });
  _button->interactable = false;
  _rootCanvasGroup->blocksRaycasts = true;
  Ui::Text(_gradeName,
           Localize::Get(fmt::format("TBD_{}", equip->Grade())) + " " + Localize::Get("UI_EQUIP_TXT_GRADE"));
  Ui::Localized(_name, hero->NameKey);

  weapon = co_await Create3dViewAsync(_weapon3dView, equip);
  // Without a skin or a figure the weapon is shown alone.
  if (auto skin = DataHeroSkin(hero->DefaultSkinId).Master) {
    figure = co_await SpineExtension::LoadSpineAsync(_spineRoot, skin->Spine);
    if (figure) co_await figure->InitializeAsync(skin->Spine, true, true, nullptr, E_Scene::Invalid);
  }
  Tween::To(*_rootCanvasGroup, &CanvasGroup::alpha, 1.0f, fadeSeconds);
  // The tween isn't awaited, so this wait covers it: 0.5 s of fading and 2 s to look.
  co_await Delay(fadeSeconds + lookSeconds);
  if (!Alive()) co_return;
  _button->interactable = true;
  co_await ButtonClickEventHelper::OnClickWithSoundAsync(_button, E_Se::Touch);
}

}  // namespace Korvane
