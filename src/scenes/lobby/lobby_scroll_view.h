#pragma once

#include "engine/ui/button.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/widgets/pointer_streams.h"

namespace Korvane {

// A page of a home screen whose pages lie side by side. Where a drag goes first decides whether it scrolls
// the page or turns to the next one.
class LobbyScrollViewMainItem : public Component {
 public:
  NESTED_ENUM(Direction, None, Vertical, Horizontal);
  COMPONENT(LobbyScrollViewMainItem, Component)
  SETTINGS((Ptr<ScrollView>, _verticalScroll), (Ptr<UIDragEventHandler>, _dragEventHandler),
           (Ptr<AnimationClipPlayer>, _player))  // poses the page on its way through the screen
 public:
  Stream<PointerEvent> OnDragHorizontal() const { return _subjectOnHorizontal; }
  Stream<PointerEvent> OnBegin() const { return _subjectBegin; }
  Stream<PointerEvent> OnEnd() const { return _subjectEnd; }
  Stream<glm::vec2> OnSwipe() const { return _swipeEvent.OnSwipe(); }

  virtual Task<> Initialize();
  // 0 while the page before it is seen, 0.5 in the middle, 1 with the next one.
  virtual void UpdatePosition(float position);

 private:
  void Begin(const PointerEvent& event);
  void Drag(const PointerEvent& event);
  void End(const PointerEvent& event);

  Subject<PointerEvent> _subjectOnHorizontal, _subjectBegin, _subjectEnd;
  UISwipeEvent _swipeEvent;
  glm::vec2 _dragStart{0};
  bool _dragging = false;
  Direction _direction = Direction::None;
};

// A page from which the first world is entered at once.
class LobbyWorld : public LobbyScrollViewMainItem {
  COMPONENT(LobbyWorld, LobbyScrollViewMainItem)
  SETTINGS((Ptr<Button>, _button))
 public:
  Task<> Initialize() override;
};

// The pages with a menu bar, whose buttons lead to them.
class LobbyScrollViewMain : public Component {
  COMPONENT(LobbyScrollViewMain, Component)
  SETTINGS((Ptr<ScrollView>, _scrollView), (Ptr<HorizontalLayoutGroup>, _gridRoot),
           (std::vector<Ptr<LobbyScrollViewMainItem>>, _items, 3),  // copied, at least two
           (Ptr<AnimationClipPlayer>, _menuBarAnimation), (std::vector<Ptr<Button>>, _menuButtons, 3))
 public:
  Task<> InitializeAsync();
  // Glides to a page.
  void Snapping(int index, float startVelocity);
  int CurrentIndex() const { return _currentIndex; }

 protected:
  void OnStarted() override { InitializeAsync().Forget(); }
  void OnFrame() override;

 private:
  void AddPage(const LobbyScrollViewMainItem& item, glm::vec2 size);
  void Glide(float target);
  void Swipe(glm::vec2 direction);
  void EndDrag(const PointerEvent& event);
  int LastIndex() const { return static_cast<int>(_items.size()) - 1; }
  int NearestIndex() const;

  float _velocity = 0;  // in normalised positions a second
  ScopedSubscription _disposeDamp;
  int _currentIndex = 0;
  std::vector<Ptr<LobbyScrollViewMainItem>> _cacheItems;
};

}  // namespace Korvane
