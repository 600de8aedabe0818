#include "scenes/lobby/lobby_use_case.h"

#include "api/adventure/adventure_endpoints.h"
#include "api/mini_game/mini_game_use_cases.h"
#include "api/mission/mission_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "api/user/login_use_case.h"
#include "api/user/user_use_cases.h"
#include "api/world/world_use_cases.h"
#include "common/presenter/scopes.h"
#include "core/badges/game_red_dot_manager.h"
#include "data/missions/data_event.h"
#include "framework/data/config/day_change.h"
#include "master/config_masters.h"
#include "master/mission_masters.h"
#include "scenes/events/event_terms.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/missions/mission_model.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

using Lobby = Api::User::Lobby::Response;
using Memberships = std::vector<std::shared_ptr<DataMembership>>;

// With those that the last visits didn't come to show. The server may repeat what it thinks unheard; the totals in a
// packet tell one gift from another.
void KeepGifts(const std::vector<RewardPacket>& told, std::vector<RewardPacket>& gifts) {
  for (auto& gift : told) {
    auto isSame = [&](auto& held) { return held.Cause == gift.Cause && held.Data == gift.Data; };
    if (std::ranges::none_of(gifts, isSame)) gifts.push_back(gift);
  }
}

// A reward doesn't name its membership; those that have gone a step further have paid. What the last visit didn't
// come to show waits for this one.
bool IsToShow(const MembershipPacket& now, const Memberships& before) {
  auto held =
      std::ranges::find(before, now.ProductId, [](auto& membership) { return membership->ProductId; });
  return held == before.end() || (*held)->NowStep != now.NowStep || (*held)->IsShowReward;
}

Memberships MembershipsOf(const Lobby& lobby, const Memberships& before) {
  auto& gifts = GameDataManager::Instance().AttendanceReward;
  bool hasPaid = std::ranges::count(gifts, CauseType::Membership, &RewardPacket::CauseType) > 0;
  Memberships memberships;
  for (auto& packet : lobby.MembershipData) {
    auto membership = std::make_shared<DataMembership>();
    static_cast<MembershipPacket&>(*membership) = packet;
    membership->IsShowReward = hasPaid && IsToShow(packet, before);
    memberships.push_back(std::move(membership));
  }
  return memberships;
}

// By which memberships raise the highest number of tickets. Each that is held adds its own.
int IncreaseOfMaximum(const Memberships& memberships) {
  int increase = 0;
  for (auto& buff : ShopProductBuffMaster::GetList()) {
    bool isHeld =
        std::ranges::any_of(memberships, [&](auto& held) { return held->ProductId == buff->ProductID; });
    if (buff->Enable && isHeld) increase += buff->ElixirMaxCount;
  }
  return increase;
}

void StoreTickets(const Lobby& lobby, const Memberships& memberships) {
  int increase = IncreaseOfMaximum(memberships);
  auto tickets = lobby.AdmissionTickets;
  // Every screen counts on the stamina: of one that the server has never told, there is none.
  if (!UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir))
    tickets.insert(tickets.begin(), {.Type = AdmissionTicketType::Elixir});
  for (auto& ticket : tickets) {
    bool isStamina = ticket.Type == AdmissionTicketType::Elixir;  // only it is refilled
    UserRecoveryUseCase().Set(
        {.RecoveryType = ticket.Type,
         .CurrentPoint = ticket.Amount,
         .IncreaseMaxPoint = increase,
         .StampTime = RecoveryTypeHelper::ToStampTime(ticket.NextChargeTime, ticket.Type),
         .BuyRemainCountDayCur = isStamina ? lobby.DailyUseLimit.ElixirChargeByGem : 0,
         .AdBuyRemainCountDayCur = isStamina ? lobby.DailyUseLimit.ElixirChargeByAd : 0});
  }
}

std::vector<Shared<DataEvent>> EventsOf(const Lobby& lobby) {
  std::vector<Shared<DataEvent>> events;
  for (auto& packet : lobby.EventList) {
    auto event = std::make_shared<DataEvent>();
    static_cast<EventPacket&>(*event) = packet;
    event->Master = EventMaster::GetOrDefault(packet.id);
    if (event->EndDate == 0) event->EndDate = NoEnd.Ticks;
    events.push_back(std::move(event));
  }
  return events;
}

