/*
 * Checks the rows that the game asks for by fixed keys, and rules that tie rows of different
 * tables together. It reads the master classes through their static lookups, not a table passed
 * in, so these must hold the content before CheckNeededRows is called. The groups of checks run
 * one after another on a NeededRows object and report through NeedThat, which turns a failed
 * condition into a complaint under the table's name; Need, NeedGroup and Json build on it. Config
 * has to run before Events, because it stores the days that a bingo lasts beyond its end.
 */
#include "needed_rows.h"

#include <fmt/ranges.h>

#include "data/config/global_config.h"
#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "data/enums/server_enums.h"
#include "engine/core/text.h"
#include "master/battle_masters.h"
#include "master/config_masters.h"
#include "master/enemy_masters.h"
#include "master/equip_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/missile_masters.h"
#include "master/mission_masters.h"
#include "master/mode_masters.h"
#include "master/reward_masters.h"
#include "master/run_masters.h"
#include "master/shop_masters.h"
#include "master/skill_masters.h"
#include "master/story_masters.h"
#include "master/text_masters.h"
#include "master/world_masters.h"

namespace Korvane {
namespace {

// Read as a number, or as text.
constexpr std::string_view ConfigKeys[] = {"HPBattlePowerCalcuValue",
                                           "DefBattlePowerCalcuValue",
                                           "AttackBattlePowerCalcuValue",
                                           "CriticalBattlePowerCalcuValue",
                                           "CriticalDamageBattlePowerCalcuValue",
                                           "EvasionMissileBattlePowerCalcuValue",
                                           "EvasionMeleeBattlePowerCalcuValue",
                                           "HitBattlePowerCalcuValue",
                                           "BossDamageBattlePowerCalcuValue",
                                           "ElementDamageBattlePowerCalcuValue",
                                           "ElementDamageReduceBattlePowerCalcuValue",
                                           "CriticalDamageReduceBattlePowerCalcuValue",
                                           "PrivateWeaponBattlePowerCalcuValue",
                                           "SkillPriceByGrade",
                                           "DefaultLobbyRevenant",
                                           "DurirudeOpenWorldKey",
                                           "SubWorldOpenWorldKey",
                                           "ZedizevOpenWorldKey",
                                           "InvasionOpenWorldKey",
                                           "WorldResetTime",
                                           "WorldResetDay",
                                           "TagSkillOpenRarity",
                                           "PassiveSkillOpenRarity",
                                           "DeathCallPenaltyRoomCount",
                                           "ContinueTime",
                                           "ContinueMoonstone",
                                           "PrologueNames",
                                           "RelicShopRefreshNormalCount",
                                           "EquipEvolutionMaxCount",
                                           "RevenantEvolutionMaxCount",
                                           "EquipOptionChangeGem",
                                           "ShopLimitedBuyCount",
                                           "SubWorldTicketBasicCount",
                                           "SubWorldRecoveryLimitCount",
                                           "LoadingTipTextKey"};

// When a button of the lobby and of its menu opens.
constexpr std::string_view UnlockKeys[] = {"NavBarWorld",          "NavBarBattleReady",
                                           "NavBarWorkRoom",       "NavBarButtonContents",
                                           "NavBarBattleContents", "NavBarGacha",
                                           "LobbyButtonEvent",     "LobbyButtonSeasonPass",
                                           "LobbyButtonStore",     "LobbyButtonStarterPack",
                                           "LobbyButtonMail",      "LobbyButtonInventory",
                                           "LobbyButtonStory",     "LobbyButtonMission",
                                           "LobbyButtonAdventure", "LobbyStarterGuide"};

// Items that the game looks for by their kind.
constexpr E_ItemType ItemTypes[] = {E_ItemType::Coin,
                                    E_ItemType::Moonstone,
                                    E_ItemType::Onyx,
                                    E_ItemType::Elixir,
                                    E_ItemType::SeasonPassExp,
                                    E_ItemType::EquipOptionTicket,
                                    E_ItemType::Karma,
                                    E_ItemType::AccountExp,
                                    E_ItemType::MemoryShard,
                                    E_ItemType::OblivionShard,
                                    E_ItemType::RevenantSummonSpecial,
                                    E_ItemType::RevenantSummon,
                                    E_ItemType::EquipmentSummonSpecial,
                                    E_ItemType::EquipmentSummon,
                                    E_ItemType::SpinTicket,
                                    E_ItemType::LuckyPendant,
                                    E_ItemType::Invasion,
                                    E_ItemType::MarbleDice};

// Spoken at what happens in battle, and on joining the team.
constexpr std::string_view VoiceGroups[] = {"Damaged",
                                            "ChainDamage",
                                            "ChainKill",
                                            "Execute_ChargeAttack",
                                            "Execute_Tag",
                                            "Execute_TagSkill",
                                            "Tag_Available",
                                            "CC_Fire",
                                            "CC_Poison",
                                            "CC_Lightning",
                                            "Obtain_Relic",
                                            "Obtain_Relic_Rare",
                                            "No_Damage_Clear",
                                            "GameOver",
                                            "Defeat_MidBoss",
                                            "Defeat_LastBoss",
                                            "Enter_NextStage",
                                            "Enter_Stage_LaterHalf",
                                            "Enter_Event_MonsterSpawn",
                                            "RoomEnter_Meet_Bigmob",
                                            "RoomEnter_Meet_Shieldmob",
                                            "JoinTeam_Revenant"};

// A hero's own stats have no place for these.
constexpr std::string_view StatsOfBattleOnly[] = {
    "AttackNormal",    "AttackTag",      "AttackCharge",         "AttackUpByHp",      "CriticalNormal",
    "CriticalTag",     "CriticalCharge", "CriticalDamageNormal", "CriticalDamageTag", "CriticalDamageCharge",
    "AttackRelicCount"};

// Battle() asks for an EquipMaster row with each of these ids.
constexpr int BaseWeapons[] = {100000, 110000, 120000, 130000, 140000};

// Finds the class that a column belongs to, so that NeedGroup needs just the column: for
// &BgmMaster::BgmGroupKey the Type is BgmMaster. This general form has no body, so a value that
// isn't a pointer to a data member won't compile.
template <auto Column>
struct MasterOf;
// T is the class that declares the member. For a column inherited from a base it would be that
// base, not the class written before the "::".
template <class T, class V, V T::* Column>
struct MasterOf<Column> {
  using Type = T;
};

// Keeps a reference to the complaints, which must outlive it, and one value that is carried from
// one check to another.
class NeededRows {
 public:
  explicit NeededRows(Complaints& complaints) : _complaints(complaints) {}

