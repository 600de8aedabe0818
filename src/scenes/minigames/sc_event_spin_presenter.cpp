/*
 * Runs a spin of reels whose outcome comes with the server's reply and is then acted out on the
 * screen. The presenter keeps the number of free spins and the time of the next one, asks for a
 * spin, stores what the reply brings and has the view stage it. The view turns the reply's symbol
 * numbers into pictures and names through SlotViewData::Of. Its buttons follow the figures that
 * UpdateView is given. UpdateView and the reels read the view's master row, so the view's
 * InitializeAsync has to come before them.
 */
#include "scenes/minigames/sc_event_spin_presenter.h"

#include "api/common/reply_steps.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "core/badges/game_red_dot_manager.h"
#include "core/session/session.h"
#include "engine/core/delay_while_alive.h"
#include "scenes/minigames/number_list.h"
#include "scenes/minigames/shown_reward.h"
#include "ui/animation/ui_animation_event_bridge.h"
#include "ui/menu/scene_header_view.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {
namespace {

Icon SpinSymbol(std::string sprite) { return {"Atlas_EventSpin", std::move(sprite)}; }

}  // namespace

REGISTER_COMPONENT(ScEventSpinViewSlotItem);
REGISTER_COMPONENT(ScEventSpinViewItem);
REGISTER_COMPONENT(ScEventSpinView);
REGISTER_SCENE(ScEventSpinPresenter);

std::vector<SlotViewData> SlotViewData::Of(const SpinMaster& master, const std::vector<std::string>& result,
                                           size_t reels) {
  // Two parallel lists: a symbol's number is its place in both.
  auto sprites = Split(master.SpinIcon, ';'), names = Split(master.IconNameKey, ';');
  if (result.size() < reels) LogError("The spin has a symbol for only {} reels", result.size());
  // The entries start out blank, so a reel without a result or with an unknown symbol needs no
  // further care.
  std::vector<SlotViewData> slots(reels);
  for (size_t reel = 0; reel < std::min(reels, result.size()); ++reel) {
    // An empty entry stands for symbol 0. The cast turns a negative number into a huge one, so the
    // single test below covers both ends of the range.
    auto symbol = static_cast<size_t>(result[reel].empty() ? 0 : ReadListNumber(result[reel]));
    // The shorter list sets the limit. For the result 2, 0, 2 the first and third reels find their
    // text twice and get the effect, while the middle one finds its own once and does not.
    if (symbol < std::min(sprites.size(), names.size()))
      slots[reel] = {sprites[symbol], names[symbol], std::ranges::count(result, result[reel]) > 1};
    else
      LogError("The spin has no symbol {}", result[reel]);
  }
  return slots;
}

void ScEventSpinViewSlotItem::SetSymbols(const std::vector<std::string>& sprites) {
  // Five pictures and three sprites give 0, 1, 2, 0, 1. The test for an empty list also keeps the
  // remainder from dividing by zero.
  for (size_t i = 0; i < _symbols.size() && !sprites.empty(); ++i)
    Ui::Picture(_symbols[i], SpinSymbol(sprites[i % sprites.size()]));
}

void ScEventSpinViewSlotItem::Initialize(const SlotViewData& data) {
  bool isBlank = data.ResultImage.empty();
  Ui::Show(_resultImage, !isBlank);
  Ui::Show(_resultName, !isBlank);
  // Set for a blank reel too, since the same reels are filled again for the next spin and would
  // otherwise keep an old effect.
  Ui::Show(_vfx, data.IsVfx);
  if (isBlank) return;
  Ui::Picture(_resultImage, SpinSymbol(data.ResultImage));
  Ui::Localized(_resultName, data.ResultName);
}

void ScEventSpinViewItem::Initialize(const SpinRewardMaster& row) {
  // The first reward of the group stands for the prize, in the line as well as in the detail that
  // a tap opens.
  auto reward = RewardMaster::First<&RewardMaster::GroupKey>(row.RewardGroupKey);
  auto item = RewardMasterExtension::ToDataItem(reward);
  if (!item) return LogError("The spin's prize {} is no item", row.Id);
  Ui::Picture(_itemIcon, Icon::Of(*item));
  Ui::Localized(_itemTitleText, row.RewardDescKey);
  Ui::Text(_itemCount, GroupDigits(item->Count));
  OnTap(_itemButton, this, [item] { return Ui::ShowDetailAsync(*item); });
}

