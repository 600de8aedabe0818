/*
 * Sets up the workroom: a speaking figure and three buttons that carry red dots and lead to other
 * scenes. The dots are worked out once, while the scene is initialized. When it has opened, the
 * bag is shown again if the player had left from there.
 */
#include "scenes/inventory/sc_inventory_presenter.h"

#include "scenes/inventory/inventory_use_case.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(ScInventoryView);
REGISTER_SCENE(ScInventoryPresenter);

Task<> ScInventoryView::InitializeAsync() {
  _spineView->Initialize({EnumName(E_InterfaceDialogueGroup::InventoryRedez)});
  UserEquipUseCase equips;
  _conversionButton->SetRedDot(equips.IsEmptySubSkillSlotInEquipped());
  _fusionButton->SetRedDot(equips.CanFusion());
  _characterCombineButton->SetRedDot(UserCharacterUseCase().CanFusion());
  return Task<>::FromResult();
}

Task<> ScInventoryPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  if (!_headerMenuItems.empty()) InitializeSceneMenu();
  co_await _view->InitializeAsync();
  OnTap(_view->_characterCombineButton, this, [] { SceneMove::ToCharacterCombine(); });
  OnTap(_view->_fusionButton, this, [] { SceneMove::ToFusion(nullptr); });
  OnTap(_view->_conversionButton, this, [] { SceneMove::ToConversion(nullptr); });
  ShowBackButton();
}

Task<> ScInventoryPresenter::FinishOpenAsync() {
  // Not awaited: the task lasts until the bag is closed, and the scene's opening would wait as
  // long.
  if (IsBackToInventory()) ShowInventoryAsync(GetHeaderUserModel()).Forget();
  return ScenePresenterBase::FinishOpenAsync();
}

}  // namespace Korvane
