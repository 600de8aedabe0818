/*
 * Decodes the sandbox's content through the engine's asset readers and expects a log that stays
 * empty. The bundles are added as an asset source first; then each listed file is decoded under
 * every kind but text that it fits, and six text assets are read into their types. The log is
 * checked last, after all the reading that could write to it.
 */
#include "common/tables/sprite_tables.h"
#include "core/analytics/service_settings.h"
#include "data/characters/common_icon_table.h"
#include "engine/draw/theme.h"
#include "engine/figures/figure_look.h"
#include "engine/io/files.h"
#include "engine_test.h"
#include "framework/data/config/config.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

class ContentTest : public EngineTest {
 protected:
  template <class T>
  void ReadText(const std::string& path) {
    auto text = LoadAsset<TextAsset>(path);
    // A failed assertion leaves only this method, so the test still reads the tables after it.
    ASSERT_TRUE(text) << path;
    RecordIn<T>(*text);
  }
};

// Names of settings, parts, tasks and colours are only text there: whatever nothing takes is logged with its
// file.
TEST_F(ContentTest, EveryFileOfTheSandboxFitsTheCode) {
  auto bundles = std::make_shared<FolderAssetSource>("sandbox/content/AssetBundles");
  AddAssetSource(bundles);
  ScopedSubscription closing = Subscription::FromAction([bundles] { RemoveAssetSource(*bundles); });
  TempFolder folder("sandbox/content");
  std::map<AssetKind, int> read;
  for (auto& file : Files::List("sandbox/content", true))
    for (auto kind : EnumValues<AssetKind>()) {
      if (kind == AssetKind::Text || !IsFileOf(kind, file)) continue;
      auto asset = DecodeAsset(kind, *Files::Read("sandbox/content/" + file), file);
      EXPECT_TRUE(asset) << file;
      if (auto* texture = dynamic_cast<Texture*>(asset.get())) texture->Pixels();  // decodes it
      ++read[kind];
    }
  // Without this floor a wrong path would pass: a folder with nothing to list decodes nothing and
  // logs nothing.
  for (auto kind : {AssetKind::Template, AssetKind::Scene, AssetKind::Tree, AssetKind::AnimatorGraph})
    EXPECT_GT(read[kind], 20) << EnumName(kind);
  ReadText<std::map<std::string, FigureLook>>("FigureLooks");
  ReadText<Config>("ConfigData");
  ReadText<ServiceSettings>("OutsideServices");
  ReadText<Theme>("Theme");
  ReadText<CommonIconTable>("SpriteTable/CommonIconTable");
  ReadText<BattleSelectRoomIconTable>("SpriteTable/BattleSelectRoomIconTable");
  EXPECT_THAT(LogLines(), testing::IsEmpty());
}

}  // namespace
}  // namespace Korvane
