/*
 * Plays two staged timelines, each prepared by InitializeAsync and then run by PlayAsync, which
 * waits for the end and hides the object. Preparation rewinds the director; where that fails,
 * PlayAsync goes straight to hiding. The boss variant also takes the character under its own root
 * with collision off, and hands it back when the timeline is over.
 */
#include "battle/driver/opening_timelines.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_base.h"
#include "data/characters/data_character.h"
#include "engine/core/loop.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(StartEventTimeLine);
REGISTER_COMPONENT(BossAppearTimeLine);

namespace {

// False where there is nothing to play.
bool RewindDirector(const Ptr<TimelinePlayer>& director) {
  if (!director) {
    LogError("director is null");
    return false;
  }
  if (!director->timeline) {
    LogError("playableAsset is null");
    return false;
  }
  director->SetTime(0);
  return true;
}

}  // namespace

Task<> StartEventTimeLine::InitializeAsync() {
  _isInitialized = RewindDirector(_director);
  if (_isInitialized) Host().SetActive(false);
  co_return;
}

Task<> StartEventTimeLine::PlayAsync() {
  if (_isInitialized) {
    Host().SetActive(true);
    _director->Play();
    co_await While([this] { return _director->Playing(); });
  }
  Host().SetActive(false);
}

Task<> BossAppearTimeLine::InitializeAsync(Ptr<GoCharacterBase> character) {
  auto& body = character->Host();
  LogInfo("{} BossAppearTimeLine InitializeAsync", body.Name());
  Host().SetPosition(body.Position());
  _character = character;
  // Leaves before the body is changed, so a boss without a timeline keeps its parent, scale and
  // collision.
  if (!RewindDirector(_director)) co_return;
  if (_bindCharacter)
    BindCharacter();
  else
    body.SetActive(false);
  // Read before the new parent is set, since ReleaseCharacter puts this scale back once the body
  // has none.
  _originalScale = body.LocalScale();
  character->CollisionDeactivate();
  body.SetParent(_characterRoot.Get(), false);
  body.SetLocalPosition({0, 0, 0});
  body.SetLocalAngles({0, 0, 0});
  Ui::Text(_title, character->Data->Name());
  Host().SetActive(false);
  _isInitialized = true;
}

void BossAppearTimeLine::BindCharacter() {
  static const std::string track = "Character";
  if (auto* other = _director->Bound(track)) LogError("{} : Object", other->Name());
  _director->Bind(track, &_character->Animation()->Animator()->Host());
}

Task<> BossAppearTimeLine::PlayAsync() {
  if (_isInitialized) {
    Host().SetActive(true);
    _director->Play();
    co_await Until([this] { return _director->Time() >= _director->Duration(); });
    // The boss is free half a second before the timeline's object is hidden.
    if (_character) ReleaseCharacter();
    co_await Delay(0.5);
  }
  // The object may have been destroyed during the waits.
  if (Alive()) Host().SetActive(false);
}

void BossAppearTimeLine::ReleaseCharacter() {
  auto& body = _character->Host();
  // Without _bindCharacter the body has been inactive since InitializeAsync.
  body.SetActive(true);
  body.SetParent(nullptr);
  body.SetLocalScale(_originalScale);
  _character->CollisionActivate();
}

}  // namespace Korvane
