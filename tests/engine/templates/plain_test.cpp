/*
 * Checks that a popup and a scene can be had by name with the parts their components declare,
 * though no test here writes a file for them. The component classes hold little more than settings
 * and children; the tests look whether these references are filled, how the objects are nested and
 * whether a tap at a button's centre reaches it. ShowPopup makes the popup, ExpectWhole checks its
 * parts and Clicks counts taps. The last test covers the rules that turn a field name into an
 * object name, a readable text and a subject.
 */
#include "engine/templates/plain.h"

#include "engine/io/files.h"
#include "engine/templates/field_names.h"
#include "engine/templates/scene_file.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "support/interface_test.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

// Serves both the row and the popup. Its button is expected on the card's own object, not on a
// child.
class BookCard : public Component {
  COMPONENT(BookCard, Component)
  SETTINGS((Ptr<Button>, _button), (Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Object>, _newMark))
};
REGISTER_COMPONENT(BookCard);

// Its rectTransform must be the very rectangle that BookList holds as _listItem.
class BookRow : public Component {
  COMPONENT(BookRow, Component)
  SETTINGS((Ptr<Rectangle>, rectTransform), (Ptr<BookCard>, _card), (Ptr<Label>, _author),
           (Ptr<Label>, _desc), (Ptr<Button>, _btn_Read), (Ptr<Slider>, _progress))
};
REGISTER_COMPONENT(BookRow);

// The rectangles nest: the viewport holds the content, and the content holds the row.
class BookList : public Component {
  COMPONENT(BookList, Component)
  SETTINGS((Ptr<Rectangle>, _viewPort), (Ptr<Rectangle>, _contentRectTransform), (Ptr<Rectangle>, _listItem),
           (Ptr<ScrollView>, _scrollRect), (Ptr<Object>, _emptyMessage))
  CHILDREN((BookRow, "ListItem"))
};
REGISTER_COMPONENT(BookList);

// The 4 and 5 behind the list settings are the lengths ExpectWhole asks for. Footer/Price is a
// child without a setting, so it has to be looked up by its path.
class PopupBook : public Component {
  COMPONENT(PopupBook, Component)
  SETTINGS((Ptr<Label>, _titleText), (Ptr<Button>, _outsideButton), (Ptr<Button>, _closeButton),
           (Ptr<Label>, _desc), (Ptr<Label>, _yesText), (Ptr<Button>, _yes), (Ptr<Button>, _no),
           (Ptr<Label>, _noText), (std::vector<Ptr<Toggle>>, _chapters, 4),
           (std::vector<Ptr<Image>>, _stars, 5), (Ptr<BookCard>, _card))
  CHILDREN((Label, "Footer/Price"))
};
REGISTER_COMPONENT(PopupBook);

// The _self setting has the type of the class itself and must lead back to this same component,
// not to another part.
class ScLibraryPresenter : public Component {
  COMPONENT(ScLibraryPresenter, Component)
  SETTINGS((Ptr<Canvas>, _mainCanvas), (Ptr<BookList>, _list), (Ptr<Toggle>, _onlyNew),
           (Ptr<Button>, _sortButton), (Ptr<Label>, _count), (Ptr<ScLibraryPresenter>, _self))
};
REGISTER_COMPONENT(ScLibraryPresenter);

class PlainTest : public InterfaceTest {
 protected:
  TempFolder _files{"sandbox/content"};

  PopupBook& ShowPopup() {
    auto& popup = *Instantiate(*LoadTemplate("Prefabs/UI/Popup/PopupBook"), canvas).Get<PopupBook>();
    Loop::Run(0.05);
    return popup;
  }
  // The ASSERTs guard the indexing below them. They leave only this helper, so the calling test
  // goes on after a failure, and they need a function that returns void.
  static void ExpectWhole(const PopupBook& popup) {
    EXPECT_TRUE(popup._titleText && popup._outsideButton && popup._closeButton && popup._desc &&
                popup._noText);
    EXPECT_TRUE(popup._card && popup._card->_button && popup._card->_icon && popup._card->_newMark);
    ASSERT_EQ(popup._chapters.size(), 4u);
    ASSERT_EQ(popup._stars.size(), 5u);
    EXPECT_TRUE(popup._chapters[3] && popup._stars[4]);
    auto* price = popup.Host().Find("Footer/Price");
    EXPECT_TRUE(price && price->Get<Label>());
  }
  int Clicks(Button& button, glm::vec2 at) {
    int clicks = 0;
    // The subscription ends with the function, so each call counts just the clicks of its own tap.
    ScopedSubscription listening = button.Clicks().Subscribe([&] { ++clicks; });
    Tap(at);
    return clicks;
  }
};

