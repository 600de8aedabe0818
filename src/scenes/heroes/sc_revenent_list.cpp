/*
 * Shows the player's heroes as cards in a grid that is filtered by weapon type and element and
 * then sorted. The presenter hands all heroes to the view, which writes their count and passes
 * them on to the list; the list keeps them whole and builds each shown selection from them. A tap
 * goes the other way: the card publishes its hero to the shared context, and the presenter, which
 * follows that stream, changes the scene.
 */
#include "scenes/heroes/sc_revenent_list.h"

#include "core/badges/game_red_dot_manager.h"
#include "ui/lists/filter_choices.h"
#include "ui/lists/lay_out_screen.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_COMPONENT(ScRevenentListListViewItem);
REGISTER_COMPONENT(ScRevenentListListView);
REGISTER_COMPONENT(ScRevenentListView);
REGISTER_SCENE(ScRevenentListPresenter);

// ── Cards ──

void ScRevenentListListViewItem::OnCreated(const HeroPtr&, int) {
  // The hero is read from the card at the tap, not captured here, because UpdateData may have put
  // another one into it since.
  _characterCardView->OnClickCharacter()
      .Subscribe(
          [this] { Context->SubjectClickCharacter.Publish(HeroPtr(_characterCardView->CharacterModel)); })
      .AddTo(*this);
}

std::vector<int> HeroCardList::GetCharacterListIds() const {
  std::vector<int> ids;
  for (auto& hero : _dataList) ids.push_back(hero->HeroId());
  return ids;
}

void HeroCardList::Show(Heroes heroes) {
  LayOutScreenOf(*this);
  SetList(std::move(heroes));
}

// ── The list ──

void ScRevenentListListView::OnCreated() {
  HeroCardList::OnCreated();
  _filterRevenent->Initialize();
  auto show = &ScRevenentListListView::MakeList;
  FollowChoice(_filterRevenent->OnChangeWeaponType(), this, _curWeapon, show);
  FollowChoice(_filterRevenent->OnChangeAttribute(), this, _curElement, show);
  FollowChoice(_filterRevenent->OnClickSortDropdown(), this, _sortType, show);
  FollowChoice(DescendingOf(*_filterRevenent), this, _isDescending, show);
}

void ScRevenentListListView::Initialize(Heroes characterModels) {
  // Kept unfiltered, since MakeList starts from it at every change; filtering the shown list again
  // would lose heroes.
  _characterModels = std::move(characterModels);
  _sortType = E_MateSort::BattlePower;
  // Only the sort type goes back to its start. Weapon type, element and direction keep what was
  // chosen before.
  _filterRevenent->SortDropdown()->SetSilently(0);
  MakeList();
}

void ScRevenentListListView::MakeList() {
  auto passing = ObjFilterRevenent::Filter(_characterModels, _curWeapon, _curElement);
  Show(ObjFilterRevenent::Sort(passing, _sortType, _isDescending));
}

// ── The scene ──

void ScRevenentListView::Initialize(Heroes characterModels, int inventorySlotCount) {
  // The size has to be read before the heroes are moved into the list. It counts those that the
  // filter hides too.
  Ui::Text(_characterCount,
           fmt::format("<color=#ffffff>{}</color>/{}", characterModels.size(), inventorySlotCount));
  _listView->Initialize(std::move(characterModels));
  if (_encyclopediaButton)
    _encyclopediaButton->SetRedDot(GameRedDotManager::Instance().Has({E_AlertType::CharacterStory}));
}

Task<> ScRevenentListPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  InitializeSceneMenu();
  _view->Initialize(UserCharacterUseCase().GetAll(),
                    UserDataUseCase().GetModel()->RevenantInventorySlotCount);
  OnTap(_view->_listView->OnClickCharacter(), this,
        [](const HeroPtr& hero) { SceneMove::ToCharacter(hero->Uid, false); });
  OnTap(_view->_encyclopediaButton, this, &SceneMove::ToRevenentCollection);
  OnTap(_view->_fusionButton, this, &SceneMove::ToCharacterCombine);
  ShowBackButton();
}

}  // namespace Korvane
