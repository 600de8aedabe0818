/*
 * Builds ready-made accounts (starter, veteran, tower rival) and teams at their best or at a
 * wished battle power. Heroes, pieces and items are looked up in the master tables and put into
 * the account through Grant; the helpers then take the newest entry from the back of its list to
 * set its level or its wearer. FormTeams comes last and spreads the recruited heroes over the
 * teams that exist by then.
 */
#include <ranges>

#include "data/characters/data_character_hero.h"
#include "master/config_masters.h"
#include "master/equip_masters.h"
#include "master/hero_masters.h"
#include "master/story_masters.h"
#include "shaping.h"
#include "worlds.h"

namespace Sandbox {
namespace {

constexpr size_t ChampionCount = 6;      // heroes of the veteran's teams
constexpr size_t VeteranHeroCount = 10;  // the others are left for him to summon
constexpr int LevelsToGo = 5;            // so that even the best heroes and pieces can still be improved

// Both ring slots ask for the same kind, so ArmFromBag needs two free rings to fill them, while
// ArmWithTheBest grants the same best row twice.
constexpr std::pair<EquipSlotType, std::string_view> SlotKinds[] = {
    {EquipSlotType::Weapon, "Weapon"},  {EquipSlotType::Armor, "Armor"},
    {EquipSlotType::Hat, "Hat"},        {EquipSlotType::Necklace, "Necklace"},
    {EquipSlotType::RingRight, "Ring"}, {EquipSlotType::RingLeft, "Ring"},
    {EquipSlotType::Pet, "Pet"}};

// Of a hero's stage or a piece of equipment: the greater, the better.
constexpr auto QualityOf = [](const auto& row) {
  // Pairs compare the rarity first and the grade only between equals. The text is parsed so that
  // rarities follow the order of the enum and not the alphabet.
  return std::pair(ParseEnum<Rarity>(row->Rarity), row->Grade);
};

bool Suits(const EquipMaster& piece, std::string_view kind, const RevenantPacket& hero) {
  auto& stage = Existing(RevenantMaster::Get(hero.RevenantId));
  if (piece.EquipType != kind || (piece.PrivateTarget > 0 && piece.PrivateTarget != stage.GroupKey))
    return false;
  auto weapon = EquipWeaponMaster::GetByGroupKey(piece.GroupKey, piece.Grade);
  return !weapon || weapon->WeaponType == stage.WeaponType;
}

void Wear(EquipmentPacket& piece, EquipSlotType slot, const RevenantPacket& hero) {
  piece.RevenantIdx = hero.RevenantIdx;
  piece.EquipSlot = slot;
}

// Takes the first free piece in bag order, not the best one. RevenantIdx 0 marks a free piece and
// Wear changes it, so neither the second ring slot nor the next hero can pick the same piece
// again.
void ArmFromBag(Player& player, const RevenantPacket& hero) {
  for (auto [slot, kind] : SlotKinds) {
    auto piece = std::ranges::find_if(player.account.Equipment, [&](auto& held) {
      return held.RevenantIdx == 0 && Suits(Existing(EquipMaster::Get(held.EquipmentId)), kind, hero);
    });
    if (piece != player.account.Equipment.end()) Wear(*piece, slot, hero);
  }
}

Row<EquipMaster> BestPiece(std::string_view kind, const RevenantPacket& hero) {
  Row<EquipMaster> best;
  for (auto& row : EquipMaster::GetList())
    if (Suits(*row, kind, hero) && (!best || QualityOf(row) > QualityOf(best))) best = row;
  return best;
}

void ArmWithTheBest(Player& player, const RevenantPacket& hero) {
  for (auto [slot, kind] : SlotKinds) {
    auto best = BestPiece(kind, hero);
    if (!best) continue;
    // For a piece the amount is its level: a MaxLevel of 60 gives level 55. The next line relies
    // on Grant adding the new piece at the end of the list.
    Grant(player, RewardType::Equipment, best->id, best->MaxLevel - LevelsToGo);
    Wear(player.account.Equipment.back(), slot, hero);
  }
}

// Returns a copy, because a later grant may move the elements of the list and leave a reference
// dangling. Changes to the copy don't reach the account.
RevenantPacket Recruit(Player& player, const RevenantMaster& stage, int level) {
  Grant(player, RewardType::Revenant, stage.id, 1);
  auto& hero = player.account.Heroes.back();
  hero.Level = static_cast<int16_t>(std::max(level, 1));
  return hero;
}

RevenantPacket RecruitChampion(Player& player, const RevenantMaster& stage) {
  auto champion = Recruit(player, stage, stage.MaxLevel - LevelsToGo);
  ArmWithTheBest(player, champion);
  return champion;
}

// Each of his heroes three times at the first stage, enough for a fusion; the champions also at their last
// one.
std::vector<int64_t> RecruitVeterans(Player& player) {
  // The map is sorted by group key, so the groups taken below are those with the lowest keys,
  // whatever the order of the table.
  std::map<int, std::vector<Row<RevenantMaster>>> groups;
  for (auto& stage : RevenantMaster::GetList()) groups[stage->GroupKey].push_back(stage);
  std::vector<int64_t> champions;
  for (auto& [group, stages] : groups | std::views::take(VeteranHeroCount)) {
    auto [first, last] = std::ranges::minmax(stages, {}, QualityOf);
    if (champions.size() < ChampionCount) champions.push_back(RecruitChampion(player, *last).RevenantIdx);
    for (int level : {first->MaxLevel / 2, 1, 1}) Recruit(player, *first, level);
  }
  return champions;
}

// Hands out pairs in order and then starts again: six champions give 0 and 1, 2 and 3, 4 and 5,
// then 0 and 1; two champions put the same pair in every team. The list must not be empty, as its
// size is the divisor.
void FormTeams(Player& player, const std::vector<int64_t>& champions) {
  size_t next = 0;
  for (auto& team : player.account.Teams) {
    team.Members = {champions.at(next % champions.size()), champions.at((next + 1) % champions.size())};
    next += 2;
  }
}

// True for a memory that some hero's stage names while no hero of the account does. A memory that
// no stage names is no stranger's, so FillBag grants it.
bool IsOfStranger(const Player& player, const ItemMaster& memory) {
  return RevenantMaster::First<&RevenantMaster::PieceId>(memory.id) &&
         std::ranges::none_of(player.account.Heroes, [&](auto& hero) {
           return Existing(RevenantMaster::Get(hero.RevenantId)).PieceId == memory.id;
         });
}

// Every piece that can be fused, at its first grade: armour three times, enough to do it.
void FillBag(Player& player) {
  for (auto& row : EquipMaster::GetList()) {
    if (row->Grade != 1 || !EquipMaster::First<&EquipMaster::GroupKey, &EquipMaster::Grade>(row->GroupKey, 2))
      continue;
    for (int i = 0; i < (row->EquipType == "Armor" ? 3 : 1); ++i)
      Grant(player, RewardType::Equipment, row->id, 1);
  }
  for (auto& row : ItemMaster::GetList()) {
    auto type = TryParseEnum<ItemType>(row->ItemType);
    if (!type || (type == ItemType::MemoryPiece && IsOfStranger(player, *row))) continue;
    bool isRare = type == ItemType::ConsumableItem || type == ItemType::EventCollectItem;
    bool isPlenty = type == ItemType::Material || type == ItemType::RevenantEventCoin;
    Grant(player, RewardType::Item, row->id, isRare ? 20 : isPlenty ? 5000 : 300);
  }
  for (auto& row : CosmeticMaster::GetList()) Grant(player, RewardType::Cosmetic, row->Id, 1);
  player.account.Info.EquipInventorySlotCount += 50;
}

// The floors of the first difficulty with all their stars, and the first world of each daily dungeon, which
// can thus be swept. The rest is left to be cleared for the first time.
void ClearMostWorlds(Player& player) {
  std::set<int> groups;
  for (auto& world : WorldMaster::GetList()) {
    auto type = TypeOf(*world);
    bool isDaily =
        type == E_WorldType::Storehouse || type == E_WorldType::Zedizev || type == E_WorldType::Invasion;
    bool isFloor = type == E_WorldType::Gloomrift && world->Difficulty == 1;
    // The insert is reached only for daily worlds and succeeds once per group, which picks the
    // group's first world in table order.
    if (isFloor || (isDaily && groups.insert(world->GroupId).second)) ClearUpTo(player, *world);
    if (isFloor) NoteStars(player, *world, {true, true, true});
  }
}

void BecomeStarter(Player& player) {
  auto& account = player.account;
  account.Info.Nickname = "Luna";
  for (auto& lesson : TutorialMaster::GetList()) account.Tutorials.push_back(lesson->Id);
  for (auto& hero : account.Heroes) ArmFromBag(player, hero);
}

// The order matters. ClearMostWorlds opens modes before FormTeams, which fills only teams that
// exist. FillBag follows the recruiting, because IsOfStranger judges memories by the heroes held.
void BecomeVeteran(Player& player) {
  BecomeStarter(player);
  auto& account = player.account;
  account.Info.Level = 30;
  account.Goods = {.Coin = 5'000'000,
                   .MoonStone = 100'000,
                   .Onyx = 20'000,
                   .Karma = 50'000,
                   .MemoryShard = 5'000,
                   .OblivionShard = 5'000};
  player.Ticket(AdmissionTicketType::Elixir).Amount = 500;
  account.AdventureTime = player.now.AddSeconds(-3 * 3600).Ticks;
  player.Note("AccountLevel");
  Grant(player, RewardType::Exp, static_cast<int>(ExpType::SeasonPassExp), 450);
  ClearMostWorlds(player);
  FormTeams(player, RecruitVeterans(player));
  FillBag(player);
  SendSampleMails(player, 5);
}

}  // namespace

void FormTeamOfChampions(Player& player, int mainGroup, int partnerGroup) {
  std::vector<int64_t> champions;
  for (int group : {mainGroup, partnerGroup}) {
    auto stages = RevenantMaster::Where<&RevenantMaster::GroupKey>(group);
    if (stages.empty()) throw std::invalid_argument(fmt::format("there is no hero of group {}", group));
    champions.push_back(RecruitChampion(player, *std::ranges::max(stages, {}, QualityOf)).RevenantIdx);
  }
  FormTeams(player, champions);
}

namespace {

// A hero with equipment, all trained to that share of their highest levels.
struct Trainee {
  // These are rows of the tables: nothing enters the account before Join, so FormTeamOfPower can
  // measure several trainees and drop them.
  Row<RevenantMaster> Stage;
  std::vector<std::pair<EquipSlotType, Row<EquipMaster>>> Pieces;

