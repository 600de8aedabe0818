/*
 * A stage for skill tests: two heroes and one sturdy enemy, with small tables and missiles that
 * give round numbers, so that a skill's effect can be read off the damage. The constructor fills
 * the tables and the managers; a test may then change rows, calls Begin to bring the fighters in,
 * and acts through calls such as Attack or ShootAtHero, which let the time of their missiles pass.
 * Damage to enemies gathers in one list, which Dealt sums up. Helpers below the class name a
 * table's cases and find kinds without one.
 */
#pragma once

#include "battle/missiles/missile_skill_cooltime_manager.h"
#include "battle/rules/overlap_attack_manager.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_event_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "engine/draw/particle_system.h"
#include "party_test.h"
#include "support/body_parts.h"

namespace Korvane {

// A hero and his waiting partner, both of 100 attack and 1000 hit points, and an enemy 3 units ahead that
// stands a lot. Every missile flies, and deals the attack as it is. All is public, for the cases of tables.
class SkillFight : public PartyTest {
 public:
  using BattleTest::AddEnemy;
  using BattleTest::battle;
  using BattleTest::rows;
  using MissileTest::AddPost;
  using MissileTest::Flying;
  using PartyTest::party;
  using PartyTest::Relic;

  SkillFight() {
    AddMissiles();
    AddTables();
    files = std::make_shared<FolderAssetSource>("sandbox/content/Resources");
    AddAssetSource(files);
    battle->Stage->BackgroundManager->WorldBoundForMissile = {glm::vec3(-30), glm::vec3(30)};
    battle->Stage->EventManager = std::make_shared<StageEventManager>();
    battle->MissileSkillCooltimeManager = std::make_shared<Korvane::MissileSkillCooltimeManager>();
    battle->MissileSkillCooltimeManager->Initialize(owner);
    battle->OverlapAttackManager = std::make_shared<Korvane::OverlapAttackManager>();
    battle->OverlapAttackManager->InitializeAsync(battle->PrefabCache).Forget();
    battle->FieldDrop->InitializeAsync(0).Forget();
    // The list grows from the start of the test on; a test that wants the sum of one deed has to
    // clear it before.
    battle->EnemyManager->OnDamage.Subscribe([this](auto& hurt) { damages.push_back(hurt.Damage); });
  }
  ~SkillFight() override { RemoveAssetSource(*files); }

  void Begin(HeroTagSkillMaster tagSkill = {}) {
    // The key is fixed because the first hero's row names Tested as its tag skill, whatever skill
    // the test hands in. The row has to be added before the heroes are made.
    tagSkill.Key = "Tested";
    rows.Add(tagSkill);
    hero = &AddHero(First);
    partner = &AddHero(Second);
    auto run = std::make_shared<SceneParam>();
    run->DataHero = hero->DataHero;
    SetRun(run);
    partner->SetInvisible();
    for (auto* each : {hero, partner}) each->HeadTransformForUI();
    enemy = &AddEnemy("Ox", {0, 0, 3});
    hero->SetTarget(enemy);
    hero->LookAtDirect(enemy->Position(), true, true);
    Loop::Run(0.5);  // the animators are ready
  }

  // ── What happens; each lasts until its missiles have arrived ──
  void Attack(int times = 1) {
    for (int i = 0; i < times; ++i) {
      // The event is raised by hand, so no clip has to play up to it. The 0.6 seconds after it are
      // enough for a bolt to cover the 3 units to the ox.
      hero->Animation()->OnAnimationEvent({.Int = 0});
      Loop::Run(0.6);
    }
  }
  void ChargeAttack() {
    // The start of the charge is told first; then the event with 1 instead of 0 lets the charged
    // shot go.
    hero->OnChargeAnimationStart.Publish();
    hero->Animation()->OnAnimationEvent({.Int = 1});
    Loop::Run(1);
  }
  void ShootAtHero(E_DamageType type = E_DamageType::Missile) {
    // It starts between the two, 2 units ahead of the hero, and flies back at him in the enemy's
    // name, so that an answer to the attacker finds the ox.
    enemy->MissileShooter()
        ->ShootAsync({.ShootPos = hero->Position() + glm::vec3(0, 1, 2),
                      .Direction = {0, 0, -1},
                      .MissileScript = std::make_shared<DataMissileScript>("Bolt"),
                      .DamageParameter = std::make_shared<DamageParameter>(type, 100, &enemy->Host())})
        .Forget();
    Loop::Run(0.7);
  }
  void KillAnother() {
    AddEnemy("Slime", {0.3f, 0, 3.6f}).Status()->InstantKill();
    Loop::Run(0.3);
  }

