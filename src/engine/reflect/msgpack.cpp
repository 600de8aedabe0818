/*
 * Reads and writes MessagePack, either straight between bytes and an object laid out by a Type or
 * through the generic Value. The reader keeps a view of the bytes that are left: Peek looks at the
 * next marker and Take cuts bytes off the front, so each read must consume exactly its own value.
 * Records travel as lists without field names, which makes the order of a type's fields part of
 * the format. Bad data throws FormatError, and the target may then be partly filled. The writer
 * appends to one string.
 */
#include "engine/reflect/msgpack.h"

#include <bit>
#include <cstring>

namespace engine {
namespace {

constexpr int kDeepestPackedNesting = 500;

// The first byte of a value says what follows. The small forms carry their number in it.
enum Marker : uint8_t {
  kSmallMap = 0x80,
  kSmallList = 0x90,
  kSmallString = 0xa0,
  kNull = 0xc0,
  kFalse = 0xc2,
  kTrue = 0xc3,
  kBinary8 = 0xc4,
  kExtension8 = 0xc7,
  kFloat = 0xca,
  kDouble = 0xcb,
  kUInt8 = 0xcc,
  kUInt16 = 0xcd,
  kUInt32 = 0xce,
  kUInt64 = 0xcf,
  kInt8 = 0xd0,
  kInt16 = 0xd1,
  kInt32 = 0xd2,
  kInt64 = 0xd3,
  kFixedExtension = 0xd4,
  kString8 = 0xd9,
  kString16 = 0xda,
  kString32 = 0xdb,
  kList16 = 0xdc,
  kList32 = 0xdd,
  kMap16 = 0xde,
  kMap32 = 0xdf,
  kSmallestInt = 0xe0,
};

// Clears the bits that hold the number and compares the rest: 0x93 with mask 0x0f leaves 0x90, a
// small list, and the 3 that was masked out is its size.
bool IsSmall(uint8_t marker, Marker kind, uint8_t mask) {
  return (marker & static_cast<uint8_t>(~mask)) == kind;
}

// Its own inverse, so reading and writing share it. Goes through a byte array so that it works for
// floats as well as integers.
template <class T>
T SwapBytes(T number) {  // the format is big-endian
  if constexpr (std::endian::native == std::endian::little) {
    auto bytes = std::bit_cast<std::array<char, sizeof(T)>>(number);
    std::reverse(bytes.begin(), bytes.end());
    number = std::bit_cast<T>(bytes);
  }
  return number;
}

// What a field is when its record is shorter than its class: never the field's declared default.
void SetZero(const Type& type, void* target) {
  using Kind = Type::Kind;
  switch (type.kind) {
    case Kind::Bool:
    case Kind::Int:
    case Kind::Float:
    case Kind::Enum:
      // type.size covers each width of integer and float; with all bits zero they are 0, 0.0 and
      // false.
      std::memset(target, 0, type.size);
      break;
    case Kind::String:
      static_cast<std::string*>(target)->clear();
      break;
    case Kind::NullableString:
      static_cast<NullableString*>(target)->SetNull();
      break;
    case Kind::Optional:
      type.reset(target);
      break;
    case Kind::List:
    case Kind::Map:
      type.clear(target);
      break;
    case Kind::Record:
      // Goes down into nested records, because a record has no empty state of its own.
      for (auto& field : type.fields()) SetZero(field.type(), static_cast<char*>(target) + field.offset);
      break;
    case Kind::Parsed:
    case Kind::Mixed:
    case Kind::Reference:
      // Kinds without a zero of their own keep what they hold.
      break;
  }
}

}  // namespace

// Counts the depth for as long as it lives, so that leaving by an exception or an early return
// steps back out too. The functions that read containers each hold one: 500 levels pass, the next
// throws.
class MessagePackReader::Nesting {
 public:
  explicit Nesting(MessagePackReader& reader) : _reader(reader) {
    if (++reader._depth > kDeepestPackedNesting) throw FormatError("nested too deeply");
  }
  ~Nesting() { --_reader._depth; }

