/*
 * Runs a home screen of pages side by side, turned by dragging, by swiping or with menu buttons.
 * Each page takes the pointer events, decides early in a drag whether it goes sideways or up and
 * down, and publishes what concerns the pages; the main view feeds that to its own scroll view.
 * Turns end in Snapping, which starts a glide that runs frame by frame, while OnFrame turns the
 * scroll position into a pose for each page. Both kinds of scroll view start locked and are
 * unlocked once a drag has gone their way.
 */
#include "scenes/lobby/lobby_scroll_view.h"

#include "common/sound/sound_extension.h"
#include "engine/core/loop.h"
#include "engine/core/smooth_damp.h"
#include "engine/draw/screen.h"
#include "engine/templates/template.h"
#include "framework/data/util/mathf_ext.h"
#include "master/world_masters.h"
#include "scenes/battle/battle_start_use_case.h"

namespace Korvane {

REGISTER_COMPONENT(LobbyScrollViewMainItem);
REGISTER_COMPONENT(LobbyWorld);
REGISTER_COMPONENT(LobbyScrollViewMain);

// ── A page ──

Task<> LobbyScrollViewMainItem::Initialize() {
  _verticalScroll->horizontal = _verticalScroll->vertical = false;
  _swipeEvent.Initialize(*_dragEventHandler);
  _dragEventHandler->OnBegin().Subscribe([this](const PointerEvent& event) { Begin(event); }).AddTo(*this);
  _dragEventHandler->OnDragging().Subscribe([this](const PointerEvent& event) { Drag(event); }).AddTo(*this);
  _dragEventHandler->OnEnd().Subscribe([this](const PointerEvent& event) { End(event); }).AddTo(*this);
  if (_player) {
    // Time must not move the animation: UpdatePosition sets its pose from the scroll position.
    _player->SetSpeed(0);
    _player->Pause();
  }
  return Task<>::FromResult();
}

void LobbyScrollViewMainItem::Begin(const PointerEvent& event) {
  _dragging = true;
  _dragStart = event.position;
  _direction = Direction::None;
  _verticalScroll->vertical = false;
  _subjectBegin.Publish(event);
}

void LobbyScrollViewMainItem::Drag(const PointerEvent& event) {
  constexpr float tolerance = 0.01f;  // of the screen's height
  if (!_dragging) return;
  // Stands before the decision below, so the event that settles the direction isn't passed on; the
  // next one is the first.
  if (_direction == Direction::Horizontal) _subjectOnHorizontal.Publish(event);
  auto way = event.position - _dragStart;
  // On a screen 2000 high, the first 20 units of the way decide nothing. After that an exact
  // diagonal counts as vertical.
  if (_direction != Direction::None || glm::length(way) <= tolerance * Screen::Size().y) return;
  if (std::abs(way.x) > std::abs(way.y)) {
    _direction = Direction::Horizontal;
    return;
  }
  _direction = Direction::Vertical;
  _verticalScroll->vertical = true;
  _subjectEnd.Publish(event);  // the pages have nothing more to do with it
}

void LobbyScrollViewMainItem::End(const PointerEvent& event) {
  // A vertical drag has published its end in Drag already.
  if (_direction == Direction::Horizontal) _subjectEnd.Publish(event);
  _dragging = false;
  _direction = Direction::None;
}

void LobbyScrollViewMainItem::UpdatePosition(float position) {
  if (_player) _player->SetNormalizedTime(position);
}

Task<> LobbyWorld::Initialize() {
  co_await LobbyScrollViewMainItem::Initialize();
  if (!_button) co_return;
  auto start = [] {
    // Looked up at each tap; where no such world is found, the tap does nothing.
    auto first = WorldMaster::First<&WorldMaster::WorldType>(EnumName(WorldType::Gloomrift));
    if (first)
      BattleStartUseCase::BattleStartAsync(E_Scene::ScLobby, first->World, WorldType::Gloomrift, nullptr,
                                           false)
          .Forget();
  };
  ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch).Subscribe(start).AddTo(*this);
}

// ── All pages ──

Task<> LobbyScrollViewMain::InitializeAsync() {
  auto size = _scrollView->Host().Rectangle()->Size();
  _scrollView->horizontal = _scrollView->vertical = false;
  if (_menuBarAnimation) {
    _menuBarAnimation->SetSpeed(0);
    _menuBarAnimation->Pause();
    _menuBarAnimation->SetNormalizedTime(0);
  }
  _gridRoot->Host().Rectangle()->SetSize(size);
  int index = 0;
  for (auto& button : _menuButtons) {
    // The capture takes the index before it is raised, so the buttons lead to pages 0, 1, 2 in
    // their order.
    ButtonClickEventHelper::OnClickEvent(*button, E_Se::Touch)
        .Subscribe([this, page = index++] { Snapping(page, 0); })
        .AddTo(*this);
  }
  for (auto& item : _items) AddPage(*item, size);
  _scrollView->Scrolls()
      .Skip(1)
      .Subscribe([this](glm::vec2 position) {
        if (_menuBarAnimation) _menuBarAnimation->SetNormalizedTime(position.x);
      })
      .AddTo(*this);
  return Task<>::FromResult();
}

