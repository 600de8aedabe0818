/*
 * Works out which badges are lit from the account, the use cases and the master tables, and keeps
 * them in _keys as a set of text keys per kind. The helpers in the unnamed namespace answer
 * yes-or-no questions, and the Update methods turn the answers into keys. Nothing here watches for
 * changes or for time passing: a badge stays as it is until its method runs again. UpdateMission
 * and UpdateMail aren't part of Update and need calls of their own.
 */
#include "core/badges/game_red_dot_manager.h"

#include "data/config/global_config.h"
#include "data/missions/event_badge_state.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "master/story_masters.h"
#include "master/world_masters.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/items/user_item_model.h"
#include "userdata/missions/mission_model.h"
#include "userdata/seasons/user_season_model.h"
#include "userdata/seasons/user_season_pass_model.h"
#include "userdata/shop/product_steps.h"
#include "userdata/shop/shop_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

// The next reward for a number of missions done can be claimed.
bool HasStackReward(E_MissionRepeatType track) {
  // next is an index into the reward steps. With steps at 5, 10 and 15 and next at 1, ten rewarded
  // missions are needed. Once next reaches the number of steps, the size test fails first and
  // steps[next] isn't read.
  MissionUseCase missions;
  auto steps = MissionClearStackRewardMaster::Where<&MissionClearStackRewardMaster::Type>(EnumName(track));
  size_t next = missions.Get(track);
  // The mission lists count from 0, so a track with the value 1 uses list 0.
  int list = static_cast<int>(track) - 1;
  return next < steps.size() && std::ssize(missions.GetRewardedMissionList(MissionType::Mission, list)) >=
                                    steps[next]->ClearStackCount;
}

// Only memory pieces can be full. The Master test has to come before MaxAmount is read. Reaching
// the limit is enough: 100 of 100 is full.
bool IsFull(const UserItemModel& item) {
  return item.Data.ItemType == E_ItemType::MemoryPiece && item.Data.Master &&
         item.Count >= item.Data.Master->MaxAmount;
}

// A mode is open when at least one of its worlds with Index 1 has the world named by its
// OpenWorldId cleared.
bool IsOpen(WorldType mode) {
  return std::ranges::any_of(WorldMaster::Where<&WorldMaster::WorldType>(EnumName(mode)), [](auto& world) {
    return world->Index == 1 && UserWorldInfoUseCase().IsClear(world->OpenWorldId);
  });
}

// The player hasn't been there today.
bool IsUntouched(WorldType mode, const UserDataModel& account) {
  if (!IsOpen(mode)) return false;
  auto& counts = account.WorldChallengeCounts;
  // No counts at all means that nothing has been entered yet, so the mode is marked without
  // looking at the reset rules.
  if (counts.empty()) return true;
  auto rules = GlobalConfigMaster::GetDataAtJson<DailyBattleResetCount>();
  auto worlds = WorldMaster::Where<&WorldMaster::WorldType>(EnumName(mode));
  // A count still at its daily starting value shows an unused group: with InitCount 3, a count of
  // 3 marks the mode and 2 doesn't. The group must also belong to this mode, and its first world
  // must need no other world or have that one cleared. Without rules the answer is no.
  return rules && std::ranges::any_of(counts, [&](auto& count) {
           return count.EnterableCount == rules->InitCount && std::ranges::any_of(worlds, [&](auto& world) {
                    return world->Index == 1 && world->GroupId == count.WorldGroupId &&
                           (world->OpenWorldId == 0 || UserWorldInfoUseCase().IsClear(world->OpenWorldId));
                  });
         });
}

bool IsNewDurirudeSeason() {
  if (!IsOpen(WorldType::Durirude)) return false;
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
  // With no season model to compare, an open mode is treated as having a new season.
  if (!season) return true;
  auto& seen = UserGameSaveData::Instance();
  auto seenEnd = seen.CurrentDurirudeSeasonEnd;  // unknown in a record of an older version
  // The end is reckoned from the time left in a reply, so it is never quite the same.
  bool isLater = seenEnd > DateTime() && season->SeasonEndTime - seenEnd > TimeSpan::FromSeconds(3600);
  // Either a higher number or a clearly later end makes the season new. With a seen end of 12:00,
  // an end of 12:40 is the same season and 13:01 a later one. While results are being calculated,
  // neither counts.
  return !season->IsCalculating && (seen.CurrentDurirudeSeasonNum < season->Num || isLater);
}

