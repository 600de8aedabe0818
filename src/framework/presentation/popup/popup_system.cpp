/*
 * Fills in and runs the message box and the timed notice, and finds the popup that the player has
 * to answer. The box variants with buttons register close tasks whose number, 1 or -1, becomes the
 * awaited answer. The notice registers none and hides itself after its tweens have run back.
 */
#include "framework/presentation/popup/popup_system.h"

#include "engine/core/loop.h"
#include "framework/presentation/popup/popup_manager.h"
#include "framework/presentation/popup/waiting_popup.h"

namespace Tarsel {

REGISTER_COMPONENT(PopupSystem);
REGISTER_COMPONENT(PopupSystemNotice);

void PopupSystem::SetTexts(const std::string& title, const std::string& desc) {
  SetTitle(title);
  _desc->text = desc;
}

Task<> PopupSystem::ShowAsync(std::string title, std::string desc) {
  SetTexts(title, desc);
  _no->Host().SetActive(false);
  _yes->Host().SetActive(false);
  co_await ShowAndWaitAsync();
}

Task<int> PopupSystem::ShowAsync(std::string title, std::string desc, std::string ok) {
  SetTexts(title, desc);
  _no->Host().SetActive(false);
  _yesText->text = ok;
  AddCloseTask(OnClickWithSoundAsync(_yes), 1);
  return ShowAndWaitAsync();
}

Task<int> PopupSystem::ShowAsync(std::string title, std::string desc, std::string yes, std::string no) {
  SetTexts(title, desc);
  _yesText->text = yes;
  _noText->text = no;
  AddCloseTask(OnClickWithSoundAsync(_yes), 1);
  AddCloseTask(OnClickWithSoundAsync(_no), -1);
  return ShowAndWaitAsync();
}

Task<> PopupSystemNotice::ShowAsync(int time, std::string msg) {
  SetTitle(msg);
  Show(true);
  for (auto& tween : tweens) tween->PlayForwards();
  co_await Delay(time);
  // The exits overlap, so the longest one counts and not their sum: 0.1 + 0.3 beside 0 + 0.2 gives
  // 0.4.
  float longestExit = 0;
  for (auto& tween : tweens) {
    tween->PlayBackwards();
    longestExit = std::max(longestExit, tween->delay + tween->duration);
  }
  co_await Delay(longestExit);
  co_await HideAsync();
}

PopupBase* WaitingPopup() {
  if (!PopupManager::Current()) return nullptr;
  PopupBase* newest = nullptr;
  // Later matches overwrite earlier ones, so the last in the list wins. With a message box
  // followed by a toast, the box is returned; hidden popups are passed over too.
  for (auto& popup : PopupManager::Current()->OpenPopups()) {
    bool isPassing =
        popup && (!popup->ReplacesKind().empty() || dynamic_cast<PopupSystemNotice*>(popup.Get()));
    if (popup && !isPassing && popup->Host().ActiveInTree()) newest = popup.Get();
  }
  return newest;
}

}  // namespace Tarsel
