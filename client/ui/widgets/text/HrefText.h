#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "host/base/Math.h"

namespace VkGUI {

struct HrefInfo {
  int startIndex = 0, endIndex = -1;  // its first and last character in the text that is shown, in UTF-16 units
  std::string name;
  std::vector<host::Rect> boxes;  // one for each line that it lies on
};

// Takes "<a href=NAME>" and "</a>" out of a text and notes the links between them. Tags without a partner make no link.
class HrefText {
 public:
  std::string resolveText(std::string_view text);  // adds to the list, in the order in which the links close
  std::string getResolveText(std::string_view text) { return resolveText(text); }
  std::vector<HrefInfo>& getHrefList() { return hrefInfoList_; }
  const std::vector<HrefInfo>& getHrefList() const { return hrefInfoList_; }

 private:
  std::vector<HrefInfo> hrefInfoList_;
};

}  // namespace VkGUI