// Costs nothing, and can be taken now.
bool IsFree(const ShopModel& model, const UserDataModel& account) {
  if (!model.Product || model.IsOver()) return false;
  auto& product = *model.Product;
  // An entry under the Membership banner with payment type None isn't treated as a free gift,
  // though it has no price of its own.
  bool isPartOfMembership = product.BannerType == "Membership" && product.PaymentType == GoodsType::None;
  return product.IsFreeGift() && !isPartOfMembership && IsStepBeforeBought(product, account);
}

// A bought package has a day to collect. On the day after its last one, none is left.
bool WaitsForAttendance(AttendanceType type) {
  return std::ranges::any_of(GameDataManager::Instance().AttendanceData,
                             [type](auto& book) { return book.Type == type && book.HasDayToClaim(); });
}

}  // namespace

GameRedDotManager& GameRedDotManager::Instance() {
  static GameRedDotManager instance;
  return instance;
}

// Looks kinds up with find, so asking doesn't create entries. A kind that was never set and one
// whose set is empty are both dark.
bool GameRedDotManager::Has(std::initializer_list<E_AlertType> types) const {
  return std::ranges::any_of(types, [this](auto type) {
    auto keys = _keys.find(type);
    return keys != _keys.end() && !keys->second.empty();
  });
}

bool GameRedDotManager::Has(E_AlertType type, const std::string& value) const {
  auto keys = _keys.find(type);
  return keys != _keys.end() && keys->second.contains(value);
}

void GameRedDotManager::Update(const UserDataModel& account) {
  UpdateInventory();
  UpdateMainStory(account);
  UpdateCharacterStory(account);
  UpdateAdventure(account);
  UpdateBattleContents(account);
  UpdateShop(account);
  UpdateSeasonPass();
  // These share the kind Item, each with a key of its own.
  for (auto item : {E_ItemType::SpinTicket, E_ItemType::LuckyPendant, E_ItemType::MarbleDice})
    UpdateItem(item);
  UpdateStarterPackage();
  UpdateEvent100Day();
}

// Rebuilds the kind from nothing, with keys made of a prefix and the track's name for daily and
// weekly, and one common key for achievements. Many claimable missions of one track still give a
// single key.
void GameRedDotManager::UpdateMission() {
  auto& keys = _keys[E_AlertType::Mission];
  keys.clear();
  for (auto track : {E_MissionRepeatType::Daily, E_MissionRepeatType::Weekly})
    if (HasStackReward(track)) keys.insert("Reward_" + EnumName(track));
  for (auto& mission : MissionUseCase().GetAll()) {
    // A mission without Data is passed over, since its repeat type is read from there on the next
    // line.
    if (!mission->IsGetReward() || !mission->Data) continue;
    auto repeat = mission->Data->RepeatType;
    if (mission->MissionType == MissionType::Achievement)
      keys.insert("Mission_Achievement");
    else if (mission->MissionType == MissionType::Mission &&
             (repeat == E_MissionRepeatType::Daily || repeat == E_MissionRepeatType::Weekly))
      keys.insert("Mission_" + EnumName(repeat));
  }
}

void GameRedDotManager::UpdateInventory() {
  Set(E_AlertType::Inventory,
      std::ranges::any_of(UserItemUseCase().GetAll(), [](auto& item) { return IsFull(*item); }));
}

void GameRedDotManager::UpdateMainStory(const UserDataModel& account) {
  Set(E_AlertType::Story, std::ranges::any_of(MainStoryMaster::GetList(), [&](auto& episode) {
        return IsNextEpisode(*episode, account.LastCompleteMainStoryId);
      }));
}

void GameRedDotManager::UpdateCharacterStory(const UserDataModel& account) {
  auto& keys = _keys[E_AlertType::CharacterStory];
  keys.clear();
  for (auto& story : account.RevenantCollection) {
    // An episode waits when the story that opens it is the hero's present StoryId. The key is the
    // hero's group, so several matching episodes mark the hero once.
    for (auto& episode : RevenantStoryMaster::Where<&RevenantStoryMaster::CharKey>(story.RevenantGroupId))
      if (episode->OpenStoryId == story.StoryId) keys.insert(std::to_string(story.RevenantGroupId));
  }
}

