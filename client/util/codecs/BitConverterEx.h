/*
 * Turns integers and floating-point numbers into bytes of a chosen order and back. Ordered swaps
 * the bytes only where the wanted order differs from that of the machine. Copy and To add a bounds
 * check and a memcpy at an offset, while Write appends to a vector instead. The named functions
 * that the macros make are thin wrappers which fix the order and the type.
 */
#pragma once
#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <vector>

namespace Tessaly::Utils {

// Numbers as bytes, in the order that the name says: network frames are big-endian, blobs little-endian.
class BitConverterEx {
 public:
  static constexpr int ByteBits = 8;

  // These four keep the bits and change only the type: 1.0f becomes 0x3F800000, not 1.
  static int32_t SingleToInt32Bits(float value) { return std::bit_cast<int32_t>(value); }
  static float Int32BitsToSingle(int32_t value) { return std::bit_cast<float>(value); }
  static int64_t DoubleToInt64Bits(double value) { return std::bit_cast<int64_t>(value); }
  static double Int64BitsToDouble(int64_t value) { return std::bit_cast<double>(value); }

  // Floats go through an unsigned integer of the same size, as the swap works on integers only.
  // 0x0102 becomes 0x0201. A T whose size isn't 1, 2, 4 or 8 doesn't compile, because bit_cast
  // wants equal sizes.
  template <class T>
  static T ReverseBits(T value) {
    if constexpr (sizeof(T) == 1) return value;
    else if constexpr (sizeof(T) == 2) return std::bit_cast<T>(__builtin_bswap16(std::bit_cast<uint16_t>(value)));
    else if constexpr (sizeof(T) == 4) return std::bit_cast<T>(__builtin_bswap32(std::bit_cast<uint32_t>(value)));
    else return std::bit_cast<T>(__builtin_bswap64(std::bit_cast<uint64_t>(value)));
  }
  // The value as it lies in memory in that order, and the way back.
  template <std::endian order, class T>
  static T Ordered(T value) {
    // Swapping twice gives the value back, so one function serves both ways. A swapped float only
    // carries bytes and is no number to calculate with.
    return order == std::endian::native ? value : ReverseBits(value);
  }

  // Each returns the offset behind the number, for the next call. Numbers that don't lie wholly within the bytes throw
  // std::out_of_range.
  template <std::endian order, class T>
  static int Copy(T value, std::span<uint8_t> bytes, int offset) {
    // Comes before the copy, so a throw leaves the bytes as they were.
    Check(bytes.size(), offset, sizeof value);
    value = Ordered<order>(value);
    // memcpy, because the offset need not be aligned for T. An int32_t 1 in big-endian order at
    // offset 4 fills bytes 4 to 7 with 0, 0, 0, 1, and the call returns 8.
    std::memcpy(bytes.data() + offset, &value, sizeof value);
    return offset + int(sizeof value);
  }
  template <std::endian order, class T>
  static int To(T& value, std::span<const uint8_t> bytes, int offset) {
    // If this throws, value is still untouched.
    Check(bytes.size(), offset, sizeof value);
    std::memcpy(&value, bytes.data() + offset, sizeof value);
    value = Ordered<order>(value);
    return offset + int(sizeof value);
  }

// Makes four functions for a type, such as CopyInt16InBigEndianOrder. They pin T: a plain 5 given
// to Copy itself would count as an int and take 4 bytes.
#define TESSALY_NUMBER(Name, Type)                                                                        \
  static int Copy##Name##InBigEndianOrder(Type value, std::span<uint8_t> bytes, int offset = 0) {         \
    return Copy<std::endian::big>(value, bytes, offset);                                                  \
  }                                                                                                       \
  static int Copy##Name##InLittleEndianOrder(Type value, std::span<uint8_t> bytes, int offset = 0) {      \
    return Copy<std::endian::little>(value, bytes, offset);                                               \
  }                                                                                                       \
  static int To##Name##InBigEndianOrder(Type& value, std::span<const uint8_t> bytes, int offset = 0) {    \
    return To<std::endian::big>(value, bytes, offset);                                                    \
  }                                                                                                       \
  static int To##Name##InLittleEndianOrder(Type& value, std::span<const uint8_t> bytes, int offset = 0) { \
    return To<std::endian::little>(value, bytes, offset);                                                 \
  }
  TESSALY_NUMBER(Int16, int16_t)
  TESSALY_NUMBER(Int32, int32_t)
  TESSALY_NUMBER(Int64, int64_t)
  TESSALY_NUMBER(Single, float)
  TESSALY_NUMBER(Double, double)
#undef TESSALY_NUMBER

 private:
  static void Check(size_t size, int offset, size_t bytes) {
    // The sign is tested first, since a negative offset would become a huge size_t and wrap in the
    // sum. In 8 bytes an int32_t fits at offset 4 (4 + 4 = 8), but not at 5.
    if (offset < 0 || size_t(offset) + bytes > size) throw std::out_of_range("A number runs past the end of the bytes.");
  }
};

// The same, appended to bytes that grow.
class MemoryStreamEx {
 public:
  template <std::endian order, class T>
  static void Write(std::vector<uint8_t>& stream, T value) {
    // value is a copy, so swapping it here leaves the caller's number alone.
    value = BitConverterEx::Ordered<order>(value);
    const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
    stream.insert(stream.end(), bytes, bytes + sizeof value);
  }

#define TESSALY_NUMBER(Name, Type)                                                                                                \
  static void Write##Name##InBigEndianOrder(std::vector<uint8_t>& stream, Type value) { Write<std::endian::big>(stream, value); } \
  static void Write##Name##InLittleEndianOrder(std::vector<uint8_t>& stream, Type value) {                                        \
    Write<std::endian::little>(stream, value);                                                                                    \
  }
  TESSALY_NUMBER(Int16, int16_t)
  TESSALY_NUMBER(Int32, int32_t)
  TESSALY_NUMBER(Int64, int64_t)
  TESSALY_NUMBER(Single, float)
  TESSALY_NUMBER(Double, double)
#undef TESSALY_NUMBER
};

}  // namespace Tessaly::Utils
