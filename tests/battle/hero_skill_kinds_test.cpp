/*
 * Checks hero skills one kind at a time from a table, and then in combination. For a table row the
 * test begins a fight, prepares it if asked, reads one number, gives the party a relic, lets
 * something happen and reads the number again; the difference must match the row. Then the relic
 * is taken away, and rows marked for it must show the first number again. The later tests cover
 * what one number can't show: new rooms, tags between the two heroes, barriers, deaths, pets and
 * reused enemy bodies.
 */
#include "battle/characters/go_character_pet.h"
#include "battle/characters/shield_hp.h"
#include "battle/driver/battle_event_collector.h"
#include "battle/gimmicks/go_auto_rotation.h"
#include "battle/gimmicks/go_targeting.h"
#include "battle/gimmicks/missile_blocker.h"
#include "battle/room/behaviour_tree_owner.h"
#include "data/run/data_stage_map.h"
#include "data/run/data_stage_room_battle.h"
#include "engine/core/random.h"
#include "skill_fight.h"

// For each kind of hero skill: a relic, what then happens, and by how much that changes one number.
namespace Korvane::HeroSkillCases {

using Fight = SkillFight;
using Action = void (*)(Fight&);
using Measure = double (*)(Fight&);

// ── What happens ──
void Nothing(Fight&) { Loop::Run(0.1); }
// The time is a template argument because an Action is a plain function pointer, which can't carry
// a captured number. Wait<2500> is thus a function of its own that runs 2.5 seconds.
template <int milliseconds>
void Wait(Fight&) {
  Loop::Run(milliseconds * 0.001);
}
// Extra shots show up as what goes beyond 100 an attack. AttackCountMissile with {3, 500} and
// Attack<5> expects 550: five attacks make 500, and the third adds one Strike at half strength,
// 50. The partner's kind with {2, 500} and four attacks adds two such shots and expects 500.
template <int times>
void Attack(Fight& f) {
  f.Attack(times);
}
// The first 0.6 seconds let a levitating hero rise to his full height of 1, as the Wait<600> case
// checks. The shot is then fired by its animation event alone, and the second wait gives it time
// to land.
void ShootFromTheRaisedHand(Fight& f) {
  Loop::Run(0.6);
  f.hero->Animation()->OnAnimationEvent({.Text = "ShootPoint"});
  Loop::Run(0.6);
}
// The player is asked for a while, and goes on.
void TimeRunsOut(Fight& f) {
  // The player's time stands still for 2.3 seconds while the loop goes on. A skill that strikes
  // once a second must count the player's time: after the stop only 0.5 seconds pass for it, so
  // the case expects 0 where Wait<2500> gives 80. The number returned here is needed to lift this
  // very stop again.
  int stop = f.battle->TimeScale->SetTimeScale(E_Team::Player, 0);
  Loop::Run(2.3);
  f.battle->TimeScale->RemoveTimeScale(stop);
  Loop::Run(0.5);
}
// A share in a charge case is taken of its 300: AddChargeAttack with 400 adds 120 and expects 420.
// ChargeMissile with 700 instead sends a Strike, which is 70 of the usual 100, for 370.
void Charge(Fight& f) { f.ChargeAttack(); }
void Kill(Fight& f) { f.KillAnother(); }
// Without an argument this is a missile. Hurt<BodyAttack> and Hurt<Trap> serve the skills that
// tell kinds of damage apart, such as the cushion that turns a body attack of 100 into 7.
template <E_DamageType type = E_DamageType::Missile>
void Hurt(Fight& f) {
  f.ShootAtHero(type);
}
// The second hit shows what the first has used up. IgnoreFirstDamage loses 100 and not 0 or 200,
// and ThornsMissile with a Param3 of 1 answers the same attacker once, with 25 and not 50.
void HurtTwice(Fight& f) {
  f.ShootAtHero();
  f.ShootAtHero();
}
// Takes 500 of the 1000 hit points straight from the status, without a shot. At half hit points
// the 400 of HpUnderAttackUp comes to 200 in a thousand, which is 20 on an attack of 100.
void HalfHp(Fight& f) { f.hero->StatusHero->Damaged(500); }
void TagIn(Fight& f) {
  // Publishes the start and the end of a tag skill without a real swap, so the hero stays in
  // control. The wait is for the shots: a Heavy from TagSkillMissile must land to count as 300.
  f.hero->OnTagSkill.Publish();
  f.hero->OnTagSkillEnd.Publish();
  Loop::Run(0.6);
}
// The partner's event has to reach the hero's skill. TagCoolReduceByTagSkill with 4000 then moves
// the hero's tag charge on by 4, since the row counts in thousandths of a second.
void PartnerTagsIn(Fight& f) { f.partner->OnTagSkillEnd.Publish(); }
void PartnerDies(Fight& f) {
  // The partner falls after the relic was taken, so the skill has to notice the change. Another
  // row of the same kind uses a partner who was dead before. Both expect a shot of 100 to cost 60.
  f.partner->StatusHero->SetHp(0);
  f.ShootAtHero();
}
void PartnerWeakens(Fight& f) {
  // Leaves the partner at exactly 500 of 1000, which is the edge of the condition: a limit of 500
  // still counts and the hero loses 60, while 499 does not and he loses the full 100.
  f.partner->StatusHero->Damaged(500);
  f.ShootAtHero();
}
void RoomBegins(Fight& f) {
  // Skills that act on entering a room listen for this event. The 0.4 seconds after it give them
  // time to act before the measure is read.
  f.battle->OnGameStart.Publish();
  Loop::Run(0.4);
}
// No time is run here, so what a cleared room heals must arrive while the event is being
// published.
void RoomIsCleared(Fight& f) { f.battle->OnBattleClear.Publish(); }
void NextRoom(Fight& f) {
  // Plays the way through a door with the same heroes and the same enemy. The game counts as not
  // started while the skills are rebuilt, and it has to be started again before the room begins.
  f.battle->IsGameStarted = false;
  for (auto* hero : {f.hero, f.partner}) {
    // Reset takes back what the old skills gave before Initialize builds new ones from the party's
    // selection. A relic with Attack20 must leave the attack at 120 in the next room and not at
    // 140.
    hero->HeroSkillManager->Reset();
    hero->HeroSkillManager->Initialize(f.party->SelectSkills());
  }
  f.battle->IsGameStarted = true;
  RoomBegins(f);
}
void TwoRoomsUnhurt(Fight& f) {
  // Counts two clears without damage, then enters a room. At 20 in a thousand a clear, an attack
  // of 100 gains 4. Param1 caps the count: with 1 the attack speed gains 2 and not 4, while with 0
  // both clears count and the critical rate gains 40.
  f.battle->OnNoDamageClear.Publish();
  f.battle->OnNoDamageClear.Publish();
  NextRoom(f);
}
void TwoHearts(Fight& f) {
  // The listeners get a null item, so a counting skill must not look at it. Two hearts at 100 in a
  // thousand give 20 attack speed, and at 50 in a thousand they give 100 of 1000 hit points.
  for (int i = 0; i < 2; ++i) f.battle->FieldDrop->OnGetHeal.Publish(nullptr);
}
void Souls(Fight& f) {
  // Exactly 300 souls meet a limit of 300 and miss one of 301, so the two rows for
  // CoinOverAttackSpeedUp pin down that the limit itself counts.
  f.battle->AddSoul(300);
  Loop::Run(0.1);
}
// Stands in both places of a row. As Before it gives PetAttackUp a pet that is already there, with
// 100 attack, of which 150 in a thousand is 15. As Then it brings the pet after the relic, which
// must still reach it.
void PetComes(Fight& f) {
  f.party->AddHeroSkill(Fight::Relic({.SkillType = "SummonPet", .SkillId = "7", .Param1 = 1000}), true);
  Loop::Run(0.3);
}
void EnemyTouchesPet(Fight& f) {
  Loop::Run(1);
  // The enemy appears right on the pet, which has had a second to arrive. Its case sets the rate
  // to 500 and the interval to 9000, so within the half second that follows one touch deals 50. If
  // no pet came, at(0) throws instead of reading past the end.
  f.AddEnemy("Ox", f.battle->PetManager->Pets().at(0)->Position());
  Loop::Run(0.5);
}
void OutlastImmunity(Fight& f) {
  // The immunity lasts 0.2 seconds and the wait 0.5, so it is over when the body attack comes. Its
  // end must not take the cushion along: the hit still costs 7 and neither 0 nor 100.
  f.rows.Add<TimeEffectMaster>({.SkillId = "Aloof", .SkillType = "IgnoreMelee", .Prob = 1000, .Time = 0.2f});
  f.hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Aloof"), 1));
  Loop::Run(0.5);
}

// ── What is there before the relic ──
void Wounded(Fight& f) {
  // Leaves 900 hit points of room, so that a heal isn't cut off at the maximum. InstantHeal with
  // 300 goes from 100 to 400 and shows its whole 300.
  for (auto* hero : {f.hero, f.partner}) hero->StatusHero->SetHp(100);
}
void RoomOf40Souls(Fight& f) {
  // The rows have to be there before the room and the map are made, since both refer to stage 1
  // and its world. World, stage and room all use the number 1 and must agree.
  f.rows.Add<StageBattleBackgroundMaster>({.Key = "Grove"});
  f.rows.Add<WorldMaster>({.World = 1, .WorldType = "Gloomrift", .BackgroundKey = "Grove"});
  f.rows.Add<StageMaster>({.Id = 1,
                           .StageId = 1,
                           .WorldId = 1,
                           .WorldType = "Gloomrift",
                           .RoomId = 1,
                           .Sequence = 1,
                           .RoomType = "Battle"});
  GloomriftRoomMaster row{.RoomType = "Battle"};
  row.Id = row.RoomId = 1;
  row.ClearCondition = "Default";
  f.rows.Add(row);
  auto room = std::make_shared<DataStageRoomBattle>(StageMaster::Get(1));
  // ExtraSoul with 250 adds a quarter of these 40, which is the 10 its case expects.
  room->SetSoul(40);
  f.battle->DataMap = std::make_shared<DataStageMap>(1, 0, std::make_shared<std::vector<int>>());
  f.battle->DataMap->NextRoom(room);
}
void AddScript(Fight& f, const char* key, const char* missile) {
  // Starts at 100 and adds the present number of rows, so scripts added one after another get
  // different ids: with 12 rows there, the next two are 112 and 113. Ids given by hand must stay
  // out of that range.
  int id = 100 + static_cast<int>(std::ranges::distance(MissileScriptMaster::GetList()));
  // The names matter to the cases. Gift_Random must settle on Gift_Random_1, which is a Strike and
  // adds 50 to five attacks. Had it taken one of the two names with an ending, which are Heavy,
  // the sum would be 650 instead of 550.
  f.rows.Add<MissileScriptMaster>(
      {.id = id, .Key = key, .MissileId = missile, .MissilePerShot = 1, .ShotCount = 1});
}
// It strikes for 300, but the enemy is too far for that.
void WithASword(Fight& f) {
  // The row is changed before the equipment is made from it and put on. The illusion's case still
  // expects the same 200 that it has with the usual staff.
  Changed(EquipWeaponMaster::Get(Fight::OtherStaff)).WeaponType = "Sword";
  f.hero->DataHero->SetEquip(DataEquip::Create(Fight::OtherStaff, 1));
}
void OverABlock(Fight& f) { f.AddPost(Tag::Obstacle, Layer::Obstacle, 0); }
// A shot from the raised hand of a levitating hero must come down far enough to meet a lower body,
// and still deal 100.
void SmallEnemy(Fight& f) { f.enemy->Host().SetLocalScale(0.8f); }
// The partner's own attacks must rest while the hero is down: the same rows that deal 80 on their
// feet deal 0 with this before them.
void HeroHasFallen(Fight& f) { f.hero->StatusHero->SetHp(0); }
// Stands away from the first enemy so that both can be told apart. A chain hit deals 100 to one
// and 50 to the other. The black hole's measure asks whether they are less than 2.5 apart, which
// must not be so at the start.
void SecondEnemy(Fight& f) { f.AddEnemy("Ox", {3, 0, 4}); }

// ── What is looked at ──
double Dealt(Fight& f) { return f.Dealt(); }
double Atk(Fight& f) { return f.hero->StatusHero->Atk(); }
double AtkSpeed(Fight& f) { return f.hero->StatusHero->AtkSpeed(); }
double Critical(Fight& f) { return f.hero->StatusHero->Critical(); }
// Taken relative to the base speed, so a change reads as percent: 250 in a thousand gives 25. Mud
// halves the speed, and a hero who ignores it shows a change of 0.
double SpeedPercent(Fight& f) {
  return 100 * f.hero->StatusHero->MoveSpeed() / f.hero->StatusHero->BaseMoveSpeed();
}
double Hp(Fight& f) { return f.hero->CurrentHp(); }
double MaxHp(Fight& f) { return f.hero->StatusHero->MaxHp(); }
double PartnerHp(Fight& f) { return f.partner->CurrentHp(); }
double TagCharge(Fight& f) { return f.hero->StatusHero->CurrentTagCooltime(); }
double EnemyAtk(Fight& f) { return f.enemy->Status()->Atk(); }
double EnemySpeed(Fight& f) { return f.enemy->Status()->MoveSpeed(); }
// HealItemDropCountUp with 2 expects 3 here, the one that would drop anyway and two more.
double Drops(Fight& f) { return f.battle->FieldDrop->FieldDropCount(); }
// Searches the whole scene, because blockers may belong to guardians or to a pet. Guardian with a
// Param1 of 2 gives two, and they must be gone with the relic.
double Blockers(Fight&) { return static_cast<double>(Object::FindAll<MissileBlocker>(true).size()); }
double PetAtk(Fight& f) {
  auto& pets = f.battle->PetManager->Pets();
  // No pet counts as 0, since the first look comes before the relic. SummonPet with 500 thus reads
  // 50, half of the hero's 100, and 0 again once the relic is gone.
  return pets.empty() ? 0 : pets[0]->Status()->Atk();
}
// Finds the hatched pet by its component in the scene, not in the manager's list. The relic Hatch
// asks for 500, so its attack is 50.
double HatchedAtk(Fight&) {
  auto pets = Object::FindAll<GoCharacterPet>();
  return pets.empty() ? 0 : pets[0]->Status()->Atk();
}

// IsUndone makes the test compare with the first look once more. Stays asks for no check at all,
// so it does not prove that a value is kept.
enum Afterwards { Stays, IsUndone };  // when the relic goes

// The table fills these in order and without names, so a new field belongs at the end, and a row
// with a Before must spell out its End. The test unpacks them in the same order.
struct Case {
  HeroSkillMaster Row;
  Action Then;
  Measure Look;
  // The difference between the two looks, not the value itself, within 0.01. Measures that answer
  // yes or no count as 1 and 0, so a change of 1 means that it became true.
  double Change;
  Afterwards End = Stays;
  // Runs after the fight has begun and before the first look, so that its own effects don't count
  // as the relic's. Null means that nothing needs preparing.
  Action Before = nullptr;
};
// GoogleTest finds this by its name and its argument when it prints a parameter. Without it a
// failing case would show up as raw bytes.
void PrintTo(const Case& each, std::ostream* out) { *out << each.Row.SkillType; }

HeroSkillMaster Skill(const char* type, const char* id, std::array<int, 5> params = {},
                      const char* id2 = "") {
  // SkillId2 stands between Param3 and Param4 because designated initializers must follow the
  // order in which the fields are declared. Parameters that a row leaves out are 0.
  return {.SkillType = type,
          .SkillId = id,
          .Param1 = params[0],
          .Param2 = params[1],
          .Param3 = params[2],
          .SkillId2 = id2,
          .Param4 = params[3],
          .Param5 = params[4]};
}
// For kinds that need numbers and no id. Skill("InstantHeal", {300}) sets Param1 to 300 and the
// other four to 0.
HeroSkillMaster Skill(const char* type, std::array<int, 5> params = {}) { return Skill(type, "", params); }
// A status can hang on a relic of any kind. Kinds with nothing of their own to measure are checked
// by it: Attack20 turns 100 into 120, and removal must bring the 100 back.
HeroSkillMaster WithStatus(const char* type) { return {.SkillType = type, .StatusSkill = "Attack20"}; }

// Takes its row by value and returns it, so it can wrap a Skill within the table. The effect it
// names has to be added with AddSpark first.
HeroSkillMaster Sparkling(HeroSkillMaster row) {
  row.AttachEffect = "Spark";
  return row;
}

// With this limit two kills heal 50 and not 100, so a hero at 100 hit points ends at 150.
HeroSkillMaster AtMostOnce(HeroSkillMaster row) {
  row.LimitActiveCount = 1;
  return row;
}

// A normal attack deals 100, a charge attack 300, and a shot at the hero 100.
const std::vector<Case>& Cases() {
  using enum E_DamageType;
  // clang-format off
  static const std::vector<Case> cases = {
      // Stats
      {Skill("Status", "Attack20"), Nothing, Atk, 20, IsUndone},
      {Skill("MaxHpUpWithHeal", "Hp20", {100}), Nothing, MaxHp, 200},
      {Skill("InstantHeal", {300}), Nothing, Hp, 300, Stays, Wounded},
      {Skill("MultipleCharge"), Nothing, [](Fight& f) -> double { return f.hero->StatusHero->MaxChargeCount; }, 1},
      {Skill("RelicCountAttackUp", {5, 70}), Nothing, Atk, 7},
      {Skill("RelicCountAttackSpeedUp", {5, 70}), Nothing, AtkSpeed, 7},
      {Skill("HpUnderAttackUp", {400}), HalfHp, Atk, 20, IsUndone},
      {Skill("HpUnderAttackSpeedUp", {400}), HalfHp, AtkSpeed, 20, IsUndone},
      {Skill("HpUnderEvasionUp", {400}), PartnerWeakens, [](Fight& f) -> double { return f.partner->StatusHero->EvasionMelee(); }, 20, IsUndone},
      {Skill("Levitation"), Wait<600>, [](Fight& f) -> double { return f.hero->CharacterRoot->LocalPosition().y; }, 1},
      {Skill("Levitation"), Attack<1>, Dealt, 100, Stays, OverABlock},
      {Skill("Levitation"), ShootFromTheRaisedHand, Dealt, 100, Stays, SmallEnemy},
      {Skill("AttackUpUntilDamage", {150}), Nothing, Atk, 15, IsUndone},
      {Skill("AttackUpUntilDamage", {150}), Hurt, Atk, 0, IsUndone},
      {Skill("MoveSpeedUpUntilDamage", {250}), Nothing, SpeedPercent, 25, IsUndone},
      {Skill("CoinOverAttackSpeedUp", {300, 200}), Souls, AtkSpeed, 20, IsUndone},
      {Skill("CoinOverAttackSpeedUp", {301, 200}), Souls, AtkSpeed, 0},
      {Skill("CoinOverMoveSpeedUp", {300, 250}), Souls, SpeedPercent, 25, IsUndone},

      // What reaches the hero
      {Skill("DamageReduce", "Ward40"), Hurt, Hp, -60},
      {Skill("IgnoreDotDamage", "Fire"), Nothing, [](Fight& f) -> double { return f.hero->IsIgnoreDotDamage(E_DotDamageType::Fire); }, 1, IsUndone},
      {Skill("IgnoreMoveSpeedDown"), [](Fight& f) { f.hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Mud"), 1)); }, SpeedPercent, 0},
      {Skill("IgnoreDamage", "Trap;Missile", {1000}), Hurt, Hp, 0},
      {Skill("IgnoreDamage", "Trap", {1000}), Hurt, Hp, -100},
      {Skill("IgnoreDamage", "Missile", {1000}), Hurt, Hp, 0, Stays, [](Fight& f) { f.party->AddHeroSkill(Fight::Relic({.HeroSkillId = "Other", .SkillType = "IgnoreDamage", .SkillId = "Trap", .Param1 = 1000}), true); }},
      {Skill("IgnoreFirstDamage"), HurtTwice, Hp, -100},
      {Skill("FixedBodyAttackDamage", {7}), Hurt<BodyAttack>, Hp, -7},
      {Skill("FixedBodyAttackDamage", {7}), [](Fight& f) { OutlastImmunity(f); Hurt<BodyAttack>(f); }, Hp, -7},
      {Skill("SummonPet", "7", {1000}), EnemyTouchesPet, Dealt, 50, Stays, [](Fight&) { auto& moth = Changed(PetMaster::Get(Fight::Moth)); moth.BodyAttackRate = 500, moth.BodyAttackIntervalTime = 9000; }},
      {Skill("HpUnderInvincible", "Plus30", {900}), Hurt, Atk, 30},
      {Skill("ReduceEnemyMissileSpeed", {900}), Hurt, Hp, 0},
      {Skill("TimeStopByDamage", {2000, 300}), Hurt, [](Fight&) -> double { return 10 * BattleTime::GetDeltaTime(E_Team::Enemy) / BattleTime::GetDeltaTime(E_Team::Player); }, -7},
      {Skill("PlayerHitTimeEffect", "Plus30"), Hurt, Atk, 30},
      {Skill("ThornsMissile", "Strike", {250, 0, 1}), HurtTwice, Dealt, 25},
      {Skill("ThornsChargeSkill", {500}), Hurt, Dealt, 150},
      {Skill("DropHealByTrapDamage", {1000}), [](Fight& f) { f.battle->FieldDrop->OnDropHeal.Subscribe([&f] { f.battle->AddSoul(1); }); HurtTwice(f); Hurt<Trap>(f); }, [](Fight& f) -> double { return f.battle->Soul(); }, 1},
      {Skill("ExtraSoul", {250}), Nothing, [](Fight& f) -> double { return f.battle->GetModifiedStageSoul(); }, 10, IsUndone, RoomOf40Souls},
      {Skill("Revive", {2, 500}), Nothing, [](Fight& f) -> double { return f.partner->DataHero->ReviveCount; }, 2},

      // Weapons and attacks
      {Skill("Missile", "Plus50Percent"), Attack<1>, Dealt, 150},
      {WithStatus("Missile"), NextRoom, Atk, 20, IsUndone},
      {Skill("MonsterDamageBonus", "Bane"), Attack<1>, Dealt, 130},
      {Skill("ChangeMissile", "Heavy"), Attack<2>, Dealt, 600},
      {Skill("ChangeWeapon", "110001"), Attack<2>, Dealt, 400},
      {Skill("ChangeWeapon", "110001"), Nothing, [](Fight& f) -> double { return f.hero->DataHero->Atk(); }, 0, Stays, [](Fight& f) { Changed(EquipMaster::Get(Fight::Staff)).AttackMin = 50; f.hero->DataHero->SetEquip(DataEquip::Create(Fight::Staff, 1)); }},
      {Skill("EnhanceChargeMissile"), Charge, Dealt, 500},
      {Skill("RedirectNormalAttackStart", {2}), [](Fight& f) { f.party->ControlOn(false); f.battle->Controller->OnRelease.Publish(); }, [](Fight& f) -> double { return f.hero->GetAttackIndex(); }, 2},
      {Skill("ShootDown"), [](Fight& f) { f.hero->RadiusKnockback(1, 1, "Heavy"); Loop::Run(0.6); }, Dealt, 300},
      {Skill("AttackCountMissile", "Strike", {3, 500}), Attack<5>, Dealt, 550},
      {Skill("AttackCountMissile", "Gift_Random", {3, 500}), Attack<5>, Dealt, 550, Stays, [](Fight& f) { AddScript(f, "Gift_Random_1", "Strike"), AddScript(f, "Gift_Random_1_Move", "Heavy"), AddScript(f, "Gift_Random_2_Enhanced", "Heavy"); }},
      {Skill("AttackCountMissileByPartner", "Strike", {2, 500}), Attack<4>, Dealt, 500},
      {Skill("AttackCountCriticalUp", {3, 1000}), Attack<3>, [](Fight& f) -> double { return f.damages.size() == 3 && f.damages[2]->IsCritical; }, 1},
      {Skill("NormalAttack", "Strike", {0, 1}), Attack<3>, Dealt, 400},
      {Skill("AttackProbMissile", "Strike", {1000, 400, 5000}), Attack<2>, Dealt, 240},
      {Skill("AttackProbMissile", "Strike", {1000, 400}, "Heavy"), Attack<9>, [](Fight& f) -> double { std::set<int> kinds; for (auto& damage : f.damages) kinds.insert(damage->Damage); return static_cast<double>(kinds.size()); }, 3, Stays, [](Fight&) { Random::Seed(5); }},
      {Skill("AttackProbTimeEffect", "Plus30", {1000}), Attack<1>, Atk, 30},
      {Skill("AttackProbChargeMissile", {500, 1000, 5000, 100}), Attack<2>, Dealt, 350},
      {Skill("ChargeMissile", "Strike", {700}), Charge, Dealt, 370},
      {Skill("AddChargeAttack", {400}), Charge, Dealt, 420},
      {Skill("ChargeAnimationTimeEffect", "Plus30"), Charge, Atk, 30, IsUndone},
      {Skill("CharacterIllusion", {100}), [](Fight& f) { Loop::Run(0.2); f.Attack(); Loop::Run(1.5); }, Dealt, 200},
      {Skill("CharacterIllusion", {100}), [](Fight& f) { Loop::Run(0.2); f.Attack(); Loop::Run(1.5); }, Dealt, 200, Stays, WithASword},
      {Skill("RepeatMissileRandomTarget", "Strike", {300, 1000, 3}), Wait<2500>, Dealt, 120, Stays, SecondEnemy},
      {Skill("PeriodicalMissile", "Strike", {1500, 0, 1000}), Wait<2500>, Dealt, 300},
      {Skill("PeriodicalMissile", "Field", {1000, 0, 1000, 1}), Wait<1500>, [](Fight& f) -> double { return !f.Flying().empty() && f.Flying()[0]->Host().Position().x > 9; }, 1, Stays, [](Fight& f) { f.battle->Stage->BackgroundManager->WorldBound = {{10, 0, 10}, {12, 1, 12}}; }},
      {Skill("PeriodicalTimeEffect", "Plus30", {0, 500, 1000}), Wait<1100>, Atk, 30},

      // Hits and kills
      {Skill("EnemyHitMissile", "Strike", {5000}), Attack<2>, Dealt, 300},
      {Skill("EnemyHitMissileFromTarget", "Strike", {0}, "ChargeAttack"), [](Fight& f) { f.Attack(); f.ChargeAttack(); }, Dealt, 500},
      {Skill("EnemyHitMissileFromTarget", "", {5000}), Attack<1>, Dealt, 400},
      {Skill("EnemyHitChainMissileFromTarget", "Strike", {5000, 0, 3, 500}), Attack<1>, Dealt, 150, Stays, SecondEnemy},
      {Skill("EnemyHitAttackUp", "All", {100, 150}), Attack<3>, Atk, 20, IsUndone},
      {Skill("EnemyHitInstantKill", {1000}), Attack<1>, [](Fight& f) -> double { return f.battle->EnemyManager->KillCount(); }, 1},
      {Skill("EnemyHitTimeEffect", "Plus30", {0, 1}), Attack<1>, EnemyAtk, 30},
      {Skill("EnemyKillMissileFromTarget", "Field", {0, 0, 600}), Kill, Dealt, 60},
      {Skill("EnemyKillMissileFromTarget", "Burst_Water", {0, 0, 600, 1}), Kill, Dealt, 60, Stays, [](Fight& f) { AddScript(f, "Burst_Fire", "Field"); }},
      {Skill("EnemyKillMissileFromTarget", "Burst", {0, 0, 600, 2}), Kill, Dealt, 60, Stays, [](Fight& f) { AddScript(f, "Burst_Fire", "Field"); }},
      {Skill("EnemyKillTimeEffect", "Plus30"), Kill, Atk, 30},
      {Skill("EnemyKillHeal", {50}), Kill, Hp, 50, Stays, Wounded},
      {AtMostOnce(Skill("EnemyKillHeal", {50})), [](Fight& f) { Kill(f); Kill(f); }, Hp, 50, Stays, Wounded},
      {Skill("EnemyKillAttackUp", {50, 120}), Kill, Atk, 5, IsUndone},
      {Skill("EnemyKillMoveSpeedUp", {250, 3000}), Kill, SpeedPercent, 25, IsUndone},
      {Skill("EnemyKillBlackHole", "Whirl", {0, 0, 5000, 30, 1000}), Charge, [](Fight& f) -> double { auto& all = f.battle->EnemyManager->FieldEnemies(); return glm::distance(all[0]->Position(), all[1]->Position()) < 2.5f; }, 1, Stays, SecondEnemy},

      // Guardians and pets
      {Skill("Guardian", "Guardian/Saucer", {2}), Nothing, Blockers, 2, IsUndone},
      {Skill("Guardian", "Guardian/Saucer", {12, 0, 0, 1, 1200}), [](Fight& f) { Loop::Run(0.2); f.ShootAtHero(); }, Hp, 0},
      {Skill("Guardian", "Guardian/Saucer", {12, 1, 0, 1, 1200}, "Hatch"), [](Fight& f) { Loop::Run(0.2); f.ShootAtHero(); }, HatchedAtk, 50, Stays, [](Fight& f) { f.rows.Add<HeroSkillMaster>({.HeroSkillId = "Hatch", .SkillType = "SummonPet", .SkillId = "7", .Param1 = 500}); }},
      {Sparkling(Skill("Guardian", "Guardian/Saucer", {12, 1, 0, 1, 1200}, "Hatch")), [](Fight& f) { Loop::Run(0.2); f.ShootAtHero(); }, [](Fight&) -> double { return Fight::Sparks(); }, 1, Stays, [](Fight& f) { f.AddSpark(); f.rows.Add<HeroSkillMaster>({.HeroSkillId = "Hatch", .SkillType = "SummonPet", .SkillId = "7", .Param1 = 500}); }},
      {Skill("Guardian_2", "Guardian/Burr", {1, 0, 400, 180, 3000}), Wait<1500>, Dealt, 40},
      {Skill("GuardianSpeedUp", {0, 0, 0, 360}), Wait<1500>, Dealt, 40, Stays, [](Fight& f) { f.party->AddHeroSkill(Fight::Relic(Skill("Guardian", "Guardian/Burr", {1, 0, 400, 1, 3000})), true); Loop::Run(0.5); }},
      {Skill("SummonPet", "7", {500}), Wait<300>, PetAtk, 50, IsUndone},
      {Skill("PetAttackUp", {150}), Nothing, PetAtk, 15, IsUndone, PetComes},
      {Skill("PetMissileBlocker"), PetComes, Blockers, 1},
      {Skill("PetEnchantElement", "Water"), PetComes, [](Fight& f) -> double { auto& pets = f.battle->PetManager->Pets(); return !pets.empty() && pets[0]->GetElementType() == E_ElementType::Water; }, 1},

      // The partner
      {Skill("SyncNormalAttack", {1000}), Attack<1>, Dealt, 200},
      {Skill("SyncChargeAttack"), Charge, Dealt, 600},
      {Skill("PartnerAttackByTime", "Strike", {1000, 400}), Wait<2500>, Dealt, 80},
      {Skill("PartnerAttackByTime", "Strike", {1000, 400}), Wait<2500>, Dealt, 0, Stays, HeroHasFallen},
      {Skill("PartnerAttackByTime", "Strike", {1000, 400}), TimeRunsOut, Dealt, 0},
      {Skill("PartnerHealRateUp", {500}), [](Fight& f) { f.partner->Heal(100, true); }, PartnerHp, 150, Stays, Wounded},
      {Skill("PlayerHitPartnerHeal", {50}), Hurt, PartnerHp, 50, Stays, [](Fight& f) { f.partner->StatusHero->SetHp(100); }},
      {Skill("DamageReduceByPartnerDead", "Ward40"), PartnerDies, Hp, -60},
      {Skill("DamageReduceByPartnerDead", "Ward40"), Hurt, Hp, -60, Stays, [](Fight& f) { f.partner->StatusHero->SetHp(0); }},
      {Skill("DamageReduceByPartnerHpUnder", "Ward40", {500}), PartnerWeakens, Hp, -60},
      {Skill("DamageReduceByPartnerHpUnder", "Ward40", {499}), PartnerWeakens, Hp, -100},
      {Skill("ShareDamage", {300}), Hurt, PartnerHp, -70},

      // Distances: the enemy is 3 units away
      {Skill("DistanceUnderMoveSpeedUp", {310, 250}), Nothing, SpeedPercent, 25, IsUndone},
      {Skill("DistanceUnderMoveSpeedDown", {310, 500}), Nothing, EnemySpeed, -1, IsUndone},
      {Skill("DistanceUnderAttackUp", {310, 200}), Nothing, Atk, 20, IsUndone},
      {Skill("DistanceUnderAttackUp", {290, 200}), Nothing, Atk, 0},
      {Skill("DistanceUnderAttackDown", {310, 200}), Nothing, EnemyAtk, -20, IsUndone},
      {Skill("DistanceUnderNotExistEnemyAttackSpeedUp", {290, 200}), Nothing, AtkSpeed, 20},
      {Skill("DistanceUnderMissile", "Strike", {310, 400, 2000}), Wait<2500>, Dealt, 80},
      {Skill("DistanceUnderMissileByPartner", "Strike", {310, 400, 2000}), Wait<2500>, Dealt, 80},
      {Skill("DistanceUnderMissileByPartner", "Strike", {310, 400, 2000}), Wait<2500>, Dealt, 0, Stays, HeroHasFallen},
      {Skill("DistanceUnderExplosionByPartner", "Strike", {310, 2000, 5000}), Wait<1600>, Dealt, 200},
      {Skill("DistanceUnderExplosionByPartner", "Strike", {310, 2000, 5000}), Wait<1600>, Dealt, 0, Stays, HeroHasFallen},
      {Skill("AllCharacterMoveSpeedUp", {500}), Nothing, EnemySpeed, 2 * 1.5 * 1.5 - 2},  // by each hero

      // Rooms
      {Skill("RoomEnterGetCoin", {5}), RoomBegins, [](Fight& f) -> double { return f.battle->Soul(); }, 5},
      {Skill("RoomEnterTimeEffect", "Plus30"), RoomBegins, Atk, 30},
      {Skill("RoomEnterTimeEffectEnemy", "Plus30"), RoomBegins, EnemyAtk, 30},
      {Skill("RoomEnterReviveHeal", {300}), RoomBegins, PartnerHp, 301, Stays, [](Fight& f) { f.partner->StatusHero->SetHp(0); }},
      {Skill("RoomEnterShieldBreak"), RoomBegins, [](Fight& f) -> double { return f.enemy->ShieldHp->Current(); }, -80, Stays, [](Fight& f) { f.enemy->ShieldHp->Initialize(80, 0, 60); }},
      {Skill("EventRoomEnterHeal", {100}), RoomBegins, Hp, 100, Stays, Wounded},
      {Skill("BattleClearHealSelf", {100}), RoomIsCleared, Hp, 100, Stays, Wounded},
      {Skill("BattleClearHealAll", {100}), RoomIsCleared, PartnerHp, 100, Stays, Wounded},
      {Skill("SanctuaryHeal", {250}), [](Fight& f) { f.battle->Stage->EventManager->OnEventAccept.Publish(E_StageEventType::Relic); }, Hp, 250, Stays, Wounded},
      {Skill("NoDamageCountAttackUp", {5, 20}), TwoRoomsUnhurt, Atk, 4},
      {Skill("NoDamageCountAttackSpeedUp", {1, 20}), TwoRoomsUnhurt, AtkSpeed, 2},
      {Skill("NoDamageCountCriticalUp", {0, 20}), TwoRoomsUnhurt, Critical, 40},
      {Skill("NoDamageCountMaxHpUp", {5, 50}), TwoRoomsUnhurt, MaxHp, 100},
      {Skill("NoDamageRoomEnterTimeEffectHero", "Plus30"), TwoRoomsUnhurt, Atk, 30},
      {Skill("NoDamageRoomEnterTimeEffectHero", "Plus30"), NextRoom, Atk, 0},
      {Skill("NoDamageRoomEnterTimeEffectEnemy", "Plus30"), TwoRoomsUnhurt, EnemyAtk, 30, Stays, [](Fight& f) { f.enemy->IsStartAI = true; }},

      // Drops and rewards
      {Skill("HealObtainCountAttackSpeedUp", {5, 100}), TwoHearts, AtkSpeed, 20},
      {Skill("HealObtainCountMaxHpUp", {5, 50}), TwoHearts, MaxHp, 100},
      {Skill("HealItemDropRateUp", {20}), Nothing, [](Fight& f) -> double { return f.battle->FieldDrop->HealItemDropProbability(); }, 20},
      {Skill("HealItemDropCountUp", {2}), [](Fight& f) { f.battle->FieldDrop->DropHeal({9, 0, 9}); }, Drops, 3},
      {Skill("SoulLevelMaxUp", {5}), Nothing, [](Fight& f) -> double { return f.battle->GetMaxLevel(); }, 5, IsUndone},
      {Skill("SoulLevelMaxUp", {5}), Nothing, [](Fight& f) -> double { return f.battle->GetMaxLevel(); }, 0, IsUndone, [](Fight& f) { f.party->AddHeroSkill(Fight::Relic({.HeroSkillId = "Other", .SkillType = "SoulLevelMaxUp", .Param1 = 3}), true); }},
      // These have only what every skill may have.
      {WithStatus("GoldRewardUp"), Nothing, Atk, 20, IsUndone},
      {WithStatus("VIPTicket"), Nothing, Atk, 20, IsUndone},
      {WithStatus("ChangeRelicProbMainTable"), Nothing, Atk, 20, IsUndone},

      // Tags
      {Skill("EnemyKillTagCooltimeReduce", {4000}), [](Fight& f) { f.battle->EnemyManager->OnEnemyDieBefore.Publish(f.enemy); }, TagCharge, 4},
      {Skill("TagCoolReduceByTagSkill", {4000, 1000}), PartnerTagsIn, TagCharge, 4},
      {Skill("TagSkillMissile", "Heavy", {1}), TagIn, Dealt, 300},
      {Skill("TagSkillTimeEffect", "Plus30"), TagIn, Atk, 30},
      {Skill("TagCountAttackUp", {80}), TagIn, [](Fight& f) -> double { return f.partner->StatusHero->AtkCharge(); }, 8},
      {Skill("TagCountMoveSpeedUp", {250}), TagIn, SpeedPercent, 25, IsUndone},
      {Skill("TagLockWithStatus", "Attack20"), Nothing, [](Fight& f) { return f.party->IsTagLocked() ? Atk(f) : 0; }, 120, IsUndone},
      {Skill("TagSkillStatus", "Param1", {500}), [](Fight& f) { f.hero->Animation()->OnAnimationEvent({.Int = 2}); Loop::Run(0.6); }, Dealt, 150},
      {Skill("AutoTag", {2}), Nothing, [](Fight& f) -> double { return f.hero->DataHero->AutoTagCount; }, 2},
  };
  // clang-format on
  return cases;
}

using ChargeStepTest = SkillFight;

TEST_F(ChargeStepTest, ItsEffectComesWithTheStrike) {
  // The row is changed before the fight begins. The look at 100 shows that the effect isn't on
  // from the start, and the 130 that the charge attack brings it.
  Changed(EquipWeaponChargeMaster::Get(2)).TimeEfffect = "Plus30";
  Begin();
  EXPECT_EQ(hero->StatusHero->Atk(), 100);
  ChargeAttack();
  EXPECT_EQ(hero->StatusHero->Atk(), 130);
}

class EachHeroSkillTest : public SkillFight, public testing::WithParamInterface<Case> {};

TEST_P(EachHeroSkillTest, DoesWhatItSays) {
  // The names follow the order of the fields in Case, so prepare is its Before.
  auto& [row, then, look, change, end, prepare] = GetParam();
  // These rows are what the table's ids refer to, and they must exist before a relic looks them
  // up. Plus50Percent turns a normal attack of 100 into 150, Bane turns it into 130, and Mud would
  // halve the speed for longer than any case runs.
  rows.Add<MissilePropertyMaster>(
      {.id = 1, .SkillId = "Plus50Percent", .SkillType = "NormalAttackDamageUp", .SkillValue = 500});
  rows.Add<MonsterDamageBonusMaster>({.SkillId = "Bane", .Normal = 300, .MonsterType1 = "All"});
  rows.Add<TimeEffectMaster>({.SkillId = "Mud",
                              .SkillType = "MoveSpeed",
                              .SkillTypeParam = "Down",
                              .Prob = 1000,
                              .Apply = "Percent",
                              .SkillValue = 500,
                              .Time = 9});
  Begin({.SkillType = "Default", .MissileScript = "Bolt", .Param1 = 1000});
  if (prepare) prepare(*this);
  // Read after the preparation and before the relic. If the two changed places, a wounded hero's
  // lost 900 hit points would count against his heal.
  double before = look(*this);
  auto relic = Relic(row);
  party->AddHeroSkill(relic, true);
  then(*this);
  EXPECT_NEAR(look(*this) - before, change, 0.01);
  // Removal is tried in every case, even where no value is compared afterwards, so that errors on
  // the way out reach the log.
  party->RemoveHeroSkill(relic);
  Loop::Run(0.1);
  if (end == IsUndone) EXPECT_NEAR(look(*this), before, 0.01);
  // Errors within a skill may end up in the log without failing any expectation, so the log is
  // searched last. On failure its lines are printed.
  EXPECT_FALSE(Logged("exception") || Logged("MissingObject")) << testing::PrintToString(LogLines());
}

INSTANTIATE_TEST_SUITE_P(All, EachHeroSkillTest, testing::ValuesIn(Cases()), NameOfKind);

using HeroSkillsMeetTest = SkillFight;

TEST_F(HeroSkillsMeetTest, EachGivesThePartyItsOwnAndOnlyOnce) {
  Begin();
  // The measures and the kinds below belong together by position.
  Measure measures[] = {[](Fight& f) -> double { return f.hero->DataHero->ReviveCount; },
                        [](Fight& f) -> double { return f.partner->DataHero->AutoTagCount; },
                        [](Fight& f) -> double { return f.battle->FieldDrop->HealItemDropProbability(); }};
  const char* kinds[] = {"Revive", "AutoTag", "HealItemDropRateUp"};
  for (int i = 0; i < 3; ++i) {
    // A MaxLevel of 2 lets the party take the second relic twice.
    auto relic = [&](const char* name, int value) {
      return Relic({.HeroSkillId = std::string(kinds[i]) + name,
                    .SkillType = kinds[i],
                    .Param1 = value,
                    .MaxLevel = 2});
    };
    auto first = relic("First", 20), second = relic("Second", 10);
    int sum = 0;
    // The sum goes from 20 to 30 to 40, as the second relic adds its 10 at both levels. After each
    // step a door rebuilds the skills, which must not grant the values another time.
    for (auto& [taken, value] : {std::pair(first, 20), {second, 10}, {second, 10}}) {
      party->AddHeroSkill(taken, true);
      EXPECT_EQ(measures[i](*this), sum += value) << kinds[i];
      NextRoom(*this);
      EXPECT_EQ(measures[i](*this), sum) << kinds[i] << " behind a door";
    }
    // Takes one of the second relic's two levels, so 40 falls to 30 and not to 20.
    party->RemoveHeroSkill(second);
    EXPECT_EQ(measures[i](*this), 30) << kinds[i] << ", of which one is given away";
  }
}

TEST_F(HeroSkillsMeetTest, RelicsKeepTheirAttackInARoomAndHaveThatOfAllInTheNext) {
  Begin();
  // Three relics that strike in different ways: in answer to a hit, by the clock and by touch.
  // Each strikes with the hero's full attack, so its damage shows which attack value it goes by.
  for (auto& row : {Skill("ThornsMissile", "Strike"), Skill("PartnerAttackByTime", "Strike", {500, 1000}),
                    Skill("Guardian_2", "Guardian/Burr", {1, 0, 1000, 180, 3000})})
    party->AddHeroSkill(Relic(row), true);
  // The 50 is on only while the Status relic is taken, so a skill that read the attack at that
  // moment would strike with more than 100 and spoil the set below.
  hero->StatusHero->ApplyAttackUp(50);
  party->AddHeroSkill(Relic(Skill("Status", "Attack20")), true);
  hero->StatusHero->ApplyAttackUp(-50);
  for (int attack : {100, 120}) {
    if (attack == 120) NextRoom(*this);
    // Hits are collected over the whole fight, so those of the first room must go before the
    // second is judged.
    damages.clear();
    ShootAtHero();
    Loop::Run(1.5);
    // A set keeps one entry for equal hits. A single value left in it means that the relics agree:
    // 100 in the room where they were taken, 120 behind the door.
    std::set<int> hits;
    for (auto& damage : damages) hits.insert(damage->Damage);
    EXPECT_EQ(hits, std::set{attack});
  }
}

TEST_F(HeroSkillsMeetTest, AComboOfOneKindOfShotStillHasItsSteps) {
  Begin();
  // The hero's shots become Heavy, the combo adds a Strike at one of its steps, and the partner
  // joins in at full strength.
  for (auto& row : {Skill("ChangeMissile", "Heavy"), Skill("NormalAttack", "Strike", {0, 2}),
                    Skill("SyncNormalAttack", {1000})})
    party->AddHeroSkill(Relic(row), true);
  NextRoom(*this);
  Attack(3);
  // Three attacks of 300 from the hero and 300 from the partner make 1800, and the one Strike adds
  // 100 for 1900. Had the combo lost its steps, the Strike would be missing or come more than
  // once.
  EXPECT_EQ(Dealt(), 3 * (300 + 300) + 100);
}

TEST_F(HeroSkillsMeetTest, AHitThatIsIgnoredHurtsNobody) {
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "ShareDamage"}), true);
  // The same shot is fired with the mode on and off, so the mode alone decides whether the partner
  // shares the harm and whether the hit is counted.
  hero->SetInvincibilityMode(true);
  ShootAtHero();
  EXPECT_EQ(partner->CurrentHp(), partner->Status()->MaxHp());
  EXPECT_EQ(party->DamageCount, 0);
  hero->SetInvincibilityMode(false);
  ShootAtHero();
  EXPECT_LT(partner->CurrentHp(), partner->Status()->MaxHp());
  EXPECT_EQ(party->DamageCount, 1);
}

