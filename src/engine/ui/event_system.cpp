/*
 * Turns each frame's touches, wheel and keys into calls on handlers. HandleInput sends a new touch
 * to Press, which looks for handlers from the topmost graphic upwards through its parents, and
 * later ones to Follow, which moves or releases the pointer kept for that finger. Once a drag
 * begins, the click is gone. Pointers, selection, last press and event systems are static state
 * that handlers may change in the middle of a call, so the order of storing and sending matters
 * throughout.
 */
#include "engine/ui/event_system.h"

#include "engine/core/loop.h"
#include "engine/input/double_tap.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

REGISTER_COMPONENT(EventSystem);

namespace {

// A finger from press to release.
struct Pointer {
  PointerEvent event;
  Ptr<Object> press, click, drag;  // who handles each
};

std::vector<Pointer>& Pointers() {
  static std::vector<Pointer> pointers;
  return pointers;
}
std::vector<Ptr<EventSystem>>& Systems() {
  static std::vector<Ptr<EventSystem>> systems;
  return systems;
}
Ptr<Object>& SelectedElement() {
  static Ptr<Object> selected;
  return selected;
}

Subject<Unit>& Drops() {
  static Subject<Unit> drops;
  return drops;
}

Object* TopAt(glm::vec2 screenPoint) {
  auto canvases = Canvas::InDrawingOrder();
  // Backwards, since what is drawn last lies on top. The first canvas with a hit decides.
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
    auto hits = (*canvas)->HitsAt(screenPoint);
    if (!hits.empty()) return &hits.front()->Host();
  }
  return nullptr;
}

template <class Handler>
Handler* AsHandler(const Component& component) {
  return component.IsActive() ? dynamic_cast<Handler*>(const_cast<Component*>(&component)) : nullptr;
}

// The nearest object upwards, the element itself included. Inactive components don't count, so a
// parent may get what a disabled child would have taken.
template <class Handler>
Object* FindHandler(Object* element) {
  for (; element; element = element->Parent())
    for (auto& component : element->Components())
      if (AsHandler<Handler>(*component)) return element;
  return nullptr;
}

// Calls every handler of the kind on the object; what one throws doesn't keep it from the others.
template <class Handler, class... Args>
void Send(const Ptr<Object>& target, void (Handler::*call)(Args...), const std::decay_t<Args>&... args) {
  if (!target) return;
  Keep<Object> object(target.Get());
  auto& components = object->Components();
  // The index moves on only if the same component still stands there. If A of A, B, C removes
  // itself, B slides to 0 and is called next.
  for (size_t i = 0; i < components.size();) {
    auto component = components[i];
    if (auto* handler = AsHandler<Handler>(*component)) {
      try {
        (handler->*call)(args...);
      } catch (...) {
        ReportError(std::current_exception(), object->Name());
      }
    }
    // The handler may have destroyed components.
    if (i < components.size() && components[i].Get() == component.Get()) ++i;
  }
}

// What a press there would click, or else who would follow it.
Object* MetAt(glm::vec2 screenPoint) {
  auto* top = TopAt(screenPoint);
  if (auto* clicked = FindHandler<ClickHandler>(top)) return clicked;
  auto* pressed = FindHandler<PressHandler>(top);
  return pressed ? pressed : FindHandler<DragHandler>(top);
}

struct LastPress {
  int id = 0;  // of what it met; 0 for nothing
  Ptr<Object> met;
  glm::vec2 position{0};
  bool isClick = false;
  bool isRenewed = false;  // it stands for something else by now
};
LastPress& Last() {
  static LastPress last;
  return last;
}

// A double tap's second half that would click something which has come under the finger since the first.
bool IsStrayTap(const Touch& touch, Object* clicked) {
  auto* met = MetAt(touch.position);
  // Stored before any return, so the next press is compared with this one whatever the answer
  // here.
  auto before = std::exchange(Last(), {met ? met->Id() : 0, met, touch.position, clicked != nullptr});
  if (before.id == 0 || !clicked || !DoubleTap::IsSecondPress(touch.finger)) return false;
  if (before.isRenewed) return true;
  // Compared by the id noted at the first press, which doesn't need that object to exist still.
  if (before.isClick) return clicked->Id() != before.id;
  // Who has missed a button by a hair may hit it now.
  auto* there = MetAt(before.position);
  return !there || there->Id() != before.id;
}

