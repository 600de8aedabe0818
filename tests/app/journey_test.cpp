/*
 * Plays written journeys on a scene of sixty doors and checks both what they achieve and how they
 * fail. The fixture makes the popup manager, then loads the scene; Play runs a script while the
 * loop turns and gives back its outcome as text. One door asks a question in a popup, and the
 * answer lands in a label that the scripts read. The last test needs no scene, because a script
 * with a mistake is refused when its Journey is constructed.
 */
#include "app/journey/journey.h"

#include "app/journey/screen_reader.h"
#include "engine/templates/scene_file.h"
#include "engine/ui/layout_group.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/scene/scene_base.h"
#include "support/interface_test.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

// A long list of doors; one leads to a question.
class ScDoorsPresenter : public SceneBase {
  COMPONENT(ScDoorsPresenter, SceneBase)
  SETTINGS((std::vector<Ptr<Button>>, _doors, 60), (Ptr<Label>, _answer))

 protected:
  void OnStarted() override {
    // Scripts count elements from one, so index 58 is the door they call Doors59.
    _doors[58]->Clicks().Subscribe([this] { AskAsync().Forget(); }).AddTo(*this);
  }
  void OnFrame() override {
    if (Input::Pressed(Key::Escape)) PopupManager::Current()->IsEnableClose();
  }

 private:
  Task<> AskAsync() {
    // This second is why a script that expects the popup has to allow time for it, as with "within
    // 3".
    co_await Delay(1);
    bool yes = co_await PopupManager::Current()->ShowYesNoAsync("Open the <b>red</b> door?");
    _answer->text = yes ? "It is open" : "It stays closed";
  }
};
REGISTER_COMPONENT(ScDoorsPresenter);

class JourneyTest : public InterfaceTest {
 protected:
  JourneyTest() {
    Files::SetFolders(_folder / "own", "sandbox/content");
    auto loader = std::make_shared<ResourcesAssetLoader>();
    _popups = std::make_unique<PopupManager>(loader);
    _popups->InitializeAsync().Get();
    // Loading needs the loop to turn, so it is started, given a tenth of a second, and only then
    // asked for its result.
    auto loading = LoadScene("ScDoors");
    Loop::Run(0.1);
    loading.Get();
  }
  // What went wrong; empty where all came true.
  std::string Play(std::string_view steps, double seconds = 20) {
    Journey journey(steps, _folder.Path());
    journey.Allow("LocalizeMaster");  // no tables were downloaded
    auto playing = journey.PlayAsync();
    // The seconds are a limit on the whole script, so they must exceed the sum of its waits, or
    // the result is "still playing".
    Loop::Run(seconds);
    if (!playing.Done()) return "still playing";
    try {
      playing.Get();
      return "";
    } catch (const std::runtime_error& error) {
      return error.what();
    }
  }

  TempFolder _folder;
  std::unique_ptr<PopupManager> _popups;
};

TEST_F(JourneyTest, PlaysAsAPlayerWould) {
  // The door is used twice: going back counts as a no and gives "stays closed", then Yes gives "is
  // open".
  EXPECT_EQ(Play(R"(
      expect scene ScDoors            # the plain one
      drag screen 0 300
      tap "Doors 59" within 2
      expect popup PopupSystem within 3
      expect text "the red door"
      key back
      expect no popup PopupSystem
      expect text "stays closed"
      tap Doors59
      tap Yes                         # comes after a second
      expect text "is open"
      picture open.png)"),
            "");
  EXPECT_GT(Files::Size(_folder / "open.png"), 10000);
}

TEST_F(JourneyTest, SaysWhatItMissedAndWhatThereWas) {
  auto message = Play("expect scene ScDoors\n\nexpect popup PopupShop within 1.5");
  EXPECT_THAT(message,
              testing::HasSubstr("line 3: expect popup PopupShop within 1.5: waited for 1.5 seconds"));
  EXPECT_THAT(message, testing::HasSubstr("scene ScDoors"));
  EXPECT_THAT(message, testing::HasSubstr("\"Doors 57\""));
}

TEST_F(JourneyTest, FindsElementsByPathNumberAndClass) {
  // Quotes hold a path with a space together as one name, and a number in brackets picks one of
  // several matches.
  for (auto* element : {"Doors*[59]", "\"Doors59/Doors 59\"", "Button[59]"}) {
    EXPECT_EQ(Play(fmt::format("tap {}\ntap No\nexpect text closed in Answer", element)), "") << element;
  }
  EXPECT_EQ(Play("expect no text closed in Doors59\nexpect no element Doors59/Answer"), "");
  // Text that is absent from an element that exists is fine, but an element that isn't there fails
  // even "expect no text", after waiting for it.
  EXPECT_THAT(Play("expect no text closed in Nowhere within 1"), testing::HasSubstr("waited"));
}