TEST_F(HeroSkillsMeetTest, WhatABarrierTakesHurtsNobodyAndWhatItLetsThroughHurtsOnce) {
  rows.Add<TimeEffectMaster>(
      {.SkillId = "Barrier", .SkillType = "ShieldByHpRate", .Prob = 1000, .SkillValue = 150, .Time = 9});
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "ShareDamage"}), true);
  hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Barrier"), 1));
  // The barrier takes 150 in a thousand of 1000 hit points, which is 150. It swallows the first
  // shot of 100 whole and 50 of the second, and the third comes through. The hero loses 0, 50 and
  // 150 in all; the partner loses the same, and only the two hits that hurt are counted.
  for (auto [loss, hits] : {std::pair(0, 0), std::pair(50, 1), std::pair(150, 2)}) {
    ShootAtHero();
    EXPECT_EQ(hero->CurrentHp(), 1000 - loss);
    EXPECT_EQ(partner->CurrentHp(), 1000 - loss);
    EXPECT_EQ(party->DamageCount, hits);
  }
}

TEST_F(HeroSkillsMeetTest, AHitToWhichTheHeroIsImmuneCostsNoStar) {
  Begin();
  BattleEventCollector counts;
  // The collector starts before the first shot, so a count of 0 means that the ignored hit was
  // left out and not that nobody was listening.
  counts.Start(*battle);
  auto horseshoe = Relic({.SkillType = "IgnoreDamage", .SkillId = "Missile", .Param1 = 1000});
  party->AddHeroSkill(horseshoe, true);
  ShootAtHero();
  EXPECT_EQ(counts.PlayerDamageCount, 0);
  EXPECT_EQ(counts.PlayerRoomDamageCount, 0);
  // Without the relic the same shot is counted once in the fight and once in the room, which shows
  // that the counters do work.
  party->RemoveHeroSkill(horseshoe);
  ShootAtHero();
  EXPECT_EQ(counts.PlayerDamageCount, 1);
  EXPECT_EQ(counts.PlayerRoomDamageCount, 1);
}

