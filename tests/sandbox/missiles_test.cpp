#include "battle/skill_fight.h"
#include "master/missile_masters.h"
#include "sample_content.h"

// Whether the sample content's missiles reach whom they are meant for.
namespace Korvane {
namespace {

class SampleMissilesTest : public SkillFight {
 protected:
  void SetUp() override { UseSampleContent(); }
};

// A wide one touches the wall that whoever shoots it stands pressed to.
TEST_F(SampleMissilesTest, NoWallAlongsideStopsThem) {
  constexpr float bodyRadius = 0.4f;
  battle->MissileManager->InitializeAsync().Forget();
  AddBox(Layer::Wall, {bodyRadius + 0.51f, 0, 0}, {1, 3, 9}).SetTag(Tag::Wall);
  AddPost(Tag::Enemy, Layer::Enemy, 1.4f);
  bool hits = false;
  shooter->OnCreate.Subscribe([&](const Ptr<GoMissileBase>& missile) {
    missile->OnAttackEvent.Subscribe([&](auto&&...) { hits = true; }).AddTo(missile->Life());
  });
  int shots = 0;
  for (auto& missile : MissileMaster::GetList()) {
    if (missile->BulletType != "Linear") continue;
    ++shots;
    hits = false;
    Shoot(*missile);
    Loop::Run(0.5);
    EXPECT_TRUE(hits) << missile->MissileId;
    battle->MissileManager->ClearFieldMissile();
  }
  EXPECT_GT(shots, 20);
}

}  // namespace
}  // namespace Korvane
