#include <filesystem>

#include "data/characters/data_character_enemy.h"
#include "data/characters/data_character_hero.h"
#include "data/rewards/reward_extension.h"
#include "data/run/data_world.h"
#include "data/skills/data_time_effect.h"
#include "engine/reflect/msgpack.h"
#include "engine/assets/bundle.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "master/master_updater.h"
#include "master/reward_masters.h"
#include "packer/content_packer.h"
#include "support/temp_folder.h"

// The sandbox's own content, packed and read by the game.
namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr auto List = "web/master/dev/MasterList.msgpack";

class ContentTest : public EngineTest {
 protected:
  static void SetUpTestSuite() {
    _folder = std::make_unique<TempFolder>();
    EXPECT_THAT(PackContent("sandbox/content", *_folder / "out"), IsEmpty());
  }
  static void TearDownTestSuite() {
    MasterLoader::ClearCacheAll();
    Config::SetInstance(nullptr);
    _folder.reset();
  }

  static std::string Packed(const std::string& file) {
    return Files::Read(*_folder / ("out/" + file)).value_or("missing");
  }

  // As a new installation does.
  void Install() {
    Files::SetFolders(*_folder / "own", *_folder / "out/shipped");
    auto download = [](std::string url) -> Task<std::optional<std::string>> {
      return Task<std::optional<std::string>>::FromResult(Packed(url));
    };
    MasterUpdater([] { return std::string("web/master/dev/"); }, download).DownloadAsync().Get();
  }

  inline static std::unique_ptr<TempFolder> _folder;
};

TEST_F(ContentTest, OnlyWhatHasChangedGetsANewVersion) {
  auto before = Packed(List), bundles = Packed("web/assetbundle/dev/android/ResourceList.msgpack");
  auto content = *_folder / "content";
  std::filesystem::copy("sandbox/content", content, std::filesystem::copy_options::recursive);
  PackContent(content, *_folder / "out");
  EXPECT_EQ(Packed(List), before);
  Files::Write(content + "/master/BanNickNameMaster.json", "[]");
  PackContent(content, *_folder / "out");
  std::vector<std::string> changed;
  auto old = FromMessagePack<FileList>(before);
  for (auto& [name, file] : FromMessagePack<FileList>(Packed(List)))
    if (file.Version > old.Find(name)->Version) changed.push_back(name);
  EXPECT_THAT(changed, ElementsAre("BanNickNameMaster.msgpack", "MasterList.msgpack"));
  EXPECT_EQ(Packed("web/assetbundle/dev/android/ResourceList.msgpack"), bundles);
}

TEST_F(ContentTest, MissileTablesComeInABundle) {
  auto bundle = Bundle::Open(*_folder / "out/web/assetbundle/dev/android/master");
  ASSERT_TRUE(bundle);
  EXPECT_EQ(bundle->Load<TextAsset>("Master/MissileMaster")->Bytes,
            Packed("web/master/dev/MissileMaster.msgpack"));
  EXPECT_EQ(Packed("shipped/Master/MissileMaster.msgpack"), "missing");
  EXPECT_EQ(Packed("shipped/Master/WorldMaster.msgpack"), Packed("web/master/dev/WorldMaster.msgpack"));
  bundle->Close();
}

TEST_F(ContentTest, EverythingCanBeBuilt) {
  Install();
  for (auto& row : EquipMaster::GetList()) EXPECT_TRUE(DataEquip::Create(row->id, row->MaxLevel, {}));
  for (auto& row : RevenantMaster::GetList()) {
    auto hero = std::make_shared<DataCharacterHero>(row, EquipList(), AbilityList(), row->MaxLevel);
    EXPECT_GT(hero->GetBattlePower(), 0);
    EXPECT_EQ(hero->WeaponBaseMissileScripts().size(), 3u) << row->id;
    EXPECT_EQ(hero->WeaponChargeMissileScripts().size(), 2u) << row->id;
  }
  for (auto& row : EnemyMaster::GetList()) EXPECT_GT(DataCharacterEnemy(row, 10).Hp(), 0) << row->Key;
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

}  // namespace
}  // namespace Korvane