TEST_F(HeroSkillsMeetTest, AnEnemyNearBothHeroesIsWeakenedOnce) {
  Begin();
  // Both heroes hold both relics, and a Param1 of 500 reaches 5 units, so the enemy 3 units away
  // is near each of them.
  PlayerManager::HeroSkills relics{
      Relic({.SkillType = "DistanceUnderAttackDown", .Param1 = 500, .Param2 = 300}),
      Relic({.SkillType = "DistanceUnderMoveSpeedDown", .Param1 = 500, .Param2 = 1000})};
  for (auto& relic : relics) party->AddHeroSkill(relic, true);
  // Four tags change the hero in control there and back twice, so a weakening that was added anew
  // or left behind would pile up.
  for (int tag = 0; tag < 4; ++tag) {
    party->SwapCharacterAsync().Get();
    Loop::Run(0.1);
    party->ControlHero()->ChangeNormalAsync().Forget();
    Loop::Run(0.1);
    party->SubHero()->SetInvisible();
    Loop::Run(0.1);
    // One weakening of 300 leaves 70 of 100; two would leave less. The slowdown of 1000 would stop
    // the enemy altogether, but a tenth of its speed of 2 remains.
    EXPECT_EQ(enemy->Status()->Atk(), 70);
    EXPECT_NEAR(enemy->Status()->MoveSpeed(), 0.2, 0.01);
  }
  for (auto& relic : relics) party->RemoveHeroSkill(relic);
  EXPECT_EQ(enemy->Status()->Atk(), 100);
  EXPECT_NEAR(enemy->Status()->MoveSpeed(), 2, 0.01);
}

