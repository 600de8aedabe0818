/*
 * Checks playback from the source component down to single mixed samples, without needing a sound
 * card. Voices are fed short hand-made waves and mixed into a buffer, whose values are then
 * compared with sums worked out by hand. Two tests put threads in each other's way: a sound
 * dropped while it is still being written, and a device that takes no more data. The rest renders
 * tunes from notes, decodes files and looks clips up by path.
 */
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <future>

#include <SDL.h>

#include "engine/core/recently_used.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/sound/sound_source.h"
#include "engine/sound/speakers.h"
#include "engine/sound/tune.h"
#include "engine_test.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

using testing::Each;
using testing::FloatNear;

// At the default rate of 1000 a sample lasts a millisecond, which keeps positions in the tests
// easy to work out.
std::shared_ptr<SoundData> Ready(std::vector<int16_t> values, int rate = 1000) {
  auto data = std::make_shared<SoundData>();
  data->Set({.rate = rate, .values = std::move(values)});
  return data;
}

// The buffer holds left and right in turn, so pair n begins at index 2n. It starts silent because
// AddTo mixes into what is already there.
std::vector<float> Hear(Voice& voice, size_t pairs, int rate = 1000) {
  std::vector<float> heard(pairs * 2);
  voice.AddTo(heard, rate);
  return heard;
}

class SoundSourceTest : public EngineTest {
 protected:
  // The clip has a length but no samples, which is enough where only the clock is followed.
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
  // At pitch 2 a quarter of a second plays half a second of sound, although game time is scaled to
  // 0. After 0.55 seconds in all, 1.1 would be played, more than the clip's length of 1.
  EXPECT_NEAR(source.PlaybackTime(), 0.5f, 0.02f);
  Loop::Run(0.3);
  EXPECT_FALSE(source.IsPlaying());

