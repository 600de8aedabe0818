/*
 * Lets a test play the client against a game server and then compares the accounts of both sides.
 * The constructor fills the tables and the beginnings of the account, so they are there when Enter
 * signs in; Enter logs in and stores the lobby's reply; the test acts; ExpectSameAccount compares.
 * The members user and elixir stand for what the header shows. They are null until Enter has run,
 * and the header's hooks read them. Much of the client's state is global, so the destructor puts
 * it back for the next test.
 */
#pragma once

#include <fmt/ranges.h>

#include "api/common/reply_steps.h"
#include "api/user/login_use_case.h"
#include "engine/io/preferences.h"
#include "framework/data/config/server_time.h"
#include "framework/data/save/save_data.h"
#include "master/equip_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "support/game_server_test.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/state/game_data_manager.h"

// The client's account beside the game server's. After whatever the player does, both must be the same:
//
//   Enter();
//   Await(Hero::Lock::UseCase::ConnectAsync(Hero(0)));
//   ExpectSameAccount();
class AccountTest : public GameServerTest {
 protected:
  AccountTest() {
    using namespace Korvane;
    Tarsel::SaveDataManager::SetCrypto("MDEyMzQ1Njc4OWFiY2RlZg==", {});
    Tarsel::SaveDataManager::SetSerializer(std::make_shared<Tarsel::ObjectJsonSerializer>());
    engine::Preferences::Reload();
    SetConfig("WorldResetTime", "00:00:00");
    // Only the first element spells out its type, since none can be deduced from the bare braces
    // after it. Rewards and beginnings below refer to these ids.
    for (auto [id, type] : {std::pair(1, "Coin"), {2, "Material"}, {3, "AccountExp"}, {4, "Moonstone"}})
      rows.Add<ItemMaster>({.id = id, .ItemType = type});
    // The fixture's only ticket. ExpectSameAccount relies on that when it takes the server's first
    // ticket for the elixir.
    rows.Add<AdmissionTicketMaster>({.Id = 1,
                                     .TicketType = "Elixir",
                                     .MaxCount = 12,
                                     .ChargingTime = 600,
                                     .DailyBuyLimitCount = 2,
                                     .BuyChargeValue = 6,
                                     .Price = 10});
    // Both kinds of things can reach a second grade.
    rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    // The passes add the heroes 11 and 12 and the pieces 51 and 52. A shared GroupKey, 1 for the
    // heroes and 5 for the pieces, makes the two rows grades of the same thing.
    for (int grade : {1, 2}) {
      rows.Add<RevenantMaster>({.id = 10 + grade,
                                .GroupKey = 1,
                                .Rarity = "SR",
                                .Grade = grade,
                                .MaxLevel = 10,
                                .TagSkill = "Dash"});
      rows.Add<EquipMaster>({.id = 50 + grade,
                             .GroupKey = 5,
                             .Rarity = "N",
                             .Grade = grade,
                             .EquipType = "Hat",
                             .LevelGroupKey = 5,
                             .MaxLevel = 10});
    }
    // Set 10: coins, two pieces of material, and experience that reaches the next level, which pays set 11.
    rows.Add<RewardMaster>(
        {.Id = 1, .GroupKey = 10, .AssetId = 1, .RewardType = "Goods", .param2 = 5, .param3 = 5});
    rows.Add<RewardMaster>(
        {.Id = 2, .GroupKey = 10, .AssetId = 2, .RewardType = "Item", .param2 = 2, .param3 = 2});
    // 15 is more than the 10 that a level asks for in the table below, so a new account gets past
    // its first level.
    rows.Add<RewardMaster>(
        {.Id = 3, .GroupKey = 10, .AssetId = 3, .RewardType = "Exp", .param2 = 15, .param3 = 15});
    rows.Add<RewardMaster>(
        {.Id = 4, .GroupKey = 11, .AssetId = 1, .RewardType = "Goods", .param2 = 100, .param3 = 100});
    for (int level : {1, 2, 3, 4})
      rows.Add<UserLevelTableMaster>({.Level = level, .GainExp = 10, .RewardGroup = 11});
    Begin("Goods", "Coin", "1000");
    Begin("Goods", "Moonstone", "1000");
    Begin("Goods", "Onyx", "1000");
    Begin("Goods", "Karma", "1000");
    Begin("Item", "2", "100");
    // Three of each, so that a test can use several at once: Hero(0) to Hero(2), and Piece(0) to
    // Piece(2).
    for (int i = 0; i < 3; ++i) Begin("Revenant", "11", "1");
    for (int i = 0; i < 3; ++i) Begin("Equipment", "51", "1");

    // The hooks read the members at each call, so they see what Enter puts there later. They hold
    // a pointer to this fixture and must not outlive it.
    Korvane::GetHeaderUserModel = [this] { return user; };
    Api::GetHeaderRecoveryModel = [this] { return elixir; };
  }
  ~AccountTest() override {
    // Replaced first, as the hooks set by the constructor would otherwise point to a fixture that
    // is gone.
    Korvane::GetHeaderUserModel = [] { return Korvane::UserDataUseCase().GetModel(); };
    Api::GetHeaderRecoveryModel = [] { return nullptr; };
    Korvane::RepositoryMain::Reset();
    // An empty object is assigned because Initialize would carry rewards that still wait to be
    // shown into the next test.
    Korvane::GameDataManager::Instance() = {};
  }
  // Something that the account has from its beginning.
  void Begin(const char* type, const char* what, const char* amount) {
    // The id counts up from 1, so each call adds a row of its own, also for the same thing twice.
    rows.Add<Korvane::AccountInitialRewardMaster>(
        {.Id = ++_beginnings, .RewardType = type, .param1 = what, .param2 = amount});
  }