  // Behind a door a hero's body is as a fresh one, whatever it has been through.
  void ExpectCleanBodyBehindADoor() {
    auto data = hero->DataHero;
    battle->EffectPool->ReturnAll();
    party->CleanUpForSceneMove();
    PlayerManager next(battle->MissileManager, {}, battle->Controller);
    std::vector<GoCharacterHero*> all;
    // Heroes are made until one comes whose body is in its first use. Those before it have bodies
    // that were used already, and the last one is the fresh one to compare with.
    do {
      auto created = next.CreateHeroAsync(data, {0, 0, 0});
      for (int i = 0; i < 60 && !created.Done(); ++i) Loop::Frame();
      all.push_back(created.Get().Get());
    } while (all.back()->Host().Get<PooledObject>()->Use() > 1);
    Loop::Run(0.3);
    for (auto* each : all) {
      // All are brought into one pose, without an AI to move them, so that a difference found
      // below is a leftover of the fight.
      each->SetAi(nullptr);
      each->HeadTransformForUI();  // it is made when first asked for
      each->LookAtDirect({0, 0, 1}, true, true);
      each->CharacterAnimator->ResetTrigger("ChangeWeapon");
      each->CharacterAnimator->Play("Idle");
      // What is set anew before it counts, and the hand, which moves with the breath.
      each->CharacterAnimator->SetFloat("DamageSpeed", 1);
      each->Host().Find("ControlMark")->SetLocalScale(0);
      each->Host().Find("fc_weapon_root")->SetLocalPosition({0, 0, 0});
    }
    BodyParts fresh(all.back()->Host());
    for (auto* each : all) EXPECT_EQ(BodyParts(each->Host()).DifferenceFrom(fresh), "");
    next.CleanUpForSceneMove();
  }

  // The effect "Spark", and how many of it are seen.
  void AddSpark() {
    auto spark = Object::CreateAsleep("Spark");
    // The odd rate is the effect's mark: copies carry it along, and Sparks finds them by it. The
    // template sleeps and so isn't counted.
    spark->Add<ParticleSystem>().rate = SparkRate;
    assets.Add("Effect/Spark", std::make_shared<Template>(spark));
  }
  static int Sparks() {
    return static_cast<int>(std::ranges::count_if(Object::FindAll<ParticleSystem>(), [](auto* each) {
      return each->rate == SparkRate && each->Host().ActiveInTree();
    }));
  }

  int Dealt(std::optional<E_DamageType> type = {}) const {
    int sum = 0;
    for (auto& damage : damages)
      if (!type || damage->Is(*type)) sum += damage->Damage;
    return sum;
  }

  enum { First = 11, Second, Staff = 110000, OtherStaff, Moth = 7, OxHp = 100'000 };
  // Null until Begin has run; plain pointers, which don't keep their objects alive.
  GoCharacterHero *hero = nullptr, *partner = nullptr;
  GoCharacterEnemy* enemy = nullptr;
  std::vector<std::shared_ptr<DamageInfo>> damages;  // to all enemies

 private:
  static constexpr float SparkRate = 1.25f;  // that no other effect has