  void Config() {
    // Here the row just has to exist. Keys whose value is JSON go through Json() below, which also
    // tries to read them.
    for (auto key : ConfigKeys) Need<GlobalConfigMaster>(key);
    for (auto key : UnlockKeys) {
      // A missing or unreadable rule has been told by Json() already, so "!rule" lets it pass here
      // instead of telling it twice.
      auto rule = Json<std::map<std::string, int>>(key);
      NeedThat<GlobalConfigMaster>(!rule || (rule->contains("AccountLevel") && rule->contains("WorldID")),
                                   "{} has no AccountLevel and WorldID", key);
    }
    // The value is thrown away: the call is made for the complaints that reading it brings.
    Json<AdventureConfig>("AdventureConfig");
    // Events() needs these days later, through EndOf. If the configuration can't be read they stay
    // 0.
    if (auto bingo = Json<BingoConfig>("BingoConfig")) _daysAfterBingo = bingo->RewardExpireDays;
    Json<std::vector<ChangeEquipmentOption>>("ChangeEquipmentOption");
    Json<DailyBattleResetCount>("DailyBattleResetCount");
    Json<std::vector<EquipSubSkillCount>>("EquipSubSkillCount");
    Json<std::vector<InventoryConfig>>("InventoryConfig");
    Json<KarmaShopConfig>("KarmaShopConfig");
    Json<SeasonPassConfig>("SeasonPassConfig");
    Json<std::map<std::string, int>>("NickNameChangeConfig");
    // Catches all keys with this ending, so a new one is checked without being listed. "Mute"
    // stands for no music and needs no group.
    for (auto& row : GlobalConfigMaster::GetList()) {
      if (row->Key.ends_with("BgmGroupKey") && row->ValueString != "Mute")
        NeedGroup<&BgmMaster::BgmGroupKey>(row->ValueString);
    }
  }

