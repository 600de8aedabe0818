/*
 * Leads from the screens before a battle into it. AskAsync puts its questions one after another
 * and ends with Stay at the first refusal. GoAsync takes the choice, checks the stamina, plays the
 * animation and starts the battle. It treats a choice other than Practice as a run, so a caller
 * has to stop at Stay by itself.
 */
#include "scenes/battle/battle_departure.h"

#include "battle/popups/next_run.h"
#include "battle/popups/room_popups.h"
#include "common/localization/localize.h"
#include "common/navigation/open_popup.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/sound/sound_manager.h"
#include "data/config/global_config.h"
#include "framework/presentation/scene/scene_manager.h"
#include "master/config_masters.h"
#include "scenes/battle/battle_start_use_case.h"
#include "userdata/account/user_data_model.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

bool HasRoomInBag(const UserDataModel& user) {
  auto bags = GlobalConfigMaster::GetDataAtJson<std::vector<InventoryConfig>>();
  if (!bags) return true;
  // ExpandNotice is the room that should be left: with 100 slots and a notice of 10, 90 pieces
  // pass and 91 don't. Without a setting for equipment there is no warning.
  auto bag = std::ranges::find(*bags, EnumName(InventoryType::Equipment), &InventoryConfig::InventoryType);
  auto held = static_cast<int>(RepositoryMain::Instance().Equip.GetAll().size());
  return bag == bags->end() || user.EquipInventorySlotCount >= held + bag->ExpandNotice;
}

}  // namespace

auto BattleDeparture::AskAsync(Row<WorldMaster> world, UserTeamModel::Member main, UserTeamModel::Member sub,
                               std::shared_ptr<UserDataModel> user) -> Task<Choice> {
  auto choice = Choice::Run;
  if (GameDataManager::Instance().LastClearGloomriftWorldId >= world->World) {
    auto* popup = co_await App::Popup->CreateAsync<PopupGloomriftRetry>();
    int answer = popup ? co_await popup->ShowAsync(world) : 0;
    // A popup that couldn't be made counts as a refusal; an answer other than 0 and 1 keeps Run.
    if (answer == 0) co_return Choice::Stay;
    if (answer == 1) choice = Choice::Practice;
  }
  if (!main || !sub) {
    co_await App::Popup->ShowOkAsync(Localize::Get("SYSTEM_NOT_TEAM_READY"));
    co_return Choice::Stay;
  }
  bool isArmed = main->IsSlotEquiped(E_EquipSlot::Weapon) && sub->IsSlotEquiped(E_EquipSlot::Weapon);
  if (!isArmed && !co_await App::Popup->ShowYesNoAsync(Localize::Get("SYSTEM_POPUP_WEAPON_NOT_EQUIPPED")))
    co_return Choice::Stay;
  if (user && !HasRoomInBag(*user) &&
      !co_await App::Popup->ShowYesNoAsync(Localize::Get("SYSTEM_POPUP_EQUIPMENT_DROP_NOTICE")))
    co_return Choice::Stay;
  co_return choice;
}

Task<> BattleDeparture::GoAsync(Row<WorldMaster> world, Choice choice, Ptr<UIAnimationEventBridge> animation,
                                std::vector<std::string> passedOver) {
  auto block = InputBlockController::BlockWithUsing();
  bool isPractice = choice == Choice::Practice;
  auto stamina = App::MainMenu->GetHeaderRecoveryModel();
  if (!isPractice && stamina->GetPointByTimeElapsed() < world->NeedTicketCount) {
    // The block has to go while the popup is open, or the player couldn't answer it.
    block.Release();
    auto popup = co_await CreatePopupAsync<IPopupStaminaLack>();
    if (!popup || !co_await popup->ShowAsync(stamina, App::MainMenu->GetHeaderUserModel())) co_return;
    block = InputBlockController::BlockWithUsing();
  }
  // It covers the screen, which is needed again when the battle can't begin.
  ScopedSubscription uncover = Subscription::FromAction([animation] {
    // Runs on each way out of the coroutine, also after an error; by then the animation may be
    // gone with its scene.
    if (animation) animation->Host().SetActive(false);
  });
  auto ends = animation->OnEvent().Filter([](const std::string& event) { return event == "EndFrame"; });
  animation->Host().SetActive(true);
  SoundManager::Instance().PlaySe("SE_UI_Battle_Start");
  co_await ends.Next();
  for (auto& presenter : passedOver) SceneManager::RemoveStackToScene(presenter);
  // The start can show messages of its own, so input is free again before it.
  block.Release();
  co_await BattleStartUseCase::BattleStartAsync(E_Scene::ScGloomriftMain, world->World,
                                                NextRun::TypeOf(*world), stamina, isPractice);
}

}  // namespace Korvane
