/*
 * Fills hero cards, their portraits and the button that changes heroes. A card filled from a
 * reward goes through the overload for a hero's model, which sets the texts, the cover and the
 * lock and starts the portrait without waiting for it. The overload for a grade, a rarity and an
 * element leaves `CharacterModel` as it was. Parts that a prefab lacks are skipped by null checks.
 */
#include "ui/icons/character_card_view.h"

#include "common/navigation/open_popup.h"
#include "common/sound/sound_extension.h"
#include "data/enums/conversions.h"
#include "userdata/heroes/hero_rewards.h"

namespace Korvane {

REGISTER_COMPONENT(CharacterIconView);
REGISTER_COMPONENT(CharacterCardView);
REGISTER_COMPONENT(CharacterChangeButton);

Task<> CharacterIconView::LoadPortraitAsync(Shared<UserCharacterModel> characterModel) {
  if (!_icon) co_return;
  // Hides the old picture while the new one loads, so that the fade starts from nothing.
  _icon->SetAlpha(0);
  auto portrait = characterModel ? Icon::PortraitOf(*characterModel->DataCharacter->Master)
                                 : Icon::Tutorial("Icon_Random");
  co_await UIExtension::LoadIconAsync(_icon, portrait);
  // The icon may have gone during the wait, so it is checked again.
  if (!_icon) co_return;
  if (_SetNative) _icon->SetNativeSize();
  co_await Tween::Value(*_icon, 0.0f, 1.0f, 0.15f, [icon = _icon](float alpha) { icon->SetAlpha(alpha); });
}

void CharacterCardView::OnCreated() {
  if (_button) _button->OnClickEvent().Subscribe([this] { _onClickSubject.Publish(*this); }).AddTo(*this);
  if (_infoButton)
    ButtonClickEventHelper::OnClickEvent(*_infoButton, E_Se::Touch)
        .Subscribe([this] { ShowInfoAsync().Forget(); })
        .AddTo(*this);
}

Task<> CharacterCardView::ShowInfoAsync() {
  auto model = CharacterModel;
  if (!model) co_return;
  co_await OpenPopupAsync<IPopupRevenantInfo>(model);
}

// The lock has to be cleared after the call, which sets it from the model.
void CharacterCardView::Initialize(Reward rewardBase) {
  Initialize(RewardExtension::GetCharacterModel(rewardBase));
  if (_button) _button->SetLock(false);  // the player has locked his own copy, not what is offered
}

// Null leaves the card as it was.
void CharacterCardView::Initialize(ModelPtr characterModel) {
  if (!characterModel) return;
  CharacterModel = characterModel;
  auto& hero = *characterModel->DataCharacter;
  bool isHeld = characterModel->IsActive;
  // Rarities count from 1 and variants from 0, so rarity 3 shows variant 2.
  if (_rarity) _rarity->Active(static_cast<int>(hero.Rarity) - 1);
  if (_characterIconView) _characterIconView->LoadPortraitAsync(characterModel).Forget();
  if (_button) {
    _button->SetButtonType(!isHeld);
    _button->SetLock(characterModel->IsLock);
  }
  if (_nameText) _nameText->text = hero.Name();
  if (_starIconView) _starIconView->Initialize(hero.Master->Grade);
  if (_isLevelUp) _isLevelUp->SetActive(isHeld && characterModel->IsLevelUpAvailable());
  // At level 12 a held hero reads "Lv.12", one that isn't held just "12".
  if (_levelNumberText)
    _levelNumberText->text = fmt::format("{}{}", isHeld ? "Lv." : "", characterModel->Level);
  if (_battlePowerText)
    _battlePowerText->text = isHeld ? ToKMB(hero.GetBattlePower(), false, E_NUMBER_SUFFIX_TYPE::K_100) : "";
  CheckCardType(E_ResourceType::normal);
}

void CharacterCardView::Initialize(int grade, Rarity rarity, std::string_view elementType) {
  if (_starIconView) _starIconView->Initialize(grade);
  if (_rarity) _rarity->Active(static_cast<int>(rarity) - 1);
  CheckCardType(E_ResourceType::special, elementType);
}

// For a special card the element picks variant 2, 3 or 4; an element not named here leaves the
// variant unchanged.
void CharacterCardView::CheckCardType(E_ResourceType resourceType, std::string_view elementType) {
  if (!_resourceType) return;
  if (resourceType != E_ResourceType::special)
    _resourceType->Active(resourceType);
  else if (elementType == "Water")
    _resourceType->Active(2);
  else if (elementType == "Fire")
    _resourceType->Active(3);
  else if (elementType == "Lightning")
    _resourceType->Active(4);
}

void CharacterCardView::SetNew(bool isShow) {
  if (_new) _new->SetActive(isShow);
}

void CharacterCardView::SetSelect(bool isSelect, bool isMain) {
  if (!_select) return;
  _select->SetActive(isSelect);
  // Which of the two it is matters just while selected; otherwise the last variant stays.
  if (isSelect) SetSelect_PopupResult(isMain);
}

void CharacterCardView::SetSelect_PopupResult(bool isMain) {
  if (_selectTypeSetting) _selectTypeSetting->Active(isMain ? 0 : 1);
}

Stream<Unit> CharacterChangeButton::OnClick() const {
  return ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch);
}

// Needs a model. `Data` is set before the task is returned, so it can be read while the icon still
// loads.
Task<> CharacterChangeButton::InitializeAsync(Shared<UserCharacterModel> characterModel) {
  Data = characterModel->DataCharacter;
  return UIExtension::LoadIconAsync(_icon, Icon::Of(*Data));
}

}  // namespace Korvane
