/*
 * Gives scenes without a registered presenter a plain page with the scene's name and a back
 * button. StandInForUnbuiltScenes looks up each listed scene's presenter class by name and
 * registers an UnbuiltPresenter under that name where none is found. It sees only presenters
 * registered before it is called. When such a scene opens, OpenAsync builds the page before it
 * goes on to the base class.
 */
#include "scenes/plain/unbuilt_scenes.h"

#include "common/presenter/scene_presenter.h"
#include "engine/templates/plain.h"
#include "engine/ui/label.h"

namespace Korvane {
namespace {

void ShowUnbuiltPage(ScenePresenterBase& presenter) {
  // The qualified name calls the base version directly, without virtual dispatch.
  presenter.ScenePresenterBase::InitializeAsync().Forget();
  // The scene's own parts are hidden before the page is added under the same host, or the page
  // would be hidden along with them.
  for (auto& part : presenter.Host().Children()) part->SetActive(false);
  presenter._commonRootView = nullptr;  // hidden too, it would never come to an end
  auto& page = Instantiate(*LoadTemplate("Prefabs/UI/UnbuiltPage"), &presenter.Host());
  // Drops the leading "Sc", so ScShop reads "Shop".
  page.Find("Name")->Get<Label>()->text = EnumName(presenter.Scene()).substr(2);
  presenter._backButton = page.Find("Back")->Get<Button>();
  presenter.ShowBackButton();
}

// Declared only to take the scene's argument list apart. The specialization below does the work.
template <E_Scene Own, class = typename SceneArguments<Own>::Opened>
class UnbuiltPresenter;

template <E_Scene Own, class... Args>
class UnbuiltPresenter<Own, OpenedWith<Args...>> final : public ScenePresenterBase,
                                                         public OpenedWith<Args...> {
  COMPONENT_BASE(UnbuiltPresenter, ScenePresenterBase)
 public:
  // Known by the name of the presenter that it stands in for.
  static const ComponentClass& Class() {
    // Function-local statics make the registration happen once, on the first call, and keep the
    // name alive afterwards.
    static const std::string name = PresenterOf(Own);
    static auto& own = engine::detail::AddClass(
        name, &SceneBase::Class(), engine::detail::MakerOf<UnbuiltPresenter>(), true, false, false);
    return own;
  }
  const ComponentClass& GetClass() const override { return Class(); }

  using ScenePresenterBase::InitializeAsync;
  // The scene's arguments are accepted and ignored.
  Task<> InitializeAsync(Args...) override { return Task<>::FromResult(); }
  Task<> OpenAsync() override {
    ShowUnbuiltPage(*this);
    return ScenePresenterBase::OpenAsync();
  }

 protected:
  E_Scene _scene() const override { return Own; }
};

template <E_Scene... Each>
void StandInWhereMissing() {
  // The pair holds the address of Class and doesn't call it. Calling it would register the class,
  // so that waits until the lookup has failed.
  for (auto [scene, standIn] : {std::pair(Each, &UnbuiltPresenter<Each>::Class)...})
    if (!ComponentClass::Find(PresenterOf(scene))) standIn();
}

}  // namespace

// A scene that gets its presenter needs no change here.
void StandInForUnbuiltScenes() {
  using enum E_Scene;
  // A scene that isn't in this list gets no page.
  StandInWhereMissing<ScCharacter, ScCharacterInfo, ScCharacterInfoUIOff, ScCharacterCombine, ScEquipList,
                      ScEquipCombine, ScConversion, ScShop, ScSeasonPass, ScBattleContents, ScRevenentList,
                      ScRevenentCollection, ScGacha, ScSummonsCharacter, ScSummonsEquipment, ScDialogue,
                      ScSweepClear, ScTowerSelect, ScAbadonMain, ScAbadonReady, ScMaterialMain,
                      ScMaterialReady, ScEventContents, ScEventSpin, ScEventBingo, ScEventPickup,
                      ScEventCombine, ScEventMarble, ScEventCollect, ScEventRevenantRegular,
                      ScEventInvasionMain, ScEventInvasionReady>();
}

}  // namespace Korvane
