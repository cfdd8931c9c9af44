#pragma once
#include <string_view>

namespace host {

// Whoever reads parsed JSON calls itself for each level of it, and a file could use up the stack that way. Looks at the
// first value of the text alone.
inline bool IsNestedTooDeeply(std::string_view json) {
  constexpr int kDeepest = 1000;
  int depth = 0;
  bool inText = false;
  for (const char *at = json.data(), *end = at + json.size(); at < end; ++at) {
    if (*at == '"') inText = !inText;
    else if (inText) at += *at == '\\' && at + 1 < end;
    else if ((*at == '[' || *at == '{') && ++depth > kDeepest) return true;
    else if ((*at == ']' || *at == '}') && --depth <= 0) break;
  }
  return false;
}

}  // namespace host
