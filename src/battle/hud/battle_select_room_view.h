#pragma once

#include "data/enums/game_enums.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Korvane {

class DataStageRoomBase;
struct SpecialRoomConfigMaster;

// One room that the player can go to.
class BattleSelectRoomViewItem : public Component {
  COMPONENT(BattleSelectRoomViewItem, Component)
  SETTINGS((Ptr<Button>, _button), (Ptr<Image>, _icon), (Ptr<Label>, _title), (Ptr<Label>, _desc))
 public:
  Stream<Unit> OnClick() const;
  void Initialize(const DataStageRoomBase& room);

 private:
  void InitializeEvent(const SpecialRoomConfigMaster& row);
  void ShowRelicShop();
  void Show(std::string title, std::string desc, std::optional<E_BattleSelectRoomType> icon);
};

// Where a room leads to several others: lets the player choose.
//
//   auto view = co_await … "Prefabs/UI/BattleSelectRoomView" …
//   auto room = co_await view->InitializeAsync(rooms);
class BattleSelectRoomView : public Component {
  COMPONENT(BattleSelectRoomView, Component)
  SETTINGS((Ptr<CanvasGroup>, _root), (Ptr<Object>, _itemRoot), (Ptr<BattleSelectRoomViewItem>, _itemPrefab))
 public:
  using Room = Shared<DataStageRoomBase>;
  Task<Room> InitializeAsync(std::vector<Room> rooms);

 private:
  Task<> FadeAsync(float alpha);
};

}  // namespace Korvane
