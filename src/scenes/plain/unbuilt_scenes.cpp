#include "common/navigation/scene_move.h"
#include "common/presenter/scene_presenter_base.h"
#include "engine/templates/plain.h"
#include "engine/ui/label.h"

namespace Korvane {
namespace {

// A page that only says which scene belongs here, and leads back.
class UnbuiltScenePresenter : public ScenePresenterBase {
  COMPONENT_BASE(UnbuiltScenePresenter, ScenePresenterBase)
 public:
  Task<> InitializeAsync() override {
    co_await ScenePresenterBase::InitializeAsync();
    for (auto& part : Host().Children()) part->SetActive(false);
    _commonRootView = nullptr;  // hidden too, it would never come to an end
    auto& page = Instantiate(*LoadTemplate("Prefabs/UI/UnbuiltPage"), &Host());
    page.Find("Name")->Get<Label>()->text = EnumName(Scene()).substr(2);
    auto* back = page.Find("Back");
    _backButton = back->Get<Button>();
    back->SetActive(false);
    OnBack().Subscribe([] { SceneManager::BackNoRepeatAsync().Forget(); }).AddTo(*this);
  }
};

#define UNBUILT_SCENE(scene)                                    \
  class scene##Presenter final : public UnbuiltScenePresenter { \
    COMPONENT(scene##Presenter, UnbuiltScenePresenter)          \
   protected:                                                   \
    E_Scene _scene() const override { return E_Scene::scene; }  \
  };                                                            \
  REGISTER_COMPONENT(scene##Presenter)

// Each line goes when its scene is there.
UNBUILT_SCENE(ScCharacter);
UNBUILT_SCENE(ScCharacterInfo);
UNBUILT_SCENE(ScCharacterInfoUIOff);
UNBUILT_SCENE(ScCharacterCombine);
UNBUILT_SCENE(ScEquipList);
UNBUILT_SCENE(ScEquipCombine);
UNBUILT_SCENE(ScConversion);
UNBUILT_SCENE(ScShop);
UNBUILT_SCENE(ScSeasonPass);
UNBUILT_SCENE(ScBattleContents);
UNBUILT_SCENE(ScRevenentList);
UNBUILT_SCENE(ScRevenentCollection);
UNBUILT_SCENE(ScGacha);
UNBUILT_SCENE(ScSummonsCharacter);
UNBUILT_SCENE(ScSummonsEquipment);
UNBUILT_SCENE(ScDialogue);
UNBUILT_SCENE(ScSweepClear);
UNBUILT_SCENE(ScTowerSelect);
UNBUILT_SCENE(ScAbadonMain);
UNBUILT_SCENE(ScAbadonReady);
UNBUILT_SCENE(ScMaterialMain);
UNBUILT_SCENE(ScMaterialReady);
UNBUILT_SCENE(ScEventContents);
UNBUILT_SCENE(ScEventSpin);
UNBUILT_SCENE(ScEventBingo);
UNBUILT_SCENE(ScEventPickup);
UNBUILT_SCENE(ScEventCombine);
UNBUILT_SCENE(ScEventMarble);
UNBUILT_SCENE(ScEventCollect);
UNBUILT_SCENE(ScEventRevenantRegular);
UNBUILT_SCENE(ScEventInvasionMain);
UNBUILT_SCENE(ScEventInvasionReady);

}  // namespace
}  // namespace Korvane
