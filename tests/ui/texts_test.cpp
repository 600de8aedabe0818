/*
 * Checks texts that appear or move over time: the typewriter, a writer that cuts its own text, and
 * letters that are animated one by one. The tests run the loop in small steps and then read what
 * the label would show, which is its count of visible characters, its text or the look of each
 * letter. The run times end a little after a letter is due, so that rounding can't move a letter
 * into the next check.
 */
#include "engine/draw/screen.h"
#include "framework/upward.h"
#include "support/interface_test.h"
#include "ui/text/text_animator.h"
#include "ui/text/typewrite_text.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

class TypewriteTest : public InterfaceTest {
 protected:
  // The sound hook is global and this one holds the fixture, so the destructor has to replace it.
  TypewriteTest() {
    PlaySoundEffect = [this](const std::string& name) {
      EXPECT_EQ(name, "Talk_2");
      ++sounds;
    };
    // The lambda shares the counter instead of holding the fixture. The writer outlives the
    // fixture's members and may complete when it is destroyed, and the counter must still exist
    // then.
    writer.OnComplete().Subscribe([completed = completed] { ++*completed; });
  }
  ~TypewriteTest() override {
    PlaySoundEffect = [](const std::string&) {};
  }
  // The rate stretches the time for each letter: 0.05 seconds at 1 and 0.1 at 2, while 0 shows the
  // whole text at once. Nobody waits for the end here; the tests run the frames themselves.
  void Start(std::string text, float rate = 1) {
    writer.StartTypewritingAsync(std::move(text), rate).Forget();
  }

  Object& element = Element("text", canvas, {0, 0}, {500, 100});
  Label& label = element.Add<Label>();
  TypewriteText& writer = element.Add<TypewriteText>();
  std::shared_ptr<int> completed = std::make_shared<int>(0);  // it tells of its own end too
  int sounds = 0;
};

TEST_F(TypewriteTest, ItShowsALetterAtATimeAndTellsTheEnd) {
  // Five characters, of which the Korean one counts once although it takes three bytes. After
  // 0.205 seconds in all four are visible, after 0.255 all five.
  Start("a 가 c");
  EXPECT_EQ(label.maxVisibleCharacters, 0);
  Loop::Run(0.055, 0.005);
  EXPECT_EQ(label.maxVisibleCharacters, 1);
  Loop::Run(0.15, 0.005);
  EXPECT_EQ(label.maxVisibleCharacters, 4);
  EXPECT_EQ(*completed, 0);
  Loop::Run(0.05, 0.005);
  EXPECT_EQ(label.maxVisibleCharacters, 5);
  EXPECT_EQ(*completed, 1);
  EXPECT_FALSE(writer.IsTypewriting());
  EXPECT_EQ(sounds, 3) << "at its start and after each word";
}

TEST_F(TypewriteTest, ItCanBeStoppedCompletedAndReplaced) {
  EXPECT_FALSE(writer.StopTypewriting() || writer.CompleteTypewriting());
  EXPECT_EQ(*completed, 0);
  Start("a long text", 2);
  Loop::Run(0.21, 0.01);
  EXPECT_EQ(label.maxVisibleCharacters, 2);
  Start("another one");
  // A text that is replaced doesn't complete. The three completions counted at the end come from
  // CompleteTypewriting, StopTypewriting and the text with rate 0.
  EXPECT_EQ(*completed, 0);
  EXPECT_TRUE(writer.CompleteTypewriting());
  EXPECT_EQ(label.maxVisibleCharacters, 11);
  Start("third");
  Loop::Run(0.055, 0.005);
  EXPECT_TRUE(writer.StopTypewriting());
  EXPECT_EQ(label.maxVisibleCharacters, 1);
  Start("all of it", 0);
  // -1 means no limit. The 1 left by the stopped text would otherwise hide all but the first
  // letter.
  EXPECT_EQ(label.maxVisibleCharacters, -1) << "nothing of the text before stays hidden";
  EXPECT_EQ(*completed, 3);
}

TEST_F(TypewriteTest, ALoopingTextWaitsBetweenItsRounds) {
  writer._isLoop = true;
  writer._loopDelayTime = 0.5f;
  writer.IsPause = true;
  Start("abc");
  Loop::Run(2, 0.01);
  EXPECT_EQ(label.maxVisibleCharacters, 3) << "held before the next round, not in this one";
  writer.IsPause = false;
  int frames = 0;
  // The delay of 0.5 seconds is 50 frames and starts only when the pause ends, although two
  // seconds have gone by. The bound of 99 makes a text that never starts again fail instead of
  // hanging the test.
  for (; label.maxVisibleCharacters == 3 && frames < 99; ++frames) Loop::Frame(0.01);
  EXPECT_NEAR(frames, 50, 3);
  EXPECT_EQ(label.maxVisibleCharacters, 1);
  EXPECT_TRUE(writer.IsTypewriting());
  EXPECT_EQ(*completed, 0);
}