// Two heroes slow it for a moment, of whom each takes back what he did.
TEST_F(HeroSkillsMeetTest, AnEnemyIsAsFastAfterTagsAsBefore) {
  Begin();
  auto relic = Relic({.SkillType = "DistanceUnderMoveSpeedDown", .Param1 = 500, .Param2 = 600});
  float speed = enemy->Status()->MoveSpeed();
  party->AddHeroSkill(relic, true);
  Loop::Run(0.1);
  // The partner enters before the hero leaves, so for 0.1 seconds both are near the enemy. The
  // speed must come back exactly, however the two effects were begun and ended.
  partner->ChangeNormalAsync().Forget();
  Loop::Run(0.1);
  hero->SetInvisible();
  Loop::Run(0.1);
  party->RemoveHeroSkill(relic);
  EXPECT_NEAR(enemy->Status()->MoveSpeed(), speed, 0.001);
}

TEST_F(HeroSkillsMeetTest, WhoCantBeTouchedLosesNothingByHisCushion) {
  // Lasts 9 seconds and so covers both body attacks. The relic is given away between them, which
  // must not end an immunity that came from elsewhere.
  rows.Add<TimeEffectMaster>({.SkillId = "Aloof", .SkillType = "IgnoreMelee", .Prob = 1000, .Time = 9});
  Begin();
  auto cushion = Relic({.SkillType = "FixedBodyAttackDamage", .Param1 = 7});
  party->AddHeroSkill(cushion, true);
  hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Aloof"), 1));
  ShootAtHero(E_DamageType::BodyAttack);
  EXPECT_EQ(hero->CurrentHp(), hero->Status()->MaxHp());
  party->RemoveHeroSkill(cushion);
  ShootAtHero(E_DamageType::BodyAttack);
  EXPECT_EQ(hero->CurrentHp(), hero->Status()->MaxHp()) << "nor when he gives it away";
}

