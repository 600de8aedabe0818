#pragma once

#include "battle/rules/character_status.h"
#include "engine/core/lifetime.h"
#include "engine/core/ordered_map.h"

namespace Korvane {

class GoCharacterBase;

// Hit points that several characters share. When they are gone, all die, one after the other.
class CharacterHpLinker : public std::enable_shared_from_this<CharacterHpLinker> {
 public:
  // Adds the character and its hit points.
  void Link(GoCharacterBase& character);
  // The first one.
  GoCharacterBase* LinkCharacter() const { return _characters.at(0).Get(); }
  void Damaged(int damage);
  CharacterStatus::HpParam GetHpInfo() const;
  bool Has(const GoCharacterBase& character) const;

 private:
  Task<> DieProcessAsync();

  int _currentHp = 0, _maxHp = 0;
  std::vector<LifePtr<GoCharacterBase>> _characters;
  LifePtr<GoCharacterBase> _lastDamageCharacter;
};

// The shared hit points of a battle, by the keys of those who share them.
class CharacterHpLinkManager {
 public:
  CharacterHpLinker& GetLinker(const std::string& key);
  // Those who come after the last of them has fallen share new ones.
  void AddLink(const std::string& key, GoCharacterBase& character);
  std::vector<std::string> GetLinkedKeys() const;
  // What is left of its own hit points, or of those that it shares.
  float HpRateOf(const GoCharacterBase& character) const;
  // These throw std::out_of_range for an unknown key.
  GoCharacterBase* GetLinkedCharacter(const std::string& key) const { return Find(key).LinkCharacter(); }
  CharacterStatus::HpParam GetHpInfo(const std::string& key) const { return Find(key).GetHpInfo(); }

 private:
  const CharacterHpLinker& Find(const std::string& key) const;
  OrderedMap<std::string, std::shared_ptr<CharacterHpLinker>> _linkers;
};

}  // namespace Korvane
