#include "ui/widgets/text/AdvancedText.h"

namespace VkGUI {

REGISTER(AdvancedText);

}  // namespace VkGUI
