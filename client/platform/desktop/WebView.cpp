/*
 * Keeps one WebView, made from a built-in template, and switches its page on and off. GetInstance
 * must have found the template, and mobileWebview must be set, before OpenURL or CloseURL is
 * called; the loading indicator may be absent.
 */
#include "platform/desktop/WebView.h"

#include "host/assets/BuiltIn.h"
#include "host/objects/Scene.h"
#include "platform/desktop/BrevonLog.h"

using host::GameObject;

REGISTER(WebView);

Ref<WebView> WebView::_instance;
Ref<GameObject> WebView::channel;

WebView* WebView::GetInstance() {
  if (_instance) return _instance;
  BrevonLog::Log(" WebView GetInstance _instance ");
  auto* source = host::BuiltIn::Load<GameObject>("WebView");
  // Checked on the template before it is instantiated, so a failure leaves no stray object behind.
  if (!source || !source->GetComponent<WebView>()) {
    BrevonLog::Log(" WebView GetInstance Load WebView fail");
    return nullptr;
  }
  channel = GameObject::Instantiate(source);
  host::Scene::DontDestroyOnLoad(channel);
  _instance = channel->GetComponent<WebView>();
  if (auto* panel = GameObject::Find("/Canvas/Panel/GameObject")) channel->transform()->Parent(panel->transform());
  return _instance;
}

// The facade's pointer is cleared if it still names this object; another view that has taken its
// place stays.
void WebView::OnDestroy() {
  // It may stand in a scene's panel, and go with that.
  if (BrevonSDK::Facade::webviewMobile.get() == this) BrevonSDK::Facade::webviewMobile = nullptr;
}

void WebView::Fields(host::FieldList& f) {
  f("mobileWebview", mobileWebview);
  f("mBrevonLoading", mBrevonLoading);
}

void WebView::OpenURL(const std::string& url, host::Camera* camera, int baseW, int baseH) {
  mobileWebview->baseWidth = baseW;
  mobileWebview->baseHeight = baseH;
  // Without a camera the page keeps the one it had. Everything is set before Show(true), so the
  // page turns active with its new address and size.
  if (camera) mobileWebview->camera = camera;
  mobileWebview->url = url;
  Show(true);
}

void WebView::CloseURL() { Show(false); }

void WebView::Show(bool show) {
  if (mobileWebview->view) mobileWebview->view->visible = show;
  mobileWebview->gameObject()->SetActive(show);
}

void WebView::startloading() {
  if (mBrevonLoading) mBrevonLoading->Enabled(true);
}
void WebView::hideloading() {
  if (mBrevonLoading) mBrevonLoading->Enabled(false);
}
