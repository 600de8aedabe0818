/*
 * Checks the rules of fusion against master rows made by hand. Bases tells which uids can be the
 * base of a fusion, Propose picks whole sets up to a limit, and Preview builds the hero that would
 * come out. Bag and Heroes number what they make from 1 in the order given, so an expected uid is
 * also a position in the test's list. The rows have to be added before a model is made from them.
 */
#include "popups/workroom/fusion_rules.h"

#include "engine_test.h"
#include "support/master_rows.h"
#include "userdata/heroes/user_character_use_case.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using FusedSets = std::vector<std::vector<int64_t>>;  // the base's uid, then the materials'

// Serves pieces and heroes alike, as both kinds of set have a Base and Materials. A base 2 with
// the material 1 becomes {2, 1}.
template <class Batch>
FusedSets UidsOf(const Batch& batch) {
  FusedSets sets;
  for (auto& set : batch) {
    sets.push_back({set.Base->Uid});
    for (auto& material : set.Materials) sets.back().push_back(material->Uid);
  }
  return sets;
}

class FusionRulesTest : public EngineTest {
 protected:
  // The ids carry the data of their rows: the tens are the group and the ones are the grade, so
  // UR4 = 34 is group 3, grade 4. The order counts too, since the constructor gives ids below SR1
  // the rarity N, those below UR4 SR and the rest UR. A new id has to fit both.
  enum Id { N1 = 11, N2, N3, SR1 = 21, SR2, UR4 = 34, UR5, UR6 };
  // The cases fill this by position: {N1, true} is locked, {N1, false, true} is worn and {N1,
  // false, false, 5} has level 5.
  struct Piece {
    int id;
    bool isLocked = false, isWorn = false;
    int level = 1;
  };

  FusionRulesTest() {
    _rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    _rows.Add<EquipMaster>({.id = 100000, .EquipType = "Weapon"});  // the sword of a hero who wears none
    _rows.Add<EquipWeaponMaster>({.id = 100000, .WeaponType = "Sword", .AnimationType = "Common"});
    for (int id : {N1, N2, N3, SR1, SR2, UR4, UR5, UR6})
      _rows.Add<EquipMaster>({.id = id,
                              .GroupKey = id / 10,
                              .Rarity = id < SR1   ? "N"
                                        : id < UR4 ? "SR"
                                                   : "UR",
                              .Grade = id % 10,
                              .EquipType = "Hat"});
  }
  // Their uids count from 1.
  static HeldEquips Bag(const std::vector<Piece>& pieces) {
    HeldEquips bag;
    for (auto& piece : pieces) {
      auto& model = bag.emplace_back(UserEquipUseCase().GetDefaultModel(piece.id, piece.level));
      // The model is already in the bag here, so the first one gets 1.
      model->Uid = std::ssize(bag);
      model->Lock(piece.isLocked);
      // The flag turns into an index: 1 for a worn piece, 0 for one that nobody wears.
      model->SetRevenantIdx(piece.isWorn);
    }
    return bag;
  }
  static FusionHeroes Heroes(const std::vector<int>& ids) {
    FusionHeroes heroes;
    for (int id : ids) {
      heroes.push_back(UserCharacterUseCase().GetDefaultModel(id));
      heroes.back()->Uid = std::ssize(heroes);
    }
    return heroes;
  }
  // One id serves as hero, group, evolution and material group, so a recipe is found by its hero's
  // id. Each pair in the recipe asks for one hero; -1 accepts any hero and "None" any element.
  // Without a recipe no evolution row is added, and the hero can only be material.
  void AddHero(int id, const char* element, std::vector<std::pair<int, const char*>> recipe = {}) {
    RevenantMaster hero;
    hero.id = hero.GroupKey = id;
    hero.Rarity = "R";
    hero.Grade = 1;
    hero.ElementType = element;
    hero.WeaponType = "Sword";
    hero.TagSkill = "Dash";
    hero.MaxLevel = 10;
    _rows.Add(hero);
    if (!recipe.empty())
      _rows.Add<RevenantEvolutionMaster>({.id = id, .RevenantId = id, .MaterialGroup = id});
    // The counter runs on across calls, so the material rows of several heroes don't share an id.
    for (auto [asked, askedElement] : recipe)
      _rows.Add<RevenantEvoultionMaterialMaster>({.id = ++_lastRow,
                                                  .MaterialGroup = id,
                                                  .RevenantId = asked,
                                                  .ElementType = askedElement,
                                                  .Rarity = "R",
                                                  .Grade = 1});
  }

  // The account is shared by all tests, and some of them set a team, equipment or heroes in it.
  ~FusionRulesTest() override { RepositoryMain::Reset(); }

  MasterRows _rows;
  int _lastRow = 0;
};

