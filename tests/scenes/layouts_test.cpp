#include <filesystem>

#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/templates/plain.h"
#include "engine/templates/scene_file.h"
#include "engine/templates/template_file.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "engine_test.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class SampleRow : public Component {
  COMPONENT(SampleRow, Component)
  SETTINGS((Ptr<Label>, _name))
};
REGISTER_COMPONENT(SampleRow);

class SampleScreen : public Component {
  COMPONENT(SampleScreen, Component)
  SETTINGS((Ptr<Label>, _name), (Ptr<Button>, _okButton), (Ptr<Label>, _okText),
           (std::vector<Ptr<SampleRow>>, _entries), (std::vector<Ptr<Image>>, _stars))
};
REGISTER_COMPONENT(SampleScreen);

class LayoutTest : public EngineTest {
 protected:
  LayoutTest() { Files::SetFolders("unused", "sandbox/content"); }
  static Keep<Object> Read(std::string_view text) { return ReadTemplate(ParseJson(text), "Sample"); }
  static glm::vec2 SizeOf(const Object& top, std::string_view name) {
    return top.Find(name)->Rectangle()->Size();
  }
};

TEST_F(LayoutTest, EveryScreenAndWidgetIsReadWithoutComplaint) {
  const std::filesystem::path resources = "sandbox/content/Resources";
  int count = 0;
  for (auto* folder : {"Kit", "Plain", "Prefabs/UI", "Scenes"})
    for (auto& file : std::filesystem::recursive_directory_iterator(resources / folder)) {
      auto path = file.path().lexically_relative(resources).replace_extension();
      auto kind = path.extension();
      path.replace_extension();
      if (kind == ".template") count += LoadAsset<Template>(path) != nullptr;
      if (kind == ".scene") count += LoadAsset<SceneFile>(path) != nullptr;
    }
  EXPECT_GT(count, 100);
  EXPECT_THAT(LogLines(), IsEmpty());
}

TEST_F(LayoutTest, SettingsFindTheirObjectsByNameOrClass) {
  auto top = Read(R"(["column SampleScreen",
    ["row Row*2 +SampleRow", "label Name"], ["row Stars", "icon Star*3"], ["row", ["row", "label Name"]], "button Ok"])");
  auto& screen = *top->Get<SampleScreen>();
  EXPECT_THAT(LogLines(), IsEmpty());
  EXPECT_EQ(screen._okButton->Host().Name(), "Ok");
  EXPECT_TRUE(screen._okText->Host().IsWithin(screen._okButton->Host()));
  EXPECT_EQ(screen._stars.size(), 3);
  ASSERT_EQ(screen._entries.size(), 2);
  for (auto& row : screen._entries) {
    EXPECT_TRUE(row->_name->Host().IsWithin(row->Host()));
    EXPECT_NE(row->_name, screen._name);
  }
}

TEST_F(LayoutTest, ANameMeansTheLayoutsOwnObjectBeforeAPartOfATemplate) {
  auto top = Read(R"(["row +SampleRow _name=Count", "item", ["row", ["row", "label Count 'Own'"]]])");
  EXPECT_EQ(top->Get<SampleRow>()->_name->text, "Own");
}

TEST_F(LayoutTest, TheButtonsOfAFrameKeepTheirPartsToThemselves) {
  auto top = Read(R"(["page +SampleRow _name=Text", ["row", ["row", "label Text 'Own'"]]])");
  EXPECT_EQ(top->Get<SampleRow>()->_name->text, "Own");
}

TEST_F(LayoutTest, MistakesAreNamed) {
  const std::pair<const char*, const char*> cases[] = {
      {R"(["row +SampleRow", "icon Name"])", "nothing is there for SampleRow._name"},
      {R"(["row +SampleRow _name=Sign", "icon Sign"])", "Sign has no Label for _name"},
      {R"(["label Name hedding"])", "hedding is no word"},
      {R"(["label Name ink=mauve"])", "mauve is no colour"},
      {R"(["row", "Name bold"])", "no such part"},
      {R"(["row +Nonesuch"])", "no class Nonesuch"},
      {R"(["row looks=Lock|-"])", "no object Lock"}};
  for (auto [text, complaint] : cases) {
    Read(text);
    EXPECT_TRUE(Logged(complaint)) << text;
  }
}

TEST_F(LayoutTest, RowsShareTheirRoomAndLongTextsGiveWay) {
  auto top = Read(R"(["column w=500 h=900 gap=0",
    ["row gap=20", "icon 100", "box One grow", "box Two grow=2", "icon hidden"],
    ["row gap=0", "icon 100", "label Long 'Far too many words for the little room that is left here'"],
    "text Short 'One line'", "text Wrapped 'Far too many words for the little room that is left here'"])");
  EXPECT_EQ(SizeOf(*top, "One"), glm::vec2(120, 100));
  EXPECT_EQ(SizeOf(*top, "Two").x, 240);
  EXPECT_FLOAT_EQ(SizeOf(*top, "Long").x, 400);
  EXPECT_GT(SizeOf(*top, "Wrapped").y, SizeOf(*top, "Short").y * 1.5f);
}

TEST_F(LayoutTest, APopupGrowsWithItsContentUntilThatScrolls) {
  auto small = Read(R"(["popup", ["scroll Scroll", "box h=300"]])");
  auto large = Read(R"(["popup", ["scroll Scroll", "box h=3000"]])");
  EXPECT_EQ(SizeOf(*small, "Scroll").y, 300);
  EXPECT_LT(SizeOf(*large, "Window").y, 1920);
  EXPECT_LT(SizeOf(*large, "Scroll").y, SizeOf(*large, "Window").y);
  EXPECT_EQ(SizeOf(*large, "Content").y, 3000);
}

TEST_F(LayoutTest, ALookHidesWhatTheOthersShow) {
  auto top = Read(R"(["row looks=Open|Lock,Sign=red", "icon Open", "icon Lock", "icon Sign"])");
  auto shown = [&] { return std::array{top->Find("Open")->ActiveSelf(), top->Find("Lock")->ActiveSelf()}; };
  EXPECT_THAT(shown(), ElementsAre(true, false));
  top->Get<UITypeSetting>()->Active(1);
  EXPECT_THAT(shown(), ElementsAre(false, true));
  EXPECT_EQ(top->Find("Sign")->Get<Image>()->color, Color::red);
}

TEST_F(LayoutTest, OneTabIsOnAtATime) {
  auto& tabs = Instantiate(*Read(R"(["tabs", "tab Tab*3"])"));
  EXPECT_TRUE(tabs.Find("Tab1")->Get<Toggle>()->isOn);
  tabs.Find("Tab3")->Get<Toggle>()->Set(true);
  EXPECT_FALSE(tabs.Find("Tab1")->Get<Toggle>()->isOn);
}

}  // namespace
}  // namespace Korvane
