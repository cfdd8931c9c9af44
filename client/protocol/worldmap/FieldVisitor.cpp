/*
 * Turns a message into one line of text much like JSON. DumpText starts with an empty string and
 * hands it to Dump, which walks the fields and appends to that same string. Records make Dump call
 * itself, and lists go through DumpList, which calls Dump again for elements that are records.
 * Each field and element leaves a comma behind it, even the last, so strict JSON parsers refuse
 * the result.
 */
#include "protocol/worldmap/FieldVisitor.h"

#include "host/base/Base64.h"
#include "host/base/Format.h"

namespace SlgGame::Message {
namespace {

using Kind = FieldValue::Kind;

// As in JSON, so that what a player has written can't end its text.
std::string Escaped(std::string_view text) {
  std::string escaped;
  for (char c : text) {
    if (c == '"' || c == '\\') escaped += {'\\', c};
    else if (uint8_t(c) < ' ') escaped += Format("\\u{0:x4}", int(c));
    else escaped += c;
  }
  return escaped;
}

std::string PlainText(const FieldValue& value) {
  switch (value.kind) {
    case Kind::Bool: return ToText(value.integer != 0);
    case Kind::Integer: return ToText(value.integer);
    // Back to float first, so that it prints as the float it was and not with the further digits
    // of a double.
    case Kind::Float: return ToText(float(value.number));
    case Kind::Double: return ToText(value.number);
    case Kind::Bytes: return host::ToBase64(value.text);
    case Kind::Enum: return value.text.empty() ? ToText(value.integer) : std::string(value.text);
    default: return Escaped(value.text);
  }
}

bool LeftOut(std::string_view name, const FieldValue& value) {
  if (value.kind == Kind::Bool && (name.starts_with("has") || name.starts_with("Has"))) return true;
  // An absent list is left out; an empty one has `elements` and shows as [].
  return name == "route" || (value.kind == Kind::List && !value.elements);
}

void Dump(const MessageBase& message, std::string& text);

void DumpList(const FieldValue& list, std::string& text) {
  text += '[';
  for (size_t i = 0; i < list.size; ++i) {
    FieldValue element = list[i];
    if (element.record) Dump(*element.record, text);
    else text += "{\"" + ToText(i) + "\":\"" + PlainText(element) + "\"}";
    text += ',';
  }
  text += ']';
}

void Dump(const MessageBase& message, std::string& text) {
  text += '{';
  EachField(message, [&](std::string_view name, const FieldValue& value) {
    if (LeftOut(name, value)) return;
    text += '"';
    std::ranges::remove_copy(name, std::back_inserter(text), '_');
    text += "\":";
    // A record that isn't set has the kind Null: its name stays, with nothing after the colon.
    if (value.kind == Kind::Record) Dump(*value.record, text);
    else if (value.kind == Kind::List) DumpList(value, text);
    else if (value.kind != Kind::Null) text += '"' + PlainText(value) + '"';
    text += ',';
  });
  text += '}';
}

}  // namespace

std::string DumpText(const MessageBase& message) {
  std::string text;
  Dump(message, text);
  return text;
}

}  // namespace SlgGame::Message
