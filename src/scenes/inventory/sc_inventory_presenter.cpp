#include "scenes/inventory/sc_inventory_presenter.h"

#include "common/navigation/scene_move.h"
#include "scenes/inventory/inventory_use_case.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(ScInventoryView);
REGISTER_COMPONENT(ScInventoryPresenter);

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
  ReopenInventory(GetHeaderUserModel());
  _view->_characterCombineButton->OnClickEvent()
      .Subscribe([] { SceneMove::ToCharacterCombine(); })
      .AddTo(*this);
  _view->_fusionButton->OnClickEvent().Subscribe([] { SceneMove::ToFusion(nullptr); }).AddTo(*this);
  _view->_conversionButton->OnClickEvent().Subscribe([] { SceneMove::ToConversion(nullptr); }).AddTo(*this);
  OnBack().Subscribe([] { SceneManager::BackNoRepeatAsync().Forget(); }).AddTo(*this);
}

}  // namespace Korvane