TEST_F(JourneyTest, ChoosesLoopsAndKeepsHabits) {
  constexpr std::string_view habit = R"(
      to answer WORD
        tap Doors59
        tap WORD
      end)";
  // The habit goes after the steps, which shows that it may be used before it is defined and
  // leaves the steps' line numbers as they are.
  auto play = [&](std::string_view steps) { return Play(fmt::format("{}{}", steps, habit), 30); };
  // A round that answers No leaves "stays closed", so the next one takes the other branch and
  // answers Yes. Two rounds are therefore just enough, and the tap on Nowhere is skipped.
  EXPECT_EQ(play(R"(
      until text "is open" at most 2
        if text "stays closed"
          answer Yes
        otherwise
          answer No
        end
      end
      unless text "is open"
        tap Nowhere
      end
      expect text "is open")"),
            "");
  EXPECT_THAT(play("until text ajar at most 2\nanswer No\nend"),
              testing::HasSubstr("2 rounds weren't enough"));
  EXPECT_THAT(play("repeat 0\nanswer Never\nend\nrepeat 1\nanswer Maybe\nend"),
              testing::AllOf(testing::StartsWith("line 9: tap Maybe"),
                             testing::HasSubstr("within line 5: answer Maybe")));
  // The failed tap on Maybe left the popup open, and this closes it.
  EXPECT_EQ(Play("tap No"), "");
}

TEST_F(JourneyTest, FailsForErrorsOnItsWayUnlessTheyAreAllowed) {
  // Both errors come half a second into the script, one from a missing prefab and one thrown out
  // of the task.
  auto playWithErrors = [this](std::string_view steps) {
    Launch([]() -> Task<> {
      co_await Delay(0.5);
      co_await PopupManager::Current()->CreateAsync("PopupNobodyBuilt");
      throw std::logic_error("a task broke");
    }).Forget();
    return Play(steps);
  };
  EXPECT_THAT(
      playWithErrors("\nwait 1\nallow broke"),
      testing::AllOf(testing::HasSubstr("line 2: Prefab not found"), testing::HasSubstr("a task broke")));
  EXPECT_EQ(playWithErrors("allow PopupNobodyBuilt\nallow broke\nwait 1"), "");
}

TEST_F(JourneyTest, FailsForAnUnfinishedTextInAPicture) {
  Object::FindAll<ScDoorsPresenter>().at(0)->_answer->text = "<b>{0}</b> doors";
  EXPECT_THAT(Play("window 1:8\npicture doors.png\nwindow 9:16"),
              testing::HasSubstr("a label shows \"{0} doors\""));
  // A numbered placeholder or capitals joined by underscores count as unfinished; a single word in
  // capitals, or braces around a word, do not.
  for (auto* text : {"UI_SHOP_TITLE", "Get ITEM_12_NAME now", "{1:N0} left"})
    EXPECT_TRUE(IsUnfinished(text)) << text;
  for (auto* text : {"AUTO", "HP 10/20", "^_^", "{ sigh }"}) EXPECT_FALSE(IsUnfinished(text)) << text;
}

TEST_F(JourneyTest, WanderingFailsWhereInputStaysBlocked) {
  // The block is held in a variable to last through the whole of Play, whose 40 seconds leave room
  // for the 30 after which wandering gives up.
  auto block = InputBlockController::BlockWithUsing();
  EXPECT_THAT(Play("wander 50", 40), testing::HasSubstr("input is blocked for 30 seconds"));
}

TEST(JourneyText, NamesTheLineThatIsWrong) {
  for (auto* text : {"tap", "fly", "wait long", "expect door ScDoors", "drag A 1", "tap \"A", "key A",
                     "tap A B", "end", "otherwise", "if text A", "if door A\nend", "repeat often\nend"}) {
    try {
      Journey journey(std::string("wait 1\n") + text);
      ADD_FAILURE() << text;
    } catch (const std::invalid_argument& error) {
      EXPECT_THAT(error.what(), testing::StartsWith("line 2: ")) << text;
    }
  }
}

}  // namespace
}  // namespace Korvane
