/*
 * Plays small dialogue scripts and compares the lines heard with those expected, and checks the
 * choice buttons, tweens and nickname rules around them. A script passes from text through
 * ReadDialogueScript to the controller, which hands lines and choices to a listener on the same
 * object. A line's key is the script's name and its line number, so the keys heard show the path
 * taken. Time moves only when a test runs the loop.
 */
#include <filesystem>

#include "battle/ai/tree_node.h"
#include "engine/core/text.h"
#include "engine/input/double_tap.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine_test.h"
#include "popups/nickname/nickname_rules.h"
#include "scenes/dialogue/dialogue_script.h"
#include "scenes/dialogue/staging.h"
#include "support/interface_test.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A condition that always fails, so that a script can bar an option by naming this type after
// "if".
struct NeverInScripts final : ConditionTask {
  MIXED_RECORD(NeverInScripts)
 protected:
  bool Check() override { return false; }
};
REGISTER_MIXED_RECORD(NeverInScripts);

// Notes the lines, and takes the last option.
class ScriptListener final : public Component, public IDialogueActor {
  COMPONENT(ScriptListener, Component)
 public:
  // Both kinds of statement carry a key, and whichever is held is noted before the wait. The wait
  // makes a line last into the next frame, so a script can be stopped between two lines.
  Task<> OnSubtitlesRequest(AnyStatement statement) override {
    auto* line = std::get_if<TutorialDialogueStatement>(&statement);
    heard.push_back(line ? line->DialogueKey : std::get<SayStatement>(statement).DialogueKey);
    co_await NextFrame();
  }
  Task<int> OnMultipleChoiceRequest(MultipleChoiceRequest request) override {
    co_return request.options.back().second;
  }
  std::vector<std::string> heard;
};
REGISTER_COMPONENT(ScriptListener);

class ChoiceTest : public InterfaceTest {};

TEST_F(ChoiceTest, ADoubleTapAnswersOneOfTwoChoicesInARow) {
  auto& element = Element("Option", canvas);
  element.Add<Button>();
  std::vector<Ptr<UIButton>> buttons{element.Add<UIButton>()};
  MultipleChoiceRequest request{.options = {{SayStatement(), 0}}};
  {
    // The block ends the first set of buttons before the second is built on the same button, as
    // when one choice follows another.
    Staging::ChoiceButtons first(buttons, request);
    Tap(element);
    EXPECT_TRUE(first.IsAnswered());
  }
  Staging::ChoiceButtons second(buttons, request);
  // The second press of the double tap arrives once the next choice is up. Its release must not
  // answer that choice; only a whole new tap does.
  DoubleTap::PostSecondPress(CenterOf(element));
  Loop::Frame();
  Pointer(Kind::PointerUp, CenterOf(element));
  EXPECT_FALSE(second.IsAnswered());
  Tap(element);
  EXPECT_TRUE(second.IsAnswered());
}

class ScriptTest : public EngineTest {
 protected:
  Task<bool> Play(std::string script) {
    return _controller->PlayAsync(ReadDialogueScript("S", ReplaceAll(std::move(script), ";", "\n")),
                                  _listener.Get());
  }
  // Must stay above _listener, which is made from its host: members are initialised in the order
  // they are declared.
  Ptr<DialogueTreeController> _controller = Object::Create("Stage").Add<DialogueTreeController>();
  Ptr<ScriptListener> _listener = _controller->Host().Add<ScriptListener>();
};

TEST_F(ScriptTest, AShortTweenIsOverAtOnceUnlessItHasADelay) {
  auto& background = Object::Create("Background");
  auto& tween = background.Add<TweenAnimation>();
  tween.id = "Common_Scale";
  tween.kind = TweenKind::Scale;
  tween.endValue = {2, 2, 2};
  // A length of 0.02 sets the scale without a single frame. With a delay of 0.5 the old scale
  // still holds after 0.4 and the new one is there after 0.6.
  auto play = [&] { Staging::CreateTween("Common_Scale", background, 0.02f, {}).Forget(); };
  play();
  EXPECT_EQ(background.LocalScale().x, 2);
  tween.endValue = {3, 3, 3};
  tween.delay = 0.5f;
  play();
  Loop::Run(0.4);
  EXPECT_EQ(background.LocalScale().x, 2);
  Loop::Run(0.2);
  EXPECT_EQ(background.LocalScale().x, 3);
}

