/*
 * Keeps fonts and texts in step with the chosen language. The localize components ask Externals
 * for the font of their Usage, once when they begin to follow and again at each change of
 * language; TextLocalize then also renews the labels that were registered with it. LanguageText
 * looks up its own key through GetLang and listens only while it is enabled.
 */
#include "ui/widgets/text/TextLocalize.h"

#include "ui/framework/controls/GameLabel.h"
#include "ui/framework/facade/UI.h"
#include "ui/widgets/loading/LazyLoadText.h"
#include "ui/widgets/loading/LazyLoadTextMesh.h"

using Externals = VlkGame::Facade::UI::Externals;

namespace VkGUI {

REGISTER(TextLocalize);
REGISTER(TextMeshLocalize);
REGISTER(LanguageText);
REGISTER(TextContentKeeper);

namespace {

template <class Text>
void SetFont(Text* text, const Func<std::string, FontUsage>& fontOf, FontUsage usage, bool refresh) {
  if (!fontOf) return;
  std::string name = fontOf(usage);
  // Does nothing if the font stays the same, which spares the text the switching below.
  if (!text || name.empty() || name == text->FontName()) return;
  text->FontName(name);
  // Going off and on makes the text run its disabling and enabling again with the new font. One
  // that is off stays off.
  if (refresh && text->Enabled()) {
    text->Enabled(false);
    text->Enabled(true);
  }
}

}  // namespace

void FontLocalize::Follow() {
  // follows_ keeps a second call from adding the handler twice.
  if (Usage == FontUsage::None || follows_) return;
  follows_ = true;
  // Sets the font for the present language, as the event tells only of later changes.
  OnLanguageChanged();
  Externals::OnLanguageChanged += {this, &FontLocalize::OnLanguageChanged};
}

// Also one that never woke may follow.
void FontLocalize::OnDestroyed() {
  if (follows_) Externals::OnLanguageChanged -= {this, &FontLocalize::OnLanguageChanged};
  Component::OnDestroyed();
}

Func<std::string, std::string_view> TextLocalize::GetLang;

void TextLocalize::Register(VlkGame::GameLabel& label) {
  auto* localize = label.gameObject->GetComponent<TextLocalize>();
  if (!localize) {
    localize = label.gameObject->AddComponent<TextLocalize>();
    // Must be set before Follow, which returns at once for None.
    localize->Usage = FontUsage::MainFont;
  }
  localize->Follow();
  // One component serves a rich label and another one on the same object; a later label of the
  // same kind takes the place of the earlier.
  if (dynamic_cast<VlkGame::GameRichText*>(&label)) localize->rlabel_ = &label;
  else localize->label_ = &label;
}

void TextLocalize::OnLanguageChanged() {
  SetFontByLanguage(true);
  for (VlkGame::GameLabel* label : {label_.get(), rlabel_.get()})
    if (label && label->ShowsKey()) label->UpdateText();
}

void TextLocalize::SetFontByLanguage(bool refresh) {
  SetFont(GetComponent<LazyLoadText>(), Externals::GetFontByUsage, Usage, refresh);
}

void TextMeshLocalize::SetFontByLanguage(bool refresh) {
  SetFont(GetComponent<LazyLoadTextMesh>(), Externals::GetFontTextMeshByUsage, Usage, refresh);
}

void LanguageText::UpdateText() {
  // With both present, the text mesh is the one that is written.
  host::TextGraphic* shown = textMesh ? static_cast<host::TextGraphic*>(textMesh.get()) : text.get();
  if (shown && TextLocalize::GetLang) shown->text(TextLocalize::GetLang(Key));
}

void LanguageText::Awake() {
  // Only fills what the stored fields have left empty.
  if (!text) text = GetComponent<host::Text>();
  if (!textMesh) textMesh = GetComponent<host::TextMesh>();
}

void LanguageText::OnEnable() {
  Externals::OnLanguageChanged += {this, &LanguageText::OnLanguageChange};
  // Catches up with a change of language that came while this was disabled.
  UpdateText();
}

void LanguageText::OnDisable() { Externals::OnLanguageChanged -= {this, &LanguageText::OnLanguageChange}; }

void LanguageText::Fields(host::FieldList& f) {
  f("Key", Key);
  f("text", text);
  f("textMesh", textMesh);
}

}  // namespace VkGUI