 private:
  MessagePackReader& _reader;
};

uint8_t MessagePackReader::Peek() const {
  if (_rest.empty()) throw FormatError("the data ends too early");
  return static_cast<uint8_t>(_rest.front());
}

// Returns a view into the caller's bytes, not a copy, so it holds only as long as they do. The
// count is checked first because substr would quietly return less.
std::string_view MessagePackReader::Take(size_t count) {
  if (count > _rest.size()) throw FormatError("the data ends too early");
  auto taken = _rest.substr(0, count);
  _rest.remove_prefix(count);
  return taken;
}

template <class T>
T MessagePackReader::TakeNumber() {
  T number;
  // Copied bytewise because the number may lie at an address that isn't aligned for T.
  std::memcpy(&number, Take(sizeof(T)).data(), sizeof(T));
  return SwapBytes(number);
}

// A damaged count must not make anyone reserve memory for it.
size_t MessagePackReader::CheckCount(size_t count, size_t leastBytes) const {
  // An element takes at least `leastBytes`, 2 for a map's key and value, so with 10 bytes left a
  // map of 6 is refused. Dividing the rest, not multiplying the count, rules out an overflow.
  if (count > _rest.size() / leastBytes) throw FormatError("the data ends too early");
  return count;
}

void MessagePackReader::Fail(std::string_view expected) const {
  // Shows the marker by peeking, so callers must fail before they take it.
  throw FormatError(fmt::format("expected {}, found {:#04x}", expected, Peek()));
}

bool MessagePackReader::SkipNull() {
  if (Peek() != kNull) return false;
  Take(1);
  return true;
}

bool MessagePackReader::ReadBool() {
  auto marker = Peek();
  if (marker != kTrue && marker != kFalse) Fail("true or false");
  Take(1);
  return marker == kTrue;
}

int64_t MessagePackReader::ReadInt() {
  auto marker = Peek();
  // Small integers are their own marker: 0x00 to 0x7f are 0 to 127, and 0xe0 to 0xff, read as
  // signed bytes, are -32 to -1.
  if (marker < kSmallMap || marker >= kSmallestInt) return static_cast<int8_t>(TakeNumber<uint8_t>());
  if (marker < kUInt8 || marker > kInt64) Fail("an integer");
  Take(1);
  switch (marker) {
    case kUInt8:
      return TakeNumber<uint8_t>();
    case kUInt16:
      return TakeNumber<uint16_t>();
    case kUInt32:
      return TakeNumber<uint32_t>();
    case kInt8:
      return TakeNumber<int8_t>();
    case kInt16:
      return TakeNumber<int16_t>();
    case kInt32:
      return TakeNumber<int32_t>();
    case kInt64:
      return TakeNumber<int64_t>();
    // Only kUInt64 gets here, the one form whose numbers can exceed an int64_t.
    default: {
      auto number = TakeNumber<uint64_t>();
      if (!std::in_range<int64_t>(number)) throw FormatError(fmt::format("{} is out of range", number));
      return static_cast<int64_t>(number);
    }
  }
}

double MessagePackReader::ReadNumber() {
  auto marker = Peek();
  // Integers are taken as well, since a whole number may come in a shorter form; anything else
  // fails in ReadInt.
  if (marker != kFloat && marker != kDouble) return static_cast<double>(ReadInt());
  Take(1);
  return marker == kFloat ? static_cast<double>(TakeNumber<float>()) : TakeNumber<double>();
}

std::string_view MessagePackReader::ReadString() {
  auto marker = Peek();
  if (IsSmall(marker, kSmallString, 0x1f)) {
    Take(1);
    return Take(marker & 0x1f);
  }
  if (marker < kString8 || marker > kString32) Fail("text");
  Take(1);
  // The inner call runs first, so the length is taken before the text that follows it.
  if (marker == kString8) return Take(TakeNumber<uint8_t>());
  if (marker == kString16) return Take(TakeNumber<uint16_t>());
  return Take(TakeNumber<uint32_t>());
}

size_t MessagePackReader::ReadListSize() {
  auto marker = Peek();
  if (!IsSmall(marker, kSmallList, 0x0f) && marker != kList16 && marker != kList32) Fail("a list");
  Take(1);
  if (marker == kList16) return CheckCount(TakeNumber<uint16_t>(), 1);
  if (marker == kList32) return CheckCount(TakeNumber<uint32_t>(), 1);
  return CheckCount(marker & 0x0f, 1);
}

size_t MessagePackReader::ReadMapSize() {
  auto marker = Peek();
  if (!IsSmall(marker, kSmallMap, 0x0f) && marker != kMap16 && marker != kMap32) Fail("a map");
  Take(1);
  if (marker == kMap16) return CheckCount(TakeNumber<uint16_t>(), 2);
  if (marker == kMap32) return CheckCount(TakeNumber<uint32_t>(), 2);
  return CheckCount(marker & 0x0f, 2);
}

void MessagePackReader::Read(const Type& type, void* target) {
  using Kind = Type::Kind;
  // Booleans, numbers and enums are dealt with before the check for null, so a null fails for them
  // instead of turning into zero.
  switch (type.kind) {
    case Kind::Bool:
      *static_cast<bool*>(target) = ReadBool();
      return;
    case Kind::Int:
    case Kind::Enum: {
      auto number = ReadInt();
      if (!StoreInt(type, target, number)) throw FormatError(fmt::format("{} is out of range", number));
      return;
    }
    case Kind::Float:
      StoreFloat(type, target, ReadNumber());
      return;
    default:
      break;
  }
  // Unlike in JSON, null doesn't keep the default: a string becomes empty, and a record goes
  // through SetZero field by field.
  if (SkipNull()) return SetZero(type, target);
  switch (type.kind) {
    case Kind::String:
      *static_cast<std::string*>(target) = ReadString();
      return;
    case Kind::NullableString:
      static_cast<NullableString*>(target)->Set(ReadString());
      return;
    case Kind::Parsed: {
      auto text = ReadString();
      if (!type.parse(target, text)) throw FormatError(fmt::format("\"{}\" is no {}", text, type.name));
      return;
    }
    case Kind::Optional:
      return Read(type.element(), type.emplace(target));
    case Kind::List:
      return ReadList(type, target);
    case Kind::Map:
      return ReadMap(type, target);
    case Kind::Record:
      return ReadRecord(type, target);
    default:
      throw FormatError("a reference is no data");
  }
}

void MessagePackReader::ReadList(const Type& type, void* target) {
  Nesting nesting(*this);
  size_t count = ReadListSize();
  type.clear(target);
  type.resize(target, count);
  size_t room = type.count(target);  // of a fixed list
  for (size_t i = 0; i < count; ++i) {
    if (i < room) {
      Read(type.element(), type.at(target, i));
    } else {
      // Elements without room still have to be consumed, or the next value would start in the
      // middle of this list: a fixed list of 3 that gets 5 skips 2.
      Skip();
    }
  }
}

void MessagePackReader::ReadMap(const Type& type, void* target) {
  Nesting nesting(*this);
  type.clear(target);
  for (size_t left = ReadMapSize(); left > 0; --left) {
    // The key is read as a Value because MapSlot turns it into the type that the map's keys have.
    auto key = ReadValue();
    Read(type.element(), MapSlot(type, target, key));
  }
}

// Matches values to fields by position alone. A field added at the end goes through SetZero when
// older data lacks it; one put in the middle would take its neighbour's value.
void MessagePackReader::ReadRecord(const Type& type, void* target) {
  Nesting nesting(*this);
  auto& fields = type.fields();
  size_t count = ReadListSize();
  size_t known = std::min(count, fields.size());
  // Lives outside the try so that the handler can name the field that failed and the later loops
  // can carry on. With 5 fields, 3 values leave fields 3 and 4 to SetZero, and 7 values make Skip
  // run twice.
  size_t i = 0;
  try {
    for (; i < known; ++i) Read(fields[i].type(), static_cast<char*>(target) + fields[i].offset);
  } catch (const FormatError& error) {
    throw FormatError(fmt::format("{}.{}: {}", type.name, fields[i].name, error.what()));
  }
  // Outside the try, because here i can be past the last field and the handler would have no name
  // for it.
  for (; i < count; ++i) Skip();
  for (; i < fields.size(); ++i) SetZero(fields[i].type(), static_cast<char*>(target) + fields[i].offset);
}

Value MessagePackReader::ReadValue() {
  auto marker = Peek();
  if (SkipNull()) return Value();
  if (marker == kTrue || marker == kFalse) return ReadBool();
  if (marker == kFloat || marker == kDouble) return ReadNumber();
  if (IsSmall(marker, kSmallString, 0x1f) || (marker >= kString8 && marker <= kString32)) return ReadString();
  // Null, booleans, floats and text have returned by now and don't count towards the depth.
  Nesting nesting(*this);
  if (IsSmall(marker, kSmallMap, 0x0f) || marker == kMap16 || marker == kMap32) {
    Value object{Value::Members()};
    for (size_t left = ReadMapSize(); left > 0; --left) {
      // Read in a statement of its own: as two arguments of Append, key and value could be read in
      // either order.
      auto key = ReadValue().AsString();
      object.Append(std::move(key), ReadValue());
    }
    return object;
  }
  if (IsSmall(marker, kSmallList, 0x0f) || marker == kList16 || marker == kList32) {
    Value list{Value::List()};
    for (size_t left = ReadListSize(); left > 0; --left) list.Append(ReadValue());
    return list;
  }
  return ReadInt();
}

// Moves past one value without keeping it. Binary and extension data is measured here because
// ReadValue doesn't take it; the rest is read and dropped.
void MessagePackReader::Skip() {
  auto marker = Peek();
  if (marker >= kBinary8 && marker < kExtension8) {
    Take(1);
    Take(marker == kBinary8       ? TakeNumber<uint8_t>()
         : marker == kBinary8 + 1 ? TakeNumber<uint16_t>()
                                  : TakeNumber<uint32_t>());
  } else if (marker >= kExtension8 && marker < kFloat) {
    Take(1);
    size_t size = marker == kExtension8       ? TakeNumber<uint8_t>()
                  : marker == kExtension8 + 1 ? TakeNumber<uint16_t>()
                                              : TakeNumber<uint32_t>();
    // One more byte for the extension's type, which its size doesn't count.
    Take(1 + size);
  } else if (marker >= kFixedExtension && marker < kString8) {
    // The marker, the type byte and the data: 0xd6 is 2 past kFixedExtension, so 2 + 4 = 6 bytes
    // go.
    Take(2 + (size_t(1) << (marker - kFixedExtension)));
  } else {
    ReadValue();
  }
}

void ReadMessagePack(std::string_view bytes, const Type& type, void* target) {
  MessagePackReader(bytes).Read(type, target);
}

Value ParseMessagePack(std::string_view bytes) { return MessagePackReader(bytes).ReadValue(); }

void MessagePackWriter::WriteNull() { bytes += static_cast<char>(kNull); }
void MessagePackWriter::WriteBool(bool value) { bytes += static_cast<char>(value ? kTrue : kFalse); }
void MessagePackWriter::WriteFloat(float value) { Put(kFloat, value); }
void MessagePackWriter::WriteDouble(double value) { Put(kDouble, value); }

template <class T>
void MessagePackWriter::Put(uint8_t marker, T number) {
  auto swapped = std::bit_cast<std::array<char, sizeof(T)>>(SwapBytes(number));
  bytes += static_cast<char>(marker);
  bytes.append(swapped.data(), swapped.size());
}

// Picks the shortest form by value, whatever the width of the field it came from: 200 becomes 0xcc
// 0xc8, and -200 becomes 0xd1 0xff 0x38.
void MessagePackWriter::WriteInt(int64_t value) {
  if (value >= -32 && value <= 127) {
    // The low byte is marker and number in one: -1 gives 0xff and -32 gives 0xe0, the same ranges
    // that ReadInt takes back.
    bytes += static_cast<char>(value);
  } else if (value >= 0) {
    if (value <= UINT8_MAX) return Put(kUInt8, static_cast<uint8_t>(value));
    if (value <= UINT16_MAX) return Put(kUInt16, static_cast<uint16_t>(value));
    if (value <= UINT32_MAX) return Put(kUInt32, static_cast<uint32_t>(value));
    Put(kUInt64, static_cast<uint64_t>(value));
  } else {
    if (value >= INT8_MIN) return Put(kInt8, static_cast<int8_t>(value));
    if (value >= INT16_MIN) return Put(kInt16, static_cast<int16_t>(value));
    if (value >= INT32_MIN) return Put(kInt32, static_cast<int32_t>(value));
    Put(kInt64, value);
  }
}

// `marker8` is 0 for what has no form with a one-byte size; the form with four bytes comes after `marker16`.
void MessagePackWriter::PutSize(size_t size, uint8_t shortMarker, size_t shortLimit, uint8_t marker8,
                                uint8_t marker16) {
  if (size < shortLimit) {
    // Below the limit a size fits in the bits that the marker leaves free: a list of 3 is 0x90 | 3
    // = 0x93.
    bytes += static_cast<char>(shortMarker | size);
  } else if (marker8 && size <= UINT8_MAX) {
    Put(marker8, static_cast<uint8_t>(size));
  } else if (size <= UINT16_MAX) {
    // A list of 20 lands here, having no form with a one-byte size: 0xdc 0x00 0x14.
    Put(marker16, static_cast<uint16_t>(size));
  } else {
    Put(static_cast<uint8_t>(marker16 + 1), static_cast<uint32_t>(size));
  }
}

void MessagePackWriter::WriteString(std::string_view value) {
  PutSize(value.size(), kSmallString, 32, kString8, kString16);
  bytes += value;
}

void MessagePackWriter::WriteListSize(size_t count) { PutSize(count, kSmallList, 16, 0, kList16); }
void MessagePackWriter::WriteMapSize(size_t count) { PutSize(count, kSmallMap, 16, 0, kMap16); }

void MessagePackWriter::Write(const Type& type, const void* source) {
  using Kind = Type::Kind;
  auto readable = const_cast<void*>(source);  // a type reaches into a value through plain pointers
  switch (type.kind) {
    case Kind::Bool:
      return WriteBool(*static_cast<const bool*>(source));
    case Kind::Int:
    case Kind::Enum:
      return WriteInt(LoadInt(type, source));
    case Kind::Float:
      if (type.size == sizeof(float)) return WriteFloat(*static_cast<const float*>(source));
      return WriteDouble(*static_cast<const double*>(source));
    case Kind::String:
      return WriteString(*static_cast<const std::string*>(source));
    case Kind::NullableString: {
      auto& text = *static_cast<const NullableString*>(source);
      return text.IsNull() ? WriteNull() : WriteString(text);
    }
    case Kind::Parsed:
      return WriteString(type.format(source));
    case Kind::Optional: {
      auto content = type.get(readable);
      return content ? Write(type.element(), content) : WriteNull();
    }
    case Kind::List:
      WriteListSize(type.count(source));
      for (size_t i = 0; i < type.count(source); ++i) Write(type.element(), type.at(readable, i));
      return;
    case Kind::Map:
      // The count goes out first, so VisitMap has to visit exactly that many entries, or a reader
      // would lose its place.
      WriteMapSize(type.count(source));
      VisitMap(type, source, [&](const void* key, const void* value) {
        Write(*type.key, key);
        Write(type.element(), value);
      });
      return;
    case Kind::Record:
      // Fields are written even at their defaults, since ReadRecord knows a value only by its
      // place.
      WriteListSize(type.fields().size());
      for (auto& field : type.fields()) Write(field.type(), static_cast<const char*>(source) + field.offset);
      return;
    case Kind::Mixed:
    case Kind::Reference:
      throw FormatError("a reference is no data");
  }
}

void MessagePackWriter::Write(const Value& value) {
  if (value.IsNull()) {
    WriteNull();
  } else if (value.IsBool()) {
    WriteBool(value.AsBool());
  } else if (value.IsInt()) {
    // Asked before IsNumber, which holds for integers too; the other way round, 5 would go out as
    // a double.
    WriteInt(value.AsInt());
  } else if (value.IsNumber()) {
    WriteDouble(value.AsDouble());
  } else if (value.IsString()) {
    WriteString(value.AsString());
  } else if (value.IsList()) {
    WriteListSize(value.AsList().size());
    for (auto& element : value.AsList()) Write(element);
  } else {
    WriteMapSize(value.AsMembers().size());
    for (auto& [name, member] : value.AsMembers()) {
      WriteString(name);
      Write(member);
    }
  }
}

std::string WriteMessagePack(const Type& type, const void* source) {
  MessagePackWriter writer;
  writer.Write(type, source);
  // bytes is a member, so without the move the return would copy it.
  return std::move(writer.bytes);
}

std::string WriteMessagePack(const Value& value) {
  MessagePackWriter writer;
  writer.Write(value);
  return std::move(writer.bytes);
}

}  // namespace engine
