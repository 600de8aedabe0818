/*
 * Packs the sandbox content once for the whole suite into a temporary folder and checks the
 * outcome from two sides. Some tests compare the packed files byte by byte through Packed, or look
 * at the complaints that PackContent returns. Others call Install first, which puts the packed
 * tables where MasterLoader finds them, and then build game objects from the rows. The out folder
 * is shared, so a test that packs again changes what later tests read.
 */
#include <filesystem>

#include "data/characters/data_character_enemy.h"
#include "data/characters/data_character_hero.h"
#include "data/rewards/reward_extension.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_event.h"
#include "data/run/data_stage_room_relic.h"
#include "data/run/data_world.h"
#include "data/skills/data_time_effect.h"
#include "engine/assets/bundle.h"
#include "engine/figures/figure_look.h"
#include "engine/reflect/json.h"
#include "engine/reflect/msgpack.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "master/master_updater.h"
#include "master/reward_masters.h"
#include "master/summon_masters.h"
#include "packer/content_packer.h"
#include "packer/source_table.h"
#include "support/temp_folder.h"

// The sandbox's own content, packed and read by the game.
namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Relative to the out folder, as Packed expects it.
constexpr auto List = "web/master/dev/MasterList.msgpack";

class ContentTest : public EngineTest {
 protected:
  // Runs once before the first test. PackContent returns its complaints, so an empty result means
  // that everything was packed.
  static void SetUpTestSuite() {
    _folder = std::make_unique<TempFolder>();
    EXPECT_THAT(PackContent("sandbox/content", *_folder / "out"), IsEmpty());
  }
  // The tables and the configuration outlive a single test, so both are dropped here before the
  // folder goes.
  static void TearDownTestSuite() {
    MasterLoader::ClearCacheAll();
    Config::SetInstance(nullptr);
    _folder.reset();
  }

  // A file that can't be read gives the word "missing" instead of a failure, so a test can also
  // ask that a file is absent.
  static std::string Packed(const std::string& file) {
    return Files::Read(*_folder / ("out/" + file)).value_or("missing");
  }

  // As a new installation does.
  void Install() {
    Files::SetFolders(*_folder / "own", *_folder / "out/shipped");
    for (auto& table : AllMasters())
      Files::Write(MasterLoader::PathOf(table.name),
                   Packed(fmt::format("web/master/dev/{}.msgpack", table.name)));
    // Tables that an earlier test has read would otherwise stay in use in place of those just
    // written.
    MasterLoader::ClearCacheAll();
  }

  // Held by pointer so that it is created and deleted with the suite, not with the program.
  inline static std::unique_ptr<TempFolder> _folder;
};

// One that is typed would be wrong as soon as the row is changed.
TEST_F(ContentTest, SkillsTakeTheFiguresOfTheirTextsFromRows) {
  Complaints complaints;
  auto tables = ReadSourceTables("sandbox/content/master", complaints);
  auto &skills = tables.at("HeroSkillMaster"), &texts = tables.at("LocalizeMaster");
  // Other texts may well have typed figures, so only the keys that a skill names in either column
  // are looked at.
  std::set<std::string> keys;
  for (size_t row = 0; row < skills.Count(); ++row)
    for (auto* column : {"DescKey", "DescKey2"}) keys.insert(skills.Text(row, *skills.Column(column)));
  for (size_t row = 0; row < texts.Count(); ++row) {
    if (!keys.contains(texts.Text(row, texts.KeyColumn()))) continue;
    auto text = texts.Text(row, *texts.Column("Eng"));
    bool isFromRow = false, isTyped = false;
    for (char letter : text) {
      // The flag is on from an opening brace to the next closing one, and digits count only while
      // it is off. In "{0}% for 3 seconds" the 0 is passed over as a placeholder, while the 3
      // makes the text a typed one.
      if (letter == '{' || letter == '}') isFromRow = letter == '{';
      isTyped |= !isFromRow && letter >= '0' && letter <= '9';
    }
    EXPECT_FALSE(isTyped) << text;
  }
}

