/*
 * Plays a player who does what missions ask and then looks at their state in his account.
 * FinishAll goes through one mission table: DoOnce turns a mission's condition into calls until it
 * is no longer in progress, and then its reward is fetched. Fusing, liberating, levelling and
 * equipping use heroes and pieces that are granted just before. Within a test all calls act on the
 * same account, so what is done for one mission also counts for those after it.
 */
#include "api/adventure/adventure_endpoints.h"
#include "api/equip/equip_endpoints.h"
#include "api/gacha/gacha_endpoints.h"
#include "api/hero/hero_endpoints.h"
#include "api/karma/karma_endpoints.h"
#include "api/mission/mission_endpoints.h"
#include "engine/core/text.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "sample_player.h"

// The sandbox's own missions against its server: only the player's calls advance one.
namespace Sandbox {
namespace {

class SampleMissionsTest : public SamplePlayerTest {
 protected:
  // The id must be among the account's missions, as the result of find is dereferenced as it is.
  const MissionPacket& Mission(int id) const {
    return *std::ranges::find(account.Missions, id, &MissionPacket::MissionId);
  }
  MissionStateType StateOf(int missionId) const { return Mission(missionId).StateType; }

  template <class Master>
  void FinishAll() {
    // Bounds the rounds for one mission, so that a deed which doesn't advance it ends in a failed
    // assertion instead of an endless loop. Such a failure leaves only FinishAll; the test goes on
    // with the next table.
    constexpr int patience = 2000;
    ASSERT_FALSE(Master::GetList().empty());
    for (auto& mission : Master::GetList()) {
      SCOPED_TRACE(fmt::format("mission {}", mission->id));
      auto& condition = Existing(MissionCompleteConditionMaster::Get(mission->MissionCompleteConditionId));
      // A mission that earlier deeds have already completed skips the loop and only has its reward
      // fetched.
      for (int i = 0; i < patience && StateOf(mission->id) == MissionStateType::Progress; ++i)
        ASSERT_NO_THROW(DoOnce(condition));
      ASSERT_EQ(StateOf(mission->id), MissionStateType::Complete);
      EXPECT_FALSE(Call(Api::Mission::Reward::Request{.MissionIds = {mission->id}}).RewardData.empty());
    }
  }

  // What the mission's text asks of a player.
  void DoOnce(const MissionCompleteConditionMaster& condition) {
    constexpr int hardFloor = 10053, heroSummon = 1001;
    // Each condition type needs a branch below. One without any throws at the end, which
    // ASSERT_NO_THROW in FinishAll reports.
    std::string deed = condition.ConditionType;
    int hero = FromJsonToInt(condition.ConditionTypeValue, "TargetRevenantID");
    Supply();
    // A single fight on one floor serves all of these, since it kills, takes stamina and brings
    // experience together.
    if (deed == "Battle" || deed == "Kill" || deed == "KillBoss" || deed == "Stamina" ||
        deed == "AccountLevel")
      return Fight(hardFloor);
    if (deed == "TargetWorldClear")
      return Fight(FromJsonToInt(condition.ConditionTypeValue, "TargetWorldID"));
    if (deed == "Storehouse") return Fight(Existing(WorldMaster::First<&WorldMaster::WorldType>(deed)).World);
    // 0 means that the condition names no hero, so the first recipe in the table will do.
    if (deed == "Fusion")
      return FuseInto(hero != 0 ? hero : RevenantEvolutionMaster::GetList()[0]->EvolutionId);
    if (deed == "Liberation") return LiberateInto(Existing(RevenantMaster::Get(hero)));
    if (deed == "Karma") return BuyForKarma();
    if (deed == "Summon")
      Call(Api::Gacha::Buy::Request{.GachaId = heroSummon, .PlayCount = 1});
    else if (deed == "Adventure")
      Call(Api::Adventure::GetAdventureQuicklyReward::Request{.ActionType = SpecificActionType::Elixir});
    else if (deed == "HeroLevelUp")
      Call(Api::Hero::LevelUp::Request{.TargetIdx = NewHero(account.Heroes[0].RevenantId), .Count = 1});
    else if (deed == "EquipLevelUp")
      Call(Api::Equip::LevelUp::Request{.TargetIdx = NewPiece(), .Count = 1});
    else if (deed == "EquipHero")
      Equip(static_cast<EquipSlotType>(FromJsonToInt(condition.ConditionTypeValue, "CompleteValue")));
    else
      throw std::invalid_argument("no call does " + deed);
  }

  // Relies on Grant adding the new hero at the end of account.Heroes. Each deed gets a fresh one,
  // so repeating it neither uses up the player's own heroes nor runs into a highest level.
  int64_t NewHero(int id) {
    Grant(player, RewardType::Revenant, id, 1);
    return account.Heroes.back().RevenantIdx;
  }
  // Copies the kind of the first piece, so the account must have one.
  int64_t NewPiece() {
    Grant(player, RewardType::Equipment, account.Equipment[0].EquipmentId, 1);
    return account.Equipment.back().EquipmentIdx;
  }

  // The first hero wears each piece, and the slot comes from the request alone: the piece is of
  // the same kind whatever the slot.
  void Equip(EquipSlotType slot) {
    Call(Api::Equip::Change::Request{.RevenantIdx = account.Heroes[0].RevenantIdx,
                                     .EquipInfo = {{NewPiece(), slot}}});
  }

