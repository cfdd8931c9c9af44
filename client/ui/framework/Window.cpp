/*
 * Shows and hides a screen by a flag on its root and the distance of its canvas, and keeps a tree
 * of windows. SetVisible does the work behind the other ways to show one. Parents hold their
 * children as plain pointers, so a child that ends has to leave its parent's list; removal,
 * clearing and OnDestroyed are written to allow for each other.
 */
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

REGISTER(Window::Params);

std::vector<Ref<Window>> Window::mFocusWindowStack;

void Window::gameObject(GameObject* root) {
  gameObject_ = root;
  params_ = root ? root->GetOrAddComponent<Params>() : nullptr;
  // These belong to the former root; the next AllChildCanvas call searches the new one.
  childCanvas_.clear();
}

const std::string& Window::Name() const {
  static const std::string none;
  return gameObject_ ? gameObject_->Name() : none;
}
void Window::Name(std::string_view name) {
  if (gameObject_) gameObject_->Name(name);
}

bool Window::SetVisible(bool visible) {
  if (!gameObject_ || !params_) return false;
  const bool turns = std::exchange(params_->Visible, visible) != visible;
  if (turns) FrameMgr::Inst().OnWindowVisibleChanged(ResName, visible);
  if (host::Canvas* canvas = turns ? Canvas() : nullptr) {
    // A canvas at 100 goes to 10100 and comes back to 100. One that stands beyond 10000 already
    // gets no new offset. Only a change of the flag gets here, so hiding twice doesn't push twice.
    if (!visible && canvas->PlaneDistance() <= float(kHiddenDistance)) planeDistanceOffset_ = kHiddenDistance;
    const float distance = canvas->PlaneDistance(), away = float(planeDistanceOffset_);
    if (!visible) canvas->PlaneDistance(distance + away);
    else if (distance >= away) canvas->PlaneDistance(distance - away);  // nearer ones were set meanwhile
    if (visible) planeDistanceOffset_ = 0;
  }
  TellParts();
  return true;
}

void Window::TellParts() {
  if (gameObject_) gameObject_->TellScreenShown(Visible());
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
  // The window owns the child from here on.
  childWindows_.push_back(child.release());
}
Window* Window::GetChildWindow(std::string_view resName) const {
  auto found = std::ranges::find(childWindows_, resName, &Window::ResName);
  return found == childWindows_.end() ? nullptr : *found;
}
Window* Window::GetChildWindow(int index) const {
  return index >= 0 && index < ChildCount() ? childWindows_[size_t(index)] : nullptr;
}
void Window::RemoveChild(Window* child) {
  // A null or foreign window isn't in the list and so isn't destroyed.
  if (std::erase(childWindows_, child)) host::DestroyNow(child);
}

void Window::ClearAllChildren() {
  // The list is emptied first, since OnDestroyed of each child erases from it, which would break a
  // loop over the member itself.
  for (Window* child : std::exchange(childWindows_, {})) {
    if (child->gameObject_) child->gameObject_->SetActive(false);
    host::DestroyNow(child);
  }
}

GameObject* Window::GetCtrl(std::string_view name, const Window* parent) const {
  return UIUtil::GameObjectUtil::GetGameObjectByName((parent ? parent : this)->gameObject_, name);
}
GameObject* Window::GetCtrl(GameObject* object, std::string_view names) {
  while (object) {
    size_t comma = names.find(',');
    // Without a comma the count is npos, which takes the whole rest. A name that isn't found makes
    // the object null and ends the loop.
    object = UIUtil::GameObjectUtil::GetGameObjectByName(object, names.substr(0, comma));
    if (comma == names.npos) break;
    names.remove_prefix(comma + 1);
  }
  return object;
}

void Window::OnDestroyed() {
  if (parentWindow_) std::erase(parentWindow_->childWindows_, this);
  if (gameObject_) {
    if (!Facade::UI::TryReleaseUIAssetInternal(ResName, gameObject_))
      Facade::UI::Externals::ReleaseAndDestroyInstanceAction(ResName, gameObject_);
    gameObject_ = nullptr;
  }
  ClearAllChildren();
}

}  // namespace VlkGame
