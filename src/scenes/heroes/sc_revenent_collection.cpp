/*
 * Fills the book of heroes with at most one card for each hero group, and opens a hero's page on a
 * tap. The models are gathered and sorted in Initialize; a change of element then only filters
 * them again in MakeList.
 */
#include "scenes/heroes/sc_revenent_collection.h"

#include <set>

#include "core/badges/game_red_dot_manager.h"
#include "ui/lists/filter_choices.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_COMPONENT(ScRevenentCollectionListViewItem);
REGISTER_COMPONENT(ScRevenentCollectionListView);
REGISTER_COMPONENT(ScRevenentCollectionView);
REGISTER_SCENE(ScRevenentCollectionPresenter);

void ScRevenentCollectionListViewItem::UpdateData(const HeroPtr& data) {
  ScRevenentListListViewItem::UpdateData(data);
  auto& badges = GameRedDotManager::Instance();
  auto key = std::to_string(data->HeroGroup());
  _characterCardView->SetNew(badges.Has(E_AlertType::CharacterNew, key));
  _characterCardView->SetRedDot(badges.Has(E_AlertType::CharacterStory, key));
}

void ScRevenentCollectionListView::OnCreated() {
  HeroCardList::OnCreated();
  FollowChoice(_filterRevenent->OnChangeAttribute(), this, _curElement,
               &ScRevenentCollectionListView::MakeList);
}

Heroes ScRevenentCollectionListView::GetAllCharacterModels() {
  auto account = UserDataUseCase().GetModel();
  UserCharacterUseCase characters;
  std::set<int> groups;
  Heroes heroes;
  for (auto& row : RevenantMaster::GetList()) {
    // Rows can share a group, and insert tells whether it is new, so groups 5, 5 and 8 lead to two
    // lookups. A repeat yields null and is skipped like a group without a model.
    auto hero =
        groups.insert(row->GroupKey).second ? characters.GetModelWithGroupKey(row->GroupKey) : nullptr;
    if (!hero) continue;
    hero->UpdateActive(account->IsExistRevenant(row->GroupKey));
    heroes.push_back(std::move(hero));
  }
  return heroes;
}

void ScRevenentCollectionListView::Initialize() {
  _characterModels = GetAllCharacterModels();
  // Highest HeroId first; equal ones keep the order of the master list.
  std::ranges::stable_sort(_characterModels, std::greater(), &UserCharacterModel::HeroId);
  MakeList();
}

void ScRevenentCollectionListView::MakeList() {
  LogTrace("Current Element Type : {}", EnumName(_curElement));
  auto passing = ObjFilterRevenent::Filter(_characterModels, E_WeaponType::Default, _curElement);
  auto& groups = GameDataManager::Instance().CollectionGroups;
  // Shared through GameDataManager, it holds the groups that passed the filter, in their order,
  // and is replaced on each call. It must be filled before passing is moved away.
  groups.clear();
  for (auto& hero : passing) groups.push_back(hero->HeroGroup());
  Show(std::move(passing));
}

Task<> ScRevenentCollectionPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  InitializeSceneMenu();
  _view->Initialize();
  OnTap(_view->OnClickCharacter(), this,
        [](const HeroPtr& hero) { SceneMove::ToCharacterInfo(hero->HeroGroup()); });
  ShowBackButton();
}

}  // namespace Korvane
