/*
 * Signs the player in and fills the local repositories from one server reply after another.
 * Replies that are indispensable go through Read, which throws Cancelled where there is no
 * response, so the steps after it don't run. The order matters: equipment comes before the heroes
 * because a stored hero lists the pieces it wears, the account row waits for the heroes' reply
 * because it takes the collection from it, and the challenge counts need the stored account. The
 * session starts at the very end.
 */
#include "api/user/login_use_case.h"

#include "api/equip/equip_endpoints.h"
#include "api/hero/hero_endpoints.h"
#include "api/mission/mission_endpoints.h"
#include "api/team/team_endpoints.h"
#include "api/upward.h"
#include "api/world/world_use_cases.h"
#include "data/enums/conversions.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "master/equip_masters.h"
#include "master/hero_masters.h"
#include "master/story_masters.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

using Api::User::Login::Response;

// The tables may have lost the hero whom the player chose.
int LobbyHeroOf(const AccountPacket& account) {
  int chosen = static_cast<int>(account.RepresentativeIdx);
  if (RevenantMaster::First<&RevenantMaster::GroupKey>(chosen)) return chosen;
  return GlobalConfigMaster::GetInt("DefaultLobbyRevenant", 0);
}

// The balances come with the lobby.
UserDataEntity ToEntity(const AccountPacket& account) {
  return {.PlayerId = account.AccountIdx,
          .Level = account.Level,
          .Exp = account.Exp,
          .Nickname = account.Nickname,
          .NickNameRemainDateTime = ServerTime::RemainTimeToNow(account.NicknameChangeRemainTime),
          .AccountCreateTime = DateTime::LocalNow().Ticks,
          .ShowwindowHeroGroupKey = LobbyHeroOf(account),
          .ProfileRevenantIndex = account.ProfileImage.SelectedImageId,
          .ProfileFrameIndex = account.ProfileImage.SeletedFrameId,
          .EquipInventorySlotCount = account.EquipInventorySlotCount,
          .RevenantInventorySlotCount = account.RevenantInventorySlotCount,
          .LastCompleteMainStoryId = account.CompletedMainStoryId,
          .LastCompleteEventStoryId = account.CompletedEventStoryId};
}

// Logs as well as judges. Its pieces are erased before the equipment is stored and before the
// heroes are dressed, so no hero refers to a piece that the store leaves out.
bool HasNoRow(const EquipmentPacket& piece) {
  if (EquipMaster::GetOrDefault(piece.EquipmentId)) return false;
  LogError("piece {} has no row {}", piece.EquipmentIdx, piece.EquipmentId);
  return true;
}

// With what they wear.
void StoreHeroes(const std::vector<RevenantPacket>& packets, const std::vector<EquipmentPacket>& equipment) {
  std::vector<UserCharacterEntity> heroes;
  // Maps a hero's uid to its index in the list. An index stays right while the list grows, where a
  // pointer could be left dangling by push_back.
  std::unordered_map<int64_t, size_t> places;
  for (auto& packet : packets) {
    auto hero = Korvane::ToEntity(packet);
    // A packet that gives no entity is left out, so indices count stored heroes, not packets: if
    // the second of three is dropped, the third gets index 1.
    if (!hero) continue;
    places[hero->Uid] = heroes.size();
    heroes.push_back(std::move(*hero));
  }
  for (auto& piece : equipment) {
    // A piece that nobody wears, or whose wearer was left out above, finds no place here and stays
    // in the inventory only.
    auto place = places.find(piece.RevenantIdx);
    if (place == places.end()) continue;
    auto& worn = heroes[place->second].Equips;
    auto slot = static_cast<size_t>(ToEquipSlot(piece.EquipSlot));  // out of reach for none
    if (slot < worn.size()) worn[slot] = piece.EquipmentIdx;
  }
  RepositoryMain::Instance().Character.Set(std::move(heroes));
}

