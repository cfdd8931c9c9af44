#pragma once
// Tuning values by name, from the table Common_Params. A value is converted once and stands until Clear:
//
//   float speed = CommonParam<float>::GetValue("ScoutMarchSpeed", 1);
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace SlgGame {

// T: int32_t, int64_t, float, double, std::string, or a std::vector of them, whose elements are joined by '#' in the
// table. A value that is there has at least one element.
template <class T>
struct CommonParam {
  // A name that the table lacks gives `def`, from then on. A text that is no T gives the empty T, every time; one that is
  // no element of a list throws.
  static const T& GetValue(const std::string& key, const T& def = T());
  static void Clear() { Values().clear(); }

 private:
  static std::unordered_map<std::string, T>& Values();
};

struct CommonParamUtil {
  static void Clear();  // of every type
  // False for an empty text, which gives `def`, and for one with several points ("1.2.3"), which gives 0 and an error in
  // the log. Any other text that is no number throws.
  static bool ChangeStrToFloat(std::string_view str, float& result, float def);
};

}  // namespace SlgGame
