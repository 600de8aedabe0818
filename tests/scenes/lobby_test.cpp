/*
 * Checks the lobby from two sides: what its refresh brings from the test server into the client's
 * data, and what the screen makes of such data. On the first side a test usually signs in, logs
 * in, changes the server's account and then awaits UpdateLobbyInfoAsync, so that the change can
 * only have come with the refresh. On the second side LobbyTest fills the repositories by hand,
 * opens the scene and calls its methods directly. Much of the state is in singletons and outlives
 * a screen, which is why that fixture resets it at the end.
 */
#include "api/account_test.h"
#include "engine/templates/scene_file.h"
#include "framework/data/assets/asset_services.h"
#include "scenes/events/event_tabs.h"
#include "scenes/lobby/lobby_scroll_view.h"
#include "scenes/lobby/lobby_use_case.h"
#include "scenes/lobby/sc_lobby_presenter.h"
#include "support/interface_test.h"
#include "support/slow_loader.h"
#include "support/temp_folder.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {
namespace {

// ── The account ──

class LobbyRefreshTest : public AccountTest {};

TEST_F(LobbyRefreshTest, BringsTheWholeAccountUpToDate) {
  SetConfig("DefaultLobbyRevenant", "", 1);
  rows.Add<EventMaster>({.Id = 7, .EventType = "EventStory", .EventNameKey = "A story"});
  rows.Add<ShopProductBuffMaster>({.id = 1, .ProductID = 9, .ElixirMaxCount = 5, .Enable = true});
  rows.Add<ShopProductBuffMaster>({.id = 2, .ProductID = 10, .ElixirMaxCount = 40, .Enable = true});
  rows.Add<ShopProductBuffMaster>({.id = 3, .ProductID = 11, .ElixirMaxCount = 80, .Enable = true});
  rows.Add<AdventureMaster>({.id = 1, .WorldID = 100});
  SignIn();
  Await(LoginUseCase::LoginAsync());
  // Changed only after the login, so the values checked below must come from the refresh.
  account().Memberships = {{.ProductId = 9, .ProductKeyName = "Pass"}, {.ProductId = 10}};
  account().Goods.Coin = 77;

  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  auto user = UserDataUseCase().GetModel();
  EXPECT_EQ(user->Gold, 77);
  EXPECT_EQ(user->ShowwindowHeroGroupKey, 1);
  ASSERT_EQ(user->Events.size(), 1u);
  EXPECT_EQ(user->Events[0]->Master->EventNameKey, "A story");
  ASSERT_EQ(user->Memberships.size(), 2u);
  EXPECT_FALSE(user->Memberships[0]->IsShowReward);
  // Products 9 and 10 are held, so their 5 and 40 are added to the 12. Product 11 isn't, and its
  // 80 stays out.
  EXPECT_EQ(UserRecoveryUseCase().GetModel(AdmissionTicketType::Elixir)->MaxPoint, 12 + 5 + 40);
  EXPECT_EQ(user->Adventure, nullptr) << "its world isn't cleared";
}

TEST_F(LobbyRefreshTest, AnEventWithoutAnEndGoesOn) {
  rows.Add<EventMaster>({.Id = 7, .EventType = "RevenantRegular"});
  SignIn();
  Await(LoginUseCase::LoginAsync());
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  auto event = UserDataUseCase().GetModel()->GetEvent(EventType::RevenantRegular);
  ASSERT_TRUE(event);
  // No EndDate was given, and that must not be read as a date long past.
  EXPECT_FALSE(EventTerms::Of(*event).HasEnded());
}

TEST_F(LobbyRefreshTest, ADayThatHasBegunSinceTheLoginBringsNewEntries) {
  SignIn();
  Await(LoginUseCase::LoginAsync());
  server->PassTime(TimeSpan::FromDays(1));
  // Server and client keep separate clocks. PassTime moves only the server's, so the client's has
  // to be set after it.
  ServerTime::SetNow(server->Now().Ticks);
  auto user = UserDataUseCase().GetModel();
  // Makes sure that the entries are really due for renewal, or the last check could pass without
  // the refresh having done anything.
  ASSERT_LE(user->WorldChallengeInitRemainDateTime(), ServerTime::NowDateTime());
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  EXPECT_GT(user->WorldChallengeInitRemainDateTime(), ServerTime::NowDateTime());
}

TEST_F(LobbyRefreshTest, WhatTheServerTakesBackWithADayIsGone) {
  SignIn();
  account().ClearedWorlds = {101, 102};
  Await(LoginUseCase::LoginAsync());
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  account().ClearedWorlds = {101};
  account().Items = {{.ItemId = 2, .Amount = 3}};
  server->PassTime(TimeSpan::FromDays(1));
  ServerTime::SetNow(server->Now().Ticks);
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  // World 102 is no longer in the server's answer, so the refresh has to replace the worlds and
  // not merely add to them.
  EXPECT_EQ(RepositoryMain::Instance().WorldInfo.GetAll().size(), 1u);
  EXPECT_EQ(UserItemUseCase().GetModel(2)->Count, 3);
}

// Lessons lead away from the first visits of all.
TEST_F(LobbyRefreshTest, GiftsWaitForAVisitThatShowsThem) {
  SignIn();
  Await(LoginUseCase::LoginAsync());
  account().Memberships = {{.ProductId = 9, .NowStep = 2, .RemainStep = 5}};
  account().DueRewards = {11};
  auto& gifts = GameDataManager::Instance().AttendanceReward;
  // Fetches the model anew at each call, so it sees what the latest refresh has set.
  auto isToShow = [] { return UserDataUseCase().GetModel()->Memberships.at(0)->IsShowReward; };
  // Two visits go by without anyone taking the gifts. They have to be kept, but the second visit
  // mustn't add them again, so there is still one.
  for (auto* visit : {"the first", "the second"}) {
    Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
    EXPECT_EQ(gifts.size(), 1u) << visit;
    EXPECT_TRUE(isToShow()) << visit;
  }
  // Does what a visit that shows the gifts would do. After that a refresh may neither bring them
  // back nor leave the membership marked.
  gifts.clear();
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  EXPECT_TRUE(gifts.empty());
  EXPECT_FALSE(isToShow());
}

// A purchase reads the news, and the player sleeps before it has come.
TEST_F(LobbyRefreshTest, AVisitThatANightOvertakesLeavesTheNextOneAlone) {
  SignIn();
  Await(LoginUseCase::LoginAsync());
  // Not awaited, so this visit is still under way when the day changes and the next one starts.
  auto evening = ScLobbyUseCase::UpdateLobbyInfoAsync();
  server->PassTime(TimeSpan::FromDays(1));
  ServerTime::SetNow(server->Now().Ticks);
  auto today = ServerTime::NowDateTime();
  auto morning = ScLobbyUseCase::UpdateLobbyInfoAsync();
  Await(evening);
  // While the morning's visit is still running, the end of the evening's must not have set
  // EnterLobbyTime. Once the morning's is done it has set the time itself, and there is nothing
  // left to tell apart.
  if (!morning.Done())  // which is rarely the first to end
    EXPECT_EQ(ServerTime::EnterLobbyTime, DateTime()) << "no call of the morning's asks for the day";
  Await(morning);
  EXPECT_GE(ServerTime::EnterLobbyTime, today);
}

TEST_F(LobbyRefreshTest, TwoFestivalsAtOnceHaveTheirOwnShops) {
  rows.Add<EventMaster>({.Id = 4, .EventType = "RevenantRegular", .ProductTargetID = 41});
  rows.Add<EventMaster>({.Id = 5, .EventType = "RevenantRegular", .ProductTargetID = 51});
  rows.Add<ShopProductInfoMaster>(
      {.id = 401, .TapMenuID = 41, .ConditionType = "None", .GoodsType = "Coin", .Enable = true});
  rows.Add<ShopProductInfoMaster>(
      {.id = 501, .TapMenuID = 51, .ConditionType = "None", .GoodsType = "Coin", .Enable = true});
  SignIn();
  Await(LoginUseCase::LoginAsync());
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  Scenes::Create("Test");
  for (auto& event : UserDataUseCase().GetModel()->Events) {
    auto terms = EventTerms::Of(*event, 0, ShopMenuType::RevenantRegular);
    Await(Object::Create("Shop").Add<EventShopTab>().InitializeAsync(terms));
    ASSERT_EQ(terms.Products().size(), 1u);
    // Event 4 leads through menu 41 to product 401 and event 5 through menu 51 to 501, hence id *
    // 100 + 1. Goods from the other event's menu would break either this or the count of one.
    EXPECT_EQ(terms.Products()[0]->Product->ProductId, event->id * 100 + 1);
  }
  Scenes::Clear();
}

TEST_F(LobbyRefreshTest, AnEventOffersNoGoodsWhoseSaleHasEnded) {
  ServerTime::SetNow(DateTime::Of(2024, 5, 6).Ticks);
  // Held by a shared pointer, so that the loop below can change the end of the sale in the product
  // already handed over.
  auto gift = std::make_shared<ShopProductPacket>(ShopProductPacket{.ProductId = 1, .MaxBuyCount = 1});
  ShopUseCase().Update({.TabMenuType = ShopMenuType::Bingo, .Product = gift});
  DataEvent bingo;
  bingo.EventType = EventType::Bingo;
  for (bool hasEnded : {false, true}) {
    // 0 stands for a sale without an end. The other case ends at this very moment, which already
    // counts as over.
    gift->SaleEndTime = hasEnded ? ServerTime::Now() : 0;
    EXPECT_EQ(bingo.IsRedDot(), !hasEnded);
    EXPECT_EQ(EventTerms::Of(bingo, 0, ShopMenuType::Bingo).Products().empty(), hasEnded);
  }
}

// The server lists it for some days more, for what is still to be exchanged.
TEST_F(LobbyRefreshTest, ABingoThatFollowsOnAnotherIsPlayedAtOnce) {
  rows.Add<BingoMaster>({.Id = 1, .TileRewardGroupID = "1", .LineRewardGroupID = "1"});
  rows.Add<BingoRewardMaster>({.Id = 1, .RewardGroupID = 1, .Index = 1, .RewardGroupKey = 10});
  SetConfig("BingoConfig", R"({"MaxTileOpenCount":10,"RewardExpireDays":7})");
  SignIn();
  Await(LoginUseCase::LoginAsync());
  // Counts from the server's time at the moment of the call, so both events are laid out around
  // the same day.
  auto day = [&](int days) { return server->Now().AddDays(days).Format("yyyy-MM-dd HH:mm:ss"); };
  rows.Add<EventMaster>({.Id = 4, .EventType = "Bingo", .StartDate = day(-1), .EndDate = day(1)});
  rows.Add<EventMaster>({.Id = 5, .EventType = "Bingo", .StartDate = day(1), .EndDate = day(9)});
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  auto& board = GameDataManager::Instance().BingoGameData;
  ASSERT_TRUE(board);
  // Marks the old board on the client and on the server, so tiles that were wrongly carried over
  // would show, whichever side they came from.
  board->TileOpened = account().Bingo->TileOpened = "1;2";

  // Two days on, event 4 has been over for a day and event 5 has been running for one. Both are
  // still listed, and GetEvent has to choose the running one.
  server->PassTime(TimeSpan::FromDays(2));
  ServerTime::SetNow(server->Now().Ticks);
  Await(ScLobbyUseCase::UpdateLobbyInfoAsync());
  auto user = UserDataUseCase().GetModel();
  ASSERT_EQ(user->Events.size(), 2u);
  EXPECT_EQ(user->GetEvent(EventType::Bingo)->id, 5);
  // The board is a reference to the manager's own pointer, so it shows whatever the refresh has
  // put there, and that has to be checked again before use.
  ASSERT_TRUE(board);
  EXPECT_EQ(board->TileOpened, "");
}

// ── The screen ──

class LobbyTest : public InterfaceTest {
 protected:
  TempFolder _files{"sandbox/content"};