TEST_F(ContentTest, OnlyWhatHasChangedGetsANewVersion) {
  auto before = Packed(List), bundles = Packed("web/assetbundle/dev/android/ResourceList.msgpack");
  auto content = *_folder / "content";
  std::filesystem::copy("sandbox/content", content, std::filesystem::copy_options::recursive);
  // The same content from another folder must leave the list equal to the last byte, so where a
  // source lies has no bearing on its version.
  PackContent(content, *_folder / "out");
  EXPECT_EQ(Packed(List), before);
  Files::Write(content + "/master/BanNickNameMaster.json", "[]");
  PackContent(content, *_folder / "out");
  std::vector<std::string> changed;
  auto old = FromMessagePack<FileList>(before);
  // Each name in the new list is looked up in the old one and dereferenced, so this works only
  // while no table is added. The list has an entry for itself, which is why it rises along with
  // the one table that changed.
  for (auto& [name, file] : FromMessagePack<FileList>(Packed(List)))
    if (file.Version > old.Find(name)->Version) changed.push_back(name);
  EXPECT_THAT(changed, ElementsAre("BanNickNameMaster.msgpack", "MasterList.msgpack"));
  EXPECT_EQ(Packed("web/assetbundle/dev/android/ResourceList.msgpack"), bundles);

  // A new version has another size, by which the game knows it.
  auto ban = [&](const std::string& name) {
    // Doubled braces are how fmt writes a single one, so for "admin" the file holds [{"id": 1,
    // "BanNickName": "admin"}].
    Files::Write(content + "/master/BanNickNameMaster.json",
                 fmt::format(R"([{{"id": 1, "BanNickName": "{}"}}])", name));
    PackContent(content, *_folder / "out");
    return Packed("web/master/dev/BanNickNameMaster.msgpack");
  };
  // Both names have five letters, so the rows alone would give tables of equal size. The packer
  // has to make the difference itself, yet packing the same name again must give the same bytes.
  auto first = ban("admin"), second = ban("owner");
  EXPECT_NE(first.size(), second.size());
  EXPECT_EQ(ban("owner"), second);
}

// A lone brace is the smallest file that fails to parse. Exactly one complaint is expected, and it
// has to tell the path within the content folder.
TEST_F(ContentTest, AFileThatIsNoJsonIsNamed) {
  TempFolder content;
  Files::Write(content / "Resources/FigureLooks.json", "{");
  EXPECT_THAT(PackContent(content.Path(), content / "out"),
              ElementsAre(testing::HasSubstr("Resources/FigureLooks.json: ")));
}

// However many rows build on those that the file would have had.
TEST_F(ContentTest, AMissingCommaIsToldOnce) {
  auto content = *_folder / "broken";
  std::filesystem::copy("sandbox/content", content, std::filesystem::copy_options::recursive);
  auto heroes = content + "/master/RevenantMaster.json";
  auto text = Files::Read(heroes).value();
  // Only the first comma goes, which breaks the whole file. ElementsAre with one matcher then
  // demands a single complaint, so tables that refer to the lost heroes must add none.
  Files::Write(heroes, text.erase(text.find(','), 1));
  EXPECT_THAT(PackContent(content, *_folder / "out"),
              ElementsAre(testing::HasSubstr("RevenantMaster.json: ")));
}

TEST_F(ContentTest, EverybodyMayReadWhatIsPacked) {
  using std::filesystem::perms;
  // The listed names are relative to the folder, so it is put before them again to ask for the
  // permissions.
  for (auto& file : Files::List(*_folder / "out", true))
    EXPECT_NE(std::filesystem::status(*_folder / ("out/" + file)).permissions() & perms::others_read,
              perms::none)
        << file;
}

