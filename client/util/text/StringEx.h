#pragma once
#include <string_view>

namespace Tessaly::Utils {

// One pool of texts for the whole process, for all threads. A pooled text stays as long as the process, so that views
// of it can be kept and a text that thousands of table cells repeat exists once.
class StringEx {
 public:
  static std::string_view Intern(std::string_view text);
  // The pooled text; one without data() when there is none.
  static std::string_view IsInterned(std::string_view text);
};

}  // namespace Tessaly::Utils
