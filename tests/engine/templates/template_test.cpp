/*
 * Checks the way from JSON text to live objects: Read turns a text into a Template, Instantiate
 * copies it, and references inside the copied tree must then point into the copy. Panel has
 * settings of many kinds, among them references, lists of records, records of mixed classes and
 * event calls, and notes in its creation hook what was already set. Further tests cover references
 * that lead out of the tree, mistakes in the text and templates that contain each other.
 */
#include "engine/templates/template.h"

#include "engine/io/files.h"
#include "engine/object/event_call.h"
#include "engine/reflect/json.h"
#include "engine/reflect/mixed.h"
#include "engine/templates/template_file.h"
#include "engine/ui/rectangle.h"
#include "engine_test.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

using testing::ElementsAre;

// The "class" entry in the JSON picks the derived record to make. A class of another kind, such as
// Lamp in the test of mistakes, is reported with the setting's name.
struct Warning : MixedRecord {};
struct FanWarning : Warning {
  MIXED_RECORD(FanWarning)
  FIELDS((float, Angle), (Ptr<Object>, Place))
};
REGISTER_MIXED_RECORD(FanWarning);
// The panel's text leaves Bounces out, so the record must arrive with the default of 2.
struct LineWarning : Warning {
  MIXED_RECORD(LineWarning)
  FIELDS((int, Bounces, 2))
};
REGISTER_MIXED_RECORD(LineWarning);

struct Look {
  FIELDS((std::string, Name), (std::vector<Ptr<Object>>, Shown))
};

class Lamp : public Component {
  COMPONENT(Lamp, Component)
  SETTINGS((int, power, 10))
};
REGISTER_COMPONENT(Lamp);

class Panel : public Component {
  COMPONENT(Panel, Component)
  SETTINGS((std::string, title, "none"), (Ptr<Lamp>, _lamp), (std::vector<Look>, looks),
           (std::vector<std::shared_ptr<Warning>>, warnings), (EventCalls, onClick), (Ptr<Object>, outside))
  OPERATIONS(SetPower)
 public:
  // Writes through the panel's own reference, so the lamp's power tells which copy an event has
  // reached.
  void SetPower(int power) { _lamp->power = power; }

 protected:
  void OnCreated() override {
    // Noted here because a later look at the settings couldn't tell whether they were there before
    // the hook ran.
    titleWhenCreated = title;
    placeWhenCreated = Host().Position();
  }

 public:
  std::string titleWhenCreated;
  glm::vec3 placeWhenCreated{0};
};
REGISTER_COMPONENT(Panel);

class TemplateTest : public EngineTest {
 protected:
  static Template Read(std::string_view json) { return Template(ReadTemplate(ParseJson(json), "test")); }
};

// Keys are the field names without underscore and with a small first letter, so "lamp" fills
// _lamp. Objects are named by a path below the top one or by name alone, and "/" is the top object
// itself. A list under "Lamp" puts several lamps on one object.
const char* const kPanel = R"({
  "name": "Top", "active": false, "layer": "Enemy",
  "Panel": {
    "title": "Hello", "lamp": "Lamps/Second", "outside": "",
    "looks": [{"name": "on", "shown": ["First", "Second"]}],
    "warnings": [{"class": "FanWarning", "angle": 30, "place": "First"}, {"class": "LineWarning"}],
    "onClick": [{"target": "/", "operation": "SetPower"}]
  },
  "children": [
    {"name": "Lamps", "position": [1, 2, 3], "children": [
      {"name": "First", "Lamp": {}}, {"name": "Second", "Lamp": [{"power": 3}, {"power": 4, "enabled": false}]}]}
  ]
})";

