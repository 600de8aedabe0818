#pragma once

#include "data/enums/game_enums.h"
#include "data/equipment/data_item.h"
#include "engine/anim/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/data/util/date_time.h"
#include "ui/extension/ui_extension.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// Everything that a button of the game can show: its name, picture and count, what it costs, a sale, a lock,
// a red dot … Templates give it the parts that they want; what sets a part that is missing does nothing. It
// decides no rule of the game. The button shrinks a little while it is pressed.
//
// The groups of parts have a switch each. Some states are shown either by one object or by the looks of a
// switcher: isDimType and its like are true for the object.
class UIBtnUtility : public Component, public PressHandler {
 public:
  // A price: what is needed, and what is held.
  struct Currency {
    FIELDS((Ptr<Object>, root), (Ptr<Image>, iconImg), (Ptr<Label>, current), (Ptr<Label>, need),
           (bool, isThousandsSeparator), (E_NUMBER_SUFFIX_TYPE, numberSuffixType),
           (Ptr<engine::Button>, currencyButton),  // tells about the currency
           (Ptr<UITypeSetting>, currencyType),     // looks of a price, of a free thing, and of none (-1)
           (Ptr<Graphic>, lackGraphic), (Color, lackNormalColor, 1.0f, 1.0f, 1.0f),
           (Color, lackColor, 1.0f, 0.0f, 0.0f))
  };
  struct ButtonEnableSetting {
    FIELDS((Ptr<Object>, behaviour), (std::string, className),  // "GlowEffect" on that object
           (bool, isActiveState))                               // while the button is usable
  };
  COMPONENT(UIBtnUtility, Component)
  SETTINGS((Ptr<engine::Button>, button),  // without one, that on its own object
                                           // Information
           (bool, isActiveInformation), (Ptr<Label>, itemName), (Ptr<Label>, itemDesc),
           (Ptr<Image>, itemIcon), (Ptr<Object>, itemCountRoot), (Ptr<Label>, itemCount),
           (bool, isThousandsSeparator), (E_NUMBER_SUFFIX_TYPE, numberSuffixType),
           (Ptr<Object>, itemLimitRoot), (Ptr<Label>, itemLimitCondition), (Ptr<Label>, itemLimit),
           (Ptr<Object>, itemTimeLimitRoot), (Ptr<Label>, itemTimeLimitCondition),
           (Ptr<Label>, itemTimeLimit),
           // Press
           (Ptr<Object>, target),  // what shrinks; without one, its own object
           (bool, isActiveScaler, true), (float, duration, 0.1f), (glm::vec3, scale, 0.9f),
           (std::vector<UIBtnUtility::ButtonEnableSetting>, enableSettingList),
           // Prices
           (bool, isActiveIcon), (std::vector<UIBtnUtility::Currency>, currencyData),
           // Sale and bonus
           (bool, isActiveSale), (Ptr<Label>, _saleRate), (Ptr<UITypeSetting>, _saleTypeSetting),
           (bool, isActiveBonus), (Ptr<Object>, _bonusRoot), (Ptr<UITypeSetting>, _bonusType),
           (Ptr<Image>, _bonusIcon), (Ptr<Label>, _bonus), (Ptr<Label>, _firstBonus),
           // States
           (bool, isDimType), (Ptr<Object>, _dimObject), (Ptr<UITypeSetting>, _dimUIType),
           (bool, isDisableType), (Ptr<Object>, _disableObj), (Ptr<UITypeSetting>, _disableType),
           (bool, isActiveLock), (bool, isLockType), (Ptr<Object>, _lockObj), (Ptr<UITypeSetting>, _lockType),
           (Ptr<Label>, _lockDesc), (bool, isActiveSelect), (bool, isSelectType), (Ptr<Object>, selectObj),
           (Ptr<UITypeSetting>, selectType), (bool, isActiveEtc), (bool, isEtcType), (Ptr<Object>, etcObj),
           (Ptr<UITypeSetting>, etcType), (Ptr<Object>, redDot), (Ptr<UITypeSetting>, firstReward))
  OPERATIONS(EnableSettingActive)
 public:
  // Null where its object has none.
  engine::Button* Button() const { return button ? button.Get() : Get<engine::Button>(); }

  // ── Information ──
  void SetName(std::string name);
  void SetDesc(std::string desc);
  void SetItemIcon(Icon icon);
  void SetItemIconPosition(glm::vec2 offset);
  void SetActiveCount(bool isActive);
  void SetCount(int64_t count);
  void SetCount(std::string count);
  // Hidden without a limit.
  void SetLimit(std::string limitCondition, std::string limit);
  void SetTimeLimit(std::string limitCondition, std::string limit);
  // Counts down to a moment of the server's clock.
  void SetTimeLimit(std::string limitCondition, DateTime limit);

  // ── Prices, by their places ──
  // Hides all.
  void InitializeCurrency();
  void ShowCurrencyIcon(int index, bool isShow);
  // A tap on it tells about the item.
  void SetCurrencyIcon(int index, const DataItem& item);
  void SetCurrencyIcon(int index, Icon icon);
  void SetCurrent(int index, int64_t value);
  // The currency stands before the number.
  void SetNeed(int index, int value, const std::string& currency);
  void SetNeedText(int index, std::string text);
  void SetLack(int index, bool isLack);
  bool IsLack(int index) const;

  void SetSale(std::string saleRate);
  void SetBonus(int bonusType, std::string iconName, std::string bonusTitle, int bonus);

  // ── States ──
  void SetSoldOut(bool isSoldOut);
  void SetSoldOut(int index);
  void SetButtonType(E_ButtonType type) { SetButtonType(static_cast<int>(type)); }
  void SetButtonType(int type);
  // True gives a switcher its usable look, but shows `_disableObj`, which covers icons and the buttons of
  // layouts. E_ButtonType means the same to all.
  void SetButtonType(bool type);
  E_ButtonType GetButtonType() const;
  void SetLock(bool isLock);
  void SetLockDesc(std::string desc);
  void SetSelect(bool isSelect);
  void SetEtc(int index);
  void SetEtc(bool isSelect) { SetEtc(isSelect ? 1 : 0); }
  void SetRedDot(bool isShow);
  void SetFirstReward(int index);
  void EnableSettingActive(bool isEnable);

  void OnPointerDown(const PointerEvent&) override { ScaleTo(scale); }
  void OnPointerUp(const PointerEvent&) override;

 protected:
  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override { _scaling.Kill(); }

 private:
  Currency* CurrencyAt(int index);
  void ScaleTo(glm::vec3 factor);

  glm::vec3 _originalScale{1};
  glm::vec3 _currentScale{1};  // times that
  Tween _scaling;
};

}  // namespace Korvane
