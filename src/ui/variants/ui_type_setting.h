#pragma once

#include "engine/draw/sprite_effects.h"
#include "engine/ui/graphic_effects.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/framework.h"
#include "framework/presentation/widgets/type_switcher.h"
#include "ui/localization/localized_texts.h"

namespace Korvane {

class UITypeSetting;

ENUM(UIFX, None, DropShadowFilter, OutlineFilter, GlowFilter);

// What one look does to one element each.

struct UITypeSettingObject {
  FIELDS((Ptr<Object>, _gameObject), (bool, _isActive))
  void setActive() const;
};

struct UITypeSettingBehaviour {
  FIELDS((Ptr<Object>, _behaviour), (std::string, _class), (bool, _isEnable))  // "GlowEffect" on that object
  void setActive() const;
};

struct UITypeSettingUIEffect {
  FIELDS((Ptr<ImageEffect>, _uiEffect), (ImageTone, _type))
  void setActive() const;
};

struct UITypeSettingTintColor {
  FIELDS((Ptr<Graphic>, _graphic), (Color, _color))
  void setActive() const;
};

struct UITypeSettingShadowColor {
  FIELDS((Ptr<ShadowEffect>, _target), (Color, _color))
  void setActive() const;
};

struct UITypeSettingUIFXColor {
  FIELDS((UIFX, _uifx), (Ptr<GraphicEffect>, _target),
         (Color, _color))  // of the effect of that kind beside it
  void setActive() const;
};

struct UITypeSettingGradientColor {
  FIELDS((Ptr<GradientEffect>, _target), (Color, _color1), (Color, _color2), (Color, _color3),
         (Color, _color4))
  void setActive() const;
};

struct UITypeSettingSprite {
  FIELDS((Ptr<Image>, _image), (AssetLink<Sprite>, _sprite), (bool, _setNative))
  void setActive() const;
};

struct UITypeSettingRect {
  FIELDS((Ptr<Rectangle>, _rectObject), (glm::vec2, _size), (bool, _isSize), (glm::vec2, _pos),
         (bool, _isPos))
  void setActive() const;
};

struct UITypeSettingMat {
  FIELDS((Ptr<Graphic>, _Target), (AssetLink<Material>, _material))
  void setActive() const;
};

struct UITypeSettingID {
  FIELDS((Ptr<UITypeSetting>, _typeSetting), (int, _id))
  void setActive() const;
};

struct UITypeSettingTMP {
  FIELDS((Ptr<Label>, _text), (std::string, _value), (bool, _isLocalize))
  void setActive() const;
};

struct UITypeSettingTMPLocalizer {
  FIELDS((Ptr<TextMeshLocalization>, _localizer), (std::string, _value))
  void setActive() const;
};

// One look.
struct UITypeSettingInfo {
  FIELDS((std::string, Name), (std::vector<UITypeSettingObject>, GameObjectList),
         (std::vector<UITypeSettingBehaviour>, BehaviourList),
         (std::vector<UITypeSettingUIEffect>, UIEffectList),
         (std::vector<UITypeSettingTintColor>, TintColorList),
         (std::vector<UITypeSettingShadowColor>, ShadowColorList),
         (std::vector<UITypeSettingUIFXColor>, UIFXColorList),
         (std::vector<UITypeSettingGradientColor>, GradientColorList),
         (std::vector<UITypeSettingSprite>, SpriteList), (std::vector<UITypeSettingRect>, RectList),
         (std::vector<UITypeSettingMat>, MatList), (std::vector<UITypeSettingID>, TypeSettingIdList),
         (std::vector<UITypeSettingTMP>, TMPList), (std::vector<UITypeSettingTMPLocalizer>, LocalizerList))
  void Active() const;
};

// Switches a group of elements between looks that its template prepares. A look undoes nothing of another: it
// must itself hide what that shows.
//
//   "UITypeSetting": {"infoList": [
//     {"Name": "Open", "GameObjectList": [{"_gameObject": "Lock", "_isActive": false}]},
//     {"Name": "Locked", "GameObjectList": [{"_gameObject": "Lock", "_isActive": true}]}]}
class UITypeSetting : public Component, public TypeSwitcher {
  COMPONENT(UITypeSetting, Component)
  SETTINGS((std::string, _identifierName), (std::vector<UITypeSettingInfo>, infoList))
 public:
  void Active(int id) override;
  // The first look for true, the second for false.
  void Active(std::same_as<bool> auto isEnable) { Active(isEnable ? 0 : 1); }
  // By its value. Enums that start at 1 are passed as their value minus one.
  template <class T>
    requires std::is_enum_v<T>
  void Active(T id) {
    Active(static_cast<int>(id));
  }

  int Count() const { return static_cast<int>(infoList.size()); }
  int CurrentID() const { return _currentID; }

 private:
  int _currentID = 0;
};

}  // namespace Korvane