TEST_F(HeroSkillsMeetTest, WhatABarrierDoesNotStopDoesNotWearIt) {
  rows.Add<TimeEffectMaster>(
      {.SkillId = "Barrier", .SkillType = "ShieldByHpRate", .Prob = 1000, .SkillValue = 150, .Time = 9});
  Begin();
  hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get("Barrier"), 1));
  // Damage of an unknown kind goes past the barrier and takes the hero to 900, and the barrier
  // must still hold its full 150. The next shot of 100 then costs nothing, and the one after it
  // 50, which gives 850. A worn barrier would let 50 through at once.
  hero->ForceDamage(100, {E_DamageType::Unknown}, false, E_ElementType::Neutral);
  for (int left : {900, 850}) {
    ShootAtHero();
    EXPECT_EQ(hero->CurrentHp(), left);
  }
}

TEST_F(HeroSkillsMeetTest, ACushionThrowsNeitherTheInvincibleNorTheDeadBack) {
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "FixedBodyAttackDamage", .Param1 = 7}), true);
  auto place = hero->Position();
  hero->SetInvincibilityMode(true);
  ShootAtHero(E_DamageType::BodyAttack);
  EXPECT_EQ(hero->Position(), place);
  hero->SetInvincibilityMode(false);
  // Fewer hit points than the 7 which the cushion lets through, so this hit kills. The dead hero
  // must lie where he stood, just as the invincible one was not pushed.
  hero->StatusHero->SetHp(5);
  ShootAtHero(E_DamageType::BodyAttack);
  EXPECT_TRUE(hero->IsDie());
  EXPECT_EQ(hero->Position(), place);
}

