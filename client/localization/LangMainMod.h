#pragma once
// The texts of the running game, in the player's language. Lang::Get (Lang.h) is the short way here.
#include <map>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/VlkModule.h"
#include "host/base/Format.h"
#include "localization/GameLanguage.h"

namespace SlgGame {

class LangMainMod : public VlkGame::VlkModule {
 public:
  static LangMainMod& Inst();

  void Start() override;
  void Dispose() override;

  GameLanguage CurrentLanguage() const { return currentLang_; }
  // The short code of the language, as in names of pictures; "en" where it has none.
  std::string_view GetTranslateToStr() const { return CodeOf(currentLang_); }
  static std::string_view CodeOf(GameLanguage language);

  // A text, with `paras` in the places {0}, {1}... The patch goes first, then the language's own table, then English;
  // a text that none of them has is its key.
  std::string Get(std::string_view key, std::span<const host::FormatArg> paras = {});
  // The same into a text that is used again and again, whose memory serves again. Unless it `isNeeded`, it is no error that
  // no table has it.
  void GetInto(std::string& text, std::string_view key, std::span<const host::FormatArg> paras = {}, bool isNeeded = true);
  // "zh_icon.png": a picture with writing on it.
  std::string GetTexture(std::string_view key) const;
  // Nothing is filtered here.
  bool IsSensitive(std::string_view /*content*/) const { return false; }

 private:
  std::string GetPlain(std::string_view key) { return Get(key, {}); }
  std::string FindPatch(std::string_view key);
  void OnLangInited();
  void OnRefreshLangString();

  bool isLangInited_ = false;
  GameLanguage currentLang_{};  // none yet
  // What the patch said of a key, also where it said nothing.
  std::map<std::string, std::string, std::less<>> patches_;
};

}  // namespace SlgGame
