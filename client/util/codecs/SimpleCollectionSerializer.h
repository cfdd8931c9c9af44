#pragma once
#include <algorithm>
#include <concepts>
#include <string>

#include "host/base/Math.h"
#include "host/base/Text.h"
#include "util/codecs/BitConverterEx.h"
#include "util/text/StringEx.h"

namespace Tessaly::Utils {

// Lists and dictionaries as the config tables keep them in one cell: a count, then the values back to back. All numbers
// are little-endian; texts are UTF-8 behind their length. Nothing in the bytes tells the types: reader and writer agree.
//
// Kinds of values: bool, uint8_t, int16_t, int32_t, int64_t, float, double, and texts: std::string, or std::string_view
// of the pool (StringEx), which never goes away and exists once.
//
// Every read starts at `offset` and moves it behind what it read. Any thread.
template <class T>
concept BlobValue = std::same_as<T, bool> || std::same_as<T, uint8_t> || std::same_as<T, int16_t> || std::same_as<T, int32_t> ||
                    std::same_as<T, int64_t> || std::same_as<T, float> || std::same_as<T, double> || std::same_as<T, std::string> ||
                    std::same_as<T, std::string_view>;

class SimpleCollectionSerializer {
 public:
  using Bytes = std::span<const uint8_t>;
  using Stream = std::vector<uint8_t>;

  // One value. Throws std::out_of_range when it runs past the end.
  template <BlobValue T>
  static T Read(Bytes bytes, int& offset) {
    if constexpr (std::same_as<T, bool>) {
      return Read<uint8_t>(bytes, offset) != 0;
    } else if constexpr (std::is_arithmetic_v<T>) {
      T value;
      offset = BitConverterEx::To<std::endian::little>(value, bytes, offset);
      return value;
    } else {
      int length = Read<int32_t>(bytes, offset);
      if (length < 0 || size_t(length) > bytes.size() - size_t(offset)) ThrowShort();
      std::string_view text(reinterpret_cast<const char*>(bytes.data()) + offset, size_t(length));
      offset += length;
      if (!host::IsUtf8(text)) return T(StringEx::Intern(host::ToUtf8(host::ToUtf16(text))));
      if constexpr (std::same_as<T, std::string>) return T(text);
      else return StringEx::Intern(text);
    }
  }

  // A list. False, with a log line, when its values run past the end: `list` then holds those before, and as an array
  // also its full length. A count that is cut short, negative or above the number of bytes left throws
  // std::out_of_range.
  template <BlobValue T>
  static bool Read(Bytes bytes, int& offset, std::vector<T>& list, bool isArray = false) {
    int count = ReadSize(bytes, offset);
    list.clear();
    size_t whole = Held<T>(bytes, offset, count);
    try {
      if constexpr (std::is_arithmetic_v<T> && !std::same_as<T, bool> && std::endian::native == std::endian::little) {
        list.resize(whole);
        if (whole) std::memcpy(list.data(), bytes.data() + offset, whole * sizeof(T));
        offset += int(whole * sizeof(T));
      } else {
        list.reserve(whole);
      }
      while (int(list.size()) < count) list.push_back(Read<T>(bytes, offset));
      return true;
    } catch (const std::out_of_range&) {
      LogException();
      if (isArray) list.resize(size_t(count));
      return false;
    }
  }

  // A dictionary: any map with insert_or_assign. A key that comes again keeps its last value. Ends as a list does.
  template <class Map>
    requires requires { typename Map::mapped_type; }
  static bool Read(Bytes bytes, int& offset, Map& map) {
    int count = ReadSize(bytes, offset);
    map.clear();
    if constexpr (requires { map.reserve(1); }) map.reserve(Held<typename Map::key_type>(bytes, offset, count));
    try {
      for (int i = 0; i < count; ++i) {
        auto key = Read<typename Map::key_type>(bytes, offset);
        map.insert_or_assign(std::move(key), Read<typename Map::mapped_type>(bytes, offset));
      }
      return true;
    } catch (const std::out_of_range&) {
      LogException();
      return false;
    }
  }

  template <BlobValue T>
  static void Write(Stream& stream, const T& value) {
    if constexpr (std::same_as<T, bool>) {
      stream.push_back(value);
    } else if constexpr (std::is_arithmetic_v<T>) {
      MemoryStreamEx::Write<std::endian::little>(stream, value);
    } else {
      Write(stream, int32_t(value.size()));
      stream.insert(stream.end(), value.begin(), value.end());
    }
  }
  template <BlobValue T>
  static void Write(Stream& stream, const std::vector<T>& list) {
    Write(stream, int32_t(list.size()));
    for (const T& value : list) Write(stream, value);
  }
  template <class Map>
    requires requires { typename Map::mapped_type; }
  static void Write(Stream& stream, const Map& map, bool sortKeys = true) {
    std::vector<std::pair<typename Map::key_type, typename Map::mapped_type>> entries(map.begin(), map.end());
    if (sortKeys) std::ranges::sort(entries, {}, [](const auto& entry) -> const auto& { return entry.first; });
    Write(stream, int32_t(entries.size()));
    for (const auto& [key, value] : entries) {
      Write(stream, key);
      Write(stream, value);
    }
  }

  // Vectors, each by itself: they are never part of a list.
  template <class Vector>
  struct EngineVector {
    using Part = typename Vector::value_type;
    static Vector Read(Bytes bytes, int& offset) {
      Vector vector;
      for (int i = 0; i < Vector::length(); ++i) vector[i] = SimpleCollectionSerializer::Read<Part>(bytes, offset);
      return vector;
    }
    static void Write(Stream& stream, const Vector& vector) {
      for (int i = 0; i < Vector::length(); ++i) SimpleCollectionSerializer::Write<Part>(stream, vector[i]);
    }
  };
  using EngineVector2 = EngineVector<host::Vec2>;
  using EngineVector2Int = EngineVector<glm::ivec2>;
  using EngineVector3 = EngineVector<host::Vec3>;
  using EngineVector3Int = EngineVector<glm::ivec3>;
  using EngineVector4 = EngineVector<host::Vec4>;

 private:
  // How many of `count` values the rest of the bytes can hold.
  template <class T>
  static size_t Held(Bytes bytes, int offset, int count) {
    constexpr size_t kLeast = std::is_arithmetic_v<T> ? sizeof(T) : sizeof(int32_t);
    return std::min(size_t(count), (bytes.size() - size_t(offset)) / kLeast);
  }
  static int ReadSize(Bytes bytes, int& offset);
  [[noreturn]] static void ThrowShort();
  static void LogException();
};

}  // namespace Tessaly::Utils
