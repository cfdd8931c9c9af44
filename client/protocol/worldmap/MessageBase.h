#pragma once
// What every message and record of the game's servers has in common. The classes themselves are made from
// schema/messages: include "messages/game/map_sync.h" for those of map_sync.proto.
//
//   Held<CSMapMarker> request = CSMapMarker::New();
//   request->OptType(3), request->Marker(MapMarkerMsg::New());
//
// A message owns all that is in it: its records last as long as it does, its texts and lists until they are set anew.
// Who needs a record for longer keeps a Held of it, which keeps the whole message; for very long, better a Copy.
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// Called from inside the client only, and thus directly.
#define MESSAGE_INSIDE [[gnu::visibility("hidden")]]

namespace SlgGame::Message {

class Arena;
class FieldVisitor;
class MessageBase;
struct Codec;
struct FieldValue;

// The bytes are no message, or the message can't be written.
struct CodecError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Keeps a record, and with it the message that it lies in. Messages may change threads, but not be used by two at once.
template <class T>
class Held {
 public:
  Held() = default;
  Held(std::nullptr_t) {}
  Held(T* record) : Held(record, record ? record->arena_ : nullptr) { Hold(); }
  Held(const Held& other) : Held(other.record_, other.arena_) { Hold(); }
  Held(Held&& other) noexcept : Held(std::exchange(other.record_, nullptr), std::exchange(other.arena_, nullptr)) {}
  template <class Derived>
    requires std::is_convertible_v<Derived*, T*>
  Held(Held<Derived> other) noexcept : Held(std::exchange(other.record_, nullptr), std::exchange(other.arena_, nullptr)) {}
  ~Held();
  Held& operator=(Held other) noexcept {
    std::swap(record_, other.record_);
    std::swap(arena_, other.arena_);
    return *this;
  }

  T* get() const { return record_; }
  T* operator->() const { return record_; }
  T& operator*() const { return *record_; }
  explicit operator bool() const { return record_; }
  friend bool operator==(const Held& a, const Held& b) { return a.record_ == b.record_; }

 private:
  template <class>
  friend class Held;
  friend class MessageBase;
  friend Codec;
  Held(T* record, Arena* arena) : record_(record), arena_(arena) {}
  void Hold();

  T* record_ = nullptr;
  Arena* arena_ = nullptr;
};

// A list inside a message. No list and an empty one are different things.
template <class T>
class List {
 public:
  explicit operator bool() const { return data_; }
  size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }
  T* begin() const { return data_; }
  T* end() const { return data_ + size_; }
  T& operator[](size_t index) const {
    if (index >= size_) throw std::out_of_range("no such element in a message's list");
    return data_[index];
  }

 private:
  friend class MessageBase;
  friend Codec;
  T* data_ = nullptr;
  uint32_t size_ = 0, room_ = 0;
};

class MessageBase {
 public:
  MessageBase(const MessageBase&) = delete;
  MessageBase& operator=(const MessageBase&) = delete;

  // 0 for records, which only travel inside messages.
  virtual uint32_t MessageID() const { return 0; }
  // Returns the length written; CodecError where it is more than the room.
  size_t WriteTo(std::span<uint8_t> room) const;
  std::vector<uint8_t> Bytes() const;
  // Reads all of `body`, which needn't last. After a CodecError the fields read by then stay.
  void MergeFrom(std::span<const uint8_t> body);
  virtual bool IsInitialized() const { return true; }
  // Bytes, with all that lies in the same message.
  size_t MemoryUsed() const;

  // For logs and tools: every field, set or not, in the order of declaration.
  virtual const char* ClassName() const = 0;
  virtual void VisitFields(FieldVisitor& visitor) const = 0;

  // The length when first asked for, or when first written inside another message; later changes leave it as it is.
  int32_t SerializedSize() const { return CalcSerializedSize(); }
  int32_t CalcSerializedSize() const;

 protected:
  struct Text {
    const char* data = nullptr;
    uint32_t size = 0, room = 0;
    operator std::string_view() const { return data ? std::string_view(data, size) : std::string_view(""); }
  };

  explicit MessageBase(Arena& arena) : arena_(&arena) {}
  ~MessageBase() = default;

  template <class T>
  static Held<T> Make(size_t bodySize = 0) {
    auto [arena, memory] = Start(sizeof(T), bodySize);
    return {new (memory) T(*arena), arena};
  }

  void Set(Text& text, std::string_view value);
  // Stores the record itself, not a copy.
  template <class T>
  void Set(T*& record, const Held<T>& value) {
    if (value.arena_) Join(value.arena_);
    record = value.record_;
  }
  template <class T>
  void Set(List<T>& list, std::nullptr_t) {
    list = {};
  }
  // Stores the elements, not the caller's list; an absent one stays absent.
  template <class T, class Values>
  void Set(List<T>& list, const Values& values) {
    if constexpr (std::is_same_v<Values, List<T>>)
      if (!values) return Set(list, nullptr);
    list.data_ = static_cast<T*>(Room(list.data_, list.room_, std::size(values), sizeof(T)));
    list.size_ = uint32_t(std::size(values));
    T* next = list.data_;
    for (const auto& value : values) Put(*next++, value);
  }

 private:
  template <class>
  friend class Held;
  friend Codec;
  virtual void Read(const uint8_t* from, const uint8_t* end, int depth) = 0;
  virtual uint8_t* Write(uint8_t* to, const uint8_t* limit) const = 0;

  static std::pair<Arena*, void*> Start(size_t size, size_t bodySize);
  static void Hold(Arena* arena);
  static void Release(Arena* arena);
  void Join(Arena* other);
  void* Room(void* data, uint32_t& room, size_t count, size_t each);
  void Put(std::string_view& element, std::string_view value);
  template <class T, class Value>
    requires(!std::is_same_v<T, std::string_view>)  // those are copied, whatever kind of text they come from
  void Put(T& element, const Value& value) {
    element = value;
  }
  template <class T, class Value>
  void Put(T*& element, const Value& value) {
    element = &*value;
    Join(element->arena_);
  }

  Arena* arena_;
  mutable int32_t size_ = -1;
};

template <class T>
void Held<T>::Hold() {
  if (arena_) MessageBase::Hold(arena_);
}
template <class T>
Held<T>::~Held() {
  if (arena_) MessageBase::Release(arena_);
}

// Keeps none of the message that the record lies in.
template <class T>
Held<T> Copy(const T& record) {
  Held<T> copy = T::New();
  copy->MergeFrom(record.Bytes());
  return copy;
}

}  // namespace SlgGame::Message
