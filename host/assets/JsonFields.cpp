/*
 * Walks a JSON document while a thing lists its fields, and puts each value found into the
 * variable given. The way down is a stack of levels that point into the document, which must
 * outlive the reader. Enter, EnterClass and EnterList add a level only where they return true, and
 * then one Leave must follow. Next takes a field or item and Peek only looks, so a method can
 * choose by the kind of value and still hand on to another. Read's own Leave removes the outermost
 * level, so a reader serves for one thing.
 */
#include "host/assets/JsonFields.h"

#include <algorithm>
#include <limits>

#include "host/base/Base64.h"
#include "host/base/Log.h"
#include "host/base/Text.h"

namespace host {
namespace {

bool IsFloat(const Json& json) { return json.is_number() && std::fabs(json.get<double>()) <= std::numeric_limits<float>::max(); }

bool DecodeBase64(const std::string& text, std::string& bytes) try {
  bytes = FromBase64(text);
  return true;
} catch (const std::invalid_argument&) {
  return false;
}

// Needs whole floats, so Packed checks the length first.
bool AllFinite(const std::string& bytes) {
  for (size_t at = 0; at < bytes.size(); at += sizeof(float)) {
    float value;
    std::memcpy(&value, &bytes[at], sizeof value);
    if (!std::isfinite(value)) return false;
  }
  return true;
}

}  // namespace

JsonFields::JsonFields(const Json& values, std::string where, Finder find)
    : levels_{{&values, {}}}, where_(std::move(where)), find_(std::move(find)) {
  if (values.is_object()) return;
  // Put in place of the bad value, so that Next finds no field and all keep their values. Static,
  // because the level holds a pointer to it.
  static const Json nothing = Json::object();
  Complain(nullptr, "is no list of fields");
  levels_[0].json = &nothing;
}

void JsonFields::Complain(const char* name, std::string_view problem) const {
  if (kept_) {
    if (kept_->empty()) *kept_ = std::string(name ? name : "an item") + ": " + std::string(problem);
    return;
  }
  std::string line = where_;
  if (name) line += std::string(".") + name;
  Console::Write(LogType::Error, line + ": " + std::string(problem));
}

// Without a name it takes the next item of a list and checks no end, so the caller must stay
// within the count from EnterList. A name is noted even where the JSON lacks it, but counted only
// where found; Leave needs both. Just the pointer is noted, so the name must live until then.
const Json* JsonFields::Next(const char* name) {
  Level& level = levels_.back();
  if (!name) return &(*level.json)[level.next++];
  level.names.push_back(name);
  auto found = level.json->find(name);
  if (found == level.json->end()) return nullptr;
  ++level.next;
  return &*found;
}

const Json* JsonFields::Peek(const char* name) const {
  const Level& level = levels_.back();
  if (!name) return &(*level.json)[level.next];
  auto found = level.json->find(name);
  return found == level.json->end() ? nullptr : &*found;
}

void JsonFields::Bool(const char* name, bool& value) {
  const Json* json = Next(name);
  if (!json) return;
  if (json->is_boolean()) value = json->get<bool>();
  else Complain(name, "must be true or false");
}

// One byte takes -128 to 255. Eight bytes are a case apart, as the shifts would overflow.
void JsonFields::Whole(const char* name, int64_t& value, size_t bytes) {
  const Json* json = Next(name);
  if (!json) return;
  // A field of 4 bytes may be signed or not; both ranges are fine.
  int64_t least = bytes == 8 ? std::numeric_limits<int64_t>::min() : -(int64_t(1) << (bytes * 8 - 1));
  int64_t most = bytes == 8 ? std::numeric_limits<int64_t>::max() : (int64_t(1) << (bytes * 8)) - 1;
  bool fits = json->is_number_integer() && json->get<int64_t>() >= least && json->get<int64_t>() <= most;
  if (fits) value = json->get<int64_t>();
  else Complain(name, "must be a whole number within its range");
}

// The names stand within the outermost angle brackets, in the order of their numbers from
// kFirstNamed on, so the position gives the value. What follows the last colon is compared as a
// whole. Anything but a text goes to Whole, which does its own Next.
void JsonFields::Choice(const char* name, int64_t& value, size_t bytes, const char* enumerators) {
  if (const Json* json = Peek(name); !json || !json->is_string()) return Whole(name, value, bytes);
  auto& word = Next(name)->get_ref<const std::string&>();
  std::string_view list = enumerators;
  list = list.substr(0, list.rfind('>'));
  list.remove_prefix(list.find('<') + 1);
  int64_t number = detail::kFirstNamed;
  for (std::string_view spelled : Split(list, ", ")) {
    if (!word.empty() && spelled.substr(spelled.rfind(':') + 1) == word) {
      value = number;
      return;
    }
    ++number;
  }
  Complain(name, "there is no \"" + word + "\"");
}

void JsonFields::Double(const char* name, double& value) {
  const Json* json = Next(name);
  if (!json) return;
  if (json->is_number()) value = json->get<double>();
  else Complain(name, "must be a number");
}

// Three numbers are angles in degrees, four are the quaternion's own parts. Peek leaves the field
// for Floats to take, so it is counted once.
void JsonFields::Turn(const char* name, Quat& value) {
  const Json* json = Peek(name);
  if (!json || !json->is_array() || json->size() == 4) return Floats(name, &value.x, 4);
  Vec3 degrees(0);
  Floats(name, &degrees.x, 3);
  value = FromEuler(degrees);
}

void JsonFields::Floats(const char* name, float* values, size_t count) {
  const Json* json = Next(name);
  if (!json) return;
  // One number stands for all the parts of a Vec2 or Vec3.
  if (count < 4 && IsFloat(*json)) {
    std::fill_n(values, count, json->get<float>());
    return;
  }
  // Colours also as "#rrggbb", "#rrggbbaa" or by name.
  if (count == 4 && json->is_string()) {
    auto color = ParseColor(json->get_ref<const std::string&>());
    if (!color) return Complain(name, "must be numbers, or a colour as #rrggbb");
    Vec4 parts = ToColor(*color).Vector();
    std::copy_n(&parts.x, 4, values);
    return;
  }
  // All are checked before one is stored, so a list with a bad number such as 1e99 changes
  // nothing.
  bool numbers = json->is_array() && std::all_of(json->begin(), json->end(), IsFloat);
  // Fewer leave the rest as it is: no depth, an alpha of 1.
  if (!numbers || json->size() > count) return Complain(name, "must be " + std::to_string(count) + " numbers");
  for (size_t i = 0; i < json->size(); ++i) values[i] = (*json)[i].get<float>();
}

void JsonFields::Text(const char* name, std::string& value) {
  const Json* json = Next(name);
  if (!json) return;
  if (json->is_string()) value = json->get<std::string>();
  else Complain(name, "must be a text");
}

void JsonFields::Thing(const char* name, Object*& value, const Type& type) {
  const Json* json = Next(name);
  if (!json) return;
  value = nullptr;
  if (json->is_null()) return;
  if (!json->is_string()) return Complain(name, "must name a " + type.Name());
  auto& wanted = json->get_ref<const std::string&>();
  value = find_(wanted, type);
  if (!value) Complain(name, "there is no " + type.Name() + " \"" + wanted + "\"");
}

// A null is taken here, as there is no value left to read. Anything else stays for the read that
// follows; taking it too would lose an item of a list.
void JsonFields::Presence(const char* name, bool& present) {
  const Json* json = Peek(name);
  if (!json) return;
  present = !json->is_null();
  if (!present) Next(name);
}

// False means that nothing has been taken, so the field can still be entered as a list. A wrong
// text gives true with no bytes, since it has been taken and complained about.
bool JsonFields::Packed(const char* name, std::string& bytes, size_t itemSize, bool floats) {
  if (const Json* json = Peek(name); !json || !json->is_string()) return false;
  if (!DecodeBase64(Next(name)->get_ref<const std::string&>(), bytes) || bytes.size() % itemSize != 0 ||
      (floats && !AllFinite(bytes))) {
    Complain(name, "must be a list, or whole items of numbers in Base64");
    bytes.clear();
  }
  return true;
}

// The value has one key that names the class and holds its fields, as in {"Fields.Shout": {"at":
// 2}}. `type` is written before the class is checked, so it counts only where this returns true.
bool JsonFields::EnterClass(const char* name, const Type*& type, const Type& base) {
  const Json* json = Next(name);
  if (!json) return false;
  if (!json->is_object() || json->size() != 1 || !json->begin()->is_object()) {
    Complain(name, "must hold one class with its fields");
    return false;
  }
  type = Type::Find(json->begin().key());
  if (!type || !type->Is(base) || !type->CanCreate()) {
    Complain(name, "there is no " + base.Name() + " class " + json->begin().key());
    return false;
  }
  levels_.push_back({&*json->begin(), {}});
  return true;
}

bool JsonFields::Enter(const char* name) {
  const Json* json = Next(name);
  if (!json) return false;
  if (json->is_object()) levels_.push_back({json, {}});
  else Complain(name, "must have fields of its own");
  return json->is_object();
}

bool JsonFields::EnterList(const char* name, size_t& count) {
  const Json* json = Next(name);
  if (!json) return false;
  if (json->is_array()) levels_.push_back({json, {}});
  else Complain(name, "must be a list");
  count = json->size();
  return json->is_array();
}

// If as many fields were found as the JSON has, none is unknown and the search is skipped. Where a
// Shout gets "at" and "loud", one of two was found, and "loud" is not among the names asked for.
// Items left over in a list are no error here.
void JsonFields::Leave() {
  Level level = std::move(levels_.back());
  levels_.pop_back();
  if (!level.json->is_object() || level.json->size() == level.next) return;
  for (auto& [name, value] : level.json->items())
    if (std::find(level.names.begin(), level.names.end(), name) == level.names.end())
      Complain(name.c_str(), "there is no such field");
}

}  // namespace host
