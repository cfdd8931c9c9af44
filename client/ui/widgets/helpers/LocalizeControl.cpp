/*
 * Switches its node on or off by the current language. Each component subscribes when it wakes and
 * applies the language at once, then follows the changes until it is destroyed.
 */
#include "ui/widgets/helpers/LocalizeControl.h"

#include "host/base/Numbers.h"
#include "host/objects/Copies.h"
#include "host/objects/GameObject.h"
#include "ui/framework/facade/UI.h"

using Externals = VlkGame::Facade::UI::Externals;

namespace VkGUI {

REGISTER(LocalizeControl);

void LocalizeControl::Awake() {
  Externals::OnLanguageChanged += {this, &LocalizeControl::OnLanguageChanged};
  OnLanguageChanged();
}
// Not when it is disabled: a node hidden by its language must still hear of the next one.
void LocalizeControl::OnDestroy() { Externals::OnLanguageChanged -= {this, &LocalizeControl::OnLanguageChanged}; }

void LocalizeControl::OnLanguageChanged() {
  if (!Externals::GetCurrentLanguage) return;
  // Language 42 tests bit 10. 31 gives a negative number, which widens to bits 31 to 63.
  int64_t bit = host::ShiftLeft(int32_t(1), int(Externals::GetCurrentLanguage()));
  hidden_ = !(LanguageFlag & bit);
  gameObject()->SetActive(!hidden_);
}
// A hidden one would never wake, and so never hear of a language.
void LocalizeControl::OnCopied(const host::Copies& copies) {
  if (hidden_) copies.Of(gameObject())->SetActive(true);
}

}  // namespace VkGUI
