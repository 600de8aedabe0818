/*
 * Checks the components that play clips on an object: a single clip, one shown out of several,
 * clips started by number, and a timeline track that drives a player. The usual course is to hand
 * clips from Slide to a player, start it, let Loop::Run pass the time and read the object's
 * position. The Async calls return tasks that are done when the play ends or another takes over.
 * Positions in mid-play are compared with a margin, since they depend on where the frames fall.
 */
#include "framework/presentation/animation/animation_clip_player.h"

#include "engine/reflect/json.h"
#include "engine_test.h"
#include "framework/presentation/animation/animation_clip_player_track.h"

namespace Tarsel {
namespace {

class AnimationClipPlayerTest : public EngineTest {
 protected:
  // Moves x from 0 to 10.
  Shared<Clip> Slide(std::string name, std::string axis = "x", float length = 1) {
    // Doubled braces come out of fmt as single ones. The position reaches 10 at the given length,
    // while the sound event stays at 0.5 seconds whatever the length.
    auto clip = std::make_shared<Clip>(FromJson<Clip>(fmt::format(
        R"({{"tracks": {{"position.{}": "0 0, {} 10"}},
             "events": [{{"time": 0.5, "function": "OnAnimationPlaySEEvent", "text": "Whoosh"}}]}})",
        axis, length)));
    clip->Finish();
    // The path is what gives the clip its name, by which the player of several clips finds it.
    clip->SetPath(name);
    return clip;
  }
  float X() { return object.LocalPosition().x; }
  Object& object = Object::Create("Card");
};

TEST_F(AnimationClipPlayerTest, PlaysForwardsBackwardsAndByHand) {
  auto& player = object.Add<AnimationClipPlayer>();
  player._animationClip = Slide("Slide");
  std::string heard;
  player.OnPlaySEEvent().Subscribe([&](const AnimationEvent& event) { heard += event.Text; }).AddTo(player);
  player.SetNormalizedTime(0.3f);
  Loop::Frame();
  EXPECT_NEAR(X(), 3, 0.01f);
  // Stopped at the end of the clip, 1. Jumping over the event at 0.5 by hand must not raise it, as
  // the empty text shows.
  player.SetNormalizedTime(1.7f);
  EXPECT_EQ(player.Time(), 1);
  Loop::Run(0.1);
  EXPECT_EQ(heard, "");

  // At double speed 0.4 seconds reach 0.8 of the clip, so x is near 8 and the event has been
  // passed; another 0.2 goes beyond the end.
  player.SetSpeed(2);
  auto played = player.PlayAsync();
  Loop::Run(0.4);
  EXPECT_NEAR(X(), 8, 0.5f);
  EXPECT_EQ(heard, "Whoosh");
  EXPECT_FALSE(played.Done());
  Loop::Run(0.2);
  EXPECT_TRUE(played.Done());

  player.SetSpeed(1);
  // Runs from the end down to 0. It crosses the event again without raising it, so one "Whoosh"
  // remains.
  auto undone = player.PlayBackAsync();
  Loop::Run(0.5);
  EXPECT_NEAR(X(), 5, 0.5f);
  Loop::Run(0.6);
  EXPECT_TRUE(undone.Done());
  EXPECT_EQ(X(), 0);
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_EQ(heard, "Whoosh");
}

// A timeline plays it in the animator phase, when who has just come gets no turn any more.
TEST_F(AnimationClipPlayerTest, ItsStartIsSeenAtOnce) {
  object.SetLocalPosition({5, 0, 0});
  auto& player = object.Add<AnimationClipPlayer>();
  player._animationClip = Slide("Slide");
  player.Play();
  // No frame has run yet: Play itself has to apply the first pose.
  EXPECT_EQ(X(), 0);
  object.SetLocalPosition({5, 0, 0});  // by whoever has played it
  // The first frame applies time 0 once more, which overwrites the 5 set in between.
  Loop::Frame();
  EXPECT_EQ(X(), 0);
}

TEST_F(AnimationClipPlayerTest, ANewPlayTakesOverFromOneThatRunsBack) {
  auto& player = object.Add<AnimationClipPlayer>();
  player._animationClip = Slide("Slide");
  auto first = player.PlayBackAsync();
  Loop::Run(0.3);
  // Ends the first task and starts again from the end of the clip. After 0.3 seconds x is near 7;
  // had the first play gone on, it would be near 4.
  auto second = player.PlayBackAsync();
  Loop::Run(0.3);
  EXPECT_TRUE(first.Done());
  EXPECT_NEAR(X(), 7, 0.5f);
  player.Play();
  Loop::Run(0.5);
  EXPECT_TRUE(second.Done());
  EXPECT_NEAR(X(), 5, 0.5f);
}

