#pragma once

#include <gmock/gmock.h>

#include "engine/io/files.h"
#include "framework/data/assets/master_loader.h"
#include "packer/content_packer.h"
#include "support/temp_folder.h"

namespace Korvane {

// The sample content's own tables, as the game gets them. It is packed once for all tests.
inline void UseSampleContent() {
  static const TempFolder folder;
  static const auto faults = PackContent("sandbox/content", folder / "out");
  ASSERT_THAT(faults, testing::IsEmpty());
  MasterLoader::SetSource([](std::string_view table) {
    auto file = folder / fmt::format("out/web/master/dev/{}.msgpack", table);
    return MasterLoader::Unwrap(Files::Read(file).value());
  });
}

class SampleContentTest : public testing::Test {
 protected:
  void SetUp() override { UseSampleContent(); }
  ~SampleContentTest() override { MasterLoader::SetSource(nullptr); }
};

}  // namespace Korvane