void UpdateAccount(UserDataModel& account, const Lobby& lobby) {
  UserDataEntity entity = account;
  entity.Gold = lobby.GoodsBag.Coin;
  entity.FreeGem = lobby.GoodsBag.MoonStone;
  entity.PayGem = lobby.GoodsBag.Onyx;
  entity.Karma = lobby.GoodsBag.Karma;
  entity.MemoryShard = lobby.GoodsBag.MemoryShard;
  entity.OblivionShard = lobby.GoodsBag.OblivionShard;
  entity.Memberships = MembershipsOf(lobby, entity.Memberships);
  entity.FreeGachaRemainTime.clear();
  for (auto& time : lobby.FreeGachaTime)
    entity.FreeGachaRemainTime[time.SummonType] = ServerTime::RemainTimeToNow(time.NextFreeGachaRemainTime);
  StoreTickets(lobby, entity.Memberships);
  entity.Events = EventsOf(lobby);
  if (entity.ShowwindowHeroGroupKey == 0)
    entity.ShowwindowHeroGroupKey = GlobalConfigMaster::GetInt("DefaultLobbyRevenant", 0);
  account.Update(entity);
  account.UpdateReviveAdsCount(lobby.DailyUseLimit.GloomriftContinueCountByAd);
}

Task<> UpdateAdventure(std::shared_ptr<UserDataModel> account, DailyUseLimitPacket left) {
  auto rows = AdventureMaster::GetList();
  if (rows.empty() || GameDataManager::Instance().LastClearGloomriftWorldId < rows.front()->WorldID)
    co_return;
  auto info = co_await Api::Adventure::GetAdventureInfo::Request().ConnectAsync();
  if (!info) co_return;
  account->UpdateAdventure(std::make_shared<DataAdventure>(
      DataAdventure{.QuickStamina = left.AdventureCountByElixir,
                    .QuickAd = left.AdventureCountByAd,
                    .LastAdventureCheckTime = info->LastAdventureCheckTime,
                    .ResetRemainTime = ServerTime::RemainTimeToNow(info->ResetRemainTime).Ticks}));
}

// The server tells them once, but the shop that has them may not be read at once, and is read anew after a return to
// the title.
void NoteOffers(const std::vector<int>& told) {
  auto& offers = GameDataManager::Instance().OffersToAnnounce;
  std::erase_if(offers, [](int productId) {
    auto product = ShopUseCase().GetModel(productId);
    return product && !product->IsNew;
  });
  offers.insert(told.begin(), told.end());
}

Task<> UpdateOffers() {
  co_await Api::Shop::Popup::UseCase::ConnectAsync();
  ShopUseCase shop;
  for (int productId : GameDataManager::Instance().OffersToAnnounce) {
    auto product = shop.GetModel(productId);
    if (!product) continue;
    product->IsNew = true;
    shop.Update(*product);
  }
}

// Those of events each time: whatever the player has done since may have completed one.
Task<> UpdateMissions(bool isFirstLoginOfDay) {
  using Api::MissionType::Info::UseCase;
  auto& state = GameDataManager::Instance();
  if (state.IsGuideMission) co_await UseCase::ConnectAsync(MissionType::Guide);

  bool hasMissions = !RepositoryMain::Instance().Mission.GetAll().empty();
  state.IsTodayFirstLogin = !hasMissions && isFirstLoginOfDay;
  if (!state.IsTodayFirstLogin) {
    co_await Api::Mission::Info::UseCase::ConnectAsync();
    co_await UseCase::ConnectAsync(MissionType::Achievement);
  }
  co_await UseCase::ConnectAsync(MissionType::Event);
}

// What the lobby's own reply tells.
void StoreLobby(const Lobby& lobby, const std::shared_ptr<UserDataModel>& account) {
  auto& state = GameDataManager::Instance();
  KeepGifts(lobby.RewardData, state.AttendanceReward);
  NoteOffers(lobby.NewPopupProducts);
  UpdateAccount(*account, lobby);
  UserDataUseCase().Update(*account);
  // At once, since the lobby may never get to show them.
  Api::Common::UseCase::ProcessIncomingItems(lobby.RewardData, account,
                                             UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir));
  state.AttendanceData = lobby.AttendanceBook;
}

// Its free gifts mark the event.
Task<> UpdateEventShop(Shared<DataEvent> event, ShopMenuType menu) {
  if (event && !event->HasEnded())
    co_await Api::MiniGame::GetEventShop::UseCase::ConnectAsync(event->id, menu);
}

Task<> UpdateBoardGame(Shared<DataEvent> event, ShopMenuType menu, Task<> (*readBoard)()) {
  if (!event) co_return;
  co_await UpdateEventShop(event, menu);
  co_await readBoard();
}

Task<> UpdateEventsOfDay(std::shared_ptr<UserDataModel> account) {
  co_await UpdateBoardGame(account->GetEvent(EventType::Bingo), ShopMenuType::Bingo,
                           &Api::MiniGame::GetBingoGame::UseCase::ConnectAsync);
  co_await UpdateBoardGame(account->GetEvent(EventType::Marble), ShopMenuType::Marble,
                           &Api::MiniGame::GetMarbleGame::UseCase::ConnectAsync);
  co_await UpdateEventShop(account->GetEvent(EventType::EventBattleContents),
                           ShopMenuType::EventBattleContents);
}