TEST_F(TemplateTest, ACopyHasTheFilesSettingsAndRefersToItself) {
  auto original = Read(kPanel);
  auto& first = Instantiate(original);
  auto& copy = Instantiate(first);  // a hidden object of a scene serves as well
  // With the first copy gone, a reference that still led into it couldn't pass the checks below.
  first.DestroyNow();

  EXPECT_EQ(copy.Name(), "Top");
  EXPECT_EQ(copy.Layer(), Layer::Enemy);
  EXPECT_FALSE(copy.ActiveSelf());
  EXPECT_EQ(copy.Find("Lamps")->LocalPosition(), glm::vec3(1, 2, 3));
  auto& panel = *copy.Get<Panel>();
  EXPECT_EQ(panel.titleWhenCreated, "Hello");
  auto* second = copy.Find("Second");
  EXPECT_EQ(panel._lamp, second->Get<Lamp>());
  // Second has two lamps, and the reference takes the first of them, with power 3; the one with
  // power 4 is the disabled one.
  EXPECT_EQ(panel._lamp->power, 3);
  EXPECT_FALSE(second->GetAll<Lamp>()[1]->Enabled());
  EXPECT_THAT(panel.looks.at(0).Shown, ElementsAre(Ptr(copy.Find("First")), Ptr(second)));
  auto* fan = dynamic_cast<FanWarning*>(panel.warnings.at(0).get());
  ASSERT_TRUE(fan);
  EXPECT_EQ(fan->Angle, 30);
  EXPECT_EQ(fan->Place, copy.Find("First"));
  EXPECT_EQ(dynamic_cast<LineWarning&>(*panel.warnings.at(1)).Bounces, 2);
  EXPECT_THAT(LogLines(), testing::IsEmpty());
}

TEST_F(TemplateTest, ReferencesOutOfTheCopiedTreeStay) {
  auto& other = Object::Create("Other");
  auto& original = Instantiate(Read(kPanel));
  original.Get<Panel>()->outside = other;
  // Given a component, Instantiate returns the matching component of the copy. Other isn't in the
  // copied tree, so the reference to it is kept.
  EXPECT_EQ(Instantiate(*original.Get<Panel>()).outside, &other);
}

TEST_F(TemplateTest, EventsCallOperationsInTheirOwnCopy) {
  auto original = Read(kPanel);
  Instantiate(original);
  auto& panel = *Instantiate(original).Get<Panel>();
  // The event in the text names no argument; the 5 given here goes to SetPower. Only this copy's
  // lamp may change, and the template's stays at 3.
  RunAll(panel.onClick, 5);
  EXPECT_EQ(panel._lamp->power, 5);
  EXPECT_EQ(original.Get<Panel>()->_lamp->power, 3);
}

TEST_F(TemplateTest, PlacesACopyBeforeItsHooksRun) {
  auto& parent = Object::Create("Parent");
  parent.SetPosition({10, 0, 0});
  auto original = Read(R"({"name": "A", "Panel": {}})");
  // The place is meant in the world: with the parent at x 10, a world x of 12 becomes a local x of
  // 2. Turning by 90 degrees about y brings forward from z to x.
  auto& copy = InstantiateAt(original, {12, 0, 5}, FromAngles({0, 90, 0}), &parent);
  EXPECT_EQ(copy.Get<Panel>()->placeWhenCreated, glm::vec3(12, 0, 5));
  EXPECT_EQ(copy.LocalPosition(), glm::vec3(2, 0, 5));
  EXPECT_NEAR(copy.Forward().x, 1, 1e-5);
}

TEST_F(TemplateTest, MistakesAreNamedAndTheRestStands) {
  auto original =
      Read(R"({"name": "A", "Nonsense": {}, "colour": 3, "Panel": {"title": "T", "lamp": "Nowhere",
                           "warnings": [{"class": "Lamp"}], "depth": 4}})");
  // A setting without a mistake is still read, though five others around it are wrong.
  EXPECT_EQ(original.Get<Panel>()->title, "T");
  for (auto* part :
       {"unknown Nonsense", "unknown colour", "no object Nowhere", "Panel.warnings", "no setting depth"})
    EXPECT_TRUE(Logged(part)) << part;
}

TEST_F(TemplateTest, OneThatContainsItselfHasAnEnd) {
  TempFolder folder;
  // The raw string is closed and opened again around the names, so the first call writes {"name":
  // "Hen", "children": [{"template": "Loops/Egg"}]}.
  auto put = [](const std::string& name, const std::string& part) {
    Files::Write(Files::ShippedFolder() + "/Resources/Loops/" + name + ".template.json",
                 R"({"name": ")" + name + R"(", "children": [{"template": "Loops/)" + part + R"("}]})");
  };
  put("Hen", "Egg");
  put("Egg", "Hen");
  // Hen needs Egg and Egg needs Hen, so the load has to break the circle, yet still give a
  // template.
  EXPECT_NE(LoadAsset<Template>("Loops/Hen"), nullptr);
  EXPECT_TRUE(Logged("Loops/Hen contains itself"));
}

}  // namespace
}  // namespace engine
