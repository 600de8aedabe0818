/*
 * Types into a field through posted input events, one frame for each, and compares its text, its
 * label and the changes it tells. A tap on the field starts the editing; a tap elsewhere, the back
 * key, a lock or hiding it ends it. Much of it is about input methods, where a syllable is first
 * shown as a composition and settled later, sometimes after the field was left or after the next
 * key.
 */
#include "engine/ui/input_field.h"

#include "engine/ui/event_system.h"
#include "engine/ui/label.h"
#include "support/interface_test.h"

namespace engine {
namespace {

using testing::ElementsAre;

class InputFieldTest : public InterfaceTest {
 protected:
  InputFieldTest() {
    // Built asleep so that label and placeholder are in place before the field awakens.
    auto tree = Object::CreateAsleep("field");
    tree->Add<TouchArea>();
    auto& made = tree->Add<InputField>();
    made.label = &label;
    made.placeholder = &placeholder;
    element = &Object::Awaken(std::move(tree), canvas);
    element->Rectangle()->SetSize({600, 100});
    field = &made;
    field->Changes().Subscribe([this](const std::string& text) { changes.push_back(text); }).AddTo(*field);
  }
  static void Type(std::string text, Kind kind = Kind::Text) {
    Input::Post({.kind = kind, .text = std::move(text)});
    Loop::Frame();
  }
  static void Press(Key key) {
    Input::PostKey(key, true);
    Loop::Frame();
  }

