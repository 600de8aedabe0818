/*
 * Runs the two scenes that stage what a summon brought. Each binds its view through BindResultView
 * and then hands it the rewards with Stage. A tap to buy goes through PlayGacha and stages the new
 * rewards in the same scene, so one visit can hold many summons. Leaving by the exit button or the
 * way back ends in ReturnToSummonsAsync.
 */
#include "scenes/summons/sc_summons_presenters.h"

#include "scenes/events/event_terms.h"
#include "scenes/scene_kit.h"
#include "scenes/summons/summon_draw.h"
#include "scenes/tutorial/tutorial_manager.h"

namespace Korvane {

REGISTER_SCENE(ScSummonsCharacterPresenter);
REGISTER_SCENE(ScSummonsEquipmentPresenter);

namespace {

Task<> SummonAgainAsync(Ptr<ScenePresenterBase> scene, Ptr<SummonResultView> view, SummonOrder order) {
  auto account = GetHeaderUserModel();
  auto result = co_await PlayGacha(order, account);
  // The scene may have gone while the server was asked; the view goes with it, so neither is
  // touched then.
  if (!scene || scene->IsLeaving()) co_return;
  if (scene->EnableHeaderView()) scene->InitializeSceneMenu(account);  // for its tickets
  if (result)
    view->Stage(result->Rewards, result->PickupIds, SizeOf(order.Count) == 1);
  else
    view->SetBuyButton();
}

Task<> ReturnToSummonsAsync() {
  GameDataManager::Instance().GachaTabType = InventoryType::Revenant;
  GameDataManager::Instance().SceneTabClickIndex = 0;
  return SceneManager::BackNoRepeatAsync(true);
}

void BindResultView(ScenePresenterBase& scene, SummonResultView& view, const GachaModel& product) {
  scene.SetDisableBackKey(true);
  view.Initialize(std::make_shared<SummonProduct>(product), GetHeaderUserModel());
  OnTap(view.OnClickBuy, &scene,
        [&](const SummonOrder& order) { return SummonAgainAsync(scene, view, order); });
  // Subscribed before Stage is called, so that the lesson hears of the first result too.
  if (auto* lessons = TutorialManager::Of(scene))
    view.OnSummonResult.Subscribe([lessons] { lessons->TriggerCustomEvent(); }).AddTo(*lessons);
  OnTap(view._exitBtn, &scene, &ReturnToSummonsAsync);
  OnTap(scene.OnBack(), &scene, &ReturnToSummonsAsync);
}

}  // namespace

Task<> ScSummonsCharacterPresenter::InitializeAsync(std::vector<Reward> rewardBases,
                                                    std::shared_ptr<UserDataModel> userDataModel,
                                                    std::vector<int> pickupIDs, Shared<GachaModel> gachaModel,
                                                    bool, GachaEnableType, int count) {
  // Before BindResultView, which takes the account from the header.
  InitializeSceneMenu(userDataModel);
  BindResultView(*this, *_view, *gachaModel);
  _view->Stage(rewardBases, std::move(pickupIDs), count == 1);
  co_return;
}

Task<> ScSummonsCharacterPresenter::StartSceneOutLoadAsync() {
  // Read before the base call, which may itself mark the scene as leaving. The second start finds
  // true here and doesn't read the missions again.
  bool wasLeaving = IsLeaving();  // a way back begins twice
  co_await ScenePresenterBase::StartSceneOutLoadAsync();
  if (!wasLeaving) co_await ReadEventMissionsOnLeavingAsync();
}

Task<> ScSummonsEquipmentPresenter::InitializeAsync(std::vector<Reward> rewardBases,
                                                    std::vector<int> pickupIDs, Shared<GachaModel> gachaModel,
                                                    bool, GachaEnableType, int count) {
  BindResultView(*this, *_view, *gachaModel);
  _view->Stage(rewardBases, std::move(pickupIDs), count == 1);
  co_return;
}

}  // namespace Korvane
