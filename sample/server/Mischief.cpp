/*
 * Makes faulty variants of protobuf messages by reflection, out of what it has seen go by. Pass
 * learns from a sound message, storing copies of it and its records by type and its numbers and
 * texts in small pools; then it draws a fate and gives out copies, spoiled or not, or holds one
 * back. Spoil damages random records through SpoilField, whose new values come from Give, and Give
 * and Fill call each other for nested records. The choices all draw from the one random_, so
 * adding, dropping or reordering a draw changes what follows for a given seed.
 */
#include "sample/server/Mischief.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/unknown_field_set.h>

#include <cmath>
#include <limits>

#include "options.pb.h"

namespace sample {
namespace {

using Field = google::protobuf::FieldDescriptor;
using Message = Mischief::Message;

constexpr size_t MostKept = 64;
constexpr int64_t Most32 = INT32_MAX, Least32 = INT32_MIN;
constexpr int64_t Extremes32[] = {0, -1, Most32, Least32, Most32 - 1, Least32 + 1, 1 << 30, -(1 << 30), 1'000'000, 65'536, 1000};
constexpr int64_t Extremes64[] = {0,          -1,     INT64_MAX, INT64_MIN, INT64_MAX - 1, INT64_MAX / 1000, INT64_MAX / 4000,
                                  Most32 + 1, Least32};
constexpr float OddFloats[] = {0, -1, NAN, INFINITY, -INFINITY, 3e38f, -3e38f, 1e-40f, 1e10f};
constexpr const char* OddTexts[] = {"",           " ",
                                    "0",          "-1",
                                    "2147483648", "1e99",
                                    "nan",        "{0}{9}{",
                                    "%s%n",       "<size=99999999>x",
                                    "<color=#",   "<b><sprite=99>",
                                    "\n\n",       "\xff\xfe",
                                    "\xf0\x9f",   "😀ع中\u202e",
                                    "1;2;3;4",    "1,2,3,4",
                                    "-1|9999|1",  "1_2_3_4",
                                    ";;,,||",     "../x",
                                    "'\"",        "[[{}",
                                    "{\"a\":1}"};

Mischief::Owned Empty(const google::protobuf::Descriptor* type) {
  return Mischief::Owned(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

Mischief::Owned CopyOf(const Message& message) {
  Mischief::Owned copy(message.New());
  copy->CopyFrom(message);
  return copy;
}

std::vector<const Field*> FieldsSetIn(const Message& message) {
  std::vector<const Field*> fields;
  message.GetReflection()->ListFields(message, &fields);
  return fields;
}

// 0 or 1 for a single field, so callers can loop over both kinds alike. A field without presence
// counts 0 while it holds its default.
int CountOf(const Message& message, const Field& field) {
  return field.is_repeated() ? message.GetReflection()->FieldSize(message, &field)
                             : message.GetReflection()->HasField(message, &field);
}

// A list's value at that index, or the field's own.
#define GET(Type, message, field, index)                                                          \
  ((field).is_repeated() ? (message).GetReflection()->GetRepeated##Type(message, &(field), index) \
                         : (message).GetReflection()->Get##Type(message, &(field)))
// Works on the caller's message, field, fields and index. A single field ignores the index; for a
// list a negative one appends.
#define PUT(Type, value)                                            \
  (!field.is_repeated() ? fields.Set##Type(&message, &field, value) \
   : index < 0          ? fields.Add##Type(&message, &field, value) \
                        : fields.SetRepeated##Type(&message, &field, index, value))

int64_t NumberIn(const Message& message, const Field& field, int index) {
  switch (field.cpp_type()) {
    case Field::CPPTYPE_INT32: return GET(Int32, message, field, index);
    case Field::CPPTYPE_INT64: return GET(Int64, message, field, index);
    case Field::CPPTYPE_ENUM: return GET(EnumValue, message, field, index);
    default: return 0;
  }
}

// MutableMessage creates a single record that isn't there yet, so whoever only wants to look must
// first check that it is set.
Message& RecordIn(Message& message, const Field& field, int index) {
  const auto& fields = *message.GetReflection();
  if (!field.is_repeated()) return *fields.MutableMessage(&message, &field);
  return index < 0 ? *fields.AddMessage(&message, &field) : *fields.MutableRepeatedMessage(&message, &field, index);
}

// The message and all records within it.
void ListRecords(Message& message, std::vector<Message*>& records) {
  // The record goes in before those within it; Spoil relies on this order.
  records.push_back(&message);
  for (const Field* field : FieldsSetIn(message))
    for (int i = 0; field->message_type() && i < CountOf(message, *field); ++i) ListRecords(RecordIn(message, *field, i), records);
}

}  // namespace

// Takes only the top-level messages of each neighbour's file that are marked for the client. Two
// neighbours from one file would list its messages twice and make MakeUp pick them more often.
Mischief::Mischief(unsigned seed, std::initializer_list<const google::protobuf::Descriptor*> neighbours) : random_(seed) {
  google::protobuf::SetLogHandler(nullptr);  // it would warn of each text that isn't UTF-8
  for (const auto* neighbour : neighbours)
    for (int i = 0; i < neighbour->file()->message_type_count(); ++i)
      if (const auto* type = neighbour->file()->message_type(i); type->options().GetExtension(wire::msg).to() == wire::Msg::CLIENT)
        toClient_.push_back(type);
}

Mischief::Owned Mischief::New(uint32_t id) const {
  auto type = std::ranges::find(toClient_, id, [](auto* one) { return one->options().GetExtension(wire::msg).id(); });
  return type == toClient_.end() ? nullptr : Empty(*type);
}

template <class Kept>
void Mischief::Keep(std::vector<Kept>& kept, Kept one) {
  if (kept.size() < MostKept) kept.push_back(std::move(one));
  else kept[Below(MostKept)] = std::move(one);
}

// Works down through nested records, each an example for its own type. A record with the int64 7
// and the int32 0 adds 7 to ids_ and nothing to numbers_. The pools begin with one entry, as AnyOf
// on an empty list would divide by zero.
void Mischief::Learn(const Message& sound) {
  Keep(examples_[sound.GetDescriptor()], CopyOf(sound));
  for (const Field* field : FieldsSetIn(sound))
    for (int i = 0; i < CountOf(sound, *field); ++i) {
      if (field->message_type()) Learn(GET(Message, sound, *field, i));
      else if (field->cpp_type() == Field::CPPTYPE_STRING) Keep(texts_, GET(String, sound, *field, i));
      else if (int64_t number = NumberIn(sound, *field, i))
        Keep(field->cpp_type() == Field::CPPTYPE_INT64 ? ids_ : numbers_, number);
    }
}

// Null while no message of that type was learned. The pointer is good until the next Learn, which
// may replace the example.
const Message* Mischief::Example(const google::protobuf::Descriptor* type) {
  auto found = examples_.find(type);
  return found == examples_.end() ? nullptr : AnyOf(found->second).get();
}

// The usual value comes from the same field of an example, else from the enum's own values, else
// from a pool; a 32-bit number without an example stays at 0 to 5 two times in three. An odd one
// is an extreme in two cases of six, and in one case the usual after all.
int64_t Mischief::Number(const Message& message, const Field& field, bool odd) {
  const bool wide = field.cpp_type() == Field::CPPTYPE_INT64;
  const Message* example = odd && OneIn(2) ? &message : Example(message.GetDescriptor());
  const int count = example ? CountOf(*example, field) : 0;
  int64_t usual = int64_t(Below(6));
  if (count) usual = NumberIn(*example, field, int(Below(size_t(count))));
  else if (field.enum_type()) usual = field.enum_type()->value(int(Below(size_t(field.enum_type()->value_count()))))->number();
  else if (wide || OneIn(3)) usual = AnyOf(wide ? ids_ : numbers_);
  if (!odd) return usual;
  switch (Below(6)) {
    case 0:
    case 1: return wide ? AnyOf(Extremes64) : AnyOf(Extremes32);
    case 2: return int64_t(Below(36));
    case 3: return AnyOf(wide ? ids_ : numbers_);
    // Unsigned, so that a draw below 3 wraps and acts as a negative step, and overflow is defined:
    // for a usual 5000, a draw of 0 and a power of 100 it gives 5000 - 300 = 4700.
    case 4: return int64_t(uint64_t(usual) + (Below(7) - 3) * uint64_t(std::pow(10, Below(6))));  // the next row, or kind
    default: return usual;
  }
}

std::string Mischief::Text(const Message& message, const Field& field, bool odd) {
  const Message* example = Example(message.GetDescriptor());
  std::string text = example && CountOf(*example, field) ? GET(String, *example, field, 0) : AnyOf(texts_);
  if (!odd) return text;
  switch (Below(8)) {
    case 0: return AnyOf(texts_);
    case 1: return std::to_string(AnyOf(numbers_));
    case 2: return text.substr(0, Below(text.size() + 1));
    case 3:
      if (!text.empty()) text[Below(text.size())] = char(OneIn(2) ? '0' + Below(10) : Below(256));
      return text;
    case 4:
      // The x lets even an empty text grow: 1, 3, 7 and on to 255, then 511, the first of these
      // lengths past 300.
      for (size_t size = OneIn(8) ? 70'000 : 300; text.size() < size;) text += text + "x";
      return text;
    default: return AnyOf(OddTexts);
  }
}

void Mischief::Give(Message& message, const Field& field, int index, bool odd, int depth) {
  const auto& fields = *message.GetReflection();
  switch (field.cpp_type()) {
    case Field::CPPTYPE_INT32: return PUT(Int32, int32_t(Number(message, field, odd)));
    case Field::CPPTYPE_INT64: return PUT(Int64, Number(message, field, odd));
    case Field::CPPTYPE_UINT32: return PUT(UInt32, uint32_t(Number(message, field, odd)));
    case Field::CPPTYPE_UINT64: return PUT(UInt64, uint64_t(Number(message, field, odd)));
    case Field::CPPTYPE_ENUM: return PUT(EnumValue, int32_t(Number(message, field, odd && OneIn(2))));
    case Field::CPPTYPE_BOOL: return PUT(Bool, OneIn(2));
    case Field::CPPTYPE_FLOAT: return PUT(Float, odd ? AnyOf(OddFloats) : 1);
    case Field::CPPTYPE_DOUBLE: return PUT(Double, odd ? AnyOf(OddFloats) : 1);
    case Field::CPPTYPE_STRING: return PUT(String, Text(message, field, odd));
    case Field::CPPTYPE_MESSAGE:
      Message& record = RecordIn(message, field, index);
      record.Clear();
      if (!odd || !OneIn(3)) Fill(record, depth + 1);
  }
}

void Mischief::Fill(Message& message, int depth) {
  const auto* type = message.GetDescriptor();
  if (const Message* example = Example(type); example && !OneIn(8)) return message.CopyFrom(*example);
  // The depth ends the recursion for types that contain themselves: a record at depth 5 gets no
  // fields unless it is copied from an example.
  for (int i = 0; i < type->field_count() && depth < 5; ++i)
    for (size_t count = type->field(i)->is_repeated() ? Below(4) : !OneIn(6); count > 0; --count)
      Give(message, *type->field(i), -1, OneIn(10), depth);
}

void Mischief::SpoilField(Message& message, const Field& field) {
  const auto& fields = *message.GetReflection();
  const int count = CountOf(message, field);
  auto anyIndex = [&] { return count ? int(Below(size_t(count))) : -1; };
  const size_t way = Below(10);
  if (way < 2 && count) return fields.ClearField(&message, &field);
  if (way == 2 && !field.is_repeated()) {  // twice on the wire
    // The field alone, in a fresh message, becomes bytes that are parsed as unknown fields. These
    // are written along with the known ones, so the field can stand in the output twice, with two
    // values.
    const Owned again(message.New());
    Give(*again, field, -1, true);
    google::protobuf::UnknownFieldSet twice;
    twice.ParseFromString(again->SerializePartialAsString());
    return fields.MutableUnknownFields(&message)->MergeFrom(twice);
  }
  if (way > 6 || !count || !field.is_repeated()) return Give(message, field, anyIndex(), true);
  if (way == 2) return fields.RemoveLast(&message, &field);
  if (way == 3) return fields.SwapElements(&message, &field, 0, anyIndex());
  // The new record is added first, but anyIndex draws from the count taken before, so the empty
  // newcomer is never its own source.
  if (way == 4 && field.message_type()) return RecordIn(message, field, -1).CopyFrom(RecordIn(message, field, anyIndex()));
  for (size_t more = OneIn(10) ? 300 : 1; more > 0 && message.ByteSizeLong() < 20'000; --more) Give(message, field, -1, OneIn(3));
}

void Mischief::Spoil(Message& message) {
  std::vector<Message*> records;
  ListRecords(message, records);
  std::vector<size_t> victims(1 + Below(OneIn(4) ? 12 : 3));
  for (size_t& victim : victims) victim = Below(records.size());
  // The later index is spoiled first: with a list entry 2 inside message 0, spoiling 0 first could
  // destroy the record that records[2] points to.
  std::ranges::sort(victims, std::greater());  // a record goes with the one around it
  for (size_t victim : victims) {
    Message& record = *records[victim];
    const auto* type = record.GetDescriptor();
    const auto set = FieldsSetIn(record);
    if (!set.empty() && !OneIn(3)) SpoilField(record, *AnyOf(set));
    else if (type->field_count()) SpoilField(record, *type->field(int(Below(size_t(type->field_count())))));
  }
}

Mischief::Owned Mischief::MakeUp() {
  Owned message = Empty(AnyOf(toClient_));
  Fill(*message, 0);
  if (OneIn(2)) Spoil(*message);
  return message;
}

std::vector<Mischief::Owned> Mischief::Pass(const Message& sound) {
  if (!examples_.contains(sound.GetDescriptor()) || OneIn(6)) Learn(sound);
  std::vector<Owned> out;
  // Of the 16 fates, 0 loses the message, 1 only holds it back, 2 sends it and holds a copy, 3
  // sends it twice, 4 and 5 pass it on sound, and 6 to 15 spoil the one copy sent.
  const size_t fate = Below(16);
  if (fate > 1) out.push_back(CopyOf(sound));
  if (fate == 1 || fate == 2) late_.push_back(CopyOf(sound));
  if (fate == 3) out.push_back(CopyOf(sound));
  if (fate > 5) Spoil(*out.back());
  // The oldest held message follows the present one. If the queue was empty before, a message of
  // fate 1 may still go out in this very call.
  if (!late_.empty() && OneIn(6)) {
    out.push_back(std::move(late_.front()));
    late_.pop_front();
  }
  return out;
}

}  // namespace sample
