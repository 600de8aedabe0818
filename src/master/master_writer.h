#pragma once

#include "engine/reflect/msgpack.h"
#include "framework/framework.h"

namespace Korvane {

// Puts together what a master table's file holds. The game only reads tables; its tools and tests write them.
class MasterWriter {
 public:
  MasterWriter(const Type& recordType, bool keysAreText);

  void Add(const void* row);
  std::string Bytes() const;

  const Field& KeyField() const { return *_keyField; }

 private:
  const Type* _type;
  const Field* _keyField;
  uint32_t _count = 0;
  MessagePackWriter _rows;
};

}  // namespace Korvane
