/*
 * Asks CharacterVoiceManager for groups of lines and checks which hero is heard saying what.
 * Master rows decide who may speak, how likely and how often, and a list of bundles on disk
 * decides which lines exist. The fixture answers the manager's questions about heroes and battle
 * time through callbacks, so a test can change both in the middle of a battle. The manager is a
 * singleton and is reset before each test.
 */
#include "core/sound/character_voice_manager.h"

#include "engine/core/random.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/config.h"
#include "support/master_rows.h"
#include "support/sound_library.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class CharacterVoiceTest : public SoundTest {
 protected:
  CharacterVoiceTest() {
    voices = {};
    Config::SetInstance(std::make_shared<Config>());
    AssetBundleList list;
    for (std::string hero : {"Luna", "Sol"}) {
      // Each hero has a bundle of three lines. The list names them with folder and ending, as in
      // "Assets/AssetBundles/Sound/Voice/jpn/Luna/Luna_Hello.wav", while the library knows them by
      // the bare path. All last one second.
      auto& bundle = list[hero == "Luna" ? "sound_voice_jpn_luna" : "sound_voice_jpn_sol"];
      for (auto* line : {"Hello", "Hurt", "Win"}) {
        auto path = fmt::format("Sound/Voice/jpn/{0}/{0}_{1}", hero, line);
        bundle.Assets.push_back("Assets/AssetBundles/" + path + ".wav");
        library->lengths[path] = 1;
      }
    }
    // Written before the bundle manager is made over the same folder. Nothing can be fetched from
    // its address, so this list is all it has to go by.
    Files::Write(_folder / "assetbundle_info.msgpack", ToMessagePack(list));
    AssetServices::Bundles = std::make_shared<AssetBundleManager>("http://127.0.0.1:1/", _folder / "");
    Enter(true);
  }
  ~CharacterVoiceTest() override {
    voices.CleanUp();
    AssetServices::Bundles = nullptr;
    Config::SetInstance(nullptr);
  }
  // The data carries over what was already said in earlier rooms. Null begins with a clean record.
  void Enter(bool isStageStart, std::shared_ptr<CharacterVoiceIgnoreData> data = nullptr) {
    voices.InitializeForBattle({.ControlHero = [] { return "Luna"; },
                                .SubHero = [this] { return partner; },
                                .DeltaTime = [this] { return isPaused ? 0 : Time::Delta(); }},
                               std::move(data), isStageStart);
  }
  // Who said what, after asking for a group.
  std::vector<std::string> Ask(std::string group) {
    voices.PlayAsync(std::move(group)).Forget();
    auto heard = Heard();
    voices.StopAllAsync().Forget();
    Loop::Run(0.1);
    return heard;
  }

  std::string partner = "Sol";
  bool isPaused = false;
  MasterRows rows;
  CharacterVoiceManager& voices = CharacterVoiceManager::Instance();

 private:
  TempFolder _folder;
};

CharacterVoiceMaster Line(std::string group, std::string extension, std::string target) {
  // Counts on through all tests, so no two rows share an id.
  static int id = 0;
  return {.id = ++id,
          .GroupKey = group,
          .SoundKeyExtension = extension,
          .TargetCharacter = target,
          .Probability = 1000};
}

TEST_F(CharacterVoiceTest, TheTargetAndTheChanceDecideWhoSpeaks) {
  rows.Add(Line("Own", "Hello", "PlayerControl"));
  rows.Add(Line("Other", "Hurt", "PlayerPartner"));
  auto never = Line("Never", "Win", "PlayerAll");
  never.Probability = 0;
  rows.Add(never);
  rows.Add(Line("Silent", "Yawn", "PlayerControl"));  // not in the bundle
  EXPECT_THAT(Ask("Own"), ElementsAre("Luna_Hello"));
  EXPECT_THAT(Ask("Other"), ElementsAre("Sol_Hurt"));
  // Asked twenty times, since a small chance could stay silent once by luck.
  for (int i = 0; i < 20; ++i) EXPECT_THAT(Ask("Never"), IsEmpty());
  EXPECT_THAT(Ask("Silent"), IsEmpty());
  // A line that lost the draw or isn't in the bundle is no error. An absent partner and an unknown
  // group are logged, as the checks below show.
  EXPECT_THAT(LogLines(), IsEmpty());
  partner.clear();
  EXPECT_THAT(Ask("Other"), IsEmpty());
  EXPECT_TRUE(Logged("Character Voice playCandidate count zero"));
  EXPECT_THAT(Ask("Unknown"), IsEmpty());
  EXPECT_TRUE(Logged("CharacterVoiceManager PlayAsync invalid groupKey : Unknown"));
}

