/*
 * Checks effects, voices and music of the sound manager against a library in which a test sets the
 * length of each sound and the time it takes to load. Effects and music get their settings from
 * master rows where there are any. Music is asked for by group and moves along the links between
 * rows. Many tests make a request while an earlier one still loads, fades or plays, because the
 * latest request has to win. Callbacks note in one list what has ended.
 */
#include "core/sound/sound_manager.h"

#include "engine/reflect/msgpack.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/config.h"
#include "master/text_masters.h"
#include "support/master_rows.h"
#include "support/sound_library.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class SoundManagerTest : public SoundTest {
 protected:
  SoundManagerTest() {
    for (auto* name : {"Touch", "Hit", "Echo", "Boom"})
      library->lengths[fmt::format("Sound/Se/{}", name)] = 0.5f;
    library->lengths["Sound/Voice/jpn/Luna/Luna_Hello"] = 0.5f;
  }
  // A piece without a link loops for ever. One with a link plays once and hands over to that
  // group.
  void Piece(int id, std::string group, std::string file, float length, std::string link = {}) {
    library->lengths["Sound/Bgm/" + file] = length;
    rows.Add<BgmMaster>({.id = id,
                         .BgmGroupKey = group,
                         .File = file,
                         .IsLoop = link.empty(),
                         .Volume = 1,
                         .LinkGroupKey = link});
  }
  // Gives back a callback that adds the name to ended, so a test sees whether it came, and how
  // often.
  std::function<void()> Note(std::string what) {
    return [this, what] { ended.push_back(what); };
  }
  MasterRows rows;
  std::vector<std::string> ended;
};

// The row is found by its key, the sound by its File. "Crash" is heard as "Boom", at the row's
// volume of 0.5 times the caller's 0.5, which is 0.25. Each of the two rows links to the other,
// and the caller must still hear of an end.
TEST_F(SoundManagerTest, ARowSaysHowItsEffectPlaysAndWhatFollows) {
  rows.Add<SoundEffectsMaster>({.id = 1,
                                .SoundKey = "Crash",
                                .File = "Boom",
                                .Loop = 0,
                                .Speed = 1,
                                .LinkedSe = "Rumble",
                                .Volume = 0.5f});
  rows.Add<SoundEffectsMaster>({.id = 2,
                                .SoundKey = "Rumble",
                                .File = "Echo",
                                .Delay = 0.2f,
                                .Loop = 2,
                                .Speed = 1,
                                .LinkedSe = "Crash",
                                .Volume = 1});
  sounds.PlaySe("Crash", {.volumeScale = 0.5f, .onComplete = Note("Crash")});
  EXPECT_THAT(Heard(), ElementsAre("Boom"));
  EXPECT_EQ(Object::FindAnywhere("SoundManager")->GetAll<SoundSource>()[0]->volume, 0.25f);
  EXPECT_TRUE(sounds.IsSePlaying("Crash"));
  Loop::Run(0.6);
  EXPECT_THAT(Heard(), ElementsAre("Echo"));
  Loop::Run(0.5);
  // After 1.1 s "Boom" with its 0.5 s is long over, but the linked effect isn't. The callback
  // waits for it and comes by 1.4 s.
  EXPECT_THAT(ended, IsEmpty());
  Loop::Run(0.3);
  EXPECT_THAT(ended, ElementsAre("Crash"));

  // Looped by the caller, so it would go on until it is stopped.
  sounds.PlaySe("Rumble", {.isLoop = true});
  Loop::Run(0.3);
  sounds.StopSe("Rumble");
  EXPECT_FALSE(sounds.IsSePlaying("Rumble"));
}

// Five requests in one moment make one sound. The next two come about 0.1 s and 0.12 s later, far
// enough from the first to count. All three last 0.5 s and are heard together.
TEST_F(SoundManagerTest, ManyAlikeAtOnceMakeOneSound) {
  for (int i = 0; i < 5; ++i) sounds.PlaySe("Hit");
  EXPECT_THAT(Heard(), ElementsAre("Hit"));
  sounds.PlaySe("Hit", {.delay = 0.1f});
  Loop::Run(0.12);
  sounds.PlaySe("Hit");
  EXPECT_THAT(Heard(), ElementsAre("Hit", "Hit", "Hit"));
}

// The callback must come even without a sound, or a caller waiting for it would hang. The failure
// isn't remembered either: once the library has the file, the same request plays it.
TEST_F(SoundManagerTest, AMissingSoundEndsAtOnceAndMayBeAskedForAgain) {
  sounds.PlaySe("Nothing", {.onComplete = Note("Nothing")});
  Loop::Run(0.1);
  EXPECT_THAT(ended, ElementsAre("Nothing"));
  EXPECT_TRUE(Logged("Check! Sound not found : Sound/Se/Nothing"));
  library->lengths["Sound/Se/Nothing"] = 1;
  sounds.PlaySe("Nothing");
  EXPECT_THAT(Heard(), ElementsAre("Nothing"));
}

