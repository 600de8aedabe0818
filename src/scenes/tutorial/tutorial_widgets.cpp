/*
 * Draws a lesson's speech box and its spotlight, and finds out where an element lies and whether a
 * popup covers it. The box plays a line and waits for a signal from the stream it is given. The
 * spotlight follows its target in each late frame and decides there whether it can be reached; its
 * visibility, its hold on touches and IsWaiting depend on that. WaitForPressAsync and PassOnPress
 * work together through _pressed.
 */
#include "scenes/tutorial/tutorial_widgets.h"

#include "engine/draw/screen.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/toggle.h"
#include "scenes/scene_kit.h"

namespace Korvane {

REGISTER_COMPONENT(TutorialDialogue);
REGISTER_COMPONENT(TutorialFocus);

Box ScreenBoxOf(const Rectangle& element) {
  // Two opposite corners are enough; min and max keep the box in order even if the element is
  // mirrored.
  auto corners = element.WorldCorners();
  return {glm::min(corners[0], corners[2]), glm::max(corners[0], corners[2])};
}

// The first hit outside the overlay decides. If it belongs to a popup that doesn't contain the
// element, the element is covered; with no such hit it counts as free.
bool IsUnderPopup(const Rectangle& element, const Object& overlay) {
  for (auto* hit : EventSystem::HitsAt(ScreenBoxOf(element).Center())) {
    if (hit->Host().IsWithin(overlay)) continue;
    auto* popup = hit->Host().GetInParents<PopupBase>();
    return popup && !element.Host().IsWithin(popup->Host());
  }
  return false;
}

// ── The speech box ──

Task<> TutorialDialogue::ShowAsync(TutorialDialogueStatement statement, Stream<Unit> subjectNext) {
  // Kept for Hide, which gets no statement but has to play the tween of the same side.
  _lastDirection = static_cast<int>(statement.DescriptionDirection);
  Ui::Look(_typeSetting, _lastDirection);
  Ui::Show(_portraitImage, !statement.PortraitCharacterName.empty());
  if (!statement.PortraitCharacterName.empty())
    Ui::Picture(_portraitImage, {"Atlas_CharacterPortrait", "Icon_" + statement.PortraitCharacterName});
  bool isLeft = statement.DescriptionDirection == E_DIALOGUE_TARGET_DESCRIPTION_DIRECTION::Left;
  _title->align = _mainText->Need<Label>().align = isLeft ? TextAlign::Left : TextAlign::Right;
  _portraitImage->Host().SetSiblingIndex(isLeft ? 0 : 1);
  Ui::Show(_title, !statement.RevenantNameKey.empty());
  Ui::Text(_title, statement.SpeakerName());
  _uiRaycast->raycastTarget = true;
  // The box comes in only if it was hidden; between two lines it stays without playing the tween
  // again.
  if (!std::exchange(_isActive, true)) {
    Ui::ShowOnly(_hideTweens, -1);
    Ui::ShowOnly(_showTweens, _lastDirection);
  }
  // Runs beside the wait below, so a tap ends the line even if the text is still being written.
  _mainText->StartTypewritingAsync(DialogueLocalize::Get(statement.DialogueKey), 0, false).Forget();
  Ui::Show(_dialogueEnd);

  bool isRead = false;
  ScopedSubscription taps = subjectNext.Subscribe([&] { isRead = true; });
  co_await Until([&] { return isRead; });
  Ui::Hide(_dialogueEnd);
}

bool TutorialDialogue::IsWaiting() const {
  // The end mark has to have faded in: at an alpha of 0.5 the line doesn't count as waiting yet.
  return _isActive && _dialogueEnd->ActiveSelf() && CanvasGroup::On(*_dialogueEnd).alpha > 0.99f;
}

void TutorialDialogue::Hide() {
  // A second call must not play the way out again.
  if (!std::exchange(_isActive, false)) return;
  _uiRaycast->raycastTarget = false;
  Ui::ShowOnly(_showTweens, -1);
  Ui::ShowOnly(_hideTweens, _lastDirection);
}

void TutorialDialogue::Place(float anchor, float y) {
  _contentsRoot->anchorMin = _contentsRoot->anchorMax = {0.5f, anchor};
  _contentsRoot->anchoredPosition.y = y;
}

// ── The spotlight ──

void TutorialFocus::Initialize(Ptr<Rectangle> target, Ptr<Button> targetButton) {
  _target = target;
  _targetButton = targetButton;
  Ui::Hide(_blockButton);
  _blockButton->Clicks().Subscribe([this] { PassOnPress(); }).AddTo(*this);
  // Called at once, so that the light doesn't first appear at the place and size of its template.
  OnLateFrame();
}

void TutorialFocus::OnLateFrame() {
  auto* overlay = Host().Parent();
  if (!_target || !overlay) return;  // without an overlay it is being destroyed
  // A popup that the player opens beside the light, or that comes by itself, is his until he closes it.
  _isReachable = _target->Host().ActiveInTree() && !IsUnderPopup(*_target, *overlay);
  auto& group = GetOrAdd<CanvasGroup>();
  // Hidden by its alpha while the object stays active, so that this check goes on and the light
  // returns when the popup closes.
  group.alpha = _isReachable ? 1 : 0;
  group.blocksRaycasts = _isReachable;
  auto box = ScreenBoxOf(*_target);
  // The box is in pixels and the size is scaled afterwards: 300 pixels at a scale of 1.5 need a
  // size of 200.
  Host().Rectangle()->SetSize(box.Size() / Host().Scale().x);
  Host().SetPosition({box.Center(), 0});
  // The hand points from below at what lies at the upper edge.
  bool isBelow = box.max.y > 0.9f * Screen::Size().y;
  auto& hand = *_press->Rectangle();
  hand.anchorMin = hand.anchorMax = {0.5f, isBelow ? 0 : 1};
  _press->SetLocalAngles({0, 0, isBelow ? 180 : 0});
}

Task<> TutorialFocus::WaitForPressAsync() {
  _pressed = false;
  Ui::Show(_blockButton);
  co_await Until([this] { return _pressed || !_target || !_target->Host().ActiveInTree(); });
  // Also set when the target has gone, so that a late tap is no longer passed on.
  _pressed = true;
}

// A press that finds no control ends the wait too: the player could not get out otherwise.
void TutorialFocus::PassOnPress() {
  // Lets one press through for each wait; a double tap would otherwise reach the target twice.
  if (std::exchange(_pressed, true)) return;
  if (_targetButton) return _targetButton->Click();
  auto* overlay = Host().Parent();
  for (auto* hit : EventSystem::HitsAt(Host().Position())) {
    // The light and its button lie in the overlay themselves and would be hit first.
    if (hit->Host().IsWithin(*overlay)) continue;
    Ptr button = hit->Host().GetInParents<Button>();
    Ptr toggle = hit->Host().GetInParents<Toggle>();
    // Hits that belong to no control are passed over, so a picture in front doesn't keep the press
    // from a button behind it.
    if (!button && !toggle) continue;
    if (button) button->Click();
    if (toggle) toggle->Set(!toggle->isOn);
    return;
  }
  LogError("TutorialFocus OnClick : No raycaster hit available.");
}

}  // namespace Korvane
