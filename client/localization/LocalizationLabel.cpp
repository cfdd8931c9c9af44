/*
 * Looks up a label's key with its values and writes the result to the text components beside it,
 * once on waking, after each SetTextValue and after each change of language.
 */
#include "localization/LocalizationLabel.h"

#include "facade/Localize.h"
#include "host/base/Log.h"
#include "host/canvas/TextMesh.h"
#include "host/objects/GameObject.h"
#include "localization/LangMainMod.h"

namespace SlgGame {

REGISTER(LocalizationLabel);

void LocalizationLabel::Fields(host::FieldList& f) {
  f("languageKey", languageKey);
  f("languageParma", languageParma);
}

void LocalizationLabel::Awake() {
  Refresh();
  Facade::Localize::OnLangChanged += {this, &LocalizationLabel::Refresh};
}

void LocalizationLabel::SetTextValue(std::string key, std::vector<std::string> parma) {
  languageKey = std::move(key);
  languageParma = std::move(parma);
  Refresh();
}

void LocalizationLabel::Refresh() {
  // Without a key the components keep the text they have.
  if (languageKey.empty()) {
    host::Console::Write(host::LogType::Error, Name() + "     上挂载的LocalizationLabel脚本，参数languageKey为空，请检查并赋值");
    return;
  }
  std::vector<host::FormatArg> parameters(languageParma.begin(), languageParma.end());
  std::string text = LangMainMod::Inst().Get(languageKey, parameters);
  // Either component may be absent, and where both are there both get the text.
  if (auto* plain = GetComponent<host::Text>()) plain->text(text);
  if (auto* rich = GetComponent<host::TextMesh>()) rich->text(text);
}

}  // namespace SlgGame
