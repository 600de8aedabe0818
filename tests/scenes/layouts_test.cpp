/*
 * Reads layouts from text and from the content folders, and checks what comes of them: which
 * objects the settings of components are bound to, what is logged about mistakes, how large things
 * get and what is shown. Small layouts are written into the tests and go through Read. The sweep
 * over the real files instead loads each template and scene, lets PartsOfLayouts collect the
 * settings of the components found there, and compares those that stay without an object to a list
 * of known exceptions.
 */
#include <filesystem>
#include <regex>

#include "engine/io/files.h"
#include "engine/reflect/json.h"
#include "engine/templates/plain.h"
#include "engine/templates/scene_file.h"
#include "engine/templates/template_file.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "engine_test.h"
#include "support/temp_folder.h"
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

// Its settings cover the ways of binding that the tests try: single parts, a part inside another
// part, a list of components and a list of plain images.
class SampleScreen : public Component {
  COMPONENT(SampleScreen, Component)
  SETTINGS((Ptr<Label>, _name), (Ptr<Button>, _okButton), (Ptr<Label>, _okText),
           (std::vector<Ptr<SampleRow>>, _entries), (std::vector<Ptr<Image>>, _stars))
};
REGISTER_COMPONENT(SampleScreen);

class LayoutTest : public EngineTest {
 protected:
  TempFolder _files{"sandbox/content"};

  static Keep<Object> Read(std::string_view text) { return ReadTemplate(ParseJson(text), "Sample"); }
  // The name has to be in the layout, as the result of Find is used unchecked.
  static glm::vec2 SizeOf(const Object& top, std::string_view name) {
    return top.Find(name)->Rectangle()->Size();
  }
};

// Which parts component classes ask for in their settings, and which of those the layouts give them.
class PartsOfLayouts {
 public:
  // Goes through the whole tree below the object. Only classes that occur in some layout are asked
  // about, so a component that none uses can't turn up as unbound.
  void Visit(const Object& object) {
    for (auto& component : object.Components())
      for (auto& field : component->GetClass().fields) {
        Ask(field.type(), component->GetClass(), std::string(field.name));
        Note(field.type(), PlaceOf(*component, field), component->GetClass(), std::string(field.name));
      }
    for (int i = 0; i < object.ChildCount(); ++i) Visit(object.Child(i));
  }
  // As "Class.setting".
  std::set<std::string> Unbound() const {
    std::set<std::string> unbound;
    // Needs both ranges sorted in the same order, which std::set sees to.
    std::ranges::set_difference(_asked, _given, std::inserter(unbound, unbound.end()));
    return unbound;
  }

 private:
  static void* PlaceOf(Component& component, const Field& field) {
    // The offset is added to the address of the Component, so it has to be measured from there and
    // not from some other base.
    return reinterpret_cast<char*>(&component) + field.offset;
  }
  // By the class that declares the setting: what one of its kind shows, the code of all can use.
  static std::string NameOf(const ComponentClass& from, const std::string& path) {
    // Climbs for as long as the base has the setting too, so that all derived classes share one
    // name for it. Only the first part of a path is looked up: for "currencyData.currencyType"
    // that is "currencyData".
    auto* declaring = &from;
    auto has = [field = path.substr(0, path.find('.'))](auto& each) {
      return std::ranges::find(each.fields, field, &Field::name) != each.fields.end();
    };
    while (declaring->base && has(*declaring->base)) declaring = declaring->base;
    return fmt::format("{}.{}", declaring->name, path);
  }
  // Works on types alone, so a list is asked about even when it is empty. Its elements add nothing
  // to the path, while the fields of a record are appended with a dot.
  void Ask(const Type& type, const ComponentClass& by, const std::string& path) {
    if (type.kind == Type::Kind::Reference) _asked.insert(NameOf(by, path));
    if (type.kind == Type::Kind::List) Ask(type.element(), by, path);
    if (type.kind == Type::Kind::Record)
      for (auto& field : type.fields()) Ask(field.type(), by, path + "." + std::string(field.name));
  }
  // Follows the same paths as Ask, but through the values, so the names of both sets match. An
  // empty list gives nothing and stays unbound; one living reference among its elements is enough.
  void Note(const Type& type, void* place, const ComponentClass& by, const std::string& path) {
    if (type.kind == Type::Kind::Reference && type.referredLiving(place)) _given.insert(NameOf(by, path));
    if (type.kind == Type::Kind::List)
      for (size_t i = 0; i < type.count(place); ++i) Note(type.element(), type.at(place, i), by, path);
    if (type.kind == Type::Kind::Record)
      for (auto& field : type.fields())
        Note(field.type(), static_cast<char*>(place) + field.offset, by,
             path + "." + std::string(field.name));
  }
  // Both are filled across all layouts. A setting counts as given once a single layout binds it,
  // even if others with the same class leave it empty.
  std::set<std::string> _asked, _given;
};

