/*
 * Lists newly unlocked lobby contents, one row for each key. The two tables tie a key to its text
 * and, by position, to a picture in the popup's settings. AddRow uses the key's wording to choose
 * the table, the row template and the pictures, so these must agree.
 */
#include "popups/lobby/popup_open_new_lobby.h"

namespace Korvane {

REGISTER_COMPONENT(PopupOpenNewLobbyItem);
REGISTER_COMPONENT(PopupOpenNewLobby);

namespace {

using Contents = std::vector<std::pair<std::string_view, const char*>>;

// In the order of their pictures, with their names.
const Contents sideContents = {{"LobbyButtonEvent", "UI_LOBBY_BTN_MENU_EVENT"},
                               {"LobbyButtonSeasonPass", "UI_LOBBY_ZUVIVAVO"},
                               {"LobbyButtonStore", "COMMON_MENU_SHOP"},
                               {"LobbyButtonStarterPack", "UI_SHOP_BEGINNER_LOBBY_ICON"},
                               {"LobbyButtonMail", "UI_LOBBY_SYSTEM_BTN_MAIL"},
                               {"LobbyButtonInventory", "UI_LOBBY_MAIN_BTN_INVENTORY"},
                               {"LobbyButtonStory", "UI_STORY_TXT_SCENETITLE"},
                               {"LobbyButtonMission", "UI_LOBBY_BTN_MENU_MISSION"},
                               {"LobbyButtonAdventure", "UI_LOBBY_SYSTEM_BTN_ADVENTRUE"},
                               {"LobbyStarterGuide", "UI_GUIDE_MISSION_TITLE"}};
// A new entry needs its picture at the same index of Sprites_Nav, and a key containing "NavBar"
// but not "Lobby", or AddRow would look elsewhere.
const Contents bottomContents = {{"NavBarGacha", "UI_LOBBY_MAIN_BTN_GACHA"},
                                 {"NavBarBattleReady", "COMMON_MENU_MATE"},
                                 {"NavBarWorld", "UI_LOBBY_WORLD"},
                                 {"NavBarWorkRoom", "COMMON_MENU_WORKSHOP"},
                                 {"NavBarBattleContents", "COMMON_MENU_BATTLE"}};

}  // namespace

// The side menu's keys come first, then the bottom's, each in table order.
std::vector<std::string> PopupOpenNewLobby::AllContents() {
  std::vector<std::string> names;
  for (auto* contents : {&sideContents, &bottomContents})
    for (auto& content : *contents) names.emplace_back(content.first);
  return names;
}

void PopupOpenNewLobby::AddRow(const std::string& content) {
  // "LobbyStarterGuide" goes to the side and "NavBarWorld" to the bottom. A key with neither word
  // gets no row.
  bool isSide = content.find("Lobby") != content.npos;
  if (!isSide && content.find("NavBar") == content.npos) return;
  auto& row = Instantiate(isSide ? *Obj_Side : *Obj_Nav, _parentGrid.Get());
  // The copy is switched on explicitly, so the template itself may stay inactive.
  row.Host().SetActive(true);
  auto& contents = isSide ? sideContents : bottomContents;
  auto& sprites = isSide ? Sprites_Side : Sprites_Nav;
  for (size_t i = 0; i < contents.size(); ++i) {
    if (contents[i].first != content) continue;
    row._text->text = Localize::Get(contents[i].second);
    // With fewer pictures than entries, the row keeps the template's picture rather than reading
    // past the end.
    if (i < sprites.size()) row._sprite->sprite = sprites[i];
  }
}

Task<> PopupOpenNewLobby::ShowAsync(std::vector<std::string> openContents) {
  // All rows are made before the popup opens. A key given twice gets two rows.
  for (auto& content : openContents) AddRow(content);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane
