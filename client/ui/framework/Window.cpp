#include "ui/framework/Window.h"

#include <algorithm>

#include "engine/core/D.h"
#include "host/canvas/GraphicRaycaster.h"
#include "ui/framework/FrameMgr.h"
#include "ui/framework/GameObjectUtil.h"

using host::GameObject;

namespace VlkGame {
namespace {

constexpr int kHiddenDistance = 10'000;

}  // namespace

const std::string& Window::Name() const {
  static const std::string none;
  return gameObject_ ? gameObject_->Name() : none;
}
void Window::Name(std::string_view name) {
  if (gameObject_) gameObject_->Name(name);
}

bool Window::Visible(bool visible) {
  if (!gameObject_) return false;
  if (visible && !gameObject_->ActiveSelf()) gameObject_->SetActive(true);
  if (visible == visible_) return true;
  visible_ = visible;
  FrameMgr::Inst().OnWindowVisibleChanged(ResName, visible);
  host::Canvas* canvas = Canvas();
  if (!canvas) return true;
  if (!visible && canvas->PlaneDistance() <= float(kHiddenDistance)) planeDistanceOffset_ = kHiddenDistance;
  canvas->PlaneDistance(canvas->PlaneDistance() + float(visible ? -planeDistanceOffset_ : planeDistanceOffset_));
  if (visible) planeDistanceOffset_ = 0;
  return true;
}

host::Canvas* Window::Canvas() const { return gameObject_ ? gameObject_->GetComponent<host::Canvas>() : nullptr; }
host::GraphicRaycaster* Window::Raycaster() const {
  return gameObject_ ? gameObject_->GetComponent<host::GraphicRaycaster>() : nullptr;
}
const std::vector<Ref<host::Canvas>>& Window::AllChildCanvas() const {
  if (childCanvas_.empty() && gameObject_) {
    auto found = gameObject_->GetComponentsInChildren<host::Canvas>(true);
    childCanvas_.assign(found.begin(), found.end());
  }
  return childCanvas_;
}

void Window::AddChild(std::unique_ptr<Window> child) {
  if (GetChildWindow(child->ResName)) D::Error("Already has child using name {0} !", child->ResName);
  child->parentWindow_ = this;
  childWindows_.push_back(child.release());
}
Window* Window::GetChildWindow(std::string_view resName) const {
  auto found = std::ranges::find(childWindows_, resName, &Window::ResName);
  return found == childWindows_.end() ? nullptr : *found;
}
void Window::RemoveChild(Window* child) {
  if (std::erase(childWindows_, child)) host::DestroyNow(child);
}

GameObject* Window::GetCtrl(GameObject* object, std::string_view names) {
  while (object) {
    size_t comma = names.find(',');
    object = UIUtil::GameObjectUtil::GetGameObjectByName(object, names.substr(0, comma));
    if (comma == names.npos) break;
    names.remove_prefix(comma + 1);
  }
  return object;
}

void Window::OnDestroyed() {
  if (gameObject_) {
    if (!Facade::UI::TryReleaseUIAssetInternal(ResName, gameObject_))
      Facade::UI::Externals::ReleaseAndDestroyInstanceAction(ResName, gameObject_);
    gameObject_ = nullptr;
  }
  for (Window* child : std::exchange(childWindows_, {})) host::DestroyNow(child);
}

}  // namespace VlkGame
