/*
 * Feeds the general helpers small inputs and compares results, log lines and exceptions, with
 * emphasis on the edges: equal times, malformed text, absent files and mismatched types. Some
 * helpers work on plain values, others on scene objects, materials or files in a temporary folder.
 * A few tests replace global device or configuration state and set it back before they end, since
 * later tests share it.
 */
#include "core/analytics/analytics.h"
#include "core/app.h"
#include "core/util/animator_extension.h"
#include "core/util/asset_extension.h"
#include "core/util/binary_encoder.h"
#include "core/util/object_extension.h"
#include "core/util/project_util.h"
#include "engine/draw/camera.h"
#include "engine/io/device.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using Util = ProjectUtil;

class HelpersTest : public EngineTest {
 protected:
  TempFolder folder;
};

TEST_F(HelpersTest, NumbersAndTimes) {
  std::set<int> drawn;
  // The second argument is the width of the range around the first: 5 values centred on 10, thus 8
  // to 12. With 200 draws, missing one of five equally likely values is practically impossible.
  for (int i = 0; i < 200; ++i) drawn.insert(Util::GetRandom(10, 5));
  EXPECT_THAT(drawn, ElementsAre(8, 9, 10, 11, 12));

  auto noon = DateTime::Of(2024, 3, 5, 12);
  // At the exact moment a time counts as closed but not yet as started.
  EXPECT_TRUE(Util::IsCloseTime(noon, noon));
  EXPECT_FALSE(Util::IsStartTime(noon, noon));
  EXPECT_TRUE(Util::IsEqualDate(noon, DateTime::Of(2024, 3, 5, 23)));
  // Same day of the month and same hour, but another month: the whole date has to match.
  EXPECT_FALSE(Util::IsEqualDate(noon, DateTime::Of(2024, 4, 5, 12)));
  // Units are cut, not rounded: 3599 seconds are 59 minutes and 90000 seconds, 25 hours, are one
  // day. Negative time is cut towards zero, so -90 becomes -1 minute, and zero means no limit.
  for (auto [seconds, text] : {std::pair(0, "INFINITE"),
                               {59, "LESSTHANMIN"},
                               {3599, "59MINUTE"},
                               {-90, "-1MINUTE"},
                               {86399, "23HOUR"},
                               {90000, "1DAY"}})
    EXPECT_EQ(ReplaceAll(Util::ProcessRemainingTime("in ", seconds), "SYSTEM_COMMON_TIMEREMAINING_TXT_", ""),
              std::string("in ") + text);
}

TEST_F(HelpersTest, Texts) {
  // The name runs from the last slash to the first dot after it, so "c.d.e" gives "c". A slash at
  // the very start is not taken as a separator and stays in the name.
  for (auto [url, name] : {std::pair("h/icons/sword_01.png", "sword_01"),
                           {"a.b/c.d.e", "c"},
                           {"/x.png", "/x"},
                           {"a/b", "b"},
                           {"", ""}})
    EXPECT_EQ(Util::GetNameByUrl(url), name);
  EXPECT_EQ(Util::GetExtractStringConvertInt("Day.30", '.'), 30);
  // A missing separator is an ordinary case and gives -1, whereas a part that is not wholly a
  // number throws.
  EXPECT_EQ(Util::GetExtractStringConvertInt("Day", '.'), -1);
  EXPECT_THROW(Util::GetExtractStringConvertInt("Day.3x", '.'), FormatError);
  // The empty part is logged and skipped, but "x" ends the reading, so the valid 3 behind it is
  // lost.
  EXPECT_THAT(Util::GetStringToSplitValue<int>("1,,2,x,3", ','), ElementsAre(1, 2));
  EXPECT_TRUE(Logged("split word invalid") && Logged("GetStringToSplitInt error"));
  EXPECT_THAT(Util::GetStringToSplitValue<std::string>("a;b", ';'), ElementsAre("a", "b"));
  EXPECT_EQ(Util::ConvertEnum<Haptic>("Warning"), Haptic::Warning);
  // An unknown name falls back to the enum's zero value and is logged, not thrown.
  EXPECT_EQ(Util::ConvertEnum<Haptic>("Loud"), Haptic{});
  EXPECT_TRUE(Logged("casting error value Loud to Haptic"));

  EXPECT_TRUE(Util::ContainsKorean("a한") && !Util::ContainsKorean("aー"));
  // The long vowel mark and Chinese characters count as Japanese, Hangul does not. The accented
  // letter in front checks that text is read by character and not by byte.
  EXPECT_TRUE(Util::ContainsJapanese("éー") && Util::ContainsJapanese("漢") && !Util::ContainsJapanese("한"));
  // Half-width katakana is included, but full-width Latin letters are not English.
  EXPECT_TRUE(Util::IsKatakana(U'ｱ') && !Util::IsEnglish(U'Ａ'));
}