  void Battle() {
    // The type is checked as well as the key, since a row of another type under this name would be
    // found and still not serve.
    auto chain = EnemySpecialSkillMaster::GetOrDefault("ChainCharacterForAI");
    NeedThat<EnemySpecialSkillMaster>(chain && chain->SkillType == "ChainCharacter",
                                      "needs a row \"ChainCharacterForAI\" of the type ChainCharacter");
    Need<GameOverTextMaster>("Unknown");
    // The configuration may name another effect than Stun1s; whichever name comes out must have a
    // row.
    Need<TimeEffectMaster>(GlobalConfigMaster::GetString("StunForMonsterShieldBreak", "Stun1s"));
    for (auto effect : {"Invincibility1sForTag", "InvincibilityForRevive", "MoveSpeedDownSlowTile"})
      Need<TimeEffectMaster>(effect);
    // One row in the whole table satisfies a group. That each hero has a line of his own isn't
    // asked.
    for (auto group : VoiceGroups) NeedGroup<&CharacterVoiceMaster::GroupKey>(group);
    NeedGroup<&MissileScriptMaster::Key>("Tag_Hornet_Search_1");
    NeedGroup<&StagePenaltyMaster::Key>("TagLockForHeroSkill");
    NeedGroup<&BgmMaster::BgmGroupKey>("BGM_Boss");
    NeedGroup<&TutorialMaster::SceneName>("ScBattle");  // or each login leads into the first battle again
    // A relic that doesn't exist is passed over, as there is no MaxLevel to compare with. With a
    // MaxLevel of 2, a Count of 2 is fine and 3 is told.
    for (auto& skill : InvasionSkillMaster::GetList())
      if (auto relic = HeroSkillMaster::GetOrDefault(skill->HeroSkillId))
        NeedThat<InvasionSkillMaster>(skill->Count <= relic->MaxLevel,
                                      "{} gives more of {} than it has levels", skill->id,
                                      skill->HeroSkillId);
    // Distances are measured from a fighter whose own shooter it is, and relics bring others.
    for (auto& skill : HeroSkillMaster::GetList())
      for (auto& script : MissileScriptMaster::Where<&MissileScriptMaster::Key>(skill->SkillId))
        NeedThat<HeroSkillMaster>(
            skill->SkillType == "ChangeMissile" ||
                (script->EnemyWithinRangeCheck == 0 && script->EnemyOutsideRangeCheck == 0),
            "{} never shoots {}, which asks for a distance", skill->HeroSkillId, script->Key);
    NeedPlainStats<RevenantAbilityMaster>();
    NeedPlainStats<EquipSkillMaster>();
    for (int id : BaseWeapons) Need<EquipMaster>(id);
    // The column holds text, so the enum value is turned into its name for the search.
    for (auto type : ItemTypes) NeedGroup<&ItemMaster::ItemType>(EnumName(type));
    for (auto& item : ItemMaster::GetList())  // some stand for room in an inventory
      NeedThat<ItemMaster>(TryParseEnum<E_ItemType>(item->ItemType) ||
                               TryParseEnum<ItemType>(item->ItemType) ||
                               TryParseEnum<InventoryType>(item->ItemType),
                           "{} is of no known type: \"{}\"", item->id, item->ItemType);
  }

  // What a missile shoots on its way or at its end may shoot in turn, but never such a missile again: the game would
  // hang.
  void Missiles() {
    // Follows the shots from each missile in turn, breadth first. If A shoots B and B shoots A,
    // the walk from A meets A again and tells it, and so does the walk from B. A missile C that
    // merely shoots A isn't told, because its walk never comes back to C.
    for (auto& first : MissileMaster::GetList()) {
      std::vector<Row<MissileMaster>> shot{first};
      // The list is both the queue and the record of what was seen, and it grows inside the loop.
      // It is walked by index because push_back may move the elements and make iterators invalid.
      for (size_t i = 0; i < shot.size(); ++i) {
        for (auto& script : ScriptsShotBy(*shot[i])) {
          for (auto& row : MissileScriptMaster::Where<&MissileScriptMaster::Key>(script)) {
            // An id without a missile gives null, which differs from "first" and is then not
            // followed.
            auto next = MissileMaster::GetOrDefault(row->MissileId);
            NeedThat<MissileMaster>(next != first, "{} leads to itself by {}", first->MissileId, script);
            // Adding a missile just once is what makes the walk end when there is a loop that
            // doesn't pass through the first one.
            if (next && std::ranges::find(shot, next) == shot.end()) shot.push_back(next);
          }
        }
      }
    }
  }

