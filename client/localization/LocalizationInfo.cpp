/*
 * Registers the profile's type, lists the fields of an entry under their names, and turns a
 * language into a text.
 */
#include "localization/LocalizationInfo.h"

#include "host/base/Format.h"
#include "util/EnumValues.h"

namespace SlgGame {

REGISTER(LocalizationProfile);

std::string LanguageName(GameLanguage language) {
  auto name = Utils::EnumName(language);
  // A number cast to GameLanguage may have no name, and still gets a text here.
  return name.empty() ? ToText(language) : std::string(name);
}

void LocalizationInfo::Fields(host::FieldList& f) {
  f("language", language);
  f("isShow", isShow);
  f("showName", showName);
  f("mainFont", mainFont);
  f("titleFont", titleFont);
  f("mainFontTextMesh", mainFontTextMesh);
  f("titleFontTextMesh", titleFontTextMesh);
  f("fallbackFontTextMesh", fallbackFontTextMesh);
}

}  // namespace SlgGame