TEST_F(HeroSkillsMeetTest, WhoeverComesInABlastedBodyIsWhole) {
  AddSpark();
  Begin();
  party->AddHeroSkill(Relic(Sparkling(Skill("EnemyHitInstantKill", {1000}))), true);
  // Fires the hero's attack through its animation event. The hit kills the enemy at once and hangs
  // a spark on its body.
  hero->Animation()->OnAnimationEvent({.Int = 0});
  Loop::Run(0.4);
  EXPECT_EQ(Sparks(), 1);
  // Three seconds let the body go back to be used again. The new enemy must have the very same
  // address, or the check for leftover sparks would prove nothing.
  Loop::Run(3);
  EXPECT_EQ(&AddEnemy("Ox", {1, 0, 3}), enemy);
  Loop::Run(0.1);
  EXPECT_EQ(Sparks(), 0);
}

// An effect that is still on behind a door enhances the skill there, and changes no lasting value.
TEST_F(HeroSkillsMeetTest, EffectsAndSkillsGoThroughADoorAsTheyAre) {
  rows.Add<TimeEffectMaster>({.SkillId = "Overcast",
                              .SkillType = "EnhanceHeroSkill",
                              .SkillTypeParam = "PeriodicalMissile",
                              .Prob = 1000,
                              .Time = 9});
  // Lasts 2 seconds, so it is still on when the heroes are made anew and has run out by the last
  // look.
  rows.Add<TimeEffectMaster>({.SkillId = "Haste",
                              .SkillType = "MoveSpeed",
                              .Prob = 1000,
                              .Apply = "Percent",
                              .SkillValue = 500,
                              .Time = 2});
  Begin();
  RoomOf40Souls(*this);
  party->AddHeroSkill(Relic({.SkillType = "PeriodicalMissile", .SkillId = "Strike", .Param3 = 9000}), true);
  party->AddHeroSkill(Relic({.SkillType = "MoveSpeedUpUntilDamage", .Param1 = 250}), true);
  for (auto* effect : {"Overcast", "Haste"})
    hero->ApplyTimeEffect(std::make_shared<DataTimeEffect>(TimeEffectMaster::Get(effect), 1));
  // What is to go through the door must be written into the scene's parameters before ClearAll, as
  // the heroes who hold it are then gone. CreateHeroes builds the new ones from there.
  auto& run = *battle->SceneParam();
  run.SelectedHeroSkills = party->SelectSkills();
  run.TimeEffectTransferData = hero->TimeEffect()->GetTransferData();
  party->ClearAll();
  CreateHeroes().Forget();
  Loop::Run(1);
  // ClearAll has removed the hero that the fixture points to, so the pointer has to be set again
  // before any measure uses it.
  hero = party->ControlHero();
  auto hail = hero->HeroSkillManager->GetHeroSkillApplyHandlerByType(E_HeroSkillType::PeriodicalMissile);
  EXPECT_TRUE(hail->Data->IsEnhanced);
  // Haste has ended by now and must have taken back just its own share. What remains is the
  // relic's 25 percent, so 125; a lasting value that had taken up Haste would show another number.
  Loop::Run(3);
  EXPECT_NEAR(SpeedPercent(*this), 125, 0.01);
}