Task<> ScEventSpinView::InitializeAsync(Shared<DataEvent> event, Row<SpinMaster> master) {
  // Has to be set before ShowReels, which takes the symbols from it.
  _master = master;
  _header->ShowHelp(E_GuideType::Spin);
  _header->ShowItem(master->ItemID);
  Ui::FillCopies(_rewardItem, SpinRewardMaster::GetList(),
                 [](ScEventSpinViewItem& line, const auto& row) { line.Initialize(*row); });
  auto sprites = Split(master->SpinIcon, ';');
  std::vector<std::string> atRest;
  for (auto& reel : _slotItemList) {
    reel->SetSymbols(sprites);
    // Three reels and at least three sprites rest at 0, 1, 2, so no two match and no effect is
    // shown. The lower bound of 1 keeps the remainder defined when there are no sprites.
    atRest.push_back(std::to_string(atRest.size() % std::max<size_t>(sprites.size(), 1)));
  }
  ShowReels(atRest);
  if (auto* bridge = _animator->Get<UIAnimationEventBridge>()) {
    // The animation gives the moment of the sound by an event named Result. StageAsync has set
    // _isTriple by then, as it does so before it starts the animation.
    auto playResult = [this](const std::string& name) {
      if (name == "Result")
        SoundExtension::Play(_isTriple ? E_Se::Event_Spin_Result_02 : E_Se::Event_Spin_Result_01);
    };
    bridge->OnEvent().Subscribe(playResult).AddTo(*this);
  }
  // This method is no coroutine: the setup above is done when the caller receives the task, and
  // just the header's part is left to await.
  return _header->InitializeAsync(event);
}

void ScEventSpinView::UpdateView(int freeCount, DateTime nextFreeSpin, bool hasEnded) {
  _btnFree->SetCount(Localize::Get("UI_EVENT_SPIN_FREE_COUNT", {freeCount, _master->FreeCount}));
  bool hasFreeOnes = freeCount > 0 && !hasEnded;
  ShowFreeButton(hasFreeOnes && nextFreeSpin <= ServerTime::NowDateTime());
  // When the rest is over the countdown enables the button by itself, without another call of
  // UpdateView.
  Ui::Countdown(_btnFreeTimeText, hasFreeOnes ? nextFreeSpin : DateTime(),
                {.EndedKey = "UI_EVENT_SPIN_BUTTON", .OnEnd = [this] { ShowFreeButton(true); }});

  bool canPay = _header->ItemCount() > 0 && !hasEnded;
  _header->UpdateItemCount();
  _btnPay->Initialize(_master->ItemID, 1);
  _btnPay->SetButtonType(canPay ? E_ButtonType::Enable : E_ButtonType::Disable);
  _btnPay->SetRedDot(canPay);
}

void ScEventSpinView::ShowFreeButton(bool isReady) {
  _btnFree->SetButtonType(isReady ? E_ButtonType::Enable : E_ButtonType::Disable);
  _btnFree->SetRedDot(isReady);
}

void ScEventSpinView::ShowReels(const std::vector<std::string>& result) {
  Ui::FillSlots(_slotItemList, SlotViewData::Of(*_master, result, _slotItemList.size()),
                [](ScEventSpinViewSlotItem& reel, const SlotViewData& data) { reel.Initialize(data); });
}

Task<> ScEventSpinView::StageAsync(std::vector<std::string> result) {
  // With 4, 4, 4 the first symbol is counted three times in a list of three. The test for an empty
  // list comes first because front() needs an element.
  _isTriple = !result.empty() && std::ranges::count(result, result.front()) == std::ssize(result);
  // The reels get their final symbols before the animation starts, so they are in place when it
  // uncovers them.
  ShowReels(result);
  _animator->SetTrigger("SpinStart");
  SoundExtension::Play(E_Se::Event_Spin_Shuffle_01);
  // Whatever its state is called. An animation without that clip must not shut the player in.
  auto end = Time::Now(Clock::Unscaled) + 5;
  // The trigger need not take effect at once. Without this wait the length read below could be
  // that of the state before the spin.
  co_await Until([&] {
    auto clip = _animator->CurrentClip();
    return _animator->IsInState("UI_EventSpin_Go") || (clip && clip->Name() == "UI_EventSpin_Go") ||
           Time::Now(Clock::Unscaled) > end;
  });
  co_await DelayWhileAlive(_animator->CurrentState().Length);
}