  LobbyTest() {
    SaveDataManager::SetCrypto("MDEyMzQ1Njc4OWFiY2RlZg==", {});
    SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
    // Level 5 and world 20 are what the conditions given to Unlock are measured against in the
    // tests below.
    RepositoryMain::Instance().User.Set({.Level = 5});
    GameDataManager::Instance().Initialize();
    GameDataManager::Instance().LastClearGloomriftWorldId = 20;
  }
  ~LobbyTest() override {
    // The screens go first, while the data they may still look at is there. The rest would
    // otherwise be carried into the next test.
    Scenes::Clear();
    RepositoryMain::Reset();
    GameDataManager::Instance() = {};
    Preferences::DeleteAll();
  }
  // Rows that the scene reads while it opens have to be added before this call. The presenter
  // lives until the scenes are cleared.
  ScLobbyPresenter& Open() {
    auto loading = LoadScene("ScLobby");
    Loop::Run(0.1);
    loading.Get();
    return *Object::FindAll<ScLobbyPresenter>(true).front();
  }
  // The doubled braces come out as single ones: level 1 and world 20 give
  // {"AccountLevel":1,"WorldID":20}. Each row gets the next id, so several can be added in one
  // test.
  void Unlock(std::string key, int level, int world) {
    rows.Add<GlobalConfigMaster>(
        {.id = ++_ids,
         .Key = key,
         .ValueString = fmt::format(R"({{"AccountLevel":{},"WorldID":{}}})", level, world)});
  }

