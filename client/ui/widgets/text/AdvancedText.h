#pragma once
#include "host/base/Action.h"
#include "host/canvas/Text.h"

namespace VkGUI {

// A text with links.
class AdvancedText : public host::Text {
  DESCRIBE(AdvancedText, host::Text)

 public:
  Func<void, const std::string&> HrefClickEvent;  // a link's target
  bool IgnoreVertexCache = false;
};

}  // namespace VkGUI