  // As the title and the lobby do it.
  void Enter() {
    SignIn();
    engine::Await(Korvane::LoginUseCase::LoginAsync());
    auto lobby = Call(Api::User::Lobby::Request());
    // Taken after the login. The lobby's events and goods then go into this same object, so the
    // header's model has them too.
    user = Korvane::UserDataUseCase().GetModel();
    for (auto& event : lobby->EventList) {
      // The lobby sends plain packets, but the account holds DataEvent. Assigning through the base
      // fills the packet's part and leaves the rest at its defaults.
      auto held = std::make_shared<Korvane::DataEvent>();
      static_cast<Korvane::EventPacket&>(*held) = event;
      user->UpdateEvents(held);
    }
    Api::StoreAccount(*user, std::make_shared<Korvane::GoodsBagPacket>(lobby->GoodsBag));
    for (auto& ticket : lobby->AdmissionTickets)
      Api::StoreTicket(std::make_shared<Korvane::AdmissionTicketPacket>(ticket));
    // Comes after the loop, which stores the tickets that the model is read from.
    elixir = Korvane::UserRecoveryUseCase().GetModel(Korvane::AdmissionTicketType::Elixir);
  }
  engine::Shared<Korvane::UserCharacterModel> Hero(size_t index) {
    // The index counts in the server's list, and the hero's unique id then finds the client's
    // model. An index past the end throws.
    return Korvane::UserCharacterUseCase().GetModel(account().Heroes.at(index).RevenantIdx);
  }
  engine::Shared<Korvane::UserEquipModel> Piece(size_t index) {
    return Korvane::UserEquipUseCase().GetModel(account().Equipment.at(index).EquipmentIdx);
  }

