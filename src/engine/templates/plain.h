#pragma once

#include "engine/templates/template.h"

namespace engine {

// Where a template or scene has no file, the engine makes a plain one from the settings of its component
// class: a part for everything it refers to, named after the field, in an order that can be looked at and
// tapped.
//
//   - The looks of a part are the template Plain/CLASS of its class, if there is one, or of the nearest class
//     it derives from: a file Plain/UIButton.template.json serves every screen that refers to a UIButton.
//     Other components are made like this one. All take their colours from the theme.
//   - A list gets as many parts as it is long by default: SETTINGS((std::vector<Ptr<Image>>, _stars, 5)).
//   - CHILDREN are made too. One named like a reference says what else is on that part:
//     CHILDREN((MailRow, "ListItem")) for the setting _listItem of a list.
//   - Some names matter: _yesText is the label of the button _yes; _button is the component as a whole; a
//     component with an _outsideButton is a window with _titleText and _closeButton in their places; beside a
//     scroll view, names with "viewport", "content" and "item" are its parts and the row it repeats.

// The template at that path; where there is no file, a plain one of the component class that the path ends
// with. Null for neither.
Shared<Template> LoadTemplate(const std::string& path);

// Makes what lies below a folder, such as "Monster/", and is named after no class. Of several folders that
// fit the longest one counts.
using PlainFolderMaker = Keep<Object> (*)(const std::string& path);
bool RegisterPlainFolder(std::string folder, PlainFolderMaker maker);

// Only the plain ones, and atlases whose sprites are all stand-ins. An asset loader asks it last.
AssetSource& PlainTemplates();

}  // namespace engine
