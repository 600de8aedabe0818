#include "common/sound/sound_extension.h"

#include "core/sound/sound_manager.h"

namespace Korvane {
namespace {

template <class Sound>
std::string NameOf(Sound sound) {
  return std::string(EnumName(sound));
}

}  // namespace

void SoundExtension::Play(E_Bgm bgm, bool isLoop, std::function<void()> onComplete, bool isLink) {
  SoundManager::Instance().PlayBGM(NameOf(bgm), isLoop, 1, std::move(onComplete), isLink);
}

bool SoundExtension::IsPlaying(E_Bgm bgm) { return SoundManager::Instance().IsBgmPlaying(NameOf(bgm)); }

void SoundExtension::Play(E_Se se, float volumeScale, std::function<void()> onComplete) {
  SoundManager::Instance().PlaySe(NameOf(se),
                                  {.volumeScale = volumeScale, .onComplete = std::move(onComplete)});
}

bool SoundExtension::IsPlaying(E_Se se) { return SoundManager::Instance().IsSePlaying(NameOf(se)); }

bool SoundExtension::IsLoadingOrPlaying(E_Se se) {
  return SoundManager::Instance().IsSeLoadingOrPlaying(NameOf(se));
}

void SoundExtension::Stop(E_Se se) { SoundManager::Instance().StopSe(NameOf(se)); }

Stream<Unit> ButtonClickEventHelper::OnClickEvent(Button& button, E_Se se) {
  button.Clicks().Subscribe([se](Unit) { SoundExtension::Play(se); }).AddTo(button);
  return button.Clicks();
}

Task<> ButtonClickEventHelper::OnClickWithSoundAsync(Ptr<Button> button, E_Se se) {
  auto clicks = OnClickEvent(*button, se);
  co_await clicks.Next();
}

}  // namespace Korvane