TEST_F(ContentTest, MissileTablesComeInABundle) {
  auto bundle = Bundle::Open(*_folder / "out/web/assetbundle/dev/android/master");
  // ASSERT rather than EXPECT, since the bundle is dereferenced right after.
  ASSERT_TRUE(bundle);
  EXPECT_EQ(bundle->Load<TextAsset>("Master/MissileMaster")->Bytes,
            Packed("web/master/dev/MissileMaster.msgpack"));
  // The missile table is reached through the bundle and isn't shipped a second time, while the
  // world table is shipped with the same bytes as the one for download.
  EXPECT_EQ(Packed("shipped/Master/MissileMaster.msgpack"), "missing");
  EXPECT_EQ(Packed("shipped/Master/WorldMaster.msgpack"), Packed("web/master/dev/WorldMaster.msgpack"));
  bundle->Close();
}

TEST_F(ContentTest, EverythingCanBeBuilt) {
  Install();
  for (auto& row : EquipMaster::GetList()) EXPECT_TRUE(DataEquip::Create(row->id, row->MaxLevel, {}));
  for (auto& row : RevenantMaster::GetList()) {
    // No equipment is given, yet the weapon is dereferenced below: a hero with empty hands still
    // has to get one.
    auto hero = std::make_shared<DataCharacterHero>(row, EquipList(), nullptr, row->MaxLevel);
    EXPECT_GT(hero->GetBattlePower(), 0);
    // Who fights hand to hand also throws.
    bool throws = hero->DataEquipWeapon->IsCloseRangeWeapon();
    EXPECT_EQ(hero->WeaponBaseMissileScripts().size(), throws ? 4u : 3u) << row->id;
    EXPECT_EQ(hero->WeaponChargeMissileScripts().size(), 2u) << row->id;
  }
  for (auto& row : EnemyMaster::GetList()) EXPECT_GT(DataCharacterEnemy(row, 10).Hp(), 0) << row->Key;
  // These objects are only constructed. What goes wrong inside them shows up in the log, which has
  // to be empty at the end.
  for (auto& row : HeroSkillMaster::GetList()) DataHeroSkill skill(row);
  for (auto& row : TimeEffectMaster::GetList()) DataTimeEffect effect(row, 1);
  for (auto& row : RewardMaster::GetList()) EXPECT_TRUE(RewardMasterExtension::ToRewardBase(row)) << row->Id;
  for (auto& row : WorldMaster::GetList()) {
    auto world = std::make_shared<DataWorld>(row->World);
    world->InitializeAsync().Get();
    EXPECT_GT(world->GetTotalRoomCount(), 0) << row->World;
  }
  EXPECT_THAT(LogLines(), IsEmpty());
}

// Whatever a run draws by itself: rooms, waves, soul, offers, events and penalties.
std::string Describe(const DataWorld& world) {
  std::string text;
  // The fold over the comma appends the parts from left to right with a space after each, so equal
  // runs give equal strings.
  auto add = [&](auto&&... parts) { ((text += fmt::format("{} ", parts)), ...); };
  auto addRelics = [&](const Relics& relics) {
    for (auto& relic : relics) add(relic->Master->HeroSkillId);
  };
  for (auto& map : world.Maps()) {
    for (auto& room : map->Rooms()) {
      add("\n", EnumName(room->RoomType), room->RoomId());
      if (auto* battle = dynamic_cast<DataStageRoomBattle*>(room.get())) {
        add(battle->MonsterLevel, battle->Soul());
        for (auto& enemy : EnemiesOf(battle->Waves)) add(enemy->Master->Key);
        // The penalty is drawn from the room's own seed, so describing the same room again gives
        // the same one. Without a master there is none, and Pick may also give null.
        auto penalty = battle->DeathcallEventMaster
                           ? DataStageEventDeathCall(battle->DeathcallEventMaster, room->RandomSeed())
                                 .PenaltyGroup.Pick()
                           : nullptr;
        if (penalty) add(penalty->Master->PenaltyType, penalty->Value);
      } else if (auto* relics = dynamic_cast<DataStageRoomRelic*>(room.get())) {
        // The arguments are alike for every room, so a difference in the relics comes from the
        // room itself.
        addRelics(relics->Pick({}, {"Sword"}, relics->SelectSkillCount()));
      } else if (auto* special = dynamic_cast<DataStageRoomEvent*>(room.get())) {
        add(special->EventMaster->Id);
      }
    }
  }
  return text;
}