  // Ability is a table whose rows have an id, a SkillType and a SkillId. Rows of the type Status
  // are followed to the status skills with their SkillId, and each of those that names a stat from
  // StatsOfBattleOnly is told.
  template <class Ability>
  void NeedPlainStats() {
    for (auto& ability : Ability::GetList()) {
      if (ability->SkillType != "Status") continue;
      for (auto& status : StatusSkillMaster::Where<&StatusSkillMaster::SkillId>(ability->SkillId))
        NeedThat<Ability>(std::ranges::count(StatsOfBattleOnly, std::string_view(status->SkillType)) == 0,
                          "{} does nothing: {} works only through a hero skill", ability->id,
                          status->SkillType);
    }
  }

  // A level-up in a room offers what its world says for that level.
  void SoulLevels() {
    // Stays 0 for an empty table, which then fails the test for more than one level. The loop
    // below doesn't run in that case, so nothing is told twice.
    int last = 0;
    for (auto& row : SoulLevelMaster::GetList()) last = std::max(last, row->Level);
    NeedThat<SoulLevelMaster>(last > 1, "has no level to reach");
    for (auto& world : WorldMaster::GetList()) {
      // Worlds of other types need no offers.
      if (world->WorldType != "Gloomrift" && world->WorldType != "Tutorial") continue;
      using Offer = GloomriftSkillGroupSoulLevelMaster;
      // Gathers the gaps so that a world gets one complaint: with a last level of 4 and rows for 2
      // and 4, it says 3. The search begins at 2, the first level that is reached by a level-up.
      std::vector<int> missing;
      for (int level = 2; level <= last; ++level)
        if (!Offer::First<&Offer::World, &Offer::SoulLevel>(world->World, level)) missing.push_back(level);
      NeedThat<Offer>(missing.empty(), "has no row for world {} and soul level {}", world->World,
                      fmt::join(missing, ", "));
    }
  }

  // Finds the highest level within each cost group first, because several heroes or pieces of
  // equipment share a group and its costs must reach as far as the highest of them.
  void LevelCosts() {
    std::map<int, int> heroes, equipment;
    int highest = 0;
    for (auto& hero : RevenantMaster::GetList())
      heroes[hero->GroupKey] = std::max(heroes[hero->GroupKey], hero->MaxLevel);
    for (auto& equip : EquipMaster::GetList()) {
      // operator[] puts in a 0 for a new group, so the first piece sets the value and later ones
      // can only raise it.
      equipment[equip->LevelGroupKey] = std::max(equipment[equip->LevelGroupKey], equip->MaxLevel);
      // The costs of a reset have no group, so they follow the highest level of all equipment.
      highest = std::max(highest, equip->MaxLevel);
    }
    // With a last level of 3 the groups need costs for levels 1 and 2, those that are left by
    // going up. The resets below need 2 and 3, the levels that a piece can have been raised to.
    for (auto [group, last] : heroes) LevelsOf<RevenantLevelTableMaster>(group, last);
    for (auto [group, last] : equipment) LevelsOf<EquipLevelMaster>(group, last);
    for (int level = 2; level <= highest; ++level)
      NeedThat<EquipLevelResetCostMaster>(
          !EquipLevelResetCostMaster::Where<&EquipLevelResetCostMaster::Level>(level).empty(),
          "has no row for level {}", level);
  }

  // Without its price a grade would count as the highest.
  void Liberations() {
    using Hero = RevenantMaster;
    using Price = RevenantLiberationMaster;
    // A set, because forms of different rarity can have the same group and grade, and the price is
    // looked up by these two alone. For grades 0, 1 and 2 of one rarity it holds 0 and 1; the last
    // grade has nothing after it and needs no price.
    std::set<std::pair<int, int>> steps;  // groups, each with a grade that another one follows
    for (auto& hero : Hero::GetList())
      if (Hero::First<&Hero::GroupKey, &Hero::Rarity, &Hero::Grade>(hero->GroupKey, hero->Rarity,
                                                                    hero->Grade + 1))
        steps.emplace(hero->GroupKey, hero->Grade);
    for (auto [group, grade] : steps)
      NeedThat<Price>(Price::First<&Price::GroupKey, &Price::Grade>(group, grade) != nullptr,
                      "group {} has no price for the grade after {}", group, grade);
  }

