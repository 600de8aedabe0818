#pragma once

#include "common/presenter/scene_presenter.h"
#include "scenes/summons/sc_summons_views.h"

namespace Korvane {

// Both stage a summon, and make the same one again for as long as the player likes.

class ScSummonsCharacterPresenter final : public ScenePresenter<E_Scene::ScSummonsCharacter> {
  COMPONENT(ScSummonsCharacterPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScSummonsCharacterView>, _view))
 public:
  Task<> InitializeAsync(std::vector<Reward> rewardBases, std::shared_ptr<UserDataModel> userDataModel,
                         std::vector<int> pickupIDs, Shared<GachaModel> gachaModel, bool bPickup,
                         GachaEnableType enableType, int count) override;
  // Missions of events count summons.
  Task<> StartSceneOutLoadAsync() override;
};

class ScSummonsEquipmentPresenter final : public ScenePresenter<E_Scene::ScSummonsEquipment> {
  COMPONENT(ScSummonsEquipmentPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScSummonsEquipmentView>, _view))
 public:
  Task<> InitializeAsync(std::vector<Reward> rewardBases, std::vector<int> pickupIDs,
                         Shared<GachaModel> gachaModel, bool bPickup, GachaEnableType enableType,
                         int count) override;
};

}  // namespace Korvane