TEST_F(HelpersTest, FilesAndTheirSums) {
  Files::Write(folder / "from/a", "abc");
  Files::Write(folder / "from/inner/b", "");
  auto sum = Util::ToMD5("abc");
  EXPECT_EQ(sum, "900150983cd24fb0d6963f7d28e17f72");
  // The comparison is case-sensitive and expects capitals, although ToMD5 returns small letters;
  // callers must convert. A file that does not exist gives false instead of an exception.
  EXPECT_TRUE(Util::ValidateMD5(folder / "from/a", ToUpper(sum)));
  EXPECT_FALSE(Util::ValidateMD5(folder / "from/a", sum) || Util::ValidateMD5(folder / "none", sum));

  // With both flags off, subfolders are left out and an existing file is an error, so the second
  // identical call throws. With both on, "a" is replaced and the inner folder follows.
  Util::DirectoryCopy(folder / "from", folder / "to", false, false);
  EXPECT_THAT(Files::List(folder / "to", true), ElementsAre("a"));
  EXPECT_THROW(Util::DirectoryCopy(folder / "from", folder / "to", false, false), FileError);
  Util::DirectoryCopy(folder / "from", folder / "to", true, true);
  EXPECT_THAT(Files::List(folder / "to", true), ElementsAre("a", "inner/b"));

  auto bytes = BinaryEncoder::SerializeObject(std::vector{1, 2});
  EXPECT_THAT(BinaryEncoder::DeserializeObject<std::vector<int>>(bytes), ElementsAre(1, 2));
  // The bytes carry their type: reading integers as floats fails instead of yielding wrong
  // numbers.
  EXPECT_THROW(BinaryEncoder::DeserializeObject<std::vector<float>>(bytes), FormatError);

  Config::SetInstance(std::make_shared<Config>());
  TextAsset video;
  video.Bytes = "frames";
  EXPECT_EQ(Files::Read(TextAssetExtension::ConvertExtension(video, "intro.mp4")), "frames");
  // A name that leads out of the target folder is refused.
  EXPECT_THROW(TextAssetExtension::ConvertExtension(video, "../intro.mp4"), FileError);
  Config::SetInstance(nullptr);
}

TEST_F(HelpersTest, TheDevice) {
  std::string opened;
  // The handler holds a reference to a local variable, so it has to be removed before the test
  // returns.
  Device::TheActions().openAddress = [&](const std::string& address) { opened = address; };
  Util::SendEmail("help@example.org", "a b&é", "7");
  Device::TheActions().openAddress = nullptr;
  // Reserved characters and spaces are percent-encoded, and é becomes its two UTF-8 bytes. The
  // line break in the body is a carriage return plus line feed.
  EXPECT_EQ(opened, "mailto:help@example.org?subject=a%20b%26%C3%A9&body=Version%20%3A%201.7.0%0D%0A7");

  // A pending connection is good enough to try the network but does not count as verified. The
  // state is set back to Verified afterwards because it is global.
  Device::Reachable().Set(Reachability::Pending);
  EXPECT_TRUE(Util::IsNetworkable());
  EXPECT_FALSE(App::IsNetVerified());
  Device::Reachable().Set(Reachability::Verified);

  std::string last;
  LogListener listener([&](LogLevel, std::string_view line) { last = line; });
  Analytics::DeferredDeeplinkCallback("game://shop");
  EXPECT_EQ(last, "Deeplink URL: game://shop");
}

TEST_F(HelpersTest, Objects) {
  auto& parent = Object::Create("Parent");
  auto &kept = Object::Create("Kept", &parent), &gone = Object::Create("Gone", &parent);
  auto& grandchild = Object::Create("Grandchild", &kept);
  gone.Add<Camera>().size = 9;
  // The copy goes into the first component, which is also returned. Components of different types
  // cannot be copied, and the result is null.
  EXPECT_EQ(ComponentExtension::GetCopyOf(parent.Add<Camera>(), *gone.Get<Camera>())->size, 9);
  EXPECT_EQ(ComponentExtension::GetCopyOf(kept.Add<Animator>(), *gone.Get<Camera>()), nullptr);
  ComponentExtension::SetActiveInChildren(parent.Get<Camera>(), false);
  // Only direct children are switched; the grandchild keeps its own flag and is merely hidden
  // through its parent.
  EXPECT_TRUE(!kept.ActiveSelf() && grandchild.ActiveSelf());
  TransformExtension::DestroyChildren(parent, {&kept});
  EXPECT_THAT(parent.Children(), ElementsAre(&kept));

  Util::ScaleAnimationForUpdateLabel(parent);
  EXPECT_EQ(parent.LocalScale().x, 2);
  Loop::Run(0.4);
  EXPECT_EQ(parent.LocalScale().x, 1);
  // The middle point lies at the given fraction of the way, 0.25 * 4 = 1, and is raised by 0.5
  // times the distance, 2. In the next line the fraction 3 is held at 1, the end point, and the
  // rise stays upward although the path runs backwards.
  EXPECT_EQ(Util::GetTwoPathFromSpline({0, 0, 0}, {4, 0, 0}, 0.5f, 0.25f, false)[1], glm::vec3(1, 2, 0));
  EXPECT_EQ(Util::GetTwoPathFromSpline({4, 0, 0}, {0, 0, 0}, 0.5f, 3, false)[1], glm::vec3(0, 2, 0));
}

