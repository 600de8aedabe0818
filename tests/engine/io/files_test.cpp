/*
 * Checks what must outlive a broken-off write, a full disk or a damaged file: plain files, the
 * preferences and the device's secret. Files are replaced whole or not at all, and names from
 * outside are tested before they join a path. Preferences live in memory until a flush or a pause
 * writes them, so a reload stands for a new run. The secret is kept in two files, each of which is
 * mended from the other.
 */
#include "engine/io/files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "engine/core/log.h"
#include "engine/io/device.h"
#include "engine/io/full_disk.h"
#include "engine/io/preferences.h"
#include "support/temp_folder.h"

namespace engine {
namespace {

TEST(Files, AWriteThatIsNotFinishedLeavesTheOldFile) {
  TempFolder folder;
  auto file = folder / "a/b/file.txt";
  Files::Write(file, "old");
  {
    // Destroyed without being finished, the writer drops its half and the old text stays.
    FileWriter writer(file);
    writer.Append("half of the n");
  }
  EXPECT_EQ(Files::Read(file), "old");
  Files::Write(file, "new");
  EXPECT_EQ(Files::Read(file), "new");
  Files::Copy(file, folder / "a/copy.txt");
  EXPECT_EQ(Files::List(folder / "a", true), (std::vector<std::string>{"b/file.txt", "copy.txt"}));
  EXPECT_EQ(Files::List(folder / "a"), std::vector<std::string>{"copy.txt"});
  EXPECT_TRUE(Files::Delete(file));
  EXPECT_FALSE(Files::Delete(file));
  EXPECT_EQ(Files::Read(file), std::nullopt);
  EXPECT_EQ(Files::Read(folder / "a"), std::nullopt);
}

TEST(Files, NamesFromOutsideStayInTheirFolder) {
  EXPECT_EQ(Files::Join("/data/", "a.bin"), "/data/a.bin");
  EXPECT_EQ(Files::Join("/data", "..a"), "/data/..a");
  // The last name needs its length of 3: as a plain C string it would end at the zero byte and be
  // the valid name "a".
  const std::initializer_list<std::string_view> names = {
      "", ".", "..", "../a", "a/b", "a\\b", "/etc/passwd", std::string_view("a\0b", 3)};
  for (auto name : names) EXPECT_THROW(Files::Join("/data", name), FileError) << name;
  EXPECT_TRUE(Files::IsInnerPath("Prefabs/UI/Popup.png"));
  for (auto* path : {"", "/a", "a/../../b", "a//b", "a/", ".."})
    EXPECT_FALSE(Files::IsInnerPath(path)) << path;
}

TEST(Preferences, AreKeptAcrossRuns) {
  TempFolder folder;
  Preferences::Reload();
  Preferences::SetString("name", "Zoë \"x\"\n");
  Preferences::SetInt("count", -3);
  Preferences::SetString("gone", "x");
  Preferences::Delete("gone");
  Preferences::Flush();
  Preferences::SetString("unsaved", "x");
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetString("name"), "Zoë \"x\"\n");
  EXPECT_EQ(Preferences::GetInt("count"), -3);
  // A number isn't turned into text; the default comes back.
  EXPECT_EQ(Preferences::GetString("count", "none"), "none");
  EXPECT_FALSE(Preferences::Has("gone"));
  EXPECT_FALSE(Preferences::Has("unsaved"));
  Preferences::SetInt("count", 4);
  // Going into a pause writes the preferences without a flush.
  Device::Pauses().Publish(true);
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("count"), 4);
}

TEST(Preferences, ADamagedFileIsKeptAside) {
  TempFolder folder;
  Preferences::Reload();
  Preferences::SetInt("count", 4);
  Preferences::Flush();
  auto file = Files::PersistentFolder() + "/preferences.json";
  auto half = Files::Read(file)->substr(0, 8);
  Files::Write(file, half);
  Preferences::Reload();
  EXPECT_FALSE(Preferences::Has("count"));
  EXPECT_EQ(Files::Read(file + ".damaged"), half);
  SetDiskFull(true);
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("count", 7), 7) << "the game starts without the copy, too";
  SetDiskFull(false);
}

TEST(Preferences, WhatCannotBeSavedNowIsSavedLater) {
  TempFolder folder;
  Preferences::Reload();
  Preferences::SetInt("count", 4);
  auto file = Files::PersistentFolder() + "/preferences.json";
  // Puts a folder where the file belongs, so the flush can't write.
  Files::Write(file + "/in the way", "");
  Preferences::Flush();
  EXPECT_EQ(Preferences::GetInt("count"), 4);
  Files::Delete(file);
  // Nothing was set since the failed flush, so the change must still count as unsaved.
  Preferences::Flush();
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("count"), 4);
}

TEST(Device, KeepsItsIdAndSecretWhereOneFileIsDamaged) {
  TempFolder folder;
  auto id = Device::Id(), secret = Device::Secret();
  EXPECT_NE(id, secret);
  std::string zeros(secret.size(), '\0');
  for (auto* name : {"device_secret", "device_secret.copy"}) {
    auto file = folder / "own/" + name;
    Files::Delete(file);
    EXPECT_EQ(Device::Secret(), secret) << "lost: " << name;
    // Empty, cut short, and of the right length but all zeros; each must count as damaged.
    for (auto& damaged : {std::string(), secret.substr(0, 16), zeros}) {
      Files::Write(file, damaged);
      // With the disk full the secret comes from the other file but nothing can be mended; the
      // call after it does the mending.
      SetDiskFull(true);
      EXPECT_EQ(Device::Secret(), secret) << name;
      SetDiskFull(false);
      EXPECT_EQ(Device::Secret(), secret) << name;
      EXPECT_EQ(Files::Read(file), secret) << "mended, before the other is damaged";
    }
  }
  EXPECT_EQ(Device::Id(), id);

  Files::Write(folder / "own/device_secret", id);  // as of another account, which somebody has put there
  // A whole secret in the first file wins over a differing copy, and reading it overwrites the
  // copy.
  EXPECT_EQ(Device::Secret(), id);
  Files::Delete(folder / "own/device_secret");
  EXPECT_EQ(Device::Secret(), id) << "the copy has followed";
}

TEST(Device, OpensWebAndMailAddressesOnly) {
  std::vector<std::string> opened;
  Device::TheActions().openAddress = [&](const std::string& address) { opened.push_back(address); };
  for (auto* address : {"https://a.example/x", "file:///etc/passwd", "mailto:a@b.example", "intent://x"})
    Device::OpenAddress(address);
  // The action refers to the local list, so it must not outlive the test.
  Device::TheActions() = {};
  EXPECT_EQ(opened, (std::vector<std::string>{"https://a.example/x", "mailto:a@b.example"}));
}

}  // namespace
}  // namespace engine
