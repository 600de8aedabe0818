/*
 * Checks how tagged text becomes letters with looks, and how those letters are laid out in a box.
 * ReadTags and ReadPlain yield the letters, while TextLayout::Build goes from a string to placed
 * and sized ones. TextOf and LinesOf turn either result back into strings, so that the tests can
 * compare plain text.
 */
#include <gmock/gmock.h>

#include "engine/draw/text_layout.h"
#include "engine/draw/text_tags.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

std::string TextOf(const RecycledVector<TaggedLetter>& letters) {
  std::string text;
  for (auto& letter : letters) text += ToUtf8(letter.code);
  return text;
}

// The lines as they stand, top to bottom.
std::vector<std::string> LinesOf(const TextLayout& layout) {
  std::vector<std::string> lines;
  // Higher than any letter, so the first one opens a line and back() has something to return.
  float height = 1e9f;
  for (auto& letter : layout.Letters()) {
    // Letters without a size aren't shown; an empty line therefore leaves no trace in the result.
    if (letter.size <= 0) continue;
    // Places fall from line to line. A drop of up to 1 still counts as the same line.
    if (letter.place.y < height - 1) lines.emplace_back();
    height = letter.place.y;
    lines.back() += ToUtf8(letter.code);
  }
  return lines;
}

TEST(TextTags, OnlyTagsVanish) {
  TextStyle::Define("Known", {.Scale = 2});
  // A known tag vanishes even if its value is nonsense, and so does the misspelt closing tag.
  // Angle brackets around other words, or standing alone, are text and stay.
  struct {
    const char *text, *shown;
  } cases[] = {
      {"<color=#D2292D>a</color>b", "ab"},
      {"<#65CA36>a</color>", "a"},
      {"<style=Known>a</style><style=Unknown>b</style>", "ab"},
      {"<style=noneMax>3</sylte>/5", "3/5"},
      {"<color=nonsense>a", "a"},
      {"a<br>b", "a\nb"},
      {"1 < 2 > 0, <3", "1 < 2 > 0, <3"},
      {"<Gloomrift> <스킬> <", "<Gloomrift> <스킬> <"},
      {"체력 漢字 é", "체력 漢字 é"},
  };
  for (auto& [text, shown] : cases) EXPECT_EQ(TextOf(ReadTags(text, {})), shown);
  EXPECT_EQ(TextOf(ReadPlain("<b>a</b>", {})), "<b>a</b>");
}

