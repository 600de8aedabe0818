/*
 * Measures in each frame how far the characters of one side are from an object, and publishes
 * those that cross the distance. Start replaces an earlier watch, Check compares each character
 * with its stored state, and Dispose ends the watch and releases whoever is still near.
 */
#include "battle/characters/character_distance_under_checker.h"

#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/team_manager.h"

namespace Korvane {

void CharacterDistanceUnderChecker::Start(E_Team targetTeam, Object& parent, float checkDistance) {
  _update.Dispose();
  _update =
      EveryFrame().Subscribe([=, this, parent = Ptr(parent)] { Check(targetTeam, parent, checkDistance); });
}

void CharacterDistanceUnderChecker::Check(E_Team targetTeam, const Ptr<Object>& parent, float checkDistance) {
  auto* team = parent && BattleManager::Instance() ? BattleUtil::GetTeamManager(targetTeam) : nullptr;
  if (!team) return;
  // Hardly ever does anybody come or go, but hundreds of drops look for it in each frame.
  for (size_t i = 0; i < team->Characters().size(); ++i) {
    // Subscribers run inside this loop and may destroy the parent, so it is checked again for each
    // character.
    if (!parent) return;
    Ptr character = team->Characters()[i];
    if (!character) continue;
    bool isNear = glm::distance(character->Position(), parent->Position()) <= checkDistance;
    auto entry =
        std::ranges::find(_activeList, character.Get(), [](auto& known) { return known.first.Get(); });
    // An unknown character counts as far, so it gets an entry only on first coming near.
    if (isNear == (entry != _activeList.end() && entry->second)) continue;
    // The dead can't come near, but can still be released.
    if (character->IsGimmick() || (isNear && character->IsDie())) continue;
    // The partner waits off the field.
    if (auto* hero = dynamic_cast<GoCharacterHero*>(character.Get()); hero && !hero->IsActive()) continue;
    if (entry == _activeList.end()) entry = _activeList.insert(entry, {character, false});
    entry->second = isNear;
    (isNear ? OnActive : OnRelease).Publish(character);
  }
}

void CharacterDistanceUnderChecker::Dispose() {
  _update.Dispose();
  for (auto& [character, isNear] : std::exchange(_activeList, {}))
    if (character && isNear) OnRelease.Publish(character);
}

}  // namespace Korvane
