#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

// Parts of templates that bring texts and pictures into the player's language.
namespace Korvane {

// Once, when it comes to life. Without a key the label keeps its text, without the blanks around it.
class TextLocalization : public Component {
  COMPONENT(TextLocalization, Component)
  SETTINGS((std::string, key), (bool, useLocalizedFont, true))
 protected:
  void OnCreated() override;
};

// The same each time it is shown, and with a key that can change. Another text that the label was given since
// stays. `_shown` is the one that it has given itself; a template whose label begins with a text names it here.
class TextMeshLocalization : public Component {
  COMPONENT(TextMeshLocalization, Component)
  SETTINGS((std::string, key), (std::string, _shown))
 public:
  void UpdateKey(std::string newKey);
  // Into the player's present language.
  void Translate();

 protected:
  void OnActivated() override { Translate(); }
};

// Only the font of the language, for numbers.
class TextNumLocalization : public Component {
  COMPONENT(TextNumLocalization, Component)
 protected:
  void OnCreated() override;
};

// As an event of a template names it: {"Atlas": "Atlas_Title", "Key": "Logo"}.
struct LocalizedPicture {
  FIELDS((std::string, Atlas), (std::string, Key))
};

// Shows the picture with the name of the one in the template, from the language's own atlas.
class ImageLocalization : public Component {
  COMPONENT(ImageLocalization, Component)
  SETTINGS((std::string, Atlas),  // without the language
           (bool, _isSetNativeSize))
  OPERATIONS(Load)
 public:
  std::string Key;  // the sprite's name

  void Load(LocalizedPicture picture);

 protected:
  void OnCreated() override;

 private:
  Task<> LoadAsync();
};

// Several such images that change together.
class ImageLocalizationController : public Component {
  COMPONENT(ImageLocalizationController, Component)
  SETTINGS((std::vector<Ptr<Image>>, _images))
  OPERATIONS(UpdateLocalize)
 public:
  void UpdateLocalize(LocalizedPicture picture);
};

}  // namespace Korvane
