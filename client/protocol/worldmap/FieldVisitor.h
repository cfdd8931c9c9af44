#pragma once
// The fields of any message by name, for logs and tools.
//
//   EachField(message, [](std::string_view name, const FieldValue& value) { ... });
#include "protocol/worldmap/MessageBase.h"

namespace SlgGame::Message {

// What a field holds. It only looks at texts, records and lists: the message must outlive it.
struct FieldValue {
  enum class Kind : uint8_t { Null, Bool, Integer, Float, Double, Text, Bytes, Enum, Record, List };

  FieldValue(std::nullptr_t) {}
  FieldValue(bool value) : kind(Kind::Bool), integer(value) {}
  FieldValue(int32_t value) : kind(Kind::Integer), integer(value) {}
  FieldValue(uint32_t value) : kind(Kind::Integer), integer(value) {}
  FieldValue(int64_t value) : kind(Kind::Integer), integer(value) {}
  FieldValue(float value) : kind(Kind::Float), number(value) {}
  FieldValue(double value) : kind(Kind::Double), number(value) {}
  FieldValue(std::string_view value) : kind(Kind::Text), text(value) {}
  FieldValue(const char* value) : FieldValue(std::string_view(value)) {}
  FieldValue(const MessageBase* value) : kind(value ? Kind::Record : Kind::Null), record(value) {}
  FieldValue(const MessageBase& value) : FieldValue(&value) {}
  // `name` is null for a number that the enumeration doesn't name.
  FieldValue(const char* enumType, const char* name, int32_t value)
      : kind(Kind::Enum), type(enumType), integer(value), text(name ? name : "") {}
  // A list that is absent is a List without `elements`.
  template <class T>
  FieldValue(const char* elementType, const List<T>& list)
      : kind(Kind::List), type(elementType), elements(list.begin()), size(list.size()), at_(&ElementOf<T>) {}
  static FieldValue OfBytes(std::string_view bytes) {
    FieldValue value(bytes);
    value.kind = Kind::Bytes;
    return value;
  }

  FieldValue operator[](size_t index) const { return at_(elements, index); }

  Kind kind = Kind::Null;
  const char* type = "";  // of an enumeration, or of a list's elements
  int64_t integer = 0;
  double number = 0;
  std::string_view text;
  const MessageBase* record = nullptr;
  const void* elements = nullptr;
  size_t size = 0;

 private:
  template <class T>
  static FieldValue ElementOf(const void* elements, size_t index) {
    return static_cast<const T*>(elements)[index];
  }
  FieldValue (*at_)(const void*, size_t) = nullptr;
};

class FieldVisitor {
 public:
  virtual void Field(const char* name, const FieldValue& value) = 0;

 protected:
  ~FieldVisitor() = default;
};

template <class Visit>
void EachField(const MessageBase& message, Visit visit) {
  struct Visitor final : FieldVisitor {
    explicit Visitor(Visit& visit) : visit(visit) {}
    void Field(const char* name, const FieldValue& value) override { visit(std::string_view(name), value); }
    Visit& visit;
  } visitor(visit);
  message.VisitFields(visitor);
}

// The one-line dump of the message logs: {"serNum":"3","objIds":[{"0":"7"},],"pos":{"x":"1","y":"2",},}
std::string DumpText(const MessageBase& message);

}  // namespace SlgGame::Message
