/*
 * Deals relic cards, lets the player select some and returns them with the key of their board.
 * InitializeAsync draws the offer and binds the controls; ShowAsync reveals the cards and waits
 * for _completionSource, which obtaining, buying and refusing set. The ids on offer and the
 * refresh count live in BattleManager, so the same offer comes back until those ids are cleared.
 * For other relics the popup only publishes a request; its subscriber has to answer with
 * RefreshRelicItems.
 */
#include "battle/popups/popup_relic_shop.h"

#include "battle/driver/scene_param.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/start_banners.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/views/relic_offer.h"
#include "common/presenter/scopes.h"
#include "common/presenter/taps.h"
#include "common/sound/sound_extension.h"
#include "core/app.h"
#include "data/run/data_world.h"
#include "engine/core/delay_while_alive.h"
#include "engine/core/random.h"
#include "framework/presentation/input/input_block_controller.h"
#include "ui/kit/messages.h"
#include "ui/kit/parts.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupRelicShop);

// ── The offer ──

Relics PopupRelicShop::Pick(DataStageRoomRelic& dataStage, const Relics& owned, const Board& board,
                            bool isRefresh) {
  // A board brings its own ids and leaves BattleManager's list alone, even on a refresh. Without a
  // board, an empty list means a new draw, whose ids are stored, and a filled one rebuilds the
  // offer drawn before.
  Relics relics;
  if (board) {
    // An id without a master row is left out, so the offer can be shorter than the board's list.
    for (int id : board->SelectableSkillIds)
      if (auto row = HeroSkillMaster::First<&HeroSkillMaster::id>(id))
        relics.push_back(std::make_shared<DataHeroSkill>(row));
    return relics;
  }
  auto battle = BattleManager::Instance();
  if (isRefresh) dataStage.RefreshRelicTable();
  if (battle->RelicShopSkillIds.empty()) {
    relics = dataStage.Pick(HeroSkillManager::MergeSkills(owned), battle->PlayerManager->WeaponTypes(),
                            dataStage.SelectSkillCount());
    for (auto& relic : relics) battle->RelicShopSkillIds.push_back(relic->Master->HeroSkillId);
  } else {
    for (auto& id : battle->RelicShopSkillIds) relics.push_back(std::make_shared<DataHeroSkill>(id));
  }
  if (isRefresh) battle->SaveRelicShopData();
  return relics;
}

void PopupRelicShop::Offer(DataStageRoomRelic& dataStage, const Relics& owned, const Board& board,
                           bool isRefresh) {
  auto battle = BattleManager::Instance();
  auto& map = *battle->DataWorld->CurrentMap;
  // The price goes by the map's current room, isForPoints by the room passed in, so the two
  // needn't agree.
  bool hasPrice = battle->DataMap->CurrentRoom->IsBattleRoom();
  bool isForPoints = IsTower() && dataStage.IsBattleRoom();
  _relics.clear();
  for (auto& relic : Pick(dataStage, owned, board, isRefresh))
    _relics.push_back({.HeroSkill = relic,
                       .Point = hasPrice ? map.RelicPriceTable.GetPrice(relic->Master->Grade, 1).Point : 0,
                       .IsDurirude = isForPoints,
                       .RangeType = RangeTypeOf(*relic),
                       .TotalPoint = _buyTotalPoint});
  _currentSkillBoardKey = board ? board->UniqueKey : 0;
  // Has to follow the filling of _relics, because CardCount reads it.
  _selection.SetLimit(board ? board->PickCount : dataStage.SelectSkillLimit(), CardCount());
}

bool PopupRelicShop::IsTower() {
  return BattleManager::Instance()->DataWorld->WorldType == E_WorldType::Durirude;
}

// ── Setting up ──

Task<> PopupRelicShop::InitializeAsync(Shared<DataStageRoomRelic> dataStage, Board boardPacket) {
  // The order matters: Offer fills _relics, which the looks, the cards and the range switch read,
  // and the cards also need _readers.
  auto battle = BattleManager::Instance();
  SetDisableBackKey(true);
  Ui::Text(_soulLevel, battle->GetCurrentLevel());
  Offer(*dataStage, battle->PlayerManager->SelectSkills(), boardPacket, false);
  if (boardPacket) _gradeUp = boardPacket->GradeUp;
  _battleWorldClearMissionView->Initialize(*battle->DataWorld->Master,
                                           battle->SceneParam()->DataWorldClearMission.get(),
                                           battle->IsWorldClearMissionAvailable());
  _readers = RelicReaders::OfParty();
  ShowLooks(dataStage->IsBattleRoom());
  co_await FillCardsAsync();
  for (size_t i = 0; i < _relicItems.size(); ++i)  // a later offer may have more
    _relicItems[i]
        ->OnClick()
        .Subscribe([this, i] { SelectShopViewItemAtIndex(static_cast<int>(i)); })
        .AddTo(*this);
  AddCloseTask(_completionSource.GetTask(), 0);
  BindControls();
  _readers.ShowSwitch(_rangeSwitchRoot, *_rangeSwitch, IsAnyForAll());
}

