#pragma once

#include <string>
#include <string_view>

#include "engine/reflect/json.h"

namespace engine {

// Described records as arrays in declared order. A short array leaves the remaining fields zero, a long
// one's surplus is skipped, a wrong type throws FormatError.
void ReadMessagePack(std::string_view bytes, const Type& type, void* target);
std::string WriteMessagePack(const Type& type, const void* source);

template <class T>
T FromMessagePack(std::string_view bytes) {
  T result{};
  ReadMessagePack(bytes, TypeOf<T>(), &result);
  return result;
}
template <class T>
std::string ToMessagePack(const T& value) {
  return WriteMessagePack(TypeOf<T>(), &value);
}

// Values of unknown form.
Value ParseMessagePack(std::string_view bytes);
std::string WriteMessagePack(const Value& value);

// Takes one value after another out of MessagePack bytes. Everything throws FormatError for a wrong type
// and for bytes that end too early.
class MessagePackReader {
 public:
  explicit MessagePackReader(std::string_view bytes) : _rest(bytes) {}

  bool AtEnd() const { return _rest.empty(); }
  std::string_view Rest() const { return _rest; }
  bool SkipNull();  // false, and nothing taken, for anything but null
  bool ReadBool();
  int64_t ReadInt();
  double ReadNumber();
  std::string_view ReadString();  // lies in the bytes
  // The number of elements, or of keys with their values, that follow.
  size_t ReadListSize();
  size_t ReadMapSize();

  void Read(const Type& type, void* target);
  Value ReadValue();
  void Skip();

 private:
  class Nesting;

  uint8_t Peek() const;
  std::string_view Take(size_t count);
  template <class T>
  T TakeNumber();
  size_t CheckCount(size_t count, size_t leastBytes) const;
  [[noreturn]] void Fail(std::string_view expected) const;

  void ReadList(const Type& type, void* target);
  void ReadMap(const Type& type, void* target);
  void ReadRecord(const Type& type, void* target);

  std::string_view _rest;
  int _depth = 0;
};

// Puts one value after another, each in its shortest form.
class MessagePackWriter {
 public:
  void WriteNull();
  void WriteBool(bool value);
  void WriteInt(int64_t value);
  void WriteFloat(float value);
  void WriteDouble(double value);
  void WriteString(std::string_view value);
  // That many elements, or keys with their values, must follow.
  void WriteListSize(size_t count);
  void WriteMapSize(size_t count);

  void Write(const Type& type, const void* source);
  void Write(const Value& value);

  std::string bytes;

 private:
  template <class T>
  void Put(uint8_t marker, T number);
  void PutSize(size_t size, uint8_t shortMarker, size_t shortLimit, uint8_t marker8, uint8_t marker16);
};

}  // namespace engine
