/*
 * Lets several characters live off one sum of hit points. Link puts a handler into each member's
 * status, so a hit there ends up in Damaged, which lowers the sum, tells the members through their
 * own OnUpdateHp, and starts the deaths at zero. The manager keeps one linker for each key and
 * replaces it on AddLink once its sum is used up.
 */
#include "battle/rules/character_hp_link_manager.h"

#include "battle/characters/go_character_base.h"
#include "engine/core/loop.h"

namespace Korvane {

void CharacterHpLinker::Link(GoCharacterBase& character) {
  auto& status = *character.Status();
  // Holds the linker weakly, so a status doesn't keep it alive; a hit that comes after it has gone
  // is dropped.
  status.SetDamageInjection([self = weak_from_this(), target = LifePtr(character)](int damage) {
    auto linker = self.lock();
    if (!linker) return;
    linker->_lastDamageCharacter = target;
    linker->Damaged(damage);
  });
  _maxHp += status.MaxHp();
  _currentHp += status.Hp();
  _characters.emplace_back(character);
}

void CharacterHpLinker::Damaged(int damage) {
  // Once the sum is gone further hits end here, so they can't start the deaths again.
  if (_currentHp < 1) return;
  _currentHp = std::max(_currentHp - damage, 0);
  if (_currentHp == 0) DieProcessAsync().Forget();
  // Works on a copy, so a subscriber may link another character meanwhile.
  for (auto& character : std::vector(_characters))
    if (character) character->Status()->OnUpdateHp.Publish(GetHpInfo());
}

CharacterStatus::HpParam CharacterHpLinker::GetHpInfo() const {
  return {static_cast<float>(_currentHp) / static_cast<float>(_maxHp), _currentHp, _maxHp};
}

bool CharacterHpLinker::Has(const GoCharacterBase& character) const {
  return std::ranges::any_of(_characters, [&](auto& linked) { return linked.Get() == &character; });
}

Task<> CharacterHpLinker::DieProcessAsync() {
  auto first = _lastDamageCharacter ? _lastDamageCharacter : _characters.at(0);
  auto others = _characters;
  std::erase(others, first.Get());
  if (first) first->Status()->OnDie.Publish();
  // The others stop at once, then die in turn: the wait comes before the check, so one that has
  // gone still takes its 0.5.
  for (auto& other : others) {
    if (!other) continue;
    other->PauseLogic();
    other->Stop();
  }
  for (auto& other : others) {
    co_await Delay(0.5);
    if (other) other->Status()->OnDie.Publish();
  }
}

// Asking for an unknown key creates an empty linker under it.
CharacterHpLinker& CharacterHpLinkManager::GetLinker(const std::string& key) {
  auto& linker = _linkers[key];
  if (!linker) linker = std::make_shared<CharacterHpLinker>();
  return *linker;
}

void CharacterHpLinkManager::AddLink(const std::string& key, GoCharacterBase& character) {
  if (GetLinker(key).GetHpInfo().Hp < 1) _linkers[key] = std::make_shared<CharacterHpLinker>();
  GetLinker(key).Link(character);
}

std::vector<std::string> CharacterHpLinkManager::GetLinkedKeys() const {
  std::vector<std::string> keys;
  for (auto& [key, linker] : _linkers) keys.push_back(key);
  return keys;
}

float CharacterHpLinkManager::HpRateOf(const GoCharacterBase& character) const {
  for (auto& [key, linker] : _linkers)
    if (linker->Has(character)) return linker->GetHpInfo().Rate;
  return character.Status()->GetHpInfo().Rate;
}

const CharacterHpLinker& CharacterHpLinkManager::Find(const std::string& key) const {
  auto* linker = _linkers.Find(key);
  if (!linker) throw std::out_of_range(key);
  return **linker;
}

}  // namespace Korvane
