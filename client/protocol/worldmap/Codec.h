#pragma once
// How the classes made from schema/messages read and write; only they include this.
//
// Reading: a body is followed by zeros, so a number may be read before it is known to end in time, and each record
// looks once at its end. Senders write fields in the order of their numbers, so after each field the next one's tag is
// tried first. Writing: a record's length is filled in afterwards, and room is checked before texts, records and lists
// and at the end of a record; in between nothing is longer than the margin.
#include <cstring>
#include <new>

#include "protocol/worldmap/Arena.h"
#include "protocol/worldmap/MessageBase.h"

#define CODEC_INLINE [[gnu::always_inline]] static inline

namespace SlgGame::Message {

struct Codec {
  static constexpr size_t kMargin = 512, kZeros = 16;
  static constexpr int kDeepest = 100;
  struct Full {};

  static void Unknown(uint32_t id);
  [[noreturn]] static void Damaged();
  [[noreturn]] static void TooDeep();
  [[noreturn]] static void NoRecord();
  [[noreturn]] static void Uninitialized(const char* type);

  static Arena* ArenaOf(const MessageBase& message) { return message.arena_; }
  template <class Base>
  [[gnu::noinline]] static Held<Base> Parse(std::span<const uint8_t> body, size_t size, Base* (*make)(void*, Arena&)) {
    auto [arena, memory] = MessageBase::Start(size, body.size());
    Held<Base> message(make(memory, *arena), arena);
    message->MergeFrom(body);
    return message;
  }
  template <class Base, class T>
  static Base* Construct(void* memory, Arena& arena) {
    return new (memory) T(arena);
  }

  // ---- reading ----
  struct Number {
    const uint8_t* next;
    uint64_t value;
  };
  static Number Long(const uint8_t* from);
  static const uint8_t* Skip(const uint8_t* from, const uint8_t* end, uint32_t tag);

