/*
 * Runs the 3D character stage and the views that show it in an image, and looks at which models
 * stand under the stage's root, how they are turned and what they wear. The fixture fills the
 * global loader and the master rows first, since the heroes are built from those rows and their
 * models are loaded by prefab path. A load is either awaited through Finished or let go with
 * Forget, so that a later call can overtake it. Tests about such overtaking swap in a SlowLoader,
 * and time passes only where Loop is run.
 */
#include "battle/characters/character_attachers.h"
#include "battle/views/character_3d_view.h"
#include "battle/views/ui_3d_views.h"
#include "data/characters/data_character_enemy.h"
#include "data/equipment/data_equip_weapon.h"
#include "engine/io/files.h"
#include "engine/templates/plain.h"
#include "framework/data/assets/asset_services.h"
#include "support/interface_test.h"
#include "support/master_rows.h"
#include "support/slow_loader.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

// The members are built before the constructor body runs, so folder, rows and stage can be used
// there. stage refers to a component that lives in the scene, not in the fixture.
class CharacterViewsTest : public InterfaceTest {
 protected:
  CharacterViewsTest() {
    Files::SetFolders(folder / "data", "sandbox/content");
    AssetServices::Loader = std::make_shared<MultiAssetLoader>(std::vector<std::shared_ptr<IAssetLoader>>{
        std::make_shared<ResourcesAssetLoader>(), std::make_shared<ResourcesAssetLoader>(PlainTemplates())});
    // The key has to match the TagSkill of the heroes' rows, here and in the tests that add a
    // second hero.
    rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    rows.Add<RevenantMaster>({.id = 1, .Rarity = "N", .MaxLevel = 10, .Prefab = "Aster", .TagSkill = "Dash"});
    // The stage is made in code, so its root is set by hand. The tests read the models as the
    // children of this root.
    stage._characterRoot = Object::Create("Root", &stage.Host());
  }
  ~CharacterViewsTest() override {
    Scenes::Clear();
    // The loader is global and would outlive the test, along with any SlowLoader a test has put in
    // its place.
    AssetServices::Loader = nullptr;
  }

  // Makes new data from row 1 at each call, without equipment. Two calls therefore give the same
  // hero in two objects, which is how the tests ask for one hero twice.
  static Shared<DataCharacter> Hero() {
    return std::make_shared<DataCharacterHero>(RevenantMaster::Get(1), EquipList(), nullptr, 1, false);
  }
  // Runs 0.1 seconds and then takes the result without asking whether the task is done. It suits
  // loads that end within that time; slower ones are started with Forget and given their own
  // Loop::Run.
  template <class T>
  static auto Finished(Task<T> task) {
    Loop::Run(0.1);
    return task.Get();
  }
  // Puts a row into the equipment table and one into the weapon table under the same id, for hats
  // too, and then creates the piece. The rows come first because Create is told nothing of the
  // piece but its id.
  Shared<DataEquip> Piece(int id, std::string type, std::string prefab) {
    EquipMaster row{.id = id, .Rarity = "N", .Grade = 1, .EquipType = type};
    row.Prefab = prefab;
    rows.Add(row);
    rows.Add<EquipWeaponMaster>({.id = id, .WeaponType = "Sword", .AnimationType = "Common"});
    return DataEquip::Create(id, 1);
  }
  RawImage& NewImage() { return Element("Image", canvas, {0, 0}, {800, 800}).Add<RawImage>(); }

  TempFolder folder;
  MasterRows rows;
  Character3DView& stage = Object::Create("Stage").Add<Character3DView>();
};

TEST_F(CharacterViewsTest, ACharacterThatIsLetGoTurnsOnAndComesToRest) {
  auto& touchBox = NewImage();
  Finished(stage.InitializeAsync(Hero(), touchBox));
  auto center = CenterOf(touchBox.Host());
  // The drag goes 40 to the left and ends with a release. From there the character has to turn
  // more than 10 degrees further by itself within 3 seconds, and the second after that may not
  // move it at all.
  Drag(center, center - glm::vec2(40, 0));
  float released = stage.Character()->Angles().y;
  Loop::Run(3);
  float rest = stage.Character()->Angles().y;
  EXPECT_GT(rest, released + 10);
  Loop::Run(1);
  EXPECT_EQ(stage.Character()->Angles().y, rest);
}

