/*
 * Changes fuzzer inputs while their form holds, and reads the results as assets. ChangeJson and
 * ChangeMessage decode the bytes, make a few random changes and write the whole back through
 * Replace, while ChangeNumbers overwrites values where they stand. Each makes its own Dice from
 * the seed, and now and then leaves the raw bytes to LLVMFuzzerMutate. Begin has to run before the
 * inputs, or a logged exception does not stop the process.
 */
#include "fuzz/Fuzzing.h"

#include <sanitizer/common_interface_defs.h>
#include <sanitizer/lsan_interface.h>
#include <unistd.h>

#include <random>
#include <set>

#include "host/assets/JsonFields.h"
#include "host/base/Action.h"
#include "host/base/Clock.h"
#include "host/base/Log.h"

namespace fuzz {
namespace {

using host::Json;

struct Dice {
  explicit Dice(unsigned seed) : random(seed) {}
  size_t Below(size_t end) { return random() % end; }
  template <class List>
  auto& Among(List& list) {
    return list[Below(std::size(list))];
  }
  int64_t Whole() {
    static constexpr int64_t kEdges[] = {-1, 127, 128, 255, 1000, 32767, 65535, 1 << 20, INT32_MAX, INT32_MIN, UINT32_MAX};
    return Below(3) ? int64_t(Below(Below(2) ? 8 : 32)) : Among(kEdges);
  }
  double Real() {
    static constexpr double kEdges[] = {0, 1e-310, 1e-44, 1e-20, 1e-7, 9e5, 1e10, 1e19, 3e38, 1.7e308};
    return (Below(2) ? double(Below(400)) / 40 : Among(kEdges)) * (Below(4) ? 1 : -1);
  }
  std::mt19937 random;
};

using Places = std::vector<std::pair<std::string_view, Json*>>;

// The root and array items get an empty name. The views and pointers lead into the tree itself, so
// they hold only until it is changed, and Change gathers anew each time.
void Gather(Json& json, std::string_view name, Places& places) {
  places.emplace_back(name, &json);
  if (json.is_object())
    for (auto& [key, value] : json.get_ref<Json::object_t&>()) Gather(value, key, places);
  if (json.is_array())
    for (Json& item : json) Gather(item, "", places);
}

void Change(Json& file, Dice& dice) {
  Places places;
  Gather(file, "", places);
  // By name first, so that a field that stands once is changed as often as all that share a name.
  std::set<std::string_view> names;
  for (auto& place : places) names.insert(place.first);
  // With 100 places under 3 names, a name that stands once has 1 chance in 3 by name, but 1 in 100
  // by place.
  std::string_view name = dice.Below(3) ? *std::next(names.begin(), ptrdiff_t(dice.Below(names.size()))) : dice.Among(places).first;
  Places named = places;
  std::erase_if(named, [&](auto& place) { return place.first != name; });
  Json& json = *dice.Among(named).second;
  if (dice.Below(4) == 0 || (json.is_string() && json.get_ref<std::string&>().size() < 100)) {
    // The copy is finished before json is overwritten, since the source may be json itself, hold
    // it or lie inside it. Short strings end here, so the next branch never meets an empty one.
    json = Json(*dice.Among(named).second);
  } else if (json.is_string()) {
    dice.Among(json.get_ref<std::string&>()) = "Af/+38gv"[dice.Below(8)];  // numbers in Base64
  } else if (json.is_boolean()) {
    json = !json.get<bool>();
  } else if (json.is_primitive() || json.empty()) {
    // Null, numbers and empty containers end here, so the branches below have at least one item to
    // draw.
    json = dice.Below(2) ? Json(dice.Whole()) : Json(dice.Real());
  } else if (auto item = std::next(json.begin(), ptrdiff_t(dice.Below(json.size()))); dice.Below(2)) {
    json.erase(item);
  } else if (json.is_array()) {
    json.push_back(Json(*item));
  } else if (auto [key, value] = dice.Among(places); !key.empty()) {
    json.emplace(std::string(key), Json(*value));
  }
}

// One field in the wire form of protocol buffers; tag % 8 is its kind. A Varint has its value in
// number. The other kinds have their content in bytes, and the length that was read is not written
// back.
struct Field {
  enum Kind { Varint = 0, Nested = 2, Float = 5 };
  uint64_t tag = 0, number = 0;
  std::string bytes;
};

// Seven bits a byte, lowest first, for ten bytes at most: AC 02 gives 44 + (2 << 7) = 300. Input
// that breaks off gives what was read so far. A view that is not empty gets shorter, which ends
// the loop in Changed.
uint64_t TakeVarint(std::string_view& bytes) {
  uint64_t value = 0;
  for (int shift = 0; shift < 64 && !bytes.empty(); shift += 7) {
    auto byte = uint8_t(bytes[0]);
    bytes.remove_prefix(1);
    value |= uint64_t(byte & 0x7F) << shift;
    if (byte < 0x80) break;
  }
  return value;
}

void PutVarint(std::string& bytes, uint64_t value) {
  for (; value >= 0x80; value >>= 7) bytes += char(value | 0x80);
  bytes += char(value);
}

std::string Changed(std::string_view message, Dice& dice) {
  std::vector<Field> fields;
  while (!message.empty()) {
    Field& field = fields.emplace_back(Field{TakeVarint(message)});
    field.number = field.tag % 8 == Field::Float ? sizeof(float) : TakeVarint(message);
    if (field.tag % 8 == Field::Varint) continue;
    // A length past the end is cut to what is left.
    field.bytes = message.substr(0, field.number);
    message.remove_prefix(field.bytes.size());
  }
  // Of 12 rolls, two add a field, one doubles, one drops and eight alter. An empty message can
  // only gain one, so the draws below never meet an empty list.
  if (size_t roll = dice.Below(12); fields.empty() || roll < 2) {
    fields.push_back(
        {(1 + dice.Below(dice.Below(2) ? 8 : 20)) * 8 + (roll % 2 ? Field::Varint : Field::Nested), uint64_t(dice.Whole())});
  } else if (roll == 2) {
    fields.push_back(Field(dice.Among(fields)));
  } else if (roll == 3) {
    fields.erase(fields.begin() + ptrdiff_t(dice.Below(fields.size())));
  } else if (Field& field = dice.Among(fields); field.tag % 8 == Field::Nested) {
    // Whatever has a length is taken for a message, text too. It is shorter than the message
    // around it, so this ends.
    field.bytes = Changed(field.bytes, dice);
  } else if (field.tag % 8 == Field::Float) {
    float value = dice.Below(16) ? float(dice.Real()) : NAN;
    field.bytes.assign(reinterpret_cast<char*>(&value), sizeof value);
  } else {
    field.number = uint64_t(dice.Whole());
  }
  std::string bytes;
  for (const Field& field : fields) {
    PutVarint(bytes, field.tag);
    if (field.tag % 8 != Field::Float) PutVarint(bytes, field.tag % 8 == Field::Varint ? field.number : field.bytes.size());
    bytes += field.bytes;
  }
  return bytes;
}

}  // namespace

size_t Replace(uint8_t* data, size_t size, size_t room, std::string_view bytes) {
  return bytes.size() > room ? size : bytes.copy(reinterpret_cast<char*>(data), room);
}

size_t ChangeJson(uint8_t* data, size_t size, size_t room, unsigned seed) {
  Dice dice(seed);
  Json file = Json::parse(Text(data, size), nullptr, false);
  if (file.is_discarded() || dice.Below(16) == 0) return LLVMFuzzerMutate(data, size, room);
  for (size_t left = 1 + dice.Below(3); left > 0; --left) Change(file, dice);
  // A changed byte may have broken a UTF-8 sequence, on which a strict dump would throw.
  return Replace(data, size, room, file.dump(-1, ' ', false, Json::error_handler_t::replace));
}

size_t ChangeMessage(uint8_t* data, size_t size, size_t room, unsigned seed) {
  Dice dice(seed);
  if (dice.Below(16) == 0) return LLVMFuzzerMutate(data, size, room);
  std::string message(Text(data, size));
  for (size_t left = 1 + dice.Below(4); left > 0; --left) message = Changed(message, dice);
  return Replace(data, size, room, message);
}

size_t ChangeNumbers(uint8_t* data, size_t size, size_t room, unsigned seed) {
  Dice dice(seed);
  // Under four bytes, size - 3 below would be 0 or wrap around.
  if (size < 4 || dice.Below(4) == 0) return LLVMFuzzerMutate(data, size, room);
  for (size_t left = 1 + dice.Below(8); left > 0; --left) {
    // Headers come first, and say most.
    size_t at = dice.Below(dice.Below(4) ? size - 3 : std::min<size_t>(size - 3, 160)), kind = dice.Below(5);
    float real = dice.Below(16) ? float(dice.Real()) : NAN;
    // Kinds 0 to 2 write its first 1, 2 or 4 bytes, with the place rounded down to a multiple of
    // that: at 7, kind 1 writes bytes 6 and 7. The place is at most size - 4, so four bytes fit.
    int64_t whole = dice.Whole();
    if (kind < 3) std::memcpy(data + (at >> kind << kind), &whole, size_t(1) << kind);
    else if (kind == 3) std::memcpy(data + at / 4 * 4, &real, 4);
    else if (dice.Below(4) == 0) std::memset(data + at, 0, std::min(size - at, dice.Below(32)));
    else std::memmove(data + at / 4 * 4, data + dice.Below(size / 4) * 4, 4);
  }
  return size;
}

void Begin() {
  host::Clock::DriveByHand();
  host::Console::Listen([](const std::string& line, const std::string&, host::LogType type) {
    if (type == host::LogType::Exception) {
      __sanitizer_report_error_summary(line.c_str());
      std::abort();
    }
  });
}

bool Read(host::DataAsset& asset, std::string_view file, host::Object* named) {
  Json json = Json::parse(file, nullptr, false);
  if (!json.is_object() || json.size() != 1) return false;
  std::string error;
  host::JsonFields fields(*json.begin(), "",
                          [&](auto&, const host::Type& type) { return named->GetType().Is(type) ? named : nullptr; });
  fields.KeepError(error);
  fields.Read(asset);
  return error.empty() && asset.Loaded().empty();
}

}  // namespace fuzz

// The globals of a watched file are made twice, as that file is linked twice: what the first ones held is lost, and no destructor
// may run, or two would.
extern "C" const char* __lsan_default_suppressions() { return "leak:__cxx_global_var_init"; }
extern "C" int LLVMFuzzerInitialize(int*, char***) {
  // Exit handlers run in reverse order, so _exit here skips those registered earlier, such as
  // destructors of globals already built. It would skip a later leak check as well, so that is
  // done first.
  return on_exit(
      [](int status, void*) {
        __lsan_do_leak_check();
        _exit(status);
      },
      nullptr);
}
