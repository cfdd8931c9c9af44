/*
 * Keeps one named effect on a proxy, replacing it when another name is asked for; whether it still
 * shows is read from its handle.
 */
#include "worldmap/objects/display/parts/NamedEffect.h"

#include "worldmap/objects/display/proxies/CommonContentResProxyWithEffect.h"

namespace SlgGame {

using Velkin::BigSceneFx::View::VF;

bool NamedEffect::IsShown() const { return VF::IsVisible(handle_); }

void NamedEffect::Show(CommonContentResProxyWithEffect& proxy, std::string_view name, host::GameObject* target, float scale) {
  // One that the proxy has hidden meanwhile is loaded again, even under the same name.
  if (name.empty() || !target || (IsShown() && name == name_)) return;
  Hide(proxy);
  name_ = name;
  handle_ = proxy.LoadEffect(name_, target, 0, scale);
}

void NamedEffect::Hide(CommonContentResProxyWithEffect& proxy) {
  if (IsShown()) proxy.HideEffect(name_);
  handle_ = 0;
}

}  // namespace SlgGame
