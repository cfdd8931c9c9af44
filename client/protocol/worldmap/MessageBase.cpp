/*
 * Gives messages their memory and carries them to and from bytes. What a message holds is taken
 * from its arena: the setters reuse room that suffices and otherwise take more. Writing starts
 * again with a larger buffer whenever the codec throws Full, and reading works on a copy of the
 * bytes that lies in the arena. The Codec functions at the end do the slower or rarer steps for
 * numbers, lengths, unknown fields and growing lists.
 */
#include "protocol/worldmap/MessageBase.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "protocol/worldmap/Codec.h"
#include "util/Logger.h"

namespace SlgGame::Message {

std::pair<Arena*, void*> MessageBase::Start(size_t size, size_t bodySize) {
  // Records take several times their length on the wire; a message that we fill ourselves has a few texts at most.
  Arena* arena = Arena::Make(size + (bodySize ? bodySize * 5 + Codec::kZeros : 128));
  return {arena, arena->Take(size)};
}
void MessageBase::Hold(Arena* arena) { arena->Hold(); }
void MessageBase::Release(Arena* arena) { arena->Release(); }
void MessageBase::Join(Arena* other) { Arena::Join(*arena_, *other); }

size_t MessageBase::MemoryUsed() const { return arena_->Size(); }

void MessageBase::Set(Text& text, std::string_view value) {
  if (value.size() > text.room) {
    text.data = static_cast<char*>(arena_->Take(value.size()));
    text.room = uint32_t(value.size());
  }
  // The value may be a part of this very text, so the two may overlap.
  if (!value.empty()) std::memmove(const_cast<char*>(text.data), value.data(), value.size());
  text.size = uint32_t(value.size());
}

void MessageBase::Put(std::string_view& element, std::string_view value) {
  char* copy = static_cast<char*>(arena_->Take(value.size()));
  std::copy(value.begin(), value.end(), copy);
  element = {copy, value.size()};
}

// A request that is filled anew for every send keeps its memory.
void* MessageBase::Room(void* data, uint32_t& room, size_t count, size_t each) {
  // A list set to no elements gets the address of Nothing, as a null one would count as absent.
  if (count <= room) return data ? data : Codec::Nothing();
  // At least doubles: from room for 100, a count of 101 makes it 200. The old elements aren't
  // carried over, as Set writes them all anew.
  room = uint32_t(std::max<size_t>(count, 2 * room));
  return arena_->Take(room * each);
}

size_t MessageBase::WriteTo(std::span<uint8_t> room) const {
  if (room.size() > Codec::kMargin) try {
      return size_t(Write(room.data(), room.data() + room.size() - Codec::kMargin) - room.data());
    } catch (const Codec::Full&) {
    }
  // It may still fit in, but not under the rough checks of the codec.
  std::vector<uint8_t> bytes = Bytes();
  if (bytes.size() > room.size())
    throw CodecError("message " + std::to_string(MessageID()) + " of " + std::to_string(bytes.size()) + " bytes has room for " +
                     std::to_string(room.size()));
  std::copy(bytes.begin(), bytes.end(), room.begin());
  return bytes.size();
}

std::vector<uint8_t> MessageBase::Bytes() const {
  // Tries 4096, 16384, 65536 bytes and so on, each time writing from the start. The margin lies
  // behind the limit that Write is told.
  for (size_t room = 4096;; room *= 4) try {
      std::vector<uint8_t> bytes(room + Codec::kMargin);
      bytes.resize(size_t(Write(bytes.data(), bytes.data() + room) - bytes.data()));
      return bytes;
    } catch (const Codec::Full&) {
      // The try with 1 GB is the last, which also keeps every length within int32_t.
      if (room > INT32_MAX / 4) throw CodecError("message " + std::to_string(MessageID()) + " has no end");
    }
}

int32_t MessageBase::CalcSerializedSize() const {
  if (size_ < 0) size_ = int32_t(Bytes().size());
  return size_;
}

void MessageBase::MergeFrom(std::span<const uint8_t> body) {
  if (body.size() > INT32_MAX) throw CodecError("a message of more than 2 GB");
  auto* copy = static_cast<uint8_t*>(arena_->Take(body.size() + Codec::kZeros));
  std::copy(body.begin(), body.end(), copy);
  // Long stops at a byte below 128, so a number cut off by the end of the body ends in these
  // zeros.
  std::memset(copy + body.size(), 0, Codec::kZeros);
  // An empty record takes 60 times its length on the wire.
  struct Limit {
    explicit Limit(Arena& arena) : arena(arena) { arena.Allow(128 << 20); }
    // Lifts the limit even when Read throws, so that the message can still be filled by hand.
    ~Limit() { arena.Allow(SIZE_MAX); }
    Arena& arena;
  } limit(*arena_);
  Read(copy, copy + body.size(), 0);
}

void Codec::Unknown(uint32_t id) { Tessaly::Utils::Logger::Error("Unknown msgid: " + std::to_string(id)); }
void Codec::Damaged() { throw CodecError("a damaged message"); }
void Codec::TooDeep() { throw CodecError("a message with more than " + std::to_string(kDeepest) + " records in one another"); }
void Codec::NoRecord() { throw CodecError("a record was set to nothing"); }
void Codec::Uninitialized(const char* type) { throw CodecError(std::string("Type:") + type + " has uninitialized fields"); }

Codec::Number Codec::Long(const uint8_t* from) {
  // Groups of 7 bits, the lowest first: ac 02 gives 44 + (2 << 7) = 300. Ten bytes at most; a
  // tenth that still announces another is damage.
  uint64_t value = *from++ & 127;
  for (int shift = 7; shift < 70; shift += 7) {
    uint64_t byte = *from++;
    value |= (byte & 127) << shift;
    if (byte < 128) return {from, value};
  }
  Damaged();
}

const uint8_t* Codec::Skip(const uint8_t* from, const uint8_t* end, uint32_t tag) {
  uint32_t groups[kDeepest];
  int depth = 0;
  for (;;) {
    if (tag < 8) Damaged();
    switch (tag & 7) {
      case 0: Varint(from); break;
      case 1: from += 8; break;
      case 2: from += Length(from, end); break;
      case 3:
        if (depth == kDeepest) TooDeep();
        // A group is closed by the tag one above its start, as 3b by 3c. Groups must close in
        // reverse order.
        groups[depth++] = tag + 1;
        break;
      case 4:
        if (depth > 0 && groups[--depth] != tag) Damaged();
        break;
      case 5: from += 4; break;
      default: Damaged();
    }
    if (depth == 0) return from;
    if (from >= end) Damaged();
    tag = Tag(from);
  }
}

void* Codec::Nothing() {
  alignas(16) static char nothing[16];
  return nothing;
}

void Codec::Grow(Arena& arena, void*& data, uint32_t& room, size_t each) {
  uint32_t more = room ? room * 2 : 4;
  // Room goes 4, 8, 16 and so on. Extending in place saves the copy and leaves `data` where it
  // was.
  if (room == 0 || !arena.Extend(data, room * each, more * each)) {
    void* larger = arena.Take(more * each);
    if (room) std::memcpy(larger, data, room * each);
    data = larger;
  }
  room = more;
}

// Writes 8 bytes at least; what comes next overwrites the rest.
uint8_t* Codec::PutLong(uint8_t* to, uint64_t value) {
  if (value >> 56) {
    for (; value >= 128; value >>= 7) *to++ = uint8_t(value | 128);
    *to = uint8_t(value);
    return to + 1;
  }
  // 300 has 9 bits and thus needs 2 bytes; the | 1 gives 0 its single byte.
  int length = (std::bit_width(value | 1) + 6) / 7;
  // Spreads groups of 7 bits over the bytes, halving the step each time.
  value = (value & 0xfffffff) | (value & 0xfffffff0000000) << 4;
  value = (value & 0x3fff00003fff) | (value & 0xfffc0000fffc000) << 2;
  value = (value & 0x7f007f007f007f) | (value & 0x3f803f803f803f80) << 1;
  // Marks all bytes but the last as continued: 300 has been spread to 0x22c and becomes 0x2ac,
  // which memcpy stores as ac 02 on a little-endian machine.
  value |= 0x8080808080808080 & ((uint64_t(1) << (8 * (length - 1))) - 1);
  std::memcpy(to, &value, 8);
  return to + length;
}

uint8_t* Codec::PutLength(uint8_t* to, uint8_t* body, size_t size, int& left) {
  int needs = (std::bit_width(size | 1) + 6) / 7;
  // The body already lies behind `left` bytes kept for its length. It must move before the length
  // is written: with 1 byte kept and a size of 300, the second byte of the length would overwrite
  // its start.
  if (needs != left) std::memmove(to + needs, body, size);
  left = needs;
  size_t rest = size;
  for (; rest >= 128; rest >>= 7) *to++ = uint8_t(rest | 128);
  *to++ = uint8_t(rest);
  return to + size;
}

}  // namespace SlgGame::Message
