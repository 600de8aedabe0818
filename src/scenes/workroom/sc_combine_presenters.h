#pragma once

#include "scenes/scene_kit.h"
#include "scenes/workroom/sc_character_combine_view.h"
#include "scenes/workroom/sc_equip_combine_view.h"

// The two scenes of fusion: a base uses up its materials, and rises in grade or rarity.
namespace Korvane {

class ScEquipCombinePresenter final : public ScenePresenter<E_Scene::ScEquipCombine> {
  COMPONENT(ScEquipCombinePresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEquipCombineView>, _view))
 public:
  // It opens without a base, whatever the target.
  Task<> InitializeAsync(HeldEquip target) override;

 private:
  Task<> CombineAsync(Api::CombineData<UserEquipModel> set);
  Task<> AutoCombineAsync(EquipFusionBatch proposal);
  // Empty where nothing has evolved.
  Task<Api::CombineResult<UserEquipModel>> SendAsync(EquipFusionBatch batch);
};

class ScCharacterCombinePresenter final : public ScenePresenter<E_Scene::ScCharacterCombine> {
  COMPONENT(ScCharacterCombinePresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScCharacterCombineView>, _view))
 public:
  Task<> InitializeAsync() override;
  Task<> StartSceneOutLoadAsync() override;

 private:
  Task<> CombineAsync(Api::CombineData<UserCharacterModel> set);
  Task<> AutoCombineAsync(HeroFusionBatch proposal);
  // Empty where nobody has evolved.
  Task<Api::CombineResult<UserCharacterModel>> SendAsync(HeroFusionBatch batch);
};

}  // namespace Korvane
