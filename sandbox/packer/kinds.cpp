/*
 * Checks that table rows and the kinds in the game's enums fit together. Two lists drive it: one
 * ties table columns to an enum, the other says in a small text notation what a row of some kind
 * needs. CheckIdleKinds and CheckKindsInUse walk the first list through EachKind; CheckParameters
 * walks the second, where Applies picks the rows and CheckNeed tests their cells. The checks share
 * no state but the complaints they add to, so their order is free. A listed table that wasn't read
 * ends the check with an exception.
 */
#include "kinds.h"

#include "data/enums/game_enums.h"
#include "engine/anim/key_text.h"
#include "engine/core/text.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

// Ties columns of some tables to the enum whose members their cells name. The texts are views of
// string literals, which live as long as the program; a view of a temporary string would dangle
// here.
struct Family {
  std::string_view tables, columns;  // "A B": in any of them
  // This is a reference, so the enum info has to outlive the static list in Families().
  const EnumInfo& kinds;
  // CheckIdleKinds complains where a row has such a kind, and CheckKindsInUse doesn't ask for a
  // row of it.
  std::string_view idle = "";      // "A B": kinds that do nothing, so that no row may have them
  std::string_view optional = "";  // kinds that need no row
};

// The list is built at the first call and kept until the program ends, so callers can hold
// references into it. The initializers go by position: tables, columns, kinds, then the idle ones.
const std::vector<Family>& Families() {
  static const std::vector<Family> families = {
      {"HeroTagSkillMaster", "SkillType", EnumInfoOf<E_HeroTagSkillType>()},
      {"HeroSkillMaster", "SkillType", EnumInfoOf<E_HeroSkillType>(), "AttackCountTimeEffect DotDamageUp"},
      {"MissilePropertyMaster", "SkillType", EnumInfoOf<E_MissileSkillType>(), "KillHp Stun RadiusDamage"},
      {"MissileMaster", "BulletType", EnumInfoOf<E_MissileLogicType>()},
      // Enemies neither evade nor hit critically.
      {"StatusSkillMaster", "SkillType", EnumInfoOf<E_StatusSkillType>(),
       "ElementDamage Hit CriticalDamageReduce"},
      {"TimeEffectMaster", "SkillType", EnumInfoOf<E_TimeEffect>()},
      {"EnemySpecialSkillMaster", "SkillType", EnumInfoOf<E_EnemySpecialSkill>()},
      {"StagePenaltyMaster", "PenaltyType", EnumInfoOf<E_StagePenaltyType>()},
      {"StageBonusMaster", "BonusType", EnumInfoOf<E_StageBonusType>()},
      {"BattleExtraWaveMaster", "ConditionType", EnumInfoOf<E_ExtraWaveConditionType>()},
      {"GloomriftRoomMaster StorehouseRoomMaster TutorialRoomMaster ZedizevRoomMaster", "ClearCondition",
       EnumInfoOf<E_BattleClearConditionType>()},
      {"WorldClearMissionMaster", "MissionList1 MissionList2 MissionList3",
       EnumInfoOf<E_WorldClearMissionType>()},
  };
  return families;
}

// Says what rows of some kind need. Rules add up where more than one holds for a row: with
// PenaltyType=MoveSpeed, one asks for ParamMin and ParamMax<=500, another for ParamMin>=270. So a
// ParamMin of 200 is refused although it is set, and 300 passes both.
struct ParameterRule {
  std::string_view tables;  // "A B": each of them
  std::string_view when;    // "Column=A|B Other !Third": where one says so, the next is set, the last isn't
  std::string_view needs;   // "A B>=100 C<=1000 D<>0": A is set, the numbers are within these bounds
};

