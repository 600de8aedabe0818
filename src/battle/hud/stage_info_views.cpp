#include "battle/hud/stage_info_views.h"

#include "battle/hud/battle_ui.h"
#include "battle/room/battle_manager.h"
#include "data/run/data_world.h"
#include "engine/core/loop.h"
#include "engine/ui/canvas_group.h"
#include "framework/data/util/text_format.h"

namespace Korvane {

REGISTER_COMPONENT(StageProcessViewItem);
REGISTER_COMPONENT(StageProcessView);
REGISTER_COMPONENT(StageDurirudeView);
REGISTER_COMPONENT(StageDurirudeGetPoint);
REGISTER_COMPONENT(StageSubWorldView);
REGISTER_COMPONENT(StageTutorialView);

std::string ClockText(float seconds) {
  int whole = std::max(0, static_cast<int>(seconds));
  return fmt::format("{:02}:{:02}", whole / 60, whole % 60);
}

// ── Rooms ──

void StageProcessViewItem::Initialize(int index, bool isCurrentRoom, E_RoomType roomType) {
  Ui::Text(_index, index);
  Ui::Show(_current, isCurrentRoom);
  Ui::Look(_uiTypeSetting, roomType == E_RoomType::Boss ? 2 : roomType == E_RoomType::Special ? 1 : 0);
}

void StageProcessView::Initialize(const DataWorld& dataWorld, const RoomWay& way) {
  int before = dataWorld.GetPreviousStagesRoomCount();
  Ui::Text(_room, fmt::format("{}/{}", way.Current + before + 1, dataWorld.GetTotalRoomCount()));

  // One room before the player's, and none after the last.
  int slots = static_cast<int>(_viewItems.size()), rooms = static_cast<int>(way.Rooms.size());
  int first = std::max(0, std::min(way.Current - 1, rooms - slots));
  int empty = std::max(0, slots - rooms);
  for (int i = 0; i < slots; ++i) {
    auto& item = _viewItems[static_cast<size_t>(i)];
    int room = first + i - empty;
    Ui::Show(item, i >= empty);
    if (item && i >= empty)
      item->Initialize(before + room + 1, room == way.Current, way.Rooms[static_cast<size_t>(room)]);
  }
}

// ── The tower ──

void StageDurirudeView::Initialize(int point, bool isInBattle) {
  Host().SetActive(true);
  GetOrAdd<CanvasGroup>().alpha = 1;
  Ui::Look(_uiTypeSetting, isInBattle ? 1 : 0);
  auto battle = BattleManager::Instance();
  battle->OnUpdatePoint.Subscribe([this](int points) { ShowPoint(points); }).AddTo(*this);
  battle->OnUpdateTimer.Subscribe([this](float seconds) { ShowTimer(seconds); }).AddTo(*this);
  ShowPoint(point);
  ShowTimer(battle->Timer());
}

void StageDurirudeView::ShowPoint(int point) { Ui::Text(_point, FormatText("{0:N0} pt", {point})); }

void StageDurirudeView::ShowTimer(float seconds) {
  int whole = static_cast<int>(seconds);
  if (std::exchange(_shownSecond, whole) != whole) Ui::Text(_timer, ClockText(seconds));
}

Task<> StageDurirudeGetPoint::PlayAsync(int point) {
  Ui::Text(_point, point);
  co_await Delay(_animation ? _animation->Length() : 0);
}

// ── The room's goal ──

void StageSubWorldView::Initialize(bool enableTimer) {
  Ui::Show(_timeRoot, enableTimer);
  Ui::Look(_uiTypeSetting, enableTimer ? 1 : 0);
}

void StageSubWorldView::Set(float time, std::string target) {
  Ui::Text(_target, std::move(target));
  if (!_timeRoot || _timeRoot->ActiveSelf()) Ui::Text(_time, ClockText(time));
}

// ── Lessons ──

void StageTutorialView::Initialize(const std::string& title, const std::string& description) {
  HideSlider();
  for (auto [label, text] : {std::pair(_title, &title), std::pair(_description, &description)}) {
    Ui::Show(label, !text->empty());
    Ui::Text(label, *text);
  }
  auto* parent = Host().Parent();
  if (auto* looks = parent ? parent->Get<UITypeSetting>() : nullptr) looks->Active(2);
  BattleManager::Instance()->UI->ShowDungeonInfoPanel();
}

void StageTutorialView::SetSlider(int currentCount, int maxCount) {
  ShowSlider();
  _slider->Set(maxCount > 0 ? static_cast<float>(currentCount) / static_cast<float>(maxCount) : 0);
  Ui::Text(_sliderText, fmt::format("{}/{}", currentCount, maxCount));
}

}  // namespace Korvane
