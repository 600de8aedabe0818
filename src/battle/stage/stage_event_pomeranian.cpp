/*
 * Lets the player choose a relic after touching a dog in the room. ExecuteAsync builds the offer,
 * prepares the popup while the heroes are still coming, places the dog and waits for the touch.
 * Interact then takes over camera and controls, shows the popup and hands both back, and Take
 * reports the choice before it gives the relic. Without an offer or the dog's template the event
 * ends early and publishes nothing.
 */
#include "battle/stage/stage_event_pomeranian.h"

#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/run_calls.h"
#include "battle/gimmicks/go_pomeranian.h"
#include "battle/hud/battle_ui.h"
#include "battle/input/hero_controller.h"
#include "battle/party/player_manager.h"
#include "battle/popups/relic_popups.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "master/run_masters.h"

namespace Korvane {

StageEventPomeranian::StageEventPomeranian(int eventId, int seed) {
  if (auto master = PomeranianMaster::Get(eventId))
    _data.emplace(std::move(master), seed);
  else
    LogError("Master not found : {}", eventId);
}

// Online the relics come from the first board and boardKey is set to its key; in offline mode they
// are picked from the run's data and boardKey keeps the caller's value, 0.
Relics StageEventPomeranian::MakeOffer(int& boardKey) const {
  auto battle = BattleManager::Instance();
  if (battle->IsOfflineMode()) {
    auto& players = *battle->PlayerManager;
    auto condition = SelectSkillConditionMaster::Get(_data->Master->SkillGroupID);
    return _data->Pick(HeroSkillManager::MergeSkills(players.SelectSkills()), players.WeaponTypes(),
                       condition ? condition->Count : 0);
  }
  auto boards = battle->GetSkillBoards(BattleSkillGetCauseType::EnterSpecialRoom);
  if (boards.empty()) {
    LogError("StageEventPomeranian : SkillBoard is null");
    return {};
  }
  boardKey = boards[0].UniqueKey;
  return OfferOf(boards[0]);
}

Task<> StageEventPomeranian::ExecuteAsync(glm::vec3 position) {
  if (!_data) co_return;
  auto script = GetScriptMaster(_data->Master->EventScriptGroupKey);
  int boardKey = 0;
  auto offer = MakeOffer(boardKey);
  if (offer.empty()) co_return;
  auto battle = BattleManager::Instance();
  // The heroes come later than the room, but perhaps before the popup.
  Ptr<IPopupRelicSelect> popup;
  Task<> filled;
  bool haveCome = false;
  // Called from both sides, by the heroes' arrival and after the popup's creation. Whichever comes
  // last finds both conditions met and starts the filling; the earlier call does nothing.
  auto fill = [&] {
    if (haveCome && popup) filled = popup->InitializeAsync(script, offer);
  };
  // The handler refers to locals of this coroutine, so the subscription must end with it.
  ScopedSubscription coming(battle->OnCreateHeros.Subscribe([&] {
    haveCome = true;
    fill();
  }));
  popup = co_await CreatePopupAsync<IPopupRelicSelect>(false);
  // Stands before the dog is loaded, so the popup is removed also when that fails.
  auto removal = popup_opening::RemoveAtEnd(dynamic_cast<PopupBase*>(popup.Get()));
  fill();

  auto original = co_await battle.Life().Wait(
      AssetServices::Loader->LoadAsync<Template>("NPC/Pomeranian/NPC_Pomeranian"));
  if (!original) co_return;
  Ptr dog(InstantiateAt(*original, position).Get<GoPomeranian>());
  dog->Initialize();
  BattleManager::Instance()
      ->Stage->OnEnterExit.Subscribe([] { SoundExtension::Stop(E_Se::Event_Trial_Bark_1); })
      .AddTo(*dog);
  {
    // A pause has silenced it.
    ScopedSubscription barksOn(
        battle->OnResume.Subscribe([] { SoundExtension::Play(E_Se::Event_Trial_Bark_1); }));
    // The scope around this wait ends the resume handler at the touch; otherwise a later pause
    // would start the first bark again after Interact has stopped it.
    co_await dog->OnEnter.Next();
  }
  co_await Interact(dog, popup, filled, script, boardKey);
}

Task<> StageEventPomeranian::Interact(Ptr<GoPomeranian> dog, Ptr<IPopupRelicSelect> popup, Task<> filled,
                                      Row<StageEventScriptMaster> script, int boardKey) {
  auto battle = BattleManager::Instance();
  SoundExtension::Stop(E_Se::Event_Trial_Bark_1);
  SoundExtension::Play(E_Se::Event_Trial_Bark_2);
  dog->PlayIdle();
  // The hero is waited for before the controls stop.
  co_await battle->AwaitStandingHero();
  battle->Camera->EventCameraOn(*dog->GetCameraTargetTransform());
  battle->Controller->Stop();
  auto handBack = Finally([=] {  // also where the relic can't be taken
    // The run may have ended while the popup was open. Camera and controls are then left alone.
    if (!RunCalls::IsFoughtIn(battle)) return;
    battle->Camera->EventCameraOff();
    battle->Controller->Start();
    if (dog) dog->Hide();
  });
  if (filled) co_await filled;  // one that lacks a part must not be shown, or nobody could close it
  auto skill = (co_await popup->ShowAsync(script)).HeroSkill;
  // Without a choice nothing is taken or reported, yet the event still ends as accepted below.
  if (skill && BattleManager::IsExist()) co_await Take(skill, boardKey);
  if (!BattleManager::IsExist()) co_return;
  battle->UI->GetSkillInfoView()->Show();
  // Done now and not at the end of the scope, so that listeners of OnEventAccept find camera and
  // controls handed back.
  handBack.Dispose();
  OnEventAccept.Publish();
}

Task<> StageEventPomeranian::Take(Shared<DataHeroSkill> skill, int boardKey) {
  SoundExtension::Play(E_Se::Get_Relic);
  auto points = co_await RunCalls::PickRelicsAsync({.BoardKey = boardKey, .SkillIds = {skill->Master->id}});
  auto battle = BattleManager::Instance();
  // What heals at once isn't kept.
  battle->PlayerManager->AddHeroSkill(skill, skill->SkillType != E_HeroSkillType::InstantHeal);
  battle->UI->GetSkillInfoView()->Add(skill);
  // The relic has been given by now; only the points and the battle report depend on the answer.
  if (!points) co_return;
  battle->SetPoint(*points);
  // A copy: clearing the hits below changes what is sent, not the battle's own count.
  auto report = battle->GetReport();
  report.DamageCount = 0;  // the room's fight has reported its hits
  co_await RunCalls::InsistAsync([report] { return Api::Battle::End::UseCase::ConnectAsync(report); });
}

}  // namespace Korvane
