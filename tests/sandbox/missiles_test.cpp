#include "battle/skill_fight.h"
#include "master/missile_masters.h"
#include "sample_content.h"

// Whether the sample content's missiles reach whom they are meant for.
namespace Korvane {
namespace {

class SampleMissilesTest : public SkillFight {
 protected:
  void SetUp() override {
    UseSampleContent();
    battle->MissileManager->InitializeAsync().Forget();
    AddBox(Layer::Wall, {0.91f, 0, 0}, {1, 3, 9}).SetTag(Tag::Wall);
    shooter->OnCreate.Subscribe([this](const Ptr<GoMissileBase>& missile) {
      missile->OnAttackEvent.Subscribe([this](auto&&...) { ++hits; }).AddTo(missile->Life());
    });
  }
  int hits = 0;
};

// Whoever shoots stands pressed to the wall, which a wide missile touches.
TEST_F(SampleMissilesTest, NoWallAlongsideStopsThem) {
  AddPost(Tag::Enemy, Layer::Enemy, 1.4f);
  int shots = 0;
  for (auto& missile : MissileMaster::GetList()) {
    if (missile->BulletType != "Linear") continue;
    ++shots;
    hits = 0;
    Shoot(*missile);
    Loop::Run(0.5);
    EXPECT_GT(hits, 0) << missile->MissileId;
    battle->MissileManager->ClearFieldMissile();
  }
  EXPECT_GT(shots, 20);
}

// Those of a tag skill set out to all sides, or from familiars that circle through the wall.
TEST_F(SampleMissilesTest, SeekersFindTheirWayOutOfAWall) {
  auto& enemy = AddPost(Tag::Enemy, Layer::Enemy, 4);
  struct {
    const char* Script;
    glm::vec3 From;
    int Count;
  } cases[] = {
      {"Tag_Finch_3", {0, 1, 0}, 6}, {"Tag_Tamsin", {0, 1, 0}, 4}, {"Tag_Pippa", {0.8f, 1, 0.7f}, 1}};
  for (auto& [script, from, count] : cases) {
    hits = 0;
    shooter
        ->ShootAsync(
            {.ShootPos = from,
             .MissileScript = std::make_shared<DataMissileScript>(script),
             .DamageParameter = std::make_shared<DamageParameter>(E_DamageType::TagSkill, 100, &owner),
             .Target = &enemy})
        .Forget();
    Loop::Run(3);
    EXPECT_EQ(hits, count) << script;
  }
}

}  // namespace
}  // namespace Korvane