// Rates and chances are per mille and times milliseconds, so a time below 100 was meant as seconds.
constexpr ParameterRule ParameterRules[] = {
    // Tag skills
    {"HeroTagSkillMaster", "SkillType=SummonPet", "Param2 Param3>=1000"},
    {"HeroTagSkillMaster", "SkillType=MovingShot", "MissileScript Param1 Param2>=100 Param3>=100"},
    {"HeroTagSkillMaster", "SkillType=Maid", "MissileScript Param2"},
    {"HeroTagSkillMaster", "SkillType=Army", "Param1>=1000 Param2"},
    {"HeroTagSkillMaster", "SkillType=Rogue", "MissileScript TimeEffect Param2 Param5>=1000"},
    {"HeroTagSkillMaster", "SkillType=Hermit", "MissileScript ParamString Param1>=1000 Param2 Param3"},
    {"HeroTagSkillMaster", "SkillType=Courier|Tinker", "MissileScript Param1>=100"},
    {"HeroTagSkillMaster", "SkillType=Hornet", "MissileScript Param3>=1000"},
    {"HeroTagSkillMaster", "SkillType=Outsider", "MissileScript ParamString Param1"},
    {"HeroTagSkillMaster", "SkillType=Writer", "MissileScript Param2"},
    {"HeroTagSkillMaster", "SkillType=Bard|Demonia|Guard|Merry|Pioneer|Tuner|Weaver", "MissileScript"},

    // Hero skills
    {"HeroSkillMaster", "", "MaxLevel"},
    // A second level of these would add nothing, but for a status skill.
    {"HeroSkillMaster",
     "SkillType=AttackProbMissile|ThornsMissile|BattleClearHealSelf|ExtraSoul|DamageReduce !StatusSkill",
     "MaxLevel<=1"},
    {"HeroSkillMaster", "SkillType=Revive", "Param1 Param2 Param2<=1000"},
    {"HeroSkillMaster", "SkillType=Guardian|Guardian_2|EnemyHitAttackUp", "SkillId Param1"},
    {"HeroSkillMaster", "SkillType=TagSkillStatus",
     "SkillId Param1<>0"},  // a pause gets shorter by a number below 0
    {"HeroSkillMaster", "SkillType=IgnoreDotDamage", "SkillId"},
    {"HeroSkillMaster", "SkillType=GuardianSpeedUp", "Param4"},
    {"HeroSkillMaster",
     "SkillType=EnemyKillHeal|InstantHeal|BattleClearHealSelf|BattleClearHealAll|SanctuaryHeal|"
     "EventRoomEnterHeal|RoomEnterReviveHeal|PlayerHitPartnerHeal|HpUnderInvincible|ShareDamage|IgnoreDamage|"
     "EnemyHitInstantKill|AttackProbTimeEffect|AttackProbMissile|SyncNormalAttack|DropHealByTrapDamage|"
     "DamageReduceByPartnerHpUnder|ReduceEnemyMissileSpeed|HealItemDropRateUp",
     "Param1 Param1<=1000"},
    {"HeroSkillMaster",
     "SkillType=SummonPet|PetAttackUp|AutoTag|ExtraSoul|SoulLevelMaxUp|RoomEnterGetCoin|ChargeMissile|"
     "AddChargeAttack|ThornsChargeSkill|TagCountAttackUp|TagCountMoveSpeedUp|AttackUpUntilDamage|"
     "MoveSpeedUpUntilDamage|HpUnderAttackUp|HpUnderAttackSpeedUp|HpUnderEvasionUp|PartnerHealRateUp",
     "Param1"},
    {"HeroSkillMaster",
     "SkillType=EnemyKillAttackUp|EnemyHitAttackUp|AttackCountCriticalUp|AttackProbMissile|"
     "AttackProbChargeMissile|RelicCountAttackUp|RelicCountAttackSpeedUp|CoinOverAttackSpeedUp|"
     "CoinOverMoveSpeedUp",
     "Param1 Param2"},
    {"HeroSkillMaster",
     "SkillType=NoDamageCountAttackUp|NoDamageCountAttackSpeedUp|NoDamageCountCriticalUp|"
     "NoDamageCountMaxHpUp|HealObtainCountAttackSpeedUp|HealObtainCountMaxHpUp",
     "Param2"},
    {"HeroSkillMaster",
     "SkillType=DistanceUnderMoveSpeedUp|DistanceUnderMoveSpeedDown|DistanceUnderAttackUp|"
     "DistanceUnderAttackDown|DistanceUnderNotExistEnemyAttackSpeedUp|DistanceUnderMissile|"
     "DistanceUnderMissileByPartner|DistanceUnderExplosionByPartner",
     "Param1>=100 Param2"},
    {"HeroSkillMaster", "SkillType=PartnerAttackByTime|TagCoolReduceByTagSkill", "Param1>=100 Param2"},
    {"HeroSkillMaster", "SkillType=EnemyKillMoveSpeedUp|RepeatMissileRandomTarget", "Param1 Param2>=100"},
    {"HeroSkillMaster",
     "SkillType=PeriodicalMissile|PeriodicalTimeEffect|DistanceUnderMissile|DistanceUnderMissileByPartner",
     "Param3>=100"},
    // Without a pause these would answer their own missiles for ever.
    {"HeroSkillMaster", "SkillType=EnemyHitMissile|EnemyHitChainMissileFromTarget", "Param1>=100"},
    {"HeroSkillMaster", "SkillType=EnemyHitMissileFromTarget SkillId2=|Missile|MeleeMissile", "Param1>=100"},
    {"HeroSkillMaster", "SkillType=EnemyHitChainMissileFromTarget", "Param3 Param4"},
    {"HeroSkillMaster", "SkillType=EnemyKillMissileFromTarget", "Param3"},
    {"HeroSkillMaster", "SkillType=TimeStopByDamage", "Param1>=100 Param2<=999"},

    // Missiles and their skills
    {"MissileMaster", "", "Prefab Scale"},
    // What falls or is thrown is announced as wide as it is; any other warning would have no size.
    {"MissileMaster", "BulletType=Linear|Lazer WarningTime", "WarningRange"},
    // Its shooter moves it ahead, and then it does so itself: beyond a step it would miss whoever is close.
    {"MissileMaster", "BulletType=DirectSelf UseCustomPosition", "CustomPositionZ<=1"},
    {"MissileScriptMaster", "", "MissilePerShot ShotCount"},
    {"MissilePropertyMaster", "SkillType=Enchant|EnchantTeam", "TimeEffectId"},
    {"MissilePropertyMaster", "SkillType=SummonPet", "SkillValue Param1<=999 Param2>=1000 Param3"},
    {"MissilePropertyMaster", "SkillType=MissileAddStrafe", "SkillValue Param1 Param2"},
    {"MissilePropertyMaster", "SkillType=EnemyHitChain|ElementLightning", "SkillValue Param4>=1000"},
    {"MissilePropertyMaster", "SkillType=AddMoveMissile", "TargetId Param1"},
    {"MissilePropertyMaster", "SkillType=Snowball", "Param1 Param2"},
    // A pull is in tenths of a unit a second.
    {"MissilePropertyMaster", "SkillType=AroundEnemyPulling", "Param1 Param2>=10"},
    {"HeroSkillMaster", "SkillType=EnemyKillBlackHole", "Param3 Param4>=10"},
    {"MissilePropertyMaster", "SkillType=DamageUpByProb", "SkillValue Param1<=1000 Param2<=60"},
    {"MissilePropertyMaster",
     "SkillType=MissileAddForward|MissileAddBack|MissileAddSide|MissileAddDiagonal|MissileAddDouble|AddScale|"
     "ScaleAcceleration|NormalAttackDamageUp|ChargeAttackDamageUp|TagSkillDamageUp|ChargeAttackCriticalUp|"
     "CCDamageUp|DotDamageUp|ChampionDamageUp|BossDamageUp",
     "SkillValue"},
    {"MissilePropertyMaster",
     "SkillType=Penetrate|TargetHpUnderDamageUp|TargetHpUnderCriticalUp|TargetHpOverDamageUp|"
     "TargetHpOverCriticalUp|DistanceOverDamageUp|DistanceUnderDamageUp|OverlapAttack",
     "SkillValue Param1"},
    {"MissilePropertyMaster", "SkillType=TagSkillDamageUp", "IsApplyTagSkill"},
    {"MissilePropertyMaster", "SkillType=ChargeAttackDamageUp|ChargeAttackCriticalUp|ChargeAttackTimeEffect",
     "IsApplyCharge"},

    // Rewards: so many, or a piece of that level
    {"RewardMaster", "", "param2"},

    // Heroes, enemies and rooms
    {"RevenantMaster", "",
     "MaxLevel HpMin HpMax AttackMin AttackMax AttackSpeedMin AttackSpeedMax MoveSpeedMin MoveSpeedMax"},
    {"EnemyMaster", "", "AI Attack1 HpMin AttackSpeedMin AttackSpeedMax Scale"},
    {"EnemySpecialSkillMaster", "SkillType=DestroyClone|DestroyRandomClone|TimeClone|CounterAttack",
     "TargetId Param1"},
    {"EnemySpecialSkillMaster", "SkillType=TimeClone|RepeatMissile|DestroyExplosion|Balrog",
     "TargetId TimeValue"},
    {"EnemySpecialSkillMaster", "SkillType=HpLink|CollectFieldDrop|DestroyMissile", "TargetId"},
    {"EnemySpecialSkillMaster", "SkillType=Shield|ShieldByHpRate|ChainCharacter", "Param1"},
    {"EnemySpecialSkillMaster", "SkillType=DisappearByTime", "Param1>=100 Param2>=100"},
    {"EnemySpecialSkillMaster", "SkillType=BronzeGear", "TimeValue Param1 Param1<=999 Param2"},
    {"EnemySpecialSkillMaster", "SkillType=RotationAround", "TargetId Param2"},
    {"StagePenaltyMaster", "PenaltyType=ReinforceEnemy|DamageUpMonsterType", "ParamString ParamMin"},
    // These two say how much is left, the next ones how much is taken; the wait for a tag is in seconds.
    {"StagePenaltyMaster", "PenaltyType=Attack|AttackSpeed", "ParamMin>=500 ParamMax<=999"},
    {"StagePenaltyMaster", "PenaltyType=MoveSpeed|Hp|RoomEnterDamage|SoulReduce", "ParamMin ParamMax<=500"},
    {"StagePenaltyMaster", "PenaltyType=AttackRelicCount|HpRelicCount|CriticalRelicCount",
     "ParamMin ParamMax<=100"},
    {"StagePenaltyMaster", "PenaltyType=TagCooltime", "ParamMin ParamMax<=30"},
    // A hero's speed is 3 or so, and rounded.
    {"StagePenaltyMaster", "PenaltyType=MoveSpeed", "ParamMin>=270"},
    {"StatusSkillMaster", "SkillType=MoveSpeed", "SkillValue>=290"},
    // Below the first level nobody has hit points.
    {"StageMaster", "RoomType=Battle|Boss|Invasion|Tutorial", "Level"},
    {"GloomriftRoomMaster StorehouseRoomMaster ZedizevRoomMaster", "ClearCondition=Survive", "Timeout"},
    // Without a count these are won as they begin.
    {"GloomriftRoomMaster StorehouseRoomMaster TutorialRoomMaster ZedizevRoomMaster",
     "ClearCondition=Collect|AttackHitCount|ChargeAttackCount|ChargeAttackHitCount|ChargeAttackKillCount|"
     "TagCount|TagAttackKillCount",
     "TargetCount"},
    {"SelectSkillConditionMaster", "Count", "SelectLimit"},

    // What is bought and used
    {"ShopIAPInfoMaster", "", "Price"},
    {"GachaMasterRev", "Enable=true", "RequiredAmount1 RequiredAmount10"},
    {"ItemMaster", "Usable=true", "InvenType"},
    {"GlobalConfigMaster", "Key=ContinueTime", "ValueInt"},

    // Timed effects
    {"TimeEffectMaster", "", "Time Prob"},
    {"TimeEffectMaster", "OverlapType=IdStackable", "StatckableMaxStack"},
    {"TimeEffectMaster", "SkillType=DotDamage|CC|EnhanceHeroSkill", "SkillTypeParam"},
    {"TimeEffectMaster", "SkillType=Confusion", "Param1>=100"},
    {"TimeEffectMaster",
     "SkillType=AttackStatus|AttackNormal|AttackTag|AttackCharge|MoveSpeed|Speed|CriticalStatus|"
     "CriticalDamage|AttackSpeed|DamageReduce|ShieldByHpRate",
     "SkillValue"},
};

