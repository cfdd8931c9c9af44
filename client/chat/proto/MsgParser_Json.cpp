/*
 * Turns a field value into JSON text, calling itself one level deeper for the fields of records
 * and the elements of lists. Enums and bytes become tagged strings, as JSON has no form for them.
 */
#include "host/base/Base64.h"
#include "host/base/Format.h"
#include "host/base/Strings.h"
#include "messages/chat/MsgDef.h"
#include "protocol/worldmap/FieldVisitor.h"

namespace Tessaly::IM::Proto {
namespace {

constexpr int16_t DeepestShown = 20;

std::string Quoted(std::string_view text) {
  std::string quoted = "\"";
  for (char c : text) {
    switch (c) {
      case '\n': quoted += "\\n"; break;
      case '\r': quoted += "\\r"; break;
      case '"': quoted += "\\\""; break;
      default: quoted += c;
    }
  }
  return quoted + '"';
}

}  // namespace

std::string MsgParser::ToJson(const FieldValue& obj, int16_t depth) {
  using enum FieldValue::Kind;
  auto next = int16_t(depth + 1);
  // With a record at depth 18, its list is at 19 and still written out, but the elements at 20
  // show only their msgid. Starting at 19, the list itself shrinks to its type and size.
  bool summarised = next > DeepestShown;
  switch (obj.kind) {
    case Null: break;
    case Bool: return obj.integer ? "true" : "false";
    case Integer: return ToText(obj.integer);
    // Narrowed to float first, as 0.1f widened to double would be 0.10000000149011612.
    case Float: return host::Lower(ToText(float(obj.number)));
    case Double: return host::Lower(ToText(obj.number));
    case Text: return Quoted(obj.text);
    case Bytes: return Format("\"<DATA:{0}>\"", host::ToBase64(obj.text));
    case Enum:
      // A value without a name is shown by its number in brackets, such as (7).
      return Format("\"<ENUM:{0}::{1}>\"", obj.type, obj.text.empty() ? Format("({0})", obj.integer) : std::string(obj.text));
    case Record: {
      // The msgid comes first, so each field after it can start with a comma unconditionally.
      std::string json = "{\"msgid\":" + ToText(obj.record->MessageID());
      if (!summarised)
        EachField(*obj.record,
                  [&](std::string_view name, const FieldValue& value) { json += ',' + Quoted(name) + ':' + ToJson(value, next); });
      return json + '}';
    }
    case List: {
      // Falls out to "null", not "[]".
      if (!obj.elements) break;
      if (summarised) return Format("[\"<{0}:{1}>\"]", obj.type, obj.size);
      std::string json = "[";
      for (size_t i = 0; i < obj.size; ++i) json += (i ? "," : "") + ToJson(obj[i], next);
      return json + ']';
    }
  }
  return "null";
}

}  // namespace Tessaly::IM::Proto