// Linnet's animations have a file, which takes back at its start what it was told before.
TEST_F(CharacterViewsTest, AHeroWhoIsSwappedInMakesAnEntrance) {
  rows.Add<RevenantMaster>({.id = 2, .Rarity = "N", .MaxLevel = 10, .Prefab = "Linnet", .TagSkill = "Dash"});
  auto& touchBox = NewImage();
  for (int id : {1, 2}) {
    auto hero = std::make_shared<DataCharacterHero>(RevenantMaster::Get(id), EquipList(), nullptr, 1, false);
    // The last argument asks for the entrance. Hero 1 comes onto an empty stage and hero 2 takes
    // his place, so both ways in are covered.
    Finished(stage.InitializeAsync(hero, touchBox, false, true));
    // Together with the 0.1 seconds in Finished, the clip is read 0.2 seconds after the call, when
    // an animator that starts late and forgets its orders would already be back in another clip.
    Loop::Run(0.1);
    std::string clip(stage.Character()->GetInChildren<Animator>()->CurrentClip()->Name());
    EXPECT_TRUE(clip.ends_with("Swap")) << id << " plays " << clip;
  }
}

// Scale and height are set on the root, which stays when the characters change. What the enemy's
// row put there has to be undone for the hero, or he would stand at half size.
TEST_F(CharacterViewsTest, AHeroDoesNotKeepTheSizeOfTheEnemyBefore) {
  EnemyMaster giant{.Key = "Giant"};
  giant.Prefab = "Giant";
  giant.PosY = 2;
  giant.CameraScale = 0.5f;
  rows.Add(giant);
  Finished(stage.InitializeAsync(std::make_shared<DataCharacterEnemy>(EnemyMaster::Get("Giant"), 1)));
  EXPECT_EQ(stage._characterRoot->LocalScale().x, 0.5f);
  Finished(stage.InitializeAsync(Hero()));
  EXPECT_EQ(stage._characterRoot->LocalScale().x, 1);
  EXPECT_EQ(stage._characterRoot->LocalPosition().y, 0);
}

TEST_F(CharacterViewsTest, AHeroIsSeenWhileHeChangesHisClothes) {
  Finished(stage.InitializeAsync(Hero()));
  stage.InitializeAsync(Hero()).Forget();
  for (int frame = 0; frame < 10; ++frame, Loop::Frame()) {
    auto models = stage._characterRoot->Children();
    // The old and the new model may both be children for a while, so the active ones are counted
    // and not the children. None would be a flicker, two would be a double.
    EXPECT_EQ(std::ranges::count_if(models, [](auto& model) { return model->ActiveSelf(); }), 1) << frame;
  }
  // An angle set by hand passes to the next model of the same hero, so a change of clothes does
  // not turn him back. With the swap argument the angle starts at 0 again.
  stage.Character()->SetAngles({0, 120, 0});
  Finished(stage.InitializeAsync(Hero()));
  EXPECT_NEAR(stage.Character()->Angles().y, 120, 0.1);
  Finished(stage.InitializeAsync(Hero(), nullptr, false, true));
  EXPECT_NEAR(stage.Character()->Angles().y, 0, 0.1) << "who is swapped in faces front";
}

