/*
 * Takes the player from a ready screen into battle. DepartAsync goes through the checks and
 * questions in order, and the first refusal ends it with the player still on the screen.
 * LeaveForBattleAsync then plays the animation, takes the passed scenes off the way back and
 * begins the battle. If the screen is still current afterwards, the way back is restored.
 */
#include "scenes/ready/battle_departure.h"

#include "api/upward.h"
#include "battle/popups/next_run.h"
#include "battle/popups/room_popups.h"
#include "core/sound/sound_manager.h"
#include "data/config/global_config.h"
#include "scenes/battle/battle_start_use_case.h"
#include "scenes/battle/broken_run.h"
#include "scenes/events/event_terms.h"
#include "scenes/ready/daily_entries.h"

namespace Korvane {
namespace {

struct ModeScenes {
  E_Scene Ready;   // the way back from the battle passes over it
  E_Scene Return;  // where the battle leads
};

ModeScenes ScenesOf(WorldType mode) {
  switch (mode) {
    case WorldType::Durirude:
      return {E_Scene::ScTowerSelect, E_Scene::ScTowerSelect};
    case WorldType::Storehouse:
      return {E_Scene::ScMaterialReady, E_Scene::ScMaterialReady};
    case WorldType::Zedizev:
      return {E_Scene::ScAbadonReady, E_Scene::ScAbadonReady};
    case WorldType::Invasion:
      return {E_Scene::ScEventInvasionReady, E_Scene::ScEventInvasionMain};
    // Other modes go by the Gloomrift scenes. There, as in Invasion, the ready screen and the
    // place of return differ.
    default:
      return {E_Scene::ScGloomriftReady, E_Scene::ScGloomriftMain};
  }
}

// Invasion counts tickets held and Zedizev the day's entries. Other modes pass here, and stamina
// is looked at later in DepartAsync.
bool HasEntry(const WorldMaster& world) {
  auto mode = NextRun::TypeOf(world);
  if (mode == WorldType::Invasion) return Ui::Held(E_ItemType::Invasion) >= world.NeedTicketCount;
  return mode != WorldType::Zedizev || DailyEntries(world.GroupId).Left() > 0;
}

bool HasRoomInBag() {
  auto user = GetHeaderUserModel();
  auto bags = GlobalConfigMaster::GetDataAtJson<std::vector<InventoryConfig>>();
  // Without a user or bag settings there is nothing to compare, so the player isn't asked.
  if (!user || !bags) return true;
  auto bag = std::ranges::find(*bags, EnumName(InventoryType::Equipment), &InventoryConfig::InventoryType);
  auto held = static_cast<int>(RepositoryMain::Instance().Equip.GetAll().size());
  // ExpandNotice is the room that should stay free. With 100 slots and a notice of 10, 90 held
  // items pass and 91 bring up the question.
  return bag == bags->end() || user->EquipInventorySlotCount >= held + bag->ExpandNotice;
}

Task<bool> ConfirmTeamAsync(UserTeamModel team) {
  if (!team.Main() || !team.Sub()) {
    co_await Ui::TellAsync("SYSTEM_NOT_TEAM_READY");
    co_return false;
  }
  bool isArmed =
      team.Main()->IsSlotEquiped(E_EquipSlot::Weapon) && team.Sub()->IsSlotEquiped(E_EquipSlot::Weapon);
  // The question is put only when a weapon is lacking. Yes leads on to the bag, no ends the
  // departure.
  if (!isArmed && !co_await Ui::AskAsync("SYSTEM_POPUP_WEAPON_NOT_EQUIPPED")) co_return false;
  co_return HasRoomInBag() || co_await Ui::AskAsync("SYSTEM_POPUP_EQUIPMENT_DROP_NOTICE");
}

Task<> PlayStartAsync(Ptr<UIAnimationEventBridge> animation) {
  if (!animation) co_return;
  // Held until this coroutine ends, so no tap gets through while the animation plays.
  auto block = HoldInput();
  auto ends = animation->OnEvent().Filter([](const std::string& event) { return event == "EndFrame"; });
  Ui::Show(animation);
  SoundManager::Instance().PlaySe("SE_UI_Battle_Start");
  co_await ends.Next();
}

// The plan is taken by value because the coroutine outlives the call: StartAsync may be called on
// a temporary.
Task<> DepartAsync(BattleDeparture plan) {
  // A run that was broken off would be lost by a new one.
  if (co_await BrokenRun::OfferAsync()) co_return;
  bool isInvasion = NextRun::TypeOf(*plan.World) == WorldType::Invasion;
  if (isInvasion && EventTerms::OfRunning(EventType::EventBattleContents).RefuseAfterEnd()) co_return;
  if (!HasEntry(*plan.World)) co_return Ui::ToastUsedUp("UI_NOT_ENTER_COUNT_TXT");
  auto answer = co_await NextRun::OfferPracticeAsync(plan.World);
  if (answer == NextRun::Answer::No) co_return;
  // No team counts as an empty one and is turned away with the same message.
  if (!co_await ConfirmTeamAsync(plan.Team ? *plan.Team : UserTeamModel())) co_return;
  // Runs before stamina is checked, so a team saved here stays saved even if the player then lacks
  // stamina.
  if (plan.BeforeLeaving) co_await plan.BeforeLeaving();
  bool isPractice = answer == NextRun::Answer::Practice;
  // Practice is free, and worlds with another ticket than Elixir skip this check.
  bool costsStamina = !isPractice && NextRun::TicketOf(*plan.World) == E_ItemType::Elixir;
  if (costsStamina && !co_await Ui::EnsureStaminaAsync(plan.World->NeedTicketCount)) co_return;

  auto mode = NextRun::TypeOf(*plan.World);
  auto scenes = ScenesOf(mode);
  co_await LeaveForBattleAsync(plan.Animation, {E_Scene::ScBattleReady, scenes.Ready}, [&] {
    return BattleStartUseCase::BattleStartAsync(scenes.Return, plan.World->World, mode,
                                                Api::GetHeaderRecoveryModel(), isPractice);
  });
}

}  // namespace

Task<> LeaveForBattleAsync(Ptr<UIAnimationEventBridge> animation, std::vector<E_Scene> passedOver,
                           std::function<Task<>()> begin) {
  // Runs on every way out, an exception included, so the animation can't stay over the screen.
  auto uncover = Finally([animation] { Ui::Hide(animation); });
  co_await PlayStartAsync(animation);
  // Has to be noted before the loop below removes scenes from it.
  auto wayBack = SceneManager::WayBack();
  Ptr<ISceneBase> screen = SceneManager::CurrentScene();
  auto restore = Finally([&] {
    // Once the battle scene has taken over, the screen is gone or no longer current, and the
    // shortened way back must stand.
    if (screen && screen == SceneManager::CurrentScene()) SceneManager::RestoreWayBack(wayBack);
  });
  for (auto scene : passedOver) SceneManager::RemoveStackToScene(PresenterOf(scene));
  co_await begin();
}

Task<> BattleDeparture::StartAsync() const { return DepartAsync(*this); }

}  // namespace Korvane
