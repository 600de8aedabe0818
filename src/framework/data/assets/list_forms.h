#pragma once

#include "framework/data/assets/asset_bundle_manager.h"

namespace Tarsel {

// The forms of the bundles' lists as members of records, for tools that walk over declared types. The files
// themselves hold the plain maps.
struct DummyForFormatter {
  using Versions = OrderedMap<std::string, int>;
  FIELDS((Versions, local), (FileList, global))
};

struct AssetBundleDataDummyForFormatter {
  FIELDS((AssetBundleList, dic))
};

}  // namespace Tarsel
