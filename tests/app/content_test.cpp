#include "engine/io/files.h"
#include "engine/templates/scene_file.h"
#include "engine/templates/template.h"
#include "engine_test.h"
#include "support/temp_folder.h"

namespace Korvane {
namespace {

class ContentTest : public EngineTest {};

// Names of settings, parts and colours are only text there.
TEST_F(ContentTest, EveryTemplateAndSceneOfTheSandboxFitsTheCode) {
  auto bundles = std::make_shared<FolderAssetSource>("sandbox/content/AssetBundles");
  AddAssetSource(bundles);
  ScopedSubscription closing = Subscription::FromAction([bundles] { RemoveAssetSource(*bundles); });
  TempFolder folder("sandbox/content");
  int read = 0;
  for (auto& file : Files::List("sandbox/content", true)) {
    auto kind = IsFileOf(AssetKind::Template, file) ? AssetKind::Template : AssetKind::Scene;
    if (!IsFileOf(kind, file)) continue;
    EXPECT_TRUE(DecodeAsset(kind, *Files::Read("sandbox/content/" + file), file)) << file;
    ++read;
  }
  EXPECT_GT(read, 20);
  EXPECT_THAT(LogLines(), testing::IsEmpty());
}

}  // namespace
}  // namespace Korvane
