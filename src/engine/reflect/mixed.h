#pragma once

#include <memory>
#include <string_view>

#include "engine/reflect/type.h"

namespace engine {

// Records of several classes in one list, told apart in files by their "class":
//
//   struct Warning : MixedRecord {};
//   struct FanWarning : Warning {
//     MIXED_RECORD(FanWarning)
//     FIELDS((float, Angle), (float, Size, 1.0f))
//   };
//   REGISTER_MIXED_RECORD(FanWarning);
//
//   SETTINGS((std::vector<std::shared_ptr<Warning>>, warnings))
//   "warnings": [{"class": "FanWarning", "Angle": 30}]
struct MixedRecord {
  virtual ~MixedRecord() = default;
  virtual const MixedClass& GetMixedClass() const = 0;
};

#define MIXED_RECORD(Self)                                                                    \
  static const ::engine::MixedClass& Class() {                                                \
    static const ::engine::MixedClass mixedClass{                                             \
        #Self, &::engine::TypeOf<Self>,                                                       \
        []() -> std::shared_ptr<::engine::MixedRecord> { return std::make_shared<Self>(); }}; \
    return mixedClass;                                                                        \
  }                                                                                           \
  const ::engine::MixedClass& GetMixedClass() const override { return Class(); }

#define REGISTER_MIXED_RECORD(Self) \
  [[maybe_unused]] inline const bool registeredRecord##Self = ::engine::MixedClass::Register(Self::Class())

}  // namespace engine
