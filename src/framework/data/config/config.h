#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/data/crypto/crypto_manager.h"

namespace Tarsel {

namespace Network {

struct Config {
  FIELDS((std::string, HmacName, "Hmac"), (std::string, HmacKey), (std::string, CryptoKey),
         (int, Timeout, 30), (std::string, BaseURL), (std::string, DebugURL))
};

}  // namespace Network

// One server environment, with the base addresses of its calls and files.
struct ConnectionInfo {
  FIELDS((std::string, Target),  // the build stage that uses it
         (std::string, ApiUrl), (std::string, DebugUrl), (std::string, MasterUrl),
         (std::string, ResourceAndroidUrl), (std::string, ResourceIosUrl), (std::string, BuildVer))
};

// Where asset bundles come from.
ENUM(AssetBundlePath, PersistentData, StreamingAsset);
std::string ToPath(AssetBundlePath path);

// The client's fixed settings, from the built-in text "ConfigData". Keys are 16 bytes as Base64 text and
// stand only there.
struct Config {
  FIELDS((CryptoOption, DefaultCryptoOption), (std::string, SaveDataCryptoKey), (Network::Config, Network),
         (std::vector<std::string>, ToSceneNameRemoveWords, "Presenter"),
         (AssetBundlePath, AssetBundlesPathType, AssetBundlePath::PersistentData),
         (std::string, AssetBundlesDirectory, "Assets/AssetBundles"), (bool, UseStreamingAsset, false),
         (std::string, AssetBundleInfoFileName, "assetbundle_info.msgpack"), (std::string, AssetCryptoKey),
         (bool, IsUseLocalMaterData, false), (bool, IsUseLocalAssetBundleData, true),
         (std::string, UseLocalMsgPackPath),
         (int, KeptPictures, 250),             // megabytes of those drawn last, decoded
         (int, KeptSounds, 100),               // of those heard last
         (std::string, PictureUrl),            // of events' pictures, with a slash at the end
         (std::string, ConnectionInfoUrl),     // of the JSON list of environments
         (ConnectionInfo, DefaultConnection))  // where that list has none for this build

  // Read once and shared: what start-up writes into it, such as the server's address, everyone sees. Null,
  // with an error in the log, where there is no such text.
  static std::shared_ptr<Config> Instance();
  static std::shared_ptr<Config> Load();
  // For tests, and for tools with settings of their own.
  static void SetInstance(std::shared_ptr<Config> config);

  std::string AssetBundlesFullPath() const;
  std::string AssetBundlesLocalStorePath() const;
  std::string AssetBundlesStreamingAssetPath() const;
  std::string AssetBundlesStreamingAssetPathForUrl() const { return AssetBundlesStreamingAssetPath() + "/"; }
  static std::string OS() { return "Android"; }
};

}  // namespace Tarsel