  // A hero's page tells who he is, and what his skills do in the last form of each of these rarities.
  void HeroPages() {
    // Many rows are forms of one hero, so groups and names are gathered first and each is then
    // asked for once.
    std::set<int> groups;
    std::set<std::string> names;
    for (auto& hero : RevenantMaster::GetList()) {
      groups.insert(hero->GroupKey);
      names.insert(hero->Name);
    }
    // The keys are made from the name: a hero named X needs the tag skills X_1, X_2 and X_3.
    for (auto& name : names)
      for (int step : {1, 2, 3}) Need<HeroTagSkillMaster>(fmt::format("{}_{}", name, step));
    for (int group : groups) {
      NeedThat<RevenantProfileMaster>(
          RevenantProfileMaster::First<&RevenantProfileMaster::GroupKey>(group) != nullptr,
          "has no row for group {}", group);
      NeedThat<HeroSkinMaster>(HeroSkinMaster::First<&HeroSkinMaster::HeroGroupKey>(group) != nullptr,
                               "has no row for group {}", group);
    }
    for (auto key : {"TagSkillOpenRarity", "PassiveSkillOpenRarity"}) {
      // The setting is a list of rarities with colons between them, and each group must have a
      // form of each.
      for (auto& rarity : Split(GlobalConfigMaster::GetString(key, ""), ':')) {
        for (int group : groups) {
          // Starts as null and is overwritten by each matching form, so it ends as the last one in
          // the order that Where gives. It stays null when the group has no form of this rarity.
          Row<RevenantMaster> last;
          for (auto& form : RevenantMaster::Where<&RevenantMaster::GroupKey>(group))
            if (form->Rarity == rarity) last = form;
          NeedThat<RevenantMaster>(last != nullptr, "group {} has no form \"{}\", as {} asks", group, rarity,
                                   key);
          // The key is a const char*, so it is compared as a string_view; a plain == would compare
          // addresses. The test for last comes first, as last->AbilityGroupKey is read in the
          // condition.
          if (last && key == std::string_view("PassiveSkillOpenRarity"))
            NeedThat<RevenantMaster>(
                !RevenantAbilityMaster::Where<&RevenantAbilityMaster::AbilityGroupKey>(last->AbilityGroupKey)
                     .empty(),
                "{} has no abilities", last->id);
        }
      }
    }
  }

  void Worlds() {
    // Behind a world that isn't there a mode never opens.
    for (auto key :
         {"DurirudeOpenWorldKey", "SubWorldOpenWorldKey", "ZedizevOpenWorldKey", "InvasionOpenWorldKey"})
      Need<WorldMaster>(GlobalConfigMaster::GetInt(key, 0));
    OpensBeforeItsLevels("Durirude", "DurirudeOpenWorldKey");
    OpensBeforeItsLevels("Storehouse", "SubWorldOpenWorldKey");
    OpensBeforeItsLevels("Zedizev", "ZedizevOpenWorldKey");
    auto elixir = AdmissionTicketMaster::GetOrDefault(1);
    NeedThat<AdmissionTicketMaster>(elixir && elixir->TicketType == "Elixir", "row 1 isn't the Elixir");
    // Collects each group once, in the order of its first world. The comparison below is exact, so
    // 1002, 1001, 1003 fails just as a missing or additional group does.
    std::vector<int> dungeons;
    for (auto& world : WorldMaster::Where<&WorldMaster::WorldType>("Storehouse"))
      if (std::ranges::find(dungeons, world->GroupId) == dungeons.end()) dungeons.push_back(world->GroupId);
    NeedThat<WorldMaster>(dungeons == std::vector{1001, 1002, 1003},
                          "the groups of Storehouse worlds aren't 1001, 1002, 1003");
    // Each world of these two types needs a sweep row under its own number.
    for (auto mode : {"Storehouse", "Zedizev"})
      for (auto& world : WorldMaster::Where<&WorldMaster::WorldType>(mode)) Need<SweepMaster>(world->World);
    for (auto& missions : WorldClearMissionMaster::GetList()) {
      // All three lists have to name a known mission type, so an empty cell isn't taken as "no
      // mission".
      for (auto& mission : {missions->MissionList1, missions->MissionList2, missions->MissionList3})
        NeedThat<WorldClearMissionMaster>(
            TryParseEnum<E_WorldClearMissionType>(FromJson(mission, "MissionType")).has_value(),
            "{} has a mission of no known type: {}", missions->Id, mission);
      for (auto& mission : {missions->MissionList1, missions->MissionList2, missions->MissionList3})
        OnlyWords(*missions, ParseJson(mission), {"MissionType", "CompleteValue"});
    }
    for (auto& row : GloomriftClearRewardMaster::GetList()) StarRewards(*row);
    for (auto& world : WorldMaster::Where<&WorldMaster::WorldType>("Durirude")) SellsNothingAtItsEnd(*world);
  }