// Each line has one rule. In the same room none comes back. A new room with the old record frees
// "Room", a new stage with it frees "Stage" too, and "Once" returns only when the record is
// dropped.
TEST_F(CharacterVoiceTest, LinesReturnWhenTheirRulesAllowIt) {
  auto room = Line("Room", "Hello", "PlayerControl"), stage = Line("Stage", "Hurt", "PlayerControl"),
       once = Line("Once", "Win", "PlayerControl");
  room.OncePerRoom = stage.OncePerStage = once.RemoveAfterPlay = 1;
  for (auto& line : {room, stage, once}) rows.Add(line);
  auto spoken = [&] {
    std::string groups;
    for (std::string group : {"Room", "Stage", "Once"})
      if (!Ask(group).empty()) groups += group + " ";
    return groups;
  };
  EXPECT_EQ(spoken(), "Room Stage Once ");
  EXPECT_EQ(spoken(), "");
  // The record of this run, handed to the next Enter calls as the game would between rooms.
  auto run = voices.IgnoreData();
  Enter(false, run);
  EXPECT_EQ(spoken(), "Room ");
  Enter(true, run);
  EXPECT_EQ(spoken(), "Room Stage ");
  Enter(true);
  EXPECT_EQ(spoken(), "Room Stage Once ");
}

// The rest is 2 s of battle. Three seconds in a pause count as nothing. Afterwards 2 s pass, and
// with the 0.1 s from the first Ask the rest is over.
TEST_F(CharacterVoiceTest, AGroupRestsInBattleTime) {
  auto line = Line("Hurt", "Hurt", "PlayerControl");
  line.CoolTime = 2;
  rows.Add(line);
  EXPECT_THAT(Ask("Hurt"), SizeIs(1));
  isPaused = true;
  Loop::Run(3);
  EXPECT_THAT(Ask("Hurt"), IsEmpty());
  isPaused = false;
  Loop::Run(2);
  EXPECT_THAT(Ask("Hurt"), SizeIs(1));
}

// Luna speaks with priority 5. A line of 3 can't interrupt her, one of 6 does. Sol isn't held back
// by her, since the limit is per hero.
TEST_F(CharacterVoiceTest, AHeroSaysOneThingAtATime) {
  for (int priority : {5, 3, 6}) {
    auto line = Line(fmt::format("P{}", priority), "Hello", "PlayerAll");
    line.Priority = priority;
    rows.Add(line);
  }
  auto say = [&](std::string group, std::string hero, std::string key) {
    auto task = voices.PlaySingleAsync(std::move(group), std::move(hero), std::move(key));
    Loop::Run(0.1);
    return Heard();
  };
  // An empty key leaves the choice to the group's row, which says "Hello". A given key names the
  // line itself.
  EXPECT_THAT(say("P5", "Luna", ""), ElementsAre("Luna_Hello"));
  EXPECT_THAT(say("P3", "Luna", "Luna_Hurt"), ElementsAre("Luna_Hello"));
  EXPECT_THAT(say("P3", "Sol", "Sol_Win"), testing::UnorderedElementsAre("Luna_Hello", "Sol_Win"));
  EXPECT_THAT(say("P6", "Luna", "Luna_Hurt"), testing::UnorderedElementsAre("Luna_Hurt", "Sol_Win"));
  // Longer than the one second a line lasts, so now even priority 3 finds Luna silent.
  Loop::Run(1.2);
  EXPECT_THAT(say("P3", "Luna", "Luna_Win"), ElementsAre("Luna_Win"));
  // An unknown group plays nothing and doesn't cut off the line before it.
  EXPECT_THAT(say("None", "Luna", ""), ElementsAre("Luna_Win"));
}

}  // namespace
}  // namespace Korvane