  CODEC_INLINE uint64_t Varint(const uint8_t*& from) {
    if (*from < 128) return *from++;
    Number number = Long(from);
    from = number.next;
    return number.value;
  }
  CODEC_INLINE uint32_t Tag(const uint8_t*& from) {
    if (*from < 128) return *from++;
    if (from[1] < 128) {
      from += 2;
      return from[-2] - 128u + from[-1] * 128u;
    }
    uint64_t tag = Varint(from);
    if (tag > UINT32_MAX) Damaged();
    return uint32_t(tag);
  }
  // Goes on behind the tag when it comes next.
  CODEC_INLINE bool Next(const uint8_t*& from, const uint8_t* end, uint32_t tag) {
    if (from >= end) return false;
    if (tag < 128) {
      if (*from != tag) return false;
      ++from;
      return true;
    }
    if (from[0] != uint8_t(tag | 128) || from[1] != tag >> 7) return false;
    from += 2;
    return true;
  }
  CODEC_INLINE size_t Length(const uint8_t*& from, const uint8_t* end) {
    uint64_t length = Varint(from);
    if (from > end || length > size_t(end - from)) Damaged();
    return size_t(length);
  }

  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t*, int32_t& value) { value = int32_t(Varint(from)); }
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t*, uint32_t& value) { value = uint32_t(Varint(from)); }
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t*, int64_t& value) { value = int64_t(Varint(from)); }
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t*, bool& value) { value = Varint(from) != 0; }
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t*, float& value) {
    std::memcpy(&value, from, 4);
    from += 4;
  }
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t*, double& value) {
    std::memcpy(&value, from, 8);
    from += 8;
  }
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t* end, MessageBase::Text& text) {
    size_t length = Length(from, end);
    text = {reinterpret_cast<const char*>(from), uint32_t(length), uint32_t(length)};
    from += length;
  }
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t* end, std::string_view& text) {
    size_t length = Length(from, end);
    text = {reinterpret_cast<const char*>(from), length};
    from += length;
  }
  template <class T>
  CODEC_INLINE void Get(const uint8_t*& from, const uint8_t* end, T*& record, Arena& arena, int depth) {
    size_t length = Length(from, end);
    record = new (arena.Take(sizeof(T))) T(arena);
    ReadRecord(*record, from, from + length, depth + 1);
    from += length;
  }

  // A message of the hot-update half may hold records of ours, whose own functions it can't see.
  CODEC_INLINE void ReadRecord(MessageBase& record, const uint8_t* from, const uint8_t* end, int depth) {
    record.Read(from, end, depth);
  }
  CODEC_INLINE uint8_t* WriteRecord(const MessageBase& record, uint8_t* to, const uint8_t* limit) {
    return record.Write(to, limit);
  }

  static void Grow(Arena& arena, void*& data, uint32_t& room, size_t each);
  template <class T>
  CODEC_INLINE T& Add(Arena& arena, List<T>& list) {
    if (list.size_ == list.room_) {
      void* data = list.data_;
      Grow(arena, data, list.room_, sizeof(T));
      list.data_ = static_cast<T*>(data);
    }
    return list.data_[list.size_++];
  }
  template <class T>
  static const uint8_t* Records(const uint8_t* from, const uint8_t* end, uint32_t tag, List<T*>& list, Arena& arena, int depth) {
    do {
      T* record;
      Get(from, end, record, arena, depth);
      Add(arena, list) = record;
    } while (Next(from, end, tag));
    return from;
  }
  // Elements that follow one another, each with its tag.
  template <class T>
  static const uint8_t* Run(const uint8_t* from, const uint8_t* end, uint32_t tag, List<T>& list, Arena& arena) {
    do {
      T value;
      Get(from, end, value);
      Add(arena, list) = value;
    } while (Next(from, end, tag));
    return from;
  }
  template <class T>
  static const uint8_t* Packed(const uint8_t* from, const uint8_t* end, List<T>& list, Arena& arena) {
    size_t length = Length(from, end);
    const uint8_t* last = from + length;
    list = {};
    list.data_ = static_cast<T*>(Nothing());
    while (from < last) {
      T value;
      Get(from, last, value);
      Add(arena, list) = value;
    }
    if (from > last) Damaged();
    return from;
  }
  // What an empty list points to.
  static void* Nothing();

  // ---- writing ----
  static uint8_t* PutLong(uint8_t* to, uint64_t value);
  static uint8_t* PutLength(uint8_t* to, uint8_t* body, size_t size, int& left);

  CODEC_INLINE uint8_t* PutVarint(uint8_t* to, uint64_t value) {
    if (value >= 128) return PutLong(to, value);
    *to = uint8_t(value);
    return to + 1;
  }
  CODEC_INLINE uint8_t* PutTag(uint8_t* to, uint32_t tag) {
    if (tag >= 128) {
      *to++ = uint8_t(tag | 128);
      tag >>= 7;
    }
    *to = uint8_t(tag);
    return to + 1;
  }
  CODEC_INLINE uint8_t* Checked(uint8_t* to, const uint8_t* limit) {
    if (to > limit) throw Full();
    return to;
  }

  CODEC_INLINE uint8_t* Put(uint8_t* to, const uint8_t*, uint32_t tag, int32_t value) {
    return PutVarint(PutTag(to, tag), uint64_t(int64_t(value)));
  }
  CODEC_INLINE uint8_t* Put(uint8_t* to, const uint8_t*, uint32_t tag, uint32_t value) { return PutVarint(PutTag(to, tag), value); }
  CODEC_INLINE uint8_t* Put(uint8_t* to, const uint8_t*, uint32_t tag, int64_t value) {
    return PutVarint(PutTag(to, tag), uint64_t(value));
  }
  CODEC_INLINE uint8_t* Put(uint8_t* to, const uint8_t*, uint32_t tag, bool value) {
    to = PutTag(to, tag);
    *to = value;
    return to + 1;
  }
  template <class T>
    requires std::is_floating_point_v<T>
  CODEC_INLINE uint8_t* Put(uint8_t* to, const uint8_t*, uint32_t tag, T value) {
    to = PutTag(to, tag);
    std::memcpy(to, &value, sizeof(value));
    return to + sizeof(value);
  }
  CODEC_INLINE uint8_t* Put(uint8_t* to, const uint8_t* limit, uint32_t tag, std::string_view text) {
    if (Checked(to, limit); text.size() > size_t(limit - to)) throw Full();
    to = PutVarint(PutTag(to, tag), text.size());
    if (text.size() - 1 < Arena::kSpare)
      std::memcpy(to, text.data(), Arena::kSpare);  // mostly so; a copy of known length takes no call
    else if (!text.empty()) std::memcpy(to, text.data(), text.size());
    return to + text.size();
  }
  // `left` bytes are left for the length; those that it took are the best guess for the next of a list.
  template <class T>
  CODEC_INLINE uint8_t* PutRecord(uint8_t* to, const uint8_t* limit, uint32_t tag, T* record, int& left) {
    if (!record) NoRecord();
    uint8_t* length = PutTag(Checked(to, limit), tag);
    uint8_t* body = length + left;
    uint8_t* end = WriteRecord(*record, body, limit);
    size_t size = size_t(end - body);
    if (record->size_ < 0) record->size_ = int32_t(size);
    if (left != 1 || size >= 128) return PutLength(length, body, size, left);
    *length = uint8_t(size);
    return end;
  }
  template <class T>
    requires std::is_base_of_v<MessageBase, T>
  CODEC_INLINE uint8_t* Put(uint8_t* to, const uint8_t* limit, uint32_t tag, T* record) {
    int left = 1;
    return PutRecord(to, limit, tag, record, left);
  }
  template <class T>
  static uint8_t* Put(uint8_t* to, const uint8_t* limit, uint32_t tag, const List<T>& list) {
    for (const T& value : list) to = Put(Checked(to, limit), limit, tag, value);
    return to;
  }
  template <class T>
  static uint8_t* Put(uint8_t* to, const uint8_t* limit, uint32_t tag, const List<T*>& list) {
    int left = 1;
    for (T* record : list) to = PutRecord(to, limit, tag, record, left);
    return to;
  }
};

}  // namespace SlgGame::Message

#undef CODEC_INLINE
