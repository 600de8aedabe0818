#pragma once

#include "scenes/heroes/sc_equip_list_view.h"

namespace Korvane {

// Fills one slot of a hero from the bag. Without a hero it only shows what the bag holds.
class ScEquipListPresenter final : public ScenePresenter<E_Scene::ScEquipList> {
  COMPONENT(ScEquipListPresenter, ScenePresenterBase)
  SETTINGS((Ptr<Object>, _revenantListObj), (Ptr<Object>, _equipmentListObj),  // one of them is shown
           (Ptr<ScEquipListView>, _view), (Ptr<ObjContentType>, _contentType))
 public:
  // The hero and the slot, after a change or a removal that was asked for in a piece's detail.
  Subject<std::pair<int64_t, E_EquipSlot>> UpdateEquipment;

  // The scene, for that hero's slot.
  static Task<> OpenAsync(HeroScreens::HeroPtr hero, E_EquipSlot slot);

  Task<> InitializeAsync() override;
  Task<> InitializeEquipListAsync() { return _view->InitializeAsync(ScEquipListUseCase().GetModel()); }
  // `equipModel` decides the slot where it is given; `selectItem` is chosen at once. Both may be null.
  Task<> InitializeEquipListAsync(HeroScreens::HeroPtr characterModel, HeroScreens::PiecePtr equipModel,
                                  E_EquipSlot slot, HeroScreens::PiecePtr selectItem);

 private:
  void ShowPanel(bool isEquipment);
  // From what the account holds now.
  Task<> InitializeListViewAsync();
  Task<> EquipAsync(HeroScreens::PiecePtr chosen);
  Task<> ShowDetailAsync(HeroScreens::PiecePtr piece);
  Task<> CompareAsync(ScEquipListView::Comparison comparison);

  HeroScreens::HeroPtr _character;
  E_EquipSlot _slot = E_EquipSlot::Invalid;
};

}  // namespace Korvane
