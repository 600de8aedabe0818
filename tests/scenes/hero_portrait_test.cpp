/*
 * Asks for hero figures while the loader is set up for the path of one of them, Doran, and checks
 * that the last request decides who stands on the screen, whichever load ends first. The fixture
 * puts that loader into a static, which its destructor empties again. Requests are either awaited
 * with Get or left running with Forget; then the loop runs for a while and the tests look at the
 * figures that are there.
 */
#include "scenes/heroes/hero_portrait.h"

#include "engine/templates/scene_file.h"
#include "framework/data/assets/asset_services.h"
#include "scenes/team/sc_battle_ready_view.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/slow_loader.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

class PortraitPage final : public HeroPortraitView {
  COMPONENT(PortraitPage, HeroPortraitView)
 public:
  using HeroPortraitView::ShowPortraitAsync;
};
REGISTER_COMPONENT(PortraitPage);

class HeroPortraitTest : public InterfaceTest {
 protected:
  HeroPortraitTest() {
    AssetServices::Loader = std::make_shared<SlowLoader>("Spine/Character/Prefab/Spine_Doran");
    page._spineParent = Element("Figure", canvas);
    rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    constexpr int plainSword = 100'000;  // of who wears no weapon
    rows.Add<EquipMaster>({.id = plainSword, .Rarity = "R", .EquipType = "Weapon", .MaxLevel = 1});
    rows.Add<EquipWeaponMaster>({.id = plainSword, .WeaponType = "Sword", .AnimationType = "Common"});
  }
  ~HeroPortraitTest() override { AssetServices::Loader = nullptr; }

  // One id serves as hero, group and skin alike, so heroes with different ids share no row. The
  // figure is "Spine_" plus the name, which for "Doran" gives the end of the loader's path.
  HeroScreens::HeroPtr Hero(int id, std::string name) {
    rows.Add<HeroSkinMaster>({.id = id, .HeroGroupKey = id, .Spine = "Spine_" + name});
    rows.Add<RevenantMaster>({.id = id,
                              .GroupKey = id,
                              .Rarity = "SR",
                              .WeaponType = "Sword",
                              .MaxLevel = 9,
                              .TagSkill = "Dash",
                              .DefaultSkinId = id});
    UserCharacterEntity held{.Uid = id, .RevenantId = id, .Level = 1, .SkinId = id};
    return std::make_shared<UserCharacterModel>(held, HeroScreens::Pieces(7), nullptr);
  }

  MasterRows rows;
  // Members are built before the constructor's body runs, so that can already use the page and the
  // rows.
  PortraitPage& page = canvas->Add<PortraitPage>();
};

TEST_F(HeroPortraitTest, ThePageThatWasTurnedToLastStays) {
  auto aster = Hero(1, "Aster"), doran = Hero(2, "Doran");
  page.ShowPortraitAsync(aster, E_Scene::ScCharacterInfo).Get();
  page.ShowPortraitAsync(doran, E_Scene::ScCharacterInfo).Forget();
  // Aster is asked for again while Doran is still on his way. Doran's late arrival must neither
  // replace Aster nor stand beside him.
  page.ShowPortraitAsync(aster, E_Scene::ScCharacterInfo).Forget();
  Loop::Run(2);
  auto figures = page._spineParent->Children();
  ASSERT_EQ(figures.size(), 1u);
  EXPECT_EQ(figures[0]->Get<UICharacterSpineView>()->SpineName, "Spine_Aster");
}

TEST_F(HeroPortraitTest, NobodyStandsUnderTheNameOfOneWhoIsStillLoading) {
  page.ShowPortraitAsync(Hero(1, "Aster"), E_Scene::ScCharacterInfo).Get();
  page.ShowPortraitAsync(Hero(2, "Doran"), E_Scene::ScCharacterInfo).Forget();
  // Short enough that Doran isn't there yet, but Aster must already be gone.
  Loop::Run(0.5);
  EXPECT_TRUE(page._spineParent->Children().empty());
}

TEST_F(HeroPortraitTest, BothHeroesOfTheTeamThatWasChosenLastStandThere) {
  TempFolder files{"sandbox/content"};
  rows.Add<WorldMaster>({.World = 1, .WorldType = "Durirude", .NameKey = "Floor"});
  auto loading = LoadScene("ScBattleReady");
  Loop::Run(0.1);
  loading.Get();
  auto* view = Object::FindAll<ScBattleReadyView_New>(true).front();
  auto aster = Hero(1, "Aster"), doran = Hero(2, "Doran");
  // The first round has Doran in front, the second Aster. Neither is awaited, so the second starts
  // while figures of the first may still be loading.
  for (auto& members : {std::vector{doran, aster}, {aster, doran}}) {
    UserTeamModel team;
    team.Members = members;
    view->InitializeAsync(team, E_Scene::ScTowerSelect, WorldMaster::Get(1), members).Forget();
  }
  Loop::Run(3);
  EXPECT_EQ(view->_mainCharacterView->SpineView()->SpineName, "Spine_Aster");
  EXPECT_EQ(view->_subCharacterView->SpineView()->SpineName, "Spine_Doran");
  Scenes::Clear();
}

}  // namespace
}  // namespace Korvane
