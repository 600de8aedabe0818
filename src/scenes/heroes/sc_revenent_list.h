/*
 * Declares a hero list scene, nested from presenter to view to list to card. The cards and their
 * list share one context, whose subject carries a tap on any card to whoever follows the list. The
 * grid's base class holds the unfiltered heroes and the chosen element, and leaves it to the
 * derived list to decide which heroes go to Show and when.
 */
#pragma once

#include "framework/presentation/list/list_item_view_animation.h"
#include "framework/presentation/list/list_view.h"
#include "scenes/heroes/hero_types.h"
#include "scenes/scene_kit.h"
#include "ui/lists/sort_and_filter.h"

namespace Korvane {

struct ScRevenentListListViewContext {
  Subject<HeroScreens::HeroPtr> SubjectClickCharacter;
};

class ScRevenentListListViewItem
    : public ListItemViewAnimation<HeroScreens::HeroPtr, std::shared_ptr<ScRevenentListListViewContext>> {
  using Base = ListItemViewAnimation<HeroScreens::HeroPtr, std::shared_ptr<ScRevenentListListViewContext>>;
  COMPONENT(ScRevenentListListViewItem, Base)
  SETTINGS((Ptr<CharacterCardView>, _characterCardView))
 public:
  void OnCreated(const HeroScreens::HeroPtr& data, int index) override;
  void UpdateData(const HeroScreens::HeroPtr& data) override { _characterCardView->Initialize(data); }
};

// A grid of heroes' cards.
class HeroCardList : public VerticalListView<ScRevenentListListViewItem, HeroScreens::HeroPtr,
                                             std::shared_ptr<ScRevenentListListViewContext>> {
  using Base = VerticalListView<ScRevenentListListViewItem, HeroScreens::HeroPtr,
                                std::shared_ptr<ScRevenentListListViewContext>>;
  COMPONENT_BASE(HeroCardList, Base)
  SETTINGS((Ptr<ObjFilterRevenent>, _filterRevenent))
 public:
  // Reads the context, so it may be called only after OnCreated has made it.
  Stream<HeroScreens::HeroPtr> OnClickCharacter() const { return _context->SubjectClickCharacter; }
  // As they are shown.
  const HeroScreens::Heroes& Characters() const { return _dataList; }
  std::vector<int> GetCharacterListIds() const;

 protected:
  // A class that overrides this has to call it too, as ScRevenentListListView does, or the list
  // has no context.
  void OnCreated() override { Base::Initialize(std::make_shared<ScRevenentListListViewContext>()); }
  // Changes what is shown and leaves _characterModels as it is, so that a wider filter can bring
  // heroes back.
  void Show(HeroScreens::Heroes heroes);

  HeroScreens::Heroes _characterModels;  // before the filter
  E_ElementType _curElement = E_ElementType::Neutral;
};

class ScRevenentListListView final : public HeroCardList {
  COMPONENT(ScRevenentListListView, HeroCardList)
 public:
  void Initialize(HeroScreens::Heroes characterModels);

 protected:
  void OnCreated() override;

 private:
  void MakeList();

  // Together with _curElement these are what MakeList works from. A new value shows only once
  // MakeList has run again.
  E_WeaponType _curWeapon = E_WeaponType::Default;
  E_MateSort _sortType = E_MateSort::BattlePower;
  bool _isDescending = true;
};

class ScRevenentListView final : public Component {
  COMPONENT(ScRevenentListView, Component)
  SETTINGS((Ptr<Label>, _characterCount), (Ptr<UIButton>, _encyclopediaButton),
           (Ptr<UIButton>, _fusionButton), (Ptr<ScRevenentListListView>, _listView))
 public:
  // The slot count is merely displayed and limits nothing: 105 heroes with 100 slots read 105/100.
  void Initialize(HeroScreens::Heroes characterModels, int inventorySlotCount);
};

// All the heroes that the player holds.
class ScRevenentListPresenter final : public ScenePresenter<E_Scene::ScRevenentList> {
  COMPONENT(ScRevenentListPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScRevenentListView>, _view))
 public:
  Task<> InitializeAsync() override;
};

}  // namespace Korvane
