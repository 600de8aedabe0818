#pragma once

#include "engine/reflect/enums.h"
#include "framework/framework.h"

namespace Korvane {

// The kinds of notification badge.
ENUM(E_AlertType, Inventory, CharacterNew, CharacterGachaNew, Story, Adventure, CharacterStory, Mission,
     BattleContents, Shop, Mail, SeasonPass, ProfileImage, ProfileFrame, ProfileLobbyCharacter, Item,
     StarterPackage, Event100Day);

}  // namespace Korvane
