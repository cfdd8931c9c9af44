/*
 * Registers the three marker components, so this holds no logic.
 */
#include "ui/widgets/loading/LazyLoadMarkers.h"

namespace VkGUI {

REGISTER(LazyLoadConfig);
REGISTER(SpriteLoadPriority);
REGISTER(TextureThumb);

}  // namespace VkGUI