TEST_F(HeroSkillsMeetTest, ARelicsPetIsBackWithWhoeverFightsOn) {
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "SummonPet", .SkillId = "7", .Param1 = 1000}), true);
  Loop::Run(0.5);
  auto& pet = battle->PetManager->Pets().at(0)->Host();
  // Kills the hero in control, waits until he has fallen and tells whether the pet is still there.
  // It must be gone both times.
  auto fall = [&] {
    hero->Status()->InstantKill();
    Loop::Run(3);
    return pet.ActiveSelf();
  };
  EXPECT_FALSE(fall());
  party->ReviveAsync(false, 0.5f).Forget();
  Loop::Run(1);
  EXPECT_TRUE(pet.ActiveSelf());

  // After the second fall the partner takes over instead of a revival, and the pet must come back
  // to him without any more time being run.
  EXPECT_FALSE(fall());
  party->SwapCharacterAsync().Get();
  partner->ChangeNormalAsync().Forget();
  party->ControlOn(false);
  EXPECT_TRUE(pet.ActiveSelf());
}

// The hero who waits has the relic too, and brings none.
TEST_F(HeroSkillsMeetTest, OnePetThatARelicNamesComesInEachRoom) {
  // The relic names this row by its SkillId2. Its own kind, GoldRewardUp, brings no pet, so one
  // that appears can only come from here.
  rows.Add<HeroSkillMaster>({.id = 70,
                             .HeroSkillId = "Moth",
                             .SkillType = "SummonPet",
                             .SkillId = "7",
                             .Param1 = 500,
                             .MaxLevel = 1});
  Begin();
  RoomOf40Souls(*this);
  party->AddHeroSkill(Relic({.SkillType = "GoldRewardUp", .SkillId2 = "Moth"}), true);
  Loop::Run(0.5);
  EXPECT_EQ(battle->PetManager->Pets().size(), 1u);

  auto& run = *battle->SceneParam();
  run.DataHeroSub = partner->DataHero;
  run.SelectedHeroSkills = party->SelectSkills();
  // The skills are reset before their heroes are cleared away, so that the old pet is given up
  // while its owner is still there.
  for (auto* each : {hero, partner}) each->HeroSkillManager->Reset();
  party->ClearAll();
  // As on a real way through a door, the game is not started while the heroes are made. The start
  // is published afterwards, and one pet, neither none nor two, must then be there.
  battle->IsGameStarted = false;
  CreateHeroes().Forget();
  Loop::Run(1);
  battle->IsGameStarted = true;
  battle->OnGameStart.Publish();
  Loop::Run(0.5);
  EXPECT_EQ(battle->PetManager->Pets().size(), 1u);
}