  void FuseInto(int heroId) {
    using Slot = RevenantEvoultionMaterialMaster;
    // The recipe is found by the hero that it results in; its RevenantId is the one to start from.
    auto& recipe = Existing(RevenantEvolutionMaster::First<&RevenantEvolutionMaster::EvolutionId>(heroId));
    RevenantEvolutionPacket fusion{.BaseRevenantIdx = static_cast<uint64_t>(NewHero(recipe.RevenantId))};
    for (auto& slot : Slot::Where<&Slot::MaterialGroup>(recipe.MaterialGroup)) {
      for (auto& hero : RevenantMaster::GetList()) {
        bool isOfItsKind = hero->Rarity == slot->Rarity && hero->Grade == slot->Grade &&
                           (slot->ElementType == "None" || hero->ElementType == slot->ElementType);
        // A RevenantId of -1 takes any hero of the slot's rarity and grade, and of its element
        // unless that is "None". Any other value takes just that hero. The first match is granted
        // and ends the search, so each slot gets one hero at most.
        if (slot->RevenantId == -1 ? !isOfItsKind : hero->id != slot->RevenantId) continue;
        fusion.MaterialIdxes.push_back(static_cast<uint64_t>(NewHero(hero->id)));
        break;
      }
    }
    Call(Api::Hero::RevenantEvolution::Request{.Data = {fusion}});
  }

  void LiberateInto(const RevenantMaster& goal) {
    using Hero = RevenantMaster;
    // Liberation raises the grade by one within the same group and rarity: for a goal of grade 4,
    // a hero of grade 3 is granted and liberated.
    auto before =
        Hero::First<&Hero::GroupKey, &Hero::Rarity, &Hero::Grade>(goal.GroupKey, goal.Rarity, goal.Grade - 1);
    Call(Api::Hero::RevenantLiberation::Request{.TargetIdx = NewHero(Existing(before).id)});
  }

  void BuyForKarma() {
    for (auto& product : Call(Api::Karma::Info::Request()).Products) {
      // Passes over products whose BoughtCount is 0 and buys the first other one, once. If all are
      // at 0 nothing is bought, and FinishAll tries again until its patience ends.
      if (product.BoughtCount == 0) continue;
      Call(Api::Karma::Buy::Request{.ProductId = product.ProductId, .PurchaseCount = 1});
      return;
    }
  }
};

TEST_F(SampleMissionsTest, EachCanBeFinishedAndPays) {
  FinishAll<GuideMissionMaster>();
  FinishAll<MissionMaster>();
  FinishAll<EventMissionMaster>();
  FinishAll<AchievementMaster>();
}

TEST_F(SampleMissionsTest, EnemiesCountWithBossesAndInALostRoom) {
  constexpr int defeatEnemies = 103, defeatBoss = 104;
  Call(Api::Battle::Ready::Request{.WorldId = 10011});
  Call(Api::Battle::Start::Request{.BattleRevenants = {{.RevenantIdx = account.Heroes[0].RevenantIdx,
                                                        .RevenantId = account.Heroes[0].RevenantId}}});
  // The battle is lost, yet its kills count: 7 enemies and 1 boss make 8 for the one mission, and
  // the boss alone completes the other.
  Call(Api::Battle::DefeatToBattle::Request{.BattleInfo = {.MonsterKillCount = 7, .BossKillCount = 1}});
  EXPECT_EQ(Mission(defeatEnemies).Value, 8);
  EXPECT_EQ(StateOf(defeatBoss), MissionStateType::Complete);
}

TEST_F(SampleMissionsTest, AHeroMustWearSoManyPiecesAtOnce) {
  constexpr int wearOne = 301, wearTwo = 306;
  // Takes off whatever the heroes wear at the start, which would otherwise count towards two
  // pieces.
  for (auto& piece : account.Equipment) piece.RevenantIdx = 0;
  Equip(EquipSlotType::Weapon);
  // The second weapon takes the place of the first, so two calls still leave one piece worn. Only
  // the hat makes it two.
  Equip(EquipSlotType::Weapon);
  EXPECT_EQ(StateOf(wearOne), MissionStateType::Complete);
  EXPECT_EQ(StateOf(wearTwo), MissionStateType::Progress);
  Equip(EquipSlotType::Hat);
  EXPECT_EQ(StateOf(wearTwo), MissionStateType::Complete);
}

TEST_F(SampleMissionsTest, AllStaminaCountsThatIsSpentAndStaysSpent) {
  constexpr int spendStamina = 108;
  Supply();
  // Read after Supply, so that nothing which that changes is mistaken for spending.
  int before = player.Ticket(AdmissionTicketType::Elixir).Amount;
  Call(Api::Adventure::GetAdventureQuicklyReward::Request{.ActionType = SpecificActionType::Elixir});
  Call(Api::Battle::Ready::Request{.WorldId = 10011});
  Call(Api::Battle::Ready::Request{.WorldId = 20011});  // the other one never began
  // The first Ready is followed by another instead of a Start. Were its stamina given back, the
  // amount would have fallen by less than the mission counted.
  EXPECT_EQ(Mission(spendStamina).Value, before - player.Ticket(AdmissionTicketType::Elixir).Amount);
}

}  // namespace
}  // namespace Sandbox