TEST_F(ScriptTest, ChoicesAndJumpsDecideWhatIsSaid) {
  const std::pair<std::string, std::vector<std::string>> cases[] = {
      {"narrate;skip end;narrate", {"S_1"}},
      {"back:;narrate;skip back on;narrate;on:;narrate", {"S_2", "S_6"}},
      {"choose;option a;option b;a:;narrate;b:;narrate", {"S_7"}},
      {"choose aloud;option a;option b if NeverInScripts;a:;narrate;b:", {"S_2", "S_5"}},
      {"choose;option a if NeverInScripts;a:;narrate", {}},
  };
  for (auto& [script, lines] : cases) {
    // The cases share one listener, so what the last one heard has to go first.
    _listener->heard.clear();
    auto run = Play(script);
    Loop::Run(0.2);
    EXPECT_TRUE(run.Done() && run.Get()) << script;
    EXPECT_EQ(_listener->heard, lines) << script;
  }
}

TEST_F(ScriptTest, AStoppedScriptEndsAtOnceAndLeavesTheNextAlone) {
  // The first line is heard as soon as Play is called, before a frame has run. S_2 among the lines
  // heard would mean that the stopped script went on.
  auto first = Play("narrate;narrate");
  _controller->Stop();
  ASSERT_TRUE(first.Done());
  EXPECT_FALSE(first.Get());
  // Empty lines count too, which makes this one S_3.
  auto second = Play(";;narrate");
  Loop::Run(0.2);
  EXPECT_TRUE(second.Get());
  EXPECT_THAT(_listener->heard, ElementsAre("S_1", "S_3"));
}

TEST_F(ScriptTest, AMistakeIsNamedWithItsLine) {
  const std::pair<std::string, std::string> cases[] = {
      {"hush;dance", "line 2: there is no command dance"},
      {"enter Aster upstairs", "upstairs means nothing"},
      {"move Left 3", "a word is missing"},
      {"option a;a:", "follows \"choose\""},
      {"skip nowhere", "no label nowhere"},
      {"back:;narrate;skip back", "line 3: a skip leads only forwards"},
      {"do NcNothing", "NcNothing"},
  };
  for (auto& each : cases)
    EXPECT_THAT([&] { Play(each.first).Forget(); },
                testing::ThrowsMessage<FormatError>(HasSubstr(each.second)));
}

TEST_F(ScriptTest, VariablesGoIntoACopyOfTheKey) {
  // A plain name is looked up on the blackboard passed in, and one with a slash on the object
  // named before it. A name found nowhere stays as text without its brackets.
  _controller->Host().Add<Blackboard>().Set("floor", 3);
  Object::Create("World").Add<Blackboard>().Set("mood", std::string("Sad"));
  SayStatement line;
  line.DialogueKey = "LINE_[floor]_[World/mood]_[other]";
  EXPECT_EQ(line.BlackboardReplace(_controller->Get<Blackboard>()).DialogueKey, "LINE_3_Sad_other");
}

TEST_F(ScriptTest, EveryScriptOfTheSandboxCanBeRead) {
  int count = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator("sandbox/content/Resources/Prefabs/UI"))
    if (file.path().extension() == ".txt")
      count += !ReadDialogueScript(file.path().stem(), Files::Read(file.path()).value()).Name.empty();
  // Keeps the test from passing when the folder holds hardly any scripts.
  EXPECT_GT(count, 50);
}

TEST(NicknameTest, IsCleanedAndCountedByLetters) {
  EXPECT_EQ(NicknameRules::Cleaned("루나 ☆Lu_na😀", "[^A-Za-z가-힣]"), "루나Luna");
  EXPECT_EQ(NicknameRules::Cleaned("a b", ""), "a b");
  // Three characters count as 4, so the length is neither the number of characters nor that of
  // UTF-8 bytes.
  EXPECT_EQ(NicknameRules::LengthOf("aル😀"), 4);
  EXPECT_EQ(NicknameRules::Trimmed("\u200BLuna\u200B\u200B"), "Luna");
  for (auto [name, isGood] :
       {std::pair("루", false), {"루나", true}, {"0123456789", true}, {"0123456789a", false}})
    EXPECT_EQ(NicknameRules::HasGoodLength(name), isGood) << name;
}

}  // namespace
}  // namespace Korvane