// The pattern gives any missing effect the tune "Sound/Tap". It plays under the name asked for, so
// "Bell" is heard either way, and the length of 3 s is what gives the real sound away.
TEST_F(SoundManagerTest, WhatStandsInIsReplacedByTheNextDownload) {
  TempFolder folder;
  Files::Write(folder / "shipped/Resources/Sound/StandIns.json", R"({"Sound/Se/*": "Sound/Tap"})");
  Files::Write(folder / "shipped/Resources/Sound/Tap.tune.json", R"({"voices": [{"notes": "C5"}]})");
  Config::SetInstance(std::make_shared<Config>());
  AssetServices::Bundles = std::make_shared<AssetBundleManager>("http://127.0.0.1:1/", folder / "");
  sounds.PlaySe("Bell");
  EXPECT_THAT(Heard(), ElementsAre("Bell"));
  // The replaced tune has to end before the effect is asked for again.
  Loop::Run(1);
  library->lengths["Sound/Se/Bell"] = 3;
  sounds.PlaySe("Bell");
  EXPECT_EQ(sounds.GetSELength("Bell"), 3);
  // A later one may bring what all before it lacked.
  Files::Write(folder / "assetbundle_info.msgpack", ToMessagePack(AssetBundleList()));
  sounds.PlaySe("Gong");
  Loop::Run(1);
  library->lengths["Sound/Se/Gong"] = 3;
  // Tells the bundle manager of a new list, after which "Gong" must be looked up afresh and not be
  // taken from what was loaded before.
  AssetServices::Bundles->UpdateDownloadInfo(AssetBundleManager::ResourceListName, 1);
  sounds.PlaySe("Gong");
  EXPECT_EQ(sounds.GetSELength("Gong"), 3);
  // Both are static, and the folder behind them goes with this test.
  AssetServices::Bundles = nullptr;
  Config::SetInstance(nullptr);
}

// Loading takes 0.2 s. "Hit" is stopped before it is ready, yet after 0.1 s it still counts as
// loading and its callback is open. After 0.25 s the others play, while "Hit" ends without ever
// being heard.
TEST_F(SoundManagerTest, StopsHoldForWhatStillLoads) {
  library->loadTime = 0.2f;
  sounds.PlaySe("Hit", {.onComplete = Note("Hit")});
  sounds.PlaySe("Touch");
  sounds.PlayVoice("Luna/Luna_Hello");
  sounds.StopSe("Hit");
  Loop::Run(0.1);
  EXPECT_THAT(ended, IsEmpty());
  EXPECT_TRUE(sounds.IsSeLoadingOrPlaying("Hit"));
  Loop::Run(0.15);
  EXPECT_THAT(Heard(), ElementsAre("Touch", "Luna_Hello"));
  EXPECT_THAT(ended, ElementsAre("Hit"));
  EXPECT_TRUE(sounds.IsVoicePlaying("Luna/Luna_Hello"));
  sounds.StopVoice("Luna/Luna_Hello");
  EXPECT_THAT(Heard(), ElementsAre("Touch"));
}

// Once the battle is decided, "Die_Monster" is silent but still reports its end at once.
// "Die_Player_1" is marked as the effect that decides the battle and passes, as do "Victory" and
// "Hit".
TEST_F(SoundManagerTest, ADecidedBattleIsSilentButTheInterfaceIsNot) {
  for (auto* name : {"Die_Monster", "Die_Player_1", "Victory"})
    library->lengths[std::string("Sound/Se/") + name] = 1;
  sounds.IsBattleDecided = [] { return true; };
  sounds.PlaySe("Die_Monster", {.onComplete = Note("Die_Monster")});
  sounds.PlaySe("Die_Player_1", {.decidesBattle = true});
  sounds.PlaySe("Victory");
  sounds.PlaySe("Hit");
  sounds.IsBattleDecided = [] { return false; };
  EXPECT_THAT(Heard(), ElementsAre("Die_Player_1", "Victory", "Hit"));
  EXPECT_THAT(ended, ElementsAre("Die_Monster"));
  sounds.PlaySe("Die_Monster");
  EXPECT_THAT(Heard(), testing::Contains("Die_Monster"));
}

// "Intro" and "Middle" last 2 s each and lead on, "Loop" has no link and repeats. Asking for
// "Boss" again, whether during the first piece or in the last, must not start over, though the
// piece now playing belongs to another group.
TEST_F(SoundManagerTest, MusicFollowsItsLinksAndIsNotDisturbedByItsOwnGroup) {
  Piece(1, "Boss", "Intro", 2, "Fight");
  Piece(2, "Fight", "Middle", 2, "Rage");
  Piece(3, "Rage", "Loop", 2);
  sounds.ProcessBgmGroupKey("Boss", false);
  Loop::Run(2);
  EXPECT_THAT(Heard(), ElementsAre("Intro"));
  sounds.ProcessBgmGroupKey("Boss", false);
  Loop::Run(1.5);
  EXPECT_THAT(Heard(), ElementsAre("Middle"));
  Loop::Run(2);
  EXPECT_THAT(Heard(), ElementsAre("Loop"));
  sounds.ProcessBgmGroupKey("Boss", false);
  // Longer than the 2 s of the piece, so it must have begun anew by itself.
  Loop::Run(3);
  EXPECT_THAT(Heard(), ElementsAre("Loop"));
  sounds.ProcessBgmGroupKey("Unknown", false);
  // "Mute" is no row but a request for silence.
  sounds.ProcessBgmGroupKey("Mute", false);
  Loop::Run(1);
  EXPECT_THAT(Heard(), IsEmpty());
}

// A stop has to reach more than the sound now heard: the linked piece that would follow, a piece
// that is still loading, and the callback of one that never reached its end.
TEST_F(SoundManagerTest, AStopAlsoEndsWhatWouldHaveFollowed) {
  Piece(1, "Boss", "Intro", 2, "Fight");
  Piece(2, "Fight", "Loop", 2);
  sounds.ProcessBgmGroupKey("Boss", false);
  Loop::Run(1);
  sounds.StopBgm();
  Loop::Run(3);
  EXPECT_THAT(Heard(), IsEmpty());

  library->loadTime = 0.2f;
  sounds.PlayBGM("Intro");
  sounds.StopBgm();
  Loop::Run(1);
  EXPECT_THAT(Heard(), IsEmpty());
  // Both load at the same time, and the later request wins.
  sounds.PlayBGM("Intro");
  sounds.PlayBGM("Loop");
  Loop::Run(2);
  EXPECT_THAT(Heard(), ElementsAre("Loop"));
  // Stopped after 1 of its 2 s, so the callback must stay away even 3 s later.
  sounds.PlayBGM("Intro", false, 1, Note("Intro"));
  Loop::Run(1);
  sounds.StopBgm();
  Loop::Run(3);
  EXPECT_THAT(ended, IsEmpty());
}

// 0.2 s are too short for the old music to fade out. Coming back then must bring "Waltz" to the
// ear again, not let it fade to its end because its group was the last one heard.
TEST_F(SoundManagerTest, WhoComesBackWhileTheMusicFadesHearsItAgain) {
  Piece(1, "Lobby", "Waltz", 30);
  Piece(2, "Tower", "March", 30);
  sounds.ProcessBgmGroupKey("Lobby", false);
  Loop::Run(3);
  for (auto* between : {"Tower", "Mute"}) {
    sounds.ProcessBgmGroupKey(between, false);
    Loop::Run(0.2);
    sounds.ProcessBgmGroupKey("Lobby", false);
    Loop::Run(3);
    EXPECT_THAT(Heard(), ElementsAre("Waltz")) << between;
  }
  // Or while it still loads.
  library->loadTime = 0.3f;
  // Three requests within one loading time of 0.3 s: the last one counts, even though the same
  // group was asked for and dropped just before.
  for (auto* group : {"Tower", "Mute", "Tower"}) sounds.ProcessBgmGroupKey(group, false);
  Loop::Run(3);
  EXPECT_THAT(Heard(), ElementsAre("March"));
}

// The story plays a piece directly, without a group. Asking for "Lobby" again must then not be
// taken for a repeated request, although it was the last group asked for.
TEST_F(SoundManagerTest, AfterAStorysOwnMusicThatOfTheSceneComesBack) {
  Piece(1, "Lobby", "Waltz", 30);
  library->lengths["Sound/Bgm/Lament"] = 30;
  sounds.ProcessBgmGroupKey("Lobby", false);
  Loop::Run(3);
  sounds.PlayBGM("Lament");
  Loop::Run(3);
  EXPECT_THAT(Heard(), ElementsAre("Lament"));
  sounds.ProcessBgmGroupKey("Lobby", false);
  Loop::Run(3);
  EXPECT_THAT(Heard(), ElementsAre("Waltz"));
}

TEST_F(SoundManagerTest, MusicFadesToAnotherVolume) {
  sounds.SetBgmVolume(0.8f);
  sounds.SetBgmVolumeFade(0, 0.5f);
  Loop::Run(0.2);
  // Fading evenly from 0.8 to 0 in 0.5 s would leave 0.48 after 0.2 s.
  EXPECT_LT(sounds.GetBgmVolume(), 0.5f);
  // Begins in the middle of the first fade and must replace it, or the volume would still sink to
  // 0. The check below wants exactly 0.8, so a fade has to end on its target.
  sounds.SetBgmVolumeFade(0.8f, 0.2f);
  Loop::Run(0.5);
  EXPECT_EQ(sounds.GetBgmVolume(), 0.8f);
}

}  // namespace
}  // namespace Korvane
