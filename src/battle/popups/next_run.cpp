/*
 * Finds the world that follows a finished run and starts it, or starts a given world again.
 * GoOnAsync picks the next level or group, stores it through Remember and passes it to StartAsync,
 * which asks about practice, checks the ticket or stamina and then calls StartBattleAsync. When
 * the first clear of a group's last world leads on to another group, it announces that and goes to
 * EndBattleAsync instead. The lookups return an empty row where the table has nothing further.
 */
#include "battle/popups/next_run.h"

#include "battle/popups/popup_battle_result.h"
#include "battle/popups/room_popups.h"
#include "common/navigation/open_popup.h"
#include "common/presenter/scopes.h"
#include "core/main_menu/main_menu_manager.h"
#include "framework/presentation/scene/scene_manager.h"
#include "ui/kit/messages.h"
#include "ui/kit/prices.h"
#include "userdata/account/user_data_model.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

// A missing user or event counts as over, so no invasion starts without its event data.
bool IsInvasionOver() {
  auto user = GetHeaderUserModel();
  auto event = user ? user->GetEvent(EventType::EventBattleContents) : nullptr;
  return !event || event->HasEnded();
}

}  // namespace

WorldType NextRun::TypeOf(const WorldMaster& world) { return ParseEnum<WorldType>(world.WorldType); }

E_ItemType NextRun::TicketOf(const WorldMaster& world) {
  return TypeOf(world) == WorldType::Invasion ? E_ItemType::Invasion : E_ItemType::Elixir;
}

Row<WorldMaster> NextRun::NextLevel(const WorldMaster& world) {
  return WorldMaster::First<&WorldMaster::GroupId, &WorldMaster::Index, &WorldMaster::WorldType>(
      world.GroupId, world.Index + 1, world.WorldType);
}

Row<WorldMaster> NextRun::NextGroup(const WorldMaster& world) {
  auto opened =
      WorldMaster::First<&WorldMaster::OpenWorldId, &WorldMaster::WorldType>(world.World, world.WorldType);
  if (opened) return opened;
  // Without an opener, only a world that names none itself (OpenWorldId 0) will do: after group 3
  // that is index 1 of group 4 in the same mode.
  return WorldMaster::First<&WorldMaster::GroupId, &WorldMaster::Index, &WorldMaster::WorldType,
                            &WorldMaster::OpenWorldId>(world.GroupId + 1, 1, world.WorldType, 0);
}

void NextRun::Remember(const WorldMaster& next, const WorldMaster& current) {
  auto& choices = UserGameSaveData::Instance();
  switch (TypeOf(next)) {
    case WorldType::Gloomrift:
      choices.gloomriftSelectWorldId = next.World;
      choices.SetDifficulty(E_WorldType::Gloomrift, static_cast<E_WorldDifficulty>(next.Difficulty));
      break;
    case WorldType::Storehouse: {
      // The distance from Gold is the material; a group below Gold or beyond Weapon's number
      // stores nothing. For index 4 the open count becomes 4 and the stored choice 3.
      int material = next.GroupId - static_cast<int>(E_StorehouseType::Gold);
      if (material < 0 || material > static_cast<int>(MaterialType::Weapon)) break;
      choices.PrevMaterialsOpenCount = next.Index;
      choices.SetMaterialsData(static_cast<MaterialType>(material), next.Index - 1);
      break;
    }
    case WorldType::Zedizev:
      choices.SetAbadonsData(fmt::format("{}_OpenCount", next.GroupId), next.Index);
      choices.SetAbadonsData(fmt::format("{}_CurrentSelectLevel", current.GroupId), next.Index - 1);
      break;
    default:
      break;
  }
}

auto NextRun::OfferPracticeAsync(Row<WorldMaster> world) -> Task<Answer> {
  // Hard can be begun before Normal is done, so a later world that was cleared says nothing of this one.
  if (TypeOf(*world) != WorldType::Gloomrift || !UserWorldInfoUseCase().IsClear(world->World))
    co_return Answer::Run;
  co_return co_await OpenPopupAsync<PopupGloomriftRetry>(world);
}

Task<> NextRun::StartAsync(Row<WorldMaster> world, Ptr<PopupBattleResult> page, E_Scene returnScene) {
  auto answer = co_await OfferPracticeAsync(world);
  if (answer == Answer::No) co_return;
  bool isPractice = answer == Answer::Practice;
  bool isInvasion = TicketOf(*world) == E_ItemType::Invasion;
  if (isInvasion && IsInvasionOver()) co_return Ui::Toast("UI_EVENT_CLOSE_DESC");
  if (isInvasion && Ui::Held(E_ItemType::Invasion) < world->NeedTicketCount)
    co_return Ui::Toast("UI_NOT_ENTER_COUNT_TXT");
  // Without a main menu there is no stamina model, and the run starts with no stamina check, as do
  // practice and runs paid with another ticket.
  auto stamina = App::MainMenu ? App::MainMenu->GetHeaderRecoveryModel() : nullptr;
  if (isPractice || !stamina || TicketOf(*world) != E_ItemType::Elixir ||
      stamina->GetPointByTimeElapsed() >= world->NeedTicketCount)
    co_return co_await StartBattleAsync(returnScene, world->World, TypeOf(*world), stamina, isPractice);
  // The run doesn't start on this path even if the popup reports true; the page is just refreshed,
  // and the player has to ask again.
  if (co_await OpenPopupAsync<IPopupStaminaLack>(stamina, App::MainMenu->GetHeaderUserModel()))
    page->UpdateRestartInfo();
}

// The first clear of a floor's last world opens the floor above. After the last one of Normal comes Hard.
static Task<> AnnounceFloorAsync(Row<WorldMaster> cleared, Row<WorldMaster> first,
                                 Ptr<PopupBattleResult> page, E_Scene returnScene) {
  {
    // The braces end the hold on input once the message is done, before the battle is left.
    auto block = HoldInput();
    co_await App::Popup->ShowToastMessageAsync(first->Difficulty == cleared->Difficulty
                                                   ? "UI_ALRAM_OPEN_GLOOMRIFT_FLOOR"
                                                   : "UI_ALRAM_OPEN_GLOOMRIFT_HARD");
  }
  // Stored before the check below, so the choice is kept even if the page has gone meanwhile.
  NextRun::Remember(*first, *cleared);
  if (!page || SceneManager::IsLoading()) co_return;  // the player has been called away
  co_await EndBattleAsync(returnScene, 0);
}

Task<> NextRun::GoOnAsync(Ptr<PopupBattleResult> page, E_Scene returnScene) {
  auto current = page->World();
  auto level = NextLevel(*current);
  // Only Gloomrift goes on into another group; in other modes the last level leaves next empty and
  // the player gets the notice.
  auto next = level || TypeOf(*current) != WorldType::Gloomrift ? level : NextGroup(*current);
  if (!next || page->IsNextButtonDisabled())
    co_return App::Popup->ShowToastMessage("UI_NEXT_STAGE_BUTTON_ON_NOTICE");
  // No further level means that next came from NextGroup. If this wasn't the world's first clear,
  // the run goes straight on into next.
  if (!level && GameDataManager::Instance().FirstClearWorldId == current->World)
    co_return co_await AnnounceFloorAsync(current, next, page, returnScene);
  Remember(*next, *current);
  co_await StartAsync(next, page, returnScene);
}

}  // namespace Korvane
