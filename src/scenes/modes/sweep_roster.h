#pragma once

#include <array>

#include "master/world_masters.h"
#include "userdata/heroes/user_character_model.h"

namespace Korvane {

// What a hero must be to sweep a world. Either of its two conditions will do.
struct SweepCondition {
  static std::array<SweepCondition, 2> Of(const SweepMaster& rules);
  bool Admits(const UserCharacterModel& hero) const;

  Korvane::Rarity Rarity{};
  int Grade = 0;
  std::string Element;
  int Level = 0;
};

// The player's heroes as candidates for one sweep, and the two that are chosen.
class SweepRoster {
 public:
  using Hero = Shared<UserCharacterModel>;
  enum class Fitness { Fit, Resting, Unfit };
  struct Candidate {
    Hero CharacterData;
    Fitness State;
  };

  SweepRoster() = default;
  SweepRoster(const std::vector<Hero>& heroes, const SweepMaster& rules, DateTime now);

  // The same heroes and choice at a later time.
  SweepRoster At(const SweepMaster& rules, DateTime now) const;
  // When the first of those who rest comes back.
  std::optional<DateTime> NextReturn(DateTime now) const;

  // The fit ones, the strongest first; then the resting ones; then the rest.
  const std::vector<Candidate>& Candidates() const { return _candidates; }
  // Null for a free place.
  const std::array<Hero, 2>& Chosen() const { return _chosen; }
  bool IsChosen(const Hero& hero) const { return std::ranges::count(_chosen, hero) > 0; }
  bool IsComplete() const { return _chosen[0] && _chosen[1]; }

  // Takes a chosen hero off; gives another the first free place, if he is fit.
  void Toggle(const Hero& hero);
  // Nobody, where fewer than two are fit.
  void ChooseStrongest();

 private:
  std::vector<Candidate> _candidates;
  std::array<Hero, 2> _chosen;
};

}  // namespace Korvane
