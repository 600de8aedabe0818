/*
 * Fills the parts of a button from plain values and shrinks it while it is pressed. Many setters
 * first ask the switch of their group and then hand the part to a Ui helper. Prices are reached by
 * index through CurrencyAt, and states go through ShowState, which picks an object or a switcher.
 * Little is stored here: IsLack and GetButtonType read their answer back from what is on show. The
 * press keeps its own state, a rest size taken once in OnCreated and a factor that the tween
 * moves.
 */
#include "ui/buttons/ui_btn_utility.h"

#include "common/localization/localize.h"
#include "common/presenter/taps.h"
#include "data/enums/conversions.h"
#include "framework/data/config/server_time.h"
#include "ui/extension/text_extension.h"
#include "ui/kit/parts.h"
#include "ui/kit/rewards.h"
#include "ui/utility/remain_timer.h"

namespace Korvane {

REGISTER_COMPONENT(UIBtnUtility);

namespace {

// A state is shown by one object, or by the looks of a switcher.
void ShowState(bool isByObject, const Ptr<Object>& mark, bool isMarked, const Ptr<UITypeSetting>& looks,
               int look) {
  if (isByObject)
    Ui::Show(mark, isMarked);
  else
    Ui::Look(looks, look);
}

}  // namespace

void UIBtnUtility::OnCreated() {
  if (!target) target = Host();
  // Read once, before any press, because later sizes are this one times a factor.
  _originalScale = target->LocalScale();
}

void UIBtnUtility::OnActivated() {
  // A deactivation kills the tween wherever it is, so the button would otherwise come back partly
  // shrunken.
  _currentScale = glm::vec3(1);
  if (target) target->SetLocalScale(_originalScale);
}

// From the size reached so far; also while the game is paused.
void UIBtnUtility::ScaleTo(glm::vec3 factor) {
  if (!isActiveScaler || !target) return;
  // Two tweens at once would both write the size, so the former one ends first. The new one starts
  // from _currentScale: a release at 0.95 grows from 0.95 to 1 without a jump.
  _scaling.Kill();
  _scaling = Tween::Value(*this, _currentScale, factor, duration,
                          [this](glm::vec3 now) {
                            // The factor is kept apart from the rest size: with a rest size of 2
                            // and a factor of 0.9 the target gets 1.8.
                            _currentScale = now;
                            if (target) target->SetLocalScale(_originalScale * now);
                          })
                 .SetEase(Ease::InOutSine)
                 .SetClock(Clock::Unscaled);
}

void UIBtnUtility::OnPointerUp(const PointerEvent&) {
  ScaleTo(glm::vec3(1));
  // Whether the finger is still on it is asked next, and a shrunken button would miss a press at its own edge. The
  // scaling goes on before anything is drawn.
  if (isActiveScaler && target) target->SetLocalScale(_originalScale);
}

// ── Information ──

void UIBtnUtility::SetName(std::string name) {
  if (isActiveInformation) Ui::Text(itemName, std::move(name));
}

void UIBtnUtility::SetDesc(std::string desc) {
  if (isActiveInformation) Ui::Text(itemDesc, std::move(desc));
}

void UIBtnUtility::SetItemIcon(Icon icon) {
  if (isActiveInformation) UIExtension::LoadIcon(itemIcon.Get(), std::move(icon));
}

void UIBtnUtility::SetItemIconPosition(glm::vec2 offset) {
  if (isActiveInformation && itemIcon) itemIcon->Host().Rectangle()->anchoredPosition = offset;
}

void UIBtnUtility::SetActiveCount(bool isActive) {
  if (isActiveInformation) Ui::Show(itemCountRoot, isActive);
}

void UIBtnUtility::SetCount(int64_t count) { SetCount(ToKMB(count, isThousandsSeparator, numberSuffixType)); }

void UIBtnUtility::SetCount(std::string count) {
  if (isActiveInformation) Ui::Text(itemCount, std::move(count));
}

void UIBtnUtility::SetLimit(std::string limitCondition, std::string limit) {
  if (!isActiveInformation) return;
  // The texts are written even when the root is hidden, and the test must come before limit is
  // moved from.
  Ui::Show(itemLimitRoot, !limit.empty());
  Ui::Text(itemLimitCondition, std::move(limitCondition));
  Ui::Text(itemLimit, std::move(limit));
}

void UIBtnUtility::SetTimeLimit(std::string limitCondition, std::string limit) {
  if (!isActiveInformation) return;
  Ui::Show(itemTimeLimitRoot, !limit.empty());
  Ui::Text(itemTimeLimitCondition, std::move(limitCondition));
  // A countdown may still sit on this label from the overload with a moment; it goes first, so
  // that it can't write over the plain text.
  if (auto* countdown = itemTimeLimit ? itemTimeLimit->Get<RemainTimer>() : nullptr) countdown->DestroyNow();
  Ui::Text(itemTimeLimit, std::move(limit));
}

void UIBtnUtility::SetTimeLimit(std::string limitCondition, DateTime limit) {
  if (!isActiveInformation) return;
  // A moment that has passed hides the part; one equal to now still shows it.
  Ui::Show(itemTimeLimitRoot, limit >= ServerTime::NowDateTime());
  Ui::Text(itemTimeLimitCondition, std::move(limitCondition));
  if (itemTimeLimit) TextExtension::SetRemainTimer(*itemTimeLimit, limit);
}

// ── Prices ──

UIBtnUtility::Currency* UIBtnUtility::CurrencyAt(int index) {
  // Gives null both for an index out of range and while prices are switched off, so callers need
  // one test. The pointer leads into currencyData and holds only while that vector keeps its
  // elements in place.
  bool exists = index >= 0 && index < static_cast<int>(currencyData.size());
  return isActiveIcon && exists ? &currencyData[static_cast<size_t>(index)] : nullptr;
}

void UIBtnUtility::InitializeCurrency() {
  if (!isActiveIcon) return;
  for (auto& currency : currencyData) {
    Ui::Hide(currency.root);
    // Hiding alone would leave the tap that an earlier item set through SetCurrencyIcon.
    IgnoreTaps(currency.currencyButton.Get());
  }
}

void UIBtnUtility::ShowCurrencyIcon(int index, bool isShow) {
  if (auto* currency = CurrencyAt(index); currency && currency->iconImg)
    currency->iconImg->Host().SetActive(isShow);
}

void UIBtnUtility::SetCurrencyIcon(int index, const DataItem& item) {
  SetCurrencyIcon(index, Icon::Of(item));
  // The handler captures its own copy of the item, since the reference may be gone by the time of
  // a tap.
  if (auto* currency = CurrencyAt(index))
    OnTap(currency->currencyButton, this, [item] { return Ui::ShowDetailAsync(item); });
}

void UIBtnUtility::SetCurrencyIcon(int index, Icon icon) {
  auto* currency = CurrencyAt(index);
  if (!currency || !currency->iconImg) return;
  Ui::Show(currency->root, true);
  ShowCurrencyIcon(index, true);
  UIExtension::LoadIcon(currency->iconImg.Get(), std::move(icon));
}

void UIBtnUtility::SetCurrent(int index, int64_t value) {
  auto* currency = CurrencyAt(index);
  // Without a label for the held amount the root is not shown either.
  if (!currency || !currency->current) return;
  Ui::Show(currency->root, true);
  Ui::Text(currency->current, ToKMB(value, currency->isThousandsSeparator, currency->numberSuffixType));
}

void UIBtnUtility::SetNeed(int index, int value, const std::string& prefix) {
  auto* currency = CurrencyAt(index);
  if (!currency) return;
  Ui::Show(currency->root, true);
  // The value picks the look: -1 gives 2, 0 gives 1, and others, such as 300, give 0.
  Ui::Look(currency->currencyType, value == -1 ? 2 : value == 0 ? 1 : 0);
  // The word for free is written only without a switcher. With one, look 1 tells it and the text
  // becomes the prefix and the formatted 0.
  bool saysFree = value == 0 && !currency->currencyType;
  Ui::Text(currency->need,
           saysFree ? Localize::Get("UI_COMMON_TXT_FREE")
                    : prefix + ToKMB(value, currency->isThousandsSeparator, currency->numberSuffixType));
}

void UIBtnUtility::SetNeedText(int index, std::string text) {
  // Checks the index itself instead of asking CurrencyAt, so the text is set even while
  // isActiveIcon is off. The root is left as it is.
  if (index < 0 || index >= static_cast<int>(currencyData.size())) return;
  Ui::Text(currencyData[static_cast<size_t>(index)].need,
           text.empty() ? Localize::Get("UI_COMMON_TXT_FREE") : std::move(text));
}

void UIBtnUtility::SetLack(int index, bool isLack) {
  auto* currency = CurrencyAt(index);
  if (!currency) return;
  // This colour is also the record of the state, which IsLack compares later; other code that
  // recolours the graphic changes that answer.
  if (currency->lackGraphic)
    currency->lackGraphic->color = isLack ? currency->lackColor : currency->lackNormalColor;
  // On a button that buys it would be in the way.
  if (currency->currencyButton)
    currency->currencyButton->SetEnabled(isLack || !Button() || !Button()->interactable);
}

bool UIBtnUtility::IsLack(int index) const {
  if (index < 0 || index >= static_cast<int>(currencyData.size())) return false;
  auto& currency = currencyData[static_cast<size_t>(index)];
  // A price without a lackGraphic is never lacking here, whatever SetLack was told.
  return currency.lackGraphic && currency.lackGraphic->color == currency.lackColor;
}

// ── Sale and bonus ──

void UIBtnUtility::SetSale(std::string saleRate) {
  if (!isActiveSale) return;
  // Only an empty text or exactly "0" counts as no sale, so "15" gives look 1. The look is chosen
  // before the text is moved away.
  Ui::Look(_saleTypeSetting, saleRate.empty() || saleRate == "0" ? 0 : 1);
  Ui::Text(_saleRate, std::move(saleRate));
}

void UIBtnUtility::SetBonus(int bonusType, std::string iconName, std::string bonusTitle, int bonus) {
  if (!isActiveBonus) return;
  // Needs both an icon name and a bonus above 0, and must be asked before iconName is moved from.
  Ui::Show(_bonusRoot, !iconName.empty() && bonus > 0);
  Ui::Look(_bonusType, bonusType);
  UIExtension::LoadIcon(_bonusIcon.Get(), Icon::Item(std::move(iconName)));
  Ui::Text(_bonus, std::to_string(bonus));
  // The title's object is reached through this label, so nothing below works without it.
  if (!_firstBonus) return;
  _firstBonus->Host().SetActive(!bonusTitle.empty());
  Ui::Text(_firstBonus, std::move(bonusTitle));
}

// ── States ──

void UIBtnUtility::SetSoldOut(bool isSoldOut) {
  // True gives a switcher look 0. The overload with an index passes its number on as the look, so
  // true and 1 are not the same there.
  ShowState(isDimType, _dimObject, isSoldOut, _dimUIType, isSoldOut ? 0 : 1);
}

void UIBtnUtility::SetSoldOut(int index) { ShowState(isDimType, _dimObject, index > 0, _dimUIType, index); }

void UIBtnUtility::SetButtonType(int type) {
  // With an object only type 1 shows it and other numbers hide it; a switcher takes the number as
  // its look.
  ShowState(isDisableType, _disableObj, type == 1, _disableType, type);
}

void UIBtnUtility::SetButtonType(bool type) {
  ShowState(isDisableType, _disableObj, type, _disableType, type ? 0 : 1);
}

E_ButtonType UIBtnUtility::GetButtonType() const {
  // The object wins over the switcher if isDimType's counterpart for this state is set, and its
  // own active flag is the answer. With neither part the button counts as disabled.
  if (isDisableType && _disableObj)
    return _disableObj->ActiveSelf() ? E_ButtonType::Disable : E_ButtonType::Enable;
  return _disableType ? static_cast<E_ButtonType>(_disableType->CurrentID()) : E_ButtonType::Disable;
}

void UIBtnUtility::SetLock(bool isLock) {
  if (isActiveLock) ShowState(isLockType, _lockObj, isLock, _lockType, isLock ? 1 : 0);
}

void UIBtnUtility::SetLockDesc(std::string desc) {
  if (isActiveLock) Ui::Text(_lockDesc, std::move(desc));
}

void UIBtnUtility::SetSelect(bool isSelect) {
  if (isActiveSelect) ShowState(isSelectType, selectObj, isSelect, selectType, isSelect ? 1 : 0);
}

void UIBtnUtility::SetEtc(int index) {
  if (!isActiveEtc) return;
  if (isEtcType)
    Ui::Show(etcObj, index > 0);
  else if (etcType && index < etcType->Count())
    Ui::Look(etcType, index);
}

void UIBtnUtility::SetRedDot(bool isShow) {
  if (isActiveEtc) Ui::Show(redDot, isShow);
}

void UIBtnUtility::SetFirstReward(int index) {
  if (isActiveEtc) Ui::Look(firstReward, index);
}

void UIBtnUtility::EnableSettingActive(bool isEnable) {
  for (auto& setting : enableSettingList) {
    auto* behaviour = ComponentClass::Find(setting.className);
    // An entry without an object, with an unknown class name or without that component is passed
    // over. The others are on when isActiveState equals isEnable, so an entry with false works
    // only while the button is not usable.
    if (auto* found = setting.behaviour && behaviour ? setting.behaviour->Get(*behaviour) : nullptr)
      found->SetEnabled(setting.isActiveState == isEnable);
  }
}

}  // namespace Korvane
