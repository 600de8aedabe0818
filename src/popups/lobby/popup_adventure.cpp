/*
 * Works out what has gathered since the player's last collection and hands it over on request.
 * ShowAsync must store the models and make sure the user has adventure data before anything else
 * runs, because the other methods read both without asking. Tick then redraws every second from
 * the server clock. A normal collection and a quick one each make their own request and meet in
 * PresentAsync, which celebrates and shows the rewards. The quick popup only returns the player's
 * choice; playing the advert and asking the server stay with its opener.
 */
#include "popups/lobby/popup_adventure.h"

#include "api/adventure/adventure_use_cases.h"
#include "core/ads/ad_manager.h"
#include "core/badges/game_red_dot_manager.h"
#include "data/enums/conversions.h"
#include "master/mission_masters.h"
#include "popups/help/popup_help.h"
#include "popups/lobby/account_level_up.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(PopupAdventure);
REGISTER_COMPONENT(PopupAdventureQuick);

namespace {

// Adds to the entry of the same kind, so that the list holds each kind once. A missing kind or an
// amount of zero adds no entry, which lets an empty list mean that nothing has gathered.
void Gather(std::vector<DataItem>& items, const Row<ItemMaster>& kind, int amount) {
  if (!kind || amount <= 0) return;
  auto known = std::ranges::find(items, kind, &DataItem::Master);
  if (known == items.end())
    items.emplace_back(kind, amount);
  else
    known->Count += amount;
}

void ShowGathered(const Ptr<ItemIconView>& original, const std::vector<DataItem>& items) {
  Ui::FillCopies(original, items, [](ItemIconView& icon, const DataItem& item) {
    icon.Initialize(item, item.Count);
    OnTap(icon, &icon, [item] { return Ui::ShowDetailAsync(item); });
  });
}

}  // namespace

// Sums over the adventure rows up to the last cleared world. The items depend on the minutes
// given, but the two rates don't, so they are right even for zero minutes.
AdventureYield AdventureYield::Of(int minutes) {
  auto currency = [](E_ItemType type) { return ItemMaster::First<&ItemMaster::ItemType>(EnumName(type)); };
  AdventureYield yield;
  for (auto& row : AdventureMaster::GetList()) {
    // A stack time of zero or less has to be skipped, as it is the divisor below.
    if (row->WorldID > GameDataManager::Instance().LastClearGloomriftWorldId || row->RewardStackTime <= 0)
      continue;
    // Only whole stacks count. With a stack time of 10, 25 minutes give 2 stacks, and the other 5
    // minutes add nothing until the third is full.
    int stacks = minutes / row->RewardStackTime;
    Gather(yield.Items, ItemMaster::GetOrDefault(row->ItemId), row->ItemAmount * stacks);
    Gather(yield.Items, currency(E_ItemType::Moonstone), row->RewardMoonstone * stacks);
    Gather(yield.Items, currency(E_ItemType::Coin), row->RewardCoin * stacks);
    Gather(yield.Items, currency(E_ItemType::AccountExp), row->RewardAccountExp * stacks);
    // Scaled to ten minutes and divided as floats, so that slow rows still count: 1 coin in every
    // 4 minutes adds 10 / 4 = 2.5.
    yield.GoldRate += static_cast<float>(row->RewardCoin * 10) / static_cast<float>(row->RewardStackTime);
    yield.ExpRate +=
        static_cast<float>(row->RewardAccountExp * 10) / static_cast<float>(row->RewardStackTime);
  }
  return yield;
}

// ── The adventure ──

Task<bool> PopupAdventure::ShowAsync(std::shared_ptr<UserDataModel> userDataModel,
                                     std::shared_ptr<UserRecoveryModel> recoveryModel) {
  _user = std::move(userDataModel);
  _stamina = std::move(recoveryModel);
  _config = GlobalConfigMaster::GetDataAtJson<AdventureConfig>().value();
  // Where it has opened since the last visit to the lobby.
  if (!_user->Adventure) co_await RestartAsync();
  // Still empty when the request in RestartAsync failed. Tick and the collecting methods
  // dereference it, so the popup isn't opened at all.
  if (!_user->Adventure) co_return false;
  if (auto hero = RevenantMaster::First<&RevenantMaster::GroupKey>(_user->ShowwindowHeroGroupKey))
    Ui::Picture(_character, {"Atlas_SD", hero->Icon + "_SD_001"});
  auto floor = WorldMaster::GetOrDefault(GameDataManager::Instance().LastClearGloomriftWorldId);
  Ui::Text(_bestClearFloor, floor ? floor->GroupId : 1);
  Tick();
  // Unscaled, so that the display keeps up when game time is slowed or paused. AddTo ends it with
  // the popup, whose pointer the callback holds.
  Interval(1, Clock::Unscaled).Subscribe([this] { Tick(); }).AddTo(*this);

  OnTap(_rewardButton, this, &PopupAdventure::CollectAsync);
  OnTap(_quickRewardButton, this, &PopupAdventure::CollectQuicklyAsync);
  OnTap(_infoButton, this, [] { return OpenPopupAsync<PopupHelpCommon>(E_GuideType::Adventure); });
  co_await ShowAndWaitAsync();
  // Set by PresentAsync, so it is true after either kind of collection, however the popup was
  // closed.
  co_return isRewarded;
}

