/*
 * Draws weighted random offers of relics, soul skills and weapon skills from the drop tables. Each
 * draw fills a new WeightedChoice with the rows of a group, leaving out what can't be used or
 * can't rise further, and then removes one entry after another, so a single choice gives each
 * entry at most once. Pick works from the seed kept in the object, while the static draws ask for
 * new dice at each call. Too few candidates make the returned list shorter and are not a failure.
 */
#include "data/run/data_relic_prob_main.h"

#include "data/run/seeds.h"
#include "engine/core/text.h"
#include "framework/data/util/weighted_choice.h"
#include "master/run_masters.h"

namespace Korvane {
namespace {

using InvasionSkills = std::vector<InvasionSkillData>;

constexpr int MaxSoulSkills = 5;
constexpr int MaxSoulSkillLevel = 4;
constexpr int FirstHealingGroup = 110;

void LogNothingLeft(int key) { LogError("뽑을 수 있는 유물이 없습니다.  RelicProbMainMaster : {}", key); }

bool CanUse(const std::vector<std::string>& weaponTypes, const HeroSkillMaster& skill) {
  auto limits = Split(skill.LimitWeaponTypes, ';');
  // A limit applies only where both lists have entries; one weapon type in common is then enough.
  return weaponTypes.empty() || limits.empty() ||
         std::ranges::find_first_of(limits, weaponTypes) != limits.end();
}

// Each thing once, and only what can be drawn.
template <class T>
void AddOnce(WeightedChoice<T>& choice, const T& item, int weight) {
  // Since nothing with a weight of 0 or less gets in, a Count() of 0 means that nothing can be
  // drawn. For an item that comes twice, the first weight stands.
  if (weight > 0 && !choice.Contains(item)) choice.Add(item, weight);
}

}  // namespace

// A seed of 0 is replaced once, here and not in Pick, so that all draws of one object start from
// the same number.
DataRelicProbMain::DataRelicProbMain(int key, int seed)
    : _key(key), _randomSeed(seed != 0 ? seed : NewSeed()) {}

Relics DataRelicProbMain::Pick(const Relics& selectSkills, int count,
                               const std::vector<std::string>& weaponTypes) const {
  if (count <= 0) return {};
  auto rules = BattleSkillDropRuleMaster::Where<&BattleSkillDropRuleMaster::SkillGroupID>(_key);
  if (rules.empty()) {
    LogError("Probability table not found  : {}", _key);
    return {};
  }
  // The dice start over from the seed in each call, so the same arguments bring the same relics
  // again, not the next ones.
  WeightedChoice<Row<HeroSkillMaster>> choice(DiceOf(_randomSeed));
  for (auto& rule : rules) {
    auto skill = HeroSkillMaster::First<&HeroSkillMaster::id>(rule->HeroSkill);
    if (!skill) {
      LogError("HeroSkillMaster => {} not found", rule->HeroSkill);
      continue;
    }
    // Only a held relic at its top level drops out; one below it competes at its usual rate.
    bool isFull = std::ranges::any_of(
        selectSkills, [&](auto& held) { return held->Master->id == skill->id && held->IsMaxLevel(); });
    if (isFull)
      LogTrace("Already passed max level : {}", skill->HeroSkillId);
    else if (CanUse(weaponTypes, *skill))
      AddOnce(choice, skill, rule->rate);
  }
  Relics relics;
  while (static_cast<int>(relics.size()) < count) {
    if (choice.Count() == 0) {
      LogNothingLeft(_key);
      break;
    }
    // Taking the entry out keeps a relic from coming twice and lets the loop end once the choice
    // is used up.
    relics.push_back(std::make_shared<DataHeroSkill>(choice.RemoveChoice().first));
  }
  return relics;
}

InvasionSkills DataRelicProbMain::PickSoulSkill(const InvasionSkills& selectInvasionSkills, int count,
                                                int skillGroupId) {
  auto table = InvasionSkillDropRuleMaster::Where<&InvasionSkillDropRuleMaster::SkillGroupID>(skillGroupId);
  std::vector<Row<InvasionSkillDropRuleMaster>> rules(table.begin(), table.end());
  if (rules.empty()) LogNothingLeft(skillGroupId);

  std::vector<Row<InvasionSkillDropRuleMaster>> heldRules;
  for (auto& held : selectInvasionSkills) {
    auto rule = std::ranges::find_if(rules, [&](auto& r) { return r->InvasionGroupKey == held.Group; });
    if (rule != rules.end()) heldRules.push_back(*rule);
  }
  // Only held skills whose group is in this table count towards the five. From then on no new
  // group can enter: with five held, one of them at level 4, at most four skills can be offered.
  if (heldRules.size() >= MaxSoulSkills) rules = heldRules;

  WeightedChoice<InvasionSkillData> choice(DiceOf(0));
  for (auto& rule : rules) {
    int group = rule->InvasionGroupKey;
    auto held = std::ranges::find(selectInvasionSkills, group, &InvasionSkillData::Group);
    // A group not held yet starts at level 1, and one held at 3 is offered at 4. One held at 4
    // would need level 5 and is skipped.
    int level = held == selectInvasionSkills.end() ? 1 : held->Level + 1;
    if (level > MaxSoulSkillLevel) continue;
    if (auto skill =
            InvasionSkillMaster::First<&InvasionSkillMaster::Group, &InvasionSkillMaster::Lv>(group, level))
      AddOnce(choice, {group, level, skill->HeroSkillId, skill, E_InvasionSkillType::LevelUp}, rule->rate);
    else
      LogError("Not Found Skill in InvasionSkillMaster / Group : {}, level : {}", group, level);
  }
  InvasionSkills skills;
  while (static_cast<int>(skills.size()) < count && choice.Count() > 0)
    skills.push_back(choice.RemoveChoice().first);
  return skills;
}

InvasionSkills DataRelicProbMain::PickWeaponSkill(const InvasionSkills& selectInvasionSkills, int count,
                                                  int skillGroupId,
                                                  const std::vector<std::string>& weaponTypes) {
  std::vector<WeightedChoice<InvasionSkillData>> families;
  for (auto& rule :
       InvasionSkillDropRuleMaster::Where<&InvasionSkillDropRuleMaster::SkillGroupID>(skillGroupId)) {
    int group = rule->InvasionGroupKey;
    // One weight serves all rows of the family, so within it they are equally likely.
    auto weight =
        InvasionSkillDropRuleMaster::First<&InvasionSkillDropRuleMaster::InvasionGroupKey>(group)->rate;
    auto type = group < FirstHealingGroup ? E_InvasionSkillType::Weapon : E_InvasionSkillType::HPRecovery;
    // This reference holds only until the next emplace_back, which may move the vector's elements.
    auto& choice = families.emplace_back(DiceOf(0));
    // Each held skill takes one row like it out.
    auto held = selectInvasionSkills;
    for (auto& row : InvasionSkillMaster::Where<&InvasionSkillMaster::Group>(group)) {
      auto same = std::ranges::find_if(
          held, [&](auto& skill) { return skill.Group == group && skill.HeroSkillId == row->HeroSkillId; });
      // Erasing from the copy uses the held skill up: with two rows of the same HeroSkillId and
      // one such skill held, the first row is skipped and the second stays on offer.
      if (same != held.end()) {
        held.erase(same);
        continue;
      }
      auto skill = HeroSkillMaster::GetOrDefault(row->HeroSkillId);
      if (!skill)
        LogError("HeroSkillMaster => {} not found", row->HeroSkillId);
      else if (CanUse(weaponTypes, *skill))
        AddOnce(choice, {group, row->Lv, row->HeroSkillId, row, type}, weight);
    }
  }
  InvasionSkills skills;
  for (int i = 0; i < count; ++i) {
    if (families.empty()) {
      LogNothingLeft(skillGroupId);
      break;
    }
    // With three families and a count of 3, pick i comes from family i; with a count of 2, both
    // come from family 0.
    auto& choice = families[count == static_cast<int>(families.size()) ? static_cast<size_t>(i) : 0];
    if (choice.Count() == 0) continue;  // the other families may have more
    skills.push_back(choice.RemoveChoice().first);
  }
  return skills;
}

bool DataRelicProbMain::IsRequiredSkillAvailable(std::string_view targetSkill, std::string_view requiredSkill,
                                                 const Relics& selectSkills) {
  auto isRequired = [&](auto& held) { return held->Master->HeroSkillId == requiredSkill; };
  if (requiredSkill.empty() || std::ranges::any_of(selectSkills, isRequired)) return true;
  LogTrace("{} Required skill not found : {}", targetSkill, requiredSkill);
  return false;
}

}  // namespace Korvane
