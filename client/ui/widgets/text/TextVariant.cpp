/*
 * Switches a text mesh between its own layout and the variants set for languages. The change of
 * language arrives as an event from Awake until OnDestroy, and Start applies the current language
 * once. varies_ tells whether a variant is in force, and while it is, own_ holds the layout to go
 * back to. Copy2Setting and UseSetting are each other's inverse, so a layout survives the round
 * trip.
 */
#include "ui/widgets/text/TextVariant.h"

#include "engine/core/D.h"
#include "facade/Localize.h"
#include "host/canvas/RectTransform.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "localization/LocalizationMod.h"

using host::HorizontalWrapMode;

namespace SlgGame {

REGISTER(TextVariant);

host::TextMesh* TextVariant::Text() const { return transform()->rectTransform() ? GetComponent<host::TextMesh>() : nullptr; }

void TextVariant::Awake() {
  Facade::Localize::OnLangChanged += {this, &TextVariant::OnLanguageChanged};
  // Without a text mesh the component stays, but reading and applying settings do nothing.
  if (!Text()) VlkGame::D::Error("[TextVariant] {0}: no text mesh was attached beforehand", Name());
}

void TextVariant::OnDestroy() { Facade::Localize::OnLangChanged -= {this, &TextVariant::OnLanguageChanged}; }

void TextVariant::OnCopied(const host::Copies& copies) {
  // The copy has taken over the variant's layout, and would save that as its own when it first
  // meets a variant. So it gets the original layout back and chooses its variant itself in Start.
  if (varies_) copies.Of(this)->UseSetting(own_);
}

void TextVariant::OnLanguageChanged() {
  int32_t flag = Convert2Flags(LocalizationMod::Inst().CurrentLanguage());
  for (const TextSetting& setting : LangVariants) {
    // A language without a flag gives 0, which matches no setting, not even one for all languages
    // (-1).
    if (!(setting.ApplicableLanguages & flag)) continue;
    // Saved only on the way from the own layout to a variant. Saving between two variants would
    // overwrite the original with the first of them.
    if (!std::exchange(varies_, true)) Copy2Setting(own_);
    return UseSetting(setting);
  }
  if (std::exchange(varies_, false)) UseSetting(own_);
}

void TextVariant::UseSetting(const TextSetting& setting) {
  host::TextMesh* text = Text();
  if (!text) return;
  text->rectTransform()->SizeDelta(setting.SizeDelta);
  text->FontStyle(setting.FontStyle);
  text->FontSize(setting.FontSize);
  text->BestFit(setting.AutoSize);
  text->CharacterSpacing(setting.SpacingOptions.x);
  text->WordSpacing(setting.SpacingOptions.y);
  // Line spacing is a factor with 1 as normal, while the setting holds hundredths above that: 50
  // gives 1.5, and Copy2Setting turns 1.5 back into 50.
  text->LineSpacing(1 + setting.SpacingOptions.z / 100);
  text->ParagraphSpacing(setting.SpacingOptions.w);
  text->Alignment(setting.Alignments);
  text->HorizontalOverflow(setting.Wrapping ? HorizontalWrapMode::Wrap : HorizontalWrapMode::Overflow);
  text->OverflowMode(setting.OverFlow);
  text->Margin(setting.Margins);
}

// Leaves ApplicableLanguages alone, so a setting made by AddSingleVariant keeps -1 and serves each
// language that has a flag, unless an earlier setting takes it.
void TextVariant::Copy2Setting(TextSetting& setting) const {
  const host::TextMesh* text = Text();
  if (!text) return;
  setting.SizeDelta = text->rectTransform()->SizeDelta();
  setting.FontStyle = text->FontStyle();
  setting.FontSize = text->FontSize();
  setting.AutoSize = text->BestFit();
  setting.SpacingOptions = {text->CharacterSpacing(), text->WordSpacing(), (text->LineSpacing() - 1) * 100,
                            text->ParagraphSpacing()};
  setting.Alignments = text->Alignment();
  setting.Wrapping = text->HorizontalOverflow() == HorizontalWrapMode::Wrap;
  setting.OverFlow = text->OverflowMode();
  setting.Margins = text->Margin();
}

void TextVariant::DeleteSetting(int index) {
  // A negative index becomes a huge one in the cast and is ignored like one past the end. The
  // layout on screen stays until the language changes again.
  if (size_t(index) < LangVariants.size()) LangVariants.erase(LangVariants.begin() + index);
}

int32_t TextVariant::Convert2Flags(GameLanguage language) {
  using enum host::SystemLanguage;
  switch (language) {
    case Arabic: return LanguageFlags::阿拉伯语;
    case Chinese:
    case ChineseSimplified:
    // Since Traditional Chinese also ends up here, a setting marked with 繁中 alone is never chosen;
    // mark it 简中 or 中文.
    case ChineseTraditional: return LanguageFlags::简中;
    case Dutch: return LanguageFlags::荷兰语;
    case English: return LanguageFlags::英语;
    case French: return LanguageFlags::法语;
    case German: return LanguageFlags::德语;
    case Indonesian: return LanguageFlags::印度尼西亚语;
    case Italian: return LanguageFlags::意大利语;
    case Japanese: return LanguageFlags::日语;
    case Korean: return LanguageFlags::韩语;
    case Norwegian: return LanguageFlags::挪威语;
    case Polish: return LanguageFlags::波兰语;
    case Portuguese: return LanguageFlags::葡萄牙语;
    case Russian: return LanguageFlags::俄语;
    case Spanish: return LanguageFlags::西班牙语;
    case Swedish: return LanguageFlags::瑞典语;
    case Thai: return LanguageFlags::泰语;
    case Turkish: return LanguageFlags::土耳其语;
    case Vietnamese: return LanguageFlags::越南语;
    default: return LanguageFlags::None;
  }
}

void TextVariant::TextSetting::Fields(host::FieldList& f) {
  f("ApplicableLanguages", ApplicableLanguages);
  f("SizeDelta", SizeDelta);
  f("FontStyle", FontStyle);
  f("FontSize", FontSize);
  f("AutoSize", AutoSize);
  f("SpacingOptions", SpacingOptions);
  f("Alignments", Alignments);
  f("Wrapping", Wrapping);
  f("OverFlow", OverFlow);
  f("Margins", Margins);
}

}  // namespace SlgGame
