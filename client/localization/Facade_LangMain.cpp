/*
 * Passes the facade's text calls on to the one LangMainMod, so callers depend on the facade alone.
 */
#include "facade/LangMain.h"
#include "localization/LangMainMod.h"

namespace SlgGame::Facade {

std::string LangMain::Get(std::string_view key, std::span<const host::FormatArg> data) {
  return LangMainMod::Inst().Get(key, data);
}
bool LangMain::IsSensitive(std::string_view content) { return LangMainMod::Inst().IsSensitive(content); }

}  // namespace SlgGame::Facade
