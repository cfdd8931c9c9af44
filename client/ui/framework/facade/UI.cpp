#include "ui/framework/facade/UI.h"

namespace VlkGame::Facade {

Action<const std::string&> UI::HideUI;

Func<std::string, VkGUI::FontUsage> UI::Externals::GetFontByUsage, UI::Externals::GetFontTextMeshByUsage;
Func<SlgGame::GameLanguage> UI::Externals::GetCurrentLanguage;
Action<> UI::Externals::OnLanguageChanged;

}  // namespace VlkGame::Facade
