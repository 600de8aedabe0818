/*
 * Sorts the player's heroes into fit, resting and unfit for a sweep and keeps the two that are
 * chosen. The constructor judges and orders them for one moment in time. As time passes,
 * NextReturn tells when that judgement next changes and At builds a new roster for it.
 */
#include "scenes/modes/sweep_roster.h"

namespace Korvane {

std::array<SweepCondition, 2> SweepCondition::Of(const SweepMaster& rules) {
  auto rarityOf = [](const std::string& name) {
    // A name that isn't a rarity becomes the enum's zero value.
    return TryParseEnum<Korvane::Rarity>(name).value_or(Korvane::Rarity{});
  };
  return {
      {{rarityOf(rules.REQUIRE_RARITY_1), rules.REQUIRE_GRADE_1, rules.REQUIRE_ELEMENT_1, rules.REQUIRE_LV_1},
       {rarityOf(rules.REQUIRE_RARITY_2), rules.REQUIRE_GRADE_2, rules.REQUIRE_ELEMENT_2,
        rules.REQUIRE_LV_2}}};
}

bool SweepCondition::Admits(const UserCharacterModel& hero) const {
  auto& data = *hero.DataCharacter;
  // Rarity, grade and level are lower bounds, while the element must match exactly. A required
  // level of 30 admits 30 but not 29.
  return data.Rarity >= Rarity && data.Master->Grade >= Grade && EnumName(data.ElementType) == Element &&
         hero.Level >= Level;
}

SweepRoster::SweepRoster(const std::vector<Hero>& heroes, const SweepMaster& rules, DateTime now) {
  auto conditions = SweepCondition::Of(rules);
  for (auto& hero : heroes) {
    bool isFit = conditions[0].Admits(*hero) || conditions[1].Admits(*hero);
    // Resting outweighs fitness, and a hero whose return is exactly `now` still rests. NextReturn
    // uses the same bound.
    bool isResting = hero->SweepReturnDateTime >= now;
    _candidates.push_back({hero, isResting ? Fitness::Resting : isFit ? Fitness::Fit : Fitness::Unfit});
  }
  // Fit, Resting, Unfit is the enum's own order. Negated values put the highest battle power
  // first, then the highest rarity. Those who aren't fit tie on zeros and keep their incoming
  // order.
  std::ranges::stable_sort(_candidates, {}, [](const Candidate& each) {
    if (each.State != Fitness::Fit) return std::tuple(each.State, 0, 0);
    auto& hero = *each.CharacterData;
    return std::tuple(each.State, -hero.DataCharacter->GetBattlePower(), -hero.GetCharacterRarityToInt());
  });
}

SweepRoster SweepRoster::At(const SweepMaster& rules, DateTime now) const {
  std::vector<Hero> heroes;
  for (auto& candidate : _candidates) heroes.push_back(candidate.CharacterData);
  SweepRoster later(heroes, rules, now);
  // The constructor leaves both places free, so the choice has to be carried over.
  later._chosen = _chosen;
  return later;
}

std::optional<DateTime> SweepRoster::NextReturn(DateTime now) const {
  std::optional<DateTime> next;
  for (auto& candidate : _candidates) {
    auto back = candidate.CharacterData->SweepReturnDateTime;
    if (back >= now && (!next || back < *next)) next = back;
  }
  return next;
}

void SweepRoster::Toggle(const Hero& hero) {
  if (auto place = std::ranges::find(_chosen, hero); place != _chosen.end()) return place->reset();
  auto candidate = std::ranges::find(_candidates, hero, &Candidate::CharacterData);
  auto free = std::ranges::find(_chosen, Hero());
  if (candidate != _candidates.end() && candidate->State == Fitness::Fit && free != _chosen.end())
    *free = hero;
}

void SweepRoster::ChooseStrongest() {
  _chosen = {};
  // Fit heroes come first, so a fit second candidate proves that the first is fit too.
  if (_candidates.size() >= 2 && _candidates[1].State == Fitness::Fit)
    _chosen = {_candidates[0].CharacterData, _candidates[1].CharacterData};
}

}  // namespace Korvane
