/*
 * Carries out looks: a type setting picks one by its index, the look runs through its lists in a
 * fixed order, and each entry writes its stored value to one element. Entries without a target are
 * skipped, so one look can serve templates that lack some parts.
 */
#include "ui/variants/ui_type_setting.h"

#include "common/localization/localize.h"

namespace Korvane {

REGISTER_COMPONENT(UITypeSetting);

void UITypeSettingObject::setActive() const {
  if (_gameObject) _gameObject->SetActive(_isActive);
}

void UITypeSettingBehaviour::setActive() const {
  // The component is found by its class name; an unknown name changes nothing and logs nothing.
  auto* behaviour = ComponentClass::Find(_class);
  auto* target = _behaviour && behaviour ? _behaviour->Get(*behaviour) : nullptr;
  if (target) target->SetEnabled(_isEnable);
}

void UITypeSettingUIEffect::setActive() const {
  if (_uiEffect) _uiEffect->tone = _type;
}

void UITypeSettingTintColor::setActive() const {
  if (_graphic) _graphic->color = _color;
}

void UITypeSettingShadowColor::setActive() const {
  if (_target) _target->color = _color;
}

// The target only leads to its object: the effect to colour is looked up there by kind, so the
// target itself may be of another kind. A missing effect is passed over, while UIFX::None is
// logged.
void UITypeSettingUIFXColor::setActive() const {
  if (!_target) return;
  ShapeEffect* effect = nullptr;
  if (_uifx == UIFX::DropShadowFilter)
    effect = _target->Get<ShadowEffect>();
  else if (_uifx == UIFX::OutlineFilter)
    effect = _target->Get<OutlineEffect>();
  else if (_uifx == UIFX::GlowFilter)
    effect = _target->Get<GlowEffect>();
  else
    LogError("not found target UIFX");
  if (effect) effect->color = _color;
}

void UITypeSettingGradientColor::setActive() const {
  if (!_target) return;
  // The colours go round clockwise from the lower left.
  _target->lowerLeft = _color1;
  _target->upperLeft = _color2;
  _target->upperRight = _color3;
  _target->lowerRight = _color4;
}

void UITypeSettingSprite::setActive() const {
  // An entry without a sprite keeps the present picture instead of clearing it.
  if (!_image || !_sprite) return;
  _image->sprite = _sprite;
  if (_setNative) _image->SetNativeSize();
}

void UITypeSettingRect::setActive() const {
  if (!_rectObject) return;
  if (_isSize) _rectObject->sizeDelta = _size;
  if (_isPos) _rectObject->anchoredPosition = _pos;
}

void UITypeSettingMat::setActive() const {
  if (_Target) _Target->material = _material;
}

void UITypeSettingID::setActive() const {
  if (_typeSetting) _typeSetting->Active(_id);
}

void UITypeSettingTMP::setActive() const {
  if (_text) _text->text = _isLocalize ? Localize::Get(_value) : _value;
}

void UITypeSettingTMPLocalizer::setActive() const {
  if (_localizer) _localizer->UpdateKey(_value);
}

void UITypeSettingInfo::Active() const {
  auto apply = [](const auto&... lists) {
    auto all = [](const auto& list) {
      for (auto& setting : list) setting.setActive();
    };
    (all(lists), ...);
  };
  // Where two lists touch the same element, the later one wins: a nested type setting can recolour
  // what TintColorList has just tinted.
  apply(GameObjectList, BehaviourList, UIEffectList, TintColorList, ShadowColorList, UIFXColorList,
        GradientColorList, SpriteList, RectList, MatList, TypeSettingIdList, TMPList, LocalizerList);
}

void UITypeSetting::Active(int id) {
  // A bad index leaves both the look and CurrentID as they were.
  if (id < 0 || id >= Count())
    return LogError("[UITypeSetting] List out of range. List count : {}, index : {}", Count(), id);
  _currentID = id;
  infoList[static_cast<size_t>(id)].Active();
}

}  // namespace Korvane