// What no layout gives although code could use it, and why.
constexpr std::pair<const char*, const char*> partsLeftOut[] = {
    {R"(\w+\.on\w+\.target|VirtualCamera\.follow)", "code sets it itself"},
    {R"(\w+\._tutorialManager)", "announces itself to its scene"},
    {R"(Sc(Battle|Dialogue|Download|Entry|Lobby|Title)Presenter\._(backButton|commonRootView|mainCanvas))",
     "these scenes come and go in their own ways"},
    {R"((UITypeSetting\.infoList|UIToggleSetting\.\w+)\..*|TabButtonView\._inactives)",
     "other changes of looks do"},
    {R"(\w+\._(indicator|scroller|emptyMessage|prevCellButton|nextCellButton|animation))",
     "each carousel takes what suits it"},
    {R"(\w+\._(headerItems|animationTemplate|listItem))",
     "these lists have no heading, and their rows pop up"},
    {R"((EaseSlider|EaseValueViewBase|Gauge)\._(tweenAnimation|focus))", "the value itself moves"},
    {R"(ScShopListViewItem\w+\._(count|desc|rewards|timeLimit))", "small cards tell less than large ones"},
    {R"(PopupShopMembershipDetail\._buyButton)", "only tells; the shop's card sells it"},
    {R"(UIBtnUtility\.(_lockType|target|enableSettingList.*|item(Time)?Limit(Condition|Root)))",
     "the other way to show the same is taken"},
    {R"(UIBtnUtility\.(currencyData\.currency(Button|Type)|_bonusType|_firstBonus))",
     "prices say it in words"},
    {R"(EquipIconView\._(etcType|gradeName|name)|GachaBanner\._(count|desc)Text)", "their panel says it"},
    {R"(ItemIconView\._progress|BaseRecoveryTimerView\._(maxPointText|recoveryEffect|button))",
     "the number beside it says it"},
    {R"(AbilityView\._abilityTemplate)", "would list runes and options once more"},
    {R"((Character|Equip)StatusView\._\w+Button|CharacterStatusView\._moveSpeed|\w+\._upgradeValue_Mod)",
     "only for comparisons that no screen makes"},
    {R"(ObjContentType\._levelUp\w*|PopupItemInfo\._rateInfoBtn)", "the same as the button beside it"},
    {R"(ScTitleView\._(cs|debugStart)Button|ScBattlePresenter\._ingameValue)",
     "for developers, or leads nowhere"},
    {R"(ScCharacterInfoUIOffPresenter\._eventBridge)", "its picture has no pages to turn"},
    {R"(CommonMenuButtonViewItem\._animator)", "the bar shows the current button by its looks"},
    {R"(Character3DView\._(cam|shadow)\w+)", "figures stand still before the camera, on their own shadow"},
    {R"(BattleUI\._(commonUI|roomChange\w+)|BattleCamera\._effectCamera)", "nothing drives it"},
};

bool IsLeftOut(const std::string& part) {
  // The pattern has to match the whole name: "ItemIconView._progress" is excused, but
  // "ItemIconView._progressText" would not be.
  return std::ranges::any_of(partsLeftOut,
                             [&](auto& each) { return std::regex_match(part, std::regex(each.first)); });
}

TEST_F(LayoutTest, ScreensAndWidgetsAreReadWithoutComplaintAndHaveWhatCodeFills) {
  const std::filesystem::path resources = "sandbox/content/Resources",
                              bundles = "sandbox/content/AssetBundles";
  auto downloads = std::make_shared<FolderAssetSource>(bundles);
  AddAssetSource(downloads);
  // Takes the source away again however the test ends, so later tests don't find the bundles. The
  // lambda holds a share of the source, which keeps it alive until then.
  ScopedSubscription closing = Subscription::FromAction([downloads] { RemoveAssetSource(*downloads); });
  PartsOfLayouts parts;
  int count = 0;
  for (auto& [root, folder] : {std::pair(resources, "Kit"),
                               {resources, "Plain"},
                               {resources, "Prefabs/UI"},
                               {resources, "Scenes"},
                               {bundles, ""}})
    for (auto& file : std::filesystem::recursive_directory_iterator(root / folder)) {
      // Two extensions come off in turn. A file "Kit/A.template.json", for one, becomes
      // "Kit/A.template", which gives the kind, and then "Kit/A", under which the asset is loaded.
      // Files of other kinds are passed over.
      auto path = file.path().lexically_relative(root).replace_extension();
      auto kind = path.extension();
      path.replace_extension();
      if (kind == ".template") parts.Visit(LoadAsset<Template>(path)->Original());
      if (kind == ".scene") parts.Visit(LoadAsset<SceneFile>(path)->Objects());
      count += kind == ".template" || kind == ".scene";
    }
  // If the walk found no layouts, the log would be empty and nothing unbound, and the test would
  // pass without having read anything.
  EXPECT_GT(count, 100);
  EXPECT_THAT(LogLines(), IsEmpty());
  for (auto& part : parts.Unbound()) EXPECT_TRUE(IsLeftOut(part)) << part << " is in no layout";
}