TEST_F(HelpersTest, AnAnimatorGetsEventsOfItsOwn) {
  auto graph = std::make_shared<AnimatorGraph>(FromJson<AnimatorGraph>(R"({
      "clips": {"Hit": {"length": 2, "events": [{"time": 1, "function": "Sound", "text": "Thud"}]}},
      "layers": [{"states": [{"name": "Hit", "clip": "Hit"}]}]})"));
  graph->Finish();
  auto& animator = Object::Create("Hero").Add<Animator>();
  animator.SetGraph(graph);
  // The animator gets its own copy of the clip before the text changes. Without that, every
  // animator using the same graph would get "Clang"; the check on the graph guards this.
  AnimatorExtension::SetAnimationEventParam(animator, "Sound", "Clang");
  EXPECT_EQ(animator.CurrentClip()->FindEvent("Sound")->Text, "Clang");
  EXPECT_EQ(graph->FindClip("Hit")->FindEvent("Sound")->Text, "Thud");
  EXPECT_EQ(Util::GetDurationAnimation(animator, "Hit"), 2);
  // An unknown clip has a duration of 0, not an error.
  EXPECT_EQ(Util::GetDurationAnimation(animator, "Run"), 0);
}

TEST_F(HelpersTest, Pictures) {
  auto texture =
      std::make_shared<Texture>(2, 1, std::vector<Texture::Pixel>{{0, 0, 0, 255}, {200, 0, 0, 255}});
  auto twice = Texture2DExtension::Resize(*texture, 2);
  EXPECT_EQ(twice->Bounds(), (PixelBox{0, 0, 4, 2}));
  // Enlarging blends neighbours: pixel 3 of 4 lies three quarters of the way from 0 to 200, which
  // is 150.
  EXPECT_EQ(twice->Row(0)[3], (Texture::Pixel{150, 0, 0, 255}));
  EXPECT_EQ(Texture2DExtension::ToSprite(twice, glm::vec4(1, 0, 3, 1))->Size, glm::vec2(3, 1));
  // The box needs columns 2 to 4, but the picture has only 0 to 3. A box that does not fit is
  // dropped and the whole picture used.
  EXPECT_EQ(Texture2DExtension::ToSprite(twice, glm::vec4(2, 0, 3, 1))->Size, glm::vec2(4, 2));

  Material material;
  material.Set("_MainTex", texture);
  material.Set("_RimLight", 1.0f);
  // Takes away the change mark left from creation, so that the mark found below can only come from
  // the reload.
  texture->TakeChanged();
  MaterialExtension::ReloadTextures(&material);
  EXPECT_EQ(texture->TakeChanged(), texture->Bounds());
  MaterialExtension::UnloadTextures(&material);
  EXPECT_TRUE(!material.Has("_MainTex") && material.Has("_RimLight"));
}

TEST_F(HelpersTest, ObjectsAreSearchedDepthFirstAndReset) {
  auto& root = Object::Create("Root");
  auto& middle = Object::Create("Middle", &root);
  auto& leaf = Object::Create("Leaf", &middle);
  auto& outer = Object::Create("Leaf", &root);
  Object::Create("Leaf", &outer);
  auto isLeaf = [](const Object& object) { return object.Name() == "Leaf"; };
  EXPECT_EQ(TransformExtension::GetPath(*TransformExtensions::FirstChildOrDefault(root, isLeaf)),
            "Root/Middle/Leaf");
  // The search does not go below a match, so the leaf inside the outer one is missing. The leaf
  // under Middle comes first although the outer one is nearer the root.
  EXPECT_THAT(TransformExtensions::FindAll(root, isLeaf), ElementsAre(&leaf, &outer));

  middle.SetLocalScale(glm::vec3(2));
  middle.SetLocalPosition({4, 0, 0});
  // False resets in world space, so the leaf cancels its parent's offset and scale. True resets
  // the local values, and the leaf takes over the parent's position 4 and scale 2.
  TransformExtensions::ResetTransform(leaf, false);
  EXPECT_EQ(std::pair(leaf.Position(), leaf.Scale()), std::pair(glm::vec3(0), glm::vec3(1)));
  TransformExtensions::ResetTransform(leaf, true);
  EXPECT_EQ(std::pair(leaf.Position(), leaf.Scale()), std::pair(glm::vec3(4, 0, 0), glm::vec3(2)));
}

}  // namespace
}  // namespace Korvane