  // The lobby reads how far the player is in these, so an event without its game lets nobody in. A scene shows
  // the one event of its kind that runs, but for those that it is opened with.
  void Events() {
    // Of two events of a kind that overlap, the later one is told, and once. If A runs from day 1
    // to 10 and B begins on day 8, B fails against A, while A passes because B starts after it.
    // The id decides between equal starts, and the event itself passes since its pair is equal. An
    // end on the very day and time of the next start is no overlap.
    for (auto& event : EventMaster::GetList()) {
      // These two kinds may overlap with others of their own kind.
      if (event->EventType == "EventAttendance" || event->EventType == "RevenantRegular") continue;
      for (auto& other : EventMaster::Where<&EventMaster::EventType>(event->EventType))
        NeedThat<EventMaster>(std::pair(ToDateTime(other->StartDate), other->Id) >=
                                      std::pair(ToDateTime(event->StartDate), event->Id) ||
                                  EndOf(*other) <= ToDateTime(event->StartDate),
                              "{} begins while {} runs{}, and the game shows one event of the kind {}",
                              event->Id, other->Id, event->EventType == "Bingo" ? " or can be exchanged" : "",
                              event->EventType);
    }
    // Without an event of the type Spin the table may be empty.
    NeedThat<SpinMaster>(
        !SpinMaster::GetList().empty() || !EventMaster::First<&EventMaster::EventType>("Spin"),
        "needs a row for the event Spin");
  }

  void ShopsAndMissions() {
    // The game's tickets in the shop are asked for by these ids.
    for (int ticket : {19, 20, 21, 22}) Need<ShopProductInfoMaster>(ticket);
    NeedGroup<&ShopProductInfoMaster::ConditionType>("SeasonPass");
    NeedGroup<&SeasonPassMaster::SeasonPassRewardType>("Paid");
    // A level without a free reward would always seem to have one to claim.
    for (auto& row : SeasonPassMaster::GetList())
      NeedThat<SeasonPassMaster>(SeasonPassMaster::First<&SeasonPassMaster::Season, &SeasonPassMaster::Level,
                                                         &SeasonPassMaster::SeasonPassRewardType>(
                                     row->Season, row->Level, "Free") != nullptr,
                                 "season {} has no free reward for level {}", row->Season, row->Level);
    NeedGroup<&MissionClearStackRewardMaster::Type>("Daily");
    NeedGroup<&MissionClearStackRewardMaster::Type>("Weekly");
    // CompleteValue has to be above 0, so a missing goal and a goal of 0 are both told. Other
    // words than the three listed are told as well, which catches a misspelled target.
    for (auto& row : MissionCompleteConditionMaster::GetList()) {
      NeedThat<MissionCompleteConditionMaster>(FromJsonToInt(row->ConditionTypeValue, "CompleteValue") > 0,
                                               "{} has no CompleteValue", row->Id);
      OnlyWords(*row, ParseJson(row->ConditionTypeValue),
                {"CompleteValue", "TargetWorldID", "TargetRevenantID"});
    }
    MoveTargets<MissionMaster>();
    MoveTargets<GuideMissionMaster>();
    MoveTargets<EventMissionMaster>();
    MoveTargets<AchievementMaster>();
  }

 private:
  // Adds a complaint unless the condition holds. The arguments are evaluated by the caller even
  // when it does hold, so one that reads through a pointer must allow for null itself, as
  // OpensBeforeItsLevels does with "level ? level->World : 0". The format is checked against the
  // arguments when compiling.
  template <class Master, class... Args>
  void NeedThat(bool holds, fmt::format_string<Args...> format, Args&&... args) {
    if (holds) return;
    _complaints.push_back(fmt::format("{}: ", PlainNameOf<Master>()) +
                          fmt::format(format, std::forward<Args>(args)...));
  }
  // For tables with a key of their own: the lookup gives null when the row is missing.
  template <class Master, class Key>
  void Need(const Key& key) {
    NeedThat<Master>(Master::GetOrDefault(key) != nullptr, "needs a row \"{}\"", key);
  }
  // For columns whose value may repeat: one row with the value is enough. The table follows from
  // the column by MasterOf.
  template <auto Column>
  void NeedGroup(const NullableString& value) {
    using Master = typename MasterOf<Column>::Type;
    NeedThat<Master>(!Master::template Where<Column>(value).empty(), "needs a row of \"{}\"", value);
  }