  void AddMissile(const std::string& key, MissileMaster missile) {
    missile.MissileId = key;
    rows.Add(missile);
    // Missile and script share the key, so one name leads to both. One shot of one missile keeps
    // the damage easy to read; the ids count up from 11.
    rows.Add<MissileScriptMaster>(
        {.id = ++_scripts, .Key = key, .MissileId = key, .MissilePerShot = 1, .ShotCount = 1});
  }
  void AddMissiles() {
    auto bolt = Ball();
    bolt.LifeTime = 1;
    for (auto* key : {"Bolt", "Dart", "Tag_Hornet_Search_1"}) AddMissile(key, bolt);
    // AddMissile takes its row by value, so bolt can be changed and added again without touching
    // the rows before. A rate of 1000 is the plain attack: 3000 makes 300 out of 100 attack, 5000
    // makes 500.
    bolt.SkillRate = 3000;
    AddMissile("Heavy", bolt);
    bolt.SkillRate = 5000;
    AddMissile("Heavy_Enhanced", bolt);
    // It hits its target at once.
    MissileMaster strike{.Prefab = "Ball",
                         .BulletType = "DirectTarget",
                         .SkillRate = 1000,
                         .LifeTime = 0.1f,
                         .Penetration = 99,
                         .Scale = 1000,
                         .ScaleMax = 30000};
    AddMissile("Strike", strike);
    AddMissile("Bolt_Trail", strike);
    // It lies 4 units around where it was shot, for 3 seconds, and hits everybody once.
    auto field = strike;
    field.BulletType = "DirectSelf";
    field.LifeTime = 3;
    field.Scale = 20000;
    field.IsRemoveMissile = 1;
    AddMissile("Field", field);
  }
  void AddTables() {
    for (int id : {First, Second}) {
      auto hero = HeroRow(id, id);
      hero.WeaponType = "Staff";
      hero.TagSkill = id == First ? "Tested" : "Dash";
      hero.EvasionMeleeMin = id == First ? 0 : 100;
      rows.Add(hero);
    }
    // The staffs differ in their first skill alone, Bolt for one and Heavy for the other, so a
    // change of weapon turns a hit of 100 into 300. The charge is the same for both.
    for (int id : {Staff, OtherStaff}) {
      rows.Add<EquipMaster>(
          {.id = id, .GroupKey = id, .Rarity = "SR", .EquipType = "Weapon", .ChargeSpeedMin = 100});
      rows.Add<EquipWeaponMaster>({.id = id,
                                   .EquipGroupKey = id,
                                   .WeaponType = "Staff",
                                   .AttackType = "Long_Range",
                                   .AnimationType = "Common",
                                   .BaseSkill1 = id == Staff ? "Bolt" : "Heavy",
                                   .BaseSkill2 = "Bolt",
                                   .BaseSkill3 = "Bolt",
                                   .ChargeSkillGroupKey = "StaffCharge"});
    }
    rows.Add<EquipWeaponChargeMaster>(
        {.id = 2, .ChargeSkillGroupKey = "StaffCharge", .ChargeTime = 1, .MissileId = "Heavy"});
    auto ox = EnemyRow("Ox");
    ox.HpMin = ox.HpMax = OxHp;
    rows.Add(ox);
    rows.Add<PetMaster>({.id = Moth,
                         .Prefab = "Bat",
                         .Scale = 1,
                         .AI = "PetFollow",
                         .AttackMin = 1,
                         .AttackMax = 1,
                         .MoveSpeedMin = 300,
                         .MoveSpeedMax = 300,
                         .DefaultMoveSpeedForAnimation = 300});
    rows.Add<TimeEffectMaster>({.SkillId = "Plus30",
                                .SkillType = "AttackStatus",
                                .OverlapType = "IdOverwrite",
                                .Prob = 1000,
                                .SkillValue = 30,
                                .Time = 60});
    // Percent values are thousandths: 200 raises attack by a fifth, 100 to 120. In the same way
    // the 400 of Ward40 leaves 60 of a damage of 100.
    rows.Add<StatusSkillMaster>(
        {.id = 1, .SkillId = "Attack20", .SkillType = "AttackStatus", .Apply = "Percent", .SkillValue = 200});
    rows.Add<StatusSkillMaster>(
        {.id = 2, .SkillId = "Hp20", .SkillType = "MaxHp", .Apply = "Percent", .SkillValue = 200});
    rows.Add<DamageReduceMaster>({.id = 1, .Key = "Ward40", .SkillType = "All", .SkillValue = 400});
  }

  std::shared_ptr<FolderAssetSource> files;
  int _scripts = 10;
};

// A row of the fixture's tables, before the fight begins.
auto& Changed(const auto& row) { return const_cast<std::remove_cvref_t<decltype(*row)>&>(*row); }

// The cases of a table are named after their kinds; one that has several numbers them.
inline constexpr auto NameOfKind = [](auto& info) {
  // The index keeps the names apart when a kind has several cases, as the test framework demands
  // unique names.
  return fmt::format("{}_{}", std::string_view(info.param.Row.SkillType), info.index);
};

// Those of an enum that no case is about.
template <class Kind>
std::vector<std::string> KindsWithoutCase(const auto& cases) {
  std::vector<std::string> missing;
  // Kinds are compared by name, so a case with a misspelt type covers nothing and its kind is
  // listed as missing. An empty result means that each kind has a case.
  for (auto kind : EnumValues<Kind>())
    if (std::ranges::none_of(cases, [&](auto& each) { return each.Row.SkillType == EnumName(kind); }))
      missing.push_back(EnumName(kind));
  return missing;
}

}  // namespace Korvane
