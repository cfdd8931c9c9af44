/*
 * Takes contents and their children through being initialised, shown, hidden and released. Showing
 * and hiding are asked of `ContentSystem`; the base hooks pass each change down through
 * `BringChildren`, and a child added later catches up in `SyncWithParentState`. Hooks and
 * listeners may take contents away, so loops run over copied or detached lists.
 */
#include "worldmap/scene/layers/Content.h"

#include <algorithm>

#include "engine/core/D.h"
#include "worldmap/scene/events/IObjEventData.h"
#include "worldmap/scene/layers/ContentSystem.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/NodeHelper.h"

namespace Velkin::BigSceneFx {
namespace {
int idAlloc = 0;
}

LayerSharedData LayerSharedData::Default;

const char* NameOf(eViewContentState state) {
  static const char* const names[] = {"Null", "Inited", "Showing", "Hide", "Released"};
  return names[size_t(state)];
}

Content::Content() : Id(++idAlloc) {}

void Content::OnVisible() {
  ContentSystem::Inst().RequestShow(this);
  VisibleEvent();
}

void Content::OnInvisible() {
  Ref<Content> living = this;
  // The content may be gone after this call, so `living` is tested before its members are touched
  // again.
  ContentSystem::Inst().RequestHide(this);
  if (living) InVisibleEvent();
}

void Content::OnDispose() {
  Ref<Content> living = this;
  ContentSystem::Inst().Remove(this);
  if (living) DisposeEvent();
  if (living) RemoveAllChild(true);
}

void Content::ForgetUser() {
  VisibleEvent = InVisibleEvent = DisposeEvent = nullptr;
  // `RemoveChild` would also take the content out of its layer.
  if (_parentContent) std::erase(_parentContent->_childContentList, this);
  _parentContent = nullptr;
  for (const Ref<Content>& child : std::exchange(_childContentList, {}))
    if (child) child->Parent(nullptr);
}

int Content::GetViewportPos() const { return NodeHelper::GetViewportPos(LayerMapKey, LayerId); }

LayerSharedData& Content::GetSharedData() const {
  Layer* layer = LayerSystem::Inst().GetLayer(LayerId);
  return layer ? layer->SharedData : LayerSharedData::Default;
}

const std::string& Content::Name() {
  // Built on first use, since in the constructor `typeid` would still give the base class.
  if (_name.empty()) _name = Format("{0}_{1}", host::ShortName(typeid(*this)), Id);
  return _name;
}

void Content::AddChild(Content* child) {
  child->Parent(this);
  _childContentList.emplace_back(child);
  // Goes by `childrenState_`, not the view state: a child added while `OnShow` runs through the
  // others must show at once.
  child->SyncWithParentState(childrenState_);
}

void Content::SyncWithParentState(eViewContentState parentState) {
  using enum eViewContentState;
  eViewContentState from = _viewState;
  // Relies on the order of the enum: a hidden child can't join a showing parent, as 3 > 2.
  if (from > parentState)
    throw std::logic_error(Format("{0} can't go back from {1} to its parent's {2}", Name(), NameOf(from), NameOf(parentState)));
  if (from == parentState) return;
  // Null to Showing runs `OnInit` and `OnShow`, Showing to Released runs `OnHide` and `OnRelease`,
  // and Null to Released runs no hook.
  if (from == Null && parentState != Released) OnInit();
  if (parentState == Showing) OnShow();
  if (from == Showing) OnHide();
  if (parentState == Released && from != Null) OnRelease();
  ViewState(parentState);
}

void Content::LeaveLayer() {
  if (Layer* layer = LayerSystem::Inst().GetLayer(LayerId)) layer->RemoveContent(this);
}

void Content::RemoveChild(Content* child) {
  std::erase(_childContentList, child);
  child->Parent(nullptr);
  child->LeaveLayer();
}

void Content::RemoveAllChild(bool dispose) {
  // The list is emptied first, so what `OnDispose` sets off can't disturb the loop.
  for (const Ref<Content>& child : std::exchange(_childContentList, {})) {
    if (child && dispose) child->OnDispose();
    if (!child) continue;
    child->Parent(nullptr);
    child->LeaveLayer();
  }
}

void Content::EachChild(void (Content::*hook)()) {
  // A hook may take children away.
  for (const Ref<Content>& child : std::vector(_childContentList))
    if (child && child->Parent() == this) (child.get()->*hook)();
}

// One that a hook adds follows the others.
void Content::BringChildren(eViewContentState state, void (Content::*hook)()) {
  // Set before the hooks run, so that `AddChild` brings a child added by one of them to the new
  // state. The loop has a copy of the list and doesn't call that child a second time.
  childrenState_ = state;
  EachChild(hook);
}

void Content::OnRemove() {
  EachChild(&Content::OnRemove);
  UpdatePerframe = false;
}

bool Content::IsLoaded() const {
  return _viewState == eViewContentState::Showing &&
         std::ranges::all_of(_childContentList, [](const Content* child) { return !child || child->IsLoaded(); });
}

void Content::OnEvent(SlgGame::IObjEventData& eventData) {
  if (!IsIdle()) eventData.Execute(*this);
}

bool Content::IsCollideWith(const Vec3& targetCenter, int targetWidth, int targetHeight) const {
  int width = 0, height = 0;
  GetColliderInfo(width, height);
  return IsCollideWith(width, height, targetCenter, targetWidth, targetHeight);
}

bool Content::IsCollideWith(int width, int height, const Vec3& targetCenter, int targetWidth, int targetHeight) const {
  // Twice the distance is compared with the sum of the sizes, which spares halving them. Sizes 1
  // and 2 collide at 1.4 apart (2.8 < 3), but not at 1.5, where they only touch.
  Vec3 apart = host::Abs(GetPosition() - targetCenter) * 2.0f;
  return apart.x < float(width) + float(targetWidth) && apart.z < float(height) + float(targetHeight);
}

void Content::Check(const char* hook, bool fits) {
  if (!fits) VlkGame::D::Error("{0}.{1} 状态错误; State={2}", Name(), hook, NameOf(_viewState));
}

}  // namespace Velkin::BigSceneFx
