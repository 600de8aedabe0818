/*
 * Shows the small popups around a battle's rooms: the cover between rooms, the choice of practice
 * or a paid run, the gem shop and a countdown. The retry popup and the shop wait for a close value
 * and translate it for the caller, while the cover and the countdown only play their course.
 */
#include "battle/popups/room_popups.h"

#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/store/iap_manager.h"
#include "engine/core/loop.h"
#include "ui/kit/parts.h"
#include "userdata/account/user_data_model.h"
#include "userdata/account/user_recovery_model.h"

namespace Korvane {

REGISTER_COMPONENT(LoadingRoom);
REGISTER_COMPONENT(PopupGloomriftRetry);
REGISTER_COMPONENT(PopupBattleShop);
REGISTER_COMPONENT(PopupCountdown);

Task<> LoadingRoom::ShowAsync() {
  co_await App::ScreenFader->FadeIn(0.1f);
  // Switched on between the two fades, so that it doesn't pop up in plain view.
  Host().SetActive(true);
  co_await App::ScreenFader->FadeOut(0.1f);
  OnShowComplete.Publish();
}

Task<> LoadingRoom::HideAsync() {
  Host().SetAsLastSibling();
  co_await App::ScreenFader->FadeIn(0.1f);
  co_await App::ScreenFader->FadeOut(0.1f);
  auto hidden = OnHideComplete;  // its subscribers destroy this
  hidden.Publish();
}

Task<NextRun::Answer> PopupGloomriftRetry::ShowAsync(Row<WorldMaster> worldMaster) {
  auto stamina = App::MainMenu ? App::MainMenu->GetHeaderRecoveryModel() : nullptr;
  _no->Initialize(E_ItemType::Elixir, worldMaster->NeedTicketCount);
  // Without a recovery model nothing is marked as lacking. With a need of 5 and 3 points left, the
  // button shows the lack.
  _no->SetLack(stamina && stamina->GetPointByTimeElapsed() < worldMaster->NeedTicketCount);
  constexpr int practice = 1, run = 2;
  // Despite their names, _yes starts the free practice and _no the run that costs tickets.
  CloseOn(_yes, practice);
  CloseOn(_no, run);
  int answer = co_await ShowAndWaitAsync();
  // Every other way out, the back key too, starts nothing.
  using enum NextRun::Answer;
  co_return answer == practice ? Practice : answer == run ? Run : No;
}

Task<bool> PopupBattleShop::ShowAsync(std::shared_ptr<UserDataModel> userModel) {
  Ui::Localized(_haveGem, "UI_BATTLE_REMAIN_GEM", {userModel->FreeGem});
  Ui::Hide(_shopItemBase);
  // What was bought comes by mail, so there is nothing to credit here.
  AddCloseTask(NextOf(IAPManager::Instance().OnPurchaseSuccessEvent()), Confirmed);
  // The first successful purchase closes the popup with Confirmed; any other close gives false.
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<> PopupCountdown::ShowAsync() {
  Show(true);
  // Without an animation it hides again right after it was shown.
  if (_animation) co_await _animation->PlayAsync();
  co_await HideAsync();
}

}  // namespace Korvane