TEST_F(LayoutTest, SettingsFindTheirObjectsByNameOrClass) {
  // The screen's own Name lies a level deeper than those of the rows, so taking the nearest one
  // would bind the wrong label. No object is called after _entries or _okText: the rows have to be
  // found by their class, and the text inside the button.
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
    // A row keeps its label to itself, even though the screen has a setting of the same name.
    EXPECT_NE(row->_name, screen._name);
  }
}

TEST_F(LayoutTest, ANameMeansTheLayoutsOwnObjectBeforeAPartOfATemplate) {
  // The own Count is put two rows down, so it can't win just by being near the top.
  auto top = Read(R"(["row +SampleRow _name=Count", "item", ["row", ["row", "label Count 'Own'"]]])");
  EXPECT_EQ(top->Get<SampleRow>()->_name->text, "Own");
}

TEST_F(LayoutTest, TheButtonsOfAFrameKeepTheirPartsToThemselves) {
  // Here too the label is buried two rows deep, and its text tells it from any other Text that
  // comes with the page.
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
  // Each complaint differs from the others, so a line logged for an earlier case can't make a
  // later one pass. What Read returns is of no interest here.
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
  // Of the 500, the icon takes 100 and two gaps take 40, which leaves 360 for three shares: 120
  // for One and 240 for Two. The hidden icon gets neither room nor a gap, or the shares would be
  // smaller. The icon also sets the height of 100.
  EXPECT_EQ(SizeOf(*top, "One"), glm::vec2(120, 100));
  EXPECT_EQ(SizeOf(*top, "Two").x, 240);
  // 500 less the icon's 100: the text has to fit what is left instead of pushing the row wider.
  EXPECT_FLOAT_EQ(SizeOf(*top, "Long").x, 400);
  // More than one and a half times the height of a single line means that it broke into at least
  // two.
  EXPECT_GT(SizeOf(*top, "Wrapped").y, SizeOf(*top, "Short").y * 1.5f);
}

TEST_F(LayoutTest, APopupGrowsWithItsContentUntilThatScrolls) {
  // 300 fits, so the scroll area is exactly as high as its box. With 3000 the window stops growing
  // below 1920 and the scroll area stays smaller than the window, while the content keeps its full
  // height to scroll through.
  auto small = Read(R"(["popup", ["scroll Scroll", "box h=300"]])");
  auto large = Read(R"(["popup", ["scroll Scroll", "box h=3000"]])");
  EXPECT_EQ(SizeOf(*small, "Scroll").y, 300);
  EXPECT_LT(SizeOf(*large, "Window").y, 1920);
  EXPECT_LT(SizeOf(*large, "Scroll").y, SizeOf(*large, "Window").y);
  EXPECT_EQ(SizeOf(*large, "Content").y, 3000);
}

TEST_F(LayoutTest, ALookHidesWhatTheOthersShow) {
  // The bar parts two looks: the first names Open, the second Lock and a red Sign. Neither says
  // what to hide; that follows from what the other one names.
  auto top = Read(R"(["row looks=Open|Lock,Sign=red", "icon Open", "icon Lock", "icon Sign"])");
  auto shown = [&] { return std::array{top->Find("Open")->ActiveSelf(), top->Find("Lock")->ActiveSelf()}; };
  EXPECT_THAT(shown(), ElementsAre(true, false));
  top->Get<UITypeSetting>()->Active(1);
  EXPECT_THAT(shown(), ElementsAre(false, true));
  EXPECT_EQ(top->Find("Sign")->Get<Image>()->color, Color::red);
}

TEST_F(LayoutTest, OneTabIsOnAtATime) {
  // The tabs are a copy with a life of its own, as the layout that Read returns goes at the end of
  // this statement. "Tab*3" makes Tab1 to Tab3, and the first is on without being asked.
  auto& tabs = Instantiate(*Read(R"(["tabs", "tab Tab*3"])"));
  EXPECT_TRUE(tabs.Find("Tab1")->Get<Toggle>()->isOn);
  tabs.Find("Tab3")->Get<Toggle>()->Set(true);
  EXPECT_FALSE(tabs.Find("Tab1")->Get<Toggle>()->isOn);
}

}  // namespace
}  // namespace Korvane