// Never negative: a check time ahead of the server clock counts as no time at all.
TimeSpan PopupAdventure::Elapsed() const {
  return std::max(ServerTime::NowDateTime() - ToDateTime(_user->Adventure->LastAdventureCheckTime),
                  TimeSpan());
}

void PopupAdventure::Tick() {
  // Also reached after awaits, by which time the label may be gone.
  if (!_time) return;
  // MaxTime is in minutes. With 720, an absence of 800 minutes is counted and shown as 720.
  auto longest = TimeSpan::FromSeconds(_config.MaxTime * 60.0);
  auto counted = std::min(Elapsed(), longest);
  // The seconds are shown while time still counts and are left out once the limit has been passed.
  Ui::Text(_time,
           ToRemainingTimeString(counted, {.Day = false, .Hour = false, .Second = Elapsed() <= longest}, 4));
  int minutes = static_cast<int>(counted.TotalMinutes());
  // The yield changes by whole minutes at most, so the icons aren't rebuilt every second. The
  // field starts empty, which differs from any number, so the first tick draws even at minute 0.
  if (std::exchange(_shownMinutes, minutes) != minutes) ShowYield(minutes);
  _rewardButton->SetButtonType(CanCollect() ? E_ButtonType::Enable : E_ButtonType::Disable);
  _rewardButton->SetRedDot(CanCollect());
  // Has to come before the red dot below, which reads the count that this may refill.
  RenewQuickCounts();
  _quickRewardButton->SetRedDot(_user->Adventure->QuickAd != 0);
}

// Refills both quick counts once the stored reset moment has come. Until then it returns at once,
// so Tick can call it every second without undoing what has been used. The counts are kept in
// eight bits, so the configured limits must not exceed 255.
void PopupAdventure::RenewQuickCounts() {
  auto& adventure = *_user->Adventure;
  if (ToDateTime(adventure.ResetRemainTime) > ServerTime::NowDateTime()) return;
  adventure.QuickAd = static_cast<uint8_t>(_config.QuicklyPickup.LimitCountForAd);
  adventure.QuickStamina = static_cast<uint8_t>(_config.QuicklyPickup.LimitCountForStamina);
  adventure.ResetRemainTime = ServerTime::ServerResetDate().Ticks;
}

void PopupAdventure::ShowYield(int minutes) {
  auto yield = AdventureYield::Of(minutes);
  ShowGathered(_itemIconBase, yield.Items);
  Ui::Show(_empty, yield.Items.empty());
  for (auto [label, rate] : {std::pair(_rewardGold, yield.GoldRate), std::pair(_rewardExp, yield.ExpRate)})
    Ui::Localized(label, "ADVENTURE_GAIN_REWARD_MINUTE",
                  {ToKMB(static_cast<int64_t>(rate), false, E_NUMBER_SUFFIX_TYPE::K_10)});
}

Task<> PopupAdventure::CollectAsync() {
  // Tested again at the tap, since the button's look is only as fresh as the last tick.
  if (!CanCollect()) co_return Ui::Toast("TOASTMSG_ADVENTURE_CANNOT_RECIVE_REWARD");
  // Read before the request, which is given the same user model; PresentAsync compares it with the
  // level afterwards.
  int levelBefore = _user->Level;
  auto rewards = co_await Api::Adventure::GetAdventureReward::UseCase::ConnectAsync(_user, _stamina);
  if (!rewards) co_return;
  // Until the server has told its own moment, so that a failure doesn't offer the same rewards again.
  _user->Adventure->LastAdventureCheckTime = ServerTime::Now();
  co_await PresentAsync(levelBefore, *rewards);
  // Replaces the local moment set above with the server's. If this request fails, the local one
  // stays, and gathering still starts from about now.
  co_await RestartAsync();
  Tick();
}

