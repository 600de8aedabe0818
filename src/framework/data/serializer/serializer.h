#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/reflect/json.h"
#include "framework/framework.h"

namespace Tarsel {

// How records become bytes and back, so that save records and requests can change it in one place.
class ISerializer {
 public:
  virtual ~ISerializer() = default;

  virtual std::string Write(const Type& type, const void* value) const = 0;
  virtual void Read(std::string_view bytes, const Type& type, void* value) const = 0;
  // For the log.
  virtual std::string ToJson(std::string_view bytes) const = 0;
};

// One compact JSON object; enums as numbers.
class ObjectJsonSerializer final : public ISerializer {
 public:
  std::string Write(const Type& type, const void* value) const override { return WriteJson(type, value); }
  void Read(std::string_view bytes, const Type& type, void* value) const override {
    ReadJson(bytes, type, value);
  }
  std::string ToJson(std::string_view bytes) const override { return std::string(bytes); }
};

}  // namespace Tarsel
