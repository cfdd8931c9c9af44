#pragma once
#include "host/canvas/TextMesh.h"
#include "localization/GameLanguage.h"

namespace SlgGame {

// Flags. Every kind of Chinese counts as 简中.
struct LanguageFlags {
  enum : int32_t {
    None = 0,
    简中 = 1 << 0,
    繁中 = 1 << 1,
    中文 = 简中 | 繁中,
    英语 = 1 << 2,
    法语 = 1 << 3,
    德语 = 1 << 4,
    阿拉伯语 = 1 << 5,
    荷兰语 = 1 << 6,
    印度尼西亚语 = 1 << 7,
    意大利语 = 1 << 8,
    日语 = 1 << 9,
    韩语 = 1 << 10,
    马来语 = 1 << 11,
    挪威语 = 1 << 12,
    波兰语 = 1 << 13,
    葡萄牙语 = 1 << 14,
    俄语 = 1 << 15,
    西班牙语 = 1 << 16,
    瑞典语 = 1 << 17,
    泰语 = 1 << 18,
    土耳其语 = 1 << 19,
    越南语 = 1 << 20,
  };
};

// Lays out the text mesh on its object by the first setting that is meant for the player's language.
class TextVariant : public host::Component {
  DESCRIBE(TextVariant, host::Component)

 public:
  struct TextSetting {
    int32_t ApplicableLanguages = -1;  // LanguageFlags
    host::Vec2 SizeDelta{0};
    host::FontStyle FontStyle = host::FontStyle::Normal;
    float FontSize = 0;
    bool AutoSize = false;
    host::Vec4 SpacingOptions{0};  // more room for characters, words, lines and paragraphs, in hundredths
    host::TextAnchor Alignments = host::TextAnchor::UpperLeft;
    bool Wrapping = false;
    host::TextOverflowMode OverFlow = host::TextOverflowMode::Overflow;
    host::Vec4 Margins{0};
    void Fields(host::FieldList& f);
  };
  std::vector<TextSetting> LangVariants;

  void OnLanguageChanged();
  void UseSetting(const TextSetting& setting);
  void UseSetting(int index) { UseSetting(LangVariants.at(size_t(index))); }
  void Copy2Setting(TextSetting& setting) const;
  void Copy2Setting(int index) { Copy2Setting(LangVariants.at(size_t(index))); }
  void AddSingleVariant() { Copy2Setting(LangVariants.emplace_back()); }
  void DeleteSetting(int index);
  static int32_t Convert2Flags(GameLanguage language);

  void Fields(host::FieldList& f) override { f("LangVariants", LangVariants); }

 protected:
  void Awake() override;
  void Start() override { OnLanguageChanged(); }
  void OnDestroy() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  host::TextMesh* Text() const;
  TextSetting own_;  // as it was before the first variant, for languages without one
  bool varies_ = false;
};

}  // namespace SlgGame
