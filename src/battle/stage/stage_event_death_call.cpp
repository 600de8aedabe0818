/*
 * Runs the offer of one relic paired with one penalty, from building it to showing the icon of an
 * accepted one. ExecuteAsync gets an Offer from MakeOffer, which picks it locally in offline mode
 * and otherwise reads it from the skill board, then shows the popup and waits for the answer.
 * Answer 1 goes to Accept, which reports the choice before it changes the heroes; other answers
 * report the board without a skill and publish OnEventReject. An offer that lacks its relic or
 * penalty ends quietly, with neither event published.
 */
#include "battle/stage/stage_event_death_call.h"

#include "battle/driver/run_calls.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/player_manager.h"
#include "battle/popups/relic_popups.h"
#include "battle/room/battle_manager.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/stage_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"
#include "data/packets/battle_packets.h"
#include "master/config_masters.h"
#include "master/run_masters.h"
#include "ui/kit/parts.h"

namespace Korvane {

StageEventDeathCall::StageEventDeathCall(Row<DeathCallMaster> master, int seed) : _seed(seed) {
  if (master)
    _data.emplace(std::move(master), seed);
  else
    LogError("DeathCallMaster not found");
}

// Takes the first board and its first known skill. The penalty group and the script come from the
// board's own EventId, not from the row given to the constructor; only the seed is shared.
StageEventDeathCall::Offer StageEventDeathCall::ReadBoard() const {
  auto boards = BattleManager::Instance()->GetSkillBoards(BattleSkillGetCauseType::DeathCall);
  if (boards.empty()) {
    LogError("StageEventDeathCall : SkillBoard is null");
    return {};
  }
  auto& board = boards[0];
  auto skills = OfferOf(board);
  auto master = DeathCallMaster::Get(board.EventId);
  if (skills.empty() || !master) return {};
  return {.Skill = skills[0],
          .Penalty = DataStagePenaltyGroup(master->PenaltyId, _seed).Pick(),
          .Script = GetScriptMaster(master->EventScriptGroupKey),
          .BoardKey = board.UniqueKey};
}

StageEventDeathCall::Offer StageEventDeathCall::MakeOffer() {
  auto battle = BattleManager::Instance();
  if (!battle->IsOfflineMode()) return ReadBoard();
  auto& master = *_data->Master;
  auto condition = SelectSkillConditionMaster::Get(master.SkillGroupID);
  auto& players = *battle->PlayerManager;
  auto skills = _data->Pick(HeroSkillManager::MergeSkills(players.SelectSkills()), players.WeaponTypes(),
                            condition ? condition->Count : 0);
  // BoardKey stays 0 for an offer made here, since no board stands behind it.
  if (skills.empty()) return {};
  return {.Skill = skills[0],
          .Penalty = _data->PenaltyGroup.Pick(),
          .Script = GetScriptMaster(master.EventScriptGroupKey)};
}

Task<> StageEventDeathCall::ExecuteAsync(glm::vec3 position) {
  // MakeOffer reads _data without a check in offline mode, so an event whose row was not found has
  // to stop here.
  if (!_data || position != glm::vec3(0)) co_return;
  auto battle = BattleManager::Instance();
  auto offer = MakeOffer();
  if (!offer.Skill || !offer.Penalty) co_return;
  auto popup = co_await CreatePopupAsync<IPopupRelicDeathCall>();
  auto removal = popup_opening::RemoveAtEnd(dynamic_cast<PopupBase*>(popup.Get()));
  int rooms = GlobalConfigMaster::GetInt("DeathCallPenaltyRoomCount", 0);
  co_await popup->InitializeAsync(
      offer.Script, offer.Skill,
      Localize::Get(offer.Penalty->Master->DescKey, {rooms, offer.Penalty->ToldStrength()}));
  int answer = co_await popup->ShowAsync(offer.Script);
  if (!RunCalls::IsFoughtIn(battle)) co_return;  // who leaves the run closes it, too
  if (answer == 1) {
    co_await Accept(offer);
  } else {
    // A refusal is sent as well: the board's key with no skill and no penalty.
    co_await RunCalls::PickRelicsAsync({.BoardKey = offer.BoardKey});
    OnEventReject.Publish();
  }
}

Task<> StageEventDeathCall::Accept(Offer offer) {
  SoundExtension::Play(E_Se::Event_Deathcall_On);
  auto& penalty = *offer.Penalty;
  // The room count is set before the raw data is taken for the request and before the penalty is
  // applied.
  penalty.SetReleaseRoomCount(GlobalConfigMaster::GetInt("DeathCallPenaltyRoomCount", 0),
                              E_StageEventType::DeathCall);
  auto points = co_await RunCalls::PickRelicsAsync({.BoardKey = offer.BoardKey,
                                                    .SkillIds = {offer.Skill->Master->id},
                                                    .Penalties = {penalty.GetRawData()}});
  auto battle = BattleManager::Instance();
  // Without points in the answer the old ones stay, but the relic and the penalty are still given.
  if (points) battle->SetPoint(*points);
  battle->PlayerManager->AddHeroSkill(offer.Skill, true);
  OnEventAccept.Publish();
  battle->Stage->PenaltyManager->Apply(offer.Penalty);
  co_await battle.Life().Delay(0.7);

  Ptr ui = battle->UI;
  co_await battle.Life().Wait(ui->GetSkillInfoView()->ShowAsync());
  // Not awaited, so the relic's display runs alongside the penalty message below.
  ui->GetSkillInfoView()->ShowAsync(offer.Skill).Forget();
  SoundExtension::Play(E_Se::Event_Deathcall_Message);
  co_await battle.Life().Wait(
      ui->Notification()->ShowAsync(penalty.Master->PenaltyMessageKey, penalty.RemainCountByRoomClear));
  Ui::Show(ui->DeathCallIcon());
}

}  // namespace Korvane
