/*
 * Makes objects from templates and checks that they have what the game reaches for: a weapon slot
 * and an animator on heroes, something visible on monsters, pets and effects. Sizes are compared
 * with a small tolerance, as they come from posed parts. The test runs the frames itself, so a
 * movement is measured over a fixed number of them.
 */
#include "engine/anim/animator.h"
#include "engine/draw/camera.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/screen.h"
#include "engine/figures/figure.h"
#include "engine/templates/plain.h"
#include "engine_test.h"

namespace engine {
namespace {

class PlainModelsTest : public EngineTest {};

TEST_F(PlainModelsTest, HeroesCanBeArmedAndAnimated) {
  auto& hero = Instantiate(*LoadTemplate("SingleAssets/Character/Luna"));
  auto* root = hero.Find("CharacterRoot");
  ASSERT_TRUE(root && root->Find("fc_weapon_root/sword"));
  EXPECT_TRUE(root->Child(0).Get<Animator>());
  EXPECT_NEAR(root->Find("Bip001 HeadNub")->Position().y, 1.8f, 0.01f);
  auto* figure = root->GetInChildren<Figure>();
  EXPECT_NEAR(figure->WorldBounds().Size().y, 1.8f, 0.01f);

  // It strikes out with its sword.
  auto* sword =
      &Instantiate(*LoadTemplate("SingleAssets/EquipWeapon/Sword_01"), root->Find("fc_weapon_root/sword"));
  Loop::Frame();
  // The sword hangs in the hero's weapon slot and moves with it. The farthest point is kept over
  // all 90 frames, since the arm may be back by the last one.
  float before = sword->Position().z, farthest = before;
  root->Child(0).Get<Animator>()->SetTrigger("Attack");
  for (int i = 0; i < 90; ++i) {
    Loop::Frame();
    farthest = std::max(farthest, sword->Position().z);
  }
  EXPECT_GT(farthest, before + 0.2f);
}

TEST_F(PlainModelsTest, EveryMonsterPetAndEffectHasOne) {
  for (auto* path : {"Monster/Slime_01", "SingleAssets/Pet/Cat", "EquipHat/Top/Luna", "Effect/Missile/Arrow",
                     "Spine/Character/Prefab/Luna"})
    EXPECT_TRUE(LoadTemplate(path)->Original().GetInChildren<Visual>(true)) << path;
  auto& effect = Instantiate(*LoadTemplate("Effect/Common/vfx_hit_01"));
  EXPECT_GT(effect.Get<ParticleSystem>()->ParticleCount(), 0);
  // Slime_01 exists under Monster, but the folder counts too, so the answer is null.
  EXPECT_EQ(LoadTemplate("Nowhere/Slime_01"), nullptr);
}

}  // namespace
}  // namespace engine