void PopupRelicShop::ShowLooks(bool isInBattleRoom) {
  auto battle = BattleManager::Instance();
  auto& room = *battle->DataMap->CurrentRoom;
  bool isQuietRoom = !room.IsBattleRoom() && (room.IsStartRoom || room.IsSpecialRoom());
  // The bool serves as the index: 0 only in the tower outside a quiet room. In the line below,
  // three relics give 1 and four give 0.
  Ui::Look(_battleType, !IsTower() || isQuietRoom);
  Ui::Look(_contentsType, _relics.size() < 4);
  _bubble.Hide(_typewriteText);
  _oversoul->SetEtc(UserSeasonPassUseCase().GetInfo()->IsOpenPaidPass);
  Ui::Show(_totalPoint, IsTower());
  Ui::Text(_totalPoint, battle->Point());
  // In the tower the level is hidden only in a quiet room when the offer isn't from a battle room;
  // in other worlds it isn't touched.
  if (IsTower()) Ui::ShowBlockOf(_soulLevel, !isQuietRoom || isInBattleRoom);
  ShowSelection();
  ShowRefreshCount();
}

Task<> PopupRelicShop::FillCardsAsync() {
  // With three relics for five cards, the last two are hidden. Alive is asked before each card
  // because the popup can go while one loads.
  for (size_t i = 0; i < _relicItems.size(); ++i) Ui::Show(_relicItems[i], i < CardCount());
  for (size_t i = 0; i < CardCount() && Alive(); ++i)
    co_await _relicItems[i]->InitializeAsync(_relics[i], _readers.IsLongRangeMain);
}

void PopupRelicShop::BindControls() {
  _obtainButton->OnClickEvent()
      .Subscribe([this] {
        if (_selection.Confirm()) _completionSource.Set();
      })
      .AddTo(*this);
  OnTap(_buyPointButton, this, &PopupRelicShop::BuyAsync);
  OnTap(_oversoul, this, &PopupRelicShop::AskRefreshAsync);
  OnTap(_dontBuyButton, this, &PopupRelicShop::RefuseAsync);
  _rangeSwitch->Changes()
      .Subscribe([this] { FlipCardsAsync({_relicItems.begin(), _relicItems.end()}).Forget(); })
      .AddTo(*this);
}

bool PopupRelicShop::IsAnyForAll() const {
  return std::ranges::any_of(_relics, [](auto& item) { return item.RangeType == E_RelicRangeType::Common; });
}

void PopupRelicShop::ShowRefreshCount() {
  int count = BattleManager::Instance()->RelicShopRefreshCount;
  Ui::Text(_refreshCountText, count);
  _oversoul->SetButtonType(count > 0 ? E_ButtonType::Enable : E_ButtonType::Disable);
}

// ── Showing ──

auto PopupRelicShop::ShowAsync() -> Task<Answer> {
  auto battle = BattleManager::Instance();
  SoundExtension::Play(E_Se::Relic_Shuffle);
  Show(true);
  battle->SaveRelicShopData();
  _battleWorldClearMissionView->Host().SetActive(true);
  auto block = HoldInput();  // what is taken now would be dropped by a later tap
  co_await DelayWhileAlive(1);
  // Grade 3 goes through both steps, so 1 + 2 + 1.5 + 0.25 = 4.75 seconds pass before the first
  // card. Grade 2 takes 3.25 and a lower one 1.25.
  if (_gradeUp >= 2) co_await ShowGradeUpAsync(2, 2);
  if (_gradeUp >= 3) co_await ShowGradeUpAsync(_gradeUp, 1.5);
  co_await DelayWhileAlive(0.25);
  co_await PlayCardsAsync("Select");
  // block is still in scope, so the input has to be freed here or the player couldn't answer.
  InputBlockController::ForceRelease();
  if (battle->IsTutorial()) battle->ForceRemoveTutorialComponents();
  co_await WaitInputAsync();
  // After a refusal the selection is empty, and so is the answer.
  Answer answer{_selection.Items<RelicShopViewItem>(), _currentSkillBoardKey};
  co_await HideAsync();
  battle->ResetRelicShopData();
  battle->SaveRelicShopData();
  co_return answer;
}

Task<> PopupRelicShop::ShowGradeUpAsync(int grade, double seconds) {
  if (auto& ui = BattleManager::Instance()->UI) ui->SetGradeUpRelic(grade);
  for (size_t i = 0; i < CardCount(); ++i) _relicItems[i]->SetMotionImage(grade);
  co_await DelayWhileAlive(seconds);
}

// The trigger is taken by value, as the coroutine needs it across the waits. The last card is
// waited for as well, so three cards take 0.75 seconds.
Task<> PopupRelicShop::PlayCardsAsync(std::string trigger) {
  for (size_t i = 0; i < std::min(_cardAnimators.size(), _relics.size()); ++i) {
    _cardAnimators[i]->SetTrigger(trigger);
    co_await DelayWhileAlive(0.25);
  }
}

// ── Choosing ──

