#include "host/phone/WebPage.h"

#include "host/base/Format.h"
#include "host/base/Log.h"

namespace host {

REGISTER(WebPage);

void WebPage::Fields(FieldList& f) {
  f("url", url);
  f("camera", camera);
  f("baseWidth", baseWidth);
  f("baseHeight", baseHeight);
}

void WebPage::Update() {
  if (!view || !view->visible) return shown_.clear();
  if (shown_ == url) return;
  shown_ = url;
  Console::Write(LogType::Log, Format("Web page of {0} by {1}: {2}", baseWidth, baseHeight, url));
}

}  // namespace host
