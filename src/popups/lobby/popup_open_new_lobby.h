#pragma once

#include "ui/kit/popup_kit.h"

namespace Korvane {

class PopupOpenNewLobbyItem : public Component {
  COMPONENT(PopupOpenNewLobbyItem, Component)
  SETTINGS((Ptr<Image>, _sprite), (Ptr<Label>, _text))
};

// What the player has just unlocked, with a row for each.
class PopupOpenNewLobby final : public PopupBase {
  COMPONENT(PopupOpenNewLobby, PopupBase)
  SETTINGS((Ptr<Object>, _parentGrid), (Ptr<PopupOpenNewLobbyItem>, Obj_Side),
           (std::vector<AssetLink<Sprite>>, Sprites_Side),  // of the side menu's buttons
           (Ptr<PopupOpenNewLobbyItem>, Obj_Nav),
           (std::vector<AssetLink<Sprite>>, Sprites_Nav))  // of the bottom's
 public:
  // By the keys of what has been unlocked.
  Task<> ShowAsync(std::vector<std::string> openContents);
  // The keys of the conditions of everything that can open.
  static std::vector<std::string> AllContents();

 private:
  void AddRow(const std::string& content);
};

}  // namespace Korvane