  source.loop = true;
  source.Play();
  Loop::Run(0.75);
  // 0.75 seconds at double pitch make 1.5, which the loop brings back to 0.5.
  EXPECT_NEAR(source.PlaybackTime(), 0.5f, 0.02f);
  source.PlayOneShot(Sound(0.1f));
  // The one-shot is over by now, and its end must not stop the looping clip.
  Loop::Run(0.2);
  EXPECT_TRUE(source.IsPlaying());
  source.Host().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

TEST(VoiceTest, MixesWithVolumePitchAndLoop) {
  std::vector<int16_t> steps;
  for (int i = 0; i < 100; ++i) steps.push_back(static_cast<int16_t>(i * 100));
  // Starts at sample 10, worth 1000, and moves on by 2 for each pair. Pair 10 is thus sample 30,
  // and pair 46 would be 102, which wraps round to sample 2, worth 200.
  Voice voice(Ready(steps), 0.01, true, {.volume = 0.5f, .pitch = 2});
  auto heard = Hear(voice, 60);
  EXPECT_NEAR(heard[0], 0.5f * 1000 / 32768, 1e-4f);
  EXPECT_EQ(heard[0], heard[1]);
  EXPECT_NEAR(heard[20], 0.5f * 3000 / 32768, 1e-4f);
  EXPECT_NEAR(heard[92], 0.5f * 200 / 32768, 1e-4f);

  std::vector<float> rest(200);
  // A hundred pairs use up all hundred samples, and false tells the mixer that the voice is done.
  EXPECT_FALSE(Voice(Ready(steps), 0, false, {}).AddTo(rest, 1000));
  // A stopped voice runs out to near silence within the buffer and then reports its end.
  voice.Stop();
  std::vector<float> end(10000);
  EXPECT_FALSE(voice.AddTo(end, 1000));
  EXPECT_LT(std::abs(end.back()), 0.001f);
}

TEST(VoiceTest, IsHeardWhileTheRestIsStillWritten) {
  auto data = std::make_shared<SoundData>();
  Voice voice(data, 0, true, {}), fast(data, 0, false, {.pitch = 2});
  EXPECT_THAT(Hear(voice, 5), Each(0));
  // Room for 20 samples is announced but only 10 follow, so the voice plays those and then fills
  // up with silence without losing its place.
  data->Begin(1000, 1, 20);
  std::vector<int16_t> loud(10, 16384);
  data->Add(loud);
  auto heard = Hear(voice, 15);
  EXPECT_EQ(heard[0], 0.5f);
  EXPECT_EQ(heard.back(), 0) << "it waits for more";
  // Fifteen pairs at double speed ask for 30 samples, past the written ones, but a sound still
  // being written doesn't count as over.
  EXPECT_TRUE(fast.AddTo(heard, 1000)) << "although its steps lead beyond what is there";
  data->Add(loud);
  EXPECT_FALSE(data->Add(loud)) << "there is no more room";
  data->End();
  // The remaining 10 samples and one full round of 20 make up the 30 pairs, with no gap at the
  // seam.
  EXPECT_THAT(Hear(voice, 30), Each(0.5f)) << "and begins anew";
}

// Else the thread that fills the device's buffer stands still, or a frame.
TEST(VoiceTest, NobodyWaitsForASoundThatIsStillWrittenWhenItIsStopped) {
  // These set the order between the two threads: writing has begun, then the main thread drops the
  // clip, then the writer learns whether its data is still wanted.
  std::promise<void> begun, dropped;
  std::promise<bool> isWanted;
  auto clip = std::make_shared<SoundClip>(1, [&](SoundData& data) {
    begun.set_value();
    // A limited wait, so a main thread stuck in one of the calls below makes the test fail rather
    // than hang for good.
    EXPECT_EQ(dropped.get_future().wait_for(std::chrono::seconds(20)), std::future_status::ready);
    data.Begin(1000, 1, 1000);
    isWanted.set_value(data.Add(std::vector<int16_t>(10)));
  });
  // With a limit of 0 the shared store shouldn't keep the sound, so the voice and the local
  // pointer are what is left to let go of.
  SoundClip::Kept().SetLimit(0);
  auto voice = std::make_unique<Voice>(clip->Data(), 0, false, Voice::Look());
  begun.get_future().wait();
  voice->Stop();
  std::vector<float> pairs(100);
  EXPECT_FALSE(voice->AddTo(pairs, 1000));
  voice = nullptr;
  std::weak_ptr<SoundClip> rest = clip;
  clip = nullptr;
  // The clip must be gone while its writer still waits for `dropped`; had its destructor waited
  // for the writer, the test would be stuck above.
  EXPECT_TRUE(rest.expired());
  dropped.set_value();
  // Also makes the test wait for the writer, which uses the promises by reference.
  EXPECT_FALSE(isWanted.get_future().get());
  SoundClip::Kept().SetLimit(100 << 20);
}

// How often it goes up through zero.
int Waves(const std::vector<float>& pairs) {
  int waves = 0;
  // Steps by 2 to follow the left channel alone; counting rises only makes it one per wave.
  for (size_t i = 2; i < pairs.size(); i += 2) waves += pairs[i - 2] < 0 && pairs[i] >= 0;
  return waves;
}

TEST(VoiceTest, SpeedCanChangeWithoutTheTone) {
  std::vector<int16_t> tone;
  // 0.0628 radians a sample make a wave about 100 samples long, or 100 waves a second at rate
  // 10000. Pitch 2 doubles that to 200, and a tone of 0.5 brings it back to 100 at the same speed.
  for (int i = 0; i < 20000; ++i) tone.push_back(static_cast<int16_t>(20000 * std::sin(i * 0.0628f)));
  Voice plain(Ready(tone, 10000), 0, true, {.pitch = 2});
  Voice kept(Ready(tone, 10000), 0, true, {.pitch = 2, .tone = 0.5f});
  EXPECT_NEAR(Waves(Hear(plain, 10000, 10000)), 200, 2);
  EXPECT_NEAR(Waves(Hear(kept, 10000, 10000)), 100, 30);
}

TEST(SpeakersTest, CloseAlthoughTheSoundCardStandsStill) {
  TempFolder folder;
  auto path = folder / "card";
  mkfifo(path.c_str(), 0600);
  // Opened for both reading and writing, so that it doesn't wait for another end, and
  // non-blocking, so that the write below returns once the pipe is full.
  int card = open(path.c_str(), O_RDWR | O_NONBLOCK);
  std::vector<char> bytes(1 << 20);
  ASSERT_GT(write(card, bytes.data(), bytes.size()), 0);  // as much as it takes
  SDL_setenv("SDL_AUDIODRIVER", "disk", 1);
  SDL_setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
  ASSERT_TRUE(Speakers::Open());
  // Gives the sound thread time to get stuck writing to the full pipe.
  std::this_thread::sleep_for(std::chrono::milliseconds(200));

  // Close has to return while nothing is being read. The reads after that free the stuck writer
  // and go on until SDL has shut its audio down.
  auto closing = std::async(&Speakers::Close);
  EXPECT_TRUE(closing.wait_for(std::chrono::seconds(10)) == std::future_status::ready);
  while (SDL_WasInit(SDL_INIT_AUDIO)) read(card, bytes.data(), bytes.size());
  close(card);
}

TEST(TuneTest, PlaysItsNotes) {
  EXPECT_NEAR(PitchOf("A4"), 440, 0.01f);
  EXPECT_NEAR(PitchOf("C#5"), 554.37f, 0.01f);
  EXPECT_EQ(PitchOf("-"), 0);
  auto tune = FromJson<Tune>(R"({"tempo": 120, "voices": [{"notes": "A4:1 - A3+E4:2", "ring": 0.2}]})");
  // At 120 beats a minute the first note takes 0.5 seconds and the rest another 0.5, so the chord
  // starts at 1. The length counts its ring of 0.2 and not its two beats.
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
  // The first note has rung out after 0.2 seconds, so there is full silence up to the chord.
  EXPECT_EQ(loudest(0.25, 0.95), 0);
  EXPECT_GT(loudest(1, 1.1), 3000);
}

TEST(SoundClipTest, EachFormatIsHeardAsItIs) {
  for (std::string extension : {".ogg", ".mp3", ".flac"}) {
    auto bytes = Files::Read("tests/engine/sound/tone" + extension).value();
    auto clip =
        std::dynamic_pointer_cast<SoundClip>(DecodeAsset(AssetKind::Sound, bytes, "tone" + extension));
    ASSERT_TRUE(clip) << extension;
    EXPECT_NEAR(clip->Length(), 0.5f, 0.05f) << extension;
    auto heard = clip->Samples().values;
    EXPECT_NEAR(heard.size(), 22050, 1500) << extension;
    int waves = 0;
    // Looks at 8820 samples away from both ends, a fifth of a second at 44100, in which 441 waves
    // a second make about 88.
    for (size_t i = 4411; i <= 13230; ++i) waves += heard[i - 1] < 0 && heard[i] >= 0;
    EXPECT_NEAR(waves, 88, 1) << extension << ": 441 a second";
    EXPECT_NEAR(std::ranges::max(heard), 24000, 2000) << extension;
  }
}

TEST(SoundClipTest, FilesAndStandInsAreFoundByTheirPaths) {
  TempFolder folder;
  auto put = [](std::string name, std::string_view bytes) {
    Files::Write(Files::ShippedFolder() + "/Resources/Sound/" + name, bytes);
  };
  // The length is given because the header holds zero bytes, at which a plain literal would end.
  std::string wave(
      "RIFF\x24\x1F\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1F\0\0\x40\x1F\0\0\1\0\x08\0data\0\x1F\0\0", 44);
  // 7936 samples of one byte last 0.992 seconds at 8000 a second. Each lies 64 above the middle
  // value of 128, which makes 64 * 256 = 16384 in 16 bits.
  wave.resize(44 + 7936, '\xC0');
  put("Hit.wav", wave);
  // The same data at this rate would last 793.6 seconds, and loading is expected to refuse it.
  put("Long.wav", ReplaceAll(wave, "\x40\x1F", std::string("\x0A\0", 2)));  // ten samples a second
  put("Broken.ogg", "none");
  put("Tap.tune.json", R"({"voices": [{"notes": "C5", "ring": 0.1}]})");
  // The exact path goes before the pattern. "Back" falls to the pattern, whose target doesn't
  // exist, and "Bgm/Lobby" matches neither, so both give nothing.
  put("StandIns.json", R"({"Sound/Se/Touch": "Sound/Tap", "Sound/Se/*": "Sound/Missing"})");

  auto hit = LoadAsset<SoundClip>("Sound/Hit");
  ASSERT_TRUE(hit);
  EXPECT_NEAR(hit->Length(), 0.992f, 0.001f);
  auto heard = hit->Samples().values;
  EXPECT_NEAR(heard.size(), 0.992 * 44100, 1);
  EXPECT_NEAR(heard[20000], 16384, 300);
  for (auto* name : {"Broken", "Long"})
    EXPECT_FALSE(LoadAsset<SoundClip>(std::string("Sound/") + name)) << name;

  auto touch = SoundClip::StandIn("Sound/Se/Touch");
  ASSERT_TRUE(touch);
  EXPECT_EQ(touch->Name(), "Touch");
  EXPECT_FALSE(SoundClip::StandIn("Sound/Se/Back"));
  EXPECT_FALSE(SoundClip::StandIn("Sound/Bgm/Lobby"));
}

}  // namespace
}  // namespace engine
