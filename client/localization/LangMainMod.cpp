/*
 * Finds the text for a key in the player's language and fills in its values. GetInto asks
 * FindPatch first, then the table of the current language, then the English one, and falls back to
 * the key itself. OnLangInited and OnRefreshLangString take currentLang_ from LocalizationMod and
 * empty patches_, whose texts belong to one language. Start has to run before those events are
 * raised, as it subscribes to them.
 */
#include "localization/LangMainMod.h"

#include <algorithm>

#include "config/tables/TableLang_Arabic.h"
#include "config/tables/TableLang_Chinese.h"
#include "config/tables/TableLang_Chinese_TW.h"
#include "config/tables/TableLang_Dutch.h"
#include "config/tables/TableLang_English.h"
#include "config/tables/TableLang_French.h"
#include "config/tables/TableLang_German.h"
#include "config/tables/TableLang_Indonesian.h"
#include "config/tables/TableLang_Italian.h"
#include "config/tables/TableLang_Japanese.h"
#include "config/tables/TableLang_Korean.h"
#include "config/tables/TableLang_Patch.h"
#include "config/tables/TableLang_Polish.h"
#include "config/tables/TableLang_Portuguese.h"
#include "config/tables/TableLang_Russian.h"
#include "config/tables/TableLang_Spanish.h"
#include "config/tables/TableLang_Swedish.h"
#include "config/tables/TableLang_Thai.h"
#include "config/tables/TableLang_Turkish.h"
#include "config/tables/TableLang_Vietnamese.h"
#include "engine/core/D.h"
#include "facade/Game.h"
#include "facade/Localize.h"
#include "host/base/Log.h"
#include "localization/LocalizationMod.h"
#include "ui/widgets/text/TextLocalize.h"

using namespace SlgGame::TableMain;
using VlkGame::D;

