#pragma once

#include "engine/assets/asset.h"

namespace engine {

// An asset as a component's setting, written as its path in files. Reads as null where there is none, unless
// its class makes a stand-in with `static std::shared_ptr<T> StandIn(const std::string& path)`.
template <AssetClass T>
class AssetLink {
 public:
  AssetLink() = default;
  AssetLink(std::nullptr_t) {}
  AssetLink(std::shared_ptr<T> asset) : _asset(std::move(asset)) {}
  explicit AssetLink(const char* path) { Parse(path, *this); }

  T* Get() const { return _asset.get(); }
  const engine::Shared<T>& Shared() const { return _asset; }
  T* operator->() const { return _asset.operator->(); }
  T& operator*() const { return *_asset; }
  explicit operator bool() const { return _asset != nullptr; }
  operator const engine::Shared<T>&() const { return _asset; }
  friend bool operator==(const AssetLink&, const AssetLink&) = default;

  static bool Parse(std::string_view path, AssetLink& link) {
    link._asset = path.empty() ? nullptr : LoadAsset<T>(std::string(path));
    if constexpr (requires { T::StandIn(std::string()); })
      if (!link._asset && !path.empty()) link._asset = T::StandIn(std::string(path));
    return link._asset || path.empty();
  }
  std::string Format() const { return _asset ? _asset->Path() : std::string(); }

 private:
  engine::Shared<T> _asset;
};

}  // namespace engine
