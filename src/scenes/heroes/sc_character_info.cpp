/*
 * Shows one hero at a time with a portrait, a profile panel and a way to the stories, and pages
 * through the collection. The presenter keeps the hero groups and an index into them: a tap on an
 * arrow moves only the index and starts the page animation, and the animation's event then loads
 * the hero at that index. Until then _shownGroup still names the hero on the page, so the other
 * buttons act on that one. When opened with rewards, the scene shows them once it has come in and
 * opens the stories after them.
 */
#include "scenes/heroes/sc_character_info.h"

#include "core/badges/game_red_dot_manager.h"
#include "popups/stories/popup_story_character.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_COMPONENT(ScCharacterInfoPopup);
REGISTER_COMPONENT(ScCharacterInfoView);
REGISTER_SCENE(ScCharacterInfoPresenter);

// ── Views ──

Task<> ScCharacterInfoPopup::InitializeAsync(HeroPtr character) {
  auto profile = RevenantProfileMaster::First<&RevenantProfileMaster::GroupKey>(character->HeroGroup());
  using Line = std::pair<Ptr<Label>, NullableString RevenantProfileMaster::*>;
  // Each label is paired with the profile column it shows, so a single loop fills them. Without a
  // profile row for the group they are all emptied, so no text of a hero shown before stays on the
  // panel.
  for (auto& [label, key] :
       std::initializer_list<Line>{{_characterName, &RevenantProfileMaster::NameKey},
                                   {_characterVoiceName, &RevenantProfileMaster::BasicInfoCVKey},
                                   {_weaponText, &RevenantProfileMaster::WeaponType},
                                   {_elementText, &RevenantProfileMaster::ElementType},
                                   {_ageText, &RevenantProfileMaster::AgeDescKey},
                                   {_birthdayText, &RevenantProfileMaster::BirthDescKey},
                                   {_kindText, &RevenantProfileMaster::KindDescKey},
                                   {_homeText, &RevenantProfileMaster::HometownKey},
                                   {_descText, &RevenantProfileMaster::PersonalityKey}})
    Ui::Text(label, profile ? Localize::Get((*profile).*key) : "");
  return _weaponIconView->InitializeAsync(*character->DataCharacter);
}

Task<> ScCharacterInfoView::UpdateCharacterView(HeroPtr characterModel) {
  auto& hero = *characterModel->DataCharacter;
  int group = characterModel->HeroGroup();
  EndChangeAnimation();
  Ui::Text(_characterName, hero.Name());
  Ui::Localized(_characterDescText, hero.Master->DescKey);
  // Stories are locked until the user data knows the group. OpenStoriesAsync looks for the entry
  // itself and answers with a toast when it finds none.
  bool isMet = UserDataUseCase().GetModel()->IsExistRevenant(group);
  _storyViewButton->SetButtonType(ButtonTypeOf(isMet));
  _storyViewButton->SetLock(!isMet);
  _storyViewButton->SetRedDot(
      GameRedDotManager::Instance().Has(E_AlertType::CharacterStory, std::to_string(group)));
  co_await _weaponIconView->InitializeAsync(hero);
  co_await _characterInfoPopup->InitializeAsync(characterModel);
  co_await ShowPortraitAsync(characterModel, E_Scene::ScCharacterInfo);
}

void ScCharacterInfoView::SetUI(bool isHidden) {
  _prevCharcterViewButton->interactable = _nextCharcterViewButton->interactable = !isHidden;
  // The main menu can be absent. The arrows have been switched by then, so paging follows isHidden
  // either way.
  if (!App::MainMenu) return;
  App::MainMenu->ShowCommonMenu(!isHidden);
  App::MainMenu->ShowHeaderMenu(!isHidden);
}

// ── The scene ──

Task<> ScCharacterInfoPresenter::InitializeAsync(int heroId, std::vector<Reward> rewards) {
  // Stored before the other overload runs, because that one looks at _rewards to decide on the
  // story badges. CheckStoryRewardAsync reads them later.
  _rewards = std::move(rewards);
  return InitializeAsync(heroId);
}

