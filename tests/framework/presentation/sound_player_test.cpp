/*
 * Plays silent clips of chosen lengths and checks which are heard, how loud they are and when they
 * end. Heard and LoudnessOf read the SoundSource components of one object, and Loop::Run moves the
 * time on, so each expectation depends on the seconds run before it. The music tests put a
 * BGMPlayer on the same object and so can use the same helpers.
 */
#include "framework/presentation/sound/bgm_player.h"

#include "engine_test.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::shared_ptr<SoundClip> Sound(std::string name, float length) {
  // The samples are empty, only the length counts here. The path "Sound/Hit" gives the clip the
  // name "Hit" that the tests look for.
  auto clip = std::make_shared<SoundClip>(length, [] { return SoundSamples(); });
  clip->SetPath("Sound/" + name);
  return clip;
}

class SoundPlayerTest : public EngineTest {
 protected:
  // What every source of the object plays now.
  std::vector<std::string> Heard() {
    std::vector<std::string> names;
    for (auto* source : object.GetAll<SoundSource>())
      if (source->IsPlaying()) names.emplace_back(source->clip->Name());
    return names;
  }
  float LoudnessOf(std::string_view name) {
    for (auto* source : object.GetAll<SoundSource>())
      if (source->IsPlaying() && source->clip->Name() == name) return source->volume;
    // No loudness is negative, so a sound that does not play differs from one that starts its fade
    // at 0.
    return -1;
  }
  Object& object = Object::Create("Sounds");
  // Has to stand after the object, since members are set up in the order they are declared.
  SoundPlayer& player = object.Add<SoundPlayer>();
};

TEST_F(SoundPlayerTest, SourcesAreUsedAgainAndOnlyLoopsAreLimited) {
  for (int i = 0; i < 10; ++i) player.Play(Sound("Hit", 0.2f), {}).Forget();
  EXPECT_EQ(Heard().size(), 10u);
  Loop::Run(0.3);
  player.Play(Sound("Step", 0.2f), {}).Forget();
  // The hits of 0.2 seconds are over after 0.3, so the step takes one of their ten sources instead
  // of an eleventh.
  EXPECT_EQ(object.GetAll<SoundSource>().size(), 10u);
  EXPECT_THAT(Heard(), ElementsAre("Step"));

  for (int i = 0; i < 8; ++i) player.Play(Sound(fmt::format("Loop{}", i), 1), {.isLoop = true}).Forget();
  // Seven loops are the limit. The eighth pushes out the oldest, Loop0.
  EXPECT_EQ(player.GetAudioSources().size(), 7u);
  EXPECT_FALSE(player.IsPlaying("Loop0"));
  EXPECT_TRUE(player.IsPlaying("Loop7"));
}