// He asks for other pieces, whose model takes a second; what follows comes before it is there.
TEST_F(CharacterViewsTest, WhoStillChangesHisClothesNeitherVanishesNorStaysBesideTheNext) {
  rows.Add<RevenantMaster>({.id = 2, .Rarity = "N", .MaxLevel = 10, .Prefab = "Linnet", .TagSkill = "Dash"});
  auto next = std::make_shared<DataCharacterHero>(RevenantMaster::Get(2), EquipList(), nullptr, 1, false);
  // Names the active models, with a space after each, so an empty string means that nobody is
  // visible.
  auto seen = [&] {
    std::string names;
    for (auto& model : stage._characterRoot->Children())
      if (model->ActiveSelf()) names += model->Name() + " ";
    return names;
  };
  struct {
    std::function<void()> follows;
    std::string seen;
  } cases[] = {{[&] { stage.InitializeAsync(Hero()).Forget(); }, "Aster "},
               {[&] { stage.InitializeAsync(next).Forget(); }, "Linnet "},
               {[&] { stage.RemoveCharacter(); }, ""}};
  for (auto& [follows, expected] : cases) {
    // The case before has left its slow loader in place, and Finished below needs a model within
    // 0.1 seconds.
    AssetServices::Loader = std::make_shared<SlowLoader>("");
    Finished(stage.InitializeAsync(Hero()));
    AssetServices::Loader = std::make_shared<SlowLoader>(Hero()->GetPrefabPath());
    // Counted from here, the checks come at 0.5, 0.7, 1.2 and 2.2 seconds. The slow model arrives
    // at about 1, so the third check shows whether an outdated load still puts its model on the
    // stage. In the first case the second request starts at 0.5 and ends at about 1.5, before the
    // last check.
    stage.InitializeAsync(Hero()).Forget();
    Loop::Run(0.5);
    EXPECT_EQ(seen(), "Aster ");
    follows();
    Loop::Run(0.2);
    EXPECT_EQ(seen(), expected);
    Loop::Run(0.5);
    EXPECT_EQ(seen(), expected) << "the first has been loaded";
    Loop::Run(1);
    EXPECT_EQ(seen(), expected);
  }
}

TEST_F(CharacterViewsTest, OfTwoHeroesInARowOnlyTheSecondStandsThere) {
  rows.Add<RevenantMaster>({.id = 2, .Rarity = "N", .MaxLevel = 10, .Prefab = "Linnet", .TagSkill = "Dash"});
  auto hero = [](int id) {
    return std::make_shared<DataCharacterHero>(RevenantMaster::Get(id), EquipList(), nullptr, 1, false);
  };
  auto& touchBox = NewImage();
  for (int slow : {0, 1, 2}) {
    // With 1 the first hero's model is the late one, so the outdated load ends last; with 2 it is
    // the second hero's. The 2 seconds below leave room for both.
    AssetServices::Loader = std::make_shared<SlowLoader>(slow > 0 ? hero(slow)->GetPrefabPath() : "");
    stage.InitializeAsync(hero(1), touchBox).Forget();
    stage.InitializeAsync(hero(2), touchBox).Forget();
    Loop::Run(2);
    auto models = stage._characterRoot->Children();
    ASSERT_EQ(models.size(), 1u) << slow;
    EXPECT_TRUE(models[0]->ActiveSelf()) << slow;
    EXPECT_TRUE(models[0]->Name().starts_with("Linnet")) << models[0]->Name();
    auto center = CenterOf(touchBox.Host());
    // The pointer stays down, so no turning on after a release blurs the number. A drag of 10
    // gives 10 degrees; if both calls had hooked themselves to the touch box, it would be 20.
    Drag(center, center - glm::vec2(10, 0), 1, false);
    EXPECT_NEAR(models[0]->Angles().y, 10, 0.1) << "turns twice as fast";
    // Ends the drag left open above, before the next round uses the same touch box.
    Pointer(Kind::PointerUp, center);
  }
}

TEST_F(CharacterViewsTest, AnEffectOfAClipShowsForTwoSecondsToThoseWhoWearItsPiece) {
  Finished(stage.InitializeAsync(Hero()));
  auto& model = *stage.Character();
  auto& effects = model.GetInChildren<CharacterAnimation>()->OnEffectEvent;
  int parts = model.ChildCount();
  // The hero wears nothing, so an effect tied to piece 77 has nobody to show on. Of the two
  // effects only the second adds a child, which makes parts + 1.
  effects.Publish({.Name = "Sparkle", .EquipKey = 77});
  effects.Publish({.Name = "Sparkle", .Position = E_CharacterPosition::Top});
  Loop::Run(1.8);
  ASSERT_EQ(model.ChildCount(), parts + 1);
  // The effect is appended behind the existing children, so its index is the old count.
  EXPECT_GT(model.Child(parts).Position().y, 1);
  Loop::Run(0.4);
  EXPECT_EQ(model.ChildCount(), parts);
}

