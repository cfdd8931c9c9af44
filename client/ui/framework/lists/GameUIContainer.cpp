/*
 * Keeps a node's children as a list of items: clones of the template or nodes taken back from the
 * pool, bound to controls by NewItem. Adding goes through AddItem, NewItem and AddChild, and an
 * item leaves through DisposeChild, which hides it and then pools or destroys it. Both ways mark
 * childList_ dirty, and ChildCount rebuilds it before places are read. EnsureItems brings the
 * number of items to the wanted one and ends in EnsureSizeOver, which shows, lays out and animates
 * them. Animated removals wait in removals_ until their tween calls RemovalOver; hooks and
 * callbacks may change the list on the way, so places are looked up again.
 */
#include "ui/framework/lists/GameUIContainer.h"

#include <ranges>

#include "engine/core/D.h"
#include "engine/core/facade/Common.h"
#include "host/base/Raised.h"
#include "host/canvas/Layout.h"
#include "host/canvas/LayoutGroup.h"
#include "ui/framework/GameObjectUtil.h"
#include "ui/framework/UILogicBase.h"
#include "ui/framework/VlkGuiExtensions.h"
#include "ui/framework/lists/GameUILayoutTween.h"
#include "ui/widgets/lists/LayoutTweenConfig.h"
#include "ui/widgets/tween/VkGUITools.h"

using host::GameObject;
using host::RectTransform;
using host::Transform;
using VlkGame::Facade::Common;

