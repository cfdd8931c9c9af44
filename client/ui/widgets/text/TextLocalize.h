#pragma once
// What keeps a text in step with the player's language.
#include <string>
#include <string_view>

#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace host {
class Text;
class TextMesh;
}  // namespace host

namespace VlkGame {
class GameLabel;
}

namespace VkGUI {

enum class FontUsage : int32_t { None, MainFont, TitleFont };

// Follows the language from its waking on, also while it is hidden. Without a usage it does nothing.
class FontLocalize : public host::Component {
  DESCRIBE(FontLocalize, host::Component)

 public:
  FontUsage Usage = FontUsage::None;

  virtual void OnLanguageChanged() { SetFontByLanguage(true); }
  virtual void SetFontByLanguage(bool refresh) = 0;
  void Fields(host::FieldList& f) override { f("Usage", Usage); }

 protected:
  void Awake() override { Follow(); }
  void OnDestroyed() override;
  void Follow();

 private:
  bool follows_ = false;
};

// Gives the LazyLoadText on its object the language's font, and has the labels that stand for it read their texts again.
class TextLocalize : public FontLocalize {
  DESCRIBE(TextLocalize, FontLocalize)

 public:
  // The text of a key in the player's language.
  static Func<std::string, std::string_view> GetLang;

  // A node that has none gets one for the main font.
  static void Register(VlkGame::GameLabel& label);

  void OnLanguageChanged() override;
  void SetFontByLanguage(bool refresh) override;

 private:
  Ref<VlkGame::GameLabel> label_, rlabel_;
};

// The same for a LazyLoadTextMesh, without labels.
class TextMeshLocalize : public FontLocalize {
  DESCRIBE(TextMeshLocalize, FontLocalize)

 public:
  void SetFontByLanguage(bool refresh) override;
};

// Fills a text with that of a key. Where there are both kinds, the text mesh counts.
class LanguageText : public host::Component {
  DESCRIBE(LanguageText, host::Component)

 public:
  std::string Key;
  Ref<host::Text> text;  // those of the object, unless set
  Ref<host::TextMesh> textMesh;

  void UpdateText();
  void OnLanguageChange() { UpdateText(); }
  void Fields(host::FieldList& f) override;

 protected:
  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
};

// Marks a text for the hot-update half.
class TextContentKeeper : public host::Component {
  DESCRIBE(TextContentKeeper, host::Component)
};

}  // namespace VkGUI
