/*
 * Registers, during static initialisation, the decoder that turns the JSON of an ".icons.json"
 * asset into a shared IconImageMeta.
 */
#include "common/tables/icon_image_meta.h"

#include "engine/reflect/json.h"

namespace Korvane {
namespace {

[[maybe_unused]] const bool iconImageMetaRegistered =
    RegisterAssetDecoder(AssetKind::Settings, ".icons.json", [](std::string_view bytes, const std::string&) {
      return std::make_shared<IconImageMeta>(FromJson<IconImageMeta>(bytes));
    });

}  // namespace
}  // namespace Korvane
