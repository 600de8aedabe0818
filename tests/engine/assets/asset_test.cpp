/*
 * Loads assets from a temporary shipped folder and from packed bundles through a small decoder of
 * its own. The decoder is registered once, before the tests run, and its kind and suffix tie files
 * named .note.json to Note. Failed loads are expected to give null, not an exception.
 */
#include "engine/assets/asset.h"

#include <gmock/gmock.h>

#include "engine/assets/bundle.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

using testing::ElementsAre;

struct Note : Asset {
  static constexpr AssetKind Kind = AssetKind::Tree;
  std::string text;
};
const bool registered =
    RegisterAssetDecoder(AssetKind::Tree, ".note.json", [](std::string_view bytes, const std::string&) {
      // Lets a file be found and still fail to decode, which LoadAsset has to turn into null.
      if (bytes == "bad") throw std::runtime_error("no note");
      auto note = std::make_shared<Note>();
      note->text = bytes;
      return note;
    });

TEST(Assets, AreFoundByPathAndKindAndShared) {
  TempFolder folder;
  auto put = [&](std::string name, std::string_view text) {
    Files::Write(Files::ShippedFolder() + "/Resources/" + name, text);
  };
  put("Texts/A.note.json", "a note");
  put("Texts/A.txt", "a text");
  put("Texts/Bad.note.json", "bad");
  // This file exists, but beside the resource folder, so a null below means that the path was
  // refused and not that nothing was there.
  put("../own/x.note.json", "outside");
  auto note = LoadAsset<Note>("Texts/A");
  ASSERT_NE(note, nullptr);
  EXPECT_EQ(note->text, "a note");
  EXPECT_EQ(note->Name(), "A");
  EXPECT_EQ(LoadAsset<Note>("Texts/A"), note);
  EXPECT_EQ(LoadAsset<TextAsset>("Texts/A")->Bytes, "a text");
  for (auto* path : {"Texts/Bad", "Texts/B", "", "../own/x"})
    EXPECT_EQ(LoadAsset<Note>(path), nullptr) << path;
  // A registered suffix is cut as a whole, an unknown one from its last dot; dots in folder names
  // stay.
  EXPECT_EQ(AssetPathOf("x/A.note.json"), "x/A");
  EXPECT_EQ(AssetPathOf("x/A.json"), "x/A");
  EXPECT_EQ(AssetPathOf("x.y/A.unknown"), "x.y/A");
}

TEST(Bundle, IsASourceWhileItIsOpen) {
  TempFolder folder;
  auto file = folder / "chara";
  auto bytes = Bundle::Pack(
      {{"Chara/A.note.json", "from the bundle"}, {"Chara/B.note.json", "other"}, {"Empty.txt", ""}});
  Files::Write(file, bytes);
  auto bundle = Bundle::Open(file);
  ASSERT_NE(bundle, nullptr);
  EXPECT_THAT(bundle->FileNames(), ElementsAre("Chara/A.note.json", "Chara/B.note.json", "Empty.txt"));
  auto note = LoadAsset<Note>("Chara/A");
  ASSERT_NE(note, nullptr);
  EXPECT_EQ(bundle->Load<TextAsset>("Empty")->Bytes, "");
  bundle->Close();
  // A loaded asset outlives its bundle, but what wasn't loaded before closing can't be found any
  // more.
  EXPECT_EQ(note->text, "from the bundle");
  EXPECT_EQ(LoadAsset<Note>("Chara/B"), nullptr);
}

TEST(Bundle, DamagedFilesAreNone) {
  TempFolder folder;
  auto file = folder / "chara";
  auto bytes = Bundle::Pack({{"A.note.json", "some longer text"}});
  for (size_t length : {0, 7, 12, 20, static_cast<int>(bytes.size()) - 1}) {
    Files::Write(file, bytes.substr(0, length));
    EXPECT_EQ(Bundle::Open(file), nullptr) << length;
  }
  // One changed bit in the last byte is noticed on loading, not on opening. The decoder would take
  // any text but "bad", so the null comes from the bundle.
  bytes.back() ^= 1;
  Files::Write(file, bytes);
  auto bundle = Bundle::Open(file);
  ASSERT_NE(bundle, nullptr);
  EXPECT_EQ(bundle->Load<Note>("A"), nullptr);
  bundle->Close();
  EXPECT_EQ(Bundle::Open(folder / "missing"), nullptr);
}

}  // namespace
}  // namespace engine