// A column that the table lacks is a mistake in the lists above and not in the content, so it
// throws a logic_error with both names instead of adding a complaint.
std::string CellOf(const SourceTable& table, size_t row, std::string_view column) {
  if (auto* field = table.Column(column)) return table.Text(row, *field);
  throw std::logic_error(fmt::format("{} has no column {}", table.Name(), column));
}

// Compares whole entries, not parts of the text: in "MoveSpeed|Speed" the name "Speed" is found as
// the second entry, while "Move" isn't found at all.
bool IsAmong(std::string_view name, std::string_view names, char separator) {
  auto all = Split(names, separator);
  return std::ranges::find(all, name) != all.end();
}

// A star mission is a small record that names its kind.
std::string KindIn(const std::string& cell) {
  // A cell that doesn't start with a brace is the kind itself. An empty cell therefore gives an
  // empty kind, which the visitors get like any other.
  return cell.starts_with('{') ? std::string(ParseJson(cell)["MissionType"].AsString()) : cell;
}

// Calls visit(table, row, column, kind).
template <class Visit>
void EachKind(const Family& family, const SourceTables& tables, Visit visit) {
  // Goes table by table, then column by column, and through all rows for each column. With two
  // rows and MissionList1 to MissionList3 that makes six visits: both rows of the first list, then
  // both of the second, then of the third. Rows with an empty cell are visited too.
  for (auto& name : Split(family.tables, ' ')) {
    // at() throws for a table that wasn't read, so a misspelled name in a family can't pass
    // unnoticed.
    auto& table = tables.at(name);
    for (auto& column : Split(family.columns, ' '))
      for (size_t row = 0; row < table.Count(); ++row)
        visit(table, row, column, KindIn(CellOf(table, row, column)));
  }
}