TEST_F(ContentTest, HeroesDifferInShapeAndEnemiesLookLikeEnemies) {
  Install();
  auto looks = FromJson<std::map<std::string, FigureLook>>(
      Files::Read("sandbox/content/Resources/FigureLooks.json").value());
  std::map<std::tuple<HairStyle, Headwear, Backwear, bool, bool, bool>, std::string> shapes;
  for (auto& row : RevenantMaster::GetList()) {
    std::string name = row->Prefab;
    auto& look = looks.at(name);
    auto shape = std::tuple(look.HairStyle, look.Head, look.Back, look.Beard, look.Glasses, look.Skirt);
    // try_emplace keeps the first name that came with a shape. Rows that share a prefab pass, as
    // the name is the same, but a second prefab with that shape finds the other's name and fails.
    EXPECT_EQ(shapes.try_emplace(shape, name).first->second, name);
  }
  for (auto& row : EnemyMaster::GetList()) {
    auto look = looks.find(row->Prefab);
    ASSERT_NE(look, looks.end()) << row->Key;
    EXPECT_TRUE(look->second.Fierce && look->second.Kind != FigureKind::Person) << row->Key;
    // Reads as "a boss wears a crown": for other grades the first half is already true.
    EXPECT_TRUE(row->Grade != "Boss" || look->second.Head == Headwear::Crown) << row->Key;
  }
}

// The server draws by these rates in proportion: they are true as shown only where they make up the whole.
TEST_F(ContentTest, TheRatesOfEachSummonAddUp) {
  using Control = GachaControlMasterRev;
  using Prize = GachaRewardMasterRev;
  Install();
  for (auto& summon : GachaMasterRev::GetList()) {
    // The sum runs over both control groups together, so neither needs to reach 1 alone. Rates of
    // 0.7, 0.25 and 0.05 pass, and the tolerance takes up the rounding of rates written as text.
    double sum = 0;
    for (int group : {summon->ControlGroup1, summon->ControlGroup2})
      for (auto& control : Control::Where<&Control::ControlGroupID>(group))
        for (auto& prize : Prize::Where<&Prize::GachaRewardGroup>(control->RewardGroup)) {
          double rate = std::stod(prize->Rate);
          EXPECT_GT(rate, 0) << prize->GachaRewardID;
          sum += rate;
        }
    EXPECT_NEAR(sum, 1, 0.001) << summon->GachaID;
  }
}

TEST_F(ContentTest, ARunRepeatsForTheSameSeed) {
  Install();
  auto run = [](int worldId, unsigned seed) {
    // Seeding has to come before the world is made and initialized, since the draws happen there.
    // It also makes a run independent of those before it.
    Random::Seed(seed);
    auto world = std::make_shared<DataWorld>(worldId);
    world->InitializeAsync().Get();
    return Describe(*world);
  };
  std::set<std::string> runs;
  for (auto& row : WorldMaster::GetList()) {
    auto first = run(row->World, 1);
    EXPECT_EQ(first, run(row->World, 1));
    // If the seed had no effect, each world would add one string at most. With two worlds that is
    // 2, so a third string proves that some seed changed a run.
    for (unsigned seed : {1, 2, 3}) runs.insert(run(row->World, seed));
  }
  EXPECT_GT(runs.size(), WorldMaster::GetList().size()) << "other seeds give other runs";
}

}  // namespace
}  // namespace Korvane
