/*
 * Settles the language in two phases. At launch it reads the supported languages, picks the saved
 * or the device's language and loads the launch texts; Initialize later takes the entries with
 * their fonts, selects one and offers fonts and language through static hooks. From then on
 * SetLang swaps the entry and tells the listeners. The list of languages must be read before a
 * choice is made, since FixLang rests on it, and currentInfo_ stays null until an entry is
 * selected.
 */
#include "localization/LocalizationMod.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/D.h"
#include "facade/Localize.h"
#include "host/assets/AssetBundle.h"
#include "host/assets/BuiltIn.h"
#include "host/assets/TextAsset.h"
#include "host/base/Log.h"
#include "host/base/Text.h"
#include "host/device/Preferences.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/text/TextLocalize.h"
#include "util/D2.h"

using host::LogType;
using VkGUI::FontUsage;
using Externals = VlkGame::Facade::UI::Externals;

namespace SlgGame {

namespace {

constexpr const char* UsedLanguage = "UsedLanguage";

#ifdef NDEBUG
// The name of the line in Lang/LangOpen that this build reads.
constexpr std::string_view Build = "Release";
#else
constexpr std::string_view Build = "Debug";
#endif

int32_t ToInt(std::string_view text) {
  auto number = host::ParseNumber<int32_t>(text);
  // Both loaders catch this and log it; what they had read up to then stays.
  if (!number) throw std::invalid_argument("No language: " + std::string(text));
  return *number;
}

// The lines of a packaged text, without those that are empty or notes.
std::vector<std::string> Lines(std::string_view path) {
  auto* asset = host::BuiltIn::Load<host::TextAsset>(path);
  if (!asset) throw std::runtime_error("No text " + std::string(path));
  std::vector<std::string> lines;
  for (std::string_view line : host::Split(asset->Text(), "\n")) {
    // Files with Windows line ends would otherwise keep the '\r' in the last value, and their
    // blank lines would not count as empty.
    if (line.ends_with('\r')) line.remove_suffix(1);
    // A note has its '#' as the very first character; a space before it makes it an ordinary line.
    if (!line.empty() && line[0] != '#') lines.emplace_back(line);
  }
  host::AssetBundle::UnloadAsset(asset);
  return lines;
}

template <class... Args>
void Log(std::string_view format, const Args&... args) {
  D2::LogImportant(Format(format, args...), LogType::Log);
}

}  // namespace

LocalizationMod& LocalizationMod::Inst() {
  static LocalizationMod inst;
  return inst;
}

char16_t LocalizationMod::GetLangSpaceChar(GameLanguage lang) {
  bool chinese =
      lang == GameLanguage::Chinese || lang == GameLanguage::ChineseSimplified || lang == GameLanguage::ChineseTraditional;
  return chinese ? u'\u00A0' : u' ';
}

bool LocalizationMod::IsCN(std::string_view text) {
  // Works on UTF-16 units, so characters beyond the basic plane come as surrogates, which lie
  // above the range and don't count.
  return std::ranges::any_of(host::ToUtf16(text), [](char16_t c) { return c >= 0x4E00 && c <= 0x9FA0; });
}

GameLanguage LocalizationMod::FixLang(GameLanguage lang) const {
  // Comes before the check, as plain Chinese need not be in the list itself.
  if (lang == GameLanguage::Chinese) lang = GameLanguage::ChineseSimplified;
  return IsSupport(lang) ? lang : default_;
}

void LocalizationMod::InitializeOnLaunch() {
  LoadLangOpen();
  int saved = host::Preferences::GetInt(UsedLanguage, -1);
  // -1 means that nothing is saved. The choice is not saved here; SetLang does that once an entry
  // is found.
  current_ = FixLang(saved == -1 ? host::Device::Current().language : GameLanguage(saved));
  Log("[LocalizationMod.InitializeOnLaunch] 语言={0}", LanguageName(current_));
  LoadStaticText();
}

void LocalizationMod::LoadLangOpen() {
  supported_.clear();
  try {
    std::string summary = "SupportLang:";
    for (const std::string& line : Lines("Lang/LangOpen")) {
      auto parts = host::Split(line, "=");
      // The name must match exactly, without spaces around it, and the first line that matches is
      // the only one read.
      if (parts.size() != 2 || parts[0] != Build) continue;
      for (std::string_view item : host::Split(parts[1], ";")) {
        if (host::Trim(item).empty()) continue;
        auto lang = GameLanguage(ToInt(item));
        // Set only while there is none, so reading the list again keeps the earlier default.
        if (default_ == GameLanguage::Unknown) default_ = lang;
        // In "10; 15;;40;10" the empty item is passed over and the second 10 is neither added nor
        // logged again, which leaves three languages.
        if (supported_.insert(lang).second) summary += LanguageName(lang) + ",";
      }
      break;
    }
    Log("{0}", summary);
  } catch (...) {
    D2::LogImportant("[LocalizationMod.LoadLangOpen] ex: " + host::ExceptionText(), LogType::Error);
  }
}

// Sections "[language]" of lines "key = text".
void LocalizationMod::LoadStaticText() {
  staticTexts_.clear();
  try {
    auto lines = Lines("Lang/LangStatic");
    // For "[10]" the bracket is found at 3, so two characters from position 1 give "10".
    auto header = [](const std::string& line) { return GameLanguage(ToInt(std::string_view(line).substr(1, line.find(']') - 1))); };
    GameLanguage chosen = current_;
    // Headers are read up to the first match, so a bad one before it ends the loading with no text
    // at all.
    if (chosen == GameLanguage::Unknown ||
        std::ranges::none_of(lines, [&](const std::string& line) { return line[0] == '[' && header(line) == chosen; })) {
      Log("[LocalizationMod.LoadStaticText] 未找到当前静态语言配置: {0}，使用默认语言: {1}", LanguageName(chosen),
          LanguageName(default_));
      chosen = default_;
    }
    GameLanguage section = GameLanguage::Unknown;
    for (const std::string& line : lines) {
      // Only the first equals sign parts key and text: "tips_loading = Loading {0} = {1}" keeps
      // the second in its text.
      size_t equals = line.find('=');
      if (line[0] == '[') {
        section = header(line);
      } else if (section == chosen && equals != std::string::npos) {
        std::string key(host::Trim(line.substr(0, equals))), text(host::Trim(line.substr(equals + 1)));
        // An entry without text is left out, so GetStaticText gives its key.
        if (key.empty() || text.empty()) continue;
        if (!staticTexts_.emplace(key, text).second) throw std::invalid_argument("Twice in one language: " + key);
      }
    }
    // The language whose texts were really loaded, which may be the default. If German fell back
    // to English, a change to English needs no new loading.
    staticLang_ = chosen;
    Log("[LocalizationMod.LoadStaticText] 初始化静态语言字符串完成: Lang={0} Count={1}", LanguageName(chosen), staticTexts_.size());
  } catch (...) {
    D2::LogImportant("[LocalizationMod.LoadStaticText] Exception: " + host::ExceptionText(), LogType::Exception);
  }
}

std::string LocalizationMod::GetStaticText(std::string_view key, std::span<const host::FormatArg> paras) const {
  auto text = staticTexts_.find(std::string(key));
  // Without values the text is given raw, with its places still in it.
  if (text != staticTexts_.end()) return paras.empty() ? text->second : host::FormatList(text->second, paras);
  VlkGame::D::Error("GetStaticText Not Found String, Key=" + std::string(key));
  return std::string(key);
}

void LocalizationMod::Initialize(const LocalizationProfile* profile) {
  // What the game has added meanwhile outlives a restart.
  if (profile) std::ranges::for_each(profile->LocalizationInfoList, [this](const auto& info) { AddLocalizationInfo(info); });
  else VlkGame::D::Error("[LocalizationMod.Initialize] profile is null!");
  // Otherwise SetLang would see the language as already current and return without taking the new
  // entry.
  currentInfo_.reset();
  SetLang(current_, true);
  // There is no entry for the chosen language. If the default has none either, currentInfo_ stays
  // null and the name is "Unknown".
  if (!currentInfo_) {
    Log("[LocalizationMod.Initialize] 未找到当前语言配置: {0}，使用默认语言: {1}", LanguageName(current_), LanguageName(default_));
    SetLang(default_, true);
  }
  Externals::GetFontByUsage = {this, &LocalizationMod::GetFontByUsage};
  Externals::GetFontTextMeshByUsage = {this, &LocalizationMod::GetFontTextMeshByUsage};
  Externals::GetCurrentLanguage = {this, &LocalizationMod::GetCurrentLanguage};
  // Comes after the selection and the hooks, so that those who listen can already ask for both.
  Facade::Localize::OnLangInited();
  host::Console::Write(LogType::Log, Format("InitializeLang Lang={0}, ListCount={1}", CurrentLangName(), infos_.size()));
}

bool LocalizationMod::SetLang(GameLanguage lang, bool isInit) {
  lang = FixLang(lang);
  // Compares the entry, not current_, which is set at launch before any entry is selected.
  if (currentInfo_ && currentInfo_->language == lang) return false;
  const LocalizationInfo* info = Select(lang);
  if (!info) {
    Log("[LocalizationMod.SetLang] not found lang in list, lang={0}", LanguageName(lang));
    return false;
  }
  // A copy, taken before anyone is told: a listener that adds or removes entries could leave the
  // pointer into infos_ dangling. Later changes to the list don't touch the current entry either.
  auto next = std::make_unique<LocalizationInfo>(*info);
  // Those who listen here still see the old language.
  if (!isInit) Facade::Localize::OnPreLangChanged();
  current_ = lang;
  currentInfo_ = std::move(next);
  host::Preferences::SetInt(UsedLanguage, int32_t(lang));
  if (!isInit) OnChangeLang();
  Log("LocalizationMod.SetLang: {0}", LanguageName(lang));
  return true;
}

// Fonts first, then texts, then those who show them.
void LocalizationMod::OnChangeLang() {
  Facade::Localize::OnRefreshTextMeshFont();
  // Loaded before the texts are announced, so that no listener reads launch texts of the old
  // language.
  if (staticLang_ != current_) LoadStaticText();
  Facade::Localize::OnRefreshLangString();
  Externals::OnLanguageChanged();
  VlkGame::FrameMgr::Inst().OnLanguageChanged();
  // Comes after the text refresh, since labels fetch their texts again when they hear this.
  Facade::Localize::OnLangChanged();
  host::Console::Write(LogType::Log, "Change Lang = " + CurrentLangName());
}

const LocalizationInfo* LocalizationMod::Select(GameLanguage lang) const {
  auto info = std::ranges::find(infos_, lang, &LocalizationInfo::language);
  // Points into infos_, so it holds only until an entry is added or removed.
  return info == infos_.end() ? nullptr : &*info;
}

void LocalizationMod::AddLocalizationInfo(const LocalizationInfo& info) {
  auto same = std::ranges::find(infos_, info);
  if (same == infos_.end()) infos_.push_back(info);
  else *same = info;
}

void LocalizationMod::RemoveLocalizationInfo(GameLanguage lang) {
  auto info = std::ranges::find(infos_, FixLang(lang), &LocalizationInfo::language);
  if (info != infos_.end()) infos_.erase(info);
}

std::string LocalizationMod::Font(std::string LocalizationInfo::* main, std::string LocalizationInfo::* title,
                                  FontUsage usage) const {
  // Other usages have no font here and give an empty name.
  if (usage != FontUsage::MainFont && usage != FontUsage::TitleFont) return {};
  auto name = usage == FontUsage::MainFont ? main : title;
  // An empty name counts as missing, and then the base language's name is taken. If that entry is
  // absent too, the result is empty.
  if (currentInfo_ && !((*currentInfo_).*name).empty()) return (*currentInfo_).*name;
  const LocalizationInfo* base = BaseLocalizationInfo();
  return base ? base->*name : std::string();
}

std::string LocalizationMod::GetFontByUsage(FontUsage usage) {
  return Font(&LocalizationInfo::mainFont, &LocalizationInfo::titleFont, usage);
}
std::string LocalizationMod::GetFontTextMeshByUsage(FontUsage usage) {
  return Font(&LocalizationInfo::mainFontTextMesh, &LocalizationInfo::titleFontTextMesh, usage);
}

}  // namespace SlgGame