  // Gives copies, so the caller may go on while its own list of missiles moves. A script may occur
  // twice, which costs the walk in Missiles() a second look and nothing more.
  static std::vector<NullableString> ScriptsShotBy(const MissileMaster& missile) {
    std::vector scripts{missile.DestroyMissileScript, missile.MoveMissileScript,
                        missile.PenetrateMissileScript};
    // TargetId is taken whatever the property's kind is. Where it names something other than a
    // script, the later search for script rows comes back empty.
    for (auto& property : {missile.MissileProperty1, missile.MissileProperty2})
      for (auto& row : MissilePropertyMaster::Where<&MissilePropertyMaster::SkillId>(property))
        scripts.push_back(row->TargetId);
    std::erase(scripts, "");
    return scripts;
  }

  // One without an end runs for ever. For some days after a bingo its board can still be exchanged.
  DateTime EndOf(const EventMaster& event) const {
    // An end that equals a default DateTime counts as none and becomes the greatest value, so no
    // later start is at or after it. This returns before the days of a bingo are added, which
    // would overflow that value.
    auto end = ToDateTime(event.EndDate);
    if (end == DateTime()) return DateTime{INT64_MAX};
    return event.EventType == "Bingo" ? end.AddDays(_daysAfterBingo) : end;
  }

  // Reports members that aren't in the list of known ones, one complaint for each. The row must
  // have a field named Id, which the message shows.
  template <class Master>
  void OnlyWords(const Master& row, const Value& json, std::initializer_list<std::string_view> known) {
    for (auto& [name, value] : json.AsMembers())
      NeedThat<Master>(std::ranges::count(known, name) > 0, "{}: nothing reads \"{}\"", row.Id, name);
  }

  // Reads a setting as T and tells what is wrong with it. A missing row and a FormatError both
  // give nullopt after a complaint, so the caller can go on with the next key and needs no message
  // of its own.
  template <class T>
  std::optional<T> Json(std::string_view key) {
    // Made before the value is read, so that it is in place during the parsing; each word it is
    // given becomes a complaint under this key.
    UnknownWords mistakes([&](auto& word) { NeedThat<GlobalConfigMaster>(false, "{}: {}", key, word); });
    try {
      auto value = GlobalConfigMaster::GetDataAtJson<T>(key);
      NeedThat<GlobalConfigMaster>(value.has_value(), "needs a row \"{}\" with JSON", key);
      return value;
    } catch (const FormatError& error) {
      NeedThat<GlobalConfigMaster>(false, "{}: {}", key, error.what());
      return std::nullopt;
    }
  }

  // Costs is a table with a GroupKey and a Level. The last level needs no cost because nothing is
  // reached from it: with 5 the rows for 1 to 4 are looked up. A last level of 1 or less asks for
  // nothing.
  template <class Costs>
  void LevelsOf(int group, int last) {
    std::vector<int> missing;
    for (int level = 1; level < last; ++level)
      if (!Costs::template First<&Costs::GroupKey, &Costs::Level>(group, level)) missing.push_back(level);
    NeedThat<Costs>(missing.empty(), "group {} has no cost for level {}", group, fmt::join(missing, ", "));
  }

  // The lobby marks a mode once one of its first levels is open, be its door open or not.
  void OpensBeforeItsLevels(const char* mode, const char* key) {
    // Walks the Gloomrift worlds in the order of the lookup, up to the one that opens the mode. If
    // that is the third, a level with Index 1 that opens after the first or second is told, and
    // one that opens after the third isn't.
    int door = GlobalConfigMaster::GetInt(key, 0);
    for (auto& stage : WorldMaster::Where<&WorldMaster::WorldType>("Gloomrift")) {
      if (stage->World == door) return;
      auto level =
          WorldMaster::First<&WorldMaster::WorldType, &WorldMaster::Index, &WorldMaster::OpenWorldId>(
              mode, 1, stage->World);
      NeedThat<GlobalConfigMaster>(!level, "{} is {}, but {}, a first level of {}, opens after {} already",
                                   key, door, level ? level->World : 0, mode, stage->World);
    }
  }