Task<> PopupAdventure::RestartAsync() {
  auto info = co_await Api::Adventure::GetAdventureInfo::Request().ConnectAsync();
  if (!info) co_return;
  if (!_user->Adventure) {
    _user->UpdateAdventure(std::make_shared<DataAdventure>());
    // Has to run before the server's reset time is stored below: with a moment still to come it
    // would return early and leave the new counts unfilled.
    RenewQuickCounts();
  }
  _user->Adventure->LastAdventureCheckTime = info->LastAdventureCheckTime;
  _user->Adventure->ResetRemainTime = ServerTime::RemainTimeToNow(info->ResetRemainTime).Ticks;
  UserDataUseCase().Update(*_user);
}

Task<> PopupAdventure::CollectQuicklyAsync() {
  using Choice = PopupAdventureQuick::Choice;
  // The popup gets copies of the counts, so it shows them as they were when it opened.
  auto choice = co_await OpenPopupAsync<PopupAdventureQuick>(
      int{_user->Adventure->QuickAd}, int{_user->Adventure->QuickStamina}, _config.QuicklyPickup);
  if (choice == Choice::None) co_return;
  if (choice == Choice::Advert) {
    // Holds the back key until the end of this block, that is, while the advert plays, and lets it
    // go before the request.
    auto lock = HoldBackKey(*this);
    auto outcome = co_await AdManager::Instance().PlayAsync("Free Adventure");
    if (outcome == E_AdMobRewardType::Failed) Ui::Toast("TOASTMSG_ADVENTURE_NO_ADVERT");
    // Only a rewarded advert goes on to the request. One that failed has been explained by the
    // toast; other outcomes end quietly.
    if (outcome != E_AdMobRewardType::Rewarded) co_return;
  }
  int levelBefore = _user->Level;
  auto payment = choice == Choice::Advert ? SpecificActionType::Ad : SpecificActionType::Elixir;
  auto rewards =
      co_await Api::Adventure::GetAdventureQuicklyReward::UseCase::ConnectAsync(payment, _user, _stamina);
  if (rewards) co_await PresentAsync(levelBefore, *rewards);
}

// Takes the rewards by value because it removes some of them. The flag, the red dot and the tick
// come before the first await, so they are up to date while the player is still looking at the
// celebrations.
Task<> PopupAdventure::PresentAsync(int levelBefore, std::vector<Reward> rewards) {
  isRewarded = true;
  GameRedDotManager::Instance().UpdateAdventure(*_user);
  Tick();
  co_await CelebrateLevelUpAsync(levelBefore, _user->Level, rewards);
  // The celebration was given the full list; without this its rewards would be shown a second
  // time.
  std::erase_if(rewards, IsForLevelUp);
  co_await Ui::ShowRewardsAsync(rewards);
}

// ── The quick form ──

Task<PopupAdventureQuick::Choice> PopupAdventureQuick::ShowAsync(int remainAd, int remainStamina,
                                                                 QuicklyPickup quicklyPickup) {
  SetTitle(Localize::Get("QUICK_REWARD_NOTICE", {quicklyPickup.GainRewardMultiful}));
  ShowGathered(_itemIconBase, AdventureYield::Of(quicklyPickup.GainRewardMultiful).Items);
  auto showRemaining = [](UIButton& button, int remaining) {
    button.SetButtonType(remaining > 0 ? E_ButtonType::Enable : E_ButtonType::Disable);
    button.SetLimit(Localize::Get("QUCIK_REWARD_USE_COUNT_STAMINA", {remaining}));
  };
  Ui::Price(_staminaButton, E_ItemType::Elixir, quicklyPickup.NeedStamina);
  showRemaining(*_staminaButton, remainStamina);
  showRemaining(*_freeButton, remainAd);
  _freeButton->SetRedDot(remainAd > 0);

  OnTap(_freeButton, this, [this, remainAd] { Choose(Choice::Advert, remainAd); });
  OnTap(_staminaButton, this, [this, remainStamina, price = quicklyPickup.NeedStamina] {
    // Comes before the test of the remaining uses in Choose, so a player short of both is told
    // about the stamina.
    if (Ui::Held(E_ItemType::Elixir) < price) return Ui::Toast("TOASTMSG_DUNGEON_START_NOT_ENOUGH_STAMINA");
    Choose(Choice::Stamina, remainStamina);
  });
  // A dismissed popup yields the value that None is defined as, so every way of closing maps to a
  // choice.
  co_return static_cast<Choice>(co_await ShowAndWaitAsync());
}

// With no uses left the popup stays open and only a toast appears. Otherwise the choice travels as
// the number given to Close, which ShowAsync turns back into the enum.
void PopupAdventureQuick::Choose(Choice choice, int remaining) {
  if (remaining < 1) return Ui::ToastUsedUp("TOASTMSG_ADVENTURE_CANNOT_QUICK_REWARD");
  Close(static_cast<int>(choice));
}

}  // namespace Korvane
