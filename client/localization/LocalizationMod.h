#pragma once
// Which language the game speaks, and its texts from before the language tables can be read. Main thread only.
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "host/base/Format.h"
#include "localization/LocalizationInfo.h"

namespace VkGUI {
enum class FontUsage : int32_t;
}

namespace SlgGame {

class LocalizationMod {
 public:
  static LocalizationMod& Inst();
  static constexpr GameLanguage BaseLanguage = GameLanguage::ChineseSimplified;

  // First thing at launch: the saved language, else the device's, as far as we support it.
  void InitializeOnLaunch();
  // Once the game has its profiles.
  void Initialize(const LocalizationProfile* profile);
  // False where nothing changes: it is the current language, or one without an entry. With isInit nobody is told.
  bool SetLang(GameLanguage lang, bool isInit);

  // A launch text by its key (LocalizationUtils); the key itself where there is no text.
  template <class... Args>
  std::string GetStaticText(std::string_view key, const Args&... paras) const {
    return GetStaticText(key, std::span<const host::FormatArg>(std::initializer_list<host::FormatArg>{host::FormatArg(paras)...}));
  }
  std::string GetStaticText(std::string_view key, std::span<const host::FormatArg> paras) const;

  // Without any supported language, all are.
  bool IsSupport(GameLanguage lang) const { return supported_.empty() || supported_.contains(lang); }
  void AddSupport(GameLanguage lang) { supported_.insert(lang); }
  void AddLocalizationInfo(const LocalizationInfo& info);
  void RemoveLocalizationInfo(GameLanguage lang);
  const std::vector<LocalizationInfo>& LocalizeInfoList() const { return infos_; }

  GameLanguage CurrentLanguage() const { return current_; }
  GameLanguage DefaultLanguage() const { return default_; }                              // the first of the supported ones
  const LocalizationInfo* BaseLocalizationInfo() const { return Select(BaseLanguage); }  // whose fonts stand in for missing ones
  // None before Initialize.
  const LocalizationInfo* Current() const { return currentInfo_.get(); }
  std::string CurrentLangName() const { return currentInfo_ ? currentInfo_->Lang() : "Unknown"; }
  // What stands between words: Chinese lines must not break there.
  char16_t CurrentLangSpaceChar() const { return GetLangSpaceChar(current_); }
  static char16_t GetLangSpaceChar(GameLanguage lang);
  static bool IsCN(std::string_view text);  // holds a Chinese character

 private:
  void LoadLangOpen();
  void LoadStaticText();
  void OnChangeLang();
  const LocalizationInfo* Select(GameLanguage lang) const;
  GameLanguage FixLang(GameLanguage lang) const;
  std::string Font(std::string LocalizationInfo::* main, std::string LocalizationInfo::* title, VkGUI::FontUsage usage) const;
  std::string GetFontByUsage(VkGUI::FontUsage usage);
  std::string GetFontTextMeshByUsage(VkGUI::FontUsage usage);
  GameLanguage GetCurrentLanguage() { return current_; }

  std::vector<LocalizationInfo> infos_;
  std::unique_ptr<LocalizationInfo> currentInfo_;
  GameLanguage current_ = GameLanguage::Unknown, default_ = GameLanguage::Unknown;
  std::set<GameLanguage> supported_;
  std::unordered_map<std::string, std::string> staticTexts_;
  GameLanguage staticLang_ = GameLanguage::Unknown;
};

}  // namespace SlgGame
