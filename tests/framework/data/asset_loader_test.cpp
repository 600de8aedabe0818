/*
 * Checks that loaders find a file's content in the shipped resources, in other folders and on the
 * web, alone or asked one after another. What can't be found comes back as no value or null, not
 * as an exception.
 */
#include "framework/data/assets/asset_loader.h"

#include <gtest/gtest.h>

#include "support/http_server.h"
#include "support/temp_folder.h"

namespace Tarsel {
namespace {

TEST(AssetLoader, AsksTheSourcesInOrder) {
  TempFolder folder;
  Files::Write(Files::ShippedFolder() + "/Resources/Texts/A.txt", "built-in");
  Files::Write(Files::ShippedFolder() + "/Resources/A/B.txt", "inner");
  Files::Write(folder / "more/Texts/A.txt", "other");
  Files::Write(folder / "more/Texts/B.txt", "only there");
  FolderAssetSource more(folder / "more");
  auto builtin = std::make_shared<ResourcesAssetLoader>();
  auto all = std::make_shared<MultiAssetLoader>(
      std::vector<std::shared_ptr<IAssetLoader>>{builtin, std::make_shared<ResourcesAssetLoader>(more)});
  // Both sources have this text and the first in the list wins. The next one exists only in the
  // second source.
  EXPECT_EQ(all->LoadBytesAsync("Texts/A").Get(), "built-in");
  EXPECT_EQ(all->LoadBytesAsync("Texts/B.png").Get(), "only there");
  // Extensions are dropped from folders too, so this finds A/B.txt.
  EXPECT_EQ(all->LoadBytesAsync("A.png/B.png").Get(), "inner");
  EXPECT_EQ(all->LoadBytesAsync("Texts/C").Get(), std::nullopt);
  EXPECT_EQ(all->LoadAsync("Texts/A", AssetKind::Template).Get(), nullptr);
  EXPECT_EQ(builtin->LoadBytesAsync("Texts/B").Get(), std::nullopt);
}

TEST(AssetLoader, ReadsFilesFromFoldersAndTheWeb) {
  TempFolder folder;
  TestServer server;
  server.Get("/x.bin",
             [](auto&, httplib::Response& reply) { reply.set_content("from the web", "text/plain"); });
  server.Start();
  Files::Write(folder / "x.bin", "from a folder");
  Files::Write(Files::ShippedFolder() + "/x.bin", "shipped");
  auto local = std::make_shared<FileAssetLoader>("file://");
  EXPECT_EQ(local->LoadBytesAsync(folder / "x.bin").Get(), "from a folder");
  EXPECT_EQ(local->LoadBytesAsync(folder / "y.bin").Get(), std::nullopt);
  EXPECT_EQ(std::make_shared<StreamingAssetsAssetLoader>()->LoadBytesAsync("x.bin").Get(), "shipped");
  auto web = std::make_shared<FileAssetLoader>(server.Address());
  // The web needs the loop to run until the reply is in, hence Await; the local files above are
  // there at once.
  EXPECT_EQ(Await(web->LoadBytesAsync("x.bin")), "from the web");
  EXPECT_EQ(Await(web->LoadBytesAsync("y.bin")), std::nullopt);
  // A full path into the shipped folder is read from there even by a loader made for a web
  // address.
  EXPECT_EQ(web->LoadBytesAsync(Files::ShippedFolder() + "/x.bin").Get(), "shipped");
  EXPECT_EQ(std::make_shared<FileAssetLoader>("x://")->LoadBytesAsync("y").Get(), std::nullopt);
}

}  // namespace
}  // namespace Tarsel