// Tells whether a rule holds for this row. The conditions are joined by "and", the values behind
// one "=" by "or". A rule without conditions holds for each row, as all_of is true for an empty
// list.
bool Applies(const ParameterRule& rule, const SourceTable& table, size_t row) {
  // It stops at the first condition that fails, so the columns of later conditions are looked up
  // just in rows that passed the earlier ones.
  return std::ranges::all_of(Split(rule.when, ' '), [&](auto& condition) {
    // With "!StatusSkill" the rule is meant for rows that leave StatusSkill empty: an ExtraSoul
    // row with a status skill escapes "MaxLevel<=1", one without has to keep it.
    if (condition.starts_with('!')) return CellOf(table, row, condition.substr(1)).empty();
    auto parts = Split(condition, '=');
    auto cell = CellOf(table, row, parts[0]);
    // A bare column name such as "WarningTime" asks for some text in the cell; "Enable=true" asks
    // for just that text.
    return parts.size() < 2 ? !cell.empty() : IsAmong(cell, parts[1], '|');
  });
}

// Tests one need of a row to which its rule applies. There are three forms: "Param1" has to be
// set, "Param1<>0" has to be a number other than 0, and "Param1>=100" or "Param1<=1000" bounds the
// number, with the bound itself allowed.
void CheckNeed(std::string_view need, const SourceTable& table, size_t row, Complaints& complaints) {
  // Without an operator find_first_of gives npos and substr returns the whole need, so "column ==
  // need" below means that there is no bound. For "Param2>=100" the column is "Param2".
  auto column = need.substr(0, need.find_first_of("<>"));
  auto cell = CellOf(table, row, column);
  auto complain = [&](const std::string& what) { table.Complain(row, column, what, complaints); };
  // Take an empty cell whose number is -500: "Param1<>0" accepts it, since Number isn't 0, while a
  // plain "Param1" refuses it. A cell with text passes both forms without its number being looked
  // at.
  if (column == need || need.ends_with("<>0")) {
    // A number below 0 has no text.
    if (cell.empty() && (column == need || table.Number(row, *table.Column(column)) == 0))
      complain("can't work unless it is set");
    // Neither of these two forms has a bound, so the comparison below isn't for them.
    return;
  }
  // Both start at 0, so a cell from which no number is read counts as 0. It fails ">=100" but
  // passes "<=1000", which is why some rules name the column twice, as in "Param1 Param1<=1000".
  float number = 0, bound = 0;
  ReadNumber(cell, number);
  // The operator is taken to be two characters long: in "Param2>=100" the name has 6, so the bound
  // starts at index 8. A rule written with a bare ">" or "<" would lose the first digit of its
  // bound.
  ReadNumber(need.substr(column.size() + 2), bound);
  // The character right behind the name decides: '>' begins ">=", and what else gets here is "<=".
  bool isLeast = need[column.size()] == '>';
  // Both bounds are inclusive: for "Param1<=1000" the number 1000 passes and 1001 is told.
  if (isLeast ? number < bound : number > bound)
    complain(fmt::format("{} can't work: it must be at {} {}", number, isLeast ? "least" : "most", bound));
}

}  // namespace