void LobbyScrollViewMain::AddPage(const LobbyScrollViewMainItem& item, glm::vec2 size) {
  auto& page = Instantiate(item, &_gridRoot->Host());
  page.Host().SetActive(true);
  page.Host().Rectangle()->SetSize(size);
  page.Initialize().Forget();
  page.OnSwipe().Subscribe([this](glm::vec2 direction) { Swipe(direction); }).AddTo(*this);
  page.OnDragHorizontal()
      .Subscribe([this](const PointerEvent& event) {
        // This also tells EndDrag that the pages were really dragged.
        _scrollView->horizontal = true;
        _scrollView->OnDrag(event);
      })
      .AddTo(*this);
  page.OnBegin()
      .Subscribe([this](const PointerEvent& event) {
        // A glide still under way would pull against the finger.
        _disposeDamp.Dispose();
        _scrollView->OnBeginDrag(event);
      })
      .AddTo(*this);
  page.OnEnd().Subscribe([this](const PointerEvent& event) { EndDrag(event); }).AddTo(*this);
  _cacheItems.emplace_back(page);
}

int LobbyScrollViewMain::NearestIndex() const {
  // With three pages, position 0.3 gives 0.3 * 2 = 0.6, which is page 1.
  return MathfExt::RoundToEvenInt(_scrollView->HorizontalPosition() * static_cast<float>(LastIndex()));
}

void LobbyScrollViewMain::EndDrag(const PointerEvent& event) {
  _scrollView->OnEndDrag(event);
  _scrollView->Stop();
  // Locks the pages and asks whether they were unlocked. After a vertical drag they weren't, and a
  // swipe that came first has locked them and begun its own glide, which must not be replaced.
  if (!std::exchange(_scrollView->horizontal, false)) return;
  Snapping(NearestIndex(), 0);
}

void LobbyScrollViewMain::Swipe(glm::vec2 direction) {
  int nearest = NearestIndex();
  // Where the drag has already brought another page nearest, a swipe would turn one page too many.
  if (std::abs(direction.x) < std::abs(direction.y) || _currentIndex != nearest) return;
  _scrollView->horizontal = false;
  // A swipe to the right goes back a page, so the position falls and the velocity takes the
  // opposite sign.
  Snapping(direction.x > 0 ? nearest - 1 : nearest + 1, -direction.x);
}

void LobbyScrollViewMain::Snapping(int index, float startVelocity) {
  _disposeDamp.Dispose();
  LogTrace("snapping {}", index);
  // A swipe beyond either end glides back to the page there. Without pages LastIndex is -1, and
  // the inner max keeps the bounds in order, as clamp requires.
  _currentIndex = std::clamp(index, 0, std::max(0, LastIndex()));
  _velocity = startVelocity;
  // Three pages rest at 0, 0.5 and 1. The max avoids a division by zero where there is one page.
  float target = static_cast<float>(_currentIndex) / static_cast<float>(std::max(1, LastIndex()));
  _disposeDamp = EveryFrame().Subscribe([this, target] { Glide(target); }).AddTo(*this);
}

void LobbyScrollViewMain::Glide(float target) {
  constexpr float smoothTime = 0.15f, rest = 0.01f;
  float position = _scrollView->HorizontalPosition();
  _scrollView->SetHorizontalPosition(SmoothDamp(position, target, _velocity, smoothTime, Time::Delta()));
  // Tested after the step: a glide begun by a button starts with velocity 0 and would otherwise
  // end before it moved.
  if (std::abs(_velocity) < rest) _disposeDamp.Dispose();
}

void LobbyScrollViewMain::OnFrame() {
  // A page's way through the screen begins one page before it and ends one after it.
  float place = _scrollView->HorizontalPosition() * static_cast<float>(LastIndex());
  for (size_t i = 0; i < _cacheItems.size(); ++i) {
    // With three pages at position 0.5, place is 1, and the pages get 1, 0.5 and 0: gone by, in
    // the middle, still to come.
    float position = LastIndex() > 0 ? (place - static_cast<float>(i) + 1) / 2 : 0;
    if (_cacheItems[i]) _cacheItems[i]->UpdatePosition(std::clamp(position, 0.0f, 1.0f));
  }
}

}  // namespace Korvane
