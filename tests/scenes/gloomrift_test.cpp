/*
 * Tests the floor selection of the Gloomrift with its real scene, loaded from the sample content's
 * files but fed with a few rows of its own. Most tests set the player's progress first, then load
 * the scene, run the loop and look at the view's slots, rewards and events. The progress, the save
 * data and the master rows are shared by the whole process, which is why the fixture resets them.
 * The last test needs no scene and checks how a team changes its members.
 */
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/templates/plain.h"
#include "engine/templates/scene_file.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/save/save_data.h"
#include "master/enemy_masters.h"
#include "master/mode_masters.h"
#include "scenes/gloomrift/sc_gloomrift_main_presenter.h"
#include "scenes/team/sc_battle_ready_model.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

// Worlds 1 to 3 are one group, 4 is the next, which was added later. Two stars are worth a reward, and so are nine.
class FloorSelectTest : public InterfaceTest {
 protected:
  TempFolder _files{"sandbox/content"};

  FloorSelectTest() {
    AssetServices::Loader = std::make_shared<ResourcesAssetLoader>(PlainTemplates());
    GameDataManager::Instance().Initialize();
    UserGameSaveData::Instance() = {};
    rows.Add<EnemyMaster>({.Key = "Boss"});
    // Three stages with three stars each make 9, so the second step asks for all that the first
    // group can give.
    rows.Add<GloomriftClearRewardMaster>(
        {.Id = 1,
         .ClearReward =
             R"([{"StackStarPoint":2,"RewardGroupKey":1},{"StackStarPoint":9,"RewardGroupKey":1}])"});
    // Each world is opened by the one before it, and world 1 by 0, which is none. World 4 starts
    // again at index 1 in a group of its own.
    for (int world = 1; world <= 4; ++world)
      rows.Add<WorldMaster>({.World = world,
                             .GroupId = world < 4 ? 1 : 9,
                             .Index = world < 4 ? world : 1,
                             .WorldType = "Gloomrift",
                             .OpenWorldId = world - 1,
                             .NameKey = "World " + std::to_string(world),
                             .DisplayBoss = "Boss",
                             .RewardGroupId = 1,
                             .Difficulty = 1,
                             .identifier = world < 4 ? 1 : 2});
    Tarsel::SaveDataManager::SetCrypto("MDEyMzQ1Njc4OWFiY2RlZg==", {});
    Tarsel::SaveDataManager::SetSerializer(std::make_shared<Tarsel::ObjectJsonSerializer>());
  }
  ~FloorSelectTest() override {
    // The scenes go first, while the loader and the data they were built with are still there. The
    // rest is emptied so that the next test doesn't inherit progress or choices.
    Scenes::Clear();
    AssetServices::Loader = nullptr;
    RepositoryMain::Reset();
    GameDataManager::Instance() = {};
    UserGameSaveData::Instance() = {};
    Preferences::DeleteAll();
  }
  // By default the first and third star are gained, two in all, which is just enough for the first
  // reward.
  static void Clear(int world, std::deque<bool> stars = {true, false, true}) {
    UserWorldInfoUseCase().Set({.WorldId = world, .IsClear = true, .GainStars = std::move(stars)});
  }
  static ScGloomriftMainView& Open() {
    auto loading = LoadScene("ScGloomriftMain");
    // The loading moves on as the loop runs, so it gets a moment before its result is asked for.
    Loop::Run(0.1);
    loading.Get();
    auto& view = *Object::FindAll<ScGloomriftMainView>(true).front();
    // The view is set up by hand for the group of world 1, so a test can watch its events
    // directly.
    view.Initialize(UserWorldInfoUseCase().GetModel(1));
    return view;
  }

  MasterRows rows;
};

TEST_F(FloorSelectTest, SlotsTellWhatIsOpenAndWhatTheStarsAreWorth) {
  Clear(1);
  auto& view = Open();
  std::vector<int> looks, stars, clicked, claimed;
  view.OnClickStage.Subscribe([&](int world) { clicked.push_back(world); }).AddTo(view);
  view.OnClickStarReward.Subscribe([&](auto& reward) { claimed.push_back(reward.Step); }).AddTo(view);
  for (auto& slot : view._stageInfos) {
    looks.push_back(slot->_disableType->CurrentID());
    stars.push_back(slot->etcType->CurrentID());
    slot->Button()->Click();
  }
  // World 1 is cleared, which opens world 2, while world 3 still waits for world 2.
  EXPECT_THAT(looks, ElementsAre(1, 0, 2)) << "cleared, open, locked";
  // Each star is a bit: the first is 1 and the third is 4, together 5.
  EXPECT_THAT(stars, ElementsAre(5, 0, 0)) << "the first and the third";
  // A click on the locked third slot reports 0 instead of its world.
  EXPECT_THAT(clicked, ElementsAre(1, 2, 0));
  EXPECT_THAT(view._starCount->text, testing::StartsWith("2<"));
  for (auto& slot : view._starRewards) slot->Button()->Click();
  // Steps count from 0. Two stars reach the first, the second asks for 9, and the third slot has
  // no step, so it is hidden.
  EXPECT_THAT(claimed, ElementsAre(0)) << "the second needs more, and there is no third";
  EXPECT_FALSE(view._starRewards[2]->Host().ActiveSelf());
}

