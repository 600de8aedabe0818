#pragma once

#include "scenes/heroes/sc_revenent_list.h"

namespace Korvane {

// A card that also tells whether its hero is new or has a story to read.
class ScRevenentCollectionListViewItem final : public ScRevenentListListViewItem {
  COMPONENT(ScRevenentCollectionListViewItem, ScRevenentListListViewItem)
 public:
  void UpdateData(const HeroScreens::HeroPtr& data) override;
};

class ScRevenentCollectionListView final : public HeroCardList {
  COMPONENT(ScRevenentCollectionListView, HeroCardList)
 public:
  void Initialize();
  // Every hero of the game: of his copies the one that is trained best, or else a preview of his first form.
  // Those that the account has met are active.
  static HeroScreens::Heroes GetAllCharacterModels();

 protected:
  void OnCreated() override;

 private:
  void MakeList();
};

class ScRevenentCollectionView final : public Component {
  COMPONENT(ScRevenentCollectionView, Component)
  SETTINGS((Ptr<ScRevenentCollectionListView>, _listView))
 public:
  void Initialize() { _listView->Initialize(); }
  Stream<HeroScreens::HeroPtr> OnClickCharacter() const { return _listView->OnClickCharacter(); }
};

// The book of all heroes.
class ScRevenentCollectionPresenter final : public ScenePresenter<E_Scene::ScRevenentCollection> {
  COMPONENT(ScRevenentCollectionPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScRevenentCollectionView>, _view))
 public:
  Task<> InitializeAsync() override;
};

}  // namespace Korvane
