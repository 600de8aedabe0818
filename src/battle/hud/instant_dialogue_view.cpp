/*
 * Types a line into a bubble, fades it in over its target and fades it out again. Initialize must
 * run before Show, because it creates the adjuster that Show and Hide use. _flagShow makes a
 * second Show or Hide in a row do nothing.
 */
#include "battle/hud/instant_dialogue_view.h"

#include "battle/hud/floating_element.h"
#include "engine/ui/layout_group.h"
#include "ui/text/typewrite_text.h"

namespace Korvane {

REGISTER_COMPONENT(InstantDialogueView);

void InstantDialogueView::Initialize(Object* target) {
  _textRoot->alpha = 0;
  _targetCharacter = target;
  _adjustTextBox = std::make_unique<AdjustPositionByScreenSpace>(*_textFrame);
  _flagShow = false;
}

void InstantDialogueView::Show(std::string dialogueString, float textSpeed) {
  if (_flagShow) return;
  _desc->StartTypewritingAsync(std::move(dialogueString), textSpeed).Forget();
  // The layout is settled now, before the bubble is placed and the adjuster starts.
  LayoutGroup::RebuildNow(Host());
  if (!_floating) _floating = FloatingElementByUICamera::Over(_targetCharacter.Get(), _textRoot->Host());
  _adjustTextBox->Auto();
  // A fade-out from the last Hide may still be running and would pull alpha the other way.
  _fade.Kill();
  _fade = Tween::To(*_textRoot, &CanvasGroup::alpha, 1, 0.2f).SetEase(Ease::OutQuart);
  _flagShow = true;
}

void InstantDialogueView::Hide() {
  if (!_flagShow) return;
  _desc->StopTypewriting();
  _fade.Kill();
  _fade = Tween::To(*_textRoot, &CanvasGroup::alpha, 0, 0.2f).SetEase(Ease::InQuart);
  _adjustTextBox->Stop();
  _flagShow = false;
}

InstantDialogueView& InstantDialogueViewManager::Create(Object* target) {
  auto& bubble = Instantiate(*_prefab, _root.Get()).Need<InstantDialogueView>();
  bubble.Initialize(target);
  _caches.emplace_back(bubble);
  return bubble;
}

void InstantDialogueViewManager::Hide() {
  for (auto& bubble : _caches)
    if (bubble) bubble->Hide();
}

}  // namespace Korvane
