#pragma once

#include "popups/inventory/inventory_listing.h"
#include "popups/inventory/popup_inventory_list_view.h"
#include "scenes/scene_kit.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

// The grid of the pieces to choose from.
class ScConversionInventoryView final : public Component {
  COMPONENT(ScConversionInventoryView, Component)
  SETTINGS((Ptr<PopupInventoryListView>, _listView), (Ptr<UIButton>, _confirmButton),
           (Ptr<ObjFilterEquipment>, _filterEquipment))
 public:
  Subject<HeldEquip> OnClickEquipItem;

  void Initialize(HeldEquips pieces, HeldEquip selected);
  void Unselect();
  // After a re-roll the piece is another model.
  void UpdateEquipModel(const HeldEquip& piece);

 private:
  void Select(HeldEquip piece);
  void ShowList();

  HeldEquips _equips;
  HeldEquip _selectedEquipModel;
  InventoryOrder _order;
};

// The panel of the piece that was chosen last.
class ScConversionView final : public Component {
  COMPONENT(ScConversionView, Component)
  SETTINGS((Ptr<EquipIconView>, _targetEquipIconView), (Ptr<Label>, _name), (Ptr<Button>, _changeEquipButton),
           (Ptr<UIBuyButton>, _conversionButton), (Ptr<UIButton>, _summaryButton), (Ptr<Button>, _infoButton))
 public:
  // Without a target it is empty.
  void Initialize(const UserDataModel& user, const HeldEquip& target);

 private:
  void UpdateMaterial(const UserDataModel& user);
};

// Where the player chooses a piece whose options he wants to roll anew; PopupEquipConversion does the
// rolling.
class ScConversionPresenter final : public ScenePresenter<E_Scene::ScConversion> {
  COMPONENT(ScConversionPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScConversionView>, _view), (Ptr<ScConversionInventoryView>, _inventoryView))
 public:
  Task<> InitializeAsync(HeldEquip targetEquip) override;

 protected:
  void OnCameIn() override;

 private:
  Task<> ConvertAsync(HeldEquip piece);
  Task<> ShowTargetAsync();
  Task<> ShowGridAsync();
  Task<> ShowSummaryAsync();

  std::shared_ptr<UserDataModel> _user;
  HeldEquip _target;
  bool _isTutorial = false;
  bool _isSentWithPiece = false;  // by another screen
  bool _isConverting = false;
};

}  // namespace Korvane