TEST_F(HeroSkillsMeetTest, ThornsAnswerEachAttackerAnew) {
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "ThornsMissile", .SkillId = "Strike", .Param3 = 1}), true);
  std::set<GoCharacterEnemy*> bodies;
  // Either slime hits twice and is answered once, by a Strike of 100, so the total stands at 100
  // for the first and 200 for the second.
  for (int answered : {100, 200}) {
    auto& slime = AddEnemy("Slime", {1, 0, 3});
    bodies.insert(&slime);
    for (int hit = 0; hit < 2; ++hit) {
      // Publishes the hit without a real shot, so the slime can be named as the one who dealt it.
      hero->OnDamage.Publish(std::make_shared<DamageInfo>(DamageInfo{.Damage = 1, .Executor = slime.Host()}));
      Loop::Run(0.3);
      EXPECT_EQ(Dealt(), answered);
    }
    slime.Status()->InstantKill();
    Loop::Run(3);
  }
  // If the two slimes had different bodies, the test would pass even for a skill that remembers
  // attackers by their body, and would miss the point.
  EXPECT_EQ(bodies.size(), 1u) << "the second comes in the first one's body";
}

TEST_F(HeroSkillsMeetTest, AHatchedPetGoesWithWhoeverIsInPlay) {
  Begin();
  // This pet belongs to no relic, so nothing but the change of hero can hand it to a new master.
  auto hatching =
      PetManager::CreateFreePetAsync(std::make_shared<DataCharacterPet>(PetMaster::Get(Moth), 0), {1, 0, 1});
  Loop::Run(0.5);
  auto pet = hatching.Get();
  ASSERT_TRUE(pet);
  party->SwapCharacterAsync().Get();
  partner->ChangeNormalAsync().Forget();
  party->ControlOn(false);
  // The pet's behaviour reads its master from the blackboard, so this must change to the partner
  // with the tag. When he falls the pet sleeps, and it wakes with the revival.
  EXPECT_EQ(pet->Get<Blackboard>()->Get<Ptr<Object>>("master").Get(), &partner->Host());
  partner->Status()->InstantKill();
  Loop::Run(3);
  EXPECT_FALSE(pet->Host().ActiveSelf());
  party->ReviveAsync(false, 0.5f).Forget();
  Loop::Run(1);
  EXPECT_TRUE(pet->Host().ActiveSelf());
}

TEST_F(HeroSkillsMeetTest, APartnerWhoJoinsInLeavesNoMark) {
  Begin();
  party->AddHeroSkill(Relic({.SkillType = "SyncChargeAttack"}), true);
  ChargeAttack();
  // Hero and partner each strike for 300. The partner aims as well, but the one mark left in the
  // scene afterwards must not be joined by his.
  EXPECT_EQ(Dealt(), 600);
  EXPECT_EQ(Object::FindAll<GoTargeting>().size(), 1u);
}

// Whatever they hold, neither a door nor a tag and back changes their stats or costs them hit points.
TEST_F(HeroSkillsMeetTest, ADoorAndATagLeaveHeroesAsTheyAre) {
  // Cases are drawn here without their Before, so the rows that their relics name must be added
  // for all of them at once.
  rows.Add<MissilePropertyMaster>(
      {.id = 1, .SkillId = "Plus50Percent", .SkillType = "NormalAttackDamageUp", .SkillValue = 500});
  rows.Add<MonsterDamageBonusMaster>({.SkillId = "Bane", .Normal = 300, .MonsterType1 = "All"});
  Begin();
  // A fixed seed draws the same 200 handfuls in every run, so a failure can be repeated.
  Random::Seed(4);
  // Puts the stats of both heroes into one text, so that a single comparison covers them all and a
  // failure shows the lines that differ.
  auto look = [&] {
    std::string text;
    for (auto* each : {hero, partner})
      text += fmt::format("{}{} {} {}\n", each->StatusHero->ToString(), each->StatusHero->AtkCharge(),
                          each->StatusHero->TagCooltime(), each->StatusHero->Hp());
    return text;
  };
  auto cases = Cases();  // but for the one that whoever waits keeps as it was
  std::erase_if(cases,
                [](auto& each) { return each.Row.SkillType == "DistanceUnderNotExistEnemyAttackSpeedUp"; });
  auto bare = look();
  for (int handful = 0; handful < 200; ++handful) {
    std::string names;
    PlayerManager::HeroSkills taken;
    for (int i = 0; i < 5; ++i) {
      auto row = cases[static_cast<size_t>(Random::Range(0, static_cast<int>(cases.size())))].Row;
      // The position is part of the name, so when the same kind is drawn twice in a handful the
      // two count as different relics and not as one with two levels.
      row.HeroSkillId = fmt::format("{} {}", std::string(row.SkillType), i);
      taken.push_back(Relic(row));
      taken.back()->CustomCount = 2;
      names += row.HeroSkillId + ", ";
      party->AddHeroSkill(taken.back(), true);
    }
    Loop::Run(0.1);
    // Relics may raise the maximum, so both heroes are filled up before the look that later ones
    // are compared with.
    for (auto* each : {hero, partner}) each->StatusHero->SetHp(each->StatusHero->MaxHp());
    auto before = look();
    // Two swaps bring the first hero back into control, which makes the looks before and after
    // comparable.
    for (int tag = 0; tag < 2; ++tag) {
      party->SwapCharacterAsync().Get();
      party->SubHero()->SetInvisible();
      party->ControlHero()->ChangeNormalAsync().Forget();
      Loop::Run(0.1);
    }
    EXPECT_EQ(look(), before) << "after a tag and back " << names;
    for (auto* each : {hero, partner}) {
      // Hit points are held before the reset and settled after all skills are back. In between,
      // the bonus to the maximum is gone, and a hero filled up to it would otherwise lose the part
      // above the bare maximum.
      each->StatusHero->HoldHp();
      each->HeroSkillManager->Reset();
    }
    // Both heroes are reset before either gets his skills again, and both have them before hit
    // points are settled, because a relic of one can depend on the state of the other.
    for (auto* each : {hero, partner}) each->HeroSkillManager->Initialize(party->SelectSkills());
    for (auto* each : {hero, partner}) each->StatusHero->SettleHp();
    Loop::Run(0.1);
    EXPECT_EQ(look(), before) << names;
    for (auto& relic : taken) party->RemoveHeroSkill(relic);
    Loop::Run(0.1);
    // The maximum may have changed with the relics, so the heroes are filled up again. What is
    // left must be the very text from before the first handful, which also keeps leftovers from
    // one round out of the next.
    for (auto* each : {hero, partner}) each->StatusHero->SetHp(each->StatusHero->MaxHp());
    EXPECT_EQ(look(), bare) << "without " << names;
  }
}

// These two do nothing.
TEST(HeroSkillKinds, HaveTheirCases) {
  // Compares the enum with the table, so a new kind of skill fails here until it gets a case. If
  // one of the two named kinds gets a case, it must leave this list.
  EXPECT_THAT(KindsWithoutCase<E_HeroSkillType>(Cases()),
              testing::ElementsAre("AttackCountTimeEffect", "DotDamageUp"));
}

}  // namespace Korvane::HeroSkillCases
