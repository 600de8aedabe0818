#pragma once

#include "userdata/account/user_data_model.h"
#include "userdata/equipment/user_equip_model.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

// What the player held at one moment, for screens that show all of it or a part.
class ScInventoryModel {
 public:
  NESTED_ENUM(ViewType, All, Equip, Item);
  using EquipList = std::vector<std::shared_ptr<UserEquipModel>>;
  using ItemList = std::vector<std::shared_ptr<UserItemModel>>;

  ScInventoryModel(EquipList equips, ItemList items) : _equips(std::move(equips)), _items(std::move(items)) {}
  const EquipList& Equips() const { return _equips; }
  const ItemList& Items() const { return _items; }

  // What a view of the chosen type shows.
  Stream<std::pair<EquipList, ItemList>> OnUpdateView() const { return _subjectUpdateView; }
  void SetViewType(ViewType type) {
    if (type == ViewType::All) _subjectUpdateView.Publish({_equips, _items});
    if (type == ViewType::Equip) _subjectUpdateView.Publish({_equips, {}});
    if (type == ViewType::Item) _subjectUpdateView.Publish({{}, _items});
  }

 private:
  EquipList _equips;
  ItemList _items;
  Subject<std::pair<EquipList, ItemList>> _subjectUpdateView;
};

class ScInventoryUseCase {
 public:
  std::shared_ptr<ScInventoryModel> GetModel() const {
    return std::make_shared<ScInventoryModel>(_equipUseCase.GetAll(), _itemUseCase.GetAll());
  }

 private:
  UserEquipUseCase _equipUseCase;
  UserItemUseCase _itemUseCase;
};

class IPopupInventory {
 public:
  static constexpr std::string_view Name = "PopupInventory";
  virtual ~IPopupInventory() = default;
  // With a number to be selected it gives those pieces.
  virtual Task<std::vector<std::shared_ptr<UserEquipModel>>> ShowAsync(
      std::shared_ptr<UserDataModel> user, std::shared_ptr<ScInventoryUseCase> inventoryUseCase,
      std::vector<int64_t> equippedList, int selectionCount) = 0;
};

// The whole bag, until it is closed.
Task<> ShowInventoryAsync(std::shared_ptr<UserDataModel> user);
// The same where the player had left it for another screen and has come back.
void ReopenInventory(const std::shared_ptr<UserDataModel>& user);

}  // namespace Korvane
