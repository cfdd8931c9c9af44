/*
 * Describes the languages on offer: an asset carries the list of entries that
 * LocalizationMod::Initialize takes over, and the language alone tells one entry from another.
 */
#pragma once
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"
#include "localization/GameLanguage.h"

namespace SlgGame {

// A language as the players see it, and the names of its fonts.
struct LocalizationInfo {
  GameLanguage language = GameLanguage::Unknown;
  bool isShow = false;
  std::string showName;
  std::string mainFont, titleFont;
  std::string mainFontTextMesh, titleFontTextMesh, fallbackFontTextMesh;

  std::string Lang() const { return LanguageName(language); }
  // Two German entries with different fonts are equal, which lets AddLocalizationInfo replace the
  // old one.
  bool operator==(const LocalizationInfo& other) const { return language == other.language; }
  bool Equals(const LocalizationInfo& other) const { return *this == other; }
  // Must rest on the same field as the comparison, so that equal entries have equal hashes.
  int32_t GetHashCode() const { return int32_t(language); }
  LocalizationInfo Clone() const { return *this; }
  void Fields(host::FieldList& f);
};

class LocalizationProfile : public host::DataAsset {
  DESCRIBE(LocalizationProfile, host::DataAsset)

 public:
  std::vector<LocalizationInfo> LocalizationInfoList;
  void Fields(host::FieldList& f) override { f("LocalizationInfoList", LocalizationInfoList); }
};

}  // namespace SlgGame
