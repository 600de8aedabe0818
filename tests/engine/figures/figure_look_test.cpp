#include "engine/figures/figure_look.h"

#include <gmock/gmock.h>

#include "engine/draw/stand_in.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

std::string LookOf(const char* name) { return ToJson(FigureLook::Of(name)); }

TEST(FigureLook, PicturesAndModelsOfACharacterAgree) {
  EXPECT_EQ(LookOf("SpriteAtlas/Atlas_CharacterPortrait/Icon_Luna"), LookOf("SingleAssets/Character/Luna"));
  EXPECT_EQ(LookOf("SpriteAtlas/Atlas_IconMonster/Icon_Thorn"), LookOf("Monster/Thorn"));
  for (auto* name : {"Atlas_IconEquipped/Hero_Luna", "Illust_Luna", "Spine/Character/Prefab/Spine_Luna",
                     "Atlas_SD/Icon_Luna_SD_001"})
    EXPECT_EQ(LookOf(name), LookOf("Luna")) << name;
  EXPECT_EQ(LookOf("Atlas_Battle/Mon_Thorn"), LookOf("Monster/Thorn"));
  EXPECT_NE(LookOf("Luna"), LookOf("Sera"));
  EXPECT_EQ(FigureLook::Of("Monster/CaveSlime").Kind, FigureKind::Slime);
}

TEST(FigureLook, AMistakeLosesOnlyTheLookItIsIn) {
  std::vector<std::string> mistakes;
  // G is no hex digit, so Luna's entry is reported and left out, while Sera's is kept.
  auto looks = FigureLook::ReadSheet(R"({"Luna": {"Skin": "#3040G0"}, "Sera": {"Kind": "Golem"}})",
                                     [&](auto& mistake) { mistakes.push_back(mistake); });
  EXPECT_EQ(looks.size(), 1u);
  EXPECT_EQ(looks["Sera"].Kind, FigureKind::Golem);
  EXPECT_THAT(mistakes, testing::ElementsAre(testing::StartsWith("Luna: ")));
}

// How many colours a stand-in has, roughly.
size_t ColorsOf(const std::string& path) {
  Texture picture(64, 64);
  {
    // The inner block ends the painter before the pixels are read.
    Painter painter(&picture, {64, 64}, Painter::ScreenView({64, 64}));
    painter.Draw(*Sprite::StandIn(path), {{0, 0}, {64, 64}}, Color::white);
  }
  std::set<int> colors;
  // Each channel falls into one of four steps, so near shades count as one: 200, 100, 30 gives 3 *
  // 16 + 1 * 4 + 0 = 52.
  for (auto& pixel : picture.Pixels()) colors.insert(pixel[0] / 64 * 16 + pixel[1] / 64 * 4 + pixel[2] / 64);
  return colors.size();
}

TEST(StandIn, EverythingShowsSomething) {
  for (auto* path :
       {"Atlas_CharacterPortrait/Icon_Luna", "Atlas_IconMonster/Icon_Bat", "Atlas_IconSkill/Icon_012",
        "Atlas_Common/Icon_Whatever", "Atlas_IconNum/ImgTxt_InNum07", "Atlas_WorldImg/Img_World01_1"})
    EXPECT_GE(ColorsOf(path), 4u) << path;
}

}  // namespace
}  // namespace engine
