/*
 * Plays one short clip with a video player, and reads it with the file reader alone, to check
 * pictures, times, sound and end states. The fixture gives the player a screen, and the tests step
 * the loop by hand until a condition comes true, such as one color showing in the picture.
 */
#include "engine/io/files.h"
#include "engine/video/video_file.h"
#include "engine/video/video_player.h"
#include "engine_test.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

// One second of 64 × 36 with a tone: five red frames, then five blue ones.
const std::string sampleVideo = "tests/engine/video/red_then_blue.mp4";

class VideoTest : public EngineTest {
 protected:
  using State = VideoPlayer::State;

  VideoTest() { player->screen = &player->Host().Add<RawImage>(); }
  // False where it never comes true.
  template <class Condition>
  bool RunUntil(Condition condition) {
    // Gives up after 3000 steps of 0.003, 9 seconds in all, so a condition that stays false ends
    // the test instead of hanging it.
    for (int frame = 0; frame < 3000 && !condition(); ++frame) Loop::Frame(0.003);
    return condition();
  }
  bool Shows(size_t channel) const {
    auto& screen = *player->screen;
    // Row 18, column 32 is the middle of the 64 × 36 picture. The texture is tested before it is
    // read.
    return screen.IsActive() && screen.texture && screen.texture->Row(18)[32][channel] > 200;
  }
  bool HasSound() const { return player->Get<SoundSource>()->IsPlaying(); }

  static constexpr size_t red = 0, blue = 2;
  TempFolder folder;
  Ptr<VideoPlayer> player = &Object::Create("Video").Add<VideoPlayer>();
};

TEST_F(VideoTest, AFileGivesAllItsFramesAndItsSound) {
  VideoFile file(sampleVideo);
  EXPECT_NEAR(file.Length(), 1, 0.01);
  auto sound = file.Sound()->Read();
  EXPECT_EQ(sound.Count(), 44100u);
  EXPECT_GT(std::ranges::max(sound.values), 1000);
  for (int round = 0; round < 2; ++round, file.Rewind()) {
    int count = 0;
    while (auto frame = file.NextFrame()) {
      EXPECT_NEAR(frame->time, 0.1 * count, 0.001);
      EXPECT_GT(frame->pixels.back()[count++ < 5 ? red : blue], 200);
    }
    EXPECT_EQ(count, 10);
  }
}

TEST_F(VideoTest, PlaysOnceWithItsSound) {
  player->Play(sampleVideo);
  ASSERT_TRUE(RunUntil([&] { return Shows(red); }));
  double start = Time::Now();
  EXPECT_TRUE(HasSound());
  ASSERT_TRUE(RunUntil([&] { return !player->IsRunning(); }));
  EXPECT_EQ(player->GetState(), State::Ended);
  // The last frame starts 0.9 after the first, so more than 0.98 means that it stayed for nearly
  // its full tenth.
  EXPECT_GT(Time::Now() - start, 0.98);
  EXPECT_TRUE(Shows(blue));
}

TEST_F(VideoTest, LoopsUntilItIsHidden) {
  player->loop = true;
  player->Play(sampleVideo);
  double start = Time::Now();
  for (auto color : {red, blue, red, blue}) ASSERT_TRUE(RunUntil([&] { return Shows(color); }));
  // Red shows at 0, blue at 0.5, red at 1 and blue at 1.5; a player that cut a round short would
  // be quicker.
  EXPECT_GT(Time::Now() - start, 1.4);
  EXPECT_TRUE(HasSound());
  player->Host().SetActive(false);
  EXPECT_EQ(player->GetState(), State::Stopped);
  EXPECT_FALSE(HasSound());
}

TEST_F(VideoTest, ABadFileFails) {
  auto whole = Files::Read(sampleVideo).value();
  // Points just behind the four letters, so the cuts below keep them and lose some or all of what
  // follows.
  auto content = whole.find("mdat") + 4;
  std::map<std::string, std::optional<std::string>> files{
      {"missing", std::nullopt},
      {"empty", ""},
      {"text", "no video"},
      {"without content", whole.substr(0, content)},
      {"half", whole.substr(0, (content + whole.size()) / 2)},
      {"without its last byte", whole.substr(0, whole.size() - 1)},
      {"overwritten", whole.substr(0, content) + std::string(whole.size() - content, '\xAB')}};
  for (auto& [name, bytes] : files) {
    auto path = Files::PersistentFolder() + "/" + name + ".mp4";
    if (bytes) Files::Write(path, *bytes);
    player->Play(path);
    RunUntil([&] { return !player->IsRunning(); });
    EXPECT_EQ(player->GetState(), State::Failed) << name;
  }
}

}  // namespace
}  // namespace engine