void GameRedDotManager::UpdateAdventure(const UserDataModel& account) {
  // Without adventure data the badge keeps its former state; it isn't switched off.
  if (!account.Adventure) return;
  // Either a nonzero QuickAd or a ready time that has been reached is enough. A ready time equal
  // to now counts.
  Set(E_AlertType::Adventure,
      account.Adventure->QuickAd != 0 || account.AdventureReadyAt() <= ServerTime::NowDateTime());
}

void GameRedDotManager::UpdateBattleContents(const UserDataModel& account) {
  auto& keys = _keys[E_AlertType::BattleContents];
  keys.clear();
  // Durirude is judged by its season, the two modes below by their daily entries. Each adds its
  // own name as a key.
  if (IsNewDurirudeSeason()) keys.insert(EnumName(WorldType::Durirude));
  for (auto mode : {WorldType::Storehouse, WorldType::Zedizev})
    if (IsUntouched(mode, account)) keys.insert(EnumName(mode));
}

void GameRedDotManager::UpdateShop(const UserDataModel& account) {
  auto& keys = _keys[E_AlertType::Shop];
  keys.clear();
  // A free offer adds two keys, the name of its tab and its shop id, so both the tab and the entry
  // are marked. Several offers in one tab share the tab's key.
  for (auto& product : ShopUseCase().GetAll())
    if (IsFree(*product, account))
      keys.insert({EnumName(product->TabMenuType), std::to_string(product->ShopId)});
}

void GameRedDotManager::UpdateSeasonPass() {
  UserSeasonPassUseCase pass;
  auto info = pass.GetInfo();
  auto levels = pass.GetAll();
  bool waits = false;
  // levels.back() is read only inside the loop, so an empty list does no harm. The last entry is
  // tested with its position, not its Level: 31 entries ask whether 30 is opened. For the others,
  // an opened level's free reward is enough, while its paid reward also needs the paid pass.
  for (auto& level : levels) {
    // What the last level pays can be earned again and again; the server counts how often it waits.
    if (level == levels.back())
      waits |= info->IsOpenPaidPass && info->IsOpened(static_cast<int>(levels.size()) - 1) &&
               level->RepeatRewardCount > 0;
    else if (info->IsOpened(level->Level))
      waits |= level->IsReward() || (info->IsOpenPaidPass && level->IsRewardPaid());
  }
  // Once the pass has run out, the badge goes dark even if rewards are still waiting.
  Set(E_AlertType::SeasonPass, waits && info->RemainTime > ServerTime::NowDateTime());
}

// Adds or removes just this item's key and doesn't clear the set, because other items keep theirs
// in the same kind. A missing item counts as none held.
void GameRedDotManager::UpdateItem(E_ItemType item) {
  auto held = UserItemUseCase().GetModel(item);
  if (held && held->Count > 0)
    Add(E_AlertType::Item, EnumName(item));
  else
    Remove(E_AlertType::Item, EnumName(item));
}

// Lit before the purchase by an offer, and after it by a day that can be collected.
void GameRedDotManager::UpdateStarterPackage() {
  Set(E_AlertType::StarterPackage,
      ShopUseCase().HasOffer(ShopMenuType::Beginner) || WaitsForAttendance(AttendanceType::ProductBeginner));
}

void GameRedDotManager::UpdateEvent100Day() {
  auto type = AttendanceType::CelebrationPackage;
  // Counts the celebration packages that still run, as each takes up a place. With two running and
  // two places, a further offer doesn't light the badge, but a day to collect still does.
  auto running = std::ranges::count_if(GameDataManager::Instance().AttendanceData,
                                       [&](auto& book) { return book.Type == type && !book.IsOver(); });
  bool hasPlace = running < CelebrationPlaces;  // for the next offer
  Set(E_AlertType::Event100Day,
      (hasPlace && ShopUseCase().HasOffer(ShopMenuType::CelebrationPackage)) || WaitsForAttendance(type));
}

// Lit when the newest mail's index is above the saved one, such as 120 against 118, or when
// MailRewardCount is above 0, even if no newer mail has come.
void GameRedDotManager::UpdateMail(int64_t newestMail) {
  Set(E_AlertType::Mail, UserGameSaveData::Instance().LastMailIdx < newestMail ||
                             GameDataManager::Instance().MailRewardCount > 0);
}

}  // namespace Korvane