namespace SlgGame {

namespace {

// A null `table` marks a language that is known by its code but has no texts here.
struct Language {
  GameLanguage language;
  std::string_view code;
  TableCore* table;
};
const Language languages[] = {
    {GameLanguage::Arabic, "ara", &TableLang_Arabic::Core},
    {GameLanguage::Bulgarian, "bul", nullptr},
    {GameLanguage::Czech, "cs", nullptr},
    {GameLanguage::Danish, "dan", nullptr},
    {GameLanguage::Dutch, "nl", &TableLang_Dutch::Core},
    {GameLanguage::English, "en", &TableLang_English::Core},
    {GameLanguage::Estonian, "est", nullptr},
    {GameLanguage::Finnish, "fin", nullptr},
    {GameLanguage::French, "fra", &TableLang_French::Core},
    {GameLanguage::German, "de", &TableLang_German::Core},
    {GameLanguage::Greek, "el", nullptr},
    {GameLanguage::Hungarian, "hu", nullptr},
    {GameLanguage::Indonesian, "ind", &TableLang_Indonesian::Core},
    {GameLanguage::Italian, "it", &TableLang_Italian::Core},
    {GameLanguage::Japanese, "jp", &TableLang_Japanese::Core},
    {GameLanguage::Korean, "kor", &TableLang_Korean::Core},
    {GameLanguage::Polish, "pl", &TableLang_Polish::Core},
    {GameLanguage::Portuguese, "pt", &TableLang_Portuguese::Core},
    {GameLanguage::Romanian, "rom", nullptr},
    {GameLanguage::Russian, "ru", &TableLang_Russian::Core},
    {GameLanguage::Slovenian, "slo", nullptr},
    {GameLanguage::Spanish, "spa", &TableLang_Spanish::Core},
    {GameLanguage::Swedish, "swe", &TableLang_Swedish::Core},
    {GameLanguage::Thai, "th", &TableLang_Thai::Core},
    {GameLanguage::Turkish, "tur", &TableLang_Turkish::Core},
    {GameLanguage::Vietnamese, "vie", &TableLang_Vietnamese::Core},
    {GameLanguage::ChineseSimplified, "zh", &TableLang_Chinese::Core},
    {GameLanguage::ChineseTraditional, "cht", &TableLang_Chinese_TW::Core},
};

// Null for a language that isn't listed, so callers must check.
const Language* Find(GameLanguage language) {
  auto found = std::ranges::find(languages, language, &Language::language);
  return found == std::end(languages) ? nullptr : found;
}

// In every language table the text is the first column.
std::string_view TextOf(TableCore& table, std::string_view key, bool isNeeded) {
  // Rows come untyped; the layout tells where the first column lies. A missing row and an empty
  // text look the same to the caller.
  auto* row = static_cast<const std::byte*>(table.Get(key, isNeeded));
  return row ? *reinterpret_cast<const TableText*>(row + table.layout().columns[0].offset) : TableText();
}

}  // namespace

LangMainMod& LangMainMod::Inst() {
  static LangMainMod inst;
  return inst;
}

void LangMainMod::Start() {
  Facade::Localize::OnLangInited += {this, &LangMainMod::OnLangInited};
  Facade::Localize::OnRefreshLangString += {this, &LangMainMod::OnRefreshLangString};
  VkGUI::TextLocalize::GetLang = {this, &LangMainMod::GetPlain};
  // Hardly any text has a patch.
  TableLang_Patch::printNotFoundError(false);
}

void LangMainMod::Dispose() {
  Facade::Localize::OnLangInited -= {this, &LangMainMod::OnLangInited};
  Facade::Localize::OnRefreshLangString -= {this, &LangMainMod::OnRefreshLangString};
}

void LangMainMod::OnLangInited() {
  // From here on FindPatch remembers its results, as the language is now settled.
  isLangInited_ = true;
  currentLang_ = LocalizationMod::Inst().CurrentLanguage();
  patches_.clear();  // a restart may bring new ones
  host::Console::Write(host::LogType::Log, "[LangMod.OnLangInited] _currentLang=" + LanguageName(currentLang_));
}

void LangMainMod::OnRefreshLangString() {
  if (!isLangInited_) {
    D::Error("[LangMod.OnRefreshLangString] _isLangInited is false!!!");
    return;
  }
  GameLanguage language = LocalizationMod::Inst().CurrentLanguage();
  // The same language again keeps the remembered patches, which still fit.
  if (currentLang_ == language) return;
  currentLang_ = language;
  // They were looked up for the old language.
  patches_.clear();
}

std::string_view LangMainMod::CodeOf(GameLanguage language) {
  const Language* found = Find(language);
  // An unlisted language goes by the English code.
  return found ? found->code : "en";
}

std::string LangMainMod::GetTexture(std::string_view key) const {
  return std::string(GetTranslateToStr()) + "_" + std::string(key) + ".png";
}

// Keys without a patch are remembered too, with an empty text, so the patch table is asked once
// per key. English patches stand in the table itself; for other languages the table only tells
// that there is one, and the hotfix function supplies the text.
std::string LangMainMod::FindPatch(std::string_view key) {
  if (auto known = patches_.find(key); known != patches_.end()) return known->second;
  std::string text;
  if (auto* patch = TableLang_Patch::Get(key)) {
    const auto& hotfix = Facade::Localize::GetHotfixStringPatch;
    if (currentLang_ == GameLanguage::English) text = patch->English;
    else if (hotfix) text = hotfix(key);
    else return text;  // may still come
  }
  // Before the language is known a result could belong to the wrong one, so it isn't kept.
  if (isLangInited_) patches_.emplace(key, text);
  return text;
}

std::string LangMainMod::Get(std::string_view key, std::span<const host::FormatArg> paras) {
  std::string text;
  GetInto(text, key, paras);
  return text;
}

// `isNeeded` is handed to the tables and decides whether a text found nowhere is reported.
// Afterwards `text` holds the finished text, the key if there is none, or nothing if the language
// has no table.
void LangMainMod::GetInto(std::string& text, std::string_view key, std::span<const host::FormatArg> paras, bool isNeeded) {
  try {
    // `text` is written last, for it may hold the key.
    const std::string patch = FindPatch(key);
    // A view into `patch`, which therefore has to live until the text is written.
    std::string_view found = patch;
    if (found.empty()) {
      const Language* language = Find(currentLang_);
      if (!language || !language->table) {
        D::Error("[LangMod.Get] string not found in TableLangAll: key={0} language={1}", key, LanguageName(currentLang_));
        return text.clear();
      }
      found = TextOf(*language->table, key, isNeeded);
      if (found.empty()) {
        // In English this would only search the same table again.
        if (currentLang_ != GameLanguage::English) found = TextOf(TableLang_English::Core, key, isNeeded);
        // A needed text is reported even if English has it, since the player's language lacks it.
        // One that isn't needed and is found nowhere stays quiet.
        if (isNeeded || !found.empty())
          Facade::Game::TraceEventLogWithString("languageMiss",
                                                {{"key", std::string(key)}, {"language_type", std::string(language->code)}});
        // The bare key on screen shows which text is missing.
        if (found.empty()) return void(text = key);
      }
    }
    // Without values the text is taken as it stands, so braces in it are left alone.
    if (paras.empty()) text = found;
    else host::FormatInto(text, found, paras);
  } catch (...) {
    // Whatever was thrown, by a lookup or by formatting, ends here, so a broken text doesn't stop
    // the caller.
    D::Error("[LangMod.Get] Exception Key={0}, Lang={1}, Error={2}", key, LanguageName(currentLang_), host::ExceptionText());
    text = key;
  }
}

}  // namespace SlgGame
