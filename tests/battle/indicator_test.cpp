/*
 * Checks the mark that points from the screen's edge to a thing out of the camera's sight: first
 * on an indicator driven by hand, which is switched off and removed, then on the one an enemy
 * brings along. The mark and its arrow are built asleep and stored as a template, which must be
 * registered before an indicator asks for it by name.
 */
#include "battle/rules/field_indicator.h"

#include "battle/hud/battle_ui.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/image.h"
#include "support/battle_test.h"

namespace Korvane {
namespace {

TEST_F(BattleTest, AnIndicatorPointsToWhatIsOutOfSight) {
  Screen::SetSize({1080, 1920});
  auto& camera = Object::Create("Camera").Add<Camera>();
  // With size as half the height, the view reaches 10 units up and 10 * 1080 / 1920 = 5.6 units
  // aside, so x = 3 is in sight and x = 9 is not.
  camera.size = 10;
  camera.Host().SetPosition({0, 20, 0});
  camera.Host().SetAngles({90, 0, 0});
  auto& canvas = Object::Create("Canvas").Add<Canvas>();
  auto& ui = canvas.Host().Add<BattleUI>();
  ui._canvas = canvas;
  battle->UI = ui;
  battle->Util = std::make_shared<BattleUtil>(&camera, nullptr);
  auto mark = Object::CreateAsleep("Mark");
  mark->Add<Rectangle>().sizeDelta = {100, 100};
  auto arrow = Object::CreateAsleep("Arrow");
  arrow->Add<Rectangle>();
  arrow->SetLocalPosition({0, 40, 0});
  mark->AddAsleep(arrow);
  assets.Add("Prefabs/UI/Mark", std::make_shared<Template>(mark));

  auto& slime = Object::Create("Slime");
  auto& indicator = slime.Add<FieldIndicator>();
  indicator.Initialize("Mark", 0.02f, 0.04f);
  indicator.Activate(true);
  auto* shown = &canvas.Host().Child(0);
  auto isShownAt = [&](glm::vec3 place) {
    slime.SetPosition(place);
    Loop::Run(0.1);
    return shown->ActiveSelf();
  };
  EXPECT_FALSE(isShownAt({3, 0, 3}));
  EXPECT_TRUE(isShownAt({9, 0, 0}));
  // The right edge is at 1080, and half the mark's width of 100 is kept free.
  EXPECT_NEAR(shown->Position().x, 1030, 1);  // stays on the screen
  EXPECT_NEAR(shown->Find("Arrow")->Up().x, 1, 0.01f);
  indicator.Activate(false);
  EXPECT_FALSE(shown->ActiveSelf());
  indicator.Activate(true);
  // Switched on again first, so that it is the removal that keeps the mark hidden.
  indicator.RemoveIndicator();
  EXPECT_FALSE(isShownAt({9, 0, 0}));

  // An enemy's goes with him, whatever he dies of.
  assets.Add("Prefabs/UI/EnemyIndicator", std::make_shared<Template>(mark));
  auto& enemy = AddEnemy("Slime", {9, 0, 0});
  Loop::Run(0.1);
  auto* pointer = &canvas.Host().Child(0);
  EXPECT_TRUE(pointer->ActiveSelf());
  enemy.EndLife();
  Loop::Run(0.1);
  EXPECT_FALSE(pointer->ActiveSelf());
}

}  // namespace
}  // namespace Korvane
