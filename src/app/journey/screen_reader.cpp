/*
 * Reads the object tree as a player would see the screen: which scene and popups are there, what
 * they say and where they can be touched. A path goes from ElementsOnScreen through ElementsIn to
 * ElementsCalled, which searches by name, text and class; FindOnScreen then scrolls to the matches
 * and tests them with TouchPlaceOf. The state is read afresh at each call. The results are plain
 * pointers to objects owned elsewhere, so they are to be used before the screen changes.
 */
#include "app/journey/screen_reader.h"

#include <regex>

#include "app/journey/step.h"
#include "core/app.h"
#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/draw/text_tags.h"
#include "engine/io/http_lockstep.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/popup/popup_system.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {
namespace {

using Elements = std::vector<Object*>;

// A label without rich text shows its angle brackets as they are, so its text is returned
// unchanged. Otherwise the tags are parsed away and the remaining letters are put together again
// as UTF-8.
std::string ReadableText(const Label& label) {
  if (!label.richText || label.text.find('<') == label.text.npos) return label.text;
  std::string text;
  for (auto& letter : ReadTags(label.text, {})) text += ToUtf8(letter.code);
  return text;
}

bool IsVisible(const Object& element) { return CanvasGroup::On(element).alpha > 0; }

// In world coordinates. An element without a rectangle is taken at its own origin.
glm::vec2 CenterOf(const Object& element) {
  auto* rectangle = element.Rectangle().Get();
  return glm::vec2(element.ToWorld({rectangle ? rectangle->LocalBox().Center() : glm::vec2(0), 0}));
}

// Its content moves until the element lies in its view.
void ScrollTo(const Object& element) {
  auto* scroll = element.GetInParents<ScrollView>();
  // An element can lie under a scroll view and yet outside its content, as a scroll bar may;
  // moving the content wouldn't move it.
  if (!scroll || !scroll->content || !element.IsWithin(scroll->content->Host())) return;
  auto* view = scroll->content->Host().Parent();
  if (!view || !view->Rectangle()) return;
  auto box = view->Rectangle()->LocalBox();
  // Compared in the view's own coordinates, as its box is local. Only the center has to be inside,
  // so an element cut off at the edge may stay where it is.
  auto place = glm::vec2(view->ToLocal({CenterOf(element), 0}));
  if (box.Contains(place)) return;
  // Brings the element to the middle of the view: with the center at (0, 0) and the element at (0,
  // -300), the content moves by (0, 300). An axis that doesn't scroll is left alone below.
  auto move = box.Center() - place;
  // Comes before the move, so that a scroll still under way doesn't carry the content on.
  scroll->Stop();
  scroll->content->anchoredPosition +=
      glm::vec2(scroll->horizontal ? move.x : 0, scroll->vertical ? move.y : 0);
  // The move may have pulled the content past its end. A position of 1.2 goes back to 1, and the
  // element then lies off the middle. Without a limit the content stays where it was put.
  auto position = scroll->Position();
  if (scroll->limit != ScrollLimit::None) scroll->SetPosition(glm::clamp(position, 0.0f, 1.0f));
}

// The objects of the outermost canvases, in the order in which they are drawn.
Elements Surfaces() {
  Elements surfaces;
  // A canvas inside another is left out, as a search through the outer one reaches it anyway; its
  // texts would otherwise be listed twice.
  for (auto* canvas : Canvas::InDrawingOrder())
    if (auto* above = canvas->Host().Parent(); !above || !above->GetInParents<Canvas>())
      surfaces.push_back(&canvas->Host());
  return surfaces;
}

// Upper and lower case don't matter. "Popup*" fits each name that begins so, and "*" alone fits
// all names. Without the star the whole name must fit, up to "(Clone)": "PopupShop(Clone)" is
// called "popupshop".
bool IsCalled(const Object& element, std::string_view name) {
  std::string_view own = element.Name();
  if (name.ends_with('*'))
    return SameInAnyCase(own.substr(0, name.size() - 1), name.substr(0, name.size() - 1));
  return SameInAnyCase(own.substr(0, own.find("(Clone)")), name);
}

// What a word names, in the order in which it is meant.
struct Matches {
  Elements named, labelled, ofClass;