void PopupRelicShop::SelectShopViewItemAtIndex(int index) {
  if (_isRefreshAnimationPlaying) return;
  // The range is tested first because GetRelicShopViewItem uses at(), which throws outside it.
  auto* card =
      index >= 0 && index < static_cast<int>(_relicItems.size()) ? GetRelicShopViewItem(index) : nullptr;
  if (!card) {
    LogError("RelicShopViewItem not available");
    return;
  }
  if (card->IsDisable()) {
    App::Popup->ShowToastMessage("TOASTMSG_NOT_ENOUGH_POINT");
    return;
  }
  _selection.Toggle(*card);
  _bubble.Hide(_typewriteText);
  Speak(*card->Data.HeroSkill);
  ShowSelection();
}

int PopupRelicShop::Price() const {
  int total = 0;
  for (auto& item : _selection.Items<RelicShopViewItem>()) total += item.Point;
  return total;
}

void PopupRelicShop::ShowSelection() {
  _selection.Show(_obtainLimitCount, *_obtainButton);
  int total = Price();
  _buyPointButton->SetNeed(total, "");
  if (_selection.IsEmpty()) _buyPointButton->SetNeedText(0, "0");  // none isn't free
  _buyPointButton->SetButtonType(_selection.IsEmpty() ? E_ButtonType::Disable : E_ButtonType::Enable);
  // What stays beside a card that is chosen next.
  int replaced = _selection.IsComplete() ? _selection.Items<RelicShopViewItem>().front().Point : 0;
  // With 30 and 20 chosen and the selection complete, the first card is the one to give way, so 50
  // - 30 = 20 is set. With only 30 chosen and room left, it stays 30.
  _buyTotalPoint->Set(total - replaced);
}

void PopupRelicShop::Speak(const DataHeroSkill& relic) {
  auto lines = InterfaceDialogueMaster::Where<&InterfaceDialogueMaster::GroupKey>(
      relic.Master->InterfaceDialogueGroupKey);
  // The random index is drawn only if there are lines; otherwise Say gets null.
  bool speaks = !relic.Master->InterfaceDialogueGroupKey.empty() && !lines.empty();
  _bubble.Say(
      _typewriteText,
      speaks ? lines[static_cast<size_t>(Random::Range(0, static_cast<int>(lines.size())))] : nullptr);
}

// The points are compared before the question, and an exact match is enough: 50 points will do for
// a price of 50. Nothing is deducted here.
Task<> PopupRelicShop::BuyAsync() {
  if (_selection.IsEmpty()) {
    App::Popup->ShowToastMessage("TOASTMSG_SELECT_RELIC");
  } else if (BattleManager::Instance()->Point() < Price()) {
    App::Popup->ShowToastMessage("TOASTMSG_NOT_ENOUGH_POINT");
  } else if (co_await Ui::AskAsync("UI_BATTLE_TXT_RELIC_BUY_NOTICE", {Price()})) {
    _completionSource.Set();
  }
}

Task<> PopupRelicShop::RefuseAsync() {
  if (!co_await Ui::AskAsync("UI_BATTLE_TXT_RELIC_NOT_BUY_NOTICE")) co_return;
  if (!Alive()) co_return;  // a relic was taken while the question came up
  // Emptied before completing, because ShowAsync reads the selection after the wait.
  _selection.Clear();
  _completionSource.Set();
}

// ── Other relics ──

Task<> PopupRelicShop::AskRefreshAsync() {
  // No relics are drawn here: the published key, 0 without a board, tells the subscriber which
  // board the request is for.
  if (_isRefreshAnimationPlaying) co_return;
  if (BattleManager::Instance()->RelicShopRefreshCount < 1)
    App::Popup->ShowToastMessage("TOASTMSG_CANNOT_REFRESH_RELIC");
  else if (co_await Ui::AskAsync("UI_BATTLE_TXT_RELIC_REFRESH_NOTICE") && Alive())
    _subjectRefresh.Publish(_currentSkillBoardKey);
}

Task<> PopupRelicShop::RefreshRelicItems(Shared<DataStageRoomRelic> dataStage, Relics selectSkills,
                                         Board boardPacket) {
  // The old cards leave the selection before they get new relics.
  _selection.Clear();
  // Pick would otherwise find the old ids and rebuild the same offer.
  BattleManager::Instance()->ResetRelicShopSkillIds();
  Offer(*dataStage, selectSkills, boardPacket, true);
  ShowSelection();

  // Held to the end of the coroutine; until then taps on cards and further refresh requests are
  // ignored.
  auto refreshing = HoldFlag(_isRefreshAnimationPlaying);
  _rangeSwitch->interactable = false;  // the new cards come with the text for the main hero
  SoundExtension::Play(E_Se::Relic_Shuffle);
  ShowRefreshCount();
  // The cards hide first, are filled unseen and then reveal the new relics.
  co_await PlayCardsAsync("Reset");
  co_await FillCardsAsync();
  co_await PlayCardsAsync("Select");
  _readers.ShowSwitch(_rangeSwitchRoot, *_rangeSwitch, IsAnyForAll());
  Ui::Show(_rangeSwitchRoot, IsAnyForAll());  // from now on both texts can be read, whoever fights
  _rangeSwitch->interactable = true;
}

}  // namespace Korvane