// All of these change with the day. Whoever shows one reads it where nothing of it is held.
void ForgetYesterdaysOffers() {
  auto& account = RepositoryMain::Instance();
  for (auto& product : ShopUseCase().GetAll())  // new ones have still to be announced
    if (!product->IsNew) account.Shop.Remove(product->Product->ProductId);
  account.Karma.Set(std::vector<KarmaEntity>());
  account.Gacha.Set(std::vector<GachaEntity>());
  account.Durirude = {};
}

// Another of its kind may follow at once.
void ForgetPastEvents(const UserDataModel& account) {
  auto& state = GameDataManager::Instance();
  for (auto menu : {ShopMenuType::Bingo, ShopMenuType::Marble, ShopMenuType::EventBattleContents,
                    ShopMenuType::RevenantRegular, ShopMenuType::EventCollect}) {
    auto event = account.GetEvent(ParseEnum<EventType>(EnumName(menu)));
    int id = event ? event->id : 0;
    bool isAnother = std::exchange(state.HeldEvents[menu], id) != id;
    if (isAnother || !event || event->HasEnded()) ShopUseCase().Remove(menu);
    if (isAnother && menu == ShopMenuType::Bingo) state.BingoGameData = nullptr;
    if (isAnother && menu == ShopMenuType::Marble) state.MarbleGameData = nullptr;
  }
}

Task<> UpdateSpin(bool isNewDay) {
  auto& save = UserGameSaveData::Instance();
  if (!isNewDay && save.SpinEvent.Item1 != DateTime()) co_return;
  auto response = co_await Api::MiniGame::GetSpinGame::Request().ConnectAsync();
  if (!response || !response->Data) co_return;
  auto& spin = *response->Data;
  auto next =
      spin.FreeCount ? ServerTime::RemainTimeToNow(spin.PlayRemainTime) : ServerTime::ServerResetDate();
  UserGameSaveData::Instance().SetSpinEvent(next, spin.FreeCount);
}

// While one lives, the lobby's calls are sent whatever the day. Where one fails, a new day has still to be begun.
// Two meet where a purchase reads the news and the lobby is loaded anew meanwhile.
class DaylessCalls {
 public:
  DaylessCalls() {
    if (_underWay++ == 0) _entered = std::exchange(ServerTime::EnterLobbyTime, DateTime());
  }
  DaylessCalls(const DaylessCalls&) = delete;
  ~DaylessCalls() {
    if (--_underWay == 0) ServerTime::EnterLobbyTime = _entered;
  }

  void HaveSucceeded(DateTime begun) { _entered = std::max(_entered, begun); }

 private:
  inline static int _underWay = 0;
  inline static DateTime _entered;
};

}  // namespace

Task<> ScLobbyUseCase::UpdateLobbyInfoAsync() {
  auto begun = ServerTime::NowDateTime();
  auto lobby = co_await Api::User::Lobby::Request().ConnectAsync();
  if (!lobby) throw Cancelled();
  DaylessCalls calls;
  UserDataUseCase accounts;
  auto account = accounts.GetModel();
  auto& state = GameDataManager::Instance();
  StoreLobby(*lobby, account);

  bool isNewDay = HasDayChangedSince(state.ShopInfoTime);
  if (isNewDay) ForgetYesterdaysOffers();
  if (isNewDay && state.ShopInfoTime != DateTime()) {
    // An event that has ended may have taken these with it. On the first visit the login has just read them.
    co_await LoginUseCase::ReadItemsAsync();
    co_await Api::World::GetClearWorldInfo::UseCase::ConnectAsync();
  }
  ForgetPastEvents(*account);

  // These two are the login's, which may have been before the daily reset.
  if (account->WorldChallengeInitRemainDateTime() <= begun) {
    co_await Api::World::GetSeasons::UseCase::ConnectAsync();
    co_await Api::World::GetChallengeCount::UseCase::ConnectAsync(account);
  }

  co_await Api::User::SeasonPass::UseCase::ConnectAsync();
  state.LastClearGloomriftWorldId = lobby->MaxClearGloomriftWorld;
  co_await UpdateAdventure(account, lobby->DailyUseLimit);
  accounts.Update(*account);
  co_await UpdateOffers();

  co_await UpdateMissions(lobby->TodayFirstLogin);
  if (ShopUseCase().GetCount(ShopMenuType::Standard) == 0)
    co_await Api::Shop::Info::UseCase::ConnectAsync(ShopMenuType::All);

  if (account->GetEvent(EventType::Spin)) co_await UpdateSpin(isNewDay);
  if (isNewDay) {
    co_await UpdateEventsOfDay(account);
    state.ShopInfoTime = begun;
  }

  state.LastMailIdx = lobby->LastMailIdx;
  state.MailRewardCount = 0;  // as counted in the list: it may have expired
  GameRedDotManager::Instance().Update(*account);
  GameRedDotManager::Instance().UpdateMail(lobby->LastMailIdx);
  calls.HaveSucceeded(begun);
}

}  // namespace Korvane