  void Collect(Object& tree, std::string_view word, const ComponentClass* wordsClass) {
    // An inactive object hides its whole subtree from the search.
    if (!tree.ActiveSelf()) return;
    if (tree.Rectangle() && IsCalled(tree, word)) named.push_back(&tree);
    // Unlike a name, a text must fit exactly, in case as well.
    if (auto* label = tree.Get<Label>(); label && ReadableText(*label) == word) labelled.push_back(&tree);
    if (wordsClass && tree.Get(*wordsClass)) ofClass.push_back(&tree);
    for (int i = 0; i < tree.ChildCount(); ++i) Collect(tree.Child(i), word, wordsClass);
  }
};

// Names come before texts, and texts before classes. An element that fits in several ways, or is
// reached through several trees, is kept once, at its first place.
Elements ElementsCalled(const Elements& trees, std::string_view word) {
  Matches matches;
  for (auto* tree : trees) matches.Collect(*tree, word, ComponentClass::Find(word));
  Elements all;
  for (auto* group : {&matches.named, &matches.labelled, &matches.ofClass})
    for (auto* element : *group)
      if (std::ranges::count(all, element) == 0) all.push_back(element);
  return all;
}

// As one reads, counted from 1. What lies in another of them doesn't count.
Elements NthOf(const Elements& elements, size_t number) {
  constexpr float rowHeight = 16;  // pixels
  Elements outer;
  // IsWithin holds for the element itself too, so a count of 1 means that it lies in no other
  // match.
  std::ranges::copy_if(elements, std::back_inserter(outer), [&](auto* one) {
    return IsVisible(*one) &&
           std::ranges::count_if(elements, [&](auto* other) { return one->IsWithin(*other); }) == 1;
  });
  // World y grows upwards, hence the minus for top to bottom. Rounding puts slightly uneven
  // neighbours in one row: 805 / 16 and 795 / 16 both round to 50, so x decides between them.
  std::ranges::stable_sort(outer, {}, [](auto* element) {
    auto place = CenterOf(*element);
    return std::pair(-std::round(place.y / rowHeight), place.x);
  });
  // Number 0 or one past the end gives nothing.
  return number >= 1 && number <= outer.size() ? Elements{outer[number - 1]} : Elements();
}

Elements ElementsIn(Object& tree, std::string_view path) {
  // A text may hold a slash or a bracket itself.
  Elements found = ElementsCalled({&tree}, path);
  if (!found.empty() || path.find_first_of("/[") == path.npos) return found;
  // Each part is searched for in what the part before it found. The search includes the roots of
  // these trees, so the first part may name the tree itself.
  found = {&tree};
  for (std::string_view part : Split(path, '/')) {
    if (part == "..") {
      // Roots go first, as the step up would turn them into null pointers.
      std::erase_if(found, [](auto* element) { return !element->Parent(); });
      for (auto*& element : found) element = element->Parent();
      continue;
    }
    // "Slot[2]" is split into the name "Slot" and the number 2.
    auto bracket = part.ends_with(']') ? part.rfind('[') : part.npos;
    found = ElementsCalled(found, part.substr(0, bracket));
    if (bracket == part.npos) continue;
    auto number = NumberIn(part.substr(bracket + 1, part.size() - bracket - 2));
    // What isn't a number counts as 0 and so finds nothing. A negative one is raised to 0, since
    // its conversion to size_t would be undefined.
    found = NthOf(found, static_cast<size_t>(std::max(0.0, number.value_or(0))));
  }
  return found;
}

// Even a faint fader counts as a cover; a missing one, or one without a canvas group, doesn't.
bool Covers(const Component* fader) {
  auto* group = fader ? fader->Host().GetInChildren<CanvasGroup>() : nullptr;
  return group && group->alpha > 0;
}

// An object without a Control has nothing that could switch it off, so it counts as answering.
bool AnswersTaps(const Object& element) {
  auto* control = element.Get<Control>();
  return !control || control->Reacts();
}

// With its parent's name, and the first text that it shows.
std::string DescribeControl(const Object& control) {
  auto name = control.Parent() ? control.Parent()->Name() + "/" + control.Name() : control.Name();
  auto texts = TextsIn(control);
  return texts.empty() ? name : fmt::format("{} (\"{}\")", name, texts.front());
}

}  // namespace

Object* SceneOnScreen() {
  if (auto* scene = SceneManager::CurrentScene()) return &scene->sceneObject();
  // The first one was loaded by nobody.
  auto scenes = Object::FindAll<SceneBase>();
  return scenes.empty() ? nullptr : &scenes.front()->Host();
}

std::vector<Object*> PopupsOnScreen() {
  std::vector<Object*> popups;
  if (!PopupManager::Current()) return popups;
  // The manager's list may hold empty entries and popups that are switched off, which are passed
  // over.
  for (auto& popup : PopupManager::Current()->OpenPopups())
    if (popup && popup->Host().ActiveInTree()) popups.push_back(&popup->Host());
  return popups;
}

bool IsScene(std::string_view name) {
  auto* scene = SceneOnScreen();
  return scene && scene->Name() == name;
}

bool IsAtStart() { return IsScene("ScEntry") || IsScene("ScTitle") || IsScene("ScDownload"); }

bool IsPopupShown(std::string_view name) {
  return std::ranges::any_of(PopupsOnScreen(), [&](auto* popup) { return popup->Name() == name; });
}

Object* ScreenInFront() {
  auto* popup = WaitingPopup();
  return popup ? &popup->Host() : SceneOnScreen();
}

std::string PathOf(const Object& element) {
  return element.Parent() ? PathOf(*element.Parent()) + "/" + element.Name() : element.Name();
}

std::vector<std::string> TextsIn(const Object& element) {
  std::vector<std::string> texts;
  // A label can be hidden by its own color or by the alpha of a canvas group, so both are tested.
  for (auto* label : element.GetAllInChildren<Label>())
    if (label->IsActive() && label->color.a > 0 && !label->text.empty() && IsVisible(label->Host()))
      texts.push_back(ReadableText(*label));
  return texts;
}