TEST_F(PlainTest, APopupCanBeReadAndTapped) {
  auto& popup = ShowPopup();
  ExpectWhole(popup);
  EXPECT_EQ(popup._titleText->text, "Popup Book");
  // The text setting must find the label inside the button of the same subject, not a label of its
  // own elsewhere.
  EXPECT_EQ(popup._yesText, popup._yes->Host().GetInChildren<Label>());
  EXPECT_EQ(popup._yesText->text, "Yes");
  EXPECT_EQ(popup._card->_button, popup._card->Get<Button>());
  // The list holds addresses of the Ptr settings, hence the double dereference. One click each
  // also shows that nothing else in the popup covers the middle of these buttons.
  for (auto* button : {&popup._yes, &popup._no, &popup._closeButton, &popup._card->_button})
    EXPECT_EQ(Clicks(**button, CenterOf((*button)->Host())), 1) << (*button)->Host().Name();
  EXPECT_EQ(Clicks(*popup._outsideButton, {540, 30}), 1);
  // The description lies over the outside button and has to stop the tap, or reading the popup
  // would count as tapping beside it.
  EXPECT_EQ(Clicks(*popup._outsideButton, CenterOf(popup._desc->Host())), 0);
}

TEST_F(PlainTest, PartsAreThereWithoutAnyFile) {
  TempFolder empty;
  ExpectWhole(ShowPopup());
}

TEST_F(PlainTest, ASceneHasItsPresenterAndListsWithARow) {
  auto loading = LoadScene("ScLibrary");
  Loop::Run(0.1);
  auto root = loading.Get()->Roots().at(0);
  EXPECT_EQ(root->Name(), "ScLibrary");
  auto& presenter = *root->Get<ScLibraryPresenter>();
  EXPECT_EQ(presenter._mainCanvas, root->Get<Canvas>());
  EXPECT_EQ(presenter._self, &presenter);

  auto& list = *presenter._list;
  EXPECT_EQ(list._scrollRect->content, list._contentRectTransform);
  EXPECT_EQ(list._contentRectTransform->Host().Parent(), &list._viewPort->Host());
  auto& row = *list._listItem->Get<BookRow>();
  EXPECT_EQ(row.rectTransform, list._listItem);
  EXPECT_EQ(row.Host().Parent(), &list._contentRectTransform->Host());
  // The row takes its width from the viewport, within one unit.
  EXPECT_NEAR(list._listItem->sizeDelta.x, list._viewPort->Width(), 1);
  EXPECT_GT(list._listItem->sizeDelta.y, 200);
  // All of it is on the screen.
  EXPECT_GT(CenterOf(presenter._sortButton->Host()).y, 180);
}

TEST(FieldNames, AreReadable) {
  struct Case {
    std::string_view field, object, readable, subject;
  };
  // An object name drops the leading underscore and raises the first letter. The readable name
  // also drops a kind word such as Btn, Button or Text and splits the rest, keeping capitals in a
  // row together: "_mainHPText" gives "Main HP". The subject is that name in lower case without
  // spaces. A bare "_button" has nothing but its kind word, which stays readable but leaves the
  // subject empty.
  for (auto& each : std::initializer_list<Case>{
           {"_closeButton", "CloseButton", "Close", "close"},
           {"_btn_TeamEdit", "Btn_TeamEdit", "Team Edit", "teamedit"},
           {"itemTimeLimit2", "ItemTimeLimit2", "Item Time Limit 2", "itemtimelimit2"},
           {"_mainHPText", "MainHPText", "Main HP", "mainhp"},
           {"_button", "Button", "Button", ""}}) {
    EXPECT_EQ(ObjectNameOf(each.field), each.object);
    EXPECT_EQ(ReadableNameOf(each.field), each.readable);
    EXPECT_EQ(SubjectOf(each.field), each.subject);
  }
}

}  // namespace
}  // namespace engine
