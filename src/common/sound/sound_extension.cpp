/*
 * Plays, stops and queries music and effects by enum value, turning each value into the text name
 * that SoundManager works with. Buttons get their sounds through a ClickSound component, which
 * OnClickEvent finds or adds on the button and which listens to the clicks itself. The sound
 * therefore plays even where the caller ignores the returned stream.
 */
#include "common/sound/sound_extension.h"

#include "core/sound/sound_manager.h"

namespace Korvane {
namespace {

template <class Sound>
std::string NameOf(Sound sound) {
  return std::string(EnumName(sound));
}

// What a button sounds like: each sound once, however many ask for its clicks.
class ClickSound : public Component {
  COMPONENT(ClickSound, Component)
  SETTINGS((std::vector<E_Se>, Sounds))
 public:
  // Asking twice for the same sound on one button keeps a single entry, so a click doesn't play it
  // twice.
  void Add(E_Se se) {
    if (std::ranges::find(Sounds, se) == Sounds.end()) Sounds.push_back(se);
  }

 protected:
  void OnCreated() override {
    // The list is read at each click, so sounds added after this subscription play too.
    Get<Button>()
        ->Clicks()
        .Subscribe([this] { std::ranges::for_each(Sounds, [](E_Se se) { SoundExtension::Play(se); }); })
        .AddTo(*this);
  }
};
REGISTER_COMPONENT(ClickSound);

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
  button.GetOrAdd<ClickSound>().Add(se);
  return button.Clicks();
}

Task<> ButtonClickEventHelper::OnClickWithSoundAsync(Ptr<Button> button, E_Se se) {
  // The sound stays on the button after the wait has ended.
  auto clicks = OnClickEvent(*button, se);
  co_await clicks.Next();
}

}  // namespace Korvane