// Complaints come per cell, so a row that names idle kinds in two columns would be told twice.
void CheckIdleKinds(const SourceTables& tables, Complaints& complaints) {
  for (auto& family : Families())
    EachKind(family, tables, [&](auto& table, size_t row, auto& column, const std::string& kind) {
      if (IsAmong(kind, family.idle, ' '))
        complaints.push_back(fmt::format("{}{} does nothing", table.Place(row, column), kind));
    });
}

// Looks from the enum to the rows, the other way round than CheckIdleKinds, so its complaints name
// a kind and no row.
void CheckKindsInUse(const SourceTables& tables, Complaints& complaints) {
  for (auto& family : Families()) {
    // The set belongs to the whole family: a clear condition that one of the four room tables uses
    // is enough for all of them, as is a mission kind found just in MissionList3. With std::less<>
    // it can be searched without making a std::string first.
    std::set<std::string, std::less<>> used;
    EachKind(family, tables, [&](auto&, size_t, auto&, const std::string& kind) { used.insert(kind); });
    // Idle kinds are left out, or the content could satisfy neither check: a row with one would be
    // refused here and its absence there.
    for (auto& [kind, value] : family.kinds.Members())
      if (!used.contains(kind) && !IsAmong(kind, family.idle, ' ') && !IsAmong(kind, family.optional, ' '))
        complaints.push_back(fmt::format("{}: no row has the {} {}", family.tables, family.columns, kind));
  }
}

// Tests all needs of a rule even after one has failed, so a row's mistakes are told together.
// Complaints come in the order of the rules, not of the rows, and a column that two matching rules
// ask for can be told twice.
void CheckParameters(const SourceTables& tables, Complaints& complaints) {
  for (auto& rule : ParameterRules) {
    for (auto& name : Split(rule.tables, ' ')) {
      // Each table named by a rule must have been read, as at() throws otherwise; it must also
      // have the rule's columns once a row gets as far as testing them.
      auto& table = tables.at(name);
      for (size_t row = 0; row < table.Count(); ++row)
        if (Applies(rule, table, row))
          for (auto& need : Split(rule.needs, ' ')) CheckNeed(need, table, row, complaints);
    }
  }
}

}  // namespace Korvane
