#pragma once

#include "data/enums/server_enums.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

// The lobby's buttons to all other parts of the game. They appear as the player gets on.
class ScLobbySideMenuView : public Component {
  COMPONENT(ScLobbySideMenuView, Component)
  SETTINGS((Ptr<UIButton>, _seasonPassButton), (Ptr<UIButton>, _starterPackageButton),
           (Ptr<UIButton>, _eventButton), (Ptr<UIButton>, _popupShopButton),
           (Ptr<UIButton>, _popupEventShopButton), (Ptr<UIButton>, _adventureButton),
           (Ptr<UIButton>, _storyButton), (Ptr<UIButton>, _shopButton), (Ptr<UIButton>, _attendanceButton),
           (Ptr<UIButton>, _mailButton), (Ptr<UIButton>, _missionButton), (Ptr<UIButton>, _inventoryButton),
           (Ptr<UIButton>, _event100DayButton), (Ptr<UIButton>, _StarterGuideButton),
           (Ptr<Object>, _fx_Effect))  // played on a new button
 public:
  // The icon is that of the lobby's hero, who goes on adventures.
  Task<> InitializeAsync(std::string icon);
  // Shows what the player has reached, also by a level gained in the lobby itself. Buttons that wait for
  // ButtonActiveAnim go on waiting.
  void OpenButtons(bool isArriving);
  // Shows the button if the player has come as far as that row of the configuration says. One that he has
  // reached just now waits for ButtonActiveAnim, during the lobby's lesson.
  void SetLobbyIconOpen(UIButton& button, const std::string& name, bool isAnim);
  Task<> ButtonActiveAnim(bool immediately);
  void SetAdventureIcon(const std::string& icon);
  // The offers that pop up have no buttons of their own for now.
  void SetPopupShopTimeLimit(ShopMenuType menuType);

  std::vector<Ptr<UIButton>> ActivateButtons;
};

// The account's level and the world to be cleared for a part of the game.
struct UnlockCondition {
  FIELDS((int, AccountLevel), (int, WorldID))
};

// The player has reached this part of the game just now, and hasn't been told. Its very world is the last one
// cleared; one run may bring several levels. What asks for no world is never announced.
bool IsToBeAnnounced(const std::string& name);

}  // namespace Korvane
