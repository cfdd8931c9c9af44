#include "host/assets/JsonFields.h"

#include <algorithm>
#include <limits>

#include "host/base/Log.h"

namespace host {

JsonFields::JsonFields(const Json& values, std::string where, Finder find)
    : levels_{{&values, {}}}, where_(std::move(where)), find_(std::move(find)) {
  if (values.is_object()) return;
  static const Json nothing = Json::object();
  Complain(nullptr, "is no list of fields");
  levels_[0].json = &nothing;
}

void JsonFields::Complain(const char* name, std::string_view problem) const {
  std::string line = where_;
  if (name) line += std::string(".") + name;
  Console::Write(LogType::Error, line + ": " + std::string(problem));
}

const Json* JsonFields::Next(const char* name) {
  Level& level = levels_.back();
  if (!name) return &(*level.json)[level.next++];
  level.names.push_back(name);
  auto found = level.json->find(name);
  if (found == level.json->end()) return nullptr;
  ++level.next;
  return &*found;
}

void JsonFields::Bool(const char* name, bool& value) {
  const Json* json = Next(name);
  if (!json) return;
  if (json->is_boolean()) value = json->get<bool>();
  else Complain(name, "must be true or false");
}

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

void JsonFields::Floats(const char* name, float* values, size_t count) {
  const Json* json = Next(name);
  if (!json) return;
  if (count == 1 && json->is_number()) {
    *values = json->get<float>();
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
  bool numbers = json->is_array() && std::all_of(json->begin(), json->end(), [](auto& item) { return item.is_number(); });
  // Rotations also as degrees about x, y and z.
  if (numbers && count == 4 && json->size() == 3 && name && std::string_view(name) == "rotation") {
    Quat turned = FromEuler({(*json)[0].get<float>(), (*json)[1].get<float>(), (*json)[2].get<float>()});
    std::copy_n(&turned.x, 4, values);
    return;
  }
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

void JsonFields::Leave() {
  Level level = std::move(levels_.back());
  levels_.pop_back();
  if (!level.json->is_object() || level.json->size() == level.next) return;
  for (auto& [name, value] : level.json->items())
    if (std::find(level.names.begin(), level.names.end(), name) == level.names.end()) Complain(name.c_str(), "there is no such field");
}

}  // namespace host