Task<> ScCharacterInfoPresenter::InitializeAsync(int heroId) {
  InitializeSceneMenu();
  _groups = GameDataManager::Instance().CollectionGroups;
  _curHeroIndex = static_cast<size_t>(std::ranges::find(_groups, heroId) - _groups.begin());
  // A group outside the collection is added at the end, which makes the index valid. With groups
  // 30, 20, 10 and hero 40, the search gives index 3, the size, and after the push index 3 holds
  // 40. It also means that _groups is never empty when TurnPage divides by its size.
  if (_curHeroIndex == _groups.size()) _groups.push_back(heroId);

  // Must come before UpdateCharacter, which reads the story badge for the button.
  if (_rewards) GameRedDotManager::Instance().UpdateCharacterStory(*UserDataUseCase().GetModel());
  co_await UpdateCharacter();
  ListenToView();
}

void ScCharacterInfoPresenter::ListenToView() {
  auto& view = *_view;
  _eventBridge->OnEvent()
      .Filter([](auto& event) { return event == HeroPortraitView::PageTurned; })
      .Subscribe([this] {
        // UpdateCharacter is a plain function that returns the view's task, so _shownGroup is
        // already the new hero when the way back is replaced below.
        UpdateCharacter().Forget();
        SceneRequest<E_Scene::ScCharacterInfo, OpenedWith<int>>(_shownGroup).ReplaceWayBack();
      })
      .AddTo(*this);
  for (auto& arrow : {view._prevCharcterViewButton, view._nextCharcterViewButton})
    Ui::Show(arrow, _groups.size() > 1);
  OnTap(view._prevCharcterViewButton, this, [this] { TurnPage(true); });
  OnTap(view._nextCharcterViewButton, this, [this] { TurnPage(false); });
  OnTap(view._uiOffViewButton, this, [this] { SceneMove::ToCharacterInfoUIOff(_shownGroup); });
  OnTap(view._characterInfoViewButton, this, [this] { _view->SetCharacterProfile(true); });
  OnTap(view._characterInfoCloseButton, this, [this] { _view->SetCharacterProfile(false); });
  OnTap(view._storyViewButton, this, &ScCharacterInfoPresenter::OpenStoriesAsync);
  ShowBackButton();
}

// The collection runs from the newest hero to the oldest, so the previous one stands after this one.
void ScCharacterInfoPresenter::TurnPage(bool isPrevious) {
  // The index is unsigned, so a step back is made by adding size - 1 rather than by subtracting 1.
  // With three groups, the next one from index 0 is (0 + 2) % 3 = 2, and the previous one from
  // index 2 is (2 + 1) % 3 = 0.
  _curHeroIndex = (_curHeroIndex + (isPrevious ? 1 : _groups.size() - 1)) % _groups.size();
  _view->StartChangeAnimation(isPrevious);
}

Task<> ScCharacterInfoPresenter::UpdateCharacter() {
  _shownGroup = _groups[_curHeroIndex];
  GameRedDotManager::Instance().Remove(E_AlertType::CharacterNew, std::to_string(_shownGroup));
  return _view->UpdateCharacterView(UserCharacterUseCase().GetModelWithGroupKey(_shownGroup));
}

Task<> ScCharacterInfoPresenter::OpenStoriesAsync() {
  // A local that lives as long as this coroutine, since entry points into it until the popup has
  // been awaited.
  auto book = UserDataUseCase().GetModel()->RevenantCollection;
  auto entry = std::ranges::find(book, _shownGroup, &RevenantStoryPacket::RevenantGroupId);
  if (entry == book.end()) co_return Ui::Toast("TOASTMSG_STORY_LOCK_01");
  co_await OpenPopupAsync<PopupStoryCharacter>(*entry);
}

Task<> ScCharacterInfoPresenter::CheckStoryRewardAsync() {
  if (!_rewards) co_return;
  co_await Ui::ShowRewardsAsync(*_rewards);
  co_await OpenStoriesAsync();
}

}  // namespace Korvane
