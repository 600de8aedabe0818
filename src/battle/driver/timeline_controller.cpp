/*
 * Plays staged scenes through one shared director: the chosen timeline is put into it, its tracks
 * are bound to the heroes now in battle, and the task ends when the director no longer plays.
 * Binding comes before playback, because clips are exchanged for those of the present heroes and
 * their effects may have to be loaded first. Signals run the other way, from the timeline to the
 * battle, its camera, its UI and the sound.
 */
#include "battle/driver/timeline_controller.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "core/sound/sound_manager.h"

namespace Korvane {

REGISTER_COMPONENT(TimelineController);

Task<> TimelineController::PlayTimelineAsync(std::string timelineName) {
  // An unknown name leaves `found` at the end, so the index equals the number of timelines, and
  // the overload below turns that down with a finished task.
  auto found = std::ranges::find_if(
      _timelines, [&](auto& timeline) { return timeline && timeline->Host().Name() == timelineName; });
  return PlayTimelineAsync(static_cast<int>(found - _timelines.begin()));
}

Task<> TimelineController::PlayTimelineAsync(int index) {
  if (index < 0 || index >= std::ssize(_timelines) || !_director) return Task<>::FromResult();
  return PlayTimelineInternalAsync(_timelines[static_cast<size_t>(index)]);
}

Task<> TimelineController::PlayTimelineInternalAsync(Ptr<TimelinePlayer> timeline) {
  // The director takes the timeline and is rebuilt first, because SetBindings walks the director's
  // tracks and not those of the player passed in.
  _director->timeline = timeline->timeline;
  _director->Rebuild();
  co_await SetBindings(timeline);
  _director->Play();
  co_await While([this] { return _director->Playing(); });
  _director->Stop();
}

Task<> TimelineController::SetBindings(Ptr<TimelinePlayer> timeline) {
  auto battle = BattleManager::Instance();
  auto players = battle->PlayerManager;
  auto tracks = _director->Tracks();
  for (auto& track : tracks) {
    // Each track starts with the object its own timeline has bound under that name. The animation
    // and particle branches below replace it; other tracks keep it.
    _director->Bind(track->Name, timeline->Bound(track->Name));
    // Without a partner in the party, partner tracks fall to the controlled hero.
    bool isPartner = track->Name.find("Partner") != track->Name.npos && players->SubHero();
    auto* hero = isPartner ? players->SubHero() : players->ControlHero();
    if (auto* animations = dynamic_cast<AnimationTrack*>(track.get())) {
      if (!hero->CharacterAnimator) continue;
      _director->Bind(track->Name, &hero->CharacterAnimator->Host());
      DressAnimations(*animations, *hero);
    } else if (auto control = std::dynamic_pointer_cast<ControlTrack>(track);
               control && track->Name.find("Particle") != track->Name.npos) {
      _director->Bind(track->Name, &hero->Host());
      co_await battle.Life().Wait(DressParticles(control, std::string(hero->DataHero->Master->Name)));
    }
  }
}

// "Any_Base_Jump" → the hero's own jump.
void TimelineController::DressAnimations(AnimationTrack& track, GoCharacterHero& hero) {
  // What stands before "_Base_" is dropped, so for a hero named "Rin" both "Any_Base_Jump" and
  // "Other_Base_Jump" become "Rin_Base_Jump". Clips without that part stay as they are.
  for (auto& clip : track.Clips) {
    auto name = clip.Animation ? std::string(clip.Animation->Name()) : std::string();
    auto base = name.find("_Base_");
    if (base != name.npos)
      clip.Animation =
          hero.Animation()->GetAnimation(std::string(hero.DataHero->Master->Name) + name.substr(base));
  }
}

// "FX_Player_Any" → the hero's own effect, if it has one.
Task<> TimelineController::DressParticles(std::shared_ptr<ControlTrack> track, std::string heroName) {
  // The shared pointer and the copied name keep track and name alive across each load. Only what
  // follows the last underscore is exchanged: "FX_Player_Any" is cut to "FX_Player_" before the
  // hero's name is added.
  for (auto& clip : track->Clips) {
    auto name = clip.Prefab ? std::string(clip.Prefab->Name()) : std::string();
    if (name.find("FX_Player_") == name.npos) continue;
    auto own = co_await BattleManager::Instance()->PrefabCache->GetOrLoadAsync(
        "Effect/" + name.substr(0, name.rfind('_') + 1) + heroName);
    if (own) clip.Prefab = own;
  }
}

void TimelineController::OnSignal(const TimelineSignal& signal) {
  auto battle = BattleManager::Instance();
  // Without a controlled hero each signal is dropped, even a mere sound. Names must match exactly,
  // and an unknown one does nothing.
  if (!battle || !battle->PlayerManager->ControlHero()) return;
  if (signal.Signal == "StartTagSkill") battle->StartTagSkill();
  if (signal.Signal == "HidePartnerCharacter") battle->HidePartnerCharacter();
  if (signal.Signal == "ChangeCharacter") battle->ChangeCharacter();
  if (signal.Signal == "RadiusKnockback")
    battle->ProcessRadiusKnockBack(signal.First, signal.Second, signal.Text);
  if (signal.Signal == "ShowCutInControlCharacter") battle->UI->ShowCutInControlCharacter();
  if (signal.Signal == "ShakeCamera") battle->Camera->Shake(signal.First, signal.Second);
  if (signal.Signal == "PlaySE") SoundManager::Instance().PlaySe(signal.Text);
}

}  // namespace Korvane
