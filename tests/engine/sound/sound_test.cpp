#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/sound/sound_source.h"
#include "engine/sound/speakers.h"
#include "engine/sound/tune.h"
#include "engine_test.h"

namespace engine {
namespace {

using testing::Each;
using testing::FloatNear;

SoundData Ready(std::vector<int16_t> values, int rate = 1000) {
  std::promise<SoundSamples> promise;
  promise.set_value({.rate = rate, .values = std::move(values)});
  return promise.get_future().share();
}

std::vector<float> Hear(Voice& voice, size_t pairs, int rate = 1000) {
  std::vector<float> heard(pairs * 2);
  voice.AddTo(heard, rate);
  return heard;
}

class SoundSourceTest : public EngineTest {
 protected:
  std::shared_ptr<SoundClip> Sound(float length) {
    return std::make_shared<SoundClip>(length, [] { return SoundSamples(); });
  }
  SoundSource& source = Object::Create("Speaker").Add<SoundSource>();
};

TEST_F(SoundSourceTest, FollowsTheUnscaledClockWithoutADevice) {
  source.clip = Sound(1);
  source.pitch = 2;
  source.Play();
  Time::SetScale(0);
  Loop::Run(0.25);
  EXPECT_NEAR(source.PlaybackTime(), 0.5f, 0.02f);
  Loop::Run(0.3);
  EXPECT_FALSE(source.IsPlaying());

  source.loop = true;
  source.Play();
  Loop::Run(0.75);
  EXPECT_NEAR(source.PlaybackTime(), 0.5f, 0.02f);
  source.PlayOneShot(Sound(0.1f));
  Loop::Run(0.2);
  EXPECT_TRUE(source.IsPlaying());
  source.Host().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

TEST(VoiceTest, MixesWithVolumePitchAndLoop) {
  std::vector<int16_t> steps;
  for (int i = 0; i < 100; ++i) steps.push_back(static_cast<int16_t>(i * 100));
  Voice voice(Ready(steps), 0.01, true, {.volume = 0.5f, .pitch = 2});
  auto heard = Hear(voice, 60);
  EXPECT_NEAR(heard[0], 0.5f * 1000 / 32768, 1e-4f);
  EXPECT_EQ(heard[0], heard[1]);
  EXPECT_NEAR(heard[20], 0.5f * 3000 / 32768, 1e-4f);
  EXPECT_NEAR(heard[92], 0.5f * 200 / 32768, 1e-4f);

  std::vector<float> rest(200);
  EXPECT_FALSE(Voice(Ready(steps), 0, false, {}).AddTo(rest, 1000));
  voice.Stop();
  std::vector<float> end(10000);
  EXPECT_FALSE(voice.AddTo(end, 1000));
  EXPECT_LT(std::abs(end.back()), 0.001f);
}

// How often it goes up through zero.
int Waves(const std::vector<float>& pairs) {
  int waves = 0;
  for (size_t i = 2; i < pairs.size(); i += 2) waves += pairs[i - 2] < 0 && pairs[i] >= 0;
  return waves;
}

TEST(VoiceTest, SpeedCanChangeWithoutTheTone) {
  std::vector<int16_t> tone;
  for (int i = 0; i < 20000; ++i) tone.push_back(static_cast<int16_t>(20000 * std::sin(i * 0.0628f)));
  Voice plain(Ready(tone, 10000), 0, true, {.pitch = 2});
  Voice kept(Ready(tone, 10000), 0, true, {.pitch = 2, .tone = 0.5f});
  EXPECT_NEAR(Waves(Hear(plain, 10000, 10000)), 200, 2);
  EXPECT_NEAR(Waves(Hear(kept, 10000, 10000)), 100, 30);
}

TEST(TuneTest, PlaysItsNotes) {
  EXPECT_NEAR(PitchOf("A4"), 440, 0.01f);
  EXPECT_NEAR(PitchOf("C#5"), 554.37f, 0.01f);
  EXPECT_EQ(PitchOf("-"), 0);
  auto tune = FromJson<Tune>(R"({"tempo": 120, "voices": [{"notes": "A4:1 - A3+E4:2", "ring": 0.2}]})");
  EXPECT_NEAR(tune.Length(), 1.2f, 1e-5f);
  auto samples = tune.Render();
  EXPECT_NEAR(samples.Count(), 1.2 * samples.rate, 1);
  auto loudest = [&](double from, double to) {
    auto at = [&](double seconds) {
      return samples.values.begin() + static_cast<int>(seconds * samples.rate);
    };
    return *std::max_element(at(from), at(to));
  };
  EXPECT_GT(loudest(0, 0.2), 3000);
  EXPECT_EQ(loudest(0.25, 0.95), 0);
  EXPECT_GT(loudest(1, 1.1), 3000);
}

TEST(SoundClipTest, FilesAndStandInsAreFoundByTheirPaths) {
  auto persistent = Files::PersistentFolder(), shipped = Files::ShippedFolder();
  auto folder = testing::TempDir() + "sounds";
  Files::SetFolders(persistent, folder);
  auto put = [&](std::string name, std::string_view bytes) {
    Files::Write(folder + "/Resources/Sound/" + name, bytes);
  };
  std::string wave(
      "RIFF\x24\x1F\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x40\x1F\0\0\1\0\x08\0data\0\x1F\0\0", 44);
  put("Hit.wav", wave + std::string(7936, '\xC0'));
  put("Broken.ogg", "none");
  put("Tap.tune.json", R"({"voices": [{"notes": "C5", "ring": 0.1}]})");
  put("StandIns.json", R"({"Sound/Se/Touch": "Sound/Tap", "Sound/Se/*": "Sound/Missing"})");

  auto hit = LoadAsset<SoundClip>("Sound/Hit");
  ASSERT_TRUE(hit);
  EXPECT_NEAR(hit->Length(), 0.992f, 0.01f);
  EXPECT_NEAR(hit->Data().get().Count(), 0.992 * 44100, 500);
  EXPECT_NEAR(hit->Data().get().values[20000], 16384, 300);
  hit->Release();
  EXPECT_GT(hit->Data().get().Count(), 0u);
  EXPECT_FALSE(LoadAsset<SoundClip>("Sound/Broken"));

  auto touch = SoundClip::StandIn("Sound/Se/Touch");
  ASSERT_TRUE(touch);
  EXPECT_EQ(touch->Name(), "Touch");
  EXPECT_FALSE(SoundClip::StandIn("Sound/Se/Back"));
  EXPECT_FALSE(SoundClip::StandIn("Sound/Bgm/Lobby"));
  Files::Delete(folder);
  Files::SetFolders(persistent, shipped);
}

}  // namespace
}  // namespace engine