std::vector<std::string> TextsOnScreen() {
  std::vector<std::string> texts;
  for (auto* surface : Surfaces()) std::ranges::move(TextsIn(*surface), std::back_inserter(texts));
  return texts;
}

bool IsUnfinished(std::string_view text) {
  // Finds keys such as "TOASTMSG_SELECT_RELIC" and placeholders such as "{0}" or "{0:N0}";
  // "snake_case" passes, for want of a capital. Each alternative needs a '_' or a '{', so the
  // quick search below spares most plain texts the regex.
  static const std::regex keyOrPlaceholder(R"([A-Z][A-Za-z0-9]*_[A-Z0-9]|\{[0-9]+(:[^}]*)?\})");
  return text.find_first_of("_{") != text.npos &&
         std::regex_search(text.begin(), text.end(), keyOrPlaceholder);
}

bool IsInputFree() {
  if (InputBlockController::IsBlocking() || !EventSystem::IsOn()) return false;
  auto* popup = WaitingPopup();
  // A popup of the System layer counts as lying above the faders, so they don't matter to it. A
  // block of input, tested before, holds for it as well.
  bool isAboveCovers = popup && popup->LayerRoot() == PopupLayer::System;
  return isAboveCovers || (!Covers(App::ScreenFader.Get()) && !Covers(App::LoadingScreenFader.Get()));
}

bool IsAtRest() {
  auto* popups = PopupManager::Current();
  return IsInputFree() && !SceneManager::IsLoading() && !IsHttpBusy() && !(popups && popups->IsShowLoading());
}

std::vector<Object*> ElementsOnScreen(std::string_view path) {
  auto trees = Surfaces();
  // Added last and read first, as the loop runs backwards: the waiting popup leads, and the
  // canvases follow from the uppermost down.
  if (auto* popup = WaitingPopup()) trees.push_back(&popup->Host());
  Elements elements;
  for (auto tree = trees.rbegin(); tree != trees.rend(); ++tree)
    std::ranges::copy_if(ElementsIn(**tree, path), std::back_inserter(elements),
                         [](auto* element) { return IsVisible(*element); });
  return elements;
}

std::optional<glm::vec2> TouchPlaceOf(const Object& element) {
  auto place = CenterOf(element);
  // The center is compared with the screen's size directly, so world units have to be pixels of
  // the screen.
  if (!element.ActiveInTree() || !Box{{0, 0}, Screen::Size()}.Contains(place)) return std::nullopt;
  auto hits = EventSystem::HitsAt(place);
  if (hits.empty()) return std::nullopt;
  auto& top = hits.front()->Host();
  // The uppermost hit may be a part of the element, such as the label on a button, or something
  // around it, such as the button when its label is sought. Anything else covers the element.
  bool isFree = top.IsWithin(element) || element.IsWithin(top);
  return isFree ? std::optional(place) : std::nullopt;
}

std::optional<glm::vec2> FindOnScreen(std::string_view path) {
  for (auto* element : ElementsOnScreen(path)) {
    // Comes before the touch test, as it moves the element. An element that then proves covered
    // leaves its list scrolled.
    ScrollTo(*element);
    if (auto place = TouchPlaceOf(*element)) return place;
  }
  return std::nullopt;
}

std::vector<Object*> ControlsInTree() {
  Elements controls;
  for (auto* surface : Surfaces())
    for (auto* handler : surface->GetAllInChildren<ClickHandler>()) {
      // The handler is an interface beside Component, so only a dynamic cast leads across to the
      // object. The reference form throws if a handler is no component.
      auto& element = dynamic_cast<Component&>(*handler).Host();
      // An object with several handlers is listed once. Comparing with the last entry suffices as
      // long as its handlers come one after another.
      bool isListed = !controls.empty() && controls.back() == &element;
      if (!isListed && AnswersTaps(element)) controls.push_back(&element);
    }
  return controls;
}

std::vector<Object*> ControlsOnScreen() {
  auto controls = ControlsInTree();
  std::erase_if(controls, [](auto* control) { return !TouchPlaceOf(*control); });
  return controls;
}

std::string DescribeScreen() {
  auto* scene = SceneOnScreen();
  auto text = "  on the screen: scene " + (scene ? scene->Name() : "none");
  for (auto* popup : PopupsOnScreen()) text += ", popup " + popup->Name();
  if (!IsAtRest()) text += IsInputFree() ? "; something loads" : "; input is blocked or covered";
  text += "\n  to tap:";
  for (auto* control : ControlsOnScreen()) text += "  " + DescribeControl(*control);
  text += "\n  to read:";
  auto texts = TextsOnScreen();
  constexpr size_t most = 100;  // the uppermost
  // With 130 texts it starts at 30, with 40 at 0. The min keeps the unsigned subtraction from
  // wrapping around.
  for (size_t i = texts.size() - std::min(texts.size(), most); i < texts.size(); ++i)
    text += " \"" + texts[i] + "\"";
  return text;
}

}  // namespace Korvane