void Press(const Touch& touch) {
  // A finger has one pointer at most; a leftover one goes without a call to its handlers.
  std::erase_if(Pointers(), [&](auto& old) { return old.event.finger == touch.finger; });
  Pointer pointer{{.finger = touch.finger, .position = touch.position, .pressPosition = touch.position}};
  auto* top = TopAt(touch.position);
  pointer.click = FindHandler<ClickHandler>(top);
  // A stray tap selects nothing and leaves no pointer, so Follow ignores the rest of this touch.
  if (IsStrayTap(touch, pointer.click.Get())) return;
  // Null if nothing there can be selected, so a press elsewhere deselects.
  EventSystem::Select(FindHandler<SelectHandler>(top));
  pointer.press = FindHandler<PressHandler>(top);
  pointer.drag = FindHandler<DragHandler>(top);
  pointer.event.pressed = pointer.press ? pointer.press : pointer.click ? pointer.click : Ptr<Object>(top);
  // Listed before the handlers run, so that Renew and DropClicks called from them reach this
  // press.
  Pointers().push_back(pointer);
  Send(pointer.press, &PressHandler::OnPointerDown, pointer.event);
  Send(pointer.drag, &DragHandler::OnDragPossible, pointer.event);
}

void BeginDrag(Pointer& pointer) {
  pointer.event.dragging = true;
  pointer.click = nullptr;
  // Another object takes the press over.
  if (pointer.press != pointer.drag)
    Send(std::exchange(pointer.press, nullptr), &PressHandler::OnPointerUp, pointer.event);
  // The first delta is the whole way since the press, in a copy; the OnDrag after it gets this
  // frame's part. Pressed at x 100 and now at 112 after a step of 5, OnBeginDrag gets 12 and
  // OnDrag 5.
  auto event = pointer.event;
  event.delta = event.position - event.pressPosition;
  Send(pointer.drag, &DragHandler::OnBeginDrag, event);
}

void Move(Pointer& pointer, const Touch& touch) {
  pointer.event.position = touch.position;
  pointer.event.delta = touch.delta;
  if (touch.delta == glm::vec2(0) || !pointer.drag) return;
  // Measured in a straight line from the press, so slow movement adds up: 6 across and 8 up make
  // 10, which is enough.
  auto way = glm::distance(touch.position, pointer.event.pressPosition);
  if (!pointer.event.dragging && way >= EventSystem::dragThreshold) BeginDrag(pointer);
  if (pointer.event.dragging) Send(pointer.drag, &DragHandler::OnDrag, pointer.event);
}

// The order is pointer up, click, end of drag. A click needs the release to lead to the same
// handler as the press, though not to the same graphic: two children of one button will do. What
// lies there is looked up after OnPointerUp, so changes made by that count.
void Release(Pointer& pointer, bool isCancelled) {
  pointer.event.cancelled = isCancelled;
  Send(pointer.press, &PressHandler::OnPointerUp, pointer.event);
  if (!isCancelled && pointer.click &&
      FindHandler<ClickHandler>(TopAt(pointer.event.position)) == pointer.click.Get())
    Send(pointer.click, &ClickHandler::OnPointerClick, pointer.event);
  if (pointer.event.dragging) Send(pointer.drag, &DragHandler::OnEndDrag, pointer.event);
}

void ReleaseAll() {
  // The list is emptied first, so a handler that leads back here doesn't release a pointer twice.
  for (auto& pointer : std::exchange(Pointers(), {})) Release(pointer, true);
}

// Handlers may end up here again, so each pointer is worked on outside the list.
void Follow(const Touch& touch) {
  auto& pointers = Pointers();
  auto at =
      std::find_if(pointers.begin(), pointers.end(), [&](auto& p) { return p.event.finger == touch.finger; });
  if (at == pointers.end()) return;
  auto pointer = std::move(*at);
  pointers.erase(at);
  // An ending touch is moved first, so its last step still counts and may even begin the drag that
  // Release then ends.
  Move(pointer, touch);
  if (touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled)
    Release(pointer, touch.phase == Touch::Phase::Cancelled);
  else
    Pointers().push_back(std::move(pointer));
}

