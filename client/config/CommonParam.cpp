/*
 * Turns the text of a Common_Params row into the type asked for and keeps the result in one map
 * per type. GetValue looks in that map first, then reads the row and converts its text, element by
 * element for a list. The first use of a type also registers its Clear, so CommonParamUtil::Clear
 * reaches the maps without a list of types. References into a map stand until it is cleared.
 */
#include "config/CommonParam.h"

#include <stdexcept>

#include "config/tables/TableCommon_Params.h"
#include "engine/core/D.h"
#include "host/base/Text.h"
#include "host/base/Type.h"

using VlkGame::D;

namespace SlgGame {

namespace {

// Of the types that were asked for.
std::vector<void (*)()>& ClearActions() {
  static std::vector<void (*)()> actions;
  return actions;
}

template <class T>
T Convert(std::string_view text) {
  if constexpr (std::is_same_v<T, std::string>) {
    return T(text);
  } else if constexpr (std::is_same_v<T, float>) {
    float value = 0;
    // The returned bool is dropped, so an empty list element counts as 0: "0.5#1e1#" becomes 0.5,
    // 10, 0.
    CommonParamUtil::ChangeStrToFloat(text, value, 0);
    return value;
  } else {
    auto value = host::ParseNumber<T>(text);
    if (!value) throw std::invalid_argument("No number of this kind: " + std::string(text));
    return *value;
  }
}

template <class T>
constexpr bool IsList = requires { typename T::allocator_type; } && !std::is_same_v<T, std::string>;

}  // namespace

template <class T>
std::unordered_map<std::string, T>& CommonParam<T>::Values() {
  // The comma expression runs once, when the map is made, so a type's Clear is registered a single
  // time.
  static auto values = (ClearActions().push_back(&Clear), std::unordered_map<std::string, T>());
  return values;
}

template <class T>
const T& CommonParam<T>::GetValue(const std::string& key, const T& def) {
  auto& values = Values();
  if (auto known = values.find(key); known != values.end()) return known->second;

  TableMain::TableCommon_Params* row = nullptr;
  if (!TableMain::TableCommon_Params::GetConfig("ParameterName", key, row)) {
    D::Error("[CommonParam] Get config : " + key + " error !");
    return values.emplace(key, def).first->second;
  }
  std::string_view text = row->ParameterValue;
  if constexpr (IsList<T>) {
    T list;
    for (std::string_view part : host::Split(text, "#")) list.push_back(Convert<typename T::value_type>(part));
    return values.emplace(key, std::move(list)).first->second;
  } else {
    try {
      return values.emplace(key, Convert<T>(text)).first->second;
    } catch (const std::invalid_argument&) {
      D::Error("[CommonParams] Key : {0}    Value : {1}    type : {2} 配置数据获取异常，请检查！    {3}", key, text,
               host::ShortName(typeid(T)), host::ExceptionText());
      // Not put in the map, so the next call converts and logs again.
      static const T nothing{};
      return nothing;
    }
  }
}

// GetValue is defined in a .cpp, so other files can link only the types named here; a new T needs
// its own line.
template struct CommonParam<int32_t>;
template struct CommonParam<int64_t>;
template struct CommonParam<float>;
template struct CommonParam<double>;
template struct CommonParam<std::string>;
template struct CommonParam<std::vector<int32_t>>;
template struct CommonParam<std::vector<int64_t>>;
template struct CommonParam<std::vector<float>>;
template struct CommonParam<std::vector<double>>;
template struct CommonParam<std::vector<std::string>>;

void CommonParamUtil::Clear() {
  for (auto clear : ClearActions()) clear();
}

bool CommonParamUtil::ChangeStrToFloat(std::string_view str, float& result, float def) {
  result = def;
  if (str.empty()) return false;
  if (auto value = host::ParseNumber<float>(str)) {
    result = *value;
    return true;
  }
  result = 0;
  // At most one point makes at most two parts and throws, as "3##5" does; "1.2.3" makes three and
  // is only logged.
  if (host::Split(str, ".").size() <= 2) throw std::invalid_argument("No number: " + std::string(str));
  D::Error("数据异常：str =" + std::string(str));
  return false;
}

}  // namespace SlgGame
