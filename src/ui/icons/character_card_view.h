#pragma once

#include "ui/icons/grade_star_icon_view.h"
#include "ui/icons/icon_view_base.h"
#include "ui/icons/small_icon_views.h"

namespace Korvane {

class UserCharacterModel;

// A hero's portrait, which fades in.
class CharacterIconView : public Component {
  COMPONENT(CharacterIconView, Component)
  SETTINGS((Ptr<Image>, _icon), (bool, _SetNative))
 public:
  // Without a hero, that of an unknown one.
  Task<> LoadPortraitAsync(Shared<UserCharacterModel> characterModel);
};

// A hero as a card. A button on it tells about the hero; what the card's own clicks do is up to its owner.
class CharacterCardView : public IconViewBase {
 public:
  NESTED_ENUM(E_ResourceType, normal, random, special);
  COMPONENT(CharacterCardView, IconViewBase)
  SETTINGS((Ptr<Object>, _isLevelUp),  // a level could be bought
           (Ptr<Object>, _new), (Ptr<Object>, _select),
           (Ptr<UITypeSetting>, _selectTypeSetting),  // the main hero and the other
           (Ptr<UITypeSetting>, _resourceType),       // a hero, any hero, and one of water, fire or lightning
           (Ptr<UITypeSetting>, _rarity), (Ptr<Label>, _nameText),
           (Ptr<CharacterIconView>, _characterIconView), (Ptr<Label>, _levelNumberText),
           (Ptr<Label>, _battlePowerText), (Ptr<GradeStarIconView>, _starIconView),
           (Ptr<engine::Button>, _infoButton))
 public:
  using ModelPtr = Shared<UserCharacterModel>;

  ModelPtr CharacterModel;
  // The card itself at each click.
  Stream<Ptr<CharacterCardView>> OnClickCharacter() const { return _onClickSubject; }

  void Initialize(Reward rewardBase) override;
  // A hero that isn't held lies under the icon's cover.
  void Initialize(ModelPtr characterModel);
  // No hero in particular, but one like this.
  void Initialize(int grade, Rarity rarity, std::string_view elementType);
  void CheckCardType(E_ResourceType resourceType, std::string_view elementType = {});

  void SetNew(bool isShow);
  void SetSelect(bool isSelect, bool isMain);
  // Only which one it is.
  void SetSelect_PopupResult(bool isMain);

 protected:
  void OnCreated() override;

 private:
  Task<> ShowInfoAsync();
  Subject<Ptr<CharacterCardView>> _onClickSubject;
};

// Changes to another hero.
class CharacterChangeButton : public Component {
  COMPONENT(CharacterChangeButton, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<engine::Button>, _button))
 public:
  Shared<DataCharacterHero> Data;
  Ptr<engine::Button> Button() const { return _button; }
  Stream<Unit> OnClick() const;
  Task<> InitializeAsync(Shared<UserCharacterModel> characterModel);
};

}  // namespace Korvane
