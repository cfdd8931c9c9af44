/*
 * Copies a text piece by piece without its link tags and counts the shown UTF-16 units on the way,
 * which give each link its range.
 */
#include "ui/widgets/text/HrefText.h"

#include "host/base/Text.h"

namespace VkGUI {

std::string HrefText::resolveText(std::string_view text) {
  constexpr std::string_view opening = "<a href=", closing = "</a>";
  std::string shown;
  shown.reserve(text.size());
  std::vector<HrefInfo> open;
  size_t copied = 0;
  int length = 0;
  for (size_t at = text.find('<'); at != text.npos; at = text.find('<', at + 1)) {
    bool closes = text.substr(at).starts_with(closing);
    if (!closes && !text.substr(at).starts_with(opening)) continue;
    size_t end = text.find('>', at);
    // An unfinished tag stays in the text, with all that follows it.
    if (end == text.npos) break;
    std::string_view before = text.substr(copied, at - copied);
    shown += before;
    length += int(host::Utf16Length(before));
    if (!closes) {
      open.push_back({length, -1, std::string(text.substr(at, end - at).substr(opening.size()))});
    } else if (!open.empty()) {
      // In "a<a href=x>bc</a>" the link starts at 1 and ends at 3 - 1 = 2. An empty link gets its
      // start as its end.
      open.back().endIndex = std::max(open.back().startIndex, length - 1);
      hrefInfoList_.push_back(std::move(open.back()));
      open.pop_back();
    }
    at = end;
    copied = end + 1;
  }
  return shown += text.substr(copied);
}

}  // namespace VkGUI