  // The tower sells relics for points, and whoever buys one after the last fight has lost them for nothing.
  void SellsNothingAtItsEnd(const WorldMaster& tower) {
    auto rooms = StageMaster::Where<&StageMaster::WorldId>(tower.World);
    // The pairs compare by StageId first and by Sequence within it, so stage 3 with sequence 1
    // comes after stage 2 with sequence 9.
    auto last = std::ranges::max_element(rooms, {},
                                         [](auto& room) { return std::pair(room->StageId, room->Sequence); });
    if (last == rooms.end()) return;  // which is told as a reference to no stage
    NeedThat<SelectSkillRoomClearMaster>(
        !SelectSkillRoomClearMaster::First<&SelectSkillRoomClearMaster::RoomId>((*last)->RoomId),
        "room {} sells relics at the end of world {}", (*last)->RoomId, tower.World);
  }

  void StarRewards(const GloomriftClearRewardMaster& row) {
    try {
      auto steps = ParseJson(row.ClearReward);
      // An empty list isn't sound. That also protects back() below, which must not be called on
      // one.
      bool sound = !steps.AsList().empty();
      for (auto& step : steps.AsList()) OnlyWords(row, step, {"StackStarPoint", "RewardGroupKey"});
      // Once a step fails, "sound" stays false and the remaining steps aren't looked up. A step
      // needs more than 0 stars and a reward group that has at least one row.
      for (auto& step : steps.AsList())
        sound =
            sound && step["StackStarPoint"].AsInt() > 0 &&
            !RewardMaster::Where<&RewardMaster::GroupKey>(static_cast<int>(step["RewardGroupKey"].AsInt()))
                 .empty();
      NeedThat<GloomriftClearRewardMaster>(sound, "{} has steps without stars or rewards", row.Id);
      // The last step in the list is taken as the one that wants the most stars, and its number is
      // what the stages must be able to give.
      if (sound) StarsOfStages(row.Id, steps.AsList().back()["StackStarPoint"].AsInt());
    } catch (const FormatError& error) {
      NeedThat<GloomriftClearRewardMaster>(false, "{}: {}", row.Id, error.what());
    }
  }

  // A stage has three stars, but none without missions.
  void StarsOfStages(int gifts, int64_t wanted) {
    // The id of the reward row is also the RewardGroupId of the worlds whose stars count for it.
    auto stages = WorldMaster::Where<&WorldMaster::RewardGroupId>(gifts);
    auto hasStars = [](auto& stage) { return stage->ClearMissionGroup > 0; };
    // With 15 stars wanted, five stages with missions are enough, as 3 * 5 is 15. With four there
    // are 12, and then each Gloomrift stage of the group without missions is told, since those are
    // where stars can be added.
    bool isInReach = 3 * std::ranges::count_if(stages, hasStars) >= wanted;
    for (auto& stage : stages)
      NeedThat<WorldMaster>(
          isInReach || hasStars(stage) || stage->WorldType != "Gloomrift",
          "{} has no ClearMissionGroup, so its floor never has the {} stars for the last gift", stage->World,
          wanted);
  }

  // Mission is a table with an id and a MoveToTarget. The target may be empty, may contain "Popup"
  // anywhere in its text, or must be the name of a member of E_Scene.
  template <class Mission>
  void MoveTargets() {
    for (auto& mission : Mission::GetList()) {
      auto& target = mission->MoveToTarget;
      NeedThat<Mission>(
          target.empty() || target.find("Popup") != target.npos || TryParseEnum<E_Scene>(target),
          "{} leads to \"{}\", which is neither a scene nor a popup", mission->id, target);
    }
  }

  Complaints& _complaints;
  // Written by Config() and read by EndOf(); until then a bingo counts as over at its EndDate.
  int _daysAfterBingo = 0;
};

}  // namespace

// Config() comes before Events(), which would otherwise miss a bingo that begins while the one
// before it can still be exchanged. The other checks don't depend on each other, and their order
// is that of the complaints.
void CheckNeededRows(Complaints& complaints) {
  NeededRows rows(complaints);
  rows.Config();
  rows.Battle();
  rows.Missiles();
  rows.SoulLevels();
  rows.LevelCosts();
  rows.Liberations();
  rows.HeroPages();
  rows.Worlds();
  rows.Events();
  rows.ShopsAndMissions();
}

}  // namespace Korvane