  MasterRows rows;

 private:
  int _ids = 0;
};

TEST_F(LobbyTest, ButtonsAppearAsThePlayerGetsOn) {
  Unlock("Level", 5, 0);
  Unlock("LaterLevel", 6, 0);
  Unlock("World", 1, 20);
  Unlock("LaterWorld", 1, 21);
  auto& menu = Open()._view->SideMenuView();
  // Just reaching the level or the world is enough, and one more than the player has is too much.
  // All four keys use the same button, so each call has to show or hide it whatever the last one
  // did.
  for (auto [key, isShown] :
       {std::pair("Level", true), {"LaterLevel", false}, {"World", true}, {"LaterWorld", false}}) {
    menu.SetLobbyIconOpen(*menu._mailButton, key, true);
    EXPECT_EQ(menu._mailButton->Host().ActiveSelf(), isShown) << key;
  }
  // A key without a row sets no condition, so its button is shown.
  menu.SetLobbyIconOpen(*menu._storyButton, "NoRow", true);
  EXPECT_TRUE(menu._storyButton->Host().ActiveSelf());
}

TEST_F(LobbyTest, ALevelGainedInTheLobbyOpensItsButtonAtOnce) {
  Unlock("LobbyButtonSeasonPass", 6, 0);
  Unlock("LobbyButtonMail", 1, 0);
  auto& lobby = Open();
  auto& menu = lobby._view->SideMenuView();
  // Puts the mail button among those that wait for their animation. Its level is long reached, yet
  // the check below must leave it hidden.
  menu.ActivateButtons = {menu._mailButton};
  menu._mailButton->Host().SetActive(false);
  // The lobby stays open while the level rises, so the button for level 6 has to follow from
  // CheckGuideMission alone.
  for (int level : {5, 6}) {
    RepositoryMain::Instance().User.Set({.Level = level});
    lobby.CheckGuideMission();
    EXPECT_EQ(menu._seasonPassButton->Host().ActiveSelf(), level == 6);
  }
  EXPECT_FALSE(menu._mailButton->Host().ActiveSelf()) << "it waits for its animation";
}

TEST_F(LobbyTest, AnnouncesOnlyWhatWasReachedJustNow) {
  Unlock("NavBarWorld", 5, 20);
  Unlock("LobbyButtonMail", 4, 20);
  Unlock("LobbyButtonEvent", 5, 0);
  Unlock("LobbyButtonStory", 6, 20);
  Unlock("LobbyButtonMission", 5, 19);
  // Only a condition on world 20, the one cleared last, is news, provided the level is reached as
  // well. The event asks for no world, the mission for an earlier one and the story for a higher
  // level. The expected order is also not that in which the rows were added.
  EXPECT_THAT(ScLobbyPresenter::CheckOpenNewLobby(), testing::ElementsAre("LobbyButtonMail", "NavBarWorld"));
  UserGameSaveData::Instance().AnnouncedContents = {"LobbyButtonMail"};
  EXPECT_THAT(ScLobbyPresenter::CheckOpenNewLobby(), testing::ElementsAre("NavBarWorld")) << "once is enough";
}

TEST_F(LobbyTest, TheGuideShowsTheNextStepUntilAllAreDone) {
  struct Step {
    int id, group, order;
  };
  // Ids and order differ on purpose: within group 2, step 3 comes before step 2.
  for (auto [id, group, order] : {Step{1, 1, 1}, {2, 2, 2}, {3, 2, 1}, {4, 6, 1}})
    rows.Add<GuideMissionMaster>(
        {.id = id, .GroupNo = group, .Order = order, .NameKey = fmt::format("Step {}", id)});
  auto& lobby = Open();
  auto& button = *lobby._view->_staterGuide;
  auto set = [](std::vector<MissionStateType> states) {
    std::vector<MissionEntity> missions;
    for (auto state : states) {
      // The place in the list gives the id, so the first state belongs to step 1.
      int id = static_cast<int>(missions.size()) + 1;
      missions.push_back(
          {.MissionIdx = id, .MissionId = id, .MissionType = MissionType::Guide, .State = state});
    }
    RepositoryMain::Instance().Mission.Set(missions);
  };
  using enum MissionStateType;
  struct Case {
    std::vector<MissionStateType> states;
    const char* text;
    bool isMarked;
  };
  // The guide stays with the first step whose reward hasn't been received, even if a later one is
  // complete. So step 1 comes first, then 3, then 2, and only step 2 is marked, as it is complete
  // when its turn comes.
  for (auto& [states, text, isMarked] :
       {Case{{Progress, Complete, Progress, Progress}, "Step 1", false},
        {{ReceivedReward, Complete, Progress, Progress}, "Step 3", false},
        {{ReceivedReward, Complete, ReceivedReward, Progress}, "Step 2", true}}) {
    set(states);
    lobby.CheckGuideMission();
    EXPECT_EQ(button.itemDesc->text, text);
    EXPECT_EQ(button.redDot->ActiveSelf(), isMarked);
    EXPECT_TRUE(button.Host().ActiveSelf());
  }
  set({ReceivedReward, ReceivedReward, ReceivedReward, Progress});
  lobby.CheckGuideMission();
  EXPECT_FALSE(button.Host().ActiveSelf()) << "the guide has no sixth step";
  set({ReceivedReward, ReceivedReward, ReceivedReward, ReceivedReward});
  lobby.CheckGuideMission();
  EXPECT_FALSE(button.Host().ActiveSelf());
  // With all rewards received the guide is over, not just hidden as in the case before.
  EXPECT_FALSE(GameDataManager::Instance().IsGuideMission);
}

TEST_F(LobbyTest, TheHeroWhoWasChosenLastGoesOnAdventures) {
  AssetServices::Loader = std::make_shared<SlowLoader>("Spine/Character/Prefab/Spine_Doran");
  // The loader is static and would stay in place for later tests if this one were left early.
  auto reset = Finally([] { AssetServices::Loader = nullptr; });
  for (auto [id, name] : {std::pair(1, "Aster"), {2, "Doran"}}) {
    rows.Add<RevenantMaster>({.id = id, .GroupKey = id, .Name = name, .Icon = name});
    rows.Add<HeroSkinMaster>({.id = id, .HeroGroupKey = id, .Spine = std::string("Spine_") + name});
  }
  auto& view = *Open()._view;
  auto user = UserDataUseCase().GetModel();
  // Doran is chosen first and Aster last, with neither awaited. Both calls get the same user,
  // whose key changes while the first may still be loading.
  for (int hero : {2, 1}) {
    user->ShowwindowHeroGroupKey = hero;
    view.ChangeLobbyCharacterAsync(user).Forget();
  }
  Loop::Run(3);
  EXPECT_THAT(view.SideMenuView()._adventureButton->itemIcon->sprite->Name(), testing::HasSubstr("Aster"));
}

// ── Pages side by side ──

TEST_F(LobbyTest, PagesFollowTheFingerAndComeToRest) {
  auto& view = Element("View", canvas, {0, 0}, {1000, 1000});
  auto& content = Element("Content", &view, {1000, 0}, {3000, 1000});
  content.Add<HorizontalLayoutGroup>().fitWidth = true;
  auto& item = Element("Page", &view, {0, 0}, {1000, 1000});
  auto& page = item.Add<LobbyScrollViewMainItem>();
  page._verticalScroll = item.Add<ScrollView>();
  page._dragEventHandler = item.Add<UIDragEventHandler>();
  // The page only serves as the pattern for the list of items below and isn't to be seen itself.
  item.SetActive(false);
  auto& scroll = view.Add<ScrollView>();
  scroll.content = *content.Rectangle();
  auto& host = Object::Create("Pages", canvas);
  // Stays inactive until its fields are set, so that whatever runs on activation finds them
  // filled.
  host.SetActive(false);
  auto& pages = host.Add<LobbyScrollViewMain>();
  pages._scrollView = scroll;
  pages._gridRoot = content.Get<HorizontalLayoutGroup>();
  pages._items = {page, page, page};
  pages._menuButtons.clear();
  host.SetActive(true);
  Loop::Run(0.1);

  // Three pages of 1000 in a view of 1000 leave 2000 to scroll, so the pages rest at 0, 50 and
  // 100. Rounding removes the small remainders of the motion.
  auto shown = [&] { return std::lround(scroll.HorizontalPosition() * 100); };
  pages.Snapping(1, 0);
  Loop::Run(1);
  EXPECT_EQ(shown(), 50);
  auto middle = CenterOf(view);
  // A drag straight up or down belongs to the page's own scrolling and mustn't move the pages
  // sideways.
  Drag(middle, middle + glm::vec2(0, 300));
  Loop::Run(1);
  EXPECT_EQ(shown(), 50) << "that was for the page itself";
  // 300 of 2000 is 15 hundredths, so the content gets to about 65 while it is dragged. The check
  // asks for just over 55, then for the way back to the middle.
  Drag(middle, middle - glm::vec2(300, 0), 100);
  EXPECT_GT(shown(), 55);
  Loop::Run(1);
  EXPECT_EQ(shown(), 50) << "too slow and too short for the next page";
  // Farther, and with 4 instead of 100 as the last argument a quick flick, which is enough to turn
  // to the last page.
  Drag(middle, middle - glm::vec2(400, 0), 4);
  Loop::Run(1);
  EXPECT_EQ(shown(), 100);
  // An index past the end is brought back to the last page, which is 2 of 0 to 2.
  pages.Snapping(7, 0);
  EXPECT_EQ(pages.CurrentIndex(), 2);
}

}  // namespace
}  // namespace Korvane