TEST_F(SoundPlayerTest, FadesInAndOutOnlyWhereTheClipIsLongEnough) {
  player.SetVolume(0.5f);
  player.Play(Sound("Short", 1), {.fadeIn = 0.5f, .fadeOut = 0.5f}).Forget();
  // Both fades together take 1 second, which is the whole clip, so it starts at full volume.
  EXPECT_EQ(LoudnessOf("Short"), 0.5f);
  player.Stop();
  player.Play(Sound("Wind", 1.1f), {.fadeIn = 0.5f, .fadeOut = 0.5f}).Forget();
  EXPECT_EQ(LoudnessOf("Wind"), 0);
  // Wind lasts 1.1 seconds: it is at full volume by 0.5, fades from 0.6 on, and at 0.95 is down to
  // about 0.15.
  Loop::Run(0.55);
  EXPECT_EQ(LoudnessOf("Wind"), 0.5f);
  Loop::Run(0.4);
  EXPECT_LT(LoudnessOf("Wind"), 0.2f);
  Loop::Run(0.3);
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(SoundPlayerTest, RepeatsAndTimedLoopsEndByThemselves) {
  auto repeated = player.Play(Sound("Bell", 0.2f), {.playCount = 3});
  // A loop has no end of its own. A delay of 0.1 and a time of 0.5 seconds end this one at 0.6.
  auto timed = player.Play(Sound("Rain", 1), {.isLoop = true, .delay = 0.1f, .time = 0.5f});
  Loop::Run(0.35);
  EXPECT_THAT(Heard(), ElementsAre("Bell", "Rain"));
  EXPECT_FALSE(repeated.Done());
  Loop::Run(0.15);
  EXPECT_TRUE(repeated.Done());
  Loop::Run(0.2);
  EXPECT_THAT(Heard(), IsEmpty());
  EXPECT_TRUE(timed.Done());
}

TEST_F(SoundPlayerTest, AStopHoldsForWhatWasStillToComeAndSparesWhatComesAfter) {
  player.Play(Sound("Late", 1), {.delay = 0.2f}).Forget();
  player.Play(Sound("Bell", 0.2f), {.playCount = 3}).Forget();
  player.Play(Sound("Rain", 1), {.isLoop = true, .time = 0.4f}).Forget();
  player.Stop("Rain");
  EXPECT_FALSE(player.IsPlaying("Rain"));
  player.Stop();
  // Starts after the stop, so neither the late start at 0.2 seconds, nor the repeats, nor Rain's
  // end at 0.4 may disturb it.
  player.Play(Sound("Fire", 1), {.isLoop = true}).Forget();
  Loop::Run(0.6);
  EXPECT_THAT(Heard(), ElementsAre("Fire"));
}

class BGMPlayerTest : public SoundPlayerTest {
 protected:
  void Ask(std::string name, bool follows = false) {
    // With follows set, the piece replaces the old one at once. Otherwise the old one fades out
    // first.
    music.IsFirstBgm = !follows;
    music.Play(Sound(std::move(name), 30), {.isLoop = true}).Forget();
  }
  BGMPlayer& music = object.Add<BGMPlayer>();
};

TEST_F(BGMPlayerTest, OnePieceFadesIntoTheNext) {
  Ask("Lobby", true);
  EXPECT_THAT(Heard(), ElementsAre("Lobby"));
  Ask("Battle");
  EXPECT_TRUE(music.IsPlaying("Battle"));
  Loop::Run(0.25);
  EXPECT_NEAR(LoudnessOf("Lobby"), 0.5f, 0.05f);
  Loop::Run(0.8);
  EXPECT_THAT(Heard(), ElementsAre("Battle"));
  EXPECT_NEAR(LoudnessOf("Battle"), 0.5f, 0.1f);
  Loop::Run(1);
  EXPECT_EQ(LoudnessOf("Battle"), 1);
  Ask("Boss", true);
  EXPECT_THAT(Heard(), ElementsAre("Boss"));
  music.IsFirstBgm = true;
  music.Play(Sound("Chase", 30), {.isLoop = true, .speed = 1.5f}).Forget();
  // Boss has to fade out before Chase gets a source, whose pitch then carries the speed.
  Loop::Run(1);
  EXPECT_EQ(music.GetAudioSources().back()->pitch, 1.5f);
}

TEST_F(BGMPlayerTest, TheLastOfSeveralRequestsIsHeard) {
  Ask("A", true);
  Ask("B");
  Loop::Run(0.2);
  // A is still fading out, so C takes the place of B, which was waiting and is never heard.
  Ask("C");
  Loop::Run(0.7);
  EXPECT_THAT(Heard(), ElementsAre("C"));
  Ask("D");
  Ask("E");
  Loop::Run(3);
  EXPECT_THAT(Heard(), ElementsAre("E"));
  EXPECT_FALSE(music.IsPlaying("D"));
  Ask("F");
  Loop::Run(0.8);
  Ask("G");
  EXPECT_FALSE(music.IsPlaying("F")) << "it makes way, so who wants it has to ask again";
}

TEST_F(BGMPlayerTest, StopFadesOutAndForgetsWhatWaited) {
  Ask("A", true);
  music.SetVolume(1.5f);
  EXPECT_EQ(music.Volume(), 1.5f);
  // The player keeps the 1.5 it was given, but a source gets no louder than 1.
  EXPECT_EQ(LoudnessOf("A"), 1);
  Ask("B");
  Loop::Run(0.1);
  Ask("C");
  // Drops C, which was waiting, but lets A finish its fade instead of cutting it off.
  music.Stop();
  EXPECT_FALSE(music.IsPlaying("C"));
  Loop::Run(0.2);
  EXPECT_THAT(Heard(), ElementsAre("A"));
  Loop::Run(1);
  EXPECT_THAT(Heard(), IsEmpty());
  Ask("D");
  Loop::Run(2);
  EXPECT_EQ(LoudnessOf("D"), 1);
}

}  // namespace
}  // namespace Tarsel
