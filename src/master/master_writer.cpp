/*
 * Builds a MessagePack map of records: each row is appended as its key, then the record, and the
 * header, which needs the final count, goes in front only when the bytes are asked for.
 */
#include "master/master_writer.h"

namespace Korvane {
namespace {

const Field* FindKeyField(const Type& type, bool keysAreText) {
  auto& fields = type.fields();
  if (!keysAreText) return &fields.front();
  auto isText = [](const Field& field) { return field.type().kind == Type::Kind::NullableString; };
  // For MissileMaster, which has no Key field, this picks MissileId, its first text field.
  auto named = std::find_if(fields.begin(), fields.end(), [](auto& field) { return field.name == "Key"; });
  return named != fields.end() ? &*named : &*std::find_if(fields.begin(), fields.end(), isText);
}

}  // namespace

MasterWriter::MasterWriter(const Type& recordType, bool keysAreText)
    : _type(&recordType), _keyField(FindKeyField(recordType, keysAreText)) {}

void MasterWriter::Add(const void* row) {
  ++_count;
  _rows.Write(_keyField->type(), static_cast<const char*>(row) + _keyField->offset);
  _rows.Write(*_type, row);
}

std::string MasterWriter::Bytes() const {
  MessagePackWriter table;
  table.WriteMapSize(_count);
  return table.bytes + _rows.bytes;
}

}  // namespace Korvane
