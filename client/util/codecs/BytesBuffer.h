#pragma once
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace Utils {

// Values packed one after the other, lowest byte first, without any tags: read them in the order they were written.
// A buffer either writes or reads; the other half, and anything after Close, throws std::logic_error. A value that
// reaches beyond the end of the data throws std::out_of_range.
class BytesBuffer {
 public:
  BytesBuffer() : mode_(Mode::Write) {}
  // Reads; the bytes must outlive the buffer.
  explicit BytesBuffer(std::span<const uint8_t> bytes) : mode_(Mode::Read), data_(bytes) {}

  void WriteBool(bool value) { Write<uint8_t>(value); }
  void WriteByte(uint8_t value) { Write(value); }
  void WriteShort(int16_t value) { Write(value); }
  void WriteUShort(uint16_t value) { Write(value); }
  void WriteInt(int32_t value) { Write(value); }
  void WriteUInt(uint32_t value) { Write(value); }
  void WriteLong(int64_t value) { Write(value); }
  void WriteULong(uint64_t value) { Write(value); }
  void WriteFloat(float value) { Write(value); }
  void WriteBytes(std::span<const uint8_t> bytes);  // their number first
  void WriteBytes(std::span<const uint8_t> bytes, int len) { WriteBytes(bytes.first(Within(len, bytes.size()))); }
  void WriteMiniString(std::string_view text);  // up to 255 bytes; a longer one throws std::length_error
  // `compress01` saves the components that are 0 or 1; the reader must know.
  void WriteVector3(const host::Vec3& vector, bool compress01);
  void WriteColor(const host::Color& color);  // without alpha
  void WriteRect(const host::Rect& rect);
  std::vector<uint8_t> ToBytes() const;

  bool ReadBool() { return Read<uint8_t>() != 0; }
  uint8_t ReadByte() { return Read<uint8_t>(); }
  int16_t ReadShort() { return Read<int16_t>(); }
  uint16_t ReadUShort() { return Read<uint16_t>(); }
  int32_t ReadInt() { return Read<int32_t>(); }
  uint32_t ReadUInt() { return Read<uint32_t>(); }
  int64_t ReadLong() { return Read<int64_t>(); }
  uint64_t ReadULong() { return Read<uint64_t>(); }
  float ReadFloat() { return Read<float>(); }
  // Fewer where the data ends.
  std::vector<uint8_t> ReadBytes() { return ReadBytes(ReadInt()); }
  std::vector<uint8_t> ReadBytes(int len);
  std::string ReadMiniString();
  host::Vec3 ReadVector3(bool compress01);
  host::Color ReadColor();
  host::Rect ReadRect();

  void Close();

 private:
  enum class Mode : uint8_t { Write, Read, Closed };
  void Need(Mode mode) const;
  static size_t Within(int len, size_t size);

  template <class T>
  void Write(T value) {
    Need(Mode::Write);
    auto* bytes = reinterpret_cast<const uint8_t*>(&value);
    written_.insert(written_.end(), bytes, bytes + sizeof value);
  }
  template <class T>
  T Read() {
    T value;
    std::memcpy(&value, Take(sizeof value), sizeof value);
    return value;
  }
  const uint8_t* Take(size_t size);

  Mode mode_;
  std::vector<uint8_t> written_;
  std::span<const uint8_t> data_;  // what is left to read
};

}  // namespace Utils
