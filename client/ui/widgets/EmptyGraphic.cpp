#include "ui/widgets/EmptyGraphic.h"

namespace VkGUI {

REGISTER(EmptyGraphic);

}  // namespace VkGUI
