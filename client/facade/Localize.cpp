/*
 * Defines the single shared copy of the slots that carry a change of language.
 */
#include "facade/Localize.h"

namespace SlgGame::Facade {

Action<> Localize::OnPreLangChanged, Localize::OnRefreshTextMeshFont, Localize::OnRefreshLangString, Localize::OnLangChanged;
Action<> Localize::OnLangInited;
Func<std::string, std::string_view> Localize::GetHotfixStringPatch;

}  // namespace SlgGame::Facade