TEST_F(FloorSelectTest, AFirstClearShowsOnceWhatItHasOpened) {
  Clear(1);
  auto& view = Open();
  // A reference, so that the view's own reset to 0 can be seen here.
  auto& first = GameDataManager::Instance().FirstClearWorldId;
  int ends = 0;
  view.OnFinishOpenStageEffect.Subscribe([&] { ++ends; }).AddTo(view);
  first = 1;
  view.CheckOpenWorldEffect().Forget();
  // The lock of world 2 is still there right after the call, as the loop hasn't run since and the
  // effect has only begun.
  EXPECT_TRUE(view._stageInfos[1]->_lockObj->ActiveSelf()) << "the next world of the group";
  // Reset at once, not when the effect ends, so that another check wouldn't show it again.
  EXPECT_EQ(first, 0);

  // World 3 is the last of its group, so what it opens is world 4 in the next one, and that is
  // told by a window instead of a slot.
  first = 3;
  auto showing = view.CheckOpenWorldEffect();
  Loop::Run(0.5);
  EXPECT_TRUE(view._newNextObj->ActiveSelf()) << "the next group";
  // One of the two showings has ended by now. The other end comes after the click that closes the
  // window.
  EXPECT_EQ(ends, 1);
  view._newNextCloseButton->Click();
  Loop::Run(0.1);
  EXPECT_FALSE(view._newNextObj->ActiveSelf());
  EXPECT_EQ(ends, 2);
  EXPECT_EQ(UserGameSaveData::Instance().gloomriftSelectWorldId, 4) << "and the next visit begins with it";
}

TEST_F(FloorSelectTest, ADifficultyThatHasLostItsFloorsMakesWay) {
  auto& choices = UserGameSaveData::Instance();
  // The rows above all have difficulty 1, so the saved choice of Hard has no floor left to show.
  choices.SetDifficulty(E_WorldType::Gloomrift, E_WorldDifficulty::Hard);
  auto loading = LoadScene("ScGloomriftMain");
  Loop::Run(0.1);
  loading.Get();
  auto& presenter = *Object::FindAll<ScGloomriftMainPresenter>(true).front();
  presenter.InitializeAsync(0).Get();
  EXPECT_EQ(choices.GetDifficulty(E_WorldType::Gloomrift), E_WorldDifficulty::Normal);
}

TEST_F(FloorSelectTest, AHeroHasOnePlaceInATeam) {
  rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
  for (int hero : {1, 2, 3}) {
    rows.Add<RevenantMaster>(
        {.id = hero, .GroupKey = hero, .Rarity = "SR", .MaxLevel = 1, .TagSkill = "Dash"});
    // Uid, hero and group share one number, so the members expected below can be read as heroes.
    UserCharacterUseCase().Set({.Uid = hero, .RevenantId = hero, .GroupKey = hero, .Level = 1});
  }
  auto hero = [](int64_t uid) { return UserCharacterUseCase().GetModel(uid); };
  ScBattleReadyModel team(*WorldMaster::Get(1));
  EXPECT_EQ(team.CurrentTeam().Id, 1) << "a new one";
  // True puts the hero in the first place, false in the second.
  team.ChangeCharacter(hero(1), true);
  team.ChangeCharacter(hero(2), false);
  EXPECT_THAT(team.CurrentTeam().MemberUids(), ElementsAre(1, 2));
  team.SwapCharacter();
  EXPECT_THAT(team.CurrentTeam().MemberUids(), ElementsAre(2, 1));
  // Hero 1 stands in the second place and is now put in the first. He leaves his old place empty,
  // shown as 0, and hero 2 drops out.
  team.ChangeCharacter(hero(1), true);
  EXPECT_THAT(team.CurrentTeam().MemberUids(), ElementsAre(1, 0));
  // One empty place is enough to make the team incomplete.
  EXPECT_FALSE(team.IsComplete());
}

}  // namespace
}  // namespace Korvane
