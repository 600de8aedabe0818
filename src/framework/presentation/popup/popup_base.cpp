/*
 * Takes a popup from showing to removal by racing the tasks that can close it. Show queues tasks
 * for its buttons and the close event, WaitInputAsync waits for the first to finish and yields an
 * id, and HideAsync publishes OnHideComplete, on which the popup is destroyed. Close, ForceClose
 * and, under a manager, the back key publish the one close event; _closedWith carries an id that
 * outranks the winning task's own.
 */
#include "framework/presentation/popup/popup_base.h"

#include "engine/core/loop.h"
#include "engine/templates/template.h"
#include "engine/ui/layout_group.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/upward.h"

namespace Tarsel {

REGISTER_COMPONENT(PopupRoot);
REGISTER_COMPONENT(PopupBase);
REGISTER_COMPONENT(PopupPlain);

Task<> NextOf(Stream<Unit> stream) { co_await stream.Next(); }

Task<> OnClickWithSoundAsync(Ptr<Button> button, std::string sound) {
  co_await button->Clicks().Next();
  PlaySoundEffect(sound);
}

namespace {

// Whoever has tapped again while the server took its time would close unread what the reply has brought.
Task<> OnTapOutsideAsync(Ptr<Button> button) {
  constexpr double tooSoon = 0.4;  // seconds
  double shownAt = Time::Now(Clock::Unscaled);
  // Shown at 10.0, a tap at 10.3 is dropped and one at 10.5 closes.
  co_await button->Clicks()
      .Filter([=](Unit) { return Time::Now(Clock::Unscaled) > shownAt + tooSoon; })
      .Next();
  PlaySoundEffect("Touch");
}

}  // namespace

void PopupBase::Initialize(PopupManager& manager, PopupRoot* root) {
  _manager = &manager;
  _root = root;
  _closeEvent = Subject<Unit>();
  // Whoever waits for a popup that is destroyed unclosed would otherwise wait, and keep its memory, for good.
  Subscription::FromAction([event = _closeEvent] { event.Complete(); }).AddTo(*this);
}

void PopupBase::SetTitle(std::string_view title) {
  if (_titleText) _titleText->text = title;
}

Task<int> PopupBase::ShowAndWaitAsync() {
  Show(true);
  int id = co_await WaitInputAsync();
  co_await HideAsync();
  co_return id;
}

void PopupBase::CloseOnClick(Button& button, int id) { AddCloseTask(OnClickWithSoundAsync(button), id); }

void PopupBase::Close(int id) {
  // The first id stays: Close(1) followed by Close(-1) still ends with 1.
  if (!_closedWith) _closedWith = id;
  _closeEvent.Publish();
}

void PopupBase::Show(bool isCreateAsync) {
  _wasShown = true;
  Host().SetActive(true);
  if (isCreateAsync) {
    if (_outsideButton) AddCloseTask(OnTapOutsideAsync(_outsideButton), -1);
    // Where both are the same button, a second task without the delay would win the race and undo
    // it.
    if (_closeButton && _closeButton != _outsideButton) AddCloseTask(OnClickWithSoundAsync(_closeButton), -1);
    AddCloseTask(NextOf(_closeEvent), -1);
  }
  if (_openSound != "None") PlaySoundEffect(_openSound);
  OnShowComplete.Publish();
  SetBackKeyLock(false);
}

void PopupBase::AddCloseTask(Task<> task, int id, std::function<void()> onCloseAction) {
  _closeTaskList.push_back({std::move(task), id, std::move(onCloseAction)});
}

Task<int> PopupBase::WaitInputAsync() {
  // A close before Show came too early for the task on the close event, so the stored id ends the
  // wait at once.
  if (_closedWith) co_return *std::exchange(_closedWith, {});
  std::vector<Task<>> tasks;
  for (auto& closeTask : _closeTaskList) tasks.push_back(closeTask.task);
  // WhenAny gives a position in the copied list, which matches _closeTaskList as entries are only
  // appended. Tasks added during the wait are not watched.
  auto& winner = _closeTaskList[static_cast<size_t>(co_await WhenAny(tasks))];
  if (winner.onCloseAction) OnHideComplete.Subscribe(winner.onCloseAction);
  // After Close(5) the close event's task wins with -1, but the stored 5 is returned.
  co_return std::exchange(_closedWith, {}).value_or(winner.id);
}

Task<> PopupBase::HideAsync() {
  PlaySoundEffect("Back");
  auto hidden = OnHideComplete;  // its subscribers destroy the popup
  hidden.Publish();
  return Task<>::FromResult();
}

void PopupBase::ForceClose() {
  if (isBlockClose) return;
  if (!_wasShown) _closedWith = Dismissed;
  _closeEvent.Publish();
}

Task<> PopupBase::ClosePopupBackKey() {
  if (!_manager) return HideAsync();
  _closeEvent.Publish();
  return Task<>::FromResult();
}

void PopupBase::HideOutside() {
  if (_outsideButton) _outsideButton->Host().SetActive(false);
}

Task<> PopupBase::RebuildLayout() {
  co_await NextFrame();
  if (_root && _root->_contentsRoot) LayoutGroup::Mark(_root->_contentsRoot->Host());
  co_await NextFrame();
  if (!Alive()) co_return;
  LayoutGroup::Mark(Host());
  for (auto& child : Host().Children()) {
    co_await NextFrame();
    if (child) LayoutGroup::Mark(*child);
  }
}

Task<Object*> PopupBase::AddPartAsync(std::string templateName, Object* parent) {
  // The load can outlast the parent, so it is held by a handle and checked again before the copy
  // is made.
  Ptr<Object> place = parent ? *parent : Host();
  auto part =
      co_await _manager->AssetLoader()->LoadAsync<Template>("Prefabs/Popup/Component/" + templateName);
  if (!part) LogError("not found prefab : {}", templateName);
  if (!part || !place) co_return nullptr;
  co_return &Instantiate(*part, place.Get());
}

}  // namespace Tarsel
