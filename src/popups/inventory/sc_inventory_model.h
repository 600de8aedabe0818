#pragma once

#include "userdata/equipment/user_equip_model.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

// What the player held at one moment, for screens that show all of it or a part.
class ScInventoryModel {
 public:
  NESTED_ENUM(ViewType, All, Equip, Item);
  using EquipList = std::vector<Shared<UserEquipModel>>;
  using ItemList = std::vector<Shared<UserItemModel>>;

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

}  // namespace Korvane
