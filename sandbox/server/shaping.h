#pragma once

#include <span>

#include "player.h"

// Accounts for trying things out, made without playing for them.
namespace Sandbox {

// Makes a new account one of these; throws std::invalid_argument for other names.
//   new      nothing but the first gifts
//   starter  named, lessons done, two armed heroes
//   veteran  every mode open, ten heroes, a strong team for each mode, a well filled bag, mail, rich
void BecomeSamplePlayer(Player& player, std::string_view name);

// One change of an account. Throws std::invalid_argument for what is none of these:
//   give Coin 500, set Coin 0     a currency, a ticket (Elixir, Invasion) or an item by its id
//   give hero 100111 2            or equipment, or rewards (a set of the reward table)
//   set Info.Level 7              any field of Account: Heroes.0.Level 1, Tutorials [], Info.Nickname Mira
//   fill heroes                   or equipment: no slot stays free
//   team 1001 1002                every team: the heroes of these groups, at their best and armed
//   team 5000                     every team: Aster and Doran, trained and armed to that battle power
//   clear 10023                   with the worlds that lead to it, and the modes that they open; or all
//   relic 12                      the running battle has it, by its id in HeroSkillMaster
//   mail 3                        two with gifts, then a notice, and so on
//   mail others                   two notices, one with equipment, and a purchase that never expires
//   use up                        what comes back with the next day, week or month: nothing of it is left
//   note Battle 5                 for the missions with that ConditionType
void Shape(Player& player, std::span<const std::string> words);

// With the worlds that lead to it, and the modes that they open.
void ClearUpTo(Player& player, const WorldMaster& world);
void FormTeamOfChampions(Player& player, int mainGroup, int partnerGroup);
void FormTeamOfPower(Player& player, int power);
// Makes a new account the rival of that number, from 1, with a team and scores in this week's tower.
void BecomeRival(Player& player, int number);
void SendSampleMails(Player& player, int count);
void Grant(Player& player, RewardType type, int what, int amount);

}  // namespace Sandbox
