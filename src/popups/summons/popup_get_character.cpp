/*
 * Sets the battle power and top level of two hero models side by side, then presents the new one
 * in full. The old model gives nothing but its numbers. The hero's views are filled before the
 * wait for input begins, and both models must be non-null, since they are dereferenced at once.
 */
#include "popups/summons/popup_get_character.h"

#include "data/enums/conversions.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupGetCharacter);

namespace {

void ShowStrength(const UserCharacterModel& hero, const Ptr<Label>& power, const Ptr<Label>& maxLevel) {
  auto value = static_cast<int64_t>(hero.DataCharacter->GetBattlePower());
  Ui::Text(power, ToKMB(value, false, E_NUMBER_SUFFIX_TYPE::K_100));
  Ui::Text(maxLevel, hero.MaxLevel());
}

}  // namespace

Task<> PopupGetCharacter::ShowAsync(Shared<UserCharacterModel> beforeModel,
                                    Shared<UserCharacterModel> newModel) {
  SetDisableBackKey(true);
  ShowStrength(*beforeModel, _beforeBattlePower, _beforeMaxLevel);
  ShowStrength(*newModel, _afterBattlePower, _afterMaxLevel);
  co_await ShowHeroAsync(newModel);
  co_await ShowAndWaitAsync();
}

Task<> PopupGetCharacter::ShowHeroAsync(Shared<UserCharacterModel> model) {
  // Lives to the end of the coroutine, so it spans the awaited loads below.
  auto block = HoldInput();
  auto hero = model->DataCharacter;
  Ui::Text(_name, hero->Name());
  // Not awaited, so the weapon icon may finish later than the rest.
  _weaponIconView->InitializeAsync(*hero).Forget();
  co_await _rarityIconView->InitializeAsync(*hero);
  co_await _tagSkillView->InitializeAsync(hero, false, true, 1);
  co_await _tagPassiveView->InitializeAsync(hero, true, true, 1);
  co_await _spineParent->ShowAsync(model->Skin.Master->Spine, static_cast<E_Scene>(-1));
}

}  // namespace Korvane