void ScEventSpinView::ShowClosed() {
  _header->ShowClosed();
  Ui::Hide(_btnFree);
  Ui::Hide(_btnPay);
}

Task<> ScEventSpinPresenter::InitializeAsync() {
  co_await ScenePresenterBase::InitializeAsync();
  ShowBackButton();
  InitializeSceneMenu();
  if (!EventMaster::First<&EventMaster::EventType>(EnumName(EventType::Spin)))
    LogError("Spin EventMaster is null.");
  auto event = FindEvent(EventType::Spin);
  if (!event) co_return _view->ShowClosed();
  auto state = co_await Api::MiniGame::GetSpinGame::Request().ConnectAsync();
  if (!state || !state->Data) co_return _view->ShowClosed();
  auto master = SpinMaster::GetOrDefault(state->Data->SpinId);
  if (!master) {
    LogError("SpinMaster is null. / res SpinID : {}", state->Data->SpinId);
    co_return _view->ShowClosed();
  }

  _terms = EventTerms::Of(*event);
  Keep(*state->Data);
  co_await _view->InitializeAsync(event, master);
  ShowSpinsLeft();
  _view->_header->OnEnded.Subscribe([this] { ShowSpinsLeft(); }).AddTo(*this);
  // The taps are connected last, when the terms, the counts and the view's master row are there
  // for SpinStart to use.
  OnTap(_view->_btnFree, this, [this] { return SpinStart(true); });
  OnTap(_view->_btnPay, this, [this] { return SpinStart(false); });
}

// The device's record lets other screens mark the event when a free spin is due.
void ScEventSpinPresenter::Keep(const SpinGamePacket& game) {
  _freeCount = game.FreeCount;
  // With free spins left this is the end of the rest, counted from the packet's remaining time;
  // with none left it is the server's daily reset.
  _coolTime =
      _freeCount > 0 ? ServerTime::RemainTimeToNow(game.PlayRemainTime) : ServerTime::ServerResetDate();
  UserGameSaveData::Instance().SetSpinEvent(_coolTime, _freeCount);
}

void ScEventSpinPresenter::ShowSpinsLeft() {
  GameRedDotManager::Instance().UpdateItem(E_ItemType::SpinTicket);
  // Who was called away still gets his prize.
  if (_view) _view->UpdateView(_freeCount, _coolTime, _terms.HasEnded());
}

bool ScEventSpinPresenter::MaySpin(bool isFree) const {
  if (_terms.RefuseAfterEnd()) return false;
  // A paid spin needs its ticket and nothing else: the count of free ones and their rest don't
  // hold it up.
  if (!isFree) return !_view->_header->RefuseWithoutItem("SYSTEM_ERROR_NETWORK_CODE_1007");
  // Tested before the rest, because with none left _coolTime is the daily reset and the toast
  // about a rest would mislead.
  if (_freeCount == 0) {
    Session::EndWithTheDay();  // the new one brings more
    return false;
  }
  bool isResting = ServerTime::NowDateTime() < _coolTime;
  if (isResting) Ui::Toast("UI_EVENT_SPIN_COOLTIME_DESC");
  return !isResting;
}

Task<> ScEventSpinPresenter::SpinStart(bool isFree) {
  if (!MaySpin(isFree)) co_return;
  Api::MiniGame::PlaySpinGame::Request request{.IsFree = isFree};
  auto spin = co_await request.ConnectAsync();
  // Without a reply the counts, the items and the reels stay as they were.
  if (!spin) co_return;
  if (spin->SpinData) Keep(*spin->SpinData);
  Api::StoreItem(spin->UsedItem);
  ShowSpinsLeft();
  // Taken after the used ticket is shown as spent and before the winnings are stored. The header
  // thus shows the cost at once, but not the prize while the reels still turn.
  auto counts = SceneHeaderView::HoldCounts();
  auto rewards = Api::Common::UseCase::ProcessIncomingItems(spin->RewardData);

  auto block = HoldInput();
  co_await _view->StageAsync(spin->SpinResult);
  block.Release();
  counts.Dispose();
  ShowSpinsLeft();  // the prize may be a ticket
  co_await Ui::ShowRewardsAsync(rewards);
}

}  // namespace Korvane