namespace VlkGame {

// Defined here because the header only declares the two tween classes, and unique_ptr needs them
// complete to delete them.
GameUIContainer::GameUIContainer() = default;
GameUIContainer::~GameUIContainer() = default;

void GameUIContainer::OnInit() {
  GameUIComponent::OnInit();
  FindTemplate();
  if (usePool_) MakePool();
  if (!LogicHandler) return;
  // Taken off first, so that a second OnInit doesn't leave the handler registered twice.
  LogicHandler->HideAction -= {this, &GameUIContainer::ClearLayoutTween};
  LogicHandler->HideAction += {this, &GameUIContainer::ClearLayoutTween};
}

void GameUIContainer::FindTemplate() {
  Transform* container = ContainerTransform();
  if (!container) return;
  // With a decoration the template is looked for at place 1, else at 0; a child of another name
  // there leaves template_ empty.
  const int at = Decoration ? 1 : 0;
  decoration_ = Decoration && container->ChildCount() > 0 ? container->Child(0) : nullptr;
  template_ =
      container->ChildCount() > at && container->Child(at)->Name() == TEMPLATE ? container->Child(at)->gameObject() : nullptr;
  if (!template_) return;
  VkGUI::EventTriggerListener::Get(template_.get());
  template_->SetActive(false);
}
void GameUIContainer::SetDecoration() {
  Decoration = true;
  FindTemplate();
  childListDirty_ = true;
}

void GameUIContainer::UseChildPool(bool use) {
  usePool_ = use;
  if (use) return MakePool();
  // Only pooled nodes go. Items in the list stay, and DisposeChild destroys them later because
  // usePool_ is off.
  while (auto control = childPool_.Alloc()) {
    control->Dispose(false);
    RemoveChild(control.get());
    host::DestroyNow(control->gameObject.get());
  }
}
void GameUIContainer::MakePool() {
  if (!gameObject || poolTransform_) return;
  // The screen may have had another life.
  std::string name = POOLOBJECT + gameObject->Name();
  // Walks a copy, since DestroyNow takes children out of the list it would be walking.
  for (Transform* child : std::vector(ContainerTransform()->Children()))
    if (child->Name() == "Template(Clone)" || child->Name() == name) host::DestroyNow(child->gameObject());
  GameObject* pool = GameObject::CreateWith<RectTransform>(name, ContainerTransform());
  pool->SetActive(false);
  poolTransform_ = pool->transform();
  childListDirty_ = true;
}

int GameUIContainer::ChildCount() {
  Transform* container = ContainerTransform();
  if (!container) return 0;
  // The raw count alone misses changes that cancel out: one item moved to the pool and another
  // cloned leaves it the same. Whoever changes the children here must set childListDirty_.
  if (listedOf_ == container->ChildCount() && !childListDirty_) return int(childList_.size());
  listedOf_ = container->ChildCount();
  childListDirty_ = false;
  childList_.clear();
  for (Transform* child : container->Children())
    if (IsItem(child)) childList_.emplace_back(child->rectTransform());
  return int(childList_.size());
}
bool GameUIContainer::IsItem(Transform* child) const {
  if (!child || !child->Alive() || child->Parent() != ContainerTransform() || !child->rectTransform()) return false;
  const bool isPool = child->Name().find(POOLOBJECT) != std::string::npos;
  return !isPool && child != decoration_.get() && child->gameObject() != template_;
}
RectTransform* GameUIContainer::GetChildByIndex(int idx) {
  if (idx < 0 || idx >= ChildCount()) return nullptr;
  if (childList_[size_t(idx)]) return childList_[size_t(idx)];
  childListDirty_ = true;  // that one was destroyed from outside
  return idx < ChildCount() ? childList_[size_t(idx)].get() : nullptr;
}
GameUIComponent::Ptr<GameUIComponent> GameUIContainer::ControlOf(const Transform* child) {
  return child ? VlkGuiExtensions::ToGameUIComponent(child->gameObject()) : nullptr;
}

GameObject* GameUIContainer::AddChild() {
  childListDirty_ = true;
  // A pooled control whose node has been destroyed meanwhile is dropped, and the next one is
  // tried; with none left the template is cloned.
  while (auto control = childPool_.Alloc()) {
    if (control->gameObject) {
      control->FromPool = true;
      control->gameObject->transform()->Parent(ContainerTransform(), false);
      control->gameObject->transform()->LocalRotation({1, 0, 0, 0});
      control->gameObject->SetActive(true);
      return control->gameObject;
    }
    RemoveChild(control.get());
  }
  if (!template_) {
    D::Error("[GameUIContainer.AddChild] template is null, parentName={0} uiLoic={1} uiVisible={2}",
             UIUtil::GameObjectUtil::GetFullNameForDebug(gameObject), LogicHandlerName(), IsUILogicVisible());
    return nullptr;
  }
  GameObject* item = VkGUI::VkGUITools::AddChild(ContainerTransform()->gameObject(), template_);
  item->SetActive(true);
  return item;
}

GameUIComponent::Ptr<GameUIComponent> GameUIContainer::NewItem(const ItemClass& item) {
  GameObject* node = AddChild();
  if (!node) return nullptr;
  auto control = ControlOf(node->transform());
  if (control && item.fits(control.get())) {
    control->Visible(true);  // it may have left while it was hiding
    return control;
  }
  if (control) {  // of a pooled node that served another class
    control->Dispose(false);
    RemoveChild(control.get());
  }
  control = item.create();
  GameUIComponent::Make(*control, node, LogicHandler, this);
  control->PrepareEventListener();
  return control;
}
GameUIComponent::Ptr<GameUIComponent> GameUIContainer::AddItem(const ItemClass& item) {
  auto control = NewItem(item);
  if (control) OnAddChild(control);
  return control;
}

GameUIComponent::Ptr<GameUIComponent> GameUIContainer::DisposeChild(Transform* child) {
  if (!IsItem(child)) return nullptr;
  auto control = ControlOf(child);
  if (control && control->IsOnShow) {
    // Cleared before the hook runs, so that an OnHide that removes this very item doesn't hide it
    // a second time.
    control->IsOnShow = false;
    control->OnHide();
  }
  if (!IsItem(child)) return control;  // its own hook has taken it out
  childListDirty_ = true;
  for (Removal& removal : removals_) {
    if (removal.item.get() != child) continue;
    removal.item = nullptr;  // the node's next user is not meant
    removal.tween->ReleaseItem();
  }
  if (control && usePool_ && poolTransform_ && childPool_.Free(control)) {
    control->CachedVisible(false);
    child->Parent(poolTransform_, false);
    return control;
  }
  if (control) {
    control->Dispose(false);
    RemoveChild(control.get());
  }
  host::DestroyNow(child->gameObject());
  return control;
}
GameUIComponent::Ptr<GameUIComponent> GameUIContainer::RemoveChildByIndex(int idx) {
  RectTransform* child = GetChildByIndex(idx);
  if (!child) return nullptr;
  auto control = DisposeChild(child);
  OnRemovedChild(idx);
  return control;
}
void GameUIContainer::RemoveFirst(int count) {
  while (count-- > 0 && ChildCount() > 0) RemoveChildByIndex(0);
}
void GameUIContainer::Clear() { RemoveFirst(ChildCount()); }

void GameUIContainer::EnsureItems(const ItemClass& item, int count) {
  int before = ChildCount();
  for (int i = before; i < count; ++i)
    if (!AddItem(item)) break;
  // Goes from the end: from 5 items to 3 it removes places 4 and 3. A count below 0 is taken as 0.
  for (int i = before; i > std::max(count, 0); --i) RemoveChildByIndex(i - 1);
  EnsureSizeOver(count != before);
}

void GameUIContainer::EnsureSizeOver(bool refreshLayout) {
  ShowItems();
  // The layout comes before the tween, because GetGroupCount finds rows by the positions of the
  // items.
  if (refreshLayout) RefreshLayout();
  CheckRunTween(false);
  OnEnsureSizeOver();
}
void GameUIContainer::ShowItems() {
  if (!CachedVisible() && !Visible()) return;  // they show along with it
  for (int i = 0; i < ChildCount(); ++i) {
    auto control = GetChild(i);
    if (!control) continue;
    control->Visible(true);
    if (!IsOnShow || control->IsOnShow) continue;
    control->IsOnShow = true;
    control->OnShow(Parameter);
  }
}
void GameUIContainer::RefreshLayout() {
  if (!Widget()) return;
  // The deepest first. A group right below another one is rebuilt along with that.
  auto groups = gameObject->GetComponentsInChildren<host::LayoutGroup>();
  for (host::LayoutGroup* group : groups | std::views::reverse) {
    if (group->gameObject() == gameObject) continue;
    auto* above = group->transform()->Parent()->GetComponent<host::LayoutGroup>();
    if (!above || !above->Enabled()) host::Layout::RebuildNow(group->rectTransform());
  }
  host::Layout::RebuildNow(Widget());
}

void GameUIContainer::CheckRunTween(bool forcePlay) {
  auto* config = gameObject && gameObject->ActiveInHierarchy() ? gameObject->GetComponent<VkGUI::LayoutTweenConfig>() : nullptr;
  // With loopType Once, an existing layoutTween_ means that it has played. ClearLayoutTween, which
  // runs on the LogicHandler's HideAction, forgets that, so the items can animate again
  // afterwards.
  if (!config || (config->TweenData.loopType == VkGUI::TweenLoopType::Once && !forcePlay && layoutTween_)) return;
  if (!layoutTween_) layoutTween_ = std::make_unique<GameUILayoutTween>(*this);
  layoutTween_->RunTween(IsTileList());
}
void GameUIContainer::ClearLayoutTween() { layoutTween_.reset(); }

GameUIComponent::Ptr<GameUIComponent> GameUIContainer::RemoveChildWithTween(int idx, bool remove, const Func<void>& tweenedCallBack,
                                                                            bool isReverse) {
  RectTransform* item = GetChildByIndex(idx);
  if (!item) return nullptr;
  auto control = ControlOf(item);
  // The shrinking item gives up its room.
  auto* group = ContainerTransform()->GetComponent<host::HorizontalOrVerticalLayoutGroup>();
  if (dynamic_cast<host::VerticalLayoutGroup*>(group)) group->ChildScaleHeight(remove || isReverse);
  else if (group) group->ChildScaleWidth(remove || isReverse);

  // The raw pointer is the key by which RemovalOver finds this entry. It stays valid when
  // removals_ grows or shifts, since only the unique_ptr moves.
  auto* tween = removals_.emplace_back(Removal{std::make_unique<GameUILayoutItemRemoveTween>(*this), item, remove}).tween.get();
  // Where nothing would be seen the removal is over at once, by the same path as a played one, so
  // the callback comes either way.
  if (!VisibleInHierarchy() || !gameObject->GetComponent<VkGUI::LayoutItemRemoveTweenConfig>()) {
    RemovalOver(tween, tweenedCallBack);
    return control;
  }
  FollowRemoval();
  Func<void> over{this, [=, this] { RemovalOver(tween, tweenedCallBack); }};
  tween->RunTween(item->gameObject(), over, isReverse);
  return control;
}
void GameUIContainer::RemovalOver(GameUILayoutItemRemoveTween* tween, const Func<void>& callBack) {
  auto own = std::ranges::find(removals_, tween, [](const Removal& removal) { return removal.tween.get(); });
  Removal over = std::move(*own);  // its tween is calling
  // Erased before any hook or callback runs, so that EndRemoveTweens can't pick it again.
  removals_.erase(own);
  ChildCount();
  // The place is looked up again, as others may have gone meanwhile: with places 2 and 4 on their
  // way out, the second is at 3 once the first is gone. An item already taken out by DisposeChild
  // is null here, and only the callback is left to do.
  auto at = std::ranges::find(childList_, over.item.get(), &Ref<RectTransform>::get);
  if (over.item && at != childList_.end()) {
    over.item->LocalScale(host::Vec3(1));
    if (over.takesOut) RemoveChildByIndex(int(at - childList_.begin()));
  }
  if (callBack) Tell(callBack);
}
// A callback may start the next removal each time. What is over at once, because nobody sees it, then has its turn in the
// next frame, or it would never return.
void GameUIContainer::Tell(const Func<void>& callBack) {
  if (tells_) {
    Common::External::NextFrameExecute += {this, [=, this] { Tell(callBack); }};
    return;
  }
  const host::Raised telling(tells_);
  callBack();
}
void GameUIContainer::FollowRemoval() {
  if (removals_.empty() || !gameObject) return;
  // Marks the layout anew each frame, so that the neighbours close up while the item shrinks, and
  // stops by itself once removals_ is empty.
  host::Layout::Mark(ContainerTransform()->rectTransform());
  Common::External::NextFrameOnce({this, &GameUIContainer::FollowRemoval});
}
// Also those that their callbacks start, but each item just once.
void GameUIContainer::EndRemoveTweens(bool onlyThoseThatTakeOut) {
  // With 2 removals and 5 items at most 7 are ended, so a callback that starts another removal
  // each time can't keep this going. The search starts over each round because ClearTweens leads
  // to RemovalOver, which erases the entry.
  for (size_t left = removals_.size() + size_t(ChildCount()); left > 0; --left) {
    auto next = std::ranges::find_if(removals_, [&](const Removal& one) { return one.takesOut || !onlyThoseThatTakeOut; });
    if (next == removals_.end()) return;
    next->tween->ClearTweens();
  }
}

void GameUIContainer::OnHide() {
  GameUIComponent::OnHide();
  // Ended, not just dropped: items due to go are taken out and the callbacks are run.
  ClearRemoveTweens();
}
void GameUIContainer::Dispose() {
  ClearLayoutTween();
  removals_.clear();
  if (LogicHandler) LogicHandler->HideAction -= {this, &GameUIContainer::ClearLayoutTween};
}

}  // namespace VlkGame