void Wheel(glm::vec2 amount) {
  PointerEvent event{.position = Input::PointerPosition(), .wheel = amount};
  Send(Ptr<Object>(FindHandler<WheelHandler>(TopAt(event.position))), &WheelHandler::OnWheel, event);
}

void Type(const InputEvent& event) {
  auto selected = SelectedElement();
  if (!selected) return;
  // A copy, because a handler may add or remove components.
  for (auto& component : std::vector(selected->Components()))
    if (auto* handler = AsHandler<TypeHandler>(*component))
      if (handler->OnTyped(event) && event.kind == InputEvent::Kind::KeyDown) Input::Use(event.key);
}

void HandleInput() {
  Input::BeginFrame();
  if (!EventSystem::IsOn()) {
    // Held touches end as cancelled: handlers get their pointer up and end of drag, but no click.
    ReleaseAll();
    return;
  }
  static std::vector<Touch> touches;
  touches = Input::Touches();
  for (auto& touch : touches) {
    if (touch.phase == Touch::Phase::Began)
      Press(touch);
    else
      Follow(touch);
  }
  if (Input::Wheel() != glm::vec2(0)) Wheel(Input::Wheel());
  // Rests on the order of the kinds: KeyDown and those declared after it go to the selected
  // object.
  for (size_t i = 0; i < Input::Events().size(); ++i)
    if (auto& event = Input::Events()[i]; event.kind >= InputEvent::Kind::KeyDown) Type(event);
}
[[maybe_unused]] const bool station = Loop::AddStation(Phase::Input, HandleInput);

}  // namespace

Object* PointerEvent::Underneath() const { return TopAt(position); }

glm::vec2 PointerEvent::PointIn(const Object& element, glm::vec2 screenPoint) {
  auto* canvas = Canvas::Of(element);
  return glm::vec2(element.ToLocal(canvas ? canvas->WorldPointAt(screenPoint) : glm::vec3(screenPoint, 0)));
}

void EventSystem::OnCreated() { Systems().push_back(this); }
void EventSystem::OnDestroyed() { std::erase(Systems(), this); }

EventSystem* EventSystem::Current() { return Systems().empty() ? nullptr : Systems().back().Get(); }

void EventSystem::MakeCurrent() {
  // Taken out first, so that it stands in the list once, at the end, where Current looks.
  std::erase(Systems(), this);
  Systems().push_back(this);
}

bool EventSystem::IsOn() { return !Current() || Current()->IsActive(); }

void EventSystem::Renew(const Object& parent) {
  auto isOnIt = [&](const Ptr<Object>& element) { return element && element->IsWithin(parent); };
  // The mark is for a second tap still to come, which IsStrayTap checks; the loop below is for
  // fingers that are down now.
  if (isOnIt(Last().met)) Last().isRenewed = true;
  for (auto& pointer : Pointers())
    if (isOnIt(pointer.click)) pointer.click = nullptr;
}

void EventSystem::DropClicks() {
  for (auto& pointer : Pointers()) pointer.click = nullptr;
  Drops().Publish();
}

Stream<Unit> EventSystem::ClickDrops() { return Drops(); }

std::vector<Graphic*> EventSystem::HitsAt(glm::vec2 screenPoint) {
  std::vector<Graphic*> hits;
  auto canvases = Canvas::InDrawingOrder();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
    for (auto* hit : (*canvas)->HitsAt(screenPoint)) hits.push_back(hit);
  return hits;
}

Object* EventSystem::Selected() { return SelectedElement().Get(); }

void EventSystem::Select(Object* element) {
  auto previous = SelectedElement();
  if (previous.Get() == element) return;
  // Stored before anyone is told, so Selected gives the new element even within OnDeselected.
  SelectedElement() = element;
  Send(previous, &SelectHandler::OnDeselected);
  Send(SelectedElement(), &SelectHandler::OnSelected);
}

}  // namespace engine
