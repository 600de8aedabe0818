/*
 * Makes guards that undo a change when they are dropped: the loading sign, a flag, or a cover over
 * the screen.
 */
#include "common/presenter/scopes.h"

#include "core/app.h"

namespace Korvane {

ScopedSubscription HoldLoadingSign() {
  if (App::Popup) App::Popup->ShowLoading(true);
  return Finally([] {
    if (App::Popup) App::Popup->ShowLoading(false);
  });
}

ScopedSubscription HoldFlag(bool& flag) {
  flag = true;
  return Finally([&flag] { flag = false; });
}

Task<Cover> Cover::PlainAsync() { return RaiseAsync(App::ScreenFader); }

Task<Cover> Cover::LoadingAsync() {
  if (App::LoadingScreenFader) co_await App::LoadingScreenFader->InitializeAsync();
  co_return co_await RaiseAsync(App::LoadingScreenFader);
}

Task<Cover> Cover::RaiseAsync(Ptr<IScreenFader> fader) {
  Cover cover;
  cover._fader = fader;
  // Shares the flag with the cover, which is moved to the caller, so that LiftAsync can still call
  // off this removal.
  cover._removal = Finally([fader, isUp = cover._isUp] {
    if (fader && *isUp) fader->FadeOutImmediate();
  });
  // The removal is already in place, so a fade that fails halfway takes the cover away too.
  if (fader) co_await fader->FadeIn();
  co_return std::move(cover);
}

// Lowers the flag before fading, or the removal at the scope's end would cut the fade short.
Task<> Cover::LiftAsync() {
  *_isUp = false;
  return _fader ? _fader->FadeOut() : Task<>::FromResult();
}

}  // namespace Korvane