TEST_F(FusionRulesTest, PiecesAreBasesAndAreProposedByTheirMaterials) {
  struct Case {
    const char* what;
    std::vector<Piece> bag;
    std::set<int64_t> bases;
    FusedSets proposed;
  };
  // In the case of the trained piece all three may be bases, but the one at level 5 is proposed as
  // the base and takes the one at level 1, while level 2 is left over. A worn piece still makes
  // the other a base, as it can be chosen by hand, but no proposal takes it.
  for (auto& [what, bag, bases, proposed] : std::vector<Case>{
           {"only a first grade is material", {{N2}, {N2}}, {}, {}},
           {"a skipped piece is material later", {{N1}, {N2}}, {2}, {{2, 1}}},
           {"a trained piece is spared",
            {{N1}, {N1, false, false, 5}, {N1, false, false, 2}},
            {1, 2, 3},
            {{2, 1}}},
           {"no piece is used twice", {{N2}, {N1}, {N1}}, {1, 2, 3}, {{1, 2}}},
           {"a locked piece is a base only", {{N1}, {N1, true}}, {2}, {{2, 1}}},
           {"a worn one is never proposed", {{N2}, {N1, false, true}}, {1}, {}},
           {"the last of its group can't rise", {{N3}, {N1}}, {}, {}},
           {"SR takes two of its own grade", {{SR1}, {SR1}, {SR2}}, {}, {}},
           {"and is fused by hand only", {{SR1}, {SR1}, {SR1}}, {1, 2, 3}, {}},
           {"UR ends at its fifth grade", {{UR5}, {UR5}, {UR5}, {UR4}, {UR4}, {UR4}}, {4, 5, 6}, {}}}) {
    EXPECT_EQ(EquipFusion::Bases(Bag(bag)), bases) << what;
    EXPECT_EQ(UidsOf(EquipFusion::Propose(Bag(bag), 10)), proposed) << what;
  }
  auto many = Bag(std::vector<Piece>(10, {N1}));
  // Ten equal pieces would make five pairs, so 3 is the limit at work. A limit of 0 still gives
  // one set.
  EXPECT_EQ(EquipFusion::Propose(many, 3).size(), 3u);
  EXPECT_EQ(EquipFusion::Propose(many, 0).size(), 1u);
}

TEST_F(FusionRulesTest, EachRowOfARecipeTakesAHeroOfItsOwn) {
  AddHero(1, "Fire");
  AddHero(2, "Water");
  AddHero(3, "Lightning", {{1, "Fire"}, {2, "Water"}});
  AddHero(4, "Lightning", {{-1, "None"}, {-1, "Fire"}});

  // The second hero 1 can't stand in for the missing hero 2.
  EXPECT_THAT(HeroFusion::Bases(Heroes({3, 1, 1})), ElementsAre());
  EXPECT_THAT(HeroFusion::Propose(Heroes({3, 1, 1}), 10), ElementsAre());
  // The uids 2 and 3 are both hero 1 and the first is taken. The other hero 3, uid 5, gets no set
  // because the only hero 2 is used up.
  EXPECT_EQ(UidsOf(HeroFusion::Propose(Heroes({3, 1, 1, 2, 3}), 10)), (FusedSets{{1, 2, 4}}));
  // The open row would accept either hero. It must leave the Fire one to the second row, or the
  // recipe would fail although it can be met.
  EXPECT_THAT(HeroFusion::Bases(Heroes({4, 1, 2})), ElementsAre(1));
  EXPECT_THAT(HeroFusion::Bases(Heroes({4, 2, 2})), ElementsAre());
  EXPECT_THAT(HeroFusion::Bases(Heroes({4, 1})), ElementsAre());

  auto trained = Heroes({3, 1, 1, 2});
  trained[0]->UpdateLevel(6);
  // The material at level 5 is passed over for its untrained twin, uid 3. The level of the base
  // itself doesn't hinder the proposal.
  trained[1]->UpdateLevel(5);
  EXPECT_EQ(UidsOf(HeroFusion::Propose(trained, 10)), (FusedSets{{1, 3, 4}})) << "he is spared";

  auto locked = Heroes({3, 1, 2});
  locked[2]->Lock(true);
  // Unlike a locked piece, a locked hero still lets the other be a base, but he is kept out of
  // proposals.
  EXPECT_THAT(HeroFusion::Bases(locked), ElementsAre(1));
  EXPECT_THAT(HeroFusion::Propose(locked, 10), ElementsAre());

  auto fighting = Heroes({3, 1, 2});
  RepositoryMain::Instance().Team.Set({{.Id = 1, .Members = {3}}});
  EXPECT_THAT(HeroFusion::Propose(fighting, 10), ElementsAre()) << "the team loses nobody";
}

TEST_F(FusionRulesTest, AHeroIsShownFusedWithWhatHeWearsHimself) {
  AddHero(2, "Fire");
  AddHero(1, "Fire");
  // Added by hand because AddHero leaves EvolutionId unset, and Preview needs it to know what hero
  // 1 becomes.
  _rows.Add<RevenantEvolutionMaster>({.id = 1, .RevenantId = 1, .MaterialGroup = 1, .EvolutionId = 2});
  _rows.Add<EquipMaster>({.id = 50, .Rarity = "N", .Grade = 1, .EquipType = "Armor", .HpMin = 50});
  auto& account = RepositoryMain::Instance();
  account.Equip.Set({{.Uid = 900, .EquipId = 50}, {.Uid = 901, .EquipId = 50}, {.Uid = 902, .EquipId = 50}});
  account.Character.Set({{.Uid = 7, .RevenantId = 1, .Level = 5, .Equips = {0, 900}},
                         {.Uid = 8, .RevenantId = 2, .Level = 1, .Equips = {0, 901, 902}}});
  auto fused = HeroFusion::Preview(*UserCharacterUseCase().GetModel(7));
  EXPECT_EQ(2, fused->HeroId());
  EXPECT_EQ(5, fused->Level);
  // Only the armor 900 of hero 7 may count. The two that hero 8 wears would give 100, although he
  // is already what hero 7 turns into.
  EXPECT_EQ(50, fused->DataCharacter->Hp());
}

}  // namespace
}  // namespace Korvane