  // What the client has stored, and what its header shows, against the server's account.
  void ExpectSameAccount() {
    auto stored = Korvane::UserDataUseCase().GetModel();
    auto& mine = *stored;
    auto& info = account().Info;
    // A reply that reaches the store but not the header's model, or the other way round, fails
    // here. Enter must have run, as user is dereferenced.
    for (auto* shown : {&mine, user.get()}) {
      EXPECT_EQ(Balances(*shown), engine::ToJson(account().Goods));
      EXPECT_EQ(std::pair(shown->Level, shown->Exp), std::pair(int{info.Level}, info.Exp));
    }
    EXPECT_EQ(mine.UserName(), info.Nickname);
    EXPECT_EQ(engine::ToJson(mine.RevenantCollection), engine::ToJson(account().HeroBook));
    EXPECT_EQ(std::pair(mine.LastCompleteMainStoryId, mine.LastCompleteEventStoryId),
              std::pair(info.CompletedMainStoryId, info.CompletedEventStoryId));
    for (auto& item : account().Items) {
      auto held = Korvane::RepositoryMain::Instance().Item.Get(item.ItemId);
      // The client need not keep an entry for an item that is used up: a missing one equals an
      // amount of 0.
      EXPECT_EQ(held ? held->Count : 0, item.Amount) << "item " << item.ItemId;
    }
    // Each hero and piece becomes a line of text, and the lines are compared in any order, so a
    // failure shows readable differences. Both kinds share the two lists.
    std::vector<std::string> held, expected;
    for (auto& hero : Korvane::RepositoryMain::Instance().Character.GetAll())
      held.push_back(Line(hero->Uid, hero->RevenantId, hero->Level, hero->IsLock, WornBy(*hero)));
    for (auto& hero : account().Heroes) {
      // The server notes the wearer at the piece, while the client's hero lists its pieces.
      // Gathering them per hero checks that both directions agree.
      std::set<int64_t> worn;
      for (auto& piece : account().Equipment)
        if (piece.RevenantIdx == hero.RevenantIdx) worn.insert(piece.EquipmentIdx);
      expected.push_back(Line(hero.RevenantIdx, hero.RevenantId, hero.Level, hero.IsLock, worn));
    }
    for (auto& piece : Korvane::RepositoryMain::Instance().Equip.GetAll())
      held.push_back(Line(piece->Uid, piece->EquipId, piece->Level, piece->IsLock, {piece->RevenantIdx},
                          engine::ToJson(piece->Options)));
    for (auto& piece : account().Equipment)
      expected.push_back(Line(piece.EquipmentIdx, piece.EquipmentId, piece.Level, piece.IsLock,
                              {piece.RevenantIdx}, engine::ToJson(piece.ToEquipOptions())));
    EXPECT_THAT(held, testing::UnorderedElementsAreArray(expected));
    // The client works its points out from the time gone by, so this holds a computed number
    // against the server's.
    if (elixir) EXPECT_EQ(elixir->GetPointByTimeElapsed(), account().Tickets.at(0).Amount);
  }

  std::shared_ptr<Korvane::UserDataModel> user;        // that the header shows
  std::shared_ptr<Korvane::UserRecoveryModel> elixir;  // also

 private:
  static std::string Balances(const Korvane::UserDataEntity& account) {
    // Filled by position, so the order here must follow the packet's members. Both sides then
    // print as the same JSON.
    return engine::ToJson(Korvane::GoodsBagPacket{account.Gold, account.FreeGem, account.PayGem,
                                                  account.Karma, account.MemoryShard, account.OblivionShard});
  }
  static std::set<int64_t> WornBy(const Korvane::UserCharacterEntity& hero) {
    std::set<int64_t> worn(hero.Equips.begin(), hero.Equips.end());
    // An empty slot holds 0, which the server's side doesn't list. The set has merged several
    // empty slots into one 0, so a single erase is enough.
    worn.erase(0);
    return worn;
  }
  static std::string Line(int64_t uid, int id, int level, bool isLock, const std::set<int64_t>& linked,
                          const std::string& options = {}) {
    // A locked hero 11 with uid 7, level 3 and the pieces 21 and 22 gives "7: 11 level 3 locked
    // [21 22] ". The set keeps the linked ids sorted, so the order of the slots doesn't matter.
    return fmt::format("{}: {} level {}{} [{}] {}", uid, id, level, isLock ? " locked" : "",
                       fmt::join(linked, " "), options);
  }

  int _beginnings = 0;
};
