/*
 * Answers the calls about heroes: listing, levelling, liberating, evolving, locking and claiming
 * stories. The handlers share one form: they check the request with Demand, change the player's
 * account in place and fill in the response. The server runs them on a copy that is dropped when
 * something throws, so a handler may refuse halfway through without undoing its changes. Costs and
 * next stages come from the master tables, found through the hero's current RevenantId.
 */
#include "answers.h"
#include "api/hero/hero_endpoints.h"
#include "master/hero_masters.h"

namespace Sandbox {
namespace {

const RevenantMaster& StageOf(const RevenantPacket& hero) {
  // RevenantId names the stage, while RevenantIdx names the hero itself. Liberate and EvolveHero
  // raise a hero by giving it another RevenantId, so a stage fetched before that is the old one.
  return Existing(RevenantMaster::Get(hero.RevenantId));
}

RevenantPacket Shown(const Player& player, RevenantPacket hero) {
  // The hero is a copy, so the remaining time goes into the reply and the account keeps the stored
  // value.
  hero.SweepReturnRemainTime = player.Remaining(hero.SweepReturnRemainTime);
  return hero;
}

// Of all levels from `from` up to, but not including, `to`.
std::vector<Cost> LevelCosts(int heroGroup, int from, int to) {
  std::vector<Cost> costs;
  // The row of a level holds the price of leaving it: from 3 to 5 takes the rows of 3 and 4. With
  // equal bounds the list is empty.
  for (auto& row : RevenantLevelTableMaster::Where<&RevenantLevelTableMaster::GroupKey>(heroGroup))
    if (row->Level >= from && row->Level < to) costs.push_back(CostOf(*row));
  return costs;
}

void GetHeroes(Player& player, const Api::Hero::GetRevenants::Request&,
               Api::Hero::GetRevenants::Response& response) {
  for (auto& hero : player.account.Heroes) response.Revenants.push_back(Shown(player, hero));
  response.RevenantBook = player.account.HeroBook;
}

void GetBook(Player& player, const Api::Hero::RevenantCollection::Request&,
             Api::Hero::RevenantCollection::Response& response) {
  response.Data = player.account.HeroBook;
}

void LevelUpHero(Player& player, const Api::Hero::LevelUp::Request& request,
                 Api::Hero::LevelUp::Response& response) {
  auto& hero = player.Hero(request.TargetIdx);
  auto& stage = StageOf(hero);
  DemandCount(request.Count);
  int count = static_cast<int>(request.Count);
  // Reaching the highest level is allowed: with a maximum of 10, a hero at 8 can rise by 2 but not
  // by 3.
  Demand(hero.Level + count <= stage.MaxLevel, ErrorCode::ERROR_ALREADY_MAX_LEVEL_REVENANT);
  // Needs the old level, so it comes before the rise. The offer further down goes by the new one.
  response.UsedItems = player.Pay(LevelCosts(stage.GroupKey, hero.Level, hero.Level + count));
  hero.Level = static_cast<int16_t>(hero.Level + count);
  player.Note("HeroLevelUp", count);
  response.Revenant = Shown(player, hero);
  response.NewPopupProducts = player.Offer(PurchaseLimitType::RevenantLevel, stage.GroupKey, hero.Level);
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
}

void ResetHeroLevel(Player& player, const Api::Hero::RevenantLevelReset::Request& request,
                    Api::Hero::RevenantLevelReset::Response& response) {
  auto& hero = player.Hero(request.TargetIdx);
  Demand(!hero.IsLock, ErrorCode::ERROR_THIS_REVENANT_IS_LOCK);
  response.RewardData =
      player.GiveBack(CauseType::RevenantLevelReset, LevelCosts(StageOf(hero).GroupKey, 1, hero.Level));
  hero.Level = 1;
  response.Revenant = Shown(player, hero);
}

// No hero has such levels.
void Ascend(Player&, const Api::Hero::Ascension::Request&, Api::Hero::Ascension::Response&) {
  throw Refusal(ErrorCode::ERROR_ALREADY_MAX_ASCENSION_LEVEL);
}

// To the next grade of the same rarity, for pieces of the hero.
void Liberate(Player& player, const Api::Hero::RevenantLiberation::Request& request,
              Api::Hero::RevenantLiberation::Response& response) {
  auto& hero = player.Hero(request.TargetIdx);
  auto& stage = StageOf(hero);
  auto next =
      RevenantMaster::First<&RevenantMaster::GroupKey, &RevenantMaster::Rarity, &RevenantMaster::Grade>(
          stage.GroupKey, stage.Rarity, stage.Grade + 1);
  auto price =
      RevenantLiberationMaster::First<&RevenantLiberationMaster::GroupKey, &RevenantLiberationMaster::Grade>(
          stage.GroupKey, stage.Grade);
  // The next stage is looked up under the grade above, the price under the present one. If either
  // row is missing, the hero can't rise further.
  Demand(next && price, ErrorCode::ERROR_ALREADY_MAX_GRADE);
  // Paid in the pieces of the old stage, before the hero moves on to the next.
  response.UsedItems = {player.PayItem(stage.PieceId, price->Param2)};
  hero.RevenantId = next->id;
  player.Note("Liberation", 1, next->id);
  response.Revenant = Shown(player, hero);
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
}

// Each slot of the recipe wants a hero of its own.
void CheckMaterials(const std::vector<RevenantPacket>& materials, const RevenantEvolutionMaster& recipe) {
  auto slots = RevenantEvoultionMaterialMaster::Where<&RevenantEvoultionMaterialMaster::MaterialGroup>(
      recipe.MaterialGroup);
  std::vector<Row<RevenantEvoultionMaterialMaster>> open(slots.begin(), slots.end());
  // Slots for any hero have -1 and so come last. Otherwise, with heroes 205 and 301 and the slots
  // -1 and 205, the open slot could take 205 first, and 301 wouldn't fit the particular one.
  std::ranges::sort(open, std::greater(),
                    [](auto& slot) { return slot->RevenantId; });  // particular ones first
  for (auto& slot : open) Demand(slot != nullptr, ErrorCode::ERROR_MISS_MATCH_MATERIAL_REVENANT_CONDITION);
  // A copy to strike heroes from, so that none fills two slots.
  auto rest = materials;
  for (auto& slot : open) {
    auto fits = [&](const RevenantPacket& hero) {
      auto& stage = StageOf(hero);
      if (slot->RevenantId != -1) return stage.id == slot->RevenantId;
      // "None" accepts any element, but rarity and grade have to be exactly those of the slot.
      return (slot->ElementType == "None" || stage.ElementType == slot->ElementType) &&
             stage.Rarity == slot->Rarity && stage.Grade == slot->Grade;
    };
    auto hero = std::ranges::find_if(rest, fits);
    Demand(hero != rest.end(), ErrorCode::ERROR_MISS_MATCH_MATERIAL_REVENANT_CONDITION);
    rest.erase(hero);
  }
  // Heroes left over are refused too, rather than used up for nothing.
  Demand(rest.empty(), ErrorCode::ERROR_MISS_MATCH_MATERIAL_REVENANT_CONDITION);
}

void EvolveHero(Player& player, const Api::Hero::RevenantEvolution::Request& request,
                Api::Hero::RevenantEvolution::Response& response) {
  // The wishes are carried out one after the other on the same account, so a later one meets
  // heroes already evolved and no longer finds those used up.
  for (auto& wish : request.Data) {
    auto baseId = static_cast<int64_t>(wish.BaseRevenantIdx);
    auto recipe =
        RevenantEvolutionMaster::First<&RevenantEvolutionMaster::RevenantId>(player.Hero(baseId).RevenantId);
    Demand(recipe != nullptr, ErrorCode::ERROR_ALREADY_MAX_GRADE);
    std::vector<RevenantPacket> materials;
    std::vector<Cost> refund;
    for (auto id : wish.MaterialIdxes) {
      // Refers to the copy in the list, not to the account's hero, so it can still be read after
      // the hero is erased below.
      auto& hero = materials.emplace_back(player.Hero(static_cast<int64_t>(id)));
      Demand(hero.RevenantIdx != baseId, ErrorCode::ERROR_ADD_SAME_REVENANT);
      Demand(!hero.IsLock, ErrorCode::ERROR_THIS_REVENANT_IS_LOCK);
      // A hero in any team has to be taken out of it first; otherwise the team would name a hero
      // that is gone.
      for (auto& team : player.account.Teams)
        Demand(std::ranges::count(team.Members, hero.RevenantIdx) == 0, ErrorCode::ERROR_TEAM_MEMBER);
      // Goes by the level of the material alone, whatever its stage. The refund is collected here
      // and given once the recipe has been checked.
      for (auto& row :
           RevenantEvoultionRefundMaster::Where<&RevenantEvoultionRefundMaster::Level>(hero.Level))
        refund.push_back(CostOf(*row));
      // What the hero wears isn't used up with it: it returns to the player as equipment that
      // nobody wears.
      for (auto& piece : player.account.Equipment)
        if (piece.RevenantIdx == hero.RevenantIdx)
          piece.RevenantIdx = 0, piece.EquipSlot = EquipSlotType::None;
      std::erase_if(player.account.Heroes,
                    [&](auto& other) { return other.RevenantIdx == hero.RevenantIdx; });
    }
    // Comes after the materials are removed. If they don't fit, the refusal drops the whole
    // changed copy of the account, earlier wishes included.
    CheckMaterials(materials, *recipe);
    // Looked up after the erasing, which can move the remaining heroes and leave an earlier
    // reference pointing elsewhere.
    auto& base = player.Hero(baseId);
    base.RevenantId = recipe->EvolutionId;
    player.Note("Fusion", 1, base.RevenantId);
    response.EvoTargets.push_back(Shown(player, base));
    std::ranges::move(player.GiveBack(CauseType::RevenantFusion, refund),
                      std::back_inserter(response.RewardData));
  }
}

void LockHero(Player& player, const Api::Hero::Lock::Request& request, Api::Hero::Lock::Response&) {
  auto& hero = player.Hero(request.TargetIdx);
  // Switches over, so the same call locks and unlocks, and a repeated one undoes the first.
  hero.IsLock = !hero.IsLock;
}

void ClaimStory(Player& player, const Api::Hero::ClaimRevenantStoryReward::Request& request,
                Api::Hero::ClaimRevenantStoryReward::Response& response) {
  auto& book = player.account.HeroBook;
  auto entry = std::ranges::find(book, request.RevenantGroupId, &RevenantStoryPacket::RevenantGroupId);
  Demand(entry != book.end(), ErrorCode::ERROR_NOT_FOUND_REVENANT);
  auto& story = Existing(RevenantStoryMaster::Get(request.StoryId), ErrorCode::ERROR_UNABLE_STORY);
  // The story has to belong to the hero group whose entry it will advance.
  Demand(story.CharKey == request.RevenantGroupId, ErrorCode::ERROR_UNABLE_STORY);
  // The book keeps just the latest story claimed, so whatever isn't above it counts as completed:
  // after 3, both 2 and 3 are refused.
  Demand(entry->StoryId < request.StoryId, ErrorCode::ERROR_ALREADY_COMPLETED_STORY);
  entry->StoryId = request.StoryId;
  response.RewardData = player.GiveSet(CauseType::CompleteStory, story.Reward);
}

}  // namespace

// A handler has to be added here to be reached; the server refuses calls it finds no answer for as
// not implemented.
void AddHeroAnswers(Answers& answers) {
  answers.Add(&GetHeroes);
  answers.Add(&GetBook);
  answers.Add(&LevelUpHero);
  answers.Add(&ResetHeroLevel);
  answers.Add(&Ascend);
  answers.Add(&Liberate);
  answers.Add(&EvolveHero);
  answers.Add(&LockHero);
  answers.Add(&ClaimStory);
}

}  // namespace Sandbox