  Label& label = Element("label", canvas, {0, 0}, {600, 100}).Add<Label>();
  Object& placeholder = Element("placeholder", canvas, {0, 500});
  Object* element;
  InputField* field;
  std::vector<std::string> changes;
};

TEST_F(InputFieldTest, ItTakesWhatIsTypedFromATapToATapElsewhere) {
  Type("lost");
  EXPECT_FALSE(Input::TextWanted());
  Tap(*element);
  EXPECT_TRUE(Input::TextWanted());
  EXPECT_TRUE(placeholder.ActiveSelf());
  Type("유니");
  Press(Key::Left);
  Type("<b>");
  EXPECT_EQ(label.CharacterCount(), 5) << "tags are not read";
  // The caret stands behind "<b>": Backspace takes the ">" before it, Delete the syllable after
  // it.
  Press(Key::Backspace);
  Press(Key::Delete);
  EXPECT_EQ(field->text, "유<b");
  EXPECT_EQ(label.text, "유<b");
  EXPECT_FALSE(placeholder.ActiveSelf());
  EXPECT_THAT(changes, ElementsAre("유니", "유<b>니", "유<b니", "유<b"));
  Tap({5, 5});
  EXPECT_FALSE(field->Editing() || Input::TextWanted());
  Type("lost");
  EXPECT_EQ(field->text, "유<b");
}

TEST_F(InputFieldTest, AnUnsettledWordIsShownButNotYetPartOfTheText) {
  field->Set("ab");
  Tap(*element);
  Press(Key::End);
  // Puts the caret between a and b, wherever the tap had left it.
  Press(Key::Left);
  Type("か", Kind::Composition);
  EXPECT_EQ(label.text, "aかb");
  Press(Key::Backspace);
  EXPECT_EQ(field->text, "ab") << "the key belongs to the input method";
  Type("火");
  EXPECT_EQ(field->text, "a火b");
  EXPECT_EQ(label.text, "a火b");
}

TEST_F(InputFieldTest, KeepsTheLastSyllableThatWasStillBeingWritten) {
  Tap(*element);
  Type("김");
  Type("철", Kind::Composition);
  // Leaves the field while 철 is still a composition. The text that arrives next is accepted
  // although the editing is over.
  field->OnDeselected();
  Type("철");  // the input method sends it afterwards
  EXPECT_EQ(field->text, "김철");
}

TEST_F(InputFieldTest, ADigitThatComesBeforeTheSyllableItEndedFollowsIt) {
  field->Set("ab");
  Tap(*element);
  Press(Key::End);
  Press(Key::Left);
  Type("수", Kind::Composition);
  Type("1");
  Type("", Kind::Composition);
  Type("수");
  Type("2");
  // The 1 came while 수 was still a composition, so the late 수 goes in front of it; the 2 follows
  // both.
  EXPECT_EQ(field->text, "a수12b");
  // 啊 is composed as "a"; a Latin letter that follows is no part of it.
  Type("a", Kind::Composition);
  Type("啊");
  Type("", Kind::Composition);
  Type("a");
  // The composition "a" was already settled as 啊, so the next "a" is a letter of its own and goes
  // behind.
  EXPECT_EQ(field->text, "a수12啊ab");
  // Nor is a syllable late that comes once more, as from the clipboard.
  field->Set("");
  Type("수", Kind::Composition);
  for (auto* typed : {"수", "1", "수"}) Type(typed);
  // The first 수 settled the composition, so the second is new text and stays behind the 1.
  EXPECT_EQ(field->text, "수1수");
  field->characterLimit = 2;
  field->Set("철");
  Press(Key::End);
  Type("수", Kind::Composition);
  Type("1");
  Type("수");
  // Of two places 철 has one and the late 수 gets the other, ahead of the digit that came before it.
  EXPECT_EQ(field->text, "철수") << "the digit has no room";
}

TEST_F(InputFieldTest, TheBackKeyEndsTheWritingAndNothingElse) {
  Tap(*element);
  Input::PostKey(Key::Escape, true);
  bool seen = false;
  // Looks at the key in the same frame: the field uses it up while editing, so others do not see
  // it pressed.
  EveryFrame().Subscribe([&] { seen |= Input::Pressed(Key::Escape); }).AddTo(*element);
  Loop::Frame();
  EXPECT_FALSE(field->Editing());
  Input::PostKey(Key::Escape, false);
  Loop::Frame();
  EXPECT_FALSE(seen);
  Press(Key::Escape);
  EXPECT_TRUE(seen);
}

TEST_F(InputFieldTest, TheLimitCountsLettersAndCodeMaySetTheTextWhileItIsEdited) {
  field->characterLimit = 4;
  Tap(*element);
  Type("가나다라마");
  EXPECT_EQ(field->text, "가나다라");
  Type("x");
  Press(Key::Home);
  Press(Key::Right);
  field->SetSilently("가나\n라");
  Type("y");
  // The line break is dropped, which leaves three letters and room for one more. The caret keeps
  // its place behind the first letter through the silent change.
  EXPECT_EQ(field->text, "가y나라");
  EXPECT_THAT(changes, ElementsAre("가나다라", "가y나라"));
  // The caret stood behind the second letter and has to come back to the start of the empty text.
  field->SetSilently("");
  Type("z");
  EXPECT_EQ(field->text, "z");
}

TEST_F(InputFieldTest, ALockedOrHiddenFieldTakesNothingUntilItIsTappedAgain) {
  field->interactable = false;
  Tap(*element);
  EXPECT_FALSE(field->Editing());
  field->interactable = true;
  Tap(*element);
  EXPECT_TRUE(field->Editing());
  field->interactable = false;
  Type("x");
  // Unlocking does not resume the editing that the lock ended, so this x is lost as well.
  field->interactable = true;
  Type("x");
  Tap(*element);
  element->SetActive(false);
  EXPECT_FALSE(Input::TextWanted());
  element->SetActive(true);
  Type("x");
  EXPECT_EQ(field->text, "");
  Tap(*element);
  Type("y");
  EXPECT_EQ(field->text, "y");
}

TEST_F(InputFieldTest, ATapMovesTheCaretBetweenTheLettersItHit) {
  label.align = TextAlign::Left;
  field->Set("MMMM");
  Tap(*element);
  float width = label.Measure("MM").x;
  // The label is 600 wide and aligned left, so its text starts 300 left of the centre. Adding the
  // width of two letters hits the gap behind the second.
  Tap(CenterOf(*element) + glm::vec2(width - 300, 0));
  Type("i");
  EXPECT_EQ(field->text, "MMiMM");
}

}  // namespace
}  // namespace engine