// Converts the whole reply first and hands it over in a single Set, so an empty reply gives an
// empty list as well.
template <class Repository, class Packet, class Convert>
void Replace(Repository& repository, const std::vector<Packet>& packets, Convert convert) {
  std::vector<typename Repository::Entity> entities;
  for (auto& packet : packets) entities.push_back(convert(packet));
  repository.Set(std::move(entities));
}

// Goes on only with a response, since the lobby needs the whole account.
template <class Request>
Task<std::shared_ptr<typename Request::Response>> Read(Request request) {
  // The request is a by-value parameter, so it lives in the coroutine's frame for as long as the
  // call is awaited.
  auto response = co_await request.ConnectAsync();
  if (!response) throw Cancelled();
  co_return response;
}

// With a debug tutorial set, the server isn't asked: the tutorials with a smaller id count as
// cleared. With 3 and a table of 1, 2, 3 and 4, the result is 1 and 2.
Task<std::vector<int>> ReadClearedTutorials() {
  int first = GameDataManager::DebugTutorialId();
  if (first == 0) co_return (co_await Read(Api::Mission::GetClearTutorials::Request()))->TutorialIds;
  std::vector<int> ids;
  for (auto& tutorial : TutorialMaster::GetList()) {
    if (tutorial->Id < first) ids.push_back(tutorial->Id);
  }
  co_return ids;
}

}  // namespace

// Throws Cancelled without a response, before the stored items are touched.
Task<> LoginUseCase::ReadItemsAsync() {
  auto items = co_await Read(Api::User::ItemInfo::Request());
  Replace(RepositoryMain::Instance().Item, items->Data,
          [](auto& item) { return UserItemEntity{.Count = item.Amount, .ItemId = item.ItemId}; });
}

Task<std::shared_ptr<Response>> LoginUseCase::LoginAsync() {
  auto login = co_await Api::User::Login::Request().ConnectAsync();
  // Nobody knows how old its time is.
  while (ServerTime::HasSleptOverReply()) login = co_await Api::User::Login::Request().ConnectAsync();
  // Checked only after the loop, since a repeated request may have replaced the response. Up to
  // here nothing has been stored.
  if (!login) co_return nullptr;
  // Has to come before ToEntity, which converts the remaining time of the nickname through
  // ServerTime.
  ServerTime::SetNow(login->ServerTime);
  Api::ReportLogin();
  // Still a local copy; it is stored only when the heroes' reply has supplied the collection.
  auto account = ToEntity(login->Account);

  auto& store = RepositoryMain::Instance();
  auto equipment = (co_await Read(Api::Equip::GetEquipmentInventory::Request()))->Data;
  std::erase_if(equipment, HasNoRow);
  Replace(store.Equip, equipment, [](auto& piece) { return Korvane::ToEntity(piece); });
  auto heroes = co_await Read(Api::Hero::GetRevenants::Request());
  StoreHeroes(heroes->Revenants, equipment);
  account.RevenantCollection = heroes->RevenantBook;
  store.User.Set(account);
  co_await ReadItemsAsync();
  auto teams = co_await Read(Api::Team::GetTeamInfo::Request());
  Replace(store.Team, teams->TeamInfo, [](auto& team) {
    return UserTeamEntity{.Id = team.TeamIdx, .TeamType = team.TeamType, .Members = team.Members};
  });

  // Unlike Read, this use case and the two for seasons and challenge counts return quietly without
  // a response, and the login goes on.
  co_await Api::World::GetClearWorldInfo::UseCase::ConnectAsync();
  GameDataManager::Instance().TutorialIds = co_await ReadClearedTutorials();
  co_await Api::World::GetSeasons::UseCase::ConnectAsync();
  // Takes the model of the account stored above. It also works out the battle badge, which the
  // seasons' call leaves alone here because it gets no account.
  co_await Api::World::GetChallengeCount::UseCase::ConnectAsync(UserDataUseCase().GetModel());
  Api::StartSession(*login);
  co_return login;
}

}  // namespace Korvane
