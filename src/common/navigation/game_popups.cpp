/*
 * Opens popups, waits for their answers and acts on them by changing the scene, refreshing the
 * lobby or marking offers as seen. ShowPopupAsync picks by name and passes missions and adventures
 * on to functions that can also be called directly, though the lobby is then not refreshed. All of
 * it runs as coroutines, so the scene may have changed after each co_await.
 */
#include "common/navigation/game_popups.h"

#include "api/mission/mission_use_cases.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/scene_presenter_base.h"
#include "core/main_menu/main_menu_manager.h"
#include "master/mission_masters.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/shop/shop_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

using UserPtr = std::shared_ptr<UserDataModel>;

template <class T>
Task<> ShowStories(UserPtr user) {
  // The popup answers with the dialogue to play; an empty answer leaves the scene as it is.
  auto dialogue = co_await OpenPopupAsync<T>(user, std::vector<Reward>());
  if (!dialogue.empty()) SceneMove::ToDialogue(dialogue);
}

Task<> RefreshLobby() {
  auto* lobby = dynamic_cast<IGuideMissionView*>(SceneManager::CurrentScene());
  if (!lobby) co_return;
  if (GameDataManager::Instance().IsGuideMission)
    co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Guide);
  // Asked again, because the scene may have been replaced during the request and the old pointer
  // would then dangle.
  lobby = dynamic_cast<IGuideMissionView*>(SceneManager::CurrentScene());
  if (lobby) lobby->CheckGuideMission();
}

}  // namespace

Task<> ShowPopupAsync(std::string popupName) {
  auto user = App::MainMenu ? App::MainMenu->GetHeaderUserModel() : nullptr;
  auto recovery = App::MainMenu ? App::MainMenu->GetHeaderRecoveryModel() : nullptr;
  // Without a main menu there is no user either, and the call ends without opening anything.
  if (!user) co_return;
  if (popupName == IPopupStory::Name) {
    co_await ShowStories<IPopupStory>(user);
  } else if (popupName == IPopupEventStory::Name) {
    co_await ShowStories<IPopupEventStory>(user);
  } else if (popupName == IPopupMissionCommon::Name) {
    auto target = co_await ShowMissionsAsync(user);
    if (target != E_Scene::Invalid && target != E_Scene::ScLobby) SceneMove::Move(target);
    // Runs even after a move: RefreshLobby checks the current scene itself and does nothing where
    // it has no guide mission.
    co_await RefreshLobby();
  } else if (popupName == IPopupAdventure::Name && recovery) {
    if (co_await ShowAdventureAsync(user, recovery)) co_await RefreshLobby();
  }
}

Task<E_Scene> ShowMissionsAsync(UserPtr userDataModel) {
  // Both requests finish before the popup opens, so it starts with their results.
  co_await Api::Mission::Info::UseCase::ConnectAsync();
  co_await Api::MissionType::Info::UseCase::ConnectAsync(MissionType::Achievement);
  co_return co_await OpenPopupAsync<IPopupMissionCommon>(userDataModel);
}

Task<bool> ShowAdventureAsync(UserPtr userDataModel, std::shared_ptr<UserRecoveryModel> recoveryModel) {
  auto rows = AdventureMaster::GetList();
  if (rows.empty()) co_return false;
  int firstWorld = rows.front()->WorldID;
  // The first row's world must itself be cleared: if it is 12, a last cleared world of 11 gives
  // the message and 12 opens the popup.
  if (GameDataManager::Instance().LastClearGloomriftWorldId < firstWorld) {
    auto world = UserWorldInfoUseCase().GetModel(firstWorld);
    App::Popup->ShowToastMessage("TOASTMSG_ADVENTURE_ENTER_CONDITION",
                                 {world->Master() ? world->Master()->GroupId : 0, world->Data.Name()});
    co_return false;
  }
  co_await OpenPopupAsync<IPopupAdventure>(userDataModel, recoveryModel);
  co_return true;
}

Task<IPopupEventShop::Result> ShowEventShopPopupAsync(ShopMenuType menuType, UserPtr userDataModel) {
  using Result = IPopupEventShop::Result;
  ShopUseCase shop;
  auto offers = shop.GetAll(menuType);
  // Offers that are no longer new to this user are dropped first; if none is left, no popup opens
  // and the result is CLOSE.
  std::erase_if(offers, [&](auto& offer) { return !offer->IsNewOffer(userDataModel.get()); });
  auto result = Result::CLOSE;
  for (auto& offer : offers) {
    auto answer = co_await OpenPopupAsync<IPopupEventShop>(menuType, userDataModel, std::vector{offer}, true);
    if (answer == Result::MOVE_SHOP) {  // for what it costs: with that he finds it again
      SceneMove::ToShop();
      co_return answer;
    }
    // A later CLOSE doesn't undo it: CLOSE, BUY, CLOSE gives BUY. Only MOVE_SHOP goes before it,
    // by leaving the loop.
    if (answer == Result::BUY) result = answer;  // one purchase among them counts
    // Marked only after an answer that stays here; the return for MOVE_SHOP comes earlier and
    // leaves the offer new. The model is fetched afresh and may be gone by now.
    if (auto held = shop.GetModel(offer->Product->ProductId)) {
      held->IsNew = false;
      shop.Update(*held);
    }
  }
  co_return result;
}

}  // namespace Korvane