TEST_F(CharacterViewsTest, WhoStillChangesHisClothesMayPlayAClipWithAnEffect) {
  Finished(stage.InitializeAsync(Hero()));
  // This event belongs to the model now standing there. It is published while the next model is
  // still loading, when looking for the animation on the wrong model would leave the message in
  // the log.
  auto& effects = stage.Character()->GetInChildren<CharacterAnimation>()->OnEffectEvent;
  AssetServices::Loader = std::make_shared<SlowLoader>(Hero()->GetPrefabPath());
  stage.InitializeAsync(Hero()).Forget();
  effects.Publish({.Name = "Sparkle"});
  Loop::Run(0.1);
  EXPECT_FALSE(Logged("no CharacterAnimation here"));
}

TEST_F(CharacterViewsTest, StagesStandApartAndGoWithTheirImages) {
  auto &first = NewImage(), &second = NewImage();
  // Stages are set 100 apart along x, so that one camera does not see the neighbour's character.
  // The second stands at -200; once the first is gone and a third is made, it moves up to -100 and
  // the third takes -200.
  auto gone = Finished(Create3dViewAsync(first, Hero()));
  auto kept = Finished(Create3dViewAsync(second, Hero()));
  EXPECT_EQ(kept->Host().Position().x, -200);
  EXPECT_EQ(second.texture.Get(), kept->RenderCamera()->target.get());
  first.Host().Destroy();
  Loop::Run(0.1);
  // The stage goes with its image, and the pointer to it then tests as false.
  EXPECT_FALSE(gone);
  auto third = Finished(Create3dViewAsync(NewImage(), Hero(), nullptr, false, true));
  EXPECT_EQ(kept->Host().Position().x, -100);
  EXPECT_EQ(third->Host().Position().x, -200);
}

TEST_F(CharacterViewsTest, WhatAHeroPutsOnIsSeenByTheStagesCamera) {
  auto sword = std::dynamic_pointer_cast<DataEquipWeapon>(Piece(5, "Weapon", "Sword_01"));
  auto hat = Piece(6, "Hat", "Hat_01");
  auto view = Finished(Create3dViewAsync(NewImage(), Hero()));
  Finished(view->ChangeWeaponAsync(sword, false));
  Finished(view->ChangeHatAsync(hat));
  auto& model = *view->MainCharacter();
  // Kept as a pointer of its own, since CurrentHat cannot tell later whether the old hat is really
  // gone.
  auto worn = model.Get<CharacterHatAttacher>()->CurrentHat;
  for (auto& piece : {model.Get<CharacterWeaponAttacher>()->Weapon, worn}) {
    // Without this check a piece that failed to load would be dereferenced in the next line.
    ASSERT_TRUE(piece);
    EXPECT_EQ(piece->Layer(), Layer::UICharacter);
  }
  Finished(view->ChangeHatAsync(nullptr));
  Loop::Frame();
  EXPECT_FALSE(worn);
}

TEST_F(CharacterViewsTest, ATapSelectsAndAFlickCancels) {
  auto& image = NewImage();
  auto view = Finished(Create3dViewAsync(image, Hero()));
  std::string heard;
  view->OnSelect().Subscribe([&] { heard += "select "; }).AddTo(*view);
  view->OnCancel().Subscribe([&] { heard += "cancel "; }).AddTo(*view);
  auto center = CenterOf(image.Host());
  Tap(center);
  Drag(center, center + glm::vec2(200, 0));
  // From here on the view ignores gestures, taps included, so the third one adds nothing to what
  // was heard.
  view->IsDraggable = false;
  Tap(center);
  EXPECT_EQ(heard, "select cancel ");
}

}  // namespace
}  // namespace Korvane
