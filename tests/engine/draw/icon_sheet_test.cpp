/*
 * Checks the text format that maps names to icons, and the emoji that those icons are made of. A
 * sheet is parsed as a whole when it is constructed, and Find then looks up a recipe by name. One
 * test reads the sandbox's real sheet by a relative path, so it depends on the working directory.
 */
#include "engine/draw/icon_sheet.h"

#include "engine/core/text.h"
#include "engine/draw/emoji.h"
#include "engine/draw/painter.h"
#include "engine/io/files.h"
#include "engine_test.h"

namespace engine {
namespace {

TEST(IconSheet, WholeNamesGoBeforePatternsAndThoseInTheirOrder) {
  IconSheet sheet("# swords\nSword_* = 🗡\n*_Fire = 🔥\nSword_Old = Sword #FF0000 🕸 hue=90\n");
  // Both patterns fit Sword_Fire, and the earlier line wins.
  EXPECT_EQ(sheet.Find("Sword_Fire")->pictures.at(0).emoji, U'🗡');
  EXPECT_EQ(sheet.Find("Bow_Fire")->pictures.at(0).emoji, U'🔥');
  // Sword_* comes first and fits as well, yet the line with the whole name is taken. Its tint
  // belongs to the first picture and its hue to the second.
  auto& old = sheet.Find("Sword_Old")->pictures;
  EXPECT_EQ(old.at(0).tint, (Color{1, 0, 0}));
  EXPECT_EQ(old.at(1).hue, 90);
  EXPECT_EQ(sheet.Find("Bow"), nullptr);
  EXPECT_EQ(sheet.Find("SpriteAtlas/Atlas_Item/Bow_Fire"), nullptr) << "a path needs a line of its own";
}

TEST(IconSheet, NamesTheLineThatIsWrong) {
  // Each bad line is put third, after a comment and a good line, so comments count in the line
  // number. The last case is wrong only because A is already defined.
  for (auto [line, word] : {std::pair("B", "NAME"),
                            {"B = Sowrd", "Sowrd"},
                            {"B = hue=20", "hue=20"},
                            {"B = 🗡 hue=red", "hue=red"},
                            {"A = 🔥", "A"}})
    EXPECT_THAT([&] { IconSheet(std::string("# weapons\nA = 🗡\n") + line); },
                testing::ThrowsMessage<std::invalid_argument>(
                    testing::AllOf(testing::StartsWith("line 3: "), testing::HasSubstr(word))));
}

TEST(IconSheet, TheFontHasEveryPictureOfTheSandbox) {
  for (auto& line : Split(Files::Read("sandbox/content/Resources/Icons.txt").value(), '\n')) {
    if (line.starts_with('#')) continue;
    // Without an equals sign, find gives npos, and npos + 1 wraps to 0, so the whole line is
    // parsed.
    for (auto& picture : IconRecipe::Parse(line.substr(line.find('=') + 1)).pictures)
      EXPECT_TRUE(picture.sign || FindEmoji(picture.emoji, 20)) << line;
  }
}

TEST(Emoji, KeepsItsColoursUnlessTheyAreTurned) {
  auto middleOf = [](const Sprite& sprite) {
    Texture picture(64, 64);
    Painter(&picture, {64, 64}, Painter::ScreenView({64, 64})).Draw(sprite, {{0, 0}, {64, 64}}, Color::white);
    return picture.At(32, 32);
  };
  // The emoji itself serves as the asset's name; a turn by 120 degrees takes red to green.
  auto red = middleOf(*LoadAsset<Sprite>("🔴")), green = middleOf(*FindEmoji(U'🔴', 64, 120));
  EXPECT_GT(red.r, red.g + 0.5f);
  EXPECT_GT(green.g, green.r + 0.5f);
}

}  // namespace
}  // namespace engine
