#include "util/Tools.h"

#include "host/base/Strings.h"

using host::Lower;

namespace Utils {
namespace {

// Letters before their case, and small ones first: a < A < b. The same on every device.
int Compare(std::string_view a, std::string_view b) {
  auto [x, y] = std::mismatch(a.begin(), a.end(), b.begin(), b.end(), [](char p, char q) { return Lower(p) == Lower(q); });
  if (x == a.end() && y == b.end()) return -a.compare(b);
  if (x == a.end() || y == b.end()) return x == a.end() ? -1 : 1;
  return uint8_t(Lower(*x)) - uint8_t(Lower(*y));
}

}  // namespace

int Tools::StringArrayCompare(const std::vector<std::string>& a, const std::vector<std::string>& b) {
  if (a.size() != b.size()) return a.size() < b.size() ? -1 : 1;
  for (size_t i = 0; i < a.size(); ++i)
    if (int order = Compare(a[i], b[i])) return order;
  return 0;
}

}  // namespace Utils
