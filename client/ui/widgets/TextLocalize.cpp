/*
 * Holds the one lookup function that turns text keys into texts.
 */
#include "ui/widgets/TextLocalize.h"

namespace VkGUI {

Func<std::string, std::string_view> TextLocalize::GetLang;

}  // namespace VkGUI
