/*
 * Offers boards of skills in popups and books what is picked. InitializeRelicShop settles the
 * number of offers, stops the controller and prepares the first popup; ShowRelicShop has to follow
 * it, since it plays the offers in turn and starts the controller again. Online the boards come
 * with the battle's data, offline the popup gets a null board. _popupRelicShop is null whenever no
 * offer is prepared or open, and the other methods go by that.
 */
#include "battle/stage/stage_initializer_relic.h"

#include "api/battle/battle_use_cases.h"
#include "battle/characters/go_character_hero.h"
#include "battle/driver/run_calls.h"
#include "battle/hud/battle_ui.h"
#include "battle/input/hero_controller.h"
#include "battle/party/player_manager.h"
#include "battle/popups/relic_popups.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/stage_manager.h"
#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"

namespace Korvane {

Shared<DataStageRoomRelic> StageInitializerRelic::Room() const {
  return std::dynamic_pointer_cast<DataStageRoomRelic>(_dataRoom);
}

Task<> StageInitializerRelic::PostProcessAsync() {
  if (!_dataRoom->IsOpened)
    co_await Tolerate(InitializeRelicShop(false, BattleSkillGetCauseType::EnterRelicRoom, 1), "relic room");
}

Task<> StageInitializerRelic::LastProcessAsync() {
  co_await BattleManager::Instance()->AwaitStandingHero();  // the door may have cost his last hit points
  co_await ShowRelicShop(false);
  if (IsLeft()) co_return;
  auto battle = BattleManager::Instance();
  if (battle->IsOfflineMode()) co_return;
  auto report = battle->GetReport();
  report.DamageCount = 0;  // what hurts a hero at the door is no hit of a fight
  co_await RunCalls::InsistAsync([report] { return Api::Battle::End::UseCase::ConnectAsync(report); });
}

Task<> StageInitializerRelic::InitializeRelicShop(bool isShowLoading, BattleSkillGetCauseType causeType,
                                                  int relicCount) {
  auto battle = BattleManager::Instance();
  _causeType = causeType;
  // Offline the larger number wins: 2 asked for and a RelicShopCount of 1 make 2. Online the
  // number asked for is ignored and there is one offer for each board.
  _relicCount = battle->IsOfflineMode() ? std::max(relicCount, battle->RelicShopCount())
                                        : static_cast<int>(battle->GetSkillBoards(causeType).size());
  if (Room()->SelectSkillCount() == 0) _relicCount = 0;
  if (_relicCount > 0) battle->Controller->Stop();
  // Complete before the popup is made, so a popup that fails to load can't keep the room from
  // completing.
  CompleteRoom();
  if (_relicCount > 0) co_await CreateRelicShop(isShowLoading, 0);
}

Task<> StageInitializerRelic::CreateRelicShop(bool isShowLoading, int index) {
  auto battle = BattleManager::Instance();
  IPopupRelicShop::Board board;
  if (!battle->IsOfflineMode()) {
    auto boards = battle->GetSkillBoards(_causeType);
    // Returns with no popup, and Offer then passes over this choice.
    if (index >= static_cast<int>(boards.size())) {
      LogError("Relic room skill board index out of range.");
      co_return;
    }
    board = std::make_shared<SelectSkillBoardPacket>(boards[static_cast<size_t>(index)]);
  }
  _popupRelicShop = co_await CreatePopupAsync<IPopupRelicShop>(isShowLoading, battle->UI->PopupRoot().Get());
  try {
    co_await _popupRelicShop->InitializeAsync(Room(), board);
  } catch (...) {
    // A half-made popup must not stay in the member, or Offer would show it. The exception goes on
    // to the caller's Tolerate.
    CloseRelicShop();
    throw;
  }
  _refresh.Dispose();
  _refresh = _popupRelicShop->OnRefresh().Subscribe([this](int boardKey) { Refresh(boardKey).Forget(); });
}

Task<> StageInitializerRelic::Refresh(int boardKey) {
  auto battle = BattleManager::Instance();
  IPopupRelicShop::Board board;
  if (battle->IsOfflineMode()) {
    --battle->RelicShopRefreshCount;
  } else {
    auto reply = co_await RunCalls::InsistAsync(
        [=] { return Api::Battle::RerollSkill::UseCase::ConnectAsync(boardKey); });
    if (!reply || IsLeft()) co_return;
    battle->RelicShopRefreshCount = reply->RemainCount;
    board = reply->SkillBoard;
    if (!board) {
      LogError("Api.Battle.RerollSkill response does not contain relic type skill board.");
      co_return;
    }
  }
  // The popup may have been closed while the reply was on its way.
  if (_popupRelicShop)
    co_await _popupRelicShop->RefreshRelicItems(Room(), battle->PlayerManager->SelectSkills(), board);
}

Task<> StageInitializerRelic::ShowRelicShop(bool isDeathCall) {
  if (GaveUp()) co_return;
  auto battle = BattleManager::Instance();
  if (_relicCount > 0) {
    for (int i = 0; i < _relicCount; ++i) {
      co_await Tolerate(Offer(i), "relic shop");
      if (IsLeft()) co_return;
    }
    if (!isDeathCall) battle->UI->GetSkillInfoView()->Show();
  }
  // Reached without any offer too, and after offers that failed, so the controller isn't left
  // stopped.
  battle->Controller->Start();
  battle->UI->SetGradeUpRelic(0);
  _refresh.Dispose();
}

Task<> StageInitializerRelic::Offer(int index) {
  auto closing = Finally([this] { CloseRelicShop(); });  // nobody is to be shut in by one that fails
  // The first offer normally finds the popup that InitializeRelicShop has made. Later ones, or a
  // first one that failed there, are made here.
  if (!_popupRelicShop) co_await CreateRelicShop(true, index);
  if (_popupRelicShop) co_await Choose();
}

void StageInitializerRelic::CloseRelicShop() {
  // The member is emptied first, so a second call finds nothing. Offer relies on this, as it also
  // closes after a choice that has already cleared the member.
  auto* popup = dynamic_cast<PopupBase*>(std::exchange(_popupRelicShop, nullptr).Get());
  if (popup && App::Popup) App::Popup->RemovePopup(*popup);
}

Task<> StageInitializerRelic::Choose() {
  auto battle = BattleManager::Instance();
  // The player may have paused, or be reading a notice, which an offer that waits for its cards would shut off.
  if (Time::Scale() <= 0) {
    co_await battle->Life().Until([] { return Time::Scale() > 0; });
    if (IsLeft()) co_return;
    battle->Controller->Stop();  // the end of a pause has started it
  }
  auto answer = co_await _popupRelicShop->ShowAsync();
  _popupRelicShop = nullptr;
  if (IsLeft()) co_return;
  SoundExtension::Play(E_Se::Get_Relic);
  co_await Take(std::move(answer.Items), answer.BoardKey);
}

Task<> StageInitializerRelic::Take(std::vector<DataRelicShopItem> items, int boardKey) {
  std::vector<int> ids;
  for (auto& item : items) ids.push_back(item.HeroSkill->Master->id);
  // The pick is reported before anything is booked here.
  auto points = co_await RunCalls::PickRelicsAsync({.BoardKey = boardKey, .SkillIds = ids});
  auto battle = BattleManager::Instance();
  for (auto& item : items) {
    battle->IncreaseRelicBuyCount();
    battle->DecrementPoint(item.Point);
    battle->PlayerManager->AddHeroSkill(item.HeroSkill, true);
    battle->UI->GetSkillInfoView()->Add(item.HeroSkill);
  }
  // A total from the reply replaces the one worked out by the deductions above; without one, those
  // deductions stand.
  if (points) battle->SetPoint(*points);
}

}  // namespace Korvane