TEST_F(TypewriteTest, AWriterTypesItsOwnText) {
  auto tree = Object::CreateAsleep("writer");
  auto& own = tree->Add<Label>();
  own.text = "가나";
  auto& typing = tree->Add<UITMPWriter>();
  typing.m_TextMesh = &own;
  // Ten letters a second: the first is there on awakening and the second after 0.1 seconds. This
  // writer shortens the label's text itself and doesn't use maxVisibleCharacters.
  typing.m_CharSpeed = 10;
  Object::Awaken(std::move(tree), canvas);
  EXPECT_EQ(own.text, "가");
  Loop::Run(0.15, 0.01);
  EXPECT_EQ(own.text, "가나");
  Loop::Run(1, 0.01);
  EXPECT_EQ(own.text, "가나");
  EXPECT_FALSE(typing.IsRunning());
}

class TextAnimatorTest : public InterfaceTest {
 protected:
  // The data has to be set while the tree is asleep, as the animator starts on awakening. The
  // label then belongs to the scene and is only pointed to.
  TextAnimator& Make(TextAnimatorData data) {
    auto tree = Object::CreateAsleep("text");
    label = &tree->Add<Label>();
    label->text = "a b";
    auto& animator = tree->Add<TextAnimator>();
    animator.animatorData = std::move(data);
    Object::Awaken(std::move(tree), canvas);
    return animator;
  }
  static TextAnimatorData::ItemFromTo Rise() {
    TextAnimatorData::ItemFromTo rise;
    rise.use = true;
    rise.duration = 0.5f;
    rise.curve = Curve::Linear(0, 0, 1, 1);
    // Each letter starts 100 below its place and takes half a second to reach it at an even pace,
    // so it is at -50 halfway.
    rise.from = {0, -100, 0};
    return rise;
  }
  Label* label = nullptr;
};

TEST_F(TextAnimatorTest, LettersMoveOneAfterTheOtherAndAreHiddenBefore) {
  TextAnimatorData data;
  data.positionInfo = Rise();
  data.sequence = data.useMaxVisibleCharacter = true;
  Make(data);
  // The letters start to move after about two seconds, which puts "a" halfway at 2.26. The space
  // takes no time of its own: "b" starts at 2.5 and is halfway at 2.76, where the progress counts
  // "a" and the space as done.
  Loop::Run(2.26, 0.01);
  ASSERT_EQ(label->letterLooks.size(), 3u);
  EXPECT_NEAR(label->letterLooks[0].offset.y, -50, 5);
  // A letter is hidden by shrinking its x axis to nothing.
  EXPECT_EQ(label->letterLooks[2].x, glm::vec2(0, 0));
  Loop::Run(0.5, 0.01);
  EXPECT_EQ(label->letterLooks[0].offset.y, 0);
  EXPECT_NEAR(label->letterLooks[2].offset.y, -50, 6);
  EXPECT_NEAR(label->Get<TextAnimator>()->Progress(), 2.0f / 3, 0.01f) << "two of three letters are done";
  Loop::Run(0.5, 0.01);
  EXPECT_EQ(label->letterLooks[2].offset.y, 0);
}

TEST_F(TextAnimatorTest, AMovedLetterIsDrawnWhereItIs) {
  TextAnimatorData data;
  Make(data);
  Screen::SetSize({200, 200});
  Loop::Frame();
  label->fontSize = 400;
  label->text = "|";
  // Gives the mean x of the bright pixels in the middle row, weighted by their red, or -1 if that
  // row is dark.
  auto column = [&] {
    auto picture = Screen::Capture();
    float sum = 0, weight = 0;
    for (int x = 0; x < 200; ++x) {
      sum += picture->At(x, 100).r * static_cast<float>(x);
      weight += picture->At(x, 100).r;
    }
    return weight > 0 ? sum / weight : -1;
  };
  float before = column();
  label->letterLooks = {{.offset = {200, 0}}};
  // Offsets are in canvas units and the picture is in pixels, hence the scale.
  EXPECT_NEAR(column() - before, 200 * Canvas::Of(label->Host())->PixelScale(), 2);
  label->letterLooks = {{.x = {0, 0}, .y = {0, 0}}};
  EXPECT_EQ(column(), -1);
  // The screen's size is shared by all tests, so it is put back.
  Screen::SetSize({1080, 1920});
}

// The letters' rise is switched on too, but with a colour change in use it isn't played. The
// colour doesn't wait like the letters do: it is reached within the first half second.
TEST_F(TextAnimatorTest, AColourChangeLeavesTheLettersAlone) {
  TextAnimatorData data;
  data.positionInfo = Rise();
  data.colorInfo.use = true;
  data.colorInfo.duration = 0.2f;
  data.colorInfo.curve = Curve::Linear(0, 0, 1, 1);
  data.colorInfo.color = Color::red;
  Make(data);
  Loop::Run(0.5, 0.01);
  EXPECT_EQ(label->color, Color::red);
  Loop::Run(2, 0.01);
  EXPECT_TRUE(label->letterLooks.empty());
}

}  // namespace
}  // namespace Korvane
