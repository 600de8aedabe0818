#include "app/journey/screen_reader.h"

#include "engine/core/text.h"
#include "engine/draw/screen.h"
#include "engine/draw/text_tags.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {
namespace {

std::string ReadableText(const Label& label) {
  std::string text;
  for (auto& letter : label.richText ? ReadTags(label.text, {}) : ReadPlain(label.text, {}))
    text += ToUtf8(letter.code);
  return text;
}

glm::vec2 CenterOf(const Object& element) {
  auto* rectangle = element.Rectangle().Get();
  return glm::vec2(element.ToWorld({rectangle ? rectangle->LocalBox().Center() : glm::vec2(0), 0}));
}

// Its content moves until the element lies in its view.
void ScrollTo(const Object& element) {
  auto* scroll = element.GetInParents<ScrollView>();
  if (!scroll || !scroll->content || !element.IsWithin(scroll->content->Host())) return;
  auto* view = scroll->content->Host().Parent();
  if (!view || !view->Rectangle()) return;
  auto box = view->Rectangle()->LocalBox();
  auto place = glm::vec2(view->ToLocal({CenterOf(element), 0}));
  if (box.Contains(place)) return;
  auto move = box.Center() - place;
  scroll->Stop();
  scroll->content->anchoredPosition +=
      glm::vec2(scroll->horizontal ? move.x : 0, scroll->vertical ? move.y : 0);
  auto position = scroll->Position();
  if (scroll->limit != ScrollLimit::None) scroll->SetPosition(glm::clamp(position, 0.0f, 1.0f));
}

std::optional<glm::vec2> TouchPlaceOf(const Object& element) {
  ScrollTo(element);
  auto place = CenterOf(element);
  auto hits = EventSystem::HitsAt(place);
  if (hits.empty()) return std::nullopt;
  auto& top = hits.front()->Host();
  bool isFree = top.IsWithin(element) || element.IsWithin(top);
  return isFree ? std::optional(place) : std::nullopt;
}

void Collect(const Object& tree, std::string_view nameOrText, std::vector<const Object*>& named,
             std::vector<const Object*>& labelled) {
  if (!tree.ActiveSelf()) return;
  if (tree.Rectangle() && SameInAnyCase(tree.Name(), nameOrText)) named.push_back(&tree);
  if (auto* label = tree.Get<Label>(); label && ReadableText(*label) == nameOrText) labelled.push_back(&tree);
  for (int i = 0; i < tree.ChildCount(); ++i) Collect(tree.Child(i), nameOrText, named, labelled);
}

std::optional<glm::vec2> FindIn(const Object& tree, std::string_view nameOrText) {
  std::vector<const Object*> named, labelled;
  Collect(tree, nameOrText, named, labelled);
  for (auto* found : {&named, &labelled})
    for (auto* element : *found)
      if (auto place = TouchPlaceOf(*element)) return place;
  return std::nullopt;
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
  for (auto& popup : PopupManager::Current()->OpenPopups())
    if (popup && popup->Host().ActiveInTree()) popups.push_back(&popup->Host());
  return popups;
}

std::vector<std::string> TextsOnScreen() {
  std::vector<std::string> texts;
  for (auto* canvas : Canvas::InDrawingOrder())
    for (auto* label : canvas->Host().GetAllInChildren<Label>())
      if (label->IsActive() && label->color.a > 0 && !label->text.empty() &&
          CanvasGroup::On(label->Host()).alpha > 0)
        texts.push_back(ReadableText(*label));
  return texts;
}

std::optional<glm::vec2> FindOnScreen(std::string_view nameOrText) {
  auto popups = PopupsOnScreen();
  if (!popups.empty())
    if (auto place = FindIn(*popups.back(), nameOrText)) return place;
  auto canvases = Canvas::InDrawingOrder();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
    if (auto place = FindIn((*canvas)->Host(), nameOrText)) return place;
  return std::nullopt;
}

std::string DescribeScreen() {
  auto* scene = SceneOnScreen();
  auto text = "scene " + (scene ? scene->Name() : "none");
  for (auto* popup : PopupsOnScreen()) text += "\npopup " + popup->Name();
  auto texts = TextsOnScreen();
  constexpr size_t most = 60;  // the uppermost
  for (size_t i = texts.size() - std::min(texts.size(), most); i < texts.size(); ++i)
    text += "\n  \"" + texts[i] + "\"";
  return text;
}

}  // namespace Korvane