TEST(TextTags, TheThemeNamesColorsAndStyles) {
  TempFolder folder;
  // The style refers to a colour that is defined only after it, so the order within the theme
  // doesn't matter.
  Files::Write(Files::ShippedFolder() + "/Resources/Theme.json",
               R"({"textStyles": {"Loud": {"color": "danger", "scale": 2}}, "colors": {"danger": "#F00"}})");
  auto letters = ReadTags("<style=Loud>a</style><color=danger>b", {.size = 10});
  // The style's scale of 2 works on the given size: 10 becomes 20.
  EXPECT_EQ(letters[0].looks.size, 20);
  EXPECT_EQ(letters[0].looks.color, Color::red);
  EXPECT_EQ(letters[1].looks.color, Color::red);
}

TEST(TextTags, ClosingRestoresWhatWasBefore) {
  TextStyle::Define("Lack", {.Color = Color::red, .Scale = 0.5f, .Bold = true});
  // The letters a to f have the indices 0 to 5. Closing the size also ends the colour opened
  // within it, so the later closing colour tag finds nothing to close.
  auto letters =
      ReadTags("a<size=20>b<color=blue>c</size>d</color><size=150%>e</size><style=Lack>f", {.size = 40});
  auto looks = [&](size_t i) { return letters[i].looks; };
  EXPECT_EQ(looks(1).size, 20);
  EXPECT_EQ(looks(2).color, Color::blue);
  EXPECT_EQ(looks(3).size, 40);
  EXPECT_FALSE(looks(3).hasColor);  // opened inside what ended
  // 150% of the outer 40, not of the 20 that was closed before.
  EXPECT_EQ(looks(4).size, 60);
  // The style halves the 40 that is in force again.
  EXPECT_EQ(looks(5).size, 20);
  EXPECT_EQ(looks(5).color, Color::red);
  EXPECT_TRUE(looks(5).bold);
}

TEST(TextLayout, BreaksLinesAsEachLanguageDoes) {
  auto lines = [](const char* text, float width) {
    TextLayout layout;
    // The height is ample, so only the width decides where lines end.
    layout.Build(text, {.size = 20}, {width, 1000});
    return LinesOf(layout);
  };
  using testing::ElementsAre;
  EXPECT_THAT(lines("one two three", 80), ElementsAre("one two", "three"));
  EXPECT_THAT(lines("one by 20 %", 100), ElementsAre("one by", "20 %"));
  // A number stays with its unit: "6 s." moves down together, while in the next case "x." is no
  // unit and goes alone.
  EXPECT_THAT(lines("faster for 6 s.", 108), ElementsAre("faster for", "6 s."));
  EXPECT_THAT(lines("faster for 6 x.", 108), ElementsAre("faster for 6", "x."));
  // A word wider than the box is broken within itself rather than left to stick out.
  EXPECT_THAT(lines("Wonderful", 50), testing::SizeIs(testing::Gt(1)));
  EXPECT_THAT(lines("가나다 라마바", 100), ElementsAre("가나다", "라마바"));  // at blanks
  // Between Japanese words, which have no blanks.
  EXPECT_THAT(lines("敵を倒した。進め", 100), ElementsAre("敵を", "倒した。", "進め"));
  EXPECT_THAT(lines("回避が上がります", 140), ElementsAre("回避が", "上がります"));
  EXPECT_THAT(lines("攻撃力アップ", 80), ElementsAre("攻撃力", "アップ"));
  EXPECT_THAT(lines("あと5秒", 60), ElementsAre("あと", "5秒"));
  // The empty line between them is laid out but has no visible letter, so LinesOf gives two.
  EXPECT_THAT(lines("a\n\nb", 100), ElementsAre("a", "b"));
}

TEST(TextLayout, KeepsToItsBox) {
  const char* text = "The quick brown fox jumps over the lazy dog";
  TextLayout layout;
  layout.Build(text, {.size = 40, .minSize = 10}, {300, 60});
  // Half a unit of tolerance for rounding in the widths.
  EXPECT_LE(layout.Size().x, 300.5f);
  EXPECT_LE(layout.Size().y, 60.5f);
  // Shrinking stops at a size that fits and doesn't fall straight to the minimum of 10.
  EXPECT_GT(layout.Letters()[0].size, 12);

  // The same layout is built again, so nothing of the earlier text or size may linger.
  layout.Build(text, {.size = 20, .overflow = TextOverflow::Ellipsis}, {200, 55});
  auto lines = LinesOf(layout);
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_THAT(lines[1], testing::EndsWith("…"));
  EXPECT_LE(layout.Size().x, 200.5f);

  // Without wrapping there is one line, which is cut where the box ends.
  layout.Build(text, {.size = 20, .wrap = false, .overflow = TextOverflow::Truncate}, {200, 30});
  EXPECT_THAT(LinesOf(layout), testing::ElementsAre(testing::StartsWith("The quick")));
  EXPECT_LE(layout.Size().x, 200.5f);
}

TEST(TextLayout, Aligns) {
  auto firstPlace = [](TextAlign align, TextVerticalAlign verticalAlign) {
    TextLayout layout;
    layout.Build("H", {.size = 100, .align = align, .verticalAlign = verticalAlign}, {500, 500});
    return layout.Letters()[0].place;
  };
  auto topLeft = firstPlace(TextAlign::Left, TextVerticalAlign::Top);
  auto middle = firstPlace(TextAlign::Center, TextVerticalAlign::Middle);
  auto bottomRight = firstPlace(TextAlign::Right, TextVerticalAlign::Bottom);
  EXPECT_EQ(topLeft.x, 0);
  // Left alignment starts at 0, so centring takes half of the free width that right alignment
  // takes whole.
  EXPECT_NEAR(middle.x * 2, bottomRight.x, 0.1f);
  EXPECT_NEAR((topLeft.y + bottomRight.y) / 2, middle.y, 0.1f);
  EXPECT_NEAR(middle.y, -250 - 38, 2);  // the base line of a letter that stands in the middle
}

}  // namespace
}  // namespace engine