  // At his last stage, with the best there is.
  explicit Trainee(int group) {
    Stage = std::ranges::max(RevenantMaster::Where<&RevenantMaster::GroupKey>(group), {}, QualityOf);
    for (auto [slot, kind] : SlotKinds)
      if (auto best = BestPiece(kind, {.RevenantId = Stage->id})) Pieces.emplace_back(slot, best);
  }
  // The first heroes wear little; later ones have a piece of their own rarity for every slot.
  Trainee(int group, Rarity rarity) {
    auto name = EnumName(rarity);
    Stage = RevenantMaster::First<&RevenantMaster::GroupKey, &RevenantMaster::Rarity>(group, name);
    if (!Stage) throw std::invalid_argument(fmt::format("hero {} is never {}", group, name));
    // At rarity N the pieces are of rarity R, and only for slots up to Armor in the enum's order.
    // A slot without a match stays empty, whereas a missing stage throws.
    bool isFirst = rarity == Rarity::N;
    for (auto [slot, kind] : SlotKinds) {
      auto piece = std::ranges::find_if(EquipMaster::GetList(), [&](auto& row) {
        return row->Rarity == (isFirst ? "R" : name) && row->Grade == 1 &&
               Suits(*row, kind, {.RevenantId = Stage->id});
      });
      if (piece != EquipMaster::GetList().end() && (!isFirst || slot <= EquipSlotType::Armor))
        Pieces.emplace_back(slot, *piece);
    }
  }
  // Rounds down, but not below 1: half of 25 levels is 12, and a share of 0 is level 1.
  static int LevelAt(double share, int highest) { return std::max(1, static_cast<int>(share * highest)); }
  int PowerAt(double share) const {
    EquipList worn;
    for (auto& [slot, row] : Pieces)
      worn.push_back(DataEquip::Create(row->id, LevelAt(share, row->MaxLevel)));
    return DataCharacterHero(Stage, worn, {}, LevelAt(share, Stage->MaxLevel)).GetBattlePower();
  }
  int64_t Join(Player& player, double share) const {
    auto hero = Recruit(player, *Stage, LevelAt(share, Stage->MaxLevel));
    for (auto& [slot, row] : Pieces) {
      Grant(player, RewardType::Equipment, row->id, LevelAt(share, row->MaxLevel));
      auto& piece = player.account.Equipment.back();
      // PowerAt measures a piece by its row and level alone, so its options are emptied to keep
      // the hero at the measured power.
      piece.OptionString = "[]";
      Wear(piece, slot, hero);
    }
    return hero.RevenantIdx;
  }
};

}  // namespace

void FormTeamOfPower(Player& player, int power) {
  constexpr int aster = 1001, doran = 1004;
  auto powerAt = [](auto& team, double share) { return team[0].PowerAt(share) + team[1].PowerAt(share); };
  std::array team = {Trainee(aster), Trainee(doran)};
  for (auto rarity : {Rarity::UR, Rarity::SSR, Rarity::SR, Rarity::N}) {
    double usual = rarity == Rarity::UR ? 1 : 0.6;  // few train further before they find something better
    std::array next = {Trainee(aster, rarity), Trainee(doran, rarity)};
    // There is no break, so the lowest rarity that still suffices wins: if SR reaches 6000 at its
    // usual share and N only 2000, a power of 5000 keeps SR. If none suffices, the best team from
    // above stays.
    if (powerAt(next, usual) >= power) team = next;
  }
  // The share rises by hundredths until the power is reached. It stops at 1, so a wish beyond the
  // team's reach gets the fully trained team and no error.
  double share = 0;
  while (share < 1 && powerAt(team, share) < power) share += 0.01;
  FormTeams(player, {team[0].Join(player, share), team[1].Join(player, share)});
}

void BecomeRival(Player& player, int number) {
  constexpr std::string_view names[] = {"Moth", "Juniper", "Halcyon", "Rook", "Marigold", "Tinder", "Wren"};
  constexpr int topScore = 60'000;
  auto& account = player.account;
  player.PassTime();
  account.MemberId = fmt::format("rival-{}", account.Info.AccountIdx);
  account.Info.Nickname = fmt::format("{}{}", names[static_cast<size_t>(number) % std::size(names)], number);
  std::vector<int> groups;
  for (auto& stage : RevenantMaster::GetList())
    if (std::ranges::count(groups, stage->GroupKey) == 0) groups.push_back(stage->GroupKey);
  auto groupAt = [&](int place) { return groups.at(static_cast<size_t>(place) % groups.size()); };
  // Must come before FormTeamOfChampions, which fills existing teams and makes none.
  account.Teams.push_back({.TeamIdx = ++account.LastId, .TeamType = WorldType::Durirude});
  FormTeamOfChampions(player, groupAt(number), groupAt(number + 3));
  // Two worlds each, so that the sums and the records make different boards.
  for (auto& world : WorldMaster::GetList()) {
    if (TypeOf(*world) != E_WorldType::Durirude || account.Tower.size() == 2) continue;
    // Rival 4 gets 12,000 and 5,000, rival 5 gets 10,000 and 8,571: the fourth has the better
    // record, the fifth the better sum, 18,571 against 17,000.
    int score = account.Tower.empty() ? topScore / (number + 1) : number % 3 * topScore / (2 * number + 4);
    account.Tower.push_back({.BestScore = score, .WorldId = world->World});
  }
}

void BecomeSamplePlayer(Player& player, std::string_view name) {
  // Returns before PassTime, so the account stays just as it was handed in.
  if (name == "new") return;
  player.PassTime();  // the first day brings the missions and the season pass
  if (name == "starter") return BecomeStarter(player);
  if (name == "veteran") return BecomeVeteran(player);
  throw std::invalid_argument(fmt::format("there is no player \"{}\"", name));
}

}  // namespace Sandbox