TEST_F(AnimationClipPlayerTest, ATimelineShowsItAllInTheTimeOfAClip) {
  // The clip lasts 4 seconds but gets 2 on the track, from 1 to 3. At 2 it is half through, so x
  // is 5, and after 3 its last pose stays.
  object.Add<AnimationClipPlayer>()._animationClip = Slide("Slide", "x", 4);
  auto track = std::make_shared<AnimationClipPlayerTrack>();
  track->Name = "Card";
  track->Clips.resize(1);
  track->Clips[0].Start = 1;
  track->Clips[0].Duration = 2;
  auto timeline = std::make_shared<Timeline>();
  timeline->Duration = 4;
  timeline->Tracks = {track};
  auto& player = Object::Create("Director").Add<TimelinePlayer>();
  player.timeline = timeline;
  player.Bind("Card", &object);
  player.Play();
  Loop::Run(2, 0.05);
  EXPECT_NEAR(X(), 5, 0.5f);
  Loop::Run(2, 0.05);
  EXPECT_NEAR(X(), 10, 0.01f);
}

TEST_F(AnimationClipPlayerTest, WithoutAClipItEndsAtOnce) {
  auto& player = object.Add<AnimationClipPlayer>();
  // The task must come back already done, or whoever awaits it would wait for a play that never
  // starts.
  EXPECT_TRUE(player.PlayAsync().Done());
  EXPECT_TRUE(player.PlayBackAsync().Done());
  EXPECT_TRUE(object.Add<MultipleAnimationClipPlayer>().PlayAsync().Done());
  EXPECT_TRUE(object.Add<AnimationClipsPlayer>().PlayAsync(0).Done());
}

TEST_F(AnimationClipPlayerTest, ShowsOneOfSeveralClips) {
  auto& player = object.Add<MultipleAnimationClipPlayer>();
  player._animationClips = {Slide("A"), Slide("B", "y"), Slide("C", "z")};
  // A number beyond the list plays the last clip, here the one that moves z.
  player.Play(99);
  Loop::Run(0.5);
  EXPECT_NEAR(object.LocalPosition().z, 5, 0.5f);
  auto named = player.PlayAsync(std::string("B"));
  Loop::Run(1.1);
  EXPECT_TRUE(named.Done());
  EXPECT_EQ(object.LocalPosition().y, 10);
  // An unknown name gives 0, the same as the first clip.
  EXPECT_EQ(player.GetClipIndexByName("Z"), 0);
  // Reaches the clips that aren't being shown too: A hasn't been played so far, yet x stands at
  // its middle.
  player.SetAllNormalizedTime(0.5f);
  Loop::Frame();
  EXPECT_EQ(X(), 5);
  EXPECT_EQ(player.NormalizedTime(), 0.5f);
}

TEST_F(AnimationClipPlayerTest, OneOfSeveralClipsPlaysBackAndForwardsAgain) {
  auto& player = object.Add<MultipleAnimationClipPlayer>();
  player._animationClips = {Slide("A"), Slide("B", "y")};
  auto back = player.PlayBackAsync(1);
  Loop::Run(0.25);
  EXPECT_NEAR(object.LocalPosition().y, 7.5f, 0.5f);
  Loop::Run(0.9);
  EXPECT_TRUE(back.Done());
  EXPECT_EQ(object.LocalPosition().y, 0);
  // Without a number it stays with clip 1, chosen by the play backwards, and runs it forwards from
  // its start.
  player.Play();
  Loop::Run(0.5);
  EXPECT_NEAR(object.LocalPosition().y, 5, 0.5f);
  // Stopping takes the clip back to its start instead of leaving it where it was.
  player.Stop();
  Loop::Run(0.5);
  EXPECT_EQ(object.LocalPosition().y, 0);
}

TEST_F(AnimationClipPlayerTest, PlaysClipsByTheirNumbers) {
  auto& player = object.Add<AnimationClipsPlayer>();
  player._animationClips = {Slide("A"), Slide("B", "y")};
  player.PlayAsync(0).Forget();
  Loop::Run(0.5);
  // Cuts clip 0 short at its middle. Clip 1 must still take its own full second: not done after
  // 0.9, done after 1.1.
  player.Stop();
  auto played = player.PlayAsync(1);
  Loop::Run(0.9);
  EXPECT_FALSE(played.Done());
  Loop::Run(0.2);
  EXPECT_TRUE(played.Done());
  EXPECT_EQ(object.LocalPosition().y, 10);
}

}  // namespace
}  // namespace Tarsel
