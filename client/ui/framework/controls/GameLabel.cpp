/*
 * Writes labels from language keys or plain text. SetLanguageKey stores the key and registers the
 * label, and UpdateText looks the key up, fills in the kept arguments and shows the result.
 * showsKey_ tells whether the label still stands for its key; every way of setting text has to
 * keep it right. The coloured and rich labels add components that their OnInit looks up.
 */
#include "ui/framework/controls/GameLabel.h"

#include "engine/core/D.h"
#include "ui/widgets/text/AdvancedText.h"
#include "ui/widgets/text/Gradient.h"
#include "ui/widgets/text/TextLocalize.h"

namespace VlkGame {

GameLabel& GameLabel::SetLanguageKey(std::string_view key) {
  if (key.empty() || !gameObject) return *this;
  key_ = key;
  VkGUI::TextLocalize::Register(*this);
  UpdateText();
  return *this;
}

// UpdateText formats with these again later, when the caller's strings may be gone, so the texts
// are copied into words_ and the arguments set to the copies. words_ gets its full size before the
// loop, because growing it would move strings already referred to.
void GameLabel::KeepArguments(std::initializer_list<host::FormatArg> arguments) {
  arguments_ = arguments;
  words_.resize(arguments.size());
  for (size_t i = 0; i < words_.size(); ++i)
    if (arguments_[i].kind == host::FormatArg::Kind::Text) arguments_[i].text = words_[i] = arguments_[i].text;
}

void GameLabel::UpdateText() {
  showsKey_ = true;  // in the next language, if it has no text in this one
  static std::string text;
  // Without a GetLang the text counts as missing: the error is logged and the label keeps what it
  // showed.
  text = VkGUI::TextLocalize::GetLang ? VkGUI::TextLocalize::GetLang(key_) : "";
  if (text.empty()) return D::Error("本地化表key无效！控件:{0},key:{1},text:{2}", gameObject ? gameObject->Name() : "", key_, text);
  if (!arguments_.empty()) {
    try {
      host::FormatInto(text, text, arguments_);
    } catch (const std::invalid_argument&) {  // a translation with other placeholders
      D::Error("[GameLabel.UpdateText] {0}: the text of {1} doesn't fit its arguments: {2}", gameObject ? gameObject->Name() : "",
               key_, text);
    }
  }
  Text(text);
  // Text has just cleared the flag, as it does for plain text, so it is set again.
  showsKey_ = true;
}

void GameLabel::Text(std::string_view text) {
  // Plain text parts the label from its key until UpdateText runs again.
  showsKey_ = false;
  GameTextComponent::Text(text);
}
void GameLabel::SetLimit(int textCount) {
  const bool showsKey = showsKey_;  // though cut
  GameTextComponent::SetLimit(textCount);
  showsKey_ = showsKey;
}

void GameColorLabel::OnInit() {
  GameLabel::OnInit();
  outline = GetComponent<host::Outline>();
  gradient = GetComponent<VkGUI::Gradient>();
}

host::Color GameColorLabel::OutlineColor() const { return outline ? outline->EffectColor() : host::Color(); }
void GameColorLabel::OutlineColor(const host::Color& color) {
  // Without the component, setting logs an error, while reading just gives a default colour.
  if (outline) outline->EffectColor(color);
  else D::Error("Not Outline! {0}", gameObject ? gameObject->Name() : "");
}
host::Color GameColorLabel::TopColor() const { return gradient ? host::ToColor(gradient->TopColor()) : host::Color(); }
void GameColorLabel::TopColor(const host::Color& color) {
  if (gradient) gradient->TopColor(host::ToColor32(color));
  else D::Error("Not Gradient: {0}", gameObject ? gameObject->Name() : "");
}
host::Color GameColorLabel::BottomColor() const { return gradient ? host::ToColor(gradient->BottomColor()) : host::Color(); }
void GameColorLabel::BottomColor(const host::Color& color) {
  if (gradient) gradient->BottomColor(host::ToColor32(color));
  else D::Error("Not Gradient: {0}", gameObject ? gameObject->Name() : "");
}

void GameRichText::OnInit() {
  GameLabel::OnInit();
  adLabel_ = GetComponent<VkGUI::AdvancedText>();
}
std::string GameRichText::Text() const { return adLabel_ ? adLabel_->text() : ""; }
void GameRichText::Text(std::string_view text) {
  // This override doesn't pass through GameLabel::Text, so it has to clear the flag itself.
  showsKey_ = false;
  if (adLabel_) adLabel_->text(text);
}
Action<const std::string&> GameRichText::OnClickAction() const { return adLabel_ ? adLabel_->HrefClickEvent : nullptr; }
void GameRichText::OnClickAction(const Action<const std::string&>& action) {
  // Replaces the handlers that were there, rather than adding to them.
  if (adLabel_) adLabel_->HrefClickEvent = action;
}
bool GameRichText::IgnoreVertexCache() const { return adLabel_ && adLabel_->IgnoreVertexCache; }
void GameRichText::IgnoreVertexCache(bool ignore) {
  if (adLabel_) adLabel_->IgnoreVertexCache = ignore;
}

}  // namespace VlkGame
